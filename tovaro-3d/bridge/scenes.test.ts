import { expect, test } from 'vitest';
import { colorNamed } from '../model/pets.ts';
import type { CitySceneOptions } from '../scenes/city/api.ts';
import type { RoomScene, RoomSceneOptions } from '../scenes/interiors/api.ts';
import type { MarketStreetOptions } from '../scenes/market/api.ts';
import type { ShipyardOptions } from '../scenes/showcase/api.ts';
import { sharedRenderer } from '../services/gl/renderer.ts';
import { createQuil } from './quil.ts';
import { type Recording, standIns } from './test-scenes.ts';
import { citySummary, freshViews, pass, view } from './test-view.ts';

const built = () => view.scenes.map(({ scene }) => scene);

freshViews();

test('of several switches in one frame only the last is built', async () => {
  view.quil.init(citySummary());
  view.quil.room({ kind: 'shop', id: 's' });
  view.quil.room();
  expect(built()).toEqual(['world']);
  await pass(20);
  expect(built()).toEqual(['world', 'world']);
});

test('what is on screen already is not built again, and nothing after the end', async () => {
  const { quil } = view;
  const officials = [{ id: 7, kind: 'teahouse', x: 40, y: 40, w: 6, h: 4, functions: ['rest'] }];
  quil.init({ lang: 'zh', ...citySummary('THA', 320, { officials }) });
  quil.pets([{ key: 'a', petName: 'Mali', pos: { x: 40, y: 40, inside: 7 } }]);
  // The pet goes in, and the host opens the same room.
  quil.me({ pet: { key: 'p', pos: { x: 40, y: 40, inside: 7 } } });
  await pass(20);
  quil.room({ kind: 'teahouse', id: 7, functions: ['rest'] });
  quil.petLook(null);
  await pass(20);
  expect(built()).toEqual(['world', 'room']);
  expect(view.calls('setGuests').at(-1)).toMatchObject([[{ key: 'a' }]]);
  quil.init({ lang: 'en', ...citySummary('THA', 320, { officials }) });
  await pass(20);
  expect(built()).toEqual(['world', 'room', 'world']);
  quil.setLang('zh');
  quil.room({ kind: 'shop', id: 's' });
  await pass(20);
  quil.room();
  quil.dispose();
  await pass(100);
  quil.me({ pet: { key: 'p', pos: { x: 40, y: 40, inside: 7 } } });
  await pass(100);
  expect(built()).toEqual(['world', 'room', 'world', 'room']);
});

test('a host may change whether the own pet can be tapped while its town stands', async () => {
  view.quil.init(citySummary());
  await pass(20);
  view.quil.init({ ...citySummary(), pickSelf: false });
  await pass(20);
  expect(built()).toEqual(['world']);
  expect((view.scenes[0]!.given.at(-1) as CitySceneOptions).pickSelf).toBe(false);
});

test('a home stands as it was when it is rebuilt while being furnished', async () => {
  const { quil, calls } = view;
  quil.init(citySummary());
  const home = { kind: 'house', id: 'plot1', level: 2, furniture: [{ itemId: 'chair', roomSlot: 1 }] };
  quil.room(home);
  quil.furnish({ on: true, hold: 'lamp' });
  quil.room(home);
  quil.furnish({ rotate: 1 });
  quil.petSay('Home!');
  await pass(20);
  expect(built()).toEqual(['world', 'room']);
  expect(calls('petBubble')).toEqual([['Home!', 3000]]);
  expect(calls('furnish')).toEqual([[{ on: true, hold: 'lamp' }], [{ rotate: 1 }]]);

  // The player puts the lamp down; then the language changes.
  const { onFurnish } = view.options<RoomSceneOptions>();
  const items = [{ itemId: 'lamp', roomSlot: 4, rotation: 90 }];
  onFurnish?.({ type: 'furnishTap', roomSlot: 4, itemId: 'lamp' });
  onFurnish?.({ type: 'furnishChanged', items });
  const yard = { items: [{ id: 'y1', itemId: 'yard_field', x: 2, z: 0 }] };
  quil.furnish({ yard });
  quil.setLang('en');
  await pass(20);
  expect(built()).toEqual(['world', 'room', 'room']);
  expect(calls('furnish')).toEqual([[{ on: true, items, yard }]]);

  quil.room({ ...home, level: 3 });
  expect(calls('furnish')).toEqual([]);
  quil.setLang('zh');
});

