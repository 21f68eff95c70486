/** Hay and straw, loose, pressed, and stored away for the dry months. */

import type { Vec3 } from '../../core/pieces.ts';
import { tileHash } from '../../core/random.ts';
import { HALL, type Place } from '../kit/place.ts';

export const HAY = 0xd8b860;
const STRAWS = [HAY, 0xc8a44e, 0xe6cc7c] as const;

/** A heap of this size on its origin, with straws that stick out. */
function hayHeap(place: Place, [w, h, d]: Vec3, seed = 0): void {
  place.sph([0, 0.4 * h, 0], [w, 0.8 * h, d], STRAWS[seed % 3]!);
  place.sph([0.12 * w, 0.62 * h, 0], [0.62 * w, 0.7 * h, 0.66 * d], STRAWS[(seed + 2) % 3]!);
  for (let i = 0; i < 16; i++) {
    const [a, up] = [2.4 * i + seed, tileHash(i, seed, 6)];
    const out = 0.5 * Math.sqrt(1 - up * up);
    const p = [w * out * Math.cos(a), h * (0.42 + 0.42 * up), d * out * Math.sin(a)] as const;
    place.box(p, [0.32, 0.018, 0.018], STRAWS[i % 3]!, [a, 2 * a, 0.5 * Math.sin(3 * a)]);
  }
}

/** Pressed and tied twice: 0.9 m long, 0.46 m high. */
export function bale(place: Place, colour: number = HAY): void {
  place.box([0, 0.23, 0], [0.9, 0.44, 0.56], colour);
  for (const x of [-0.26, 0.26]) place.box([x, 0.23, 0], [0.035, 0.46, 0.58], 0x8a5a2a);
  for (let i = 0; i < 18; i++) {
    const [x, y] = [0.84 * (tileHash(i, 1) - 0.5), 0.04 + 0.38 * tileHash(i, 2)];
    place.box([x, y, 0.285], [0.24, 0.014, 0.014], STRAWS[(i + 1) % 3]!, [0, 0, 0.5 * (tileHash(i, 3) - 0.5)]);
  }
}

/** A floor of boards on brackets, full of hay; its back is on a wall at −z. */
export function hayLoft(place: Place, w: number): void {
  place.box([0, 0, 0.55], [w, 0.08, 1.1], HALL.teak);
  place.box([0, -0.03, 1.08], [w, 0.16, 0.1], HALL.teakDark);
  const bays = Math.round(w / 2.8);
  for (let i = 0; i <= bays; i++) {
    const x = (i / bays - 0.5) * (w - 0.5);
    place.box([x, -0.36, 0.5], [0.11, 0.11, 1.15], HALL.teakDark, [-0.6, 0, 0]);
    place.box([x, 0.3, 1.08], [0.08, 0.56, 0.08], HALL.teakDark);
  }
  place.box([0, 0.58, 1.08], [w - 0.4, 0.07, 0.07], HALL.teak);
  for (let i = 0; i < 3 * bays; i++) {
    const x = ((i + 0.5) / (3 * bays) - 0.5) * (w - 0.8);
    if (i % 3 === 1) {
      bale(place.at([x, 0.04, 0.55], [0, 0.2 * Math.sin(i), 0]));
      if (i % 2) bale(place.at([x, 0.5, 0.5], [0, 0.3 * Math.sin(2 * i), 0]), STRAWS[1]);
    } else hayHeap(place.at([x, 0.03, 0.5]), [1.15, 0.6 + 0.3 * tileHash(i, 9), 0.9], i);
  }
}
