import { expect, expectTypeOf, test } from 'vitest';
import guide from '../../docs/host-interface.md?raw';
import { CROPS } from '../art/env/crops/crop.ts';
import { WEATHER } from '../art/env/weather.ts';
import { CROWNS } from '../art/pets/crowns/styles.ts';
import { OUTFITS } from '../art/pets/outfits/activities.ts';
import { RIDE_IDS } from '../art/pets/rides/rides.ts';
import { ITEM3D_IDS } from '../art/pets/worn/attach.ts';
import type { Point } from '../core/motion.ts';
import type { Outside } from '../core/outside.ts';
import { RECIPES } from '../layers/dress/crafts/recipes.ts';
import { readCaravans, readRoutes } from '../layers/live/caravans/records.ts';
import { createTimetable, placeOn } from '../layers/live/caravans/timetable.ts';
import { LASTS } from '../layers/pets/reactions/motions.ts';
import messages from '../messages.ts?raw';
import { OFFICIALS } from '../model/officials.ts';
import type { RoomFunction } from '../records.ts';
import { readOpen } from '../scenes/battle/door/open.ts';
import { readStep } from '../scenes/battle/door/step.ts';
import { SKILL_WORDS } from '../scenes/battle/fight/skill-kinds.ts';
import { RULES } from '../scenes/battle/rules.ts';
import { ROOM_FUNCTIONS, type RoomKind } from '../scenes/interiors/rooms.ts';
import { createSeaGrid, readChunk, TILE, TILE_LETTERS } from '../scenes/sea/chart/grid.ts';
import type { SeaSummary } from '../scenes/sea/summary.ts';
import { citySummary, freshViews, pass, view } from './test-view.ts';

freshViews();

