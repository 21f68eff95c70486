/** Puts a look together out of its many parts, and tells where its joints stand. */

import { type Group, Matrix4, type Object3D } from 'three';
import type { Quality } from '../../core/quality.ts';
import { kitFor } from './bake-kit.ts';
import { shapePet } from './body/build.ts';
import { eggColorFor } from './body/egg-colors.ts';
import { buildCrown, wearCrown } from './crowns/build.ts';
import { DRAGON_IN_RIG, dressDragon } from './dragon/dress.ts';
import { attachDragonItem } from './dragon/items.ts';
import { type JointName, moveWith } from './joints.ts';
import { auraOf, shownItems } from './look.ts';
import { SPRITE_SCALE, shapeSprite } from './sprite/build.ts';
import type { BuilderKit, ResolvedLook, SpriteRig } from './types.ts';
import { attachItem } from './worn/attach.ts';

export interface Assembly {
  /** Its parts say which joint they move with. */
  root: Group;
  /** Place, turn and size of each joint at rest; those without an entry stand at the pet's origin. */
  rests: ReadonlyMap<JointName, Matrix4>;
}

/** What the two forms leave to the part they share. */
interface Figure {
  /**
   * The rest is followed by the parts that move with the joint. There may be none, in which case
   * only the rest is kept.
   */
  joints: [name: JointName, rest: Matrix4, ...parts: Object3D[]][];
  /** What a crown is fitted to. */
  head: Group;
}

/**
 * These helpers read matrixWorld as it stands, so the root must have its final scale and updated
 * matrices before they are called. Each returns a new matrix, which later updates leave alone.
 */
const at = (x: number, y: number, z: number) => new Matrix4().makeTranslation(x, y, z);
/**
 * Keeps the position only, so the joint stands upright and unscaled even if the part is turned.
 */
const placeOf = (part: Object3D) => new Matrix4().copyPosition(part.matrixWorld);
const poseOf = (part: Object3D) => part.matrixWorld.clone();
/**
 * extractRotation resets the position, so that is copied after it. The size of the gear is left
 * out.
 */
const gripOf = (gear: Object3D) => new Matrix4().extractRotation(gear.matrixWorld).copyPosition(gear.matrixWorld);
/**
 * Premultiplying shifts along the axes of the world, not of the foot: one at height 0.1 gets its
 * joint at 0.22, and 0.04 further back.
 */
const ankleOf = (foot: Object3D) => placeOf(foot).premultiply(at(0, 0.12, -0.04));

function* dragonIn(rig: SpriteRig, kit: BuilderKit, look: ResolvedLook): Generator<void, Figure> {
  const made = yield* shapePet(kit, eggColorFor(look.hex));
  yield;
  const dress = dressDragon(rig, made);
  yield;
  for (const id of shownItems(look)) {
    attachDragonItem(kit, dress, id);
    yield;
  }
  // The scale comes after the items and before the matrices are updated, since the rests below are
  // read from these. The arms and the tail have fixed places, in units that hold after scaling.
  rig.root.scale.setScalar(1 / DRAGON_IN_RIG);
  rig.root.updateMatrixWorld(true);
  const { eyes, paws, feet } = made;
  const { wings, tail, orb } = made.dragon;
  const pearl = orb.parent!;
  return {
    joints: [
      ['eyeR', poseOf(eyes[0]), eyes[0]],
      ['eyeL', poseOf(eyes[1]), eyes[1]],
      ['armR', at(-0.48, 0.56, 0.12), paws[0], dress.shieldHand],
      ['armL', at(0.48, 0.56, 0.12), paws[1], dress.weaponHand],
      ['legR', ankleOf(feet[0]), feet[0]],
      ['legL', ankleOf(feet[1]), feet[1]],
      ['tail', at(0, 0.26, -0.48), tail],
      ['wingR', poseOf(wings[0]), wings[0]],
      ['wingL', poseOf(wings[1]), wings[1]],
      ['pearl', poseOf(pearl), pearl],
    ],
    head: dress.mount,
  };
}

function* spriteIn(rig: SpriteRig, kit: BuilderKit, look: ResolvedLook): Generator<void, Figure> {
  for (const id of shownItems(look)) {
    attachItem(kit, rig, id);
    yield;
  }
  // As with the dragon, all items are attached first, then the scale is set and the matrices
  // updated, and only then are the rests read.
  rig.root.scale.setScalar(SPRITE_SCALE);
  rig.root.updateMatrixWorld(true);
  const { arms, feet, eyes, bodyG } = rig;
  return {
    joints: [
      ['eyeR', poseOf(eyes[0]), eyes[0]],
      ['eyeL', poseOf(eyes[1]), eyes[1]],
      ['armR', placeOf(arms[0]), arms[0]],
      ['armL', placeOf(arms[1]), arms[1]],
      ['legR', ankleOf(feet[0]), feet[0]],
      ['legL', ankleOf(feet[1]), feet[1]],
      ['tail', at(0, 0.3, -0.5)],
      ['pearl', at(0, 1.5, 0)],
    ],
    head: bodyG,
  };
}

/** Works in steps, and returns the whole at its end. */
export function* assembleLook(look: ResolvedLook, tier: Quality): Generator<void, Assembly> {
  const kit = kitFor(tier);
  const rig = yield* shapeSprite(kit);
  yield;
  const { joints, head } = yield* look.form === 'dragon' ? dragonIn(rig, kit, look) : spriteIn(rig, kit, look);
  // Both forms leave the matrices up to date, so the grips can be read here. Weapon and shield are
  // joints of their own, beside the arms.
  for (const [name, gear] of [
    ['weapon', rig.weaponG],
    ['shield', rig.shieldG],
  ] as const)
    joints.push([name, gripOf(gear), gear]);
  for (const [name, , ...parts] of joints) for (const part of parts) moveWith(name, part);
  for (const [gear, { ring }, word] of [
    [rig.weaponG, rig.auras[0], look.weapon],
    [rig.shieldG, rig.auras[1], look.shield],
  ] as const) {
    const aura = auraOf(word);
    // Without an aura the group is hidden, but its joint and rest stay in the result.
    gear.visible = aura !== '';
    // color.set returns the colour itself, so the ring gets the same tone as its colour and its
    // glow.
    if (aura) ring.material.emissive.copy(ring.material.color.set(aura));
  }
  if (look.crown) {
    wearCrown(buildCrown(kit, look.crown), head);
    yield;
  }
  // Brings the matrices up to date for a crown added since the last update. The rests are copies
  // and do not change.
  rig.root.updateMatrixWorld(true);
  return { root: rig.root, rests: new Map(joints.map(([name, rest]) => [name, rest])) };
}
