/** Which model a piece of a player's furniture has: its item id says it, by its whole name or by a word in it. */

import { lookup } from '../../core/outside.ts';
import { GOLD, HALL, type Place, polish } from '../kit/place.ts';
import { bed } from './beds.ts';
import { cabinet } from './chests.ts';
import { table } from './joinery.ts';
import { chandelier, mithrilLamp, shellChime, standingLamp } from './lamps.ts';
import { bouquet, copperPot, crate, crystals, jewelStand, pottedPlant } from './ornaments.ts';
import { chair, sofa } from './seats.ts';
import { shrine } from './shrine.ts';
import { cup, teapot } from './tabletop.ts';
import { leatherCushion, rosewoodCabinet } from './treasures.ts';

/** By the whole id. */
const TREASURES: Readonly<Record<string, (place: Place) => void>> = {
  furniture_mithril_lamp: mithrilLamp,
  furniture_rosewood_cabinet: rosewoodCabinet,
  furniture_leather_cushion: leatherCushion,
};

/** What only exists in a form of its own. */
export const EXTRA_FURNITURE: readonly string[] = Object.keys(TREASURES);

interface Making {
  itemId: string;
  wood: number;
  dark: number;
  /** The height of the ceiling. */
  H: number;
}

type Draw = (place: Place, making: Making) => void;

/** The first word that an id contains decides. */
const WORDS: readonly (readonly [word: string, draw: Draw])[] = [
  [
    'table',
    (place, { wood, dark }) => {
      table(place, [1.1, 0.73, 0.8], wood, dark);
      place.box([0, 0.735, 0], [0.9, 0.01, 0.26], HALL.red);
      for (const side of [-1, 1]) place.box([0.41 * side, 0.738, 0], [0.03, 0.01, 0.26], HALL.gold);
      teapot(place.at([-0.08, 0.74, 0], [0, 0.5, 0]), 0x2f5a5a, 0.85);
      cup(place.at([0.2, 0.74, 0.06]));
      cup(place.at([0.24, 0.74, -0.12]));
    },
  ],
  ['chair', (place, { wood, dark }) => chair(place, wood, dark)],
  ['cabinet', (place, { wood, dark }) => cabinet(place, dark, wood)],
  ['sofa', (place) => sofa(place, 0x8a2a20)],
  [
    'lamp',
    (place, { itemId }) => {
      const ofGlass = itemId.includes('glass');
      standingLamp(place, ofGlass ? GOLD : polish(HALL.brass), ofGlass);
    },
  ],
  ['chandelier', (place, { H }) => chandelier(place.at([0, H, 0]), 0.8, 8)],
  ['chime', (place, { H }) => shellChime(place.at([0, H, 0]))],
  ['flower_pot', (place) => pottedPlant(place)],
  ['bouquet', (place) => bouquet(place)],
  ['jewelry', (place) => jewelStand(place)],
  ['necklace', (place) => jewelStand(place)],
  ['crystal_ornament', (place) => crystals(place)],
  ['copper_pot', (place) => copperPot(place)],
  ['bed', (place, { wood }) => bed(place, wood)],
  ['shrine', (place) => shrine(place)],
];

/**
 * Draws any item around the middle of its footprint, its front +z. One that nobody knows arrives in a crate. `word` is
 * what it is, where its id says more than one thing.
 */
export function drawFurniture(place: Place, itemId: string, H: number, word = itemId): void {
  const treasure = lookup(TREASURES, itemId, undefined);
  if (treasure) {
    treasure(place);
    return;
  }
  const fine = itemId.includes('ancient') || itemId.includes('hardwood');
  const [wood, dark] = fine ? [0x5a2a14, 0x3a1a0c] : [HALL.teak, HALL.teakDark];
  const draw = WORDS.find(([known]) => word.includes(known))?.[1] ?? crate;
  draw(place, { itemId, wood, dark, H });
}
