import {
  BoxGeometry,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { afterAll, expect, test } from 'vitest';
import { borrowGeometry, disposeTree } from './dispose.ts';
import { frameMeter, HeavySlot, JobQueue, wrapSeconds } from './frame.ts';
import { InstancePool } from './instances.ts';
import { CanvasAtlas, Label, placeRects, risesOf } from './label.ts';
import { derive, hook, inject, missingAnchors } from './material.ts';
import { Pieces } from './pieces.ts';
import { box, cone, sphere } from './shapes.ts';
import { Triangles } from './triangles.ts';

const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
renderer.setSize(32, 32, false);
const camera = new PerspectiveCamera(50, 1, 0.1, 100);
camera.position.z = 3;
afterAll(() => renderer.dispose());

function pixel(): number[] {
  const gl = renderer.getContext();
  const out = new Uint8Array(4);
  gl.readPixels(16, 16, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, out);
  return [...out];
}

test('a mirrored piece keeps its faces outside and its colour', () => {
  const writer = new Triangles({ extra: { aPart: 1, aRig: 2 } });
  writer.add(box(), new Matrix4().makeScale(-1, 1, 1), 0x336699, [7, 8, 9]);
  const geometry = writer.geometry();
  expect(geometry.boundingBox!.min.toArray()).toEqual([-0.5, -0.5, -0.5]);
  expect([...geometry.getAttribute('aRig').array.slice(0, 4)]).toEqual([8, 9, 8, 9]);
  const mesh = new Mesh(geometry, new MeshBasicMaterial({ vertexColors: true }));
  const scene = new Scene();
  scene.add(mesh);
  renderer.render(scene, camera);
  const [r, g, b] = pixel();
  expect([r, g, b]).toEqual([0x33, 0x66, 0x99]);
  disposeTree(mesh);
});

test('a polygon faces the side from which its corners run counter-clockwise, also in used buffers', () => {
  const writer = new Triangles({ uv: true });
  writer.add(box(), new Matrix4());
  writer.clear();
  writer.polygon([0, 5, 0, 0, 5, 1, 1, 5, 1, 1, 5, 0], 0xffffff, [0, 0, 0, 1, 1, 1, 1, 0]);
  const { attributes, boundingBox, index } = writer.geometry();
  expect([...index!.array]).toEqual([0, 1, 2, 0, 2, 3]);
  expect([0, 1, 2].map((k) => attributes.normal!.getComponent(3, k))).toEqual([0, 1, 0]);
  expect([...attributes.uv!.array]).toEqual([0, 0, 0, 1, 1, 1, 1, 0]);
  expect(boundingBox!.min.toArray()).toEqual([0, 5, 0]);
});

test('cleared pieces start anew, and keep no buffers of materials that went out of use', () => {
  const pieces = new Pieces();
  const frame = pieces.frame([10, 0, 0]);
  const glass = new MeshBasicMaterial();
  frame.place(box(), 0xff0000, [0, 0, 0], 3);
  frame.in(glass).place(box(), 0xffffff, [0, 0, 0]);
  frame.soft().place(box(), 0x00ff00, [0, 0, 0], 3);
  pieces.attach(new Group());
  expect([pieces.build().children.length, pieces.occluders.length]).toEqual([3, 6]);
  pieces.clear();
  expect([pieces.build().children.length, pieces.occluders.length]).toEqual([0, 0]);
  pieces.place(cone(), 0xffffff, [0, 0, 0]);
  const [mesh, ...more] = pieces.build().children as Mesh[];
  expect(more).toEqual([]);
  expect(mesh!.geometry.boundingBox!.max.x).toBeLessThan(1);
});

test('gathering a group gives what its meshes looked like', () => {
  const group = new Group();
  group.position.x = 100;
  const arm = new Group();
  arm.position.y = 2;
  arm.add(new Mesh(new BoxGeometry(), new MeshLambertMaterial({ color: 0xff0000 })));
  const many = new InstancedMesh(new BoxGeometry(), new MeshLambertMaterial(), 2);
  many.setMatrixAt(0, new Matrix4().makeTranslation(5, 0, 0));
  many.setMatrixAt(1, new Matrix4().makeTranslation(-5, 0, 0));
  group.add(arm, many);
  const writer = new Triangles();
  writer.gather(group, { free: true });
  expect(writer.vertices).toBe(72);
  expect(writer.box.min.x).toBe(-5.5);
  expect(writer.box.max.toArray()).toEqual([5.5, 2.5, 0.5]);
  const twice = new Triangles();
  twice.append(writer);
  twice.append(writer);
  expect(twice.geometry().index!.getX(writer.indices)).toBe(writer.vertices);
});

test('pieces share one mesh per material, and large ones hide what is behind them', () => {
  const glass = new MeshBasicMaterial({ transparent: true, opacity: 0.5 });
  const house = new Pieces();
  house.place(box(), 0xffffff, [0, 1.25, 0], [3, 2.5, 3]);
  house.place(box(), 0xffffff, [0, 1, 0], [0.3, 4, 0.3]);
  const wing = house.frame([10, 0, 0], Math.PI / 2);
  wing.place(cone(4, true), 0xff0000, [2, 3, 0], [2, 1, 4]);
  house.painted(new Map([[0xffffff, 0x000000]])).place(box(), 0xffffff, [0, 0, 50], 0.1);
  wing.in(glass).place(box(), 0xffffff, [0, 2, 0], 3);
  const lamp = new Group();
  lamp.position.x = 1;
  wing.attach(lamp);
  const group = house.build();
  expect(group.children).toHaveLength(3);
  const { color } = (group.children[0] as Mesh).geometry.attributes;
  // White walls and posts, the red cone, then one in black paint.
  expect([color!.getX(0), color!.getX(color!.count - 1)]).toEqual([1, 0]);
  expect(lamp.position.toArray().map((v) => Math.round(v * 1000) / 1000 + 0)).toEqual([10, 0, -1]);
  expect(house.occluders).toHaveLength(12);
  expect(house.occluders[0]).toBeCloseTo(-1.58);
  expect(house.occluders[6]).toBeCloseTo(10 - Math.SQRT2 - 0.08); // turned: its 4 lie along x now
});

test('stacked hooks run in order, share programs by key and survive a copy', () => {
  const base = hook(new MeshBasicMaterial(), 'red', (shader) => {
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <color_fragment>',
      'diffuseColor.rgb = vec3(1., 0., 0.);',
    );
  });
  const blue = derive(base, 'blue', (shader) => {
    shader.fragmentShader = inject(shader.fragmentShader, '#include <color_fragment>', 'diffuseColor.b = 1.;');
  });
  const again = derive(blue, 'none', () => {});
  expect(again.customProgramCacheKey()).toBe('|red|blue|none');
  const scene = new Scene();
  const mesh = new Mesh(new BoxGeometry(), again);
  scene.add(mesh);
  renderer.render(scene, camera);
  // The later patch lands right behind the anchor, before the earlier one's code.
  expect(pixel().slice(0, 3)).toEqual([255, 0, 0]);
  expect(missingAnchors).toEqual([]);
  inject('void main() {}', '#include <nothing>', '');
  expect(missingAnchors.splice(0)).toEqual(['#include <nothing>']);
});

