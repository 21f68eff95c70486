import { Box3, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createGestures, type Gestures } from '../../../services/input/gestures.ts';
import { groundUnder, twoFingers } from '../../../services/input/test-fingers.ts';
import { type Boat, OWN_BOAT } from '../boats/boat.ts';
import { openChart, type TestChart } from '../test-chart.ts';
import { createCamera } from './camera.ts';
import { createHands } from './hands.ts';

const hands: Gestures = { tick: () => false, stop() {}, busy: () => false, pointers: () => 0, held: () => null };
let chart: TestChart;
let place: (dt: number) => void;

beforeEach(() => {
  chart = openChart({ port: { x: 300, y: 300 } });
  place = createCamera(chart.ctx, hands);
});
afterEach(() => chart.dispose());

/** Radians above the horizon, and the level way from the target. */
function stand(): { pitch: number; away: number } {
  const { stage, target } = chart.ctx;
  const way = stage.camera.getWorldDirection(new Vector3());
  const { x, z } = stage.camera.position;
  return { pitch: -Math.asin(way.y), away: Math.hypot(x - target.x, z - target.z) };
}

test('the view steepens from afar and flattens close by', () => {
  const { view } = chart.ctx;
  for (const [dist, pitch] of [
    [30, 0.78],
    [90, 1.32],
    [300, 1.32],
  ] as const) {
    view.dist = dist;
    for (let i = 0; i < 200; i++) place(0.05);
    expect(stand().pitch).toBeCloseTo(pitch, 3);
  }
});

test('it follows the own boat, and never enters its hull', () => {
  const { ctx } = chart;
  const at = new Vector3(200, 0, 100);
  const boat: Boat = { owner: 'me', id: '', ship: 'cargo', mine: true, at, yaw: Math.PI / 2, shown: true, pet: null };
  ctx.boats.set(OWN_BOAT, boat);
  ctx.me = { x: 200, y: 100, ashore: false };
  ctx.view.dist = 2.4;
  place(0.05);
  expect(ctx.target).toMatchObject({ x: 200, z: 100 });
  // Along the keel, and across it.
  expect(stand().away).toBeCloseTo(5.9, 3);
  ctx.view.yaw = 0;
  place(0.05);
  expect(stand().away).toBeGreaterThan(2.2);
  expect(stand().away).toBeLessThan(2.5);

  ctx.me = { x: 210, y: 100, ashore: true };
  for (let i = 0; i < 100; i++) place(0.05);
  expect(ctx.target.x).toBeCloseTo(210, 2);
});

test('panels leave the own boat in the free part of the picture', () => {
  const { ctx } = chart;
  Object.assign(ctx.stage.insets, { bottom: 200 });
  place(0.05);
  const { x, y } = ctx.target.clone().project(ctx.stage.camera);
  const [px, py] = [200 * (x + 1), 200 * (1 - y)];
  expect(px).toBeCloseTo(200, 0);
  expect(py).toBeGreaterThan(80);
  expect(py).toBeLessThan(120);
});

test('centred elsewhere, it stays there from close by, too', () => {
  const { ctx } = chart;
  const at = new Vector3(200, 0, 100);
  const pet = new Vector3(200, 1, 101);
  ctx.boats.set(OWN_BOAT, { owner: 'me', id: '', ship: 'boat', mine: true, at, yaw: 0, shown: true, pet });
  ctx.me = { x: 200, y: 100, ashore: false };
  Object.assign(ctx.view, { follow: false, dist: 4 });
  ctx.target.set(180, 0, 100);
  for (let i = 0; i < 100; i++) place(0.05);
  expect(stand().away).toBeLessThan(4);
  // Nor does it leap over the boat on its way back there.
  Object.assign(ctx.view, { follow: true, dist: 10 });
  place(0);
  ctx.target.set(180, 0, 100);
  place(0.001);
  expect(stand().away).toBeLessThan(10);
});

test('a tap on another ship leaves the view where it is, and one on the water follows the own boat', () => {
  const { ctx } = chart;
  const { view, target, boats, stage } = ctx;
  Object.assign(stage.el.style, { width: '200px', height: '200px' });
  Object.assign(view, { follow: false, dist: 30 });
  target.set(150, 0, 100);
  place(0.05);
  const { left, top, width, height } = stage.canvas.getBoundingClientRect();
  const tap = () =>
    createHands(ctx).tap!(new PointerEvent('pointerup', { clientX: left + width / 2, clientY: top + height / 2 }));
  const at = new Vector3(150, 0, 100);
  boats.set('p', { owner: 'pirate', id: 'p', ship: 'cargo', mine: false, at, yaw: 0, shown: true, pet: null });
  tap();
  expect(view.follow).toBe(false);
  boats.delete('p');
  tap();
  expect(view.follow).toBe(true);
});

test('it slides in front of what hides the boat, and back out', () => {
  const { ctx } = chart;
  const middle = ctx.target.clone();
  const wall = new Box3().setFromCenterAndSize(middle.clone().setX(middle.x + 10), new Vector3(2, 60, 60));
  ctx.obstacles.add(wall);
  place(0.05);
  expect(stand().away).toBeLessThan(9);
  ctx.obstacles.delete(wall);
  for (let i = 0; i < 300; i++) place(0.05);
  expect(stand().away).toBeCloseTo(30 * Math.cos(0.78), 1);
});

