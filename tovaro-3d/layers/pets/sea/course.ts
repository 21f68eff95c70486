/** The course of a trip: where the boat lies, where it fishes, and that no two boats take the same. */

import type { Spot } from '../../../core/motion.ts';
import type { Shore } from '../api.ts';
import { isSea, type SeaWay } from './open-sea.ts';

export interface Figures {
  /** From the shore to the middle of the moored boat, and from there to the fishing ground. */
  mooring: number;
  distance: number;
  /** How far from its middle the pet throws the net, and how much room a moored boat needs. */
  side: number;
  berth: number;
}

export interface Course {
  /** In the world. */
  moored: Spot;
  ground: Spot;
  heading: number;
  /** On which side of the boat the net goes out, 1 for +x. */
  side: 1 | -1;
}

/** From the hand to the middle of the net. */
export const CAST = 1.6;
/** Nets are 1.4 tiles wide to either side: boats that fish keep this far apart. */
const GROUND = 4.6;
/** The straight way out first, then to either side of it. */
const LANES = [0, 1, -1, 2, -2, 3, -3, 4, -4];

const apart = (a: Spot, b: Spot) => Math.hypot(a.x - b.x, a.z - b.z);

/** `distance` is how far the boat wants to sail; `others` are the courses that are taken. */
export function courseOf(
  { x, z, tileAt }: Shore,
  way: SeaWay,
  { mooring, side, berth }: Figures,
  distance: number,
  others: readonly Course[],
): Course {
  const near = mooring + way.shore - 1;
  const room = Math.max(0, way.end - near - mooring - 1);
  const at = (out: number, aside: number): Spot => ({
    x: x + way.x * out + way.z * aside,
    z: z + way.z * out - way.x * aside,
  });
  const wet = (spot: Spot) => isSea(tileAt, spot.x, spot.z);

  function along(lane: number): Course {
    let far = near + Math.min(distance, room);
    const aside = GROUND * lane;
    const reach = side + CAST;
    const [left, right] = [wet(at(far, aside + reach)), wet(at(far, aside - reach))];
    // The net wants water; where there is none on either side, the boat sails on a little. It stays in the water.
    if (!left && !right) far = near + Math.min(distance + 3, room);
    const [moored, ground] = [at(near, berth * lane), at(far, aside)];
    const heading = Math.atan2(ground.x - moored.x, ground.z - moored.z);
    return { moored, ground, heading, side: left || !right ? 1 : -1 };
  }

  const free = ({ moored, ground }: Course) =>
    wet(moored) &&
    wet(ground) &&
    others.every((other) => apart(other.moored, moored) > 0.95 * berth && apart(other.ground, ground) > 0.95 * GROUND);
  const lanes = LANES.map(along);
  return lanes.find(free) ?? lanes[0]!;
}
