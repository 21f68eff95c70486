/** Cutting a baked look, or parts of it, into geometry that the gait can walk, in small portions. */

import { BufferAttribute, BufferGeometry, Vector3 } from 'three';
import { shared } from '../../core/dispose.ts';
import type { Joint } from './gait.ts';

interface Cut {
  /** The joints to take, by their place in `JOINTS`. */
  takes(bone: number): boolean;
  /** The point that becomes the origin, and the size after that. */
  origin: Vector3;
  scale: number;
  /** What the gait moves, by joint and in the bake's space; all else is body. */
  steps?: ReadonlyMap<number, Joint>;
}

/** Null when none of the joints has anything to show. */
export function* cutFigure(
  skin: BufferGeometry,
  { takes, origin, scale, steps }: Cut,
): Generator<void, BufferGeometry | null> {
  const bones = skin.getAttribute('skinIndex').array;
  const corners = skin.getAttribute('position');
  const place = new Int32Array(bones.length / 4).fill(-1);
  const kept: number[] = [];
  for (let i = 0; i < place.length; i++) if (takes(bones[i * 4]!)) place[i] = kept.push(i) - 1;
  if (kept.length === 0) return null;
  yield;

  const out = new BufferGeometry();
  for (const name of ['normal', 'color']) {
    const source = skin.getAttribute(name) as BufferAttribute;
    const array = new (source.array.constructor as new (length: number) => typeof source.array)(kept.length * 4);
    kept.forEach((i, at) => {
      for (let c = 0; c < 4; c++) array[at * 4 + c] = source.array[i * 4 + c]!;
    });
    out.setAttribute(name, new BufferAttribute(array, 4, source.normalized));
    yield;
  }
  const position = new Float32Array(kept.length * 3);
  const rig = new Float32Array(kept.length * 4);
  kept.forEach((i, at) => {
    position[at * 3] = (corners.getX(i) - origin.x) * scale;
    position[at * 3 + 1] = (corners.getY(i) - origin.y) * scale;
    position[at * 3 + 2] = (corners.getZ(i) - origin.z) * scale;
    const joint = steps?.get(bones[i * 4]!);
    if (!joint) return;
    const { part, x = 0, y, z } = joint;
    rig.set([part, (y - origin.y) * scale, (z - origin.z) * scale, (x - origin.x) * scale], at * 4);
  });
  out.setAttribute('position', new BufferAttribute(position, 3));
  out.setAttribute('aRig', new BufferAttribute(rig, 4));
  yield;
  const index = new (kept.length < 65536 ? Uint16Array : Uint32Array)(skin.index!.count);
  let used = 0;
  for (const i of skin.index!.array) if (place[i]! >= 0) index[used++] = place[i]!;
  out.setIndex(new BufferAttribute(index.slice(0, used), 1));
  yield;
  out.computeBoundingBox();
  out.computeBoundingSphere();
  return shared(out);
}

/** A pet's shape raised and made all body, for one that sits. */
export function seated(geometry: BufferGeometry, height: number): BufferGeometry {
  const out = geometry.clone().translate(0, height, 0);
  out.setAttribute('aRig', new BufferAttribute(new Float32Array(4 * out.getAttribute('position').count), 4));
  return out;
}

/**
 * Stretches what an arm holds away from its shoulder, the origin, so that it can be seen across a battlefield.
 * Returns the tip of it.
 */
export function lengthenReach(arm: BufferGeometry): Vector3 {
  const position = arm.getAttribute('position');
  const normals = arm.getAttribute('normal');
  const corner = new Vector3();
  const tip = new Vector3();
  for (let i = 0; i < position.count; i++)
    if (corner.fromBufferAttribute(position, i).lengthSq() > tip.lengthSq()) tip.copy(corner);
  const still = 0.38 * tip.length();
  const longer = (distance: number) => still + (distance - still) * 1.6;
  const outward = new Vector3();
  const normal = new Vector3();
  for (let i = 0; i < position.count; i++) {
    const distance = corner.fromBufferAttribute(position, i).length();
    if (distance <= still) continue;
    const stretch = longer(distance) / distance;
    outward.copy(corner).divideScalar(distance);
    normal.fromBufferAttribute(normals, i);
    // Along the reach the shape grows by 1.6, across it by `stretch`; normals do the opposite.
    const along = normal.dot(outward);
    normal.addScaledVector(outward, along * (stretch / 1.6 - 1)).normalize();
    normals.setXYZ(i, normal.x, normal.y, normal.z);
    corner.multiplyScalar(stretch);
    position.setXYZ(i, corner.x, corner.y, corner.z);
  }
  arm.computeBoundingBox();
  arm.computeBoundingSphere();
  return tip.setLength(longer(tip.length()));
}