test('disposing a tree gives back all GPU memory, and leaves what is shared', () => {
  const scene = new Scene();
  const before = { ...renderer.info.memory };
  for (let i = 0; i < 3; i++) {
    const root = new Group();
    const label = new Label<string>({ width: 64, height: 32, paint: (g, text) => g.fillText(text, 4, 20) });
    label.set('a', 'a');
    const pool = new InstancePool(new BoxGeometry(), new MeshBasicMaterial(), { capacity: 1, tinted: true });
    root.add(label.sprite, pool.mesh, new Mesh(sphere(), new MeshBasicMaterial()));
    pool.begin();
    for (let k = 0; k < 5; k++) pool.push(new Matrix4().makeTranslation(k, 0, 0), 0x00ff00);
    pool.end();
    expect(pool.mesh.parent).toBe(root);
    scene.add(root);
    renderer.render(scene, camera);
    disposeTree(root);
  }
  // The shared sphere and three's own sprite quad stay.
  expect(renderer.info.memory.geometries - before.geometries).toBe(2);
  expect(renderer.info.memory.textures).toBe(before.textures);
});

test('instances by key fill the gap a removed one leaves', () => {
  const pool = new InstancePool(new BoxGeometry(), new MeshBasicMaterial(), { capacity: 2, extra: { aGait: 2 } });
  for (const [i, key] of ['a', 'b', 'c'].entries())
    pool.set(key, new Matrix4().makeTranslation(i, 0, 0), undefined, [i, -i]);
  pool.remove('a');
  pool.set('c', new Matrix4().makeTranslation(9, 0, 0), undefined, [9, 9]);
  pool.end();
  const at = new Matrix4();
  pool.mesh.getMatrixAt(0, at);
  expect([pool.count, at.elements[12]]).toEqual([2, 9]);
  expect([...pool.mesh.geometry.getAttribute('aGait').array.slice(0, 4)]).toEqual([9, 9, 1, -1]);
  pool.remove('b');
  pool.remove('c');
  pool.end();
  expect(pool.mesh.visible).toBe(false);

  const ring = new InstancePool(new BoxGeometry(), new MeshBasicMaterial(), { limit: 3 });
  const places = [0, 1, 2, 3, 4].map((i) => ring.ring(new Matrix4().makeTranslation(i, 0, 0)));
  expect([places, ring.count]).toEqual([[0, 1, 2, 0, 1], 3]);
});

