import { Box3, type InstancedMesh } from 'three';
import { describe, expect, test } from 'vitest';
import { placeHouse } from '../../../art/buildings/houses/placement.ts';
import { cellsOf } from '../../../core/cells.ts';
import { finish } from '../../../core/frame.ts';
import type { Outside } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import { tagsOf } from '../../../model/chunk-site.ts';
import type { PetTask, Plot } from '../../../model/types.ts';
import { castOcc } from '../camera/occlusion.ts';
import { meadow, testContext } from '../test-context.ts';
import { buildChunk } from './builder.ts';
import { constructionOf } from './construction.ts';
import { holderOf } from './nodes.ts';
import { partsOf } from './parts.ts';
import { extrasOf } from './plots.ts';
import { pondsOf } from './ponds.ts';
import { disposeChunk } from './release.ts';

const NOW = Date.UTC(2026, 10, 23, 4);
const iso = (ms: number) => new Date(NOW + ms).toISOString();

function build(more: Record<string, unknown>, tile?: (x: number, y: number) => string, quality: Quality = 'medium') {
  const ctx = testContext(meadow(32, 32, more, tile), quality);
  ctx.now = NOW;
  const chunk = finish(buildChunk(ctx, 0, 0, ''));
  ctx.chunks.set(chunk.key, chunk);
  return { ctx, chunk };
}

const plot = (more: object = {}): Plot =>
  ({ id: 'p', x: 10, y: 20, w: 4, h: 4, facing: 'south', building: null, ...more }) as Plot;
const barracks = { id: 'barracks', level: 1, x: 12, y: 22, w: 2, h: 2 };

describe('a house stands', () => {
  test.each([
    ['behind its front yard', plot(), 2, { x: 12, z: 21.38, scale: 0.8 }, { deep: 1.45, bare: false }],
    ['on the whole plot as a manor', plot(), 4, { x: 12, z: 22, scale: 1 }, { bare: true }],
    ['deeper on a deep plot', plot({ h: 5 }), 3, { x: 12, z: 21.6, scale: 0.85 }, { deep: 1.8, depth: 5 }],
    ['sideways', plot({ h: 5, facing: 'east' }), 3, { x: 11.38, z: 22.5 }, { across: 5, depth: 4, deep: 1.45 }],
  ])('%s', (_, record, level, place, yard) => {
    const found = placeHouse(record, level, false);
    for (const [name, value] of Object.entries(place)) expect(found[name as 'x']).toBeCloseTo(value);
    expect(found.yard).toMatchObject(yard);
  });
});

test('a house shows the sign, beds and teleport of its record', () => {
  const shop = (value: unknown) => extrasOf(plot({ building: { shop: value } })).shop;
  expect([shop(true), shop({ open: true }), shop('茶'), shop({ name: '茶' }), shop(''), shop({}), shop(null)]).toEqual([
    '小店',
    '小店',
    '茶',
    '茶',
    null,
    null,
    null,
  ]);
  expect(shop({ name: { th: 'ร้าน' } })).toBe('ร้าน');
  expect(extrasOf(plot({ building: { portal: 2, yardOrchards: [{}] } }))).toMatchObject({ yard: true, teleport: true });
  expect(extrasOf(plot({ building: { yardFields: [] } }))).toMatchObject({ yard: false, teleport: false });
});

test('the own task makes a building site until its time is up', () => {
  const { ctx } = build({});
  const own = plot({ mine: true, building: { level: 1 } });
  const task = (detail: Outside, ends: number) => ({ kind: 'build', detail, startedAt: iso(-1000), endsAt: iso(ends) });
  const during = (task: PetTask) => {
    ctx.data.me = { pet: { task } };
    return constructionOf(ctx, own);
  };
  expect(during(task({ plotId: 'p' }, 5000))).toEqual({ toLevel: 2, start: NOW - 1000, end: NOW + 5000 });
  expect(during(task({ plotId: 'other' }, 5000))).toBeNull();
  expect(during(task({}, -1))).toBeNull();
  own.id = '7';
  expect(during(task({ plotId: 7 }, 5000))).toMatchObject({ toLevel: 2 });
  own.building = { level: 1, state: 'building', toLevel: 3 };
  expect(during({ kind: 'walk' })).toEqual({ toLevel: 3, start: undefined, end: undefined });
});

