import {
  BoxGeometry,
  Color,
  DoubleSide,
  Group,
  InstancedMesh,
  Mesh,
  MeshDepthMaterial,
  MeshLambertMaterial,
  SkinnedMesh,
  Texture,
} from 'three';
import { expect, test } from 'vitest';
import { sweep } from './render-fixes.ts';

test('a sweep shares depth materials between meshes that are drawn alike', () => {
  const root = new Group();
  const box = new BoxGeometry();
  const plain = () => new MeshLambertMaterial();
  const leaves = (map: Texture, alphaTest = 0.5) => new MeshLambertMaterial({ map, alphaTest });
  const [oak, elm] = [new Texture(), new Texture()];
  const add = <M extends Mesh>(mesh: M): M => {
    mesh.castShadow = true;
    root.add(mesh);
    return mesh;
  };
  const house = add(new Mesh(box, plain()));
  const chosen = add(new InstancedMesh(box, plain(), 1));
  const own = new MeshDepthMaterial();
  chosen.customDepthMaterial = own;
  const list = add(new Mesh(box, [leaves(oak)]));
  const tinted = add(new InstancedMesh(box, plain(), 1));
  tinted.setColorAt(0, new Color());
  const meshes = {
    stones: add(new InstancedMesh(box, plain(), 1)),
    tinted,
    pet: add(new SkinnedMesh(box, plain())),
    oak: add(new Mesh(box, leaves(oak))),
    thinOak: add(new Mesh(box, leaves(oak, 0.2))),
    elm: add(new Mesh(box, leaves(elm))),
  };
  const twins = [add(new InstancedMesh(box, plain(), 1)), add(new SkinnedMesh(box, plain()))];
  sweep(root, false);
  expect(meshes.pet.customDepthMaterial).toBeUndefined();
  sweep(root, true);
  const depths = Object.values(meshes).map((mesh) => mesh.customDepthMaterial);
  expect(depths).not.toContain(undefined);
  expect(new Set(depths).size).toBe(depths.length);
  expect(twins.map((mesh) => mesh.customDepthMaterial)).toEqual([depths[0], depths[2]]);
  expect([house, list].map((mesh) => mesh.customDepthMaterial)).toEqual([undefined, undefined]);
  expect(chosen.customDepthMaterial).toBe(own);

  meshes.oak.material.alphaTest = 0;
  sweep(root, true);
  expect(meshes.oak.customDepthMaterial).toBeUndefined();
});

test('translucent two-sided materials are drawn once, also those that fade later', () => {
  const fading = new MeshLambertMaterial({ side: DoubleSide });
  const wings = new MeshLambertMaterial({ side: DoubleSide, transparent: true });
  const root = new Mesh(new BoxGeometry(), [fading, wings]);
  sweep(root, false);
  expect([fading.forceSinglePass, wings.forceSinglePass]).toEqual([false, true]);
  fading.transparent = true;
  sweep(root, false);
  expect(fading.forceSinglePass).toBe(true);
});
