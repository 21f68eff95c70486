/** The ground of a home's yard: grass, the way from the door to the gate, and a fence. The gate lies at +z. */

import { tileHash } from '../../core/random.ts';
import { glow } from '../kit/glow.ts';
import { GOLD, type Place, polish, U } from '../kit/place.ts';
import { bush, flower, leaves, Y } from './garden.ts';

/** Width and depth by house level. */
export const YARD_SIZE: readonly (readonly [number, number])[] = [
  [5.6, 2.35],
  [7, 2.8],
  [8.6, 3.4],
  [10, 3.95],
];

/**
 * The tables for grass, posts, fence heights and `FENCES` are all indexed by the level from 0 to
 * 3, so a further level needs an entry in each.
 */
const GRASS = [0x7aa84a, 0x6fa046, 0x5f9a3e, 0x5a9a46] as const;
const POST = [Y.woodD, 0x8a7a3a, Y.stoneD, Y.white] as const;
const FENCE = [0.55, 0.7, 0.6, 0.75] as const;
/**
 * Width of the opening in the front fence; both the gate posts and the front runs are placed from
 * it.
 */
const GATE = 1;

/** A run of fence along x, `length` long, standing on the origin. */
type Fence = (place: Place, length: number, h: number, low: boolean) => void;

/**
 * One style per level, in order. Each draws its run centred on the origin, and `yard` turns and
 * moves it into place.
 */
const FENCES: readonly Fence[] = [
  (place, length, h) => {
    const count = Math.max(2, Math.round(length / 0.22));
    // Counts up to and including `count`, so a board stands at both ends. A length of 2.35 gives
    // count 11 and thus 12 boards, about 0.21 apart.
    for (let i = 0; i <= count; i++) {
      const x = (i / count - 0.5) * length;
      // The hash varies the heights but gives the same ones at every drawing. The length is part
      // of its input, so runs of different length differ while equal ones match.
      const tall = h * (0.9 + 0.14 * tileHash(i, Math.round(10 * length)));
      place.box([x, tall / 2, 0], [0.09, tall, 0.03], i % 3 ? Y.woodL : 0xa26c3e);
      place.add(U.cone4, [x, tall + 0.03, 0], [0.13, 0.07, 0.04], Y.woodL);
    }
    for (const y of [0.3, 0.75]) place.box([0, y * h, -0.03], [length, 0.05, 0.03], Y.wood);
  },
  (place, length, h, low) => {
    // One slab replaces the canes in the low tier; a run of 2.8 would otherwise take 29 of them.
    if (low) place.box([0, h / 2, 0], [length, h, 0.05], Y.bamboo);
    else {
      const count = Math.max(2, Math.round(length / 0.1));
      for (let i = 0; i <= count; i++) {
        const tall = h * (0.9 + 0.1 * tileHash(i, Math.round(10 * length)));
        place.cyl([(i / count - 0.5) * length, tall / 2, 0], [0.055, tall, 0.055], i % 3 ? Y.bamboo : 0xc8b46a);
      }
    }
    for (const y of [0.22, 0.52]) place.cyl([0, y, 0.035], [0.05, length, 0.05], 0x8a7a3a, [0, 0, Math.PI / 2]);
  },
  (place, length, h) => {
    // A core thinner than the stones set into it: 0.15 against 0.18. It shows through the gaps
    // between them as mortar.
    place.box([0, h / 2, 0], [length, h, 0.15], Y.stoneD);
    const columns = Math.max(1, Math.round(length / 0.34));
    for (let row = 0; row < 3; row++)
      for (let i = 0; i < columns; i++) {
        // Stretches the stones to fill the run exactly, so none is cut at the end. A length of 3.4
        // takes ten columns of 0.34, each stone being 0.03 narrower for the joint.
        const w = length / columns;
        const x = (i + 0.5) * w - length / 2;
        const tone = [Y.stone, 0xb4ae9e, 0x9c9688][Math.floor(3 * tileHash(i, row, Math.round(10 * length)))]!;
        place.box([x, (row + 0.5) * (h / 3), 0], [w - 0.03, h / 3 - 0.025, 0.18], tone);
      }
    place.box([0, h + 0.03, 0], [length + 0.04, 0.06, 0.24], Y.stone);
  },
  (place, length, h) => {
    place.box([0, h / 2, 0], [length, h, 0.14], Y.white);
    place.box([0, 0.07, 0], [length + 0.03, 0.14, 0.2], 0xc8bfa8);
    const panels = Math.max(1, Math.round(length / 0.8));
    for (let i = 0; i < panels; i++)
      for (const side of [-1, 1]) {
        const x = ((i + 0.5) / panels - 0.5) * length;
        // Leaves 0.2 between neighbouring panels. A run of 3.95 has five fields of 0.79 and so
        // panels 0.59 wide; a field must stay wider than 0.2 for a panel to have any width.
        place.box([x, 0.56 * h, 0.072 * side], [length / panels - 0.2, 0.5 * h, 0.012], 0xdcd2ba);
        place.add(U.box, [x, 0.56 * h, 0.08 * side], [0.12, 0.12, 0.012], GOLD, [0, 0, Math.PI / 4]);
      }
    place.box([0, h + 0.02, 0], [length + 0.02, 0.06, 0.22], GOLD);
  },
];

