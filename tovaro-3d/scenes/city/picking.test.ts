import { afterEach, expect, test } from 'vitest';
import { snapWalk } from './picking.ts';
import { meadow, testContext } from './test-context.ts';
import { openCity, type TestCity } from './test-scene.ts';

let city: TestCity;
afterEach(() => city.close());

const kinds = (places: readonly (readonly [x: number, height: number, z: number])[]) =>
  places.map((place) => city.tap(...place)?.[0].kind);

test('taps go through the trees that have vanished in front of a low camera', () => {
  const nodes = [
    { id: 'hidden', kind: 'tree', x: 32, y: 39 },
    { id: 'shown', kind: 'tree', x: 38, y: 30 },
  ];
  // The own pet stands before a forest, and the camera in it.
  city = openCity(
    meadow(64, 64, { nodes }, (_, y) => (y > 34 ? 'F' : 'g')),
    { quality: 'high' },
  );
  city.scene.camera({ yaw: 0, pitch: 0.15, dist: 14 });
  city.run(500);
  const lawn = [30, 31, 32, 33, 34, 35].flatMap((x) => [31, 32, 33].map((z) => [x + 0.5, 0, z + 0.5] as const));
  expect(new Set(kinds(lawn))).toEqual(new Set(['tile']));
  expect(city.tap(38.5, 1.4, 30.5)?.[0]).toMatchObject({ kind: 'node', id: 'shown' });
  // Without the cut they all stand in the way.
  city.scene.setPerf(['vegcut']);
  city.run();
  expect(new Set(kinds(lawn))).not.toEqual(new Set(['tile']));
});

test('whoever taps at the foot of a tree that can be felled means it, in woods as well', () => {
  const nodes = [{ id: 'oak', kind: 'tree', x: 30, y: 26 }];
  city = openCity(meadow(64, 64, { nodes }, (x, y) => (x === 30 && y === 26 ? 'F' : 'g')));
  city.scene.camera({ yaw: 0, pitch: 0.9, dist: 12 });
  city.run(500);
  expect(city.tap(30.5, 0, 26.98)?.[0]).toEqual({ kind: 'node', id: 'oak', nodeKind: 'tree' });
});

test('a tap beside a name means what lies there', () => {
  city = openCity(undefined, { pickSelf: true });
  city.scene.camera({ yaw: 0, pitch: 0.5, dist: 12 });
  city.run(500);
  expect(kinds([0, 0.9, 2.4, -2.4].map((aside) => [32.5 + aside, 1.95, 32.5]))).toEqual(['pet', 'pet', 'tile', 'tile']);
});

test('a name means its thing, and not what lies behind its words', () => {
  const office = (id: string, y: number) => ({ id, kind: 'clinic', name: 'A long name', x: 28, y, w: 4, h: 4 });
  const gate = { ...office('gate', 26), kind: 'gate', x: 36, w: 2, h: 2 };
  city = openCity(meadow(64, 64, { officials: [office('front', 26), office('behind', 20), gate] }));
  city.scene.setWild([{ id: 'w', x: 24, y: 32, level: 1 }]);
  city.scene.setHints(['front', 'gate'].map((id) => ({ id, icon: '!' })));
  city.scene.camera({ yaw: 0, pitch: 0.5, dist: 16 });
  city.run(1000);
  expect([city.tap(25.2, 2.9, 32.5)?.[0], city.tap(30, 6.3, 28)?.[0]]).toEqual([
    { kind: 'wild', id: 'w' },
    { kind: 'official', id: 'front' },
  ]);
  // One goes to a gate, and does not visit it.
  expect(city.tap(37, 6.1, 27)?.[0]).toMatchObject({ kind: 'tile', x: 37, y: 27 });
  // Whoever may not tap the own pet does not send it away by its name either.
  expect(city.tap(32.5, 1.95, 32.5)).toBeUndefined();

  city.scene.setHints([]);
  city.scene.setWild([]);
  city.scene.camera({ pitch: 0.9, dist: 60 });
  city.run(4000);
  const names = [28, 22].flatMap((z) => [28.5, 30, 31.5].map((x) => city.tap(x, 6.5, z)?.[0].id));
  expect(names).toEqual(['front', 'front', 'front', 'behind', 'behind', 'behind']);
});

test('the grounds of soldiers and shipwrights answer taps where they stand', () => {
  const annexes = [{ id: 'barracks', level: 5, x: 28, y: 26, w: 4, h: 4 }];
  const plots = [{ id: 'home', x: 28, y: 26, w: 4, h: 4, building: { level: 0, annexes } }];
  const districts = [{ id: 'legion', slots: [{ id: 'L01', x: 36, y: 22, w: 12, h: 12, legion: { color: '2a5a9a' } }] }];
  city = openCity(meadow(64, 64, { plots, districts }));
  city.scene.setCamp({ bounds: { x0: 20, y0: 30, x1: 30, y1: 40 } });
  city.scene.setCampSlots({ slots: [{ id: 'C01', x: 24, y: 33, level: 1 }] });
  city.scene.setYard({ id: 'yard', slipways: [{ id: 'slip', x: 35, y: 37, heading: 0 }] });
  city.run(500);
  expect(
    [city.tap(30, 2, 28), city.tap(42, 0.5, 28), city.tap(26, 1, 35), city.tap(35.5, 0.3, 37.5)].map(
      (told) => told?.[0],
    ),
  ).toEqual([
    { kind: 'annex', id: 'barracks', plotId: 'home' },
    { kind: 'legion_slot', id: 'L01' },
    { kind: 'camp_slot', id: 'C01' },
    { kind: 'building', id: 'yard', slipway: 'slip' },
  ]);
});

test('above the roof of a stable one means the road behind it', () => {
  const annexes = [{ id: 'horse_stable', level: 1, x: 28, y: 26, w: 4, h: 4 }];
  const plots = [{ id: 'home', x: 28, y: 26, w: 4, h: 4, building: { level: 0, annexes } }];
  city = openCity(meadow(64, 64, { plots }));
  city.scene.camera({ yaw: 0, pitch: 0.6, dist: 16 });
  city.run(500);
  expect(kinds([0.5, 1.5, 4.5, 6].map((height) => [30, height, 28]))).toEqual(['annex', 'annex', 'tile', 'tile']);
});

test('a tap into a quarry sends the pet to where it stands in the open, never into the rock', () => {
  const nodes = [{ id: 'starter_1', kind: 'stone_quarry', x: 15, y: 15 }];
  const rock = (x: number, y: number) => (x >= 10 && x < 22 && y >= 10 && y < 18 ? 'M' : 'g');
  const ctx = testContext(meadow(32, 32, { nodes }, rock));
  // Into the pit, and on the face along its north edge.
  expect(snapWalk(ctx, { kind: 'tile', x: 13, y: 11 })).toMatchObject({ x: 13, y: 13 });
  expect(snapWalk(ctx, { kind: 'tile', x: 12, y: 8 })).toMatchObject({ x: 12, y: 6 });
});
