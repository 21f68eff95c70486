import { beforeEach, expect, test } from 'vitest';
import { drawNothing } from '../core/test-drawing.ts';
import type { CameraView } from '../scenes/city/api.ts';
import { freshViews, pass, view } from './test-view.ts';

drawNothing();

beforeEach(() => localStorage.clear());
freshViews({ real: true });

const port = { x: 600, y: 320, pier: { x0: 589, y0: 319, x1: 613, y1: 321 }, berths: [] };

/** A chart of open water around one island, which lies under the fog. */
function sailOut(more: object = {}): void {
  const sea = { city: 'THA', scene: 'THA~sea', width: 640, height: 640, chunkSize: 32, tilesHash: 'k9' };
  view.quil.init({ myKey: 'p1', debugTools: true });
  view.quil.sea({ sea, port, ...more });
}

interface SeaState {
  camera: CameraView;
  fog: unknown;
  chunks: number;
  settled: boolean;
}
function seaState(): SeaState {
  view.quil.debug();
  return view.take('debug').at(-1)!.state.sea as SeaState;
}

const rows = Array.from({ length: 32 }, () => '32D');

/** Answers what the chart asks for, as a host would. */
function answer(): string[] {
  const asked = view.take('needChunks').map(({ x0, y0, x1, y1 }) => ({ x0, y0, x1, y1 }));
  for (const { x0, y0, x1, y1 } of asked) {
    const chunks = [];
    for (let y = y0; y <= y1; y += 32) for (let x = x0; x <= x1; x += 32) chunks.push({ x0: x, y0: y, rows });
    view.quil.chunks({ scene: 'THA~sea', chunks });
  }
  return asked.map(({ x0, y0, x1, y1 }) => [x0, y0, x1, y1].join());
}

test('a chart without tiles asks for those around the port first, and complains once', async () => {
  const { take } = view;
  sailOut();
  await pass(100);
  const first = take('needChunks');
  expect(first.map(({ x0, y0, x1, y1 }) => [x0, y0, x1, y1])).toEqual([
    [512, 256, 639, 383],
    [512, 384, 639, 511],
    [512, 128, 639, 255],
    [384, 256, 511, 383],
  ]);
  expect(first[0]).toMatchObject({ tiles: true, iso3: 'THA~sea', sea: true });
  expect(seaState().fog).toEqual({ lit: 34, total: 1600, off: false });
  await pass(9000);
  // Each block was asked for once by now.
  expect(take('needChunks')).toHaveLength(21);
  await pass(15_000);
  expect(take('error').map(({ code }) => code)).toEqual(['SEA_NO_CHUNKS']);
});

test('a call in the middle of a slow start is no complaint, and a chart with a hole is not kept', async () => {
  const { quil, take } = view;
  sailOut();
  await pass(2000);
  quil.pause();
  await pass(60_000);
  quil.resume();
  await pass(2000);
  expect(take('error')).toEqual([]);
  const chunks: object[] = Array.from({ length: 399 }, (_, i) => ({ cx: i % 20, cy: Math.floor(i / 20), rows }));
  const broken = { cx: 19, cy: 19, rows: ['32D', null, '9'] };
  quil.chunks({ scene: 'THA~sea', chunks: [broken, ...chunks.reverse()] });
  await pass(2000);
  expect(seaState().chunks).toBe(400);
  expect(Object.keys(localStorage)).not.toContain('quil-sea-chunks:THA:k9');
});

test('a whole chart is kept for the next visit, and what was explored too', async () => {
  localStorage.setItem('quil-sea-chunks:THA:old', '[]');
  sailOut();
  const asked: string[] = [];
  for (let step = 0; step < 9; step++) {
    await pass(450);
    asked.push(...answer());
  }
  expect(new Set(asked).size).toBe(25);
  expect(asked).toHaveLength(25);
  view.quil.me({ pet: { key: 'p1', pos: { scene: 'THA~sea', x: 300, y: 300 } } });
  await pass(2000);
  expect(seaState()).toMatchObject({ chunks: 400, settled: true, fog: { lit: 34 + 21 } });
  expect(Object.keys(localStorage)).toContain('quil-sea-chunks:THA:k9');
  expect(Object.keys(localStorage)).not.toContain('quil-sea-chunks:THA:old');

  view.quil.sea(null);
  view.quil.dispose();
  const saved = localStorage.getItem('quil-sea-fog:THA:p1')!;
  expect([saved.length, saved.split('1').length - 1]).toEqual([1600, 55]);
});

test('the next visit starts from what was kept', async () => {
  const kept = [];
  for (let y = 0; y < 640; y += 32) for (let x = 0; x < 640; x += 32) kept.push({ x0: x, y0: y, rows });
  localStorage.setItem('quil-sea-chunks:THA:k9', JSON.stringify(kept));
  localStorage.setItem('quil-sea-fog:THA:p1', '1'.padEnd(1600, '0'));
  sailOut();
  await pass(13_000);
  expect(seaState()).toMatchObject({ chunks: 400, fog: { lit: 35 } });
  expect(view.take('needChunks')).toEqual([]);
  expect(view.take('error')).toEqual([]);
});

test('a chart that was kept in other chunks is asked for anew', async () => {
  const kept = [];
  for (let y = 0; y < 640; y += 16) for (let x = 0; x < 640; x += 16) kept.push({ x0: x, y0: y, rows: ['16D'] });
  localStorage.setItem('quil-sea-chunks:THA:k9', JSON.stringify(kept));
  sailOut();
  await pass(100);
  expect(view.take('needChunks')).toHaveLength(4);
});

