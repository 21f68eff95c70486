import { expect, test } from 'vitest';
import { parseCity } from '../../model/city.ts';
import { onRoads, walkableAt } from './paths.ts';
import { meadow, testContext } from './test-context.ts';
import { NOW, pet, walk } from './test-scene.ts';

test('who is told of again goes on as before, until the ground around its walk changes', () => {
  const ctx = testContext(
    meadow(128, 64, {}, (_, y) => (y % 8 === 0 ? 'R' : 'g')),
    'low',
  );
  /** As many as a busy town has, half of them in its west and half in its east. */
  const told = () =>
    Array.from({ length: 300 }, (_, i) => {
      const [x, y] = [i % 2 ? 100 : 4, 8 + (i % 48)];
      const path: [number, number][] = [
        [x, y],
        [x + 4 + (i % 7), y],
      ];
      return onRoads(ctx, pet(`${i}`, x, y, { task: walk(path, 0, 9000) }).task)!.path;
    });
  const first = told();
  expect(told().filter((path, i) => path !== first[i])).toEqual([]);
  const { city } = ctx.data;
  ctx.data.city = { ...city, ver: { ...city.ver, '3,0': 1, '3,1': 1 } };
  const changed = told().map((path, i) => path !== first[i]);
  expect(changed).toEqual(first.map((_, i) => i % 2 === 1));
});

test('whoever walks goes round a yard that shows on the way, and does not jump aside beside it', () => {
  const ctx = testContext(meadow(64, 64), 'low');
  const across: [number, number][] = [
    [4, 20],
    [50, 20],
  ];
  const { task } = pet('lek', 4, 20, { task: walk(across, 26_000, 46_000) });
  const highest = () => Math.max(...onRoads(ctx, task)!.path!.map(({ y }) => Math.abs(y - 20)));
  ctx.now = NOW;
  expect(highest()).toBe(0);
  const yard = [{ x: 30.5, z: 20.5, r: 0.9 }];
  ctx.layers.dress.standing = () => yard;
  expect(highest()).toBe(0);
  ctx.now -= 20_000;
  expect(highest()).toBeGreaterThan(1);
});

test('the letters of a server mean the same wherever one walks', () => {
  // Its mountains are our mines, and its mines our mountains.
  const legend = { M: 'mountain', m: 'mine' };
  const city = { iso3: 'NOR', width: 4, height: 1, legend, tiles: ['MmgR'] };
  const ctx = testContext(parseCity({ city }), 'low');
  expect([0, 1, 2, 3].map((x) => walkableAt(ctx, x, 0))).toEqual([false, true, true, true]);
});
