/** The manor's front yard: an iron fence with a gate of golden light, a fountain, hedges and flower beds. */

import type { Pieces } from '../../../core/pieces.ts';
import { box as boxShape, disc, peak, sphere } from '../../../core/shapes.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cone, cyl, HOUSE, sph } from '../../kit/prims.ts';
import { hoop } from '../../kit/shapes.ts';
import type { ModelSite } from '../../kit/site.ts';
import type { House } from './house.ts';
import { shimmer, tube } from './shimmer.ts';

const STONE = 0xd8cfb8;
const CAP = 0xc8bea6;
const IRON = 0x2a2a2e;
const GRAVEL = 0xd2c7ae;
const HEDGE = 0x3c6a34;
const WATER = 0xcfe8f0;
const FLOWERS = [0xd84a6a, 0xf2b8c8, 0xe8c040, 0xffffff, 0xb84a8a, 0xd84a6a, 0xf2b8c8, 0xe8c040] as const;

/** The fence runs around the plot at this distance; the gate is in the middle of its front. */
const E = 1.92;
const GATE = 0.45;

function fence(yard: Pieces, x0: number, z0: number, x1: number, z1: number): void {
  const length = Math.hypot(x1 - x0, z1 - z0);
  const p = yard.frame([(x0 + x1) / 2, 0, (z0 + z1) / 2], Math.atan2(x1 - x0, z1 - z0));
  box(p, [0, 0.09, 0], [0.15, 0.18, length], STONE);
  for (const y of [0.32, 0.66]) box(p, [0, y, 0], [0.03, 0.03, length], IRON);
  const n = Math.floor(length / 0.13);
  for (let i = 1; i < n; i++) {
    const z = (i / n - 0.5) * length;
    cyl(p, [0, 0.42, z], [0.018, 0.5, 0.018], IRON);
    if (i % 2 === 1) cone(p, [0, 0.71, z], [0.035, 0.07, 0.035], IRON);
  }
}

function pillar(p: Pieces, x: number, z: number, h: number): void {
  box(p, [x, h / 2, z], [0.22, h, 0.22], STONE);
  box(p, [x, h + 0.03, z], [0.28, 0.06, 0.28], CAP);
  sph(p, [x, h + 0.13, z], [0.13, 0.13, 0.13], CAP);
}

function gateLeaf(yard: Pieces, side: number): void {
  const p = yard.frame([0.34 * side, 0, E], 0.6 * side);
  for (let i = 0; i < 6; i++) cyl(p, [-side * (0.03 + 0.05 * i), 0.45, 0], [0.016, 0.78, 0.016], IRON);
  for (const y of [0.1, 0.55]) box(p, [-0.15 * side, y, 0], [0.32, 0.03, 0.03], IRON);
  add(p, hoop(), [-0.15 * side, 0.78, 0], [0.16, 0.16, 0.3], IRON);
}

function lamp(p: Pieces, x: number, z: number): void {
  cyl(p, [x, 0.62, z], [0.035, 1.24, 0.035], IRON);
  box(p, [x, 1.3, z], [0.12, 0.16, 0.12], IRON);
  box(p, [x, 1.3, z], [0.13, 0.11, 0.13], glow(0xffc46a, 0.6));
  cone(p, [x, 1.43, z], [0.16, 0.1, 0.16], IRON);
}

function enclosure(p: Pieces): void {
  box(p, [0, 0.025, 1], [0.7, 0.03, 1.9], GRAVEL);
  add(p, disc(20, true), [0, 0.03, 1.2], [1.5, 1, 1.5], GRAVEL);
  fence(p, -E, -E, E, -E);
  fence(p, -E, -E, -E, E);
  fence(p, E, -E, E, E);
  fence(p, -E, E, -GATE, E);
  fence(p, GATE, E, E, E);
  for (const x of [-E, E]) for (const z of [-E, E]) pillar(p, x, z, 0.78);
  for (const x of [-GATE, GATE]) pillar(p, x, E, 1.1);
  box(p, [0, 0.965, E], [0.7, 0.03, 0.03], IRON);
  add(p, hoop(), [0, 1.12, E], [0.42, 0.3, 0.4], IRON);
  for (const side of [1, -1]) gateLeaf(p, side);
  for (const x of [-0.7, 0.7]) lamp(p, x, 2.12);
}

const MOTES = 6;

/** A veil of light in the gateway, with golden motes that rise from it and fade. */
function gateGlow(site: ModelSite): void {
  shimmer(site, 'veil', { shape: boxShape(), colour: 0xffd27a, at: [0, 0.5, 1.94], size: [0.66, 1, 0.02] });
  for (let i = 0; i < MOTES; i++) {
    const start = i / MOTES;
    const x = 0.22 * Math.sin(20 * start);
    shimmer(site, 'mote', { shape: sphere(6, 4), colour: 0xffe08a, at: [x, 0.1, 2.04], size: 0.05, start });
  }
}

function fountain(site: ModelSite): void {
  const p = site.pieces.frame([0, 0, 1.2]);
  cyl(p, [0, 0.11, 0], [1, 0.22, 1], STONE);
  add(p, disc(20, true), [0, 0.225, 0], [0.88, 1, 0.88], glow(0x6fa8c0, 0.25));
  cyl(p, [0, 0.42, 0], [0.1, 0.42, 0.1], STONE);
  cyl(p, [0, 0.62, 0], [0.46, 0.08, 0.46], STONE);
  cyl(p, [0, 0.78, 0], [0.06, 0.3, 0.06], STONE);
  cyl(p, [0, 0.92, 0], [0.24, 0.05, 0.24], STONE);
  shimmer(site, 'water', { shape: tube(), colour: WATER, at: [0, 0.42, 1.2], size: [0.5, 0.36, 0.5] });
  shimmer(site, 'water', { shape: peak(6), colour: WATER, at: [0, 1.08, 1.2], size: [0.09, 0.28, 0.09] });
}

function greenery(p: Pieces, side: number, bed: boolean): void {
  box(p, [1.64 * side, 0.2, 1.08], [0.26, 0.38, 1.3], HEDGE);
  sph(p, [0.62 * side, 0.3, 1.85], [0.34, 0.42, 0.34], HEDGE);
  cyl(p, [0.62 * side, 0.05, 1.85], [0.22, 0.1, 0.22], STONE);
  if (!bed) return;
  const x = 1.15 * side;
  box(p, [x, 0.075, 1.2], [0.62, 0.13, 0.9], HOUSE.soil);
  box(p, [x, 0.1, 1.2], [0.7, 0.06, 0.98], STONE);
  for (const [i, colour] of FLOWERS.entries())
    sph(p, [x + 0.28 * ((i % 2) - 0.5), 0.2, 0.88 + 0.21 * Math.floor(i / 2)], [0.15, 0.13, 0.15], colour);
}

export function manorYard(house: House): void {
  const { pieces: p, extras } = house;
  enclosure(p);
  gateGlow(house);
  fountain(house);
  greenery(p, -1, !extras.yard);
  greenery(p, 1, !extras.teleport && !extras.shop);
}
