/*
 * Checks with plain numbers how far a ray gets before a box and how the camera's distance reacts
 * to obstacles over many frames.
 */
import { expect, test } from 'vitest';
import { castBoxes, keepClear } from './boxes.ts';

test.each([
  ['ahead', [3, -1, -1, 4, 1, 1], 3],
  ['around the eye', [-1, -1, -1, 1, 1, 1], 9],
  ['behind it', [-4, -1, -1, -3, 1, 1], 9],
  ['beside the ray', [3, 1, -1, 4, 2, 1], 9],
  ['out of reach', [9.5, -1, -1, 12, 1, 1], 9],
  ['two, the nearer one last', [5, -1, -1, 6, 1, 1, 2, -1, -1, 8, 1, 1], 2],
])('a ray ends before a box that stands in its way: %s', (_, boxes, far) => {
  expect(castBoxes(boxes, [0, 0, 0], [1, 0, 0], 9)).toBeCloseTo(far);
});

test('a camera comes in at once, and goes back softly as far as it is free', () => {
  const free = Number.POSITIVE_INFINITY;
  let held = keepClear(free, 4, 10, 0.1);
  // At a share of 0.5 the camera goes from the wanted 10 halfway to the free 4, which is 7.
  expect([held, keepClear(free, 4, 10, 0.1, 0.5)]).toEqual([4, 7]);
  for (let i = 0; i < 100; i++) held = keepClear(held, 7, 10, 0.1);
  expect(held).toBeCloseTo(7);
  const way: number[] = [];
  while (held < free && way.length < 100) {
    held = keepClear(held, free, 10, 0.1);
    way.push(held);
  }
  expect(way.at(-1)).toBe(free);
  // Each step is a tenth of the way to 10.5, so the first from 7 is the longest, at 0.35.
  for (const [i, at] of way.slice(0, -1).entries()) expect(at - (way[i - 1] ?? 7)).toBeLessThan(0.4);
  // A camera that was moved nearer by hand is held by nothing.
  expect(keepClear(4, free, 3, 0.1)).toBe(free);
});
