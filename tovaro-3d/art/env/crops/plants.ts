/** The plants of the fields, full-grown on their own roots: a few faces each, since a field holds a hundred. */

import type { BufferGeometry } from 'three';
import { mixedRgb } from '../../../core/outside.ts';
import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { disc, solid } from '../../../core/shapes.ts';
import type { Tint } from '../../../core/triangles.ts';
import { blade, clump } from '../leaves.ts';
import { stirred } from '../stirring.ts';
import type { CropKind, Stage } from './crop.ts';

const STRAW = 0xc8b04a;

/** What a plant is drawn with; `leaf` gives green parts the colour of the weather. */
interface Bed {
  p: Pieces;
  ripe: boolean;
  /**
   * Colours that don't pass through here, such as petals, cobs and ripe ears, look the same on a
   * thirsty plant.
   */
  leaf(colour: number): Tint;
}

/** Blades around a point, which lean outwards; `size` is thickness and length. */
function tuft(p: Pieces, n: number, [thick, long]: readonly [number, number], lean: number, tint: Tint, at = 0): void {
  for (let i = 0; i < n; i++) {
    // `at` is both the height of the blades' feet and an offset to their angle, so a tuft raised
    // to 0.52 is also turned by 0.52 radians.
    const a = (2 * Math.PI * i) / n + at;
    // Odd blades lean 15% more than asked and even ones 15% less; odd ones are also 8% shorter,
    // which keeps the tuft from looking like a regular star.
    const own = lean * (i % 2 ? 1.15 : 0.85);
    const foot = [0.4 * thick * Math.cos(a), at, 0.4 * thick * Math.sin(a)] as const;
    // The turn about x tips the blade towards z and the negative one about z tips it towards x, so
    // together they lean it outwards along `a`. At `a` = 0 only the turn about z is left, and the
    // blade leans towards +x.
    p.place(blade(), tint, foot, [thick, long * (i % 2 ? 0.92 : 1), thick], [own * Math.sin(a), 0, -own * Math.cos(a)]);
  }
}

/** Small round things in a ring. */
function ringOf(p: Pieces, n: number, reach: number, y: number, size: Vec3 | number, colour: number): void {
  for (let i = 0; i < n; i++) {
    const a = (2 * Math.PI * i) / n + 0.4;
    p.place(solid(8), colour, [reach * Math.cos(a), y + 0.05 * (i % 2), reach * Math.sin(a)], size, a);
  }
}

/** Ears that hang from the stalks' tips, or stand on them. */
function grain({ p, ripe, leaf }: Bed, stalk: number, ear: number, lean: number, droop: number): void {
  const high = 0.72;
  tuft(p, 6, [0.1, high], lean, ripe ? stalk : leaf(0x6fae4a));
  if (!ripe) return;
  for (let i = 0; i < 6; i++) {
    const a = (2 * Math.PI * i) / 6;
    // The ears use the same six angles as the stalks and sit as far out as the lean carries the
    // tips: 0.95 × 0.72 × sin 0.3 is about 0.2 for rice, and about 0.1 for wheat with its lean of
    // 0.14.
    const reach = 0.95 * high * Math.sin(lean);
    const at = [reach * Math.cos(a), 0.86 * high, reach * Math.sin(a)] as const;
    // A droop beyond a quarter turn (1.57) points the ear downwards, as rice's 1.9 does; wheat's
    // 0.2 leaves it nearly upright.
    p.place(blade(), ear, at, [0.12, 0.28, 0.12], [droop * Math.sin(a), 0, -droop * Math.cos(a)]);
  }
}

/** A high stalk with long leaves that bend away from it. */
function stalk({ p, leaf }: Bed, high: number, colour: Tint, leaves: number, tint: number): void {
  p.place(blade(), colour, [0, 0, 0], [0.09, high * 1.25, 0.09]);
  for (let i = 0; i < leaves; i++) {
    // 2.1 radians is close to a third of a turn, so the fourth leaf comes to stand almost exactly
    // above the first.
    const a = 2.1 * i;
    const lean = 0.95 - 0.1 * i;
    const turn = [lean * Math.sin(a), 0, -lean * Math.cos(a)] as const;
    // Leaves start at a quarter of `high` and climb from there: corn's five run from 0.26 to 0.81.
    // With no leaves the loop never runs, so the division by `leaves` can't meet a zero.
    p.place(blade(), leaf(tint), [0, high * (0.25 + (0.65 * i) / leaves), 0], [0.1, 0.5, 0.1], turn);
  }
}

