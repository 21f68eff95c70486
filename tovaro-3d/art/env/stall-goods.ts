/** What lies on the stalls of each lane of the market, and the board of a stall to let. A stall's id decides it all. */

import { textHash } from '../../core/random.ts';
import { box, cylinder, sphere } from '../../core/shapes.ts';
import type { Place } from '../kit/place.ts';

/** The first draws from a stall's id, 0 to 1. */
const stallDraw = (id: string, k: number): number => textHash(id, k) / 4294967296;

const VACANT_TEXTS = ['招租中', '此摊出租', '欢迎来摆摊', '空摊招租', '摊位出租'] as const;
const VACANT_PAPER = ['#f2e2b8', '#f4d0c0', '#e8e8d0', '#f8e8a8', '#dce8d8'] as const;

/**
 * The draw has to stay below 1, and the 5 has to match the length of the list: a draw of 0.5 gives
 * index 2, the third text.
 */
export const vacantText = (id: string) => VACANT_TEXTS[Math.floor(stallDraw(id, 7) * 5)]!;
export const vacantPaper = (id: string): string => VACANT_PAPER[Math.floor(stallDraw(id, 8) * 5)]!;

type Draw = (k: number) => number;
/** One kind of goods around its own foot; `i` tells the places on a counter apart. */
type Goods = (place: Place, draw: Draw, i: number) => void;

const round = () => sphere(7, 5);
const rod = () => cylinder(7);
/**
 * A quarter turn about z lays a rod's height along x, so the 0.42 in a log's size is its length
 * from side to side.
 */
const LYING = [0, 0, Math.PI / 2] as const;
const FRUIT = [0xf2c040, 0xe8742a, 0xd83a3a, 0x8ac04a] as const;
const JARS = [0xa85a36, 0x3e6a7a, 0x6a4a8a] as const;
const CLOTHS = [0xd83a5a, 0x3a7ad8, 0xe8c040] as const;
/**
 * Needs a filled list and a draw below 1, since the `!` would pass off a miss as a colour. With
 * four fruits, 0.6 gives index 2.
 */
const pick = <T>(list: readonly T[], draw: number): T => list[Math.floor(draw * list.length)]!;

/**
 * Each lane has exactly three kinds, because `stallGoods` multiplies its draw by 3. They are built
 * up from y 0, as their place already lies at counter height.
 */
