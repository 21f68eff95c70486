import type { Mesh } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GK } from '../../../art/env/ground-kinds.ts';
import { tagsOf } from '../../../model/chunk-site.ts';
import { mergeChunks } from '../../../model/chunks.ts';
import { parseCity } from '../../../model/city.ts';
import type { CityModel } from '../../../model/types.ts';
import { settle as clear } from '../clearings.ts';
import type { CityContext } from '../context.ts';
import { playEffects } from '../steps.ts';
import { meadow, testContext } from '../test-context.ts';
import { pet } from '../test-scene.ts';
import { renewSites } from './construction.ts';
import { createStreaming, type Streaming } from './streaming.ts';

const MIDDLE = 3.5 * 32;

/** Every look at the clock takes half a millisecond: four make a frame's budget, give or take. */
let now = 0;
beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 0.5));
});
afterEach(() => {
  vi.restoreAllMocks();
});

function settle(streaming: Streaming, x = MIDDLE, z = MIDDLE): void {
  for (let frame = 0; frame < 3000; frame++) {
    streaming.update(x, z);
    if (streaming.settled()) return;
  }
  throw new Error('The chunks are never finished.');
}

/** A town of which there is a picture. */
const drawnTown = (...given: Parameters<typeof testContext>) => Object.assign(testContext(...given), { drawn: true });

const keys = (ctx: CityContext) => [...ctx.chunks.keys()];
const drawn = (ctx: CityContext) => ctx.scene.children.filter(({ name }) => name.startsWith('chunk ')).length;

test('the chunk under the camera stands at once, the others follow nearest first and leave two by two', () => {
  const ctx = testContext(meadow(7 * 32, 7 * 32));
  const streaming = createStreaming(ctx);
  streaming.update(MIDDLE, MIDDLE);
  expect(keys(ctx)).toEqual(['3,3']);
  settle(streaming);
  expect(ctx.chunks.size).toBe(25);
  const far = keys(ctx).map((key) => {
    const [cx, cy] = key.split(',').map(Number);
    return Math.hypot(cx! - 3, cy! - 3);
  });
  expect(far).toEqual([...far].sort((a, b) => a - b));

  const gone = () => [...ctx.chunks.values()].filter(({ cx }) => cx === 1);
  streaming.update(MIDDLE + 32, MIDDLE);
  expect(gone().map(({ wanted }) => wanted)).toEqual([false, false, false]);
  streaming.update(MIDDLE + 32, MIDDLE);
  expect(gone()).toHaveLength(1);
  settle(streaming, MIDDLE + 32);
  expect([ctx.chunks.size, drawn(ctx)]).toEqual([25, 25]);
  streaming.dispose();
  expect([ctx.chunks.size, drawn(ctx)]).toEqual([0, 0]);
});

test('the ground around the camera is built in a hurry, what lies farther away at leisure', () => {
  const ctx = testContext(meadow(5 * 32, 5 * 32));
  const streaming = createStreaming(ctx);
  const framesUntil = (count: number) => {
    let frames = 0;
    for (; ctx.chunks.size < count; frames++) streaming.update(80, 80);
    return frames;
  };
  // The first of the nine stands at once: eight chunks, then sixteen.
  const [near, far] = [framesUntil(9), framesUntil(25)];
  expect(far).toBeGreaterThan(5 * near);
  streaming.dispose();
});

test('a changed chunk stays drawn until its successor is finished', () => {
  const ctx = drawnTown(meadow(96, 96));
  const streaming = createStreaming(ctx);
  settle(streaming, 48, 48);
  const before = ctx.chunks.get('1,1');
  ctx.data.city.ver['1,1'] = 1;
  let frames = 0;
  while (ctx.chunks.get('1,1') === before) {
    expect(drawn(ctx)).toBe(25);
    ctx.tick++;
    streaming.update(48, 48);
    frames++;
  }
  expect(frames).toBeGreaterThan(1);
  expect([drawn(ctx), before!.group.parent]).toEqual([25, null]);
  streaming.dispose();
});

test('a chunk is built again when the neighbour it missed has arrived', () => {
  const half = (east: string): CityModel => meadow(64, 32, {}, (x) => (x < 32 ? 's' : east));
  const ctx = drawnTown(half(' '));
  const streaming = createStreaming(ctx);
  settle(streaming, 16, 16);
  const shores = () => ctx.chunks.get('0,0')!.group.children.filter((child) => tagsOf(child).merged).length;
  expect(shores()).toBe(0);
  ctx.data.city = half('g');
  settle(streaming, 16, 16);
  expect(shores()).toBe(1);
  streaming.dispose();
});

