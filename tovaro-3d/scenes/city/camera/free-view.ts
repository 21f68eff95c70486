/** Directions that nobody has chosen are turned to where one sees something. */

import type { Vector3 } from 'three';
import { page } from '../../../services/page.ts';
import type { CityContext } from '../context.ts';
import { clearView } from './obstacles.ts';
import { setView } from './state.ts';

/** How long after an entry, a reset or a walk the view may turn by itself. */
export const AUTO_YAW_MS = 3000;

/** The first picture looks into the town, along a free line of sight. */
export function lookIntoTown(ctx: CityContext, at: Vector3): void {
  const { cam } = ctx;
  if (cam.aimed) return;
  cam.autoYawUntil = performance.now() + AUTO_YAW_MS;
  if (!ctx.pets.has('__me') || !cam.follow || cam.touched || page.__quilNoEntryYaw) return;
  const { width, height } = ctx.data.city;
  const [dx, dz] = [width / 2 - at.x, height / 2 - at.z];
  const length = Math.hypot(dx, dz);
  if (length <= 12) return;
  const inward = Math.atan2(-dx, -dz);
  /** How much of a direction leads to the middle of the town. */
  const share = (yaw: number) => (-Math.sin(yaw) * dx - Math.cos(yaw) * dz) / length;
  if (share(cam.yaw) >= 0.35) return;
  const tries = Array.from({ length: 9 }, (_, k) => [inward + 0.3 * k, inward - 0.3 * k]).flat();
  const free = tries.find((yaw) => share(yaw) > 0.3 && clearView(ctx, at, yaw, cam.pitch, cam.dist));
  setView(cam, { yaw: free ?? inward });
}

/** Turns the default view away from a house that stands in it. */
export function turnToFreeView(ctx: CityContext, handsOn: boolean): void {
  const { cam, target } = ctx;
  if (ctx.tick % 6 !== 0 || performance.now() >= cam.autoYawUntil || cam.touched || handsOn || ctx.overview) return;
  const { yaw, pitch, dist } = cam.goal ?? cam;
  if (clearView(ctx, target, yaw, pitch, dist)) return;
  for (let k = 1; k <= 10; k++)
    for (const side of [yaw + 0.314 * k, yaw - 0.314 * k])
      if (clearView(ctx, target, side, pitch, dist)) {
        cam.goal = { yaw: side, pitch, dist };
        return;
      }
}
