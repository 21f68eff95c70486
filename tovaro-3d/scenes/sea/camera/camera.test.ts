import { BoxGeometry, Mesh, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Gestures } from '../../../services/input/gestures.ts';
import { type Boat, OWN_BOAT } from '../boats/boat.ts';
import { openChart, type TestChart } from '../test-chart.ts';
import { createCamera } from './camera.ts';

const hands: Gestures = { tick: () => false, stop() {}, busy: () => false, pointers: () => 0 };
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

test('it slides in front of what hides the boat, and back out', () => {
  const { ctx } = chart;
  const wall = new Mesh(new BoxGeometry(2, 60, 60));
  wall.position.set(ctx.target.x + 10, 0, ctx.target.z);
  wall.updateMatrixWorld();
  ctx.obstacles.add(wall);
  place(0.05);
  expect(stand().away).toBeLessThan(9);
  wall.visible = false;
  for (let i = 0; i < 300; i++) place(0.05);
  expect(stand().away).toBeCloseTo(30 * Math.cos(0.78), 1);
});
