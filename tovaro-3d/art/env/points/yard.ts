/**
 * The ground, fences and flag poles of the places in the wild that players fight for. All kinds grow alike: a camp, a
 * palisade, a timber wall on stone, and a stockade with a gatehouse. The way in is on +z.
 */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import type { MinStd } from '../../../core/random.ts';
import { range } from '../../../core/series.ts';
import { disc } from '../../../core/shapes.ts';
import type { FlagSite } from '../../kit/flag.ts';
import { add, box, cyl, sph } from '../../kit/prims.ts';
import { stake } from '../../kit/shapes.ts';
import { shaded } from '../../kit/tones.ts';
import { clump } from '../leaves.ts';
import { rock } from '../outdoor/tools.ts';

export type PointKind = 'mine' | 'cave' | 'crystal' | 'lumber' | 'farm' | 'orchard' | 'fishing';

/** Where a cloth can hang: the top of a pole, and how wide the cloth is. */
export interface FlagSpot {
  x: number;
  z: number;
  h: number;
  w: number;
}

export interface Yard extends FlagSite {
  quality: Quality;
  kind: PointKind;
  /** From 1 to 4, and how far it has grown within that, from 0 to 4. */
  band: number;
  step: number;
  radius: number;
  flags: FlagSpot[];
  dice: MinStd;
}

/** Building what is worked at a place, in small portions. */
export type Work = Generator<void, void>;

const RADIUS = [2.4, 3.2, 4, 5.6];
const GROWTH = [0.12, 0.12, 0.12, 0.2];
export const radiusOf = (band: number, step: number): number => RADIUS[band - 1]! + step * GROWTH[band - 1]!;

const GROUND: Readonly<Record<PointKind, number>> = {
  mine: 0xa89c86,
  cave: 0x8a7a66,
  crystal: 0x857c8c,
  lumber: 0xb89a68,
  farm: 0xa08a56,
  orchard: 0x8c9a54,
  fishing: 0xdcca94,
};

export const TIMBER = 0x8a6440;
export const TIMBER_DARK = 0x5e4028;
const STONE = 0xa39a88;
const GOLD = 0xe0b040;

/** Trodden ground with pebbles; grass creeps in from the edge. */
export function ground({ pieces, radius: r, kind, band, dice, low }: Yard): void {
  const colour = GROUND[kind];
  const edge = disc(low ? 16 : 28, true);
  add(pieces, edge, [0, 0.02, 0], [2 * r + 0.9, 1, 2 * r + 0.9], shaded(colour, 0.92));
  add(pieces, edge, [0, 0.03, 0], [1.7 * r, 1, 1.7 * r], colour);
  // The way out of the gate.
  add(pieces, disc(10, true), [0, 0.025, r + 0.5], [1.8, 1, 2.6], colour);
  for (const i of range(5 + 3 * band)) {
    const a = 2 * Math.PI * dice.unit();
    const d = r * dice.unit();
    const size = 0.1 + 0.08 * (i % 3);
    rock(pieces, [d * Math.cos(a), 0.05, d * Math.sin(a)], [size, 0.5 * size, 0.8 * size], shaded(colour, 0.8), a);
  }
  for (const i of range(low ? 6 : 10 + 2 * band)) {
    const a = Math.PI / 2 + 0.45 + ((2 * Math.PI - 0.9) * (i + 0.6 * dice.unit())) / (low ? 6 : 10 + 2 * band);
    const d = r + 0.42 + 0.12 * (i % 2);
    const size = 0.3 + 0.12 * (i % 3);
    const at: Vec3 = [d * Math.cos(a), 0.06, d * Math.sin(a)];
    pieces.soft().place(clump(false), i % 2 ? 0x6a9a44 : 0x7fa84c, at, [size, 0.6 * size, size], a);
  }
}

/** A pole for whoever holds the place. Its cloth is not part of it. */
export function flagPole({ pieces, band, flags }: Yard, x: number, z: number, h: number, w: number, foot = 0): void {
  const thick = 0.07 + 0.015 * band;
  cyl(pieces, [x, (foot + h) / 2, z], [thick, h - foot, thick], 0x4a2a14);
  sph(pieces, [x, h + 0.06, z], [2.2 * thick, 2.2 * thick, 2.2 * thick], band === 4 ? 0xf2d060 : 0xc89a3a);
  flags.push({ x, z, h, w });
}

