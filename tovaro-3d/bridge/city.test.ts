import { expect, test, vi } from 'vitest';
import type { CityModel } from '../model/types.ts';
import type { CitySceneOptions } from '../scenes/city/api.ts';
import { chunk, citySummary, freshViews, pass, view } from './test-view.ts';

const look = (x: number, y: number) => view.options<CitySceneOptions>().onView?.(x, y);
const asked = () => view.take('needChunks').map(({ x0, y0, x1, y1, tiles }) => [x0, y0, x1, y1, tiles]);
const lastCity = () => view.calls('setCity').at(-1)?.[0] as CityModel;

freshViews();

test('the chunks around the camera are asked for once, in few rectangles', async () => {
  const { quil } = view;
  quil.init({ autoRefresh: true, ...citySummary('THA', 640) });
  look(0, 0);
  expect(asked()).toEqual([[0, 0, 95, 95, true]]);
  look(320, 320);
  expect(asked()).toEqual([
    [256, 256, 415, 351, true],
    [256, 352, 415, 415, true],
  ]);
  await pass(9000);
  look(320, 320);
  look(352, 320);
  expect(asked()).toEqual([[416, 256, 447, 415, true]]);
  quil.chunks([chunk(10, 10), chunk(11, 10)]);
  await pass(1500);
  look(320, 320);
  expect(asked().every(([, , , , tiles]) => tiles)).toBe(true);

  // What stands on the chunks at hand is refreshed by and by.
  view.quil.camera({ x: 0, y: 0 });
  quil.chunks([chunk(0, 0)]);
  await pass(20_000);
  expect(asked()).toContainEqual([0, 0, 31, 31, false]);
});

test('from above, what one sees of the city is asked for, also when much of it comes without tiles', async () => {
  const { quil } = view;
  quil.init(citySummary('THA', 1024));
  const told = new Set<string>();
  const lookOn = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      look(512, 512);
      const answer = view.take('needChunks').flatMap(({ x0, y0, x1, y1 }) => {
        const found = [];
        for (let y = y0; y < y1; y += 32) for (let x = x0; x < x1; x += 32) found.push({ cx: x / 32, cy: y / 32 });
        return found;
      });
      for (const { cx, cy } of answer) told.add(`${cx},${cy}`);
      if (answer.length > 0) quil.chunks(answer.map(({ cx, cy }) => (cy < 20 ? { cx, cy, rows: [] } : chunk(cx, cy))));
      await pass(1000);
    }
  };
  quil.camera({ overview: true });
  await lookOn(10);
  expect(told.size).toBe(8 * 8);
  quil.camera({ dist: 900 });
  await lookOn(45);
  expect(told.size).toBe(32 * 32);
  // What one looks at comes first.
  const rows = [...told].slice(0, 300).map((key) => Number(key.split(',')[1]));
  expect(Math.min(...rows)).toBeGreaterThan(8);
});

test('from high above, a slow host is asked for the rest only once it has told what is near', async () => {
  const { quil } = view;
  quil.init(citySummary('THA', 1024));
  quil.camera({ dist: 900 });
  for (let second = 0; second < 2; second++) {
    look(512, 512);
    await pass(1000);
  }
  // The squares around the camera's own.
  const isNear = (box: unknown[]) => box.slice(0, 4).every((at) => Math.abs(Number(at) - 512) < 4 * 32);
  expect(asked().filter((box) => !isNear(box))).toEqual([]);
});

test('from high above, land that never has tiles does not keep the rest of a large city from being asked for', async () => {
  const { quil, take } = view;
  quil.init(citySummary('THA', 2048));
  quil.camera({ dist: 900 });
  const told = new Set<string>();
  for (let second = 0; second < 100; second++) {
    look(1024, 1024);
    const answer: { cx: number; cy: number; rows: string[] }[] = [];
    for (const { x0, y0, x1, y1 } of take('needChunks'))
      for (let y = y0; y < y1; y += 32)
        for (let x = x0; x < x1; x += 32) answer.push({ cx: x / 32, cy: y / 32, rows: [] });
    for (const { cx, cy } of answer) told.add(`${cx},${cy}`);
    quil.chunks(answer);
    await pass(1000);
  }
  expect(told.size).toBe(64 * 64);
});

