import { expect, test } from 'vitest';
import type { QuilMethods } from '../messages.ts';
import type { WarSceneOptions } from '../scenes/battle/api.ts';
import { sharedRenderer } from '../services/gl/renderer.ts';
import { hostile } from './test-hostile.ts';
import { chunk, citySummary, freshViews, pass, view } from './test-view.ts';

freshViews();

const officials = [
  { id: 'hall', kind: 'hall', x: 40, y: 40, w: 6, h: 4, name: { zh: '大厅', en: 'Town hall' }, functions: ['rank'] },
  { id: 'wat', kind: 'temple', x: 60, y: 40, w: 8, h: 8, name: 'Wat' },
];
const me = (pos: object) => ({ pet: { key: 'p1', level: 3, pos: { x: 50, y: 50, ...pos }, task: null } });
const sea = { sea: { city: 'THA', scene: 'THA~sea', width: 512, height: 512, tilesHash: 'a' } };

test('a day in town, from the first message to the ship home', async () => {
  const { quil, take, calls, scenes } = view;
  const mode = () => take('mode').map((message) => [message.mode, message.inside]);
  await pass();
  expect(take('ready')).toMatchObject([{ protocol: 1, webgl: true }]);

  quil.init({ myKey: 'p1', lang: 'en', quality: 'medium', ...citySummary('THA', 320, { officials }) });
  quil.me(me({}));
  quil.pets([
    { key: 'p2', petName: 'Mali', pos: { x: 51, y: 50, inside: 'hall' } },
    { key: 'p1', pos: {} },
  ]);
  await pass();
  expect(scenes.at(-1)).toMatchObject({ scene: 'world', given: [{ iso3: 'THA' }, { quality: 'medium' }] });
  expect(calls('setOthers').at(-1)).toMatchObject([[{ key: 'p2' }]]);
  expect(take('night')).toHaveLength(2);

  // Into the hall and the temple after the pet, and out again. A new look at the door needs no second build.
  quil.me({ pet: { ...me({ inside: 'hall' }).pet, color: 'gold' } });
  expect(mode()).toEqual([['room', 'hall']]);
  expect(view.root.textContent).toContain('Town hall');
  await pass(50);
  expect(scenes.at(-1)).toMatchObject({ scene: 'room', given: [{ kind: 'hall', functions: ['rank'] }, {}] });
  expect(calls('setGuests')).toEqual([[[{ key: 'p2', name: 'Mali' }]]]);
  quil.me(me({ inside: 'wat' }));
  await pass(50);
  expect(scenes.at(-1)?.scene).toBe('temple');
  quil.play({ action: 'gold_leaf', id: 'a1' });
  expect(calls('play')).toEqual([['gold_leaf', 'a1', 'gold_leaf']]);
  expect(calls('setState')).toMatchObject([[{ goldLeaf: 1 }]]);
  quil.me(me({}));
  await pass(50);
  expect(mode()).toEqual([
    ['temple', 'wat'],
    ['world', null],
  ]);

  // Out to sea: the chart is asked for, comes, and a battle is fought on the way.
  quil.me(me({ scene: 'THA~sea' }));
  expect(take('needSea')).toEqual([{ type: 'needSea', iso3: 'THA', scene: 'THA~sea' }]);
  quil.sea(JSON.stringify(sea));
  quil.chunks({ scene: 'THA~sea', chunks: [{ cx: 0, cy: 0, rows: ['32D'] }] });
  quil.navy({ fleet: { state: 'battle', at: { x: 70, y: 80 } } });
  quil.war({ op: 'open', kind: 'navy' });
  expect(scenes.at(-1)?.scene).toBe('war');
  quil.warStep([{ hit: 1 }]);
  expect(calls('cmd').at(-1)).toEqual([{ op: 'step', steps: [{ hit: 1 }] }]);
  quil.room({ kind: 'shop' });
  expect(take('error')).toMatchObject([{ code: 'WAR_OPEN_KEEP' }]);
  quil.war({ op: 'close' });
  expect(scenes.at(-1)?.scene).toBe('sea');
  expect(calls('setChunks')).toEqual([[[{ cx: 0, cy: 0, rows: ['32D'] }]]]);
  expect(calls('centerOn')).toEqual([[70, 80]]);

  // Other words and another tier rebuild what is on screen, once.
  const before = scenes.length;
  quil.setLang('th');
  quil.setDict({ dict: { 港口: { th: 'ท่า' } } });
  await pass(10);
  expect(scenes.length - before).toBe(1);
  quil.setQuality('low');
  expect(scenes.at(-1)).toMatchObject({ scene: 'sea', given: [{}, { quality: 'low' }] });
  quil.boats([]);
  quil.sea({ ...sea, boats: [{ key: 'p2' }] });
  expect(scenes.length - before).toBe(2);
  expect(calls('setDocked').at(-1)).toEqual([[{ key: 'p2' }]]);
  const found = { ...sea, islands: [{ id: 'palm', cx: 9, cy: 9, discovered: true }] };
  quil.sea(found);
  expect(scenes.length - before).toBe(3);
  // A tree that has grown there keeps the picture.
  quil.sea({ ...found, nodes: [{ id: 'n1', kind: 'tree', x: 9, y: 9 }] });
  expect(scenes.length - before).toBe(3);
  expect(calls('setNodes')).toMatchObject([[[{ id: 'n1' }]]]);

  // The first voyage ends as all later ones do: the view comes home with the pet.
  quil.me(me({}));
  await pass(50);
  expect(mode().at(-1)?.[0]).toBe('world');
  quil.sea({ ...sea, open: true });
  quil.me(me({}));
  expect(mode().at(-1)?.[0]).toBe('sea');
  quil.sea(null);
  quil.setLang('zh');
  await pass(50);
  expect(take('error')).toEqual([]);
});

