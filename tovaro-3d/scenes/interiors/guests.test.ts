import { Scene } from 'three';
import { expect, test } from 'vitest';
import { createGuests } from './guests.ts';
import { createPlates } from './kit/plates.ts';

test('guests sit at the same seats on every phone, and their names stay while nothing changes', () => {
  const seats = Array.from({ length: 16 }, (_, i) => ({ p: [i, 0, 0] as const, turn: 0 }));
  const all = ['pet-1', 'pet-2', 'ไหม', 'Lek', 'b', 'pet-10'];
  const phones = all.map((own) => {
    const plates = createPlates();
    const { set } = createGuests(new Scene(), plates, seats, own);
    const others = all.filter((key) => key !== own).map((key) => ({ key, name: key }));
    // The last one comes later.
    set(others.slice(1));
    set(others);
    const before = [...plates.list];
    set([...others]);
    expect(plates.list).toEqual(before);
    return new Map(others.map(({ key }, i) => [key, plates.list[i]!.label.sprite.position.x]));
  });
  for (const key of all) expect(new Set(phones.flatMap((phone) => phone.get(key) ?? [])).size).toBe(1);
  expect(new Set(phones.flatMap((phone) => [...phone.values()])).size).toBe(all.length);
});

test('whoever finds no seat is not shown', () => {
  const plates = createPlates();
  const { set } = createGuests(new Scene(), plates, [{ p: [0, 0, 0], turn: 0 }]);
  set(['a', 'b'].map((key) => ({ key, name: key })));
  expect(plates.list).toHaveLength(1);
  set([]);
  expect(plates.list).toEqual([]);
});