const code = import.meta.glob<string>(['../**/*.ts', '!../**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

const [, methods = '', answers = ''] = guide.split(/^## (?:Methods|Messages)$/m);
const words = (text: string, pattern: RegExp) => [...new Set([...text.matchAll(pattern)].map(([, word]) => word!))];

test('the guide for hosts has every method, and none that is gone', () => {
  const rows = words(methods, /^\| (`[^|]+) \|/gm).join();
  expect(words(rows, /`(\w+)`/g).sort()).toEqual(Object.keys(view.quil).sort());
});

test('the guide shows every message', () => {
  const declared = words(messages, /\btype:([^;}]+)/g).join();
  const shown = words(answers, /`(\{"type":.+?\})`/g).map((example) => JSON.parse(example).type);
  const types = words(declared, /'(\w+)'/g);
  expect(types.length).toBeGreaterThan(40);
  expect([...new Set(shown)].sort()).toEqual(types.sort());
});

test('the guide explains every code that the view can answer with', () => {
  const told = Object.entries(code).filter(([file]) => !/^\.\.\/(core|services(?!\/gl)|art)\//.test(file));
  const codes = words(told.map(([, text]) => text).join(), /['"`]([A-Z]+(?:_[A-Z]+)+)['"`:]/g);
  expect(codes).toContain('LAYER_FAILED');
  expect(codes.filter((word) => !answers.includes(word))).toEqual([]);
});

const records = Object.entries(code)
  .filter(([file]) => file.startsWith('../records/'))
  .map(([, text]) => text.replace(/\/\*\*[\s\S]*?\*\//g, ''))
  .join('\n');

/** The published types of records by name, each with its text. */
const published = new Map(
  [
    ...records.matchAll(
      /^(?:export )?(?:type|interface) (\w+)([\s\S]*?)(?=^(?:export |type |interface |import )|$(?![\s\S]))/gm,
    ),
  ].map(([, name, text]) => [name!, text!]),
);

/** The words of a published type, or of one of its fields ("MineRecord.state"). */
function wordsOf(type: string): string[] {
  const [name = '', field] = type.split('.');
  const text = published.get(name) ?? '';
  const [, union = ''] = field ? (new RegExp(`\\b${field}\\??:([^;]+)`).exec(text) ?? []) : [text, text];
  return words(union, /'(\w+)'/g);
}

/** The lists of words in the guide, and the types that hold the same ones. */
const LISTS: Readonly<Record<string, readonly string[]>> = {
  '`legend`: ground': ['Ground'],
  '`kind` of officials': ['OfficialKind'],
  '`kind` of rooms': ['RoomKind'],
  '`workshop`': ['Workshop'],
  '`kind` of districts': ['DistrictKind'],
  '`style` of houses contains': ['BuildingRecord.style'],
  '`id` of annexes': ['AnnexRecord.id'],
  '`ground` of fields': ['FieldRecord.ground'],
  '`weather`': ['WeatherRecord.kind'],
  '`activity` of a task': ['Activity'],
  '`color` of pets': ['PetColor'],
  '`form` in a look': ['LookRecord.form'],
  '`worn` in a look': ['WornItem'],
  '`weapon` and `shield` in `gear`': ['Rarity'],
  '`crown` in `gear`': ['GearRecord.crown'],
  '`ride` in a look': ['LookRecord.ride'],
  '`emblem` of legions': ['Emblem'],
  '`kind` of mines': ['MineRecord.kind'],
  '`kind` of their owners': ['MineOwnerRecord.kind'],
  '`kind` of their guards': ['MineRecord.garrison'],
  '`kind` of caravans': ['CaravanKind'],
  '`kind` of jobs': ['JobKind'],
  '`kind` of islands': ['IslandRecord.kind'],
  '`ship` of pets': ['PetShip'],
  '`kind` of warships': ['ShipKind', 'PirateFleetRecord.ships'],
  '`terrain`': ['BattlefieldRecord.terrain'],
  '`kind` of squads': ['SoldierKind', 'EngineKind', 'SquadRecord.kind'],
  "`kind` of a battle's buildings": ['WarBuildingRecord.kind'],
  '`state` of a squad in a step': ['SquadState'],
  '`design` of commanders, and their skill': ['ClassSkill'],
  '`skill` of crowns': ['CrownSkill'],
  '`formation` of a side': ['Formation'],
};

test('the guide lists the words that the view knows, and none that it does not', () => {
  const [, section = ''] = guide.split(/^## (?:Words that the view knows|What may surprise you)$/m);
  const rows = new Map(
    section.split('\n').map((line) => [line.split('|')[1]?.trim(), words(line.split('|')[2] ?? '', /`(\w+)`/g)]),
  );
  const listed = (...names: string[]) => names.flatMap((name) => rows.get(name) ?? []).sort();
  for (const [row, types] of Object.entries(LISTS)) {
    // The temple is no room, and one way into it is a method.
    const told = listed(row).filter((word) => row !== '`kind` of rooms' || !['temple', 'init'].includes(word));
    expect([row, ...told]).toEqual([row, ...types.flatMap(wordsOf).sort()]);
  }
  // What the code itself has a table for.
  expect(listed('`kind` of squads', "`kind` of a battle's buildings")).toEqual(Object.keys(RULES).sort());
  expect(listed('`kind` of officials')).toEqual(expect.arrayContaining([...OFFICIALS]));
  expect(listed('`activity` of a task')).toEqual(expect.arrayContaining(Object.keys(OUTFITS)));
  expect(listed('`ride` in a look')).toEqual([...RIDE_IDS].sort());
  const seeds = Object.values(CROPS).flatMap(({ word }) => word ?? []);
  expect(listed('`seedId` of fields contains')).toEqual(seeds.sort());
  expect(listed('`worn` in a look')).toEqual([...ITEM3D_IDS].sort());
  expect(listed('`crown` in `gear`')).toEqual(Object.keys(CROWNS).sort());
  expect(listed('`weather`')).toEqual(Object.keys(WEATHER).sort());
  expect(listed('`petReact`')).toEqual(Object.keys(LASTS).sort());
  const skills = SKILL_WORDS.filter((word) => word !== 'other').sort();
  expect(listed('`design` of commanders, and their skill', '`skill` of crowns')).toEqual(skills);
  const benches = ['bench', 'forge', 'loom', 'stove', 'hull', 'mortar', 'kiln', 'net', 'chisel', 'map'];
  expect(listed(...benches)).toEqual(Object.keys(RECIPES).sort());
  const source = Object.values(code).join('\n');
  const unknown = [...rows.values()]
    .flat()
    .filter((word) => !new RegExp(`['"/|]${word}['"/|(]|^ +${word}\\b`, 'm').test(source));
  expect(unknown).toEqual([]);
});

test('each chapter of the guide tells every field of the types that it names', () => {
  const chapters = guide.split(/^(?=## )/m);
  // Any record may carry these.
  const common = ['serverNow', 'iso3'];
  const named = new Map<string, string>();
  for (const chapter of chapters)
    for (const type of words(chapter, /`(\w+)`/g))
      if (published.has(type)) named.set(type, (named.get(type) ?? '') + chapter);
  const told = new Set<string>();
  const missing: string[] = [];
  for (const [first, chapter] of named) {
    const spoken = new Set(
      [...chapter.matchAll(/`[^`]+`|^```js\n[\s\S]*?^```/gm)].flatMap(([part]) => part.match(/\w+/g)),
    );
    const seen = new Set<string>();
    const look = (type: string) => {
      // What another chapter tells of is told there.
      if (seen.has(type) || (type !== first && named.has(type))) return;
      seen.add(type);
      told.add(type);
      const text = published.get(type)!;
      for (const field of words(text, /[{;]\s*(?:readonly )?(\w+)\??:/g))
        if (!spoken.has(field) && !common.includes(field)) missing.push(`${type}.${field}`);
      for (const other of words(text, /\b([A-Z]\w+)/g)) if (published.has(other)) look(other);
    };
    look(first);
  }
  expect([...new Set(missing)]).toEqual([]);
  expect([...published.keys()].filter((type) => !told.has(type))).toEqual([]);
});

test('each link in the guide leads to a chapter', () => {
  const anchor = (title: string) =>
    title
      .toLowerCase()
      .replace(/[^\w\- ]/g, '')
      .replaceAll(' ', '-');
  const anchors = new Set([...guide.matchAll(/^#+ (.+)$/gm)].map(([, title]) => anchor(title!)));
  expect(words(guide, /\]\(#([\w-]+)\)/g).filter((link) => !anchors.has(link))).toEqual([]);
});

test('the guide lists what can be done in each room', () => {
  // Each word is offered by some room.
  expectTypeOf<RoomFunction>().toEqualTypeOf<(typeof ROOM_FUNCTIONS)[RoomKind][number]>();
  const [, section = ''] = guide.split(/^## (?:What can be done in rooms|Words that the view knows)$/m);
  const rows = section.split('\n').flatMap((line) => {
    const [, kinds = [], functions = []] = line.split('|').map((cell) => words(cell, /`(\w+)`/g));
    return functions[0] === 'functions' ? [] : kinds.map((kind) => [kind, functions]);
  });
  const offered = Object.entries(ROOM_FUNCTIONS).filter(([, functions]) => functions.length > 0);
  expect(Object.fromEntries(rows)).toEqual(Object.fromEntries(offered));
});

test('names that look like script arrive as names, in the way that the guide hands records on', () => {
  const names = ["Mae's Cat", 'The "Cat"', "'); window.stolen = true; ('", '\\', '</script>\u2028'];
  const answer = JSON.stringify({
    pets: names.map((petName, i) => ({ key: `pet-${i}`, petName, pos: { x: i, y: 1 } })),
  });
  const android = /evaluateJavascript\("(.*)\$\{JSONObject\.quote\(answer\)\}(.*)", null\)/.exec(guide)!;
  const ios = /callAsyncJavaScript\("(.*?)", arguments: \["answer": answer\]/.exec(guide)!;
  view.quil.init(citySummary());
  for (const hand of [
    () => new Function('Quil', `${android[1]}${JSON.stringify(answer)}${android[2]}`)(view.quil),
    () => new Function('Quil', 'answer', ios[1]!)(view.quil, answer),
  ]) {
    view.quil.pets([]);
    hand();
    const [pets] = view.calls('setOthers').at(-1) as [{ petName: string }[]];
    expect(pets.map(({ petName }) => petName)).toEqual(names);
  }
  expect('stolen' in window).toBe(false);
});

/** The examples of a chapter, to be pasted one after the other. */
function examplesOf(title: string): string[] {
  const chapter = guide.split(/^#{2,3} /m).find((text) => text.startsWith(`${title}\n`)) ?? '';
  return [...chapter.matchAll(/^```js\n([\s\S]*?)^```/gm)].map(([, example]) => example!);
}

const paste = (...examples: string[]) => new Function('Quil', examples.join('\n'))(view.quil);

test('the town in the guide stands when it is copied', async () => {
  paste(...examplesOf('A small town to copy'));
  await pass(50);
  const [city] = view.calls('setCity').at(-1) as [{ plots: object[]; grid: string[] }];
  expect(city.grid.map((tiles) => tiles.trim().length)).toEqual(Array(64).fill(64));
  expect(city.plots).toMatchObject([{ building: { state: 'done' } }, { building: { state: 'building', toLevel: 2 } }]);
  expect(view.take('error')).toEqual([]);
});

test("one of the guide's caravans drives there, and one back", async () => {
  paste(...examplesOf('A small town to copy'), ...examplesOf('Caravans'));
  await pass(50);
  const [feed] = view.calls('setCaravans').at(-1)!;
  const caravans = readCaravans(feed, new Map(readRoutes(feed).map((route) => [route.id, route])));
  const trains = createTimetable(caravans);
  const placesAt = (seconds: number) =>
    trains(Date.now() + 1000 * seconds)
      .sort((a, b) => (a.caravan.id < b.caravan.id ? -1 : 1))
      .map(({ caravan, way }) => placeOn(caravan, way).x);
  const [[there = 0, back = 0], [laterThere = 0, laterBack = 0]] = [placesAt(0), placesAt(20)];
  expect([laterThere > there + 4, laterBack < back - 4]).toEqual([true, true]);
  expect(view.take('error')).toEqual([]);
});

test('the sea in the guide lies there when it is copied', async () => {
  paste(...examplesOf('A small town to copy'), ...examplesOf('A small sea to copy'));
  await pass(50);
  expect(view.take('needSea')).toHaveLength(1);
  const { scene, given } = view.scenes.at(-1)!;
  const chart = given[0] as SeaSummary;
  expect([scene, chart.scene, chart.islands.length, chart.port.built]).toEqual(['sea', 'THA~sea', 1, true]);
  const grid = createSeaGrid(chart.width, chart.height, chart.chunkSize);
  for (const chunk of (view.calls('setChunks').at(-1) as [Outside[]])[0]) grid.put(readChunk(chunk, chart.chunkSize));
  const letter = ({ x, y }: Point) => TILE_LETTERS[grid.at(x, y)];
  expect(grid.tiles.includes(TILE.unknown)).toBe(false);
  const { landing } = chart.islands[0]!;
  expect([letter(landing!), letter({ x: landing!.boatX, y: landing!.boatY }), letter(chart.port)].join('')).toBe('b~P');
  expect(chart.nodes.map(letter).filter((tile) => !'.bTM'.includes(tile!))).toEqual([]);
  expect(view.take('error')).toEqual([]);
});

test('every example of a method can be called', async () => {
  const { quil, take } = view;
  const now = new Date().toISOString();
  const given = { plot: { id: 'plot-8', owner: { key: 'pet-17' } }, building: { level: 2 } };
  const names = { ...given, zones: [], islands: [], nodes: [], fishingSpots: [], wrecks: [], port: {} };
  const times = Object.fromEntries(['serverNow', 'startedAt', 'endsAt', 'departAt', 'arriveAt'].map((at) => [at, now]));
  const scope = { Quil: quil, ...names, ...times };
  const calls = words(methods.replace(/^```js\n[\s\S]*?^```/gm, ''), /`(Quil\.(?!dispose)\w+\([^`]*\))`/g);
  expect(calls.length).toBeGreaterThan(40);
  const faults: unknown[] = [];
  for (const call of calls) {
    quil.init({ ...citySummary('THA', 608), debugTools: true });
    // Most that is said to a scene needs it: a room for what furnishes, a battle for its orders.
    if (call.startsWith('Quil.furnish')) quil.room(given);
    if (/^Quil\.war/.test(call) && !call.includes("'open'")) quil.war({ op: 'open', id: 'b', units: [] });
    new Function(...Object.keys(scope), call.replace(', …', ''))(...Object.values(scope));
    await pass(20);
    faults.push(...take('error').map(({ message }) => [call, message]));
    quil.war({ op: 'close' });
    await pass(20);
    take('error');
  }
  expect(faults).toEqual([]);
});

test('the battles in the guide are fought as they are copied', async () => {
  const battles = ['A fight to copy', 'Legions, pets and skills', 'Walls to storm', 'Battles at sea'];
  paste(...examplesOf('A small town to copy'));
  for (const title of battles) {
    const [battle = ''] = examplesOf(title);
    new Function('Quil', 'minutes', battle)(view.quil, () => new Date().toISOString());
    // The result comes when the steps have played.
    await pass(10_000);
    const commands = view.calls('cmd').map(([command]) => command as Outside);
    const open = readOpen(commands.filter(({ op }) => op === 'open').at(-1)!);
    const told = commands.filter(({ op }) => op === 'step').at(-1)!;
    const played = (told.steps ? (told.steps as Outside[]) : [told]).map((step) => readStep(step)!);
    const known = new Set([...open.units, ...open.ships, ...open.buildings].map(({ id }) => id));
    const named = played.flatMap(({ units, buildings, ships, events }) => [
      ...[...units, ...buildings, ...ships].map(({ id }) => id),
      ...events.flatMap(({ id, ship, target, from, to, unit, gate }) =>
        [id, ship, target, from, to, unit, gate].filter(Boolean),
      ),
    ]);
    expect([title, named.length > 1, named.filter((id) => !known.has(id as string))]).toEqual([title, true, []]);
  }
  expect(view.take('error')).toEqual([]);
});
