import { expect, test } from 'vitest';
import { tileHash } from '../core/random.ts';
import { type ChunkStore, holdsTiles, mergeChunks, renewCity, stampOf } from './chunks.ts';
import { adoptCity, parseCity } from './city.ts';
import { parseGrid } from './grid.ts';
import { pickTile } from './pick-tile.ts';
import { normField, normPlot, normStall } from './records.ts';

test('tile grids in every form of the server', () => {
  const grid = (tiles: unknown, legend?: unknown, width = 5, height = 2) => parseGrid(tiles, legend, width, height);
  expect(grid({ rows: ['12.3=#', '3g0W2w', '4x12'] }, undefined, 20)).toEqual(['............===#', 'gggww', 'xxxx12']);
  expect(grid('rle:3g2W')).toEqual(['gggWW', '']);
  expect(grid('abcdefg')).toEqual(['abcde', 'fg']);
  expect(grid(['3g', 'ab', null])).toEqual(['3g', 'ab', '']);
  expect(grid([])).toEqual(['ggggg', 'ggggg']);
  expect(
    grid([
      { type: 'road', x: -1, y: 1, w: 3, h: 9 },
      { type: 'lava', x: 1, y: 1 },
      { type: 'sea', x: 4, y: 0, w: 1e9 },
      { type: 'sea', x: 'two' },
    ]),
  ).toEqual(['ggggs', 'Rgggg']);
  for (const nothing of [undefined, null, 7, {}, { rows: 'ggg' }]) expect(grid(nothing)).toEqual([]);

  const legend = { x: 'road', y: 'lava', R: 'grass', p: 'pier', S: 'seapier', c: 'constructor', '🌳': 'forest' };
  expect(grid(['xyRpSc'], legend)).toEqual(['RygcpC'.toLowerCase().replace('r', 'R')]);
  expect(grid({ rows: ['2🌳x🌊', '2x'], legend }, { x: 'sea' })).toEqual(['FFR?', 'RR']);
});

test('a short text cannot ask for more tiles than the map has', () => {
  expect(parseGrid({ rows: ['400000000g'] }, undefined, 6, 1)).toEqual(['gggggg']);
  expect(parseGrid('rle:99999999999999999999g', undefined, 3, 2)).toEqual(['ggg', 'ggg']);
  expect(() => parseCity({ city: { iso3: 'THA', width: 1e9, height: 1e9, chunkSize: 32 } })).toThrow('width');
});

const summary = (more: object = {}) => ({ city: { iso3: 'THA', width: 64, height: 64, chunkSize: 32, ...more } });
const chunk = (cx: number, cy: number, more: object = {}) => ({ cx, cy, x0: cx * 32, y0: cy * 32, ...more });
const rows = Array<string>(32).fill('32x');

test('a summary gives a whole model, whatever it leaves out', () => {
  const blank = parseCity(summary());
  expect(blank).toMatchObject({ iso3: 'THA', theme: 'thai', chunked: true, plots: [], boats: [] });
  expect(blank.grid).toEqual(Array(64).fill(' '.repeat(64)));
  expect(parseCity(summary({ tiles: [] })).grid).toEqual(blank.grid);

  const city = parseCity({
    city: { iso3: 'THA', width: 9, height: 9, nodes: [{ id: 'n', x: 1, y: 1, kind: 'tree' }] },
    plots: [{ id: 1, x: 2, y: 2, w: 1e9 }, { id: 'nowhere' }, null, { id: 'far', x: Number.POSITIVE_INFINITY, y: 0 }],
  });
  expect(city).toMatchObject({ chunked: false, grid: [], nodes: [{ id: 'n' }] });
  expect(city.plots).toEqual([{ id: '1', sentId: 1, x: 2, y: 2, w: 9, h: 1, building: null }]);
  expect(parseCity(null)).toMatchObject({ iso3: '', width: 0, grid: [] });
  expect(() => parseCity({ ...summary(), plots: 'none' })).toThrow('plots');

  const prepared = { ...parseCity(summary()), baseNodes: [{ id: 'wreck', x: 1, y: 1, kind: 'wreck' }] };
  expect([prepared, city].map(adoptCity)).toEqual([prepared, city]);
  expect(adoptCity({ iso3: 'THA' })).toMatchObject({ officials: [], nodes: [], grid: [], ver: { '*': 0 } });
});