test('a battle leads back to where it was opened, and only once', async () => {
  const { quil, scenes, calls, options } = view;
  const fight = (more: object = {}) => quil.war({ op: 'open', field: { terrain: 'sea' }, ...more });
  const after = () => {
    quil.war({ op: 'close' });
    const built = scenes.length;
    quil.war({ op: 'close' });
    expect(scenes).toHaveLength(built);
    return scenes.at(-1);
  };
  quil.init({ quality: 'low', ...citySummary() });
  quil.sea(sea);
  quil.navy({ fleet: { state: 'port', at: { x: 70, y: 80 } } });
  fight();
  // In port the fleet is not where it was last at sea.
  expect(after()?.scene).toBe('sea');
  expect(calls('centerOn')).toEqual([]);

  quil.sea(null);
  quil.time({ serverNow: '2026-11-23T09:00:00Z' });
  fight();
  expect(options<WarSceneOptions>().skew?.()).toBe(-3_600_000);
  expect(after()?.scene).toBe('world');
  quil.room({ kind: 'teahouse' });
  await pass(50);
  expect(after()?.scene).toBe('room');

  // Another city has another sea.
  quil.sea(sea);
  fight();
  quil.init(citySummary('LAO'));
  expect(after()).toMatchObject({ scene: 'world', given: [{ iso3: 'LAO' }, {}] });
});

const NOTHINGS = ['pause', 'resume', 'dispose'];

test('nothing that a host sends can stop the view', async () => {
  const { quil, take, posted, scenes } = view;
  sharedRenderer(view.root);
  const names = (Object.keys(quil) as (keyof QuilMethods)[]).filter((name) => !NOTHINGS.includes(name));
  quil.init({ quality: 'low', ...citySummary() });
  quil.chunks([chunk(0, 0)]);
  take('error');

  for (const name of names) {
    for (const argument of hostile.flatMap((value) => [value, JSON.stringify(value)])) {
      (quil[name] as (argument: unknown) => void)(argument);
      await Promise.resolve();
    }
    await pass(600);
  }
  const codes = new Set(take('error').map(({ code }) => code));
  const known = ['BAD_MESSAGE', 'WAR_NOT_OPEN', 'WAR_OPEN_KEEP', 'FURNISH_NO_HOUSE', 'DEBUG_OFF', 'NO_CITY'];
  expect([...codes].filter((code) => !known.includes(code))).toEqual([]);
  expect(({} as Record<string, unknown>).polluted).toBeUndefined();
  expect(view.root.querySelector('[onerror]')).toBeNull();

  // What reached a camera was a number.
  for (const { calls } of scenes)
    for (const [name, ...args] of calls)
      if (['centerOn', 'zoomBy'].includes(name)) expect(args.every(Number.isFinite)).toBe(true);

  quil.war({ op: 'close' });
  quil.room();
  posted.length = 0;
  quil.init({ quality: 'high', ...citySummary('LAO') });
  await pass(50);
  expect(scenes.at(-1)).toMatchObject({ scene: 'world', given: [{ iso3: 'LAO' }, { quality: 'high' }] });
  expect(take('error')).toEqual([]);
});