test('what the pet is to say in a room is said once, in the one that comes to stand', async () => {
  const scenes: Recording[] = [];
  let isSeen = false;
  const makers = standIns((scene) => scenes.push(scene));
  const slow = (room: RoomScene) =>
    new Proxy(room, {
      get: (target, name) => (name === 'whenSeen' && !isSeen ? () => {} : Reflect.get(target, name)),
    });
  const quil = createQuil(view.root, () => {}, {
    ...makers,
    createRoomScene: (...given) => slow(makers.createRoomScene(...given)!),
  });
  quil.init({ quality: 'medium', ...citySummary() });
  quil.room({ kind: 'shop', id: 's' });
  await pass(20);
  quil.petSay('Sawasdee!');
  isSeen = true;
  for (const tier of ['low', 'high'] as const) quil.setQuality(tier);
  const said = scenes.map(({ calls }) => calls.filter(([name]) => name === 'petBubble').length);
  expect(said).toEqual([0, 0, 1, 0]);
  quil.dispose();
});

test('night falls behind the windows once, and not while the player furnishes', async () => {
  const { quil } = view;
  quil.init(citySummary());
  await pass(60 * 60_000);
  quil.room({ kind: 'house', id: 'plot1', level: 2 });
  await pass(20);
  quil.furnish({ on: true });
  await pass(41 * 60_000);
  expect(built()).toEqual(['world', 'room']);
  quil.furnish({ on: false });
  await pass(60_000);
  expect(built()).toEqual(['world', 'room', 'room']);
});

test('a room is built anew for another look of the own pet, not for a record that leaves its look out', async () => {
  const { quil, options, calls } = view;
  const pet = { key: 'p', color: 'gold', look: { form: 'dragon', rev: 1 } };
  quil.init(citySummary());
  quil.me({ pet });
  quil.room({ kind: 'shop', id: 's' });
  await pass(20);
  quil.me({ pet: { key: 'p', level: 4 } });
  await pass(20);
  expect(built()).toEqual(['world', 'room']);
  quil.me({ pet: { key: 'p', color: 'mint' } });
  await pass(20);
  expect(built()).toEqual(['world', 'room', 'room']);
  expect(options<RoomSceneOptions>()).toMatchObject({ petColorName: 'mint', petLook: pet.look });

  // The player's view of it stays, also when the tier changes, and a look that was only tried on leaves the pet's own.
  expect(calls('resumeView')).toEqual([[{ x: 1, z: 2 }]]);
  quil.setQuality('low');
  expect(calls('resumeView')).toEqual([[{ x: 1, z: 2 }]]);
  quil.petLook({ color: '#222222' });
  quil.petLook(null);
  quil.me({ pet: { key: 'p', level: 5 } });
  await pass(20);
  expect(options<RoomSceneOptions>()).toMatchObject({ petColorName: 'mint', petLook: pet.look });
});

test('the street opens where the player was, with all goods; the next visit begins at the entrance', async () => {
  const { quil } = view;
  quil.init(citySummary());
  const owner = { key: 'p2', petName: 'Mali' };
  quil.market({ street: 'tool', stalls: [{ id: 's1', lane: 'food', owner, items: [{ itemId: 'rice' }] }] });
  quil.market({ stalls: [{ id: 's1', lane: 'food', owner }] });
  quil.room({ kind: 'market' });
  await pass(20);
  const { onMarket } = view.options<MarketStreetOptions>();
  onMarket?.({ type: 'marketStreet', street: 'food' });
  onMarket?.({ type: 'stallFocus', stallId: 's1', vacant: false });
  quil.setLang('en');
  await pass(20);
  expect(view.root.textContent, 'nobody has gone in again').toBe('');
  const stalls = [{ id: 's1', items: [{ itemId: 'rice' }] }];
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ street: 'food', focus: 's1', stalls });
  quil.room();
  quil.room({ kind: 'market' });
  await pass(20);
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ street: 'food', focus: null });
  quil.setLang('zh');
});

