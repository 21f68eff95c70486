import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { withShadow } from './shadows.ts';

test('a tower beside the picture counts as far as its shadow falls', () => {
  const tower = new Box3(new Vector3(20, 0, 20), new Vector3(22, 9, 22));
  const { min, max } = withShadow(tower, new Vector3(3, 4, -1).normalize(), new Box3());
  expect(min.toArray()).toEqual([expect.closeTo(13.25), 0, 20]);
  expect(max.toArray()).toEqual([22, 9, expect.closeTo(24.25)]);
});
