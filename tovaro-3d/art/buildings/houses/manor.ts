/** Level 4: a cream manor with slate towers and a mansard roof, its portico carrying a balcony. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { cone as coneShape } from '../../../core/shapes.ts';
import { glass, glow } from '../../kit/glow.ts';
import { add, arch, box, cone, cyl, cyl12, HOUSE, sph } from '../../kit/prims.ts';
import { frustum, gable } from '../../kit/shapes.ts';
import type { House } from './house.ts';
import { manorYard } from './manor-yard.ts';

const CREAM = 0xece2c8;
const TRIM = 0xf6f0e2;
const STONE = 0xd8cfb8;
const SLATE = 0x5e6472;

const SHUTTER = 0x3e5a48;
const OAK = 0x4a3020;

function walls(p: Pieces): void {
  box(p, [0, 0.08, -0.83], [3.3, 0.16, 1.9], STONE);
  box(p, [0, 1.16, -0.85], [3.1, 2, 1.7], CREAM);
  box(p, [0, 1.21, -0.84], [3.15, 0.06, 1.75], TRIM);
  box(p, [0, 2.16, -0.84], [3.22, 0.1, 1.82], TRIM);
  for (const x of [-1.53, 1.53]) box(p, [x, 1.16, 0.01], [0.1, 2, 0.04], TRIM);
  box(p, [0, 1.16, 0.08], [1.1, 2, 0.16], CREAM);
  add(p, gable(), [0, 2.21, 0.08], [1.25, 0.42, 0.2], TRIM);
  sph(p, [0, 2.36, 0.19], [0.13, 0.13, 0.03], HOUSE.gold);
}

function archedWindow(p: Pieces, [x, y, z]: Vec3, [w, h]: readonly [number, number], lit: boolean): void {
  box(p, [x, y, z], [w + 0.08, h + 0.08, 0.03], TRIM);
  box(p, [x, y, z + 0.012], [w, h, 0.02], glass(lit));
  arch(p, [x, y + h / 2, z], w + 0.08, 0.03, TRIM);
  box(p, [x, y - h / 2 - 0.05, z + 0.04], [w + 0.14, 0.04, 0.08], TRIM);
  for (const side of [-1, 1]) box(p, [x + side * (w / 2 + 0.09), y, z + 0.01], [0.08, h, 0.02], SHUTTER);
}

function windows(p: Pieces, lit: boolean): void {
  for (const x of [-1.15, -0.75, 0.75, 1.15]) {
    archedWindow(p, [x, 0.64, 0.005], [0.22, 0.5], lit);
    archedWindow(p, [x, 1.65, 0.005], [0.22, 0.46], lit);
  }
  archedWindow(p, [0, 1.63, 0.165], [0.32, 0.56], lit);
}

function portico(p: Pieces): void {
  box(p, [0, 0.08, 0.42], [1.3, 0.16, 0.9], STONE);
  for (const x of [-0.5, -0.17, 0.17, 0.5]) {
    cyl(p, [x, 0.685, 0.62], [0.1, 1.05, 0.1], TRIM);
    for (const y of [1.18, 0.19]) box(p, [x, y, 0.62], [0.15, 0.06, 0.15], TRIM);
  }
}

function balcony(p: Pieces): void {
  const baluster = (x: number, z: number) => cyl(p, [x, 1.37, z], [0.04, 0.2, 0.04], TRIM);
  box(p, [0, 1.24, 0.37], [1.3, 0.07, 0.75], TRIM);
  for (let i = 0; i <= 10; i++) baluster(-0.6 + 0.12 * i, 0.72);
  box(p, [0, 1.48, 0.72], [1.3, 0.04, 0.06], TRIM);
  for (const x of [-0.62, 0.62]) {
    for (let i = 0; i < 5; i++) baluster(x, 0.12 + 0.13 * i);
    box(p, [x, 1.48, 0.37], [0.06, 0.04, 0.7], TRIM);
  }
  for (const x of [-0.5, 0.5]) {
    cyl(p, [x, 1.57, 0.72], [0.12, 0.12, 0.12], HOUSE.terracotta);
    sph(p, [x, 1.67, 0.72], [0.16, 0.13, 0.16], HOUSE.leaf);
  }
}

function door(p: Pieces): void {
  box(p, [0, 0.56, 0.165], [0.42, 0.8, 0.03], OAK);
  arch(p, [0, 0.96, 0.165], 0.42, 0.03, OAK);
  for (const x of [-0.06, 0.06]) sph(p, [x, 0.58, 0.185], [0.035, 0.035, 0.035], HOUSE.gold);
  sph(p, [0, 1.14, 0.2], [0.09, 0.11, 0.09], glow(0xffc46a, 0.6));
  for (let i = 0; i < 4; i++) {
    const h = 0.06 + 0.06 * i;
    box(p, [0, h / 2, 1.09 - 0.07 * i], [1.1 - 0.07 * i, h, 0.18], STONE);
  }
}

function tower(p: Pieces, lit: boolean): void {
  cyl12(p, [0, 1.37, 0], [0.72, 2.42, 0.72], CREAM);
  cyl12(p, [0, 1.21, 0], [0.78, 0.06, 0.78], TRIM);
  cyl12(p, [0, 2.58, 0], [0.84, 0.09, 0.84], TRIM);
  for (const y of [0.66, 1.69, 2.3]) {
    box(p, [0, y, 0.35], [0.14, 0.3, 0.03], TRIM);
    box(p, [0, y, 0.36], [0.1, 0.25, 0.02], glass(lit));
  }
  add(p, coneShape(12), [0, 3.08, 0], [0.88, 0.95, 0.88], SLATE);
  cone(p, [0, 3.66, 0], [0.05, 0.25, 0.05], HOUSE.gold);
}

function roof(p: Pieces, lit: boolean): void {
  add(p, frustum(), [0, 2.57, -0.85], [3.2, 0.72, 1.8], SLATE);
  box(p, [0, 2.95, -0.85], [2.418, 0.06, 1.02], 0x50565e);
  box(p, [0, 3, -0.85], [1.86, 0.04, 0.04], 0x2a2a2e);
  for (const x of [-0.95, 0, 0.95]) {
    box(p, [x, 2.55, -0.12], [0.28, 0.34, 0.22], TRIM);
    box(p, [x, 2.54, -0.005], [0.18, 0.24, 0.01], glass(lit));
    add(p, gable(), [x, 2.72, -0.12], [0.36, 0.16, 0.28], SLATE);
  }
  for (const x of [-1.1, 1.1]) {
    box(p, [x, 3.16, -1.15], [0.22, 0.6, 0.26], 0x9a6a52);
    box(p, [x, 3.48, -1.15], [0.27, 0.06, 0.31], 0x7a5242);
  }
}

export function manor(house: House): void {
  const { pieces: p, lit } = house;
  manorYard(house);
  walls(p);
  windows(p, lit);
  portico(p);
  balcony(p);
  door(p);
  for (const x of [-1.5, 1.5]) tower(p.frame([x, 0, -0.1]), lit);
  roof(p, lit);
  for (const x of [-1.65, 1.65]) {
    cyl(p, [x, 0.2, -1.7], [0.08, 0.4, 0.08], 0x5a4030);
    cone(p, [x, 1.25, -1.7], [0.5, 2.2, 0.5], 0x2f5a30);
  }
}
