/** Writes the statue's meshes in the form that baked.ts reads. Runs when the project is worked on, not in the page. */

import { MeshoptEncoder, MeshoptSimplifier } from 'meshoptimizer';
import { finish } from '../../../core/frame.ts';
import type { BakedMeta } from './baked-meta.ts';
import { BOXES, body, head } from './figure.ts';
import { CODES, STEPS, spread } from './spread.ts';
import { polygonize, type SurfaceMesh } from './surface.ts';

/** Cells along the longest side, and the share of faces that is kept: they go where the surface is calm. */
const FINE = { body: { cells: 150, keep: 0.14 }, head: { cells: 230, keep: 0.075 } };

/**
 * Body and head follow each other in one run of bytes with nothing between them. The reader finds
 * the border only through the counts in meta, so both must keep the same order.
 */
export async function bakeStatue(): Promise<{ meta: BakedMeta[]; bytes: Uint8Array }> {
  // Both modules are WebAssembly and can't be called before they have loaded.
  await Promise.all([MeshoptSimplifier.ready, MeshoptEncoder.ready]);
  const meta: BakedMeta[] = [];
  const bytes: number[] = [];
  for (const [name, field] of [['body', body] as const, ['head', head] as const]) {
    const { min, max } = BOXES[name];
    // Rounded before use, so that packing counts in exactly the numbers that the reader gets. For
    // the body's x, from -1.55 to 1.55, the scale is 1.55 and the center 0.
    const middle = (pick: (a: number, b: number) => number) =>
      [0, 1, 2].map((a) => Number(pick(min[a]!, max[a]!).toFixed(6))) as [number, number, number];
    const mesh = simplified(polygonize(field, min, max, FINE[name].cells), FINE[name].keep);
    const one = {
      name,
      vertices: mesh.position.length / 3,
      triangles: mesh.index.length / 3,
      scale: middle((a, b) => (b - a) / 2),
      center: middle((a, b) => (a + b) / 2),
    };
    meta.push(one);
    packMesh(mesh, one, bytes);
  }
  return { meta, bytes: Uint8Array.from(bytes) };
}

function simplified({ position, index }: SurfaceMesh, keep: number): SurfaceMesh {
  // A whole number of faces: 3000 indices with a share of 0.14 give 420, which is 140 faces.
  const goal = 3 * Math.round((index.length * keep) / 3);
  const [kept] = MeshoptSimplifier.simplify(index, position, 3, goal, 1, ['Regularize']);
  // Renumbers the corners in place in kept. Corners that no face uses any more get a number beyond
  // count and are left out below.
  const [numbers, count] = MeshoptEncoder.reorderMesh(kept, true, true);
  const ordered = new Float32Array(count * 3);
  numbers.forEach((to, from) => {
    if (to < count) ordered.set(position.subarray(from * 3, from * 3 + 3), to * 3);
  });
  return { position: ordered, index: kept };
}

/** Seven bits a byte, the lowest first. */
function pushNumber(out: number[], value: number): void {
  // 300 becomes the bytes 172 and 2; zero still takes one byte.
  for (let rest = value; ; rest >>>= 7) {
    out.push((rest & 0x7f) | (rest > 0x7f ? 0x80 : 0));
    if (rest <= 0x7f) return;
  }
}

function packMesh({ position, index }: SurfaceMesh, { vertices, triangles, scale, center }: BakedMeta, out: number[]) {
  /** Faces by each of their edges. */
  const faces = new Map<string, number>();
  // Edges have a direction: entry 5 runs from index[5] back to index[3]. The neighbour across an
  // edge holds it the other way round, which is why across looks up "to from".
  for (let i = 0; i < index.length; i++) faces.set(`${index[i]} ${index[i - (i % 3) + ((i + 1) % 3)]}`, i);
  const told = new Set<number>();
  /** The mesh's own numbers of corners, in the order in which they are told. */
  const order: number[] = [];
  const numbers = new Map<number, number>();
  const numberOf = (corner: number) => {
    // push returns the new length, so one less is the corner's new number.
    if (!numbers.has(corner)) numbers.set(corner, order.push(corner) - 1);
    return numbers.get(corner)!;
  };
  const walk = spread(vertices, triangles, {
    start() {
      let face = 0;
      while (told.has(face)) face++;
      told.add(face);
      const corners = [0, 1, 2].map((k) => numberOf(index[face * 3 + k]!)) as [number, number, number];
      for (const corner of corners) pushNumber(out, corner);
      return corners;
    },
    across(from, to, next, near) {
      const edge = faces.get(`${order[to]} ${order[from]}`);
      const face = edge === undefined ? -1 : Math.floor(edge / 3);
      if (edge === undefined || told.has(face)) {
        out.push(CODES.none);
        return -1;
      }
      told.add(face);
      // The corner opposite the edge: edge 7 joins index[7] and index[8] of face 2, which leaves
      // index[6].
      const corner = numberOf(index[face * 3 + ((edge + 2) % 3)]!);
      let close = 0;
      // The search is bounded because the code and the distance must share one byte.
      while (close < 250 && near(close) !== corner) close++;
      if (corner === next) out.push(CODES.fresh);
      else if (close < 250) out.push(CODES.NEAR + close);
      else {
        out.push(CODES.other);
        pushNumber(out, corner);
      }
      return corner;
    },
  });
  // The walk has to end first: only then does order hold the corners in their final sequence.
  const { guides } = finish(walk);
  const steps = order.flatMap((corner) =>
    [0, 1, 2].map((axis) => {
      const unit = ((position[corner * 3 + axis]! - center[axis]!) / scale[axis]! + 1) / 2;
      return Math.round(unit * STEPS);
    }),
  );
  steps.forEach((step, i) => {
    const axis = i % 3;
    // Whole steps are guessed from three guides, so rounding errors can't add up. A guide that is
    // not yet decoded counts as 0, just as the reader's fresh array has it.
    const guess = (k: number) => {
      const corner = guides[i - axis + k]!;
      return corner * 3 < i - axis ? steps[corner * 3 + axis]! : 0;
    };
    const off = step - (guess(0) + guess(1) - guess(2));
    // Folds the sign into the lowest bit, since pushNumber takes no negatives: 3 becomes 6, and -3
    // becomes 5.
    pushNumber(out, off < 0 ? -2 * off - 1 : 2 * off);
  });
}
