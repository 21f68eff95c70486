/** A wheelbarrow with stones. Its wheel is in front, towards +z, and turns as far as it has rolled. */

import type { BufferGeometry } from 'three';
import { box } from '../../../art/kit/prims.ts';
import { rigGeometry } from '../../../art/pets/gait-rig.ts';
import { type Pieces, shapeOf } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { cylinder, solid } from '../../../core/shapes.ts';

const WOOD = 0x7a5636;
const DARK = 0x5e4028;
const LIGHT = 0x8a6440;
const WHEEL = { x: 0, y: 0.18, z: 0.42, r: 0.18 };

export const WHEEL_R = WHEEL.r;

function build(p: Pieces): void {
  box(p, [0, 0.42, 0.05], [0.5, 0.06, 0.62], LIGHT);
  for (const side of BOTH) box(p, [0.25 * side, 0.52, 0.05], [0.04, 0.2, 0.62], WOOD);
  box(p, [0, 0.52, 0.36], [0.5, 0.2, 0.04], WOOD);
  for (const side of BOTH) {
    box(p, [0.18 * side, 0.4, -0.35], [0.04, 0.04, 0.8], DARK, [-0.15, 0, 0]);
    box(p, [0.2 * side, 0.18, -0.05], [0.04, 0.36, 0.04], DARK);
  }
  for (const i of [-1, 0, 1]) p.place(solid(12), 0xb8ac94, [0.13 * i, 0.52, i ? 0.05 : 0.15], [0.2, 0.18, 0.2], i);
  p.place(cylinder(10), DARK, [0, WHEEL.y, WHEEL.z], [0.36, 0.06, 0.36], [0, 0, Math.PI / 2]);
  for (const k of [0, 1, 2]) box(p, [0, WHEEL.y, WHEEL.z], [0.07, 0.3, 0.03], LIGHT, [(k * Math.PI) / 3, 0, 0]);
}

export const barrowShape = (): BufferGeometry => rigGeometry(shapeOf(build), { wheels: [WHEEL] });
