/** The pet's way along the lane and to its stall. */

import { turnTowards } from '../../core/motion.ts';
import type { StageFrame } from '../stage/stage.ts';
import type { MarketContext } from './context.ts';
import { showGoods } from './focus.ts';

/** How often goods are chosen anew while the pet walks past them. */
const REFRESH_S = 0.3;

export function walk(ctx: MarketContext, { t, dt }: StageFrame): void {
  const { stage, pet, target, focus, heading } = ctx;
  const { position, rotation } = pet.group;
  const [dx, dz] = [target.x - position.x, target.z - position.z];
  const distance = Math.hypot(dx, dz);
  const was = ctx.walking;
  const walking = distance > 0.03;
  ctx.walking = walking;
  if (walking) {
    const step = Math.min(distance, Math.max(2.4, 1.6 * distance) * dt) / distance;
    position.x += dx * step;
    position.z += dz * step;
    rotation.y = turnTowards(rotation.y, Math.atan2(dx, dz), Math.min(1, 10 * dt));
  } else if (focus) rotation.y = turnTowards(rotation.y, heading, Math.min(1, 8 * dt));
  position.y = walking && !stage.low ? 0.06 * Math.abs(Math.sin((1000 * t) / 110)) : 0;
  pet.kit.animate(pet.parts, t, dt, walking ? 1 : 0);
  ctx.goodsAge += dt;
  if (walking) stage.poke();
  if ((walking && ctx.goodsAge > REFRESH_S) || (was && !walking)) showGoods(ctx);
}
