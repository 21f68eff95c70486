/** Whatever has happened before, the view shows what a freshly opened one shows that was given the latest records. */

import { expect, test } from 'vitest';
import type { QuilMethods } from '../messages.ts';
import { citySummary, freshViews, openView, pass, view } from './test-view.ts';

freshViews();

type Act = (quil: QuilMethods) => unknown;

/** A record of each kind, the next one, and whether another city still shows it. */
const TOLD = {
  me: [{ pet: { key: 'p', pos: { x: 1, y: 1 } } }, { pet: { key: 'p', pos: { x: 2, y: 1 } } }, true],
  pets: [[{ key: 'a', pos: { x: 1, y: 2 } }], [], false],
  marches: [[{ id: 'm1' }], [{ id: 'm2' }], false],
  wild: [[{ id: 'w1' }], [{ id: 'w2' }], false],
  caravans: [{ routes: [{ id: 'r' }], caravans: [{ id: 'c' }] }, { caravans: [] }, false],
  campSlots: [{ slots: [{ id: 's1' }], camp: { bounds: {} } }, [{ id: 's2' }], false],
  jobs: [[{ id: 'j1' }], [{ id: 'j2', mine: true }], false],
  mines: [[{ id: 'g1', x: 1, y: 1 }], { box: '9,9,9,9', mines: [{ id: 'g2', x: 9, y: 9 }] }, false],
  legionBases: [[{ id: 'b1' }], [], false],
  boats: [[{ key: 'p' }], [{ key: 'q' }], false],
  navy: [{ fleet: { state: 'port' } }, { fleet: { state: 'sailing' } }, true],
  weather: [{ kind: 'rain' }, null, true],
  treasure: [{ near: true }, { near: false }, true],
  hint: [{ ids: ['hall'] }, [], true],
  highlight: [['hall'], ['shop'], true],
  viewport: [{ top: 9 }, { top: 5 }, true],
} satisfies { [M in keyof QuilMethods]?: readonly [first: unknown, next: unknown, stays: boolean] };

const tell =
  (which: 0 | 1, only = (_stays: boolean) => true): Act =>
  (quil) => {
    for (const [name, row] of Object.entries(TOLD))
      if (only(row[2])) quil[name as keyof typeof TOLD](row[which] as never);
  };
const enter =
  (iso3 = 'THA'): Act =>
  (quil) =>
    quil.init({ autoInterior: false, quality: 'low', city: { iso3, width: 2, height: 2, tiles: ['gg', 'gg'] } });
const sail =
  (iso3 = 'THA'): Act =>
  (quil) =>
    quil.sea({ sea: { scene: `${iso3}~sea`, width: 64, height: 64 } });

/** The last word of each setter of the scene built last. Nothing told and nothing there are one. */
async function afterwards(...acts: Act[]): Promise<unknown> {
  const { quil, scenes, root } = openView();
  for (const act of acts) act(quil);
  await pass(50);
  quil.dispose();
  root.remove();
  const { given, calls } = scenes.at(-1)!;
  const setters = calls.filter(([name]) => /^set(?!Skew)|^highlight/.test(name));
  const held = { given: given[0], ...Object.fromEntries(setters.map(([name, value]) => [name, value])) };
  if ('setCity' in held) held.given = held.setCity;
  const texts = Object.entries({ ...held, setCity: null }).map(([name, value]) => [
    name,
    JSON.stringify(value, (field, inner) => (field === 'ver' ? undefined : inner)),
  ]);
  return Object.fromEntries(texts.filter(([, value]) => !['null', '[]', 'false'].includes(value!)));
}

const TRIPS: Record<string, Act> = {
  'the same init': enter(),
  'a room': (quil) => [quil.room({ kind: 'shop', id: 's' }), quil.room()],
  'the sea': (quil) => [sail()(quil), quil.sea()],
  'a battle': (quil) => [quil.war({ op: 'demo' }), quil.war({ op: 'close' })],
  'the showcase': (quil) => [quil.shipyard({}), quil.shipyard({ op: 'close' })],
  'another tier': (quil) => [quil.setQuality('high'), quil.setQuality('low')],
  'another language': (quil) => [quil.setLang('en'), quil.setLang('zh')],
};

test.each(Object.entries(TRIPS))('the town is the same after %s', async (_, trip) => {
  expect(await afterwards(enter(), tell(0), trip)).toEqual(await afterwards(enter(), tell(0)));
  expect(await afterwards(enter(), tell(0), tell(1), trip)).toEqual(await afterwards(enter(), tell(0), tell(1)));
});

test('records may come in any order, and twice', async () => {
  const backwards: Act = (quil) => {
    for (const [name, [record]] of Object.entries(TOLD).reverse())
      for (const method of [name, name] as (keyof typeof TOLD)[]) quil[method](record as never);
  };
  expect(await afterwards(enter(), backwards)).toEqual(await afterwards(enter(), tell(0)));
});

