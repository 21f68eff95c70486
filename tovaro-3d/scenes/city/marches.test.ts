import { afterEach, expect, test } from 'vitest';
import { meadow } from './test-context.ts';
import { me, NOW, openCity, pet, report, type TestCity, walk } from './test-scene.ts';

let city: TestCity;
afterEach(() => city.close());

const march = (id: string, more = {}) => ({
  id,
  path: [
    [20, 20],
    [50, 20],
  ],
  departAt: NOW - 10_000,
  arriveAt: new Date(NOW + 20_000).toISOString(),
  dir: 'out',
  men: 80,
  ...more,
});

test('a tap near a moving column means it, and the camera goes along', () => {
  city = openCity();
  city.scene.camera({ yaw: 0, pitch: 0.9, dist: 16 });
  city.scene.centerOn(32, 20);
  city.scene.setMarches({ marches: [march('a')], field: [{ armyId: 7, x: 32, y: 27, men: 10 }] });
  city.scene.setWild([{ id: 'w', x: 41, y: 27 }]);
  city.run(1000);
  const taps = [
    [31, 0, 21],
    [32.5, 0, 27.5],
    [41.5, 0, 27.5],
    [27.5, 0, 24.5],
  ] as const;
  expect(taps.map(([x, y, z]) => city.tap(x, y, z)?.[0])).toEqual([
    { kind: 'march', id: 'a' },
    { kind: 'field', id: '7' },
    { kind: 'wild', id: 'w' },
    { kind: 'tile', x: 27, y: 24, tile: 'g' },
  ]);
  city.tap(31, 0, 21);
  const before = report().target[0];
  city.run(5000);
  expect(report().target[0]).toBeGreaterThan(before + 3);

  // A list without a word of armies in the field leaves none there.
  city.scene.setMarches([]);
  city.scene.centerOn(32, 20);
  city.run(1000);
  expect(city.tap(32.5, 0, 27.5)?.[0].kind).toBe('tile');
});

test('a pet at the head of its army is not drawn in the town as well', () => {
  city = openCity();
  const led = { leaderKey: 'other', general: { look: { form: 'dragon' } } };
  city.scene.setOthers([pet('other', 39, 33)]);
  city.scene.setMarches([march('a', led)]);
  city.run(500);
  const shown = () => city.tap(39.5, 0.6, 33.5)?.[0].kind;
  expect(shown()).toBe('tile');
  city.scene.setMarches([]);
  city.run(500);
  expect(shown()).toBe('pet');
});

test('pets walk in the middle of the road, as soon as the ground is known', () => {
  const street = (_: number, y: number) => (y >= 30 && y <= 34 ? 'R' : y === 29 || y === 35 ? 'W' : 'g');
  const kerb: [number, number][] = [
    [20, 30],
    [44, 30],
  ];
  city = openCity(meadow(64, 64, {}, (x, y) => (x === 40 ? ' ' : street(x, y))));
  city.scene.setMe(me({ task: walk(kerb, 10_000, 20_000) }));
  city.run(1000);
  expect(report().pet![2]).toBeCloseTo(30.5, 0);
  city.scene.setCity(meadow(64, 64, {}, street));
  city.run(1500);
  expect(report().pet![2]).toBeCloseTo(32.5, 1);
});
