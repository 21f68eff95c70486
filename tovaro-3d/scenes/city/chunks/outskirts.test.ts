import { expect, test } from 'vitest';
import { meadow } from '../test-context.ts';
import { sheetsAround } from './outskirts.ts';

test('outside the map goes on what lies at its edge', () => {
  // Land in the north, sea in the south, a river to the west, a street to the north, and a corner that has not arrived.
  const tile = (x: number, y: number) => {
    if (x > 50 && y < 8) return ' ';
    return y > 40 ? 's' : x < 20 && y === 20 ? 'w' : x === 30 ? 'R' : x === 40 ? 'W' : 'g';
  };
  const sheets = sheetsAround(meadow(64, 64, {}, tile), 40);
  const at = (x: number, z: number) =>
    sheets
      .filter(({ x0, z0, x1, z1 }) => x > x0 && x < x1 && z > z0 && z < z1)
      .map(({ ground }) => ground)
      .join('');
  expect([at(30.5, 80), at(-9, 60.5), at(80, 60.5), at(-9, 80), at(80, 80)]).toEqual(['s', 's', 's', 's', 's']);
  expect([at(40.5, -9), at(-9, 25.5), at(80, 20.5), at(-9, -9)]).toEqual(['g', 'g', 'g', 'g']);
  expect([at(-9, 20.5), at(30.5, -9), at(60.5, -9), at(80, -9), at(30.5, 50.5)]).toEqual(['w', 'R', ' ', ' ', '']);
});