function path(place: Place, level: number, D: number): void {
  const count = Math.max(3, Math.round(D / 0.42));
  // Fits whole steps into the depth: at 2.35 there are six, each about 0.39 long, and the way ends
  // flush at both sides.
  const step = D / count;
  if (level === 0) {
    place.box([0, 0.005, 0], [0.64, 0.012, D], 0xb89a6a);
    for (let i = 0; i < 3 * count; i++) {
      // Pebbles stay within 0.25 of the middle, inside the track's half width of 0.32, and 0.1
      // short of its ends.
      const [x, z] = [0.5 * (tileHash(i, 1) - 0.5), (tileHash(i, 2) - 0.5) * (D - 0.2)];
      place.sph([x, 0.011, z], [0.1, 0.014, 0.08], i % 2 ? 0xa88a5a : 0xc8b084);
    }
    return;
  }
  for (let i = 0; i < count; i++) {
    const z = (i + 0.5) * step - D / 2;
    if (level === 1) {
      const x = 0.12 * ((i % 2) - 0.5);
      place.cyl([x, 0.01, z], [0.48, 0.03, 0.38], Y.stoneD);
      place.cyl([x, 0.02, z], [0.43, 0.03, 0.34], i % 2 ? Y.stone : 0xb4ae9e);
    } else if (level === 2) {
      for (const side of [-1, 1]) {
        // In odd rows the right slab grows to 0.36 and the left shrinks to 0.24, while both
        // centres move by 0.03. The middle joint therefore stays put and only the outer edges
        // shift.
        const w = 0.3 + 0.06 * (i % 2) * side;
        place.box(
          [0.17 * side + 0.03 * (i % 2), 0.012, z],
          [w, 0.025, step - 0.04],
          (i + side) % 3 ? 0x9e968a : 0xaca498,
        );
      }
    } else {
      place.box([0, 0.012, z], [0.8, 0.025, step - 0.04], 0xd8d0c0);
      place.add(U.box, [0, 0.02, z], [0.2, 0.015, 0.2], 0xb8a888, [0, Math.PI / 4, 0]);
    }
  }
  if (level === 3) for (const side of [-1, 1]) place.box([0.44 * side, 0.025, 0], [0.05, 0.05, D], 0xb8a888);
}

function gateLamp(place: Place): void {
  // The arm reaches back from the lamp, whose middle is the origin, into the post behind it.
  place.box([0, 0.11, -0.03], [0.03, 0.03, 0.12], Y.woodD);
  place.box([0, 0, 0], [0.09, 0.13, 0.09], glow(0xffc870, 0.95));
  place.add(U.cone4, [0, 0.09, 0], [0.17, 0.07, 0.17], Y.woodD);
  place.box([0, -0.075, 0], [0.11, 0.02, 0.11], Y.woodD);
}

function gate(place: Place, level: number, h: number): void {
  // Middle of a post. With a width of 0.14 it ends at 0.63, exactly where `yard` starts the front
  // fence.
  const x = GATE / 2 + 0.06;
  const post = POST[level]!;
  const tall = 1.5 * h;
  for (const side of [-1, 1]) {
    place.box([x * side, tall / 2, 0], [0.14, tall, 0.14], post);
    gateLamp(place.at([(x + 0.17) * side, 0.62 * tall, 0.09]));
    if (level >= 2) place.box([x * side, tall + 0.01, 0], [0.2, 0.05, 0.2], level === 3 ? GOLD : Y.stone);
  }
  // The two lower levels get a beam with climbing plants and stop here; the upper two go on to a
  // tiled roof.
  if (level < 2) {
    place.box([0, tall + 0.05, 0], [1.42, 0.07, 0.1], Y.wood);
    // Climbing flowers over the way in.
    for (let i = 0; i < 9; i++) {
      const at = (i - 4) * 0.17;
      place.sph([at, tall + 0.1 + 0.03 * (i % 2), 0.02 * (i % 3)], [0.24, 0.16, 0.2], i % 2 ? Y.leaf : Y.leafD);
      flower(place, at + 0.04, tall + 0.17, 0.08, i % 3 ? Y.pink : Y.white, 0.1);
    }
    return;
  }
  const top = tall + 0.55;
  const tiles = level === 3 ? polish(0x2f6a4a) : Y.red;
  for (const side of [-1, 1]) {
    // A slimmer post inside the lower one carries on up to the roof, 0.55 above the first post's
    // top.
    place.box([x * side, top / 2, 0], [0.1, top, 0.1], post);
    // The slopes tilt in opposite ways and their inner ends overlap a little at the middle, where
    // the ridge piece covers the seam.
    place.box([0.36 * side, top + 0.19, 0], [0.84, 0.05, 0.56], tiles, [0, 0, -0.42 * side]);
    place.box([0.36 * side, top + 0.2, 0.28], [0.86, 0.08, 0.04], Y.gold, [0, 0, -0.42 * side]);
    place.cone([0.76 * side, top + 0.1, 0.28], [0.06, 0.2, 0.06], GOLD, [0, 0, -0.6 * side]);
  }
  place.box([0, top + 0.02, 0], [1.36, 0.08, 0.13], post);
  place.box([0, top + 0.38, 0], [0.08, 0.06, 0.6], Y.gold);
  place.cone([0, top + 0.5, 0.26], [0.06, 0.24, 0.06], GOLD, [0.4, 0, 0]);
}

