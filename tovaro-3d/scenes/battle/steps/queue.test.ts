import { expect, test } from 'vitest';
import type { WarStep } from '../records.ts';
import { beginStep, createQueue, dueStep, endStep, takeStep } from './queue.ts';
import { type Line, makeLine } from './test-lines.ts';

const [FRAME, PATIENCE, FIRST] = [0.1, 1.5, 0.3];

/** A battle whose newest step came at that time. */
const fought = (n: number, at: number) => createQueue({ n, stepMs: 1000 }, at);

/** Plays a line as the battle's frames do; gives the steps that played, and those that had to. */
function play({ id, n, last, deploys, begins, starts, own, deliveries, away }: Line) {
  const q = createQueue({ id, n, phase: deploys ? 'deploy' : 'battle', stepMs: 1000 }, 0, fought(last.n, last.at));
  const played: WarStep[] = [];
  const due: WarStep[] = [];
  const came = new Map<WarStep, number>();
  let [deploying, watched] = [deploys, 0];
  const start = (at: number) => {
    deploying = false;
    q.newest.at = at;
  };
  const waiting = [...deliveries];
  const end = deliveries.at(-1)!.at + 60;
  for (let t = 0; t < end; t += FRAME) {
    while (waiting[0] && waiting[0].at <= t) {
      const { at, steps } = waiting.shift()!;
      for (const step of steps) {
        if (came.has(step) || !own.includes(step)) continue;
        came.set(step, watched);
        // Those after it have been waiting for less than they have to.
        const knowsFirst = deploys || n !== undefined || step.n > (played[0]?.n ?? step.n);
        const patience = knowsFirst ? PATIENCE : FIRST;
        const after = [...came].filter(([one]) => one.n > step.n && !steps.includes(one));
        if (after.every(([, since]) => watched - since < patience - 2 * FRAME)) due.push(step);
      }
      for (const step of steps) takeStep(q, step, at);
      if (deploying && dueStep(q)) start(at);
    }
    if (deploying && starts && t >= begins) start(t);
    if (away.some(([from, to]) => t >= from && t < to)) continue;
    watched += FRAME;
    q.missing += FRAME;
    if (deploying && dueStep(q)) start(t);
    if (deploying) continue;
    endStep(q, t);
    const step = beginStep(q, t);
    if (step) played.push(step);
  }
  return { played, due };
}

test('a thousand random lines lose nothing, and take nothing from the last battle', () => {
  for (let seed = 1; seed <= 1000; seed++) {
    const line = makeLine(seed);
    const { played, due } = play(line);
    const numbers = played.map(({ n }) => n);
    const lost = due.filter((step) => !played.includes(step)).map(({ n }) => n);
    const strange = played.filter((step) => line.strange.has(step)).map(({ n }) => n);
    expect({ seed, lost, strange }).toEqual({ seed, lost: [], strange: [] });
    expect(numbers, `seed ${seed}`).toEqual([...new Set(numbers)].sort((one, other) => one - other));
  }
});

test.each([
  ['goes on beside the next one', { n: 0 }, (t: number) => [60 + t, t]],
  ['goes on while the next one is silent', { n: 0 }, (t: number) => (t < 8 ? [60 + t] : [t - 7])],
  ['leaves a step to a fight that one joins', {}, (t: number) => [...(t === 0 ? [30] : []), 60 + t]],
])('the last battle %s', (_, opening, stepsAt) => {
  const q = createQueue({ ...opening, stepMs: 1000 }, 0, fought(60, 0));
  const played: number[] = [];
  for (let t = 0; t < 40; t++) {
    for (const n of t < 25 ? stepsAt(t) : []) takeStep(q, { n, battleId: '' } as WarStep, t);
    q.missing++;
    endStep(q, t);
    const step = beginStep(q, t);
    if (step) played.push(step.n);
  }
  const last = stepsAt(24).at(-1)!;
  expect(played).toEqual(Array.from({ length: played.length }, (_, i) => last - played.length + 1 + i));
  expect(played.length).toBeGreaterThan(13);
});

test('where numbers go on from battle to battle, the next one begins soon, and keeps out the last one', () => {
  const playAll = (stepsAt: (t: number) => number[]) => {
    const q = createQueue({ n: 0, stepMs: 1000 }, 0, fought(60, -15));
    const played: [number, number][] = [];
    for (let t = 0; t < 30; t++) {
      for (const n of stepsAt(t)) takeStep(q, { n, battleId: '' } as WarStep, t);
      q.missing++;
      endStep(q, t);
      const step = beginStep(q, t);
      if (step) played.push([t, step.n]);
    }
    return played;
  };
  const [began, first] = playAll((t) => [75 + t])[0]!;
  expect([first, began < 6]).toEqual([75, true]);
  // It is silent for a while, but the last one is not.
  const numbers = playAll((t) => [75 + t, ...(t < 8 || t > 12 ? [t + 1] : [])]).map(([, n]) => n);
  expect(Math.max(...numbers)).toBeLessThan(31);
});

test.each([
  ['no other battle went before', undefined],
  ['it opens anew', createQueue({ id: '7', n: 190 })],
])('all steps of a fight play that come at once from its middle: %s', (_, before) => {
  const q = createQueue({ id: '7' }, 0, before);
  const numbers = Array.from({ length: 20 }, (_, i) => 200 + i);
  for (const n of numbers) takeStep(q, { n, battleId: '' } as WarStep, 0);
  const played: number[] = [];
  for (let t = 0; t < 40; t++) {
    q.missing++;
    endStep(q, t);
    const step = beginStep(q, t);
    if (step) played.push(step.n);
  }
  expect(played).toEqual(numbers);
});
