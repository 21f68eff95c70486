/** Many instances of one shape, drawn with one call. */

import {
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedInterleavedBuffer,
  InstancedMesh,
  InterleavedBufferAttribute,
  type Material,
  Matrix4,
  Sphere,
  type TypedArray,
} from 'three';
import type { Tint } from './triangles.ts';

/** Sends the values of the first instances to the GPU. */
function send(buffer: InstancedBufferAttribute | InstancedInterleavedBuffer, count: number): void {
  buffer.clearUpdateRanges();
  buffer.addUpdateRange(0, count * ('stride' in buffer ? buffer.stride : buffer.itemSize));
  buffer.needsUpdate = true;
}

/** Writes into a buffer of the GPU's, and sends it only what it does not have. */
class Feed {
  fresh = false;
  private sent = 0;

  put(buffer: TypedArray, at: number, values: ArrayLike<number>, count: number): void {
    // What is missing is 0. Its length tells: a number that might be undefined becomes an object first.
    for (let i = 0; i < count; i++) {
      const before = buffer[at + i]!;
      buffer[at + i] = i < values.length ? values[i]! : 0;
      if (buffer[at + i] !== before) this.fresh = true;
    }
  }

  /** What has changed of instances beyond `count` may still be to come. */
  send(buffer: InstancedBufferAttribute | InstancedInterleavedBuffer, count: number): void {
    if (!this.fresh && count <= this.sent) return;
    send(buffer, count);
    this.sent = count;
    this.fresh = false;
  }
}

/** A mesh whose instances change all the time. It shows none until `drawFirst`. */
export function instanced(geometry: BufferGeometry, material: Material, capacity: number): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, 0);
  // Everybody gets a place before it is drawn: three's own buffer would first place all of them in the middle.
  mesh.instanceMatrix = new InstancedBufferAttribute(new Float32Array(16 * capacity), 16).setUsage(DynamicDrawUsage);
  mesh.frustumCulled = false;
  mesh.visible = false;
  return mesh;
}

/** Draws the first `count` instances as they stand now. Hidden without any, so that it costs no draw call. */
export function drawFirst(mesh: InstancedMesh, count: number): void {
  mesh.count = count;
  mesh.visible = count > 0;
  if (count === 0) return;
  send(mesh.instanceMatrix, count);
  if (mesh.instanceColor) send(mesh.instanceColor, count);
}

/** Shaders may move what they draw by so much, in tiles. */
const STIRS = 1;
const one = new Matrix4();
const around = new Sphere();

/** Neither draws nor sends instances while all of them are out of view. */
export function cull(mesh: InstancedMesh): void {
  mesh.frustumCulled = true;
  mesh.intersectsFrustum = (frustum) => {
    const { geometry, matrixWorld, count } = mesh;
    if (!geometry.boundingSphere) geometry.computeBoundingSphere();
    for (let i = 0; i < count; i++) {
      mesh.getMatrixAt(i, one);
      around.copy(geometry.boundingSphere!).applyMatrix4(one.premultiply(matrixWorld));
      around.radius += STIRS;
      if (frustum.intersectsSphere(around)) return true;
    }
    return false;
  };
}

/** Puts an instance's place and colour in those of another. */
export function copyInstance({ instanceMatrix, instanceColor }: InstancedMesh, from: number, to: number): void {
  instanceMatrix.array.copyWithin(to * 16, from * 16, from * 16 + 16);
  instanceColor?.array.copyWithin(to * 3, from * 3, from * 3 + 3);
}

function wider(old: InstancedBufferAttribute, capacity: number): InstancedBufferAttribute {
  const next = new InstancedBufferAttribute(new Float32Array(capacity * old.itemSize), old.itemSize);
  next.array.set(old.array);
  return next.setUsage(DynamicDrawUsage);
}

