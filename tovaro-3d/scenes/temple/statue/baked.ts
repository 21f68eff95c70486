/**
 * The statue's body and head as the page ships them: computing them takes seconds on a phone, decoding them some
 * milliseconds. `npm run statue` writes the data anew from the figure.
 */

import { DATA, META } from './baked-data.ts';
import type { BakedMeta } from './baked-meta.ts';
import type { SurfaceMesh } from './surface.ts';

export type BakedStatue = ReadonlyMap<string, SurfaceMesh>;

/** Positions are 16-bit steps from corner to corner, which may wrap round. */
function readPositions(bytes: Uint8Array, from: number, { vertices, scale, center }: BakedMeta): Float32Array {
  const view = new DataView(bytes.buffer, bytes.byteOffset + from);
  const out = new Float32Array(vertices * 3);
  const at = [0, 0, 0];
  for (let i = 0; i < out.length; i++) {
    const axis = i % 3;
    at[axis] = (at[axis]! + view.getInt16(i * 2, true)) & 0xffff;
    out[i] = center[axis]! + ((at[axis]! / 65535) * 2 - 1) * scale[axis]!;
  }
  return out;
}

/** Corners are numbered by first use: a code of 0 is the next new one, others count back from it. */
function readIndex(bytes: Uint8Array, from: number, { vertices, triangles, idxBytes }: BakedMeta): Uint32Array {
  const out = new Uint32Array(triangles * 3);
  let at = from;
  let next = 0;
  for (let i = 0; i < out.length; i++) {
    let code = 0;
    let shift = 0;
    let byte: number;
    do {
      if (at >= bytes.length) throw new Error('The statue ends too early.');
      byte = bytes[at++]!;
      code += (byte & 0x7f) * 2 ** shift;
      shift += 7;
    } while (byte & 0x80);
    const corner = next - code;
    if (corner < 0 || corner >= vertices) throw new Error('The statue names a corner that is not there.');
    out[i] = corner;
    if (code === 0) next++;
  }
  if (at !== from + idxBytes) throw new Error('The statue has faces of the wrong length.');
  return out;
}

/** Reads inflated data; throws when anything does not fit. */
export function readStatue(bytes: Uint8Array, meta: readonly BakedMeta[]): BakedStatue {
  const meshes = new Map<string, SurfaceMesh>();
  let from = 0;
  for (const one of meta) {
    const position = readPositions(bytes, from, one);
    const index = readIndex(bytes, from + one.posBytes, one);
    meshes.set(one.name, { position, index });
    from += one.posBytes + one.idxBytes;
  }
  return meshes;
}

async function inflate(text: string): Promise<Uint8Array> {
  const letters = atob(text);
  const packed = new Uint8Array(letters.length);
  // Letter by letter with an iterator this takes a hundred times as long.
  for (let i = 0; i < packed.length; i++) packed[i] = letters.charCodeAt(i);
  const stream = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate-raw'));
  return new Uint8Array(await new Response(stream).arrayBuffer());
}

let loading: Promise<BakedStatue | null> | undefined;

/** The shipped meshes, decoded once; null where the view can't: the statue is then computed. */
export function loadBakedBuddha(): Promise<BakedStatue | null> {
  loading ??= inflate(DATA)
    .then((bytes) => readStatue(bytes, META))
    .catch(() => null);
  return loading;
}
