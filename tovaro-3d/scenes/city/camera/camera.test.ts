import { Vector3 } from 'three';
import { afterEach, expect, test } from 'vitest';
import { isOpenAt } from '../../../art/kit/opening.ts';
import { mergeChunks } from '../../../model/chunks.ts';
import { parseCity } from '../../../model/city.ts';
import { peekRenderer } from '../../../services/gl/renderer.ts';
import { groundUnder, twoFingers } from '../../../services/input/test-fingers.ts';
import { page } from '../../../services/page.ts';
import { meadow } from '../test-context.ts';
import { me, NOW, openCity, pet, report, smallTown, type TestCity, walk } from '../test-scene.ts';

let city: TestCity;
afterEach(() => {
  city.close();
  delete page.__quilNoEntryYaw;
});

test('what the host gives right after a reset is kept', () => {
  city = openCity();
  city.scene.camera({ yaw: 1, pitch: 0.9, dist: 28 });
  city.run(200);
  city.scene.resetCamera();
  city.run(32);
  city.scene.centerOn(20, 20);
  city.scene.camera({ dist: 24 });
  city.run(3000);
  expect(report()).toMatchObject({ dist: 24, pitch: 0.65, target: [20.5, 0, 20.5] });

  city.scene.resetCamera();
  city.scene.zoomBy(0.5);
  city.run(3000);
  expect(report()).toMatchObject({ dist: 30, pitch: 0.65, target: [32.5, 0, 32.5] });

  // A close look at a march that is left before the camera has arrived.
  city.scene.followMarch('nowhere', true);
  city.run(32);
  city.scene.follow();
  city.run(3000);
  expect(report()).toMatchObject({ dist: 30, pitch: 0.65 });
});

test('two fingers take a town along that is seen from above, unless whom it follows is between them', () => {
  city = openCity();
  const canvas = city.el.querySelector('canvas')!;
  const from = { x: 90, y: 140, away: 20, angle: 0 };
  const to = { x: 100, y: 130, away: 40, angle: 0.7 };
  const pinch = (dx = 0) => {
    const [start, end] = [from, to].map((pose) => ({ ...pose, x: pose.x + dx })) as [typeof from, typeof to];
    const place = groundUnder(canvas, city.eye(), start);
    twoFingers(canvas, start, end, () => city.run());
    return place.distanceTo(groundUnder(canvas, city.eye(), end));
  };
  city.scene.camera({ yaw: 0, dist: 66 });
  city.scene.centerOn(30, 30);
  city.run(3000);
  expect(pinch()).toBeLessThan(1.5);
  expect(report().dist).toBeLessThan(40);
  // Clockwise, as the fingers went.
  expect(report().yaw).toBeGreaterThan(0.3);

  city.scene.follow();
  city.scene.camera({ dist: 66 });
  city.run(3000);
  pinch();
  expect([city.scene.following(), report().target]).toEqual([true, [32.5, 0, 32.5]]);
  city.scene.camera({ yaw: 0, dist: 66 });
  city.run(3000);
  expect(pinch(90)).toBeLessThan(3);
  expect(city.scene.following()).toBe(false);
  // From near by it follows on, wherever the fingers are.
  city.scene.follow();
  city.scene.camera({ dist: 30 });
  city.run(3000);
  pinch(90);
  expect(city.scene.following()).toBe(true);

  // One that is at sea holds nobody back, and is followed again once it is home.
  city.scene.setMe(me({ pos: { x: 300, y: 300, scene: 'THA~sea' } }));
  city.run(100);
  expect(report().target).toEqual([32.5, 0, 32.5]);
  expect(pinch(90)).toBeLessThan(3);
  expect(report().target).not.toEqual([32.5, 0, 32.5]);
  city.scene.setMe(me());
  city.run(3000);
  expect(report().target).toEqual([32.5, 0, 32.5]);
});