test('plots, fields and stalls', () => {
  expect(
    [{ state: 'ready' }, { state: 'building' }, undefined].map((building) => normPlot({ building }).building),
  ).toEqual([{ state: 'done' }, { state: 'building' }, null]);
  const lease = {
    owner: { key: 'k', petName: 'Mali' },
    seedId: 'rice',
    growth: 30,
    growMinutes: 120,
    thirsty: true,
  };
  expect(normField({ lease })).toMatchObject({
    lessee: { key: 'k' },
    crop: { seedId: 'rice', growth: 0.25, watered: false },
  });
  expect(normField({ lease: { ...lease, growMinutes: 0 } }).crop).toMatchObject({ growth: 30 });
  expect(normField({ lease: null })).toMatchObject({ lessee: null, crop: null });
  expect(normField({ id: 'f' })).toEqual({ id: 'f' });
  expect([{ owner: { key: 'k' } }, { owner: 'k' }, {}].map((stall) => normStall(stall).owner)).toEqual([
    { key: 'k' },
    null,
    null,
  ]);
});

test('chunks bring tiles and contents, and only changes count', () => {
  const store: ChunkStore = new Map();
  const empty = parseCity(summary({ legend: { x: 'road' } }));
  const plots = [{ id: 'p', x: 33, y: 1, w: 4, h: 4 }];
  const first = mergeChunks(empty, [chunk(1, 0, { rows, tilesHash: 'a', plots })], store);
  expect(empty.grid[0]).toBe(' '.repeat(64));
  expect(first.grid.slice(31, 33)).toEqual([' '.repeat(32) + 'R'.repeat(32), ' '.repeat(64)]);
  expect([first.ver['1,0'], first.plots.length, holdsTiles(first, 1, 0), holdsTiles(first, 0, 1)]).toEqual([
    1,
    1,
    true,
    false,
  ]);

  expect(mergeChunks(first, [chunk(1, 0, { plots }), chunk(1, 0, { plots, tilesHash: 'a' })], store)).toBe(first);
  const again = mergeChunks(first, [chunk(1, 0, { rows, plots })], store);
  expect(again.ver['1,0']).toBe(2);

  const stale = mergeChunks(again, [chunk(1, 0, { plots, tilesHash: 'b' })], store);
  expect([stale.ver['1,0'], store.get('1,0')?.hasTiles]).toEqual([3, false]);
  mergeChunks(stale, [chunk(1, 0, { rows, plots, tilesHash: 'b' })], store);
  expect(store.get('1,0')?.hasTiles).toBe(true);

  const two = mergeChunks(stale, [chunk(0, 0, { nodes: [{ id: 'n', x: 1, y: 1 }] }), chunk(1, 0, { rows })], store);
  expect([two.plots, two.nodes.map(({ id }) => id)]).toEqual([[], ['n']]);
  store.delete('0,0');
  const dropped = mergeChunks(two, [], store);
  expect([dropped.nodes, dropped.ver]).toEqual([[], two.ver]);
});

test('where tiles change near a border, what stands beyond it is built anew', () => {
  const store: ChunkStore = new Map();
  const chunk = (cx: number, cy: number, row = '32g') => ({ cx, cy, tilesHash: row, rows: Array(32).fill(row) });
  const summary = { city: { iso3: 'THA', width: 96, height: 96, chunkSize: 32 } };
  const all = [0, 1, 2].flatMap((cy) => [0, 1, 2].map((cx) => chunk(cx, cy)));
  const city = mergeChunks(parseCity(summary), all, store);
  const stamps = (of: typeof city) => [0, 32, 64].map((x) => stampOf(of, { x0: x, y0: 40, x1: x, y1: 40 }));
  const [left, middle, right] = stamps(city);
  expect(left).toBe(middle);
  const changed = mergeChunks(city, [chunk(0, 1, '30g2W')], store);
  expect(stamps(changed)[0]).not.toBe(left);
  expect(stamps(changed)[1]).not.toBe(middle);
  expect(stamps(changed)[2]).toBe(right);
  // What only arrives is looked for by those who missed it.
  const late = mergeChunks(parseCity(summary), all.slice(0, 4), new Map());
  expect(stamps(mergeChunks(late, all.slice(4), store))[0]).toBe(stamps(late)[0]);
});

