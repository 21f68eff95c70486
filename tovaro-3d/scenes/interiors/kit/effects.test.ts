/*
 * Checks effects in a room kit on a plain scene, without a renderer. Effects are added to the kit
 * first; `drawn` must come after them, because it finishes the room, poses everything at second 2
 * and only then gathers the visible meshes. Instance counts and wave heights are therefore those
 * of that one moment.
 */
import { type InstancedMesh, type Mesh, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { finish } from '../../../core/frame.ts';
import { motes, smoke, water } from './effects.ts';
import { createRoomKit } from './room-kit.ts';

function room(low: boolean) {
  const scene = new Scene();
  const built = createRoomKit(scene, { kind: 'granary' }, low);
  const drawn = () => {
    finish(built.finish({ W: 4, D: 4, H: 3 }));
    built.animate(2);
    const meshes: Mesh[] = [];
    scene.traverseVisible((object) => {
      if ((object as Mesh).isMesh) meshes.push(object as Mesh);
    });
    return meshes;
  };
  return { kit: built.kit, drawn };
}

test('smoke and dust are one mesh each, and missing on the low tier', () => {
  for (const low of [true, false]) {
    const { kit, drawn } = room(low);
    smoke(kit, [0, 1, 0], { count: 6 });
    motes(kit, [0, 1, 0], [2, 2, 2], 9);
    expect(drawn().map((mesh) => (mesh as InstancedMesh).count)).toEqual(low ? [] : [6, 9]);
  }
});

test('what floats rides on the waves as they are drawn', () => {
  const { kit, drawn } = room(false);
  // By its proportions this strip would get 2 rows, but `water` keeps at least 4, hence 25 by 5
  // points.
  const height = water(kit, [1, 0.5, -1], [6, 0.5], { segments: 24 });
  const [surface] = drawn();
  const places = surface!.geometry.getAttribute('position');
  expect(places.count).toBe(25 * 5);
  const heights = Array.from({ length: places.count }, (_, i) => {
    const { x, y, z } = surface!.localToWorld(new Vector3().fromBufferAttribute(places, i));
    expect(y).toBeCloseTo(height(x, z, 2), 5);
    return y;
  });
  expect(Math.max(...heights) - Math.min(...heights)).toBeGreaterThan(0.05);
});
