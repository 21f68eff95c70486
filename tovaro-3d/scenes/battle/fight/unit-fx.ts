/** What lasts as long as squads do something: dust, sparks, hammering, smoke. */

import { Vector3 } from 'three';
import { squadSpec } from '../../../art/war/batches/squads.ts';
import { type Mount, shoots } from '../../../art/war/troops/kinds.ts';
import type { Sound } from '../../../model/sounds.ts';
import { shakeCam } from '../camera/camera.ts';
import { CELL, cheb, chebTo } from '../grid.ts';
import { every, liftU, onField, posOf, unitWorld } from '../places.ts';
import type { Cell } from '../records.ts';
import type { SquadState } from '../squad.ts';
import { walks } from '../squads/poses.ts';
import type { BattleState } from '../state.ts';
import { fling } from './losses.ts';
import { sfx } from './sound.ts';

const [here, there, way] = [new Vector3(), new Vector3(), new Vector3()];

export function unitFx(s: BattleState, t: number, dt: number): void {
  for (const u of s.units.values()) {
    // Wrecks go on smoking.
    if (!onField(u) && !(u.engine && u.placed)) continue;
    unitWorld(s, u, here).setY(liftU(s, u));
    if (u.state === 'stunned' && every(s, `${u.id} st`, t, 0.5)) s.fx.sparks(above(here, 2.2), 4, t, 0xffe060);
    if (u.machine) engine(s, u, t, dt);
    else if (u.state === 'fight' && posOf(s, u.target, there)) fight(s, u, t);
    else if (u.troop === 'engineer') repair(s, u, t);
    if (s.fx.lv > 0 && !u.dead && walks(u, t)) trail(s, u, t);
  }
}

const above = (at: Vector3, by: number) => new Vector3(at.x, at.y + by, at.z);
const jitter = (s: BattleState, by: number) => (s.rnd() - 0.5) * by;
/** A point on the way to the target. */
const between = (share: number, high: number) =>
  new Vector3().lerpVectors(here, there, share).setY(here.y + (there.y - here.y) * share + high);

/** In cells: whom the player sends further has still to get there. */
const FAR = 2;

/** Whether it has still to get to its target. Its place is in `here`, its target's in `there`. */
function isComing(s: BattleState, { ordered, cur, target, told }: SquadState): boolean {
  if (!ordered) return false;
  const at: Cell = [cur.x, cur.y];
  // Where the server lets it fight, it does: the foe may have stepped aside, or stand behind a wall.
  if (told.state === 'fight' && told.target === target && told.pos && cheb(at, told.pos) < 1) return false;
  const wall = s.builds.get(target ?? '');
  return (wall ? chebTo(at, wall) : here.distanceTo(there) / CELL) > FAR;
}

/** Its place is in `here`, its target's in `there`. */
function fight(s: BattleState, u: SquadState, t: number): void {
  const foe = s.units.get(u.target ?? '');
  if (isComing(s, u)) return;
  // Buildings stand on the ground that squads climb from.
  if (foe) there.setY(liftU(s, foe));
  if (u.troop === 'engineer' && !foe) {
    if (!every(s, `${u.id} hm`, t, 0.45)) return;
    const at = between(0.7, 0.9 + 0.6 * s.rnd());
    s.fx.sparks(at, 5, t, 0xffe0a0);
    s.fx.debris(at, 3, t, 1, 0x9a8a70);
    sfx(s, 'war_hammer', at, 0.6);
  } else if (u.on === 'elephant') {
    if (!every(s, `${u.id} st`, t, 1.3)) return;
    const at = between(0.5, 0);
    s.fx.shockwave(at, 1.6, t);
    s.fx.dust(at, 8, t, 2.2);
    shakeCam(s, 0.12);
    sfx(s, 'war_stomp', at, 0.9);
    if (foe) fling(s, foe, t, 1, way.subVectors(there, here).setY(0).normalize());
  } else if (every(s, `${u.id} cl`, t, 0.6)) clash(s, u);
}

