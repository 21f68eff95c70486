import { afterEach, expect, test, vi } from 'vitest';
import { mergeChunks } from '../../model/chunks.ts';
import { parseCity } from '../../model/city.ts';
import { peekRenderer } from '../../services/gl/renderer.ts';
import { tapAt } from '../../services/input/test-fingers.ts';
import { meadow } from './test-context.ts';
import { me, NOW, openCity, pet, report, smallTown, type TestCity, walk } from './test-scene.ts';

let city: TestCity;
afterEach(() => city.close());

const named = (name: string) => city.told.filter(([what]) => what === name).map(([, ...args]) => args);

test('the own pet walks by server time and the camera goes with it', () => {
  city = openCity();
  const ahead = 3_600_000;
  city.scene.setSkew(ahead);
  const path: [number, number][] = [
    [20, 32],
    [40, 32],
  ];
  city.scene.setMe(me({ task: walk(path, 10_000, 20_000, NOW + ahead) }));
  city.run(2000);
  const { pet: at, target } = report();
  expect(at![0]).toBeCloseTo(32.4, 0);
  expect(at![2]).toBe(32.5);
  expect(Math.abs(target[0] - at![0])).toBeLessThan(0.5);
  expect(city.views.at(-1)![0]).toBeCloseTo(target[0], 1);
  city.run(9000);
  expect(report().pet).toEqual([40.5, 0, 32.5]);
});

test('a tap finds what the player meant, and the camera orbits the tapped pet', () => {
  const school = { id: 'school', kind: 'school', x: 30, y: 21, w: 7, h: 6, facing: 'south' };
  city = openCity(
    smallTown({
      officials: [school],
      stalls: [{ id: 's1', x: 29, y: 30, owner: null }],
      // The first is hidden by the school as seen from the south.
      nodes: [
        { id: 'n1', x: 32, y: 19, kind: 'iron_vein' },
        { id: 'n2', x: 25, y: 30, kind: 'iron_vein' },
      ],
    }),
  );
  city.scene.setOthers([pet('other', 39, 33), pet('hidden', 34, 19)]);
  city.scene.camera({ yaw: 0, pitch: 0.5, dist: 16 });
  city.run(1000);
  const taps = [
    [25.5, 0.5, 30.5],
    [35, 1.5, 25],
    [29.5, 0.5, 30.5],
    [27.5, 0, 34.5],
  ] as const;
  expect(taps.map(([x, y, z]) => city.tap(x, y, z))).toEqual([
    [
      { kind: 'node', id: 'n2', nodeKind: 'iron_vein' },
      { x: 25, y: expect.any(Number) },
    ],
    [
      { kind: 'official', id: 'school' },
      { x: 34, y: 26 },
    ],
    [
      { kind: 'stall', id: 's1' },
      { x: 29, y: 30 },
    ],
    [
      { kind: 'tile', x: 27, y: 34, tile: 'g' },
      { x: 27, y: 34 },
    ],
  ]);
  expect(city.scene.following()).toBe(true);

  // What is seen wins, and a view that was chosen stays until the pet is sent somewhere.
  city.scene.centerOn(33, 29);
  city.run(100);
  expect([32.5, 34.5].map((x) => city.tap(x, 0.5, 19.5)?.[0].kind)).toEqual(['official', 'official']);
  expect(city.scene.following()).toBe(false);
  city.tap(27.5, 0, 34.5);
  expect(city.scene.following()).toBe(true);
  city.run(1000);

  // The own pet is looked through unless the host wants it: what lies behind it is meant.
  expect(city.tap(32.5, 0.6, 32.5)?.[0].kind).toBe('tile');
  expect(city.tap(39.5, 0.6, 33.5)).toEqual([
    { kind: 'pet', key: 'other' },
    { x: 39, y: 33 },
  ]);
  city.run(3000);
  expect(report().target[0]).toBeCloseTo(39.5, 1);
  expect([city.scene.following(), city.scene.isCustom()]).toEqual([false, true]);

  // A pet that leaves gives the camera back.
  city.scene.setOthers([]);
  city.run(3000);
  expect(report().target[0]).toBeCloseTo(32.5, 1);
  expect(city.scene.following()).toBe(true);
});

test('a tap on water sends the pet to the nearest land', () => {
  city = openCity();
  city.scene.setMe(me({ pos: { x: 14, y: 8 } }));
  city.scene.camera({ yaw: 0, pitch: 0.9 });
  city.run(500);
  expect(city.tap(10.5, -0.25, 7.5)).toEqual([
    { kind: 'tile', x: 12, y: 7, tile: 'g' },
    { x: 12, y: 7 },
  ]);
});