test('the next city, its sea and its market show nothing of the last one', async () => {
  const moved = tell(0, (stays) => stays);
  expect(await afterwards(enter(), tell(0), enter('MMR'))).toEqual(await afterwards(enter('MMR'), moved));

  const afloat: Act = (quil) => {
    quil.pets([{ key: 'b', pos: { x: 5, y: 5, scene: 'THA~sea' } }]);
    quil.seaShips({ ships: [{ id: 's' }] });
    quil.seaPirates({ fleets: [{ id: 'f' }] });
    quil.seaFog({ lit: [1, 2] });
    quil.boats([{ key: 'a' }]);
  };
  const there = await afterwards(enter('MMR'), sail('MMR'));
  expect(await afterwards(enter(), sail(), afloat, enter('MMR'), sail('MMR'))).toEqual(there);
  expect(await afterwards(enter('MMR'), sail(), afloat, sail('MMR'), (quil) => quil.boats([]))).toEqual(there);

  const shop: Act = (quil) => quil.room({ kind: 'market' });
  const stalls: Act = (quil) => quil.market({ street: 'food', stalls: [{ id: 's', lane: 'food' }] });
  expect(await afterwards(enter(), stalls, enter('MMR'), shop)).toEqual(await afterwards(enter('MMR'), shop));
});

test('weather is a word, with or without quotes', () => {
  const { quil, calls, take } = view;
  quil.init(citySummary());
  for (const word of ['"storm"', 'rain', { kind: 'storm' }, 'null']) quil.weather(word);
  expect(calls('setWeather')).toEqual([['storm'], ['rain'], [{ kind: 'storm' }], [null]]);
  expect(take('error')).toEqual([]);
});

test('a record of camps alone leaves the armies on the road', () => {
  const { quil, calls } = view;
  const field = [{ armyId: 'a', x: 5, y: 5 }];
  quil.init(citySummary());
  quil.marches({ field });
  quil.marches([{ id: 'm' }]);
  quil.marches({ field });
  const both = { marches: [{ id: 'm' }], field };
  expect(calls('setMarches')).toEqual([[{ field }], [both]]);
  // Nor do old rebels come back with it.
  quil.marches({ marches: [], wild: [{ id: 'old' }] });
  quil.wild([{ id: 'new' }]);
  quil.marches({ battling: [{ x: 7, y: 7 }] });
  expect(calls('setMarches').at(-1)).toMatchObject([{ marches: [], battling: [{ x: 7, y: 7 }] }]);
  expect(calls('setWild')).toMatchObject([[{ camps: [{ id: 'old' }] }], [[{ id: 'new' }]]]);
  // Nothing is nothing of all.
  quil.marches([]);
  expect(calls('setMarches').at(-1)).toEqual([[]]);
});

test('a host may change its own record and tell it again', () => {
  const { quil, calls } = view;
  const fleet = { state: 'port' };
  quil.init(citySummary());
  const navy = { fleet };
  quil.navy(navy);
  quil.navy({ fleet });
  fleet.state = 'sailing';
  quil.navy(navy);
  expect(calls('setNavy')).toHaveLength(2);
});

test('an empty list of jobs empties all, in town and at sea', async () => {
  const { quil, calls } = view;
  const others = [
    { id: 'a', x: 5, y: 5 },
    { id: 'b', x: 5, y: 5, scene: 'THA~sea' },
  ];
  quil.init(citySummary());
  quil.jobs(others);
  quil.jobs([{ id: 'own', mine: true, x: 7, y: 7 }]);
  expect(calls('setJobs').at(-1)).toMatchObject([[{ id: 'a' }, { id: 'b' }, { id: 'own' }]]);
  quil.init(citySummary('THA', 320, { jobs: [] }));
  await pass(20);
  expect(calls('setJobs').at(-1)).toEqual([[]]);
  sail()(quil);
  quil.jobs(others);
  quil.jobs([]);
  expect(calls('setJobs').at(-1)).toEqual([[]]);
});

test('a chunk speaks for the jobs on its tiles, and for no others', async () => {
  const { quil, calls } = view;
  const jobs = (cx: number, ids: string[]) => ({ cx, cy: 0, jobs: ids.map((id) => ({ id, x: 32 * cx + 1, y: 1 })) });
  quil.init(citySummary());
  quil.chunks([jobs(0, ['a']), jobs(1, ['b'])]);
  quil.jobs([{ id: 'own', mine: true, x: 70, y: 1 }]);
  quil.chunks([jobs(1, [])]);
  expect(calls('mergeJobs').at(-1)).toEqual([[{ x0: 32, y0: 0, x1: 63, y1: 31 }], []]);
  quil.setQuality('low');
  quil.setQuality('high');
  expect(calls('setJobs').at(-1)).toMatchObject([[{ id: 'a' }, { id: 'own' }]]);
});
