/** Writes the statue's meshes in the form that baked.ts reads. Runs when the project is worked on, not in the page. */

import { MeshoptEncoder, MeshoptSimplifier } from 'meshoptimizer';
import type { BakedMeta } from './baked-meta.ts';
import { BOXES, body, head } from './figure.ts';
import { polygonize, type SurfaceMesh } from './surface.ts';

/** Cells along the longest side, and the share of faces that is kept: they go where the surface is calm. */
const FINE = { body: { cells: 150, keep: 0.2 }, head: { cells: 230, keep: 0.1 } };

export async function bakeStatue(): Promise<{ meta: BakedMeta[]; bytes: Uint8Array }> {
  await Promise.all([MeshoptSimplifier.ready, MeshoptEncoder.ready]);
  const meta: BakedMeta[] = [];
  const blocks: Uint8Array[] = [];
  for (const [name, field] of [['body', body] as const, ['head', head] as const]) {
    const { min, max } = BOXES[name];
    const middle = (pick: (a: number, b: number) => number) =>
      [0, 1, 2].map((a) => Number(pick(min[a]!, max[a]!).toFixed(6))) as [number, number, number];
    const box = { scale: middle((a, b) => (b - a) / 2), center: middle((a, b) => (a + b) / 2) };
    const mesh = inOrderOfUse(simplified(polygonize(field, min, max, FINE[name].cells), FINE[name].keep));
    const positions = packPositions(mesh.position, box);
    const indices = packIndex(mesh.index);
    meta.push({
      name,
      vertices: mesh.position.length / 3,
      triangles: mesh.index.length / 3,
      posBytes: positions.length,
      idxBytes: indices.length,
      ...box,
    });
    blocks.push(positions, indices);
  }
  const bytes = new Uint8Array(blocks.reduce((sum, block) => sum + block.length, 0));
  let at = 0;
  for (const block of blocks) {
    bytes.set(block, at);
    at += block.length;
  }
  return { meta, bytes };
}

function simplified({ position, index }: SurfaceMesh, keep: number): SurfaceMesh {
  const goal = 3 * Math.round((index.length * keep) / 3);
  const [kept] = MeshoptSimplifier.simplify(index, position, 3, goal, 1, ['Regularize']);
  const [numbers, count] = MeshoptEncoder.reorderMesh(kept, true, true);
  const ordered = new Float32Array(count * 3);
  numbers.forEach((to, from) => {
    if (to < count) ordered.set(position.subarray(from * 3, from * 3 + 3), to * 3);
  });
  return { position: ordered, index: kept };
}

function inOrderOfUse({ position, index }: SurfaceMesh): SurfaceMesh {
  const numbers = new Map<number, number>();
  const ordered = index.map((corner) => {
    if (!numbers.has(corner)) numbers.set(corner, numbers.size);
    return numbers.get(corner)!;
  });
  const out = new Float32Array(numbers.size * 3);
  for (const [from, to] of numbers) out.set(position.subarray(from * 3, from * 3 + 3), to * 3);
  return { position: out, index: ordered };
}

function packPositions(position: Float32Array, { scale, center }: Pick<BakedMeta, 'scale' | 'center'>): Uint8Array {
  const out = new DataView(new ArrayBuffer(position.length * 2));
  const last = [0, 0, 0];
  position.forEach((value, i) => {
    const axis = i % 3;
    const unit = ((value - center[axis]!) / scale[axis]! + 1) / 2;
    const step = Math.max(0, Math.min(65535, Math.round(unit * 65535)));
    out.setInt16(i * 2, ((step - last[axis]!) << 16) >> 16, true);
    last[axis] = step;
  });
  return new Uint8Array(out.buffer);
}

function packIndex(index: Uint32Array): Uint8Array {
  const out: number[] = [];
  let next = 0;
  for (const corner of index) {
    let code = next - corner;
    if (code === 0) next++;
    do {
      out.push((code & 0x7f) | (code > 0x7f ? 0x80 : 0));
      code >>>= 7;
    } while (code > 0);
  }
  return Uint8Array.from(out);
}
