/** Iron baskets of coals beside the gates: they smoulder by day and burn high at night. */

import { MeshBasicMaterial } from 'three';
import { dark } from '../../../art/buildings/walls/materials.ts';
import { glow } from '../../../art/kit/glow.ts';
import { moving } from '../../../art/kit/moving.ts';
import { opening } from '../../../art/kit/opening.ts';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { cone, cylinder } from '../../../core/shapes.ts';
import type { Props } from '../props.ts';

/** Where the flames stand, above the ground. */
const COALS = 0.97;

/** The flames of all braziers. Their feet stay where they are, and the tips rise with the night. */
const flames = moving(
  shared(new MeshBasicMaterial({ vertexColors: true, name: 'braziers' })),
  'braziers',
  `
    float phase = 1.7 * position.x + 2.3 * position.z;
    float lick = 1.0 + 0.18 * sin(13.0 * uTime + phase) + 0.1 * sin(23.0 * uTime + 2.0 * phase);
    transformed.y = ${COALS} + (transformed.y - ${COALS}) * (0.35 + 0.65 * uNight) * lick;
    transformed.x += 0.05 * uv.y * sin(9.0 * uTime + phase);
  `,
);
// The sway in the shader reads `uv.y`, so the shape of the flames has to carry uv.
flames.userData.uv = true;
hook(opening(flames), 'night', (shader) => {
  // The uniforms are taken over as the same objects, so a new value set in `dark` reaches the
  // flames without further work.
  Object.assign(shader.uniforms, dark);
  shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'uniform float uNight;');
});

export function brazier(props: Props, x: number, z: number): void {
  const at = props.frame(x, z);
  at.put(cylinder(8, 0.79), [0, 0.06, 0], [0.56, 0.12, 0.56], 0x8a8274);
  at.put(cylinder(6, 0.7), [0, 0.43, 0], [0.2, 0.62, 0.2], 0x3a302a);
  for (let k = 0; k < 3; k++) {
    const angle = (2 * Math.PI * k) / 3;
    // The frame turns with each leg, by 0°, 120° and 240°, so one place and one tilt serve for all
    // three.
    at.frame(0, 0, angle).box([0.12, 0.72, 0], [0.04, 0.3, 0.04], 0x2e2620, [0, 0, -0.5]);
  }
  at.put(cylinder(10, 1.88), [0, 0.86, 0], [0.32, 0.2, 0.32], 0x4a3a2c);
  at.cyl([0, 0.95, 0], [0.62, 0.04, 0.62], 0xa8782c);
  at.cyl([0, COALS, 0], [0.5, 0.02, 0.5], glow(0xff5a1a, 0.9));
  const burning = at.pieces.soft().in(flames);
  for (let k = 0; k < 5; k++) {
    // The four outer flames go down from 0.4 to 0.25 in steps of 0.05; the fifth stands in the
    // middle, 0.62 high. By day the shader leaves 0.35 of that, about 0.22 before the flicker.
    const [r, high, colour] = k === 4 ? [0, 0.62, 0xffc04a] : [0.12, 0.4 - 0.05 * k, k % 2 ? 0xffa030 : 0xff6a1a];
    // A cone is placed by its middle, so half its height lifts its base onto the coals. The shader
    // stretches from that same height; a base anywhere else would move with the flicker.
    const foot = [r * Math.cos(1.57 * k), COALS + high / 2, r * Math.sin(1.57 * k)] as const;
    burning.place(cone(5), colour, foot, [0.24, high, 0.24]);
  }
}