test('a field is ripe when its time has come, with no word from the host', () => {
  const readyAt = new Date(testContext(meadow(32, 32)).now + 60_000).toISOString();
  const field = { id: 'f', x: 4, y: 4, w: 3, h: 3, ground: 'dry', crop: { seedId: 'rice_seed', readyAt } };
  const ctx = drawnTown(meadow(32, 32, { fields: [field] }));
  const streaming = createStreaming(ctx);
  settle(streaming, 16, 16);
  const green = ctx.chunks.get('0,0');
  settle(streaming, 16, 16);
  expect(ctx.chunks.get('0,0')).toBe(green);
  ctx.now += 60_000;
  settle(streaming, 16, 16);
  const ripe = ctx.chunks.get('0,0');
  expect([ripe === green, ripe!.renewAt]).toEqual([false, Number.POSITIVE_INFINITY]);
  streaming.dispose();
});

test.each([16, 32, 64])('a town is the same in chunks of %s tiles', (chunkSize) => {
  const done: unknown[] = [];
  const summary = { city: { iso3: 'THA', width: 128, height: 128, chunkSize } };
  const ctx = testContext(parseCity(summary), 'low', {
    onHouseDone: ({ plotId, level }) => done.push([plotId, level]),
  });
  const store = new Map();
  const tell = (level: number, x: number, y: number, rows?: string[]) => {
    const [cx, cy] = [Math.floor(x / chunkSize), Math.floor(y / chunkSize)];
    const plot = { id: 'home', x: 70, y: 50, w: 4, h: 4, owner: { key: 'me' }, building: { level } };
    const isHere = Math.floor(plot.x / chunkSize) === cx && Math.floor(plot.y / chunkSize) === cy;
    ctx.data.city = mergeChunks(ctx.data.city, [{ cx, cy, rows, plots: isHere ? [plot] : [] }], store);
  };
  const streaming = createStreaming(ctx);
  // What the summary tells of would stand in the air.
  settle(streaming, 64, 64);
  expect(keys(ctx)).toEqual([]);
  // The last of the server's chunks comes when everything else has been built.
  const rows = Array.from({ length: chunkSize }, () => `${chunkSize}g`);
  for (let y = 0; y < 128; y += chunkSize)
    for (let x = 0; x < 128; x += chunkSize) if (x + y < 256 - 2 * chunkSize) tell(1, x, y, rows);
  settle(streaming, 64, 64);
  tell(1, 127, 127, rows);
  settle(streaming, 64, 64);
  const tiles = [...ctx.chunks.values()].map(({ group }) => {
    const ground = group.children.find((child) => tagsOf(child).ground) as Mesh | undefined;
    return (ground?.geometry.index?.count ?? 0) / 6;
  });
  expect(tiles).toEqual(Array(9).fill(32 * 32));
  ctx.drawn = true;
  tell(2, 70, 50);
  settle(streaming, 64, 64);
  expect(done).toEqual([['home', 2]]);
  streaming.dispose();
});

test('a building site of which only the builder tells is seen by those who are there', () => {
  const plot = { id: 'home', x: 10, y: 10, w: 4, h: 4, owner: { key: 'friend' }, building: { level: 1 } };
  const ctx = drawnTown(meadow(32, 32, { plots: [plot] }));
  const streaming = createStreaming(ctx);
  const sites = () => {
    renewSites(ctx);
    settle(streaming, 16, 16);
    return ctx.chunks.get('0,0')!.sites;
  };
  expect(sites()).toEqual([]);
  const endsAt = new Date(ctx.now + 60_000).toISOString();
  ctx.data.others = [pet('friend', 9, 9, { task: { kind: 'build', endsAt, detail: { plotId: 'home', level: 2 } } })];
  expect(sites()).toEqual(['home']);
  const chunk = ctx.chunks.get('0,0');
  sites();
  expect(ctx.chunks.get('0,0')).toBe(chunk);
  streaming.dispose();
});

test('a failing step is reported once and leaves the rest of the chunk standing', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const errors: string[] = [];
  const ctx = drawnTown(meadow(64, 32), 'medium', { onError: (code) => errors.push(code) });
  ctx.layers.env.tiles = () => {
    throw new Error('no ground');
  };
  const streaming = createStreaming(ctx);
  settle(streaming, 16, 16);
  expect(errors).toEqual(['LAYER_FAILED:chunk ground']);
  expect([...ctx.chunks.values()].every(({ group }) => group.children.some((child) => tagsOf(child).veg))).toBe(true);
  streaming.dispose();
});

