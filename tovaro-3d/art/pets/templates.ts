/**
 * Pets as instances among many: the generals of marches and battles, on foot or mounted. A template is made once
 * for all that look the same. Its users draw its geometry in pools of their own and never change it; a pool gets
 * its `aGait` on a geometry object over the same buffers (`borrowGeometry`).
 */

import { type BufferGeometry, Group, type Material, Mesh, Vector3 } from 'three';
import { shared } from '../../core/dispose.ts';
import { finish } from '../../core/frame.ts';
import { isRecord, record, text } from '../../core/outside.ts';
import type { Quality } from '../../core/quality.ts';
import { set } from '../../core/set.ts';
import { bakeOf } from './bake-cache.ts';
import { cutFigure, lengthenReach, seated } from './figure.ts';
import { gaitMaterial, type Joint, PART, STRIDE_K } from './gait.ts';
import { JOINTS, type JointName, SHIELD_ARM, WEAPON_ARM } from './joints.ts';
import { drawnKey, lookOf } from './look.ts';
import { matsOf } from './materials.ts';
import { prepareRide, RIDE_WHEEL_R, type RideId, rideIdOf } from './rides/rides.ts';
import type { PetLook } from './types.ts';

type Look = PetLook | null | undefined;

/** The seconds of all templates; whoever draws them sets it in each frame, below 10000. */
export const lookGaitT = { value: 0 };

/** What a template tells in its `userData`. */
export interface TemplateData {
  /** Way per cycle of the legs, in the template's units. */
  stride: number;
  /** Size against a pet's rig; not on mounted templates. */
  k?: number;
  /** The height of the rider's feet. */
  seat?: number;
  /** The tip of the weapon, seen from the shoulder, and the shoulder. */
  tipR?: [number, number, number];
  pivR?: [number, number, number];
}

/** Whether a look from the server tells enough to draw the pet. */
export function hasLook(look: unknown): look is PetLook {
  return (
    isRecord<PetLook>(look) &&
    (['form', 'kind', 'color', 'worn', 'gear'] as const).some((field) => Boolean(look[field]))
  );
}

/** Whether the record of a general tells whose pet it is: as in the town, a colour will do. */
export const isPet = (look: unknown, colorName: unknown): look is Look => hasLook(look) || text(colorName) !== '';

/** Equal for looks that are drawn alike. */
export function lookKey(look: Look, colorName?: unknown): string {
  return drawnKey(lookOf(look, colorName));
}

export function rideFor(look: Look, fallback?: unknown): RideId | undefined {
  return rideIdOf(record<PetLook>(look).ride) ?? rideIdOf(fallback);
}

interface PetArms {
  weapon: 'sword' | 'wand' | 'ball' | 'none';
  shield: boolean;
}

/** What a pet would fight with. */
export function petWeapon(look: Look, colorName?: unknown): PetArms {
  const { weapon, worn, shield } = lookOf(look, colorName);
  const toy = worn.includes('magic_wand') ? 'wand' : worn.includes('soft_ball') ? 'ball' : 'none';
  return { weapon: weapon ? 'sword' : toy, shield: shield !== '' };
}

/** The size of a pet's rig, which rides are built for. */
const RIG_SCALE = 0.95;

/** Templates that wait to be asked for again; those in use live on in their pools when they are let go. */
const KEPT = 48;
const templates = new Map<string, Group>();

/** A template that is made in small portions. */
type Making = Generator<void, Group>;

function* kept(key: string, make: () => Making): Making {
  let template = templates.get(key);
  if (!template) {
    const made = yield* make();
    // Somebody may have needed it at once.
    template = templates.get(key) ?? made;
  }
  templates.delete(key);
  templates.set(key, template);
  if (templates.size > KEPT) templates.delete(templates.keys().next().value!);
  return template;
}

const materials = new Map<Material, Map<string, Material>>();

function walking(base: Material, tier: Quality, wheelR = RIDE_WHEEL_R): Material {
  let sizes = materials.get(base);
  if (!sizes) materials.set(base, (sizes = new Map()));
  const size = wheelR.toFixed(3);
  let material = sizes.get(size);
  if (!material) {
    material = shared(gaitMaterial(base, { low: tier === 'low', time: lookGaitT, wheelR }));
    sizes.set(size, material);
  }
  return material;
}

/** Battles know the arm with the weapon as "armR", whichever side it is on. */
const ARMS = [
  ['armR', WEAPON_ARM, 'weapon'],
  ['armL', SHIELD_ARM, 'shield'],
] as const;
const boneOf = (name: JointName) => JOINTS.indexOf(name);

