/*
 * Checks, on small maps drawn as rows of letters, how far gates open, where the city's centre
 * lies, which tiles carry towers and which way the wall runs. The sample helper turns rows and
 * gate records into a city and a tile lookup, which go straight into the layout functions. The
 * tower checks first work out openings and piers, because a tower must keep away from both.
 */
import { expect, test } from 'vitest';
import { cityCentre, gatesOf, hasTower, pierTiles, wallRun } from './layout.ts';
import { sampleWalls } from './sample.ts';

const gate = (x: number, y = 0, more: object = {}) => ({ id: 'gate', x, y, ...more });

// In the row of 30 open tiles the gate at 14 and 15 grows to 6 and 23, which makes 18 tiles; that
// is over the limit of 11, so it shrinks back.
test.each([
  ['its own tile between two walls', 'WWWWGWWWW', gate(4), 4, 4],
  ['the whole way through, whatever paves it', 'WWWGGRgWWW', gate(4), 3, 6],
  ['eight tiles to the west', `${'g'.repeat(12)}GWWW`, gate(12), 4, 12],
  ['eight tiles to the east', `WWWG${'g'.repeat(12)}`, gate(3), 3, 11],
  ['its own width where no wall ends it', 'g'.repeat(30), gate(14, 0, { w: 2 }), 14, 15],
  ['up to what has not arrived', 'WW GGgWW', gate(3), 3, 5],
])('a gate opens %s', (_, row, record, a, b) => {
  const { city, tileAt } = sampleWalls([row, 'g'.repeat(row.length)], [record]);
  expect(gatesOf(city, tileAt)).toMatchObject([{ id: 'gate', line: 0, a, b }]);
});

test('a gate stands in the wall that its neighbours belong to, once, and only at a place', () => {
  const rows = ['ggWgg', 'ggGgg', 'ggGgg', 'ggWgg'];
  const twin = { ...gate(2, 1, { h: 2 }), kind: 'gate' };
  const { city, tileAt } = sampleWalls(rows, [gate(2, 1, { h: 2 }), { id: 'nowhere' }], [twin]);
  expect(gatesOf(city, tileAt)).toEqual([{ id: 'gate', axis: 'z', line: 2, a: 1, b: 2, cx: 2.5, cz: 2 }]);
});

test('the outside does not depend on which tiles have arrived', () => {
  const rows = Array.from({ length: 9 }, () => ' '.repeat(20));
  const centre = (...gates: object[]) => cityCentre(sampleWalls(rows, gates).city);
  // The gates' middles are (2.5, 0.5) and (6.5, 6.5), and the centre is their mean. A single gate
  // is too few, so the middle of the 20 by 9 map counts instead.
  expect(centre(gate(2), { id: 'south', x: 5, y: 6, w: 3 })).toEqual({ x: 4.5, z: 3.5 });
  expect(centre(gate(2))).toEqual({ x: 10, z: 4.5 });
});

test('towers rise every sixteen tiles where the wall is straight and whole', () => {
  const towers = (wall: string, beside = 'g'.repeat(40), gates: object[] = []) => {
    const { city, tileAt } = sampleWalls(['g'.repeat(40), wall, beside], gates);
    const piers = pierTiles(gatesOf(city, tileAt));
    return [...wall].flatMap((_, x) => (hasTower(tileAt, piers, x, 1, 'x') ? [x] : []));
  };
  const whole = 'W'.repeat(40);
  const put = (at: number, tile: string, row = whole) => row.slice(0, at) + tile + row.slice(at + 1);
  expect(towers(whole)).toEqual([8, 24]);
  // The tower at 8 needs tiles 4 to 12, so a gap at 4 removes it and one at 13 does not.
  expect(towers(put(4, 'g'))).toEqual([24]);
  expect(towers(put(13, 'g'))).toEqual([8, 24]);
  expect(towers(whole, put(27, 'W', 'g'.repeat(40)))).toEqual([8]);
  // A pier two tiles beyond the gate is too near, too.
  expect(towers(put(18, 'G'), undefined, [gate(18, 1)])).toEqual([8]);
});

test('the wall runs along its neighbours, and turns where they meet', () => {
  // The tile at (2, 2) has no wall beside it, hence null.
  const { tileAt } = sampleWalls(['WWG', 'Wgg', 'WgW']);
  const runs = [wallRun(tileAt, 1, 0), wallRun(tileAt, 0, 1), wallRun(tileAt, 0, 0), wallRun(tileAt, 2, 2)];
  expect(runs).toEqual(['x', 'z', 'corner', null]);
});
