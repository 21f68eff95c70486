import { expect, test } from 'vitest';
import type { CityContext } from '../context.ts';
import { testContext } from '../test-context.ts';
import { smallTown } from '../test-scene.ts';
import { createCrowds } from './crowd.ts';
import type { PetEntry } from './pet.ts';

const at =
  (x: number, y: number, task: object | null = null) =>
  (key: string) =>
    ({ key, mine: key === '__me', x, y, moving: false, record: { task } }) as unknown as PetEntry;

/** Where everybody stands after a frame; without `dt` they are there at once. */
function spreadIn(ctx: CityContext) {
  const crowds = createCrowds(ctx);
  return (entries: readonly PetEntry[], dt?: number) => {
    crowds.update(entries, dt);
    if (dt !== undefined) ctx.tick++;
    return new Map(entries.map(({ key }) => [key, crowds.spotOf(key)]));
  };
}

test('pets on one tile make room, the own one nearest to the camera, and keep their places', () => {
  const ctx = testContext(smallTown(), 'low');
  const spread = spreadIn(ctx);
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
  // Who is left stays where it is; alone from the start it stands on its tile.
  expect(spread([at(32.2, 31.8)('a')]).get('a')!.x).toBeCloseTo(-1.35);
  expect(spread([at(40, 32)('d')]).get('d')).toEqual({ x: 0, z: 0 });
});

test('pets that come to one door one after the other push nobody, and nobody is faster than a quick walk', () => {
  const ctx = testContext(smallTown(), 'low');
  ctx.camera.position.set(32, 8, 44);
  const spread = spreadIn(ctx);
  const path = [
    { x: 20, y: 32 },
    { x: 32, y: 32 },
  ];
  // Each has a key before those of the others, and the own pet comes as the last but one.
  const keys = ['h', 'g', 'f', 'e', 'd', 'c', '__me', 'a'];
  const [pace, dt] = [1.2, 1 / 30];
  const last = new Map<string, { x: number; z: number; stands: boolean }>();
  for (let t = 0; t < 8 * 12 + 6; t += dt) {
    const out = keys.slice(0, Math.ceil(t / 12)).map((key, i) => {
      const x = Math.min(32, 20 + pace * (t - 12 * i));
      return { ...at(x, 32, { kind: 'move', path })(key), moving: x < 32 };
    });
    const spots = spread(out, dt);
    for (const { key, x, moving } of out) {
      const spot = spots.get(key) ?? { x: 0, z: 0 };
      const now = { x: x + spot.x, z: spot.z, stands: false };
      const before = last.get(key);
      if (before) {
        const step = Math.hypot(now.x - before.x, now.z - before.z);
        expect(step / dt).toBeLessThan(2.1);
        if (before.stands) expect(step).toBe(0);
        now.stands = before.stands || (!moving && step === 0);
      }
      last.set(key, now);
    }
  }
  const own = last.get('__me')!;
  for (const [key, { x, z, stands }] of last) {
    expect(stands).toBe(true);
    if (key === '__me') continue;
    expect(Math.hypot(x - own.x, z - own.z)).toBeGreaterThan(1.3);
    // Nobody stands between it and the camera.
    expect(z > own.z + 0.4 && Math.abs(x - own.x) < 1.2).toBe(false);
  }
});

test('on a pier pets line up towards the land', () => {
  // The lake's only dry tile, six tiles from the shore in the east and in the south.
  const town = smallTown();
  const pier = town.grid.map((row, y) => (y === 6 ? `${row.slice(0, 6)}p${row.slice(7)}` : row));
  const ctx = testContext({ ...town, grid: pier }, 'low');
  const spots = spreadIn(ctx)(['a', 'b', 'c'].map(at(6, 6)));
  expect([...spots.values()]).toEqual([
    { x: 0, z: 0 },
    { x: 1.35, z: 0 },
    { x: 2.7, z: 0 },
  ]);
});

test('who works at a bench stays there while others come and go', () => {
  const spread = spreadIn(testContext(smallTown(), 'low'));
  const working = ['d', 'e'].map(at(32, 32, { kind: 'craft' }));
  const before = spread(working);
  const crowded = spread([...working, ...['a', 'b'].map(at(32, 32))]);
  expect(crowded.size).toBe(4);
  for (const key of ['d', 'e']) expect(crowded.get(key)).toEqual(before.get(key));
  // Only one makes room for the own pet.
  const own = spread([...working, at(32, 32, { kind: 'craft' })('__me')]);
  expect(['d', 'e'].filter((key) => own.get(key) !== before.get(key)).length).toBeLessThan(2);
});
