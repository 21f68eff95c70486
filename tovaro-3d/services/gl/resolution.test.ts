import { expect, test } from 'vitest';
import { countFrame, freshResolution, openScene, type ResolutionState } from './resolution.ts';

/** A phone in the town, and the ratio it was asked for. */
function phone(want = 1): ResolutionState {
  const state = freshResolution();
  state.want = state.cur = want;
  openScene(state, 'high');
  return state;
}

/** Draws for some seconds, and tells the time afterwards. Pictures come at a steady rate, or as fast as their pixels let them. */
function run(state: ResolutionState, from: number, seconds: number, fps: number | (() => number)): number {
  const end = from + seconds * 1000;
  let now = from;
  for (;;) {
    now += 1000 / (typeof fps === 'number' ? fps : fps());
    if (now > end) return end;
    countFrame(state, now);
  }
}

/** A phone that draws so many pictures at its full resolution; nobody shows more than 60. */
const bound = (state: ResolutionState, fps: number) => () => Math.min(60, fps / state.k ** 2);

test.each([
  [60, 1],
  [50, 0.954],
  [40, 0.853],
  [30, 0.739],
  [15, 0.6],
])('a device that draws %i pictures a second renders at a factor of %f', (fps, factor) => {
  const state = phone(1.5);
  run(state, 1000, 5.9, fps);
  expect(state.locked).toBe(false);
  run(state, 6900, 0.5, fps);
  expect(state.locked).toBe(true);
  expect(state.k).toBeCloseTo(factor, 2);
  expect(state.cur).toBeCloseTo(1.5 * factor, 2);
  expect(state.pending).toBe(factor === 1 ? 0 : state.cur);
});

test('a pause begins the measurement anew', () => {
  const state = phone();
  const now = run(state, 1000, 5.5, 60) + 400;
  run(state, now, 3.9, 60);
  expect(state.locked).toBe(false);
  run(state, now + 3900, 0.2, 60);
  expect(state.locked).toBe(true);
});

test('only ten slow seconds in a row lower the factor, and at most once a minute', () => {
  const state = phone();
  const slow = bound(state, 20);
  let now = run(state, 1000, 7, 60);
  now = run(state, now, 62, 60);
  now = run(state, now, 7.8, slow);
  now = run(state, now, 2.1, 60);
  now = run(state, now, 7.8, slow);
  expect(state.k).toBe(1);
  now = run(state, now, 4.4, slow);
  expect(state.k).toBe(0.85);
  now = run(state, now, 40, slow);
  expect(state.k).toBe(0.85);
  run(state, now, 600, slow);
  expect(state.k).toBeCloseTo(0.6);
});

test('a phone that grows slower by a third lowers it, too, when that lasts', () => {
  const state = phone();
  let now = run(state, 1000, 70, 60);
  now = run(state, now, 20, bound(state, 40));
  expect(state.k).toBe(1);
  now = run(state, now, 120, bound(state, 40));
  expect(bound(state, 40)()).toBeGreaterThan(50);
});

test('where fewer pixels bring nothing the picture stays sharp', () => {
  const state = phone();
  run(state, 1000, 600, 30);
  expect(state.k).toBe(1);
});

test('slow pictures are no pauses, and one that takes long stands in no way', () => {
  const slowest = phone();
  run(slowest, 1000, 10, bound(slowest, 2.2));
  expect([slowest.locked, slowest.k]).toEqual([true, 0.6]);
});

test('a town is measured when it stands, but not later than after most of a minute', () => {
  const building = (state: ResolutionState, from: number, seconds: number) => {
    let now = from;
    while (now < from + seconds * 1000) {
      state.builtAt = now;
      now = run(state, now, 0.2, bound(state, 15));
    }
    return now;
  };
  const one = phone();
  const now = building(one, 1000, 12);
  expect(one.locked).toBe(false);
  run(one, now, 7, 60);
  expect([one.locked, one.k]).toEqual([true, 1]);

  const other = phone();
  building(other, 1000, 48);
  expect([other.locked, other.k]).toEqual([true, 0.6]);
});

test('a steady minute gives the full resolution a second chance, and four more a third', () => {
  const state = phone();
  let now = run(state, 1000, 7, 15);
  expect(state.k).toBe(0.6);
  now = run(state, now, 62, 60);
  expect([state.k, state.pending]).toEqual([1, 1]);
  now = run(state, now, 6.5, bound(state, 30));
  const { locked, k } = state;
  expect([locked, k < 0.9, k > 0.7]).toEqual([true, true, true]);
  now = run(state, now, 230, 60);
  expect(state.k).toBe(k);
  run(state, now, 30, 60);
  expect(state.k).toBe(1);
});

test('the full resolution that turns out too much gives way to what was smooth', () => {
  const state = phone();
  // Half of what a picture takes has nothing to do with its pixels.
  const slow = () => Math.min(60, 1000 / (12 + 12 * state.k ** 2));
  let now = run(state, 1000, 200, slow);
  const { k } = state;
  expect(slow()).toBeGreaterThan(50);
  for (; state.k === k; ) now = run(state, now, 1, slow);
  run(state, now, 15, slow);
  expect(slow()).toBeGreaterThan(50);
});

test('other scenes say nothing of the town, and another tier begins with what is known', () => {
  const state = phone();
  let now = run(state, 1000, 7, 30);
  const { k } = state;
  openScene(state, null);
  now = run(state, now, 300, 12);
  openScene(state, 'high');
  now = run(state, now, 7, 60);
  expect([state.k, state.locked]).toEqual([k, true]);
  openScene(state, 'medium');
  expect([state.k, state.locked]).toEqual([k, false]);
});
