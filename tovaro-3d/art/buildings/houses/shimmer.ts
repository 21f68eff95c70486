/**
 * Light and living water: translucent parts that never stand still. The shader moves them, so that
 * a chunk draws all of them at once.
 */

import { type BufferGeometry, CylinderGeometry, MeshBasicMaterial, RingGeometry } from 'three';
import { shared } from '../../../core/dispose.ts';
import { hook, inject } from '../../../core/material.ts';
import { linearRgb } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { keepMoving, moving } from '../../kit/moving.ts';
import type { ModelSite } from '../../kit/site.ts';

/** The shader goes by their order. */
const KINDS = ['ring', 'column', 'veil', 'mote', 'water', 'ripple'] as const;
type Kind = (typeof KINDS)[number];

/** The most kinds that a colour's fourth channel can tell apart. */
const ROOM = 8;

const material = moving(
  shared(
    new MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      premultipliedAlpha: true,
      depthWrite: false,
      name: 'shimmer',
    }),
  ),
  'shimmer',
  `
    float kind = color.a * ${ROOM}.0 + 0.001;
    float start = fract(kind);
    vCover = 1.0;
    if (kind < 1.0) { // ring
      vColor.a = 0.9;
    } else if (kind < 2.0) { // column
      vColor.a = 0.14 + 0.06 * sin(2.0 * uTime);
      transformed.y += 0.1 * uv.y * sin(2.0 * uTime);
    } else if (kind < 3.0) { // veil
      vColor.a = 0.14 + 0.1 * sin(1.6 * uTime);
      vCover = 0.0;
    } else if (kind < 4.0) { // mote
      float age = fract(0.25 * uTime + start);
      transformed += vec3(0.08 * sin(uTime + 20.0 * start), 1.3 * age, 0.08 * cos(uTime + 20.0 * start));
      transformed -= 0.02 * age * normal;
      vColor.a = 0.8 * (1.0 - age);
      vCover = 0.0;
    } else if (kind < 5.0) { // water
      vColor.a = 0.5 + 0.12 * sin(5.0 * uTime);
      transformed.y += 0.05 * uv.y * sin(7.0 * uTime);
    } else { // ripple
      float age = fract(0.18 * uTime + start);
      transformed.xz += 1.2 * age * vec2(2.0 * uv.x - 1.0, 1.0 - 2.0 * uv.y);
      vColor.a = 0.2 * (1.0 - age);
    }
  `,
);
material.userData.uv = true;
// Light is added to what lies behind it; water covers it.
hook(material, 'cover', (shader) => {
  shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'varying float vCover;');
  let code = inject(shader.fragmentShader, '#include <common>', 'varying float vCover;');
  // Haze swallows light; it does not shine in its place.
  const haze = '#ifdef USE_FOG\ngl_FragColor.rgb -= (1.0 - vCover) * fogFactor * haze;\n#endif';
  code = inject(code, '#include <fog_fragment>', haze);
  shader.fragmentShader = inject(code, '#include <premultiplied_alpha_fragment>', 'gl_FragColor.a *= vCover;');
});

/** An upright tube without lids: radius 0.5, height 1, around the origin. */
export const tube = () => sharedShape('tube', () => new CylinderGeometry(0.5, 0.5, 1, 12, 1, true));

/** A ring on still water, which spreads. */
export const ripple = () => sharedShape('ripple', () => new RingGeometry(0.2, 0.24, 24).rotateX(-Math.PI / 2));

interface Shimmer {
  shape: BufferGeometry;
  colour: number;
  at: Vec3;
  size: Vec3 | number;
  turn?: Vec3;
  /** A mote's share of its way up, or a ripple's of its life, at the clock's start. */
  start?: number;
}

export function shimmer(site: ModelSite, kind: Kind, { shape, colour, at, size, turn, start = 0 }: Shimmer): void {
  const [r, g, b] = linearRgb(colour);
  const what = (KINDS.indexOf(kind) + start) / ROOM;
  site.pieces.in(material).place(shape, [r, g, b, what], at, size, turn);
  keepMoving(site);
}