test('the last five charts stay on the phone, and all that was explored', async () => {
  const { quil } = view;
  const cities = ['MMR', 'LAO', 'KHM', 'VNM', 'MYS', 'IDN', 'PHL'];
  const chart = (iso3: string) => `quil-sea-chunks:${iso3}:k9`;
  for (const iso3 of cities) {
    localStorage.setItem(`quil-sea-fog:${iso3}:p1`, '1');
    quil.sea({
      sea: { city: iso3, scene: `${iso3}~sea`, width: 64, height: 64, chunkSize: 32, tilesHash: 'k9' },
      port,
    });
    const chunks = [0, 32].flatMap((x0) => [0, 32].map((y0) => ({ x0, y0, rows })));
    quil.chunks({ scene: `${iso3}~sea`, chunks });
    await pass(2000);
  }
  localStorage.setItem('an app of its own', 'stays');
  sailOut();
  await pass(100);
  const kept = Object.keys(localStorage);
  expect(kept.filter((key) => key.startsWith('quil-sea-chunks:')).sort()).toEqual(cities.slice(3).map(chart).sort());
  expect(kept).toEqual(
    expect.arrayContaining(['an app of its own', ...cities.map((iso3) => `quil-sea-fog:${iso3}:p1`)]),
  );
});

test('on the way out of the port no tap goes to a ship behind the camera', async () => {
  const { quil, root, take } = view;
  const berths = [590, 594, 598, 602, 606, 610].map((x, i) => ({
    id: `${i}`,
    kind: 'player',
    x,
    y: i % 2 ? 318 : 322,
  }));
  const boats = berths.map(({ id }) => ({ key: id, petName: id, ship: 'big_ship', berth: id }));
  sailOut({ port: { ...port, berths }, boats });
  quil.seaFog({ off: true });
  const canvas = root.querySelector('canvas')!;
  const { left, top, width, height } = canvas.getBoundingClientRect();
  for (let x = 570; x > 545; x -= 3) {
    quil.me({ pet: { key: 'p1', pos: { scene: 'THA~sea', x, y: 326 } } });
    quil.camera({ cmd: 'follow' });
    await pass(1000);
    for (const [right, down] of [
      [0.2, 0.15],
      [0.8, 0.15],
      [0.2, 0.5],
      [0.8, 0.5],
    ] as const) {
      const at = { clientX: left + right * width, clientY: top + down * height, pointerId: 1, bubbles: true };
      for (const type of ['pointerdown', 'pointerup']) canvas.dispatchEvent(new PointerEvent(type, at));
      await pass(500);
    }
  }
  const kinds = take('tap').map(({ target }) => target.kind);
  expect([kinds.length, kinds.filter((kind) => kind === 'docked_boat')]).toEqual([36, []]);
});

test('the host moves the camera within its bounds', async () => {
  const { quil } = view;
  const camera = () => seaState().camera;
  sailOut();
  quil.camera({ pitch: 2, dist: 5 });
  expect(camera()).toMatchObject({ pitch: 1.35, dist: 10, follow: true });
  quil.camera({ zoomBy: 1.25 });
  expect(camera().dist).toBe(8);
  quil.camera({ zoomBy: 1000 });
  expect(camera().dist).toBe(2.4);
  quil.setQuality('low');
  expect(camera().dist).toBe(2.4);
  quil.camera({ overview: true });
  expect(camera()).toMatchObject({ follow: false, yaw: Math.PI / 2 });
  quil.camera({ overview: false });
  expect(camera()).toMatchObject({ dist: 30, follow: true, yaw: Math.PI / 2 });
  quil.camera({ x: 100, y: 200 });
  expect(camera()).toMatchObject({ follow: false, x: 100.5, y: 200.5 });
  quil.camera({ cmd: 'reset' });
  expect(camera()).toMatchObject({ dist: 30, pitch: 0.78, follow: true });
});

test('records that cannot be read do not stop the chart', async () => {
  const { quil, take } = view;
  const odd = [
    null,
    5,
    'x',
    {},
    { id: {}, x: 'a' },
    { x: 1e18, y: -1e18, ring: 5, bounds: 'x', ships: 7, path: [1, null] },
  ];
  const lists = { zones: odd, islands: odd, fishingSpots: odd, wrecks: odd, nodes: odd, boats: odd, jobs: odd };
  sailOut({ ...lists, port: { berths: odd } });
  quil.chunks({
    scene: 'THA~sea',
    chunks: [
      { x0: -1e18, y0: 1e300, rows },
      { cx: 'a', rows: [5, '9999999999x'] },
    ],
  });
  quil.seaShips({ ships: odd as object[], serverNow: 'never', cargo: { nextArriveAt: 1e18 } });
  quil.seaPirates(odd as never);
  quil.navy({ fleet: { state: 'sailing', sail: { path: odd }, at: 7 }, ships: odd });
  quil.seaFog({ bits: '***', lit: odd, islands: odd });
  const lost = { scene: 'THA~sea', x: 1e18, y: -1e18 };
  const path = [[5, 5], [1e18, 5], null];
  const task = { kind: 'move', path, startedAt: new Date().toISOString(), endsAt: 'never' };
  quil.pets({
    scene: 'THA~sea',
    pets: [
      { key: 'q', pos: lost, task },
      { pos: lost, look: 5, task: { phases: odd } },
    ],
  });
  quil.me({ pet: { key: 'p1', pos: lost, task } });
  await pass(1000);
  quil.camera({ x: 1e18, y: -1e18, dist: 1e300, yaw: 1e300, zoomBy: 1e-300 });
  await pass(100);
  const { x, y, dist } = seaState().camera;
  expect([x, y, dist]).toEqual([639.5, 0.5, 480]);
  expect(take('error')).toEqual([]);
});