const GOODS: Readonly<Record<string, readonly [Goods, Goods, Goods]>> = {
  material: [
    (place) => {
      for (const [y, z] of [
        [0.07, -0.065],
        [0.07, 0.065],
        [0.19, 0],
      ] as const)
        place.add(rod(), [0, y, z], [0.12, 0.42, 0.12], 0xa87a4a, LYING);
    },
    (place) => {
      place.add(box(), [0, 0.09, 0], [0.3, 0.18, 0.22], 0x9a9488);
      place.add(box(), [0.04, 0.22, 0], [0.2, 0.1, 0.16], 0x8a847a);
    },
    (place) => {
      place.add(round(), [0, 0.14, 0], [0.3, 0.28, 0.26], 0xe8dcc0);
      place.add(rod(), [0, 0.3, 0], [0.07, 0.06, 0.07], 0xc8a878);
    },
  ],
  food: [
    (place, draw, i) => {
      place.add(rod(), [0, 0.05, 0], [0.34, 0.1, 0.34], 0xb88a4a);
      // Drawn once before the loop, so a basket holds one sort of fruit; adding `i` gives each
      // basket on the counter its own draw.
      const colour = pick(FRUIT, draw(9 + i));
      for (let j = 0; j < 5; j++) {
        const [x, z] = [0.08 * Math.cos(1.3 * j), 0.08 * Math.sin(1.3 * j)];
        place.add(round(), [x, j === 4 ? 0.2 : 0.14, z], [0.11, 0.11, 0.11], colour);
      }
    },
    (place) => {
      for (const x of [-0.11, 0, 0.11]) place.add(rod(), [x, 0.04, 0], [0.1, 0.06, 0.1], 0xf4f0e8);
      place.add(round(), [0, 0.08, 0], [0.08, 0.05, 0.08], 0xd8a040);
    },
    (place) => {
      place.add(box(), [0, 0.08, 0], [0.3, 0.14, 0.2], 0xc89a5a);
      for (const x of [-0.08, 0, 0.08]) place.add(rod(), [x, 0.17, 0], [0.05, 0.14, 0.05], 0xe8d84a, [0, 0, 0.4]);
    },
  ],
  tool: [
    (place) => {
      place.add(rod(), [0, 0.03, 0], [0.03, 0.42, 0.03], 0xc8a070, LYING);
      place.add(box(), [0.2, 0.05, 0], [0.06, 0.08, 0.16], 0x6a6a70);
    },
    (place) => {
      place.add(rod(), [0, 0.03, 0], [0.03, 0.3, 0.03], 0xc8a070, LYING);
      place.add(box(), [0.15, 0.05, 0], [0.06, 0.08, 0.12], 0x5a5a60);
    },
    (place) => {
      for (let j = 0; j < 3; j++)
        place.add(box(), [0, 0.03 + 0.05 * j, 0], [0.32, 0.04, 0.06], j === 1 ? 0xa8a8b0 : 0x8a7a6a);
    },
  ],
  furniture: [
    (place) => {
      place.add(box(), [0, 0.12, 0], [0.22, 0.03, 0.22], 0x8a5a32);
      for (const x of [-0.08, 0.08])
        for (const z of [-0.08, 0.08]) place.add(box(), [x, 0.05, z], [0.03, 0.11, 0.03], 0x6a4a2c);
    },
    (place) => {
      place.add(box(), [0, 0.13, 0], [0.24, 0.26, 0.16], 0x6a3a1e);
      // The strip reaches from z 0.076 to 0.086 and the front of the cabinet lies at 0.08, so the
      // two faces never share a plane and flicker.
      place.add(box(), [0, 0.13, 0.081], [0.02, 0.22, 0.01], 0xc99a2e);
    },
    (place) => {
      place.add(box(), [0, 0.1, 0], [0.3, 0.2, 0.18], 0xd8c098);
      place.add(box(), [0, 0.21, 0], [0.32, 0.02, 0.2], 0x8a5a32);
    },
  ],
  general: [
    (place, draw, i) => {
      place.add(round(), [0, 0.12, 0], [0.2, 0.24, 0.2], pick(JARS, draw(5 + i)));
      place.add(rod(), [0, 0.26, 0], [0.08, 0.04, 0.08], 0x4a2a1a);
    },
    (place, draw, i) => {
      for (let j = 0; j < 2; j++)
        place.add(rod(), [0, 0.06 + 0.11 * j, 0], [0.1, 0.36, 0.1], pick(CLOTHS, draw(12 + i + j)), LYING);
    },
    (place) => {
      place.add(rod(), [0, 0.08, 0], [0.3, 0.16, 0.22], 0xc9a46a);
      place.add(round(), [0, 0.18, 0], [0.2, 0.08, 0.14], 0x8ac04a);
    },
  ],
};

/**
 * These lists may have any length above zero, as the row repeats them. `general` must stay, here
 * as in `GOODS`: it serves lanes without an entry.
 */
const SHELF: Readonly<Record<string, readonly number[]>> = {
  material: [0xa87a4a, 0x9a9488, 0xe8dcc0],
  food: [0xf2c040, 0xd83a3a, 0x8ac04a, 0xe8742a],
  tool: [0x8a8a90, 0xc8a070, 0x6a6a70],
  furniture: [0x8a5a32, 0x6a3a1e, 0xd8c098],
  general: [0xa85a36, 0x3e6a7a, 0xd83a5a, 0xe8c040],
};

const COUNTER = 0.95;
const SHELF_TOP = 1.62;
/**
 * The order counts: a low stall takes the first two places, and a sparse counter those with an
 * even index.
 */
