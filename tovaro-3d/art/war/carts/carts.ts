/** Carts with their animals, ready for a `Batch`: one call draws all of a kind, whatever they carry. */

import { type BufferGeometry, Mesh } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Quality } from '../../../core/quality.ts';
import { gaitMaterial } from '../../pets/gait.ts';
import { autoQuadRig, rigGeometry, strideOfRig } from '../../pets/gait-rig.ts';
import { lookGaitT, type TemplateData } from '../../pets/templates.ts';
import { variants } from '../skins/looks.ts';
import { atlasMaterial } from '../skins/troop-material.ts';
import { horse, horseCart } from './horse.ts';
import { CartBuilder } from './kit.ts';
import { ox, oxCart } from './ox.ts';

interface Cart {
  animal: (b: CartBuilder) => void;
  cart: (b: CartBuilder) => void;
  /** How far ahead of the middle they stand. */
  animalZ: number;
  cartZ: number;
  loadY: number;
  loadSize: number;
  /** One of its two wheels: place and radius. */
  wheel: readonly [x: number, y: number, z: number, r: number];
  /** The hips' share of the animal's height, and how far it walks in one cycle of its legs, if they can't tell. */
  legTopK: number;
  stride: number;
}

const CARTS = {
  horse: {
    ...{ animal: horse, cart: horseCart, animalZ: 1.05, cartZ: -0.5, loadY: 0.7, loadSize: 1.05 },
    ...{ wheel: [0.55, 0.45, -0.1, 0.45], legTopK: 0.38, stride: 1.25 },
  },
  ox: {
    ...{ animal: ox, cart: oxCart, animalZ: 1, cartZ: -0.55, loadY: 0.66, loadSize: 1.1 },
    ...{ wheel: [0.52, 0.5, -0.05, 0.5], legTopK: 0.4, stride: 0.95 },
  },
} satisfies Record<string, Cart>;

export type CartKind = keyof typeof CARTS;

/** Moves a rigged geometry along z, and the hinges of its legs and wheels with it. */
function moved(geometry: BufferGeometry, z: number): BufferGeometry {
  const rig = geometry.getAttribute('aRig');
  for (let i = 0; i < rig.count; i++) rig.setZ(i, rig.getZ(i) + z);
  return geometry.translate(0, 0, z);
}

/** All wheels turn as if they had the radius of most. */
const WHEEL_R = 0.47;

const walking = variants((base) => gaitMaterial(base, { low: false, time: lookGaitT, wheelR: WHEEL_R }));
const plainly = variants((base) => gaitMaterial(base, { low: true, time: lookGaitT, wheelR: WHEEL_R }));

/** Its load has the colour of each instance. */
export function cart(kind: CartKind, quality: Quality): Mesh {
  const { animal, cart, animalZ, cartZ, loadY, loadSize, wheel, legTopK, stride }: Cart = CARTS[kind];
  const low = quality === 'low';
  const [front, back] = [new CartBuilder(!low), new CartBuilder(!low)];
  animal(front);
  cart(back);
  back.load(loadY, 0, loadSize);

  const beast = front.done();
  const legs = autoQuadRig(beast, { legTopK, headZK: 0.75, headYK: 0.58 });
  const data: TemplateData = { stride: strideOfRig(beast, legs, stride) };
  const box = back.done();
  const [x, y, z, r] = wheel;
  const rims = { wheels: [x, -x].map((side) => ({ x: side, y, z, r, xMin: x - 0.13 })) };
  const parts = [moved(rigGeometry(beast, legs), animalZ), moved(rigGeometry(box, rims), cartZ)];
  const mesh = new Mesh(mergeGeometries(parts), (low ? plainly : walking)(atlasMaterial(low)));
  for (const part of parts) part.dispose();
  Object.assign(mesh.userData, data);
  return mesh;
}
