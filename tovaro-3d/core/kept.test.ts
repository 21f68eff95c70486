import { expect, test } from 'vitest';
import { Kept } from './kept.ts';

test('beyond the limit, what was asked for longest ago is made anew', () => {
  const gone: string[] = [];
  const kept = new Kept<string>(2, (value) => gone.push(value));
  const made: string[] = [];
  for (const key of ['a', 'b', 'a', 'c', 'a', 'b'])
    kept.get(key, () => {
      made.push(key);
      return key;
    });
  expect(made).toEqual(['a', 'b', 'c', 'b']);
  expect(gone).toEqual(['b', 'c']);
  kept.clear();
  expect(gone).toEqual(['b', 'c', 'a', 'b']);
});
