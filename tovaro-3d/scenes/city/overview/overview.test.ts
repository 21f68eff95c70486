import {
  AmbientLight,
  Box3,
  Group,
  Mesh,
  type MeshBasicMaterial,
  PerspectiveCamera,
  Raycaster,
  Scene,
  Sprite,
  Vector3,
} from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { finish } from '../../../core/frame.ts';
import { screenRect } from '../../../core/label.ts';
import type { Outside } from '../../../core/outside.ts';
import { buildChunk } from '../chunks/builder.ts';
import { createOutskirts } from '../chunks/outskirts.ts';
import { createStatics } from '../chunks/statics.ts';
import type { CityContext } from '../context.ts';
import { paintTiles } from '../map-image.ts';
import { meadow, testContext } from '../test-context.ts';
import { createVisibility } from '../visibility.ts';
import { buildLite, createLite } from './lite.ts';
import { createCityPlane, isPlaneSeen } from './plane.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** Lets the overview build all that it wants around a place. */
function settle(ctx: CityContext, lite: ReturnType<typeof createLite>, x: number, z: number): void {
  const around = ctx.tier.overviewRadius;
  const isMissing = (at: number) => {
    const cx = Math.floor(x / 32) + at;
    return cx >= 0 && cx * 32 < ctx.data.city.width && !ctx.lite.has(`${cx},0`);
  };
  do lite.update(x, z, false);
  while (Array.from({ length: 2 * around + 1 }, (_, i) => i - around).some(isMissing));
  lite.update(x, z, false);
}

const at = { id: 'a', x: 8, y: 8, w: 8, h: 8 };

test.each([
  ['a temple by its floors', { officials: [{ ...at, kind: 'temple', floors: 3 }] }, 3.3 + 2.24],
  ['a tower by no more than a few', { officials: [{ ...at, kind: 'x', floors: 9 }] }, 4.5 + 2.24],
  ['a pagoda', { officials: [{ ...at, kind: 'pagoda' }] }, 5],
  ['a large market as open ground', { officials: [{ ...at, kind: 'market', w: 12 }] }, 0],
  ['a house by its level', { plots: [{ ...at, w: 4, h: 4, building: { level: 2 } }] }, 1.7 + 0.98],
  ['a building site', { plots: [{ ...at, w: 4, h: 4, building: { level: 0, state: 'building' } }] }, 0.8],
  ['an empty plot', { plots: [{ ...at, building: null }] }, 0],
])('from afar one sees %s', (_, records: Outside, height) => {
  const group = finish(buildLite(testContext(meadow(32, 32, records, () => 'O')), 0, 0));
  expect(new Box3().setFromObject(group).max.y).toBeCloseTo(height);
});

test('from afar one sees no gap between a beach and the lower sea', () => {
  const shore = testContext(meadow(32, 32, {}, (x) => (x < 16 ? 'c' : 's')));
  const alongTheSea = new Raycaster(new Vector3(20, -0.15, 8.5), new Vector3(-1, 0, 0));
  expect(alongTheSea.intersectObject(finish(buildLite(shore, 0, 0)))[0]?.point.x).toBeCloseTo(16, 1);
});

test('plates name the larger buildings and grow with the distance', () => {
  const officials = [
    { ...at, kind: 'hall', name: { zh: '市政厅', th: 'ศาลากลาง' } },
    { ...at, id: 'b', x: 20, w: 1, h: 2, kind: 'board', name: 'x' },
  ];
  const ctx = testContext(meadow(32, 32, { officials }));
  const lite = createLite(ctx);
  const plates = () => ctx.lite.get('0,0')!.children.filter(({ type }) => type === 'Sprite') as Sprite[];
  const sizeAt = (dist: number) => {
    ctx.cam.dist = dist;
    settle(ctx, lite, 16, 16);
    return plates().map(({ scale }) => [scale.x, scale.y]);
  };
  expect(sizeAt(42)).toEqual([[5, 1.25]]);
  expect(sizeAt(90)).toEqual([[10, 2.5]]);
  lite.dispose();
});

test('plates leave that would cover the name of a larger building', () => {
  const officials = [
    { ...at, id: 'small', x: 10, y: 12, w: 3, h: 3, kind: 'hut', name: 'small' },
    { ...at, id: 'large', kind: 'hall', name: 'large' },
    { ...at, id: 'far', y: 24, kind: 'hall', name: 'far away' },
  ];
  const ctx = testContext(meadow(32, 32, { officials }));
  const lite = createLite(ctx);
  ctx.cam.dist = 90;
  ctx.camera.position.set(16, 60, 17);
  ctx.camera.lookAt(16, 0, 16);
  ctx.camera.updateMatrixWorld();
  settle(ctx, lite, 16, 16);
  const plates = ctx.lite.get('0,0')!.children.filter((child) => child instanceof Sprite);
  expect(plates.map(({ visible, userData }) => [userData.area, visible])).toEqual([
    [9, false],
    [64, true],
    [64, true],
  ]);
  lite.dispose();
});