test('each mistake of the host gets its own answer', () => {
  const { quil, take } = view;
  const answers: [() => void, string][] = [
    [() => quil.chunks([chunk(0, 0)]), 'NO_CITY'],
    [() => quil.sea({ sea: {} }), 'BAD_MESSAGE: sea.sea'],
    [() => quil.init({ city: { width: 5 } }), 'BAD_MESSAGE: city.data.city.iso3'],
    [() => quil.init({ city: { iso3: 'THA', width: '64' } }), 'BAD_MESSAGE: city.data.city.height'],
    [() => quil.jobs({}), 'BAD_MESSAGE: jobs'],
    [() => quil.legionBases({}), 'BAD_MESSAGE: legionBases.bases'],
    [() => quil.play({ action: '' }), 'BAD_MESSAGE: play.action'],
    [() => quil.fx({ kind: 'rain' }), 'BAD_MESSAGE: fx.kind'],
    [() => quil.market('x'), 'BAD_MESSAGE: market'],
    [() => quil.furnish('x'), 'BAD_MESSAGE: furnish'],
    [() => quil.pets({ pets: 5 } as never), 'BAD_MESSAGE: pets'],
    [() => quil.init('{oops'), 'BAD_MESSAGE: init'],
    [() => quil.camera('sideways'), 'BAD_MESSAGE: camera'],
    [() => quil.viewport({ top: 'x' } as never), 'BAD_MESSAGE: viewport.top'],
    [() => quil.time('yesterday'), 'BAD_MESSAGE: time'],
    [() => quil.time(), 'BAD_MESSAGE: time'],
    [() => quil.weather('"<html>"'), 'BAD_MESSAGE: weather'],
    [() => quil.chunks({ chunks: 'x' }), 'BAD_MESSAGE: chunks'],
    [() => quil.war({ op: 'step' }), 'WAR_NOT_OPEN: 先 Quil.war({op:"open", ...})'],
    [
      () => quil.furnish({ on: true }),
      'FURNISH_NO_HOUSE: 现在不在自家房子里（mode=world, room=none）：请先 Quil.room(自家地块) 再 Quil.furnish',
    ],
    [() => quil.debug({ night: 1 }), 'DEBUG_OFF: timeOfDay/night 只在调试包可用（Quil.init 带 debugTools:true）'],
  ];
  for (const [call, message] of answers) {
    call();
    expect(take('error').map((error) => error.message)).toEqual([message]);
  }
});

const road = [
  [5, 5],
  [9, 5],
];

