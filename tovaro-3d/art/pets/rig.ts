/** The finished pet as layers pose it: groups at its joints, and the meshes that follow them. */

import { type BufferGeometry, Group, type Material, Matrix4 } from 'three';
import type { Vec3 } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { holdBake } from './bake-cache.ts';
import { JOINTS, type JointName, SHIELD_ARM, WEAPON_ARM } from './joints.ts';
import { lookOf } from './look.ts';
import { matsOf, skinOf } from './materials.ts';
import { castAt, type Joint, Limbs, PetSkeleton, PetSkin } from './skeleton.ts';
import type { PetLook, PetParts } from './types.ts';

/** Gives a thing in a paw a second place on the pet's back, and returns what puts it there or takes it again. */
function holster(held: Joint, paw: Joint, back: Joint, at: Vec3, turn: Vec3): (away: boolean) => void {
  const inPaw = paw.mount();
  inPaw.position.copy(held.position).sub(paw.position);
  inPaw.quaternion.copy(held.quaternion);
  const onBack = back.mount(...at);
  onBack.rotation.set(...turn);
  held.position.set(0, 0, 0);
  held.quaternion.identity();
  inPaw.add(held);
  return (away) => {
    const place = away ? onBack : inPaw;
    if (held.parent !== place) place.add(held);
  };
}

/**
 * A new pet at the origin, facing +z. Pets of one look share their geometry; free a pet with `disposeTree`, so
 * that looks nobody wears any more can go. A changed look needs a new rig.
 */
export function buildLookRig(look: PetLook | null | undefined, colorName: unknown, tier: Quality): PetParts {
  const resolved = lookOf(look, colorName);
  const dragon = resolved.form === 'dragon';
  const { bake, release } = holdBake(resolved, tier);
  const root = new Group();
  const limbs = new Limbs();
  const [body, effects] = limbs.first;
  root.add(limbs);
  const rests = JOINTS.map((name) => bake.rests.get(name) ?? new Matrix4());
  const joints = JOINTS.map((name, i) => {
    const joint = name === 'body' ? body : body.mount();
    if (joint !== body) rests[i]!.decompose(joint.position, joint.quaternion, joint.scale);
    joint.moves = !bake.boxes[i]!.isEmpty();
    return joint;
  });
  const joint = (name: JointName) => joints[JOINTS.indexOf(name)]!;
  const pair = (...names: JointName[]) =>
    names.filter((name) => !bake.boxes[JOINTS.indexOf(name)]!.isEmpty()).map(joint);

  const eyes = pair('eyeR', 'eyeL');
  for (const eye of eyes) eye.userData.sy = eye.scale.y;
  const head = body.mount(0, dragon ? 1 : 1.15, 0);
  const armR = joint('armR');
  const hand = dragon ? armR.mount(-0.12, -0.18, 0.12) : armR.mount(-0.22, -0.32, 0.28);
  const outfit = body.mount();
  const gear = body.mount();
  const weapon = joint('weapon');
  const shield = joint('shield');
  const stowWeapon = holster(weapon, joint(WEAPON_ARM), gear, [0.3, 0.2, dragon ? -0.73 : -0.67], [0.1, 0, 0.6]);
  const stowShield = holster(shield, joint(SHIELD_ARM), gear, [0, 0.55, dragon ? -0.64 : -0.58], [0, Math.PI, 0]);
  const float = effects.mount(0, 0.05, 1.5);
  float.visible = false;
  const clothes = new Group();
  const details = new Group();
  root.add(clothes, details);

  // Clothes are cut around the mounts, which are bones too.
  const mounts = [head, hand, outfit, gear, float];
  const skeleton = new PetSkeleton(
    limbs,
    [...joints, ...mounts],
    [...rests, ...mounts.map(() => new Matrix4())],
    clothes,
    release,
  );
  const skin = (parent: Group, geometry: BufferGeometry, material: Material): PetSkin => {
    const mesh = new PetSkin(geometry, skinOf(material), skeleton);
    // Taken from the rest pose; three would otherwise pose every corner to find them.
    mesh.boundingBox = geometry.boundingBox!.clone();
    mesh.boundingSphere = geometry.boundingSphere!.clone();
    mesh.boundingSphere.radius += 1.5;
    parent.add(mesh);
    return mesh;
  };
  const { solid, far, wing, dark, wingless } = bake;
  const mats = matsOf(tier);
  const figure = skin(root, solid, mats.solid);
  figure.raycast = (caster, hits) => void hits.push(...castAt(figure, bake.boxes, caster));
  figure.onBeforeShadow = () => solid.setDrawRange(0, dark);
  figure.onBeforeRender = () => solid.setDrawRange(0, details.visible ? wingless : Number.POSITIVE_INFINITY);
  if (wing) skin(details, wing, mats.wing).raycast = () => {};

  root.scale.setScalar(0.95);
  return {
    root,
    body,
    head,
    eyes,
    armR,
    armL: joint('armL'),
    hand,
    legR: joint('legR'),
    legL: joint('legL'),
    tail: joint('tail'),
    wings: pair('wingR', 'wingL'),
    pearl: joint('pearl'),
    crest: joint('crest'),
    weapon,
    shield,
    stow(away) {
      stowWeapon(away);
      stowShield(away);
    },
    outfit,
    gear,
    effects,
    float,
    clothes,
    details,
    simplify(on) {
      figure.geometry = on ? far : solid;
    },
    hold: (on) => limbs.hold(on),
    skeleton,
    phase: 10 * Math.random(),
    look: resolved,
  };
}
