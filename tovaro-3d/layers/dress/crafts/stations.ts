/**
 * The benches before pets that craft. Each stands on the ground around its own middle, with its front towards +z,
 * where the pet is.
 */

import { glow } from '../../../art/kit/glow.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import type { Props } from '../props.ts';

/**
 * Names the keys of both ITEMS and BUILD, so a new one does not compile until it has an entry in
 * each. No activity leads to 'chisel' or 'map' by itself: only a recipe can choose them.
 */
export type Station = 'bench' | 'forge' | 'loom' | 'chisel' | 'stove' | 'kiln' | 'hull' | 'mortar' | 'net' | 'map';

/** How much larger they are built than they are described. */
export const SIZE = 1.3;

/** What is being made: the middle of its underside, its size when it is done, and its colour. */
export interface Item {
  /**
   * In the station's own units, before SIZE and the yaw are applied. It has to agree with what
   * BUILD draws there, or the thing floats or sinks.
   */
  at: Vec3;
  /**
   * Full extents. Work starts at 0.3 of them and grows evenly on all axes: at half time the factor
   * is 0.65, so the forge's 0.36 is 0.234 long before SIZE.
   */
  size: Vec3;
  colour: number;
  /**
   * Without it the heat handed to the shader is 0; with it the thing glows in its own colour,
   * pulsing while it is made.
   */
  hot?: boolean;
}

export const ITEMS: Readonly<Record<Station, Item>> = {
  bench: { at: [0.1, 0.82, 0], size: [0.9, 0.08, 0.3], colour: 0xd8a868 },
  forge: { at: [0.42, 0.66, 0.05], size: [0.36, 0.06, 0.1], colour: 0xff7a2a, hot: true },
  loom: { at: [0, 0.565, 0.1], size: [0.8, 0.03, 0.4], colour: 0xc0392b },
  chisel: { at: [0, 0.64, 0], size: [0.42, 0.3, 0.42], colour: 0xc8c0b0 },
  stove: { at: [0, 1.02, 0], size: [0.3, 0.14, 0.3], colour: 0xe8d8a0 },
  kiln: { at: [0.35, 0.6, 0.1], size: [0.22, 0.3, 0.22], colour: 0xb0643a },
  hull: { at: [0, 0.66, 0], size: [1.6, 0.25, 0.5], colour: 0x9a6a3a },
  mortar: { at: [-0.35, 0.79, 0.05], size: [0.16, 0.16, 0.16], colour: 0x6a9a3a },
  net: { at: [0, 0.6, 0.05], size: [0.9, 0.5, 0.02], colour: 0xd8c890 },
  map: { at: [0, 0.76, 0.05], size: [0.6, 0.01, 0.42], colour: 0xe8d8a8 },
};

const WOOD = 0x7a5232;
const DARK = 0x5a3a22;
const LIGHT = 0xa8784a;
const IRON = 0x4a4a50;
const BRIGHT = 0x9a9ea4;
const CLAY = 0xb0643a;
const STONE = 0x9a9284;
const FIRE = glow(0xff8a2a, 1.3);

/**
 * `height` is the middle of the top, not its surface: 0.78 gives a surface at 0.815, where things
 * have to lie. The legs end inside the top, so no gap shows.
 */
function table(p: Props, width: number, height: number, depth: number): void {
  p.box([0, height, 0], [width, 0.07, depth], LIGHT);
  for (const x of BOTH)
    for (const z of BOTH)
      p.box([x * (width / 2 - 0.07), height / 2, z * (depth / 2 - 0.07)], [0.07, height, 0.07], DARK);
}

/**
 * Pieces are given by their middle, full size and colour, some with a turn at the end. What is
 * being made is missing here on purpose: it is drawn anew each frame while it grows.
 */
