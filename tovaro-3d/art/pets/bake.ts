/**
 * Assembled looks, written into plain coloured triangles. Each corner knows the joint it moves with, so that a
 * pet is drawn as one skinned mesh, and one more for its translucent wings.
 */

import {
  BackSide,
  Box3,
  BufferAttribute,
  type BufferGeometry,
  DoubleSide,
  type Material,
  type Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from 'three';
import { shared } from '../../core/dispose.ts';
import type { Quality } from '../../core/quality.ts';
import { Triangles } from '../../core/triangles.ts';
import { type Assembly, assembleLook } from './assemble.ts';
import { farShape } from './far-shape.ts';
import { JOINTS, type JointName, jointOf } from './joints.ts';
import { bakedTint, glows } from './materials.ts';
import type { ResolvedLook } from './types.ts';

export interface LookBake {
  /** In the pet's rest pose, standing on y = 0; `skinIndex` is the place of the joint in `JOINTS`. */
  solid: BufferGeometry;
  /** The pet with few triangles, for those that are far away; it has its wings. */
  far: BufferGeometry;
  /** How much of the index of `solid` casts a shadow; lights follow, and last the wings. */
  dark: number;
  /** How much of it is left when the wings are drawn by themselves. */
  wingless: number;
  /** The wings alone, for a translucent material. */
  wing: BufferGeometry | null;
  rests: ReadonlyMap<JointName, Matrix4>;
  /** What moves with each joint of `JOINTS`, at rest; empty boxes for joints that have nothing to show. */
  boxes: readonly Box3[];
}

class SkinWriter {
  readonly triangles = new Triangles();
  /** Where the corners of each piece end, and its joint. */
  readonly ends: [end: number, joint: number][] = [];

  add(mesh: Mesh, joint: number, at = mesh.matrixWorld): void {
    this.triangles.add(mesh.geometry, at, bakedTint(mesh.material as Material));
    this.ends.push([this.triangles.vertices, joint]);
  }

  *geometry(boxes: readonly Box3[]): Generator<void, BufferGeometry | null> {
    const { vertices } = this.triangles;
    if (vertices === 0) return null;
    const geometry = yield* this.triangles.assemble();
    yield;
    const position = geometry.getAttribute('position');
    const bones = new Uint8Array(vertices * 4);
    const weights = new Uint8Array(vertices * 4);
    const corner = new Vector3();
    let at = 0;
    for (const [end, joint] of this.ends)
      for (; at < end; at++) {
        bones[at * 4] = joint;
        weights[at * 4] = 255;
        boxes[joint]!.expandByPoint(corner.fromBufferAttribute(position, at));
      }
    geometry.setAttribute('skinIndex', new BufferAttribute(bones, 4));
    geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4, true));
    return shared(geometry);
  }
}

/** Everything to be drawn, with its joint. */
function piecesOf({ root }: Assembly): [Mesh, JointName][] {
  const found: [Mesh, JointName][] = [];
  const walk = (object: Object3D, above: JointName): void => {
    if (!object.visible) return;
    const joint = jointOf(object) ?? above;
    const mesh = object as Mesh;
    if (mesh.isMesh && (mesh.material as Material).side !== BackSide) found.push([mesh, joint]);
    for (const child of object.children) walk(child, joint);
  };
  walk(root, 'body');
  return found;
}

/** The order of pieces in the index, so that its last part can be left out. */
const [DARK, LIGHT, WING] = [0, 1, 2];

function rankOf(mesh: Mesh, joint: JointName): number {
  if (joint.startsWith('wing')) return WING;
  return glows(mesh.material as Material) ? LIGHT : DARK;
}

/** Bakes a look in steps of about one part each. */
export function* bakeLook(look: ResolvedLook, tier: Quality): Generator<void, LookBake> {
  const assembly = yield* assembleLook(look, tier);
  yield;
  const solid = new SkinWriter();
  const wing = new SkinWriter();
  const pieces = piecesOf(assembly).map(([mesh, joint]) => ({
    mesh,
    joint: JOINTS.indexOf(joint),
    rank: rankOf(mesh, joint),
  }));
  pieces.sort((a, b) => a.rank - b.rank);
  const ends = [0, 0, 0];
  for (const { mesh, joint, rank } of pieces) {
    solid.add(mesh, joint);
    if (rank === WING) {
      wing.add(mesh, joint);
      // Its skin is flat: mirrored in its own plane it is the other side.
      if ((mesh.material as Material).side === DoubleSide)
        solid.add(mesh, joint, mesh.matrixWorld.clone().scale(new Vector3(1, 1, -1)));
    }
    ends.fill(solid.triangles.indices, rank);
    yield;
  }
  const boxes = JOINTS.map(() => new Box3());
  const near = (yield* solid.geometry(boxes))!;
  yield;
  const far = yield* farShape(
    near,
    solid.ends.map(([end]) => end),
  );
  yield;
  return {
    solid: near,
    far,
    dark: ends[DARK]!,
    wingless: ends[LIGHT]!,
    wing: yield* wing.geometry(boxes),
    rests: assembly.rests,
    boxes,
  };
}
