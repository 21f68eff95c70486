/** What lies on shelves, in corners and in baskets. Each stands on its origin. */

import type { Paint } from '../kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { frustum } from '../kit/shapes.ts';
import { shaded } from '../kit/tones.ts';

/**
 * Cylinders stand along y. A quarter turn about z lays them along x, and one about x lays them
 * front to back; the latter also lays a torus flat.
 */
const SIDEWAYS = [0, 0, Math.PI / 2] as const;
const AWAY = [Math.PI / 2, 0, 0] as const;

/** A pyramid of logs lying front to back, `base` of them below. */
export function logs(place: Place, base: number, length: number, width: number, colours: readonly number[]): void {
  // The count runs on through all rows, so the colours continue from one row to the next instead
  // of starting again. A base of 3 makes 3 + 2 + 1 = 6 logs.
  let count = 0;
  for (let row = 0; row < base; row++)
    for (let i = 0; i < base - row; i++) {
      // Each row is centred on the origin. With a base of 3 and a width of 0.2, the lowest logs
      // lie at -0.2, 0 and 0.2 and the next at -0.1 and 0.1, over the gaps.
      const x = (i - (base - row - 1) / 2) * width;
      // Round logs resting in the gaps rise by half the square root of 3, about 0.87 of their
      // width, per row. The 0.5 puts the lowest row on the ground.
      const y = width * (0.5 + 0.87 * row);
      const colour = colours[count++ % colours.length]!;
      place.cyl([x, y, 0], [width, length, width], colour, AWAY);
      for (const end of [-1, 1]) {
        place.cyl([x, y, (end * length) / 2], [0.84 * width, 0.01, 0.84 * width], 0xd9b07a, AWAY);
        // The inner disc is centred 0.003 further out than the pale one, so it ends 0.008 beyond
        // the log against 0.005 and is not swallowed by it.
        place.cyl([x, y, (end * (length + 0.006)) / 2], [0.4 * width, 0.01, 0.4 * width], 0xb88a54, AWAY);
      }
    }
}

const SILVER = polish(0xb8bcc0);

export function ingot(place: Place, metal: Paint, size = 1): void {
  place.add(frustum(), [0, 0.06 * size, 0], [0.17 * size, 0.12 * size, 0.4 * size], metal);
}

/** Three ingots side by side, the middle one raised. */
export function ingots(place: Place): void {
  // Only the middle index is 0 and so counts as false: that ingot is silver and raised by 0.09,
  // while -1 and 1 give gold ones on the ground.
  for (const i of [-1, 0, 1]) ingot(place.at([0.17 * i, i ? 0 : 0.09, 0]), i ? GOLD : SILVER);
}

export function sack(place: Place, size = 0.4, colour: number = HALL.cloth): void {
  place.sph([0, 0.4 * size, 0], [size, 0.86 * size, 0.86 * size], colour);
  place.cyl([0, 0.06 * size, 0], [0.74 * size, 0.12 * size, 0.66 * size], colour);
  place.cyl([0, 0.82 * size, 0], [0.24 * size, 0.06 * size, 0.24 * size], 0x8a6a3a);
  // Turned over, the cone has its tip at the tie and widens upwards, like the gathered mouth of a
  // sack.
  place.cone([0, 0.93 * size, 0], [0.4 * size, 0.22 * size, 0.36 * size], colour, [Math.PI, 0, 0]);
}

/** A barrel with iron hoops. */
export function barrel(place: Place, w = 0.56, h = 0.8, wood: number = HALL.teakLight): void {
  // Five rings, each a fifth of the height and centred on the odd tenths, stack without gaps. A
  // different number of rings needs another height share than 0.2.
  for (const [y, share] of [
    [0.1, 0.84],
    [0.3, 0.96],
    [0.5, 1],
    [0.7, 0.96],
    [0.9, 0.84],
  ] as const)
    place.cyl([0, y * h, 0], [share * w, 0.2 * h, share * w], shaded(wood, y === 0.5 ? 1.04 : 0.96));
  for (const y of [0.2, 0.8]) place.cyl([0, y * h, 0], [0.95 * w, 0.05 * h, 0.95 * w], 0x4a4640);
  place.cyl([0, h - 0.005, 0], [0.74 * w, 0.012, 0.74 * w], shaded(wood, 0.7));
}

/** Rope laid in rings, each a little narrower than the one below. */
export function coil(place: Place, w = 0.7, rings = 3): void {
  for (let i = 0; i < rings; i++) {
    // With the defaults the rings measure 0.7, 0.65 and 0.6 across. `w` must stay above 0.05 times
    // the last index, or the top ring shrinks to nothing.
    const across = w - 0.05 * i;
    place.add(U.torus, [0, 0.045 + 0.075 * i, 0], [across, across, 0.8], i % 2 ? 0xb8945c : 0xc8a870, AWAY);
  }
}