test('a city that takes the place of another goes on with its view', () => {
  const others = [pet('friend', 40, 36)];
  const next = () => {
    const kept = city.scene.keepCamera();
    city.close();
    city = openCity();
    city.scene.resumeCamera(kept);
  };
  city = openCity();
  city.scene.setOthers(others);
  city.scene.camera({ yaw: 0, pitch: 0.9, dist: 30 });
  city.run(300);
  city.tap(40.5, 0.6, 36.5);
  city.run(3000);
  next();
  city.scene.setOthers(others);
  city.run(500);
  expect(report()).toMatchObject({ target: [40.5, 0, 36.5], yaw: 0, pitch: 0.9, dist: 30 });
  expect([city.scene.following(), city.scene.isCustom()]).toEqual([false, true]);
  // The way back to the own pet is open.
  city.scene.setOthers([]);
  city.run(3000);
  expect(report().target).toEqual([32.5, 0, 32.5]);

  city.scene.followMarch('m1');
  next();
  city.run(100);
  expect(city.scene.followTarget()).toBe('m1');
  city.run(16_000);
  expect([city.scene.followTarget(), report().dist]).toEqual([null, 30]);
});

test('no place is too far for the camera', () => {
  city = openCity(smallTown({}, 96));
  city.run(100);
  for (const far of [1e18, -1e300]) {
    city.scene.centerOn(far, 50);
    city.run(100);
    expect(report().target).toEqual([far > 0 ? 96 : 0, 0, 50.5]);
  }
  city.scene.follow();
  city.scene.setMe(me({ pos: { x: 1e18, y: 1e18 } }));
  city.run(100);
  expect(report().target).toEqual([96, 0, 96]);
});

test('a pet in a gate or behind a hall is seen in its street', () => {
  const gates = [{ id: 'gate', x: 31, y: 50, w: 3, h: 1 }];
  const officials = [{ id: 'hall', kind: 'hall', x: 27, y: 22, w: 12, h: 10 }];
  const tile = (x: number, y: number) => (y !== 50 ? 'g' : x >= 31 && x <= 33 ? 'G' : 'W');
  city = openCity(meadow(64, 64, { gates, officials }, tile));
  city.scene.camera({ yaw: 0 });
  for (const y of [...Array.from({ length: 10 }, (_, step) => 53 - step), 20]) {
    city.scene.setMe(me({ pos: { x: 32, y } }));
    city.run(1500);
    const { cam, target } = report();
    expect(Math.hypot(cam[0] - target[0], cam[1] - 1, cam[2] - target[2])).toBeCloseTo(15, 1);
    expect(cam[1]).toBeCloseTo(1 + 15 * Math.sin(0.65), 1);
    // Whoever taps beside the pet means the ground there, and no roof.
    expect(city.tap(33.5, 0, y + 0.5)?.[0]).toEqual({ kind: 'tile', x: 33, y, tile: tile(33, y) });
  }
});

test('a gate opens before the own pet also when it passes at the head of its army', () => {
  const gates = [{ id: 'gate', x: 31, y: 50, w: 3, h: 1 }];
  const tile = (x: number, y: number) => (y !== 50 ? 'g' : x >= 31 && x <= 33 ? 'G' : 'W');
  city = openCity(meadow(64, 64, { gates }, tile));
  const path = [
    [32, 62],
    [32, 42],
  ];
  const march = { id: 'a', mine: true, general: {}, path, men: 20, dir: 'out' };
  city.scene.setMarches([{ ...march, departAt: NOW - 3_600_000, arriveAt: NOW + 3_600_000 }]);
  city.scene.follow();
  city.run(3000);
  expect(report().target[2]).toBeCloseTo(50.5, 0);
  expect(isOpenAt(new Vector3(32.5, 6, 50.5))).toBe(true);
});

test('the first picture, and the one after a reset, shows the pet before a fine building', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 44, y: 26, w: 12, h: 12, facing: 'west' }];
  city = openCity(smallTown({ officials }));
  city.run(500);
  const first = report().yaw;
  // From the west, with the hall in the east.
  expect(Math.sin(first)).toBeLessThan(-0.95);
  city.scene.camera({ yaw: 1 });
  city.scene.resetCamera();
  city.run(3000);
  expect(Math.cos(report().yaw - first)).toBeGreaterThan(0.99);
});

