/** Small readings of host records that several steps of the city share. */

import { Color } from 'three';
import type { Field } from '../../model/types.ts';
import type { CityContext } from './context.ts';

const scratch = new Color();

/** A colour of its own for every key. */
export function keyColor(key: string): number {
  let h = 0;
  for (let i = 0; i < key.length; i++) h = (h * 31 + key.charCodeAt(i)) >>> 0;
  return scratch.setHSL((h % 360) / 360, 0.6, 0.5).getHex();
}

const FRUIT: readonly (readonly [RegExp, number])[] = [
  [/durian/, 0x8a9a3a],
  [/mango(?!steen)/, 0xf2c040],
  [/banana/, 0xe8d84a],
  [/coconut/, 0x6a4a22],
  [/mangosteen/, 0x5a1a3a],
  [/rambutan|lychee/, 0xd83a3a],
  [/papaya/, 0xf08a3a],
  [/lime|lemon/, 0x7ac04a],
];

export function fruitColor(seedId: unknown): number {
  const id = String(seedId ?? '');
  return FRUIT.find(([words]) => words.test(id))?.[1] ?? 0xe85a3a;
}

/** The raid state of a plot's or field's owner; pets are refreshed more often than plots, so they win. */
export function pvpOfOwner(ctx: CityContext, key: unknown, fallback: unknown): unknown {
  if (!key) return fallback;
  const other = ctx.data.others.find((pet) => pet.key === key);
  if (other && other.pvp !== undefined) return other.pvp;
  const own = ctx.data.me?.pet;
  return own?.key === key && own.pvp !== undefined ? own.pvp : fallback;
}

const FLOODED: readonly unknown[] = ['paddy', 'pond'];

/** Whether a place lies in the water of a rice field or pond, clear of its banks. */
export function inFloodedField(fields: readonly Field[], x: number, z: number): boolean {
  return fields.some(
    (f) =>
      FLOODED.includes(f.ground) && x > f.x + 0.12 && x < f.x + f.w - 0.12 && z > f.y + 0.12 && z < f.y + f.h - 0.12,
  );
}