test('the holder of a node is named in the language of the reader, in a colour however it is written', () => {
  const legion = { id: 'l1', name: { zh: '白象', th: 'ช้างเผือก' }, color: 'c04020' };
  const held = holderOf({ id: 'n', kind: 'tree', x: 0, y: 0, legion, stashFull: true });
  expect(held).toEqual({ name: '白象', flag: { color: 0xc04020, emblem: 'elephant' }, full: true });
  const owned = holderOf({ id: 'n', kind: 'tree', x: 0, y: 0, owner: { petName: 'มะลิ', color: 'gold' } });
  expect(owned).toMatchObject({ name: 'มะลิ', flag: { color: 0xe8c25a, emblem: 'plain' } });
});

test('every node answers taps with its id, whatever it looks like', () => {
  const kinds = ['gold_vein', 'dirt_pit', 'tree', 'berry_bush', 'wreck', 'fish_spot', 'sea_spot', 'beach_1', 'x'];
  const nodes = kinds.map((kind, i) => ({ id: kind, kind, x: 3 * i + 1, y: 5 }));
  const { chunk } = build({ nodes });
  const targets = chunk.group.children.filter((child) => tagsOf(child).node);
  expect(targets.map((target) => tagsOf(target).node)).toEqual(kinds);
  for (const [i, target] of targets.entries()) {
    const { min, max } = new Box3().setFromObject(target);
    expect(min.x < 3 * i + 1.5 && max.x > 3 * i + 1.5 && max.y > 0.1).toBe(true);
  }
  const trees = chunk.group.children.filter((child) => tagsOf(child).tree && !tagsOf(child).veg) as InstancedMesh[];
  expect(trees.map((mesh) => mesh.count)).toEqual([1]);
});

test('nothing grows around the own pet, in camps and gates, on roads or in their way', () => {
  const tile = (x: number) => (x === 16 ? 'R' : 'F');
  const districts = [{ id: 'legion', slots: [{ id: 'L01', x: 20, y: 18, w: 10, h: 10 }] }];
  const gates = [{ id: 'gate', x: 6, y: 24, w: 3, h: 1 }];
  const ctx = testContext(meadow(32, 32, { districts, gates }, tile), 'high');
  ctx.data.me = { pet: { pos: { x: 8, y: 8 } } };
  const { deco } = finish(buildChunk(ctx, 0, 0, ''));
  expect(deco.length).toBeGreaterThan(50);
  const tall = deco.filter(({ h }) => h > 1.5);
  expect(deco.filter(({ x, z }) => Math.abs(x - 8.5) < 2 && Math.abs(z - 8.5) < 2)).toEqual([]);
  expect(tall.filter(({ x }) => Math.abs(x - 16.5) < 1)).toEqual([]);
  expect(deco.filter(({ x, z }) => Math.abs(x - 25) < 5 && Math.abs(z - 23) < 5)).toEqual([]);
  // Guards and their braziers stand on both sides of a gate.
  expect(deco.filter(({ x, z }) => Math.abs(x - 7.5) < 3.5 && Math.abs(z - 24.5) < 2.5)).toEqual([]);
});

test('no pond reaches a plot or a street', () => {
  const ponds = (more: Record<string, unknown>, tile?: (x: number, y: number) => string) => {
    const ctx = testContext(meadow(128, 128, more, tile ?? (() => 'F')));
    return pondsOf({ ctx, city: ctx.data.city, x0: 0, y0: 0, x1: 128, y1: 128, tileAt: ctx.tileAt });
  };
  const wild = ponds({});
  expect(wild.length).toBeGreaterThan(3);
  const [{ x, y, r }] = wild as [(typeof wild)[0]];
  const beside = x + Math.ceil(r);
  const isThere = (some: typeof wild) => some.some((pond) => pond.x === x && pond.y === y);
  expect(isThere(ponds({ plots: [plot({ x: beside, y: y - 1 })] }))).toBe(false);
  expect(isThere(ponds({}, (tx) => (tx === beside ? 'R' : 'F')))).toBe(false);
  expect(isThere(ponds({ plots: [plot({ x: x + 6, y })] }))).toBe(true);
});

