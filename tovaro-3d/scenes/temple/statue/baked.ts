/**
 * The statue's body and head as the page ships them: computing them takes seconds on a phone, decoding them some
 * milliseconds. `npm run statue` writes the data anew from the figure.
 */

import { DATA, META } from './baked-data.ts';
import type { BakedMeta } from './baked-meta.ts';
import { CODES, STEPS, spread } from './spread.ts';
import type { SurfaceMesh } from './surface.ts';

export type BakedStatue = ReadonlyMap<string, SurfaceMesh>;

/** Reads inflated data, in steps; throws when anything does not fit. */
export function* readStatue(bytes: Uint8Array, meta: readonly BakedMeta[]): Generator<undefined, BakedStatue> {
  let at = 0;
  const byte = () => {
    if (at >= bytes.length) throw new Error('The statue ends too early.');
    return bytes[at++]!;
  };
  /** Seven bits a byte, the lowest first. */
  const number = () => {
    let value = 0;
    let shift = 0;
    let part: number;
    do {
      part = byte();
      value += (part & 0x7f) << shift;
      shift += 7;
    } while (part & 0x80);
    return value;
  };
  const meshes = new Map<string, SurfaceMesh>();
  for (const { name, vertices, triangles, scale, center } of meta) {
    const { index, guides } = yield* spread(vertices, triangles, {
      start: () => [number(), number(), number()],
      across(_from, _to, next, near) {
        const code = byte();
        if (code === CODES.fresh) return next;
        if (code === CODES.none) return -1;
        return code === CODES.other ? number() : near(code - CODES.NEAR);
      },
    });
    const steps = new Int32Array(vertices * 3);
    const position = new Float32Array(steps.length);
    for (let i = 0; i < steps.length; i++) {
      if (i % 1024 === 0) yield;
      const axis = i % 3;
      const guide = i - axis;
      const off = number();
      steps[i] =
        steps[guides[guide]! * 3 + axis]! +
        steps[guides[guide + 1]! * 3 + axis]! -
        steps[guides[guide + 2]! * 3 + axis]! +
        (off & 1 ? -(off + 1) / 2 : off / 2);
      position[i] = center[axis]! + ((steps[i]! / STEPS) * 2 - 1) * scale[axis]!;
    }
    meshes.set(name, { position, index });
  }
  if (at !== bytes.length) throw new Error('The statue has more data than it needs.');
  return meshes;
}

async function inflate(text: string): Promise<Uint8Array> {
  const letters = atob(text);
  const packed = new Uint8Array(letters.length);
  // Letter by letter with an iterator this takes a hundred times as long.
  for (let i = 0; i < packed.length; i++) packed[i] = letters.charCodeAt(i);
  const stream = new Blob([packed]).stream().pipeThrough(new DecompressionStream('deflate'));
  return new Uint8Array(await new Response(stream).arrayBuffer());
}

/** Works a few milliseconds at a time, so that the town in front of the player goes on. */
async function inSlices<T>(work: Generator<undefined, T>): Promise<T> {
  for (;;) {
    const until = performance.now() + 6;
    while (performance.now() < until) {
      const { done, value } = work.next();
      if (done) return value;
    }
    await new Promise((resolve) => setTimeout(resolve));
  }
}

let loading: Promise<BakedStatue | null> | undefined;

/** The shipped meshes, decoded once; null where the view can't: the statue is then computed. */
export function loadBakedBuddha(): Promise<BakedStatue | null> {
  loading ??= inflate(DATA)
    .then((bytes) => inSlices(readStatue(bytes, META)))
    .catch(() => null);
  return loading;
}