test('the edge of the picture cuts no plate: it stays whole until its place has left', () => {
  const ctx = testContext(meadow(32, 32, { officials: [{ ...at, kind: 'hall', name: 'hall' }] }));
  const lite = createLite(ctx);
  ctx.cam.dist = 90;
  /** Half the picture's width where the plate hangs. */
  const half = 53.5 / ctx.camera.projectionMatrix.elements[0]!;
  const look = (share: number) => {
    const x = 12 - share * half;
    ctx.camera.position.set(x, 60, 13);
    ctx.camera.lookAt(x, 0, 12);
    ctx.camera.updateMatrixWorld();
  };
  const plate = () => ctx.lite.get('0,0')!.children.find((child) => child instanceof Sprite)!;
  const isWhole = (share: number): boolean => {
    look(share);
    settle(ctx, lite, 16, 16);
    const { x: left, width } = screenRect(plate(), ctx.camera)!;
    return plate().visible && left >= -1 && left + width <= 1;
  };
  // One that comes to stand beside the picture does not flash up at its edge.
  look(1.5);
  do lite.update(16, 16, false, 0.016);
  while (!ctx.lite.has('0,0'));
  expect(plate().visible).toBe(false);
  expect([0, 0.97, 1.1, 0.97, -0.97].map(isWhole)).toEqual([true, true, false, true, true]);
  lite.dispose();
});

test('chunks left behind wait for the camera to return; what stands in the others is drawn together', () => {
  // Of its edge nothing has arrived: there is no land outside.
  const tile = (x: number, y: number) => (x % 639 && y % 31 ? 'g' : ' ');
  const ctx = testContext(meadow(20 * 32, 32, {}, tile), 'low');
  Object.assign(ctx, { overview: true });
  const lite = createLite(ctx);
  const shown = () => [...ctx.lite].filter(([, { visible }]) => visible).map(([key]) => key);
  for (let x = 80; x < 600; x += 32) settle(ctx, lite, x, 16);
  expect(shown().sort()).toEqual(['16,0', '17,0', '18,0', '19,0']);
  expect(ctx.lite.size).toBe(20);

  const statics = createStatics(ctx);
  statics.update(() => false);
  statics.see(() => 4);
  const drawn: Mesh[] = [];
  ctx.scene.traverseVisible((object) => {
    if (object instanceof Mesh && object.parent?.name === 'chunks together') drawn.push(object);
  });
  const tiles = drawn.find(({ userData }) => userData.ground)!.geometry.drawRange.count / 6;
  expect([tiles, drawn.length < 4]).toEqual([(4 * 32 - 1) * 30, true]);

  lite.update(300, 16, true);
  expect(shown()).toEqual([]);
  lite.dispose();
  statics.dispose();
});

test('on the way up a chunk stays until its simpler one stands, but not where the camera has left it', () => {
  const ctx = testContext(meadow(20 * 32, 32), 'low');
  Object.assign(ctx, { overview: true });
  const chunk = finish(buildChunk(ctx, 0, 0, ''));
  ctx.chunks.set('0,0', Object.assign(chunk, { wanted: true }));
  const visibility = createVisibility(ctx, createStatics(ctx));
  const isShownFrom = (x: number) => {
    ctx.target.set(x, 0, 16);
    ctx.camera.position.set(x, 40, 46);
    visibility.update();
    return chunk.shown;
  };
  expect([isShownFrom(16), isShownFrom(170)]).toEqual([true, false]);
  ctx.lite.set('0,0', new Group());
  expect(isShownFrom(16)).toBe(false);
  visibility.dispose();
});

