import {
  AmbientLight,
  BoxGeometry,
  InstancedMesh,
  type Intersection,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PerspectiveCamera,
  Raycaster,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { afterAll, expect, test } from 'vitest';
import { borrowGeometry, disposeTree } from '../../core/dispose.ts';
import { missingAnchors } from '../../core/material.ts';
import { bakeStep } from './bake-cache.ts';
import { addGaitAttr, STRIDE_K } from './gait.ts';
import { petLight } from './materials.ts';
import { renderPortrait, thicken } from './portrait.ts';
import { rideGaitMesh } from './rides/rides.ts';
import { buildLookRig } from './rig.ts';
import { lookRideTemplateArms, lookTemplate, lookTemplateArms, type TemplateData } from './templates.ts';

const renderer = new WebGLRenderer();
renderer.setSize(64, 64, false);
const scene = new Scene().add(new AmbientLight(0xffffff, 3));
const camera = new PerspectiveCamera(30, 1, 0.1, 50);
camera.position.set(0, 0.6, 4);
afterAll(() => renderer.dispose());

/** How many pixels are not black. */
function drawn(): number {
  renderer.render(scene, camera);
  const gl = renderer.getContext();
  const pixels = new Uint8Array(64 * 64 * 4);
  gl.readPixels(0, 0, 64, 64, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return pixels.filter((value, i) => i % 4 === 0 && value > 0).length;
}

test('a pet is two draws, simple from afar, hides what its joints hide, and answers rays', () => {
  const pet = buildLookRig({ form: 'dragon', gear: { weapon: 'epic' } }, 'mint', 'low');
  scene.add(pet.root);
  const whole = drawn();
  expect(whole).toBeGreaterThan(200);
  expect(renderer.info.render.calls).toBe(2);
  const { triangles } = renderer.info.render;
  pet.details.visible = false;
  pet.simplify(true);
  expect(Math.abs(drawn() / whole - 1)).toBeLessThan(0.1);
  expect(renderer.info.render.triangles).toBeLessThan(0.5 * triangles);
  pet.details.visible = true;
  pet.simplify(false);
  pet.armR.visible = false;
  expect(drawn()).toBeLessThan(whole - 10);

  const ray = new Raycaster(new Vector3(0, 0.5, 4), new Vector3(0, 0, -1));
  const [hit] = ray.intersectObject(pet.root, true);
  expect(hit!.point.z).toBeCloseTo(0.57, 0);
  pet.body.position.x = 3;
  pet.root.updateMatrixWorld(true);
  expect(ray.intersectObject(pet.root, true)).toEqual([]);
  disposeTree(pet.root);
});

test.each([false, true])('in a held pose a pet goes on as a whole and answers rays there, with a hat: %s', (hat) => {
  const pet = buildLookRig({ form: 'sprite' }, undefined, 'low');
  scene.add(pet.root);
  if (hat) pet.head.add(new Mesh(new BoxGeometry(0.4, 0.4, 0.4), new MeshBasicMaterial()));
  const picture = () => {
    drawn();
    const gl = renderer.getContext();
    const pixels = new Uint8Array(64 * 64 * 4);
    gl.readPixels(0, 0, 64, 64, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels.join();
  };
  pet.armR.rotation.x = -2;
  const first = picture();
  pet.hold(true);
  pet.root.position.x = 0.7;
  pet.root.rotation.y = 0.5;
  const held = picture();
  const ray = (x: number) => new Raycaster(new Vector3(x, 0.5, 4), new Vector3(0, 0, -1));
  expect([-0.4, 0.7].map((x) => ray(x).intersectObject(pet.root, true).length > 0)).toEqual([false, true]);
  pet.hold(false);
  expect(picture()).toBe(held);
  expect(held).not.toBe(first);
  pet.armR.rotation.x = 0;
  expect(picture()).not.toBe(held);
  disposeTree(pet.root);
});

test('a bake advances by steps, and looks nobody wears are let go, oldest first', () => {
  const bare = { form: 'dragon', color: '#000001' };
  let steps = 1;
  while (!bakeStep(bare, undefined, 'low', 0)) steps++;
  expect(steps).toBeGreaterThan(20);
  const dragon = (color: string) => ({ form: 'dragon', color });
  const [kept, left] = [bare, dragon('#000002')].map((look) => buildLookRig(look, undefined, 'low'));
  scene.add(kept!.root, left!.root);
  drawn();
  disposeTree(left!.root);
  for (let i = 10; i < 34; i++) while (!bakeStep(dragon(`#0000${i}`), undefined, 'low', 100));
  // The body and the wings of the one that is still here.
  expect(renderer.info.memory.geometries).toBe(2);
  const ready = (color: string) => bakeStep(dragon(color), undefined, 'low', 0);
  expect([ready('#000001'), ready('#000010'), ready('#000002')]).toEqual([true, true, false]);
  disposeTree(kept!.root);
});

test('ten bakes are worked on side by side, and one that many others have pushed aside begins anew', () => {
  const step = (i: number) => bakeStep({ form: 'dragon', color: `#0100${10 + i}` }, undefined, 'low', 0);
  const stepsLeft = (i: number) => {
    let steps = 1;
    while (!step(i)) steps++;
    return steps;
  };
  const all = stepsLeft(0);
  for (let i = 1; i <= 10; i++) step(i);
  expect([stepsLeft(1), stepsLeft(2)]).toEqual([all - 1, all - 1]);
  for (let i = 11; i <= 30; i++) step(i);
  expect([stepsLeft(3), stepsLeft(30)]).toEqual([all, all - 1]);
});

test('a general stands on the ground at its height, and its feet keep the stride', () => {
  const look = { gear: { weapon: 'rare' } };
  const pet = lookTemplate(look, 'mint', 'low', 0.8);
  expect(lookTemplate({ gear: { weapon: 'rare' } }, 'mint', 'low', 0.80001)).toBe(pet);
  const { stride, k } = pet.userData as TemplateData;
  let [low, high, hip] = [9, 0, 0];
  for (const { geometry } of pet.children as Mesh[]) {
    const [position, rig] = [geometry.getAttribute('position'), geometry.getAttribute('aRig')];
    for (let i = 0; i < position.count; i++) {
      high = Math.max(high, position.getY(i));
      if (rig.getX(i) !== 1 && rig.getX(i) !== 2) continue;
      low = Math.min(low, position.getY(i));
      hip = rig.getY(i);
    }
  }
  expect([low, high]).toEqual([expect.closeTo(0, 5), expect.closeTo(0.8, 5)]);
  expect(stride).toBeCloseTo(Math.max(0.12, STRIDE_K * hip));

  const foot = lookTemplateArms(look, 'mint', 'low', 0.8);
  const rider = lookRideTemplateArms(look, 'mint', 'low', 0.8, 'war_horse');
  const { tipR, pivR } = foot.userData as TemplateData;
  expect(foot.children.map((child) => child.userData.part).filter(Boolean)).toEqual(['armR', 'armL']);
  expect(new Vector3(...tipR!).length()).toBeGreaterThan(0.5);
  expect(rider.userData).toMatchObject({ tipR, seat: expect.closeTo(1.12 * k!) });
  expect((rider.userData as TemplateData).pivR![1]).toBeCloseTo(pivR![1] + 1.12 * k!);
  expect((lookTemplateArms({}, 'mint', 'low', 0.8).userData as TemplateData).tipR).toBeUndefined();
});

test('walking pets and rides draw with the gait', () => {
  const ride = rideGaitMesh('carriage', 'low', { value: 0 });
  ride.setGait(1, 1);
  scene.add(ride.g);
  expect(drawn()).toBeGreaterThan(200);
  ride.dispose();
  const [mesh] = lookTemplate({}, 'mint', 'high', 1).children as Mesh[];
  const pool = new InstancedMesh(borrowGeometry(mesh!.geometry), mesh!.material, 1);
  pool.setMatrixAt(0, new Matrix4());
  addGaitAttr(pool);
  scene.add(pool);
  expect(drawn()).toBeGreaterThan(200);
  disposeTree(pool);
  expect(missingAnchors).toEqual([]);
});

test('the lining of an elephant does not show through its cloth, on any tier', () => {
  for (const tier of ['high', 'medium', 'low'] as const)
    for (const [id, foot, size] of [
      ['elephant', 1.05, 1],
      ['baby_elephant', 0.74, 0.5],
    ] as const) {
      const { geometry } = rideGaitMesh(id, tier, { value: 0 }).g.children[0] as Mesh;
      const cloth = new Mesh(geometry, new MeshBasicMaterial());
      const colours = new Set<string>();
      for (let i = 0; i < 400; i++) {
        const from = new Vector3(3, foot + 0.01 * size * (i % 20), 0.025 * size * (Math.floor(i / 20) - 10));
        const [{ face }] = new Raycaster(from, new Vector3(-1, 0, 0)).intersectObject(cloth) as [Intersection];
        const colour = geometry.getAttribute('color');
        colours.add([0, 1, 2].map((k) => colour.getComponent(face!.a, k).toFixed(2)).join());
      }
      expect([...colours], `${id} ${tier}`).toHaveLength(1);
    }
});

async function pixelsOf(address: string): Promise<ImageData> {
  const picture = await createImageBitmap(await (await fetch(address)).blob());
  const paper = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
  paper.drawImage(picture, 0, 0);
  return paper.getImageData(0, 0, picture.width, picture.height);
}

test('a portrait has a clear ground and no dark rim, and leaves the renderer alone', async () => {
  renderer.setClearColor(0x112233, 0.5);
  const { width, data } = await pixelsOf(renderPortrait(renderer, { form: 'dragon' }, 'pink', 20));
  expect(width).toBe(64);
  expect([renderer.getRenderTarget(), renderer.getClearAlpha()]).toEqual([null, 0.5]);
  expect([0, 63, 64 * 63, 64 * 64 - 1].map((i) => data[i * 4 + 3])).toEqual([0, 0, 0, 0]);
  const middle = (32 * 64 + 32) * 4;
  expect(Math.min(...data.slice(middle, middle + 4))).toBeGreaterThan(150);
  // Its white body is more than a white spot.
  const white = data.filter((_, i) => i % 4 === 0 && data[i + 3]! > 0 && data[i]! + data[i + 1]! + data[i + 2]! > 762);
  expect(white.length).toBeLessThan(100);
  // White seen through half a pixel: half the light, but white.
  const rim = Uint8ClampedArray.of(188, 188, 188, 128, 10, 20, 30, 255);
  thicken(rim);
  expect([...rim].map((v) => Math.round(v / 5) * 5)).toEqual([255, 255, 255, 130, 10, 20, 30, 255]);
  expect((await pixelsOf(renderPortrait(renderer, null, 'pink', 4000))).width).toBe(512);
});

test('a portrait is as bright when it is asked for in a room', () => {
  const outdoors = renderPortrait(renderer, null, 'pink', 64);
  petLight.value.set(0.4, 0.2);
  expect(renderPortrait(renderer, null, 'pink', 64)).toBe(outdoors);
  expect(petLight.value.toArray()).toEqual([0.4, 0.2]);
  petLight.value.set(1, 1);
});
