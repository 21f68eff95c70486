import { Raycaster, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Pieces } from '../../core/pieces.ts';
import { type Herd, ranch } from './ranch.ts';

/** Whether something stands between the outside and the paddock, at the height of a pet. */
function closed(animal: Herd, tier: number, angle: number): boolean {
  const pieces = new Pieces();
  const radius = ranch({ pieces, anim: [], quality: 'low' }, animal, tier);
  const group = pieces.build();
  group.updateMatrixWorld(true);
  const inward = new Vector3(-Math.cos(angle), 0, -Math.sin(angle));
  return [0.3, 0.45].some((y) => {
    const from = inward
      .clone()
      .multiplyScalar(-radius - 0.4)
      .setY(y);
    return new Raycaster(from, inward, 0, 0.6).intersectObject(group, true).length > 0;
  });
}

test.each([0, 1, 2, 3, 4, 5, 9])('a ranch of tier %i has a fence around it, and a way in', (tier) => {
  for (const animal of ['horse', 'elephant'] as const) {
    expect(closed(animal, tier, Math.PI / 2)).toBe(false);
    expect(closed(animal, tier, Math.PI / 12)).toBe(true);
  }
});