test('what lies across a border is built anew on both sides, as far as one sees a change there', () => {
  const store: ChunkStore = new Map();
  const rows = Array(32).fill('32g');
  const plot = { id: 'p', x: 30, y: 10, w: 4, h: 4 };
  const inland = { id: 'q', x: 10, y: 10, w: 4, h: 4 };
  let city = parseCity({ city: { iso3: 'THA', width: 96, height: 32, chunkSize: 32 } });
  /** The chunks that a record of the first one has built again. */
  const tell = (...plots: object[]) => {
    const before = city.ver;
    city = mergeChunks(city, [{ cx: 0, cy: 0, plots }], store);
    return Object.keys(city.ver).filter((key) => city.ver[key] !== before[key]);
  };
  city = mergeChunks(
    city,
    [0, 1, 2].map((cx) => ({ cx, cy: 0, rows, plots: cx ? [] : [plot, inland] })),
    store,
  );
  const owner = { key: 'o' };
  expect(tell({ ...plot, owner }, inland)).toEqual(['0,0', '1,0']);
  expect(tell({ ...plot, owner, name: 'Lotus' }, inland)).toEqual(['0,0']);
  const beside = { ...plot, x: 27 };
  expect(tell({ ...beside, owner }, { ...inland, owner })).toEqual(['0,0', '1,0']);
  expect(tell({ ...beside, owner: null }, inland)).toEqual(['0,0']);
  // Its windows shine on the ground around.
  expect(tell({ ...beside, building: { level: 1 } }, { ...inland, building: { level: 1 } })).toEqual(['0,0', '1,0']);
  expect(tell(inland)).toEqual(['0,0', '1,0']);
  expect(tell()).toEqual(['0,0']);
  // One comes back from far away: meanwhile its neighbour may have been built without it.
  store.delete('0,0');
  expect(tell(plot)).toEqual(['0,0', '1,0']);
});

test('in a city that came whole, both sides of a border are built anew, too', () => {
  const tiles = Array.from({ length: 32 }, () => 'g'.repeat(64));
  const plot = { id: 'p', x: 30, y: 10, w: 4, h: 4 };
  const city = parseCity({ city: { iso3: 'THA', width: 64, height: 32, tiles }, plots: [plot] });
  const store: ChunkStore = new Map();
  const tell = (before: typeof city, owner: object | null) =>
    mergeChunks(before, [{ cx: 0, cy: 0, plots: [{ ...plot, owner }] }], store);
  const sold = tell(city, { key: 'o' });
  expect(sold.ver).toMatchObject({ '0,0': 1, '1,0': 1 });
  expect(tell(sold, null).ver).toMatchObject({ '0,0': 2, '1,0': 2 });
});

test('rows off the map are skipped, and an unreadable batch changes nothing', () => {
  const store: ChunkStore = new Map();
  const city = parseCity(summary());
  const odd = mergeChunks(
    city,
    [{ cx: 1, cy: 1, x0: 60, y0: 62, rows: ['9g', '2g', '9g'] }, chunk(9, 0, { rows }), chunk(-1, 0, { rows })],
    store,
  );
  expect(odd.grid.slice(61)).toEqual([' '.repeat(64), `${' '.repeat(60)}gggg`, `${' '.repeat(60)}gg  `]);
  store.clear();
  for (const bad of [chunk(0, 0, { plots: 'none' }), null, { rows }])
    expect(() => mergeChunks(city, [chunk(1, 1, { rows }), bad], store)).toThrow();
  expect(store.size).toBe(0);
});

