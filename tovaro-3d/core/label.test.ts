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
