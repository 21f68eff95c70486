/** The Thai hall: a plinth, a colonnade and stacked gable roofs. Most official buildings are one of these. */

import { linearRgb } from '../../../core/outside.ts';
import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { box as boxShape } from '../../../core/shapes.ts';
import { add, box, cyl, cyl12, lantern, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { gable } from '../../kit/shapes.ts';
import type { DoorRecord } from '../api.ts';
import { GOLD, type Official, RED, STONE, TEAK } from './official.ts';

export interface HallLook {
  /** Roofs above the skirt roof, in two colours by turns. */
  tiers: number;
  roofs: readonly [number, number];
  /** Barge boards, ridges and finials. */
  trim: number;
  wall: number;
  /** Heights of the plinth and of the walls. */
  plinth: number;
  height: number;
  columns: number;
  column: number;
  /** The body's share of the footprint's width and depth. */
  body?: number;
  depth?: number;
  lanterns?: boolean;
  /** Gilded carvings in the lowest gable. */
  gilded?: boolean;
  /** How far in front of the wall the steps begin; a deck may reach over the plinth. */
  stairs?: number;
}

/** Where the parts of a finished hall are, for what is added to it. */
export interface Hall {
  door: DoorRecord;
  /** The plinth's top. */
  top: number;
  /** The body's width, depth and middle. */
  bw: number;
  bd: number;
  zc: number;
  /** The depths of the front wall, the row of columns, and the gable over them. */
  front: number;
  cz: number;
  gable: number;
  /** The height of the highest ridge. */
  ridge: number;
  /** The flight of steps: its highest one, how many there are, and their width. */
  stairs: { z: number; n: number; w: number };
}

/** How far the plinth reaches in front of the wall. */
const TERRACE = 1.15;
const SHADE = 0.55;

function walls(p: Pieces, { top, bw, bd, zc, front, door }: Hall, look: HallLook, shut: boolean): void {
  const { height, wall } = look;
  box(p, [0, top + height / 2, zc], [bw, height, bd], wall);
  box(p, [0, top + 0.12, zc], [bw + 0.04, 0.24, bd + 0.04], TEAK);
  // The shade under the roof: without it white columns would vanish before a white wall.
  const shade = linearRgb(wall).map((channel) => SHADE * channel) as [number, number, number];
  p.place(boxShape(), shade, [0, top + height / 2 + 0.12, front], [bw - 0.02, height - 0.24, 0.012]);
  // A dark opening where the city hangs door leaves; a shut door where it does not.
  box(p, [0, top + 0.36 * height, front + 0.01], [door.w, door.h, 0.04], shut ? RED : 0x2a1a10);

  const middle = top + height / 2;
  const slots = Math.max(2, Math.floor(bw / 2.2));
  for (const i of range(slots)) {
    const x = -bw / 2 + ((i + 0.5) * bw) / slots;
    if (Math.abs(x) >= 1.1) windowBox(p, [x, middle, front + 0.01], 0.55, 0.42 * height, GOLD);
  }
  const back = p.frame([0, middle, zc - bd / 2 - 0.01], Math.PI);
  for (const i of range(slots)) windowBox(back, [((i + 0.5) / slots - 0.5) * bw, 0, 0], 0.55, 0.42 * height, GOLD);
  const panes = Math.max(1, Math.floor(bd / 2.4));
  for (const side of BOTH) {
    const wallSide = p.frame([side * (bw / 2 + 0.01), middle, zc], (side * Math.PI) / 2);
    for (const i of range(panes)) windowBox(wallSide, [((i + 0.5) / panes - 0.5) * bd, 0, 0], 0.5, 0.42 * height, GOLD);
  }
}

function colonnade(p: Pieces, { top, bw, cz, door }: Hall, { height, columns, column }: HallLook): void {
  const eaves = top + height;
  for (const i of range(columns)) {
    const x = -bw / 2 + 0.3 + (i * (bw - 0.6)) / Math.max(1, columns - 1);
    // Nobody puts a column in front of a door.
    if (Math.abs(x) < door.w / 2) continue;
    cyl(p, [x, top + height / 2, cz], [0.32, height, 0.32], column);
    for (const y of [eaves - 0.08, top + 0.08]) box(p, [x, y, cz], [0.42, 0.16, 0.42], GOLD);
  }
  // Low enough for the roof's slope to cover its ends.
  box(p, [0, eaves - 0.03, cz], [bw + 0.2, 0.2, 0.3], RED);
  box(p, [0, eaves - 0.06, cz + 0.16], [bw + 0.2, 0.06, 0.02], GOLD);
}

/** A golden sun in a golden frame, on a gable of this width and height whose face is at depth `z`. */
function carvings(p: Pieces, w: number, h: number, y: number, z: number, ground: number): void {
  const triangle = (share: number, depth: number, colour: number) =>
    add(p, gable(), [0, y + 0.3 * h * (1 - share), z], [share * w, share * h, depth], colour);
  triangle(0.8, 0.04, GOLD);
  triangle(0.7, 0.06, ground);
  const sun = p.frame([0, y + 0.38 * h, z + 0.03], 0, h);
  cyl12(sun, [0, 0, 0], [0.17, 0.03, 0.17], GOLD, [Math.PI / 2, 0, 0]);
  for (const i of range(7)) {
    const a = ((i - 3) * Math.PI) / 6;
    box(sun, [0.18 * Math.sin(a), 0.18 * Math.cos(a), 0], [0.035, 0.12, 0.03], GOLD, [0, 0, -a]);
  }
}

/** Stacks the tiers and gives the height of the highest ridge. */
function roofs(p: Pieces, { top, bw, bd, zc }: Pick<Hall, 'top' | 'bw' | 'bd' | 'zc'>, look: HallLook): number {
  const { height, tiers, trim } = look;
  const [a, b] = look.roofs;
  const [rw, rd] = [bw + 1.6, bd + 2.4];
  let y = top + height;
  let ridge = y + 0.7;
  roofTier(p, [0, y, zc + 0.45], [rw, 0.7, rd], { colour: b, trim, hang: true });
  y += 0.45;
  for (const t of range(tiers)) {
    const k = 1 - 0.2 * t;
    const h = (1.3 + 0.15 * t) * Math.min(1.6, bw / 7);
    const chofa = t >= tiers - 2;
    roofTier(p, [0, y, zc + 0.2 - 0.1 * t], [0.86 * rw * k, h, 0.82 * rd * k], {
      colour: t % 2 ? b : a,
      trim,
      hang: true,
      chofa,
    });
    if (look.gilded && t === 0) carvings(p, 0.86 * rw, h, y, zc + 0.2 + 0.41 * rd, a);
    ridge = y + h;
    y += 0.55 + 0.12 * t;
  }
  return ridge;
}

export function thaiHall({ pieces: p, record, w, d, low }: Official, look: HallLook): Hall {
  const { plinth: top, height, body = 0.72, depth = 0.6, stairs = TERRACE + 0.1 } = look;
  const [bw, bd, zc] = [w * body, d * depth, -0.06 * d];
  const front = zc + bd / 2;
  const hall: Hall = {
    door: { x: 0, y: top + 0.01, z: front + 0.05, w: Math.min(1.6, 0.16 * bw), h: 0.7 * height },
    top,
    bw,
    bd,
    zc,
    front,
    cz: front + 0.9,
    gable: zc + 0.45 + (bd + 2.4) / 2,
    ridge: roofs(p, { top, bw, bd, zc }, look),
    stairs: { z: front + stairs, n: Math.max(2, Math.round(top / 0.18)), w: Math.min(0.4 * bw, 3.2) },
  };
  // Its front edge is where the steps begin.
  const terrace = zc + TERRACE - 1.1;
  box(p, [0, top / 2, terrace], [bw + 1.2, top, bd + 2.2], STONE);
  box(p, [0, top + 0.02, terrace], [bw + 1.25, 0.04, bd + 2.25], 0xc8bea6);
  steps(p, [0, hall.stairs.z], { top, n: hall.stairs.n, w: hall.stairs.w, colour: STONE });
  walls(p, hall, look, low || record.enterable === false);
  colonnade(p, hall, look);
  if (look.lanterns)
    for (const side of BOTH)
      lantern(p.frame([side * (bw / 2 - 0.4), top + height - 0.45, hall.cz + 0.35], 0, 2), [0, 0, 0]);
  return hall;
}
