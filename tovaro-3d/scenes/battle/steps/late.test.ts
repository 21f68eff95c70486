import { expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import { holdTime, squadAt, testBattle } from '../test-battle.ts';

drawNothing();
const units = () => [squadAt('a1', 3, 3), squadAt('b1', 3, 10)];
const fallen = { id: 'a1', state: 'dead', hp: 0, men: 0 };

test('a step that comes late from the last battle never plays in the next one', () => {
  const { s, war } = testBattle({ id: 8, phase: 'deploy', stepMs: 1000, units: units() });
  war.cmd({ n: 41, units: [fallen] });
  for (let n = 1; n <= 34; n++) {
    war.cmd({ n });
    war.bench(60);
  }
  war.cmd({ op: 'end', winner: 'a' });
  war.bench(600);
  expect(s.units.get('a1')!.dead).toBe(false);
  war.dispose();
});

test('two of them at once do not end the deployment', () => {
  const { s, war } = testBattle({ id: 8, phase: 'deploy', stepMs: 1000, units: units() });
  war.cmd({ op: 'step', steps: [{ n: 41 }, { n: 42 }] });
  war.bench(300);
  expect(s.phase).toBe('deploy');
  war.dispose();
});

test('steps that were missed still play when the newest came while the view rested', () => {
  const { s, war } = testBattle({ id: 8, phase: 'battle', stepMs: 1000, units: units() });
  for (let n = 1; n <= 5; n++) {
    war.cmd({ n });
    war.bench(60);
  }
  war.bench(480);
  const rest = holdTime();
  rest(2000);
  war.cmd({ n: 15 });
  rest(3500);
  war.bench(18);
  war.cmd({
    op: 'step',
    steps: Array.from({ length: 9 }, (_, i) => ({ n: 6 + i, ...(i === 2 && { join: [squadAt('a9', 5, 3)] }) })),
  });
  war.bench(900);
  expect(s.units.has('a9')).toBe(true);
  war.dispose();
});
