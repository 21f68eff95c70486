/** A festival: strings of pennants and lanterns around the square, snacks, dancers on the stage and their audience. */

import { TEAK } from '../../../art/buildings/officials/official.ts';
import { glow } from '../../../art/kit/glow.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { lightPool } from '../../../core/shapes.ts';
import type { Props } from '../props.ts';
import { CLOTH, LANTERN, YARD } from './colours.ts';
import type { Layout } from './yard.ts';

const SNACKS = [0xf2c040, 0xe8742a, 0x8ac04a, 0xd83a3a] as const;
/** The height of the strings at their poles, and how far they hang through. */
const [HIGH, SAG] = [3, 0.5];

/** From pole to pole, with a lantern in the middle. The next string begins with the pennant that this one would end with. */
function pennants(p: Props, x0: number, z0: number, x1: number, z1: number): void {
  const n = Math.max(3, Math.round(Math.hypot(x1 - x0, z1 - z0) / 0.6));
  const at = (j: number): Vec3 => {
    const t = j / n;
    return [x0 + (x1 - x0) * t, HIGH - SAG * Math.sin(Math.PI * t), z0 + (z1 - z0) * t];
  };
  const yaw = Math.atan2(x1 - x0, z1 - z0);
  for (const j of range(n)) {
    const [a, b] = [at(j), at(j + 1)];
    const run = Math.hypot(b[0] - a[0], b[2] - a[2]);
    const middle: Vec3 = [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2];
    p.box(middle, [0.025, 0.025, Math.hypot(run, b[1] - a[1])], YARD.white, [-Math.atan2(b[1] - a[1], run), yaw, 0]);
    if (2 * j === n - (n % 2)) p.ball([a[0], a[1] - 0.2, a[2]], [0.28, 0.34, 0.28], LANTERN);
    p.pyramid([middle[0], middle[1] - 0.17, middle[2]], [0.06, 0.34, 0.44], CLOTH[j % 6]!, [Math.PI, yaw, 0]);
  }
}

/** Lanterns over the stage, and what they light. */
function lights(p: Props): void {
  for (const x of [-1.4, 0, 1.4]) {
    p.box([x, 2.85, 1.3], [0.02, 0.5, 0.02], YARD.woodDark);
    p.ball([x, 2.5, 1.3], [0.3, 0.34, 0.3], LANTERN);
  }
  p.put(lightPool(), [0, 0.62, 0], [4.8, 1, 2.8], glow(TEAK, 0.9));
}

export const festival: Layout = function* (yard) {
  const { props: p, w, d, low } = yard;
  const pole = (i: number) => {
    const a = (2 * Math.PI * i) / 10;
    return [Math.cos(a) * (w / 2 - 1), Math.sin(a) * (d / 2 - 1)] as const;
  };
  for (const i of range(10)) {
    pennants(p, ...pole(i), ...pole(i + 1));
    yield;
  }
  for (const side of BOTH) {
    const [x, z] = [side * (w / 2 - 1.7), d / 2 - 1.5];
    p.box([x, 0.32, z], [1.3, 0.64, 0.7], YARD.wood);
    p.box([x, 0.66, z], [1.4, 0.06, 0.8], 0xe8dcc0);
    p.cyl([x + 0.5, 1.1, z - 0.25], [0.07, 2.2, 0.07], YARD.woodDark);
    p.cone([x + 0.5, 2.05, z - 0.25], [1.9, 0.45, 1.9], side > 0 ? 0x2a7ac8 : 0xd83a2a);
    for (const [i, colour] of SNACKS.entries()) p.ball([x - 0.48 + 0.26 * i, 0.75, z], [0.2, 0.16, 0.2], colour);
    yard.one('vendor', 'idle', x - 0.1, z - 0.8);
    yield;
  }
  const stage = -0.15 * d;
  lights(p.frame(0, stage));
  for (const i of range(low ? 4 : 8)) {
    const a = -0.8 + (1.6 * i) / (low ? 3 : 7);
    const r = 3.4 + 1.1 * (i % 2);
    const act = i % 3 ? 'idle' : 'bow';
    yard.one('plain', act, r * Math.sin(a), stage + r * Math.cos(a), Math.PI + a, { size: 1.25 });
  }
  yard.one('vendor', 'dance', -1, stage, 0, { y: 0.6 });
  yard.one('weaver', 'dance', 1, stage, 0, { y: 0.6, phase: 2 });
};
