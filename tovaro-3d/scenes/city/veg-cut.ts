/** Whole plants vanish where they would hide a pet or stand in the camera's face. */

import { type Material, Vector3, Vector4 } from 'three';
import { hook, inject } from '../../core/material.ts';
import { clamp, type Spot } from '../../core/motion.ts';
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
  /** Places to keep clear, the nearest first: x, how far it is, z, radius. */
  uVP: { value: Array.from({ length: SLOTS }, () => new Vector4(0, REACH, 0, 0)) },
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

/** Keeps a place clear, unless it is far away or as many are nearer. */
function keepClear({ target }: CityContext, { x, z }: Spot, radius: number): void {
  const slots = vegCut.uVP.value;
  const away = Math.hypot(x - target.x, z - target.z);
  if (away >= slots.at(-1)!.y) return;
  let i = SLOTS - 1;
  for (; i > 0 && away < slots[i - 1]!.y; i--) slots[i]!.copy(slots[i - 1]!);
  slots[i]!.set(x, away, z, radius);
}

/** Every frame: the line of sight; now and then the pets and columns that want to be seen. */
export function updateVegCut(ctx: CityContext, lookHeight: number): void {
  vegCut.uVOn.value = ctx.overview || ctx.hidden.has('vegcut') ? 0 : 1;
  vegCut.uVA.value.set(ctx.target.x, lookHeight, ctx.target.z);
  vegCut.uVB.value.copy(ctx.camera.position);
  if (ctx.tick % 6 !== 0) return;
  for (const slot of vegCut.uVP.value) slot.set(0, REACH, 0, 0);
  for (const { mine, shown, group } of ctx.pets.values()) if (!mine && shown) keepClear(ctx, group.position, 1.6);
  for (const head of ctx.layers.marches.heads()) keepClear(ctx, head, 2.4);
}
