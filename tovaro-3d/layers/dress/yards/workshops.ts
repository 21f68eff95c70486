/** Behind each workshop lies the yard of its trade: what is made there, what it is made of, and who makes it. */

import { fire } from '../../../art/kit/fire.ts';
import { glow } from '../../../art/kit/glow.ts';
import { rack } from '../../../art/war/camps/props.ts';
import { lookup } from '../../../core/outside.ts';
import { hash1 } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { lightPool, ring } from '../../../core/shapes.ts';
import type { Workshop } from '../../../model/workshops.ts';
import type { Props } from '../props.ts';
import { backyardDepth } from './backyard.ts';
import { CLOTH, EMBERS, LANTERN, YARD } from './colours.ts';
import { shipyard } from './harbour.ts';
import type { Layout, Yard } from './yard.ts';

/** Two rows of things, between the building and the back fence. */
interface Backyard {
  /** On the yard's own floor. */
  p: Props;
  /** Where it ends to both sides. */
  end: number;
  /** The depths of the row next to the building and of that at the fence. */
  near: number;
  far: number;
  /**
   * Workers are added through this, not through `p`. Both measure x and z from the middle of the
   * building, but the yard knows nothing of the raised floor, so each call to `one` in the trades
   * passes `y: FLOOR`.
   */
  yard: Yard;
}

/**
 * A trade may count on room that has been checked and claimed, and on an `end` from NARROWEST to
 * BROADEST. It yields between portions of its work; nothing in it runs until the generator is
 * stepped.
 */
type Trade = (backyard: Backyard) => Generator<void, void>;

/**
 * Caps `end`: buildings wider than 12.8 still get a yard of 12 across.
 */
const BROADEST = 6;
/**
 * With less than this to each side, that is behind a building narrower than 5.2, the fixed offsets
 * of the trades would run into each other, so there is no yard.
 */
const NARROWEST = 2.2;
const FLOOR = 0.05;
/** Half the width of the gate in the back fence. */
const GATE = 1;
/**
 * Turns towards −z, to the fence: for furnaces that open to the yard, and for workers who stand on
 * the building's side of their work.
 */
const BACK = Math.PI;
/**
 * A cylinder's length runs along y; a quarter turn about z lays it along the width.
 */
const LYING = [0, 0, Math.PI / 2] as const;
/**
 * A quarter turn about x points a cylinder's axis along the depth, so that a flat one stands on
 * its rim.
 */
const UPRIGHT = [Math.PI / 2, 0, 0] as const;

/**
 * Fences three sides; the building closes the fourth. `from` must be the larger z, since `from -
 * to` serves as the length of the side rails.
 */
function fence(p: Props, end: number, from: number, to: number): void {
  // Posts stand about 1 apart with one at both ends. From x 3.1 to the gate at 1 the way is 2.1,
  // so n is 2 and posts come at 3.1, 2.05 and 1. The minimum of 1 keeps a very short run from
  // dividing by zero.
  const posts = (x0: number, z0: number, x1: number, z1: number) => {
    const n = Math.max(1, Math.round(Math.hypot(x1 - x0, z1 - z0)));
    for (const i of range(n + 1))
      p.box([x0 + ((x1 - x0) * i) / n, 0.33, z0 + ((z1 - z0) * i) / n], [0.09, 0.7, 0.09], YARD.woodLight);
  };
  for (const side of BOTH) {
    // Stops 1 before the corner, because the run along the back begins with the corner post.
    posts(side * end, from, side * end, to + 1);
    posts(side * end, to, side * GATE, to);
    for (const y of [0.28, 0.52]) {
      p.box([side * end, y, (from + to) / 2], [0.05, 0.06, from - to], YARD.wood);
      p.box([(side * (end + GATE)) / 2, y, to], [end - GATE, 0.06, 0.05], YARD.wood);
    }
  }
}