/** What shaders read of each instance beside its place: named floats in one buffer, which several shapes may share. */
export class InstanceValues {
  private readonly array: Float32Array;
  private readonly buffer: InstancedInterleavedBuffer;
  private readonly starts: Record<string, number> = {};
  private readonly stride: number;
  private readonly feed = new Feed();

  /** `sizes` are the attributes' numbers of floats, such as { aGait: 4 }. */
  constructor(
    private readonly sizes: Readonly<Record<string, number>>,
    capacity: number,
  ) {
    let stride = 0;
    for (const [name, size] of Object.entries(sizes)) {
      this.starts[name] = stride;
      stride += size;
    }
    this.stride = stride;
    this.array = new Float32Array(stride * capacity);
    this.buffer = new InstancedInterleavedBuffer(this.array, stride).setUsage(DynamicDrawUsage);
  }

  /** Lets a geometry read them. They lie on it, so that each user needs a geometry object of its own. */
  giveTo(geometry: BufferGeometry): void {
    for (const [name, size] of Object.entries(this.sizes))
      geometry.setAttribute(name, new InterleavedBufferAttribute(this.buffer, size, this.starts[name]!));
  }

  has(name: string): boolean {
    return Object.hasOwn(this.sizes, name);
  }

  get(at: number, name: string): number {
    return this.array[at * this.stride + this.starts[name]!] ?? 0;
  }

  /** Names that no shader asked for are passed over. */
  set(at: number, name: string, value: number | ArrayLike<number>): void {
    if (!this.has(name)) return;
    const start = at * this.stride + this.starts[name]!;
    if (typeof value !== 'number') this.feed.put(this.array, start, value, value.length);
    else if (this.array[start] === Math.fround(value)) return;
    else {
      this.array[start] = value;
      this.feed.fresh = true;
    }
  }

  /** All values of an instance, in the order of their names; missing ones are 0. */
  write(at: number, values: readonly number[] = []): void {
    this.feed.put(this.array, at * this.stride, values, this.stride);
  }

  copy(from: number, to: number): void {
    this.array.copyWithin(to * this.stride, from * this.stride, (from + 1) * this.stride);
    this.feed.fresh = true;
  }

  /** A copy of these values with room for more instances. */
  widened(capacity: number): InstanceValues {
    const next = new InstanceValues(this.sizes, capacity);
    next.array.set(this.array);
    return next;
  }

  /** Sends the first `count` instances' values to the GPU unless it has them. */
  flush(count: number): void {
    if (count > 0) this.feed.send(this.buffer, count);
  }
}

interface InstancePoolOptions {
  /** Room at the start; it grows by itself unless `limit` is reached. */
  capacity?: number;
  /** The most instances ever drawn; in a ring the oldest gives way, elsewhere a push is refused. */
  limit?: number;
  /** Each instance has a colour. */
  tinted?: boolean;
  /** A few whose shader leaves them about where they are: none is drawn or sent while all are out of view. */
  culled?: boolean;
  /** Extra float attributes per instance, such as { aGait: 4 }. Needs a geometry of the pool's own. */
  extra?: Record<string, number>;
}

const color = new Color();
const rgb = [0, 0, 0];

/**
 * Filled in one of three ways: anew in each frame (`begin`, `push` …, `end`), by key (`set`, `remove`), or
 * as a ring (`ring`).
 */
export class InstancePool {
  readonly mesh: InstancedMesh;
  private readonly limit: number;
  private values: InstanceValues | undefined;
  private readonly slots = new Map<string, number>();
  private readonly owners: string[] = [];
  private used = 0;
  private turn = 0;
  private readonly places = new Feed();
  private readonly colours = new Feed();

  constructor(geometry: BufferGeometry, material: Material, options: InstancePoolOptions = {}) {
    const { limit = Number.POSITIVE_INFINITY, capacity = 16, tinted, extra, culled = false } = options;
    this.limit = limit;
    const room = Math.min(capacity, limit);
    this.mesh = instanced(geometry, material, room);
    if (culled) cull(this.mesh);
    if (tinted) this.mesh.setColorAt(0, color.setHex(0xffffff));
    if (!extra) return;
    this.values = new InstanceValues(extra, room);
    this.values.giveTo(geometry);
  }

