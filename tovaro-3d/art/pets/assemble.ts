/** Puts a look together out of its many parts, and tells which joint each of them moves with. */

import { type Group, Matrix4, type Object3D, Vector3 } from 'three';
import type { Quality } from '../../core/quality.ts';
import { buildPet } from './body/build.ts';
import { eggColorFor } from './body/egg-colors.ts';
import { kitFor } from './builder-kit.ts';
import { buildCrown, wearCrown } from './crowns/build.ts';
import { DRAGON_IN_RIG, dressDragon } from './dragon/dress.ts';
import { attachDragonItem } from './dragon/items.ts';
import { auraOf, shownItems } from './look.ts';
import { buildSprite, SPRITE_SCALE } from './sprite/build.ts';
import { type BuilderKit, type ResolvedLook, type SpriteRig, wornSideOf } from './types.ts';
import { attachItem } from './worn/attach.ts';

/** The order is that of the bones. */
export const JOINTS = [
  'body',
  'eye0',
  'eye1',
  'armR',
  'armL',
  'legR',
  'legL',
  'tail',
  'wing0',
  'wing1',
  'pearl',
] as const;
export type JointName = (typeof JOINTS)[number];

export interface Assembly {
  root: Group;
  /** The joint of a node and of everything below it. What stands below none is body. */
  joints: Map<Object3D, JointName>;
  /** Where the joints stand at rest, seen from the root's parent. The body has no entry. */
  rests: Map<JointName, Matrix4>;
}

/** What the two forms leave to the part they share. */
interface Figure {
  joints: [JointName, Object3D, ...Object3D[]][];
  /** Joints that take their place, turn and size from a node. */
  posed: [JointName, Object3D][];
  /** Joints that only have a place. */
  pivots: [JointName, Vector3][];
  /** What a crown is fitted to. */
  head: Group;
}

function* dragonIn(rig: SpriteRig, kit: BuilderKit, look: ResolvedLook): Generator<void, Figure> {
  const dragon = buildPet(kit, eggColorFor(look.hex));
  yield;
  const dress = dressDragon(rig, dragon);
  const sides = { handR: [] as Object3D[], footR: [] as Object3D[], footL: [] as Object3D[] };
  for (const id of shownItems(look)) {
    for (const piece of attachDragonItem(kit, dress, id)) {
      const side = wornSideOf(piece);
      if (side) sides[side].push(piece);
    }
    yield;
  }
  rig.root.scale.setScalar(1 / DRAGON_IN_RIG);
  const { eyes, paws, feet } = dragon;
  const { wings, tail, orb } = dragon.dragon;
  return {
    joints: [
      ['armR', paws[1], dress.handR, ...sides.handR],
      ['armL', paws[0], dress.handL],
      ['legR', feet[0], ...sides.footR],
      ['legL', feet[1], ...sides.footL],
      ['tail', tail],
    ],
    posed: [
      ['eye0', eyes[0]],
      ['eye1', eyes[1]],
      ['wing0', wings[0]],
      ['wing1', wings[1]],
      ['pearl', orb.parent!],
    ],
    pivots: [
      ['armR', new Vector3(0.48, 0.56, 0.12)],
      ['armL', new Vector3(-0.48, 0.56, 0.12)],
      ['tail', new Vector3(0, 0.26, -0.48)],
    ],
    head: dress.mount,
  };
}

function* spriteIn(rig: SpriteRig, kit: BuilderKit, look: ResolvedLook): Generator<void, Figure> {
  for (const id of shownItems(look)) {
    attachItem(kit, rig, id);
    yield;
  }
  rig.root.scale.setScalar(SPRITE_SCALE);
  const { arms, feet, eyes, bodyG } = rig;
  rig.root.updateMatrixWorld(true);
  const shoulder = (arm: Object3D) => new Vector3().setFromMatrixPosition(arm.matrixWorld);
  return {
    joints: [
      ['armR', arms[1]],
      ['armL', arms[0]],
      ['legR', feet[0]],
      ['legL', feet[1]],
    ],
    posed: [
      ['eye0', eyes[0]],
      ['eye1', eyes[1]],
    ],
    pivots: [
      ['armR', shoulder(arms[1])],
      ['armL', shoulder(arms[0])],
    ],
    head: bodyG,
  };
}

/** Works in steps, and returns the whole at its end. */
export function* assembleLook(look: ResolvedLook, tier: Quality): Generator<void, Assembly> {
  const kit = kitFor(tier);
  const rig = buildSprite(kit);
  yield;
  const figure = yield* look.form === 'dragon' ? dragonIn(rig, kit, look) : spriteIn(rig, kit, look);
  for (const [i, word] of [look.weapon, look.shield].entries()) {
    const aura = auraOf(word);
    [rig.weaponG, rig.shieldG][i]!.visible = aura !== '';
    const { color, emissive } = rig.auras[i]!.ring.material;
    if (aura) emissive.copy(color.set(aura));
  }
  if (look.crown) {
    wearCrown(buildCrown(kit, look.crown), figure.head);
    yield;
  }
  rig.root.updateMatrixWorld(true);

  const joints = new Map<Object3D, JointName>();
  const rests = new Map<JointName, Matrix4>();
  for (const [name, ...nodes] of figure.joints) for (const node of nodes) joints.set(node, name);
  for (const [name, node] of figure.posed) {
    joints.set(node, name);
    rests.set(name, node.matrixWorld.clone());
  }
  const ankle = new Vector3(0, 0.12, -0.04);
  for (const [name, foot] of figure.joints)
    if (name === 'legR' || name === 'legL')
      figure.pivots.push([name, new Vector3().setFromMatrixPosition(foot.matrixWorld).add(ankle)]);
  for (const [name, place] of figure.pivots) rests.set(name, new Matrix4().setPosition(place));
  return { root: rig.root, joints, rests };
}
