import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { sampleWalls } from '../../art/buildings/walls/sample.ts';
import { HeavySlot } from '../../core/frame.ts';
import type { CityModel } from '../../model/types.ts';
import type { DressFrame } from './api.ts';
import type { Crowd } from './figures/crowd.ts';
import { createScenery, type DressPlace, type Scenery } from './scenery.ts';
import { wayBetween, worker } from './workers.ts';

/** Lets a scenery live for three seconds at a time. */
function runner(scenery: Scenery, city: CityModel) {
  const frame = { at: { x: 0, z: 0 }, t: 0, city } as DressFrame;
  const rest = { heavy: new HeavySlot(), camera: new PerspectiveCamera(), crowd: {} as Crowd };
  return (more: Partial<DressFrame> = {}) => {
    Object.assign(frame, rest, more);
    for (let i = 0; i < 60; i++) {
      frame.t += 0.05;
      scenery.update(frame);
    }
  };
}
const meadow = sampleWalls(Array.from({ length: 40 }, () => 'g'.repeat(40))).city;

test('places are built once while they are in reach, and asked again until their land has arrived', () => {
  const asked: string[] = [];
  const failures: unknown[] = [];
  const land = new Set(['a']);
  const place = (key: string, x: number): DressPlace => ({
    key,
    x,
    z: 0,
    *build({ props }) {
      asked.push(key);
      if (key === 'faulty') throw new Error('no such thing');
      if (key === 'never') return 'never';
      if (!land.has(key)) return 'not yet';
      props.box([x, 0.5, 0], [1, 1, 1], 0x808080);
      yield;
      return 'built';
    },
  });
  const scenery = createScenery('medium', (error) => failures.push(error));
  const all = [place('a', 0), place('late', 1), place('never', 2), place('faulty', 3), place('far', 60)];
  const kind = scenery.add(30, () => all);
  const run = runner(scenery, meadow);
  const near = () => kind.near.map((standing) => standing.place.key);

  run();
  expect([near(), failures.length]).toEqual([['a'], 1]);
  expect(asked.filter((key) => key !== 'late').sort()).toEqual(['a', 'faulty', 'never']);
  land.add('late');
  run();
  expect([near(), scenery.meshes().length]).toEqual([['a', 'late'], 2]);
  // Out of reach, but not far enough to go.
  run({ at: { x: 36, z: 0 } });
  expect([near(), scenery.meshes().length]).toEqual([[], 2]);
  // Far away all is given up, and so it is in another city.
  run({ at: { x: -90, z: 0 } });
  expect(scenery.meshes()).toEqual([]);
  run({ at: { x: 0, z: 0 } });
  const before = scenery.meshes();
  run({ city: { ...meadow, iso3: 'MMR' } });
  expect(scenery.meshes().length).toBe(2);
  expect(scenery.meshes().some((mesh) => before.includes(mesh))).toBe(false);
  scenery.dispose();
});

test('hills that have never stood come before all else, and show as soon as all of them do', () => {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  const asked: string[] = [];
  const places = (kind: string, x: number) =>
    [0, 1, 2].map(
      (z): DressPlace => ({
        key: `${kind} ${z}`,
        x,
        z,
        *build({ props }) {
          asked.push(kind);
          props.box([x, 0.5, z], [1, 1, 1], 0x808080);
          yield;
          return 'built';
        },
      }),
    );
  scenery.add(30, () => places('yard', 0));
  scenery.add(30, () => places('hill', 20), true);
  const frame = { at: { x: 0, z: 0 }, t: 0, city: meadow, seen: false, heavy: new HeavySlot() };
  for (let i = 0; i < 20 && scenery.meshes().length < 3; i++) {
    frame.t += 0.001;
    scenery.update(frame as Partial<DressFrame> as DressFrame);
  }
  expect(asked.slice(0, 3)).toEqual(['hill', 'hill', 'hill']);
  expect(scenery.meshes().length).toBeGreaterThanOrEqual(3);
  scenery.dispose();
});

test('hills whose land does not arrive hold up nothing else', () => {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  let asked: string[] = [];
  const place = (key: string, x: number, answer: 'built' | 'not yet'): DressPlace => ({
    key,
    x,
    z: 0,
    *build() {
      asked.push(key);
      yield;
      return answer;
    },
  });
  const yards: DressPlace[] = [];
  scenery.add(30, () => yards);
  scenery.add(30, () => [20, 25].map((x) => place(`hill ${x}`, x, 'not yet')), true);
  const run = runner(scenery, meadow);
  run();
  asked = [];
  yards.push(place('yard', 10, 'built'));
  run();
  expect(asked[0]).toBe('yard');
  scenery.dispose();
});

