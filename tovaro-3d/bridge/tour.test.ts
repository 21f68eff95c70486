import { expect, test } from 'vitest';
import { countStaleDraws, drawAsPhones, drawNothing } from '../core/test-drawing.ts';
import { joinBattle } from '../scenes/battle/demo/joined.ts';
import { joinSeaBattle } from '../scenes/battle/naval/demo/sea-battle.ts';
import { sharedRenderer } from '../services/gl/renderer.ts';
import { chunk, citySummary, freshViews, pass, view } from './test-view.ts';

drawAsPhones();
drawNothing();
const stale = countStaleDraws();
freshViews({ real: true });

const run = async (seconds: number) => {
  for (let i = 0; i < seconds * 10; i++) await pass(100);
};

test('what comes into view in a town is drawn by camera and sun', async () => {
  const { quil } = view;
  const building = { level: 2, state: 'ready' };
  const street = (cx: number, cy: number) => {
    const plots = [4, 12, 20].map((x) => ({ x: 32 * cx + x, y: 32 * cy + 4, w: 4, h: 4, building }));
    return chunk(cx, cy, { plots: plots.map((plot) => ({ id: `${plot.x},${plot.y}`, ...plot })) });
  };
  quil.init({ myKey: 'p', quality: 'medium', ...citySummary() });
  quil.chunks([0, 1, 2].flatMap((cx) => [0, 1, 2].map((cy) => street(cx, cy))));
  quil.me({ pet: { key: 'p', pos: { x: 10, y: 10 } } });
  for (const dist of [8, 30]) {
    quil.camera({ dist });
    await run(1);
  }
  expect(sharedRenderer(view.root)!.shadowMap.enabled).toBe(true);
  expect(stale.draws).toBe(0);
});

test('a tour of all places leaves nothing behind on the GPU', async () => {
  const { quil, take } = view;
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
    quil.sea({ sea, port, open: true });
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
  expect(stale.draws).toBe(0);
  expect(take('error')).toEqual([]);
  expect(new Set(take('mode').map(({ mode }) => mode))).toEqual(new Set(['room', 'world', 'sea', 'shipyard', 'war']));
});