/** Each method that takes records, with one that fills it, and what empties it on purpose. */
const FILLED: [name: keyof QuilMethods, full: unknown, empty?: unknown][] = [
  ['chunks', { iso3: 'THA', chunks: [chunk(1, 1)] }],
  ['me', me({}), { pet: null }],
  ['pets', { pets: [{ key: 'p2', pos: { x: 5, y: 5 } }] }, []],
  ['marches', { marches: [{ id: 'm1', path: road }] }, []],
  ['wild', { camps: [{ id: 'w1', x: 5, y: 5 }] }, []],
  ['caravans', { routes: [{ id: 'r1', points: road }], caravans: [{ id: 'c1', route: 'r1' }] }, null],
  ['campSlots', { slots: [{ id: 's1', x: 5, y: 5 }] }, null],
  ['mines', { mines: [{ id: 'g1', x: 5, y: 5 }] }, []],
  ['jobs', { jobs: [{ id: 'j1', x: 5, y: 5, mine: true }] }, []],
  ['legionBases', { bases: [{ id: 'b1' }] }, []],
  ['boats', [{ key: 'p2' }], []],
  ['navy', { fleet: { state: 'port' } }, null],
  ['weather', 'rain', null],
  ['treasure', { near: true }, { near: false }],
  ['market', { stalls: [{ id: 's1' }] }],
  ['temple', { state: { incense: 3 } }, { state: {} }],
  ['seaShips', { ships: [{ id: 's1', x: 5, y: 5 }] }, []],
  ['seaPirates', { fleets: [{ id: 'f1', x: 5, y: 5 }] }, null],
  ['seaFog', { lit: [1] }],
];

const UNREADABLE = [
  '{"pet":{"key":"p1","na',
  '<html>502 Bad Gateway</html>',
  '',
  { error: 'BUSY' },
  '{"error":"BUSY"}',
];

/** What each scene is told when it is built now. */
async function toldEverywhere(): Promise<string> {
  const { quil } = view;
  const told = [];
  const visits = [
    () => quil.sea({ ...sea, open: true }),
    () => quil.room({ kind: 'market' }),
    () => quil.init({ mode: 'temple', quality: 'low' }),
    () => quil.init({ quality: 'low' }),
  ];
  for (const visit of visits) {
    visit();
    await pass(20);
    const { scene, given, calls } = view.scenes.at(-1)!;
    // The timers ask and tell besides, whenever they are due.
    told.push({ scene, given, records: calls.filter(([name]) => /^set(?!Activity|Skew|Resting)/.test(name)) });
  }
  return JSON.stringify(told);
}

test('a record that cannot be read changes nothing, and is answered', async () => {
  const { quil, take } = view;
  quil.init({ myKey: 'p1', quality: 'low', ...citySummary('THA', 64) });
  for (const [name, full, empty] of FILLED) {
    const call = quil[name] as (argument?: unknown) => void;
    call(full);
    const before = await toldEverywhere();
    for (const answer of [...UNREADABLE, undefined, {}]) {
      call(answer);
      expect([name, answer, take('error').map(({ code }) => code)]).toEqual([name, answer, ['BAD_MESSAGE']]);
    }
    expect([name, await toldEverywhere()]).toEqual([name, before]);
    if (empty === undefined) continue;
    call(empty);
    expect([name, await toldEverywhere()]).not.toEqual([name, before]);
  }
  expect(take('error')).toEqual([]);
});

test('an answer that cannot be read leaves open what is open', async () => {
  const { quil, take, calls, scenes } = view;
  quil.init(citySummary());
  const opened: [name: keyof QuilMethods, open: unknown][] = [
    ['room', { kind: 'shop', id: 'shop' }],
    ['sea', sea],
    ['war', { op: 'open', units: [] }],
    ['warStep', [{ n: 1 }]],
    ['warEnd', { winner: 'a' }],
  ];
  for (const [name, open] of opened) {
    const call = quil[name] as (argument?: unknown) => void;
    call(open);
    await pass(20);
    const before = [scenes.length, calls('cmd').length];
    for (const answer of UNREADABLE) call(answer);
    await pass(20);
    expect([name, scenes.length, calls('cmd').length]).toEqual([name, ...before]);
    expect(take('error').map(({ message }) => message)).toEqual(Array(5).fill(`BAD_MESSAGE: ${name}`));
  }
});

test('chunks of a city or chart that was left are dropped', () => {
  const { quil, calls } = view;
  quil.init(citySummary('LAO'));
  quil.chunks({ iso3: 'THA', chunks: [chunk(0, 0)] });
  expect(calls('setCity')).toEqual([]);
  quil.chunks({ iso3: 'LAO', chunks: [chunk(0, 0)] });
  quil.chunks([chunk(1, 0)]);
  expect(calls('setCity')).toHaveLength(2);
  quil.sea(sea);
  quil.chunks({ scene: 'LAO~sea', chunks: [{ cx: 0, cy: 0, rows: ['32D'] }] });
  expect(calls('setChunks')).toEqual([]);
  quil.chunks({ iso3: 'THA~sea', chunks: [{ cx: 0, cy: 0, rows: ['32D'] }] });
  expect(calls('setChunks')).toHaveLength(1);
});

