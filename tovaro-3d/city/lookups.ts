/** Small readings of host records that several steps of the city share. */

import { Color } from 'three';
import { localText, lookup } from '../core/outside.ts';
import { curLang } from '../text/text.ts';
import type { CityContext } from './context.ts';
import { PET_COLORS } from './settings.ts';

/** A colour given as a number, as "#" and six hex digits, or by a pet colour's name. */
export function hexOf(value: unknown, fallback: number): number {
  if (typeof value === 'number' && Number.isFinite(value)) return value;
  if (typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value)) return Number.parseInt(value.slice(1), 16);
  return lookup(PET_COLORS, value, fallback);
}

/** A name as the player reads it, from a text or a record per language. */
export function localName(value: unknown): string {
  return localText(value, [curLang(), 'zh', 'en']);
}

const scratch = new Color();

/** A colour of its own for every key. */
export function keyColor(key: string): number {
  let h = 0;
  for (const char of key) h = (h * 31 + char.charCodeAt(0)) >>> 0;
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
  if (other && other['pvp'] !== undefined) return other['pvp'];
  const own = ctx.data.me?.pet;
  return own?.key === key && own['pvp'] !== undefined ? own['pvp'] : fallback;
}
