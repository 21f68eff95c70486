import { expect, test } from 'vitest';
import { countFrame, freshResolution, openScene, type ResolutionState } from './resolution.ts';

/** Draws at a steady rate for some seconds, and tells the time afterwards. */
function run(state: ResolutionState, from: number, seconds: number, fps: number): number {
  const frames = Math.round(seconds * fps);
  for (let i = 1; i <= frames; i++) countFrame(state, from + (i * 1000) / fps);
  return from + seconds * 1000;
}

test.each([
  [60, 1],
  [50, 0.954],
  [40, 0.853],
  [30, 0.739],
  [15, 0.6],
])('a device that draws %i pictures a second renders at a factor of %f', (fps, factor) => {
  const state = freshResolution();
  state.want = state.cur = 1.5;
  run(state, 1000, 5.9, fps);
  expect(state.locked).toBe(false);
  run(state, 6900, 0.5, fps);
  expect(state.locked).toBe(true);
  expect(state.k).toBeCloseTo(factor, 2);
  expect(state.cur).toBeCloseTo(1.5 * factor, 2);
  expect(state.pending).toBe(factor === 1 ? 0 : state.cur);
});

test('a pause begins the measurement anew', () => {
  const state = freshResolution();
  const now = run(state, 1000, 5.5, 60) + 400;
  run(state, now, 3.9, 60);
  expect(state.locked).toBe(false);
  run(state, now + 3900, 0.2, 60);
  expect(state.locked).toBe(true);
});

test('only ten slow seconds in a row lower the factor, and at most once a minute', () => {
  const state = freshResolution();
  let now = run(state, 1000, 7, 60);
  now = run(state, now, 62, 60);
  now = run(state, now, 8.2, 20);
  now = run(state, now, 2.1, 60);
  now = run(state, now, 8.2, 20);
  expect(state.k).toBe(1);
  now = run(state, now, 4, 20);
  expect(state.k).toBe(0.85);
  now = run(state, now, 40, 20);
  expect(state.k).toBe(0.85);
  run(state, now, 600, 20);
  expect(state.k).toBe(0.6);
});

test('slow pictures are no pauses, and one that takes long stands in no way', () => {
  const slowest = freshResolution();
  run(slowest, 1000, 12, 2.2);
  expect([slowest.locked, slowest.k]).toEqual([true, 0.6]);
});

test('a town is measured when it stands, but not later than after most of a minute', () => {
  const state = freshResolution();
  const building = (from: number, seconds: number) => {
    let now = from;
    while (now < from + seconds * 1000) {
      state.builtAt = now;
      now = run(state, now, 0.2, 15);
    }
    return now;
  };
  const now = building(1000, 12);
  expect(state.locked).toBe(false);
  run(state, now, 7, 60);
  expect([state.locked, state.k]).toEqual([true, 1]);

  Object.assign(state, freshResolution());
  building(1000, 50);
  expect([state.locked, state.k]).toEqual([true, 0.6]);
});

test.each([
  ['a steady minute', 62, false],
  ['a new scene after a few steady seconds', 12, true],
])('%s gives the full resolution a second chance, and no third', (_, seconds, opens) => {
  const state = freshResolution();
  let now = run(state, 1000, 7, 15);
  expect(state.k).toBe(0.6);
  const steady = () => {
    now = run(state, now, seconds, 60);
    if (opens) openScene(state, now);
  };
  steady();
  expect([state.k, state.pending]).toEqual([1, 1]);
  now = run(state, now, 6.5, 30);
  const { locked, k } = state;
  expect([locked, k < 0.9, k > 0.7]).toEqual([true, true, true]);
  steady();
  expect(state.k).toBe(k);
});
