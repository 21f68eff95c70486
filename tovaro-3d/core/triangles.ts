/**
 * The writer that turns placed shapes into one geometry. Nearly everything that stands or walks in the town
 * goes through it, so it copies plain numbers into growing typed arrays and makes no object per piece.
 */

import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  type Color,
  type InstancedMesh,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  Sphere,
} from 'three';
import { CellSorter, type Grid } from './cells.ts';
import { disposeTree } from './dispose.ts';
import { finish } from './frame.ts';
import { linearRgb } from './outside.ts';

/** A geometry as plain arrays: three floats a corner for positions and normals, two for uvs. */
interface Source {
  count: number;
  position: Float32Array;
  normal: Float32Array;
  uv: Float32Array | null;
  color: Float32Array | null;
  /** The fourth channel of the colours, where they have one. */
  alpha: Float32Array | null;
  index: Uint32Array;
}

const sources = new WeakMap<BufferGeometry, Source>();

function unpack(geometry: BufferGeometry, name: string, size: number, first = 0): Float32Array | null {
  const attribute = geometry.getAttribute(name);
  if (!attribute || attribute.itemSize < first + size) return null;
  if (attribute instanceof BufferAttribute && attribute.itemSize === size && attribute.array instanceof Float32Array)
    return attribute.array.slice();
  const out = new Float32Array(attribute.count * size);
  for (let i = 0; i < attribute.count; i++)
    for (let c = 0; c < size; c++) out[i * size + c] = attribute.getComponent(i, first + c);
  return out;
}

function sourceOf(geometry: BufferGeometry): Source {
  let source = sources.get(geometry);
  if (!source) {
    if (!geometry.getAttribute('normal')) geometry.computeVertexNormals();
    const count = geometry.getAttribute('position').count;
    source = {
      count,
      position: unpack(geometry, 'position', 3)!,
      normal: unpack(geometry, 'normal', 3)!,
      uv: unpack(geometry, 'uv', 2),
      color: unpack(geometry, 'color', 3),
      alpha: unpack(geometry, 'color', 1, 3),
      index: geometry.index ? new Uint32Array(geometry.index.array) : new Uint32Array(count).map((_, i) => i),
    };
    sources.set(geometry, source);
  }
  return source;
}

/** A colour as 24 bits, or as linear-light channels; a fourth one is for materials that read it. */
export type Tint = number | Color | readonly [red: number, green: number, blue: number, alpha?: number];

function channels(tint: Tint): readonly [number, number, number, number?] {
  if (typeof tint === 'number') return linearRgb(tint);
  return 'isColor' in tint ? [tint.r, tint.g, tint.b] : tint;
}

/** Values for the extra attributes of one piece, in the order they were named; or written corner by corner. */
export type Extra = readonly number[] | ((out: Float32Array, at: number, x: number, y: number, z: number) => void);

export interface TrianglesOptions {
  /** Keep texture coordinates. */
  uv?: boolean;
  /** Leave out vertex colours. */
  plain?: boolean;
  /** Extra float attributes and their sizes, such as { aPart: 1, aRig: 4 }. */
  extra?: Record<string, number>;
  /** Sort the triangles by where they are and how large their piece is. */
  grid?: Grid;
  /** Room for so many vertices is made at once: growing the buffers takes longer than filling them. */
  expected?: number;
}

interface GatherOptions {
  /** The colour of a mesh; by default its material's. Vertex colours multiply it. */
  tint?: (mesh: Mesh, material: Material) => Tint;
  /** The extra attributes of a mesh. */
  extra?: (mesh: Mesh) => Extra;
  /** Which meshes to take; by default all that are visible. */
  take?: (mesh: Mesh) => boolean;
  /** Free the gathered group afterwards. */
  free?: boolean;
}

/** The extent of what is being written. */
const piece = new Box3();

export class Triangles {
  vertices = 0;
  indices = 0;
  readonly box = new Box3();
  /** What is written from now on shows from afar, however small it is. */
  large = false;
  private position = new Float32Array(0);
  private normal = new Int8Array(0);
  private color = new Uint16Array(0);
  private uv = new Float32Array(0);
  private extra = new Float32Array(0);
  private index = new Uint32Array(0);
  private readonly extraNames: [string, number][];
  private readonly extraSize: number;
  private readonly hasUv: boolean;
  private readonly hasColor: boolean;
  private readonly sorter: CellSorter | null;
  private readonly expected: number;

