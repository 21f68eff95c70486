import { expect, test } from 'vitest';
import { createOfferings } from './offerings.ts';

test("the altar holds a part of the day's offerings, and two candles without any", () => {
  const offerings = createOfferings();
  offerings.lay({ incense: 12, candles: 10, flowers: 3, goldLeaf: 0 });
  expect([offerings.sticks(), offerings.flames().length]).toEqual([9, 8]);
  offerings.lay({ incense: 0, candles: 0, flowers: 0, goldLeaf: 0 });
  expect([offerings.sticks(), offerings.flames().length]).toEqual([0, 2]);
});

test('the newest flower falls on when the host tells the same offerings again', () => {
  const offerings = createOfferings();
  const state = { incense: 0, candles: 0, flowers: 1, goldLeaf: 0 };
  const highest = () => {
    const heights: number[] = [];
    offerings.group.traverse(({ position }) => heights.push(position.y));
    return Math.max(...heights);
  };
  offerings.lay(state, true);
  offerings.update(0.1);
  offerings.lay(state);
  offerings.update(0.1);
  expect(highest()).toBeGreaterThan(1.2);
  offerings.update(2);
  expect(highest()).toBeCloseTo(0.96);
});
