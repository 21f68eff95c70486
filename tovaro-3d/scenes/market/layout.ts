/** Where the stalls of a lane stand. The entrance lies at z = 7.2; the lane runs towards −z. */

import { Vector3 } from 'three';
import type { RoomBox } from '../../services/input/orbit.ts';
import type { MarketStall } from './records.ts';

export interface PlacedStall {
  s: MarketStall;
  /** −1 the left row, +1 the right one; both look into the lane. */
  side: -1 | 1;
  z: number;
  slot: number;
}

export interface LaneLayout {
  placed: PlacedStall[];
  /** The far end. */
  zEnd: number;
}

/** Between two stalls of a row, and from the middle of the lane to a stall. */
const SPACING = 2.6;
export const ASIDE = 2.75;

/** The camera stays between the signs of the two rows: beyond, it would only see the backs of stalls and houses. */
export const AISLE: RoomBox = {
  x0: -1.6,
  x1: 1.6,
  y0: 0,
  y1: Number.POSITIVE_INFINITY,
  z0: Number.NEGATIVE_INFINITY,
  z1: Number.POSITIVE_INFINITY,
};

export function layLane(stalls: readonly MarketStall[]): LaneLayout {
  const byFacing = stalls.some(({ facing }) => facing);
  const rows = { [-1]: 0, 1: 0 };
  const placed = stalls.map((s, slot): PlacedStall => {
    const left = byFacing ? s.facing === 'east' : slot % 2 === 0;
    const side = left ? -1 : 1;
    const row = rows[side]++;
    return { s, side, slot, z: -2.4 - row * SPACING };
  });
  const count = Math.max(3, rows[-1], rows[1]);
  return { placed, zEnd: -2.4 - (count - 1) * SPACING - 2.6 };
}

/** The turn of a stall, whose front looks along its own +z. */
export const yawOf = ({ side }: PlacedStall): number => (-side * Math.PI) / 2;

/** The corners of a stall's front, its awning and its sign. */
export const outlineOf = ({ side, z }: PlacedStall): Vector3[] =>
  [-1, 1].flatMap((along) => [
    new Vector3(side * (ASIDE - 0.75), 0, z + 1.1 * along),
    new Vector3(side * (ASIDE - 0.95), 2.3, z + 1.1 * along),
    new Vector3(side * (ASIDE + 0.85), 2.6, z + 1.1 * along),
    // The sign leans, with one end nearer.
    new Vector3(side * (ASIDE - 1.35 + 0.38 * along), 2.2, z + 0.7 * along),
  ]);
