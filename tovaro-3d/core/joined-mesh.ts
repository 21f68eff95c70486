/** Static geometries of many owners, drawn with one call: only those in view are listed in its index. */

import { BufferAttribute, BufferGeometry, type Material, Mesh, type TypedArray } from 'three';

interface Part {
  source: BufferGeometry;
  /** Its first vertex and their number. */
  from: number;
  count: number;
}

/** Vertices that nobody uses. */
interface Gap {
  from: number;
  count: number;
}

/** All geometries must have the same attributes, and an index. They stay their owners'. */
export class JoinedMesh<Key> {
  readonly mesh: Mesh<BufferGeometry, Material>;
  private readonly parts = new Map<Key, Part>();
  private gaps: Gap[] = [];
  private room = 0;
  private shown: Key[] = [];

  constructor(material: Material) {
    this.mesh = new Mesh(new BufferGeometry(), material);
    this.mesh.frustumCulled = false;
    this.mesh.visible = false;
  }

  has(key: Key): boolean {
    return this.parts.has(key);
  }

  /** Takes in a geometry, in the place of what the key had before. It is not drawn before the next `show`. */
  add(key: Key, source: BufferGeometry): void {
    this.remove(key);
    const { count } = source.getAttribute('position');
    let gap = this.gaps.find((one) => one.count >= count);
    if (!gap) {
      this.grow(source, count);
      gap = this.gaps.find((one) => one.count >= count)!;
    }
    const { from } = gap;
    gap.from += count;
    gap.count -= count;
    if (gap.count === 0) this.gaps.splice(this.gaps.indexOf(gap), 1);
    const part = { source, from, count };
    this.parts.set(key, part);
    this.write(part);
  }

  remove(key: Key): void {
    const part = this.parts.get(key);
    if (!part) return;
    this.parts.delete(key);
    this.shown = this.shown.filter((one) => one !== key);
    this.list();
    this.gaps.push({ from: part.from, count: part.count });
    this.gaps.sort((a, b) => a.from - b.from);
    this.gaps = this.gaps.reduce<Gap[]>((joined, gap) => {
      const last = joined[joined.length - 1];
      if (last && last.from + last.count === gap.from) last.count += gap.count;
      else joined.push(gap);
      return joined;
    }, []);
  }

  /** What is to be drawn; costs nothing while it stays the same. */
  show(keys: readonly Key[]): void {
    if (keys.length === this.shown.length && keys.every((key, i) => key === this.shown[i])) return;
    this.shown = [...keys];
    this.list();
  }

  /** Writes the corners of all that is shown into the index. */
  private list(): void {
    const { geometry } = this.mesh;
    const parts = this.shown.map((key) => this.parts.get(key)!);
    const wanted = parts.reduce((sum, { source }) => sum + source.index!.count, 0);
    if (wanted > (geometry.index?.count ?? 0)) {
      // The buffer's size is fixed on the GPU, so a longer list is a new one.
      const longer = new BufferAttribute(new Uint32Array(Math.ceil(1.5 * wanted)), 1);
      this.replace({ ...geometry.attributes } as Record<string, BufferAttribute>, longer);
    }
    const { index } = this.mesh.geometry;
    let at = 0;
    for (const { source, from } of parts) {
      const corners = source.index!.array;
      for (let i = 0; i < corners.length; i++) index!.array[at++] = corners[i]! + from;
    }
    this.mesh.geometry.setDrawRange(0, at);
    this.mesh.visible = at > 0;
    if (!index || at === 0) return;
    index.clearUpdateRanges();
    index.addUpdateRange(0, at);
    index.needsUpdate = true;
  }

  private write({ source, from, count }: Part): void {
    for (const [name, to] of Object.entries(this.mesh.geometry.attributes) as [string, BufferAttribute][]) {
      to.array.set(source.getAttribute(name).array, from * to.itemSize);
      to.addUpdateRange(from * to.itemSize, count * to.itemSize);
      to.needsUpdate = true;
    }
  }

  private grow(like: BufferGeometry, count: number): void {
    const before = this.room;
    this.room = Math.ceil(1.5 * before) + 4 * count;
    const attributes: Record<string, BufferAttribute> = {};
    for (const [name, { array, itemSize, normalized }] of Object.entries(like.attributes)) {
      const longer = new (array.constructor as new (size: number) => TypedArray)(this.room * itemSize);
      const known = this.mesh.geometry.attributes[name];
      if (known) longer.set(known.array);
      attributes[name] = new BufferAttribute(longer, itemSize, normalized);
    }
    this.replace(attributes, this.mesh.geometry.index);
    this.gaps.push({ from: before, count: this.room - before });
  }

  private replace(attributes: Record<string, BufferAttribute>, index: BufferAttribute | null): void {
    const next = new BufferGeometry();
    for (const [name, attribute] of Object.entries(attributes)) next.setAttribute(name, attribute);
    next.setIndex(index);
    next.drawRange = this.mesh.geometry.drawRange;
    this.mesh.geometry.dispose();
    this.mesh.geometry = next;
  }

  /** Frees its buffers; the material belongs to whoever made it. */
  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.parts.clear();
  }
}
