import { Object3D, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { CityContext } from './context.ts';
import type { CityPet } from './pets/pet.ts';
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
    now: 0,
    pets: new Map(far.map((x) => [String(x), petAt(x)])),
    layers: { marches: { heads: () => [] } },
  } as unknown as CityContext;
  ctx.camera.position.set(0, 5, 30);
  const run = (seconds: number) => {
    for (let frame = 0; frame < 60 * seconds; frame++) {
      Object.assign(ctx, { tick: ctx.tick + 1, now: ctx.now + 1000 / 60 });
      updateVegCut(ctx, 1);
    }
  };
  const cut = () => far.filter((x) => isCut(x, 0)).sort((a, b) => a - b);
  run(1);
  expect(cut()).toEqual([9, 12, 15, 18, 21, 24, 27, 30]);
  // Neither those who leave nor those who come make plants jump.
  ctx.pets.clear();
  ctx.pets.set('late', petAt(33) as unknown as CityPet);
  run(0.1);
  expect(cut()).toEqual([9, 12, 15, 18, 21, 24, 27, 30]);
  run(1);
  expect(cut()).toEqual([33]);
  ctx.pets.clear();
  run(1);
  expect(cut()).toEqual([]);
});
