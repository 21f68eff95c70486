/** The people of the rooms: robed clerks behind their counters, and small round pets. */

import { GOLD, HALL, type Place, U } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { cylinder } from '../../../core/shapes.ts';
import type { Anim, Clerk } from './kit.ts';

const ROBE = 0x8a3226;

/** Eyes, cheeks and a smile on the front of a ball, one across, around the origin. */
function face(place: Place): void {
  for (const side of [-1, 1]) {
    const x = 0.2 * side;
    place.sph([x, 0.08, 0.425], [0.16, 0.23, 0.1], HALL.ink);
    // Both glints are shifted the same way for either eye instead of being mirrored, so that the
    // eyes seem lit from one direction.
    place.sph([x + 0.02, 0.13, 0.47], [0.06, 0.075, 0.03], 0xffffff);
    place.sph([x - 0.025, 0.03, 0.475], [0.03, 0.035, 0.02], 0xffffff);
    place.sph([0.33 * side, -0.05, 0.365], [0.13, 0.08, 0.06], 0xf09a90);
  }
  place.sph([0, -0.025, 0.49], [0.07, 0.035, 0.03], HALL.ink);
}

function ear(place: Place, side: number, colour: number): void {
  // `side` mirrors the tilt as well as the place, so both ears lean outwards. The paler cone
  // reaches 0.09 forward against 0.08 here; without that lead it would vanish inside.
  place.cone([0.25 * side, 0.5, 0], [0.2, 0.32, 0.16], colour, [0, 0, -0.25 * side]);
  place.cone([0.25 * side, 0.48, 0.04], [0.11, 0.22, 0.1], 0xf0a8a0, [0, 0, -0.25 * side]);
}

/**
 * The robe, its hem and the shoes stand still in the figure's frame, while head, hands and collar
 * form a moving group, so breathing and turning never shift the feet.
 */
export function clerk(place: Place, [x, y, z]: Vec3, colour: number, anim: (move: Anim) => void): Clerk {
  // Behind a counter it stands higher, and its robe reaches down to the floor.
  const lift = y >= 0.3 ? 0.38 : y >= -0.05 ? 0.48 : 0;
  const height = y + 0.25 + lift;
  const figure = place.at([x, height, z], undefined, 1.3);
  // The floor of `place` in the figure's enlarged units. For y = 0 the height is 0.73 and this is
  // about -0.56, so the robe becomes 0.82 tall and ends at 0.26.
  const floor = -height / 1.3;
  // Far below the floor, as at y = -0.6, the difference turns negative; the minimum keeps the robe
  // from being turned inside out.
  const h = Math.max(0.05, 0.26 - floor);
  figure.add(cylinder(14, 0.78), [0, floor + h / 2, 0], [0.6, h, 0.55], ROBE);
  figure.cyl([0, floor + 0.035, 0], [0.62, 0.05, 0.57], GOLD);
  for (const side of [-1, 1]) figure.sph([0.12 * side, floor + 0.04, 0.25], [0.15, 0.08, 0.16], 0x3a2418);
  const body = figure.moving([0, 0, 0], (part) => {
    const head = part.at([0, 0.42, 0], undefined, 0.6);
    head.sph([0, 0, 0], [1, 0.94, 0.96], colour);
    face(head);
    for (const side of [-1, 1]) {
      ear(head, side, colour);
      part.sph([0.28 * side, 0.24, 0.08], [0.15, 0.17, 0.16], ROBE);
      part.sph([0.27 * side, 0.2, 0.17], [0.1, 0.09, 0.1], colour);
    }
    // The robe's collar and the sash across it.
    part.cyl([0, 0.2, 0], [0.53, 0.1, 0.49], ROBE);
    part.add(U.torus, [0, 0.23, 0], [0.52, 0.49, 0.8], HALL.gold, [Math.PI / 2, 0, 0]);
    part.cyl([0, 0.7, 0], [0.27, 0.06, 0.27], GOLD);
    part.cone([0, 0.83, 0], [0.2, 0.24, 0.2], GOLD);
    part.cyl([0, 0.8, 0], [0.19, 0.02, 0.19], HALL.red);
    part.cone([0, 0.98, 0], [0.08, 0.2, 0.08], GOLD);
  });
  // Taken from the position, so that clerks at different spots seldom move in step, yet each moves
  // alike whenever the room is built.
  const phase = (3.1 * x + 1.7 * z) % 6.28;
  anim((t) => {
    body.scale.y = 1 + 0.025 * Math.sin(1.8 * t + phase);
    body.rotation.y = 0.35 * Math.sin(0.45 * t + phase);
  });
  return { place: figure, body };
}

/**
 * Head and belly share one ball in a frame of 0.62, while hands and feet are measured in the pet's
 * own frame. Nothing moves here; the returned frame lets a caller add more.
 */
export function blob(place: Place, colour: number, p: Vec3, turn: number): Place {
  const pet = place.at(p, [0, turn, 0]);
  const body = pet.at([0, 0.3, 0], undefined, 0.62);
  body.sph([0, 0, 0], [1.02, 0.88, 0.96], colour);
  body.sph([0, -0.14, 0.2], [0.62, 0.5, 0.56], HALL.white);
  face(body);
  for (const side of [-1, 1]) {
    ear(body, side, colour);
    pet.sph([0.3 * side, 0.2, 0.1], [0.12, 0.12, 0.12], colour);
    pet.sph([0.12 * side, 0.035, 0.14], [0.16, 0.08, 0.18], colour);
  }
  return pet;
}