test('an answer that was overtaken changes nothing, until the server’s time is set back', async () => {
  const { quil, calls, take, scenes } = view;
  quil.init(citySummary('THA', 320, { officials }));
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  const lists: [method: 'pets' | 'marches' | 'jobs', list: string, setter: string][] = [
    ['pets', 'pets', 'setOthers'],
    ['marches', 'marches', 'setMarches'],
    ['jobs', 'jobs', 'setJobs'],
  ];
  for (const [method, list, setter] of lists) {
    const tell = (ms: number, id: string) =>
      quil[method]({ ...told(ms), [list]: [{ id, key: id, pos: { x: 5, y: 5 } }] });
    tell(0, 'new');
    const before = calls(setter).length;
    tell(-200, 'old');
    expect([method, calls(setter).length]).toEqual([method, before]);
    tell(-50, 'same moment');
    expect([method, calls(setter).length]).toEqual([method, before + 1]);
  }
  // Those at sea come in a list of their own.
  quil.pets({ ...told(-5000), scene: 'THA~sea', pets: [{ key: 's', pos: { x: 5, y: 5 } }] });
  quil.sea({ ...sea, ...told(0) });
  expect(calls('setPets').at(-1)).toMatchObject([[{ key: 's' }]]);
  quil.sea({ ...told(-2000), sea: { ...sea.sea, scene: 'LAO~sea' } });
  quil.sea(null);

  // Nobody is led back through a door.
  quil.me({ ...me({}), ...told(0) });
  const built = scenes.length;
  quil.me({ ...me({ inside: 'hall' }), ...told(-3000) });
  await pass(50);
  expect(scenes.length).toBe(built);
  const { length } = calls('setMe');
  for (const ms of [-3_600_000, -3_599_000, -3_598_000]) quil.me({ ...me({}), ...told(ms) });
  expect(calls('setMe')).toHaveLength(length + 1);
  // Nor does it take longer for lists: the third answer in a row is believed.
  quil.time(Date.now());
  quil.marches({ ...told(0), marches: [{ id: 'before' }] });
  for (const ms of [-7_200_000, -7_199_000, -7_198_000]) quil.marches({ ...told(ms), marches: [{ id: `${ms}` }] });
  expect(calls('setMarches').at(-1)).toMatchObject([{ marches: [{ id: '-7198000' }] }]);
  expect(take('error')).toEqual([]);
});

test.each([1000, 8000])('after a first answer that took %s ms an older one changes nothing either', async (took) => {
  const { quil, calls } = view;
  quil.init({ serverNow: Date.now() - took, ...citySummary() });
  await pass(500);
  for (const [key, ms] of [
    ['new', -100],
    ['old', -900],
  ] as const)
    quil.pets({ serverNow: Date.now() + ms, pets: [{ key, pos: { x: 1, y: 1 } }] });
  expect(calls('setOthers').at(-1)).toMatchObject([[{ key: 'new' }]]);
});