test('the first picture looks into the town, and the camera keeps its limits', () => {
  city = openCity(smallTown({}, 160));
  city.scene.setMe(me({ pos: { x: 150, y: 80 } }));
  city.run(100);
  // From the east side of the pet, which looks west then.
  const { cam, target, far } = report();
  expect(cam[0]).toBeGreaterThan(target[0] + 5);

  city.scene.camera({ dist: 0, pitch: 9, yaw: Number.NaN });
  city.run(50);
  expect(report()).toMatchObject({ dist: 1.55, pitch: 1.35 });
  city.scene.zoomBy(1e-9);
  city.run(50);
  expect(report().dist).toBeCloseTo(far, 1);
  // The whole town, from right above its middle.
  expect(Math.hypot(report().cam[0] - 80, report().cam[2] - 80)).toBeLessThan(0.2 * far);
  city.scene.setOverview(false);
  city.run(50);
  expect(named('overview')).toEqual([[true], [false]]);
});

test('until the own pet has a place, the picture of the last scene does not pass for the town', () => {
  city = openCity(undefined, {});
  city.scene.setMe(me({ pos: {} }));
  const { style } = city.el.querySelector('canvas')!;
  city.run(1000);
  expect(style.opacity).toBe('0');
  city.scene.setMe(me());
  city.run(500);
  expect(style.opacity).toBe('1');
});

test('the first picture waits for the land, but not for long', () => {
  const summary = parseCity({ city: { iso3: 'THA', width: 64, height: 64, chunkSize: 32 } });
  const rows = Array.from({ length: 32 }, () => '32g');
  city = openCity(summary);
  const waits = [500, 500, 700].map((ms) => {
    city.run(ms);
    return city.scene.isBuilding!();
  });
  expect(waits).toEqual([true, true, false]);
  city.close();

  city = openCity(summary);
  city.run(200);
  const chunks = [0, 1, 2, 3].map((i) => ({ cx: i % 2, cy: i >> 1, rows }));
  city.scene.setCity(mergeChunks(summary, chunks, new Map()));
  city.run(50);
  expect(city.scene.isBuilding!()).toBe(false);
});

test('the first picture shows a town, and not how it is built', () => {
  city = openCity(meadow(96, 96));
  const { now } = performance;
  let spent = 0;
  // Building takes its time, frame after frame.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + (spent += 0.2));
  const chunks: unknown[] = [];
  const draw = vi.spyOn(peekRenderer(city.el)!, 'render').mockImplementation((scene) => {
    if ('fog' in scene && scene.fog) chunks.push(city.scene.perfStats().chunks);
  });
  for (let frame = 0; frame < 600 && chunks.length === 0; frame++) {
    tapAt(city.el.querySelector('canvas')!, { x: 120, y: 160 });
    city.run();
  }
  clock.mockRestore();
  draw.mockRestore();
  expect(chunks).toEqual([9]);
  // Nobody taps what he does not see yet.
  expect(named('pick')).toEqual([]);
});

test('a view that the host brings along is kept', () => {
  city = openCity();
  city.scene.setMe(me({ pos: { x: 60, y: 32 } }));
  city.scene.camera({ yaw: -1.5, pitch: 0.4, dist: 20 });
  city.run(1000);
  expect(report()).toMatchObject({ yaw: -1.5, pitch: 0.4, dist: 20 });
});

test('the camera gives up a march that never shows', () => {
  city = openCity();
  city.run(100);
  city.scene.followMarch('nowhere');
  city.run(14_000);
  expect([city.scene.followTarget(), report().dist]).toEqual(['nowhere', 30]);
  city.run(1500);
  expect([city.scene.followTarget(), report().dist, report().pitch]).toEqual([null, 15, 0.65]);
  // Nor does it bow to one that has yet to show.
  city.scene.followMarch('nowhere', true);
  city.run(1000);
  expect([city.scene.followTarget(), report().pitch]).toEqual(['nowhere', 0.65]);
});

test('every action is reported done exactly once, also one that is cut short', () => {
  city = openCity();
  city.scene.setOthers([pet('other', 35, 31)]);
  city.run(200);
  const { scene } = city;
  scene.play('me', 'sleep', 1, 'nap');
  city.run(3900);
  expect(named('done')).toEqual([]);
  city.run(200);
  expect(named('done')).toEqual([['me', 'nap', 1]]);

  // The own pet may be named by its key, too.
  scene.play('own', 'wai', 7);
  scene.play('other', 'wave', 2);
  scene.play('other', 'bow', 3);
  scene.play('stranger', 'jump', 4);
  city.run(16);
  scene.play('me', 'level_up', 5);
  scene.play('me', 'level_up', 6);
  scene.setHints([{ id: 'nothing', icon: '!' }]);
  scene.dispose();
  expect(named('done').slice(1)).toEqual([
    ['other', 'wave', 2],
    ['stranger', 'jump', 4],
    ['own', 'wai', 7],
    ['me', 'level_up', 6],
    ['other', 'bow', 3],
    ['me', 'level_up', 5],
  ]);
});