  constructor(options: TrianglesOptions = {}) {
    this.extraNames = Object.entries(options.extra ?? {});
    this.extraSize = this.extraNames.reduce((sum, [, size]) => sum + size, 0);
    this.hasUv = options.uv === true;
    this.hasColor = options.plain !== true;
    this.sorter = options.grid ? new CellSorter(options.grid) : null;
    this.expected = options.expected ?? 256;
  }

  private room(vertices: number, indices: number): void {
    const wanted = this.vertices + vertices;
    if (wanted * 3 > this.position.length) {
      const size = Math.max(wanted, Math.ceil((this.position.length / 3) * 1.7), this.expected);
      this.position = grown(this.position, size * 3);
      this.normal = grown(this.normal, size * 4);
      if (this.hasColor) this.color = grown(this.color, size * 4);
      if (this.hasUv) this.uv = grown(this.uv, size * 2);
      if (this.extraSize > 0) this.extra = grown(this.extra, size * this.extraSize);
    }
    if (this.indices + indices > this.index.length)
      this.index = grown(
        this.index,
        Math.max(this.indices + indices, Math.ceil(this.index.length * 1.7), 2 * this.expected),
      );
  }

  /** Writes one shape, moved by `matrix`. Mirroring matrices keep their faces outside. */
  add(shape: BufferGeometry, matrix: Matrix4, tint: Tint = 0xffffff, extra?: Extra): void {
    const source = sourceOf(shape);
    const { count, position: p, normal: n, color: c, alpha: own } = source;
    this.room(count, source.index.length);
    const m = matrix.elements;
    const [a, b, d, e, f, g, h, i, j] = [m[0]!, m[1]!, m[2]!, m[4]!, m[5]!, m[6]!, m[8]!, m[9]!, m[10]!];
    const [tx, ty, tz] = [m[12]!, m[13]!, m[14]!];
    // Normals turn by the cofactors, which need no division and stand for flattened shapes too.
    const n0 = f * j - g * i;
    const n1 = g * h - e * j;
    const n2 = e * i - f * h;
    const mirrored = a * n0 + b * n1 + d * n2 < 0;
    const s = mirrored ? -1 : 1;
    const [n3, n4, n5] = [d * i - b * j, a * j - d * h, b * h - a * i];
    const [n6, n7, n8] = [b * g - d * f, d * e - a * g, a * f - b * e];
    const [red, green, blue, alpha = 1] = channels(tint);
    const [red16, green16, blue16, alpha16] = [unit16(red), unit16(green), unit16(blue), unit16(alpha)];
    const { position, normal, color, hasColor, hasUv } = this;
    const { uv } = source;
    let [minX, minY, minZ] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
    let [maxX, maxY, maxZ] = [Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY, Number.NEGATIVE_INFINITY];
    for (let v = 0; v < count; v++) {
      const at = this.vertices + v;
      const x = p[v * 3]!;
      const y = p[v * 3 + 1]!;
      const z = p[v * 3 + 2]!;
      const wx = a * x + e * y + h * z + tx;
      const wy = b * x + f * y + i * z + ty;
      const wz = d * x + g * y + j * z + tz;
      position[at * 3] = wx;
      position[at * 3 + 1] = wy;
      position[at * 3 + 2] = wz;
      if (wx < minX) minX = wx;
      if (wy < minY) minY = wy;
      if (wz < minZ) minZ = wz;
      if (wx > maxX) maxX = wx;
      if (wy > maxY) maxY = wy;
      if (wz > maxZ) maxZ = wz;
      const nx = n[v * 3]!;
      const ny = n[v * 3 + 1]!;
      const nz = n[v * 3 + 2]!;
      const ox = n0 * nx + n3 * ny + n6 * nz;
      const oy = n1 * nx + n4 * ny + n7 * nz;
      const oz = n2 * nx + n5 * ny + n8 * nz;
      const scale = (s * 127) / (Math.sqrt(ox * ox + oy * oy + oz * oz) || 1);
      normal[at * 4] = Math.round(ox * scale);
      normal[at * 4 + 1] = Math.round(oy * scale);
      normal[at * 4 + 2] = Math.round(oz * scale);
      if (hasColor) {
        color[at * 4] = c ? unit16(red * c[v * 3]!) : red16;
        color[at * 4 + 1] = c ? unit16(green * c[v * 3 + 1]!) : green16;
        color[at * 4 + 2] = c ? unit16(blue * c[v * 3 + 2]!) : blue16;
        color[at * 4 + 3] = own ? unit16(alpha * own[v]!) : alpha16;
      }
      if (hasUv) {
        this.uv[at * 2] = uv ? uv[v * 2]! : 0;
        this.uv[at * 2 + 1] = uv ? uv[v * 2 + 1]! : 0;
      }
      if (this.extraSize > 0 && extra) this.writeExtra(at, extra, wx, wy, wz);
    }
    const corners = source.index;
    const { index, vertices, indices } = this;
    for (let k = 0; k < corners.length; k += 3) {
      index[indices + k] = vertices + corners[k]!;
      index[indices + k + 1] = vertices + corners[mirrored ? k + 2 : k + 1]!;
      index[indices + k + 2] = vertices + corners[mirrored ? k + 1 : k + 2]!;
    }
    this.vertices += count;
    this.indices += corners.length;
    piece.min.set(minX, minY, minZ);
    piece.max.set(maxX, maxY, maxZ);
    this.finishPiece();
  }

