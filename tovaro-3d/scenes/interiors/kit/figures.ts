/** The people of the rooms: robed clerks behind their counters, and small round pets. */

import { C, GOLD, type Place, U } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { Anim } from './kit.ts';

/** A clerk at `p`; gives the frame of the figure, for its plate. */
export function clerk(place: Place, [x, y, z]: Vec3, colour: number, anim: (move: Anim) => void): Place {
  // Behind a counter it stands higher, and its robe reaches down to the floor.
  const lift = y >= 0.3 ? 0.38 : y >= -0.05 ? 0.48 : 0;
  const height = y + 0.25 + lift;
  const figure = place.at([x, height, z], undefined, 1.3);
  const floor = -height / 1.3;
  const h = Math.max(0.05, 0.24 - floor);
  figure.cyl([0, floor + h / 2, 0], [0.5, h, 0.46], 0x7a2a1e);
  figure.cyl([0, floor + 0.03, 0], [0.54, 0.06, 0.5], GOLD);
  for (const side of [-1, 1]) figure.sph([0.11 * side, floor + 0.04, 0.16], [0.13, 0.08, 0.18], 0x3a2418);
  const body = figure.moving([0, 0, 0], (part) => {
    part.sph([0, 0.42, 0], [0.62, 0.56, 0.58], colour);
    for (const side of [-1, 1]) {
      part.cone([0.15 * side, 0.74, 0], [0.11, 0.2, 0.11], colour);
      part.sph([0.31 * side, 0.33, 0.08], [0.12, 0.11, 0.12], colour);
      part.sph([0.1 * side, 0.5, 0.27], [0.06, 0.06, 0.04], C.ink);
    }
    part.add(U.torus, [0, 0.36, 0], [0.62, 0.62, 1.4], C.red, [Math.PI / 2 - 0.35, 0, 0.3]);
    part.cyl([0, 0.2, 0], [0.56, 0.05, 0.52], GOLD);
    part.cyl([0, 0.72, 0], [0.26, 0.05, 0.26], GOLD);
    part.cone([0, 0.86, 0], [0.18, 0.26, 0.18], GOLD);
    part.cone([0, 1.02, 0], [0.08, 0.16, 0.08], GOLD);
  });
  const phase = (3.1 * x + 1.7 * z) % 6.28;
  const yaw = body.rotation.y;
  const tall = body.scale.y;
  anim((t) => {
    body.scale.y = tall * (1 + 0.025 * Math.sin(1.8 * t + phase));
    body.rotation.y = yaw + 0.35 * Math.sin(0.45 * t + phase);
  });
  return figure;
}

export function blob(place: Place, colour: number, p: Vec3, turn: number): Place {
  const pet = place.at(p, [0, turn, 0]);
  pet.sph([0, 0.3, 0], [0.64, 0.54, 0.6], colour);
  for (const side of [-1, 1]) {
    pet.cone([0.13 * side, 0.58, 0], [0.13, 0.17, 0.13], colour);
    pet.sph([0.1 * side, 0.36, 0.27], [0.05, 0.05, 0.03], C.ink);
  }
  return pet;
}
