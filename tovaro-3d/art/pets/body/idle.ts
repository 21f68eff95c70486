/** How a dragon breathes, beats its wings and blinks while it stands. */

import { MinStd } from '../../../core/random.ts';
import type { PetBodyParts } from '../types.ts';
import { BODY, WING_REST } from './dragon-parts.ts';

const { sin } = Math;
const BLINK = 0.14;

/**
 * With `blinkAt` 2 the eyes are squashed until 2.14, then open and the next moment is drawn from
 * `t` itself. A frame gap over the whole blink just skips it.
 */
function blink(pet: PetBodyParts, t: number): void {
  if (t <= pet.blinkAt) return;
  const closed = t - pet.blinkAt < BLINK;
  for (const eye of pet.eyes) eye.scale.y = closed ? 0.12 : 1;
  if (!closed) pet.blinkAt = t + 2 + 3 * new MinStd(Math.floor(1000 * t)).ratio();
}

export function animatePet(pet: PetBodyParts, t: number): void {
  const { whiskers, wings, tail, orb } = pet.dragon;
  // The body is a unit sphere stretched by `BODY`, so breathing must multiply that radius, not
  // replace it.
  pet.body.scale.y = BODY[1] * (1 + 0.018 * sin(2.2 * t));
  const beat = 0.22 * sin(3.2 * t);
  // Opposite signs mirror the beat; the sweep runs from 0.18 to 0.62.
  wings[0].rotation.y = WING_REST + beat;
  wings[1].rotation.y = -WING_REST - beat;
  whiskers.forEach((whisker, i) => {
    whisker.rotation.y = 0.12 * sin(1.6 * t + i);
    whisker.rotation.z = 0.06 * sin(2.1 * t + i);
  });
  tail.rotation.y = 0.12 * sin(1.3 * t);
  orb.rotation.y = 1.2 * t;
  orb.position.y = 0.05 * sin(2 * t);
  blink(pet, t);
}
