import { expect, test } from 'vitest';
import { meadow } from '../test-context.ts';
import { openSea } from './open-sea.ts';

test('the sea goes on outside the map where it meets its edge, and nowhere else', () => {
  // Sea in the south, land in the north, and a corner that has not arrived.
  const sheets = openSea(meadow(64, 64, {}, (x, y) => (x > 50 && y < 8 ? ' ' : y > 40 ? 's' : 'g')));
  const wet = (x: number, z: number) =>
    sheets.filter(([x0, z0, x1, z1]) => x > x0 && x < x1 && z > z0 && z < z1).length;
  expect([wet(30.5, 80), wet(-9, 60.5), wet(80, 60.5), wet(-9, 80), wet(80, 80)]).toEqual([1, 1, 1, 1, 1]);
  expect([wet(30.5, -9), wet(-9, 20.5), wet(80, 20.5), wet(80, -9), wet(30.5, 50.5)]).toEqual([0, 0, 0, 0, 0]);
});
