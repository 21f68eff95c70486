import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { runNavalDemo } from './demo.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function play(terrain: 'sea' | 'island') {
  const sent: Outside[] = [];
  const stop = runNavalDemo((record) => void sent.push(record), { terrain, side: 'a', stepMs: 400 });
  return { sent, stop, steps: () => sent.filter(({ op }) => op === 'step') };
}

test('an island falls after twelve steps', () => {
  const { sent, steps } = play('island');
  vi.advanceTimersByTime(20_000);
  expect(steps().map(({ n }) => n)).toEqual(Array.from({ length: 12 }, (_, i) => i + 1));
  expect(sent[sent.length - 1]).toMatchObject({ op: 'end', winner: 'a', reason: 'rout' });
});

test('fleets open fire as soon as their lines have formed, and burning ships go on burning', () => {
  const { steps } = play('sea');
  vi.advanceTimersByTime(20_000);
  const first = steps().find(({ shots }) => (shots as unknown[]).length > 0)!;
  expect(first.n).toBe(3);
  expect((first.ships as { id: string; pos: unknown }[]).map(({ pos }) => (pos as number[])[1])).toEqual([
    ...[4, 4, 4, 4],
    ...[9, 9, 9],
  ]);
  const fires = steps().flatMap(({ events }) => (events as Outside[]).filter(({ kind }) => kind === 'fire'));
  expect(fires.length).toBeGreaterThan(3);
  expect(fires.some(({ start }) => start === false)).toBe(false);
});

test('nothing comes from a demo that was stopped', () => {
  const { sent, stop } = play('sea');
  vi.advanceTimersByTime(2_000);
  const before = sent.length;
  stop();
  vi.advanceTimersByTime(20_000);
  expect(sent).toHaveLength(before);
});
