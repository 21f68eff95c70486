/** What comes out of the sea. */

import { sphere } from '../../core/shapes.ts';
import { HALL, type Place, U } from '../kit/place.ts';
import { shaded } from '../kit/tones.ts';

const body = () => sphere(8, 6);

/** A fish, half a metre long, swimming towards +x. */
export function fish(place: Place, colour: number): void {
  const dark = shaded(colour, 0.72);
  place.add(body(), [0, 0, 0], [0.42, 0.17, 0.12], colour);
  place.add(body(), [0.01, -0.025, 0], [0.36, 0.12, 0.122], shaded(colour, 1.3));
  place.add(U.cone4, [-0.02, 0.08, 0], [0.22, 0.1, 0.02], dark);
  // Two lobes of a tail, and a fin on either side.
  for (const side of [-1, 1]) {
    place.add(U.cone4, [-0.25, 0.04 * side, 0], [0.09, 0.16, 0.025], dark, [0, 0, -Math.PI / 2 + 0.5 * side]);
    place.add(U.cone4, [0.05, -0.03, 0.06 * side], [0.07, 0.1, 0.02], dark, [0.6 * side, 0, 2]);
    place.sph([0.14, 0.025, 0.046 * side], [0.045, 0.045, 0.03], HALL.white);
    place.sph([0.15, 0.025, 0.057 * side], [0.025, 0.028, 0.016], HALL.ink);
  }
}

/** A fish on its side, as it lies on ice and in baskets; its eye looks up. */
export function lyingFish(place: Place, colour: number, turn = 0, size = 1): void {
  fish(place.at([0, 0.055 * size, 0], [0, turn, 0], size).at([0, 0, 0], [-Math.PI / 2 + 0.2, 0, 0]), colour);
}

/** A crab that looks towards +z. */
export function crab(place: Place, colour = 0xd8502a): void {
  const dark = shaded(colour, 0.8);
  place.add(body(), [0, 0.06, 0], [0.26, 0.11, 0.19], colour);
  for (const side of [-1, 1]) {
    place.sph([0.045 * side, 0.13, 0.07], [0.035, 0.05, 0.035], HALL.ink);
    place.cyl([0.15 * side, 0.06, 0.08], [0.035, 0.12, 0.035], dark, [0.9, 0, -0.9 * side]);
    place.add(body(), [0.18 * side, 0.07, 0.15], [0.09, 0.07, 0.12], colour);
    for (let i = 0; i < 3; i++)
      place.cyl([0.15 * side, 0.035, 0.03 - 0.05 * i], [0.022, 0.14, 0.022], dark, [0.2 * i, 0, 1.1 * side]);
  }
}

/** A round woven basket, 0.6 m across, with fish on top. */
export function fishBasket(place: Place, colours: readonly number[], h = 0.46): void {
  const rings = Math.round(h / 0.1);
  for (let i = 0; i < rings; i++) {
    const w = 0.5 + (0.12 * i) / rings;
    place.cyl([0, (i + 0.5) * (h / rings), 0], [w, h / rings - 0.01, w], i % 2 ? 0xb08a4e : HALL.bamboo);
  }
  place.add(U.torus, [0, h, 0], [0.62, 0.62, 0.6], 0x9a7440, [Math.PI / 2, 0, 0]);
  place.cyl([0, h - 0.02, 0], [0.54, 0.03, 0.54], 0x5a4026);
  colours.forEach((colour, i) => {
    const a = 2.1 * i + 0.4;
    lyingFish(place.at([0.09 * Math.cos(a), h + 0.035 * i, 0.09 * Math.sin(a)]), colour, a + 1.2, 0.9);
  });
}