test('a pool that grows goes on in the same mesh, with all that shaders read', () => {
  const hue = hook(new MeshBasicMaterial(), 'hue', (shader) => {
    const head = inject(shader.vertexShader, '#include <common>', 'attribute float aRed;\nvarying float vRed;');
    shader.vertexShader = inject(head, '#include <begin_vertex>', 'vRed = aRed;');
    const foot = inject(shader.fragmentShader, '#include <common>', 'varying float vRed;');
    shader.fragmentShader = inject(foot, '#include <color_fragment>', 'diffuseColor.r = vRed;');
  });
  const pool = new InstancePool(new BoxGeometry(), hue, { capacity: 1, tinted: true, extra: { aRed: 1 } });
  const scene = new Scene().add(pool.mesh);
  const far = new Matrix4().makeTranslation(99, 0, 0);
  const draw = (places: readonly Matrix4[]) => {
    pool.begin();
    for (const [i, place] of places.entries()) pool.push(place, i % 2 ? 0x0000ff : 0x00ff00, [i % 2]);
    pool.end();
    renderer.render(scene, camera);
    return pixel().slice(0, 3);
  };
  expect(draw([new Matrix4()])).toEqual([0, 255, 0]);
  expect(draw([far, far, far, new Matrix4()])).toEqual([255, 0, 255]);
  expect(draw([far, new Matrix4()])).toEqual([255, 0, 255]);
  expect(scene.children).toEqual([pool.mesh]);
  disposeTree(scene);
});

test('a pool whose latest instances no picture has shown draws them once they count again', () => {
  const pool = new InstancePool(new BoxGeometry(), new MeshBasicMaterial(), { capacity: 4, tinted: true });
  const scene = new Scene().add(pool.mesh);
  const far = new Matrix4().makeTranslation(99, 0, 0);
  const fill = (places: readonly Matrix4[], tint: number) => {
    pool.begin();
    for (const place of places) pool.push(place, tint);
    pool.end();
  };
  const picture = () => {
    renderer.render(scene, camera);
    return pixel().slice(0, 3);
  };
  fill([far, far], 0x00ff00);
  expect(picture()).toEqual([0, 0, 0]);
  fill([far, new Matrix4()], 0x00ff00);
  fill([far], 0x00ff00);
  expect(picture()).toEqual([0, 0, 0]);
  fill([far, new Matrix4()], 0x00ff00);
  expect(picture()).toEqual([0, 255, 0]);
  fill([far, new Matrix4()], 0x0000ff);
  expect(picture()).toEqual([0, 0, 255]);
  disposeTree(scene);
});

test('instances cost no call while all are out of view, also on both sides of it, and come back as they are now', () => {
  const pool = new InstancePool(new BoxGeometry(), new MeshBasicMaterial(), {
    capacity: 2,
    culled: true,
    tinted: true,
  });
  const group = new Group().add(pool.mesh);
  const scene = new Scene().add(group);
  const at = (x: number) => new Matrix4().makeTranslation(x, 0, 0);
  const draw = (places: readonly number[], tint: number) => {
    pool.begin();
    for (const x of places) pool.push(at(x), tint);
    pool.end();
    renderer.render(scene, camera);
    return [renderer.info.render.calls, ...pixel().slice(0, 3)];
  };
  expect(draw([0, 99], 0x00ff00)).toEqual([1, 0, 255, 0]);
  expect(draw([-99, 99], 0x0000ff)).toEqual([0, 0, 0, 0]);
  group.position.x = 99;
  expect(draw([-99, 99], 0x0000ff)).toEqual([1, 0, 0, 255]);
  disposeTree(scene);
});

