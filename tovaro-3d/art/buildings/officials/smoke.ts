/** Smoke over chimneys: a few puffs that rise, grow and fade in the shader, one mesh for a whole chunk. */

import { MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { linearRgb } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { sphere } from '../../../core/shapes.ts';
import type { FlagSite } from '../../kit/flag.ts';
import { keepMoving, moving } from '../../kit/moving.ts';

const PUFFS = 4;
const SIZE = 0.3;
const RISE = 2.4;

/**
 * A puff's own head start is the fourth channel of its colour. It waits at the height of that age, so that the
 * mesh reaches as high as its smoke.
 */
const smokeMaterial = moving(
  shared(new MeshLambertMaterial({ vertexColors: true, transparent: true, depthWrite: false, name: 'smoke' })),
  'smoke',
  `
    float start = color.a;
    float q = fract(0.18 * uTime + start);
    transformed -= ${SIZE / 2} * normal + vec3(0.0, ${RISE} * start, 0.0);
    transformed += vec3(0.8 * q, ${RISE} * q, 0.2 * sin(6.0 * q + 9.0 * start));
    transformed += (0.125 + 0.35 * q) * normal;
    // Thin towards the rim, like smoke and unlike a bubble.
    vec3 seen = normalize((modelViewMatrix * vec4(transformed, 1.0)).xyz);
    float rim = pow(max(0.0, dot(normalize(normalMatrix * normal), -seen)), 1.5);
    vColor.a = 0.6 * rim * smoothstep(0.0, 0.12, q) * (1.0 - smoothstep(0.5, 1.0, q));
  `,
);

/** Smoke from a chimney's mouth; none on the low tier. */
export function smoke(site: FlagSite, [x, y, z]: Vec3): void {
  if (site.low) return;
  const p = site.pieces.in(smokeMaterial);
  const [r, g, b] = linearRgb(0xd8d4cc);
  for (let i = 0; i < PUFFS; i++) {
    const start = i / PUFFS;
    p.place(sphere(10, 8), [r, g, b, start], [x, y + RISE * start, z], SIZE);
  }
  keepMoving(site);
}
