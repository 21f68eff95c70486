/*
 * Takes one pool through a series of syncs, each building on the state that the last one left. The
 * chunks share one shape and material, so only tinting splits them into kinds.
 */
import { BoxGeometry, Color, Group, InstancedMesh, Matrix4, MeshBasicMaterial, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createVegPool } from './plant-pool.ts';

const material = new MeshBasicMaterial();

test('the vegetation pool draws all chunks at once and keeps its room', () => {
  const scene = new Scene();
  const pool = createVegPool(scene, true);
  const shape = new BoxGeometry();
  const chunk = (x: number, count: number, tinted = false) => {
    const group = new Group();
    group.position.x = x;
    const mesh = new InstancedMesh(shape, material, count);
    for (let i = 0; i < count; i++) mesh.setMatrixAt(i, new Matrix4().makeTranslation(0, i, 0));
    if (tinted) for (let i = 0; i < count; i++) mesh.setColorAt(i, new Color(0xff0000));
    group.add(mesh);
    return mesh;
  };
  pool.sync([chunk(100, 60), chunk(200, 40), chunk(0, 1, true)], 'a', true);
  expect(scene.children).toHaveLength(2);
  const [plain, tinted] = scene.children as [InstancedMesh, InstancedMesh];
  // For 60 + 40 plants the room is ceil(1.5 * 100) + 16 = 166.
  expect([plain.count, plain.instanceMatrix.count]).toEqual([100, 166]);
  expect(plain.castShadow).toBe(true);
  const placed = new Matrix4();
  // The first chunk fills 0 to 59, so 61 is the second plant of the second.
  plain.getMatrixAt(61, placed);
  expect(new Vector3().setFromMatrixPosition(placed).toArray()).toEqual([200, 1, 0]);
  expect([...tinted.instanceColor!.array.slice(0, 3)]).toEqual([1, 0, 0]);

  // The key is still 'a', so the empty list is not read; `show` alone hides the meshes.
  pool.sync([], 'a', false);
  expect([plain.visible, tinted.visible]).toEqual([false, false]);
  pool.sync([chunk(0, 166)], 'b', true);
  expect([plain.count, plain.visible, tinted.visible]).toEqual([166, true, false]);
  // One plant too many for 166 makes a new mesh, with ceil(250.5) + 16 = 267 places.
  pool.sync([chunk(0, 167)], 'c', true);
  expect(plain.parent).toBeNull();
  expect((scene.children.at(-1) as InstancedMesh).instanceMatrix.count).toBe(267);

  // An empty kind is dropped only once its shape is freed, and only when the key changes.
  shape.dispose();
  pool.sync([], 'd', true);
  expect(scene.children).toHaveLength(0);
});
