/*
 * Notes two frames of soldiers and looks from above for whom a tap means, by age and by distance.
 */
import { Ray, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Hit } from './kit.ts';
import { createTaps } from './taps.ts';

const soldier = (id: string, x: number): Hit => ({ id, kind: 'march', x, z: 0, h: 0.9 });

/** Straight down beside the way, from this height. */
const above = (x: number, z: number, height: number) => new Ray(new Vector3(x, height, z), new Vector3(0, -1, 0));

test('a tap may come late, and beside its aim: the farther away, the more', () => {
  const taps = createTaps();
  taps.note([soldier('a', 0)], 1000);
  taps.note([soldier('b', 4)], 1500);
  const found = (x: number, z: number, height: number, now = 1600) => taps.find(above(x, z, height), now)?.id;
  // Three tiles aside is too far from height 30, where the reach is 1.6, but not from 80, where it
  // is nearly 4.
  expect([found(0.5, 0, 10), found(3.5, 0, 10), found(0, 3, 30), found(0, 3, 80)]).toEqual(['a', 'b', undefined, 'a']);
  // The first frame is now 800 ms old, past the 700 kept.
  expect([found(0, 0, 10, 1800), found(3, 0, 10, 1800)]).toEqual([undefined, 'b']);
});
