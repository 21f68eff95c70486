import { expect, test, vi } from 'vitest';
import type { QuilMethods } from '../messages.ts';
import type { CameraView } from '../scenes/city/api.ts';
import { chunk, citySummary, freshViews, pass, view } from './test-view.ts';

freshViews({ real: true });

const home = { pet: { key: 'p', pos: { x: 10, y: 10 } } };

/** Runs the city without drawing it: what is tested here needs no picture. */
function enter(): void {
  const { quil } = view;
  quil.init({ quality: 'auto', deviceScore: 100, ...citySummary() });
  quil.perf({ hide: ['render'] });
  quil.chunks([chunk(0, 0), chunk(1, 0)]);
  quil.me(home);
}

/** Records that name places and sizes far outside every map. */
function absurd(c: number): [keyof QuilMethods, unknown][] {
  const at = { x: c, y: c };
  const box = { x0: -c, y0: -c, x1: c, y1: c };
  const times = { departAt: Date.now() - 5000, arriveAt: Date.now() + 5000, startedAt: '2026-11-23T09:59:00Z' };
  const path = [[5, 5], [c, c], { x: -c, y: 5 }];
  const standing = { id: 'a', ...at, w: c, h: c, level: c, r: c };
  const wide = { ...standing, id: 'b', x: 2, y: 2 };
  const here = { plots: [standing, wide], fields: [standing, wide], stalls: [standing], nodes: [standing] };
  const all = [standing, wide];
  const regions = ['farm', 'mine', 'forest', 'quarry'].map((kind) => ({ id: kind, kind, ...box }));
  const landmarks = { officials: all, teleports: all, gates: all, boats: all, regions };
  return [
    ['flyTo', at],
    ['flyTo', { x: 5, y: -c }],
    ['camera', { ...at, dist: c, yaw: c, pitch: c, zoomBy: c }],
    ['camera', { cmd: 'reset' }],
    ['marker', at],
    ['me', { pet: { ...home.pet, pos: at } }],
    ['me', { pet: { ...home.pet, task: { kind: 'move', path, ...times } } }],
    ['me', home],
    [
      'pets',
      [
        { key: 'q', pos: at },
        { key: 'r', pos: { x: 11, y: 10 }, task: { kind: 'move', path, ...times } },
      ],
    ],
    ['marches', [{ id: 'm', mine: true, path, ...times }]],
    ['wild', { camps: [standing, wide] }],
    [
      'caravans',
      { routes: [{ id: 'r', points: path }], caravans: [{ id: 'c', route: 'r', period: c, tilesPerSec: c }] },
    ],
    ['campSlots', { slots: [standing], camp: { bounds: box } }],
    ['jobs', [standing, wide]],
    ['mines', { mines: [standing, wide] }],
    ['highlight', ['a', 'b']],
    ['hint', { ids: ['a', 'b'] }],
    ['chunks', [chunk(0, 0, here), { cx: Math.floor(c), cy: 0, ...at, rows: ['32g'] }]],
    ['init', citySummary('THA', 320, { ...landmarks, districts: [{ id: 'd', bounds: [box] }], camp: box })],
  ];
}

test('places far outside the map neither stop the city nor move the camera off it', async () => {
  const { quil, take } = view;
  enter();
  await pass(100);
  for (const c of [1e18, -1e9])
    for (const [name, argument] of absurd(c)) {
      (quil[name] as (argument: unknown) => void)(argument);
      await pass(100);
      quil.debug();
      const { x, y } = take('debug')[0]!.state.camera as CameraView;
      expect([name, x >= -1 && x <= 320 && y >= -1 && y <= 320]).toEqual([name, true]);
    }
  expect(take('flyTo').map(({ ok, ...at }) => ok && 'x' in at && [at.x, at.y])).toEqual([
    [319, 319],
    [5, 0],
    [0, 0],
    [5, 319],
  ]);
  expect(take('error')).toEqual([]);
});

test('a visit to another app is no frame rate', async () => {
  const { take } = view;
  let away = 0;
  const { now } = performance;
  vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + away);
  enter();
  await pass(12_000);
  take('fps');
  away += 60_000;
  await pass(12_000);
  const rates = take('fps').map(({ value }) => value);
  expect(rates).toHaveLength(1);
  expect(rates[0]).toBeGreaterThan(50);
});

test('another tier keeps the picture that is on screen, from above, too, but none of a city without land', async () => {
  const { quil, root } = view;
  const covers = () => [...root.children].filter(({ ariaHidden }) => ariaHidden).length;
  quil.init({ quality: 'high', ...citySummary() });
  quil.me(home);
  await pass(100);
  quil.setQuality('low');
  expect(covers()).toBe(0);
  // Without an answer it shows at last what there is.
  await pass(2500);
  quil.setQuality('medium');
  expect(covers()).toBe(1);
  quil.camera({ overview: true });
  await pass(2000);
  quil.setQuality('high');
  expect(covers()).toBe(1);
});
