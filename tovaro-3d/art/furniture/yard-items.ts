/** What players put into their yards. Each stands on its origin and faces +z. */

import { lookup } from '../../core/outside.ts';
import { glow } from '../kit/glow.ts';
import { GOLD, type Place, polish, U } from '../kit/place.ts';
import { gable } from '../kit/shapes.ts';
import { flower, tree, Y } from './garden.ts';
import { hipRoof, sala, spiritHouse } from './pavilions.ts';

const CLOTH = [0xe8d6b0, 0x7ab0d8, 0xe07a6a] as const;
const CLAY = 0xa0583a;
const BLOOMS = [Y.pink, Y.yellow, 0xe05050, 0xb070e0] as const;
/**
 * Made once when the module loads, so every pond uses the same polished value.
 */
const WATER = polish(Y.water);

/**
 * `low` asks for fewer parts. Pieces that are plain enough leave the parameter out and still fit
 * this type.
 */
type Draw = (place: Place, low: boolean) => void;

function swing(place: Place): void {
  for (const side of [-1, 1]) {
    // The legs lean towards each other: the feet stand about 0.49 from the middle and the tops
    // nearly meet under the beam. Tilted, a leg of 1.9 reaches from the ground to 1.84, the height
    // of the beam.
    for (const z of [-1, 1]) place.box([0.62 * side, 0.92, 0.25 * z], [0.08, 1.9, 0.08], Y.wood, [-0.25 * z, 0, 0]);
    place.box([0.62 * side, 0.5, 0], [0.06, 0.06, 0.66], Y.woodD);
    // The ropes span from the top of the seat at 0.595 to the beam at 1.84, so seat, beam and rope
    // length have to change together.
    place.cyl([0.32 * side, 1.22, 0], [0.022, 1.25, 0.022], 0xd8c8a0);
    place.sph([0.62 * side, 1.9, 0], [0.12, 0.1, 0.12], GOLD);
  }
  place.box([0, 1.84, 0], [1.4, 0.09, 0.09], Y.woodD);
  place.box([0, 0.57, 0], [0.8, 0.05, 0.34], Y.woodL);
  place.box([0, 0.615, 0], [0.7, 0.05, 0.3], Y.red);
  for (const side of [-1, 1]) place.box([0.2 * side, 0.642, 0], [0.04, 0.008, 0.3], Y.gold);
}

function bench(place: Place): void {
  for (let i = 0; i < 3; i++) place.box([0, 0.42, -0.1 + 0.14 * i], [1.2, 0.045, 0.12], Y.woodL);
  // The upper slat sits slightly further back than the lower one, in keeping with the backward
  // tilt of 0.15 that the slats share with their posts.
  for (const y of [0.58, 0.76]) place.box([0, y, -0.2 - 0.12 * (y - 0.6)], [1.2, 0.13, 0.04], Y.woodL, [-0.15, 0, 0]);
  for (const side of [-1, 1]) {
    for (const z of [-0.15, 0.2]) place.box([0.52 * side, 0.2, z], [0.06, 0.4, 0.06], Y.woodD);
    place.box([0.52 * side, 0.6, -0.21], [0.06, 0.5, 0.05], Y.woodD, [-0.15, 0, 0]);
    place.box([0.57 * side, 0.6, 0.02], [0.06, 0.04, 0.42], Y.woodD);
    place.box([0.57 * side, 0.5, 0.19], [0.05, 0.18, 0.05], Y.woodD);
  }
  place.box([-0.34, 0.52, -0.06], [0.28, 0.26, 0.09], Y.red, [-0.3, 0.2, 0]);
}