/** Sacks piled on each other along x, `base` of them below. */
export function sacks(place: Place, base: number, size: number, colours: readonly number[]): void {
  let count = 0;
  for (let row = 0; row < base; row++)
    for (let i = 0; i < base - row; i++) {
      const x = (i - (base - row - 1) / 2) * 0.93 * size;
      // A row rises by 0.68 of the size, less than a sack's height, so the upper sacks sink into
      // the lower ones. The shift along z reads `count` before the next line raises it, so shift
      // and colour belong to the same sack.
      const spot = place.at([x, 0.68 * size * row, (count % 2 ? 0.06 : -0.06) * size], [0, 0.7 * i + row, 0]);
      sack(spot, size, colours[count++ % colours.length]!);
    }
}

export function bananas(place: Place): void {
  for (let i = 0; i < 5; i++) {
    const lean = (i - 2) * 0.34;
    place.add(U.sph, [0.1 * (i - 2) * 0.8, 0.13, 0.02], [0.075, 0.28, 0.09], 0xf0c840, [0.25, 0, -lean]);
  }
  place.cyl([0, 0.27, -0.02], [0.06, 0.08, 0.06], 0x8a7a2a);
}

export function coconuts(place: Place): void {
  for (const [x, y, z] of [
    [-0.12, 0.1, 0.03],
    [0.12, 0.1, -0.02],
    [0, 0.26, 0],
  ] as const) {
    place.sph([x, y, z], [0.22, 0.2, 0.22], 0x7a5230);
    place.cyl([x, y + 0.09, z + 0.02], [0.07, 0.03, 0.07], 0x4a3018);
  }
}

interface JarOptions {
  lid?: number;
  /** Not glazed yet. */
  raw?: boolean;
}

export function jar(place: Place, w: number, h: number, colour: number, { lid, raw = false }: JarOptions = {}): void {
  const glaze = raw ? colour : polish(colour);
  place.cyl([0, 0.06 * h, 0], [0.6 * w, 0.12 * h, 0.6 * w], glaze);
  place.sph([0, 0.47 * h, 0], [w, 0.82 * h, w], glaze);
  place.cyl([0, 0.9 * h, 0], [0.52 * w, 0.16 * h, 0.52 * w], glaze);
  place.cyl([0, 0.98 * h, 0], [0.62 * w, 0.05 * h, 0.62 * w], glaze);
  // The test is for undefined and not for falsiness, so a black lid, colour 0, still counts as a
  // lid. Without one, a dark disc just above the rim stands for the opening.
  if (lid === undefined) place.cyl([0, h, 0], [0.44 * w, 0.03 * h, 0.44 * w], HALL.ink);
  else {
    place.cyl([0, 1.02 * h, 0], [0.7 * w, 0.06 * h, 0.7 * w], lid);
    place.sph([0, 1.08 * h, 0], [0.16 * w, 0.1 * h, 0.16 * w], lid);
  }
}

/** Bowls one in the other. */
export function bowls(place: Place, colour: number, count = 2, w = 0.3): void {
  const glaze = polish(colour);
  for (let i = 0; i < count; i++) {
    // Each bowl is 0.3 of the width above the last but 0.5 deep, so it sits inside it. At a width
    // of 0.3 the bases are at 0.03 and 0.12.
    const y = 0.1 * w + 0.3 * w * i;
    place.cone([0, y + 0.2 * w, 0], [w, 0.5 * w, w], glaze, [Math.PI, 0, 0]);
    place.cyl([0, y + 0.45 * w, 0], [w, 0.06 * w, w], glaze);
  }
  place.cyl([0, 0.05 * w, 0], [0.5 * w, 0.1 * w, 0.5 * w], glaze);
}

/** A woven basket, 0.7 m across, heaped with balls of these colours. */
export function basket(place: Place, filling: readonly number[], ball = 0.22, w = 0.7): void {
  place.cyl([0, 0.02, 0], [0.8 * w, 0.04, 0.8 * w], HALL.bamboo);
  for (let i = 0; i < 4; i++) {
    // The bands widen from 0.84 to 1.005 of `w`. Only the widths follow `w`; the basket keeps its
    // height, with the rim at 0.37.
    const across = w * (0.84 + 0.055 * i);
    place.cyl([0, 0.07 + 0.08 * i, 0], [across, 0.07, across], i % 2 ? 0xb08a4e : HALL.bamboo);
  }
  place.add(U.torus, [0, 0.37, 0], [w, w, 0.5], 0x9a7440, AWAY);
  place.cyl([0, 0.35, 0], [0.9 * w, 0.02, 0.9 * w], 0x6a4a28);
  filling.forEach((colour, i) => {
    // With more than three balls the last one goes on top in the middle and the rest share the
    // ring. Five balls put four a quarter turn apart and the fifth at 0.4 + 0.7 * 0.22 = 0.554;
    // three simply lie a third of a turn apart.
    const top = i === filling.length - 1 && filling.length > 3;
    const angle = (2 * Math.PI * i) / Math.max(1, filling.length - (filling.length > 3 ? 1 : 0)) + 0.5;
    const out = top ? 0 : 0.24 * w;
    place.sph([out * Math.cos(angle), 0.4 + (top ? 0.7 * ball : 0), out * Math.sin(angle)], [ball, ball, ball], colour);
  });
}

