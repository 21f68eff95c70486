/*
 * Pins tier colours: words inside longer ids count, and `toString` falls back to common.
 */
import { expect, test } from 'vitest';
import { tierColor } from './loadout.ts';

test.each([
  ['rare', 0x4a8ad8],
  ['legendary', 0xe8b830],
  ['sword_of_myth', 0xff5a3a],
  ['iron_sword', 0x9a9aa2],
  ['toString', 0x9a9aa2],
])('the colour of "%s"', (value, color) => {
  expect(tierColor(value)).toBe(color);
});
