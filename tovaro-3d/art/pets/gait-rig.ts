/** Telling legs, head, tail and wheels of a finished geometry apart by where its corners lie. +z is forward. */

import { BufferAttribute, type BufferGeometry } from 'three';
import { PART, STRIDE_K } from './gait.ts';

interface LegSpec {
  /** The middle of the footprint and its radius. */
  x: number;
  z: number;
  r: number;
  /** The height of the hip. */
  top: number;
}

export interface RigSpec {
  /** Front −x, front +x, hind −x, hind +x. */
  legs?: LegSpec[];
  /** Everything ahead of `z0` and above `y0`, turning about (`py`, `pz`). */
  head?: { z0: number; y0: number; py: number; pz: number };
  /** Everything behind `z1` and above `y0`. */
  tail?: { z1: number; y0?: number; py: number; pz: number };
  /** Axle and radius; corners nearer to the middle than `xMin` are cart. */
  wheels?: { x: number; y: number; z: number; r: number; xMin?: number }[];
}

function inFoot(leg: LegSpec, x: number, y: number, z: number): boolean {
  return y < leg.top && Math.hypot(x - leg.x, z - leg.z) < leg.r;
}

/** Part, pivot y, pivot z, pivot x of a point; the first match counts. */
function partAt(spec: RigSpec, x: number, y: number, z: number): readonly [number, number, number, number] {
  for (const wheel of spec.wheels ?? []) {
    if (Math.abs(x) < (wheel.xMin ?? 0) || Math.abs(x - wheel.x) >= 0.25) continue;
    if (Math.hypot(y - wheel.y, z - wheel.z) <= wheel.r * 1.08) return [PART.wheel, wheel.y, wheel.z, wheel.x];
  }
  const leg = spec.legs?.findIndex((one) => inFoot(one, x, y, z)) ?? -1;
  if (leg >= 0) {
    const { top, z: pz, x: px } = spec.legs![leg]!;
    return [PART.legFL + leg, top, pz, px];
  }
  const { head, tail } = spec;
  if (head && z > head.z0 && y > head.y0) return [PART.head, head.py, head.pz, 0];
  if (tail && z < tail.z1 && y > (tail.y0 ?? 0)) return [PART.tail, tail.py, tail.pz, 0];
  return [PART.body, 0, 0, 0];
}

/** Writes `aRig` into the geometry and returns it. */
export function rigGeometry<G extends BufferGeometry>(geometry: G, spec: RigSpec): G {
  const position = geometry.getAttribute('position');
  const rig = new Float32Array(position.count * 4);
  for (let i = 0; i < position.count; i++)
    rig.set(partAt(spec, position.getX(i), position.getY(i), position.getZ(i)), i * 4);
  geometry.setAttribute('aRig', new BufferAttribute(rig, 4));
  return geometry;
}

interface QuadOptions {
  /** The hips' share of the height. */
  legTopK: number;
  headZK?: number;
  headYK?: number;
  tailZK?: number;
}

/** The description of a four-legged animal, read off its shape. */
export function autoQuadRig(geometry: BufferGeometry, options: QuadOptions): RigSpec {
  const { legTopK, headZK = 0.78, headYK = 0.55, tailZK = 0.1 } = options;
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox!;
  const height = max.y - min.y;
  const length = max.z - min.z;
  const top = min.y + legTopK * height;
  const position = geometry.getAttribute('position');
  const low: { x: number; z: number }[] = [];
  for (let i = 0; i < position.count; i++)
    if (position.getY(i) < min.y + 0.4 * legTopK * height) low.push({ x: position.getX(i), z: position.getZ(i) });
  const middle = low.reduce((sum, point) => sum + point.z, 0) / (low.length || 1);
  const legs: LegSpec[] = [];
  for (const front of [true, false])
    for (const right of [false, true]) {
      const foot = low.filter((point) => point.x >= 0 === right && point.z > middle === front);
      if (foot.length === 0) continue;
      const x = foot.reduce((sum, point) => sum + point.x, 0) / foot.length;
      const z = foot.reduce((sum, point) => sum + point.z, 0) / foot.length;
      const reach = foot.reduce((most, point) => Math.max(most, Math.hypot(point.x - x, point.z - z)), 0.08);
      legs.push({ x, z, r: reach + 0.06, top });
    }
  const headZ = min.z + headZK * length;
  const headY = min.y + headYK * height;
  return {
    legs,
    head: { z0: headZ, pz: headZ, y0: headY, py: headY },
    tail: { z1: min.z + tailZK * length, pz: min.z + tailZK * length, y0: top, py: min.y + 0.6 * height },
  };
}

/** How far the geometry walks in one cycle of its legs, in its own units. */
export function strideOfRig(geometry: BufferGeometry, spec: RigSpec, fallback = 1): number {
  const position = geometry.getAttribute('position');
  let sum = 0;
  let count = 0;
  for (const leg of spec.legs ?? []) {
    let lowest = Number.POSITIVE_INFINITY;
    for (let i = 0; i < position.count; i++) {
      const y = position.getY(i);
      if (y < lowest && inFoot(leg, position.getX(i), y, position.getZ(i))) lowest = y;
    }
    if (lowest === Number.POSITIVE_INFINITY) continue;
    sum += leg.top - lowest;
    count++;
  }
  return count > 0 ? Math.max(0.12, (STRIDE_K * sum) / count) : fallback;
}