test('a house that has grown is celebrated once, whatever happens to its chunk on the way', () => {
  const town = (level: number, version: number): CityModel => {
    const plot = {
      id: 'p',
      x: 10,
      y: 10,
      w: 4,
      h: 4,
      owner: { key: 'me', petName: 'Lek' },
      building: { level },
      mine: true,
    };
    const city = meadow(32, 32, { plots: [plot] });
    city.ver = { '0,0': version };
    return city;
  };
  const done: unknown[] = [];
  const sounds: string[] = [];
  const ctx = testContext(town(1, 1), 'medium', {
    onHouseDone: (report) => done.push(report),
    onSound: (name) => sounds.push(name),
  });
  ctx.drawn = true;
  const streaming = createStreaming(ctx);
  settle(streaming, 16, 16);
  expect(done).toEqual([]);
  ctx.data.city = town(2, 2);
  for (let frame = 0; frame < 5; frame++) streaming.update(16, 16);
  // Its data changes again while it is being built: the first attempt is given up.
  ctx.data.city = town(2, 3);
  settle(streaming, 16, 16);
  ctx.data.city = town(2, 4);
  settle(streaming, 16, 16);
  expect(done).toEqual([{ plotId: 'p', level: 2, name: 'Lek', mine: true }]);
  expect(sounds).toEqual(['build_done']);
  streaming.dispose();
});

test('a finished house is told of once it can be seen, however often the town is built until then', () => {
  const done: unknown[] = [];
  const houses = new Map([['p', 1]]);
  const plots = [{ id: 'p', x: 10, y: 10, w: 4, h: 4, owner: { key: 'me' }, building: { level: 2 } }];
  let isCovered = true;
  /** Another language or quality opens the scene anew, also under the door's card. */
  const open = () => {
    const options = { houses, isCovered: () => isCovered, onHouseDone: () => done.push('house') };
    const ctx = drawnTown(meadow(32, 32, { plots }), 'medium', options);
    const streaming = createStreaming(ctx);
    settle(streaming, 16, 16);
    ctx.data.city = { ...ctx.data.city, ver: { '0,0': 2 } };
    settle(streaming, 16, 16);
    return { ctx, streaming };
  };
  open().streaming.dispose();
  const { ctx, streaming } = open();
  playEffects(ctx, 0.1);
  expect(done).toEqual([]);
  isCovered = false;
  for (let i = 0; i < 20; i++) playEffects(ctx, 0.1);
  expect(done).toEqual(['house']);
  const risen = ctx.chunks.get('0,0')!.group.children.find((child) => child.scale.y !== 1);
  expect(risen).toBeUndefined();
  streaming.dispose();
  open().streaming.dispose();
  expect(done).toEqual(['house']);
});

test('the surroundings of a far column are built in quiet frames and kept', () => {
  const ctx = drawnTown(meadow(12 * 32, 96));
  ctx.layers.marches.leaderPos = () => ({ x: 10.5 * 32, z: 48 }) as ReturnType<typeof ctx.layers.marches.leaderPos>;
  const streaming = createStreaming(ctx);
  settle(streaming, 48, 48);
  for (let frame = 0; frame < 2000; frame++) {
    ctx.heavy.open();
    streaming.update(48, 48);
  }
  expect(keys(ctx).filter((key) => Number(key.split(',')[0]) > 8)).toHaveLength(9);
  streaming.dispose();
});

test('only new camps have the plants around them cleared', () => {
  const ctx = drawnTown(meadow(96, 96));
  const { ver } = ctx.data.city;
  const streaming = createStreaming(ctx);
  const plantsNear = (x: number, z: number) =>
    [...ctx.chunks.values()].flatMap(({ deco }) => deco).filter((d) => Math.hypot(d.x - x, d.z - z) < 4).length;
  ctx.data.city.grid = ctx.data.city.grid.map((row) => row.replaceAll('g', 'F'));
  settle(streaming, 48, 48);
  expect(plantsNear(32, 32)).toBeGreaterThan(2);
  const { marches } = ctx.layers;
  const camp = (...places: number[]) =>
    clear(ctx, marches, () => {
      marches.clearings = () => places.map((at) => ({ x: at, y: at, r: 4 }));
    });
  camp(32, 80);
  expect(Object.keys(ver).sort()).toEqual(['*', '0,0', '0,1', '1,0', '1,1', '2,2']);
  camp(80, 32);
  expect(ver['1,1']).toBe(1);
  settle(streaming, 48, 48);
  expect(plantsNear(32, 32)).toBe(0);
  streaming.dispose();
});

