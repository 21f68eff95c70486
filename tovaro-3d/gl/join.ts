/** Joins geometries of one layout. Plain copies of their buffers, so that a whole neighbourhood takes no frame. */

import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  type InterleavedBufferAttribute,
  Matrix3,
  Matrix4,
  Sphere,
} from 'three';

export interface Placed {
  geometry: BufferGeometry;
  /** Where the geometry stands in the joined one. */
  matrix: Matrix4;
}

type Numbers = Float32Array | Int8Array | Uint8Array | Int16Array | Uint16Array | Int32Array | Uint32Array;

const IDENTITY = new Matrix4();
/**
 * Scratch box, overwritten for each part, so that the sources' own bounding boxes stay unmoved.
 */
const box = new Box3();

/**
 * A key such as "Float32Array3false". Interleaved attributes get an empty one, which `alike`
 * refuses: their array also holds other attributes, and copying it whole would mix them up.
 */
function layout(attribute: BufferAttribute | InterleavedBufferAttribute): string {
  if ('isInterleavedBufferAttribute' in attribute) return '';
  return `${attribute.array.constructor.name}${attribute.itemSize}${attribute.normalized}`;
}

/**
 * As many names on both sides, and each name of `a` found in `b`, means the same set of names.
 */
function alike(a: BufferGeometry, b: BufferGeometry): boolean {
  const names = Object.keys(a.attributes);
  return (
    (a.index === null) === (b.index === null) &&
    names.length === Object.keys(b.attributes).length &&
    names.every((name) => {
      const own = layout(a.getAttribute(name));
      const other = b.getAttribute(name);
      return own !== '' && other !== undefined && own === layout(other);
    })
  );
}

/** One geometry with all parts at their places; null when their attributes differ. */
export function joinGeometries(parts: readonly Placed[]): BufferGeometry | null {
  // An empty list has no first part and gives null, as does a geometry without positions.
  const first = parts[0]?.geometry;
  if (!first?.getAttribute('position') || !parts.every(({ geometry }) => alike(first, geometry))) return null;
  const out = new BufferGeometry();
  const total = parts.reduce((sum, { geometry }) => sum + geometry.getAttribute('position').count, 0);
  for (const [name, like] of Object.entries(first.attributes)) {
    const { itemSize, normalized } = like;
    // The same array type as the sources, so that `set` copies stored numbers as they are,
    // normalized ones too.
    const array = new (like.array.constructor as new (size: number) => Numbers)(total * itemSize);
    let at = 0;
    for (const { geometry, matrix } of parts) {
      const source = geometry.getAttribute(name).array as Numbers;
      array.set(source, at);
      const moved = name === 'position' || name === 'normal';
      if (moved && !matrix.equals(IDENTITY)) {
        // A window onto the joined array, not a copy: the matrix is applied in place to this
        // part's numbers alone, and the source geometry stays as it was. Normals need the normal
        // matrix, or uneven scaling would tilt them.
        const view = new BufferAttribute(array.subarray(at, at + source.length), itemSize, normalized);
        if (name === 'position') view.applyMatrix4(matrix);
        else view.applyNormalMatrix(new Matrix3().getNormalMatrix(matrix));
      }
      at += source.length;
    }
    out.setAttribute(name, new BufferAttribute(array, itemSize, normalized));
  }
  if (first.index) out.setIndex(joinIndices(parts, total));
  // Made from the corners of the parts' boxes rather than from all vertices. Under a rotation the
  // result can be larger than needed, but it still encloses everything. The box computed for a
  // source stays on it for the next join.
  out.boundingBox = new Box3();
  for (const { geometry, matrix } of parts) {
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    out.boundingBox.union(box.copy(geometry.boundingBox!).applyMatrix4(matrix));
  }
  out.boundingSphere = out.boundingBox.getBoundingSphere(new Sphere());
  return out;
}

function joinIndices(parts: readonly Placed[], vertices: number): BufferAttribute {
  const total = parts.reduce((sum, { geometry }) => sum + geometry.index!.count, 0);
  // With 65535 vertices the highest index is 65534, which still fits 16 bits and stays clear of
  // 65535, the value that WebGL 2 takes for a primitive restart.
  const index = vertices > 65535 ? new Uint32Array(total) : new Uint16Array(total);
  let at = 0;
  let base = 0;
  for (const { geometry, matrix } of parts) {
    const source = geometry.index!.array;
    // Mirroring turns the faces round.
    const mirrored = matrix.determinant() < 0;
    // Each part's indices count from its own first vertex. After a box of 24 vertices, index 0 of
    // the next part becomes 24.
    for (let i = 0; i < source.length; i++) index[at + i] = source[i]! + base;
    // Swaps the outer corners of each triangle, (0, 1, 2) to (2, 1, 0), to undo the change of
    // winding; otherwise front faces would be culled. Needs an index made of whole triangles.
    if (mirrored)
      for (let i = at; i < at + source.length; i += 3) [index[i], index[i + 2]] = [index[i + 2]!, index[i]!];
    at += source.length;
    base += geometry.getAttribute('position').count;
  }
  return new BufferAttribute(index, 1);
}
