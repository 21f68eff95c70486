import { expect, test } from 'vitest';
import { drawNothing } from '../core/test-drawing.ts';
import { joinBattle } from '../scenes/battle/demo/joined.ts';
import { joinSeaBattle } from '../scenes/battle/naval/demo/sea-battle.ts';
import { sharedRenderer } from '../services/gl/renderer.ts';
import { chunk, citySummary, freshViews, pass, view } from './test-view.ts';

drawNothing();
freshViews({ real: true });

test('a tour of all places leaves nothing behind on the GPU', async () => {
  const { quil, take } = view;
  const run = async (seconds: number) => {
    for (let i = 0; i < seconds * 10; i++) await pass(100);
  };
  const port = { x: 600, y: 320, pier: { x0: 589, y0: 319, x1: 613, y1: 321 }, berths: [] };
  const sea = { city: 'THA', scene: 'THA~sea', width: 640, height: 640, chunkSize: 32 };
  quil.init({ myKey: 'p', quality: 'medium', ...citySummary() });
  quil.chunks([chunk(0, 0), chunk(1, 0)]);
  quil.me({ pet: { key: 'p', pos: { x: 10, y: 10 } } });
  await run(2);

  let [before, after]: [unknown, unknown] = [null, {}];
  // What is made once for the page comes with the first rounds: a leak would grow with every one.
  for (let round = 0; round < 6 && JSON.stringify(before) !== JSON.stringify(after); round++) {
    quil.room({ kind: 'school' });
    await run(1);
    quil.room();
    quil.sea({ sea, port });
    await run(1);
    quil.sea(null);
    quil.shipyard({ ships: ['skiff'] });
    await run(1);
    for (const { open, last } of [
      joinBattle({ terrain: 'siege', stepMs: 500 }, 9),
      joinSeaBattle('island', 'a', 5, 500),
    ]) {
      quil.war(open);
      quil.war(last);
      await run(1);
      quil.war({ op: 'close' });
    }
    await run(2);
    before = after;
    after = { ...sharedRenderer(view.root)!.info.memory };
  }
  expect(after).toEqual(before);
  expect(take('error')).toEqual([]);
  expect(new Set(take('mode').map(({ mode }) => mode))).toEqual(new Set(['room', 'world', 'sea', 'shipyard', 'war']));
});