interface FencePart {
  /** Placed in a frame that looks outwards. */
  post?(p: Pieces, at: number): void;
  /** Between two posts that are this far apart. */
  span?(p: Pieces, length: number, at: number): void;
}

/** From one side of the gate around to the other; `open` is half the width of what stays free, in radians. */
function* fence(
  { pieces, radius: r }: Yard,
  open: number,
  gap: number,
  { post, span }: FencePart,
): Generator<void, void> {
  const arc = 2 * Math.PI - 2 * open;
  const count = Math.max(4, Math.round((arc * r) / gap));
  const step = arc / count;
  const frame = (a: number, away: number) => pieces.frame([away * Math.cos(a), 0, away * Math.sin(a)], Math.PI / 2 - a);
  for (const i of range(count + 1)) {
    const a = Math.PI / 2 + open + i * step;
    post?.(frame(a, r), i);
    if (i < count) span?.(frame(a + step / 2, r * Math.cos(step / 2)), 2 * r * Math.sin(step / 2), i);
    if (i % 8 === 7) yield;
  }
}

const railPost = (p: Pieces) => cyl(p, [0, 0.38, 0], [0.1, 0.76, 0.1], TIMBER_DARK);
const rails = (p: Pieces, length: number) => {
  for (const y of [0.32, 0.58]) cyl(p, [0, y, 0], [0.05, length + 0.1, 0.05], 0xc9a46a, [0, 0, Math.PI / 2]);
};

/** Pointed logs side by side, from height `y`. */
function stakes(p: Pieces, length: number, at: number, y: number, high: number, thick: number): void {
  const count = Math.max(2, Math.round(length / thick));
  for (const i of range(count)) {
    const own = high * (1 + 0.05 * ((i + at) % 3));
    const colour = [0x8a6642, 0x7c5a38, 0x94704a][(2 * i + at) % 3]!;
    p.place(stake(), colour, [length * ((i + 0.5) / count - 0.5), y, 0], [1.08 * thick, own, 1.08 * thick], i);
  }
}

const palisade: FencePart = {
  span(p, length, at) {
    stakes(p, length, at, 0, 1.25, 0.27);
    box(p, [0, 0.85, -0.14], [length, 0.08, 0.06], TIMBER_DARK);
  },
};

const timberWall: FencePart = {
  post(p) {
    box(p, [0, 0.75, 0], [0.26, 1.5, 0.3], TIMBER_DARK);
    box(p, [0, 1.52, 0], [0.34, 0.08, 0.38], TIMBER);
  },
  span(p, length) {
    box(p, [0, 0.24, 0], [length, 0.48, 0.42], STONE);
    box(p, [0, 0.82, 0], [length, 0.72, 0.14], 0x94643a);
    for (const y of [0.7, 0.94]) box(p, [0, y, 0.075], [length, 0.02, 0.01], TIMBER_DARK);
    box(p, [0, 1.22, 0], [length, 0.1, 0.24], TIMBER);
  },
};

const stockade: FencePart = {
  span(p, length, at) {
    box(p, [0, 0.32, 0], [length + 0.08, 0.64, 0.54], at % 2 ? STONE : shaded(STONE, 0.94));
    stakes(p, length, at, 0.6, 1.55, 0.31);
    for (const y of [1, 1.65]) box(p, [0, y, 0.17], [length + 0.04, 0.09, 0.05], TIMBER_DARK);
  },
};

/** The fence of its band, and the flags that fly whatever stands inside. */
export function* enclose(yard: Yard): Generator<void, void> {
  const { band, step, radius: r } = yard;
  const open = (half: number) => Math.asin(half / r);
  if (band === 1) {
    // First behind the camp, then all around it.
    if (step > 1) yield* fence(yard, step > 2 ? open(0.8) : 1.7, 0.9, { post: railPost, span: rails });
    flagPole(yard, -0.55 * r, 0.45 * r, 2.7, 0.84);
  } else if (band === 2) {
    yield* fence(yard, open(0.8), 1.1, palisade);
    flagPole(yard, 0.95, r + 0.1, 3.6, 1.12);
  } else {
    if (band === 3) yield* fence(yard, open(1), 1.15, timberWall);
    else yield* fence(yard, open(1.85), 1.25, stockade);
    const [x, z, h, w] = band === 3 ? [1.05, r + 0.2, 4.2, 1.26] : [2.3, r + 0.5, 6, 1.54];
    for (const side of [-1, 1]) flagPole(yard, side * x, z, h, w);
  }
}

export { GOLD, STONE };
