/** Leaks, fires, smoke, and the bubbles over a ship that goes down. */

import { isWounded } from './fleet.ts';
import { afloat, type ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

const SPRAY = { col: 0xd8f0ff, speed: 0.8, up: 1.2, life: 0.5, size: 0.12 };
const BUBBLES = { col: 0xd8f0ff, speed: 1.6, up: 2.2, life: 0.7, size: 0.18 };
const FLAMES = { speed: 0.5, up: 2.4, life: 0.6, size: 0.24 };

export function suffer(n: NavalState, _t: number, dt: number): void {
  const { ctx } = n;
  const [vfx, low] = [ctx.vfx(), ctx.low()];
  const chance = (share: number) => ctx.rnd() < share;
  /** So many times a second, on the low tier less often. */
  const happens = (often: number, seldom = often) => chance(dt * (low ? seldom : often));
  const within = (reach: number) => (ctx.rnd() - 0.5) * reach;
  /** A point of a ship, by its own axes: to port and ahead. */
  const on = ({ pos, yaw }: ShipState, port: number, ahead: number, y: number) => ({
    x: pos.x + port * Math.cos(yaw) + ahead * Math.sin(yaw),
    y,
    z: pos.z - port * Math.sin(yaw) + ahead * Math.cos(yaw),
  });

  function hurt(ship: ShipState): void {
    const { len, beam, deck } = ship.look;
    if (ship.leak && happens(5, 2))
      vfx.burst(on(ship, (chance(0.5) ? 0.9 : -0.9) * beam, within(0.5 * len), 0.15), 2, SPRAY);
    if (isWounded(ship) && happens(3, 1.5)) ctx.smoke(on(ship, 0, within(0.4 * len), 1.2), 1, 0x2e2824);
    if (ship.burning && happens(9, 4)) {
      const fire = on(ship, 0, within(0.6 * len), deck + 0.2);
      vfx.burst(fire, 3, { ...FLAMES, col: chance(0.5) ? 0xff7a20 : 0xffc040 });
      if (chance(0.35)) ctx.smoke({ ...fire, y: fire.y + 0.8 }, 1, 0x2a2420, 1.1);
    }
    if (ship.burning && n.winner && happens(2)) ctx.smoke(on(ship, 0, 0, deck + 1.2), 1, 0x2a2420, 1.2);
  }

  function drown(ship: ShipState): void {
    if (!happens(10, 4)) return;
    const { len } = ship.look;
    const at = on(ship, within(0.3 * len), within(0.6 * len), 0.05);
    vfx.burst(at, 2, BUBBLES);
    if (chance(0.3)) ctx.smoke({ ...at, y: 0.6 }, 1, 0x3a3430);
  }

  for (const ship of n.ships.values())
    if (afloat(ship)) hurt(ship);
    else if (ship.visible) drown(ship);
}