const smithy: Trade = function* ({ p, end, near, far, yard }) {
  // Turned by BACK, the frame has its +z towards the fence and its x mirrored: the bellows at −1.3
  // stand on the side towards the middle of the yard.
  const f = p.frame(-end + 1.3, near, BACK);
  f.box([0, 0.8, 0], [1.9, 1.6, 1.6], YARD.brick);
  f.box([0, 1.65, 0], [2.1, 0.14, 1.8], YARD.brickDark);
  f.box([0, 0.6, 0.8], [0.9, 0.9, 0.05], YARD.coal);
  f.box([0, 0.24, 0.86], [0.74, 0.18, 0.14], EMBERS);
  // The list for `anim` is new and nobody reads it afterwards, so only what goes into `pieces`
  // stays.
  fire({ pieces: f.pieces, anim: [], low: p.low }, [0, 0.3, 0.88], 0.8);
  f.cyl([0.3, 2.9, -0.2], [0.6, 2.5, 0.6], YARD.brickDark);
  f.cyl([0.3, 4.15, -0.2], [0.78, 0.16, 0.78], YARD.brick);
  f.box([-1.3, 0.45, 0.2], [0.5, 0.4, 0.9], YARD.woodDark);
  f.box([-1.3, 0.74, 0.2], [0.42, 0.14, 0.8], YARD.woodLight, [0.15, 0, 0]);
  yield;
  p.cyl([0.3, 0.24, far], [0.6, 0.48, 0.6], YARD.woodDark);
  p.box([0.3, 0.59, far], [0.6, 0.2, 0.28], YARD.iron);
  p.box([0.68, 0.62, far], [0.2, 0.12, 0.16], YARD.iron);
  p.box([0.2, 0.71, far], [0.32, 0.05, 0.08], EMBERS);
  yard.one('smith', 'hammer', 0.3, far + 0.75, BACK, { y: FLOOR });
  p.box([-end + 1.1, 0.25, far], [1.4, 0.5, 0.6], YARD.wood);
  p.box([-end + 1.1, 0.5, far], [1.28, 0.04, 0.48], YARD.water);
  // Two layers of three bars: `i % 3` gives the place in the layer, `i / 3` rounded down the
  // layer, and the second layer has the other colour.
  for (const i of range(6)) {
    const at = [end - 0.45 - 0.26 * (i % 3), 0.06 + 0.1 * Math.floor(i / 3), far] as const;
    p.box(at, [0.2, 0.09, 0.5], i < 3 ? YARD.steel : 0xc08a4a);
  }
  yield;
  // Scales places and lumps alike, so a heap of any size rests on the ground. `colours` needs two
  // entries. HEAP is declared further down, which works because this body runs only after the
  // module has loaded.
  const heap = (x: number, size: number, colours: readonly number[]) => {
    for (const [i, [dx, y, dz]] of HEAP.entries()) {
      const at = [x + size * dx, size * y, near + size * dz] as const;
      p.ball(at, [0.95 * size, 0.75 * size, 0.9 * size], colours[i % 2]!, i, 0.15);
    }
  };
  heap(end - 0.75, 0.5, [0x8a6a52, 0x6a5a4e]);
  // The bellows reach to −end + 2.85. With an `end` of 2.2 that is 0.65, while this heap would
  // begin near −0.1, so narrow yards go without it.
  if (end > 2.8) heap(end - 1.85, 0.42, [YARD.coal, 0x3a3634]);
  rack(p.pieces.frame([end - 0.3, 0, (near + far) / 2 - 0.1], -Math.PI / 2), [0, 0, 0], true);
};

/** A heap of lumps as large as 1. */
const HEAP = [
  ...[[-0.6, 0.3, -0.5] as const, [0.4, 0.3, -0.6] as const, [0.7, 0.3, 0.3] as const],
  ...[[-0.3, 0.3, 0.6] as const, [0, 0.85, 0] as const],
];

