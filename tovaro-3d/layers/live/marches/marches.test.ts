import { expect, test } from 'vitest';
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

test('a pet stays in town until its new army can be seen on the road', () => {
  const [labels, models] = [createLabels(), createModels('low')];
  const marches = createMarches({ quality: 'low', labels, models });
  const path = [
    [0, 0],
    [40, 0],
  ];
  const general = { name: 'Lek' };
  const army = { id: 'y', path, departAt: 20_000, arriveAt: 60_000, men: 80, general, owner: { key: 'pet' } };
  const frame = () => {
    labels.begin();
    models.begin(20);
    marches.update({ now: 20_100, at: { x: 0, z: 0 }, radius: 60 });
    models.commit();
    return models.work();
  };
  frame();
  marches.set({ marches: [army] });
  frame();
  expect([marches.leads('pet'), marches.shows('y')]).toEqual([false, false]);
  while (frame());
  expect([marches.leads('pet'), marches.shows('y')]).toEqual([true, true]);
  // The next list tells of the same army.
  marches.set({ marches: [{ ...army }] });
  expect(marches.leads('pet')).toBe(true);
  for (const layer of [marches, models, labels]) layer.dispose();
});
