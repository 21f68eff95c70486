/** Things of brick. */

import type { Vec3 } from '../../core/pieces.ts';
import { tileHash } from '../../core/random.ts';
import type { Place } from '../kit/place.ts';
import { shaded } from '../kit/tones.ts';

const COURSE = 0.17;
const BRICK = 0.36;

/** A block whose front and sides are laid in courses; it stands on the origin. */
export function masonry(place: Place, [w, h, d]: Vec3, colour: number): void {
  place.box([0, h / 2, 0], [w, h, d], shaded(colour, 0.62));
  const courses = Math.round(h / COURSE);
  const tall = h / courses;
  const face = (wall: Place, length: number, seed: number) => {
    const count = Math.max(1, Math.round(length / BRICK));
    const step = length / count;
    for (let row = 0; row < courses; row++)
      for (let i = 0; i <= count; i++) {
        // Every second course begins with half a brick.
        const from = Math.max(0, (i - (row % 2) / 2) * step);
        const to = Math.min(length, (i + 1 - (row % 2) / 2) * step);
        if (to - from < 0.04) continue;
        const tone = 0.88 + 0.26 * tileHash(i, row, seed);
        wall.box(
          [(from + to - length) / 2, (row + 0.5) * tall, 0],
          [to - from - 0.022, tall - 0.022, 0.03],
          shaded(colour, tone),
        );
      }
  };
  face(place.at([0, 0, d / 2]), w, 1);
  face(place.at([w / 2, 0, 0], [0, Math.PI / 2, 0]), d, 2);
  face(place.at([-w / 2, 0, 0], [0, -Math.PI / 2, 0]), d, 3);
}
