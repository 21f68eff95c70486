import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { shadePool } from '../../../services/gl/shade.ts';
import { createCrowd, type Figure } from './crowd.ts';

test('a crowd shows those who are in the picture and near enough, up to its limit', () => {
  const shade = shadePool();
  const crowd = createCrowd('medium', shade);
  const camera = new PerspectiveCamera(50, 1, 0.1, 200);
  camera.position.set(0, 3, 10);
  camera.lookAt(0, 0, -10);
  camera.updateMatrixWorld();
  const looks = { y: 0, yaw: 0, pitch: 0, roll: 0, size: 1, fur: 0xffffff, step: 0, walking: 0, seed: 0 };
  const push = (x: number, z: number) => crowd.push('smith', { x, z, ...looks } satisfies Figure);
  const drawn = () =>
    crowd.group.children.map((mesh) => (mesh.visible ? (mesh as unknown as { count: number }).count : 0));

  crowd.begin({ x: 0, z: 0 }, camera, 0);
  expect([push(0, -34), push(0, -34.1), push(0, 20), push(30, 0)]).toEqual([true, false, false, false]);
  expect(push(0, 4)).toBe(true);
  crowd.end();
  // One near the middle of the view, one far from it.
  expect(drawn()).toEqual([1, 1]);
  crowd.begin({ x: 0, z: 0 }, camera, 0);
  const crowded = Array.from({ length: 73 }, () => push(0, -20));
  expect([crowded.filter(Boolean).length, push(0, 4)]).toEqual([72, true]);
  crowd.end();
  crowd.begin({ x: 0, z: 0 }, camera, 0);
  crowd.end();
  expect(drawn()).toEqual([0, 0]);
  crowd.dispose();
  shade.dispose();
});