test('a repeated summary loses nothing', () => {
  const store: ChunkStore = new Map();
  const streamed = mergeChunks(parseCity(summary()), [chunk(0, 0, { rows, stalls: [{ id: 's', x: 1, y: 1 }] })], store);
  const renewed = renewCity(streamed, parseCity({ ...summary(), boats: [{ id: 'b' }] }), store);
  expect(renewed).toMatchObject({
    grid: streamed.grid,
    stalls: [{ id: 's' }],
    boats: [{ id: 'b' }],
    ver: { '0,0': 1 },
  });

  // A city that came whole has its contents from nowhere else.
  const plots = [
    { id: 'old', x: 1, y: 1 },
    { id: 'east', x: 40, y: 1 },
  ];
  const whole = () => parseCity({ ...summary({ tiles: ['gR'] }), plots });
  const kept = renewCity(whole(), whole(), new Map());
  expect([kept.grid, kept.plots.map(({ id }) => id)]).toEqual([['gR'], ['old', 'east']]);
  const merged = mergeChunks(kept, [chunk(0, 0, { plots: [{ id: 'new', x: 2, y: 2 }] })], new Map());
  expect(merged.plots.map(({ id }) => id)).toEqual(['east', 'new']);
});

test('a tap finds the smallest thing at its point, by the id that was sent', () => {
  const city = parseCity({
    city: { iso3: 'THA', width: 20, height: 20 },
    teleports: [{ id: 'gateway', x: 3, y: 3 }],
    plots: [{ id: 8, x: 2, y: 2, w: 6, h: 6 }],
    fields: [{ id: 'rice', x: 10, y: 0, w: 2, h: 2 }],
    stalls: [{ id: 'tea', x: 7, y: 7 }],
    officials: [
      { id: 'bazaar', kind: 'market', x: 0, y: 0, w: 20, h: 10 },
      { id: 'arch', kind: 'gate', x: 0, y: 12, w: 20, h: 2 },
    ],
  });
  const at = (x: number, y: number) => {
    const pick = pickTile(city, x, y);
    return pick && ('id' in pick ? pick.id : pick.tile);
  };
  expect([at(4.3, 3.5), at(5.5, 5.5), at(7.1, 7.9), at(11.9, 0), at(15, 5), at(5, 12.5)]).toEqual([
    'gateway',
    8,
    'tea',
    'rice',
    'bazaar',
    'g',
  ]);
  expect([at(-0.1, 3), at(20, 3), at(Number.NaN, 3)]).toEqual([null, null, null]);
});

/** How many times the other work's time some work takes. Both run in turn, so that they meet the same machine. */
function ratio(work: () => void, other: () => void): number {
  // The fastest of several runs: the others waited for somebody else.
  const least = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let run = 0; run < 40; run++)
    for (const [i, act] of [work, other].entries()) {
      const start = performance.now();
      for (let times = 0; times < 3; times++) act();
      least[i] = Math.min(least[i]!, performance.now() - start);
    }
  return least[0]! / least[1]!;
}

// A busy machine can spoil one comparison, but not all of them.
test('reading the largest city costs less than three times what its JSON does', { retry: 4 }, () => {
  const [width, height] = [608, 728];
  const things = (count: number, more: object) =>
    Array.from({ length: count }, (_, i) => ({
      id: `t${i}`,
      x: (i * 37) % width,
      y: (i * 91) % height,
      w: 4,
      h: 5,
      ...more,
    }));
  const row = (y: number) => {
    let runs = '';
    for (let x = 0; x < width; ) {
      const run = 1 + Math.floor(tileHash(x, y) * 20);
      runs += `${run}${'gFRWcswmPf'[Math.floor(tileHash(x, y, 1) * 10)]}`;
      x += run;
    }
    return runs;
  };
  const lists = {
    plots: things(1500, {
      facing: 'south',
      building: { level: 3, state: 'ready' },
      owner: { key: 'k', petName: 'Mali' },
    }),
    fields: things(400, {
      lease: { owner: { key: 'k', petName: 'Mali' }, seedId: 'rice', growth: 20, growMinutes: 60 },
    }),
    nodes: things(800, { kind: 'tree' }),
  };
  const legend = { g: 'grass', F: 'forest', R: 'road', W: 'wall', x: 'sea' };
  const city = { iso3: 'THA', name: 'Bangkok', width, height, legend };
  for (const form of [{ chunkSize: 32 }, { tiles: { rows: Array.from({ length: height }, (_, y) => row(y)) } }]) {
    const json = JSON.stringify({ city: { ...city, ...form }, ...lists });
    const parsed = JSON.parse(json);
    const cost = ratio(
      () => parseCity(parsed),
      () => JSON.parse(json),
    );
    expect(cost).toBeLessThan(3);
  }
});
