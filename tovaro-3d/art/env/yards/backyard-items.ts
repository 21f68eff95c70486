/** What people keep behind their houses, each thing around its own place on the ground. */

import type { Pieces } from '../../../core/pieces.ts';
import { cylinder, pyramid, solid } from '../../../core/shapes.ts';
import { box, cone, cyl, HOUSE, sph } from '../../kit/prims.ts';
import { clump } from '../leaves.ts';
import { fruitTree } from './greenery.ts';

/** The plot's own dice, 0 to 1. How often an item throws them is part of how all later ones look. */
type Dice = () => number;
/**
 * The item's place is the origin of the frame it gets, with the ground at y 0. dressBackyard
 * passes the same dice that shuffled the names, so one more throw in an item changes whatever is
 * built after it on that plot.
 */
type Item = (p: Pieces, dice: Dice) => void;

/**
 * A throw of exactly 1 would point past the end, so the index stops at the last entry: of four
 * entries, 0.6 gives index 2 and 1 gives index 3. The list must not be empty.
 */
const pick = <T>(list: readonly T[], dice: Dice): T =>
  list[Math.min(list.length - 1, Math.floor(dice() * list.length))]!;

const BLOOMS = [0xe8506a, 0xf2c040, 0xf2f2ee, 0xb06ad0] as const;

const pots: Item = (p, dice) => {
  for (const side of [-1, 1]) {
    const s = 0.8 + 0.4 * dice();
    const x = 0.17 * side;
    cyl(p, [x, 0.09 * s, 0], [0.2 * s, 0.18 * s, 0.2 * s], HOUSE.terracotta);
    p.place(clump(false), side < 0 ? 0x5f9440 : 0x6aa044, [x, 0.26 * s, 0], [0.28 * s, 0.26 * s, 0.28 * s], 9 * s);
    // The colour is thrown for only when there is a bloom, so a pot takes two or three throws.
    if (dice() < 0.6) p.place(solid(8), pick(BLOOMS, dice), [x + 0.05, 0.38 * s, 0.03], 0.1);
  }
};

const CLOTHS = [0xe86a4a, 0x4a8ad0, 0xf2f2ee, 0xf2c040, 0x6ab06a, 0xd86aa8] as const;
const LINE = 1.5;

const laundry: Item = (p, dice) => {
  for (const side of [-1, 1]) cyl(p, [(side * LINE) / 2, 0.45, 0], [0.04, 0.9, 0.04], 0x6a4a2c);
  box(p, [0, 0.86, 0], [LINE, 0.012, 0.012], 0xd8d0c0);
  const n = 3 + Math.floor(2 * dice());
  for (let i = 0; i < n; i++) {
    const [w, h] = [0.16 + 0.12 * dice(), 0.2 + 0.16 * dice()];
    const colour = pick(CLOTHS, dice);
    // Three cloths hang at about −0.47, 0 and 0.47. Four are 0.36 apart, still more than the
    // widest cloth, 0.28.
    const x = ((i + 0.6) / (n + 0.2) - 0.5) * LINE;
    box(p, [x, 0.85 - h / 2, 0], [w, h, 0.015], colour, [0, 0, (dice() - 0.5) * 0.12]);
  }
};

const jar: Item = (p) => {
  sph(p, [0, 0.26, 0], [0.48, 0.52, 0.48], 0x6a3a26);
  cyl(p, [0, 0.5, 0], [0.3, 0.06, 0.3], 0x5a2e1e);
  // Its top is at 0.54, just above the rim's 0.53; any lower than the rim, it would vanish inside.
  cyl(p, [0, 0.53, 0], [0.26, 0.02, 0.26], 0x3e6a7a);
};

const FRUIT = [0xf2c040, 0xe8742a, 0xd83a3a] as const;

