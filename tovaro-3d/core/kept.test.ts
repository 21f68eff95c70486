import { expect, test } from 'vitest';
import { Kept } from './kept.ts';

test('beyond the limit, what was asked for longest ago is made anew', () => {
  const kept = new Kept<string>(2);
  const made: string[] = [];
  for (const key of ['a', 'b', 'a', 'c', 'a', 'b'])
    kept.get(key, () => {
      made.push(key);
      return key;
    });
  expect(made).toEqual(['a', 'b', 'c', 'b']);
});