function petBed(place: Place): void {
  place.box([0, 0.21, 0], [0.7, 0.38, 0.58], Y.woodL);
  for (let i = 0; i < 3; i++) place.box([0, 0.1 + 0.11 * i, 0], [0.71, 0.012, 0.59], Y.wood);
  place.add(gable(), [0, 0.4, 0], [0.86, 0.28, 0.7], Y.red);
  place.box([0, 0.69, 0], [0.05, 0.04, 0.72], Y.gold);
  place.box([0, 0.17, 0.292], [0.32, 0.28, 0.02], 0x3a2a20);
  // A disc turned upright rounds off the doorway. It is as wide as the door and centred on its top
  // edge; being 0.001 thicker keeps its face from coinciding with the door's and flickering.
  place.cyl([0, 0.31, 0.292], [0.32, 0.021, 0.32], 0x3a2a20, [Math.PI / 2, 0, 0]);
  place.sph([0, 0.52, 0.352], [0.1, 0.1, 0.02], Y.gold);
  place.cyl([0, 0.035, 0.42], [0.46, 0.06, 0.26], 0xf2e2c4);
  place.cyl([0, 0.068, 0.42], [0.36, 0.01, 0.18], Y.pink);
}

function lamp(place: Place): void {
  place.cyl([0, 0.04, 0], [0.3, 0.08, 0.3], Y.stoneD);
  place.cyl([0, 0.11, 0], [0.2, 0.06, 0.2], Y.stone);
  place.cyl([0, 0.65, 0], [0.08, 1.1, 0.08], Y.woodD);
  place.box([0, 1.22, 0], [0.3, 0.04, 0.3], Y.woodD);
  place.box([0, 1.38, 0], [0.21, 0.28, 0.21], glow(0xffd890, 0.9));
  for (const x of [-1, 1]) for (const z of [-1, 1]) place.box([0.11 * x, 1.38, 0.11 * z], [0.03, 0.3, 0.03], Y.woodD);
  hipRoof(place.at([0, 0, 0]), 1.54, 0.38, 0.15);
  place.sph([0, 1.71, 0], [0.05, 0.07, 0.05], GOLD);
}

function flowerStand(place: Place): void {
  for (const side of [-1, 1]) {
    place.box([0.42 * side, 0.62, -0.14], [0.05, 1.24, 0.05], Y.wood);
    // The front legs lean back by 0.24, from z 0.16 at the foot to -0.12 at the top, where they
    // meet the upright posts.
    place.box([0.42 * side, 0.56, 0.02], [0.045, 1.2, 0.045], Y.wood, [-0.24, 0, 0]);
  }
  // The shelves step back as they rise, from z 0.1 to -0.1, so that the upper pots do not stand
  // over the lower ones.
  for (const [row, [y, z]] of (
    [
      [0.35, 0.1],
      [0.75, 0],
      [1.12, -0.1],
    ] as const
  ).entries()) {
    place.box([0, y, z], [0.88, 0.04, 0.2], Y.woodL);
    for (const [i, x] of [-0.28, 0, 0.28].entries()) {
      // Shifting by the row keeps a bloom colour from repeating within a row or a column. The pots
      // below shift by twice the row, so the nine pairs of bloom and pot all differ: i = 1 in row
      // 1 gives pink in clay.
      const bloom = [0xe05050, Y.yellow, Y.pink][(i + row) % 3]!;
      // Half a turn puts the cone's wide end up. Its point ends inside the shelf, which makes it
      // look like a pot standing there.
      place.cone([x, y + 0.08, z], [0.16, 0.2, 0.16], [CLAY, 0x3f7080, 0xe8dcc0][(i + 2 * row) % 3]!, [Math.PI, 0, 0]);
      place.sph([x, y + 0.19, z], [0.2, 0.14, 0.18], i % 2 ? Y.leafD : Y.leaf);
      for (let k = 0; k < 4; k++)
        flower(place, x + 0.06 * Math.cos(1.6 * k), y + 0.25, z + 0.05 * Math.sin(1.6 * k), bloom, 0.07);
    }
  }
}

