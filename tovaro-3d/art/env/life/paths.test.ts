import { expect, test } from 'vitest';
import type { Spot } from '../../../core/motion.ts';
import { pointOn, type Segment, setOut, through, turnedBack } from './paths.ts';

const east = { x: 1, z: 0 };
const road =
  (...tiles: [number, number][]) =>
  (x: number, z: number) =>
    tiles.some(([tx, tz]) => tx === x && tz === z);
const ends = (way: Segment[]) => {
  const last = way.at(-1)!;
  return [pointOn(way[0]!, 0), pointOn(last, last.length)] as const;
};
const near = (a: Spot, b: Spot) => {
  expect(a.x).toBeCloseTo(b.x);
  expect(a.z).toBeCloseTo(b.z);
};

test.each<[string, [number, number][], Spot]>([
  ['straight on', [[2, 0]], { x: 2, z: 0.28 }],
  ['left', [[1, -1]], { x: 1.28, z: 0 }],
  ['right', [[1, 1]], { x: 1.72, z: 1 }],
  ['back from a dead end', [], { x: 1, z: 0.72 }],
])('a tile is left in its lane: %s', (_, next, goal) => {
  const first = setOut({ x: 0.5, z: 0.5 }, east);
  const way = through({ x: 1.5, z: 0.5 }, east, road([0, 0], [1, 0], ...next), () => 0);
  const [start, end] = ends(way);
  near(start.at, pointOn(first, first.length).at);
  near(end.at, goal);
  // No step between two segments.
  for (let i = 1; i < way.length; i++) near(pointOn(way[i - 1]!, way[i - 1]!.length).at, pointOn(way[i]!, 0).at);
});

test('somebody in the way: over into the other lane and back', () => {
  const first = setOut({ x: 0.5, z: 0.5 }, east);
  const { at, heading } = pointOn(first, 0.2);
  const [start, end] = ends(turnedBack(at, heading, first));
  near(start.at, at);
  near(end.at, { x: 0, z: 0.72 });
  near(end.heading, { x: -1, z: 0 });
});
