/** A wheel on which blades are ground. */

import { IRON } from '../../../art/furniture/tools.ts';
import { HALL, type Place, polish } from '../../../art/kit/place.ts';
import { sparks, spin } from './effects.ts';
import type { RoomKit } from './kit.ts';

interface GrindstoneOptions {
  /** Across the stone. */
  w?: number;
  /** Turns to the right (1) or to the left (-1); sparks fly that way. */
  way?: 1 | -1;
  wood?: number;
  /** Whether something is being ground at a time. */
  grinds?: (t: number) => boolean;
}

/** Its front is +z; the top of the stone lies at 0.45 m and half its width. */
export function grindstone(kit: RoomKit, place: Place, options: GrindstoneOptions = {}): void {
  const { w = 0.7, way = 1, wood = HALL.teakDark, grinds } = options;
  const [axle, span] = [0.45 + w / 4, w + 0.24];
  for (const z of [-0.17, 0.17]) {
    place.box([0, axle, z], [span, 0.08, 0.07], wood);
    for (const x of [-1, 1])
      place.box([x * (span / 2 - 0.03), axle / 2, z], [0.08, axle, 0.08], wood, [0, 0, 0.12 * x]);
  }
  for (const x of [-1, 1]) place.box([x * (span / 2), 0.16, 0], [0.06, 0.06, 0.4], wood);
  // The trough that keeps the stone wet.
  place.box([0, axle - 0.42 * w, 0], [0.9 * w, 0.2 * w, 0.24], HALL.teak);
  place.box([0, axle - 0.34 * w, 0], [0.84 * w, 0.05 * w, 0.2], polish(0x3a5a68));
  const stone = place.moving(
    [0, axle, 0],
    (part) => {
      const lying = [Math.PI / 2, 0, 0] as const;
      part.cyl([0, 0, 0], [w, 0.13, w], 0x807a70, lying);
      part.cyl([0, 0, 0], [0.9 * w, 0.138, 0.9 * w], 0x8c867c, lying);
      for (let i = 0; i < 5; i++)
        part.box([0.22 * w * Math.cos(1.26 * i), 0.22 * w * Math.sin(1.26 * i), 0.07], [0.05, 0.05, 0.004], 0x6a645c);
      part.cyl([0, 0, 0], [0.08, 0.5, 0.08], IRON, lying);
      part.box([0.08, 0, 0.26], [0.2, 0.035, 0.03], IRON);
      part.cyl([0.16, 0, 0.32], [0.04, 0.12, 0.04], HALL.teakLight, lying);
    },
    undefined,
    true,
  );
  spin(kit, stone, -6 * way);
  const top = axle + 0.46 * w;
  sparks(
    kit,
    place,
    9,
    (q, i) => [way * (0.1 * w + 0.65 * q), top + 0.3 * q - q * q, 0.12 * q * ((i % 3) - 1)],
    grinds,
  );
}
