/** Directions that nobody has chosen are turned to where one sees something. */

import type { Vector3 } from 'three';
import { officialYaw } from '../../../art/kit/facing.ts';
import { clamp, shortAngle } from '../../../core/motion.ts';
import { finite, record } from '../../../core/outside.ts';
import type { CityModel } from '../../../model/types.ts';
import { page } from '../../../services/page.ts';
import type { CityContext } from '../context.ts';
import { clearView } from './obstacles.ts';
import { setView } from './state.ts';

/** How long after an entry, a reset or a walk the view may turn by itself. */
export const AUTO_YAW_MS = 3000;

/** What a town is known by. */
const FINE = new Set(['hall', 'temple', 'pagoda', 'school', 'teahouse', 'shop', 'post_office', 'clinic', 'lighthouse']);
/** Fine buildings nearer than this do not fit into the picture, and farther ones are small in it. */
const FITS = 7;
const SMALL = 40;
/** Between these distances from its middle, looking into the town comes to matter more than all else. */
const INSIDE = 25;
const OUTSIDE = 45;
/** A face is finest when it looks a little past the camera. */
const ASLANT = 0.3;
/** How many directions are tried. */
const DIRECTIONS = 24;

/** The fine buildings and city gates that fit into a picture of a place. */
function fineAround({ officials, gates }: CityModel, at: Vector3): { yaw: number; worth: number }[] {
  return [...officials.filter(({ kind }) => FINE.has(kind)), ...gates].flatMap((one) => {
    const { x, y, w, h, facing } = record(one);
    const [dx, dz] = [at.x - finite(x, 0) - finite(w, 1) / 2, at.z - finite(y, 0) - finite(h, 1) / 2];
    const far = Math.hypot(dx, dz);
    if (far < FITS || far > SMALL) return [];
    const yaw = Math.atan2(dx, dz);
    const front = facing === undefined ? 1 : Math.cos(yaw - officialYaw(facing));
    return [{ yaw, worth: (1 - far / SMALL) * (0.7 + 0.3 * front) }];
  });
}

/**
 * The direction that shows the own pet before a fine building, or before the town when it is outside. A pet that has
 * nothing to do turns its face there; of one at work the face or a side is seen.
 */
export function finestYaw(ctx: CityContext, at: Vector3, before: number): number {
  const { city, me } = ctx.data;
  const pet = ctx.pets.get('__me');
  const busy = pet?.entry.moving || me?.pet?.task;
  const [dx, dz] = [city.width / 2 - at.x, city.height / 2 - at.z];
  const away = Math.hypot(dx, dz);
  const inwards = 2 * clamp((away - INSIDE) / (OUTSIDE - INSIDE), 0, 1);
  const fine = fineAround(city, at);
  const worthOf = (yaw: number): number => {
    const inward = (-Math.sin(yaw) * dx - Math.cos(yaw) * dz) / Math.max(1, away);
    const face = pet && busy && !pet.entry.moving ? Math.min(0.5, Math.cos(yaw - pet.group.rotation.y)) : 0;
    const behind = fine.map((one) => one.worth * clamp(1 - Math.abs(shortAngle(one.yaw - yaw)) / 0.4, 0, 1));
    return inwards * inward + 0.8 * face + 1.5 * Math.max(0, ...behind) + 0.1 * Math.cos(yaw - before);
  };
  const { pitch, dist } = ctx.cam.goal ?? ctx.cam;
  const tries = Array.from({ length: DIRECTIONS }, (_, k) => shortAngle(before + (2 * Math.PI * k) / DIRECTIONS))
    .map((yaw) => ({ yaw, worth: worthOf(yaw) }))
    .sort((a, b) => b.worth - a.worth);
  const { yaw } = tries.find((one) => clearView(ctx, at, one.yaw, pitch, dist)) ?? tries[0]!;
  if (pet && !busy) pet.yaw = yaw + ASLANT;
  return yaw;
}

/** The first picture is one to remember, unless somebody has chosen another. */
export function chooseFirstView(ctx: CityContext, at: Vector3): void {
  const { cam } = ctx;
  if (cam.aimed) return;
  cam.autoYawUntil = performance.now() + AUTO_YAW_MS;
  if (!ctx.pets.has('__me') || !cam.follow || cam.touched || page.__quilNoEntryYaw) return;
  setView(cam, { yaw: finestYaw(ctx, at, cam.yaw) });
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
