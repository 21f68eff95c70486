/** What a treasure hunter brings along: a hat with a wide brim, a telescope and a shovel. */

import type { PetParts } from '../../../art/pets/types.ts';
import { type Pieces, shapeOf } from '../../../core/pieces.ts';
import { box, cone, cylinder, sharedShape, sphere } from '../../../core/shapes.ts';
import { type Prop, thing } from '../attach.ts';
import { shine, shiny } from './chest.ts';

const FELT = 0xb8935a;

function hat(pieces: Pieces): void {
  pieces.place(cylinder(18), FELT, [0, 0, 0], [1.24, 0.04, 1.16]);
  pieces.place(cylinder(18, 0.86), FELT, [0, 0.12, 0], [0.72, 0.24, 0.68]);
  pieces.place(sphere(12, 8), FELT, [0, 0.23, 0], [0.62, 0.14, 0.58]);
  pieces.place(cylinder(18, 0.97), 0x5a3a1e, [0, 0.05, 0], [0.74, 0.07, 0.7]);
}

function shovel(pieces: Pieces): void {
  pieces.place(cylinder(8), 0x8a5a2e, [0, 0.05, 0], [0.05, 0.8, 0.05]);
  pieces.place(box(), 0x8a5a2e, [0, 0.45, 0], [0.18, 0.04, 0.04]);
  pieces.place(box(), 0x9aa0a8, [0, -0.42, 0.02], [0.24, 0.26, 0.03]);
  pieces.place(cone(4, true), 0x9aa0a8, [0, -0.6, 0.02], [0.34, 0.1, 0.042], [Math.PI, 0, 0]);
}

/** Forwards from the eye. */
function telescope(pieces: Pieces): void {
  const along = [Math.PI / 2, 0, 0] as const;
  pieces.place(cylinder(12), shine(0xc9a24a, 0.2), [0, 0, 0.12], [0.13, 0.24, 0.13], along);
  pieces.place(cylinder(12), shine(0xc9a24a, 0.2), [0, 0, 0.32], [0.17, 0.2, 0.17], along);
  pieces.place(cylinder(12), shine(0x5a3a1e, 0), [0, 0, 0.24], [0.185, 0.05, 0.185], along);
  pieces.place(cylinder(12), shine(0x9fd0e8, 0.4), [0, 0, 0.422], [0.14, 0.01, 0.14], along);
}

export function makeHat({ look }: PetParts): Prop {
  const object = thing(sharedShape('explorer hat', () => shapeOf(hat)));
  object.position.y = look.form === 'sprite' ? -0.08 : 0.02;
  object.rotation.x = -0.12;
  object.userData.hat = true;
  return { object };
}

export const makeShovel = (): Prop => ({ object: thing(sharedShape('treasure shovel', () => shapeOf(shovel))) });

export function makeTelescope({ eyes }: PetParts): Prop {
  const object = thing(
    sharedShape('telescope', () => shapeOf(telescope)),
    shiny,
  );
  const left = eyes.reduce((most, eye) => (eye.position.x > most.x ? eye.position : most), { x: 0, y: 0.7, z: 0.5 });
  object.position.set(left.x, left.y, left.z + 0.06);
  return { object };
}