test('an older answer still tells what no newer one has told', async () => {
  const { quil, calls, scenes, take } = view;
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  const ids = (setter: string) => (calls(setter).at(-1)![0] as { id: string }[]).map(({ id }) => id);
  quil.init({ ...told(0), ...citySummary('THA', 320, { officials }) });

  // One that was refused has told nothing.
  quil.marches({ ...told(0), marches: 'none' as never });
  quil.marches({ ...told(-1000), marches: [{ id: 'm' }] });
  expect([calls('setMarches').length, take('error').length]).toEqual([1, 1]);

  // Camps and fights have an order of their own, and a wish beside an old list counts.
  const [field, battling] = [[{ armyId: 'f', x: 1, y: 1 }], [{ x: 2, y: 2 }]];
  quil.marches({ ...told(500), field });
  quil.marches({ ...told(400), battling });
  quil.marches({ ...told(200), marches: [{ id: 'n' }] });
  expect(calls('setMarches').at(-1)).toEqual([{ marches: [{ id: 'n' }], field, battling }]);

  // A list of the own jobs is none of all jobs.
  const own = { id: 'own', mine: true };
  quil.jobs({ ...told(0), jobs: [own] });
  quil.jobs({ ...told(-1000), jobs: [{ id: 'gone', mine: true }, { id: 'j' }] });
  expect(ids('setJobs').sort()).toEqual(['j', 'own']);
  quil.jobs({ ...told(-2000), jobs: [] });
  expect(ids('setJobs').sort()).toEqual(['j', 'own']);

  // A chart tells of the jobs at sea, and an old one of nothing that a list has told since.
  const dives = (ms: number, ...named: string[]) => ({
    ...told(ms),
    jobs: named.map((id) => ({ id, kind: 'gather', x: 5, y: 5, scene: 'THA~sea', mine: id === 'mine' })),
  });
  quil.sea({ ...sea, ...dives(500, 'mine', 'dive') });
  quil.jobs(dives(1500, 'mine', 'later'));
  quil.sea({ ...sea, ...dives(1000, 'dive'), open: true });
  expect(ids('setJobs').sort()).toEqual(['j', 'later', 'mine']);
  // Nobody dives at the same place of another sea.
  quil.sea({ ...told(0), open: true, sea: { ...sea.sea, scene: 'VNM~sea' } });
  expect(ids('setJobs')).toEqual(['j']);
  quil.sea({ ...sea, ...dives(2000), open: true });
  expect(ids('setJobs')).toEqual(['j']);
  quil.sea(null);

  // A new level has overtaken the way into the hall.
  quil.me({ ...me({}), ...told(-2000) });
  quil.me({ ...told(0), pet: { key: 'p1', level: 4 } });
  quil.me({ ...me({ inside: 'hall' }), ...told(-1000) });
  await pass(50);
  expect(scenes.at(-1)?.scene).toBe('room');
  quil.room();
  await pass(50);
  expect(calls('setMe').at(-1)).toMatchObject([{ pet: { level: 4, pos: { inside: 'hall', x: 50 } } }]);
  quil.me({ ...me({}), ...told(-1500) });
  expect(calls('setMe')).toHaveLength(1);

  // Each sea has an order of its own, and each of its chunks.
  quil.sea({ ...sea, ...told(0) });
  quil.sea({ ...told(-2000), sea: { ...sea.sea, scene: 'LAO~sea' } });
  expect(scenes.at(-1)?.given[0]).toMatchObject({ scene: 'LAO~sea' });
  for (const [ms, rows] of [[0], [-1000, ['32D']], [-2000, ['32~']]] as const)
    quil.chunks({ scene: 'LAO~sea', ...told(ms), chunks: [{ cx: 0, cy: 0, ...(rows && { rows: [...rows] }) }] });
  expect(calls('setChunks').at(-1)).toMatchObject([[{ rows: ['32D'] }]]);

  // A wish beside an old list counts.
  const items = [{ id: 'f1', itemId: 'wood_chair', x: 0, z: 0 }];
  quil.room({ kind: 'house', id: 'home' });
  quil.furnish({ ...told(0), items });
  quil.furnish({ ...told(-1000), items: [], on: true });
  expect(calls('furnish')).toMatchObject([[{ items }], [{ on: true }]]);
  expect(calls('furnish')[1]![0]).not.toHaveProperty('items');
  // Another home has another list.
  quil.room({ kind: 'house', id: 'second' });
  quil.furnish({ ...told(-1000), items });
  expect(calls('furnish')).toMatchObject([[{ items }]]);

  // An older record opens the chart, and brings back nothing of what has been felled.
  const nodes = [{ id: 'n', kind: 'tree', x: 5, y: 5 }];
  quil.sea({ ...sea, ...told(10), open: true });
  quil.sea(null);
  quil.sea({ ...sea, nodes, ...told(-1000), open: true });
  expect(scenes.at(-1)).toMatchObject({ scene: 'sea', given: [{ nodes: [] }, {}] });
});

