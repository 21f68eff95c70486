/** Joints without meshes of their own, which move the corners of one mesh and answer taps for it. */

import {
  type Bone,
  type Box3,
  type Intersection,
  Matrix4,
  type Object3D,
  Ray,
  type Raycaster,
  Skeleton,
  type SkinnedMesh,
  Vector3,
} from 'three';

/** Draws every corner at one point. */
const COLLAPSED = new Float32Array(16);
COLLAPSED[15] = 1;

const pose = new Matrix4();
const back = new Matrix4();
const ray = new Ray();
const hit = new Vector3();

/** What a hidden joint moves is hidden with it. */
export class PetSkeleton extends Skeleton {
  constructor(
    private readonly root: Object3D,
    joints: readonly Object3D[],
    rests: Matrix4[],
    private readonly release: () => void,
  ) {
    // All a skeleton reads of its bones is where they stand.
    super(
      joints as Bone[],
      rests.map((rest) => rest.clone().invert()),
    );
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
export function castAt(pet: SkinnedMesh, boxes: readonly Box3[], { ray: beam, near, far }: Raycaster): Intersection[] {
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
