/*
 * Runs jobs made of steps through `Portions` and compares the order in which steps, endings and
 * callbacks reach a log. `site` makes a fresh log and `Portions` for each test. Some tests poll
 * while the work goes on by itself; others expect the result at once.
 */
import { expect, test } from 'vitest';
import { Portions } from './portions.ts';

/** Something that is built in three steps, and what became of it. */
function site(unseen = false) {
  const log: string[] = [];
  // Held in an object so that a test can change the answer after `portions` is made.
  const seen = { unseen };
  const portions = new Portions({ unseen: () => seen.unseen, failed: (error) => void log.push(String(error)) });
  const job = (name: string, steps = 3, act = (_step: number) => {}) =>
    function* () {
      let done = false;
      try {
        for (let i = 1; i <= steps; i++) {
          log.push(`${name}${i}`);
          act(i);
          yield;
        }
        done = true;
      } finally {
        // The block also runs after a full pass; `done` tells that from a generator that was
        // closed early or threw.
        if (!done) log.push(`${name} given up`);
      }
    };
  return { log, seen, portions, job };
}

test('what is said meanwhile waits in its order, also for what is begun by it', async () => {
  const { log, portions, job } = site();
  portions.build(job('a'));
  portions.whenBuilt(() => portions.build(job('b', 1)));
  portions.whenBuilt(() => log.push('said'));
  expect(log).toEqual([]);
  await expect.poll(() => log).toEqual(['a1', 'a2', 'a3', 'b1', 'said']);
  expect(portions.pending).toBe(false);
});

test('nobody waits for timers while nothing can be seen', () => {
  const { log, seen, portions, job } = site();
  portions.build(job('a'));
  seen.unseen = true;
  portions.whenBuilt(() => log.push('said'));
  expect(log).toEqual(['a1', 'a2', 'a3', 'said']);
});

test('what is given up in one of its own steps ends there, and what follows is built', async () => {
  const { log, portions, job } = site();
  portions.build(
    job('a', 3, (step) => {
      // Step 2 is already logged and still runs on to its `yield`; only then is a closed and b
      // begun.
      if (step === 2) portions.build(job('b', 1));
    }),
  );
  // Registered before b takes the place of a, this goes with a and must not show in the log.
  portions.whenBuilt(() => log.push('lost'));
  await expect.poll(() => log).toEqual(['a1', 'a2', 'a given up', 'b1']);
  portions.build(job('c'));
  portions.goOn(0);
  portions.drop();
  expect(log.slice(4)).toEqual(['c1', 'c given up']);
});

test('the same is built from its beginning, and a failure keeps nothing waiting', () => {
  const { log, portions, job } = site();
  let first = true;
  portions.build(
    job('a', 2, (step) => {
      // The first round asks for a restart below; in the second `first` is false, so it throws.
      // Setting `first` any earlier would fail the first round.
      if (step === 2 && !first) throw new Error('no wood');
      if (step === 2) portions.again();
      if (step === 2) first = false;
    }),
  );
  portions.whenBuilt(() => log.push('said'));
  portions.goOn(Number.POSITIVE_INFINITY);
  expect(log).toEqual(['a1', 'a2', 'a given up', 'a1', 'a2', 'a given up', 'Error: no wood', 'said']);
});
