/** The lamps of streets, plazas and yards. Their heads glow at night; the light on the ground is the light map's. */

import type { Pieces } from '../../core/pieces.ts';
import { box, cone, cylinder, sphere } from '../../core/shapes.ts';
import { glow } from '../kit/glow.ts';
import { nightGlow } from '../kit/night-glow.ts';

export type PostKind = 'street' | 'plaza' | 'lantern' | 'roadside';

/**
 * The foot stands at height 0; there is no y to give.
 */
export interface LampPost {
  x: number;
  z: number;
  kind: PostKind;
  /** Its turn, which matters where its arm reaches over something. */
  yaw: number;
}

const STONE = 0x9a9284;
const POLE = 0x3a2c22;
const CAP = 0x7a2e22;
const GOLD = 0xc99a2e;

/**
 * Builds the post in a frame at its foot, so that the builders below work around the origin. All
 * but the roadside lantern get a second set of pieces in the same frame, for what is drawn with
 * the night glow; that one brings a glowing material of its own.
 */
export function lampPost(pieces: Pieces, { x, z, kind, yaw }: LampPost): void {
  const at = pieces.frame([x, 0, z], yaw).telling();
  if (kind === 'roadside') roadsideLantern(at);
  else if (kind === 'lantern') gardenLantern(at, at.in(nightGlow));
  else if (kind === 'street') streetLamp(at, at.in(nightGlow));
  else plazaLamp(at, at.in(nightGlow));
}

/** Its arm reaches towards +x. */
function roadsideLantern(pieces: Pieces): void {
  pieces.place(box(), 0x4a2f1c, [0, 0.75, 0], [0.08, 1.5, 0.08]);
  // From x = -0.04, the back of the post, to 0.36, past the lantern's middle at 0.3.
  pieces.place(box(), 0x4a2f1c, [0.16, 1.48, 0], [0.4, 0.05, 0.05]);
  pieces.place(box(), 0x8a8478, [0, 0.03, 0], [0.22, 0.06, 0.22]);
  const { material, tint } = glow(0xd8402a, 0.9);
  pieces.in(material).place(sphere(8, 6), tint, [0.3, 1.3, 0], [0.26, 0.325, 0.26]);
}

/**
 * The parameter `glow` hides the imported function of that name: here it is the pieces for the
 * shining part.
 */
function gardenLantern(pieces: Pieces, glow: Pieces): void {
  pieces.place(box(), STONE, [0, 0.08, 0], [0.26, 0.16, 0.26]);
  pieces.place(cylinder(6), POLE, [0, 0.8, 0], [0.07, 1.5, 0.07]);
  pieces.place(box(), POLE, [0.15, 1.52, 0], [0.32, 0.05, 0.05]);
  // It spans 1.14 to 1.46 in height; the two caps overlap its ends, and the upper one stops just
  // under the arm.
  glow.place(sphere(6, 4), 0xffffff, [0.28, 1.3, 0], [0.26, 0.32, 0.26]);
  pieces.place(cylinder(6), CAP, [0.28, 1.47, 0], [0.16, 0.04, 0.16]);
  pieces.place(cylinder(6), CAP, [0.28, 1.13, 0], [0.14, 0.04, 0.14]);
}

function streetLamp(pieces: Pieces, glow: Pieces): void {
  pieces.place(box(), STONE, [0, 0.06, 0], [0.22, 0.12, 0.22]);
  // The pole ends at 1.85, inside the lamp box that begins at 1.8, so that no gap shows.
  pieces.place(cylinder(6), POLE, [0, 0.95, 0], [0.07, 1.8, 0.07]);
  glow.place(box(), 0xffffff, [0, 1.92, 0], [0.2, 0.24, 0.2]);
  pieces.place(cone(4, true), CAP, [0, 2.1, 0], [0.36, 0.16, 0.36]);
  pieces.place(sphere(6, 4), CAP, [0, 2.2, 0], 0.06);
}

function plazaLamp(pieces: Pieces, glow: Pieces): void {
  pieces.place(box(), STONE, [0, 0.1, 0], [0.36, 0.2, 0.36]);
  pieces.place(cylinder(6), POLE, [0, 1.35, 0], [0.1, 2.5, 0.1]);
  // The bar reaches 0.49 to either side and so runs through both heads, which are centred at 0.42.
  pieces.place(box(), POLE, [0, 2.62, 0], [0.98, 0.06, 0.06]);
  for (const x of [-0.42, 0.42]) {
    pieces.place(cylinder(6), POLE, [x, 2.72, 0], [0.02, 0.16, 0.02]);
    glow.place(box(), 0xffffff, [x, 2.52, 0], [0.22, 0.28, 0.22]);
    pieces.place(cone(4, true), CAP, [x, 2.72, 0], [0.38, 0.14, 0.38]);
  }
  pieces.place(sphere(6, 4), GOLD, [0, 2.75, 0], [0.12, 0.16, 0.12]);
}
