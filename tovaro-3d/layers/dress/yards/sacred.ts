/** Before the temple and around pagodas: incense, offerings, lotus flowers, and monks. */

import { glow } from '../../../art/kit/glow.ts';
import { BOTH, range } from '../../../core/series.ts';
import { cylinder } from '../../../core/shapes.ts';
import { YARD } from './colours.ts';
import { type Layout, WAY, type Yard } from './yard.ts';

/** Bronze, with sticks of incense that glow. */
function censer({ props, d }: Yard, x: number): void {
  const p = props.frame(x, d / 2 + 1.6, 0, 0, 0.85);
  p.cyl([0, 0.15, 0], [1.1, 0.3, 1.1], YARD.stone);
  p.cyl([0, 0.4, 0], [0.5, 0.3, 0.5], 0x8a6a2a);
  p.ball([0, 0.8, 0], [1.1, 0.7, 1.1], 0x9a7630);
  p.cyl([0, 1.08, 0], [1, 0.1, 1], YARD.gold);
  p.cyl([0, 1.12, 0], [0.86, 0.06, 0.86], 0xb8b0a4);
  for (const i of range(5)) {
    const [dx, dz] = [0.26 * Math.cos(1.26 * i), 0.26 * Math.sin(1.26 * i)];
    p.cyl([dx, 1.35, dz], [0.04, 0.45, 0.04], 0xc8302a);
    p.box([dx, 1.6, dz], [0.05, 0.06, 0.05], glow(0xffb060, 1.2));
  }
}

const OFFERINGS = [0xf2c040, 0xf08a3a, 0xf4f4f4, 0xe8506a] as const;

export const temple: Layout = function* (yard) {
  const { props: p, w, d } = yard;
  // On both sides of the way, never in it.
  for (const side of BOTH) {
    const x = side * (WAY + 1);
    if (yard.free(x, d / 2 + 1.6, 0.6, 0.6)) censer(yard, x);
    yield;
  }
  for (const side of BOTH) {
    const [x, z] = [side * (WAY + 2.9), d / 2 + 1.3];
    if (!yard.free(x, z, 0.7, 0.4)) continue;
    p.box([x, 0.22, z], [1.2, 0.44, 0.5], YARD.woodDark);
    p.box([x, 0.46, z], [1.35, 0.08, 0.66], YARD.red);
    for (const [i, colour] of OFFERINGS.entries()) p.ball([x - 0.5 + 0.27 * i, 0.58, z], [0.24, 0.2, 0.24], colour);
    p.cyl([x + 0.55, 0.62, z], [0.08, 0.24, 0.08], 0xf8f0d8);
    p.box([x + 0.55, 0.78, z], [0.05, 0.09, 0.05], glow(0xffc060, 1.4));
    yield;
  }
  yard.walker('monk', [-w / 2, d / 2 + 3], [w / 2, d / 2 + 3]);
  yard.one('monk', 'bow', WAY + 2.9, d / 2 + 2.4, Math.PI);
};

/** How far the stupa's own foot reaches. */
const FOOT = 1.75;
/** Between a wall and those who walk around it, and half the width that they take. */
const APART = 0.45;
const MONK = 0.42;

/** Round terraces make a monument of the stupa. One walks around them, and lotus flowers stand in the corners. */
export const pagoda: Layout = function* (yard) {
  const { props: p, w, d, low } = yard;
  const r = Math.min(w, d) / 2 - 0.2;
  // The stupa hides what is narrower than its foot.
  const terraces = [r, r - 0.7, r - 1.3].filter((radius) => radius > FOOT);
  for (const [i, radius] of terraces.entries()) {
    const top = 0.2 * (i + 1);
    p.put(cylinder(16), [0, top / 2, 0], [2 * radius, top, 2 * radius], YARD.white);
    p.put(cylinder(16), [0, top - 0.05, 0], [2 * radius + 0.06, 0.05, 2 * radius + 0.06], YARD.gold);
  }
  yield;
  const aside = (radius: number) => BOTH.flatMap((x) => BOTH.map((z) => [x * radius, z * radius] as const));
  if (terraces.length > 1)
    for (const [x, z] of aside((r - 0.35) * Math.SQRT1_2)) {
      p.cyl([x, 0.4, z], [0.56, 0.5, 0.56], YARD.white);
      p.cyl([x, 0.67, z], [0.5, 0.06, 0.5], YARD.gold);
      p.ball([x, 0.95, z], [0.46, 0.72, 0.46], YARD.white);
      p.cone([x, 1.6, z], [0.2, 0.9, 0.2], YARD.gold);
    }
  yield;
  for (const [x, z] of aside((r + APART + 2 * MONK) * Math.SQRT1_2)) {
    if (!yard.free(x, z, 0.3, 0.3)) continue;
    p.cyl([x, 0.26, z], [0.72, 0.52, 0.72], 0x5a7a8a);
    p.cyl([x, 0.52, z], [0.8, 0.06, 0.8], 0x7a9aa8);
    p.cyl([x, 0.54, z], [0.62, 0.05, 0.62], 0x4a7a5a);
    p.ball([x, 0.64, z], [0.3, 0.2, 0.3], 0xf2a0c0);
  }
  for (const turn of low ? [0] : [0, Math.PI]) yard.circler('monk', r + APART, turn);
};