  get count(): number {
    return this.used;
  }

  private grow(): void {
    const { instanceMatrix, instanceColor, geometry } = this.mesh;
    const capacity = Math.min(instanceMatrix.count * 2, this.limit);
    // Frees the narrow buffers; the mesh itself goes on.
    this.mesh.dispose();
    this.mesh.instanceMatrix = wider(instanceMatrix, capacity);
    if (instanceColor) this.mesh.instanceColor = wider(instanceColor, capacity);
    this.values = this.values?.widened(capacity);
    this.values?.giveTo(geometry);
  }

  private write(at: number, matrix: Matrix4, tint?: Tint, extra?: readonly number[]): void {
    this.move(at, matrix);
    const colours = this.mesh.instanceColor?.array;
    if (colours && tint !== undefined) {
      if (typeof tint === 'number') color.setHex(tint);
      else if ('isColor' in tint) color.copy(tint);
      else color.setRGB(tint[0], tint[1], tint[2]);
      this.colours.put(colours, at * 3, color.toArray(rgb), 3);
    }
    this.values?.write(at, extra);
  }

  /** Puts the instance with this number elsewhere. */
  move(at: number, matrix: Matrix4): void {
    this.places.put(this.mesh.instanceMatrix.array, at * 16, matrix.elements, 16);
  }

  /** Starts a frame's filling. */
  begin(): void {
    this.used = this.turn = 0;
  }

  /** Adds an instance; false when the limit is reached. */
  push(matrix: Matrix4, tint: Tint = 0xffffff, extra?: readonly number[]): boolean {
    if (this.used >= this.limit) return false;
    if (this.used >= this.mesh.instanceMatrix.count) this.grow();
    this.write(this.used++, matrix, tint, extra);
    return true;
  }

  /** Sends what is new to the GPU; call it after the last push, set or remove of a frame. */
  end(): void {
    const { mesh, used } = this;
    mesh.count = used;
    mesh.visible = used > 0;
    if (used === 0) return;
    this.places.send(mesh.instanceMatrix, used);
    if (mesh.instanceColor) this.colours.send(mesh.instanceColor, used);
    this.values?.flush(used);
  }

  /** Adds or changes the instance with this key. */
  set(key: string, matrix: Matrix4, tint?: Tint, extra?: readonly number[]): boolean {
    const slot = this.slots.get(key);
    if (slot !== undefined) {
      this.write(slot, matrix, tint, extra);
      return true;
    }
    const at = this.used;
    if (!this.push(matrix, tint, extra)) return false;
    this.slots.set(key, at);
    this.owners[at] = key;
    return true;
  }

  /** Takes an instance out; the last one moves into its place. */
  remove(key: string): void {
    const slot = this.slots.get(key);
    if (slot === undefined) return;
    this.slots.delete(key);
    const last = --this.used;
    const moved = this.owners.pop()!;
    if (slot === last) return;
    copyInstance(this.mesh, last, slot);
    this.places.fresh = this.colours.fresh = true;
    this.values?.copy(last, slot);
    this.owners[slot] = moved;
    this.slots.set(moved, slot);
  }

  /** Adds an instance in the place of the oldest once `limit` is reached; tells its place. */
  ring(matrix: Matrix4, tint: Tint = 0xffffff, extra?: readonly number[]): number {
    const at = this.turn;
    this.turn = (this.turn + 1) % this.limit;
    if (at >= this.used) this.push(matrix, tint, extra);
    else this.write(at, matrix, tint, extra);
    return at;
  }

  /** Frees the instance buffers; geometry and material belong to whoever made them. */
  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.dispose();
  }
}
