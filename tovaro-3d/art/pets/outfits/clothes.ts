/** All that a pet puts on and holds, as one mesh on the pet's own skeleton. */

import {
  type BufferGeometry,
  Color,
  Euler,
  type Group,
  Matrix4,
  Quaternion,
  type SkinnedMesh,
  Sphere,
  Vector3,
} from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { Triangles } from '../../../core/triangles.ts';
import { deepened, matsOf, skinOf } from '../materials.ts';
import { type Joint, PetSkin } from '../skeleton.ts';
import type { PetParts } from '../types.ts';
import type { Piece, ShapeName } from './pieces.ts';

const at = new Vector3();
const size = new Vector3();
const turn = new Euler();
const spin = new Quaternion();
const place = new Matrix4();
const frame = new Matrix4();
const tint = new Color();

function compose(out: Matrix4, where: Vec3, scale: Vec3, angle: Vec3): Matrix4 {
  return out.compose(at.set(...where), spin.setFromEuler(turn.set(...angle)), size.set(...scale));
}

const ONE: Vec3 = [1, 1, 1];
export const NONE: Vec3 = [0, 0, 0];

const cloth = () => new Triangles({ extra: { skinIndex: 4, skinWeight: 4 } });

export class Tailor {
  private readonly writer = cloth();

  constructor(
    private readonly parts: PetParts,
    private readonly shapes: Record<ShapeName, BufferGeometry>,
  ) {}

  /** Adds pieces that move with a joint or mount, around an origin of their own. */
  hang(on: Group, pieces: readonly Piece[], where: Vec3 = NONE, angle: Vec3 = NONE, scale: Vec3 = ONE): void {
    const { joints, boneInverses } = this.parts.skeleton;
    const bone = joints.indexOf(on as Joint);
    compose(frame, where, scale, angle).premultiply(boneInverses[bone]!.clone().invert());
    for (const [shape, color, from, extent, bent] of pieces) {
      compose(place, from, extent, bent ?? NONE).premultiply(frame);
      this.writer.add(this.shapes[shape], place, deepened(tint.setHex(color)), [bone, 0, 0, 0, 1, 0, 0, 0]);
    }
  }

  geometry(): BufferGeometry {
    return this.writer.geometry();
  }
}

/** An empty set of clothes, which already has the shader of a full one. It is freed with the pet. */
export function hangClothes({ clothes: wardrobe, skeleton }: PetParts): SkinnedMesh {
  const clothes = new PetSkin(cloth().geometry(), skinOf(matsOf('low').solid), skeleton);
  clothes.visible = false;
  clothes.raycast = () => {};
  // Wide enough for every pose; three would pose every corner to find it.
  clothes.boundingSphere = new Sphere(new Vector3(0, 0.9, 0), 3);
  wardrobe.add(clothes);
  return clothes;
}

export function changeClothes(clothes: SkinnedMesh, geometry: BufferGeometry): void {
  clothes.geometry.dispose();
  clothes.geometry = geometry;
  clothes.visible = geometry.getAttribute('position').count > 0;
}