function flowerBed(place: Place, low: boolean): void {
  place.box([0, 0.12, 0], [1.2, 0.24, 0.6], CLAY);
  for (const side of [-1, 1]) place.box([0, 0.23, 0.285 * side], [1.2, 0.05, 0.05], 0xb86a48);
  place.box([0, 0.243, 0], [1.1, 0.02, 0.5], Y.soil);
  // The low tier has one row of four plants along the middle, the full one three rows of four. For
  // i = 6 the full bed gives column 2 and row 1, thus x 0.15 and z 0.
  for (let i = 0; i < (low ? 4 : 12); i++) {
    const [x, z] = [-0.45 + 0.3 * (i % 4), low ? 0 : -0.16 + 0.16 * Math.floor(i / 4)];
    place.sph([x, 0.3, z], [0.22, 0.14, 0.17], i % 2 ? Y.leaf : Y.leafD);
    for (const side of [-1, 1])
      flower(place, x + 0.05 * side, 0.385 + 0.02 * (i % 2), z + 0.02 * side, BLOOMS[i % 4]!, 0.09);
  }
}

function lilyPond(place: Place, low: boolean): void {
  place.cyl([0, 0.06, 0], [1.3, 0.12, 0.92], Y.stoneD);
  const stones = low ? 10 : 16;
  for (let i = 0; i < stones; i++) {
    // Spaces the stones evenly round an ellipse that follows the rim, whatever their number; the
    // sizes cycle through 0.2, 0.24 and 0.28.
    const a = (2 * Math.PI * i) / stones;
    const s = 0.2 + 0.04 * (i % 3);
    place.sph([0.62 * Math.cos(a), 0.12, 0.42 * Math.sin(a)], [s, 0.17, s], i % 2 ? Y.stone : 0x948e80);
  }
  place.cyl([0, 0.125, 0], [1.16, 0.02, 0.76], WATER);
  for (const [x, z, s] of [
    [-0.3, 0.08, 0.24],
    [0.24, -0.14, 0.22],
    [0.1, 0.19, 0.18],
    [-0.12, -0.2, 0.15],
  ] as const) {
    place.cyl([x, 0.14, z], [s, 0.012, 0.9 * s], Y.leaf);
    // A strip in the colour of water, just above the leaf, passes for the slit of a lily pad. It
    // runs from 0.1 * s to the edge at 0.5 * s, so nothing has to be cut out.
    place.box([x + 0.3 * s, 0.147, z], [0.4 * s, 0.004, 0.05], Y.water);
  }
  // These are the middles of the first two pads above; move a pad and its blossom has to move too.
  for (const [x, z] of [
    [0.24, -0.14],
    [-0.3, 0.08],
  ] as const) {
    // The petals stand one radian apart and tilt outwards along their own direction, which is why
    // the angle enters both the place and the turn.
    for (let i = 0; i < 6; i++)
      place.add(U.sph, [x + 0.045 * Math.cos(i), 0.19, z + 0.045 * Math.sin(i)], [0.05, 0.12, 0.05], Y.pink, [
        0.6 * Math.sin(i),
        0,
        -0.6 * Math.cos(i),
      ]);
    place.sph([x, 0.19, z], [0.04, 0.05, 0.04], Y.yellow);
  }
  place.sph([-0.05, 0.137, 0.02], [0.05, 0.012, 0.13], 0xe8742a);
}

function clothesline(place: Place): void {
  for (const side of [-1, 1]) {
    place.cyl([0.75 * side, 0.8, 0], [0.06, 1.6, 0.06], Y.woodD);
    place.box([0.75 * side, 1.55, 0], [0.06, 0.05, 0.36], Y.woodD);
    place.box([0, 1.54, 0.14 * side], [1.5, 0.012, 0.012], 0xd8d0c0);
  }
  for (let i = 0; i < 3; i++) {
    // The middle cloth hangs on the front line and the outer two on the back one, with x going
    // -0.45, 0, 0.45.
    const [x, z] = [-0.45 + 0.45 * i, i % 2 ? 0.14 : -0.14];
    place.box([x, 1.28, z], [0.36, 0.5, 0.016], CLOTH[i]!);
    // Slightly wider and thicker than the cloth, so that the hem shows on both faces.
    place.box([x, 1.06, z], [0.362, 0.04, 0.018], [Y.red, Y.white, Y.yellow][i]!);
    for (const side of [-1, 1]) place.box([x + 0.13 * side, 1.55, z], [0.02, 0.06, 0.03], Y.woodL);
  }
}

