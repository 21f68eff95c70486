import { Mesh } from 'three';
import { expect, test } from 'vitest';
import { createActor } from './actor.ts';

test('nobody stands in the place of a pet that is not known', () => {
  const seen = (noPet: boolean) => {
    const { group, kit } = createActor({ noPet }, true, 0.6);
    let meshes = 0;
    group.traverseVisible((object) => {
      if (object instanceof Mesh) meshes++;
    });
    kit.dispose();
    return meshes > 0;
  };
  expect([seen(false), seen(true)]).toEqual([true, false]);
});
