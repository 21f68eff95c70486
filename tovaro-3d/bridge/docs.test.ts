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
import { readColumns } from '../layers/live/marches/columns.ts';
import { LASTS } from '../layers/pets/reactions/motions.ts';
import messages from '../messages.ts?raw';
import { OFFICIALS } from '../model/officials.ts';
import { WORKSHOPS } from '../model/workshops.ts';
import type { RoomFunction } from '../records.ts';
import { readEnd, readOpen } from '../scenes/battle/door/open.ts';
import { readStep } from '../scenes/battle/door/step.ts';
import { RULES } from '../scenes/battle/rules.ts';
import { ROOM_FUNCTIONS, ROOM_KINDS, type RoomKind } from '../scenes/interiors/rooms.ts';
import { readFleets, readNavy, readShips } from '../scenes/sea/boats/records.ts';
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

test('the guide lists the words that the view knows, and none that it does not', () => {
  const [, section = ''] = guide.split(/^## (?:Words that the view knows|What may surprise you)$/m);
  const rows = new Map(
    section.split('\n').map((line) => [line.split('|')[1]?.trim(), words(line.split('|')[2] ?? '', /`(\w+)`/g)]),
  );
  const listed = (...names: string[]) => names.flatMap((name) => rows.get(name) ?? []).sort();
  expect(listed('`kind` of officials')).toEqual([...OFFICIALS].sort());
  expect(listed('`kind` of rooms')).toEqual([...ROOM_KINDS, 'temple', 'init'].sort());
  expect(listed('`workshop` of such a room')).toEqual([...WORKSHOPS].sort());
  expect(listed('`kind` of squads', "`kind` of a battle's buildings")).toEqual(Object.keys(RULES).sort());
  expect(listed('`activity` of a task')).toEqual(Object.keys(OUTFITS).sort());
  expect(listed('`ride` in a look')).toEqual([...RIDE_IDS].sort());
  const seeds = Object.values(CROPS).flatMap(({ word }) => word ?? []);
  expect(listed('`seedId` of fields contains')).toEqual(seeds.sort());
  expect(listed('`worn` in a look')).toEqual([...ITEM3D_IDS].sort());
  expect(listed('`crown` in `gear`')).toEqual(Object.keys(CROWNS).sort());
  expect(listed('`weather`')).toEqual(Object.keys(WEATHER).sort());
  expect(listed('`petReact`')).toEqual(Object.keys(LASTS).sort());
  const source = Object.values(code).join('\n');
  const unknown = [...rows.values()]
    .flat()
    .filter((word) => !new RegExp(`['"]${word}['"]|^ +${word}\\b`, 'm').test(source));
  expect(unknown).toEqual([]);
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

/** The examples between two headlines, to be pasted one after the other. */
function examples(from: string, to: string): Generator {
  const part = guide.slice(guide.indexOf(`\n${from}\n`), guide.indexOf(`\n${to}\n`));
  const blocks = [...part.matchAll(/^```js\n([\s\S]*?)^```/gm)].map(([, block]) => block!);
  return new Function('Quil', `return (function* () { ${blocks.join('\nyield;\n')} })();`)(view.quil);
}

test('the town and the sea in the guide stand when they are copied', async () => {
  const steps = examples('## A small town to copy', '## Methods');
  const paste = async () => {
    steps.next();
    await pass(50);
  };
  await paste();
  const city = (view.calls('setCity').at(-1) as [{ plots: object[]; grid: string[]; nodes: object[] }])[0];
  expect(city.grid.slice(0, 32).map((tiles) => tiles.slice(0, 32).trim().length)).toEqual(Array(32).fill(32));
  expect(city.plots).toMatchObject([{ building: { state: 'done' } }, { building: { state: 'building', toLevel: 2 } }]);
  await paste();
  const [{ marches }] = view.calls('setMarches').at(-1) as [{ marches: unknown[] }];
  expect(readColumns(marches, { tileAt: null, nudge: (point) => point })).toMatchObject([{ men: 80, mine: true }]);
  await paste();
  expect(view.scenes.at(-1)?.scene).toBe('temple');
  await paste();
  const furniture = [{ itemId: 'wood_table', x: 0.5, rot: 90 }];
  expect(view.scenes.at(-1)).toMatchObject({ scene: 'room', given: [{ kind: 'house', level: 2, furniture }, {}] });

  await paste();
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
  await paste();
  expect(readShips((view.calls('setShips') as [{ ships: unknown }][])[0]![0].ships)).toHaveLength(2);
  expect(readFleets((view.calls('setPirates').at(-1) as [{ fleets: unknown }])[0].fleets)).toHaveLength(1);
  expect(readNavy(view.calls('setNavy').at(-1)![0])?.ships).toHaveLength(3);
  expect([steps.next().done, view.take('error')]).toEqual([true, []]);
});

test('every example of a method can be called', async () => {
  const { quil, take } = view;
  const now = new Date().toISOString();
  const given = { plot: { id: 'plot-8', owner: { key: 'pet-17' } }, building: { level: 2 } };
  const names = { ...given, zones: [], islands: [], nodes: [], fishingSpots: [], wrecks: [], port: {} };
  const times = Object.fromEntries(['serverNow', 'startedAt', 'endsAt', 'departAt', 'arriveAt'].map((at) => [at, now]));
  const scope = { Quil: quil, ...names, ...times };
  const calls = words(methods.replace(/^```js\n[\s\S]*?^```/gm, ''), /`(Quil\.(?!dispose)\w+\([^`]*\))`/g);
  expect(calls.length).toBeGreaterThan(60);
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
  const steps = examples('### Battles', '### Looking inside');
  for (const ships of [0, 3]) {
    steps.next();
    // The result comes when the steps have played.
    await pass(10_000);
    const commands = view.calls('cmd').map(([command]) => command as Outside);
    const [open, told, end] = commands.splice(-3);
    const battle = readOpen(open!);
    const played = (told!.steps as Outside[]).map((step) => readStep(step)!);
    expect([battle.units.length, battle.ships.length, readEnd(end!).winner]).toEqual([3, ships, 'a']);
    const known = new Set([...battle.units, ...battle.ships].map(({ id }) => id));
    const named = played.flatMap(({ units, ships: moved, events }) => [
      ...[...units, ...moved].map(({ id }) => id),
      ...events.flatMap(({ ship, target, from, to, unit }) => [ship, target, from, to, unit].filter(Boolean)),
    ]);
    expect(named.length).toBeGreaterThan(5);
    expect(named.filter((id) => !known.has(id!))).toEqual([]);
  }
  expect(view.take('error')).toEqual([]);
});
