/** Arrows, bolts, stones and balls: from whoever shoots to whom or what they hit. */

import { Vector3 } from 'three';
import { turnTowards } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import { cineShot, shakeCam } from '../camera/camera.ts';
import { cellPos } from '../grid.ts';
import type { Muzzle } from '../naval/api.ts';
import { liftU, posOf, unitWorld } from '../places.ts';
import type { WarShot } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { fling } from './losses.ts';
import { sfx } from './sound.ts';

const BY_SQUADS = { catapult: 'stone', cannon: 'cannon', tower_cart: 'bolt' };

/** What a shooter shoots with, unless the shot tells it. */
export function missileOf({ units, builds }: BattleState, { kind, from }: WarShot): string {
  // Flames are added to arrows by whoever shows sieges.
  if (kind) return kind.startsWith('fire') ? 'arrow' : kind;
  const u = units.get(from);
  if (u) return lookup(BY_SQUADS, u.kind, 'arrow');
  return builds.get(from)?.kind === 'battery' || !builds.has(from) ? 'cannon' : 'bolt';
}

/** A shot on its way: who or what it comes from and goes to. */
interface Flight {
  u: SquadState | undefined;
  b: BuildingState | undefined;
  from: Vector3;
  to: Vector3;
  hit: boolean;
  /** The squad or building it is meant for, and how high that is. */
  foe: SquadState | undefined;
  work: BuildingState | undefined;
  high: number;
}

const TOPS = { arrow_tower: 3.2, gate: 2.6 };
/** How far a miss goes astray. */
const ASTRAY = 4;
/** How high the archers of a tower on wheels hold their bows. */
const TOWER_BOWS = 2.4;
/** The share of the way to its target that a shooting squad turns at once. */
const TURN = 0.6;

const raised = (at: Vector3, by: number) => new Vector3(at.x, at.y + by, at.z);

function aim(s: BattleState, { from, to, hit }: WarShot): Flight | null {
  const [u, b] = [s.units.get(from), s.builds.get(from)];
  const start = u ? unitWorld(s, u).clone() : b?.pos.clone();
  const end = typeof to === 'string' ? posOf(s, to) : cellPos(s.grid, ...to);
  if (!start || !end) return null;
  if (u) start.y = liftU(s, u);
  else if (b!.kind === 'wall' || b!.kind === 'gate') start.y = 2;
  if (!hit) end.add({ x: ASTRAY * (s.rnd() - 0.5), y: 0, z: ASTRAY * (s.rnd() - 0.5) });
  const [foe, work] = typeof to === 'string' ? [s.units.get(to), s.builds.get(to)] : [];
  const high = work ? lookup(TOPS, work.kind, 1.4) : 0.4 + (foe ? 1.4 * liftU(s, foe) : 0);
  return { u, b, from: start, to: end, hit, foe, work, high };
}

/** Lets a shot leave now. */
export function fire(s: BattleState, shot: WarShot): void {
  const { from, to, hit } = shot;
  const kind = missileOf(s, shot);
  if (kind === 'cannon' && typeof to === 'string' && s.naval?.shipLocal(from)) {
    shipGun(s, from, to, hit, undefined, shot);
    return;
  }
  const flight = aim(s, shot);
  if (!flight) return;
  const { u, b } = flight;
  const way = Math.atan2(flight.to.x - flight.from.x, flight.to.z - flight.from.z);
  for (const shooter of [u, b]) if (shooter) shooter.fireAt = s.clock.now;
  if (u) u.yaw = turnTowards(u.yaw, way, TURN);
  if (kind === 'arrow') arrows(s, flight);
  else if (kind === 'bolt') bolts(s, flight);
  else if (kind === 'stone') stone(s, flight);
  else ball(s, flight, way);
}

function arrows(s: BattleState, flight: Flight): void {
  const { u, from, to, work, high } = flight;
  const archers = u ? Math.max(3, u.soldiers.filter(({ slot }) => slot >= 0).length) : 4;
  const start = u && from.y > 0 ? raised(from, 1.2) : from;
  const end = raised(to, 0.6 * high);
  const look = { spread: work ? 0.8 : 1.1, stick: !work && s.grid.terrain !== 'sea', onHit: () => pricked(s, flight) };
  s.fx.volley(start, end, archers, s.clock.now, look);
  sfx(s, 'war_bow', from, 0.8);
  s.clock.later(s.clock.now + 0.45, () => sfx(s, 'war_arrows', to, 0.8), 0.5);
}