  private finishPiece(): void {
    this.box.union(piece);
    this.sorter?.note(this.indices, piece, this.large);
  }

  /**
   * Writes a flat polygon by its corners, three numbers each, which run counter-clockwise as seen from outside.
   * `uv` has two numbers a corner.
   */
  polygon(corners: ArrayLike<number>, tint: Tint = 0xffffff, uv?: ArrayLike<number>, extra?: Extra): void {
    const count = corners.length / 3;
    this.room(count, 3 * (count - 2));
    const [ax, ay, az] = [corners[0]!, corners[1]!, corners[2]!];
    const [bx, by, bz] = [corners[3]! - ax, corners[4]! - ay, corners[5]! - az];
    const [cx, cy, cz] = [corners[6]! - ax, corners[7]! - ay, corners[8]! - az];
    const nx = by * cz - bz * cy;
    const ny = bz * cx - bx * cz;
    const nz = bx * cy - by * cx;
    const scale = 127 / (Math.sqrt(nx * nx + ny * ny + nz * nz) || 1);
    const [red, green, blue, alpha = 1] = channels(tint);
    const { min, max } = piece.makeEmpty();
    for (let v = 0; v < count; v++) {
      const at = this.vertices + v;
      const x = corners[v * 3]!;
      const y = corners[v * 3 + 1]!;
      const z = corners[v * 3 + 2]!;
      this.position[at * 3] = x;
      this.position[at * 3 + 1] = y;
      this.position[at * 3 + 2] = z;
      if (x < min.x) min.x = x;
      if (y < min.y) min.y = y;
      if (z < min.z) min.z = z;
      if (x > max.x) max.x = x;
      if (y > max.y) max.y = y;
      if (z > max.z) max.z = z;
      this.normal[at * 4] = Math.round(nx * scale);
      this.normal[at * 4 + 1] = Math.round(ny * scale);
      this.normal[at * 4 + 2] = Math.round(nz * scale);
      if (this.hasColor) {
        this.color[at * 4] = unit16(red);
        this.color[at * 4 + 1] = unit16(green);
        this.color[at * 4 + 2] = unit16(blue);
        this.color[at * 4 + 3] = unit16(alpha);
      }
      if (this.hasUv && uv) {
        this.uv[at * 2] = uv[v * 2]!;
        this.uv[at * 2 + 1] = uv[v * 2 + 1]!;
      }
      if (this.extraSize > 0 && extra) this.writeExtra(at, extra, x, y, z);
    }
    for (let k = 2; k < count; k++) {
      this.index[this.indices++] = this.vertices;
      this.index[this.indices++] = this.vertices + k - 1;
      this.index[this.indices++] = this.vertices + k;
    }
    this.vertices += count;
    this.finishPiece();
  }

  private writeExtra(at: number, extra: Extra, x: number, y: number, z: number): void {
    const o = at * this.extraSize;
    if (typeof extra === 'function') extra(this.extra, o, x, y, z);
    else for (let k = 0; k < this.extraSize; k++) this.extra[o + k] = extra[k]!;
  }

  /** Writes all meshes below a finished group, in the group's own space. */
  gather(group: Object3D, options: GatherOptions = {}): void {
    group.updateWorldMatrix(true, true);
    const home = new Matrix4().copy(group.matrixWorld).invert();
    const place = new Matrix4();
    const one = new Matrix4();
    const walk = (object: Object3D): void => {
      if (!object.visible && !options.take) return;
      const mesh = object as Mesh;
      if (mesh.isMesh && (options.take?.(mesh) ?? true)) {
        const material = [mesh.material].flat()[0]!;
        const tint = options.tint?.(mesh, material) ?? (material as Material & { color?: Color }).color ?? 0xffffff;
        const extra = options.extra?.(mesh);
        place.multiplyMatrices(home, mesh.matrixWorld);
        const many = object as InstancedMesh;
        if (many.isInstancedMesh)
          for (let i = 0; i < many.count; i++) {
            many.getMatrixAt(i, one);
            const own = many.instanceColor ? instanceTint(many, i, tint) : tint;
            this.add(mesh.geometry, one.premultiply(place), own, extra);
          }
        else this.add(mesh.geometry, place, tint, extra);
      }
      for (const child of object.children) walk(child);
    };
    walk(group);
    if (options.free) disposeTree(group);
  }