test('from high above, chunks that the host leaves out do not hold up the rest', async () => {
  const { quil, take } = view;
  quil.init(citySummary('THA', 1024));
  quil.camera({ dist: 900 });
  const seen = new Set<string>();
  for (let second = 0; second < 25; second++) {
    look(512, 512);
    const answer = [];
    for (const { x0, y0, x1, y1 } of take('needChunks'))
      for (let y = y0 / 32; y < y1 / 32; y++)
        for (let x = x0 / 32; x < x1 / 32; x++) {
          seen.add(`${x},${y}`);
          if ((x + 3 * y) % 17 > 0) answer.push(chunk(x, y));
        }
    quil.chunks(answer);
    await pass(1000);
  }
  expect(seen.size).toBe(32 * 32);
});

test('after a lost connection the changes around the camera are asked for, until they are told', async () => {
  const { quil } = view;
  const start = () => quil.init(citySummary('THA', 640));
  start();
  quil.chunks([chunk(0, 0), chunk(1, 0), chunk(9, 9)]);
  await pass(20);
  asked();
  start();
  await pass(20);
  expect(asked()).toEqual([[0, 0, 63, 31, false]]);
  quil.chunks({ iso3: 'THA', chunks: [chunk(0, 0, { rows: undefined })] });
  await pass(11_000);
  look(10, 10);
  expect(asked().filter(([, , , , tiles]) => !tiles)).toEqual([[32, 0, 63, 31, false]]);
  quil.chunks({ iso3: 'THA', chunks: [chunk(1, 0, { rows: undefined })] });
  await pass(11_000);
  look(10, 10);
  expect(asked().filter(([, , , , tiles]) => !tiles)).toEqual([]);
});

test.each([16, 32, 64])('in chunks of %s tiles the same part of a city is asked for and kept', async (chunkSize) => {
  const { quil } = view;
  const size = 640;
  quil.init({ city: { iso3: 'THA', width: size, height: size, chunkSize } });
  look(300, 300);
  const wanted = asked() as [number, number, number, number, boolean][];
  for (const [x0, y0, x1, y1] of wanted)
    expect(((x1 - x0 + 1) * (y1 - y0 + 1)) / chunkSize ** 2).toBeLessThanOrEqual(16);
  const isAsked = (x: number, y: number) => wanted.some(([x0, y0, x1, y1]) => x >= x0 && x <= x1 && y >= y0 && y <= y1);
  expect([isAsked(224, 224), isAsked(383, 383), isAsked(224, 383)]).toEqual([true, true, true]);
  const [left, right] = [Math.min(...wanted.map(([x0]) => x0)), Math.max(...wanted.map(([, , x1]) => x1))];
  expect([left, right]).toEqual(chunkSize === 64 ? [192, 383] : [224, 383]);

  const plots = (x: number, y: number) => [{ id: `${x},${y}`, x, y, w: 4, h: 4 }];
  const tell = (x: number, y: number) => {
    const [cx, cy] = [Math.floor(x / chunkSize), Math.floor(y / chunkSize)];
    quil.chunks([{ cx, cy, rows: ['1g'], plots: plots(x, y) }]);
  };
  tell(140, 300);
  tell(600, 600);
  await pass(4000);
  look(300, 300);
  await pass(4000);
  look(300, 300);
  expect(lastCity().plots.map(({ id }) => id)).toEqual(['140,300']);
});

test('a map of the whole city is finished although far chunks are forgotten', async () => {
  const { quil, take } = view;
  quil.init(citySummary('THA', 1280));
  quil.mapSnapshot({ size: 512 });
  const wanted = asked();
  expect(wanted).toHaveLength(120);
  expect(wanted.slice(0, 3)).toEqual([
    [0, 0, 511, 31, true],
    [512, 0, 1023, 31, true],
    [1024, 0, 1279, 31, true],
  ]);
  for (let cy = 0; cy < 40; cy++) {
    quil.chunks(
      Array.from({ length: 40 }, (_, cx) => chunk(cx, cy, { plots: [{ id: `${cx},${cy}`, x: cx * 32, y: cy * 32 }] })),
    );
    await pass(1000);
    look(16, 16);
  }
  const answers = take('mapSnapshot').map(({ complete }) => complete);
  expect([answers.length, answers.indexOf(true)]).toEqual([11, 10]);
  asked();
  await pass(20_000);
  quil.chunks([chunk(0, 0, { plots: [{ id: '0,0', x: 0, y: 0 }] })]);
  look(16, 16);
  expect(asked()).toEqual([]);
  expect(lastCity().plots.length).toBe(36);
  expect(lastCity().grid[1270]).toMatch(/^g+$/);
});

