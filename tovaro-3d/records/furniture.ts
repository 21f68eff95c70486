/** Pieces of furniture, and the floors that they stand on. */

import type { Id } from './basics.ts';

/** A piece that stands freely: metres from the middle of its floor, z towards the street, and degrees. */
export interface FreePiece {
  id: Id;
  itemId: string;
  x: number;
  z: number;
  rot?: number;
  /** The footprint that the server reckons with; without it that of the model counts. */
  place?: PieceSize;
  /** Comes back in `furnishTap`. */
  special?: boolean;
  /** Where it stands, if its id does not say it. */
  area?: 'yard';
}

export interface PieceSize {
  w: number;
  d: number;
  mount?: 'floor' | 'wall' | 'ceiling';
}

/** A piece on one of the home's numbered places. */
export interface SlotPiece {
  itemId: string;
  roomSlot: number;
  /** Degrees. */
  rotation?: number;
}

/** A rectangle on the floor, turned about its middle: metres and degrees. */
export interface FloorArea {
  id: string;
  x: number;
  z: number;
  w: number;
  d: number;
  rot?: number;
}

/** Where furniture may stand. What is left out follows from the level of the house. */
export interface FloorPlan {
  /** Width and depth. */
  W?: number;
  D?: number;
  /** The steps that places (metres) and headings (degrees) snap to. */
  grid?: number;
  rotStep?: number;
  /** What pieces keep from the walls, and how deep the way in stays free. */
  wallGap?: number;
  doorClear?: number;
  door?: { x: number; width: number };
  /** What belongs to the house; one may stand on a rug. */
  fixed?: (FloorArea & { rug?: boolean })[];
  /** What must stay free, and the code that says so. */
  keepout?: (FloorArea & { code?: string })[];
}

/** All that stands somewhere. A piece may also be only named. */
export type Pieces = (FreePiece | SlotPiece | string)[];
