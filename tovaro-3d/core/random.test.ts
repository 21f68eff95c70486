/*
 * Pins seeded hashes, generators and noise to fixed numbers, because a changed constant or
 * rounding would alter everything drawn from them.
 */
import { expect, test } from 'vitest';
import { cellHash, intHash, MinStd, textHash, tileHash, valueNoise, xorshift } from './random.ts';

test('hashes give the values every town is built on', () => {
  expect(tileHash(1, 0)).toBeCloseTo(0.325611, 6);
  expect(tileHash(10, 20, 1)).toBeCloseTo(0.586015, 6);
  expect([cellHash(1, 0), cellHash(0, 1), cellHash(5, 7, 3)]).toEqual([0.7794, 0.14093, 0.65852]);
  expect(intHash(3, 4, 1)).not.toBe(intHash(3, 4, 1, 2147483647));
  expect(textHash('a')).toBe(0xe40c292c);
  expect(textHash('a', 7)).not.toBe(textHash('a'));
});

// Both readings of one state differ by less than 1 / (2³¹ − 1), so eight digits agree. From 1, the
// xorshift goes through 8193 to 8193 ^ 262176 = 270369.
test('generators keep their sequence', () => {
  const g = new MinStd(1);
  for (let i = 0; i < 9999; i++) g.next();
  expect(g.next()).toBe(1043618065); // the published check value of this generator
  const [a, b] = [new MinStd(42), new MinStd(42)];
  expect(a.unit()).toBeCloseTo(b.ratio(), 8);
  expect(xorshift(1)).toBe(270369);
  expect(xorshift(-5) | 0).toBe(xorshift(-5));
});

// At 4.5 the easing gives 0.25 · (3 − 1) = 0.5, a plain average; y is whole, so row 8 weighs
// nothing.
test('noise meets its hash at whole points and stays between neighbours', () => {
  const hash = (x: number, y: number) => tileHash(x, y);
  expect(valueNoise(4, 7, hash)).toBe(tileHash(4, 7));
  const mid = valueNoise(4.5, 7, hash);
  expect(mid).toBeCloseTo((tileHash(4, 7) + tileHash(5, 7)) / 2, 10);
});