test.each([
  ['beside the picture', 48, false],
  ['from afar', 16, true],
])('where a camp has gone the forest returns, but not before one’s eyes: %s', (_, at, visible) => {
  const ctx = drawnTown(meadow(96, 96, {}, () => 'F'));
  const streaming = createStreaming(ctx);
  const { marches } = ctx.layers;
  const camps = (first: number, second?: number, room = 4) =>
    clear(ctx, marches, () => {
      const camp = (at: number, r: number) => ({ x: at, y: at, r });
      marches.clearings = () => [camp(first, 4), ...(second ? [camp(second, room)] : [])];
    });
  /** Which chunks are built again, and how much grows where the second camp stands. */
  const look = (from = 48) => {
    const before = new Map(ctx.chunks);
    settle(streaming, from, from);
    const plants = [...ctx.chunks.values()]
      .flatMap(({ deco }) => deco)
      .filter(({ x, z }) => Math.hypot(x - 80, z - 80) < 4);
    const rebuilt = keys(ctx).filter((key) => before.has(key) && ctx.chunks.get(key) !== before.get(key));
    return [rebuilt, plants.length > 2];
  };
  camps(16, 80);
  look();
  // Its tents leave before it.
  camps(16, 80, 2);
  expect(look()).toEqual([[], false]);
  camps(16);
  expect(look()).toEqual([[], false]);
  for (const chunk of ctx.chunks.values()) chunk.group.visible = visible;
  expect(look(at)).toEqual([['2,2'], true]);
  expect(look(at)).toEqual([[], true]);
  // A smaller one at the same place, told of twice.
  for (let i = 0; i < 2; i++) camps(16, 16, 2);
  expect(look(at)).toEqual([[], true]);
  streaming.dispose();
});

test('ground that has not arrived takes no part in the bounds', () => {
  const ctx = drawnTown(meadow(96, 64, {}, (x) => (x < 66 ? ' ' : 'g')));
  const streaming = createStreaming(ctx);
  settle(streaming, 70, 40);
  const ground = ctx.chunks.get('2,1')!.group.children.find((child) => tagsOf(child).ground) as Mesh;
  ground.geometry.computeBoundingBox();
  const { min, max } = ground.geometry.boundingBox!;
  expect([min.x, max.x, min.z, max.z]).toEqual([66, 96, 32, 64]);
  streaming.dispose();
});

test('the first picture does not wait for the land outside the map', () => {
  const ctx = testContext(meadow(32, 32));
  const streaming = createStreaming(ctx);
  for (let frame = 0; frame < 100; frame++) streaming.update(16, 16);
  expect([keys(ctx), streaming.bare(), streaming.settled()]).toEqual([['0,0'], false, false]);
  ctx.drawn = true;
  streaming.update(16, 16);
  expect(streaming.bare()).toBe(false);
  settle(streaming, 16, 16);
  expect(ctx.chunks.size).toBe(25);
  streaming.dispose();
});

test('outside the map the land goes on as it is at the edge, and nobody can tap it', () => {
  const ctx = drawnTown(
    meadow(40, 32, {}, (_, y) => (y < 8 ? 's' : 'F')),
    'low',
  );
  const streaming = createStreaming(ctx);
  settle(streaming, 36, 16);
  expect(keys(ctx).sort()).toEqual(['0,-1', '0,0', '0,1', '1,-1', '1,0', '1,1', '2,-1', '2,0', '2,1']);
  const kindsOf = (key: string) => {
    const { group } = ctx.chunks.get(key)!;
    const { aKind } = (group.children.find((child) => tagsOf(child).ground) as Mesh).geometry.attributes;
    return { tiles: aKind!.count / 4, wet: aKind!.array.filter((kind) => (kind & 15) === GK.water).length / 4 };
  };
  expect([kindsOf('1,-1'), kindsOf('1,1')]).toEqual([
    { tiles: 1024, wet: 1024 },
    { tiles: 1024, wet: 0 },
  ]);
  // The server's last chunk ends with the map, the town's own does not.
  expect(kindsOf('1,0').tiles).toBe(1024);
  const places = [...ctx.chunks.values()].flatMap(({ deco }) => deco);
  expect(places.length).toBeGreaterThan(0);
  expect(places.filter(({ x, z }) => x > 40 || z > 32)).toEqual([]);
  streaming.dispose();
});

test('a neighbour’s site that is told of while its chunk is built stands there', () => {
  const plots = Array.from({ length: 9 }, (_, i) => ({
    id: `p${i}`,
    x: 2 + 5 * (i % 3),
    y: 2 + 5 * Math.floor(i / 3),
    w: 4,
    h: 4,
    owner: { key: `o${i}` },
    building: { level: 1 },
  }));
  const missing: number[] = [];
  for (let told = 0; told < 8; told++) {
    const ctx = testContext(meadow(32, 32, { plots }), 'low');
    const streaming = createStreaming(ctx);
    for (let frame = 0; frame < 200; frame++) {
      ctx.tick++;
      if (frame === told) {
        const endsAt = new Date(ctx.now + 3_600_000).toISOString();
        ctx.data.others = [pet('o0', 3, 8, { task: { kind: 'build', detail: { plotId: 'p0' }, endsAt } })];
        renewSites(ctx);
      }
      streaming.update(16, 16);
    }
    if (!ctx.chunks.get('0,0')?.sites.includes('p0')) missing.push(told);
    streaming.dispose();
  }
  expect(missing).toEqual([]);
});
