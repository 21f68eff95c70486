import { expect, test } from 'vitest';
import { hash1 } from '../../../core/random.ts';
import { alongPoly, alongPoly0 } from './course.ts';
import { distField, FAR } from './distance.ts';
import { createSeaGrid, readChunk, TILE } from './grid.ts';
import { createRouter } from './router.ts';

const gridOf = (rows: string[]) => {
  const grid = createSeaGrid(rows[0]!.length, rows.length, 32);
  grid.put({ x0: 0, y0: 0, rows });
  return grid;
};

test('chunks fill the chart up to its edges, whatever they hold', () => {
  const grid = createSeaGrid(70, 40, 32);
  grid.put({ x0: 0, y0: 0, rows: ['24D8P', '12', '0b', '3?r'] });
  expect([23, 24, 31, 32].map((x) => grid.at(x, 0))).toEqual([TILE.deep, TILE.pier, TILE.pier, TILE.unknown]);
  expect([grid.at(0, 1), grid.at(0, 2), grid.at(1, 2)]).toEqual([TILE.unknown, TILE.beach, TILE.unknown]);
  expect([grid.at(2, 3), grid.at(3, 3)]).toEqual([TILE.deep, TILE.reef]);
  expect([grid.at(-1, 5), grid.at(70, -3), grid.at(80, 5)]).toEqual([TILE.deep, TILE.mainland, TILE.mainland]);

  expect(grid.put(readChunk({ cx: 2, cy: 1, rows: Array(40).fill('99999999999L') }, 32))).toMatchObject({
    cx: 2,
    cy: 1,
    changed: { x0: 64, y0: 32, x1: 69, y1: 39 },
  });
  expect([grid.at(69, 39), grid.at(0, 33)]).toEqual([TILE.mainland, TILE.unknown]);
  for (const x0 of [-1e18, -40, 4000]) grid.put({ x0, y0: x0, rows: ['9999999999T'] });
  expect([...grid.have]).toEqual(['0,0', '2,1']);
});

test('distances to land are the same for a part of the chart', () => {
  const rows = Array.from({ length: 40 }, (_, y) =>
    Array.from({ length: 50 }, (_, x) => (hash1(x, y) > 0.985 ? 'b' : 'D')).join(''),
  );
  const grid = gridOf(rows);
  const whole = distField(grid, 8);
  const part = { x0: 7, y0: 12, x1: 30, y1: 33 };
  const own = distField(grid, 8, part);
  for (let y = part.y0; y <= part.y1; y++)
    for (let x = part.x0; x <= part.x1; x++) expect(own[(y - part.y0) * 24 + x - part.x0]).toBe(whole[y * 50 + x]);
  expect([...distField(gridOf(['b~DDDDDDDDDD']), 8)]).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, FAR, FAR, FAR]);
  // As the crow flies: a reef has a round rim.
  expect(distField(gridOf(['bDDDDD', ...Array<string>(4).fill('DDDDDD')]), 5)[4 * 6 + 3]).toBe(5);
});

test('courses lead around land, also around islands that come later', () => {
  const water = Array<string>(64).fill('64D');
  const grid = createSeaGrid(64, 64, 64);
  grid.put({ x0: 0, y0: 0, rows: water });
  const router = createRouter(grid);
  const [from, to] = [
    { x: 4.5, y: 30.2 },
    { x: 60, y: 30 },
  ];
  const straight = router.route(from, to);
  expect(straight).toEqual([from, { x: 62, y: 30 }, to]);
  expect(router.route({ x: 4.1, y: 30 }, to)).toBe(straight);

  const wall = water.map((row, y) => (y < 52 ? '30D4T30D' : row));
  grid.put({ x0: 0, y0: 0, rows: wall });
  const round = router.route(from, to);
  expect([round[0], round.at(-1)]).toEqual([from, to]);
  for (let k = 0; k <= 1; k += 0.01) {
    const { x, y } = alongPoly0(round, k);
    expect(grid.at(Math.floor(x), Math.floor(y))).toBe(TILE.deep);
  }
  // Closed off, there is only the straight line; within a cell none other is needed.
  grid.put({ x0: 0, y0: 0, rows: water.map(() => '30D4T30D') });
  expect(router.route(from, to)).toEqual([from, to]);
  expect(router.route(from, { x: 5, y: 31 })).toEqual([from, { x: 5, y: 31 }]);
});

test('ships begin and end where their course does, with rounded corners between', () => {
  const course = [
    { x: 0, y: 0 },
    { x: 10, y: 0 },
    { x: 10, y: 10 },
    { x: 10, y: 10 },
  ];
  expect(alongPoly(course, 0)).toMatchObject({ x: 0, y: 0, yaw: Math.PI / 2 });
  expect(alongPoly(course, 1)).toMatchObject({ x: 10, y: 10, yaw: 0 });
  const corner = alongPoly(course, 0.5);
  expect(corner.yaw).toBeCloseTo(Math.PI / 4);
  expect(corner.x).toBeLessThan(10);
  expect(alongPoly([{ x: 3, y: 4 }], 0.5)).toEqual({ x: 3, y: 4, yaw: 0 });
  expect([hash1(0), hash1(1, 0)]).toEqual([0, expect.closeTo(0.5081244605, 9)]);
});