function bolts(s: BattleState, flight: Flight): void {
  const { u, b, from, to, work, high } = flight;
  const top = from.clone().setY(u ? from.y + TOWER_BOWS : b?.kind === 'arrow_tower' ? 3.6 : 2);
  s.fx.hitFlash({ x: top.x + 0.6 * Math.sign(to.x - top.x), y: top.y + 0.2, z: top.z }, 0.3, s.clock.now);
  const look = { spread: 0.7, h: 1.5, stick: !work && s.grid.terrain !== 'sea', onHit: () => pricked(s, flight) };
  s.fx.volley(top, raised(to, 0.6 * high), 4, s.clock.now, look);
  sfx(s, 'war_bow', top, 0.6);
}

/** The first arrow of a volley lands. */
function pricked(s: BattleState, { hit, to, work, high }: Flight): void {
  if (!hit) return;
  const at = raised(to, 0.6 * high + 0.3);
  s.fx.hitFlash(at, 0.35, s.clock.now);
  s.vfx.burst(at, 4, { col: 0xfff0c8, speed: 3, size: 0.05, life: 0.25 });
  if (work) s.fx.sparks(at, 4, s.clock.now);
  sfx(s, 'war_arrow_hit', at, 0.75);
}

/** Seconds in which the arm of a catapult comes up. */
const THROW = 0.22;

function stone(s: BattleState, flight: Flight): void {
  const { from, to, work, high, hit } = flight;
  const land = () => {
    const at = struck(flight);
    // What it breaks off a building is the land's own affair.
    if (work) s.fx.hitFlash(at, 0.8, s.clock.now);
    else s.fx.rockHit(at, s.clock.now);
    sfx(s, 'war_rock', at);
    if (!work) shakeCam(s, 0.08);
    s.land.stoneHit(to.clone(), work ?? null, hit);
    scatter(s, flight);
  };
  s.fx.stone(from.clone().setY(2.8), raised(to, 0.75 * high), s.clock.now, land, THROW);
  sfx(s, 'war_catapult', from, 0.9);
}

function ball(s: BattleState, flight: Flight, way: number): void {
  const { u, from, to, work, high } = flight;
  const muzzle = { x: from.x + 1.05 * Math.sin(way), y: u ? 0.82 : 1.7, z: from.z + 1.05 * Math.cos(way) };
  const land = () => {
    const at = struck(flight);
    if (!work) at.y = 0.3;
    s.fx.explode(at, s.clock.now, work ? 0.8 : 1);
    sfx(s, 'war_explode', at);
    shakeCam(s, 0.1);
    scatter(s, flight);
  };
  s.fx.muzzle(muzzle, way, s.clock.now, u ? 1 : 1.2);
  s.fx.ball(new Vector3().copy(muzzle), raised(to, 0.6 * high), s.clock.now, land);
  sfx(s, 'war_cannon', from);
  shakeCam(s, 0.05);
}

/** Where something heavy comes down; walls shake. */
function struck({ to, high, work }: Flight): Vector3 {
  if (work) work.shake = 0.35;
  return to.clone().setY(Math.max(0.3, 0.7 * high));
}

/** Whoever stands in the way of something heavy flies on with it. */
function scatter(s: BattleState, { foe, hit, from, to }: Flight): void {
  if (foe && hit) fling(s, foe, s.clock.now, 1, new Vector3(to.x - from.x, 0, to.z - from.z).normalize());
}

/** One ball from a ship to another, from the given gun port or the one that faces the target best. */
export function shipGun(
  s: BattleState,
  from: string,
  to: string,
  hit: boolean,
  port?: Muzzle,
  { part, gun: number }: Partial<WarShot> = {},
): void {
  const { naval, clock, fx } = s;
  const target = naval?.shipLocal(to);
  if (!naval || !target) return;
  const [gun = port] = port ? [] : naval.guns(from, target, 1, clock.now, number);
  const end = naval.aimPoint(to, hit, part)?.clone();
  if (!gun || !end) return;
  const { p, yaw, heavy } = gun;
  cineShot(s, from, to);
  fx.muzzle(p, yaw, clock.now, heavy ? 1.5 : 1.1);
  const smoke = { x: p.x + 0.4 * Math.sin(yaw), y: p.y, z: p.z + 0.4 * Math.cos(yaw) };
  s.land.smoke(smoke, 1, 0xf2f0ea, 0.9);
  const land = () => {
    s.naval?.impact(to, end, hit, clock.now);
    if (!hit) return;
    sfx(s, 'war_explode', end, 0.7);
    shakeCam(s, 0.04);
  };
  fx.ball(p, end, clock.now, land, 0, heavy ? 2.6 : 2.2);
  sfx(s, 'war_cannon', p);
}