test('no answer counts as overtaken by one of another city, another player or a wrong clock', async () => {
  const { quil, calls, scenes } = view;
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  const start = (iso3 = 'THA', myKey = 'p') => quil.init({ myKey, ...citySummary(iso3, 320, { officials }) });
  const marches = (iso3: string, ms: number) => quil.marches({ iso3, ...told(ms), marches: [{ id: iso3 }] });
  start();
  marches('THA', 0);
  start('LAO');
  marches('THA', 0);
  marches('LAO', -1000);
  expect(calls('setMarches')).toMatchObject([[{ marches: [{ id: 'LAO' }] }]]);

  start();
  quil.me({ ...me({}), ...told(86_400_000) });
  quil.me({ ...me({ scene: 'THA~sea' }), ...told(0) });
  quil.sea({ ...sea, ...told(0) });
  quil.me({ ...me({}), ...told(0) });
  await pass(50);
  expect(scenes.at(-1)?.scene).toBe('world');
  // The player wishes to see the chart, whatever has been told of it since.
  quil.sea({ ...sea, ...told(-5000), open: true });
  expect(scenes.at(-1)?.scene).toBe('sea');
  start('THA', 'q');
  quil.me({ ...me({ inside: 'hall' }), ...told(-3_600_000) });
  await pass(50);
  expect(scenes.at(-1)?.scene).toBe('room');
});

test('two lists in one answer are one witness of a wrong clock', () => {
  const { quil, calls } = view;
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  quil.init({ ...told(0), ...citySummary() });
  quil.marches({ ...told(86_400_000), marches: [], wild: [] });
  quil.marches({ ...told(0), marches: [{ id: 'm' }], wild: [{ id: 'w', x: 5, y: 5 }] });
  expect(calls('setMarches').at(-1)).toMatchObject([{ marches: [{ id: 'm' }] }]);
  expect(calls('setWild').at(-1)).toMatchObject([{ camps: [{ id: 'w' }] }]);
});

test('who plays after somebody else finds nothing of his', async () => {
  const { quil, calls, take, scenes } = view;
  const plots = [{ id: 'a', x: 33, y: 33, w: 2, h: 2, mine: true }];
  const land = () => quil.init({ myKey: 'p1', ...citySummary() });
  land();
  quil.chunks([chunk(1, 1, { plots })]);
  quil.me(me({ scene: 'THA~sea' }));
  quil.sea(sea);
  quil.seaFog({ lit: [1, 2, 3] });
  quil.navy({ fleet: { state: 'sailing' } });
  quil.treasure({ near: true });
  // The same player begins anew.
  land();
  expect(scenes.at(-1)).toMatchObject({ scene: 'world', given: [{ plots: [{ id: 'a' }] }, {}] });
  quil.init({ myKey: 'p2', ...citySummary() });
  await pass(20);
  expect(scenes.at(-1)).toMatchObject({ scene: 'world', given: [{ plots: [] }, {}] });
  expect([calls('setMe'), calls('setNavy'), calls('setTreasureNear')]).toEqual([[[null]], [], []]);
  quil.sea(sea);
  expect([calls('setFog'), calls('setMe')]).toEqual([[], [[null]]]);
  expect(take('error')).toEqual([]);
});