  /** Copies what another writer holds, as it stands. Both must have been made with the same options. */
  append(other: Triangles): void {
    this.room(other.vertices, other.indices);
    this.position.set(other.position.subarray(0, other.vertices * 3), this.vertices * 3);
    this.normal.set(other.normal.subarray(0, other.vertices * 4), this.vertices * 4);
    if (this.hasColor) this.color.set(other.color.subarray(0, other.vertices * 4), this.vertices * 4);
    if (this.hasUv) this.uv.set(other.uv.subarray(0, other.vertices * 2), this.vertices * 2);
    if (this.extraSize > 0)
      this.extra.set(other.extra.subarray(0, other.vertices * this.extraSize), this.vertices * this.extraSize);
    for (let k = 0; k < other.indices; k++) this.index[this.indices + k] = other.index[k]! + this.vertices;
    this.vertices += other.vertices;
    this.indices += other.indices;
    piece.copy(other.box);
    this.finishPiece();
  }

  /** Starts anew in the buffers at hand. Extra attributes keep their old values until they are written. */
  clear(): void {
    this.vertices = 0;
    this.indices = 0;
    this.sorter?.clear();
    this.box.makeEmpty();
  }

  /** The finished geometry, cut to size, with its bounds. The writer can go on afterwards. */
  geometry(): BufferGeometry {
    return finish(this.assemble());
  }

  /**
   * Gives the finished geometry as a job in portions: copying the buffers of a city chunk takes longer than a frame can
   * wait.
   */
  *assemble(): Generator<void, BufferGeometry> {
    const out = new BufferGeometry();
    const n = this.vertices;
    out.setAttribute('position', new BufferAttribute(yield* cut(this.position, n * 3), 3));
    out.setAttribute('normal', new BufferAttribute(yield* cut(this.normal, n * 4), 4, true));
    if (this.hasColor) out.setAttribute('color', new BufferAttribute(yield* cut(this.color, n * 4), 4, true));
    if (this.hasUv) out.setAttribute('uv', new BufferAttribute(yield* cut(this.uv, n * 2), 2));
    let offset = 0;
    for (const [name, size] of this.extraNames) {
      const values = new Float32Array(n * size);
      for (let v = 0; v < n; v++)
        for (let c = 0; c < size; c++) values[v * size + c] = this.extra[v * this.extraSize + offset + c]!;
      out.setAttribute(name, new BufferAttribute(values, size));
      offset += size;
    }
    const index = n < 65536 ? new Uint16Array(this.indices) : new Uint32Array(this.indices);
    if (this.sorter) out.userData.cells = yield* this.sorter.sort(this.index, index);
    else yield* copied(this.index, index);
    out.setIndex(new BufferAttribute(index, 1));
    out.boundingBox = this.box.clone();
    out.boundingSphere = this.box.isEmpty() ? new Sphere() : this.box.getBoundingSphere(new Sphere());
    return out;
  }
}

type Numbers = Float32Array | Int8Array | Uint16Array | Uint32Array;

/** Numbers copied at once: a small part of a millisecond, also where the memory is touched for the first time. */
const PORTION = 1 << 16;

function cut<A extends Numbers>(source: A, length: number): Generator<void, A> {
  return copied(source, new (source.constructor as new (size: number) => A)(length));
}

function* copied<A extends Numbers>(source: Numbers, out: A): Generator<void, A> {
  for (let at = 0; at < out.length; at += PORTION) {
    if (at > 0) yield;
    out.set(source.subarray(at, Math.min(at + PORTION, out.length)), at);
  }
  return out;
}

function unit16(value: number): number {
  return value <= 0 ? 0 : value >= 1 ? 65535 : Math.round(value * 65535);
}

function instanceTint(mesh: InstancedMesh, i: number, tint: Tint): Tint {
  const [r, g, b] = channels(tint);
  const own = mesh.instanceColor!;
  return [r * own.getX(i), g * own.getY(i), b * own.getZ(i)];
}

function grown<A extends Numbers>(old: A, size: number): A {
  const next = new (old.constructor as new (size: number) => A)(size);
  next.set(old);
  return next;
}
