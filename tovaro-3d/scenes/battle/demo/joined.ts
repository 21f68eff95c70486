/** A demo battle that is already being fought. */

import type { Outside } from '../../../core/outside.ts';
import { type DemoOptions, openRecord } from './script.ts';
import { type DemoBattle, makeBattle } from './simulator.ts';

interface Joined {
  battle: DemoBattle;
  /** Opens it as it stands, and the step that has just begun. */
  open: Outside;
  last: Outside;
}

const LOOKS: readonly Outside[] = [
  { form: 'dragon', gear: { weapon: 'epic', shield: 'rare' } },
  { form: 'sprite', worn: ['magic_wand'] },
  { form: 'sprite', gear: { weapon: 'fine' } },
  { form: 'sprite', worn: ['soft_ball'] },
  { form: 'dragon' },
];

/** Real pets lead the squads; `alone`, one on each side fights for itself instead. */
export function withPets(open: Outside, alone: boolean): Outside {
  const units = (open.units as Outside[]).map((unit, i) =>
    unit.general ? { ...unit, general: { ...(unit.general as Outside), look: LOOKS[i % LOOKS.length] } } : unit,
  );
  const pet = (id: string, side: string, pos: readonly number[], look: number, design: string, crown: string) => ({
    id,
    side,
    pos,
    kind: 'commander',
    hp: 900,
    hpMax: 1000,
    commander: { design, crown, rage: 80 },
    general: { name: id, color: side === 'a' ? 'pink' : 'blue', look: LOOKS[look] },
  });
  const two = [pet('pet-a', 'a', [3, 6], 0, 'puff', 'gold'), pet('pet-b', 'b', [3, 7], 1, 'star', 'silver')];
  return { ...open, units: alone ? [...units, ...two] : units };
}

/** Fights until a step; 0 is the end of the battle. */
export function joinBattle(options: DemoOptions, step: number): Joined {
  const { terrain = 'field', side = 'a', legion = 'L1', big = false, stepMs = 2000 } = options;
  const battle = makeBattle(terrain, 7, side, legion, big);
  let last: Outside = {};
  while (!battle.sim.over && battle.sim.n < (step || Number.POSITIVE_INFINITY) - 1) last = battle.step();
  const open = { ...openRecord(battle, { terrain, side, legion, big, stepMs, deployMs: 0 }), phase: 'battle' };
  // After the end nobody fights on.
  if (!battle.sim.over) last = battle.step();
  return { battle, open: { ...open, n: Number(last.n) - 1 }, last };
}
