import { expect, test } from 'vitest';
import { absencesOf, headAt, headPose, isOut, namedColumn, readColumns, seenHead } from './columns.ts';

const routes = { tileAt: null, nudge: <P>(point: P) => point };
const path = [
  [0, 0],
  [40, 0],
];
const out = (id: string, more = {}) => ({ id, path, departAt: 10_000, arriveAt: 50_000, dir: 'out', ...more });
const general = { name: 'Lek' };

test('reads times as numbers and as texts, and drops what cannot be walked', () => {
  const texts = { departAt: new Date(10_000).toISOString(), arriveAt: new Date(50_000).toISOString() };
  const columns = readColumns(
    [
      out('a'),
      out('b', texts),
      out('c', { arriveAt: 10_000 }),
      out('d', {
        path: [
          [0, 0],
          [1e18, 0],
        ],
      }),
      null,
    ],
    routes,
  );
  expect(columns.map(({ id, dep, lane }) => [id, dep, lane])).toEqual([
    ['a', 10_000, 0],
    ['b', 10_000, 1],
  ]);
  // Both have arrived by then, but the second leaves when the first is out of its way.
  expect(headPose(columns[1]!, 50_000).x).toBe(headPose(columns[0]!, 50_000).x);
  for (const now of [22_000, 35_000, 42_000])
    expect(headAt(columns[0]!, now) - headAt(columns[1]!, now)).toBeGreaterThan(columns[0]!.length);
});

test('one pet leads its armies as one column, cavalry first', () => {
  const army = (id: string, kind: string, departAt: number, more = {}) =>
    out(id, { kind, departAt, leaderKey: 'pet', battleId: 'b', general, ...more });
  const armies = [army('r', 'ram', 12_000), army('h', 'cavalry_horse', 11_000), army('a', 'archer', 10_000)];
  const [column, ...others] = readColumns(armies, routes);
  expect(others).toEqual([]);
  expect([column!.id, column!.dep, column!.parts.map(({ id }) => id)]).toEqual(['h', 10_000, ['h', 'a', 'r']]);
  // What follows later to the same battle walks by itself, and two moments are together wherever the clock stands.
  const later = army('l', 'archer', 30_000);
  expect(readColumns([...armies, later], routes).map(({ dep }) => dep)).toEqual([10_000, 30_000]);
  expect(readColumns([army('x', 'archer', 900), army('y', 'archer', 1100)], routes)).toHaveLength(1);
  expect(
    readColumns(
      armies.map((one) => ({ ...one, general: null })),
      routes,
    ),
  ).toHaveLength(3);
});

test('a pet that still follows its column is where it walks, then at the head', () => {
  const leaderPath = {
    path: [
      [0, 20],
      [0, 0],
    ],
    departAt: 10_000,
    arriveAt: 20_000,
  };
  const [column] = readColumns([out('m', { mine: true, leaderPath })], routes);
  expect(seenHead(column!, 11_000).z).toBeCloseTo(18.5);
  expect(seenHead(column!, 20_000)).toEqual(headPose(column!, 20_000));
  expect(namedColumn([column!], 'mine', 11_000)).toBe(column);
  expect(namedColumn([column!], '', 11_000)).toBeUndefined();
});

test('a pet is away from its way out to its way home, the battle included', () => {
  const army = { leaderKey: 'pet', general };
  const columns = readColumns(
    [out('o', army), out('h', { ...army, dir: 'back', departAt: 90_000, arriveAt: 99_000 }), out('x')],
    routes,
  );
  const absences = absencesOf(columns, ({ leader }) => leader);
  expect([...absences].map(([key, { from, to }]) => [key, from, to])).toEqual([['pet', 10_000, 103_000]]);
  expect(isOut(columns[0]!, 70_000)).toBe(false);
});