/**
 * The foliage is tinted for thirst here, but the stem is used as given; a caller whose stem should
 * fade too must pass it through `leaf` first.
 */
function bush({ p, leaf }: Bed, size: number, high: number, colour: number, stem: Tint): void {
  p.place(blade(), stem, [0, 0, 0], [0.07, high, 0.07]);
  p.place(clump(false), leaf(colour), [0, high, 0], [size, 0.8 * size, size]);
}

function bloom({ p, ripe, leaf }: Bed, petals: number): void {
  tuft(p, 6, [0.12, 0.3], 0.9, leaf(0x5f9f4c));
  for (let i = 0; i < 4; i++) {
    const a = 1.57 * i + 0.5;
    // Four heads a quarter turn apart, each 0.05 higher than the one before, from 0.32 to 0.47.
    const [x, y, z] = [0.15 * Math.cos(a), 0.32 + 0.05 * i, 0.15 * Math.sin(a)];
    p.place(
      blade(),
      leaf(0x5a9a4a),
      [0.4 * x, 0, 0.4 * z],
      [0.03, y + 0.02, 0.03],
      [0.2 * Math.sin(a), 0, -0.2 * Math.cos(a)],
    );
    if (!ripe) {
      p.place(solid(8), leaf(0x8ac05a), [x, y, z], [0.07, 0.11, 0.07]);
      continue;
    }
    p.place(solid(8), petals, [x, y, z], [0.21, 0.1, 0.21], a);
    p.place(solid(4), 0xf2d04a, [x, y + 0.045, z], 0.07);
  }
}

/**
 * The length of this list is also the number of looks that `variants` reports for flowers, so a
 * colour added here is picked up by the fields without further change.
 */
const BLOOMS = [0xf27aa0, 0xf2c23a, 0xe8503a, 0xf29a3a, 0xc07ae0] as const;

/**
 * Used for growing and ripe plants alike, at full size; `plantField` scales the growing ones down.
 * Sprouts never come here. The record type demands an entry for each crop kind.
 */
const PLANTS: Readonly<Record<CropKind, (bed: Bed, variant: number) => void>> = {
  rice: (bed) => grain(bed, 0xe0c050, 0xe2b040, 0.3, 1.9),
  wheat: (bed) => grain(bed, 0xd8b860, 0xc8a040, 0.14, 0.2),
  grass: ({ p, leaf, ripe }) => tuft(p, 8, [0.07, 0.72], 0.5, leaf(ripe ? 0x7ab86a : 0x8ccf6a)),
  veg({ p, leaf, ripe }) {
    tuft(p, 6, [0.24, 0.38], 1.1, leaf(ripe ? 0x4c9440 : 0x7cc85a));
    p.place(clump(false), leaf(ripe ? 0x4c9440 : 0x7cc85a), [0, 0.14, 0], [0.46, 0.34, 0.46]);
    if (ripe) p.place(solid(8), 0xbfe08a, [0, 0.26, 0], [0.3, 0.2, 0.3]);
  },
  chili(bed) {
    bush(bed, 0.46, 0.32, 0x5f9f48, bed.leaf(0x5a8a3a));
    // On the outside of the leaves, where they show.
    if (bed.ripe) ringOf(bed.p, 6, 0.21, 0.24, [0.07, 0.2, 0.07], 0xe0302a);
  },
  corn(bed) {
    stalk(bed, 1.05, bed.leaf(0x6aa84a), 5, 0x7ab84a);
    if (!bed.ripe) return;
    bed.p.place(solid(8), 0xf0c840, [0.08, 0.66, 0], [0.12, 0.28, 0.12], [0, 0, -0.3]);
    bed.p.place(solid(8), 0xf0c840, [-0.06, 0.5, 0.05], [0.12, 0.26, 0.12], [0.2, 0, 0.3]);
    // The tuft starts at 1.05, the height given to `stalk` above, so the two numbers have to
    // change together.
    tuft(bed.p, 3, [0.04, 0.26], 0.4, 0xd8b060, 1.05);
  },
  cane(bed) {
    for (const [x, z, high] of [
      [0.1, 0, 1.25],
      [-0.07, 0.08, 1.1],
      [-0.04, -0.1, 1],
    ] as const)
      bed.p.place(blade(), bed.ripe ? 0x9a6a42 : bed.leaf(0x6aa84a), [x, 0, z], [0.09, 1.2 * high, 0.09]);
    tuft(bed.p, 6, [0.08, 0.62], 0.8, bed.leaf(0x7ab84a), 0.85);
  },
  cassava(bed) {
    // Only the stem is wanted from `stalk`, hence no leaves; the two tufts below, at 0.52 and
    // 0.56, form the crown near its top.
    stalk(bed, 0.5, bed.leaf(0x8a9a52), 0, 0);
    tuft(bed.p, 7, [0.16, 0.4], 1.2, bed.leaf(0x4f9a4a), 0.52);
    tuft(bed.p, 5, [0.12, 0.3], 0.7, bed.leaf(0x62ac54), 0.56);
  },
  cotton(bed) {
    // The ripe stem skips `leaf` and stays brown even when the plant is thirsty, while the foliage
    // still fades.
    bush(bed, 0.48, 0.36, bed.ripe ? 0x7a9a54 : 0x62a252, bed.ripe ? 0x7a5a3a : bed.leaf(0x5a8a3a));
    if (bed.ripe) ringOf(bed.p, 6, 0.19, 0.4, 0.16, 0xf8f6ee);
  },
  jasmine: (bed) => bloom(bed, 0xfaf8f0),
  flower: (bed, variant) => bloom(bed, BLOOMS[variant]!),
  lotus({ p, leaf, ripe }) {
    pads(p, leaf, 1);
    p.place(blade(), ripe ? 0x5a8a3a : leaf(0x5a8a3a), [0.08, 0, 0.1], [0.03, 0.34, 0.03]);
    // Parts of the flower are placed from this point on the stem: a height of 0.06 in the frame is
    // 0.34 above the plant's foot, which matches the stem's 0.34.
    const flower = p.frame([0.08, 0.28, 0.1]);
    if (!ripe) {
      flower.place(solid(8), leaf(0x8ab060), [0, 0.06, 0], [0.11, 0.2, 0.11]);
      return;
    }
    tuft(flower, 7, [0.13, 0.22], 0.95, 0xf2a0c0);
    tuft(flower, 5, [0.11, 0.2], 0.45, 0xf8bcd2);
    flower.place(solid(8), 0xf2d04a, [0, 0.06, 0], [0.1, 0.07, 0.1]);
  },
  pine({ p, leaf, ripe }) {
    tuft(p, 8, [0.12, 0.48], 0.85, leaf(0x5a9450));
    if (!ripe) return;
    p.place(clump(false), 0xe8a43a, [0, 0.3, 0], [0.24, 0.34, 0.24]);
    tuft(p, 3, [0.08, 0.2], 0.4, 0x5f9a4a, 0.44);
  },
};

