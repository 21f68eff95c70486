/** The finished pet as layers pose it: joints without meshes of their own, and two meshes that follow them. */

import {
  type Bone,
  type Box3,
  Group,
  type Intersection,
  Matrix4,
  type Object3D,
  Ray,
  type Raycaster,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import type { Quality } from '../../core/quality.ts';
import { JOINTS, type JointName } from './assemble.ts';
import type { LookBake } from './bake.ts';
import { holdBake } from './bake-cache.ts';
import { lookOf } from './look.ts';
import { matsOf, skinOf } from './materials.ts';
import type { PetLook, PetParts } from './types.ts';

/** Draws every corner at one point. */
const COLLAPSED = new Float32Array(16);
COLLAPSED[15] = 1;

const pose = new Matrix4();
const back = new Matrix4();
const ray = new Ray();
const hit = new Vector3();

class PetSkeleton extends Skeleton {
  constructor(
    private readonly root: Object3D,
    joints: readonly Object3D[],
    rests: Matrix4[],
    private readonly release: () => void,
  ) {
    // All a skeleton reads of its bones is where they stand.
    super(joints as Bone[], rests);
  }

  /** Three calls it in every frame that draws the pet. */
  override update(): void {
    // Three puts a larger array here once it makes the texture.
    const out = this.boneMatrices as Float32Array;
    for (let i = 0; i < this.bones.length; i++) {
      if (this.shows(this.bones[i]!)) this.poseOf(i).toArray(out, i * 16);
      else out.set(COLLAPSED, i * 16);
    }
    if (this.boneTexture) this.boneTexture.needsUpdate = true;
  }

  /** From the rest pose to the world. */
  poseOf(joint: number): Matrix4 {
    return pose.multiplyMatrices(this.bones[joint]!.matrixWorld, this.boneInverses[joint]!);
  }

  private shows(joint: Object3D): boolean {
    for (let object: Object3D | null = joint; object && object !== this.root; object = object.parent)
      if (!object.visible) return false;
    return true;
  }

  override dispose(): void {
    super.dispose();
    this.release();
  }
}

/** Taps ask for a pet, not for a triangle: the boxes of its joints answer, hidden or not. */
function castAt(pet: SkinnedMesh, boxes: readonly Box3[], { ray: beam, near, far }: Raycaster): Intersection[] {
  const skeleton = pet.skeleton as PetSkeleton;
  const point = new Vector3();
  let nearest = far;
  boxes.forEach((box, joint) => {
    if (box.isEmpty()) return;
    const placed = skeleton.poseOf(joint);
    if (!ray.copy(beam).applyMatrix4(back.copy(placed).invert()).intersectBox(box, hit)) return;
    const distance = hit.applyMatrix4(placed).distanceTo(beam.origin);
    if (distance < near || distance >= nearest) return;
    nearest = distance;
    point.copy(hit);
  });
  return nearest < far ? [{ distance: nearest, point, object: pet }] : [];
}

/**
 * A new pet at the origin, facing +z. Pets of one look share their geometry; free a pet with `disposeTree`, so
 * that looks nobody wears any more can go. A changed look needs a new rig.
 */
export function buildLookRig(look: PetLook | null | undefined, colorName: unknown, tier: Quality): PetParts {
  const resolved = lookOf(look, colorName);
  const { bake, release } = holdBake(resolved, tier);
  const root = new Group();
  const body = new Group();
  root.add(body);

  const groups = new Map<JointName, Group>([['body', body]]);
  const joint = (name: JointName, x = 0, y = 0, z = 0): Group => {
    const group = new Group();
    const rest = bake.rests.get(name);
    if (rest) rest.decompose(group.position, group.quaternion, group.scale);
    else group.position.set(x, y, z);
    groups.set(name, group);
    body.add(group);
    return group;
  };
  const pair = (first: JointName, second: JointName) =>
    [first, second].filter((name) => !bake.boxes[JOINTS.indexOf(name)]!.isEmpty()).map((name) => joint(name));
  const mount = (parent: Group, x: number, y: number, z: number): Group => {
    const group = new Group();
    group.position.set(x, y, z);
    parent.add(group);
    return group;
  };

  const head = mount(body, 0, resolved.form === 'dragon' ? 1 : 1.15, 0);
  const eyes = pair('eye0', 'eye1');
  for (const eye of eyes) eye.userData['sy'] = eye.scale.y;
  // The bake's right arm is the one that holds the weapon, on +x. That is the left of a pet that faces +z.
  const armR = joint('armL');
  const armL = joint('armR');
  const hand = resolved.form === 'dragon' ? mount(armR, -0.12, -0.18, 0.12) : mount(armR, -0.22, -0.32, 0.28);
  const legR = joint('legR');
  const legL = joint('legL');
  const tail = joint('tail', 0, 0.3, -0.5);
  const wings = pair('wing0', 'wing1');
  const pearl = joint('pearl', 0, 1.5, 0);

  const outfit = mount(body, 0, 0, 0);
  const gear = mount(body, 0, 0, 0);
  const effects = mount(root, 0, 0, 0);
  const float = mount(effects, 0, 0.05, 1.5);
  float.visible = false;

  const mounts = [head, hand, outfit, gear, float];
  const inverses = JOINTS.map((name) => bake.rests.get(name)?.clone().invert() ?? new Matrix4());
  const bones = JOINTS.map((name) => groups.get(name) ?? body);
  inverses.push(...mounts.map(() => new Matrix4()));
  bones.push(...mounts);
  const skeleton = new PetSkeleton(root, bones, inverses, release);
  const mats = matsOf(tier);
  const details = mount(root, 0, 0, 0);
  const skin = (parent: Group, geometry: LookBake['solid'], material: typeof mats.solid): SkinnedMesh => {
    const mesh = new SkinnedMesh(geometry, skinOf(material));
    // Taken from the rest pose; three would otherwise pose every corner to find them.
    mesh.boundingBox = geometry.boundingBox!.clone();
    mesh.boundingSphere = geometry.boundingSphere!.clone();
    mesh.boundingSphere.radius += 1.5;
    mesh.bind(skeleton, new Matrix4());
    parent.add(mesh);
    return mesh;
  };
  const solid = skin(root, bake.solid, mats.solid);
  solid.raycast = (caster, hits) => void hits.push(...castAt(solid, bake.boxes, caster));
  solid.onBeforeShadow = () => bake.solid.setDrawRange(0, bake.dark);
  solid.onAfterShadow = () => bake.solid.setDrawRange(0, Number.POSITIVE_INFINITY);
  if (bake.wing) skin(details, bake.wing, mats.wing).raycast = () => {};

  root.scale.setScalar(0.95);
  return {
    root,
    body,
    head,
    eyes,
    armR,
    armL,
    hand,
    legR,
    legL,
    tail,
    wings,
    pearl,
    outfit,
    gear,
    effects,
    float,
    details,
    skeleton,
    phase: 10 * Math.random(),
    look: resolved,
  };
}
