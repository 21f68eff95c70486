import { type InstancedMesh, Matrix4, Scene } from 'three';
import { expect, test } from 'vitest';
import { createWalkers } from './walkers.ts';

test('whoever meets a pet that stays where it is goes back', () => {
  const scene = new Scene();
  const walkers = createWalkers(scene, 'low');
  const mesh = scene.children[0] as InstancedMesh;
  const pet = { x: 0.5, z: 0.5 };
  const street = (x: number, z: number) => z === 0 && Math.abs(x) <= 20;
  const at = new Matrix4();
  const stays = [0, 0, 0];
  let longest = 0;
  for (let t = 0; t < 120; t += 0.04) {
    walkers.update(t, 0.04, 0, pet, street, [pet]);
    for (let i = 0; i < mesh.count; i++) {
      mesh.getMatrixAt(i, at);
      const far = Math.hypot(at.elements[12] - pet.x, at.elements[14] - pet.z);
      stays[i] = far < 1.7 ? stays[i]! + 0.04 : 0;
      longest = Math.max(longest, stays[i]!);
    }
  }
  expect(longest).toBeGreaterThan(3);
  expect(longest).toBeLessThan(20);
  walkers.dispose();
});
