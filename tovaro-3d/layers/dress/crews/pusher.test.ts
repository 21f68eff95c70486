import { expect, test } from 'vitest';
import { lapOf, push, pusher, trackAt } from './pusher.ts';

const DT = 1 / 60;

test('a barrow goes around without a jump, and stops once a lap where it is loaded', () => {
  const one = pusher({ x: 2, z: 3 }, { x: 2, z: 6 }, 0, 1.35, 0);
  const lap = lapOf(one);
  for (let at = 0; at < lap; at += 0.05) {
    const [a, b] = [trackAt(one, at), trackAt(one, (at + 0.01) % lap)];
    expect(Math.hypot(b.x - a.x, b.z - a.z)).toBeCloseTo(0.01, 3);
    expect([b.x - a.x, b.z - a.z]).toEqual([expect.closeTo(0.01 * a.dx, 3), expect.closeTo(0.01 * a.dz, 3)]);
  }
  const stops: number[] = [];
  let rested = 0;
  for (let t = 0; t < 40; t += DT) {
    push(one, t, DT, []);
    const { speed } = one;
    if (speed > 0 && rested > 0.5) stops.push(rested);
    rested = speed > 0 ? 0 : rested + DT;
  }
  expect(stops.map((seconds) => Math.round(seconds))).toEqual([2, 2, 2]);
  expect(one.at).toBeLessThan(lap);
});

test('it waits behind a pet for as long as that stays, and goes on', () => {
  const one = pusher({ x: 0, z: 0 }, { x: 0, z: 4 }, 0, 1.35, 0);
  let t = 0;
  for (; t < 20; t += DT) push(one, t, DT, [{ x: 0.3, z: 3 }]);
  expect(trackAt(one, one.at).z).toBeLessThan(2);
  for (; t < 24; t += DT) push(one, t, DT, []);
  expect(trackAt(one, one.at).z).toBeGreaterThan(2.5);
});
