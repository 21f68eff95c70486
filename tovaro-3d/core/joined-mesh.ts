/**
 * Static geometries of many owners in common buffers: a picture lists the parts that it needs, and draws them with
 * one call.
 */

import { BufferAttribute, BufferGeometry, type Material, Mesh, type TypedArray } from 'three';

/** A part of a geometry, by its corners in the index. */
export interface Span<Key> {
  key: Key;
  from: number;
  to: number;
}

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

/** One way to see the geometries, with a list of its own. */
export interface View {
  readonly mesh: Mesh<BufferGeometry, Material>;
  /** Whose parts it lists. */
  listed: ReadonlySet<unknown>;
  /** What it listed has changed: it shows nothing until the next `draw`. */
  stale: boolean;
}

type Attributes = BufferGeometry['attributes'];

const layoutOf = (attributes: Attributes) =>
  Object.entries(attributes)
    .map(([name, { array, itemSize }]) => `${name} ${itemSize} ${array.constructor.name}`)
    .sort()
    .join();

/** All geometries need an index, and the attributes of the first. They stay their owners'. */
export class JoinedMesh<Key> {
  private readonly parts = new Map<Key, Part>();
  private readonly views: View[] = [];
  private attributes: Record<string, BufferAttribute> = {};
  private gaps: Gap[] = [];
  private room = 0;
  /** How many vertices it has ever held at once, with the gaps between them. */
  most = 0;

  /**
   * `limit` is the most vertices: beyond it there is no place for more. Room for `expected` of them is made at once: every
   * growth copies all that is there, and sends it anew.
   */
  constructor(
    private readonly limit = Number.POSITIVE_INFINITY,
    private readonly expected = 0,
  ) {}

  view(material: Material): View {
    const mesh = new Mesh(this.geometryOf(null), material);
    mesh.frustumCulled = false;
    mesh.visible = false;
    const view: View = { mesh, listed: new Set(), stale: true };
    this.views.push(view);
    return view;
  }

  /** Takes in a geometry; false when it has no place for it, or for its kind. */
  add(key: Key, source: BufferGeometry): boolean {
    const { count } = source.getAttribute('position');
    if (this.room > 0 && layoutOf(source.attributes) !== layoutOf(this.attributes)) return false;
    const fits = (gap: Gap) => gap.count >= count;
    if (!this.gaps.some(fits) && !this.grow(source, count)) return false;
    const gap = this.gaps.find(fits)!;
    const part = { source, from: gap.from, count };
    gap.from += count;
    this.most = Math.max(this.most, gap.from);
    gap.count -= count;
    this.parts.set(key, part);
    for (const [name, to] of Object.entries(this.attributes)) {
      const { itemSize } = to;
      to.array.set(source.getAttribute(name).array, part.from * itemSize);
      to.addUpdateRange(part.from * itemSize, count * itemSize);
      to.needsUpdate = true;
    }
    return true;
  }

  remove(key: Key): void {
    const part = this.parts.get(key);
    if (!part) return;
    this.parts.delete(key);
    for (const view of this.views) {
      // What a view has left out already may go without a picture missing anything.
      if (!view.listed.has(key)) continue;
      view.stale = true;
      view.mesh.visible = false;
    }
    this.gaps.push({ from: part.from, count: part.count });
    this.gaps.sort((a, b) => a.from - b.from);
    const joined: Gap[] = [];
    for (const gap of this.gaps) {
      const last = joined[joined.length - 1];
      if (last && last.from + last.count === gap.from) last.count += gap.count;
      else if (gap.count > 0) joined.push(gap);
    }
    this.gaps = joined;
  }

  /** What a view shows from now on. */
  draw(view: View, spans: readonly Span<Key>[]): void {
    const { mesh } = view;
    const wanted = spans.reduce((sum, { from, to }) => sum + to - from, 0);
    if (wanted > (mesh.geometry.index?.count ?? 0)) {
      // The buffer's size is fixed on the GPU, so a longer list is a new one.
      this.renew(view, new BufferAttribute(new Uint32Array(2 * wanted), 1));
    }
    view.stale = false;
    view.listed = new Set(spans.map(({ key }) => key));
    mesh.visible = wanted > 0;
    if (wanted === 0) return;
    const index = mesh.geometry.index!;
    let at = 0;
    for (const { key, from, to } of spans) {
      const part = this.parts.get(key)!;
      const corners = part.source.index!.array;
      for (let i = from; i < to; i++) index.array[at++] = corners[i]! + part.from;
    }
    mesh.geometry.setDrawRange(0, at);
    index.clearUpdateRanges();
    index.addUpdateRange(0, at);
    index.needsUpdate = true;
  }

  private geometryOf(index: BufferAttribute | null): BufferGeometry {
    const geometry = new BufferGeometry().setIndex(index);
    for (const [name, attribute] of Object.entries(this.attributes)) geometry.setAttribute(name, attribute);
    return geometry;
  }

  /** Another geometry with the buffers of now. */
  private renew(view: View, index: BufferAttribute | null): void {
    const { mesh } = view;
    // Three frees all that the old one still has, and other views go on drawing with what is in use.
    for (const [name, attribute] of Object.entries(mesh.geometry.attributes))
      if (attribute === this.attributes[name]) mesh.geometry.deleteAttribute(name);
    mesh.geometry.dispose();
    mesh.geometry = this.geometryOf(index);
    mesh.visible = false;
    view.stale = true;
  }

  private grow(like: BufferGeometry, count: number): boolean {
    const before = this.room;
    const next = Math.min(this.limit, Math.max(this.expected, Math.ceil(1.5 * before) + 2 * count));
    if (next - before < count) return false;
    this.room = next;
    const old = this.attributes;
    this.attributes = {};
    for (const [name, { array, itemSize, normalized }] of Object.entries(like.attributes)) {
      const longer = new (array.constructor as new (size: number) => TypedArray)(next * itemSize);
      if (old[name]) longer.set(old[name].array);
      this.attributes[name] = new BufferAttribute(longer, itemSize, normalized);
    }
    for (const view of this.views) this.renew(view, view.mesh.geometry.index);
    this.gaps.push({ from: before, count: next - before });
    return true;
  }

  /** Frees the buffers; the materials belong to whoever made them. */
  dispose(): void {
    for (const { mesh } of this.views) {
      mesh.removeFromParent();
      mesh.geometry.dispose();
    }
    this.parts.clear();
  }
}
