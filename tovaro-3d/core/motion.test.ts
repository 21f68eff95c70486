/*
 * Holds the motion helpers to values worked out by hand: shares of a way per time step, turns,
 * places along a polyline and softened routes. The tests share no state.
 */
import { expect, test } from 'vitest';
import { approach, damp, pointAt, polyline, shortAngle, smoothAlong, turnTowards } from './motion.ts';

test('damping covers the same way at any frame rate', () => {
  let [coarse, fine] = [0, 0];
  for (let i = 0; i < 10; i++) coarse += (1 - coarse) * damp(3, 0.1);
  for (let i = 0; i < 100; i++) fine += (1 - fine) * damp(3, 0.01);
  expect(coarse).toBeCloseTo(fine, 10);
  expect(approach(3, 10)).toBe(1);
});

test('turns take the short way', () => {
  expect(shortAngle(Math.PI * 1.5)).toBeCloseTo(-Math.PI / 2);
  expect(shortAngle(-Math.PI * 8.25)).toBeCloseTo(-Math.PI / 4);
  // The raw difference of −6 becomes 2π − 6, about 0.283, and half of that leads from 3 up to π.
  expect(turnTowards(3, -3, 0.5)).toBeCloseTo(Math.PI);
});

test('a place along a line, with doubled points and beyond both ends', () => {
  const line = polyline([
    { x: 0, y: 0 },
    { x: 0, y: 0 },
    { x: 3, y: 0 },
    { x: 3, y: 4 },
  ]);
  expect(line.total).toBe(7);
  // The lengths run 0, 0, 3, 7, so 5 lies half way along the last segment.
  expect(pointAt(line, 5)).toEqual({ x: 3, y: 2, heading: Math.PI / 2 });
  expect(pointAt(line, -1)).toMatchObject({ x: 0, y: 0 });
  expect(pointAt(line, 99)).toMatchObject({ x: 3, y: 4 });
  expect(pointAt(polyline([]), 1)).toEqual({ x: 0, y: 0, heading: 0 });
  expect(pointAt(polyline([{ x: 2, y: 1 }]), 1)).toMatchObject({ x: 2, y: 1 });
});

test('a way is softened as it is walked, but begins and ends exactly where its length is told', () => {
  const east = (d: number) => ({ x: d, z: 0, yaw: 1 });
  expect(smoothAlong(east, 0, 0.6, 5)).toEqual({ x: 0, z: 0, yaw: 1 });
  expect(smoothAlong(east, 2)).toEqual({ x: 2, z: 0, yaw: expect.closeTo(Math.PI / 2) });
  const corner = (d: number) => ({ x: Math.min(d, 3), z: Math.max(0, d - 3), yaw: 0 });
  const { x, z, yaw } = smoothAlong(corner, 3, 1);
  // One unit to each side lie (2, 0) and (3, 1); the corner (3, 0) counts twice, so x is (2 + 3 +
  // 6) / 4.
  expect([x, z, yaw]).toEqual([2.75, 0.25, expect.closeTo(Math.PI / 4)]);
});
