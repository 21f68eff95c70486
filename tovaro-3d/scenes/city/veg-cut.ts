/** Whole plants vanish where they would hide a pet or stand in the camera's face. */

import { type Material, Vector3, Vector4 } from 'three';
import { hook, inject } from '../../core/material.ts';
import { clamp } from '../../core/motion.ts';
import type { CityContext } from './context.ts';

const SLOTS = 8;
const REACH = 40;

export const vegCut = {
  /** The point looked at, and the camera. */
  uVA: { value: new Vector3() },
  uVB: { value: new Vector3() },
  uVR: { value: 2.2 },
  uVNear: { value: 2.4 },
  uVOn: { value: 0 },
  /** Places to keep clear: x, unused, z, radius. */
  uVP: { value: Array.from({ length: SLOTS }, () => new Vector4(0, -99, 0, 0)) },
};

const HEAD = `
uniform vec3 uVA; uniform vec3 uVB; uniform float uVR; uniform float uVNear; uniform float uVOn;
uniform vec4 uVP[${SLOTS}];
`;

/** The height, in a plant's own size, of the point that decides about all of it. */
const MIDDLE = 1.5;

// The plant is moved out of the picture as a whole: discarding its fragments would cost phones their early
// depth test.
const CUT = `
if (uVOn > 0.5) {
  vec4 vcP = vec4(0.0, ${MIDDLE}, 0.0, 1.0);
  #ifdef USE_INSTANCING
    vcP = instanceMatrix * vcP;
  #endif
  vec3 vcW = (modelMatrix * vcP).xyz;
  vec3 vcD = uVB - uVA;
  float vcT = clamp(dot(vcW - uVA, vcD) / max(dot(vcD, vcD), 0.0001), 0.0, 1.0);
  bool vcCut = distance(vcW, uVB) < uVNear + 1.2 || distance(vcW, uVA + vcD * vcT) < uVR + 0.6;
  for (int i = 0; i < ${SLOTS}; i++)
    if (uVP[i].w > 0.0 && distance(vcW.xz, uVP[i].xz) < uVP[i].w + 0.6) vcCut = true;
  if (vcCut) gl_Position = vec4(0.0, 0.0, -10.0, 1.0);
}
`;

const at = new Vector3();
const along = new Vector3();
const nearest = new Vector3();

/** Whether a plant of this size is out of the picture now: taps go by the rule of the shader. */
export function isCut(x: number, z: number, size = 1): boolean {
  if (vegCut.uVOn.value < 0.5) return false;
  const [from, to] = [vegCut.uVA.value, vegCut.uVB.value];
  const plant = at.set(x, MIDDLE * size, z);
  along.subVectors(to, from);
  const share = clamp(nearest.subVectors(plant, from).dot(along) / Math.max(along.lengthSq(), 0.0001), 0, 1);
  nearest.copy(from).addScaledVector(along, share);
  return (
    plant.distanceTo(to) < vegCut.uVNear.value + 1.2 ||
    plant.distanceTo(nearest) < vegCut.uVR.value + 0.6 ||
    vegCut.uVP.value.some((clear) => clear.w > 0 && Math.hypot(x - clear.x, z - clear.z) < clear.w + 0.6)
  );
}

const patched = new WeakSet<Material>();

export function patchVegCut(material: Material): void {
  if (patched.has(material)) return;
  patched.add(material);
  hook(material, 'quilVegCutV', (shader) => {
    Object.assign(shader.uniforms, vegCut);
    shader.vertexShader = HEAD + inject(shader.vertexShader, '#include <project_vertex>', CUT);
  });
}

/** Every frame: the line of sight; now and then the pets and columns that want to be seen. */
export function updateVegCut(ctx: CityContext, lookHeight: number): void {
  vegCut.uVOn.value = ctx.overview || ctx.hidden.has('vegcut') ? 0 : 1;
  vegCut.uVA.value.set(ctx.target.x, lookHeight, ctx.target.z);
  vegCut.uVB.value.copy(ctx.camera.position);
  if (ctx.tick % 6 !== 0) return;
  const clear: { x: number; z: number; r: number; d: number }[] = [];
  const offer = (x: number, z: number, r: number): void => {
    const d = Math.hypot(x - ctx.target.x, z - ctx.target.z);
    if (d < REACH) clear.push({ x, z, r, d });
  };
  for (const pet of ctx.pets.values())
    if (!pet.mine && pet.shown) offer(pet.group.position.x, pet.group.position.z, 1.6);
  for (const head of ctx.layers.marches.heads()) offer(head.x, head.z, 2.4);
  clear.sort((a, b) => a.d - b.d);
  for (const [i, slot] of vegCut.uVP.value.entries()) {
    const place = clear[i];
    if (place) slot.set(place.x, 0, place.z, place.r);
    else slot.set(0, -99, 0, 0);
  }
}
