/** A pool of instances of one shape, drawn with one call. */

import {
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedMesh,
  type Material,
  type Matrix4,
} from 'three';
import type { Tint } from './triangles.ts';

export interface InstancePoolOptions {
  /** Room at the start; it grows by itself unless `limit` is reached. */
  capacity?: number;
  /** The most instances ever drawn; in a ring the oldest gives way, elsewhere a push is refused. */
  limit?: number;
  /** Each instance has a colour. */
  tinted?: boolean;
  /** Extra float attributes per instance, such as { aGait: 4 }. Needs a geometry of the pool's own. */
  extra?: Record<string, number>;
}

const color = new Color();

/**
 * Filled in one of three ways: anew in each frame (`begin`, `push` …, `end`), by key (`set`, `remove`), or
 * as a ring (`ring`). Hidden while empty, so that it costs no draw call.
 */
export class InstancePool {
  mesh: InstancedMesh;
  private readonly limit: number;
  private readonly extras: [string, number][];
  private readonly slots = new Map<string, number>();
  private readonly owners: string[] = [];
  private used = 0;
  private turn = 0;

  constructor(
    geometry: BufferGeometry,
    material: Material,
    private readonly options: InstancePoolOptions = {},
  ) {
    this.limit = options.limit ?? Number.POSITIVE_INFINITY;
    this.extras = Object.entries(options.extra ?? {});
    this.mesh = this.make(geometry, material, Math.min(options.capacity ?? 16, this.limit));
  }

  get count(): number {
    return this.used;
  }

  private make(geometry: BufferGeometry, material: Material, capacity: number): InstancedMesh {
    const mesh = new InstancedMesh(geometry, material, capacity);
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    mesh.frustumCulled = false;
    mesh.visible = false;
    mesh.count = 0;
    if (this.options.tinted) mesh.setColorAt(0, color.setHex(0xffffff));
    for (const [name, size] of this.extras)
      geometry.setAttribute(
        name,
        new InstancedBufferAttribute(new Float32Array(capacity * size), size).setUsage(DynamicDrawUsage),
      );
    return mesh;
  }

  /** Three ties the buffers' size to the mesh, so a larger pool is a new mesh in the old one's place. */
  private grow(): void {
    const old = this.mesh;
    const capacity = Math.min(old.instanceMatrix.count * 2, this.limit);
    const before = this.extras.map(([name]) => old.geometry.getAttribute(name).array as Float32Array);
    const next = this.make(old.geometry, old.material as Material, capacity);
    next.instanceMatrix.array.set(old.instanceMatrix.array);
    if (old.instanceColor && next.instanceColor) next.instanceColor.array.set(old.instanceColor.array);
    this.extras.forEach(([name], i) => {
      (next.geometry.getAttribute(name).array as Float32Array).set(before[i]!);
    });
    next.layers.mask = old.layers.mask;
    next.renderOrder = old.renderOrder;
    next.castShadow = old.castShadow;
    next.receiveShadow = old.receiveShadow;
    next.userData = old.userData;
    next.name = old.name;
    if (old.parent) {
      old.parent.add(next);
      old.removeFromParent();
    }
    old.dispose();
    this.mesh = next;
  }

  private write(at: number, matrix: Matrix4, tint?: Tint, extra?: readonly number[]): void {
    this.mesh.setMatrixAt(at, matrix);
    if (this.options.tinted && tint !== undefined) {
      if (typeof tint === 'number') color.setHex(tint);
      else if ('isColor' in tint) color.copy(tint);
      else color.setRGB(tint[0], tint[1], tint[2]);
      this.mesh.setColorAt(at, color);
    }
    let from = 0;
    for (const [name, size] of this.extras) {
      const { array } = this.mesh.geometry.getAttribute(name);
      for (let c = 0; c < size; c++) array[at * size + c] = extra?.[from + c] ?? 0;
      from += size;
    }
  }

  /** Starts a frame's filling. */
  begin(): void {
    this.used = 0;
  }

  /** Adds an instance; false when the limit is reached. */
  push(matrix: Matrix4, tint?: Tint, extra?: readonly number[]): boolean {
    if (this.used >= this.limit) return false;
    if (this.used >= this.mesh.instanceMatrix.count) this.grow();
    this.write(this.used++, matrix, tint, extra);
    return true;
  }

  /** Sends what was written to the GPU; call it after the last push, set or remove of a frame. */
  end(): void {
    this.mesh.count = this.used;
    this.mesh.visible = this.used > 0;
    if (this.used === 0) return;
    this.mesh.instanceMatrix.needsUpdate = true;
    if (this.mesh.instanceColor) this.mesh.instanceColor.needsUpdate = true;
    for (const [name] of this.extras) this.mesh.geometry.getAttribute(name).needsUpdate = true;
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
    this.mesh.instanceMatrix.array.copyWithin(slot * 16, last * 16, last * 16 + 16);
    this.mesh.instanceColor?.array.copyWithin(slot * 3, last * 3, last * 3 + 3);
    for (const [name, size] of this.extras)
      (this.mesh.geometry.getAttribute(name).array as Float32Array).copyWithin(
        slot * size,
        last * size,
        (last + 1) * size,
      );
    this.owners[slot] = moved;
    this.slots.set(moved, slot);
  }

  /** Adds an instance in the place of the oldest once `limit` is reached; tells its place. */
  ring(matrix: Matrix4, tint?: Tint, extra?: readonly number[]): number {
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
