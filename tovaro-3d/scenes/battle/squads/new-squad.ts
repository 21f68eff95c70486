/** A squad as its record tells of it, without figures: a function for each concern. */

import { Vector2 } from 'three';
import { isEngine } from '../../../art/war/engines/kinds.ts';
import { SOLDIERS } from '../../../art/war/troops/kinds.ts';
import { lookup } from '../../../core/outside.ts';
import { SKILLS } from '../fight/skill-kinds.ts';
import { fwdYaw } from '../grid.ts';
import type { WarUnit } from '../records.ts';
import { teamOf } from '../screen/names.ts';
import {
  type Blows,
  type Figures,
  type Gait,
  type Health,
  type Leadership,
  NEVER,
  type Orders,
  type SquadMove,
  type SquadState,
} from '../squad.ts';
import type { BattleState } from '../state.ts';
import { weaponOf } from './leaders.ts';

const createMarch = ({ pos, side }: WarUnit): SquadMove => ({
  from: new Vector2(...(pos ?? [])),
  to: new Vector2(...(pos ?? [])),
  cur: new Vector2(...(pos ?? [])),
  t0: 0,
  dur: 1,
  hopFrom: null,
  shown: null,
  yaw: fwdYaw(side),
  roll: 0,
  lift: 0,
});

const createHealth = ({ hp, hpMax, men, menMax }: WarUnit): Health => ({
  hp,
  hpMax,
  hpShow: hp / Math.max(1, hpMax),
  men,
  menMax,
});

function createOrders({ pos, state = 'idle', target = null, manual, stance, goal }: WarUnit): Orders {
  const doing = { state, target, manual, stance, goal };
  return { ...doing, told: { pos, ...doing }, ordered: null };
}

const createFigures = (scatterSeed: number): Figures => ({
  soldiers: [],
  general: null,
  engine: null,
  crew: [],
  extras: [],
  lod: 2,
  mix: 0,
  scatterSeed,
  still: 0,
});

function createLeadership(record: WarUnit): Leadership {
  const { kind, commander } = record;
  return {
    led: kind === 'commander',
    petShoots: commander?.design === 'bow',
    weapon: weaponOf(record),
    armed: 0,
    rage: commander?.rage,
    rageMax: commander?.rageMax ?? 100,
    crown: commander?.crown ?? lookup(SKILLS, commander?.crownSkill, undefined)?.crown,
    petAt: null,
    swingNo: null,
    castAt: NEVER,
    castSkill: 'other',
    hurtAt: null,
    hurtFx: false,
  };
}

const createBlows = (): Blows => ({
  fireAt: NEVER,
  hitAt: NEVER,
  hitForce: 0,
  knockedAt: NEVER,
  knockForce: 0,
  blockAt: NEVER,
  chargeAt: NEVER,
  jumpAt: NEVER,
  repairUntil: NEVER,
  cheer: false,
  joy: 0,
});

const createGait = (): Gait => ({
  feetAt: null,
  walked: 0,
  walking: 0,
  wheelsAt: null,
  wheelTurn: 0,
  ladderUp: 0,
  ramming: null,
});

/** Whether the viewer leads a squad. Where the host marks some as his own, those it is silent about are not. */
export function isMine({ spectator, mySide, battle }: BattleState, { mine, side }: WarUnit): boolean {
  if (spectator) return false;
  return mine ?? (side === mySide && !battle?.units.some((one) => one.mine));
}

export function newSquad(s: BattleState, record: WarUnit): SquadState {
  const { id, kind, troop, side, level, pos } = record;
  return {
    record,
    id,
    kind,
    troop,
    on: SOLDIERS[troop].on,
    side,
    mine: isMine(s, record),
    machine: isEngine(kind),
    lv: level,
    teamColor: teamOf(s, side, record.team),
    placed: pos !== null,
    gone: false,
    dead: false,
    leaving: false,
    ...createMarch(record),
    ...createHealth(record),
    ...createOrders(record),
    ...createFigures(1000 * s.rnd()),
    ...createLeadership(record),
    ...createBlows(),
    ...createGait(),
  };
}
