import { expect, test } from 'vitest';
import { testContext } from '../test-context.ts';
import { smallTown } from '../test-scene.ts';
import { createCrowds } from './crowd.ts';
import type { PetEntry } from './pet.ts';

const at =
  (x: number, y: number, task: object | null = null) =>
  (key: string) =>
    ({ key, mine: key === '__me', x, y, moving: false, record: { task } }) as unknown as PetEntry;

test('pets on one tile make room, the own one nearest to the camera, and keep their places', () => {
  const ctx = testContext(smallTown(), 'low');
  const spread = createCrowds(ctx);
  const look = (degrees: number) => {
    const angle = (degrees * Math.PI) / 180;
    ctx.camera.position.set(32.5 + 10 * Math.cos(angle), 5, 32.5 + 10 * Math.sin(angle));
    return spread(['c', 'b', '__me', 'a'].map(at(32.2, 31.8)));
  };
  const spots = look(0);
  expect(spots.get('__me')!.x).toBeCloseTo(0.35);
  expect(spots.get('a')!.x).toBeCloseTo(-1.35);
  const places = [...spots.values()];
  for (const [i, p] of places.entries())
    for (const q of places.slice(i + 1)) expect(Math.hypot(p.x - q.x, p.z - q.z)).toBeGreaterThan(1.349);
  expect(look(60)).toEqual(spots);
  expect(look(90)).not.toEqual(spots);
  expect(spread([at(32, 32)('a')]).size).toBe(0);
});

test('on a pier pets line up towards the land', () => {
  // The lake's only dry tile, six tiles from the shore in the east and in the south.
  const town = smallTown();
  const pier = town.grid.map((row, y) => (y === 6 ? `${row.slice(0, 6)}p${row.slice(7)}` : row));
  const ctx = testContext({ ...town, grid: pier }, 'low');
  const spots = createCrowds(ctx)(['a', 'b', 'c'].map(at(6, 6)));
  expect([...spots.values()]).toEqual([
    { x: 0, z: 0 },
    { x: 1.35, z: 0 },
    { x: 2.7, z: 0 },
  ]);
});

test('who works at a bench stays there while others come and go', () => {
  const spread = createCrowds(testContext(smallTown(), 'low'));
  const working = ['d', 'e'].map(at(32, 32, { kind: 'craft' }));
  const before = spread(working);
  const crowded = spread([...working, ...['a', 'b'].map(at(32, 32))]);
  expect(crowded.size).toBe(4);
  for (const key of ['d', 'e']) expect(crowded.get(key)).toEqual(before.get(key));
  // Only one makes room for the own pet.
  const own = spread([...working, at(32, 32, { kind: 'craft' })('__me')]);
  expect(['d', 'e'].filter((key) => own.get(key) !== before.get(key)).length).toBeLessThan(2);
});
