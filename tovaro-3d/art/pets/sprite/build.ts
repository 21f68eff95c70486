/**
 * The element sprite: a round little creature that is head and body at once, with a shield on its right arm
 * and a sword in its left. Every look is assembled on it; a dragon takes its body's place and keeps its gear.
 */

import { Group, type Mesh, type Object3D, Quaternion, Vector3 } from 'three';
import { finish } from '../../../core/frame.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { scaledKit } from '../bake-kit.ts';
import { moveWith } from '../joints.ts';
import type { BuilderKit, SpriteRig } from '../types.ts';
import { blob, dome, group, outline, patch, put, ring, times } from './forms.ts';
import { addAura, buildShield, buildSword } from './gear.ts';

const BODY = 0x9d7bf0;
const BELLY = 0xefe6ff;
const LIMBS = 0x8a66e3;
const BLUSH = 0xffb3c7;
const INK = 0x3b2a78;
const IRIS = 0x6d5bd6;

/** How large a sprite stands in the city, against the size it is built in. */
export const SPRITE_SCALE = 0.625;
export const BODY_RADII: Vec3 = [0.95, 0.88, 0.85];
/** Keeps the shield clear of the body: the outward turn of its arm. */
export const SHIELD_SPLAY = 0.7;
/** The weapon's tilt at rest; swings are built around it. */
const WEAPON_REST = -0.3;

const SHIELD_SIZE = 1.4;
const SWORD_SIZE: Vec3 = [1.9, 1.7, 1.9];
const SHIELD_GRIP: Vec3 = [-0.33, -0.52, 0.5];
/** The weapon paw, seen from its shoulder. */
export const PAW: Vec3 = [0.35, -0.42, 0.4];

const TUFT = 'tuft';
/** Makes room on a head for a crown or a cap. */
export function flattenTuft(head: Object3D): void {
  const tuft = head.getObjectByName(TUFT);
  if (tuft) tuft.visible = false;
}

/** An ellipsoid in the body material with a rim of even width. */
function part(kit: BuilderKit, parent: Object3D, color: number, radii: Vec3, at: Vec3, turn?: Vec3): Mesh {
  const mesh = blob(kit, parent, kit.toon(color), radii, at, turn);
  outline(kit, mesh, 1 + 0.022 / Math.min(...radii));
  return mesh;
}

function eye(kit: BuilderKit, face: Group, x: number): Group {
  // Turned out and up, so that it lies on the round of the face.
  const made = group(face, [x, 0.05, -0.03], [-0.15, 0.75 * x, 0]);
  const white = kit.flat(0xffffff);
  dome(kit, made, white, [0.2, 0.24, 0.06]);
  dome(kit, made, kit.flat(IRIS), [0.16, 0.2, 0.05], [0, 0, 0.03]);
  dome(kit, made, kit.flat(INK), [0.09, 0.12, 0.04], [0, -0.01, 0.06]);
  dome(kit, made, white, [0.05, 0.05, 0.02], [-0.05, 0.08, 0.078]);
  dome(kit, made, white, [0.025, 0.025, 0.02], [0.05, -0.06, 0.085]);
  return made;
}

/** Stretches the upper arm from its shoulder to what it holds, and closes a paw around it. */
function reach(kit: BuilderKit, shoulder: Group, grip: Vec3): void {
  const to = new Vector3(...grip);
  const arm = shoulder.children[0]!;
  arm.position.copy(to).multiplyScalar(0.5);
  arm.scale.set(0.16, to.length() / 2 + 0.06, 0.16);
  arm.quaternion.copy(new Quaternion().setFromUnitVectors(new Vector3(0, -1, 0), to.normalize()));
  part(kit, shoulder, LIMBS, [0.14, 0.14, 0.14], grip);
}

export const buildSprite = (kit: BuilderKit): SpriteRig => finish(shapeSprite(kit));

/** Builds a sprite in small portions. */
export function* shapeSprite(kitAsked: BuilderKit): Generator<void, SpriteRig> {
  const kit = scaledKit(kitAsked, SPRITE_SCALE);
  const root = new Group();
  const bodyG = group(root);
  const body = part(kit, bodyG, BODY, BODY_RADII, [0, 1, 0]);
  put(bodyG, patch(kit, 0.52, 0.34, 0.66, 0.8), kit.toon(BELLY), [0, 1, 0], times(BODY_RADII, 1.012));
  yield;
  const foot = (x: number) => part(kit, root, LIMBS, [0.24, 0.16, 0.3], [x, 0.16, 0.12]);
  const shoulder = (side: number) => {
    const made = group(bodyG, [0.86 * side, 0.98, 0.05]);
    part(kit, made, LIMBS, [0.17, 0.26, 0.17], [0.05 * side, -0.16, 0]);
    return made;
  };

  const face = group(bodyG, [0, 1.1, 0.84]);
  const blush = kit.flat(BLUSH);
  for (const x of [-0.5, 0.5]) dome(kit, face, blush, [0.12, 0.07, 0.02], [x, -0.14, -0.115], [0, 1.2 * x, 0]);
  put(face, ring(kit, 0.09, 0.022, Math.PI, 0.8), kit.flat(INK), [0, -0.15, 0.03], 1, [0, 0, Math.PI]);

  yield;
  const tuft = moveWith('crest', group(bodyG, [0.05, 1.86, 0]));
  tuft.name = TUFT;
  part(kit, tuft, BODY, [0.14, 0.26, 0.14], [0, 0.12, 0], [0, 0, -0.35]);
  part(kit, tuft, BODY, [0.1, 0.18, 0.1], [0.16, 0.06, 0], [0, 0, -0.9]);

  yield;
  const arms: [Group, Group] = [shoulder(-1), shoulder(1)];
  const shieldG = group(arms[0], [-0.35, -0.38, 0.6], [0, -0.2, 0]);
  const weaponG = group(arms[1], PAW, [0, 0, WEAPON_REST]);
  reach(kit, arms[0], SHIELD_GRIP);
  reach(kit, arms[1], PAW);

  yield;
  const glows: SpriteRig['glows'] = [];
  yield* buildShield(scaledKit(kit, SHIELD_SIZE), shieldG, glows);
  yield;
  const runes = yield* buildSword(scaledKit(kit, SWORD_SIZE[0]), weaponG, glows);
  yield;
  const auras: SpriteRig['auras'] = [addAura(kit, weaponG, glows, 0.55, 0.32), addAura(kit, shieldG, glows, 0, 0.42)];
  weaponG.scale.set(...SWORD_SIZE);
  shieldG.scale.setScalar(SHIELD_SIZE);
  yield;

  return {
    root,
    bodyG,
    body,
    arms,
    feet: [foot(-0.38), foot(0.38)],
    eyes: [eye(kit, face, -0.3), eye(kit, face, 0.3)],
    shieldG,
    weaponG,
    glows,
    orbit: [runes],
    auras,
  };
}
