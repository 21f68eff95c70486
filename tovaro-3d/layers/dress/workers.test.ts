import { expect, test } from 'vitest';
import type { Crowd, Figure } from './figures/crowd.ts';
import { blockedBy, driveWorkers, type Worker, wayAround, wayBetween, worker } from './workers.ts';

/** Lets one work for some seconds, and gives where it was seen. */
function watch(one: Worker, seconds: number, pets: { x: number; z: number }[] = []): Figure[] {
  const seen: Figure[] = [];
  const crowd = {
    sees: () => true,
    push: (_: string, figure: Figure) => seen.push({ ...figure }) > 0,
  } as unknown as Crowd;
  for (let t = 0; t < seconds; t += 0.05) driveWorkers([one], 0.05, t, crowd, pets);
  return seen;
}

test('walkers go to and fro between the ends of their way, and rest there', () => {
  const porter = worker({ outfit: 'porter', act: 'walk', x: 9, z: 9, way: wayBetween({ x: 0, z: 0 }, { x: 4, z: 0 }) });
  const seen = watch(porter, 20);
  const xs = seen.map(({ x }) => x);
  expect([Math.min(...xs), Math.max(...xs)]).toEqual([0, expect.closeTo(4, 1)]);
  expect(seen.at(-1)!.x).toBeLessThan(3);
  const still = seen.filter(({ x, walking }) => x > 3.9 && walking === 0);
  expect(still.length * 0.05).toBeCloseTo(1.5, 0);
  for (const [i, { x }] of seen.entries()) expect(Math.abs(x - (seen[i - 1]?.x ?? 0))).toBeLessThan(0.7 * 0.05 + 1e-6);
});

test('they stop for pets, and turn back when one stays', () => {
  const way = wayBetween({ x: 0, z: 0 }, { x: 6, z: 0 });
  const xs = watch(worker({ outfit: 'porter', act: 'walk', x: 0, z: 0, way }), 30, [{ x: 3, z: 0 }]).map(({ x }) => x);
  expect(Math.max(...xs)).toBeLessThan(2.5);
  expect(xs.slice(200).some((x) => x < 0.1)).toBe(true);
  const round = wayAround({ x: 0, z: 0 }, 2);
  const monk = worker({ outfit: 'monk', act: 'circle', x: 0, z: 0, round });
  watch(monk, 12, [{ x: 0, z: 2 }]);
  expect(monk.heading).toBe(-1);
});

test('phones that see somebody walk see him at the same place, soon after he has waited on one of them', () => {
  const way = () => wayBetween({ x: 0, z: 0 }, { x: 6, z: 0 });
  const here = worker({ outfit: 'porter', act: 'walk', x: 3, z: 0, way: way() });
  const there = worker({ outfit: 'porter', act: 'walk', x: 3, z: 0, way: way() });
  const crowd = { sees: () => true, push: () => true } as Partial<Crowd> as Crowd;
  const apart = (from: number, to: number, pets: { x: number; z: number }[]) => {
    for (let t = from; t < to; t += 0.05) driveWorkers([here], 0.05, t, crowd, pets);
    // The other phone has slept meanwhile.
    driveWorkers([there], 0.05, to, crowd);
    driveWorkers([here], 0.05, to, crowd);
    return Math.abs(here.way!.at.x - there.way!.at.x);
  };
  expect(apart(0, 7, [{ x: 3, z: 0 }])).toBeGreaterThan(1);
  expect(apart(7, 60, [])).toBeLessThan(0.1);
});

test('whoever stands still is gone before a pet arrives, without a jump, and comes back', () => {
  const smith = worker({ outfit: 'smith', act: 'idle', x: 0, z: 0, size: 1 });
  const sizes: number[] = [];
  let looked = true;
  const push = (_: string, { size }: Figure) => sizes.push(size) > 0;
  const crowd = { sees: () => looked, push } as Partial<Crowd> as Crowd;
  // A pet runs past at 2 tiles a second.
  for (let x = -4; x < 4; x += 0.04) {
    const before = sizes.length;
    driveWorkers([smith], 0.02, 0, crowd, [{ x, z: 0 }]);
    if (Math.abs(x) < 0.5) expect(sizes.length).toBe(before);
  }
  expect([sizes[0], sizes.at(-1)]).toEqual([1, 1]);
  for (const [i, size] of sizes.entries()) expect(Math.abs(size - (sizes[i - 1] ?? 1))).toBeLessThan(0.15);
  // A pet that has come while nobody looked does not stand in the smith.
  const before = sizes.length;
  for (looked of [false, true]) driveWorkers([smith], 0.02, 0, crowd, [{ x: 0, z: 0 }]);
  expect(sizes.length).toBe(before);
});

test('a way that leads nowhere leaves them at its start', () => {
  const way = wayBetween({ x: 2, z: 3 }, { x: 2, z: 3 });
  for (const { x, z, yaw } of watch(worker({ outfit: 'porter', act: 'walk', x: 0, z: 0, way }), 1))
    expect([x, z, yaw]).toEqual([2, 3, 0]);
});

test.each([
  [{ x: 0.05, z: 0 }, false],
  [{ x: 1.4, z: 0 }, true],
  [{ x: 1.41, z: 0 }, false],
  [{ x: 1, z: 0.69 }, true],
  [{ x: 1, z: 0.7 }, false],
])('a pet at %o is in the way: %s', (pet, blocked) => {
  expect(blockedBy([pet], { x: 0, z: 0 }, 3, 0)).toBe(blocked);
});