const carpentry: Trade = function* ({ p, end, near, far, yard }) {
  // Layers of 4, 3 and 2 logs. Subtracting `(3 - layer) / 2` centres each layer, which shifts it
  // by half a log against the one below: its logs lie in the grooves, and 0.33 per layer is enough
  // for logs 0.38 thick.
  for (const [layer, y] of [0.19, 0.52, 0.85].entries())
    for (const i of range(4 - layer)) {
      const at = [-end + 1.5 + 0.06 * (i % 2), y, near + 0.39 * (i - (3 - layer) / 2)] as const;
      p.cyl(at, [0.38, 2.5, 0.38], (i + layer) % 2 ? YARD.woodLight : 0x8a5a36, LYING);
    }
  yield;
  for (const i of range(6))
    p.box([end - 1.3, 0.05 + 0.1 * i, near], [2.1, 0.08, 0.9], i % 2 ? 0xd8aa72 : 0xb8885a, 0.03 * (i % 3));
  for (const x of BOTH)
    for (const lean of BOTH) p.box([0.65 * x, 0.33, far], [0.08, 0.72, 0.08], YARD.woodDark, [0.4 * lean, 0, 0]);
  p.box([0, 0.68, far], [2, 0.08, 0.34], 0xd8aa72);
  yard.one('shipwright', 'saw', 0.5, far + 0.7, BACK, { y: FLOOR });
  yield;
  const wheel = p.frame(-end + 0.75, far, 0.5);
  wheel.put(ring(0.07, 12, 4), [0, 0.5, 0], [0.9, 0.9, 0.9], YARD.wood);
  // Each bar crosses the whole wheel, so three of them, 60° apart, make six spokes.
  for (const i of range(3)) wheel.box([0, 0.5, 0], [0.9, 0.07, 0.07], YARD.woodLight, [0, 0, (i * Math.PI) / 3]);
  wheel.cyl([0, 0.5, 0], [0.22, 0.2, 0.22], YARD.woodDark, UPRIGHT);
  for (const i of range(8))
    p.ball([1.6 * hash1(i, 3) - 0.9, 0.02, far - 0.2 + 0.8 * hash1(i, 4)], [0.16, 0.06, 0.11], 0xf0d4a0);
};

const kitchen: Trade = function* ({ p, end, near, far, yard }) {
  const x = -end + 1.9;
  p.box([x, 0.45, near], [2.4, 0.9, 1.1], YARD.clay);
  p.box([x, 0.93, near], [2.5, 0.08, 1.2], YARD.clayDark);
  for (const [i, side] of BOTH.entries()) {
    const wok = x + 0.58 * side;
    p.cyl([wok, 1.05, near], [0.86, 0.2, 0.86], YARD.iron);
    p.cyl([wok, 1.14, near], [0.74, 0.05, 0.74], i ? 0xd8702a : 0xf0e0b0);
    for (const k of range(4))
      p.ball(
        [wok + 0.2 * Math.cos(1.7 * k), 1.17, near + 0.2 * Math.sin(1.7 * k)],
        [0.14, 0.08, 0.12],
        i ? 0x6a9a3a : 0xc8402a,
      );
    p.box([wok, 0.36, near - 0.56], [0.46, 0.4, 0.04], YARD.coal);
    p.box([wok, 0.24, near - 0.58], [0.34, 0.14, 0.04], EMBERS);
  }
  p.cyl([x, 1.9, near + 0.4], [0.36, 1.9, 0.36], YARD.clayDark);
  // The only trade whose worker stands on the fence side: the stove is in the row next to the
  // building and its openings face the fence, so yaw 0 looks at it.
  yard.one('cook', 'stir', x, near - 1.15, 0, { y: FLOOR });
  yield;
  // The jars share the row with the stove and are counted from the far side inwards. The stretch
  // left for them is 2 * end − 3.3; from an `end` of about 3 the cap of four applies.
  for (const i of range(Math.min(4, (end - (x + 1.4)) / 0.8 + 0.6))) {
    const jar = end - 0.5 - 0.8 * i;
    p.ball([jar, 0.4, near], [0.74, 0.86, 0.74], i % 2 ? 0x6a3a22 : 0x8a4e2e);
    p.cyl([jar, 0.83, near], [0.44, 0.1, 0.44], 0x5a2e1a);
  }
  for (const i of range(12)) {
    const at = [-end + 0.8, 0.1 + 0.2 * Math.floor(i / 4), far - 0.3 + 0.21 * (i % 4)] as const;
    p.box(at, [1.1, 0.18, 0.18], i % 2 ? YARD.woodLight : YARD.wood);
  }
  yield;
  for (const [i, tray] of [end - 1.85, end - 0.7].entries()) {
    p.cyl([tray, 0.4, far], [0.09, 0.8, 0.09], YARD.woodDark);
    p.cyl([tray, 0.82, far], [1.05, 0.07, 1.05], YARD.straw);
    for (const j of range(9)) {
      const at = [tray + 0.26 * ((j % 3) - 1), 0.88, far + 0.26 * (Math.floor(j / 3) - 1)] as const;
      p.ball(at, [0.22, 0.07, 0.09], i ? 0xe8a02a : 0xd8302a, j, 0.2);
    }
  }
};