/** A raised bed with rows of vegetables, or with grain in the middle. */
function rows(place: Place, low: boolean, grain: boolean): void {
  place.box([0, 0.09, 0], [1.1, 0.18, 0.7], Y.soil);
  for (const side of [-1, 1]) {
    place.box([0, 0.1, 0.38 * side], [1.2, 0.2, 0.05], Y.woodL);
    place.box([0.58 * side, 0.1, 0], [0.05, 0.2, 0.74], Y.wood);
  }
  for (let r = 0; r < 3; r++) {
    const z = -0.23 + 0.23 * r;
    place.box([0, 0.185, z], [1.08, 0.02, 0.09], 0x5a3a22);
    // The low tier plants the middle row alone, the one that can carry grain, so a field can still
    // be told from a garden. The soil ridge above is drawn for each row first.
    if (low && r !== 1) continue;
    for (let k = 0; k < 5; k++) {
      const x = -0.44 + 0.22 * k;
      if (grain && r === 1) {
        for (const lean of [-1, 0, 1]) {
          place.cyl([x + 0.03 * lean, 0.32, z], [0.014, 0.28, 0.014], 0xc8a83a, [0, 0, -0.2 * lean]);
          // The ear sits at twice the stalk's offset because the leaning stalk's tip has moved
          // about that far: 0.03 plus 0.14 * sin(0.2) is nearly 0.06.
          place.sph([x + 0.06 * lean, 0.47, z], [0.04, 0.11, 0.04], 0xe0bc50);
        }
        continue;
      }
      place.sph([x, 0.25, z], [0.17, 0.13, 0.15], k % 2 ? Y.leaf : 0x62a044);
      if (r === 0) place.sph([x + 0.03, 0.3, z + 0.04], [0.07, 0.07, 0.07], 0xe05040);
      if (r === 2) place.sph([x, 0.29, z], [0.1, 0.07, 0.09], 0xc8e0a0);
    }
  }
}

function stonePath(place: Place): void {
  for (const [x, z, s] of [
    [-0.4, -0.2, 0.42],
    [0.05, 0.15, 0.38],
    [0.42, -0.15, 0.36],
    [-0.1, -0.28, 0.3],
  ] as const) {
    place.cyl([x, 0.012, z], [s, 0.024, 0.85 * s], Y.stone);
    place.cyl([x, 0.025, z], [0.82 * s, 0.008, 0.7 * s], 0xb4aea0);
  }
}

/**
 * The keys are item ids without their prefixes, as `drawYardItem` looks them up; renaming one
 * stops the items that carry that id from being drawn.
 */
const ITEMS: Readonly<Record<string, Draw>> = {
  swing,
  bench,
  pet_bed: petBed,
  lamp,
  flower_stand: flowerStand,
  flower_bed: flowerBed,
  lily_pond: lilyPond,
  sala,
  fruit_tree: tree,
  orchard(place, low) {
    place.box([0, 0.01, 0], [1.0, 0.02, 1.0], 0x6fa046);
    tree(place, low);
  },
  spirit_house: spiritHouse,
  clothesline,
  garden: (place, low) => rows(place, low, false),
  field: (place, low) => rows(place, low, true),
  stone_path: stonePath,
};

/** Draws an outdoor piece by its item id, with or without its prefixes; false for an id that is none. */
export function drawYardItem(place: Place, itemId: string, low: boolean): boolean {
  // The longer prefix goes first: "furniture_yard_bench" and "yard_bench" both become "bench". An
  // id that starts with "furniture_" alone is left as it is.
  const name = itemId.replace(/^furniture_yard_/, '').replace(/^yard_/, '');
  const draw = lookup(ITEMS, name, undefined);
  draw?.(place, low);
  return draw !== undefined;
}
