/** Gates under the ram: cracks that deepen, and two leaves that fall when the gate breaks. */

import { type Group, Mesh, type MeshBasicMaterial, type Vector3 } from 'three';
import { Place } from '../../../art/kit/place.ts';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { shared } from '../../../core/dispose.ts';
import { copyMaterial } from '../../../core/material.ts';
import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { fewer } from '../context.ts';
import type { BuildingState } from '../squad.ts';
import { chips, dust } from './clouds.ts';
import { DECAL, decalSquare } from './decals.ts';
import { type Face, faceOf, gateScale, onFace } from './faces.ts';
import type { LandState } from './state.ts';

/**
 * Infinite start means standing. frameLeaf works out the pose from the time since the start alone,
 * so a fall needs no other state.
 */
interface Leaf {
  mesh: Mesh;
  /** Which side of the middle it stands on. */
  side: number;
  /** When it begins to fall. */
  t0: number;
  /**
   * Lets the dust and the jolt of the impact come once, though the leaf keeps rocking afterwards.
   */
  landed: boolean;
}

export interface GateRig {
  b: BuildingState;
  face: Face;
  size: number;
  /** Where rams work, on the ground. */
  front: Vector3;
  crack: Mesh<ReturnType<typeof decalSquare>, MeshBasicMaterial>;
  leaves: readonly [Leaf, Leaf];
  fell: boolean;
}

export interface Gates {
  readonly group: Group;
  readonly material: MeshBasicMaterial;
  /**
   * By the building's id; filled by buildGates and emptied by clearGates.
   */
  readonly rigs: Map<string, GateRig>;
  /** The last beat of each ram. */
  readonly beats: Map<string, number>;
}

export const createGates = (group: Group, material: MeshBasicMaterial): Gates => ({
  group,
  material,
  rigs: new Map(),
  beats: new Map(),
});

/** A door leaf one wide, one high and one thick, on its lower edge: planks under two iron bands. */
const leafShape = () =>
  Place.shapeOf((place) => {
    // Planks 0.19 wide at steps of 0.2 leave thin gaps between them.
    for (let i = 0; i < 5; i++)
      place.box([(i - 2) * 0.2, 0.5, 0], [0.19, 1, 0.8], [0x6b3d1e, 0x74431f, 0x62371a, 0x6f4020, 0x5e3519][i]!);
    for (const y of [0.22, 0.76]) {
      // Thicker than the planks, 1 against 0.8, so the bands stand out on both faces.
      place.box([0, y, 0], [1, 0.06, 1], 0x3a3634);
      for (let i = 0; i < 5; i++) place.box([(i - 2) * 0.2, y, 0.5], [0.04, 0.025, 0.16], 0xc8a050);
    }
  });
/**
 * Made with the first gate and then used by all of them.
 */
let leaf: ReturnType<typeof leafShape> | undefined;

/** Of a gatehouse one wide. The leaves are no higher than what is left of it, before which they stand at first. */
const LEAF = { wide: 1.06, high: 2, thick: 0.18 };
/** Shut leaves hide inside the gatehouse. */
const HIDDEN = 0.0001;

function rigOf(l: LandState, b: BuildingState): GateRig {
  const { group, material } = l.gates;
  const face = faceOf(b);
  const size = gateScale(b);
  // A copy of the material, because each gate's cracks have an opacity of their own.
  const crack = new Mesh(decalSquare(DECAL.cracks), copyMaterial(material));
  crack.position.copy(onFace(b, face, 0, 0.43 * size, 1.45 * size));
  crack.rotation.y = face.yaw;
  crack.scale.set(2.625 * size, 3.36 * size, 1);
  crack.renderOrder = 4;
  leaf ??= leafShape();
  shared(leaf.geometry);
  const leafAt = (side: number): Leaf => {
    const mesh = new Mesh(leaf!.geometry, leaf!.material);
    mesh.position.copy(onFace(b, face, (LEAF.wide / 2) * side * size, 0.36 * size, 0));
    // In this order the leaf is turned to the face first and then tips about its own lower edge,
    // whichever way the gate looks.
    mesh.rotation.set(0, face.yaw, 0, 'YXZ');
    mesh.scale.setScalar(HIDDEN);
    return { mesh, side, t0: Number.POSITIVE_INFINITY, landed: false };
  };
  const leaves = [leafAt(-1), leafAt(1)] as const;
  group.add(crack, leaves[0].mesh, leaves[1].mesh);
  return { b, face, size, front: onFace(b, face, 0, 0.6 * size + 0.3, 0), crack, leaves, fell: false };
}

