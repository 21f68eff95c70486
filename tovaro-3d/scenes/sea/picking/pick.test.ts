import { Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { setLang } from '../../../services/text/text.ts';
import { type Boat, boatKey } from '../boats/boat.ts';
import { readFleets, readShips } from '../boats/records.ts';
import { openChart, type TestChart } from '../test-chart.ts';
import { pick } from './pick.ts';

const summary: Outside = {
  zones: [
    { id: 'sea_near', center: { x: 20, y: 20 }, ring: [0, 60] },
    { id: 'sea_far', ring: [60, 200], locked: true },
  ],
  islands: [
    {
      id: 'isle',
      name: 'The Long Island of Palms',
      cx: 50,
      cy: 20,
      bounds: { x0: 48, y0: 18, x1: 55, y1: 22 },
      zone: 'sea_near',
      landing: { x: 48, y: 20 },
    },
  ],
  fishingSpots: [{ id: 7, x: 20, y: 20, zone: 'sea_near' }],
  wrecks: [{ id: 'w', x: 20, y: 40, zone: 'sea_near' }],
  nodes: [{ id: 'n', kind: 'tree', x: 55, y: 21 }],
  port: { x: 600, y: 320, pier: { x0: 589, y0: 319, x1: 613, y1: 321 } },
};

let chart: TestChart;
beforeEach(() => {
  const land = `48D8.`;
  const rows = Array.from({ length: 60 }, (_, y) => (y >= 18 && y <= 22 ? land : y === 30 ? '30Dr' : '60D'));
  chart = openChart(summary, rows);
  chart.ctx.layers.fog.take({ bits: '1'.repeat(170) });
  chart.lookAt(30, 25, 60);
});
afterEach(() => chart.dispose());

/** Taps at a place of the world, some pixels beside it. */
function tap(x: number, z: number, beside = 0) {
  const [px, py] = chart.pixelOf(x, 0, z);
  return pick(chart.ctx, px + beside, py);
}

function boat(owner: Boat['owner'], id: Boat['id'], x: number, z: number, more: Partial<Boat> = {}): void {
  const made = {
    owner,
    id,
    ship: 'boat',
    mine: false,
    at: new Vector3(x, 0, z),
    yaw: 0,
    shown: true,
    pet: null,
  } as const;
  chart.ctx.boats.set(boatKey(owner, id), { ...made, ...more });
}

test('tiles tell what they are, where they lie, and whether a boat gets there', () => {
  const near = { zone: 'sea_near', locked: false };
  expect(tap(10.5, 10.2)).toEqual({ kind: 'sea', x: 10, y: 10, tile: 'D', island: null, ...near });
  expect(tap(30.5, 30.5)).toMatchObject({ kind: 'reef', tile: 'r' });
  chart.lookAt(52, 20, 25);
  expect(tap(52.5, 18.5)).toEqual({ kind: 'land', id: 'isle', x: 52, y: 18, tile: '.', island: 'isle', ...near });
  chart.lookAt(300, 300, 60);
  expect(tap(300.5, 300.5)).toMatchObject({ kind: 'sea', tile: '?', fog: true, zone: null, locked: false });
  chart.lookAt(645, 100, 60);
  expect(tap(645.5, 100.5)).toMatchObject({ kind: 'port', tile: 'L' });
  expect(tap(645.5, 100.5)).not.toHaveProperty('fog');
  chart.ctx.stage.camera.lookAt(645, 900, 100);
  chart.ctx.stage.camera.updateMatrixWorld();
  expect(pick(chart.ctx, 220, 210)).toBeNull();
});

test('ids are told as the host sent them', () => {
  chart.dispose();
  const [zone] = summary.zones as Outside[];
  const [isle] = summary.islands as Outside[];
  const numbers = { zones: [{ ...zone, id: 0 }], islands: [{ ...isle, id: 0, zone: 0 }], wrecks: [], nodes: [] };
  chart = openChart({ ...summary, ...numbers, fishingSpots: [{ id: 0, x: 20, y: 20, zone: 0 }] }, [`48D8.`]);
  chart.ctx.layers.fog.take({ bits: '1'.repeat(170) });
  chart.lookAt(30, 25, 60);
  expect(tap(48.5, 20.5)).toMatchObject({ kind: 'island', id: 0, zone: 0 });
  expect(tap(20.5, 20.5)).toMatchObject({ kind: 'sea_spot', id: 0, zone: 0 });
  const [ship] = readShips([{ id: 0, x: 30, y: 30 }]);
  const [fleet] = readFleets([{ id: 7, x: 35, y: 30 }]);
  boat('npc_boat', ship!.id, 30, 30);
  boat('pirate', fleet!.id, 36, 30);
  expect([tap(30, 30)?.id, tap(36, 30)?.id]).toEqual([0, 7]);
});

test('places are found around their middles', () => {
  expect(tap(22, 20.5)).toEqual({ kind: 'sea_spot', id: 7, x: 20, y: 20, zone: 'sea_near', locked: false });
  expect(tap(20.5, 40.5, 20)).toEqual({ kind: 'wreck', id: 'w', x: 20, y: 40, zone: 'sea_near' });
  expect(tap(48.5, 20.5)).toEqual({ kind: 'island', id: 'isle', x: 48, y: 20, zone: 'sea_near' });
  expect(tap(55.5, 21.5)).toMatchObject({ kind: 'node', id: 'n', nodeKind: 'tree', island: 'isle', locked: false });
});

test('all of a sign means what it names, and on the chart no boat at the pier', () => {
  const { ctx, lookAt } = chart;
  const { labels, layers, stage, view } = ctx;
  const show = (x: number, z: number, height: number) => {
    lookAt(x, z, height);
    labels.begin();
    layers.signs.update();
    labels.end(stage.camera, 400);
  };
  show(50, 20, 60);
  // In open water beside the island.
  expect(tap(50.5, 20.5, 36)).toEqual({ kind: 'island', id: 'isle', x: 48, y: 20, zone: 'sea_near' });
  view.dist = 300;
  boat('docked_boat', 'k', 610, 322);
  show(600, 320, 300);
  expect(tap(616, 320.5, -30)).toMatchObject({ kind: 'port', x: 600 });
  labels.begin();
  labels.end(stage.camera, 400);
  expect(tap(610, 322)).toMatchObject({ kind: 'port', x: 600 });
  view.dist = 30;
  expect(tap(610, 322)).toMatchObject({ kind: 'docked_boat', id: 'k' });
});

test('the keeper of the lighthouse is met by his name, too', () => {
  chart.dispose();
  setLang('en');
  const building = { x: 14, y: 14, w: 2, h: 2, door: { x: 15, y: 16 } };
  const tower = { id: 'l', kind: 'lighthouse', cx: 28, cy: 5, building };
  chart = openChart({ islands: [tower], lighthouse: true }, Array(30).fill('30T'));
  const { labels, layers, stage, view } = chart.ctx;
  layers.fog.take({ off: true });
  layers.landmarks.build();
  view.dist = 30;
  chart.lookAt(17, 17, 30);
  labels.begin();
  layers.signs.update();
  labels.end(stage.camera, 400);
  expect([-40, 40].map((beside) => tap(16.7, 17.1, beside)?.kind)).toEqual(Array(2).fill('lighthouse_keeper'));
  setLang('zh');
});

test('on the whole chart a fishing ground takes no more of the sea than a thumb on its mark', () => {
  chart.lookAt(20, 20, 300);
  const met = () => [0, -20, -30, -42].map((beside) => tap(20.5, 20.5, beside)?.kind);
  expect(met()).toEqual(['sea_spot', 'sea_spot', 'sea_spot', 'sea_spot']);
  chart.ctx.view.dist = 300;
  expect(met()).toEqual(['sea_spot', 'sea_spot', 'sea', 'sea']);
});

test('boats go before places, except at fishing grounds; the own boat goes before all', () => {
  boat('npc_boat', 'f', 20.5, 23);
  expect(tap(20.5, 22)).toMatchObject({ kind: 'sea_spot' });
  boat('me', '', 21.5, 20.5, { mine: true });
  expect(tap(21.5, 20.5)).toEqual({ kind: 'me', x: 21, y: 20, zone: 'sea_near', locked: false });

  // Of two ships the one that the tap lies deeper in, whatever their keys are called.
  boat('pirate', 'a:0', 30, 45, { ship: 'pirate_brig' });
  boat('pirate', 'dock:b', 35, 45, { ship: 'pirate_brig' });
  expect(tap(33.5, 45)).toMatchObject({ kind: 'pirate', id: 'dock:b', x: 35 });
  expect(tap(31, 45)).toMatchObject({ kind: 'pirate', id: 'a:0', x: 30 });
  boat('docked_boat', 'k', 10, 45, { mine: true });
  expect(tap(10, 45)).toMatchObject({ kind: 'docked_boat', id: 'k', mine: true });
  // A pet ashore stands for its boat.
  boat('pet', 'p', 47, 15, { pet: new Vector3(52.5, 0.5, 16.5) });
  expect(tap(52.5, 16.5)).toMatchObject({ kind: 'pet', id: 'p', x: 52, y: 16 });
  boat('pet', 'p', 47, 15, { shown: false });
  expect(tap(47, 15)).toMatchObject({ kind: 'sea' });

  // Half of a boat behind the camera does not make all of the picture that boat.
  boat('pet', 'q', 30.3, 25, { yaw: Math.PI });
  const { camera } = chart.ctx.stage;
  camera.position.set(30, 3, 25);
  camera.up.set(0, 1, 0);
  camera.lookAt(60, 0, 25);
  camera.updateMatrixWorld();
  expect(pick(chart.ctx, 220, 230)).toMatchObject({ kind: 'sea' });
});

test('a boat under the camera, out of the picture, takes no taps', () => {
  const { camera } = chart.ctx.stage;
  // As one looks at the own boat.
  camera.position.set(52, 21.6, 30);
  camera.up.set(0, 1, 0);
  camera.lookAt(30, 0, 30);
  camera.updateMatrixWorld();
  const wrong: number[] = [];
  for (let x = 70; x < 78; x += 0.25) {
    boat('docked_boat', 'b', x, 24, { ship: 'galleon' });
    if (pick(chart.ctx, 220, 230)?.kind === 'docked_boat') wrong.push(x);
  }
  expect(wrong).toEqual([]);
});
