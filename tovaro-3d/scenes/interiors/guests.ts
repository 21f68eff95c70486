/** The other pets at the tables of the teahouse. */

import { Group, type Scene } from 'three';
import { Place } from '../../art/kit/place.ts';
import { disposeTree } from '../../core/dispose.ts';
import { lookup, sameData } from '../../core/outside.ts';
import { PET_COLORS } from '../city/settings.ts';
import type { Guest } from './api.ts';
import { blob } from './kit/figures.ts';
import type { Seat } from './kit/kit.ts';
import type { Plates } from './kit/plates.ts';

const UNKNOWN_COLOUR = 0xf2c8a8;

export function createGuests(scene: Scene, plates: Plates, seats: readonly Seat[]) {
  let group = new Group();
  let present: readonly Guest[] = [];
  return {
    set(guests: readonly Guest[]): void {
      // The server tells of them every few seconds: names must not blink each time.
      if (sameData(guests, present)) return;
      present = guests;
      plates.removeFrom(group);
      disposeTree(group);
      const place = new Place();
      const shown = guests.slice(0, seats.length).map((guest, i) => {
        // Friends spread over the tables, one to a seat.
        const seat = seats[(5 * i) % seats.length]!;
        blob(place, lookup(PET_COLORS, guest.color, UNKNOWN_COLOUR), seat.p, seat.turn);
        return { name: guest.name, p: seat.p };
      });
      group = place.pieces.build();
      scene.add(group);
      for (const { name, p } of shown) if (name) plates.add(group, name, [p[0], p[1] + 1, p[2]], 0.7, true);
    },
  };
}
