/** Ranches for horses and elephants outside the walls. Each tier can be told from afar by its fence, gate and roof. */

import { clamp } from '../../core/motion.ts';
import type { Pieces, Vec3 } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { BOTH } from '../../core/series.ts';
import { pyramid, solid } from '../../core/shapes.ts';
import { flag } from '../kit/flag.ts';
import { glow } from '../kit/glow.ts';
import { add, box, cone, cyl, cyl12 } from '../kit/prims.ts';
import type { ModelSite } from '../kit/site.ts';
import { atlasMaterial } from '../war/skins/troop-material.ts';
import { mountShape } from '../war/troops/mounts.ts';

export type Herd = 'horse' | 'elephant';

interface RanchSite extends ModelSite {
  quality: Quality;
}

const WOOD = 0x7a5232;
const DARK = 0x4a2e1a;
const THATCH = 0xc8a860;
const HAY = 0xd8c070;
const WHITE = 0xf0ece0;
const STONE = 0xb8b0a0;
const TILE = 0x9a3a2a;
const RED = 0xa83a26;
const GOLD = 0xd4a640;
const WATER = 0x5a9ab0;
const GRASS = 0x7a8a5a;
const GROUND = [0x9a8a5a, 0x9a8a5a, 0x8a8a52, 0x8a9050, 0x8a9a52];

interface HerdPlan {
  radius: number;
  /** Grown animals and their young, by tier. */
  heads: readonly (readonly [grown: number, young: number])[];
  /** Where they stand, in radii of the paddock, and how they are turned: nobody stands in another. */
  grown: readonly Vec3[];
  young: readonly Vec3[];
  size: number;
  shed: Vec3;
  trough: number;
}

const HERDS: Readonly<Record<Herd, HerdPlan>> = {
  horse: {
    radius: 1.8,
    heads: [
      [2, 0],
      [3, 0],
      [4, 1],
      [5, 1],
      [6, 2],
    ],
    grown: [
      [0.6, 0.32, 0.2],
      [0, 0.66, -1.5],
      [0.32, -0.05, 2.8],
      [-0.58, 0.4, 0.7],
      [0, 0.3, 1.3],
      [0.62, -0.3, 0.45],
    ],
    young: [
      [-0.27, 0.46, 1.5],
      [0.08, -0.16, 0.9],
    ],
    size: 0.5,
    shed: [1.4, 1.15, 1],
    trough: 0.8,
  },
  elephant: {
    radius: 2.2,
    heads: [
      [1, 0],
      [2, 0],
      [2, 1],
      [3, 1],
      [4, 1],
    ],
    grown: [
      [0.6, 0.1, 0.1],
      [0.1, 0.64, -1.6],
      [0.14, 0.03, 2.9],
      [-0.6, 0.36, 0.56],
    ],
    young: [[-0.22, 0.22, 0.4]],
    size: 0.56,
    shed: [1.7, 1.5, 1.2],
    trough: 1.1,
  },
};

const pyramidOn = (p: Pieces, at: Vec3, size: Vec3, colour: number, turn: Vec3 = [0, 0, 0]) =>
  add(p, pyramid(), at, size, colour, turn);

type Post = (p: Pieces, x: number, z: number, turn: Vec3) => void;

const plank =
  (colour: number): Post =>
  (p, x, z, turn) =>
    box(p, [x, 0.38, z], [0.1, 0.8, 0.1], colour, turn);

/** By tier: the posts, and what runs between them, each by its height, colour, height of its side and thickness. */
const FENCES: readonly {
  post: Post;
  rails: readonly (readonly [y: number, colour: number, h: number, thick: number])[];
}[] = [
  { post: (p, x, z) => cyl(p, [x, 0.38, z], [0.08, 0.76, 0.08], DARK), rails: [[0.45, 0xc8a868, 0.025, 0.025]] },
  { post: plank(DARK), rails: [0.3, 0.55].map((y) => [y, WOOD, 0.06, 0.05]) },
  { post: plank(WHITE), rails: [0.25, 0.45, 0.65].map((y) => [y, WHITE, 0.06, 0.05]) },
  {
    post(p, x, z, turn) {
      box(p, [x, 0.4, z], [0.2, 0.8, 0.2], STONE, turn);
      pyramidOn(p, [x, 0.88, z], [0.24, 0.16, 0.24], STONE, turn);
    },
    rails: [0.25, 0.45, 0.65].map((y) => [y, WOOD, 0.06, 0.05]),
  },
  {
    post(p, x, z, turn) {
      box(p, [x, 0.35, z], [0.22, 0.7, 0.22], WHITE, turn);
      cone(p, [x, 0.85, z], [0.1, 0.3, 0.1], GOLD);
    },
    rails: [
      [0.25, WHITE, 0.5, 0.14],
      [0.52, GOLD, 0.05, 0.16],
    ],
  },
];