const PLACES = [
  [-0.62, 0.3],
  [-0.2, 0.42],
  [0.22, 0.3],
  [0.62, 0.42],
] as const;

/**
 * Asks for own entries only, so that a lane named like an inherited member, such as "constructor",
 * gets the general goods too.
 */
const ownEntry = <T>(table: Readonly<Record<string, T>>, lane: string): T =>
  Object.hasOwn(table, lane) ? table[lane]! : table.general!;

interface StallGoods {
  /** Every place on the counter, or every other one. */
  counter: boolean;
  /**
   * Fewer pieces: two places on the counter instead of four, and three things in the row at the
   * back instead of six.
   */
  low: boolean;
  /** The row at the back. */
  shelf?: boolean;
}

/** Goods on a stall two metres wide, its front towards +z. */
export function stallGoods(stall: Place, lane: string, id: string, { counter, low, shelf = true }: StallGoods): void {
  const draw = (k: number) => stallDraw(id, k);
  const kinds = ownEntry(GOODS, lane);
  // With `low` set and `counter` off, only the first place is filled. Skipped places keep their
  // index, so the others hold the same goods either way.
  PLACES.slice(0, low ? 2 : 4).forEach(([x, z], i) => {
    if (counter || i % 2 === 0) kinds[Math.floor(draw(i) * 3)]!(stall.at([x, COUNTER, z]), draw, i);
  });
  if (!shelf) return;
  const colours = ownEntry(SHELF, lane);
  // Sizes draw from key 30 on and shapes from key 40 on, so up to ten things keep the two apart.
  for (let j = 0; j < (low ? 3 : 6); j++) {
    const h = 0.12 + 0.14 * draw(30 + j);
    const [shape, width] = draw(40 + j) < 0.5 ? [box(), 0.18] : [round(), 0.2];
    // Both rows run from -0.8 to 0.8: three things 0.8 apart, or six 0.32 apart, which is wider
    // than any of them.
    const x = -0.8 + j * (low ? 0.8 : 0.32);
    // Half the height is added so that the thing stands on the shelf: at a draw of 0.5, h is 0.19
    // and its middle lies at 1.715.
    stall.add(shape, [x, SHELF_TOP + h / 2, -0.45], [width, h, width], colours[j % colours.length]!);
  }
}

/** The board before a stall to let. */
export function vacantBoard(stall: Place, id: string): void {
  const paper = [0xf2e2b8, 0xd8402a, 0xf8e8a8, 0x9a6a3a][Math.floor(stallDraw(id, 3) * 4)]!;
  // Red paper gets gold for both bars, as the red of the usual first bar would hardly show on it.
  const [first, second] = paper === 0xd8402a ? [0xf2d27a, 0xf2d27a] : [0xc03a2a, 0x5a3a22];
  // Up to half a metre to either side and a quarter radian of turn, so that boards in a row don't
  // look lined up.
  const board = stall.at([stallDraw(id, 1) - 0.5, 0, 1.05], [0, (stallDraw(id, 2) - 0.5) * 0.5, 0]);
  // The panels lean against each other: a tilt of 0.2 brings each top about 0.07 inwards, from
  // 0.08 to almost the middle, while the feet spread.
  for (const side of [-1, 1])
    board.add(box(), [0, 0.36, 0.08 * side], [0.46, 0.72, 0.03], 0x6a4a2c, [-0.2 * side, 0, 0]);
  // Has the tilt of the front panel and starts just before its face, so what is added to it lies
  // flat on the board.
  const sheet = board.at([0, 0.38, 0.093], [-0.2, 0, 0]);
  sheet.add(box(), [0, 0.04, 0.006], [0.36, 0.44, 0.012], paper);
  // The paper ends at z 0.012 and both bars at 0.018, so they stand out from it instead of sharing
  // its face.
  sheet.add(box(), [0, 0.12, 0.013], [0.24, 0.05, 0.01], first);
  sheet.add(box(), [0, 0, 0.013], [0.24, 0.04, 0.01], second);
}
