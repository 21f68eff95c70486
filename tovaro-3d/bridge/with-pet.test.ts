import { expect, test } from 'vitest';
import type { CitySceneOptions } from '../scenes/city/api.ts';
import { citySummary, freshViews, pass, view } from './test-view.ts';

freshViews();

const officials = [
  { id: 'hall', kind: 'hall', x: 40, y: 40, w: 6, h: 4 },
  { id: 'tea', kind: 'teahouse', x: 80, y: 40, w: 6, h: 4 },
  { id: 'wat', kind: 'temple', x: 60, y: 40, w: 8, h: 8 },
];
const summary = () => ({ myKey: 'p', ...citySummary('THA', 320, { officials }) });
const chart = { sea: { city: 'THA', scene: 'THA~sea', width: 512, height: 512, tilesHash: 'a' } };
const home = { kind: 'house', id: 'plot-8', level: 2 };
const petAt = (pos: object, level = 3) => view.quil.me({ pet: { key: 'p', level, pos: { x: 50, y: 50, ...pos } } });

/** Where the view is after each act. */
async function places(...acts: (() => void)[]): Promise<string[]> {
  const shown: string[] = [];
  for (const act of acts) {
    act();
    await pass(50);
    const { scene, given } = view.scenes.at(-1)!;
    shown.push(scene === 'room' ? (given[0] as { id: string }).id : scene);
  }
  return shown;
}

test('the view goes where the own pet goes, and is the player’s while it stays', async () => {
  const { quil } = view;
  const stay = () => petAt({ inside: 'hall' });
  const pray = () => petAt({ inside: 'wat' });
  const sailing = () => petAt({ scene: 'THA~sea' });
  const leave = () => quil.room();
  quil.init(summary());
  expect(await places(stay, leave, stay, () => quil.room(home), stay)).toEqual([
    'hall',
    'world',
    'world',
    'plot-8',
    'plot-8',
  ]);
  expect(await places(pray, leave, pray, () => petAt({ inside: 'tea' }))).toEqual(['temple', 'world', 'world', 'tea']);
  // Who visits a home from there comes back to his pet; who leaves it stays outside.
  const drink = () => petAt({ inside: 'tea' });
  expect(await places(() => quil.room(home), leave, drink, leave, drink)).toEqual([
    'plot-8',
    'world',
    'tea',
    'world',
    'world',
  ]);
  expect(await places(() => petAt({}), drink)).toEqual(['world', 'tea']);
  // So it is when he has come back to it in another way.
  const visit = () => quil.room(home);
  const again = () => [quil.init(summary()), drink()];
  expect(await places(visit, again, leave, drink)).toEqual(['plot-8', 'tea', 'world', 'world']);
  expect(await places(() => petAt({}), drink)).toEqual(['world', 'tea']);
  // A battle interrupts; it does not part the two.
  const fight = () => [quil.war({ op: 'demo' }), quil.war({ op: 'close' })];
  expect(await places(fight, () => petAt({ inside: 'tea' }))).toEqual(['world', 'tea']);
  expect(await places(fight, visit, leave, drink)).toEqual(['world', 'plot-8', 'world', 'tea']);

  expect(
    await places(
      sailing,
      () => quil.sea(chart),
      () => quil.sea(),
      sailing,
    ),
  ).toEqual(['tea', 'sea', 'world', 'world']);
  expect(
    await places(
      () => petAt({}),
      sailing,
      () => petAt({}),
      stay,
    ),
  ).toEqual(['world', 'sea', 'world', 'hall']);
  // The chart that its voyage needs may come when it is home again, and be told once more.
  view.take('needSea');
  const lao = { sea: { ...chart.sea, scene: 'LAO~sea' } };
  expect(
    await places(
      () => [petAt({ scene: 'LAO~sea' }), petAt({ scene: 'LAO~sea' })],
      () => petAt({}),
      () => quil.sea(lao),
      () => quil.sea(lao),
      () => quil.sea({ ...lao, open: true }),
      () => quil.sea(),
      () => quil.sea({ ...chart, open: true }),
      sailing,
      () => petAt({}),
      stay,
    ),
  ).toEqual(['hall', 'world', 'world', 'world', 'sea', 'world', 'sea', 'sea', 'world', 'hall']);
  expect(view.take('needSea')).toHaveLength(1);
  // Who begins anew is brought to the pet.
  expect(await places(leave, () => quil.init(summary()), stay)).toEqual(['world', 'world', 'hall']);
});

