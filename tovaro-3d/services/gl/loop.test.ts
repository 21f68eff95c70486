/*
 * Drives the loop with a faked clock that gives a frame every 16 ms, so the number of frames and
 * the time handed to each are exact.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createLoop } from './loop.ts';

afterEach(() => void vi.useRealTimers());

test('a pause does not count as time, and a scene that its frame rate closes gets no further frame', () => {
  vi.useFakeTimers({ toFake: ['performance', 'requestAnimationFrame', 'cancelAnimationFrame'] });
  const abort = new AbortController();
  const frames: number[] = [];
  const reports = { onFps: () => abort.abort() };
  const loop = createLoop({ signal: abort.signal, reports, fpsEveryMs: 500 }, (_, passed) => void frames.push(passed));
  const framesIn = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return frames.splice(0);
  };
  expect(framesIn(100)).toEqual([]);
  loop.setPaused(false);
  expect(framesIn(160).length).toBe(10);
  loop.setPaused(true);
  expect(framesIn(5000)).toEqual([]);
  loop.setPaused(false);
  const resumed = framesIn(5000);
  // Had the pause counted, the largest step would be about 5000. The rate report aborts before
  // that turn's `frame` is called, so the list ends at 23.
  expect([resumed.length, Math.max(...resumed)]).toEqual([23, 16]);
  loop.setPaused(false);
  expect(framesIn(100)).toEqual([]);
});
