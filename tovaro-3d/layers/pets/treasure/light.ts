/** The light that treasures throw: a beam up into the sky, sparks and glints. */

import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  CylinderGeometry,
  DoubleSide,
  type Mesh,
  MeshBasicMaterial,
} from 'three';
import { shared } from '../../../core/dispose.ts';
import type { InstancePool } from '../../../core/instances.ts';
import { smooth01 } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { thing } from '../attach.ts';
import { at, fly } from '../swarm.ts';

/** How much of it a tier shows. */
export interface Caps {
  clods: number;
  sparks: number;
  glints: number;
  drops: number;
  beam: boolean;
  /** Glints circle. */
  moving: boolean;
}

export const CAPS: Record<Quality, Caps> = {
  high: { clods: 6, sparks: 10, glints: 8, drops: 6, beam: true, moving: true },
  medium: { clods: 3, sparks: 5, glints: 5, drops: 3, beam: true, moving: true },
  low: { clods: 0, sparks: 0, glints: 3, drops: 0, beam: false, moving: false },
};

const thin = { transparent: true, depthWrite: false };

export const spark = shared(
  new MeshBasicMaterial({ color: 0xfff2a0, opacity: 0.9, blending: AdditiveBlending, ...thin }),
);
// Added to bright paving it would burn into white boxes.
export const glint = shared(new MeshBasicMaterial({ color: 0xffc02a, toneMapped: false }));
// Added to a bright sky it would burn into a white bar.
const light = shared(new MeshBasicMaterial({ vertexColors: true, opacity: 0.5, side: DoubleSide, ...thin }));

/** Solid at its foot; above, it fades away. */
function beamShape(): BufferGeometry {
  const shape = new CylinderGeometry(0.5, 0.5, 1, 16, 4, true).translate(0, 0.5, 0);
  const heights = shape.getAttribute('position');
  const colors = new Float32Array(4 * heights.count);
  for (let i = 0; i < heights.count; i++) colors.set([1, 0.85, 0.35, (1 - heights.getY(i)) ** 1.8], 4 * i);
  return shape.setAttribute('color', new BufferAttribute(colors, 4));
}

export const makeBeam = () => thing(sharedShape('treasure beam', beamShape), light);

/** Shoots up, stands for a second and thins away. */
export function shineBeam(beam: Mesh, age: number, height: number, depth: number): void {
  const strength = smooth01(age / 0.25) * (1 - smooth01((age - 1.2) / 0.6));
  beam.visible = age >= 0 && strength > 0.02;
  if (!beam.visible) return;
  const width = 0.14 * (0.4 + 0.6 * strength);
  beam.position.set(0, height, depth);
  beam.scale.set(width, 3.2 * strength, width);
  beam.rotation.y = 0.8 * age;
}

const { sin, cos } = Math;

/** Sparks on their way up, in a spiral that narrows around (0, `depth`). */
export function rise(pool: InstancePool, count: number, clock: number, depth: number, twist = 0): void {
  fly(pool, count, (i) => {
    const way = (clock + i / count) % 1;
    const [angle, radius] = [2.4 * i + twist, 0.35 * (1 - way)];
    return at(radius * sin(angle), 0.3 + 2.8 * way, depth + radius * cos(angle), 0.08 * (1 - way) + 0.02);
  });
}
