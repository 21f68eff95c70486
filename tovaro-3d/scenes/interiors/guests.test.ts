import { Scene } from 'three';
import { expect, test } from 'vitest';
import { createGuests } from './guests.ts';
import { createPlates } from './kit/plates.ts';

test('guests keep their seats and their names while others come and go', () => {
  const plates = createPlates();
  const seats = Array.from({ length: 4 }, (_, i) => ({ p: [i, 0, 0] as const, turn: 0 }));
  const { set } = createGuests(new Scene(), plates, seats);
  const guest = (name: string) => ({ key: name, name });
  const shown = () => plates.list.map(({ label }) => label.sprite.position.x);

  set(['a', 'b', 'c', 'd', 'e'].map(guest));
  expect(shown()).toEqual([0, 1, 2, 3]);
  const before = [...plates.list];
  set(['a', 'b', 'c', 'd', 'e'].map(guest));
  expect(plates.list[0]).toBe(before[0]);
  set(['c', 'e', 'b'].map(guest));
  expect(shown()).toEqual([2, 0, 1]);
  set([]);
  expect(shown()).toEqual([]);
});