const BUILD: Readonly<Record<Station, (p: Props) => void>> = {
  bench(p) {
    table(p, 1.4, 0.78, 0.6);
    p.box([-0.45, 0.86, -0.1], [0.5, 0.02, 0.12], BRIGHT);
    p.box([-0.18, 0.88, -0.1], [0.1, 0.08, 0.06], WOOD);
    for (const i of range(4)) p.box([0.98, 0.04 + 0.07 * i, 0], [0.35, 0.06, 0.9], i % 2 ? 0xc89a62 : LIGHT);
    p.box([0.6, 0.85, 0.2], [0.16, 0.06, 0.07], DARK);
    for (const i of range(6)) p.ball([-0.3 + 0.13 * i, 0.03, 0.35], [0.12, 0.04, 0.08], 0xe8c890);
  },
  forge(p) {
    p.box([-0.45, 0.4, -0.15], [0.75, 0.8, 0.7], 0x9a4a32);
    p.box([-0.45, 0.82, -0.15], [0.6, 0.05, 0.55], 0x2a1a12);
    p.box([-0.45, 0.86, -0.15], [0.45, 0.03, 0.4], FIRE);
    // The front of the block is at z 0.2, and this plate reaches from 0.2 to 0.22. Any farther
    // back and the bricks would swallow it.
    p.box([-0.45, 0.45, 0.21], [0.35, 0.25, 0.02], glow(0xffb040, 1.3));
    p.cyl([-0.6, 1.4, -0.35], [0.22, 1.2, 0.22], 0x6e3424);
    p.cyl([0.42, 0.25, 0.05], [0.45, 0.5, 0.45], DARK);
    // Its top, 0.58 + 0.08 = 0.66, carries the hot piece: move it together with the forge's `at`.
    p.box([0.42, 0.58, 0.05], [0.42, 0.16, 0.2], IRON);
    p.box([0.68, 0.6, 0.05], [0.14, 0.09, 0.12], IRON);
    p.box([0.15, 0.18, 0.5], [0.5, 0.35, 0.28], WOOD);
    // The tub is a solid box up to 0.355, so the water shows only because it ends at 0.36.
    p.box([0.15, 0.35, 0.5], [0.45, 0.02, 0.24], 0x4a7a9a);
  },
  loom(p) {
    for (const x of BOTH) for (const z of BOTH) p.box([0.6 * x, 0.6, 0.3 * z], [0.07, 1.2, 0.07], DARK);
    p.box([0, 1.18, -0.3], [1.3, 0.07, 0.07], DARK);
    p.box([0, 0.62, 0.3], [1.25, 0.1, 0.1], WOOD);
    p.box([0, 0.45, -0.3], [1.25, 0.08, 0.08], WOOD);
    // From 0.47 to 1.17, so both ends of each thread vanish in the beams.
    for (const i of range(12)) p.box([-0.5 + 0.09 * i, 0.82, -0.3], [0.012, 0.7, 0.012], 0xf2ede2);
    p.box([0, 0.55, 0], [1.1, 0.02, 0.55], 0xe8dcc0);
    p.box([0, 0.25, 0.65], [0.9, 0.06, 0.3], LIGHT);
    for (const x of BOTH) p.box([0.35 * x, 0.11, 0.65], [0.06, 0.22, 0.24], DARK);
  },
  chisel(p) {
    p.box([0, 0.3, 0], [0.75, 0.6, 0.6], WOOD);
    p.box([0, 0.62, 0], [0.8, 0.04, 0.65], DARK);
    p.box([0.3, 0.67, 0.26], [0.2, 0.06, 0.06], WOOD);
    p.box([0.4, 0.67, 0.26], [0.08, 0.1, 0.1], DARK);
    p.box([-0.28, 0.66, 0.26], [0.2, 0.03, 0.03], BRIGHT);
    for (const i of range(8))
      p.ball([-0.5 + 0.3 * (i % 4), 0.03, 0.42 + 0.15 * Math.floor(i / 4)], [0.14, 0.08, 0.12], STONE);
    p.box([0.75, 0.2, -0.2], [0.4, 0.4, 0.4], STONE);
  },
  stove(p) {
    p.box([0, 0.4, 0], [0.9, 0.8, 0.7], CLAY);
    p.box([0, 0.81, 0], [0.95, 0.04, 0.75], 0x8a4a2a);
    p.box([0, 0.32, 0.36], [0.32, 0.24, 0.02], FIRE);
    p.cyl([0, 0.92, 0], [0.55, 0.2, 0.55], IRON);
    // Narrower than the pot, which leaves an iron rim around it.
    p.cyl([0, 1.02, 0], [0.47, 0.02, 0.47], 0xe8d8b0);
    for (const i of range(5))
      p.box([0.7, 0.05 + 0.1 * Math.floor(i / 3), -0.2 + 0.15 * (i % 3)], [0.4, 0.1, 0.1], LIGHT);
    p.ball([-0.7, 0.27, 0.1], [0.4, 0.55, 0.4], 0x6a3a22);
  },
  kiln(p) {
    p.cyl([0.35, 0.28, 0.1], [0.4, 0.56, 0.4], DARK);
    p.cyl([0.35, 0.58, 0.1], [0.5, 0.05, 0.5], WOOD);
    for (const i of range(9))
      p.box([-0.5 + 0.22 * (i % 3), 0.05 + 0.1 * Math.floor(i / 3), 0.1], [0.2, 0.09, 0.1], 0xa85a36);
    // Its middle is so low that it reaches from -0.3 to 0.6: the ground cuts it off, and a dome
    // remains.
    p.ball([-0.4, 0.15, -0.55], [0.8, 0.9, 0.7], CLAY);
    p.box([-0.4, 0.2, -0.21], [0.25, 0.25, 0.04], FIRE);
    for (const [i, colour] of [0x8a4a2a, 0xb8784a, 0x5a4a3a].entries())
      p.ball([0.78, 0.13, -0.3 + 0.25 * i], [0.2, 0.28, 0.2], colour);
  },
  hull(p) {
    for (const x of BOTH) p.box([0.9 * x, 0.3, 0], [0.12, 0.6, 0.7], DARK);
    p.box([0, 0.62, 0], [2.2, 0.08, 0.1], WOOD);
    for (const i of range(7))
      for (const side of BOTH) {
        // Widest at the middle rib, 0.22, and 0.055 at either end. Dividing by 3 instead of 4
        // would bring the end pairs together at 0.
        const z = 0.22 * side * (1 - Math.abs(i - 3) / 4);
        p.box([-0.9 + 0.3 * i, 0.85, z], [0.05, 0.5, 0.05], LIGHT, [0.5 * side, 0, 0]);
      }
  },
  mortar(p) {
    table(p, 1.1, 0.62, 0.6);
    p.cyl([-0.35, 0.72, 0.05], [0.3, 0.16, 0.3], STONE);
    p.cyl([-0.3, 0.88, 0.0], [0.05, 0.3, 0.05], 0xb8ae98, [-0.4, 0, 0]);
    for (const [i, colour] of [0x4a6a5a, 0x8a4a2a, 0xc8b48a].entries())
      p.cyl([0.15 + 0.16 * i, 0.73, -0.1], [0.12, 0.18, 0.12], colour);
    p.box([0.25, 0.67, 0.15], [0.08, 0.03, 0.22], 0x6a8a3a);
    p.box([0.37, 0.67, 0.15], [0.08, 0.03, 0.22], 0xc8a04a);
  },
  net(p) {
    for (const x of BOTH) p.box([0.6 * x, 0.65, 0], [0.07, 1.3, 0.07], DARK);
    p.box([0, 1.28, 0], [1.3, 0.06, 0.06], DARK);
    for (const i of range(6)) p.box([0, 0.45 + 0.15 * i, 0.02], [1.15, 0.012, 0.012], 0xc8b890);
    // These uprights and the lines across share one plane at z 0.02; the net in the making hangs
    // just before them, from 0.04 to 0.06.
    for (const i of range(8)) p.box([-0.52 + 0.15 * i, 0.85, 0.02], [0.012, 0.8, 0.012], 0xc8b890);
    for (const i of range(3)) p.ball([-0.3 + 0.3 * i, 0.42, 0.04], [0.08, 0.08, 0.08], 0xd83a2a);
  },
  map(p) {
    // The surface is at 0.755 and the sheet starts at 0.76: at the same height the two would
    // flicker.
    table(p, 1, 0.72, 0.7);
    p.cyl([0.38, 0.81, -0.22], [0.06, 0.12, 0.06], 0xf2ede2);
    p.box([0.38, 0.9, -0.22], [0.03, 0.05, 0.03], glow(0xffd24a, 1.3));
    p.box([-0.35, 0.79, 0.2], [0.08, 0.06, 0.06], STONE);
  },
};

/** Builds one into a frame of its own. */
export const buildStation = (station: Station, props: Props): void => BUILD[station](props);