test('plots open as the own home or as a visit, with all that stands there', async () => {
  const { quil } = view;
  quil.init({ myKey: 'p1', ...citySummary() });
  const spec = async (home: object) => {
    quil.room(home as never);
    await pass(20);
    return view.scenes.at(-1)?.given[0];
  };
  const placed = { id: 'f1', itemId: 'lamp', x: 1.5, z: 2, rot: 90 };
  const items = ['bed', placed, { itemId: 'lamp', roomSlot: '3' }, { id: 'pot' }, {}];
  const yard = { room: { W: 9 }, items: [{ id: 'y1', itemId: 'furniture_yard_bench', x: -1.75, z: 0 }] };
  const furniture = { items, room: { W: 7 }, yard };
  const building = { level: 2, furniture };
  const home = await spec({ plot: { id: 'a', owner: { key: 'p1' } }, building });
  expect(home).toEqual({
    kind: 'house',
    id: 'a',
    level: 2,
    furniture: ['bed', { ...placed, roomSlot: null }, { itemId: 'lamp', roomSlot: 3, rotation: 0 }, 'pot'],
    room: { W: 7 },
    yard,
    owner: null,
    shop: null,
  });
  // By its own name the same home opens.
  const named = { ...furniture, items: items.filter((item) => Object.keys(item).length > 1) };
  expect(await spec({ kind: 'house', id: 'a', level: 2, furniture: named })).toEqual({
    ...(home as object),
    furniture: (home as { furniture: unknown[] }).furniture.filter((piece) => piece !== 'pot'),
  });
  const theirs = await spec({ plot: { id: 'b', owner: { key: 'p2' } }, building });
  expect(theirs).toMatchObject({ kind: 'visit', id: 'b', owner: { key: 'p2' }, shop: null });
  // The owner looks as in the street.
  quil.pets([{ key: 'p3', color: 'blue', pos: { x: 1, y: 1 } }]);
  const friend = await spec({ plot: { id: 'c', owner: { key: 'p3', petName: 'Lek' } }, building });
  expect(friend).toMatchObject({ owner: { petName: 'Lek', color: colorNamed('blue')?.soft } });
  expect(await spec({ kind: 'parade_ground', legion: { color: '#ff0000' }, comingSoon: ['drill'] })).toMatchObject({
    kind: 'legion_training',
    functions: ['drill'],
    legion: { color: 0xff0000 },
  });
});

test('a friend’s home is a visit also for hosts that never named the own key', async () => {
  const { quil } = view;
  quil.init(citySummary());
  quil.me({ pet: { key: 'p1', pos: { x: 1, y: 1 } } });
  const homes: unknown[] = [];
  for (const plot of [{ owner: { key: 'p2' } }, { owner: { key: 'p1' } }, { mine: true, owner: { key: 'user-1' } }]) {
    quil.room({ plot: { id: 'plot-8', ...plot }, building: { level: 2 } });
    await pass(20);
    homes.push(view.scenes.at(-1)?.given[0]);
  }
  expect(homes).toMatchObject([{ kind: 'visit' }, { kind: 'house' }, { kind: 'house' }]);
});

test('ships keep their timetable when the chart is rebuilt later', async () => {
  const { quil, calls } = view;
  quil.sea({ sea: { scene: 'THA~sea', width: 64, height: 64 } });
  const serverNow = new Date(Date.now() + 5000).toISOString();
  quil.seaShips({ serverNow, ships: [] });
  for (let i = 0; i < 25; i++) quil.seaFog({ lit: [i] });
  for (const rows of [['D'], ['~']]) quil.chunks({ scene: 'THA~sea', chunks: [{ x0: 32, y0: 0, rows }] });
  quil.chunks({ scene: 'THA~sea', chunks: [{ x0: 0, y0: 0, rows: ['P'] }] });
  await pass(60_000);
  quil.setQuality('low');
  quil.setQuality('medium');
  const [[ships]] = calls('setShips') as [[{ serverNow: string }]];
  expect(Date.parse(ships.serverNow) - Date.now()).toBe(5000);
  expect(calls('setFog')).toMatchObject([[{ lit: Array.from({ length: 25 }, (_, i) => i) }]]);
  expect(calls('setChunks')).toMatchObject([[[{ x0: 32, rows: ['~'] }, { x0: 0 }]]]);
});

