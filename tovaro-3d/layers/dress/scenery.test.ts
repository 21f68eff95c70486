import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { HeavySlot } from '../../core/frame.ts';
import type { CityModel } from '../../model/types.ts';
import type { DressFrame } from './api.ts';
import type { Crowd } from './figures/crowd.ts';
import { createScenery, type Place } from './scenery.ts';

test('places are built once while they are in reach, and asked again until their land has arrived', () => {
  const asked: string[] = [];
  const failures: unknown[] = [];
  const land = new Set(['a']);
  const place = (key: string, x: number): Place => ({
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
  const frame = { at: { x: 0, z: 0 }, t: 0, city: { iso3: 'THA' } } as DressFrame;
  const rest = { heavy: new HeavySlot(), camera: new PerspectiveCamera(), crowd: {} as Crowd };
  const run = (more: Partial<DressFrame> = {}) => {
    Object.assign(frame, rest, more);
    for (let i = 0; i < 60; i++) {
      frame.t += 0.05;
      scenery.update(frame);
    }
  };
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
  run({ city: { iso3: 'MMR' } as CityModel });
  expect(scenery.meshes().length).toBe(2);
  expect(scenery.meshes().some((mesh) => before.includes(mesh))).toBe(false);
  scenery.dispose();
});
