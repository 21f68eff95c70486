import { afterEach, expect, test } from 'vitest';
import { drawNothing } from '../../../core/test-drawing.ts';
import type { WarScene } from '../api.ts';
import type { BattleState } from '../state.ts';
import { squadAt, testBattle } from '../test-battle.ts';

drawNothing();

let war: WarScene;
let s: BattleState;

const pet = { kind: 'commander', general: { name: 'Mali' } };
const foes = ['b1', 'b2', 'b3', 'b4'];

/** Lets a pet cast, and runs a second of it frame by frame. */
function cast(skill: string, targets = foes, more = {}): Map<string, number[]> {
  const units = [squadAt('a1', 3, 6, pet), ...foes.map((id, i) => squadAt(id, 2 * i, 8))];
  ({ s, war } = testBattle({ stepMs: 2000, units }));
  war.cmd({ n: 1, skills: [{ commander: 'a1', skill, targets, damage: 7, ...more }] });
  const hits = new Map<string, number[]>();
  const last = new Map<string, number>();
  for (let frame = 0; frame < 120; frame++) {
    war.bench(1);
    for (const { id, knockedAt } of s.units.values()) {
      if (knockedAt < 0 || knockedAt === last.get(id)) continue;
      last.set(id, knockedAt);
      hits.set(id, [...(hits.get(id) ?? []), knockedAt - s.units.get('a1')!.castAt]);
    }
  }
  return hits;
}
afterEach(() => {
  war.dispose();
  document.body.replaceChildren();
});

test('lightning jumps from one target to the next', () => {
  const hits = cast('purplegold');
  for (const [i, id] of foes.entries()) {
    expect(hits.get(id)).toHaveLength(1);
    expect(Math.abs(hits.get(id)![0]! - 0.15 - 0.08 * i)).toBeLessThan(0.03);
  }
});

test('the third arrow goes to the first of two targets again, and its damage shows once', () => {
  const hits = cast('bow', ['b1', 'nobody', 'b2']);
  expect(foes.map((id) => hits.get(id)?.length)).toEqual([2, 1, undefined, undefined]);
  expect(s.floats.items.map(({ el }) => el.textContent)).toEqual(['-7']);
});

test.each([
  ['剑气斩', {}, 'puff', '穿透重击'],
  ['穿透重击', {}, 'other', '穿透重击'],
  ['regen', { name: { zh: '甲', en: 'First' } }, 'regen', '甲'],
])('%s is found by its other names', (skill, more, played, label) => {
  cast(skill, [], more);
  expect(s.units.get('a1')!.castSkill).toBe(played);
  expect(s.layers.effects.textContent).toContain(`Mali${label}`);
});

test.each([
  'Falling star of a thousand white elephants',
  '千头白象之陨落流星天罚万古长存永不熄灭',
  'ดาวตกแห่งช้างเผือกพันเชือก',
])('a skill called %s is as large as the screen allows', (name) => {
  cast('star', [], { name });
  const { effects } = s.layers;
  const line = [...effects.querySelectorAll('div')].find(({ textContent }) => textContent === name);
  const share = line!.offsetWidth / effects.clientWidth;
  expect([share > 0.8, share < 1]).toEqual([true, true]);
});

test('time and camera stay with a big skill only now and then', () => {
  cast('star');
  const { shot } = s.cam;
  expect(shot).toMatchObject({ kind: 'ult' });
  const again = (n: number) => {
    war.cmd({ n, skills: [{ commander: 'a1', skill: 'star', targets: ['b1'] }] });
    war.bench(60);
  };
  again(2);
  expect(s.cam.shot).toBe(shot);
  war.bench(150);
  again(3);
  expect(s.cam.shot).not.toBe(shot);
  expect(s.cam.shot).toMatchObject({ kind: 'ult' });
  // What the host asked to see stays in the picture.
  war.bench(150);
  war.cmd({ op: 'camera', cmd: 'look', unitId: 'b1' });
  again(4);
  expect(s.cam.shot).toMatchObject({ kind: 'look' });
});