test('trees, flags and bollards never push it', () => {
  const { ctx } = chart;
  ctx.summary.nodes.push({ id: 1, kind: 'hardwood_tree', x: 201, y: 100, region: '' });
  ctx.layers.landmarks.build();
  ctx.me = { x: 200.5, y: 100.5, ashore: true };
  for (let i = 0; i < 8; i++) {
    ctx.view.yaw = (i * Math.PI) / 4;
    place(0.05);
    expect(stand().away).toBeCloseTo(30 * Math.cos(0.78), 1);
  }
});

test.each([
  ['the chart', 300],
  ['an island', 40],
])('two fingers take %s along and turn it, unless somebody is followed', (_, dist) => {
  const { ctx } = chart;
  const { stage, view, target } = ctx;
  const { canvas, camera } = stage;
  const frame = createCamera(ctx, createGestures(canvas, createHands(ctx), stage.signal));
  Object.assign(view, { follow: false, dist });
  for (let i = 0; i < 100; i++) frame(0.05);
  // Beside the middle of the picture, which lies at 220, 210.
  const from = { x: 130, y: 260, away: 30, angle: 0 };
  const place = groundUnder(canvas, camera, from);
  const right = groundUnder(canvas, camera, { x: 150, y: 260 });
  const to = { x: 160, y: 250, away: 90, angle: 0.7 };
  twoFingers(canvas, from, to, () => frame(0.016));
  // The first few pixels may still become a tap.
  expect(place.distanceTo(groundUnder(canvas, camera, to))).toBeLessThan(0.02 * dist);
  expect(view.dist).toBeLessThan(dist / 3);
  const seen = [place, right].map((at) => at.clone().project(camera));
  expect(seen[1]!.y).toBeLessThan(seen[0]!.y);

  view.follow = true;
  const before = target.clone();
  twoFingers(canvas, from, to, () => frame(0.016));
  expect(target).toEqual(before);
});

test('whoever comes nearer to a place of the chart sees that place, and whoever points at the own boat follows it', () => {
  const { ctx } = chart;
  const { stage, view, target } = ctx;
  const { canvas, camera } = stage;
  const frame = createCamera(ctx, createGestures(canvas, createHands(ctx), stage.signal));
  ctx.me = { x: 300, y: 300, ashore: false };
  const spread = (x: number, y: number) => {
    Object.assign(view, { follow: true, dist: 300 });
    for (let i = 0; i < 100; i++) frame(0.05);
    const place = groundUnder(canvas, camera, { x, y });
    twoFingers(canvas, { x, y, away: 30, angle: 0 }, { x, y, away: 150, angle: 0 }, () => frame(0.016));
    for (let i = 0; i < 100; i++) frame(0.05);
    return place;
  };
  const island = spread(120, 120);
  expect([view.follow, view.dist < 90]).toEqual([false, true]);
  expect(target.distanceTo(island)).toBeLessThan(25);
  // The middle of the picture.
  spread(225, 215);
  expect(view.follow).toBe(true);
  expect(target.distanceTo(new Vector3(300, 0, 300))).toBeLessThan(0.01);
});

test('fingers that spread to see the chart may tremble, and a wheel does not', () => {
  const { view } = chart.ctx;
  const { begin, zoom } = createHands(chart.ctx);
  const zooms = (kind: 'pinch' | 'wheel', ...factors: number[]) => {
    Object.assign(view, { follow: true, dist: 200 });
    begin!(kind);
    for (const factor of factors) zoom!(factor, 30, 30);
    return view.follow;
  };
  expect(zooms('pinch', 0.8, 1.02, 0.9, 1.02, 0.99, 1.03)).toBe(true);
  expect(zooms('pinch', 0.8, 1.02, 1.1)).toBe(false);
  expect(zooms('wheel', 1.01)).toBe(false);
});

test.each([
  [390, 844],
  [844, 390],
])('the overview shows islands, port and near sea in a picture of %i × %i, and stays there when tapped', (w, h) => {
  const { ctx } = chart;
  const { summary, stage, view, target } = ctx;
  const island = { name: '', kind: '', zone: '', landing: null, building: null, discovered: true };
  const bounds = { x0: 90, y0: 180, x1: 130, y1: 200 };
  summary.islands.push({ ...island, id: 'a', cx: 110, cy: 190, bounds });
  summary.islands.push({ ...island, id: 'b', cx: 200, cy: 380, bounds: { x0: 190, y0: 370, x1: 210, y1: 390 } });
  Object.assign(stage.el.style, { width: `${w}px`, height: `${h}px` });
  Object.assign(stage.insets, { top: 50, bottom: 80 });
  stage.camera.aspect = w / h;
  const showAll = createCamera(ctx, hands);
  Object.assign(view, { whole: true, follow: false, dist: 340 });
  for (let i = 0; i < 100; i++) showAll(0.05);
  for (const [x, z] of [
    [90, 180],
    [130, 200],
    [210, 390],
    [300, 300],
  ] as const) {
    const at = new Vector3(x, 0, z).project(stage.camera);
    const [px, py] = [((at.x + 1) * w) / 2, ((1 - at.y) * h) / 2];
    expect(px > 20 && px < w - 20 && py > 70 && py < h - 100).toBe(true);
  }
  const before = target.clone();
  createHands(ctx).tap!(new PointerEvent('pointerup', { clientX: 100, clientY: 100 }));
  showAll(0.05);
  expect([view.follow, target]).toEqual([false, before]);
});