test('the frame rate lowers the tier, and raises it again no higher than it began', async () => {
  const { quil, take } = view;
  quil.init({ quality: 'auto', deviceScore: 100, ...citySummary() });
  const start = take('quality')[0]!;
  expect(start.reason).toContain('start:');
  const report = async (...rates: number[]) => {
    for (const rate of rates) {
      await pass(12_000);
      view.options<CitySceneOptions>().onFps?.(rate);
    }
    return take('quality').map(({ value, reason, fps }) => [value, reason, fps]);
  };
  expect(await report(20, 20)).toEqual([]);
  const down = start.value === 'high' ? 'medium' : 'low';
  expect(await report(25)).toEqual([[down, 'fps_low', 25]]);
  // The next change waits, whichever way it goes.
  expect(await report(20, 20, 20, 55, 55, 55)).toEqual([]);
  await pass(300_000);
  expect(await report(55)).toEqual([[start.value, 'fps_ok', 55]]);
  expect(await report(60, 60, 60, 60, 60, 60, 60)).toEqual([]);

  // Counting starts anew after an interruption, of which the host hears nothing.
  take('fps');
  quil.viewport({ top: 10 });
  view.options<CitySceneOptions>().onFps?.(5);
  expect(take('fps')).toEqual([]);
});

test('another language leaves the view and the goal of the walk where they were', async () => {
  const { quil, calls } = view;
  quil.init(citySummary());
  quil.marker({ x: 3, y: 4 });
  quil.setLang('en');
  await pass(20);
  expect(built()).toEqual(['world', 'world']);
  expect([calls('resumeCamera').length, calls('setMarker')]).toEqual([1, [[{ x: 3, y: 4 }]]]);
  quil.room({ kind: 'shop', id: 's' });
  quil.setLang('zh');
  quil.room();
  await pass(20);
  expect([built().at(-1), calls('setMarker')]).toEqual(['world', []]);
});

test('another tier and a lost GPU leave the view where it was', async () => {
  const { quil, calls } = view;
  quil.init({ quality: 'medium', ...citySummary() });
  quil.viewport({ top: 30, unit: 'px', bottom: -4 });
  quil.highlight(['shop', 7]);
  quil.setQuality('high');
  expect(calls('highlight')).toEqual([[['shop', '7']]]);
  expect(calls('resumeCamera')).toEqual([[{ focus: 'p2', touched: true }]]);
  expect(calls('setViewport')).toEqual([[{ top: 30 / devicePixelRatio, bottom: 0, left: 0, right: 0 }]]);

  // A repeated `init` leaves the picture as it is; then the same tier by command still changes it.
  quil.init({ quality: 'medium' });
  const shown = view.scenes.length;
  quil.setQuality('medium');
  expect(view.scenes.length - shown).toBe(1);

  quil.shipyard({ ships: ['skiff', 'flagship'] });
  view.options<ShipyardOptions>().onOut?.({ type: 'shipyard', kind: 'flagship', index: 1 });
  quil.setQuality('low');
  expect(calls('cmd')).toEqual([[{ op: 'show', ships: ['skiff', 'flagship'], kind: 'flagship' }]]);

  quil.me({ pet: { key: 'p', pos: { scene: 'THA~sea' } } });
  expect(view.take('needSea')).toEqual([]);

  const canvas = sharedRenderer(view.root)!.domElement;
  const before = view.scenes.length;
  canvas.dispatchEvent(new Event('webglcontextrestored'));
  expect(built().slice(before)).toEqual(['shipyard']);
  expect(view.root.querySelector('[role=status]')?.textContent).toBe('正在进船厂…');
  quil.shipyard({ op: 'close' });
  expect(built().at(-1)).toBe('world');

  quil.pause();
  quil.shipyard({});
  expect(calls('setPaused')).toEqual([[true]]);
});