test('a record of the own pet without a place leaves it where it was', () => {
  const { quil, calls, take } = view;
  quil.init({ quality: 'medium', ...citySummary() });
  const startedAt = new Date(Date.now() - 60_000).toISOString();
  const endsAt = new Date(Date.now() - 1000).toISOString();
  const walk = {
    kind: 'move',
    startedAt,
    endsAt,
    path: [
      [50, 50],
      [60, 50],
    ],
  };
  const places = [
    { key: 'p1', pos: { x: 50, y: 50, scene: 'THA' }, task: walk },
    { key: 'p1', level: 7 },
    { key: 'p1', pos: { inside: 'hall' } },
    { key: 'p2', level: 7 },
    { key: 'p2', pos: { x: 300, y: 200, scene: 'THA~sea' } },
    // No house stands where the chart has its ship.
    { key: 'p2', pos: { inside: 'hall' } },
  ].map((pet) => {
    quil.me({ pet });
    return (calls('setMe').at(-1) as [{ pet: { pos: object } }])[0].pet.pos;
  });
  expect(places).toEqual([
    { x: 50, y: 50, scene: 'THA' },
    { x: 60, y: 50, scene: 'THA' },
    { x: 60, y: 50, inside: 'hall' },
    {},
    { x: 300, y: 200, scene: 'THA~sea' },
    { inside: 'hall' },
  ]);
  // Nor does a new level stop it on its way, whichever record comes first.
  const now = { ...walk, endsAt: new Date(Date.now() + 60_000).toISOString() };
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  quil.me({ ...told(0), pet: { key: 'p3', pos: { x: 50, y: 50 }, task: { kind: 'gather' } } });
  quil.me({ ...told(2000), pet: { key: 'p3', level: 7 } });
  for (const pet of [{ task: now }, { pos: { inside: 'hall' } }])
    quil.me({ ...told(pet.task ? 1000 : 1500), pet: { key: 'p3', ...pet } });
  quil.me({ ...told(3000), pet: { key: 'p3', level: 8 } });
  expect(calls('setMe').at(-1)).toMatchObject([{ pet: { level: 8, pos: { inside: 'hall', x: 55, y: 50 } } }]);
  // A broken `init` changes nothing, the quality least of all.
  take('quality');
  quil.init('{oops');
  expect(take('quality')).toEqual([]);
});

test('arguments come as values, as JSON text and as bare words', async () => {
  const { quil, take, calls } = view;
  quil.init(citySummary());
  expect([quil.setLang('en'), quil.setLang('"th"' as never), quil.setLang()].length).toBe(3);
  expect(take('lang').map(({ lang }) => lang)).toEqual(['en', 'th', 'zh']);
  await pass(10);

  quil.hint({ ids: ['shop', 0], icon: '?' });
  quil.hint('[{"id":"hall"},{"icon":"x"}]');
  expect(calls('setHints')).toEqual([
    [
      [
        { id: 'shop', icon: '?' },
        { id: '0', icon: '?' },
      ],
    ],
    [[{ id: 'hall', icon: '!' }]],
  ]);
  quil.petReact('ok');
  quil.petReact('{"kind":"no","ms":900}');
  quil.petSay('{wai}');
  quil.petSay('"Hello"');
  expect([calls('petReact'), calls('petBubble')]).toEqual([
    [
      ['ok', {}],
      ['no', { ms: 900 }],
    ],
    [
      ['{wai}', 3000],
      ['Hello', 3000],
    ],
  ]);

  // Null stands for a field that is not there.
  quil.fx({ kind: null, type: 'levelUp', target: null, petId: 'p2', level: '13', label: null });
  expect(calls('play')).toEqual([['p2', 'level_up', undefined, 'level_up', { level: 13, label: '' }]]);

  // An id stays an id, however many digits it has.
  quil.focusMine('12345678901234567890');
  quil.focusMine('{"type":"dispose","id":"m1"}');
  quil.focusMine();
  expect(take('focusMine').map(({ id }) => id)).toEqual(['12345678901234567890', 'm1', '']);

  take('quality');
  for (const on of ['0', false, 'false', undefined, 0, 'x']) quil.autoQuality(on as never);
  expect(take('quality')).toHaveLength(3);
});

test('a view that starts muted is silent before its first scene, until the host lets it sound', () => {
  const { quil, take } = view;
  const sound = () => {
    quil.debug();
    return take('debug').map(({ state }) => state.audio);
  };
  quil.init({ muted: true, ...citySummary() });
  expect(sound()).toMatchObject([{ mute: true }]);
  quil.setMuted(false);
  expect(sound()).toMatchObject([{ mute: false }]);
  // A view may also begin in the temple, which has its own music.
  quil.init({ mode: 'temple' });
  expect(sound()).toMatchObject([{ zone: 'temple|0|0' }]);
});
