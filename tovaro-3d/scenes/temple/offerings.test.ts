import { expect, test } from 'vitest';
import { createOfferings } from './offerings.ts';

test("the altar holds a part of the day's offerings, and two candles without any", () => {
  const offerings = createOfferings();
  offerings.lay({ incense: 12, candles: 10, flowers: 3, goldLeaf: 0 });
  expect([offerings.sticks(), offerings.flames().length]).toEqual([9, 8]);
  offerings.lay({ incense: 0, candles: 0, flowers: 0, goldLeaf: 0 });
  expect([offerings.sticks(), offerings.flames().length]).toEqual([0, 2]);
});
