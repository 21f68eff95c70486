/**
 * Turns a field into a mesh, slice by slice: one corner in each cell that the surface runs through, moved onto the
 * surface, and a face across each edge that it cuts.
 */

import type { Field, Point3 } from './fields.ts';

export interface SurfaceMesh {
  /** Three numbers a corner, in the space of the field. */
  position: Float32Array;
  index: Uint32Array;
}

/** `cells` along the box's longest side; the cells are cubes. */
export function polygonize(field: Field, min: Point3, max: Point3, cells: number): SurfaceMesh {
  const size = Math.max(max[0] - min[0], max[1] - min[1], max[2] - min[2]) / cells;
  const [nx, ny, nz] = [0, 1, 2].map((a) => Math.ceil((max[a]! - min[a]!) / size) + 1) as [number, number, number];
  const position: number[] = [];
  const index: number[] = [];
  const row = nx + 1;
  const sample = (k: number) => {
    const slice = new Float32Array(row * (ny + 1));
    for (let j = 0; j <= ny; j++)
      for (let i = 0; i <= nx; i++) slice[j * row + i] = field(min[0] + i * size, min[1] + j * size, min[2] + k * size);
    return slice;
  };
  let below = sample(0);
  let cornersBelow = new Int32Array(row * (ny + 1)).fill(-1);
  for (let k = 0; k < nz; k++) {
    const above = sample(k + 1);
    const corners = new Int32Array(row * (ny + 1)).fill(-1);
    for (let j = 0; j < ny; j++)
      for (let i = 0; i < nx; i++) {
        const at = j * row + i;
        const point = crossing(below, above, at, row);
        if (!point) continue;
        corners[at] = position.length / 3;
        position.push(
          ...settled(
            field,
            [min[0] + (i + point[0]) * size, min[1] + (j + point[1]) * size, min[2] + (k + point[2]) * size],
            size,
          ),
        );
      }
    // A face for each cut edge, between the four cells around it.
    for (let j = 1; j < ny; j++)
      for (let i = 1; i < nx; i++) {
        const at = j * row + i;
        const inside = below[at]! < 0;
        const quad = (a: number, b: number, c: number, d: number, flip: boolean) => {
          if (Math.min(a, b, c, d) < 0) return;
          if (flip) index.push(a, b, c, a, c, d);
          else index.push(a, c, b, a, d, c);
        };
        if (inside !== above[at]! < 0)
          quad(corners[at - row - 1]!, corners[at - row]!, corners[at]!, corners[at - 1]!, inside);
        if (k === 0) continue;
        if (inside !== below[at + 1]! < 0)
          quad(cornersBelow[at - row]!, cornersBelow[at]!, corners[at]!, corners[at - row]!, inside);
        if (inside !== below[at + row]! < 0)
          quad(cornersBelow[at - 1]!, corners[at - 1]!, corners[at]!, cornersBelow[at]!, inside);
      }
    below = above;
    cornersBelow = corners;
  }
  return { position: Float32Array.from(position), index: Uint32Array.from(index) };
}

/** The middle of where the surface cuts a cell's edges, in the cell's own measure; null when it doesn't. */
function crossing(below: Float32Array, above: Float32Array, at: number, row: number): Point3 | null {
  const value = (c: number) => (c & 4 ? above : below)[at + (c & 1) + (c & 2 ? row : 0)]!;
  let count = 0;
  const sum = [0, 0, 0];
  for (let c = 0; c < 8; c++)
    for (let axis = 0; axis < 3; axis++) {
      if (c & (1 << axis)) continue;
      const [a, b] = [value(c), value(c | (1 << axis))];
      if (a < 0 === b < 0) continue;
      count++;
      for (let other = 0; other < 3; other++) sum[other]! += other === axis ? a / (a - b) : (c >> other) & 1;
    }
  return count > 0 ? [sum[0]! / count, sum[1]! / count, sum[2]! / count] : null;
}

/** A point moved onto the surface along the field's slope, within its cell. */
function settled(field: Field, point: Point3, size: number): Point3 {
  let [x, y, z] = point;
  const e = size * 0.05;
  for (let i = 0; i < 3; i++) {
    const d = field(x, y, z);
    const gx = (field(x + e, y, z) - field(x - e, y, z)) / (2 * e);
    const gy = (field(x, y + e, z) - field(x, y - e, z)) / (2 * e);
    const gz = (field(x, y, z + e) - field(x, y, z - e)) / (2 * e);
    const steep = gx * gx + gy * gy + gz * gz;
    if (steep < 1e-6) break;
    const step = Math.max(-0.5 * size, Math.min(0.5 * size, d)) / steep;
    x -= gx * step;
    y -= gy * step;
    z -= gz * step;
  }
  return [x, y, z];
}
