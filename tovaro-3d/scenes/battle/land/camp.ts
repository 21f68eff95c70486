/** The camp of those who hold the field: a trench with its bank, fences beside the field, and tents behind it. */

import { Vector3 } from 'three';
import { type FlagSite, flag } from '../../../art/kit/flag.ts';
import { campfire } from '../../../art/props/camp.ts';
import { barrel, crate, logPile, sack } from '../../../art/props/goods.ts';
import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { box, cone, cylinder, solid } from '../../../core/shapes.ts';
import { fewer } from '../context.ts';
import { CELL, fwdYaw } from '../grid.ts';
import type { Side, WarOpen } from '../records.ts';
import type { BuildingState } from '../squad.ts';
import type { LandState } from './state.ts';

const KINDS = ['palisade', 'arrow_tower', 'camp', 'tent'];

const POST = 0x7a5430;
const RAIL = 0x8a6238;
const CANVAS = 0xe8d8b4;
const GOLD = 0xf0c050;
const RED = 0xc8402c;
const AMBER = 0xd8a040;

interface Camp {
  l: LandState;
  /** Where its enemies stand along the field's x: 1 or −1. */
  way: number;
  site: FlagSite;
  /** A place across the field and ahead, on the ground or this far above it. */
  at(across: number, ahead: number, up?: number): Vec3;
  /** Half the field's width with a margin, and where the last row ends. */
  side: number;
  rear: number;
}

function lean(p: Pieces, from: Vec3, to: Vec3, thick: number, colour: number): void {
  const [dx, dy, dz] = [to[0] - from[0], to[1] - from[1], to[2] - from[2]];
  const mid: Vec3 = [from[0] + dx / 2, from[1] + dy / 2, from[2] + dz / 2];
  const flat = Math.hypot(dx, dz);
  const rod = p.frame(mid, Math.atan2(dx, dz));
  rod.place(box(), colour, [0, 0, 0], [thick, thick, Math.hypot(flat, dy)], [-Math.atan2(dy, flat), 0, 0]);
}

/** Dug out on the enemy's side; the earth lies before the own line. */
function trench({ l, site: { pieces: p }, at }: Camp, left: number, right: number, ahead: number): void {
  const { rnd } = l.ctx;
  const [mid, wide] = [(left + right) / 2, right - left];
  p.place(box(), 0x6e5034, at(mid, ahead, 0.036), [wide, 0.004, 0.95]);
  p.place(box(), 0x4e3822, at(mid, ahead, 0.04), [wide - 0.2, 0.004, 0.45]);
  for (let x = left; x <= right; x += 0.55)
    p.place(
      ...([solid(20), 0xa88a5e, at(x, ahead - 0.75, 0.02)] as const),
      ...([[0.9 + 0.3 * rnd(), 0.32 + 0.1 * rnd(), 0.7], 3 * rnd()] as const),
    );
}

function fence({ l, site: { pieces: p }, at, rear }: Camp, across: number, front: number): void {
  const { rnd } = l.ctx;
  const count = Math.ceil((front - rear + 1.4) / 1.2);
  for (let i = 0; i < count; i++) {
    const [here, next] = [rear - 1.4 + 1.2 * i, rear - 0.2 + 1.2 * i];
    p.place(
      cylinder(5),
      POST,
      at(across, here, 0.5),
      [0.13, 1.2, 0.13],
      [0.08 * (rnd() - 0.5), 0, 0.08 * (rnd() - 0.5)],
    );
    p.place(cone(5), RAIL, at(across, here, 1.2), [0.13, 0.22, 0.13]);
    if (i < count - 1) for (const up of [0.45, 0.85]) lean(p, at(across, here, up), at(across, next, up), 0.07, RAIL);
  }
}

