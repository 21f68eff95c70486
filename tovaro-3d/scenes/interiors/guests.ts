/** The other pets at the tables of the teahouse. */

import { Group, type Scene } from 'three';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { sameData } from '../../core/outside.ts';
import { textHash } from '../../core/random.ts';
import { petColor } from '../../model/pets.ts';
import type { Guest } from './api.ts';
import { blob } from './kit/figures.ts';
import type { Seat } from './kit/kit.ts';
import type { Plates } from './kit/plates.ts';

const UNKNOWN_COLOUR = 0xf2c8a8;

export type Guests = ReturnType<typeof createGuests>;

/** One seat for each pet, as far as there are seats: the same on every phone, whoever came first. */
function seatAll(keys: readonly string[], seats: readonly Seat[]): ReadonlyMap<string, Seat> {
  const seated = new Map<string, Seat>();
  const free = new Set(seats);
  for (const key of [...keys].sort()) {
    const first = textHash(key);
    // Whoever finds a seat taken goes on to another table.
    const own = seats.map((_, i) => seats[(first + 5 * i) % seats.length]!).find((seat) => free.delete(seat));
    if (own) seated.set(key, own);
  }
  return seated;
}

/** `own` is the key of the player's pet: in its friends' pictures it has a seat, too. */
export function createGuests(scene: Scene, plates: Plates, seats: readonly Seat[], own = '') {
  let group = new Group();
  let present: readonly Guest[] = [];

  return {
    set(guests: readonly Guest[]): void {
      // The server tells of them every few seconds: names must not blink each time.
      if (sameData(guests, present)) return;
      present = guests;
      const seated = seatAll([own, ...guests.map(({ key }) => key)].filter(Boolean), seats);
      plates.removeFrom(group);
      disposeTree(group);
      const place = new Place();
      const shown = guests.flatMap((guest) => {
        const { key, name } = guest;
        const at = seated.get(key);
        if (!at) return [];
        blob(place, petColor(guest, UNKNOWN_COLOUR), at.p, at.turn);
        return { name, p: at.p };
      });
      group = place.pieces.build();
      scene.add(group);
      for (const { name, p } of shown) if (name) plates.add(group, name, [p[0], p[1] + 1, p[2]], { always: true });
    },
  };
}