export function buildGates(l: LandState): void {
  for (const b of l.ctx.builds.values()) {
    if (b.kind !== 'gate') continue;
    const rig = rigOf(l, b);
    l.gates.rigs.set(b.id, rig);
    // A gate that is already broken gets its leaves on the ground, with no noise or dust.
    if (b.look === 'broken') gateFall(l, rig, l.ctx.now(), true);
  }
}

export function clearGates({ gates }: LandState): void {
  for (const { crack, leaves } of gates.rigs.values()) {
    crack.removeFromParent();
    crack.geometry.dispose();
    crack.material.dispose();
    // The leaves are only taken out of the scene, as their shape and material belong to all gates;
    // the crack's own are disposed of above.
    for (const { mesh } of leaves) mesh.removeFromParent();
  }
  gates.rigs.clear();
  gates.beats.clear();
}

/** The blow of a ram. */
function blow(l: LandState, b: BuildingState): void {
  const { ctx, gates } = l;
  const rig = gates.rigs.get(b.id);
  // A standing gate is struck at its front, at a height that grows with its size; a wall or a
  // fallen gate at its middle.
  const at = rig && !rig.fell ? rig.front.clone().setY(0.7 * rig.size + 0.4) : b.pos.clone().setY(0.9);
  b.shake = 0.32;
  chips(l, at, 12, b.kind === 'wall' ? 0x8a7e70 : 0x8a5a2a, 4.2);
  const streaks = { col: 0xe8c89a, speed: 2.2, up: 1.5, life: 0.45, size: 0.11, grav: 9, frame: FR.streak };
  ctx.vfx().burst(at, fewer(l, 3, 5), streaks);
  ctx.vfx().flash(at, 1.2, { col: 0xfff0d0, life: 0.1, alpha: 0.7 });
  dust(l, at.clone().setY(0.35), 6, { size: 0.45, size1: 1.4, life: 1.3, up: 0.5, speed: 1.4, alpha: 0.65 });
  if (!l.ctx.low()) ctx.shake(0.035);
  ctx.sfx('war_ram', at, 0.8);
}

/** The dust of a fallen gate comes in waves, the last of them from above. */
const FALLS = [
  { y: 0.5, count: 12, look: { delay: 0.05, size: 1, size1: 3, life: 2.4, up: 0.9, speed: 3.2, spread: 1.6 } },
  { y: 0.4, count: 8, look: { delay: 0.2, size: 0.8, size1: 2.6, life: 2.2, up: 0.5, speed: 2.4, spread: 1.2 } },
  { y: 1.6, count: 6, look: { delay: 0.45, size: 0.6, size1: 2, life: 2, up: 1.4, speed: 1.4 } },
];

/** Joined later, one sees the leaves lying there. */
export function gateFall(l: LandState, rig: GateRig, t: number, instant = false): void {
  // Both a direct call and frameGates can report the same fall; the second changes nothing until
  // gateStands resets the mark.
  if (rig.fell) return;
  rig.fell = true;
  rig.crack.visible = false;
  const { size } = rig;
  for (const one of rig.leaves) {
    // Until now they were shrunk to almost nothing inside the gatehouse.
    one.mesh.scale.set(LEAF.wide, LEAF.high, LEAF.thick).multiplyScalar(size);
    // One leaf follows 0.12 seconds after the other. An instant fall began nine seconds ago, so
    // the next frame shows it lying.
    one.t0 = instant ? t - 9 : t + (one.side > 0 ? 0.12 : 0);
    // Marked as landed, so that somebody who joins late sees no dust rise from old wreckage.
    one.landed = instant;
  }
  if (instant) return;
  const { ctx } = l;
  const at = rig.front.clone().setY(1);
  ctx.vfx().flash(at, 4, { col: 0xfff0d0, life: 0.2 });
  ctx.vfx().ring(at.clone().setY(0.1), 5.5, { col: 0xffe0a0, life: 0.6 });
  chips(l, at, 36, 0x7a4a24, 7, 0.14);
  for (const { y, count, look } of FALLS) dust(l, at.clone().setY(y), count, { ...look, col: 0xdccfb0, alpha: 0.9 });
  ctx.shake(0.28, true);
  ctx.hitStop(0.12);
  ctx.sfx('war_gate_break', at, 1);
}

