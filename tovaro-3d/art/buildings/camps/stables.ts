/** A player's stable for horses and shed for elephants, in the same three looks as the barracks. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { ring } from '../../../core/shapes.ts';
import { add, box, cyl, HOUSE, lantern, sph, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { scaffold } from '../../props/scaffold.ts';
import { CREAM, GOLD, RED, TEAK } from '../officials/official.ts';
import {
  type Annex,
  BLOCK,
  clampLevel,
  colours,
  DARK,
  LOG,
  LYING,
  lookOf,
  PLANK,
  SEAM,
  STONE,
  THATCH,
  turret,
} from './annex.ts';

const ACROSS = [0, 0, Math.PI / 2] as const;
const HAY = 0xd8c070;
const GREEN_CANE = [0x6a9a30, 0x8ab040] as const;

/** The walls' extent and height. */
interface Shed {
  w: number;
  d: number;
  h: number;
}

/** What stands whole or half built, on its plinth if it has one. */
interface Site extends Shed {
  annex: Annex;
  p: Pieces;
  look: 1 | 2 | 3;
  /** The floor's height. */
  floor: number;
}

const WALLS = { 1: LOG, 2: BLOCK, 3: CREAM };

function open(annex: Annex, shed: Shed): Site {
  const level = clampLevel(annex.level);
  const look = lookOf(level);
  const site = { ...shed, annex: { ...annex, level }, p: annex.pieces, look, floor: look > 1 ? 0.3 : 0 };
  const { p, w, d } = site;
  if (look > 1) {
    box(p, [0, 0.15, 0.1], [w + 0.5, 0.3, d + 1], STONE);
    steps(p, [0, d / 2 + 0.6], { top: 0.3, n: 2, w: 1.6, colour: SEAM });
  }
  if (annex.building) scaffold(p, w + 0.5, d / 2 + 0.25, -d / 2 - 0.25, 0.7 * shed.h + 0.9);
  return site;
}

/** Four walls with a gap in front, 1.2 wide. */
function closed({ p, w, d, h, look, floor, annex }: Site): void {
  const high = annex.building ? 0.45 * h : h;
  const y = floor + high / 2;
  const wall = WALLS[look];
  box(p, [0, y, -d / 2 + 0.06], [w, high, 0.12], wall);
  for (const side of BOTH) {
    box(p, [side * (w / 2 - 0.06), y, 0], [0.12, high, d], wall);
    box(p, [side * (w / 4 + 0.3), y, d / 2 - 0.06], [w / 2 - 0.6, high, 0.12], wall);
    for (const z of BOTH) cyl(p, [(side * w) / 2, y, (z * d) / 2], [0.18, high, 0.18], look === 1 ? PLANK : STONE);
    if (look < 3)
      for (const i of range(high / 0.36)) {
        const line = floor + 0.3 + 0.36 * i;
        box(p, [side * (w / 4 + 0.3), line, d / 2 - 0.05], [w / 2 - 0.62, 0.035, 0.12], look === 1 ? TEAK : SEAM);
        box(p, [side * (w / 2 - 0.05), line, 0], [0.12, 0.035, d - 0.1], look === 1 ? TEAK : SEAM);
      }
  }
  box(p, [0, floor + 0.02, 0], [w - 0.1, 0.04, d - 0.1], HAY);
}

/** Four stout columns and a wall behind. */
function pavilion({ p, w, d, h, look, floor, annex }: Site): void {
  const high = annex.building ? 0.45 * h : h;
  const y = floor + high / 2;
  for (const x of BOTH)
    for (const z of BOTH) {
      const at = [x * (w / 2 - 0.2), z * (d / 2 - 0.2)] as const;
      cyl(p, [at[0], y, at[1]], [0.36, high, 0.36], look === 3 ? RED : STONE);
      box(p, [at[0], floor + 0.09, at[1]], [0.48, 0.18, 0.48], look === 3 ? GOLD : SEAM);
    }
  box(p, [0, y, -d / 2 + 0.1], [w - 0.5, high, 0.16], WALLS[look]);
  box(p, [0, floor + 0.04, 0], [w - 0.8, 0.06, d - 0.7], HAY);
  if (!annex.building) box(p, [0, floor + h - 0.1, d / 2 - 0.2], [w - 0.3, 0.2, 0.24], look === 3 ? GOLD : TEAK);
}