test('the host hears where the camera is, and what it comes near to', async () => {
  const { quil, take } = view;
  const districts = [{ id: 'old', name: 'Old town', bounds: [{ x0: 0, y0: 0, x1: 9, y1: 9 }] }];
  quil.init(citySummary('THA', 320, { districts, camp: { bounds: { x0: 100, y0: 100, x1: 110, y1: 110 } } }));
  for (const x of [5.2, 5.9, 6.1, 30, 60]) {
    look(x, x);
    await pass(200);
  }
  expect(take('view').map(({ x, follow }) => [x, follow])).toEqual([
    [5, true],
    [6, true],
    [60, true],
  ]);
  expect(take('district').map(({ id, name }) => [id, name])).toEqual([
    ['old', 'Old town'],
    [null, null],
  ]);
  expect(take('camera')).toEqual([{ type: 'camera', x: 0, y: 0, yaw: 0 }]);
  expect(take('needCamp')).toEqual([{ type: 'needCamp', iso3: 'THA', x0: 100, y0: 100, x1: 110, y1: 110 }]);
});

test('records that have not changed cost the scene nothing', () => {
  const { quil, calls } = view;
  const summary = citySummary('THA', 320, { officials: [{ id: 'hall', kind: 'hall', x: 40, y: 40, w: 6, h: 4 }] });
  const boats = { boats: [{ key: 'p', ship: 'small', berth: 'b1' }] };
  const send = (rows?: string[]) => {
    quil.init({ ...summary, ...boats });
    quil.boats(boats);
    quil.legionBases([{ id: 'b', legion: { name: 'Lotus' } }]);
    quil.legionBases({ city: 'LAO', bases: [] });
    quil.legionBases([{ id: 'b', legion: { name: 'Lotus' } }]);
    quil.chunks([chunk(1, 1, { rows })]);
  };
  send(['32g']);
  const before = calls('setCity').length;
  send();
  expect(calls('setCity')).toHaveLength(before);

  const stamp = lastCity().ver['*']!;
  vi.advanceTimersByTime(1);
  quil.boats([]);
  expect(lastCity().ver['*']).toBeGreaterThan(stamp);
});

test('a city that came whole keeps what stands in it when its summary comes again', () => {
  const whole = {
    city: { iso3: 'THA', width: 4, height: 2, tiles: ['gggg', 'gggg'] },
    plots: [{ id: 'a', x: 0, y: 0, w: 1, h: 1 }],
  };
  view.quil.init(whole);
  view.quil.init({ ...whole, plots: [...whole.plots, { id: 'b', x: 2, y: 0, w: 1, h: 1 }] });
  expect(lastCity().plots.map(({ id }) => id)).toEqual(['a', 'b']);
  expect(lastCity().grid).toEqual(['gggg', 'gggg']);
});

test('the ground outlives a summary without tiles, and the legend one without a legend', () => {
  const { quil } = view;
  const city = { iso3: 'THA', width: 4, height: 1, chunkSize: 32 };
  quil.init({ city: { ...city, tiles: ['xxyy'], legend: { x: 'road', y: 'grass' } } });
  quil.init({ city, officials: [{ id: 'hall', kind: 'hall', x: 0, y: 0, w: 1, h: 1 }] });
  expect([lastCity().grid, lastCity().chunked]).toEqual([['RRgg'], false]);
  quil.init({ city: { ...city, tiles: ['yyxx'] } });
  expect(lastCity().grid).toEqual(['ggRR']);
});

test('a city keeps its theme and the size of its chunks when its summary comes again without them', () => {
  const { quil } = view;
  const city = { iso3: 'THA', width: 64, height: 64 };
  quil.init({ city: { ...city, chunkSize: 16, theme: 'medieval' } });
  quil.init({ city, officials: [] });
  quil.chunks([{ cx: 2, cy: 0, rows: ['16R'] }]);
  expect([lastCity().theme, lastCity().grid[0]!.indexOf('R')]).toEqual(['medieval', 32]);
});

test('harbour and chart show the boats that were told last, and a late chunk of the town stays there', () => {
  const { quil, calls } = view;
  const boat = (key: string) => ({ boats: [{ key }] });
  const chart = { sea: { city: 'THA', scene: 'THA~sea', width: 64, height: 64 } };
  quil.init(citySummary('THA', 320));
  quil.boats(boat('a'));
  quil.init(citySummary('THA', 320, boat('b')));
  quil.sea(chart);
  expect(calls('setDocked').at(-1)).toMatchObject([[{ key: 'b' }]]);
  quil.chunks({ iso3: 'THA', chunks: [chunk(0, 0)] });
  expect(calls('setChunks')).toEqual([]);
  quil.sea({ ...chart, ...boat('c') });
  quil.sea(null);
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ boats: [{ key: 'c' }] });
});

