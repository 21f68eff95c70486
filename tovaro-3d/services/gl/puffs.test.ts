/*
 * Feeds chosen clock times to the pool and reads back the attributes meant for the GPU. With
 * `half` for chance, a puff starts exactly at its point, lives exactly its `life`, and begins at
 * age -0.025 minus its delay.
 */
import { Group, type Points } from 'three';
import { expect, test } from 'vitest';
import { createPuffs } from './puffs.ts';

const here = { x: 0, y: 1, z: 0 };
const half = () => 0.5;

function look(parent: Group): { size: number[]; alpha: number[]; y: number[] } {
  const { geometry } = parent.children[0] as Points;
  const { count } = geometry.drawRange;
  const read = (name: string, component: number) =>
    Array.from({ length: count }, (_, i) => geometry.getAttribute(name).getComponent(i, component));
  return { size: read('aSize', 0), alpha: read('aCol', 3), y: read('position', 1) };
}

test.each([
  ['small seconds', 0],
  ['server seconds', 1.8e9],
])('puffs live their time whatever the clock: %s', (_, now) => {
  const parent = new Group();
  const pool = createPuffs(parent, 'high', half);
  pool.emit(here, 2, { life: 1 });
  pool.update(now);
  pool.emit(here, 1, { life: 1, delay: 0.5 });
  for (let t = 0.05; t < 0.4; t += 0.05) pool.update(now + t);
  const { size, alpha } = look(parent);
  expect(size[0]).toBeGreaterThan(0.5);
  expect(alpha[0]).toBeGreaterThan(0.2);
  // The delayed puff began at -0.525 and is still below age 0, so it holds its slot but has no
  // size.
  expect([size[2], alpha[2]]).toEqual([0, 0]);
  // A clock set back neither freezes nor ends them.
  pool.update(now - 60);
  pool.update(now - 60 + 0.7);
  // The step back counts as 0 and the next as 0.7 s: the first two pass age 1, and the delayed one
  // moves to slot 0.
  expect(pool.busy).toBe(1);
  expect(look(parent).alpha[0]).toBeGreaterThan(0);
  pool.update(now);
  expect(pool.busy).toBe(0);
  expect(parent.children[0]!.visible).toBe(false);
});

test('each tier emits its share, and a full pool gives up an old puff', () => {
  const counts = (['low', 'medium', 'high'] as const).map((tier) => {
    const pool = createPuffs(new Group(), tier, half);
    pool.emit(here, 10);
    return pool.busy;
  });
  expect(counts).toEqual([5, 8, 10]);
  const parent = new Group();
  const pool = createPuffs(parent, 'low', half);
  pool.update(5);
  // At the low tier's share of 0.5 these are 160 puffs, which fill the pool exactly.
  pool.emit(here, 320, { life: 9 });
  pool.update(5.1);
  pool.emit(here, 1, { life: 9 });
  pool.update(5.2);
  pool.emit({ x: 0, y: 7, z: 0 }, 1, { life: 9 });
  expect(pool.busy).toBe(160);
  pool.update(5.2);
  // With all ages equal the first extra puff took slot 0. That slot is then the younger, so the
  // search, in steps of 7, settles on slot 7.
  expect(look(parent).y.findIndex((y) => y > 6)).toBe(7);
  pool.clear();
  expect(pool.busy).toBe(0);
  pool.dispose();
  expect(parent.children).toHaveLength(0);
});

test('what falls stays on the ground', () => {
  const parent = new Group();
  const pool = createPuffs(parent, 'high', half);
  pool.emit(here, 1, { grav: 20, life: 5 });
  for (let t = 0; t < 2; t += 0.1) pool.update(t);
  // The floor is kept as a 32-bit float, so it is only close to 0.05.
  expect(look(parent).y[0]).toBeCloseTo(0.05);
});