/** The way in is on +z: there is no post, and nothing between its neighbours. */
function fence(p: Pieces, radius: number, tier: number, low: boolean): void {
  const { post, rails } = FENCES[tier - 1]!;
  const count = low ? 12 : 16;
  const step = (2 * Math.PI) / count;
  const length = 2 * radius * Math.sin(step / 2) + 0.04;
  const gate = count / 4;
  for (let i = 0; i < count; i++) {
    const a = i * step;
    if (i !== gate) post(p, radius * Math.cos(a), radius * Math.sin(a), [0, -a, 0]);
    if (i === gate || i === gate - 1) continue;
    const mid = a + step / 2;
    const reach = radius * Math.cos(step / 2);
    const at = [reach * Math.cos(mid), reach * Math.sin(mid)] as const;
    for (const [y, colour, h, thick] of rails)
      box(p, [at[0], y, at[1]], [length, h, thick], colour, [0, Math.PI / 2 - mid, 0]);
  }
}

function gate(p: Pieces, z: number, tier: number): void {
  if (tier === 3)
    for (const side of BOTH) box(p, [0.42 * side, 0.42, z + 0.12], [0.7, 0.55, 0.05], WHITE, [0, 0.7 * side, 0]);
  if (tier < 4) return;
  const best = tier === 5;
  const beam = best ? RED : DARK;
  for (const side of BOTH) box(p, [0.65 * side, 0.85, z], [0.14, 1.7, 0.14], beam);
  box(p, [0, 1.72, z], [1.6, 0.14, 0.18], beam);
  box(p, [0, 1.48, z + 0.02], [0.7, 0.26, 0.04], best ? GOLD : 0x3a2a1a);
  box(p, [0, 1.48, z + 0.05], [0.6, 0.18, 0.02], best ? RED : 0xe8d8b0);
  if (!best) {
    pyramidOn(p, [0, 1.95, z], [1.9, 0.34, 0.6], TILE);
    return;
  }
  pyramidOn(p, [0, 2, z], [1.9, 0.42, 0.6], RED);
  cone(p, [0, 2.35, z], [0.1, 0.4, 0.1], GOLD);
  for (const side of BOTH) cone(p, [0.9 * side, 1.85, z], [0.06, 0.3, 0.06], GOLD, [0, 0, -0.8 * side]);
}

function shed(p: Pieces, [w, h, d]: Vec3, tier: number): void {
  if (tier === 1) {
    for (const side of BOTH) cyl(p, [0.45 * w * side, 0.45 * h, 0.4 * d], [0.07, 0.9 * h, 0.07], DARK);
    box(p, [0, 0.62 * h, 0], [w, 0.08, 1.2 * d], THATCH, [-0.55, 0, 0]);
    cyl(p, [0.3, 0.2, 0.05], [0.5, 0.4, 0.5], HAY);
    return;
  }
  const best = tier === 5;
  for (const x of BOTH)
    for (const z of BOTH) box(p, [0.45 * w * x, h / 2, 0.42 * d * z], [0.09, h, 0.09], best ? RED : DARK);
  if (tier > 2) {
    const wall = best ? WHITE : WOOD;
    box(p, [0, 0.45 * h, -0.44 * d], [0.92 * w, 0.9 * h, 0.06], wall);
    for (const side of BOTH) box(p, [0.46 * w * side, 0.3 * h, 0], [0.06, 0.6 * h, 0.84 * d], wall);
  }
  const roof = best ? RED : tier === 2 ? THATCH : TILE;
  for (const side of BOTH) box(p, [0.27 * w * side, h + 0.2, 0], [0.7 * w, 0.07, 1.2 * d], roof, [0, 0, -0.6 * side]);
  const ridge = h + 0.2 + 0.27 * w * Math.tan(0.6);
  box(p, [0, ridge + 0.04, 0], [0.1, 0.08, 1.25 * d], best ? GOLD : DARK);
  if (best) {
    cone(p, [0, ridge + 0.3, 0], [0.1, 0.5, 0.1], GOLD);
    for (const side of BOTH) cone(p, [0.58 * w * side, h + 0.02, 0], [0.06, 0.26, 0.06], GOLD, [0, 0, -0.9 * side]);
  }
  for (let i = 0; i < (tier === 2 ? 1 : 3); i++)
    box(p, [0.32 * (i % 2) - 0.25 * w, i === 2 ? 0.4 : 0.14, -0.2 * d], [0.3, 0.26, 0.42], HAY);
}