const weaving: Trade = function* ({ p, end, near, far, yard }) {
  // One loom every 2.1, as many as the width holds. The narrowest yard still comes to 1.57 here,
  // so there is at least one.
  for (const x of range((2 * end - 3.2) / 2.1 + 1).map((i) => -end + 1 + 2.1 * i)) {
    for (const side of BOTH)
      for (const z of [-0.5, 0.5]) p.box([x + 0.62 * side, 0.6, far + z], [0.09, 1.2, 0.09], YARD.woodDark);
    for (const z of [-0.5, 0.5]) p.box([x, 1.2, far + z], [1.4, 0.09, 0.09], YARD.wood);
    // CLOTH needs at least six entries. The key is the place within the yard, so yards of equal
    // width have the same colours; looms 2.1 apart never share a key, even around zero, where
    // `trunc` maps everything between −1 and 1 to 0.
    const cloth = CLOTH[Math.floor(6 * hash1(Math.trunc(x), 1))]!;
    p.box([x, 0.72, far], [1.1, 0.04, 1], cloth);
    for (const i of range(3)) p.box([x, 0.745, far - 0.3 + 0.3 * i], [1.1, 0.02, 0.08], 0xf2d27a);
    p.cyl([x, 0.72, far + 0.55], [0.2, 1.2, 0.2], cloth, LYING);
    yard.one('weaver', 'saw', x, far + 1.2, BACK, { y: FLOOR });
    yield;
  }
  const [line, from, to] = [end - 0.35, far - 0.7, near + 0.5];
  for (const z of [from, to]) p.cyl([line, 0.95, z], [0.1, 1.9, 0.1], YARD.woodDark);
  p.box([line, 1.85, (from + to) / 2], [0.06, 0.06, to - from + 0.3], YARD.woodLight);
  // Four cloths share the line with gaps of 0.1. In a yard 6.2 deep the line is 4.4 long, so each
  // gets 1.1 and is 1 wide.
  const width = (to - from) / 4;
  for (const i of range(4)) {
    const z = from + (i + 0.5) * width;
    p.box([line, 1.25, z], [0.06, 1.2, width - 0.1], CLOTH[i + 1]!);
    p.box([line, 0.75, z], [0.07, 0.1, width - 0.1], 0xf2d27a);
  }
  yield;
  for (const [i, dye] of [0x2a4a9a, 0xc8302a, 0xe8b03a].entries()) {
    const z = far - 0.35 + 0.85 * i;
    p.cyl([end - 1.05, 0.32, z], [0.76, 0.64, 0.76], YARD.wood);
    p.cyl([end - 1.05, 0.63, z], [0.64, 0.06, 0.64], dye);
  }
};

const JARS = [0x8a4a2a, 0xb8784a, 0x5a4a3a] as const;