function tent({ site, at }: Camp, across: number, ahead: number, s: number, turn: number, red: boolean): void {
  const p = site.pieces.frame(at(across, ahead, -0.08), turn, s);
  p.place(cylinder(6, 0.95), CANVAS, [0, 0.45, 0], [2.1, 0.95, 2.1]);
  p.place(cone(6), red ? RED : AMBER, [0, 1.42, 0], [2.5, 1.1, 2.5]);
  p.place(cylinder(6), GOLD, [0, 0.9, 0], [2.2, 0.08, 2.2]);
  p.place(box(), 0x4a2c1c, [0, 0.4, 0.9], [0.5, 0.75, 0.12]);
  flag({ ...site, pieces: p }, 0, 0, 2.7, red ? AMBER : RED, { length: 0.8, pole: 0x5a3a20, knob: GOLD });
}

function stores(camp: Camp): void {
  const { l, at, side, rear, site } = camp;
  const { rnd } = l.ctx;
  for (let k = fewer(l, 2, 5); k > 0; k--) {
    const place = at((rnd() - 0.5) * 1.6 * side, rear - 0.7 - 0.5 * rnd());
    if (k % 3 === 0) barrel(site.pieces, place);
    else if (k % 3 === 1) sack(site.pieces, place);
    else crate(site.pieces, place, 0.45, 3 * rnd());
  }
}

function sideOf(works: readonly BuildingState[]): Side {
  const ofB = works.filter(({ side }) => side === 'b').length;
  return 2 * ofB >= works.length ? 'b' : 'a';
}

/** `height` tells how high the ground lies at a place. */
export function buildCamp(
  l: LandState,
  root: FlagSite,
  { field }: WarOpen,
  height: (x: number, z: number) => number,
): void {
  const works = [...l.ctx.builds.values()].filter(({ kind }) => KINDS.includes(kind));
  if (works.length === 0) return;
  const owner = sideOf(works);
  const yaw = fwdYaw(owner);
  const way = Math.sign(Math.sin(yaw));
  // Across is the frame's x, ahead its z.
  const site = { ...root, pieces: root.pieces.frame([0, 0, 0], yaw) };
  const at = (across: number, ahead: number, up = 0): Vec3 => [across, height(way * ahead, -way * across) + up, ahead];
  const camp: Camp = { l, way, site, at, side: (field.cols * CELL) / 2 + 0.5, rear: (-field.rows * CELL) / 2 };
  const own = works.filter(({ side }) => side === owner);
  const front = Math.max(...own.map(({ pos }) => way * pos.x));
  const ends = own.flatMap(({ pos, w }) => [-way * pos.z - (w * CELL) / 2, -way * pos.z + (w * CELL) / 2]);
  const limit = camp.side - 0.5;
  const left = Math.max(-limit, Math.min(...ends) - 0.7 * CELL);
  trench(camp, left, Math.min(limit, Math.max(...ends) + 0.7 * CELL), front + 1.1 * CELL);
  for (const side of [-1, 1]) {
    fence(camp, side * (camp.side + 0.3), front + 0.4 * CELL);
    logPile(site.pieces, at(0.82 * side * camp.side, camp.rear - 1.2), Math.PI / 2, 6, 0.75);
    const [x, y, z] = at(side * (camp.side + 0.3), front + 0.4 * CELL + 0.3);
    flag({ ...site, pieces: site.pieces.frame([x, y, z]) }, 0, 0, 2.6, side > 0 ? 0xd83a2a : 0xf0b030);
  }
  const tents = fewer(l, 2, 3);
  for (let i = 0; i < tents; i++) {
    const across = ((2 * i + 1) / tents - 1) * camp.side + 0.6 * (l.ctx.rnd() - 0.5);
    tent(camp, across, camp.rear - (i % 2 ? 3.4 : 2), 0.95 + 0.2 * l.ctx.rnd(), 0.5 * (l.ctx.rnd() - 0.5), i % 2 === 1);
  }
  const [x, z] = [(tents === 2 ? 0 : 0.36) * camp.side, camp.rear - 1.7];
  campfire(site, at(x, z));
  l.dressing.smokes.push(new Vector3(way * z, at(x, z, 0.7)[1], -way * x));
  stores(camp);
}
