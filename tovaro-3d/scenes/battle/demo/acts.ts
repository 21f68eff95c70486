/** What the demo's squads and defences do in a step. */

import { lookup } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { beats, STRENGTHS } from '../counters.ts';
import { cheb, rearward } from '../grid.ts';
import type { Cell } from '../records.ts';
import { ruleOf } from '../rules.ts';
import { WALL_ROW } from './armies.ts';
import {
  away,
  blocked,
  byId,
  COLUMNS,
  cellOf,
  covers,
  free,
  inReach,
  isBuilding,
  living,
  type Notes,
  rangeOf,
  type Sim,
  type SimBuilding,
  type SimUnit,
  type Target,
  troops,
  walk,
} from './sim.ts';
import { FIGHTERS } from './tables.ts';

/** Steps between two shots. */
const COOL: Readonly<Record<string, number>> = { cannon: 2, catapult: 1, battery: 2 };
const CLIMB_DAMAGE = 260;
/** Where troops wait for a breach. */
const WAIT_ROW = 6;
/** The rows on which a city's middle and the street behind its wall lie. */
const [MIDDLE, STREET] = [16, WALL_ROW + 1];

/** The order in which neighbouring cells are tried. */
const TOWARDS = [
  [0, 1],
  [1, 1],
  [-1, 1],
  [1, 0],
  [-1, 0],
  [0, -1],
] as const;
const AROUND = [
  [0, 1],
  [0, -1],
  [1, 0],
  [-1, 0],
  [1, 1],
  [-1, 1],
  [1, -1],
  [-1, -1],
] as const;

const factor = (kind: string, target: string) =>
  (beats(kind, target, STRENGTHS) ? 1.5 : 1) * (beats(target, kind, STRENGTHS) ? 0.7 : 1);

function wound(u: SimUnit, damage: number): void {
  u.hp = Math.max(0, u.hp - damage);
  u.men = Math.round((u.menMax * u.hp) / u.hpMax);
  if (u.hp === 0) set(u, { dead: true, state: 'dead', target: null });
}

function strike(b: SimBuilding, damage: number, notes: Notes): void {
  if (damage <= 0 || b.hp <= 0) return;
  b.hp = Math.max(0, b.hp - damage);
  notes.hit.add(b);
}

const rest = (u: SimUnit, target: Target | null = null) => void set(u, { state: 'idle', target: target?.id ?? null });

function candidates(sim: Sim, u: SimUnit): [target: Target, distance: number][] {
  // Behind their wall defenders wait for those who come in.
  const waits = sim.city && u.side === 'b' && !u.hold;
  const squads = sim.units.filter(
    (foe) => foe.side !== u.side && living(foe) && foe.state !== 'rout' && (!waits || foe.y > WALL_ROW),
  );
  const works = sim.builds.filter((b) => b.side !== u.side && b.hp > 0);
  const only = (...kinds: string[]) => works.filter(({ kind }) => kinds.includes(kind));
  const plain = (list: readonly Target[]) => list.map((one): [Target, number] => [one, away(u, one)]);
  if (u.kind === 'ram') {
    const doors = only('gate', 'palisade', 'wall');
    return plain(doors.length > 0 ? doors : works);
  }
  if (u.kind === 'ladder') return plain(only('wall'));
  if (u.kind === 'catapult') return plain(works.length > 0 ? works : squads);
  const extra = u.kind === 'cannon' ? 1 : 2;
  return [...plain(squads), ...works.map((b): [Target, number] => [b, away(u, b) + extra])];
}

/** Attackers make for the city's middle, and through the breach if they are still outside. */
function goalOf(sim: Sim, u: SimUnit, target: Target | undefined): Cell | null {
  const far = !target || isBuilding(target) || away(u, target) > 3;
  const middle: Cell | null = rangeOf(u) <= 1 && far ? [u.x > 3 ? 3 : 4, MIDDLE] : null;
  const outside = u.y < WALL_ROW && (middle || (target && target.y > WALL_ROW));
  if (!outside || (target && inReach(u, target))) return middle;
  const [x] = Array.from({ length: COLUMNS }, (_, column) => column)
    .filter((column) => !blocked(sim, column, WALL_ROW))
    .sort((one, other) => Math.abs(one - u.x) - Math.abs(other - u.x) || one - other);
  return x === undefined ? middle : [x, STREET];
}

function siegeFactor(u: SimUnit, { kind }: SimBuilding): number {
  if (u.kind === 'catapult' || u.kind === 'ram') return 2.2;
  if (u.kind === 'cannon') return 1.3;
  return troops(u) && (kind === 'wall' || kind === 'gate') ? 0 : 0.4;
}