test('what a chart or a fleet that is told again leaves out is as it was', async () => {
  const { quil, calls } = view;
  const sea = { city: 'THA', scene: 'THA~sea', width: 64, height: 64 };
  const [island, node] = [
    { id: 'i1', cx: 9, cy: 9 },
    { id: 'n1', kind: 'tree', x: 8, y: 8 },
  ];
  quil.sea({ sea: { ...sea, chunkSize: 64, tilesHash: 'v1' }, islands: [island], pirate: true, nodes: [node] });
  quil.navy({ fleet: { state: 'port' }, ships: [{ id: 's1', kind: 'warship' }] });
  const charts = view.scenes.length;
  quil.sea({ sea, nodes: [] });
  quil.navy({ fleet: { state: 'sailing', at: { x: 30, y: 30 } } });
  await pass(100);
  expect([view.scenes.length, calls('setNodes')]).toEqual([charts, [[[]]]]);
  expect(calls('setNavy').at(-1)).toMatchObject([{ fleet: { state: 'sailing' }, ships: [{ id: 's1' }] }]);
  quil.sea({ sea, lighthouse: true });
  await pass(100);
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({
    islands: [{ id: 'i1' }],
    pirate: true,
    keeper: true,
    chunkSize: 64,
    nodes: [],
  });
  quil.sea({ sea, pirate: false, lighthouse: true });
  await pass(100);
  expect(view.scenes.at(-1)?.given[0]).toMatchObject({ islands: [{ id: 'i1' }], pirate: false, keeper: true });
});

test('what moved about in one city does not turn up in the next', async () => {
  const { quil, calls, take } = view;
  const jobs = [{ id: 'j1', x: 1, y: 1 }];
  quil.init(citySummary('THA', 320, { jobs, routes: [{ id: 'r' }] }));
  quil.marches([{ id: 'm' }]);
  quil.wild([{ id: 'w' }]);
  quil.mines([{ id: 'x' }]);
  quil.campSlots({ slots: [{ id: 's' }], camp: { bounds: {} } });
  quil.weather({ kind: 'rain' });
  quil.setQuality('low');
  quil.setQuality('high');
  await pass();
  const local = ['setMarches', 'setWild', 'setMines', 'setCaravans', 'setCamp', 'setCampSlots'];
  for (const member of [...local, 'setJobs', 'setWeather'])
    expect([member, calls(member).length > 0]).toEqual([member, true]);
  look(10, 10);
  await pass(500);
  expect(take('needMines')).toHaveLength(1);

  quil.init(citySummary('LAO', 320, { jobs: [{ id: 'j2', x: 2, y: 2 }] }));
  await pass();
  // An answer may come late.
  quil.campSlots({ iso3: 'THA', slots: [{ id: 's' }], camp: { bounds: {} } });
  for (const member of local) expect([member, calls(member).filter(([record]) => record)]).toEqual([member, []]);
  expect(calls('setJobs').at(-1)).toEqual([[{ id: 'j2', x: 2, y: 2 }]]);
  expect(calls('setWeather')).toHaveLength(1);
  look(10, 10);
  await pass(500);
  expect(take('needMines')).toEqual([{ type: 'needMines', iso3: 'LAO' }]);

  quil.campSlots({ slots: [{ id: 's' }], camp: { bounds: {} } });
  quil.chunks({ parsed: { iso3: 'MMR', width: 64, height: 64 } });
  for (const member of local) expect([member, calls(member)]).toEqual([member, []]);
});

test('a list is told on when it says something new, whatever its time', async () => {
  const { quil, calls } = view;
  quil.init(citySummary());
  await pass();
  const marches = [{ id: 'a' }];
  const news = (record: object) => {
    const before = calls('setMarches').length;
    quil.marches(record);
    return calls('setMarches').length - before;
  };
  const now = Date.now();
  expect([news({ marches, serverNow: now }), news({ marches: [{ id: 'a' }], serverNow: now + 5000 })]).toEqual([1, 0]);
  // A host on the same page may go on writing in its list.
  marches.push({ id: 'b' });
  expect([news({ marches, serverNow: now + 9000 }), news(marches), news(marches)]).toEqual([1, 0, 0]);
  marches.pop();
  expect(news(marches)).toBe(1);
});