/** Blades flash along the front rank, and where they meet it sparks. */
function clash(s: BattleState, u: SquadState): void {
  const { cols, gap } = squadSpec(u.troop, s.low);
  const rides = u.on !== 'foot';
  const col = u.troop === 'engineer' ? 0xffe0a0 : rides ? 0xfff0c8 : 0xe8f4ff;
  const [sin, cos] = [Math.sin(u.yaw), Math.cos(u.yaw)];
  for (const delay of shoots(u.troop) ? [] : [0.1 * s.rnd(), 0.12 + 0.1 * s.rnd()]) {
    const aside = (Math.floor(s.rnd() * cols) - (cols - 1) / 2) * gap;
    const at = {
      x: here.x + 0.8 * sin + aside * cos,
      y: here.y + (rides ? 1.9 : 0.75),
      z: here.z + 0.8 * cos - aside * sin,
    };
    const rot = (s.rnd() < 0.5 ? -1 : 1) * (0.5 + 0.6 * s.rnd());
    s.vfx.slash(at, rides ? 2 : 1.3, { col, rot, life: 0.2, delay });
  }
  const at = between(0.5, 0.6).add({ x: jitter(s, 1.6), y: 0, z: jitter(s, 1.6) });
  s.vfx.burst(at, 8, { col: 0xffe6a8, speed: 5 });
  s.vfx.flash(at, 0.9, { col: 0xfff2c8 });
  if (s.rnd() < 0.35) s.vfx.slash(at, 1.3);
  sfx(s, s.rnd() < 0.5 ? 'war_clash' : 'war_block', at, 0.7);
}

const REACH = 2.5;

/** Engineers mend the engine next to them. */
function repair(s: BattleState, u: SquadState, t: number): void {
  for (const one of s.units.values()) {
    if (one.side !== u.side || one.repairUntil <= t || one.cur.distanceTo(u.cur) > REACH) continue;
    if (!every(s, `${u.id} rq`, t, 1.1)) return;
    const at = unitWorld(s, one).setY(1);
    s.fx.sparks(at, 4, t, 0xffd060);
    sfx(s, 'war_hammer', at, 0.4);
    return;
  }
}

function engine(s: BattleState, u: SquadState, t: number, _dt: number): void {
  const { fx, land } = s;
  const look = u.engine?.look;
  if (fx.lv > 0 && look && look !== 'ok') {
    const broken = look === 'broken';
    if (every(s, `${u.id} sm`, t, (broken ? 0.35 : 0.6) / fx.lv)) {
      const at = new Vector3(here.x + jitter(s, 0.6), broken ? 0.6 : 1.4, here.z + jitter(s, 0.6));
      land.smoke(at, 1, broken ? 0x2e2a26 : 0x6a625a, broken ? 1.1 : 0.8);
    }
  }
  if (u.dead) return;
  if (t < u.repairUntil && every(s, `${u.id} rp`, t, 0.3)) {
    const at = new Vector3(here.x + jitter(s, 1.2), 0.8, here.z + jitter(s, 1.2));
    fx.sparks(at, 10, t);
    fx.hitFlash(at, 0.18, t);
    sfx(s, 'war_hammer', at, 0.6);
  }
}

interface Dust {
  /** Seconds from one cloud to the next, and from one sound to the next. */
  each: number;
  steps: number;
  puffs: number;
  /** So far behind the middle. */
  back: number;
  colour?: number;
  sound: Sound;
  volume: number;
}

const WHEELS: Dust = { each: 0.3, puffs: 1, back: 0, colour: 0xc8b898, sound: 'war_cart', volume: 0.5, steps: 1.2 };
const HOOVES: Readonly<Record<Mount, Dust | null>> = {
  foot: null,
  horse: { each: 0.18, puffs: 2, back: 1.1, sound: 'war_hooves', volume: 0.7, steps: 0.7 },
  elephant: { each: 0.4, puffs: 2, back: 0, sound: 'war_stomp', volume: 0.5, steps: 1.1 },
};

/** Behind hooves and wheels. */
function trail(s: BattleState, u: SquadState, t: number): void {
  const dust = u.machine ? WHEELS : HOOVES[u.on];
  if (!dust || !every(s, `${u.id} du`, t, dust.each / s.fx.lv)) return;
  const at = { x: here.x - dust.back * Math.sin(u.yaw), y: here.y, z: here.z - dust.back * Math.cos(u.yaw) };
  s.fx.dust(at, dust.puffs, t, 1, dust.colour);
  if (every(s, `${u.id} hf`, t, dust.steps)) sfx(s, dust.sound, here, dust.volume);
}
