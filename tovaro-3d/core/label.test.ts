import { expect, test } from 'vitest';
import { liftsOf, type Rect } from './label.ts';

const plate = (x: number, y: number): Rect => ({ x, y, width: 4, height: 1 });

test('plates rise above those below them, and no higher than can be told apart', () => {
  expect(liftsOf([plate(0, 0.5), plate(0, 0), plate(0, 5), plate(9, 0)])).toEqual([0.5, 0, 0, 0]);
  // The third has to pass the second, which has risen itself.
  expect(liftsOf([plate(0, 0), plate(1, 0.1), plate(0, 0.2)])).toEqual([0, 0.9, 1.8]);
  // One that only begins to slide behind another has hardly moved yet.
  expect(liftsOf([plate(0, 0), plate(3.9, 0)])[1]).toBeCloseTo(0.083);
  expect(Math.max(...liftsOf(Array.from({ length: 9 }, () => plate(0, 0))))).toBe(7);
});

test('at the upper edge of the picture those below make room', () => {
  expect(liftsOf([plate(0, 8.5), plate(0, 8.75), plate(9, 8.5)], [], 10)).toEqual([-0.5, 0.25, 0]);
  // Also for one that would be cut off.
  expect(liftsOf([plate(0, 9), plate(0, 9.5)], [], 10)).toEqual([-1, -0.5]);
  // In the order in which they would have risen.
  expect(liftsOf([plate(0, 8), plate(0, 8.5), plate(0, 9)], [], 10)).toEqual([-1, -0.5, 0]);
});
