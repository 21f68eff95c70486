/*
 * Pins down the rules that turn a building's level and the host's loose stable data into a look, a
 * herd and a number of filled stalls.
 */
import { expect, test } from 'vitest';
import { tierOf } from './shell.ts';
import { herdOf, inStalls } from './stable.ts';

test('a building shows one of three looks by its level', () => {
  const levels = [undefined, -3, 0, 2, 2.4, 2.5, 4, 4.5, 9];
  // Levels round to the nearest whole, halves upwards: 2.4 keeps the first look, 2.5 gets the
  // second.
  expect(levels.map(tierOf)).toEqual([1, 1, 1, 1, 1, 2, 2, 3, 3]);
});

test('a stable counts what the host tells of it', () => {
  const herd = (stable?: unknown) => herdOf({ kind: 'horse_stable', stable: stable as never });
  expect(herd()).toBeNull();
  expect(herd({ adults: '7', foals: [1, 2, 3] })).toEqual({ adults: 7, foals: 3 });
  expect(herd({ adults: -2, foals: 2.9 })).toEqual({ adults: 0, foals: 2 });
  expect(herd({ adults: 'many' })).toEqual({ adults: 0, foals: 0 });
});

test('one animal of the herd is out with its keeper', () => {
  const stalls = (adults: number, most = 6) => inStalls({ adults, foals: 0 }, most, 3);
  // Of 9 adults 8 would remain, but there are 6 stalls.
  expect([0, 1, 4, 9].map((adults) => stalls(adults))).toEqual([0, 0, 3, 6]);
  expect(stalls(9, 4)).toBe(4);
  expect(inStalls(null, 6, 3)).toBe(3);
});