test('on the way down a simple chunk stays until its real one stands', () => {
  const ctx = testContext(meadow(96, 96), 'low');
  Object.assign(ctx, { overview: true });
  const lite = createLite(ctx);
  const visibility = createVisibility(ctx, createStatics(ctx));
  ctx.target.set(48, 0, 48);
  while (ctx.lite.size < 49) lite.update(48, 48, false);
  const all = ctx.far.length;
  Object.assign(ctx, { overview: false });
  const around = [-1, 0, 1, 2, 3].flatMap((cy) => [-1, 0, 1, 2, 3].map((cx) => [cx, cy] as const));
  const left = around
    .filter(([cx, cy]) => Math.max(Math.abs(cx - 1), Math.abs(cy - 1)) <= 1)
    .map(([cx, cy]) => {
      visibility.update();
      const simple = ctx.lite.get(`${cx},${cy}`)!;
      const isThere = () => simple.children.some((child) => (ctx.far as readonly unknown[]).includes(child));
      const before = isThere();
      ctx.chunks.set(`${cx},${cy}`, Object.assign(finish(buildChunk(ctx, cx, cy, '')), { wanted: true }));
      visibility.update();
      return [before, isThere()];
    });
  expect(all).toBeGreaterThan(8);
  expect(left).toEqual(Array(9).fill([true, false]));
  expect(ctx.far).toEqual([]);
  lite.dispose();
  visibility.dispose();
});

test('the plane of the city and its water are made again at most every few seconds', () => {
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const ctx = testContext(meadow(64, 32));
  Object.assign(ctx, { overview: true });
  ctx.cam.dist = 100;
  const [plane, outskirts] = [createCityPlane(ctx), createOutskirts(ctx)];
  const picture = () => {
    plane.update(true);
    outskirts.update();
    const mesh = ctx.scene.getObjectByName('city plane') as Mesh;
    expect(mesh.position.toArray()).toEqual([32, -0.06, 16]);
    const sheets = ctx.scene.children.filter(({ name, visible }) => name === 'outskirts' && visible) as Mesh[];
    return [(mesh.material as MeshBasicMaterial).map!, ...sheets.map(({ geometry }) => geometry)].map(
      ({ uuid }) => uuid,
    );
  };
  const first = picture();
  ctx.data.city = meadow(64, 32);
  expect(picture()).toEqual(first);
  now = 3000;
  const second = picture();
  expect(second.map((uuid, i) => uuid === first[i])).toEqual([false, true, false]);
  now = 9000;
  expect(picture()).toEqual(second);
  plane.dispose();
  outskirts.dispose();
});

test.each([
  ['above', 45, [10, 43, 60, 255]],
  ['high above', 150, [10, 43, 60, 255]],
  ['the farthest', 300, [61, 106, 130, 255]],
] as const)('from %s, the sea has one colour on the map and around it', (_, dist, colour) => {
  const ctx = testContext(
    meadow(64, 64, {}, () => 's'),
    'low',
  );
  Object.assign(ctx, { overview: true });
  ctx.cam.dist = dist;
  const [plane, outskirts] = [createCityPlane(ctx), createOutskirts(ctx)];
  // It shows from the next frame on.
  for (let frame = 0; frame < 2; frame++) {
    plane.update(isPlaneSeen(ctx));
    outskirts.update();
  }
  // Straight down onto the eastern edge.
  const camera = new PerspectiveCamera(20, 1, 1, 400);
  camera.position.set(64, 300, 32);
  camera.lookAt(64, 0, 32);
  const seen = ctx.scene.children.filter(({ name }) => ['city plane', 'outskirts'].includes(name));
  ctx.renderer.render(new Scene().add(new AmbientLight(), ...seen), camera);
  const gl = ctx.renderer.getContext();
  const [w, h] = [gl.drawingBufferWidth, gl.drawingBufferHeight];
  const pixel = (x: number) => {
    const colour = new Uint8Array(4);
    gl.readPixels(Math.round(x * w), h >> 1, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, colour);
    return [...colour];
  };
  const [onMap, beyond] = [pixel(0.4), pixel(0.6)];
  expect(onMap).toEqual(colour);
  for (const [i, value] of onMap.entries()) expect(Math.abs(beyond[i]! - value)).toBeLessThan(2);
  plane.dispose();
  outskirts.dispose();
});

test('maps show laid-out markets and leave out what has not arrived', () => {
  const layout = { gate: { x0: 4, y0: 4, x1: 5, y1: 5 } };
  const officials = [{ id: 'm', kind: 'market', x: 0, y: 0, w: 16, h: 8, layout }];
  const ctx = testContext(meadow(16, 9, { officials }, (_, y) => (y === 8 ? ' ' : 'O')));
  const { canvas, missing } = paintTiles(ctx);
  const g = canvas.getContext('2d')!;
  const pixel = (x: number, y: number) => [...g.getImageData(x, y, 1, 1).data];
  expect(missing).toBe(16);
  // Stone, earth around it, grass beyond; darker than the palette, as linear light.
  expect([pixel(4, 4), pixel(2, 3), pixel(12, 4), pixel(3, 8)]).toEqual([
    [147, 111, 64, 255],
    [87, 61, 29, 255],
    [65, 82, 27, 255],
    [0, 0, 0, 0],
  ]);
});
