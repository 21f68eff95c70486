import type { Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { standingAt } from '../../../art/env/standing.ts';
import { normMe } from '../../../model/pets.ts';
import type { CityContext } from '../context.ts';
import { updateDress } from '../dressing.ts';
import { streetsOf } from '../paths.ts';
import { updateLive } from '../steps.ts';
import { meadow, testContext } from '../test-context.ts';
import { NOW, pet, walk } from '../test-scene.ts';
import { createPets } from './sync.ts';

afterEach(() => vi.useRealTimers());

/** A city whose frames pass one by one, seen from above a place. */
function stepped(ctx: CityContext, x: number, y: number) {
  const pets = createPets(ctx);
  ctx.target.set(x, 0, y);
  const frame = () => {
    vi.advanceTimersByTime(16);
    ctx.now = Date.now();
    ctx.heavy.open();
    pets.update();
    ctx.tick++;
    ctx.camera.position.set(x, 12, y + 14);
    ctx.camera.lookAt(x, 0, y);
    ctx.camera.updateMatrixWorld();
    pets.showHide();
  };
  return { pets, frame };
}

test.each(['pet', 'own'])('nobody hurries at the end of a walk that leads onto a well (%s)', (who) => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(128, 128, {}, () => 'R'));
  const things = standingAt(streetsOf(ctx), 64, 64, 30);
  const { x, z } = things.reduce((widest, one) => (one.r > widest.r ? one : widest));
  const [endX, endY] = [Math.floor(x), Math.floor(z)];
  const path: [number, number][] = [
    [endX - 12, endY],
    [endX, endY],
  ];
  const record = pet(who, endX - 12, endY, { task: walk(path, 0, 10_000) });
  if (who === 'own') ctx.data.me = normMe({ pet: record });
  else ctx.data.others = [record];
  const { pets, frame } = stepped(ctx, endX, endY);
  let last: Vector3 | null = null;
  let fastest = 0;
  for (let i = 0; i < 900; i++) {
    frame();
    const at = ctx.pets.get(who === 'own' ? '__me' : who)?.group.position;
    if (last && at && i > 30) fastest = Math.max(fastest, last.distanceTo(at) / 0.016);
    last = at?.clone() ?? null;
  }
  expect(fastest).toBeGreaterThan(1);
  expect(fastest).toBeLessThan(3);
  // It stands beside the thing, and not far.
  const away = Math.hypot(last!.x - x, last!.z - z);
  expect(away).toBeGreaterThan(things.find((one) => one.x === x && one.z === z)!.r);
  expect(away).toBeLessThan(4);
  pets.dispose();
});

/** A record of one that stands, or sets out, at this moment. */
const goes = (from: number, to: number) => () => {
  const path: [number, number][] = [
    [from, 64],
    [to, 64],
  ];
  return pet('a', from, 64, from === to ? {} : { task: walk(path, 0, 1000 * Math.abs(to - from), Date.now()) });
};

test.each([
  ['is moved by four tiles', goes(60, 60), goes(64, 64), 64.5],
  ['was stopped two tiles ago', goes(54, 74), goes(58, 58), 58.5],
  ['turned round two tiles ago', goes(54, 74), goes(58, 50), 53.7],
])('whoever %s is not flung there', (_, first, then, end) => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(128, 128), 'low');
  const { pets, frame } = stepped(ctx, 60, 64);
  ctx.data.others = [first()];
  // Six seconds on it is at 60, wherever it goes.
  for (let i = 0; i < 375; i++) frame();
  ctx.data.others = [then()];
  const { position } = ctx.pets.get('a')!.group;
  let fastest = 0;
  for (let i = 0; i < 300; i++) {
    const before = position.x;
    frame();
    fastest = Math.max(fastest, Math.abs(position.x - before) / 0.016);
  }
  expect(fastest).toBeLessThan(2.5);
  expect(position.x).toBeCloseTo(end, 0);
  pets.dispose();
});

test('pets that pass each other do not touch', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(64, 64), 'low');
  const way: [number, number][] = [
    [22, 32],
    [42, 32],
  ];
  ctx.data.others = [way, [...way].reverse()].map((path, i) =>
    pet(`p${i}`, ...path[0]!, { task: walk(path, 0, 16_000) }),
  );
  const { pets, frame } = stepped(ctx, 32, 32);
  let nearest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < 900; i++) {
    frame();
    const [a, b] = [...ctx.pets.values()].map(({ group }) => group.position);
    if (a && b) nearest = Math.min(nearest, a.distanceTo(b));
  }
  expect(nearest).toBeGreaterThan(1.2);
  // Both are back on their way.
  for (const { group } of ctx.pets.values()) expect(group.position.z).toBeCloseTo(32.5, 1);
  pets.dispose();
});

test('a rider climbs down to work, and up again when it goes on', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(128, 128), 'low');
  const { pets, frame } = stepped(ctx, 60, 64);
  const rider = (more: object) => pet('a', 60, 64, { look: { ride: 'elephant' }, ...more });
  const rides = (record: ReturnType<typeof pet>) => {
    ctx.data.others = [record];
    for (let i = 0; i < 20; i++) frame();
    return ctx.pets.get('a')?.ride !== null;
  };
  const endsAt = new Date(NOW + 1000).toISOString();
  const work = rider({ task: { kind: 'gather', activity: 'mine', startedAt: new Date(NOW).toISOString(), endsAt } });
  expect([rides(rider({})), rides(work)]).toEqual([true, false]);
  const arrived = { kind: 'move', activity: 'walk', startedAt: new Date(NOW).toISOString(), endsAt, path: [[60, 64]] };
  expect(rides(rider({ task: arrived }))).toBe(true);
  vi.advanceTimersByTime(1000);
  expect(rides(work)).toBe(true);
  pets.dispose();
});

