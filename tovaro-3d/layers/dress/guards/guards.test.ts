/*
 * Runs the guards with the real scenery and a crowd that merely writes down who was pushed, on
 * towns given as rows of letters. `watch` sets up one such town around a single frame object:
 * `use` changes its tiles, while `run` steps the time and returns the figures frame by frame. The
 * squares are built bit by bit as frames go by, so each test lets three seconds pass before it
 * counts or measures.
 */
import { Group, PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import { sampleWalls } from '../../../art/buildings/walls/sample.ts';
import { HeavySlot } from '../../../core/frame.ts';
import type { Quality } from '../../../core/quality.ts';
import type { DressFrame, DressKit } from '../api.ts';
import type { Crowd, Figure } from '../figures/crowd.ts';
import { createScenery } from '../scenery.ts';
import { createGuards } from './guards.ts';

/** A wall around a town of 64 × 64 tiles, with one gate in the south. */
const ring = Array.from({ length: 64 }, (_, y) =>
  Array.from({ length: 64 }, (_, x) => {
    const [on, within] = [x === 8 || x === 55 || y === 8 || y === 55, Math.min(x, y) >= 8 && Math.max(x, y) <= 55];
    return on && within ? (y === 55 && x >= 30 && x <= 33 ? 'G' : 'W') : 'g';
  }).join(''),
);
const gate = { id: 'south', x: 30, y: 55, w: 4 };

function watch(rows: readonly string[], quality: Quality = 'medium') {
  const scenery = createScenery(quality, (error) => expect.unreachable(String(error)));
  const guards = createGuards({ quality, scenery, group: new Group() } as unknown as DressKit);
  let shown: (Figure & { outfit: string })[] = [];
  const crowd = {
    sees: () => true,
    // A patrol pushes one and the same object again and again, so each figure is copied here. The
    // new length is above zero, which tells the caller that the figure was taken.
    push: (outfit, figure) => shown.push({ ...figure, outfit }) > 0,
  } as Partial<Crowd> as Crowd;
  const frame = {
    at: { x: 32, z: 32 },
    t: 0,
    now: 0,
    dt: 0.05,
    pets: [],
    me: null,
    crowd,
  } as Partial<DressFrame> as DressFrame;
  const use = (now: readonly string[]) => Object.assign(frame, sampleWalls(now, [gate]));
  use(rows);
  return {
    use,
    guards,
    run(seconds: number, more: Partial<DressFrame> = {}) {
      Object.assign(frame, { heavy: new HeavySlot(), camera: new PerspectiveCamera() }, more);
      const seen: (typeof shown)[] = [];
      for (let i = 0; i < seconds * 20; i++) {
        frame.t += frame.dt;
        frame.now = 1000 * frame.t;
        shown = [];
        // The scenery goes first, as the guards draw from the places it holds near.
        scenery.update(frame);
        guards.update(frame);
        seen.push(shown);
      }
      return seen;
    },
  };
}

test('a walled town is manned once all of it has arrived', () => {
  // A space is a tile that has not arrived yet; squares that meet one have to wait.
  const west = ring.map((row) => row.slice(0, 32) + ' '.repeat(32));
  const { guards, use, run } = watch(west);
  run(3);
  // Only the south-western corner needs nothing of the other half.
  expect(guards.stats()).toMatchObject({ posts: 3, patrols: 2, braziers: 0 });
  use(ring);
  run(3);
  expect(guards.stats()).toEqual({ posts: 21, runs: 12, patrols: 11, braziers: 2, gates: 1 });
  const low = watch(ring, 'low');
  low.run(3);
  expect(low.guards.stats()).toEqual({ posts: 8, runs: 12, patrols: 11, braziers: 0, gates: 1 });
});

test('nobody stands in the sea or among mountains', () => {
  for (const ground of ['s', 'm', 'w']) {
    const { guards, run } = watch(ring.map((row, y) => (y > 55 ? ground.repeat(64) : row)));
    run(3);
    // Two of the 21 posts and both braziers need open ground outside the gate, so they are missing
    // here.
    expect(guards.stats()).toMatchObject({ posts: 19, braziers: 0 });
  }
});

test('patrols march smoothly to and fro between the towers, and never leave the wall', () => {
  const { run } = watch(ring);
  run(3);
  const pair = (figures: readonly Figure[]) =>
    figures.filter(({ y, z, x }) => y === 2.6 && Math.floor(z) === 8 && x > 25 && x < 40).map(({ x }) => x);
  const walked = run(60).map(pair);
  // The two keep twice `APART` between them, also while they turn around.
  expect(walked.every(([a, b]) => Math.abs(a! - b! - 1.1) < 1e-6)).toBe(true);
  const lead = walked.map(([a]) => a!);
  const steps = lead.slice(1).map((x, i) => x - lead[i]!);
  // At 0.75 a second and 0.05 seconds a frame, a step is 0.0375 at most, so a jump at either end
  // would show.
  expect(Math.max(...steps.map(Math.abs))).toBeLessThan(0.0376);
  expect([Math.min(...steps) < 0, Math.max(...steps) > 0]).toEqual([true, true]);
  expect([Math.min(...walked.flat()) > 26.5, Math.max(...walked.flat()) < 38.5]).toEqual([true, true]);
});

test('guards at the gate bow to the own pet, now and then', () => {
  const { run } = watch(ring);
  run(3);
  const bowing = (frames: readonly (readonly Figure[])[]) =>
    frames.filter((all) => all.some(({ pitch }) => pitch > 0.2));
  expect(bowing(run(20)).length).toBe(0);
  // Twenty frames make one second.
  const seconds = bowing(run(40, { me: { x: 32, z: 57 } })).length / 20;
  expect(seconds).toBeGreaterThan(1);
  expect(seconds).toBeLessThan(15);
});
