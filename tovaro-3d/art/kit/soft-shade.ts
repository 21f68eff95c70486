/**
 * The soft shade of a room: corners, and what has something close by, are a little darker, and what hangs near a lamp
 * is warmer. It is worked out once and written into the colours, so that drawing it costs nothing.
 */

import { Box3, Matrix4, type Mesh, type Object3D, Vector3 } from 'three';
import { finish } from '../../core/frame.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { nightGlow, townMaterial } from './night-glow.ts';

/** The room is divided into cubes; each knows how much surface there is around it. */
const CELL = 0.2;
/** So many corners, or cubes of a field, are worked on between two rests. */
const PORTION = 1 << 13;
const CUBES = 1 << 16;

interface Field {
  values: Float32Array;
  min: Vector3;
  n: readonly [number, number, number];
}

export interface Glow {
  p: Vec3;
  /** How bright, and how far it reaches in metres. */
  power: number;
  reach: number;
}

/** What was built of pieces, in the space of the room. */
interface Surface {
  position: Float32Array;
  /** Three numbers for every corner, and one to spare; 127 is the full length. */
  normal: Int8Array;
  color: Uint16Array;
  index: ArrayLike<number>;
}

const corner = new Vector3();
const STILL = new Matrix4();

/** The corners of what stands turned or aside, as they stand in the room. */
function moved(from: Float32Array | Int8Array, size: number, place: (v: Vector3) => Vector3): typeof from {
  const out = from.slice();
  for (let i = 0; i < from.length; i += size) place(corner.fromArray(from, i)).toArray(out, i);
  return out;
}

function surfaces(root: Object3D): Surface[] {
  const found: Surface[] = [];
  root.updateWorldMatrix(true, true);
  root.traverseVisible((object) => {
    const { geometry, material, matrixWorld, userData } = object as Mesh;
    const color = geometry?.getAttribute('color')?.array;
    if (!userData.merged || !(color instanceof Uint16Array)) return;
    // What glows needs no shade, nor what moves with it.
    if (material === nightGlow || material === townMaterial) return;
    if ((material as { transparent?: boolean }).transparent) return;
    let position = geometry.getAttribute('position').array as Float32Array;
    let normal = geometry.getAttribute('normal').array as Int8Array;
    if (!matrixWorld.equals(STILL)) {
      position = moved(position, 3, (v) => v.applyMatrix4(matrixWorld)) as Float32Array;
      normal = moved(normal, 4, (v) => v.transformDirection(matrixWorld).multiplyScalar(127)) as Int8Array;
    }
    found.push({ position, normal, color, index: geometry.index!.array });
  });
  return found;
}

const [a, b, c, ab, ac] = Array.from({ length: 5 }, () => new Vector3()) as [
  Vector3,
  Vector3,
  Vector3,
  Vector3,
  Vector3,
];

/** Counts the surface in every cube: 1 is as much as one of its sides. */
function* measure(all: readonly Surface[], within?: Box3): Generator<void, Field> {
  const box = new Box3();
  for (const { position } of all) {
    for (let i = 0; i < position.length; i += 3) box.expandByPoint(corner.fromArray(position, i));
    yield;
  }
  if (within) box.intersect(within);
  const min = box.min.clone().subScalar(1.5 * CELL);
  const size = box.getSize(new Vector3());
  const n = size.toArray().map((length) => Math.ceil(length / CELL) + 4) as [number, number, number];
  const values = new Float32Array(n[0] * n[1] * n[2]);
  let work = 0;
  for (const { position, index } of all)
    for (let i = 0; i < index.length; i += 3) {
      if (work > PORTION) {
        work = 0;
        yield;
      }
      a.fromArray(position, 3 * index[i]!);
      b.fromArray(position, 3 * index[i + 1]!);
      c.fromArray(position, 3 * index[i + 2]!);
      const far = Math.max(a.distanceTo(b), b.distanceTo(c), c.distanceTo(a));
      if (within && within.distanceToPoint(a) > far + CELL) continue;
      ab.subVectors(b, a);
      ac.subVectors(c, a);
      const area = corner.crossVectors(ab, ac).length() / 2;
      if (area === 0) continue;
      const steps = Math.min(24, Math.ceil(far / CELL));
      const share = area / (CELL * CELL * steps * steps);
      work += steps * steps;
      // The middles of the small triangles that the large one falls into: some upright, some upside down.
      for (let j = 0; j < steps; j++)
        for (let k = 0; k < 2 * (steps - j) - 1; k++) {
          const odd = (k & 1) / 3;
          const [u, v] = [(j + 1 / 3 + odd) / steps, ((k >> 1) + 1 / 3 + odd) / steps];
          const x = Math.floor((a.x + ab.x * u + ac.x * v - min.x) / CELL);
          const y = Math.floor((a.y + ab.y * u + ac.y * v - min.y) / CELL);
          const z = Math.floor((a.z + ab.z * u + ac.z * v - min.z) / CELL);
          if (x < 0 || y < 0 || z < 0 || x >= n[0] || y >= n[1] || z >= n[2]) continue;
          values[x + n[0] * (y + n[1] * z)]! += share;
        }
    }
  for (let i = 0; i < values.length; i++) {
    if (i % CUBES === 0) yield;
    values[i] = Math.min(1.5, values[i]!);
  }
  return { values, min, n };
}

