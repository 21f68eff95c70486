/** What belongs to the selected squad and to orders by hand: reach, targets, who counters whom, and arrows on the way. */

import { Vector3 } from 'three';
import { set } from '../../../core/set.ts';
import { beats, STRENGTHS } from '../counters.ts';
import { CELL, cheb, chebTo, rounded } from '../grid.ts';
import type { MoveMark } from '../hands/hands.ts';
import { liftOf, onField, posOf, unitWorld } from '../places.ts';
import type { Cell } from '../records.ts';
import { abilities } from '../rules.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { isNear, onCell, put } from './marks.ts';

const GOLD = 0xffe060;
const REACH = 0x6ae05a;
const GOOD = 0x3ad04a;
const RED = 0xe82a1a;
/** Seconds after which nobody waits for a squad that runs after its target. */
const CHASE_S = 25;

const fights = ({ state }: SquadState) => state === 'fight' || state === 'shoot';

/**
 * From afar it shows through whoever stands in it; from near it would run through them like a hoop. On a wall it is
 * narrower.
 */
function ring(s: BattleState, at: Vector3, size: number, colour: number, narrow = 1): void {
  const { rings, highRings } = s.overlays.marks;
  const near = isNear(s, at);
  const r = near ? 1.5 * size : size;
  put(near ? rings : highRings, at, [narrow * r, 1, r], colour);
}

/** The square of cells that a squad hits from where it stands. */
function rangeBox({ overlays }: BattleState, at: Vector3, range: number): void {
  const half = (range + 0.5) * CELL;
  for (const side of [-1, 1]) {
    put(overlays.marks.strips, new Vector3(at.x + side * half, 0.07, at.z), [0.16, 1, 2 * half], GOLD);
    put(overlays.marks.strips, new Vector3(at.x, 0.07, at.z + side * half), [2 * half, 1, 0.16], GOLD);
  }
}

/** Green over those that the squad has the better of, red over those that have the better of it. */
function compare(s: BattleState, own: SquadState, kind: string, at: Vector3, high: number, t: number): void {
  const table = s.battle?.counters ?? STRENGTHS;
  const bad = beats(kind, own.kind, table);
  if (isNear(s, at) || (!bad && !beats(own.kind, kind, table))) return;
  at.y = high + 0.1 * Math.sin(4 * t + at.x);
  put(s.overlays.marks.arrows, at, 1, bad ? RED : GOOD);
}

export function drawSelected(s: BattleState, t: number): void {
  const { hands, units, builds, overlays } = s;
  const u = units.get(hands.selected ?? '');
  if (!u || u.dead || u.gone) return;
  const { arrows, tiles } = overlays.marks;
  const at = unitWorld(s, u).clone();
  const { range } = abilities(u);
  if (range >= 2) rangeBox(s, at, range);
  const lift = u.machine ? 0 : liftOf(s, u.cur.x, u.cur.y);
  ring(s, at.clone().setY(lift + 0.08), 1, GOLD, lift > 0 ? 0.55 : 1);
  const high = lift + (u.machine ? 4.2 : 3.3) + 0.12 * Math.sin(4 * t);
  if (!isNear(s, at)) put(arrows, at.clone().setY(high), 0.8, GOLD);
  for (const cell of hands.reach) {
    const [x, y] = cell.split(',').map(Number) as [number, number];
    put(tiles, onCell(s, x, y, 0.05), 1, REACH);
  }
  for (const id of hands.targets) {
    const there = posOf(s, id);
    if (!there) continue;
    const size = builds.has(id) ? 1.5 : 1;
    ring(s, there.clone().setY(0.09), size, RED);
    ring(s, there.clone().setY(0.1), 0.3 * size, RED);
  }
  for (const foe of units.values())
    if (foe.side !== u.side && onField(foe))
      compare(s, u, foe.kind, unitWorld(s, foe).clone(), foe.machine ? 4.6 : 3.4, t);
  for (const b of builds.values())
    if (b.side !== u.side && b.look !== 'broken')
      compare(s, u, b.kind, b.pos.clone(), b.kind === 'arrow_tower' ? 6 : 4, t);
  const target = fights(u) && !(hands.mark?.chase && hands.mark.uid === u.id) ? posOf(s, u.target) : null;
  if (target) arrowsTo(s, at, target, { gap: 1.1, from: 1 + ((1.2 * t) % 1.1), short: 0.8, size: 0.8, colour: RED });
}

interface Line {
  gap: number;
  from: number;
  /** How far before the end they stop. */
  short: number;
  size: number;
  colour: number;
}

function arrowsTo(s: BattleState, a: Vector3, b: Vector3, { gap, from, short, size, colour }: Line): void {
  const [dx, dz] = [b.x - a.x, b.z - a.z];
  const length = Math.hypot(dx, dz);
  const yaw = Math.atan2(dx, dz);
  for (let d = from; d < length - short; d += gap) {
    const at = new Vector3(a.x + (dx * d) / length, 0.12, a.z + (dz * d) / length);
    put(s.overlays.marks.chevrons, at, size, colour, yaw);
  }
}

/** Whether the squad still runs after its target; once it is there, the mark stays for another step. */
function chases(s: BattleState, mark: MoveMark, t: number): boolean {
  const { units, builds, hands } = s;
  const u = units.get(mark.uid);
  const foe = units.get(mark.attack ?? '');
  const building = builds.get(mark.attack ?? '');
  const there = foe ? onField(foe) : building !== undefined && building.look !== 'broken';
  if (!u || u.dead || u.gone || !there || t - mark.t > CHASE_S) {
    hands.mark = null;
    return false;
  }
  const own: Cell = rounded(u.cur);
  const away = foe ? cheb(own, rounded(foe.cur)) : chebTo(own, building!);
  if (away > abilities(u).range && !(fights(u) && u.target === mark.attack)) return true;
  set(mark, { chase: false, t });
  return false;
}

export function drawOrders(s: BattleState, t: number): void {
  const { units, hands, overlays } = s;
  const { arrows } = overlays.marks;
  if (hands.mark?.chase) chases(s, hands.mark, t);
  const { mark } = hands;
  if (mark) {
    const u = units.get(mark.uid);
    const goal = mark.attack ? posOf(s, mark.attack) : onCell(s, ...mark.cell, 0);
    const colour = mark.attack ? RED : GOLD;
    if (u && !u.dead && goal && (mark.chase || t - mark.t < s.stepMs / 1000))
      arrowsTo(s, unitWorld(s, u).clone(), goal, {
        gap: 0.9,
        from: 1.1 + ((1.6 * t) % 0.9),
        short: 0.9,
        size: 1,
        colour,
      });
    if (goal) ring(s, goal.clone().setY(0.1), 0.8 * (1 + 0.08 * Math.sin(8 * t)), colour);
  }
  for (const u of units.values()) {
    const { goal, stance, cur } = u;
    if (!u.mine || !onField(u) || stance !== 'move' || !goal) continue;
    if (Math.hypot(goal[0] - cur.x, goal[1] - cur.y) <= 0.4) continue;
    ring(s, onCell(s, ...goal, 0.09), 0.7, GOLD);
    put(arrows, onCell(s, ...goal, 1.3 + 0.1 * Math.sin(4 * t)), 0.55, GOLD);
  }
}