/** What the animals eat and drink. */
function fodder(p: Pieces, animal: Herd, tier: number): void {
  const { radius: r, trough } = HERDS[animal];
  if (tier > 1) {
    const at = p.frame([0.3 * r, 0, -0.68 * r], 0.3);
    box(at, [0, 0.18, 0], [trough, 0.3, 0.3], WOOD);
    box(at, [0, 0.325, 0], [trough - 0.1, 0.02, 0.22], WATER);
    if (animal === 'elephant')
      for (let i = 0; i < (tier > 3 ? 6 : 3); i++) {
        const place: Vec3 = [0.62 * r + 0.1 * (i % 3), 0.08 + 0.07 * Math.floor(i / 3), -0.45 * r];
        cyl(p, place, [0.06, 0.9, 0.06], i % 2 ? 0x8ab040 : 0x6a9a30, [Math.PI / 2, 0.3, 0]);
      }
  }
  if (tier > 2) {
    cyl12(p, [r + 0.75, 0.03, -0.3 * r], [1.25, 0.05, 0.9], GRASS);
    cyl12(p, [r + 0.75, 0.05, -0.3 * r], [1.05, 0.04, 0.7], WATER);
  }
  if (tier < 4) return;
  const cart = p.frame([-r - 0.65, 0, 0.3 * r], 0.3);
  box(cart, [0, 0.4, 0], [0.5, 0.06, 0.8], WOOD);
  for (const side of BOTH) cyl12(cart, [0.3 * side, 0.25, 0], [0.5, 0.05, 0.5], DARK, [0, 0, Math.PI / 2]);
  box(cart, [0, 0.58, 0], [0.48, 0.3, 0.76], HAY);
}

function herd({ pieces, quality }: RanchSite, animal: Herd, tier: number): void {
  const { radius, heads, grown, young, size } = HERDS[animal];
  const [many, few] = heads[tier - 1]!;
  // Soft: nobody has to look around an animal.
  const p = pieces.in(atlasMaterial(quality !== 'high')).soft();
  const stand = (variant: string, [x, z, yaw]: Vec3) => {
    const shape = mountShape(animal, variant, 1, undefined, quality === 'high' ? 0 : 1);
    p.place(shape, 0xffffff, [x * radius, 0.04, z * radius], size, yaw);
  };
  for (const spot of grown.slice(0, many)) stand('plain', spot);
  for (const spot of young.slice(0, few)) stand('foal', spot);
}

/** Builds one around the site's origin. Tells the radius of its paddock. */
export function ranch(site: RanchSite, animal: Herd, wanted: number): number {
  const tier = clamp(Math.round(wanted), 1, 5);
  const { pieces: p, quality } = site;
  const { radius: r, shed: size } = HERDS[animal];
  const low = quality === 'low';
  cyl12(p, [0, 0.02, 0], [2 * r, 0.04, 2 * r], GROUND[tier - 1]!);
  if (tier > 2) cyl12(p, [0, 0.01, 0], [2 * r + 0.5, 0.03, 2 * r + 0.5], 0xa89a80);
  fence(p, r, tier, low);
  gate(p, r, tier);
  shed(p.frame([-0.42 * r, 0, -0.42 * r], Math.PI / 4), size, tier);
  fodder(p, animal, tier);
  herd(site, animal, tier);
  if (tier < 5) return r;
  flag({ ...site, low }, 0.7 * r, -0.55 * r, 2.2, 0xc0302a, { length: 0.5, pole: GOLD });
  for (let i = 0; i < (low ? 0 : 7); i++) {
    const a = 0.9 * i + 0.4;
    const d = r * (0.4 + 0.2 * (i % 3));
    const at: Vec3 = [d * Math.cos(a), 1.4 + 0.5 * (i % 2), d * Math.sin(a)];
    add(p, solid(8), at, [0.1, 0.18, 0.1], glow(0xfff0a0, 1.4), i);
  }
  return r;
}