function roof({ p, w, d, h, look, floor, annex }: Site): void {
  const y = floor + h - 0.05;
  const [rw, rd] = [w + 0.9, d + 0.9];
  if (look === 1) roofTier(p, [0, y, 0], [rw, 0.3 * rw, rd], { colour: THATCH, trim: HOUSE.wood });
  if (look === 2) {
    roofTier(p, [0, y, 0], [rw, 0.3 * rw, rd], { colour: HOUSE.tile, trim: HOUSE.tileDark, hang: true });
    if (annex.level === 4) box(p, [0, y + 0.3 * rw + 0.05, 0], [0.14, 0.07, rd + 0.04], GOLD);
  }
  if (look < 3) return;
  roofTier(p, [0, y, 0], [rw, 0.16 * rw, rd], { colour: HOUSE.tileDark, trim: GOLD, hang: true });
  roofTier(p, [0, y + 0.08 * rw, 0], [0.8 * rw, 0.29 * rw, 0.84 * rd], { colour: HOUSE.tile, trim: GOLD, hang: true });
  roofTier(p, [0, y + 0.2 * rw, 0], [0.54 * rw, 0.26 * rw, 0.62 * rd], {
    colour: HOUSE.tileDark,
    trim: GOLD,
    hang: true,
    chofa: true,
  });
}

function bale(p: Pieces, x: number, y: number, z: number): void {
  box(p, [x, y + 0.2, z], [0.6, 0.4, 0.7], HAY);
  for (const side of BOTH) box(p, [x, y + 0.2, z + 0.18 * side], [0.62, 0.42, 0.04], 0xa88a4a);
}

/** A roof on two posts that leans against the side wall. */
function leanTo({ p, w }: Site, side: number, h: number, colour: number): void {
  for (const z of BOTH) cyl(p, [side * (w / 2 + 0.75), h / 2, 0.8 * z], [0.1, h, 0.1], colour);
  box(p, [side * (w / 2 + 0.42), h + 0.14, 0], [1.05, 0.09, 2], colour, [0, 0, -0.32 * side]);
}

/** Sugar cane for the elephants, in a heap that lies along x. */
function canes(pieces: Pieces, at: Vec3, turn = 0): void {
  const p = pieces.frame(at, turn);
  for (const i of range(9)) {
    const layer = Math.floor(i / 3);
    cyl(p, [0, 0.06 + 0.11 * layer, 0.13 * (i % 3) + 0.03 * layer], [0.12, 1.4, 0.12], GREEN_CANE[i % 2]!, ACROSS);
  }
}

/** A small statue on its block: a horse of gold, or a white elephant. */
function statue(pieces: Pieces, x: number, z: number, elephant: boolean): void {
  const p = pieces.frame([x, 0.3, z], 0, elephant ? 1.35 : 1);
  const colour = elephant ? CREAM : GOLD;
  box(p, [0, 0.12, 0], [0.26, 0.24, 0.42], STONE);
  for (const side of BOTH) for (const end of BOTH) box(p, [0.06 * side, 0.31, 0.1 * end], [0.05, 0.16, 0.05], colour);
  sph(p, [0, 0.43, 0], [0.19, 0.18, 0.34], colour);
  if (elephant) {
    sph(p, [0, 0.5, 0.19], [0.18, 0.18, 0.16], colour);
    for (const side of BOTH) sph(p, [0.1 * side, 0.5, 0.16], [0.03, 0.14, 0.12], colour);
    cyl(p, [0, 0.4, 0.3], [0.05, 0.2, 0.05], colour, [-0.3, 0, 0]);
  } else {
    cyl(p, [0, 0.54, 0.16], [0.08, 0.24, 0.1], colour, [0.5, 0, 0]);
    sph(p, [0, 0.64, 0.25], [0.08, 0.09, 0.18], colour);
  }
}