test('a new level can be read, also with a label before it', () => {
  const written = vi.spyOn(CanvasRenderingContext2D.prototype, 'fillText');
  city = openCity();
  city.run(500);
  city.scene.play('me', 'level_up', 1, undefined, { level: 14, label: 'Farmer' });
  city.run(500);
  const words = written.mock.calls.map(([text]) => text);
  written.mockRestore();
  expect(words).toEqual(expect.arrayContaining(['Farmer', '升级！Lv. 14']));
});

test('one pet that cannot be drawn does not take the others with it', () => {
  const silent = vi.spyOn(console, 'error').mockImplementation(() => {});
  city = openCity();
  const look = {
    get form(): string {
      throw new Error('no such look');
    },
  };
  city.scene.setOthers([pet('bad', 30, 30, { look }), pet('worse', 31, 30, { look }), pet('good', 35, 31)]);
  city.run(1000);
  expect(named('error')).toEqual([['LAYER_FAILED:pet']]);
  expect(report().pet).toEqual([32.5, 0, 32.5]);
  expect(city.scene.perfStats().pets).toBe(2);
  // A good record gives a pet another chance.
  city.scene.setOthers([pet('bad', 30, 30), pet('good', 35, 31)]);
  city.run(500);
  expect(city.scene.perfStats().pets).toBe(3);
  silent.mockRestore();
});

test('a city that is closed by what it reports draws no more', () => {
  const pictures = () => peekRenderer(city.el)!.info.render.frame;
  let last = 0;
  const onView = () => {
    if (pictures() < 5) return;
    last = pictures();
    city.scene.dispose();
  };
  city = openCity(smallTown(), { onView });
  for (let i = 0; i < 50 && !last; i++) city.run();
  expect([last, pictures()]).toEqual([5, 5]);
});

test('a path through a wall is told once, however far its points lie', () => {
  city = openCity();
  const cross = walk(
    [
      [20, 48],
      [20, 52],
    ],
    0,
    1000,
  );
  city.scene.setMe(me({ task: cross }));
  city.scene.setMe(me({ task: { ...cross } }));
  for (const [id, y] of Object.entries({ far: 1e12, farther: 1e300 })) {
    const path: [number, number][] = [
      [20, -y],
      [20, y],
    ];
    city.scene.setMe(me({ task: { ...walk(path, 0, 1000), id } }));
  }
  expect(named('error')).toEqual([
    ['PATH_CROSSES_WALL:w:20,48->20,52@20,50:gap4'],
    [expect.stringMatching(/^PATH_CROSSES_WALL:far:.*@20,50:/)],
  ]);
});

test('a page that changes its size never shows a picture of the old one', async () => {
  city = openCity();
  city.run(200);
  const { domElement: canvas, info } = peekRenderer(city.el)!;
  const { frame } = info.render;
  city.el.style.width = '120px';
  // Hears of it right after the city.
  await new Promise<void>((hear) => {
    const observer = new ResizeObserver(() => {
      observer.disconnect();
      hear();
    });
    observer.observe(city.el);
  });
  expect([canvas.clientWidth, info.render.frame]).toEqual([120, frame + 1]);
});

test('what is hidden for a measurement is not drawn', () => {
  city = openCity(meadow(64, 64, {}, () => 'F'));
  while (!city.scene.perfStats().settled) city.run(200);
  const drawn = (...hide: string[]) => {
    city.scene.setPerf(hide);
    city.run(48);
    return Number(city.scene.perfStats().tris);
  };
  const trees = drawn() - drawn('veg');
  expect(trees).toBeGreaterThan(1000);
});

test('a paused city rests, and a closed one leaves nothing behind', () => {
  city = openCity();
  city.run(200);
  const frames = (ms: number) => {
    const before = city.views.length;
    city.run(ms);
    return city.views.length - before;
  };
  city.scene.setPaused(true);
  expect(frames(320)).toBe(0);
  city.scene.setPaused(false);
  city.scene.setPaused(false);
  expect(frames(320)).toBe(20);

  const canvas = city.el.querySelector('canvas')!;
  city.scene.dispose();
  expect(vi.getTimerCount()).toBe(0);
  expect(frames(320)).toBe(0);
  const key = new KeyboardEvent('keydown', { key: 'ArrowLeft', cancelable: true });
  const wheel = new WheelEvent('wheel', { deltaY: 100, cancelable: true });
  for (const event of [key, wheel]) canvas.dispatchEvent(event);
  expect([key.defaultPrevented, wheel.defaultPrevented]).toEqual([false, false]);
});
