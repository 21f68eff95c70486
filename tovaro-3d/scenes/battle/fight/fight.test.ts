/*
 * Checks two rules of a fight without drawing anything: which sounds get through and how loud, and
 * which soldiers are marked to fall and when. Both tests run on a bare battle state with a fixed
 * random value, so volumes and times can be foretold. The steps within a test build on each other,
 * as the sound gate and the squads keep what came before.
 */
import { Group, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Sound } from '../../../model/sounds.ts';
import { BattleClock } from '../clock.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { scheduleLosses } from './losses.ts';
import { createSoundGate, sfx } from './sound.ts';

const field = (more: object) => ({ clock: new BattleClock(), rnd: () => 0.5, low: false, ...more }) as BattleState;

test('far sounds are faint, and a din is thinned out', () => {
  const heard: [string, number][] = [];
  const s = field({
    sound: createSoundGate(),
    cam: { tx: 0, tz: 0, zoom: 1 },
    root: new Group(),
    options: { onSound: (name: string, volume: number) => void heard.push([name, volume]) },
  });
  const play = (name: Sound, volume = 1, at?: Vector3) => {
    sfx(s, name, at, volume);
    // `splice(0)` empties the list, so each call returns its own volume, or undefined when the
    // sound was held back.
    return heard.splice(0).map((one) => one[1])[0];
  };
  s.clock.stepwise((wait) => {
    expect(play('war_charge', 1, new Vector3(14, 0, 0))).toBeCloseTo(0.5);
    expect(play('war_clash', 0.1)).toBe(0.3);
    expect(play('war_clash')).toBeUndefined();
    expect(play('war_place', 0.05)).toBeUndefined();
    expect(play('war_place', 0.3)).toBe(0.3);
    // Three are enough for what is faint, five for the rest; horns find room, but one is enough.
    expect(play('splash', 0.3)).toBeUndefined();
    expect(play('crate')).toBe(1);
    expect(play('chop')).toBe(1);
    expect(play('dig')).toBeUndefined();
    expect(play('war_bow', 0.2)).toBe(0.3);
    expect(play('war_horn')).toBe(1);
    expect(play('war_horn')).toBeUndefined();
    wait(0.46);
    expect(play('war_clash')).toBe(1);
  });
});

test('as many soldiers fall as a squad has lost, those in front first', () => {
  const s = field({ fx: { lv: 1 } });
  // `spot.z` falls as the slot rises, and `scheduleLosses` takes the greatest z first, so slot 0
  // stands foremost.
  const soldier = (i: number) => ({ slot: i, dieAt: null, spot: new Vector3(0, 0, -i) });
  const squad = (more: object) =>
    ({
      troop: 'infantry',
      state: 'fight',
      men: 100,
      menMax: 100,
      machine: false,
      dead: false,
      general: soldier(99),
      soldiers: Array.from({ length: 12 }, (_, i) => soldier(i)),
      ...more,
    }) as unknown as SquadState;
  const fallen = (u: SquadState) => {
    scheduleLosses(s, u, 10, 2);
    return u.soldiers.flatMap(({ dieAt, slot }) => (dieAt === null ? [] : slot));
  };
  const u = squad({ men: 80 });
  expect(fallen(u)).toEqual([0, 1]);
  // Men who come back do not raise the dead, and nobody falls twice.
  u.men = 100;
  // Those marked before no longer count as standing, so the number still to fall is not above zero
  // and their `dieAt` stays.
  expect(fallen(u)).toEqual([0, 1]);
  expect(fallen(squad({ men: 1 }))).toHaveLength(11);
  const dead = squad({ men: 0, dead: true });
  expect(fallen(dead)).toHaveLength(12);
  // The step starts at 10 and lasts 2, so the general falls at 10 + 0.92 * 2, after his soldiers
  // at 10 + (0.15 + 0.8 * 0.5) * 2 = 11.1.
  expect(dead.general!.dieAt).toBeCloseTo(11.84);
  for (const { dieAt } of dead.soldiers) expect(dieAt! > 10.2 && dieAt! < 12).toBe(true);
});