export function horseStable(annex: Annex): void {
  const site = open(annex, { w: 3.4, d: 2.6, h: 1.7 });
  const { p, w, d, look, floor } = site;
  const { level } = site.annex;
  closed(site);
  if (annex.building) return;
  roof(site);
  const front = d / 2 - 0.02;
  box(p, [0, floor + 0.45, front], [1.14, 0.84, 0.07], look === 3 ? 0x8a2a1a : DARK);
  for (const side of BOTH)
    box(p, [0, floor + 0.45, front + 0.04], [1.2, 0.06, 0.02], look === 3 ? GOLD : LOG, [0, 0, 0.6 * side]);
  box(p, [0, floor + 1.5, front], [1.3, 0.1, 0.1], look === 3 ? GOLD : DARK);
  if (look > 1)
    for (const side of BOTH) windowBox(p, [1.15 * side, floor + 1, front], 0.4, 0.44, look === 3 ? GOLD : DARK);

  if (look === 1) {
    for (const side of BOTH) {
      for (const i of range(3)) cyl(p, [side * (0.75 + 0.55 * i), 0.36, d / 2 + 0.75], [0.1, 0.72, 0.1], LOG);
      for (const y of [0.32, 0.6]) box(p, [1.3 * side, y, d / 2 + 0.75], [1.2, 0.06, 0.05], PLANK);
    }
    bale(p, 1.25, 0, d / 2 + 0.3);
  } else {
    box(p, [1.3, 0.42, d / 2 + 0.25], [0.9, 0.26, 0.36], SEAM);
    box(p, [1.3, 0.55, d / 2 + 0.25], [0.78, 0.02, 0.26], 0x6aa8c8);
    for (const side of BOTH) box(p, [0.32 * side - 1.3, 0.6, d / 2 + 0.25], [0.06, 0.6, 0.06], DARK);
    cyl(p, [-1.3, 0.9, d / 2 + 0.25], [0.1, 0.8, 0.1], DARK, [0, 0, Math.PI / 2]);
    sph(p, [-1.3, 0.96, d / 2 + 0.25], [0.36, 0.2, 0.34], 0x8a4a2a);
  }
  if (level === 2) {
    leanTo(site, -1, 1.1, THATCH);
    for (const [y, z] of [
      [0, -0.4],
      [0, 0.4],
      [0.4, 0],
    ] as const)
      bale(p, -w / 2 - 0.38, y, z);
    colours(annex, w / 2 + 0.25, -d / 2 - 0.25, 2.4);
  }
  if (level === 4) turret(p, w / 2 + 0.2, -d / 2 - 0.2, 0.9, 3);
  if (look < 3) return;
  for (const side of BOTH) {
    statue(p, 0.85 * side, d / 2 + 0.35, false);
    lantern(p.frame([0.85 * side, 1.75, d / 2 + 0.15], 0, 1.3), [0, 0, 0]);
  }
  colours(site.annex, -w / 2 - 0.1, d / 2 + 0.5, 3, 1.3);
}

export function elephantShed(annex: Annex): void {
  const site = open(annex, { w: 4.4, d: 3.4, h: 2.5 });
  const { p, w, d, look, floor } = site;
  const { level } = site.annex;
  if (look === 1) closed(site);
  else pavilion(site);
  if (annex.building) return;
  roof(site);

  const post = p.frame([w / 2 - 0.1, 0, d / 2 + 0.65]);
  cyl(post, [0, 0.5, 0], [0.2, 1, 0.2], DARK);
  add(post, ring(0.1, 10, 4), [0, 0.72, 0.02], [0.32, 0.32, 0.32], 0x6a6e76, LYING);
  canes(p, [-w / 2 + 0.75, floor, d / 2 + (look > 1 ? 0.05 : 0.3)]);
  if (look > 1)
    for (const i of range(6))
      cyl(
        p,
        [0.1 * (i % 3) - 1.3, floor + 0.13 + 0.08 * Math.floor(i / 3), 0.4],
        [0.07, 0.26, 0.07],
        0xf2d040,
        [0, 0, 0.8],
      );
  if (level === 2) {
    leanTo(site, 1, 1.4, 0xa89a5a);
    canes(p, [w / 2 + 0.25, 0, 0], Math.PI / 2);
    colours(annex, -w / 2 - 0.25, -d / 2 - 0.25, 3.4, 1.3);
  }
  if (level === 4) {
    turret(p, -w / 2 - 0.2, -d / 2 - 0.2, 0.95, 3.9);
    for (const side of BOTH) statue(p, 1.25 * side, d / 2 + 0.32, true);
  }
  if (look < 3) return;
  for (const side of BOTH) {
    statue(p, 1.25 * side, d / 2 + 0.32, true);
    lantern(p.frame([1.4 * side, 2.35, d / 2 - 0.1], 0, 1.8), [0, 0, 0]);
  }
  colours(site.annex, -w / 2 - 0.15, d / 2 + 0.45, 3.9, 1.5);
}
