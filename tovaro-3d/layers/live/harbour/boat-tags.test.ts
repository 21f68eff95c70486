import { expect, test } from 'vitest';
import { nearBoats } from './boat-tags.ts';

const at = (...places: [x: number, z: number][]) =>
  places.map(([x, z]) => ({ kind: 'boat' as const, name: '', x, z, yaw: 0 }));
const shown = (...places: [x: number, z: number][]) => nearBoats(at(...places), 0, 0).map(({ x, z }) => [x, z]);

test('the nearest boats are named, as long as no name lies over another', () => {
  expect(shown([30, 0], [25, 0], [20, 0], [15, 0], [10, 0], [5, 0], [0, 0])).toHaveLength(6);
  expect(shown([30, 0], [25, 0], [20, 0], [15, 0], [10, 0], [5, 0], [0, 0])).not.toContainEqual([30, 0]);
  expect(shown([1, 0.5], [0, 0])).toEqual([[0, 0]]);
  expect(shown([1, 1], [0, 0], [2.5, 0.1])).toHaveLength(3);
  expect(shown([40, 0])).toEqual([]);
});
