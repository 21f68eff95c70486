import { expect, test } from 'vitest';
import guide from '../../docs/host-interface.md?raw';
import { WEATHER } from '../art/env/weather.ts';
import { CROWNS } from '../art/pets/crowns/styles.ts';
import { ITEM3D_IDS } from '../art/pets/worn/attach.ts';
import { LASTS } from '../layers/pets/reactions/motions.ts';
import messages from '../messages.ts?raw';
import { OFFICIALS } from '../model/officials.ts';
import { WORKSHOPS } from '../model/workshops.ts';
import { RULES } from '../scenes/battle/rules.ts';
import { ROOM_KINDS } from '../scenes/interiors/rooms.ts';
import { freshViews, pass, view } from './test-view.ts';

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

test('the town in the guide stands when it is copied', async () => {
  const blocks = [...guide.split(/^## Methods$/m)[0]!.matchAll(/^```js\n([\s\S]*?)^```/gm)].map(([, block]) => block!);
  const town = blocks.filter((block) => block.includes('plot-8') || block.includes("inside: 'wat'"));
  expect(town).toHaveLength(3);
  const [build, enter, home] = town.map((block) => new Function('Quil', block));
  build!(view.quil);
  await pass(50);
  const city = (view.calls('setCity').at(-1) as [{ plots: object[]; grid: string[]; nodes: object[] }])[0];
  expect(city.grid.slice(0, 32).map((tiles) => tiles.slice(0, 32).trim().length)).toEqual(Array(32).fill(32));
  expect(city.plots).toMatchObject([{ building: { state: 'done' } }, { building: { state: 'building', toLevel: 2 } }]);
  enter!(view.quil);
  await pass(50);
  expect(view.scenes.at(-1)?.scene).toBe('temple');
  home!(view.quil);
  await pass(50);
  expect(view.scenes.at(-1)).toMatchObject({ scene: 'room', given: [{ kind: 'house', level: 2 }, {}] });
  expect(view.take('error')).toEqual([]);
});
