import { expect, test } from 'vitest';
import { citySummary, freshViews, pass, view } from './test-view.ts';

freshViews();
const told = (ms: number) => ({ serverNow: Date.now() + ms });
const city = (ms = 0) => ({ myKey: 'p', ...told(ms), ...citySummary() });
const me = (pos: object, ms = 0) => ({ ...told(ms), pet: { key: 'p', color: 'gold', pos: { x: 5, y: 5, ...pos } } });
const chart = { sea: { city: 'THA', scene: 'THA~sea', width: 64, height: 64 } };

test('a chart that came after the landing, told again, leaves the player at home', async () => {
  const { quil, scenes } = view;
  quil.init(city());
  quil.me(me({ scene: 'THA~sea' }));
  await pass(1500);
  quil.me(me({}));
  quil.sea(chart);
  await pass(120_000);
  quil.sea({ ...chart, nodes: [{ id: 'n', kind: 'tree', x: 5, y: 5 }] });
  quil.me(me({}));
  await pass(50);
  expect(scenes.at(-1)?.scene).toBe('world');
});

test('an answer that was overtaken changes nothing after a first one that took two seconds', async () => {
  const { quil, calls } = view;
  quil.init(city(-2000));
  await pass(1000);
  const tell = (key: string, ms: number) => quil.pets({ ...told(ms), pets: [{ key, pos: { x: 1, y: 1 } }] });
  tell('new', -100);
  tell('old', -900);
  expect(calls('setOthers').at(-1)).toMatchObject([[{ key: 'new' }]]);
});

test('a temple that opens before the first record of the pet shows it as it is', async () => {
  const { quil, scenes } = view;
  quil.init({ ...city(), mode: 'temple' });
  await pass(50);
  quil.me(me({}));
  await pass(50);
  expect(scenes.at(-1)).toMatchObject({ scene: 'temple', given: [{ petColorName: 'gold' }] });
});
