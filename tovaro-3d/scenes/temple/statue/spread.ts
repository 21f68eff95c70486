/**
 * Faces as the statue's data tells them: each lies across an edge of one that is known, so a face is the number of its
 * third corner, and a new corner lies near where the known face would have it. Reading and writing take the same way.
 */

interface Guide {
  /** The corners of a face that lies across no known edge; new ones have the next numbers. */
  start(): readonly [number, number, number];
  /** The third corner of the face across an edge, or -1 where there is none. `near` lists corners close by. */
  across(from: number, to: number, next: number, near: (i: number) => number): number;
}

interface Spread {
  index: Uint32Array;
  /** For each corner the three from which its place is guessed: the first two, less the third. */
  guides: Uint32Array;
}

/** Edges with their direction. A `Set` of numbers takes ten times as long, which a phone would feel. */
function edgeSet(vertices: number, most: number) {
  const bits = Math.ceil(Math.log2(most * 2));
  const slots = new Int32Array(2 ** bits);
  const find = (from: number, to: number) => {
    const key = from * vertices + to + 1;
    let at = Math.imul(key, 0x9e3779b1) >>> (32 - bits);
    while (slots[at] !== 0 && slots[at] !== key) at = (at + 1) & (slots.length - 1);
    return at;
  };
  return {
    add(from: number, to: number) {
      slots[find(from, to)] = from * vertices + to + 1;
    },
    has: (from: number, to: number) => slots[find(from, to)] !== 0,
  };
}

/** May rest wherever it yields. */
export function* spread(vertices: number, triangles: number, guide: Guide): Generator<undefined, Spread> {
  const index = new Uint32Array(triangles * 3);
  const guides = new Uint32Array(vertices * 3);
  const known = edgeSet(vertices, triangles * 3);
  /** Edges behind which a face may wait: from, to, and the known face's third corner. */
  const gates = new Uint32Array(triangles * 9);
  let [faces, next, head, tail] = [0, 0, 0, 0];
  const meet = (corner: number, from: number, to: number, far: number) => {
    if (corner === next) put(guides, 3 * next++, from, to, far);
    if (!(corner < next)) throw new Error('The statue names a corner that is not there.');
  };
  const open = (from: number, to: number, far: number) => {
    known.add(from, to);
    if (known.has(to, from)) return;
    put(gates, tail, from, to, far);
    tail += 3;
  };
  const add = (a: number, b: number, c: number) => {
    put(index, 3 * faces++, a, b, c);
    open(a, b, c);
    open(b, c, a);
    open(c, a, b);
  };
  const near = (i: number) => {
    const gate = i & 1 ? tail - 3 * ((i >> 2) + 1) : head + 3 * (i >> 2);
    return gate >= 0 && gate < tail ? gates[gate + ((i >> 1) & 1)]! : -1;
  };
  while (faces < triangles) {
    if (faces % 256 === 0) yield;
    if (head === tail) {
      const corners = guide.start();
      for (const corner of corners) {
        const last = Math.max(0, next - 1);
        meet(corner, last, last, last);
      }
      add(...corners);
      continue;
    }
    const from = gates[head]!;
    const to = gates[head + 1]!;
    const far = gates[head + 2]!;
    head += 3;
    if (known.has(to, from)) continue;
    const corner = guide.across(from, to, next, near);
    if (corner < 0) continue;
    meet(corner, from, to, far);
    add(to, from, corner);
  }
  return { index, guides };
}

function put(list: Uint32Array, at: number, a: number, b: number, c: number): void {
  list[at] = a;
  list[at + 1] = b;
  list[at + 2] = c;
}

/** What the code of a face says, beside a corner close by: those follow from `NEAR` on. */
export const CODES = { fresh: 0, none: 1, other: 2, NEAR: 3 } as const;
/** Steps along each side of the box in which corners are told. */
export const STEPS = 8191;
