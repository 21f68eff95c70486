/** What people work with outdoors, and what their work leaves lying about. Each stands on its own ground. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { solid } from '../../../core/shapes.ts';
import { add, box, cyl } from '../../kit/prims.ts';
import { BED, oxCart } from '../../props/carts.ts';

export const WOOD = 0x8a6440;
export const DARK = 0x5e4028;
export const ROPE = 0xc8b08a;
export const STONE = 0xc4b494;
const STONE_DARK = 0x9a8a70;
export const IRON = 0x5a5a60;
export const BAMBOO = 0xc9a46a;
export const BAMBOO_RAIL = 0xb8945a;
export const LOG = 0x8a5a32;
export const CUT = 0xd8b884;

/** Lies down along z, or along x. */
export const ALONG_Z: Vec3 = [Math.PI / 2, 0, 0];
export const ALONG_X: Vec3 = [0, 0, Math.PI / 2];

/** Small stones get by with fewer faces. */
export function rock(p: Pieces, at: Vec3, size: Vec3, colour: number, turn: Vec3 | number = 0): void {
  add(p, solid(Math.max(...size) < 0.35 ? 8 : 12), at, size, colour, turn);
}

/** The lowest of its lumps lie in a ring, the others on them. */
export function oreHeap(p: Pieces, x: number, z: number, ore: number, n: number): void {
  for (const i of range(n)) {
    const [y, r, a] = i < 6 ? [0.08, 0.24, 1.05 * i] : [0.22, 0.1, 2.1 * i];
    const size = 0.3 - 0.03 * (i % 3);
    p.place(solid(20), ore, [x + r * Math.cos(a), y, z + r * Math.sin(a)], [size, 0.8 * size, size], i);
  }
}

export function pick(p: Pieces, x: number, z: number, yaw: number): void {
  const tool = p.frame([x, 0, z], yaw);
  cyl(tool, [0, 0.32, 0], [0.04, 0.7, 0.04], WOOD, [0, 0, 0.35]);
  box(tool, [-0.12, 0.64, 0], [0.42, 0.05, 0.05], IRON, [0, 0, 0.35]);
}

export function mallet(p: Pieces, [x, y, z]: Vec3, yaw: number): void {
  const tool = p.frame([x, y, z], yaw);
  cyl(tool, [0, 0.03, 0.12], [0.03, 0.3, 0.03], WOOD, ALONG_Z);
  cyl(tool, [0, 0.06, -0.06], [0.12, 0.2, 0.12], DARK, ALONG_X);
}

export function shovel(p: Pieces, x: number, z: number, yaw: number): void {
  const tool = p.frame([x, 0, z], [0.3, yaw, 0]);
  cyl(tool, [0, 0.42, 0], [0.035, 0.8, 0.035], WOOD);
  box(tool, [0, 0.06, 0], [0.16, 0.2, 0.02], IRON);
}

/** Cut stone in layers; the upper ones are not full. */
export function blocks(p: Pieces, x: number, z: number, [nx, ny, nz]: Vec3, colour = STONE): void {
  for (const k of range(ny))
    for (const i of range(nx))
      for (const j of range(nz))
        if (k === 0 || (i + j + k) % 5 !== 0)
          box(
            p,
            [x + 0.46 * (i - (nx - 1) / 2), 0.14 + 0.285 * k, z + 0.34 * (j - (nz - 1) / 2)],
            [0.44, 0.28, 0.32],
            k % 2 ? colour : 0xb8a888,
          );
}

export function rubble(p: Pieces, x: number, z: number, n: number, seed: number): void {
  for (const i of range(n)) {
    const a = 6.28 * tileHash(seed, i, 3);
    const r = 0.2 + 0.7 * tileHash(seed, i, 4);
    const e = 0.08 + 0.14 * tileHash(seed, i, 5);
    const at = [x + r * Math.cos(a), 0.3 * e, z + r * Math.sin(a)] as const;
    rock(p, at, [e, 0.7 * e, e], i % 2 ? STONE_DARK : 0xa89a80, a);
  }
}

/** A positive lean tilts its top away from +z. */
export function ladder(p: Pieces, [x, y, z]: Vec3, height: number, lean: number): void {
  const frame = p.frame([x, y, z], [-lean, 0, 0]);
  for (const side of BOTH) cyl(frame, [0.15 * side, height / 2, 0], [0.035, height, 0.035], WOOD);
  for (let h = 0.25; h < height; h += 0.3) cyl(frame, [0, h, 0], [0.025, 0.3, 0.025], DARK, ALONG_X);
}

export function sawhorse(p: Pieces, x: number, z: number, yaw: number): void {
  const horse = p.frame([x, 0, z], yaw);
  for (const sx of BOTH)
    for (const sz of BOTH) box(horse, [0.4 * sx, 0.27, 0.12 * sz], [0.05, 0.6, 0.05], WOOD, [-0.35 * sz, 0, 0]);
  cyl(horse, [0, 0.52, 0], [0.06, 0.95, 0.06], WOOD, ALONG_X);
  cyl(horse, [0.1, 0.66, 0], [0.22, 1.5, 0.22], LOG, ALONG_X);
  box(horse, [0.25, 0.86, 0.02], [0.03, 0.34, 0.5], 0xb8b8c0, [0, 0, 0.15]);
}

/** With the axe in it, and chips around. */
export function stump(p: Pieces, x: number, z: number): void {
  const foot = p.frame([x, 0, z]);
  cyl(foot, [0, 0.18, 0], [0.42, 0.36, 0.42], 0x6a4a2c);
  cyl(foot, [0, 0.365, 0], [0.36, 0.01, 0.36], CUT);
  cyl(foot, [0.05, 0.62, 0], [0.035, 0.6, 0.035], WOOD, [0, 0, -0.25]);
  box(foot, [-0.02, 0.42, 0], [0.2, 0.12, 0.03], IRON, [0, 0, -0.25]);
  for (const i of range(6)) {
    const a = 1.1 * i;
    const at = [Math.cos(a) * (0.35 + 0.12 * (i % 3)), 0.01, Math.sin(a) * (0.35 + 0.15 * (i % 2))] as const;
    box(foot, at, [0.08, 0.02, 0.04], CUT, a);
  }
}

/** An ox before a load of cut stone. */
export function stoneCart(p: Pieces, x: number, z: number, yaw: number): void {
  const own = p.frame([x, 0, z], yaw);
  oxCart(own);
  blocks(own.frame([0, BED, 0], 0, 0.85), 0, 0, [2, 2, 3]);
}
