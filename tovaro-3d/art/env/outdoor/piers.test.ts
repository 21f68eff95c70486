import { expect, test } from 'vitest';
import { rawTile } from '../../../model/tiles.ts';
import { sampleCity } from '../sample-site.ts';
import { harbourOf } from './piers.ts';

const SIDE = 96;

/** A beach along the south, with huts every 14 tiles. */
function bay(huts: number, boats: object[]) {
  const officials = Array.from({ length: huts }, (_, i) => ({
    id: `hut${i}`,
    kind: 'fisher_hut',
    x: 6 + 14 * i,
    y: 34,
    w: 4,
    h: 4,
  }));
  const grid = [
    { type: 'beach', x: 0, y: 40, w: SIDE, h: 4 },
    { type: 'sea', x: 0, y: 44, w: SIDE, h: 40 },
  ];
  const regions = [{ id: 'coast', kind: 'coast', x0: 0, y0: 40, x1: SIDE - 1, y1: 60 }];
  return sampleCity(SIDE, grid, { officials, regions, boats });
}

const fleet = (n: number, more = {}) => Array.from({ length: n }, (_, i) => ({ key: `pet-${i}`, ...more }));

test('boats in port lie at the piers, each with water under it and room around it', () => {
  const city = bay(6, [...fleet(25), { key: 'away', atSea: true }]);
  const { piers, boats } = harbourOf(city, []);
  expect([piers.length, boats.length]).toEqual([6, 24]);
  for (const [i, { x, z }] of boats.entries()) {
    expect(rawTile(city, Math.floor(x), Math.floor(z - 1.5))).toBe('s');
    for (const other of boats.slice(i + 1)) expect(Math.abs(other.x - x) > 1.2 || Math.abs(other.z - z) > 3).toBe(true);
  }
  expect(harbourOf(bay(1, fleet(9, { ship: 'big_ship' })), []).boats).toHaveLength(4);
  const mixed = fleet(4).map((boat, i) => ({ ...boat, ship: i < 2 ? 'big_ship' : 'boat' }));
  const [big, , small] = harbourOf(bay(1, mixed), []).boats;
  expect([small!.x < big!.x, small!.z - big!.z]).toEqual([true, expect.closeTo(4.4)]);
});

test('no pier is built where ships have their berths', () => {
  const near = (berths: { x: number; y: number; r: number }[]) => harbourOf(bay(1, []), berths).piers.map(({ x }) => x);
  expect(near([])).toEqual([8]);
  expect(near([{ x: 5, y: 46, r: 3 }])).toEqual([12]);
  expect(near([{ x: 8, y: 46, r: 9 }])).toEqual([]);
});
