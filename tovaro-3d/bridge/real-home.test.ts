import { expect, test } from 'vitest';
import type { SlotPiece } from '../messages.ts';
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
