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

interface Making {
  itemId: string;
  wood: number;
  dark: number;
  /** The height of the ceiling. */
  H: number;
}

type Draw = (place: Place, making: Making) => void;

/** Where a guest's room, which has a few places of each kind, puts a piece; null for what only its owner sees. */
export type GuestPlace = 'floor' | 'wall' | 'ceiling' | null;

/** By the whole id. */
const TREASURES: Readonly<Record<string, readonly [guests: GuestPlace, draw: Draw]>> = {
  furniture_mithril_lamp: ['wall', mithrilLamp],
  furniture_rosewood_cabinet: ['wall', rosewoodCabinet],
  furniture_leather_cushion: ['floor', leatherCushion],
};

/** The first word that an id contains decides. */
const WORDS: readonly (readonly [word: string, guests: GuestPlace, draw: Draw])[] = [
  [
    'table',
    'floor',
    (place, { wood, dark }) => {
      table(place, [1.1, 0.73, 0.8], wood, dark);
      place.box([0, 0.735, 0], [0.9, 0.01, 0.26], HALL.red);
      for (const side of [-1, 1]) place.box([0.41 * side, 0.738, 0], [0.03, 0.01, 0.26], HALL.gold);
      teapot(place.at([-0.08, 0.74, 0], [0, 0.5, 0]), 0x2f5a5a, 0.85);
      cup(place.at([0.2, 0.74, 0.06]));
      cup(place.at([0.24, 0.74, -0.12]));
    },
  ],
  ['chair', 'floor', (place, { wood, dark }) => chair(place, wood, dark)],
  ['cabinet', 'wall', (place, { wood, dark }) => cabinet(place, dark, wood)],
  ['sofa', 'floor', (place) => sofa(place, 0x8a2a20)],
  [
    'lamp',
    'wall',
    (place, { itemId }) => {
      const ofGlass = itemId.includes('glass');
      standingLamp(place, ofGlass ? GOLD : polish(HALL.brass), ofGlass);
    },
  ],
  ['chandelier', null, (place, { H }) => chandelier(place.at([0, H, 0]), 0.8, 8)],
  ['chime', 'ceiling', (place, { H }) => shellChime(place.at([0, H, 0]))],
  ['flower_pot', 'floor', (place) => pottedPlant(place)],
  ['bouquet', null, (place) => bouquet(place)],
  ['jewelry', 'wall', (place) => jewelStand(place)],
  ['necklace', null, (place) => jewelStand(place)],
  ['crystal_ornament', null, (place) => crystals(place)],
  ['pot', 'floor', (place) => copperPot(place)],
  ['bed', 'floor', (place, { wood }) => bed(place, wood)],
  ['shrine', 'wall', (place) => shrine(place)],
];

const rowOf = (itemId: string) => WORDS.find(([word]) => itemId.includes(word));

/** What a piece is in a guest's room, and where it stands there. */
export function guestPiece(itemId: string): { word: string; where: GuestPlace } {
  // A bed with a lamp is a bed.
  const [word, guests] = rowOf(itemId.includes('bed') ? 'bed' : itemId) ?? [itemId, null];
  return { word, where: lookup(TREASURES, itemId, undefined)?.[0] ?? guests };
}

/**
 * Draws any item around the middle of its footprint, its front +z. One that nobody knows arrives in a crate. `word` is
 * what it is, where its id says more than one thing.
 */
export function drawFurniture(place: Place, itemId: string, H: number, word = itemId): void {
  const fine = itemId.includes('ancient') || itemId.includes('hardwood');
  const [wood, dark] = fine ? [0x5a2a14, 0x3a1a0c] : [HALL.teak, HALL.teakDark];
  const draw = lookup(TREASURES, itemId, undefined)?.[1] ?? rowOf(word)?.[2] ?? crate;
  draw(place, { itemId, wood, dark, H });
}
