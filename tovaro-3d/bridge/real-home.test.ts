import { expect, test } from 'vitest';
import type { SlotPiece } from '../records.ts';
import { freshViews, pass, view } from './test-view.ts';

freshViews({ real: true });

test('a home that is opened, furnished and saved has all its pieces the next time, however it is opened', async () => {
  const { quil, take } = view;
  quil.init({ myKey: 'p1', quality: 'low' });
  let items: (Pick<SlotPiece, 'itemId'> & Partial<SlotPiece>)[] = [
    { itemId: 'wood_table', roomSlot: 1, rotation: 0 },
    { itemId: 'wood_chair', roomSlot: 2, rotation: 90 },
    { itemId: 'cabinet', roomSlot: 4, rotation: 0 },
  ];
  const level = 2;
  const doors = [
    () => quil.room({ plot: { id: 'a', owner: { key: 'p1' } }, building: { level, furniture: { items } } }),
    () => quil.room({ kind: 'house', id: 'a', level, furniture: items }),
  ];
  for (const open of [...doors, doors[0]!]) {
    open();
    await pass(100);
    const before = items.map(({ itemId, roomSlot }) => [itemId, roomSlot]);
    quil.furnish({ on: true, rotate: 2 });
    items = take('furnishChanged')[0]!.items;
    expect(items.map(({ itemId, roomSlot }) => [itemId, roomSlot])).toEqual(before);
    quil.room();
    await pass(20);
  }
  expect(take('error')).toEqual([]);
});

test('the piece in the hand comes back as it was turned and put when the home is built anew', async () => {
  const { quil, take } = view;
  quil.init({ myKey: 'p1', quality: 'high' });
  quil.room({ kind: 'house', id: 'a', level: 2, furniture: [{ id: 5, itemId: 'wood_table', x: 2, z: -1, rot: 0 }] });
  await pass(100);
  quil.furnish({ on: true, hold: 'wood_chair' });
  quil.furnish({ rotate: 'hold', by: 90 });
  const before = take('furnishPlace').at(-1);
  expect(before).toMatchObject({ rot: 90 });
  quil.setQuality('low');
  await pass(100);
  expect(take('furnishPlace').at(-1)).toEqual(before);
  quil.furnish({ rotate: 5 });
  expect(take('furnishMove')).toMatchObject([{ id: 5 }]);
  quil.room();
  await pass(20);
});

test('of two lists of furniture the newer one counts, and an older no still does', async () => {
  const { quil, take } = view;
  quil.init({ myKey: 'p1', quality: 'low' });
  const list = (x: number) => [{ id: 'a', itemId: 'wood_chair', x, z: 1, rot: 0 }];
  const told = (ms: number) => ({ serverNow: Date.now() + ms });
  quil.room({ kind: 'house', id: 'a', level: 2, furniture: list(-1) });
  await pass(100);
  quil.furnish({ on: true, items: list(0), ...told(0) });
  quil.furnish({ items: list(-1), ...told(-1) });
  const turned = () => {
    quil.furnish({ rotate: 'a' });
    return take('furnishMove').map(({ x, rot }) => [x, rot]);
  };
  expect(turned()).toEqual([[0, 45]]);
  quil.furnish({ cancel: 'a', ...told(-500) });
  expect(turned()).toEqual([[0, 45]]);
  quil.room();
  await pass(20);
});

test('a visited home whose owner moves something only changes its furniture', async () => {
  const { quil, take } = view;
  quil.init({ myKey: 'p1', quality: 'low' });
  let sold = 0;
  const visit = (furniture?: string[], level = 2) => {
    const shop = { name: 'Lek', sold: sold++ };
    quil.room({ kind: 'visit', id: 'b', level, owner: { key: 'p2', petName: 'Lek' }, shop, furniture });
  };
  // The first list of a home comes when its owner places something.
  visit();
  await pass(100);
  take('mode');
  visit(['wood_bed']);
  visit(['wood_bed', 'wood_chair']);
  await pass(100);
  expect(take('mode')).toEqual([]);
  visit(['wood_bed', 'wood_chair'], 3);
  await pass(100);
  expect(take('mode')).toHaveLength(1);
  // A shop that opens there brings its shelf, with or without a name.
  for (const shop of [null, { open: true }]) {
    quil.room({ kind: 'visit', id: 'b', level: 3, owner: { key: 'p2', petName: 'Lek' }, shop });
    await pass(100);
    expect(take('mode')).toHaveLength(1);
  }
});