/** A parcel tied with string, `s` high and deep. */
export function parcel(place: Place, s: number, colour = 0xb88a54): void {
  place.box([0, s / 2, 0], [1.2 * s, s, s], colour);
  // The strings are whole slabs slightly larger than the parcel, so only their edges show: 1.02
  // against a depth of 1, and 1.22 against a width of 1.2.
  for (const [x, z] of [
    [0.05, 1.02],
    [1.22, 0.05],
  ] as const)
    place.box([0, s / 2, 0], [x * s, 1.015 * s, z * s], 0x5a3a22);
  place.sph([0, 1.02 * s, 0], [0.14, 0.06, 0.1], 0x5a3a22);
}

/** Books standing side by side along x; their backs face +z. */
export function books(place: Place, colours: readonly number[], length: number, height = 0.42): void {
  const w = length / colours.length;
  colours.forEach((colour, i) => {
    // Heights cycle through 1, 0.79, 0.86 and 0.93 of `height`, which looks uneven but is the same
    // in each build.
    const tall = height * (1 - 0.07 * ((i * 3) % 4));
    const x = (i + 0.5) * w - length / 2;
    place.box([x, tall / 2, 0], [0.86 * w, tall, 0.34], colour);
    place.box([x, 0.78 * tall, 0.172], [0.87 * w, 0.03, 0.008], HALL.gold);
  });
}

/** A bolt of cloth lying front to back. */
export function bolt(place: Place, colour: number, length = 0.5, w = 0.22): void {
  const roll = place.at([0, w / 2, 0]);
  roll.cyl([0, 0, 0], [w, length, w], colour, AWAY);
  // The smaller the ring, the further it sticks out, as less is taken off its length. So each
  // shows inside the larger one and the end looks wound.
  for (const [across, tone] of [
    [0.76, 0.7],
    [0.62, 1],
    [0.4, 0.7],
  ] as const)
    roll.cyl([0, 0, 0], [across * w, length + 0.02 - 0.012 * across, across * w], shaded(colour, tone), AWAY);
  roll.cyl([0, 0, 0], [0.24 * w, length + 0.05, 0.24 * w], 0xd9b07a, AWAY);
  place.box([0.46 * w, 0.3 * w, 0], [0.02, 0.55 * w, 0.96 * length], colour);
}

/** A bundle of herbs hanging down from the origin. */
export function bundle(place: Place, colour: number, length = 0.5): void {
  place.cyl([0, -0.09, 0], [0.015, 0.18, 0.015], HALL.bamboo);
  place.cyl([0, -0.2, 0], [0.07, 0.06, 0.07], 0x8a3a22);
  place.cone([0, -0.2 - length / 2, 0], [0.24, length, 0.18], colour);
  place.sph([0, -0.2 - 0.9 * length, 0], [0.26, 0.2, 0.2], colour);
}

/** A small heap of spice, herbs or ore. */
export function heap(place: Place, w: number, colour: number): void {
  // The base lies 0.03 of the width below the origin, which sinks its edge into whatever the heap
  // lies on.
  place.cone([0, 0.18 * w, 0], [w, 0.42 * w, 0.9 * w], colour);
}

/** Planks one on the other, their ends not quite even. */
export function planks(place: Place, [w, d]: readonly [number, number], count: number, colour: number): void {
  for (let i = 0; i < count; i++) {
    const off = 0.03 * (((i * 5) % 3) - 1);
    // The offsets run -0.03, 0.03, 0 and repeat. Odd planks are lightened by plain addition, so
    // the colour's channels may be at most 0xf5, 0xf7 and 0xfb, or they carry into their
    // neighbours.
    place.box([off, 0.035 + 0.075 * i, -off], [w, 0.06, d], colour + (i % 2 ? 0x0a0804 : 0), [
      0,
      0.02 * ((i % 3) - 1),
      0,
    ]);
  }
}

/** A rolled scroll lying along x. */
export function scroll(place: Place, length = 0.34, knobs: Paint = GOLD): void {
  place.cyl([0, 0.035, 0], [0.07, length, 0.07], HALL.cream, SIDEWAYS);
  place.cyl([0, 0.035, 0], [0.076, 0.05, 0.076], HALL.red, SIDEWAYS);
  for (const side of [-1, 1]) place.sph([(side * length) / 2, 0.035, 0], [0.05, 0.05, 0.05], knobs);
}
