/** Masts that fall. */

import type { ShipLook } from './looks.ts';
import type { ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Seconds until its top is in the water, and how far from the ship that is. */
const [SPLASH, AWAY] = [1.2, 2];

/** The one that falls, of those that the tier shows; −1 if it shows none. */
export function tallestMast({ masts }: ShipLook): number {
  const tallest = Math.max(...masts.map(({ h }) => h));
  return masts.findIndex(({ h }) => h === tallest);
}

/** The tallest one goes; a ship loses only one. */
export function dropMast({ ctx }: NavalState, ship: ShipState): void {
  const { look, pos } = ship;
  if (ship.fallenAt !== null) return;
  const now = ctx.now();
  ship.fallenAt = now;
  const mast = tallestMast(look);
  if (mast < 0) return;
  ctx.fx().debris(pos.clone().setY(look.deck + 1.2), 10, now);
  // The first mast falls to port, the next to starboard.
  const side = mast % 2 === 0 ? AWAY : -AWAY;
  ctx.later(
    now + SPLASH,
    () => {
      const at = { x: pos.x + Math.cos(ship.yaw) * side, y: 0.1, z: pos.z - Math.sin(ship.yaw) * side };
      ctx.vfx().burst(at, 12, { col: 0xe0f4ff, speed: 1.4, up: 4, life: 0.8, size: 0.2 });
    },
    0.5,
  );
}