test('what comes late or never does not part the view from the own pet', async () => {
  const { quil } = view;
  const sailing = (scene = 'THA~sea') => petAt({ scene });
  const close = () => quil.war({ op: 'close' });
  quil.init(summary());
  // The chart comes during a battle.
  expect(
    await places(
      sailing,
      () => quil.war({ op: 'demo' }),
      () => quil.sea(chart),
      close,
      sailing,
    ),
  ).toEqual(['world', 'war', 'war', 'world', 'sea']);
  // Nothing has told of its landing.
  expect(await places(() => petAt({ inside: 'hall' }))).toEqual(['hall']);
  // The host has begun anew since the chart was asked for, and the pet is home.
  const begin = () => quil.init(summary());
  const tell = (scene: string) => () => quil.sea({ sea: { ...chart.sea, scene } });
  expect(
    await places(
      () => sailing('LAO~sea'),
      begin,
      () => petAt({}),
      tell('LAO~sea'),
    ),
  ).toEqual(['hall', 'world', 'world', 'world']);
  // Another one was asked for since.
  expect(
    await places(
      () => sailing('KHM~sea'),
      () => sailing('MMR~sea'),
      () => petAt({}),
      tell('KHM~sea'),
      tell('KHM~sea'),
    ),
  ).toEqual(Array(5).fill('world'));
  view.take('needSea');
  const ask = () => sailing('VNM~sea');
  expect(await places(ask, begin, ask, tell('VNM~sea'))).toEqual(['world', 'world', 'world', 'sea']);
  expect(view.take('needSea')).toHaveLength(2);
  // One that comes late does not take the place of the chart on which the pet sails, nor does it open later.
  expect(
    await places(
      () => sailing('IDN~sea'),
      () => sailing('VNM~sea'),
      tell('IDN~sea'),
    ),
  ).toEqual(Array(3).fill('sea'));
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ scene: 'VNM~sea' });
});

test('an answer that comes twice does not take the view off the own pet', async () => {
  const { quil } = view;
  const told = (scene: string) => ({ serverNow: Date.now(), sea: { ...chart.sea, scene } });
  const sailing = (scene: string) => () => petAt({ scene });
  quil.init(summary());
  const [tha, lao] = [told('THA~sea'), told('LAO~sea')];
  const answer = (one: typeof tha) => () => quil.sea(one);
  expect(
    await places(
      sailing('THA~sea'),
      answer(tha),
      sailing('LAO~sea'),
      answer(lao),
      answer(tha),
      () => petAt({}),
      answer(tha),
      answer(lao),
    ),
  ).toEqual(['world', 'sea', 'sea', 'sea', 'sea', 'world', 'world', 'world']);
  await places(sailing('LAO~sea'));
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ scene: 'LAO~sea' });
});

test('closing a room, or a battle that begins there, leads to where the own pet is', async () => {
  const { quil } = view;
  const sailing = () => petAt({ scene: 'THA~sea' });
  quil.init(summary());
  const visit = () => quil.room(home);
  const leave = () => quil.room();
  // What is felled meanwhile, or told again, throws nobody out.
  const tellAgain = () => quil.sea({ ...chart, nodes: [{ id: 'n', kind: 'tree', x: 5, y: 5 }] });
  expect(await places(sailing, () => quil.sea(chart), visit, tellAgain, sailing, leave)).toEqual([
    'world',
    'sea',
    'plot-8',
    'plot-8',
    'plot-8',
    'sea',
  ]);
  const fight = () => [quil.war({ op: 'demo' }), tellAgain(), quil.war({ op: 'close' })];
  expect(await places(visit, fight, () => petAt({}))).toEqual(['plot-8', 'sea', 'world']);
  // It lands while its player is in a battle, and nothing tells of it again.
  const land = () => [quil.war({ op: 'demo' }), petAt({}), quil.war({ op: 'close' })];
  expect(await places(sailing, land)).toEqual(['sea', 'world']);
  // It lands while its player is in a room.
  expect(await places(sailing, visit, () => petAt({}), leave)).toEqual(['sea', 'plot-8', 'plot-8', 'world']);
  expect(view.take('error')).toEqual([]);
});

test('a chart that is known opens for a player in town only when his host says so', async () => {
  const { quil, calls } = view;
  const nodes = [{ id: 'n', kind: 'tree', x: 5, y: 5 }];
  quil.init(summary());
  const land = () => petAt({});
  expect(
    await places(
      () => petAt({ scene: 'THA~sea' }),
      () => quil.sea(chart),
      land,
      () => quil.sea({ ...chart, nodes }),
      land,
      () => quil.sea({ ...chart, nodes, open: true }),
      land,
      () => quil.sea(),
      () => quil.sea({ sea: { ...chart.sea, scene: 'LAO~sea' } }),
    ),
  ).toEqual(['world', 'sea', 'world', 'world', 'world', 'sea', 'sea', 'world', 'sea']);
  expect(calls('setNodes')).toEqual([]);
  expect(view.take('error')).toEqual([]);
});

test.each([
  ['temple', 0, () => view.quil.init({ ...summary(), mode: 'temple' })],
  ['room', 1, () => view.quil.room(home)],
] as const)('a %s that opens before the first record of the pet shows it once it is known', async (scene, at, open) => {
  const shown = () => view.scenes.at(-1)!.given[at];
  open();
  await pass(50);
  expect(shown()).toMatchObject({ noPet: true });
  view.quil.me({ pet: { key: 'p', color: 'gold' } });
  await pass(50);
  expect([view.scenes.at(-1)!.scene, shown()]).toMatchObject([scene, { noPet: false, petColorName: 'gold' }]);
});