/** A gate that was repaired has its leaves back. */
export function gateStands({ gates }: LandState, { id, look }: BuildingState): void {
  const rig = gates.rigs.get(id);
  // The building's look must have changed before this is called; while it is still broken, the
  // leaves stay down.
  if (!rig?.fell || look === 'broken') return;
  rig.fell = false;
  for (const one of rig.leaves) {
    one.mesh.scale.setScalar(HIDDEN);
    // An infinite start makes frameLeaf leave them alone until the next fall.
    set(one, { t0: Number.POSITIVE_INFINITY, landed: false });
  }
}

const FALL_S = 0.55;
/**
 * A little short of flat, about 87 degrees.
 */
const LYING = Math.PI / 2 - 0.05;

function frameLeaf(l: LandState, { face, size }: GateRig, one: Leaf, t: number): void {
  const a = t - one.t0;
  if (a < 0) return;
  const k = clamp(a / FALL_S, 0, 1);
  const after = a - FALL_S;
  // The square makes it fall faster and faster: halfway through the time it has a quarter of the
  // angle. After that it rebounds by less than 0.1 radians, fading fast, and doesn't dip below its
  // resting angle.
  const angle = after <= 0 ? LYING * k * k : LYING - Math.abs(Math.sin(14 * after)) * 0.1 * Math.exp(-6 * after);
  one.mesh.rotation.set(angle, face.yaw, 0.08 * one.side * k, 'YXZ');
  // The pose is already set, so the rebound goes on in later frames while the impact below happens
  // once.
  if (after <= 0 || one.landed) return;
  one.landed = true;
  dust(
    l,
    one.mesh.position
      .clone()
      .addScaledVector(face.out, 1.4 * size)
      .setY(0.15),
    6,
    { size: 0.6, size1: 1.8, life: 1.5, up: 0.4, speed: 3, spread: 1.2 },
  );
  if (!l.ctx.low()) l.ctx.shake(0.08);
}

export function frameGates(l: LandState, t: number): void {
  for (const rig of l.gates.rigs.values()) {
    const { b, crack, leaves, face, size } = rig;
    // Notices a break that shows only in the building's look, and before the crack is drawn for
    // this frame.
    if (!rig.fell && b.look === 'broken') gateFall(l, rig, t);
    if (!rig.fell) {
      const worn = 1 - b.hp / Math.max(1, b.hpMax);
      // Nothing shows up to 8% damage. At half strength it is 1.5 × (0.5 − 0.08) = 0.63, and from
      // about 71% damage it stays at 0.95.
      crack.material.opacity = clamp(1.5 * (worn - 0.08), 0, 0.95);
      crack.visible = crack.material.opacity > 0;
      // Set anew each frame, otherwise the shaking added below would pile up and carry the crack
      // away.
      crack.position.copy(onFace(b, face, 0, 0.43 * size, 1.45 * size));
      if (b.shake > 0) crack.position.x += (Math.sin(60 * t) * 0.06 * b.shake) / 0.35;
    }
    for (const one of leaves) frameLeaf(l, rig, one, t);
  }
}

/** Blows a second; all rams strike together. */
const BEAT = 1.6;

export function frameRams(l: LandState, t: number): void {
  const { ctx, gates, siege } = l;
  // A number that goes up every 0.625 seconds: 16 at second 10, 17 at 10.625. As it depends on
  // time alone, all rams change beat in the same frame.
  const beat = Math.floor(BEAT * t);
  for (const u of ctx.units.values()) {
    // A ram needs a target and must either be fighting or have ramming as its siege task.
    if (u.kind !== 'ram' || !u.ramming || u.dead || (u.state !== 'fight' && siege.tasks.get(u.id) !== 'ram')) continue;
    const last = gates.beats.get(u.id);
    if (last === beat) continue;
    // Noted even if no blow follows, so a ram strikes at most once in a beat, and beats it missed
    // are not made up.
    gates.beats.set(u.id, beat);
    const b = ctx.builds.get(u.ramming);
    // One that has only just come begins with the next beat.
    if (last !== undefined && b && b.look !== 'broken') blow(l, b);
  }
}
