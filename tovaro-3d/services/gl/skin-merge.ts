/**
 * Small moving models are built of many parts. Here the parts that share a material become one skinned mesh, in
 * which each part is a bone: whoever moves, turns, scales or hides a part sees it move in the merged mesh.
 */

import {
  type Bone,
  BufferAttribute,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  Skeleton,
  SkinnedMesh,
} from 'three';
import { Triangles } from '../../core/triangles.ts';

/**
 * What becomes of the parts. `layer`: they go where neither cameras nor rays look. `visible`: they are hidden,
 * so rays that are sent at them still hit, and only hiding a group above a part hides it in the merged mesh.
 */
export type PartsAfter = 'layer' | 'visible';

/** No camera and no ray looks at this layer. */
const UNSEEN = 31;

/** Draws every vertex at one point. */
const COLLAPSED = new Float32Array(16);
COLLAPSED[15] = 1;

const pose = new Matrix4();

class PartsSkeleton extends Skeleton {
  private readonly root: Object3D;
  private readonly after: PartsAfter;

  constructor(root: Object3D, parts: readonly Mesh[], inverses: Matrix4[], after: PartsAfter) {
    // All a skeleton reads of its bones is where they stand.
    super(parts as readonly Object3D[] as Bone[], inverses);
    this.root = root;
    this.after = after;
  }

  /** Three calls it in every frame that draws the mesh. */
  override update(): void {
    // Three puts a larger array here once it makes the texture.
    const out = this.boneMatrices as Float32Array;
    for (let i = 0; i < this.bones.length; i++) {
      const part = this.bones[i]!;
      if (this.shown(part)) pose.multiplyMatrices(part.matrixWorld, this.boneInverses[i]!).toArray(out, i * 16);
      else out.set(COLLAPSED, i * 16);
    }
    if (this.boneTexture) this.boneTexture.needsUpdate = true;
  }

  private shown(part: Object3D): boolean {
    let object = this.after === 'visible' && part !== this.root ? part.parent : part;
    for (; object && object !== this.root; object = object.parent) if (!object.visible) return false;
    return true;
  }
}

/** Where a part stands in the root's space, even while the root is scaled to nothing. */
function placeIn(root: Object3D, part: Object3D): Matrix4 {
  const place = new Matrix4();
  for (let object: Object3D | null = part; object && object !== root; object = object.parent)
    place.premultiply(object.matrix);
  return place;
}

/**
 * Merges parts of one material below `root`; null when there are fewer than two, or when some lack the vertex
 * colours that the material uses. The mesh hangs under the root; free it with `freeSkin`.
 */
export function skinMerge(root: Object3D, parts: readonly Mesh[], after: PartsAfter): SkinnedMesh | null {
  const material = parts[0]?.material as Material & { vertexColors?: boolean; map?: unknown };
  const colored = material?.vertexColors === true;
  if (parts.length < 2 || parts.some(({ geometry }) => !geometry.getAttribute('position'))) return null;
  if (colored && parts.some(({ geometry }) => !geometry.getAttribute('color'))) return null;

  root.updateWorldMatrix(true, true);
  const writer = new Triangles({ plain: !colored, uv: !!material.map });
  const ends: number[] = [];
  const inverses = parts.map((part) => {
    const place = placeIn(root, part);
    // A part scaled to nothing at this moment keeps its own space, or it could never grow again.
    if (Math.abs(place.determinant()) < 1e-12) place.identity();
    writer.add(part.geometry, place);
    ends.push(writer.vertices);
    return place.invert();
  });

  const geometry = writer.geometry();
  const bones = new Uint16Array(writer.vertices * 4);
  const weights = new Uint8Array(writer.vertices * 4);
  let vertex = 0;
  ends.forEach((end, part) => {
    for (; vertex < end; vertex++) {
      bones[vertex * 4] = part;
      weights[vertex * 4] = 255;
    }
  });
  geometry.setAttribute('skinIndex', new BufferAttribute(bones, 4));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4, true));

  const skin = new SkinnedMesh(geometry, material);
  skin.userData['skinMerged'] = true;
  skin.frustumCulled = false;
  skin.renderOrder = parts[0]!.renderOrder;
  skin.castShadow = parts.some((part) => part.castShadow);
  skin.receiveShadow = parts.some((part) => part.receiveShadow);
  // Taken from the rest pose once; three would otherwise pose every vertex to find them.
  skin.boundingBox = geometry.boundingBox!.clone().expandByScalar(0.3);
  skin.boundingSphere = geometry.boundingSphere!.clone();
  skin.boundingSphere.radius *= 1.3;
  skin.raycast = () => {};
  root.add(skin);
  skin.updateWorldMatrix(false, false);
  skin.bind(new PartsSkeleton(root, parts, inverses, after), new Matrix4());
  for (const part of parts) {
    if (after === 'layer') part.layers.set(UNSEEN);
    else part.visible = false;
  }
  return skin;
}

/**
 * Merges all plain meshes below `root` that share a material, for models whose parts need no taps of their own.
 * `exclude` leaves meshes out; translucent ones are merged only on request.
 */
export function skinMergeByMaterial(
  root: Object3D,
  exclude?: ((mesh: Mesh) => boolean) | null,
  allowTransparent = false,
): SkinnedMesh[] {
  const groups = new Map<Material, Mesh[]>();
  root.traverse((object) => {
    if (!isPlainMesh(object) || Array.isArray(object.material)) return;
    if ((object.material.transparent && !allowTransparent) || exclude?.(object)) return;
    const group = groups.get(object.material);
    if (group) group.push(object);
    else groups.set(object.material, [object]);
  });
  return [...groups.values()].flatMap((parts) => skinMerge(root, parts, 'layer') ?? []);
}

function isPlainMesh(object: Object3D): object is Mesh {
  const { isMesh, isSkinnedMesh, isInstancedMesh } = object as Partial<
    Record<'isMesh' | 'isSkinnedMesh' | 'isInstancedMesh', boolean>
  >;
  return isMesh === true && !isSkinnedMesh && !isInstancedMesh;
}

/** Takes a merged mesh away and frees what is its own; the material stays with its owner. */
export function freeSkin(skin: SkinnedMesh): void {
  skin.removeFromParent();
  skin.geometry.dispose();
  skin.skeleton.dispose();
}
