import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import { finish } from '../../../core/frame.ts';
import type { Outside } from '../../../core/outside.ts';
import type { CityModel } from '../../../model/types.ts';
import { sampleCity, sampleSite } from '../sample-site.ts';
import { blocksAfter, gather, quarryAtWork } from './gathering.ts';
import { pitDepth, stoneOf } from './quarries.ts';
import { dressSites } from './sites.ts';

const SIDE = 32;
const rock = { type: 'mine', x: 10, y: 10, w: 12, h: 8 };
const stone = (id: string, x: number, y: number) => ({ id, kind: 'stone_quarry', x, y });
const quarry = (more: Outside[] = [], records: Outside = {}) =>
  sampleCity(SIDE, [rock, ...more], { nodes: [stone('starter_1', 15, 15)], ...records });

const dug = (city: CityModel): [x: number, y: number][] =>
  Array.from({ length: SIDE * SIDE }, (_, i): [number, number] => [i % SIDE, Math.floor(i / SIDE)]).filter(
    ([x, y]) => pitDepth(city, x, y) > 0,
  );

test('a pit is dug along the face, deepest in its middle', () => {
  const city = quarry();
  expect(dug(city)).toHaveLength(30);
  expect([10, 11, 12, 13, 19, 20, 21].map((x) => pitDepth(city, x, 10))).toEqual(
    [0, 0.7, 1.4, 2.1, 1.4, 0.7, 0].map((d) => expect.closeTo(d)),
  );
  // Whoever gathers there stands on firm ground.
  const inside = quarry([], { nodes: [stone('starter_1', 15, 12)] });
  expect(dug(inside).filter(([x, y]) => Math.abs(x - 15) <= 1 && Math.abs(y - 12) <= 1)).toEqual([]);
});

test('a quarry waits until all of its land has arrived', () => {
  const whole = quarry();
  const half = { ...whole, grid: whole.grid.map((row) => row.slice(0, 18).padEnd(SIDE)) };
  expect([dug(half), stoneOf(half)]).toEqual([[], { quarries: [], faces: [] }]);
  expect(stoneOf({ ...half, grid: whole.grid }).quarries.map(({ key }) => key)).toEqual(['10,10']);
});

test('no street is dug away, and no face stands on one', () => {
  const corner = quarry([{ type: 'road', x: 19, y: 8, w: 3, h: 5 }]);
  expect(dug(corner).filter(([x]) => x >= 19)).toEqual([]);
  expect(dug(corner).length).toBeGreaterThan(10);
  const behind = quarry([{ type: 'road', x: 0, y: 8, w: SIDE, h: 2 }]);
  expect(stoneOf(behind).quarries[0]).toMatchObject({ x0: 10, y0: 13 });
});

test('nodes on one rock share their quarry; mines cut their stone at single faces', () => {
  const nodes = [stone('a', 12, 16), stone('b', 19, 16), stone('off the rock', 4, 4)];
  const count = (regions: Outside[]) => {
    const { quarries, faces } = stoneOf(quarry([], { nodes, regions }));
    return [quarries.length, faces.map(({ id }) => id)];
  };
  expect(count([])).toEqual([1, ['off the rock']]);
  expect(count([{ kind: 'mine', x0: 0, y0: 0, x1: 31, y1: 31 }])).toEqual([0, ['a', 'b', 'off the rock']]);
});

test.each([
  [{ activity: 'Quarrying' }, {}, true],
  [{ kind: 'gather', nodeId: 'starter_1' }, { x: 2, y: 2 }, true],
  [{ kind: 'gather', detail: { nodeId: 'tree' } }, {}, false],
  [{ kind: 'walk' }, {}, false],
  [{ kind: 'mine' }, { x: 20 }, false],
  [{ kind: 'mine' }, { inside: 'shop' }, false],
])('the pile grows while the own pet works there: %o %o', (task, pos, works) => {
  const nodes = [stone('starter_1', 15, 15), { id: 'tree', kind: 'tree', x: 14, y: 15 }];
  const me = { pet: { task, pos: { x: 15, y: 14, ...pos } } };
  expect(quarryAtWork(me, quarry([], { nodes })) !== undefined).toBe(works);
});

test('a block joins the pile every six seconds, also when its chunk is built again', () => {
  expect([0, 5.9, 6, 71.9, 72, 1000].map(blocksAfter)).toEqual([4, 4, 5, 15, 16, 16]);
  const city = quarry();
  const me = { pet: { task: { kind: 'mine' }, pos: { x: 15, y: 14 } } };
  const pile = () => {
    const site = sampleSite(city);
    finish(dressSites(site));
    const blocks = site.group.children[0] as Mesh;
    return () => {
      for (const move of site.anim) move(0);
      return blocks.visible ? blocks.geometry.drawRange.count / blocks.geometry.index!.count : 0;
    };
  };
  const first = pile();
  expect(first()).toBe(0);
  for (let i = 0; i < 3; i++) gather(me, city, 6.1);
  expect([first(), pile()()]).toEqual([3 / 12, 3 / 12]);
});
