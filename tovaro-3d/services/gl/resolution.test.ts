import { expect, test } from 'vitest';
import { countFrame, freshResolution, type ResolutionState } from './resolution.ts';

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
