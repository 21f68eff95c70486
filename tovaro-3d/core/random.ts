/** Seeded randomness: what is drawn from a tile, a text or a seed looks the same after every rebuild. */

/** A value from 0 to 1 that belongs to a tile; `k` tells the draws on one tile apart. */
export function tileHash(x: number, y: number, k = 0): number {
  const v = Math.sin(x * 127.1 + y * 311.7 + k * 74.7) * 43758.5453;
  return v - Math.floor(v);
}

/**
 * The integer hash of a tile, 32 bits. The products are doubles on purpose: `Math.imul` would give other
 * low bits, and with them another town. `third` weighs `k` and differs between users.
 */
export function intHash(x: number, y: number, k = 0, third = 2246822519): number {
  let h = (x * 374761393 + y * 668265263 + k * third) >>> 0;
  h = ((h ^ (h >>> 13)) * 1274126177) >>> 0;
  return (h ^ (h >>> 16)) >>> 0;
}

/** The integer hash as a value from 0 up to 1: how places draw lots. */
export const hash1 = (x: number, y = 0, k = 0): number => intHash(x, y, k) / 2 ** 32;

/** The integer hash as one of 100,000 steps from 0 up to 1. */
export function cellHash(x: number, y: number, k = 0): number {
  return (intHash(x, y, k) % 100000) / 100000;
}

/** FNV-1a over the UTF-16 units of a text, 32 bits; `key` gives one text several independent values. */
export function textHash(text: string, key = 0): number {
  let h = (2166136261 ^ key) >>> 0;
  for (let i = 0; i < text.length; i++) h = Math.imul(h ^ text.charCodeAt(i), 16777619) >>> 0;
  return h;
}

/** One step of the xorshift generator on a signed 32-bit state. */
export function xorshift(s: number): number {
  s ^= s << 13;
  s ^= s >> 17;
  return s ^ (s << 5);
}

const MINSTD_M = 2147483647;

/** The minimal standard generator. The order of draws is part of how a thing looks. */
export class MinStd {
  private s: number;

  constructor(seed: number) {
    this.s = seed;
  }

  /** Where it stands: a generator started from here goes on in the same way. */
  get state(): number {
    return this.s;
  }

  /** The next raw state, 1 to 2³¹ − 2. */
  next(): number {
    this.s = (this.s * 16807) % MINSTD_M;
    return this.s;
  }

  /** The next value read as (s − 1) / (m − 1): 0 is possible. */
  unit(): number {
    return (this.next() - 1) / (MINSTD_M - 1);
  }

  /** The next value read as s / m: never 0. */
  ratio(): number {
    return this.next() / MINSTD_M;
  }
}

/** Value noise: `hash` at the whole points, eased in between with 3t² − 2t³. */
export function valueNoise(x: number, y: number, hash: (x: number, y: number) => number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const fx = x - ix;
  const fy = y - iy;
  const u = fx * fx * (3 - 2 * fx);
  const v = fy * fy * (3 - 2 * fy);
  const top = hash(ix, iy) + (hash(ix + 1, iy) - hash(ix, iy)) * u;
  const bottom = hash(ix, iy + 1) + (hash(ix + 1, iy + 1) - hash(ix, iy + 1)) * u;
  return top + (bottom - top) * v;
}