const pottery: Trade = function* ({ p, end, near, far, yard }) {
  const x = -end + 1.6;
  const kiln = p.frame(x, near - 0.2, BACK);
  kiln.ball([0, 0.2, 0], [2.7, 3.2, 2.5], YARD.clay);
  kiln.cyl([0, 0.12, 0], [2.9, 0.3, 2.7], YARD.clayDark);
  kiln.box([0, 0.55, 1.1], [1, 1.1, 0.4], YARD.clayDark);
  kiln.box([0, 0.48, 1.3], [0.7, 0.86, 0.04], 0x1a1210);
  kiln.box([0, 0.2, 1.34], [0.56, 0.2, 0.1], EMBERS);
  fire({ pieces: kiln.pieces, anim: [], low: p.low }, [0, 0.24, 1.36], 0.7);
  kiln.cyl([0, 2.1, 0], [0.5, 1, 0.5], YARD.clayDark);
  yield;
  // Keeps the middle of the last column at least 1.6 from that of the kiln. With an `end` of 3
  // there are 2.4 to fill: 2.4 / 0.52 is 4.6, rounded down and plus one makes 5 columns.
  const columns = Math.min(7, Math.floor((end - 0.4 - (x + 1.6)) / 0.52) + 1);
  for (const i of range(2 * columns)) {
    const [jar, z] = [end - 0.4 - 0.52 * (i % columns), near - 0.5 + 0.62 * Math.floor(i / columns)];
    const colour = JARS[i % 3]!;
    if (i % 3 === 1) {
      p.cyl([jar, 0.22, z], [0.36, 0.44, 0.36], colour);
      p.cyl([jar, 0.46, z], [0.42, 0.05, 0.42], 0xa8683a);
    } else {
      // Only 0 and 2 remain for `i % 3` here: 0 is the tall round jar, 2 the squat one.
      p.ball([jar, i % 3 ? 0.2 : 0.3, z], [0.48, i % 3 ? 0.4 : 0.6, 0.48], colour);
      p.cyl([jar, i % 3 ? 0.4 : 0.61, z], [0.26, 0.1, 0.26], 0x7a3a22);
    }
  }
  yield;
  p.cyl([0.9, 0.22, far], [0.5, 0.44, 0.5], YARD.woodDark);
  p.cyl([0.9, 0.47, far], [0.78, 0.07, 0.78], YARD.woodLight);
  p.ball([0.9, 0.63, far], [0.34, 0.36, 0.34], YARD.clay);
  yard.one('vendor', 'stir', 0.9, far + 0.8, BACK, { y: FLOOR });
  for (const i of range(4)) p.ball([-end + 0.7 + 0.35 * i, 0.12, far], [0.6, 0.36 + 0.1 * (i % 2), 0.55], 0x9a5a3a, i);
};

/** The floor has the colour of what falls on it. */
const TRADES: Readonly<Record<Exclude<Workshop, 'shipyard'>, readonly [trade: Trade, floor: number]>> = {
  smelter: [smithy, 0x8a7c6a],
  carpentry: [carpentry, 0xc0a070],
  kitchen: [kitchen, 0xb89c78],
  weaving: [weaving, 0xb8a47c],
  kiln: [pottery, 0xb08058],
};

/**
 * Finds the trade, then the deepest room on offer, then lays floor, fence and lanterns before the
 * trade fills them. Every early return comes before the first thing is drawn, so a building
 * without room is left with nothing half done.
 */
export const workshop: Layout = function* (yard) {
  const { building, w, d } = yard;
  const { city } = yard.ground;
  // A building that names no workshop is known by its id, as a kiln whose id is `kiln`.
  const name = building.workshop ?? building.id;
  if (name === 'shipyard') return yield* shipyard(yard);
  const known = lookup(TRADES, name, null);
  const end = Math.min(w / 2 - 0.4, BROADEST);
  if (!known || end < NARROWEST) return;
  const [trade, ground] = known;
  const front = -d / 2 - 0.35;
  // The arguments of `fits` and `free`: middle and half sizes. With d = 6 and a depth of 6.2 the
  // yard runs from −3.35 to −9.2, so its middle is −6.275 and its half depth 2.925.
  const roomOf = (depth: number) => [0, (front - d / 2 - depth) / 2, end, (depth - 0.35) / 2] as const;
  // Depths are tried with `fits`, which records nothing. `free` also adds to `standing`, so it is
  // called once, for the depth chosen.
  const depth = backyardDepth(building, city.officials, (depth) => yard.fits(...roomOf(depth)));
  if (!depth || !yard.free(...roomOf(depth))) return;
  const back = -d / 2 - depth;
  const p = yard.props.frame(0, 0, 0, FLOOR);
  p.box([0, -0.05, (front + back) / 2], [2 * end + 0.1, 0.1, front - back + 0.1], ground);
  fence(p, end, front, back);
  for (const side of BOTH) {
    p.box([side * GATE, 0.6, back], [0.1, 1.2, 0.1], YARD.woodDark);
    p.ball([side * GATE, 1.35, back], [0.3, 0.34, 0.3], LANTERN);
  }
  // What they and the fires light at night.
  p.put(lightPool(), [0, 0.02, (front + back) / 2], [2 * end, 1, front - back], glow(ground, 0.4));
  yield;
  // Leaves `near` and `far` exactly depth − 3 apart, so a shallower yard brings the rows closer
  // together while their distances to wall and fence stay the same.
  yield* trade({ p, end, near: -d / 2 - 1.55, far: back + 1.45, yard });
};
