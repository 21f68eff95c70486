import { expect, test } from 'vitest';
import type { CityContext } from '../context.ts';
import { meadow, testContext } from '../test-context.ts';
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

test('two hundred pets on one tile stand in a crowd, not in houses nor beyond the wall', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 34, y: 24, w: 10, h: 7 }];
  const tile = (x: number, y: number) => (y === 40 ? 'W' : x >= 34 && x < 44 && y >= 24 && y < 31 ? 'O' : 'R');
  const ctx = testContext(meadow(64, 64, { officials }, tile), 'low');
  const keys = Array.from({ length: 200 }, (_, i) => `p${i}`);
  const places = [...spreadIn(ctx)(keys.map(at(32, 32))).values()].map(({ x, z }) => ({ x: x + 32.5, z: z + 32.5 }));
  for (const [i, { x, z }] of places.entries()) {
    expect(Math.hypot(x - 32.5, z - 32.5)).toBeLessThan(16);
    expect(z).toBeLessThan(40);
    expect(x > 34 && x < 44 && z > 24 && z < 31).toBe(false);
    for (const other of places.slice(i + 1)) expect(Math.hypot(x - other.x, z - other.z)).toBeGreaterThan(1.349);
  }
});

test('a crowd makes room for the own pet that stands among it on another tile', () => {
  const ctx = testContext(meadow(64, 64), 'low');
  ctx.camera.position.set(34.5, 9, 46);
  const spread = spreadIn(ctx);
  const crowd = Array.from({ length: 100 }, (_, i) => at(32, 32)(`p${i}`));
  spread(crowd);
  const spots = spread([...crowd, at(34, 34)('__me')]);
  for (const [key, { x, z }] of spots) {
    if (key === '__me') continue;
    const [dx, dz] = [x - 2, z - 2];
    expect(Math.hypot(dx, dz)).toBeGreaterThan(1.3);
    expect(dz > 0.4 && Math.abs(dx) < 1.2).toBe(false);
  }
});

test('where there is no room left the last are not drawn, until somebody goes', () => {
  // A walled yard.
  const ctx = testContext(
    meadow(64, 64, {}, (x, y) => (Math.max(Math.abs(x - 32), Math.abs(y - 32)) === 3 ? 'W' : 'g')),
    'low',
  );
  const crowds = createCrowds(ctx);
  const pets = (count: number) => Array.from({ length: count }, (_, i) => at(32, 32)(`p${10 + i}`));
  const drawn = (count: number) => {
    const all = pets(count);
    crowds.update(all);
    return all.filter((entry) => !crowds.isLeftOut(entry)).length;
  };
  const most = drawn(40);
  expect(most).toBeGreaterThan(8);
  expect(most).toBeLessThan(20);
  expect(drawn(8)).toBe(8);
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
