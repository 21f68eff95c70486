/**
 * The small parts that houses and official buildings are made of, placed into `Pieces`. Positions are
 * centres, sizes are (x, y, z), turns are radians about x, y and z.
 */

import type { BufferGeometry } from 'three';
import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { box as boxShape, cone as coneShape, cylinder, sphere } from '../../core/shapes.ts';
import { glass, glow, type Paint } from './glow.ts';
import { archTop, wall, wire } from './shapes.ts';

/** The colours of houses. */
export const HOUSE = {
  teakLight: 0x9a6a3e,
  teak: 0x7a4e2c,
  teakDark: 0x4e2f18,
  wood: 0x8a6a44,
  woodGray: 0x7a6e60,
  shingle: 0x6e655a,
  stone: 0xc9b48e,
  stoneDark: 0xa8926c,
  tile: 0xb0442c,
  tileDark: 0x8e3422,
  tileGreen: 0x3f6a4a,
  white: 0xefe8d8,
  cream: 0xe6dcc4,
  gold: 0xd4a640,
  red: 0x9b2a1e,
  glass: 0x9fc4d4,
  ink: 0x2a2018,
  leaf: 0x4f7d3a,
  leafDark: 0x3a6230,
  soil: 0x6b4a2e,
  terracotta: 0xa85a36,
  water: 0x3e7a8a,
  lotus: 0xf2b8c8,
  bamboo: 0xc9a46a,
  brick: 0xa8503a,
  iron: 0x6a6e76,
} as const;

/** Places any shape in a plain colour or a finish. */
export function add(p: Pieces, shape: BufferGeometry, at: Vec3, size: Vec3, colour: Paint, turn: Vec3 | number = 0) {
  if (typeof colour === 'number') p.place(shape, colour, at, size, turn);
  else p.in(colour.material).place(shape, colour.tint, at, size, turn);
}

type Part = (p: Pieces, at: Vec3, size: Vec3, colour: Paint, turn?: Vec3 | number) => void;

/** Large upright blocks are walls. */
const block = ([w, h, d]: Vec3, turn: Vec3 | number = 0) =>
  h >= 0.9 && Math.max(w, d) >= 0.9 && Math.min(w, d) >= 0.25 && typeof turn === 'number' ? wall() : boxShape();

export const box: Part = (p, at, size, colour, turn) => add(p, block(size, turn), at, size, colour, turn);

/** Thin and small parts get by with fewer faces: nobody sees them, but a chunk holds thousands. */
function stick([w, , d]: Vec3): BufferGeometry {
  const thick = Math.min(w, d);
  return thick < 0.03 ? wire() : cylinder(thick < 0.07 ? 5 : 8);
}

function ball(size: number): BufferGeometry {
  if (size < 0.2) return sphere(6, 4);
  return size < 0.6 ? sphere(8, 6) : sphere(10, 8);
}

/** A standing cylinder of eight sides; `cyl12` is rounder. */
export const cyl: Part = (p, at, size, colour, turn) => add(p, stick(size), at, size, colour, turn);
export const cyl12: Part = (p, at, size, colour, turn) => add(p, cylinder(12), at, size, colour, turn);
export const cone: Part = (p, at, size, colour, turn) =>
  add(p, coneShape(size[0] < 0.05 ? 4 : 6), at, size, colour, turn);
export const sph: Part = (p, at, size, colour, turn) => add(p, ball(Math.max(...size)), at, size, colour, turn);

/** Half a disc that stands on `at` and bulges upwards, such as the top of an arched door. */
export function arch(p: Pieces, at: Vec3, width: number, depth: number, colour: Paint): void {
  add(p, archTop(), at, [width, width, depth], colour);
}

interface Railing {
  /** What it stands on. */
  y: number;
  colour: Paint;
  h?: number;
  /** From post to post. */
  gap?: number;
}

type Span = readonly [from: number, to: number];

/** A railing along x at depth `z`. */
export function railing(
  p: Pieces,
  { x: [x0, x1], y, z, colour, h = 0.32, gap = 0.22 }: Railing & { x: Span; z: number },
): void {
  const length = Math.abs(x1 - x0);
  const n = Math.max(2, Math.round(length / gap));
  for (let i = 0; i <= n; i++) box(p, [x0 + ((x1 - x0) * i) / n, y + h / 2, z], [0.04, h, 0.04], colour);
  box(p, [(x0 + x1) / 2, y + h, z], [length + 0.04, 0.04, 0.06], colour);
}

/** A railing along z at `x`. */
export function railingZ(p: Pieces, { x, z, ...look }: Railing & { x: number; z: Span }): void {
  railing(p.frame([x, 0, 0], -Math.PI / 2), { ...look, x: z, z: 0 });
}

interface Steps {
  /** The height of the highest, which stands at the given place; the others stand in front of it. */
  top: number;
  n: number;
  w: number;
  colour: Paint;
}

/** A flight of blocks on the ground. */
export function steps(p: Pieces, [x, z]: readonly [number, number], { top, n, w, colour }: Steps): void {
  for (let i = 0; i < n; i++) {
    const h = (top * (n - i)) / n;
    box(p, [x, h / 2, z + 0.2 * i], [w, h, 0.22], colour);
  }
}

/** A window on a wall that faces +z; `w` and `h` are the glass's. */
export function windowBox(p: Pieces, [x, y, z]: Vec3, w: number, h: number, frame: Paint, lit = true): void {
  box(p, [x, y, z], [w + 0.08, h + 0.08, 0.03], frame);
  box(p, [x, y, z + 0.015], [w, h, 0.02], glass(lit));
  box(p, [x, y, z + 0.03], [0.03, h, 0.02], frame);
}

/** A red lantern on a short cord. */
export function lantern(p: Pieces, [x, y, z]: Vec3): void {
  cyl(p, [x, y + 0.14, z], [0.01, 0.2, 0.01], HOUSE.ink);
  sph(p, [x, y, z], [0.13, 0.16, 0.13], glow(0xd8402a, 0.9));
}

export function bush(p: Pieces, x: number, z: number, s = 1): void {
  sph(p, [x, 0.18 * s, z], [0.45 * s, 0.36 * s, 0.45 * s], HOUSE.leafDark);
  sph(p, [x + 0.12 * s, 0.26 * s, z - 0.05], [0.3 * s, 0.26 * s, 0.3 * s], HOUSE.leaf);
}

export function pot(p: Pieces, x: number, z: number): void {
  cyl(p, [x, 0.1, z], [0.18, 0.2, 0.18], HOUSE.terracotta);
  sph(p, [x, 0.26, z], [0.24, 0.2, 0.24], HOUSE.leaf);
}
