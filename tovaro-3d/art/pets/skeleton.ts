/**
 * Joints without meshes of their own, which move the corners of one mesh and answer taps for it. A town has thousands:
 * they are placed within their pet, and only when it is drawn in a new pose.
 */

import {
  type Bone,
  type Box3,
  type BufferGeometry,
  DetachedBindMode,
  Group,
  type Intersection,
  type Material,
  Matrix4,
  type Object3D,
  Ray,
  type Raycaster,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import { takeTurns } from '../../services/gl/internals.ts';
import { shade } from './materials.ts';

/** Draws every corner at one point. */
const COLLAPSED = new Float32Array(16);
COLLAPSED[15] = 1;

const pose = new Matrix4();
const back = new Matrix4();
const ray = new Ray();
const hit = new Vector3();

/** A joint, or a mount for things of other layers. */
export class Joint extends Group {
  /** Its place within the pet, as of the last pose. */
  readonly stand = new Matrix4();
  shown = true;
  /** Moves corners of the figure itself; others matter only to clothes. */
  moves = false;
  private turned = false;

  constructor(private readonly limbs: Limbs) {
    super();
    // A pose turns a joint more than once, and only the last turn counts.
    takeTurns(this.rotation, () => {
      this.turned = true;
    });
  }

  override updateMatrix(): void {
    if (this.turned) this.quaternion.setFromEuler(this.rotation, false);
    this.turned = false;
    super.updateMatrix();
  }

  /** A new one that hangs on this. */
  mount(x = 0, y = 0, z = 0): Joint {
    const joint = new Joint(this.limbs);
    joint.position.set(x, y, z);
    this.add(joint);
    return joint;
  }

  override add(...objects: Object3D[]): this {
    super.add(...objects);
    for (const object of objects) if (!(object instanceof Joint)) this.limbs.carry(object, true);
    return this;
  }

  override remove(...objects: Object3D[]): this {
    for (const object of objects) if (object.parent === this) this.limbs.carry(object, false);
    return super.remove(...objects);
  }
}

/**
 * The parent of the joints. They know it, but it lists them only while something hangs on one of them: else the
 * renderer would look through all of them several times a frame.
 */
export class Limbs extends Group {
  readonly first: readonly [body: Joint, effects: Joint] = [new Joint(this), new Joint(this)];
  private readonly carried = new Set<Object3D>();
  private held = false;
  /** They may have moved since they were placed. */
  stale = true;

  constructor() {
    super();
    for (const joint of this.first) joint.parent = this;
  }

  carry(object: Object3D, on: boolean): void {
    if (on) this.carried.add(object);
    else this.carried.delete(object);
    const listed = this.carried.size > 0;
    if (listed !== this.children.length > 0) this.children.splice(0, 2, ...(listed ? this.first : []));
  }

  /** While the joints stand as they did and only the pet as a whole moves, they need not be placed. */
  hold(on: boolean): void {
    this.held = on;
    if (!on) this.stale = true;
  }

  override updateMatrixWorld(force?: boolean): void {
    super.updateMatrixWorld(force);
    if (!this.held) this.stale = true;
  }
}

/** What a hidden joint moves is hidden with it. */
export class PetSkeleton extends Skeleton {
  constructor(
    private readonly limbs: Limbs,
    readonly joints: readonly Joint[],
    rests: readonly Matrix4[],
    private readonly clothes: Object3D,
    private readonly release: () => void,
  ) {
    // All a skeleton reads of its bones is where they stand: within the pet, so that a pose holds wherever it goes.
    super(
      joints.map(({ stand }) => ({ matrixWorld: stand }) as Bone),
      rests.map((rest) => rest.clone().invert()),
    );
  }

  /** Three calls it in every frame that draws the pet; who asks for corners or joints between frames does, too. */
  override update(): void {
    if (!this.limbs.stale) return;
    this.limbs.stale = false;
    const dressed = this.clothes.visible && this.clothes.children.some(({ visible }) => visible);
    for (const joint of this.limbs.first) place(joint, null, true, dressed);
    // Three puts a larger array here once it makes the texture.
    const out = this.boneMatrices as Float32Array;
    for (let i = 0; i < this.joints.length; i++) {
      const { shown, moves } = this.joints[i]!;
      if (!moves && !dressed) continue;
      if (shown) this.poseOf(i).toArray(out, i * 16);
      else out.set(COLLAPSED, i * 16);
    }
    if (this.boneTexture) this.boneTexture.needsUpdate = true;
  }

  /** From the rest pose to the pose, within the pet. */
  poseOf(joint: number): Matrix4 {
    return pose.multiplyMatrices(this.joints[joint]!.stand, this.boneInverses[joint]!);
  }

  override dispose(): void {
    super.dispose();
    this.release();
  }
}

/** What a pet's joints bend. */
export class PetSkin extends SkinnedMesh {
  constructor(geometry: BufferGeometry, material: Material, skeleton: Skeleton) {
    super(geometry, material);
    this.customDepthMaterial = shade;
    this.bindMode = DetachedBindMode;
    this.bind(skeleton, new Matrix4());
  }

  /** It stands where its parent does, and nothing hangs on it. */
  override updateMatrixWorld(): void {
    if (this.parent) this.matrixWorld.copy(this.parent.matrixWorld);
  }
}

/** Places a joint and what hangs on it, without those that move nothing. */
function place(joint: Joint, parent: Matrix4 | null, shown: boolean, dressed: boolean): void {
  const { stand, matrix, children } = joint;
  joint.updateMatrix();
  if (parent) stand.multiplyMatrices(parent, matrix);
  else stand.copy(matrix);
  joint.shown = shown && joint.visible;
  for (let i = 0; i < children.length; i++) {
    const child = children[i]!;
    if (child instanceof Joint && (dressed || child.moves || child.children.length > 0))
      place(child, stand, joint.shown, dressed);
  }
}

/** Taps ask for a pet, not for a triangle: the boxes of its joints answer, hidden or not. */
export function castAt(pet: SkinnedMesh, boxes: readonly Box3[], { ray: beam, near, far }: Raycaster): Intersection[] {
  const skeleton = pet.skeleton as PetSkeleton;
  skeleton.update();
  const point = new Vector3();
  let nearest = far;
  boxes.forEach((box, joint) => {
    if (box.isEmpty()) return;
    const placed = skeleton.poseOf(joint).premultiply(pet.matrixWorld);
    if (!ray.copy(beam).applyMatrix4(back.copy(placed).invert()).intersectBox(box, hit)) return;
    const distance = hit.applyMatrix4(placed).distanceTo(beam.origin);
    if (distance < near || distance >= nearest) return;
    nearest = distance;
    point.copy(hit);
  });
  return nearest < far ? [{ distance: nearest, point, object: pet }] : [];
}