const tree: Item = (p, dice) => {
  const size = 0.8 + 0.4 * dice();
  const crown = dice() < 0.5 ? 0x5f9a42 : 0x6aa84a;
  // Without fruit, fruitTree returns before it calls hang. A bare tree therefore takes three
  // throws, and a bearing one twelve: four here and two for each of its four fruit.
  const fruit = dice() < 0.6 ? pick(FRUIT, dice) : null;
  fruitTree(p, 0, 0, { size, crown, fruit, hang: (i) => [1.6 * i + dice(), 0.8 + 0.25 * dice()] });
};

const FEATHERS = [0xf2f0e8, 0xb8743a, 0x8a4a2a, 0xf2f0e8] as const;

function chicken(p: Pieces, colour: number, pecking: boolean): void {
  sph(p, [0, 0.12, 0], [0.2, 0.16, 0.26], colour);
  // Comb and beak are placed from the head's y and z, so they follow it down when the bird pecks.
  const [y, z] = pecking ? [0.1, 0.16] : [0.24, 0.12];
  sph(p, [0, y, z], [0.11, 0.12, 0.11], colour);
  box(p, [0, y + 0.07, z], [0.02, 0.05, 0.06], 0xd83a2a);
  cone(p, [0, y - 0.01, z + 0.07], [0.04, 0.06, 0.04], 0xe8a83a, [Math.PI / 2, 0, 0]);
}

export const chickens: Item = (p, dice) => {
  const n = 2 + Math.floor(2 * dice());
  for (let i = 0; i < n; i++) {
    const [x, z, heading] = [(dice() - 0.5) * 0.9, (dice() - 0.5) * 0.4, 6.28 * dice()];
    const pecking = dice() < 0.5;
    chicken(p.frame([x, 0, z], heading), pick(FEATHERS, dice), pecking);
  }
  cyl(p, [0.5, 0.03, 0.2], [0.26, 0.06, 0.26], 0x8a6a44);
};

const LYING = [0, 0, Math.PI / 2] as const;

const wood: Item = (p) => {
  // The upper row starts 0.06 further along z, about half the step of 0.13, so its logs lie over
  // the gaps between the lower ones.
  for (const [y, first] of [
    [0.07, -0.15],
    [0.19, -0.09],
  ] as const)
    for (let i = 0; i < 3; i++)
      p.place(cylinder(6), 0x9a6a3e, [0, y, first + 0.13 * i], [0.12, 0.6 + 0.04 * ((i + 1) % 2), 0.12], LYING);
  box(p, [0, 0.32, 0], [0.7, 0.03, 0.5], 0x6a4a2c, [0.12, 0, 0]);
};

const GOLD = 0xc99a2e;

const shrine: Item = (p) => {
  box(p, [0, 0.35, 0], [0.08, 0.7, 0.08], 0xe8e0d0);
  box(p, [0, 0.72, 0], [0.3, 0.04, 0.3], 0xe8e0d0);
  box(p, [0, 0.84, 0], [0.22, 0.2, 0.2], GOLD);
  p.place(pyramid(), 0xb8442a, [0, 1.02, 0], [0.3, 0.18, 0.3]);
  p.place(pyramid(), GOLD, [0, 1.14, 0], [0.05, 0.16, 0.05]);
  for (const [x, colour] of [
    [-0.1, 0xe8506a],
    [0.1, 0xf2c040],
  ] as const)
    p.place(solid(8), colour, [x, 0.76, 0.12], 0.07);
};

const bench: Item = (p) => {
  box(p, [0, 0.22, 0], [0.7, 0.04, 0.2], 0x8a5a32);
  for (const x of [-0.28, 0.28]) box(p, [x, 0.1, 0], [0.05, 0.2, 0.16], 0x6a4a2c);
};

/** In the order in which they are shuffled. */
export const ITEMS = { pots, laundry, jar, tree, chickens, wood, shrine, bench } as const satisfies Record<
  string,
  Item
>;
/**
 * `satisfies` keeps the keys literal, where a Record annotation would widen this to string. A
 * further key also joins the shuffle and so changes what existing plots show.
 */
export type ItemName = keyof typeof ITEMS;
