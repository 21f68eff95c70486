/** Masts that fall. */

import type { ShipState } from './ship.ts';
import type { NavalState } from './state.ts';

/** Seconds until its top is in the water, and how far from the ship that is. */
const [SPLASH, AWAY] = [1.2, 2];

/** The tallest one goes; a ship loses only one. */
export function dropMast({ ctx }: NavalState, ship: ShipState): void {
  const { look, pos } = ship;
  if (look.masts.length === 0 || ship.fallen) return;
  const tallest = Math.max(...look.masts.map(({ h }) => h));
  const mast = look.masts.findIndex(({ h }) => h === tallest);
  const now = ctx.now();
  ship.fallen = { mast, at: now };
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
