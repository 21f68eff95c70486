/** What a sprite holds in its weapon paw, and the shoes on its feet. */

import type { Group, Object3D } from 'three';
import { moveWith } from '../joints.ts';
import { PAW } from '../sprite/build.ts';
import { blob, group, outline, put, ring, rod, star } from '../sprite/forms.ts';
import type { BuilderKit } from '../types.ts';

export function ball(kit: BuilderKit, parent: Object3D): Group {
  const made = moveWith('weapon', group(parent, [PAW[0] + 0.08, PAW[1] + 0.12, PAW[2] + 0.14]));
  outline(kit, blob(kit, made, kit.toon(0xd9ccff), 0.24));
  // Its radius is a little more than the ball's 0.24, so the stripe stands out of the surface
  // instead of vanishing in it.
  put(made, ring(kit, 0.245, 0.03), kit.toon(0xffffff), [0, 0, 0], 1, [0.4, 0.6, 0]);
  return made;
}

export function wand(kit: BuilderKit, parent: Object3D): Group {
  // The parts below are placed in the group's own space, before its tilt and its factor of 1.5:
  // the star's middle, at 0.72, ends up 1.08 from the paw.
  const made = moveWith('weapon', group(parent, PAW, [0, 0, -0.3], 1.5));
  outline(kit, put(made, rod(kit, 0.03, 0.035, 0.72), kit.toon(0x3c3480), [0, 0.3, 0]), 1.15);
  const top = star(kit, 0.16, 0.07, 0.05, { size: 0.015, steps: 3 });
  outline(kit, put(made, top, kit.glow(0xffb8a8, 0.9), [0, 0.72, -0.025]), 1.08);
  return made;
}

/** Built in the space of a foot, whose radii are 1 there. */
export function sneaker(kit: BuilderKit, foot: Object3D): Group {
  const made = group(foot);
  const shape = kit.ball(0.3);
  put(made, shape, kit.toon(0xa891e6), [0, 0, 0], 1.08);
  // The flattened sole reaches down to -0.7 - 0.4 = -1.1, just below the upper's -1.08, and is
  // wider too, so its rim shows.
  put(made, shape, kit.toon(0xffffff), [0, -0.7, 0], [1.12, 0.4, 1.12]);
  return made;
}
