/** The kinds of ships on the chart, and how large they are, in tiles. */

import { lookup } from '../../core/outside.ts';

interface ShipSize {
  /** Height of the mast's top, over which the name hangs. */
  mast: number;
  /** Where its pet is seen, clear of sails and roofs: how high it stands, and how far before the ship's middle. */
  deck: number;
  pet: number;
  /** Half of the hull's length and of its width. */
  length: number;
  beam: number;
}

const size = (mast: number, deck: number, length: number, beam: number, pet = 0): ShipSize => {
  return { mast, deck, length, beam, pet };
};

// A captain stands at the bow.
const skiff = size(2.7, 0.42, 1.9, 0.4, 1.18);
const gunboat = size(3.15, 0.56, 2.4, 0.75, 1.49);
const warship = size(4.4, 0.97, 2.9, 1, 1.8);
const flagship = size(5.9, 1.3, 3.6, 1.2, 2.23);
// On the platform before its sails.
const galleon = size(3.95, 1.16, 3, 1.2, 2.3);

export const SHIPS = {
  boat: size(1.65, 0.55, 1.2, 0.6, -0.4),
  // On its hatch.
  npc_boat: size(2.3, 0.82, 2, 0.75, 1.1),
  big_ship: size(2.95, 0.85, 2.3, 0.9, 1.6),
  galleon,
  cargo: size(4.9, 1.2, 4.9, 1.4),
  skiff,
  ballista_ship: gunboat,
  warship,
  flagship,
  war_galleon: galleon,
  pirate_sloop: size(2.6, 0.62, 1.8, 0.5),
  pirate_brig: size(3.6, 1, 2.7, 0.9),
  pirate_skiff: skiff,
  pirate_ballista_ship: gunboat,
  pirate_warship: warship,
  pirate_flagship: flagship,
} as const;

export type SeaShip = keyof typeof SHIPS;

/** The kind that a word names; any other word names a boat. */
export function shipOf(word: unknown): SeaShip {
  return lookup(SHIPS, word, null) ? (word as SeaShip) : 'boat';
}
