import { expect, test } from 'vitest';
import { forestPatch } from './forest.ts';
import { GK } from './ground-kinds.ts';
import { chunkTiles } from './ground-tiles.ts';
import { sampleCity, sampleSite } from './sample-site.ts';

const row = (text: string) => text.padEnd(64, 'g');

test('each tile gets the ground of its district, its plot and its neighbours', () => {
  const grid = Array.from({ length: 64 }, () => row(''));
  grid[2] = row('RRRRRRRR');
  grid[5] = row('RRRRRRRR');
  grid[6] = row('RRRRRRRR');
  grid[7] = row('RRRRRRRR');
  grid[10] = row('PPPPPPPPPPPPPPPPPPP');
  grid[20] = `${' '.repeat(31)}gw${' '.repeat(31)}`;
  const bounds = (y0: number, y1: number, x1 = 63) => [{ x0: 0, y0, x1, y1 }];
  const city = sampleCity(64, grid, {
    districts: [
      { kind: 'square', bounds: bounds(2, 2, 1) },
      { kind: 'residential', bounds: bounds(0, 9) },
      { kind: 'no list', bounds: 7 },
    ],
    plots: [
      { id: 'empty', x: 0, y: 10, w: 2, h: 1 },
      { id: 'owned', x: 2, y: 10, w: 2, h: 1, owner: { key: 'a' } },
      { id: 'house', x: 4, y: 10, w: 2, h: 1, building: { level: 2 } },
      { id: 'shop', x: 6, y: 10, w: 2, h: 1, zone: 'commercial' },
      { id: 'huge', x: 8, y: 10, w: 1e9, h: 1 },
    ],
  });
  const { kind, col } = chunkTiles(sampleSite(city), false);
  const at = (x: number, y: number) => kind[y * 32 + x]! & 15;
  expect(at(0, 2)).toBe(GK.flag);
  expect(at(4, 2)).toBe(GK.dirt);
  expect(at(4, 6)).toBe(GK.brick);
  expect([0, 2, 4, 6, 31].map((x) => at(x, 10))).toEqual([GK.lawn, GK.yard, GK.yard, GK.flag, GK.lawn]);
  // The water lies in the next chunk.
  expect([at(31, 20), at(31, 21), at(31, 23)]).toEqual([GK.mud, GK.mud, GK.grass]);
  expect([at(0, 20), col[20 * 32]]).toEqual([GK.none, -1]);
  // Above its own kind a tile of soft ground carries those to its west, east, north and south.
  const around = [GK.grass, GK.mud, GK.mud, GK.grass];
  expect(kind[21 * 32 + 31]! >> 4).toBe(around.reduce((code, k, side) => code + (k << (4 * side)), 0));
  expect(kind[6 * 32]! >> 4).toBe(0);
});

test('forests open in the same places for everyone', () => {
  expect([0, 3, 4, 44].map((x) => forestPatch(x, 0))).toEqual([1, 2, 0, 3]);
});
