/**
 * A small battle that needs no server: it writes the very records that one would send. Equal seeds give equal battles.
 */

import type { Outside } from '../../../core/outside.ts';
import { MinStd } from '../../../core/random.ts';
import { SKILL_WORDS } from '../fight/skill-kinds.ts';
import type { Side } from '../records.ts';
import { act, defend } from './acts.ts';
import { armies, type DemoTerrain, isCity, reserves, rowsOf } from './armies.ts';
import { capture, morale, timeUp } from './fate.ts';
import { byId, enlist, held, living, type Notes, type Sim, type SimBuilding, type SimUnit, troops } from './sim.ts';
import { COLORS, FIGHTERS, GEN, GRADES } from './tables.ts';

export type { SimUnit };

export interface DemoBattle {
  readonly sim: Readonly<Sim>;
  toUnit(unit: SimUnit, placed?: boolean): Outside;
  toB(building: SimBuilding): Outside;
  /** Plays the next step, and gives its record. */
  step(): Outside & { n: number };
}

const MOST_JOINS = 3;
/** A city's gate is weaker than that of a fortress. */
const CITY_GATE = 2000;
/** Somebody casts a skill in every so many steps. */
const SKILL_EVERY = 4;
const SKILLS = SKILL_WORDS.filter((skill) => skill !== 'other');

function begin(terrain: DemoTerrain, seed: number, legion: string, big: boolean): Sim {
  const city = isCity(terrain);
  const sim: Sim = {
    terrain,
    city,
    rows: rowsOf(terrain),
    legion,
    dice: new MinStd(seed),
    units: [],
    builds: [],
    cap: { holder: 'b', by: null, progress: 0 },
    total: { a: 0, b: 0 },
    n: 0,
    waiting: [],
    wave: 1,
    gateFell: null,
    routed: null,
    over: false,
    winner: null,
    reason: 'rout',
  };
  const { squads, buildings } = armies(terrain, legion, big);
  for (const placed of squads) enlist(sim, placed);
  for (const [i, { side, kind, x, y, w = 1, team }] of buildings.entries()) {
    const hp = city && kind === 'gate' ? CITY_GATE : FIGHTERS[kind].hp;
    sim.builds.push({ id: `${kind}_${i + 1}`, side, kind, x, y, w, hp, hpMax: hp, cool: 0, team });
  }
  return sim;
}

/** Whose turn it is casts at whom he fights. */
function skills({ n, units }: Sim): Outside[] {
  if (n % SKILL_EVERY !== 0) return [];
  const squad = (id: string | null) => units.find((u) => u.id === id && living(u));
  const fighting = units.filter((u) => living(u) && troops(u) && squad(u.target));
  const turn = n / SKILL_EVERY;
  const caster = fighting[turn % fighting.length];
  if (!caster) return [];
  const skill = caster.kind === 'archer' ? 'bow' : SKILLS[turn % SKILLS.length];
  return [{ commander: caster.id, skill, targets: [caster.target] }];
}

export function makeBattle(terrain: DemoTerrain, seed = 7, me: Side = 'a', legion = 'L1', big = false): DemoBattle {
  const sim = begin(terrain, seed, legion, big);
  let generals = 0;

  /** Reserves come a few at a time, as soon as their cells are free. */
  function trickle(notes: Notes): void {
    const came: Record<Side, string[]> = { a: [], b: [] };
    sim.waiting = sim.waiting.filter((one) => {
      if (came.a.length + came.b.length >= MOST_JOINS || one.at > sim.n || held(sim, one.x, one.y)) return true;
      const unit = enlist(sim, one, sim.n);
      notes.join.push(toUnit(unit));
      came[unit.side].push(unit.id);
      return false;
    });
    for (const side of ['a', 'b'] as const)
      if (came[side].length > 0) notes.events.push({ kind: 'wave', side, units: came[side] });
  }

  function step(): Outside & { n: number } {
    const n = ++sim.n;
    const notes: Notes = { shots: [], events: [], join: [], leave: [], hit: new Set() };
    if (sim.city && sim.wave === 1 && sim.gateFell !== null && n >= sim.gateFell + 2) {
      sim.wave = 2;
      sim.waiting = reserves(legion, n);
    }
    trickle(notes);
    const open = sim.builds.some(({ kind, hp }) => (kind === 'gate' || kind === 'wall') && hp <= 0);
    const rank = ({ kind }: SimUnit) => (kind === 'ram' || kind === 'ladder' ? 0 : 1);
    for (const u of sim.units.filter(living).sort((one, other) => rank(one) - rank(other) || byId(one, other)))
      if (living(u)) act(sim, u, terrain === 'field' || open, notes);
    for (const b of sim.builds) defend(sim, b, notes);
    const taken = sim.city ? capture(sim, notes) : null;
    morale(sim, notes);
    timeUp(sim);
    const cast = skills(sim);
    const { shots, events, join, leave, hit } = notes;
    return {
      op: 'step',
      n,
      shots,
      events,
      units: sim.units
        .filter((u) => !u.left && u.joinAt !== n)
        .map(({ id, x, y, hp, men, menMax, state, target }) => ({
          id,
          pos: [x, y],
          hp: Math.round(hp),
          state,
          target,
          ...(menMax > 0 && { men }),
        })),
      buildings: [...hit].map(({ id, hp }) => ({ id, hp: Math.round(hp) })),
      ...(join.length > 0 && { join }),
      ...(leave.length > 0 && { leave }),
      ...(taken && { capture: taken }),
      ...(cast.length > 0 && { skills: cast }),
    };
  }

  function toUnit(u: SimUnit, placed = true): Outside {
    const { id, side, kind, x, y, hp, hpMax, men, menMax, team } = u;
    const number = Number(id.slice(1));
    const soldiers = troops(u);
    const general = { name: GEN[generals % GEN.length], color: COLORS[(generals + 1) % COLORS.length] };
    if (soldiers) generals++;
    return {
      id,
      side,
      kind,
      level: side === 'a' ? 2 : 1,
      pos: placed ? [x, y] : null,
      hp,
      hpMax,
      manual: false,
      ...(menMax > 0 && { men, menMax }),
      mine: side === me && team !== 'L3',
      ...(team && { team }),
      general: soldiers ? general : null,
      ...(soldiers && { look: { quality: GRADES[number % 4], weaponQuality: GRADES[(number + 1) % 4] } }),
    };
  }

  return {
    sim,
    step,
    toUnit,
    toB: ({ id, side, kind, x, y, w, hp, hpMax, team }) => ({
      id,
      side,
      kind,
      level: 2,
      pos: [x, y],
      w,
      hp,
      hpMax,
      ...(team && { team }),
    }),
  };
}
