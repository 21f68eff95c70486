/** Which guns shoot, where their balls come down, and what that looks like. */

import { Vector3 } from 'three';
import { shortAngle, wrap } from '../../../core/motion.ts';
import { fewer } from '../context.ts';
import type { Muzzle } from './api.ts';
import type { Gun } from './looks.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Seconds for which a ship keeps its broadside to a target. */
const AIMS = 4;
/** A gun bears on a target from this cosine on. */
const BEARS = 0.2;

/** Ships whose heading the server does not tell turn their nearer side to the target. */
function presentSide(ship: ShipState, way: Vector3, t: number): void {
  if (ship.d.heading !== undefined) return;
  const yaw = Math.atan2(way.x, way.z);
  const [left, right] = [shortAngle(yaw + Math.PI / 2), shortAngle(yaw - Math.PI / 2)];
  const far = (side: number) => Math.abs(shortAngle(side - ship.yaw));
  ship.aim = far(left) < far(right) ? left : right;
  ship.aimUntil = t + AIMS;
}

/** Those that face it best come first. Bow guns always bear; without any other, all do. */
function bearing({ look, matrix }: ShipState, way: Vector3): readonly Gun[] {
  const ahead = new Vector3();
  const facing = look.guns
    .map((gun) => ({ gun, dot: ahead.copy(gun.dir).transformDirection(matrix).dot(way) }))
    .filter(({ gun, dot }) => dot > BEARS || gun.heavy)
    .sort((a, b) => b.dot - a.dot);
  return facing.length > 0 ? facing.map(({ gun }) => gun) : look.guns;
}

/**
 * The gun ports that bear on a target, at most `count`; with 0 the ship only turns its side. Guns that fire one by one
 * tell their number, so that each ball has a port of its own.
 */
export function guns(n: NavalState, id: string, target: Vector3, count: number, t: number, number = 0): Muzzle[] {
  const ship = n.ships.get(id);
  if (!ship || !afloat(ship)) return [];
  if (count > 0) ship.firedAt = t;
  const way = target.clone().sub(ship.pos).setY(0).normalize();
  presentSide(ship, way, t);
  const able = bearing(ship, way);
  const fire = Math.min(count, able.length);
  return Array.from({ length: fire }, (_, i) => {
    const { p, heavy } = able[wrap(Math.floor((i * able.length) / fire + number), able.length)]!;
    const at = p.clone().applyMatrix4(ship.matrix);
    return { p: at, yaw: Math.atan2(target.x - at.x, target.z - at.z), heavy };
  });
}

/** A point by a ship's own axes: ahead, to port, and up from the water. */
export const beside = ({ pos, yaw }: ShipState, ahead: number, port: number, y: number): Vector3 =>
  new Vector3(
    pos.x + ahead * Math.sin(yaw) + port * Math.cos(yaw),
    y,
    pos.z + ahead * Math.cos(yaw) - port * Math.sin(yaw),
  );

/** Where a ball comes down: on the part it was meant for, or in the water beside the ship. */
export function aimPoint({ ctx, ships }: NavalState, id: string, hit: boolean, part?: string): Vector3 | null {
  const ship = ships.get(id);
  if (!ship) return null;
  const { len, beam, deck } = ship.look;
  const along = 0.7 * (ctx.rnd() - 0.5) * len;
  if (!hit) return beside(ship, along, (ctx.rnd() < 0.5 ? -1 : 1) * (beam + 0.6 + 2.2 * ctx.rnd()), 0);
  if (part === 'rudder') return beside(ship, -0.48 * len, 0, 0.3);
  if (part === 'sail' || part === 'mast') return beside(ship, along / 2, 0, deck + ((0.8 + 1.4 * ctx.rnd()) * len) / 4);
  return beside(ship, along, 0, deck * (0.4 + 0.6 * ctx.rnd()));
}

/** A hull that is hit again and again does not stay white. */
const FLASHES = 0.9;

const SPLINTERS = { col: 0xff8a30, speed: 1.6, up: 1.5, life: 0.5, size: 0.14 };
const COLUMN = { col: 0xeef8ff, speed: 0.9, up: 6.5, life: 0.9, size: 0.22 };

/** A ball lands. */
export function impact(n: NavalState, id: string, at: Vector3, hit: boolean, t: number): void {
  const [fx, vfx] = [n.ctx.fx(), n.ctx.vfx()];
  const ship = n.ships.get(id);
  if (!hit || !ship) {
    vfx.burst({ ...at, y: 0.05 }, fewer(n, 6, 14), COLUMN);
    vfx.ring(at, 1.1, { col: 0xffffff, life: 0.6, alpha: 0.6 });
    return;
  }
  if (t - ship.hitAt > FLASHES) ship.hitAt = t;
  fx.debris(at, fewer(n, 5, 10), t, 0.8);
  vfx.flash(at, 1.8, { col: 0xffb060, life: 0.22 });
  vfx.burst(at, fewer(n, 3, 6), SPLINTERS);
  n.ctx.smoke({ ...at, y: at.y + 0.3 }, 1, 0x3a3430);
}