/** Tufts and small flowers, thinly sown; they are flat enough for furniture to stand on. */
function meadow(place: Place, W: number, D: number): void {
  // Five per unit of area, 66 for the smallest yard; the cap keeps a larger area from growing the
  // count without end.
  const count = Math.min(300, Math.round(5 * W * D));
  for (let i = 0; i < count; i++) {
    // Position and kind use the hash numbers 3, 4 and 5, apart from the path's 1 and 2, so the
    // patterns do not echo one another.
    const [x, z] = [(tileHash(i, 3) - 0.5) * (W - 0.3), (tileHash(i, 4) - 0.5) * (D - 0.3)];
    // Keeps the way to the gate free. The places that fall there are dropped, not moved, so fewer
    // plants appear than counted.
    if (Math.abs(x) < 0.55) continue;
    const kind = tileHash(i, 5);
    // One draw decides both the plant and its colour: below 0.07 white, below 0.12 yellow, below
    // 0.16 pink, and grass blades above that.
    if (kind < 0.16) flower(place, x, 0.04, z, kind < 0.07 ? Y.white : kind < 0.12 ? Y.yellow : Y.pink, 0.06);
    else
      for (const lean of [-0.5, 0, 0.5])
        place.add(U.cone4, [x + 0.05 * lean, 0.04, z], [0.022, 0.1, 0.022], kind < 0.5 ? Y.leafD : Y.leaf, [
          0,
          0,
          -lean,
        ]);
  }
}

/** Flowers along the fences, where no furniture may stand anyway. */
function borders(place: Place, W: number, D: number): void {
  const blooms = [Y.pink, Y.white, Y.yellow, 0xb070e0] as const;
  const clump = (x: number, z: number, i: number) => {
    const s = 0.85 + 0.3 * tileHash(i, 7);
    leaves(place, [x, 0.07 * s, z], [0.26 * s, 0.17 * s, 0.22 * s], i % 2 ? Y.leaf : Y.leafD);
    for (let k = 0; k < 3; k++) {
      // Steps of 2.1 put three flowers about a third of a turn apart; adding i turns each clump
      // differently.
      const a = 2.1 * k + i;
      flower(place, x + 0.07 * Math.cos(a), 0.16 * s + 0.02 * k, z + 0.06 * Math.sin(a), blooms[i % 4]!, 0.08);
    }
  };
  // Runs on through both sides, so left and right differ in size, leaf and bloom.
  let i = 0;
  for (const side of [-1, 1]) {
    // Ends 0.6 short of the front to leave the corners to the bushes; the row below starts at 0.95
    // to stay clear of the gate and its lamps.
    for (let z = -D / 2 + 0.2; z < D / 2 - 0.6; z += 0.34) clump(side * (W / 2 - 0.17), z, i++);
    for (let x = 0.95; x < W / 2 - 0.6; x += 0.34) clump(side * x, D / 2 - 0.17, i++);
  }
}

/** `level` counts from 0. */
export function yard(place: Place, level: number, W: number, D: number, low: boolean): void {
  const grass = GRASS[level]!;
  // Its top lies at y 0, the level on which everything else stands, and it is 0.3 wider than the
  // yard so that the side fences have ground under them.
  place.box([0, -0.02, 0], [W + 0.3, 0.04, D], grass);
  if (!low) {
    meadow(place, W, D);
    borders(place, W, D);
  }
  path(place, level, D);
  const h = FENCE[level]!;
  // Draws a fence between two points on the ground, in this level's style.
  const run = (x0: number, z0: number, x1: number, z1: number) => {
    const length = Math.hypot(x1 - x0, z1 - z0);
    if (length < 0.05) return;
    // Negative because a positive turn about y carries +x towards -z. A side run, which goes along
    // +z, gets -π / 2.
    const turn = -Math.atan2(z1 - z0, x1 - x0);
    FENCES[level]!(place.at([(x0 + x1) / 2, 0, (z0 + z1) / 2], [0, turn, 0]), length, h, low);
  };
  // Each side takes one run along the depth and one from the gate post to the corner. No fence is
  // drawn at -D / 2.
  for (const side of [-1, 1]) {
    run((side * W) / 2, -D / 2, (side * W) / 2, D / 2);
    run((side * GATE) / 2 + 0.13 * side, D / 2, (side * W) / 2, D / 2);
    if (!low) bush(place, side * (W / 2 - 0.32), D / 2 - 0.32, 1, side < 0 ? Y.pink : Y.yellow);
  }
  gate(place.at([0, 0, D / 2]), level, h);
}