/** Each cube becomes the mean of those around it, up to `r` away in every direction. */
function* blurred({ values, min, n }: Field, r: number): Generator<void, Field> {
  const buffers = [new Float32Array(values.length), new Float32Array(values.length)] as const;
  let from = values;
  for (let pass = 0; pass < 6; pass++) {
    const to = buffers[pass % 2]!;
    if (pass > 1) to.fill(0);
    // Every pass works along the rows, and turns the field: what lay behind one another is the next pass's row.
    const length = n[pass % 3]!;
    const rows = values.length / length;
    const portion = Math.ceil(CUBES / length);
    for (let row = 0; row < rows; row++) {
      if (row % portion === 0) yield;
      const start = row * length;
      let sum = 0;
      for (let i = -r; i < length; i++) {
        if (i + r < length) sum += from[start + i + r]!;
        if (i > r) sum -= from[start + i - r - 1]!;
        // Most of it is air, and these places lie far apart in the memory.
        if (i >= 0 && sum !== 0) to[row + i * rows] = sum / (2 * r + 1);
      }
    }
    from = to;
  }
  return { values: from, min, n };
}

function sample({ values, min, n }: Field, x: number, y: number, z: number): number {
  const [px, py, pz] = [(x - min.x) / CELL - 0.5, (y - min.y) / CELL - 0.5, (z - min.z) / CELL - 0.5];
  const [ix, iy, iz] = [Math.floor(px), Math.floor(py), Math.floor(pz)];
  if (ix < 0 || iy < 0 || iz < 0 || ix > n[0] - 2 || iy > n[1] - 2 || iz > n[2] - 2) return 0;
  const [fx, fy, fz] = [px - ix, py - iy, pz - iz];
  const at = ix + n[0] * (iy + n[1] * iz);
  const row = (i: number) => values[i]! * (1 - fx) + values[i + 1]! * fx;
  const sheet = (i: number) => row(i) * (1 - fy) + row(i + n[0]) * fy;
  return sheet(at) * (1 - fz) + sheet(at + n[0] * n[1]) * fz;
}

export function softShade(...given: Parameters<typeof shadeSoftly>): void {
  finish(shadeSoftly(...given));
}

/** Shades a model softly, as a job in portions. What lies beyond `within` keeps its colours. */
export function* shadeSoftly(root: Object3D, glows: readonly Glow[] = [], within?: Box3): Generator<void, void> {
  const all = surfaces(root);
  if (all.length === 0) return;
  const field = yield* measure(all, within);
  const close = yield* blurred(field, 1);
  const wide = yield* blurred(field, 3);
  for (const { position: p, normal, color } of all)
    for (let v = 0; v < p.length / 3; v++) {
      if (v % PORTION === PORTION - 1) yield;
      const [x, y, z] = [p[3 * v]!, p[3 * v + 1]!, p[3 * v + 2]!];
      if (within && !within.containsPoint(corner.set(x, y, z))) continue;
      const [nx, ny, nz] = [normal[4 * v]! / 127, normal[4 * v + 1]! / 127, normal[4 * v + 2]! / 127];
      const near = sample(close, x + 0.4 * nx, y + 0.4 * ny, z + 0.4 * nz);
      const around = sample(wide, x + nx, y + ny, z + nz);
      const light = Math.max(0.3, 1 - 1.3 * Math.max(0, near - 0.03) - 1.6 * Math.max(0, around - 0.05));
      let warm = 0;
      for (const { p: lamp, power, reach } of glows) {
        const [dx, dy, dz] = [lamp[0] - x, lamp[1] - y, lamp[2] - z];
        const distance = Math.sqrt(dx * dx + dy * dy + dz * dz) || 1;
        const facing = 0.5 + (0.5 * (nx * dx + ny * dy + nz * dz)) / distance;
        warm += (power * facing) / (1 + (distance / reach) ** 2) ** 2;
      }
      // Shade in a room of teak is brown, not grey.
      const dark = 1 - light;
      color[4 * v] = Math.min(65535, color[4 * v]! * (1 - 0.88 * dark) * (1 + warm));
      color[4 * v + 1] = Math.min(65535, color[4 * v + 1]! * light * (1 + 0.72 * warm));
      color[4 * v + 2] = Math.min(65535, color[4 * v + 2]! * (1 - 1.06 * dark) * (1 + 0.4 * warm));
    }
}