/**
 * `size` scales both the offsets and the widths, so a sprout's 0.45 shrinks the whole group: the
 * widest pad goes from 0.52 to 0.234. Sprouts need this because `plantField` draws them unscaled.
 */
function pads(p: Pieces, leaf: Bed['leaf'], size: number): void {
  for (const [x, z, wide, colour] of [
    [0, 0, 0.52, 0x4f8a3a],
    [0.3, -0.2, 0.36, 0x5a9a46],
    [-0.24, 0.26, 0.3, 0x62a04c],
  ] as const)
    p.place(disc(7, true), leaf(colour), [size * x, 0.01, size * z], size * wide, 3 * x);
}

/** What has just come up: grain as a bright tuft, the others with two or three leaves. */
function sprout({ p, leaf }: Bed, kind: CropKind): void {
  if (kind === 'lotus') pads(p, leaf, 0.45);
  else if (kind === 'rice' || kind === 'wheat') tuft(p, 4, [0.07, 0.34], 0.35, leaf(0x98e464));
  else tuft(p, 5, [0.11, 0.25], 0.9, leaf(0x9ad868));
}

/** How many looks a kind has. */
export const variants = (kind: CropKind): number => (kind === 'flower' ? BLOOMS.length : 1);

export function cropShape(kind: CropKind, stage: Stage, thirsty: boolean, variant = 0): BufferGeometry {
  // Mixing happens while the shape is built, so a thirsty plant is a geometry of its own; that is
  // why `thirsty` is part of the key below, along with kind, stage and variant.
  const leaf = (colour: number) => (thirsty ? mixedRgb(colour, STRAW, 0.6) : colour);
  return stirred(
    `${kind} ${stage} ${thirsty} ${variant}`,
    (p) => {
      const bed = { p, leaf, ripe: stage === 'ripe' };
      if (stage === 'sprout') sprout(bed, kind);
      else PLANTS[kind](bed, variant);
    },
    // What floats keeps to the water.
    (_, y) => (kind === 'lotus' ? [0, 0.01] : [0.08 * y, 0]),
  );
}
