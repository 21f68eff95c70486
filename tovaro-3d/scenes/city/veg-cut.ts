/** Whole plants make way where they would hide a pet or stand in the camera's face: they sink, and rise again behind. */

import { type Material, Vector3, Vector4 } from 'three';
import { hook, inject } from '../../core/material.ts';
import { approach, clamp, type Spot } from '../../core/motion.ts';
import type { CityContext } from './context.ts';

const SLOTS = 8;
const REACH = 40;
/** From the border of what is to be clear, in tiles: nothing is left of a plant inside, outside it is as tall as ever. */
const GONE = -0.5;
const GROWN = 0.4;
/** How fast a place that is no longer kept clear closes, and a new one opens, in tiles a second. */
const OPENS = 5;
/** A clearing goes along with whoever moves no farther than this between two looks. */
const STEP = 1.5;

export const vegCut = {
  /** The point looked at, and the camera. */
  uVA: { value: new Vector3() },
  uVB: { value: new Vector3() },
  uVR: { value: 2.2 },
  uVNear: { value: 2.4 },
  uVOn: { value: 0 },
  /** Places to keep clear: x, z and radius stand in x, z and w. */
  uVP: { value: Array.from({ length: SLOTS }, () => new Vector4(0, 0, 0, 0)) },
};

const HEAD = `
uniform vec3 uVA; uniform vec3 uVB; uniform float uVR; uniform float uVNear; uniform float uVOn;
uniform vec4 uVP[${SLOTS}];
`;

/** The height, in a plant's own size, of the point that decides about all of it. */
const MIDDLE = 1.5;

/** No plant is taller, in its own size. */
const TALLEST = 5;

// The plant sinks as a whole: discarding its fragments would cost phones their early depth test, and one that shrank
// would be a toy beside a pet.
const CUT = `
if (uVOn > 0.5) {
  vec4 vcP = vec4(0.0, ${MIDDLE}, 0.0, 1.0);
  #ifdef USE_INSTANCING
    vcP = instanceMatrix * vcP;
  #endif
  vec3 vcW = (modelMatrix * vcP).xyz;
  vec3 vcD = uVB - uVA;
  float vcT = clamp(dot(vcW - uVA, vcD) / max(dot(vcD, vcD), 0.0001), 0.0, 1.0);
  float vcGap = min(distance(vcW, uVB) - uVNear - 1.2, distance(vcW, uVA + vcD * vcT) - uVR - 0.6);
  for (int i = 0; i < ${SLOTS}; i++)
    if (uVP[i].w > 0.0) vcGap = min(vcGap, distance(vcW.xz, uVP[i].xz) - uVP[i].w - 0.6);
  float vcUp = smoothstep(${GONE}, ${GROWN}, vcGap);
  transformed.y -= ${TALLEST.toFixed(1)} * (1.0 - vcUp);
  if (vcUp == 0.0) transformed = vec3(0.0);
}
`;

const at = new Vector3();
const along = new Vector3();
const nearest = new Vector3();

/** Whether a plant of this size has hardly anything left above the ground: taps go by the rule of the shader. */
export function isCut(x: number, z: number, size = 1): boolean {
  if (vegCut.uVOn.value < 0.5) return false;
  const [from, to] = [vegCut.uVA.value, vegCut.uVB.value];
  const plant = at.set(x, MIDDLE * size, z);
  along.subVectors(to, from);
  const share = clamp(nearest.subVectors(plant, from).dot(along) / Math.max(along.lengthSq(), 0.0001), 0, 1);
  nearest.copy(from).addScaledVector(along, share);
  const gap = Math.min(
    plant.distanceTo(to) - vegCut.uVNear.value - 1.2,
    plant.distanceTo(nearest) - vegCut.uVR.value - 0.6,
    ...vegCut.uVP.value.filter(({ w }) => w > 0).map((clear) => Math.hypot(x - clear.x, z - clear.z) - clear.w - 0.6),
  );
  return gap < 0;
}

const patched = new WeakSet<Material>();

export function patchVegCut(material: Material): void {
  if (patched.has(material)) return;
  patched.add(material);
  hook(material, 'quilVegCutV', (shader) => {
    Object.assign(shader.uniforms, vegCut);
    shader.vertexShader = HEAD + inject(shader.vertexShader, '#include <project_vertex>', CUT, 'before');
  });
}

/** A place that wants to be clear, `away` from what one looks at; in a slot, where it moves to and how wide it gets. */
interface Clearing extends Spot {
  radius: number;
  away: number;
}

const goals: Clearing[] = Array.from({ length: SLOTS }, () => ({ x: 0, z: 0, radius: 0, away: 0 }));
let last = 0;

/** The nearest of those that want to be seen get a slot: each goes on with its own, new ones wait for a free one. */
function choose({ target, pets, layers }: CityContext): void {
  const near: Clearing[] = [];
  const want = ({ x, z }: Spot, radius: number) => {
    const away = Math.sqrt((x - target.x) ** 2 + (z - target.z) ** 2);
    if (away >= (near[SLOTS - 1]?.away ?? REACH)) return;
    near.push({ x, z, radius, away });
    near.sort((a, b) => a.away - b.away);
    if (near.length > SLOTS) near.pop();
  };
  for (const head of layers.marches.heads()) want(head, 2.4);
  for (const { mine, shown, group } of pets.values()) if (!mine && shown) want(group.position, 1.6);
  for (const goal of goals) {
    const own = goal.radius > 0 ? near.findIndex(({ x, z }) => Math.hypot(x - goal.x, z - goal.z) < STEP) : -1;
    if (own < 0) goal.radius = 0;
    else Object.assign(goal, near.splice(own, 1)[0]);
  }
  for (const [i, slot] of vegCut.uVP.value.entries()) {
    if (slot.w > 0 || goals[i]!.radius > 0) continue;
    const wish = near.shift();
    if (!wish) return;
    Object.assign(goals[i]!, wish);
    slot.set(wish.x, 0, wish.z, 0);
  }
}

/** Every frame: the line of sight, and the places around pets and columns, which are chosen now and then. */
export function updateVegCut(ctx: CityContext, lookHeight: number): void {
  vegCut.uVOn.value = ctx.overview || ctx.hidden.has('vegcut') ? 0 : 1;
  vegCut.uVA.value.set(ctx.target.x, lookHeight, ctx.target.z);
  vegCut.uVB.value.copy(ctx.camera.position);
  if (ctx.tick % 6 === 0) choose(ctx);
  const dt = clamp((ctx.now - last) / 1000, 0, 0.1);
  last = ctx.now;
  for (let i = 0; i < SLOTS; i++) {
    const slot = vegCut.uVP.value[i]!;
    const { x, z, radius } = goals[i]!;
    slot.w += clamp(radius - slot.w, -OPENS * dt, OPENS * dt);
    if (radius === 0) continue;
    slot.x += (x - slot.x) * approach(8, dt);
    slot.z += (z - slot.z) * approach(8, dt);
  }
}
