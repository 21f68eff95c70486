/** The other pets at the tables of the teahouse. */

import { Group, type Scene } from 'three';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { sameData } from '../../core/outside.ts';
import { petColor } from '../../model/pets.ts';
import type { Guest } from './api.ts';
import { blob } from './kit/figures.ts';
import type { Seat } from './kit/kit.ts';
import type { Plates } from './kit/plates.ts';

const UNKNOWN_COLOUR = 0xf2c8a8;

export type Guests = ReturnType<typeof createGuests>;

export function createGuests(scene: Scene, plates: Plates, seats: readonly Seat[]) {
  let group = new Group();
  let present: readonly Guest[] = [];
  /** Who sits where, by key: nobody moves because somebody else has left. */
  let seated = new Map<string, Seat>();

  function seat(guests: readonly Guest[]): void {
    // Friends spread over the tables, one to a seat.
    const free = new Set(seats.map((_, i) => seats[(5 * i) % seats.length]!));
    const next = new Map<string, Seat>();
    for (const { key } of guests) {
      const own = seated.get(key);
      if (own && free.delete(own)) next.set(key, own);
    }
    for (const { key } of guests) {
      const [first] = free;
      if (next.has(key) || !first) continue;
      free.delete(first);
      next.set(key, first);
    }
    seated = next;
  }

  return {
    set(guests: readonly Guest[]): void {
      // The server tells of them every few seconds: names must not blink each time.
      if (sameData(guests, present)) return;
      present = guests;
      seat(guests);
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