test('a newborn town is seen from its first home, and one in a corner of its map from outside', () => {
  const home = { id: 'home', x: 30, y: 26, w: 4, h: 4, mine: true, building: { level: 1 } };
  const nearer = { ...home, id: 'friend', x: 36, y: 31, mine: false };
  city = openCity(smallTown({ plots: [home, nearer] }));
  city.run(500);
  // From the south, with the home in the north.
  expect(Math.cos(report().yaw)).toBeGreaterThan(0.95);
  city.close();
  const hamlet = [8, 14, 20].map((x) => ({ ...home, id: `${x}`, x, y: 200, mine: false }));
  city = openCity(meadow(256, 256, { plots: hamlet }));
  city.scene.setMe(me({ pos: { x: 80, y: 202 } }));
  city.run(500);
  // The town lies in the west.
  expect(Math.sin(report().yaw)).toBeGreaterThan(0.9);
});

test('a view that a house would hide is given up before anybody sees it turn', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 44, y: 26, w: 12, h: 12, facing: 'west' }];
  // Known from the start, but not how high it will be: it hides the pet before the hall.
  const plots = [{ id: 'house', x: 26, y: 30, w: 5, h: 5, owner: { key: 'friend' }, building: { level: 5 } }];
  city = openCity(smallTown({ officials, plots }));
  city.run(64);
  while (city.scene.isBuilding?.()) city.run();
  city.run();
  const { yaw } = report();
  expect(Math.sin(yaw)).toBeGreaterThan(-0.95);
  city.run(3500);
  expect(report().yaw).toBeCloseTo(yaw, 5);
});

test('whoever stands behind two walls is seen through both', () => {
  city = openCity(meadow(64, 64, {}, (_, y) => (y === 35 || y === 40 ? 'W' : 'g')));
  city.scene.camera({ yaw: 0, pitch: 0.25 });
  city.run(1500);
  expect([35.5, 40.5].map((z) => isOpenAt(new Vector3(32.5, 1, z)))).toEqual([true, true]);
});

test('a wall opens before a pet, and what stands behind the pet stays', () => {
  city = openCity(meadow(64, 64, {}, (_, y) => (y === 34 ? 'W' : 'g')));
  city.scene.camera({ yaw: 0, pitch: 0.25 });
  city.run(1500);
  expect([34.5, 31.5].map((z) => isOpenAt(new Vector3(32.5, 1, z)))).toEqual([true, false]);
});

test('whoever stands behind a wall is seen through the hall right behind it, too', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 27, y: 37, w: 12, h: 6 }];
  city = openCity(meadow(64, 64, { officials }, (_, y) => (y === 35 ? 'W' : 'g')));
  city.scene.camera({ yaw: 0, pitch: 0.25 });
  city.run(1500);
  expect([35.5, 42].map((z) => isOpenAt(new Vector3(32.5, 1, z)))).toEqual([true, true]);
});

test('a pet behind the office of the barracks is seen, and the office stays whole when the host shows it', () => {
  const office = { id: 'office', x: 29, y: 34, w: 6, h: 5, door: { x: 32, y: 33 } };
  city = openCity(meadow(64, 64));
  city.scene.setCamp({ bounds: { x0: 20, y0: 20, x1: 50, y1: 50 }, office });
  const isOpen = () => isOpenAt(new Vector3(32, 5, 36.5));
  city.scene.setMe(me({ pos: { x: 32, y: 28 } }));
  city.scene.camera({ yaw: 0, pitch: 0.5 });
  city.run(1500);
  expect(isOpen()).toBe(true);
  city.scene.centerOn(32, 36);
  city.run(3000);
  expect(isOpen()).toBe(false);
});