test('a building counts as entered once a summary has named it', async () => {
  view.quil.init({ myKey: 'p', ...citySummary() });
  const inside = () => petAt({ inside: 'hall' });
  expect(await places(inside, () => view.quil.init(summary()), inside)).toEqual(['world', 'world', 'hall']);
});

test('what is asked of the town in the frame before it stands is done there', async () => {
  const { quil, calls, take } = view;
  quil.init(summary());
  quil.room(home);
  await pass(50);
  quil.mapSnapshot({ size: 64 });
  quil.room();
  quil.flyTo({ x: 90, y: 80 });
  quil.marker({ x: 90, y: 80 });
  quil.gain([{ itemId: 'wood' }]);
  quil.petSay('Here!');
  expect(take('flyTo')).toEqual([]);
  await pass(50);
  expect(take('flyTo')).toEqual([{ type: 'flyTo', ok: true, x: 90, y: 80 }]);
  expect([calls('centerOn'), calls('setMarker')]).toEqual([[[90, 80]], [[{ x: 90, y: 80 }]]]);
  expect([calls('gain').length, calls('petBubble').length, take('mapSnapshot').length]).toEqual([1, 1, 1]);

  // A player who is off to the next room has no use for it.
  quil.room(home);
  await pass(50);
  quil.room();
  quil.flyTo({ x: 90, y: 80 });
  quil.room({ kind: 'shop', id: 's' });
  await pass(50);
  quil.room();
  await pass(50);
  expect([take('flyTo'), calls('centerOn')]).toEqual([[], []]);

  petAt({ inside: 'wat' });
  quil.play({ action: 'incense', id: 'r1' });
  expect(take('animDone')).toEqual([]);
  await pass(50);
  expect(calls('play')).toEqual([['incense', 'r1', 'incense']]);
  expect(calls('setState')).toMatchObject([[{ incense: 1 }]]);
});

test('what the town knows of pets and houses outlives its scenes', async () => {
  const { quil, calls, options } = view;
  quil.init(summary());
  petAt({});
  quil.gain([{ itemId: 'wood' }]);
  options<CitySceneOptions>().houses?.set('plot-8', 1);
  quil.room(home);
  await pass(50);
  petAt({}, 4);
  petAt({}, 5);
  quil.room();
  await pass(50);
  const cheer = ['me', 'level_up', undefined, 'level_up', { level: 5 }];
  expect(calls('play')).toEqual([cheer]);
  // The pet fights, and nobody has seen it yet.
  quil.setQuality('medium');
  petAt({}, 5);
  await pass(50);
  expect(calls('play')).toEqual([cheer]);
  options<CitySceneOptions>().onLevelUp?.();
  expect(options<CitySceneOptions>()).toMatchObject({ realGains: true, houses: new Map([['plot-8', 1]]) });
  quil.setQuality('low');
  quil.setQuality('high');
  expect(calls('play')).toEqual([]);
});

test('a journey builds the new town only, and a list of pets is divided between land and sea', async () => {
  const { quil, scenes, calls } = view;
  quil.init(citySummary());
  quil.room(home);
  await pass(50);
  const before = scenes.length;
  quil.init(citySummary('MMR'));
  await pass(50);
  expect(scenes.slice(before).map(({ given }) => given[0])).toMatchObject([{ iso3: 'MMR' }]);

  const sailor = { key: 's', pos: { x: 300, y: 400, scene: 'MMR~sea' } };
  // Hosts list the own pet, too, with or without `myKey`.
  const own = { ...sailor, key: 'p' };
  quil.pets([{ key: 'a', pos: { x: 5, y: 5 } }, { key: 'p', pos: { x: 6, y: 5 } }, own, sailor]);
  petAt({});
  expect(calls('setOthers').at(-1)).toMatchObject([[{ key: 'a' }]]);
  // What was asked in the last city may be answered in this one.
  const told = calls('setOthers').length;
  quil.pets([{ key: 'b', pos: { x: 5, y: 5, scene: 'THA' } }]);
  // Nor do sailors alone say who is in town, nor a list of another scene, which may be the older one.
  quil.pets([sailor]);
  quil.pets({ scene: 'MMR~sea', pets: [sailor, { ...sailor, key: 'a' }] });
  quil.pets({ scene: 'MMR~sea', pets: [sailor] });
  expect(calls('setOthers').length).toBe(told);
  // One who has left for another city is no sailor: then the list tells of all, and nobody is in town.
  quil.pets([sailor, { key: 'a', pos: { x: 5, y: 5, scene: 'THA' } }]);
  expect(calls('setOthers').at(-1)).toEqual([[]]);
  quil.sea({ sea: { scene: 'MMR~sea', width: 512, height: 512 } });
  expect(calls('setPets')).toMatchObject([[[{ key: 's' }]]]);
  quil.pets([]);
  expect(calls('setPets').at(-1)).toEqual([[]]);
});
