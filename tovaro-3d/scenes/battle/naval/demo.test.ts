import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Outside } from '../../../core/outside.ts';
import { drawNothing } from '../../../core/test-drawing.ts';
import { createWarScene } from '../scene.ts';
import { runNavalDemo } from './demo.ts';

drawNothing();

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

test('an island falls after twelve steps, and its attackers hear that they have won', () => {
  const el = document.createElement('div');
  el.style.cssText = 'position:fixed;inset:0;width:30px;height:40px';
  document.body.append(el);
  const told: Outside[] = [];
  const errors: string[] = [];
  const war = createWarScene(el, {
    quality: 'low',
    onOut: (answer) => void told.push(answer as Outside),
    onError: (code, text) => void errors.push(`${code}: ${text}`),
  })!;
  war.setPaused(true);
  war.cmd({ op: 'demo', terrain: 'island', stepMs: 200 });
  for (let tenth = 0; tenth < 75; tenth++) {
    vi.advanceTimersByTime(100);
    war.bench(6);
  }
  war.dispose();
  el.remove();
  expect(errors).toEqual([]);
  const steps = told.filter(({ type }) => type === 'warStepDone').map(({ n }) => n);
  expect(steps).toEqual(Array.from({ length: 12 }, (_, i) => i + 1));
  expect(told.filter(({ type }) => type === 'warDone')).toMatchObject([{ winner: 'a' }]);
});

function play() {
  const sent: Outside[] = [];
  const stop = runNavalDemo((record) => void sent.push(record), { terrain: 'sea', side: 'a', stepMs: 400 });
  return { sent, stop, steps: () => sent.filter(({ op }) => op === 'step') };
}

test('fleets open fire as soon as their lines have formed, and burning ships go on burning', () => {
  const { steps } = play();
  vi.advanceTimersByTime(20_000);
  const first = steps().find(({ shots }) => (shots as unknown[]).length > 0)!;
  expect(first.n).toBe(3);
  const rows = (first.ships as { pos: readonly number[] }[]).map(({ pos }) => pos[1]);
  expect(rows).toEqual([4, 4, 4, 4, 9, 9, 9]);
  const fires = steps().flatMap(({ events }) => (events as Outside[]).filter(({ kind }) => kind === 'fire'));
  expect(fires.length).toBeGreaterThan(3);
  expect(fires.some(({ start }) => start === false)).toBe(false);
});

test('nothing comes from a demo that was stopped', () => {
  const { sent, stop } = play();
  vi.advanceTimersByTime(2_000);
  const before = sent.length;
  stop();
  vi.advanceTimersByTime(20_000);
  expect(sent).toHaveLength(before);
});
