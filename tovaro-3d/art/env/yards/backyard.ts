/** Up to four things behind a house, or beside it where its plot ends at its back wall. */

import type { Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import type { Plot } from '../../../model/types.ts';
import { houseLevel } from '../../buildings/houses/levels.ts';
import type { Room } from '../../buildings/houses/placement.ts';
import { draws } from '../noise-field.ts';
import { chickens, ITEMS, type ItemName } from './backyard-items.ts';
import { draw, plotKey } from './style.ts';

type Place = readonly [x: number, z: number];

/** The place of long things, and the two corners. */
interface Places {
  strip: Place;
  corners: readonly Place[];
  /** Along the house's sides all things are turned. */
  beside: boolean;
}

function placesIn({ side, back }: Room): Places {
  if (back >= 2) {
    const corners = [-1, 1].map((s): Place => [1.55 * s, -1.6]);
    return { strip: [-0.2, -1.78], corners, beside: false };
  }
  const x = Math.min(side, 2.6) - 0.45;
  return { strip: [x, 0.1], corners: [-1, 1].map((s): Place => [x * s, -1.1]), beside: true };
}

const dice = (plot: Plot, k: number) => draws(Math.floor(draw(plotKey(plot), k) * 4294967295));

const LONG: ReadonlySet<ItemName> = new Set(['pots', 'laundry', 'wood', 'chickens']);
const COUNT: Record<Quality, number> = { low: 1, medium: 2, high: 3 };

/** The things a plot shows, and where. */
export function chooseItems(plot: Plot, level: number, quality: Quality, room: Room, roll = dice(plot, 7)) {
  const names = Object.keys(ITEMS) as ItemName[];
  for (let i = names.length - 1; i > 0; i--) {
    const j = Math.floor(roll() * (i + 1));
    [names[i], names[j]] = [names[j]!, names[i]!];
  }
  const { strip, corners, beside } = placesIn(room);
  const free = [...corners];
  let stripFree = true;
  const count = COUNT[quality] + (quality === 'high' && Math.round(level) === 3 ? 1 : 0);
  return names.slice(0, count).flatMap((name) => {
    if (stripFree && LONG.has(name)) {
      stripFree = false;
      return { name, at: strip, turn: beside ? -Math.PI / 2 : 0 };
    }
    const at = free.shift();
    if (!at) return [];
    const turn = beside || name === 'bench' ? (-Math.sign(at[0]) * Math.PI) / 2 : 0;
    // A line is too long for a corner.
    return { name: name === 'laundry' ? 'jar' : name, at, turn };
  });
}

/** Built in the house's frame. */
export function dressBackyard(pieces: Pieces, plot: Plot, level: number, quality: Quality, room: Room): void {
  if (houseLevel(level).estate) {
    // The manor fills its fence: the flock lives outside it, or before the steps.
    const wide = room.side > 2.5;
    chickens(
      wide ? pieces.frame([room.side - 0.5, 0, 0], Math.PI / 2) : pieces.frame([1.05, 0, 0.5], 0, 0.7),
      dice(plot, 9),
    );
    return;
  }
  const roll = dice(plot, 7);
  for (const { name, at, turn } of chooseItems(plot, level, quality, room, roll))
    ITEMS[name](pieces.frame([at[0], 0, at[1]], turn), roll);
}