test('neighbours appear first, wherever the host names them', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(64, 64), 'low');
  const near = ['a', 'b', 'c'].map((key, i) => pet(key, 30 + 2 * i, 32));
  ctx.data.others = [...Array.from({ length: 20 }, (_, i) => pet(`far${i}`, 2 * i, 2)), ...near];
  const { pets, frame } = stepped(ctx, 32, 32);
  while (ctx.pets.size < 3) frame();
  expect([...ctx.pets.keys()].sort()).toEqual(['a', 'b', 'c']);
  pets.dispose();
});

test('who comes into the picture stands there as if one had looked all along', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(64, 64));
  const path: [number, number][] = [
    [10, 20],
    [50, 20],
  ];
  ctx.data.others = [pet('walker', 10, 20, { task: walk(path, 0, 20_000) })];
  const pets = createPets(ctx);
  /** A frame whose camera looks north, where the pet walks, or south. */
  const frame = (north: boolean) => {
    vi.advanceTimersByTime(16);
    ctx.now = Date.now();
    ctx.heavy.open();
    pets.update();
    ctx.tick++;
    ctx.camera.position.set(30, 6, 40);
    ctx.camera.lookAt(30, 0, north ? 20 : 60);
    ctx.camera.updateMatrixWorld();
    pets.showHide();
  };
  for (let i = 0; i < 300; i++) frame(true);
  const walker = ctx.pets.get('walker')!;
  const leg = () => walker.parts.legL.rotation.x;
  // However long it was away, and whoever's turn it is.
  for (let away = 1; away <= 12; away++) {
    for (let i = 0; i < away; i++) frame(false);
    expect(walker.group.visible).toBe(false);
    const before = leg();
    frame(true);
    expect(walker.group.visible).toBe(true);
    expect(walker.group.position.x).toBeCloseTo(10.5 + (2 * (ctx.now - NOW)) / 1000, 1);
    expect(leg()).not.toBe(before);
  }
  pets.dispose();
  for (const layer of Object.values(ctx.layers)) if ('dispose' in layer) layer.dispose();
});

test('a raid waits for the picture of the town', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  let covered = true;
  const ctx = testContext(meadow(128, 128), 'low', { isCovered: () => covered });
  const raidEvent = { raidId: 1, at: NOW, defender: 'self', result: 'defended' };
  ctx.data.me = normMe({ pet: pet('own', 60, 64, { raidEvent }) });
  const { pets, frame } = stepped(ctx, 60, 64);
  /** What is over its head, after a second. */
  const marks = () => {
    for (let i = 0; i < 60; i++) frame();
    return ctx.pets.get('__me')!.parts.head.children.length;
  };
  const none = marks();
  ctx.drawn = true;
  expect(marks()).toBe(none);
  covered = false;
  expect(marks()).toBe(none + 1);
  pets.dispose();
});

test('a pet that leaves with its army, and camps with it, is never out of sight and goes on with its idea', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const ctx = testContext(meadow(128, 128), 'low');
  ctx.drawn = true;
  ctx.data.me = normMe({ pet: pet('own', 60, 64) });
  const { pets, frame } = stepped(ctx, 60, 64);
  const { marches, reactor } = ctx.layers;
  let lost = 0;
  /** Whether it is at the head of an army, and still has its idea. */
  const state = () => {
    for (let i = 0; i < 60; i++) {
      frame();
      updateLive(ctx, 0.016);
      if (!ctx.own.at) lost++;
    }
    return [ctx.own.at !== null && !ctx.pets.has('__me'), reactor.ideaOn()];
  };
  const army = { men: 20, mine: true, leaderKey: 'own', general: { color: 'gold' } };
  const path = [60, 90].map((x) => [x, 64]);
  state();
  reactor.react('idea', 60_000);
  expect(state()).toEqual([false, true]);
  marches.set({ marches: [{ ...army, id: 1, path, departAt: NOW, arriveAt: NOW + 60_000 }] });
  expect(state()).toEqual([true, true]);
  marches.set({ marches: [], field: [{ ...army, armyId: 1, x: 64, y: 64 }] });
  expect(state()).toEqual([true, true]);
  marches.set({ marches: [{ ...army, id: 2, path, departAt: NOW, arriveAt: NOW + 60_000 }] });
  expect(state()).toEqual([true, true]);
  expect(lost).toBe(0);
  pets.dispose();
});

test('the bench of a pet stands on the same side for all, whoever has seen where it came from', () => {
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance'] });
  const sides = [64, 60, 68].map((from) => {
    const ctx = testContext(meadow(128, 128));
    const { pets, frame } = stepped(ctx, 64, 64);
    const stay = (frames: number, record: ReturnType<typeof pet>) => {
      ctx.data.others = [record];
      for (let i = 0; i < frames; i++) {
        frame();
        updateDress(ctx, 0.016);
      }
    };
    stay(300, goes(from, 64)());
    stay(60, pet('a', 64, 64, { task: { kind: 'craft' } }));
    const { yaw } = ctx.pets.get('a')!;
    pets.dispose();
    return yaw.toFixed(2);
  });
  expect(new Set(sides).size).toBe(1);
});
