/** Carts with their animals, ready for a `Batch`: one call draws all of a kind, whatever they carry. */

import { type BufferGeometry, Mesh } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Quality } from '../../../core/quality.ts';
import { gaitMaterial } from '../../pets/gait.ts';
import { autoQuadRig, type RigSpec, rigGeometry, strideOfRig } from '../../pets/gait-rig.ts';
import { lookGaitT, type TemplateData } from '../../pets/templates.ts';
import { variants } from '../skins/looks.ts';
import { atlasMaterial } from '../skins/troop-material.ts';
import { shapeElephant } from '../troops/elephant.ts';
import type { Shaping } from '../troops/recipe.ts';
import { feet, handCart, pusher } from './hand-cart.ts';
import { horse, horseCart } from './horse.ts';
import { CartBuilder } from './kit.ts';
import { ox, oxCart } from './ox.ts';
import { pack } from './pack.ts';

type Build = (b: CartBuilder) => void;

/** An animal with its legs told apart, and how far it walks in one cycle of them. */
interface Walker {
  shape: BufferGeometry;
  stride: number;
}

interface Cart {
  /** Who pulls, carries or pushes it. */
  animal: (hi: boolean) => Generator<void, Walker>;
  cart: Build;
  /** How far ahead of the middle they stand. */
  animalZ: number;
  cartZ: number;
  loadY: number;
  loadSize: number;
  /** One of its two wheels, or the only one: place and radius. */
  wheel?: readonly [x: number, y: number, z: number, r: number];
  /** Tiles from one to the next in a train. */
  gap: number;
}

function* built(hi: boolean, build: Build): Shaping {
  const b = new CartBuilder(hi);
  build(b);
  yield;
  return yield* b.assemble();
}

/** `legTopK` is the hips' share of the height; `stride` counts where the legs can't tell. */
function* fourLegged(
  shaping: Shaping,
  legTopK: number,
  stride: number,
  headZK = 0.75,
  headYK = 0.58,
): Generator<void, Walker> {
  const shape = yield* shaping;
  yield;
  const legs = autoQuadRig(shape, { legTopK, headZK, headYK });
  yield;
  return { stride: strideOfRig(shape, legs, stride), shape: rigGeometry(shape, legs) };
}

const FEET: RigSpec = { legs: [-0.14, 0.14].map((x) => ({ x, z: 0.08, r: 0.13, top: 0.22 })) };

function* onTwoFeet(hi: boolean): Generator<void, Walker> {
  const soles = yield* built(hi, feet);
  const parts = [rigGeometry(yield* built(hi, pusher), {}), rigGeometry(soles, FEET)];
  yield;
  return { stride: strideOfRig(soles, FEET), shape: merged(parts) };
}

export const CARTS = {
  ox: {
    animal: (hi) => fourLegged(built(hi, ox), 0.4, 0.95),
    cart: oxCart,
    animalZ: 1,
    cartZ: -0.55,
    loadY: 0.66,
    loadSize: 1.1,
    wheel: [0.52, 0.5, -0.05, 0.5],
    gap: 3.5,
  },
  elephant: {
    animal: (hi) => fourLegged(shapeElephant(hi ? 0 : 1, 1, 0, { tack: false }), 0.36, 1.35, 0.8, 0.5),
    cart: pack,
    animalZ: 0,
    cartZ: 0,
    loadY: 1.8,
    loadSize: 1.25,
    gap: 3.4,
  },
  horse: {
    animal: (hi) => fourLegged(built(hi, horse), 0.38, 1.25),
    cart: horseCart,
    animalZ: 1.05,
    cartZ: -0.5,
    loadY: 0.7,
    loadSize: 1.05,
    wheel: [0.55, 0.45, -0.1, 0.45],
    gap: 3.6,
  },
  cart: {
    animal: onTwoFeet,
    cart: handCart,
    animalZ: -0.54,
    cartZ: 0.18,
    loadY: 0.45,
    loadSize: 0.8,
    wheel: [0, 0.22, 0.52, 0.22],
    gap: 2.6,
  },
} satisfies Record<string, Cart>;

export type CartKind = keyof typeof CARTS;

function merged(parts: BufferGeometry[]): BufferGeometry {
  const whole = mergeGeometries(parts);
  for (const part of parts) part.dispose();
  return whole;
}

/** Moves a rigged geometry along z, and the hinges of its legs and wheels with it. */
function moved(geometry: BufferGeometry, z: number): void {
  const rig = geometry.getAttribute('aRig');
  for (let i = 0; i < rig.count; i++) rig.setZ(i, rig.getZ(i) + z);
  geometry.translate(0, 0, z);
}

/** All wheels turn as if they had the radius of most. */
const WHEEL_R = 0.47;

/** The way that a cart has come, as its own wheels would count it. */
export function rolled(kind: CartKind, distance: number): number {
  const { wheel }: Cart = CARTS[kind];
  return wheel ? (distance * WHEEL_R) / wheel[3] : distance;
}

const walking = variants((base) => gaitMaterial(base, { low: false, time: lookGaitT, wheelR: WHEEL_R }));
const plainly = variants((base) => gaitMaterial(base, { low: true, time: lookGaitT, wheelR: WHEEL_R }));

function template(shape: BufferGeometry, quality: Quality, stride = 0): Mesh {
  const low = quality === 'low';
  const mesh = new Mesh(shape, (low ? plainly : walking)(atlasMaterial(quality !== 'high')));
  const data: TemplateData = { stride };
  Object.assign(mesh.userData, data);
  return mesh;
}

function* cartShape(kind: CartKind, hi: boolean, loaded: boolean): Shaping {
  const { cart, loadY, loadSize, wheel }: Cart = CARTS[kind];
  const shape = yield* built(hi, (b) => {
    cart(b);
    if (loaded) b.load(loadY, 0, loadSize);
  });
  yield;
  if (!wheel) return rigGeometry(shape, {});
  const [x, y, z, r] = wheel;
  return rigGeometry(shape, { wheels: [x, -x].map((side) => ({ x: side, y, z, r, xMin: x - 0.13 })) });
}

/** A model that is made in small portions. */
type Making = Generator<void, Mesh>;

/** Who moves a cart, alone. */
export function* draught(kind: CartKind, quality: Quality): Making {
  const { shape, stride } = yield* CARTS[kind].animal(quality !== 'low');
  return template(shape, quality, stride);
}

/** The cart, alone. Its load has the colour of each instance. */
export function* emptyCart(kind: CartKind, quality: Quality): Making {
  return template(yield* cartShape(kind, quality !== 'low', false), quality);
}
export function* loadedCart(kind: CartKind, quality: Quality): Making {
  return template(yield* cartShape(kind, quality !== 'low', true), quality);
}

/** Both in one piece, for short ways. */
export function* cart(kind: CartKind, quality: Quality): Making {
  const { animal, animalZ, cartZ } = CARTS[kind];
  const hi = quality !== 'low';
  const { shape, stride } = yield* animal(hi);
  yield;
  moved(shape, animalZ);
  yield;
  const load = yield* cartShape(kind, hi, true);
  yield;
  moved(load, cartZ);
  yield;
  return template(merged([shape, load]), quality, stride);
}
