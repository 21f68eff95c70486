import { Group, Sprite } from 'three';
import { expect, test } from 'vitest';
import { createGains, plateOf } from './gains.ts';

test.each([
  [{ itemId: 'wood', name: 'ไม้', n: 3 }, 'tree', '+3 ไม้'],
  [{ itemId: 'wood', count: '12' }, 'tree', '+12 wood'],
  [{ name: 'Goldfish', n: 'many' }, 'rock', '+1 Goldfish'],
  [{ name: 'Lantern', n: Number.NaN, count: 2 }, 'bag', '+2 Lantern'],
  [{ name: 'Carp', icon: '🐟' }, '🐟', '+1 Carp'],
  [{ name: 'Carp', icon: 'much too long' }, 'bag', '+1 Carp'],
  [{}, 'bag', '+1 '],
])('reads %j', (item, icon, text) => {
  expect(plateOf(item)).toEqual({ icon, text });
});

test('real gains rise one by one, end the guesses, and never pile up', () => {
  const parent = new Group();
  const fx = { clock: 0, burst: () => {} };
  const gains = createGains(parent, fx);
  const own = new Group();
  let shown = 0;
  parent.addEventListener('childadded', () => shown++);
  const run = (seconds: number) => {
    for (const end = fx.clock + seconds; fx.clock < end; fx.clock += 0.1) gains.update();
    const risen = shown;
    shown = 0;
    return risen;
  };
  gains.guess('tree', own);
  expect(run(3)).toBe(1);
  expect(parent.children).toHaveLength(0);

  gains.report(own, { items: Array(10).fill({ itemId: 'ore' }) });
  gains.guess('tree', own);
  gains.update();
  expect(parent.children).toHaveLength(1);
  expect(run(30)).toBe(8);

  for (let i = 0; i < 50; i++) gains.report(own, [{ itemId: 'ore' }, 'nonsense']);
  expect(run(60)).toBe(16);

  gains.dispose();
  // The next town knows of them from the start.
  createGains(parent, fx, undefined, true).guess('tree', own);
  expect(shown).toBe(0);
});

test('pets at one trade show the same plates again and again', () => {
  const parent = new Group();
  const fx = { clock: 0, burst: () => {} };
  const gains = createGains(parent, fx);
  const plates = new Set<object>();
  parent.addEventListener('childadded', ({ child }) => void plates.add(child));
  for (let round = 0; round < 4; round++) {
    for (let i = 0; i < 3; i++) gains.guess('farm', new Group());
    expect(parent.children).toHaveLength(3);
    fx.clock += 3;
    gains.update();
  }
  expect(plates.size).toBe(3);
  gains.dispose();
});

test('what the own pet gains waits for the words of its own new level, not for those of others', () => {
  const parent = new Group();
  const fx = { clock: 0, burst: () => {} };
  const gains = createGains(parent, fx);
  const [own, other] = [new Group(), new Group()];
  const words = { sprite: new Sprite(), dispose: () => {} };
  let shown = 0;
  parent.addEventListener('childadded', () => shown++);
  const risen = (seconds: number) => {
    fx.clock += seconds;
    gains.update();
    return shown;
  };
  gains.float(words, other, { height: 2, life: 2.6, rise: 1, size: 1 });
  gains.report(own, [{ itemId: 'ore' }, { itemId: 'log' }]);
  expect(risen(0)).toBe(2);
  gains.float(words, own, { height: 2, life: 2.6, rise: 1, size: 1 });
  expect([risen(2), risen(1)]).toEqual([3, 4]);
  gains.dispose();
});