test('marches are told with times of either kind, and a clock set back stops nothing', async () => {
  const { quil, take } = view;
  quil.init(citySummary());
  quil.me({ pet: { key: 'p', legion: { id: 7 } } });
  look(10, 10);
  const now = Date.now();
  const path = [
    [0, 0],
    [10, 0],
    [10, 10],
  ];
  const march = { id: 'm', mine: true, path, departAt: now - 5000, arriveAt: now + 15_000 };
  quil.marches([
    { ...march, armyId: 5 },
    { ...march, id: 'n', departAt: new Date(now - 5000).toISOString(), arriveAt: new Date(now + 15_000).toISOString() },
    { ...march, id: 'friend', mine: false, owner: { key: 'q', legion: { id: 7 } } },
    { ...march, id: 'stranger', mine: false, owner: { key: 'r', legion: { id: 8 } } },
  ]);
  await pass(500);
  const [told] = take('marchPos');
  expect(told?.list.map(({ id, ally }) => [id, ally])).toEqual([
    ['m', false],
    ['n', false],
    ['friend', true],
  ]);
  expect(told?.list[0]).toMatchObject({
    armyId: 5,
    x: 5.5,
    y: 0,
    path: [
      [5.5, 0],
      [10, 0],
      [10, 10],
    ],
  });
  quil.camera({ cmd: 'flyTo', armyId: '5' });
  quil.camera({ cmd: 'flyTo', armyId: 6 });
  quil.flyTo({ x: 1, y: 2, id: 7 });
  expect(take('flyTo')).toEqual([
    { type: 'flyTo', ok: true, marchId: 'm', armyId: 5, x: 6, y: 0 },
    { type: 'flyTo', ok: false, reason: 'NOT_MARCHING', armyId: 6 },
    { type: 'flyTo', ok: true, id: 7, x: 1, y: 2 },
  ]);

  expect(take('needMines')).toHaveLength(1);
  quil.time(new Date(now - 3_600_000).toISOString());
  await pass(1000);
  expect([take('needMines').length, take('needJobs').length]).toEqual([1, 2]);
});

test('the town hears the server’s time, and one answer that comes late is one witness', async () => {
  const { quil, calls } = view;
  const skews = () => calls('setSkew').map(([ms]) => ms);
  quil.init({ quality: 'medium', ...citySummary() });
  expect(skews()).toEqual([]);
  quil.time({ serverNow: Date.now() + 60_000 });
  const late = Date.now() + 50_000;
  quil.me({ serverNow: late, pet: { key: 'p', pos: { x: 5, y: 5 } } });
  quil.pets({ serverNow: new Date(late).toISOString(), pets: [] });
  quil.marches({ serverNow: late, marches: [] });
  expect(skews()).toEqual([60_000, 50_000]);
  // A town that is built right now begins with what all answers have shown.
  quil.setQuality('low');
  expect(skews()).toEqual([60_000]);
});

test('a pet whose rest has ended gets up without a word from the host', async () => {
  const { quil, calls } = view;
  quil.init(citySummary());
  const task = { kind: 'rest', endsAt: new Date(Date.now() + 5000).toISOString() };
  quil.me({ pet: { key: 'p', pos: { x: 5, y: 5 }, task } });
  quil.room({ kind: 'teahouse', id: 'tea' });
  await pass(1000);
  expect(calls('setResting').at(-1)).toEqual([true]);
  await pass(5000);
  expect(calls('setResting').at(-1)).toEqual([false]);
});

test('a pet celebrates a level it gained, and keeps the look the player chose', async () => {
  const { quil, calls } = view;
  const me = (level: number, rev: number) => ({ pet: { key: 'p', level, look: { rev, color: '#111111' } } });
  quil.init(citySummary());
  quil.me(me(3, 1));
  quil.petLook({ color: '#222222' });
  // One that was overtaken on its way comes between two that tell the same.
  for (const level of [4, 3, 4]) {
    quil.me(me(level, 1));
    await pass();
  }
  expect(calls('play')).toEqual([['me', 'level_up', undefined, 'level_up', { level: 4 }]]);
  expect(calls('setMe').at(-1)).toMatchObject([{ pet: { look: { color: '#222222' } } }]);
  quil.me(me(4, 2));
  expect(calls('setMe').at(-1)).toMatchObject([{ pet: { look: { color: '#111111' } } }]);
});
