import { expect, test } from 'vitest';
import { readStep } from '../door/step.ts';
import type { DemoTerrain } from './armies.ts';
import { makeBattle } from './simulator.ts';

function play(terrain: DemoTerrain, big = false) {
  const battle = makeBattle(terrain, 7, 'a', 'L1', big);
  const steps = [];
  while (!battle.sim.over) {
    const step = battle.step();
    expect(readStep(step), JSON.stringify(step)).not.toBeNull();
    steps.push(step);
  }
  return { battle, steps, events: steps.flatMap(({ events }) => events as { kind: string }[]).map(({ kind }) => kind) };
}

test('every demo battle ends, and the same one in the same way', () => {
  for (const terrain of ['field', 'siege', 'city', 'pass'] as const)
    for (const big of [false, true]) {
      const { battle, steps } = play(terrain, big);
      expect(steps.length).toBeLessThanOrEqual(battle.sim.city ? 80 : 60);
      expect(battle.sim.winner).toMatch(/^[ab]$/);
      expect(JSON.stringify(play(terrain, big).steps)).toBe(JSON.stringify(steps));
    }
});

test('walls and gates fall before a city does', () => {
  const { events, battle } = play('city');
  expect(events).toContain('gateBroken');
  expect(events).toContain('wave');
  expect([battle.sim.reason, battle.sim.winner]).toEqual(['capture', 'a']);
  expect(events.indexOf('captured')).toBeGreaterThan(events.indexOf('wave'));
});
