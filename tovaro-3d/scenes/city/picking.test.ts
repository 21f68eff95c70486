import { afterEach, expect, test } from 'vitest';
import { meadow } from './test-context.ts';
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
