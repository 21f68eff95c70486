/** Ships whose masts fall and whose sails turn with the wind and tear: the shader moves them, so each is one shape. */

import { BufferAttribute, type BufferGeometry, type Mesh } from 'three';
import { shared } from '../../../core/dispose.ts';
import { derive, inject } from '../../../core/material.ts';
import { MinStd } from '../../../core/random.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { LookState } from '../model-kit.ts';
import { bakeShip, launchShip, type ShipKind, shipMaterial } from './shapes.ts';
import type { ShipMast } from './ship.ts';

/**
 * What each ship says for itself. `aSail`: the yaw of its sails, how far the wind fills them (1 is their length), 1 for
 * torn ones, and how white the hull flashes. `aFall`: which mast falls (from 1, 0 for none), and how far, from 0 to 1.
 */
export const RIGGING = { aSail: 4, aFall: 2 };

/** In `aMast`: the mast from 1 on, what a piece of it is, and the mast's foot. */
const [POLE, RIG, HOLE] = [0, 1, 2];
const NO_MAST = [0, POLE, 0, 0] as const;

/** The share of a torn sail that is missing. */
const HOLES = 0.32;

const HEAD = /* glsl */ `
attribute vec4 aMast;
attribute vec4 aSail;
attribute vec2 aFall;
varying float vFlash;
mat2 turned(float a) { float c = cos(a), s = sin(a); return mat2(c, s, -s, c); }
`;

/** The first mast falls to port, the next to starboard. */
const MOVE = /* glsl */ `
vFlash = aMast.y < 0.5 ? aSail.w : 0.0;
if (aMast.x > 0.5) {
  float down = abs(aFall.x - aMast.x) < 0.5 ? aFall.y : 0.0;
  vec3 foot = vec3(0.0, aMast.zw);
  if (aMast.y > 1.5 && (aSail.z > 0.5 || down > 0.0)) transformed = foot;
  vec3 up = transformed - foot;
  if (aMast.y > 0.5) {
    up.z *= aSail.y;
    up.zx = turned(aSail.x * (1.0 - down)) * up.zx;
  }
  up.xy = turned(1.35 * down * down * (mod(aMast.x, 2.0) > 0.5 ? -1.0 : 1.0)) * up.xy;
  transformed = foot + up;
}
`;

/** Draws instances of `riggedShape`. */
export const riggedMaterial = shared(
  derive(shipMaterial, 'masts', (shader) => {
    const head = inject(shader.vertexShader, '#include <common>', HEAD);
    shader.vertexShader = inject(head, '#include <project_vertex>', MOVE, 'before');
    shader.fragmentShader = inject(
      inject(shader.fragmentShader, '#include <common>', 'varying float vFlash;'),
      '#include <opaque_fragment>',
      'outgoingLight = mix(outgoingLight, vec3(1.0, 0.9, 0.75), 0.7 * vFlash);',
      'before',
    );
  }),
);
riggedMaterial.name = 'rigged ships';

/** Gives the triangles that a torn sail lacks corners of their own, and marks these. */
function tear(shape: BufferGeometry): BufferGeometry {
  const index = Uint32Array.from(shape.index!.array);
  const mast = shape.getAttribute('aMast');
  const dice = new Map<number, MinStd>();
  const lost: number[] = [];
  for (let k = 0; k < index.length; k += 3) {
    const corner = index[k]!;
    const number = mast.getX(corner);
    if (mast.getY(corner) !== RIG) continue;
    if (!dice.has(number)) dice.set(number, new MinStd(7 + 13 * (number - 1)));
    if (dice.get(number)!.ratio() < HOLES) lost.push(k, k + 1, k + 2);
  }
  const { count } = mast;
  for (const [name, { array, itemSize, normalized }] of Object.entries(shape.attributes)) {
    const longer = new (array.constructor as Float32ArrayConstructor)((count + lost.length) * itemSize);
    longer.set(array as Float32Array);
    for (const [i, k] of lost.entries())
      longer.copyWithin((count + i) * itemSize, index[k]! * itemSize, (index[k]! + 1) * itemSize);
    shape.setAttribute(name, new BufferAttribute(longer, itemSize, normalized));
  }
  for (const [i, k] of lost.entries()) {
    index[k] = count + i;
    shape.getAttribute('aMast').setY(count + i, HOLE);
  }
  return shape.setIndex(new BufferAttribute(index, 1));
}

/** A ship as it floats, for `riggedMaterial`. On the low tier its masts stand as firmly as its hull. */
export const riggedShape = (kind: ShipKind, low: boolean, state: LookState = 'ok'): BufferGeometry =>
  sharedShape(`rigged ${kind} ${low} ${state}`, () => {
    const ship = launchShip(kind, low, state);
    const { userData } = ship.children[0]!;
    const masts: readonly ShipMast[] = low ? [] : (userData.masts ?? []);
    const of = ({ userData: { mastPart } }: Mesh) => {
      const mast = masts[mastPart?.idx];
      return mast ? ([mastPart.idx + 1, mastPart.kind === 'rig' ? RIG : POLE, mast.y0, mast.z] as const) : NO_MAST;
    };
    const shape = tear(bakeShip(ship, undefined, { name: 'aMast', of }));
    shape.userData = userData;
    return shape;
  });
