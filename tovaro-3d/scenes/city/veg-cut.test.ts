import { Object3D, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { CityContext } from './context.ts';
import { isCut, updateVegCut } from './veg-cut.ts';

test('plants give way to the nearest pets', () => {
  const petAt = (x: number) => {
    const group = new Object3D();
    group.position.x = x;
    return { group, mine: false, shown: true };
  };
  const far = [30, 12, 33, 9, 27, 15, 39, 18, 24, 21, 45];
  const ctx = {
    target: new Vector3(),
    camera: new PerspectiveCamera(),
    hidden: new Set(),
    tick: 0,
    pets: new Map(far.map((x) => [String(x), petAt(x)])),
    layers: { marches: { heads: () => [] } },
  } as unknown as CityContext;
  ctx.camera.position.set(0, 5, 30);
  updateVegCut(ctx, 1);
  expect(far.filter((x) => isCut(x, 0)).sort((a, b) => a - b)).toEqual([9, 12, 15, 18, 21, 24, 27, 30]);
  ctx.pets.clear();
  updateVegCut(ctx, 1);
  expect(far.filter((x) => isCut(x, 0))).toEqual([]);
});