test('the banks of a river show from as far away as its land', () => {
  const { chunk } = build({}, (x) => (x > 9 && x < 13 ? 'w' : 'O'));
  const standing = partsOf(chunk).statics.filter((mesh) => !tagsOf(mesh).ground);
  const banks = standing.flatMap(({ geometry }) => cellsOf(geometry)).filter(({ box }) => box.min.y < -0.1);
  expect(banks).not.toEqual([]);
  // Nothing of them is left out, however far away they are.
  for (const { ends } of banks) expect(ends[0]).toBe(ends.at(-1));
});

test('the camera is stopped by houses and annexes, but not by fruit trees or gate passages', () => {
  const field = { id: 'f', x: 24, y: 4, w: 3, h: 3, ground: 'orchard', crop: { stage: 'ripe' } };
  const home = plot({ x: 4, y: 4, building: { level: 2 } });
  const yard = plot({
    id: 'q',
    x: 4,
    y: 20,
    w: 6,
    h: 6,
    building: { level: 0, annexes: [{ ...barracks, x: 6, y: 22 }] },
  });
  const tile = (_: number, y: number) => (y === 14 ? 'W' : 'g');
  const town = { fields: [field], plots: [home, yard], gates: [{ x: 15, y: 14, w: 2, h: 1 }] };
  const { ctx } = build(town, tile);
  const along = (x: number, y: number, z: number, dx: number, dz: number, reach = 10) =>
    castOcc(ctx, [x, y, z], [dx, 0, dz], reach);
  expect(along(1, 1, 5, 1, 0)).toBeCloseTo(3.6, 1);
  expect(along(1, 1, 23, 1, 0)).toBeCloseTo(5, 0);
  expect(along(20, 1.5, 5.5, 1, 0)).toBe(10);
  // The wall at z = 14 ends rays that come from outside it, below its top only.
  expect(along(28, 1, 10, 0, 1)).toBeCloseTo(4, 0);
  expect(along(28, 3.6, 10, 0, 1)).toBe(10);
  expect(along(28, 1, 14.5, 0, 1)).toBe(10);
  // The gatehouse stands above its passage.
  expect(along(16, 5, 10, 0, 1)).toBeCloseTo(3.2, 1);
  expect(along(16, 5, 14.5, 1, 0)).toBe(10);
});

test('a house that has just grown hides pets as it will when its chunk is built again', () => {
  const { ctx, chunk } = build({ plots: [plot({ facing: 'east', building: { level: 3 } })] });
  ctx.houseSeen.set('p', 2);
  const grown = finish(buildChunk(ctx, 0, 0, ''));
  const boxes = ({ occluders }: typeof chunk) =>
    Array.from({ length: occluders.length / 6 }, (_, i) =>
      occluders
        .slice(6 * i, 6 * i + 6)
        .map((at) => at.toFixed(3))
        .join(),
    ).sort();
  expect(boxes(chunk).length).toBeGreaterThan(0);
  expect(boxes(grown)).toEqual(boxes(chunk));
});

test('what is not drawn does not act', () => {
  const annexes = [barracks, { ...barracks, id: 'constructor' }];
  const { chunk, ctx } = build({ plots: [plot({ building: { level: 1, annexes } })] }, undefined, 'low');
  const targets = chunk.group.children.map(tagsOf).filter(({ annex }) => annex);
  expect(targets).toEqual([{ annex: { id: 'barracks', plotId: 'p' } }]);
  const heard = () => [...ctx.spots.keys()];
  expect(heard()).toEqual([]);
  for (const act of chunk.whenShown) act();
  expect(heard()).toEqual(['annex:p:barracks']);
  ctx.chunks.delete(chunk.key);
  disposeChunk(ctx, chunk);
  expect(heard()).toEqual([]);
});
