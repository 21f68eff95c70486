import { expect, test } from 'vitest';
import { normMe, normPet, normTask, petColor, posAt, posAtSmooth } from './pets.ts';
import type { PetTask } from './types.ts';

const walk = (path: unknown, more: object = {}): PetTask =>
  normTask({
    kind: 'move',
    startedAt: '1970-01-01T00:00:10Z',
    endsAt: '1970-01-01T00:00:20Z',
    path,
    ...more,
  })!;
const home = { x: 9, y: 9 };
const still = { ...home, moving: false };

test('records keep what they carry; tasks get points, places get numbers', () => {
  const me = normMe({
    legion: { id: 1 },
    pet: { key: 'k', task: { kind: 'move', path: [[1, 2], { x: 3, y: 4 }] }, pos: { x: '3' } },
  });
  expect(me).toEqual({
    legion: { id: 1 },
    pet: {
      key: 'k',
      task: {
        kind: 'move',
        path: [
          { x: 1, y: 2 },
          { x: 3, y: 4 },
        ],
      },
      pos: {},
    },
  });
  expect(normMe({ serverNow: 'now' })).toEqual({ serverNow: 'now' });
  expect(normPet({ key: 7, boat: 'sloop' })).toEqual({ key: '7', boat: 'sloop', pos: {}, task: null });
  expect(normTask({ kind: 'rest', path: [[1, null], [2, 'b'], 'c', null] })).toEqual({ kind: 'rest', path: [] });
});

test('a walk goes at one speed from its start to its end', () => {
  const task = walk([
    [0, 0],
    [4, 0],
    [4, 4],
  ]);
  expect(posAt(task, home, 0)).toEqual({ x: 0, y: 0, moving: true });
  expect(posAt(task, home, 12_500)).toEqual({ x: 2, y: 0, moving: true });
  expect(posAt(task, home, 17_500)).toEqual({ x: 4, y: 2, moving: true });
  expect(posAt(task, home, 20_000)).toEqual({ x: 4, y: 4, moving: false });
  expect(
    posAt(
      walk([
        [2, 2],
        [2, 2],
      ]),
      home,
      15_000,
    ),
  ).toEqual({ x: 2, y: 2, moving: false });
  expect(posAt(walk([], { to: { x: 9, y: 11 } }), home, 15_000)).toEqual({ x: 9, y: 10, moving: true });
  expect(posAt({ kind: 'rest' }, home, 15_000)).toEqual(still);
});

test('no position leaves that is not a place', () => {
  for (const task of [
    walk(
      [
        [1, 1],
        [2, 2],
      ],
      { endsAt: 'soon' },
    ),
    walk([[Number.NaN, 1]], { startedAt: null }),
    null,
  ])
    expect(posAtSmooth(task, home, 15_000)).toEqual(still);
  expect(
    posAt(
      walk([
        [0, 0],
        [Number.NaN, 5],
        [4, 0],
      ]),
      home,
      15_000,
    ),
  ).toEqual({ x: 2, y: 0, moving: true });
  expect(
    posAt(
      walk([
        [0, 0],
        [4, 0],
      ]),
      home,
      Number.NaN,
    ),
  ).toEqual(still);
  for (const nowhere of [undefined, null, {}, { x: 1, y: Number.NaN }]) expect(posAt(null, nowhere, 0)).toBeNull();
});

test('corners are rounded, straight stretches and both ends are not', () => {
  const task = walk([
    [0, 0],
    [5, 0],
    [5, 5],
  ]);
  for (const t of [10_000, 13_000, 17_000, 20_000]) {
    const [smooth, exact] = [posAtSmooth(task, home, t)!, posAt(task, home, t)!];
    expect(Math.hypot(smooth.x - exact.x, smooth.y - exact.y)).toBeLessThan(1e-9);
  }
  const corner = posAtSmooth(task, home, 15_000)!;
  expect([corner.x, corner.y]).toEqual([expect.closeTo(4.85), expect.closeTo(0.15)]);
});

test('small figures wear the colour of their pet, however it is told', () => {
  const hatched = ['pink', 'mint', 'sky', 'lemon', 'grape', 'coral', 'gold'];
  const colours = hatched.map((color) => petColor({ color }, null));
  expect([new Set(colours).size, colours.includes(null)]).toEqual([7, false]);
  const others: [pet: unknown, colour: number | null][] = [
    [{ color: '#E07040' }, 0xe07040],
    [{ color: 'pink', look: { color: ' Sky' } }, colours[2]!],
    [{ color: 'constructor' }, null],
    [undefined, null],
  ];
  for (const [pet, colour] of others) expect(petColor(pet, null)).toBe(colour);
});
