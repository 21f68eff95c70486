import { expect, test, vi } from 'vitest';
import { createGuard, type Step } from './guard.ts';

test('a step that keeps failing is told once and left out, and a closed scene does no more', () => {
  const silent = vi.spyOn(console, 'error').mockImplementation(() => {});
  const abort = new AbortController();
  const told: string[] = [];
  const done: string[] = [];
  const guard = createGuard(abort.signal, (code) => void told.push(code));
  const steps: Step<[frame: number]>[] = [
    [
      'sea',
      (frame) => {
        done.push(`sea ${frame}`);
        throw new Error('too deep');
      },
    ],
    ['sky', (frame) => void (frame === 5 && abort.abort())],
    ['land', (frame) => void done.push(`land ${frame}`)],
  ];
  expect([1, 2, 3, 4, 5].map((frame) => guard.all(steps, frame))).toEqual([true, true, true, true, false]);
  expect(done).toEqual(['sea 1', 'land 1', 'sea 2', 'land 2', 'sea 3', 'land 3', 'land 4']);
  silent.mockRestore();
  expect(told).toEqual(['LAYER_FAILED:sea']);
});
