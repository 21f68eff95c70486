import { type InstancedMesh, Matrix4, Raycaster, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { CityModel } from '../../../model/types.ts';
import type { CaravanLayer } from '../api.ts';
import { createLabels } from '../labels.ts';
import { createModels } from '../models.ts';
import { createCaravanLayer } from './caravans.ts';
import { cargoColor, readCaravans, readRoutes } from './records.ts';
import { createTimetable } from './timetable.ts';

const straight = { id: 'r1', kind: 'ox', points: [[0, 10], { x: 20, y: 10 }] };
const train = { id: 'c1', route: 'r1', kind: 'ox', tilesPerSec: 1, departAt: 0, cargo: 'ore' };
const readAll = (caravans: object[], routes: object[] = [straight]) =>
  readCaravans({ caravans }, new Map(readRoutes({ routes }).map((route) => [route.id, route])));
const read = (more: object = {}) => readAll([{ ...train, ...more }])[0];

const labels = createLabels();
const models = createModels('low');
let layer: CaravanLayer;
beforeEach(() => {
  layer = createCaravanLayer({ quality: 'low', labels, models });
});
afterEach(() => layer.dispose());

test('a caravan keeps its timetable, and slows down at the far end', () => {
  const at = (seconds: number, more: object = {}) => createTimetable([read(more)!])(seconds * 1000)[0];
  expect(at(18)).toMatchObject({ way: 18, walking: 1, size: 1 });
  expect(at(25)!.way).toBeCloseTo(19.98, 3);
  expect(at(25)!.walking).toBeLessThan(0.02);
  expect(at(79.7)!.size).toBeCloseTo(0.5);
  expect(at(81)).toBeUndefined();
  expect(at(1010, { period: 500, departAt: '1970-01-01T00:00:00Z' })!.way).toBeCloseTo(10);
  expect(at(5, { departAt: 15_000 })).toBeUndefined();
  expect(at(5, { departAt: 15_000, period: 600 })).toBeUndefined();
  expect(at(5, { departAt: 15_000, period: 20, unloadSeconds: 1 })!.way).toBeCloseTo(10);
});

test('whoever finds the depot free drives up to it, the others queue behind those that unload there', () => {
  const depot = [60, 40];
  // The first two come along the two sides of one street, the third meets them before the gate.
  const routes = [
    { id: 'mine', points: [[10, 0], [10, 40], depot] },
    { id: 'woods', points: [[0, 39], [60, 39], depot] },
    { id: 'farm', points: [[95, 39], [60, 39], depot] },
  ];
  const caravans = readAll(
    [
      { ...train, route: 'mine', kind: 'horse', period: 100 },
      { ...train, route: 'woods', kind: 'elephant', period: 130, units: 2 },
      { ...train, route: 'farm', period: 170, units: 3 },
    ],
    routes,
  );
  const trainsAt = createTimetable(caravans);
  const before = new Map<string, number>();
  const lost: string[] = [];
  const waits = new Map<string, number>();
  let [atDepot, queued] = [0, 0];
  for (let now = 0; now < 3_600_000; now += 500) {
    /** How far from the depot those stand who came earlier. */
    const standing: number[] = [];
    for (const { caravan, number, way, arrives } of trainsAt(now)) {
      const key = `${caravans.indexOf(caravan)} ${number}`;
      const moved = way - (before.get(key) ?? 0);
      before.set(key, way);
      if (moved < 0) lost.push(`${key} goes back`);
      if (now < arrives + 3000) continue;
      const left = caravan.road.total - way;
      const next = Math.max(Number.NEGATIVE_INFINITY, ...standing.filter((other) => other < left));
      if (left < 0.3) atDepot++;
      else if (left - next < 12) queued++;
      else {
        // Those before it take a moment to make room.
        waits.set(key, (waits.get(key) ?? 0) + 0.5);
        if (waits.get(key)! > 12) lost.push(`${key} stands ${left} tiles before an empty depot`);
      }
      standing.push(left);
    }
  }
  expect(lost).toEqual([]);
  expect([atDepot, queued].map((count) => count > 1000)).toEqual([true, true]);
});

test('a fast one that sets out behind those who wait sends nobody back', () => {
  const slow = { ...train, units: 5, tilesPerSec: 0.8, route: 'farm' };
  const caravans = [
    { ...slow, id: 'ox 1' },
    { ...slow, id: 'ox 2', departAt: 20_000 },
    { ...slow, id: 'horse', kind: 'horse', tilesPerSec: 3, departAt: 55_000 },
  ];
  const trainsAt = createTimetable(
    readAll(caravans, [
      {
        id: 'farm',
        points: [
          [0, 0],
          [40, 0],
        ],
      },
    ]),
  );
  const last = new Map<string, number>();
  for (let now = 0; now < 100_000; now += 100)
    for (const { caravan, way } of trainsAt(now)) {
      expect(way).toBeGreaterThan((last.get(caravan.id) ?? 0) - 0.01);
      last.set(caravan.id, way);
    }
  expect(last.size).toBe(3);
});

test('a record that is told again costs nothing', () => {
  const feed = () => ({ routes: [{ ...straight }], caravans: [{ ...train }] });
  layer.set(feed());
  const drawn = layer.entries.children[0];
  const skipped = layer.skipped();
  layer.set(feed());
  expect([layer.entries.children[0] === drawn, layer.skipped() === skipped]).toEqual([true, true]);
  layer.set({ ...feed(), caravans: [] });
  expect([layer.entries.children[0] === drawn, layer.count()]).toEqual([true, 0]);
});

test('of two that arrive at once the same is first on every phone', () => {
  const both = [train, { ...train, id: 'c2', units: 3 }];
  const ways = (feed: object[]) => {
    const trains = createTimetable(readAll(feed))(50_000);
    return Object.fromEntries(trains.map(({ caravan: { id }, way }) => [id, Math.round(way)]));
  };
  expect(ways(both)).toMatchObject({ c1: 20 });
  expect(ways([...both].reverse())).toEqual(ways(both));
});

test('records are read as they were meant, or left out', () => {
  expect(read()).toMatchObject({ kind: 'ox', units: 1, unload: 60, back: false, color: 0x8a7a6a });
  expect(read({ units: 2.2, kind: 'toString', back: true })).toMatchObject({ kind: 'ox', units: 3, back: true });
  expect(read({ units: 10 })!.units).toBe(6);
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
