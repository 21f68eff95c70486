/*
 * Checks centerOnRoads on small made-up grounds: what it moves, what it hands back untouched, and
 * when it waits.
 */
import { expect, test } from 'vitest';
import { centerOnRoads, type Pair } from './roads.ts';

/** A road on rows 10 to 12 between walls, on open ground. */
const street = (_: number, y: number) => (y >= 10 && y <= 12 ? 'R' : y === 9 || y === 13 ? 'W' : 'g');
const plain = () => 'g';

// Rows 10 and 12 bound the way, so its middle is 11; both ends stay where they were.
test('a path along the kerb moves to the middle of its road', () => {
  const path: Pair[] = [
    [2, 10],
    [20, 10],
  ];
  expect(centerOnRoads(path, street)).toEqual([
    [2, 10],
    [2, 11],
    [20, 11],
    [20, 10],
  ]);
});

// A run of 2 is too short to be measured.
test('points on one line are joined, and what needs no move keeps its place', () => {
  const path: Pair[] = [
    [0, 5],
    [1, 5],
    [2, 5],
  ];
  expect(centerOnRoads(path, plain)).toEqual([
    [0, 5],
    [2, 5],
  ]);
});

// `toBe` asks for the same array, not an equal one.
test.each<[string, Pair[]]>([
  ['one point', [[1, 1]]],
  [
    'a diagonal step',
    [
      [1, 1],
      [2, 2],
      [9, 2],
    ],
  ],
  [
    'equal points',
    [
      [3, 3],
      [3, 3],
    ],
  ],
])('%s comes back as it is', (_, path) => {
  expect(centerOnRoads(path, street)).toBe(path);
});

// Column 9 lies among the tiles measured, 5 to 17.
test('waits for ground that has not come', () => {
  const path: Pair[] = [
    [2, 10],
    [20, 10],
  ];
  expect(centerOnRoads(path, (x, y) => (x === 9 ? ' ' : street(x, y)))).toBeNull();
});
