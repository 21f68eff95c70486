/*
 * Drives each pool through a row of `sync` calls on a real scene without a renderer and looks at
 * the meshes it finds there. The calls of a test build on each other, so their order counts: a new
 * key asks for a rebuild, while the same key may only change what is visible.
 */
import {
  BoxGeometry,
  Color,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Raycaster,
  Scene,
  Vector3,
} from 'three';
import { expect, test } from 'vitest';
import { createMergePool, createVegPool } from './pools.ts';

const material = new MeshBasicMaterial();

test('the vegetation pool draws all chunks at once and keeps its room', () => {
  const scene = new Scene();
  const pool = createVegPool(scene, true);
  const shape = new BoxGeometry();
  // Instance i stands at height i and the chunk's group at `x`, so a position in the pool tells
  // both the chunk and the instance it came from.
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
  // 60 + 40 instances, and room for 1.5 * 100 + 16 = 166.
  expect([plain.count, plain.instanceMatrix.count]).toEqual([100, 166]);
  expect(plain.castShadow).toBe(true);
  const placed = new Matrix4();
  // Number 61 is the second instance of the second chunk. Its x of 200 comes from the group, which
  // shows that parents' transforms are taken along.
  plain.getMatrixAt(61, placed);
  expect(new Vector3().setFromMatrixPosition(placed).toArray()).toEqual([200, 1, 0]);
  expect([...tinted.instanceColor!.array.slice(0, 3)]).toEqual([1, 0, 0]);

  // The key is still 'a', so the empty list is not even looked at; only `show` has an effect.
  pool.sync([], 'a', false);
  expect([plain.visible, tinted.visible]).toEqual([false, false]);
  // 166 just fits, so the mesh stays. The tinted kind is gone from the list and hidden although
  // `show` is true.
  pool.sync([chunk(0, 166)], 'b', true);
  expect([plain.count, plain.visible, tinted.visible]).toEqual([166, true, false]);
  // One more than fits: the old mesh leaves the scene for one with room for ceil(250.5) + 16 =
  // 267.
  pool.sync([chunk(0, 167)], 'c', true);
  expect(plain.parent).toBeNull();
  expect((scene.children.at(-1) as InstancedMesh).instanceMatrix.count).toBe(267);

  // Once its shape is freed, an absent kind is dropped and not merely emptied.
  shape.dispose();
  pool.sync([], 'd', true);
  expect(scene.children).toHaveLength(0);
});

test('the merge pool joins what it can and draws the rest as it is', () => {
  const scene = new Scene();
  const pool = createMergePool(scene, true);
  const glass = new MeshBasicMaterial({ transparent: true });
  const alone = new MeshBasicMaterial();
  const mixed = new MeshBasicMaterial();
  const at = (x: number, mesh: Mesh) => {
    mesh.position.x = x;
    // Hidden as the pool expects from its caller, so that whatever is visible later was switched
    // on by `sync`.
    mesh.visible = false;
    return mesh;
  };
  const houses = [at(10, new Mesh(new BoxGeometry(), material)), at(20, new Mesh(new BoxGeometry(), material))];
  // A mirrored house must not turn inside out.
  houses[1]!.scale.x = -1;
  // The first is alone with its material; the other two share one, but only one of them has an
  // index. Neither case can be joined.
  const singles = [
    at(0, new Mesh(new BoxGeometry(), alone)),
    at(0, new Mesh(new BoxGeometry(), mixed)),
    at(0, new Mesh(new BoxGeometry().toNonIndexed(), mixed)),
  ];
  const panes = [at(1, new Mesh(new PlaneGeometry(), glass)), at(2, new Mesh(new PlaneGeometry(), glass))];
  pool.sync([...houses, ...singles, ...panes], 'a', true);
  expect(scene.children).toHaveLength(2);
  const [merged, window] = scene.children as [Mesh, Mesh];
  expect([merged.castShadow, window.castShadow]).toEqual([true, false]);
  // The box reaches half a unit beyond its middle at 20, mirrored or not.
  expect(merged.geometry.boundingBox!.max.x).toBe(20.5);
  // The rays come from +z and the material shows front faces only. If the mirrored house were
  // inside out, its ray would pass the near side and hit at z = -0.5.
  for (const x of [10, 20]) {
    const ray = new Raycaster(new Vector3(x, 0.1, 5), new Vector3(0, 0, -1));
    const [hit] = ray.intersectObject(merged);
    expect(hit!.point.z).toBeCloseTo(0.5);
    expect(hit!.normal!.z).toBeCloseTo(1);
  }
  const visible = () => singles.map((mesh) => mesh.visible);
  expect(visible()).toEqual([true, true, true]);
  // The caller hides them again before the next call, which has to show them even though the key
  // is the same.
  for (const mesh of singles) mesh.visible = false;
  pool.sync([], 'a', true);
  expect(visible()).toEqual([true, true, true]);
  pool.sync([], 'a', false);
  expect([merged.visible, ...visible()]).toEqual([false, false, false, false]);
  pool.dispose();
  expect(scene.children).toHaveLength(0);
});