function* build(look: Look, colorName: unknown, tier: Quality, height: number, armed: boolean): Making {
  const { solid, rests, boxes } = bakeOf(lookOf(look, colorName), tier);
  const soles = Math.min(boxes[boneOf('legR')]!.min.y, boxes[boneOf('legL')]!.min.y);
  const top = Math.max(...boxes.map((box) => box.max.y));
  const scale = height / Math.max(0.01, top - soles);
  const place = (name: JointName) => new Vector3().setFromMatrixPosition(rests.get(name)!);
  const steps = new Map<number, Joint>();
  for (const [name, part] of [
    ['legL', PART.legFL],
    ['legR', PART.legFR],
    ['tail', PART.tail],
  ] as const)
    steps.set(boneOf(name), { part, ...place(name) });

  const template = new Group();
  const material = walking(matsOf(tier).solid, tier);
  const ground = new Vector3(0, soles, 0);
  const arms = armed ? ARMS.flatMap(([, ...joints]) => joints.map(boneOf)) : [];
  const rump = yield* cutFigure(solid, { takes: (bone) => !arms.includes(bone), origin: ground, scale, steps });
  template.add(new Mesh(rump!, material));
  const data: TemplateData = {
    k: scale / RIG_SCALE,
    stride: Math.max(0.12, STRIDE_K * (place('legR').y - soles) * scale),
  };
  for (const [part, joint, gear] of armed ? ARMS : []) {
    const shoulder = place(joint);
    const own = [joint, gear].map(boneOf);
    const geometry = yield* cutFigure(solid, { takes: (bone) => own.includes(bone), origin: shoulder, scale });
    if (!geometry) continue;
    const arm = new Group().add(new Mesh(geometry, material));
    arm.userData.part = part;
    arm.position.copy(shoulder).sub(ground).multiplyScalar(scale);
    template.add(arm);
    if (part === 'armR' && ['sword', 'wand'].includes(petWeapon(look, colorName).weapon)) {
      data.tipR = lengthenReach(geometry).toArray();
      data.pivR = arm.position.toArray();
    }
  }
  Object.assign(template.userData, data);
  template.updateMatrixWorld(true);
  return template;
}

/** The ride, as large as a pet of that size would have it. */
function* mountOf(
  ride: RideId,
  tier: Quality,
  k: number,
): Generator<void, { mesh: Mesh; seat: number; stride: number }> {
  const model = yield* prepareRide(ride, tier);
  const geometry = model.geometry.clone();
  yield;
  geometry.scale(k, k, k);
  yield;
  const rig = geometry.getAttribute('aRig');
  for (let i = 0; i < rig.count; i++) rig.setXYZW(i, rig.getX(i), rig.getY(i) * k, rig.getZ(i) * k, rig.getW(i) * k);
  const mesh = new Mesh(geometry, walking(model.material, tier, RIDE_WHEEL_R * k));
  return { mesh, seat: model.seatY * k, stride: model.stride * k };
}

/** A pet on foot, one mesh. */
export const lookTemplate = (...args: Parameters<typeof shapeLook>): Group => finish(shapeLook(...args));

export function* shapeLook(look: Look, colorName: unknown, tier: Quality, height: number): Making {
  const key = ['foot', lookKey(look, colorName), tier, height.toFixed(3)].join('|');
  return yield* kept(key, () => build(look, colorName, tier, height, false));
}

/** A pet on foot whose arms are groups of their own (`userData.part`), for battles to swing. */
export function lookTemplateArms(look: Look, colorName: unknown, tier: Quality, height: number): Group {
  const key = ['arms', lookKey(look, colorName), tier, height.toFixed(3)].join('|');
  return finish(kept(key, () => build(look, colorName, tier, height, true)));
}

/** A pet on its ride. It is as large as on foot. */
export const lookRideTemplate = (...args: Parameters<typeof shapeRider>): Group => finish(shapeRider(...args));

export function* shapeRider(look: Look, colorName: unknown, tier: Quality, petHeight: number, ride: RideId): Making {
  const key = ['ride', lookKey(look, colorName), ride, tier, petHeight.toFixed(3)].join('|');
  return yield* kept(key, function* () {
    const pet = yield* shapeLook(look, colorName, tier, petHeight);
    yield;
    const { mesh, seat, stride } = yield* mountOf(ride, tier, (pet.userData as TemplateData).k!);
    yield;
    const template = new Group().add(mesh);
    for (const { geometry, material } of pet.children as Mesh[])
      template.add(new Mesh(seated(geometry, seat), material));
    Object.assign(template.userData, { seat, stride } satisfies TemplateData);
    return template;
  });
}

/** A pet on its ride, with arms to swing. */
export function lookRideTemplateArms(
  look: Look,
  colorName: unknown,
  tier: Quality,
  petHeight: number,
  ride: RideId,
): Group {
  const key = ['ride arms', lookKey(look, colorName), ride, tier, petHeight.toFixed(3)].join('|');
  const make = function* () {
    const pet = lookTemplateArms(look, colorName, tier, petHeight).clone();
    const { k, tipR, pivR } = pet.userData as TemplateData;
    const { mesh, seat, stride } = yield* mountOf(ride, tier, k!);
    pet.traverse((part) => {
      const { geometry } = part as { geometry?: BufferGeometry };
      // With the ride's material, whoever draws them needs no second call.
      if (geometry) Object.assign(part, { geometry: seated(geometry, 0), material: mesh.material });
    });
    pet.position.y = seat;
    pet.userData = {};
    const template = new Group().add(mesh, pet);
    Object.assign(template.userData, { seat, stride } satisfies TemplateData);
    if (tipR && pivR) set(template.userData, { tipR, pivR: [pivR[0], pivR[1] + seat, pivR[2]] });
    template.updateMatrixWorld(true);
    return template;
  };
  return finish(kept(key, make));
}