test('labels repaint on a new key only; an atlas gives its oldest cell away', () => {
  const label = new Label<number>({ width: 8, height: 8, paint: () => {} });
  expect([label.set('1', 1), label.set('1', 1), label.set('2', 2)]).toEqual([true, false, true]);
  let painted = 0;
  const atlas = new CanvasAtlas(64, 32, 32);
  const cell = (key: string) => atlas.cell(key, () => painted++);
  for (const key of ['a', 'b', 'c', 'd', 'a', 'e']) cell(key);
  expect(painted).toBe(5);
  expect(cell('a')).toEqual({ u: 0, v: 0.5, w: 0.5, h: 0.5 });
  expect(cell('e')).toEqual({ u: 0.5, v: 0.5, w: 0.5, h: 0.5 }); // in the place of b
});

test('rectangles give way to earlier ones', () => {
  const rect = { x: 0, y: 0, width: 10, height: 4 };
  const beside = { ...rect, x: 10 };
  expect(placeRects([rect, rect, beside])).toEqual([true, false, true]);
  // Past one after the other, through a gap where it is wide enough, and no farther than they may.
  const high = { ...rect, y: 9 };
  expect(risesOf([rect, high, rect, rect, beside], () => 14)).toEqual([0, 0, 4.2, 13.2, 0]);
  expect(risesOf([rect, high, rect, rect, beside], () => 13)).toEqual([0, 0, 4.2, null, 0]);
});

test('queued jobs run nearest first, stop in the middle and survive a failing one', () => {
  const log: string[] = [];
  const queue = new JobQueue();
  const job = (name: string, steps: number) =>
    function* () {
      for (let i = 0; i < steps; i++) {
        log.push(name + i);
        yield;
      }
    };
  queue.add('far', 9, job('far', 1));
  queue.add('near', 1, job('near', 2));
  queue.add('bad', 0, function* () {
    yield;
    throw new Error('bad');
  });
  queue.run(0);
  expect(() => queue.run(0)).toThrow('bad');
  queue.run(0);
  expect([log, queue.size]).toEqual([['near0'], 2]);
  expect(queue.run(50)).toBe(2);
  expect(log).toEqual(['near0', 'near1', 'far0']);
  queue.add('slow', 1, job('slow', 9));
  queue.run(0);
  queue.add('urgent', 2, job('urgent', 2));
  queue.hurry('urgent');
  expect([log.slice(3), queue.size]).toEqual([['slow0', 'urgent0', 'urgent1'], 0]);
  const slot = new HeavySlot();
  expect([slot.claim(), slot.claim()]).toEqual([true, false]);
  slot.open();
  expect(slot.free).toBe(true);
  expect(wrapSeconds(-1)).toBe(3599);
});

test.each([
  { what: 'a steady device', frame: 1000 / 50, rate: 50 },
  { what: 'one picture in 450 ms', frame: 450, rate: 2 },
  { what: 'a stall of half a second in each window', frame: 1000 / 16, every: 10_000, stall: 500, rate: 16 },
  { what: 'an hour in the background', frame: 1000 / 50, every: 25_000, stall: 3_600_000, rate: 50 },
])('the frame rate of $what', ({ frame, every = Number.POSITIVE_INFINITY, stall = 0, rate }) => {
  const told: number[] = [];
  const meter = frameMeter(10_000, (one) => told.push(one));
  let [now, next] = [1000, every];
  for (let drawn = 0; drawn < 100_000; drawn += frame) {
    if (drawn > next) {
      next += every;
      now += stall;
    }
    now += frame;
    meter(now);
  }
  expect(told.length).toBeGreaterThan(8);
  // The first pictures of a slow device may pass for pauses.
  for (const one of told.slice(1)) expect(Math.abs(one - rate)).toBeLessThanOrEqual(1);
});

test('a borrowed geometry is freed without its source', () => {
  const source = new BoxGeometry(4, 4, 1);
  const scene = new Scene().add(new Mesh(source, new MeshBasicMaterial({ color: 0xff0000 })));
  const borrower = new Mesh(borrowGeometry(source), new MeshBasicMaterial({ color: 0x00ff00 }));
  borrower.position.z = 0.5;
  scene.add(borrower);
  renderer.render(scene, camera);
  expect(pixel()).toEqual([0, 255, 0, 255]);
  const { geometries } = renderer.info.memory;
  disposeTree(borrower);
  renderer.render(scene, camera);
  expect(pixel()).toEqual([255, 0, 0, 255]);
  expect(renderer.info.memory.geometries).toBe(geometries - 1);
  disposeTree(scene);
});
