/** Windows as one sees them from inside. The origin is the middle of the sill, on the wall's face; the room lies at +z. */

import { ring } from '../../core/shapes.ts';
import { glow } from '../kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../kit/place.ts';
import { archTop } from '../kit/shapes.ts';

export interface WindowOptions {
  wood?: number;
  /** What the sky looks like. */
  sky: number;
  /**
   * Expected from 0 for full day to 1 for full night; a value above 4/3 would turn the colour
   * factor in `dimmed` negative.
   */
  night: number;
  arched?: boolean;
  /** Wooden wings that stand open into the room. */
  shutters?: boolean;
  /** A box of flowers on the sill. */
  flowers?: boolean;
}

/**
 * Scales red, green and blue alike, down to a quarter at night 1. There 0x8fb87a becomes 0x242e1f:
 * 143, 184 and 122 turn into 36, 46 and 31.
 */
const dimmed = (colour: number, night: number) => {
  const share = 1 - 0.75 * night;
  const channel = (shift: number) => Math.round(((colour >> shift) & 255) * share) << shift;
  return channel(16) | channel(8) | channel(0);
};

export function windowView(place: Place, w: number, h: number, options: WindowOptions): void {
  const { wood = HALL.teakDark, sky, night, arched = false, shutters = false, flowers = false } = options;
  // Falls from 0.55 by day to 0.15 at night 1. The sky keeps its colour and only loses this
  // strength, while the land is dimmed in colour as well.
  const light = 0.55 - 0.4 * night;
  place.box([0, h / 2, 0.006], [w, h, 0.01], glow(sky, light));
  if (arched) place.add(archTop(), [0, h, 0.006], [w, 0.8 * w, 0.01], glow(sky, light));
  // Hills and a tree, far away.
  const hill = (x: number, across: number, rise: number, z: number, colour: number) =>
    place.add(archTop(), [x * w, 0, z], [across * w, 2 * rise * h, 0.008], glow(dimmed(colour, night), 0.6 * light));
  // The land is layered by small steps in z: this hill, the nearer one, then the tree, all behind
  // the bars at 0.024. Across, the hills end at -0.49 and 0.49 of the width, just inside the pane.
  hill(-0.16, 0.66, 0.3, 0.01, 0x8fb87a);
  hill(0.2, 0.58, 0.2, 0.013, 0x6f9f5a);
  place.sph([0.22 * w, 0.36 * h, 0.014], [0.2 * w, 0.2 * w, 0.01], glow(dimmed(0x558a48, night), 0.6 * light));
  for (const side of [-1, 1]) place.box([side * (w / 2 + 0.03), h / 2, 0.03], [0.08, h + 0.08, 0.07], wood);
  place.box([0, h / 2, 0.024], [0.035, h, 0.03], wood);
  place.box([0, 0.62 * h, 0.024], [w, 0.035, 0.03], wood);
  if (arched) {
    place.add(ring(0.06, 14, 6, Math.PI), [0, h, 0.03], [w + 0.06, 0.8 * w + 0.06, 0.6], wood);
    // Carries the upright bar on from h to h + 0.4 * w, half of the 0.8 * w by which the arch is
    // scaled.
    place.box([0, h + 0.2 * w, 0.024], [0.035, 0.4 * w, 0.03], wood);
  } else place.box([0, h + 0.03, 0.03], [w + 0.16, 0.08, 0.08], wood);
  place.box([0, -0.02, 0.07], [w + 0.22, 0.06, 0.16], wood);
  if (shutters)
    for (const side of [-1, 1]) {
      // The first step sets and turns the hinge just outside the frame; the second moves a quarter
      // of the width along the turned wing. As a wing is w / 2 wide, its inner edge then lies on
      // the hinge.
      const wing = place.at([side * (w / 2 + 0.07), h / 2, 0.05], [0, side * 0.35, 0]).at([(side * w) / 4, 0, 0]);
      wing.box([0, 0, 0], [w / 2, h, 0.03], HALL.teakLight);
      for (let i = 0; i < 5; i++) wing.box([0, (i - 2) * 0.17 * h, 0.018], [w / 2 - 0.09, 0.11 * h, 0.016], HALL.teak);
    }
  if (!flowers) return;
  place.box([0, 0.06, 0.12], [0.8 * w, 0.13, 0.13], 0x9a5230);
  for (let i = 0; i < 6; i++) {
    // Spreads six plants evenly about the middle, from -0.31 to 0.31 of the width, so they stay
    // inside a box that reaches 0.4 to each side.
    const x = ((i + 0.5) / 6 - 0.5) * 0.74 * w;
    place.sph([x, 0.15, 0.12], [0.14, 0.12, 0.12], i % 2 ? 0x4f7d3a : 0x5f8f45);
    place.sph([x, 0.21, 0.15], [0.07, 0.06, 0.07], [0xe8607a, 0xf2c040, 0xffffff][i % 3]!);
  }
}

/** A picture in a gilded frame: hills, a river and a sun. */
export function painting(place: Place, w: number, h: number): void {
  // Unlike the window, the picture has its origin in its middle. Each layer's front lies a little
  // further out than the last (0.055, 0.061, 0.066), or the gold would hide the rest.
  place.box([0, 0, 0.03], [w + 0.16, h + 0.16, 0.05], GOLD);
  place.box([0, 0, 0.056], [w + 0.04, h + 0.04, 0.01], HALL.teakDark);
  place.box([0, 0, 0.06], [w, h, 0.012], 0xe8c890);
  place.sph([0.24 * w, 0.2 * h, 0.066], [0.13 * w, 0.13 * w, 0.006], 0xe8784a);
  for (const [x, y, rx, ry, tone] of [
    [-0.2, -0.1, 0.56, 0.5, 0x8aa8a0],
    [0.2, -0.16, 0.56, 0.4, 0x5f8a74],
    [-0.08, -0.3, 0.8, 0.36, 0x3f6e52],
  ] as const)
    place.add(U.sph, [x * w, y * h, 0.067], [rx * w, ry * h, 0.008], tone);
  place.box([0, -0.42 * h, 0.069], [w, 0.16 * h, 0.01], 0x6aa0c0);
  for (const [x, y] of [
    [-0.12, -0.36],
    [-0.05, -0.3],
  ] as const)
    place.cone([x * w, y * h, 0.074], [0.1 * w, 0.14 * h, 0.006], HALL.white);
}