test('nobody waits for a shader when the first house opens, nor for that of barracks beside it', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 27, y: 37, w: 12, h: 6 }];
  city = openCity(meadow(64, 64, { officials }));
  city.scene.setCamp({ bounds: { x0: 38, y0: 26, x1: 50, y1: 34 } });
  city.scene.setCampSlots({ slots: [{ id: 'a', x: 40, y: 28, w: 4, h: 4, level: 2 }] });
  city.scene.setMe(me({ pos: { x: 32, y: 46 } }));
  city.scene.camera({ yaw: 0 });
  const opening = () =>
    peekRenderer(city.el)!.info.programs!.filter(({ cacheKey }) => cacheKey.includes('opening')).length;
  // Shaders are made ahead in the frames after the first pictures.
  for (let i = 0; i < 25; i++) city.run(48);
  const before = opening();
  city.scene.setMe(me({ pos: { x: 32, y: 34 } }));
  city.run(1000);
  expect([isOpenAt(new Vector3(32.5, 1, 40)), before > 0, opening()]).toEqual([true, true, before]);
});

test('nor does anybody on a slow network, where the land comes late', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 27, y: 37, w: 12, h: 6 }];
  const summary = parseCity({ city: { iso3: 'THA', width: 64, height: 64, chunkSize: 32 }, officials });
  city = openCity(summary);
  const pictures = (count: number) => {
    while (count-- > 0) city.run();
  };
  pictures(90);
  const rows = Array.from({ length: 32 }, () => '32g');
  const chunks = [0, 1, 2, 3].map((i) => ({ cx: i % 2, cy: i >> 1, rows }));
  city.scene.setCity(mergeChunks(summary, chunks, new Map()));
  pictures(20);
  const programs = peekRenderer(city.el)!.info.programs!;
  expect(programs.some(({ cacheKey }) => cacheKey.includes('opening'))).toBe(true);
});

test('mountains that one looks at stay whole, but for a mine among them', () => {
  city = openCity(meadow(64, 64, {}, () => 'm'));
  const isOpen = () => isOpenAt(new Vector3(32.5, 1, 34));
  const look = () => {
    city.scene.centerOn(32, 32);
    city.scene.camera({ yaw: 0, pitch: 0.4, dist: 12 });
    city.run(3000);
    return isOpen();
  };
  const before = look();
  city.scene.setMines({ mines: [{ id: 'm1', kind: 'cave', level: 5, x: 32, y: 32 }] });
  expect([before, look()]).toEqual([false, true]);
});

test('a building that the host shows stays whole, and is seen from outside', () => {
  const officials = [{ id: 'hall', kind: 'hall', x: 27, y: 22, w: 12, h: 10 }];
  city = openCity(smallTown({ officials }));
  city.scene.centerOn(33, 27);
  city.scene.camera({ yaw: 0, dist: 5 });
  city.run(3000);
  expect(report().cam[2]).toBeGreaterThan(32);
  expect(city.tap(33.5, 3, 31)?.[0]).toMatchObject({ kind: 'official', id: 'hall' });
});

test('the view turns to a pet whose walk has ended behind a house', () => {
  const hall = { id: 'hall', kind: 'hall', x: 27, y: 22, w: 12, h: 10 };
  const yawAfter = (to: number, touch = false) => {
    page.__quilNoEntryYaw = true;
    city = openCity(smallTown({ officials: [hall] }));
    const path: [number, number][] = [
      [32, 43],
      [32, to],
    ];
    city.scene.setMe(me({ pos: { x: 32, y: to }, task: walk(path, 0, 5000) }));
    city.run(4500);
    const before = report().yaw;
    if (touch)
      city.el.querySelector('canvas')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft', bubbles: true }));
    city.run(4000);
    const turned = report().yaw - before;
    city.close();
    return turned;
  };
  expect(Math.abs(yawAfter(32))).toBeGreaterThan(0.6);
  expect(yawAfter(42)).toBe(0);
  // Whoever has turned the view keeps it.
  expect(yawAfter(32, true)).toBeCloseTo(0.15);
});
