import { type InstancedMesh, Matrix4, Raycaster, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { CityModel } from '../../../model/types.ts';
import type { CaravanLayer } from '../api.ts';
import { createLabels } from '../labels.ts';
import { createModels } from '../models.ts';
import { createCaravanLayer } from './caravans.ts';
import { cargoColor, readCaravans, readRoutes } from './records.ts';
import { lineUp, trainsAt } from './timetable.ts';

const straight = { id: 'r1', kind: 'ox', points: [[0, 10], { x: 20, y: 10 }] };
const train = { id: 'c1', route: 'r1', kind: 'ox', tilesPerSec: 1, departAt: 0, cargo: 'ore' };
const read = (more: object = {}, low = false) => {
  const feed = { routes: [straight], caravans: [{ ...train, ...more }] };
  return readCaravans(feed, new Map(readRoutes(feed).map((route) => [route.id, route])), low)[0];
};

const labels = createLabels();
const models = createModels('low');
let layer: CaravanLayer;
beforeEach(() => {
  layer = createCaravanLayer({ quality: 'low', labels, models });
});
afterEach(() => layer.dispose());

test('a caravan keeps its timetable, and slows down at the far end', () => {
  const at = (seconds: number, more: object = {}) => trainsAt(read(more)!, seconds * 1000)[0] ?? null;
  expect(at(18)).toEqual({ way: 18, walking: 1 });
  expect(at(25)!.way).toBeCloseTo(19.98, 3);
  expect(at(25)!.walking).toBeLessThan(0.02);
  expect(at(79)!.way).toBeLessThanOrEqual(20);
  expect(at(81)!.way).toBeGreaterThan(20);
  expect(at(1010, { period: 500, departAt: '1970-01-01T00:00:00Z' })).toEqual({ way: 10, walking: 1 });
  expect(at(5, { departAt: 15_000 })).toBeNull();
  expect(at(5, { departAt: 15_000, period: 600 })).toBeNull();
  expect(at(5, { departAt: 15_000, period: 20, unloadSeconds: 1 })).toEqual({ way: 10, walking: 1 });
});

test('every train that has left is on the road until it has unloaded, and none stands in another', () => {
  const feed = {
    routes: [straight],
    caravans: [
      { ...train, period: 8 },
      { ...train, id: 'c2' },
      { ...train, id: 'c3', units: 3 },
    ],
  };
  const caravans = readCaravans(feed, new Map(readRoutes(feed).map((route) => [route.id, route])), false);
  expect(trainsAt({ ...caravans[0]!, unload: 4 }, 21_000).map(({ way }) => Math.round(way))).toEqual([5, 13, 20]);
  lineUp(caravans.slice(1));
  expect(caravans.slice(1).map((caravan) => Math.round(trainsAt(caravan, 50_000)[0]!.way))).toEqual([20, 15]);
});

test('records are read as they were meant, or left out', () => {
  expect(read()).toMatchObject({ kind: 'ox', units: 1, unload: 60, back: false, color: 0x8a7a6a });
  expect(read({ units: 2.2, kind: 'toString', back: true })).toMatchObject({ kind: 'ox', units: 3, back: true });
  expect([read({ units: 10 })!.units, read({ units: 10 }, true)!.units]).toEqual([6, 2]);
  for (const bad of [{ tilesPerSec: 0 }, { route: 'r2' }, { departAt: 'soon' }, { units: 'many' }])
    expect(read(bad)).toBeUndefined();
  expect(cargoColor(['jasmine_rice', 'ore'], 'ox')).toBe(0xe8d8a0);
  expect(cargoColor('wood_and_ore', 'ox')).toBe(0x8a7a6a);
  expect(cargoColor('constructor', 'elephant')).toBe(0xb8d8f0);
  const points = [
    [0, 0],
    [1e300, 0],
  ];
  expect(readRoutes({ routes: [{ id: 'far', points }, { id: 'none' }, null] })).toEqual([]);
});

test('buildings stop a route, but not its loading point', () => {
  const official = (kind: string, x: number) => ({ id: `${kind}1`, kind, x, y: 9, w: 3, h: 3 });
  const plot = (id: string, level: number, y: number) => ({ id, x: 9, y, building: { level } });
  const city = (officials: object[], plots: object[] = []) => ({ officials, plots }) as unknown as CityModel;
  const stops = (model: CityModel) => {
    layer.setBlockers(model);
    layer.set({ routes: [straight], caravans: [train] });
    return layer.skipped();
  };
  expect(stops(city([official('temple', 8)], [plot('p', 1, 8)]))).toEqual(['r1@temple1']);
  expect([layer.count(), layer.entrySpots()]).toEqual([0, []]);
  const down = new Raycaster(new Vector3(0.5, 20, 11.8), new Vector3(0, -1, 0));
  layer.entries.updateMatrixWorld(true);
  const hit = down.intersectObject(layer.entries, true).find(({ object }) => object.userData.route);
  expect(hit?.object.userData.route).toBe('r1');

  expect(stops(city([], [plot('p', 1, 7)]))).toEqual(['r1@p']);
  expect(stops(city([official('warehouse', 19)], [plot('site', 0, 8), plot('aside', 2, 6)]))).toEqual([]);
  expect([layer.count(), layer.entrySpots()]).toEqual([1, [{ x: 0.5, y: 10.5, kind: 'depot' }]]);
  layer.set(null);
  expect([layer.count(), layer.entries.children.length]).toEqual([0, 0]);
});

/** Where instances stand in this frame, the animals' mesh first. */
function drawn(now: number, x = 10): number[][] {
  do {
    models.begin(now / 1000);
    layer.update({ now, at: { x, z: 10 }, radius: 60 });
    models.commit();
  } while (models.work());
  const place = new Matrix4();
  const out: number[][] = [];
  models.group.traverse((object) => {
    const mesh = object as InstancedMesh;
    if (!mesh.isInstancedMesh || !mesh.visible) return;
    for (let i = 0; i < mesh.count; i++) {
      mesh.getMatrixAt(i, place);
      out.push([place.elements[12]!, place.elements[14]!].map((value) => Math.round(2 * value) / 2));
    }
  });
  return out;
}

test('the ox stands at the end of the road with its cart behind it, and what is far away is not drawn', () => {
  layer.set({ routes: [straight], caravans: [{ ...train, units: 2 }] });
  expect(drawn(40_000)).toEqual([
    [20.5, 10.5],
    [17, 10.5],
    [19, 10.5],
    [15.5, 10.5],
  ]);
  expect(drawn(2000)).toEqual([
    [2.5, 10.5],
    [1, 10.5],
  ]);
  expect(drawn(2000, 90)).toEqual([]);
  expect(drawn(90_000)).toEqual([]);
  layer.set({ routes: [straight], caravans: [{ ...train, back: true }] });
  expect(drawn(5000)).toEqual([
    [15.5, 10.5],
    [17, 10.5],
  ]);
});