function attack(sim: Sim, u: SimUnit, target: Target, notes: Notes): void {
  u.target = target.id;
  if (u.kind === 'ladder' && isBuilding(target)) {
    set(u, { climb: target, state: 'climb' });
    notes.events.push({ kind: 'ladderUp', id: u.id });
    return;
  }
  if (u.cool > 0) {
    u.cool--;
    u.state = 'idle';
    return;
  }
  u.cool = COOL[u.kind] ?? 0;
  const ranged = rangeOf(u) > 1;
  u.state = ranged ? 'shoot' : 'fight';
  const strength = u.menMax > 0 ? 0.4 + (0.6 * u.men) / u.menMax : 1;
  const favour = u.side === 'b' ? 1 : sim.city ? 1.8 : 1.25;
  const damage = FIGHTERS[u.kind].atk * strength * (0.85 + 0.3 * sim.dice.unit()) * favour * 0.55;
  if (isBuilding(target)) {
    strike(target, damage * siegeFactor(u, target), notes);
    if (target.hp === 0 && target.kind === 'gate') {
      notes.events.push({ kind: 'gateBroken', id: target.id });
      sim.gateFell = sim.n;
    }
  } else wound(target, damage * factor(u.kind, target.kind) * (!ranged && target.kind === 'cannon' ? 2 : 1));
  if (!ranged) return;
  const kind = lookup({ catapult: 'stone', cannon: 'cannon', tower_cart: 'bolt' }, u.kind, 'arrow');
  notes.shots.push({ from: u.id, to: target.id, hit: sim.dice.unit() > 0.12, kind });
}

function approach(sim: Sim, u: SimUnit, target: Target, notes: Notes): void {
  const [range, least] = [rangeOf(u), ruleOf(u.kind).minRange ?? 0];
  const goal = cellOf(target, u.x);
  u.target = target.id;
  const nearer = (x: number, y: number) => {
    const d = cheb([x, y], goal);
    return d < least ? 99 - d : Math.abs(range - d);
  };
  if (walk(sim, u, AROUND, nearer)) {
    u.state = 'move';
    return;
  }
  const hunts = troops(u) && !isBuilding(target);
  const ahead = sim.builds.find((b) => b.side !== u.side && b.hp > 0 && covers(b, u.x, u.y - rearward(u.side)));
  if (hunts && range <= 1 && ahead) {
    u.state = 'fight';
    strike(ahead, 0.25 * FIGHTERS[u.kind].atk, notes);
  } else rest(u, hunts ? target : null);
}

function flee(sim: Sim, u: SimUnit, notes: Notes): void {
  u.target = null;
  u.y += rearward(u.side) * Math.max(1, ruleOf(u.kind).speed);
  if (!sim.city || (u.y >= 0 && u.y < sim.rows)) return;
  set(u, { left: true, dead: true });
  notes.leave.push(u.id);
}

function climb(u: SimUnit, wall: SimBuilding, notes: Notes): void {
  u.state = 'climb';
  strike(wall, CLIMB_DAMAGE, notes);
  if (wall.hp === 0) notes.events.push({ kind: 'wallBreach', id: wall.id });
}

/** Before a breach troops have nothing to do at a wall. */
function wait(sim: Sim, u: SimUnit): void {
  const walks = u.y < WAIT_ROW && free(sim, u.x, u.y + 1);
  if (walks) u.y++;
  set(u, { state: walks ? 'move' : 'idle', target: null });
}

export function act(sim: Sim, u: SimUnit, breached: boolean, notes: Notes): void {
  if (u.state === 'rout') flee(sim, u, notes);
  else if (u.joinAt === sim.n) u.state = 'move';
  else if (u.climb && u.climb.hp > 0) climb(u, u.climb, notes);
  else if (u.side === 'a' && !breached && troops(u) && rangeOf(u) <= 1) wait(sim, u);
  else fight(sim, u, breached, notes);
}

function fight(sim: Sim, u: SimUnit, breached: boolean, notes: Notes): void {
  u.climb = null;
  const [nearest] = candidates(sim, u).sort((one, other) => one[1] - other[1] || byId(one[0], other[0]));
  const target = nearest?.[0];
  const reached = target && inReach(u, target);
  if (u.hold && !reached) {
    rest(u);
    return;
  }
  const goal = sim.city && breached && u.side === 'a' && troops(u) ? goalOf(sim, u, target) : null;
  const nearer = (x: number, y: number) => cheb([x, y], goal!) + 0.01 * Math.abs(x - goal![0]);
  if (goal && walk(sim, u, TOWARDS, nearer, true)) set(u, { state: 'move', target: null });
  else if (!target) rest(u);
  else if (reached) attack(sim, u, target, notes);
  else approach(sim, u, target, notes);
}

/** Towers and batteries shoot by themselves. */
export function defend(sim: Sim, b: SimBuilding, notes: Notes): void {
  const { range, minRange = 0 } = ruleOf(b.kind);
  if (b.hp <= 0 || range <= 0) return;
  if (b.cool > 0) {
    b.cool--;
    return;
  }
  const distance = (u: SimUnit) => away(u, b);
  const [target] = sim.units
    .filter((u) => u.side !== b.side && living(u) && u.state !== 'rout')
    .filter((u) => distance(u) <= range && distance(u) >= minRange)
    .sort((one, other) => distance(one) - distance(other));
  if (!target) return;
  b.cool = COOL[b.kind] ?? 0;
  wound(target, 0.6 * FIGHTERS[b.kind].atk * (0.85 + 0.3 * sim.dice.unit()) * factor(b.kind, target.kind));
  notes.shots.push({ from: b.id, to: target.id, kind: b.kind === 'battery' ? 'cannon' : 'bolt', hit: true });
}