test('a place is built anew when the land around it changes, and stands until then', () => {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  let built = 0;
  const place: DressPlace = {
    key: 'well',
    x: 20,
    z: 20,
    *build({ props, city }) {
      if (city.officials.length) return 'never';
      built++;
      props.box([20, 0.5, 20], [1, 1, 1], 0x808080);
      for (let i = 0; i < 5; i++) yield;
      return 'built';
    },
  };
  const kind = scenery.add(30, () => [place]);
  const run = runner(scenery, meadow);
  const ver = (stamp: number) => ({ '*': stamp });
  run();
  // The same land once more, and a change far away.
  const far = meadow.grid.map((row, y) => (y > 35 ? 'R'.repeat(40) : row));
  run({ city: { ...meadow, ver: ver(1) } });
  run({ city: { ...meadow, ver: ver(2), grid: far } });
  expect([built, kind.near.length]).toEqual([1, 1]);
  const walled = meadow.grid.map((row, y) => (y === 15 ? 'W'.repeat(40) : row));
  run({ city: { ...meadow, ver: ver(3), grid: walled } });
  expect([built, scenery.meshes().length]).toEqual([2, 1]);
  const house = { id: 'a', kind: 'hall', x: 18, y: 18, w: 6, h: 6 };
  run({ city: { ...meadow, ver: ver(4), officials: [house] } });
  expect([kind.near.length, scenery.meshes().length]).toEqual([0, 0]);
  run({ city: { ...meadow, ver: ver(5) } });
  expect([built, kind.near.length]).toEqual([3, 1]);
  scenery.dispose();
});

test('hills that are to look otherwise stand until their new look is there, also while further ones rise', () => {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  let look = 'whole';
  const hill = (x: number, parts: number): DressPlace => ({
    key: `hill ${x}`,
    look,
    x,
    z: 20,
    *build({ props }) {
      props.box([x, 0.5, 20], [1, 1, 1], 0x808080);
      for (let i = 0; i < parts; i++) yield;
      return 'built';
    },
  });
  const hills = [() => hill(20, 30)];
  const kind = scenery.add(30, () => hills.map((make) => make()), true);
  const run = runner(scenery, meadow);
  run();
  const [before] = scenery.meshes();
  const counts = new Set<number>();
  const update = scenery.update;
  scenery.update = (frame) => {
    update(frame);
    counts.add(scenery.meshes().length);
  };
  look = 'cleared';
  run();
  expect([kind.near[0]?.place.look, scenery.meshes()[0] === before]).toEqual(['cleared', false]);
  // One that is never finished.
  hills.push(() => hill(25, Number.POSITIVE_INFINITY));
  look = 'whole';
  run();
  expect([kind.near[0]?.place.look, ...counts]).toEqual(['whole', 1]);
  scenery.dispose();
});

test('when a place is built anew, those who have the same work there go on with it', () => {
  const scenery = createScenery('medium', (error) => expect.unreachable(String(error)));
  const place: DressPlace = {
    key: 'post office',
    x: 20,
    z: 20,
    *build({ workers, city }) {
      const way = wayBetween({ x: 18, z: 20 }, { x: 24, z: 20 });
      workers.push(worker({ outfit: 'clerk', act: 'walk', x: 21, z: 20, way }));
      workers.push(worker({ outfit: 'porter', act: 'idle', x: city.nodes.length ? 19 : 22, z: 21 }));
      yield;
      return 'built';
    },
  };
  const kind = scenery.add(30, () => [place]);
  const run = runner(scenery, meadow);
  const tree = { id: 't', kind: 'tree', x: 12, y: 20 };
  run({ city: { ...meadow, nodes: [tree], ver: { '*': 1 } } });
  const [postman, porter] = kind.near[0]!.workers;
  run({ city: { ...meadow, ver: { '*': 2 } } });
  const after = kind.near[0]!.workers;
  expect([after[0] === postman, after[1] === porter, after[1]!.x]).toEqual([true, false, 22]);
  scenery.dispose();
});