test('a blocked route is told once, however often the town is built', () => {
  const { quil, options, take } = view;
  quil.init(citySummary());
  for (const tier of ['low', 'medium'] as const) {
    quil.setQuality(tier);
    for (const at of ['r1@shop', 'r1@hall']) options<CitySceneOptions>().onError?.(`CARAVAN_ROUTE_BLOCKED:${at}`);
  }
  expect(take('error').map(({ code }) => code.split(':')[1])).toEqual(['r1@shop', 'r1@hall']);
});

test('night is heard at sea when it falls', async () => {
  const { quil, take } = view;
  quil.init({ debugTools: true, sea: { scene: 'THA~sea', width: 64, height: 64 } });
  const zones = [];
  for (const timeOfDay of ['noon', 'midnight']) {
    quil.debug({ timeOfDay });
    await pass(1000);
    take('debug');
    quil.debug();
    zones.push((take('debug')[0]!.state.audio as { zone: string }).zone);
  }
  quil.debug({ timeOfDay: 'auto' });
  expect(zones).toEqual(['sea|0|1', 'sea|1|1']);
});

test('only rooms and the temple have doors to be heard', async () => {
  const { quil, take } = view;
  quil.init(citySummary());
  const way = [
    () => quil.room({ kind: 'hall' }),
    () => quil.room(),
    () => quil.war({ op: 'demo' }),
    () => quil.war({ op: 'close' }),
    () => quil.shipyard({}),
    () => quil.shipyard({ op: 'close' }),
  ];
  for (const step of way) {
    step();
    await pass(20);
  }
  quil.debug();
  type Calls = { ok: number; drop: Record<string, number> };
  const { sfx } = take('debug')[0]!.state.audio as { sfx: Record<string, Calls> };
  const times = ({ ok, drop }: Calls) => Object.values(drop).reduce((sum, count) => sum + count, ok);
  expect(Object.entries(sfx).map(([name, calls]) => [name, times(calls)])).toEqual([
    ['door', 1],
    ['leave', 1],
  ]);
});

test('after its end the view neither reports nor sounds', async () => {
  view.quil.init(citySummary());
  await pass(20);
  view.quil.dispose();
  view.posted.length = 0;
  view.quil.sfx('door');
  await pass(60_000);
  expect(view.posted).toEqual([]);
  view.quil.debug();
  expect(view.take('debug')[0]?.state).toMatchObject({ audio: { state: 'none' }, world: false });
});

test('a view that was closed asks, reports and sounds again from the next "init" on', async () => {
  const { quil, options, take, posted } = view;
  const hour = async () => {
    quil.init(citySummary());
    await pass(20);
    for (let i = 0; i < 4; i++) {
      options<{ onView(x: number, y: number): void }>().onView(5, 5);
      await pass(20_000);
    }
    quil.sfx('door');
    quil.debug();
    const { audio } = take('debug')[0]!.state as { audio: { state: string; sfx: { door: { drop: object } } } };
    const heard = [audio.state === 'none', 'noctx' in audio.sfx.door.drop];
    const told = new Set(posted.splice(0).map(({ type }) => type));
    return [...[...told].sort(), String(heard)];
  };
  const first = await hour();
  expect(first).toEqual(expect.arrayContaining(['camView', 'needChunks', 'needJobs', 'needMines', 'false,false']));
  quil.pause();
  quil.dispose();
  await pass(20);
  posted.length = 0;
  // Its pet goes on its way: nobody is led there, or asked for a chart.
  quil.me({ pet: { key: 'p', pos: { scene: 'THA~sea' } } });
  quil.me({ pet: { key: 'p', pos: { x: 5, y: 5 } } });
  expect([posted, view.root.childElementCount]).toEqual([[], 0]);
  expect(await hour()).toEqual(first.filter((type) => type !== 'ready'));
  expect(view.calls('setPaused')).toEqual([]);
});
