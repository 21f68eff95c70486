import { expect, test, vi } from 'vitest';
import { createLabels } from '../labels.ts';
import { createModels } from '../models.ts';
import { createMarches } from './marches.ts';

test('whatever the host calls an army, it marches', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const marches = createMarches({ quality: 'low', labels, models });
  const path = [
    [0, 0],
    [40, 0],
  ];
  const army = (id: string, more: object) => ({ id, path, departAt: 0, arriveAt: 40_000, men: 1e9, ...more });
  marches.set({
    marches: [
      army('a', { kind: 'toString', level: 'x', emblem: 'constructor', owner: 7, general: { look: { ride: [] } } }),
      army('b', { kind: '__proto__', teamColor: '<b>', men: -5, wounded: 1e99, result: 'lose' }),
    ],
    field: [{ armyId: 1, x: 9, y: 3, kind: 'constructor', men: 9 }],
  });
  marches.setWild([{ id: 3, x: 9, y: 6, level: 1e9, units: [{ kind: 'valueOf', men: 1e300 }] }]);
  let frames = 0;
  do {
    labels.begin();
    models.begin(20);
    marches.update({ now: 20_000, at: { x: 20, z: 0 }, radius: 60 });
    models.commit();
  } while (models.work() && frames++ < 5000);
  expect(models.group.children.length).toBeGreaterThan(2);
  for (const layer of [marches, models, labels]) layer.dispose();
});

test('a pet leaves the town only with an army that it leads itself, and camps with it', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const marches = createMarches({ quality: 'low', labels, models });
  const path = [
    [0, 0],
    [40, 0],
  ];
  const army = { id: 'y', path, departAt: 0, arriveAt: 40_000, men: 80, mine: true, owner: { key: 'pet-17' } };
  const away = (feed: object) => {
    marches.set(feed);
    marches.update({ now: 20_000, at: { x: 20, z: 0 }, radius: 60 });
    return [marches.leadsMine(), marches.leads('pet-17')];
  };
  const general = { name: 'Lek' };
  expect(away({ marches: [army] })).toEqual([false, false]);
  expect(away({ marches: [{ ...army, general }] })).toEqual([true, true]);
  expect(away({ marches: [], field: [{ ...army, x: 9, y: 3, owner: {} }] })).toEqual([false, false]);
  expect(away({ marches: [], field: [{ ...army, x: 9, y: 3 }] })).toEqual([true, true]);
  expect(marches.leaderPos('mine')).toEqual({ x: 9.5, z: 3.5 });
  for (const layer of [marches, models, labels]) layer.dispose();
});

test('a pet stays in town until its new army can be seen on the road, and no plate comes before', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const plates = vi.spyOn(labels, 'show');
  const marches = createMarches({ quality: 'low', labels, models });
  const path = [
    [0, 0],
    [40, 0],
  ];
  const general = { name: 'Lek' };
  const army = { id: 'y', path, departAt: 20_000, arriveAt: 60_000, men: 80, general, owner: { key: 'pet' } };
  const frame = (now = 30_000) => {
    labels.begin();
    models.begin(20);
    marches.update({ now, at: { x: 10, z: 0 }, radius: 60 });
    models.commit();
  };
  const state = () => [
    marches.leads('pet'),
    marches.shows('y'),
    marches.general('pet')?.seat,
    plates.mock.calls.length,
  ];
  // The town has just been opened: its pet is away already.
  marches.set({ marches: [army] });
  frame();
  expect(state()).toEqual([true, false, undefined, 0]);
  marches.set({ marches: [] });
  frame();
  marches.set({ marches: [army] });
  // On the slowest of phones its models never come.
  for (const now of [30_000, 45_000, 59_000, 62_000]) {
    frame(now);
    expect(state()).toEqual([false, false, undefined, 0]);
  }
  do frame();
  while (models.work());
  frame();
  expect(state()).toEqual([true, true, 0, expect.any(Number)]);
  expect(plates).toHaveBeenCalled();
  // The next list tells of the same army.
  marches.set({ marches: [{ ...army }] });
  expect(marches.leads('pet')).toBe(true);
  for (const layer of [marches, models, labels]) layer.dispose();
});

test('an army waits for its own models alone', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const marches = createMarches({ quality: 'low', labels, models });
  const colours = ['pink', 'mint', 'sky', 'gold'];
  const armies = colours.map((color, i) => {
    const path = [
      [0, i],
      [40, i],
    ];
    return { id: color, path, departAt: 20_000, arriveAt: 60_000, men: 80, general: { color }, owner: { key: color } };
  });
  const frame = () => {
    labels.begin();
    models.begin(20);
    marches.update({ now: 30_000, at: { x: 10, z: 0 }, radius: 60 });
    models.commit();
  };
  frame();
  marches.set({ marches: armies });
  const seen = new Set<number>();
  do {
    frame();
    seen.add(colours.filter((color) => marches.leads(color)).length);
  } while (models.work());
  expect(seen.size).toBeGreaterThan(2);
  for (const layer of [marches, models, labels]) layer.dispose();
});

test('the plate of rebels comes with them, also where none can fight any more', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const plates = vi.spyOn(labels, 'show');
  const marches = createMarches({ quality: 'low', labels, models });
  const frame = () => {
    plates.mockClear();
    labels.begin();
    models.begin(20);
    marches.update({ now: 1000, at: { x: 10, z: 0 }, radius: 60 });
    models.commit();
    return plates.mock.calls.length;
  };
  marches.setWild([{ id: 'a', x: 9, y: 6, level: 1 }]);
  expect(frame()).toBe(0);
  while (models.work()) frame();
  expect(frame()).toBe(1);
  marches.setWild([{ id: 'a', x: 9, y: 6, level: 1, units: [{ kind: 'archer', men: 0 }] }]);
  expect(frame()).toBe(1);
  for (const layer of [marches, models, labels]) layer.dispose();
});

test('a pet that leads two armies is found with the last, however near the other is', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const marches = createMarches({ quality: 'low', labels, models });
  const army = { departAt: 0, arriveAt: 40_000, men: 80, mine: true, general: { name: 'Lek' }, owner: { key: 'pet' } };
  const way = (y: number) => ({ path: [0, 40].map((x) => [x, y]) });
  marches.set({
    marches: [
      { ...army, ...way(0), id: 'a' },
      { ...army, ...way(10), id: 'b', departAt: 5000 },
    ],
    // Servers count marches and armies apart.
    field: [{ ...army, armyId: 'b', mine: false, owner: { key: 'other' }, x: 24, y: 14 }],
  });
  const found = new Set<number>();
  for (let i = 0; i < 200; i++) {
    labels.begin();
    models.begin(20);
    marches.update({ now: 20_000, at: { x: 20, z: i % 2 ? 0 : 10 }, radius: 60 });
    models.commit();
    models.work();
    const general = marches.general('mine');
    if (general?.seat !== undefined) found.add(Math.floor(general.z));
  }
  expect([...found]).toEqual([10]);
  for (const layer of [marches, models, labels]) layer.dispose();
});
