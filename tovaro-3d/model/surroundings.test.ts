import { expect, test } from 'vitest';
import { parseCity } from './city.ts';
import { edgeBeside, tileBeyond } from './surroundings.ts';

const city = (tile: (x: number, y: number) => string) => {
  const tiles = Array.from({ length: 64 }, (_, y) => Array.from({ length: 64 }, (_, x) => tile(x, y)).join(''));
  return parseCity({ city: { iso3: 'THA', width: 64, height: 64, tiles } });
};

test.each([
  ['the sea', 's', 'ssss'],
  ['a wood', 'F', 'FFFF'],
  ['mountains', 'm', 'mmmm'],
  ['a pier, over the sea', 'p', 'ssss'],
  ['houses, beside which nothing grows', 'P', 'PPgg'],
  ['a square as wide as the map', 'R', 'PPgg'],
  ['what has not arrived', ' ', '    '],
])('outside the map, beside %s', (_, tile, beyond) => {
  const all = city(() => tile);
  const ways = [
    (out: number) => tileBeyond(all, -out, 30),
    (out: number) => tileBeyond(all, 63 + out, 30),
    (out: number) => tileBeyond(all, 30, -out),
    (out: number) => tileBeyond(all, 63 + out, 63 + out),
  ];
  for (const way of ways) expect([1, 3, 9, 200].map(way).join('')).toBe(beyond);
  expect(tileBeyond(all, 30, 30)).toBe(' ');
});

test('a river goes on outside in bends and never breaks off; a street goes on straight', () => {
  const land = city((x) => (x > 20 && x < 28 ? 'w' : x === 40 ? 'R' : 'g'));
  const rowAt = (y: number) => Array.from({ length: 64 }, (_, x) => tileBeyond(land, x, y)).join('');
  expect(rowAt(-1)).toBe(land.grid[0]);
  const rows = Array.from({ length: 100 }, (_, i) => rowAt(-1 - i));
  const middles = rows.map((row) => (row.indexOf('w') + row.lastIndexOf('w')) / 2);
  expect(new Set(middles.map(Math.round)).size).toBeGreaterThan(4);
  for (const [i, middle] of middles.slice(1).entries()) expect(Math.abs(middle - middles[i]!)).toBeLessThan(3);
  expect(rows.every((row) => row[40] === 'R' && !row.slice(0, 40).includes('R'))).toBe(true);
});

test('land outside is built again when the edge beside it has changed, and only then', () => {
  const beside = (tile: (x: number, y: number) => string) => edgeBeside(city(tile), { x0: -32, y0: 0, x1: -1, y1: 31 });
  const before = beside(() => 'g');
  expect(beside((x) => (x > 0 ? 'P' : 'g'))).toBe(before);
  expect(beside((_, y) => (y > 40 ? 's' : 'g'))).toBe(before);
  expect(beside((x, y) => (x === 0 && y === 9 ? 's' : 'g'))).not.toBe(before);
});
