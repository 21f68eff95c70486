/** Directions that nobody has chosen are turned to where one sees something. */

import type { Vector3 } from 'three';
import { footingAt, standingAt } from '../../../art/env/standing.ts';
import { facingYaw } from '../../../art/kit/facing.ts';
import { clamp, type Spot, shortAngle } from '../../../core/motion.ts';
import { finite, lookup, record, type Unread } from '../../../core/outside.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import type { CityModel, Plot, TileRect } from '../../../model/types.ts';
import type { OwnerRecord } from '../../../records.ts';
import { page } from '../../../services/page.ts';
import { hasLand } from '../chunks/versions.ts';
import { type CityContext, isSeen } from '../context.ts';
import { streetsOf } from '../paths.ts';
import { clearView } from './obstacles.ts';
import { setView } from './state.ts';

/** How long after an entry, a reset or a walk the view may turn by itself. */
export const AUTO_YAW_MS = 3000;

/** What a town is known by, and how much each is worth. */
const FINE: Readonly<Record<string, number>> = {
  hall: 1,
  temple: 1,
  pagoda: 1,
  lighthouse: 1,
  school: 0.6,
  teahouse: 0.6,
  shop: 0.6,
  post_office: 0.6,
  clinic: 0.6,
};
/** Fine buildings nearer than this do not fit into the picture, and farther ones are small in it. */
const FITS = 7;
const SMALL = 40;
/** A home is worth less, shown from nearer, and small before a fine building is. */
const HOME = { worth: 0.6, fits: 3.5, small: 24 };
/** Up to so many tiles before a pet, and so near to the line of sight, a lamp post stands in its face. */
const FACE = { reach: 2, wide: 0.6 };
/** Others hide it from a little farther, but they will go. */
const CROWD = { reach: 3.5, wide: 1, bench: 1 };
/** Between these distances from its middle, looking into the town comes to matter more than all else. */
const INSIDE = 25;
const OUTSIDE = 45;
/** A face is finest when it looks a little past the camera. */
const ASLANT = 0.3;
/** How many directions are tried besides those that show something. */
const DIRECTIONS = 24;

/** Something to look at, and the direction from which it stands behind the pet. */
interface Sight {
  far: number;
  yaw: number;
  worth: number;
}

function sightOf(
  thing: Unread<TileRect & { facing: unknown }>,
  at: Vector3,
  worth: number,
  fits = FITS,
  small = SMALL,
): Sight | null {
  const { x, y, w, h, facing } = thing;
  const [dx, dz] = [at.x - finite(x, 0) - finite(w, 1) / 2, at.z - finite(y, 0) - finite(h, 1) / 2];
  const far = Math.hypot(dx, dz);
  if (worth === 0 || far < fits || far > small) return null;
  const yaw = Math.atan2(dx, dz);
  const front = facing === undefined ? 1 : Math.cos(yaw - facingYaw(facing));
  return { far, yaw, worth: worth * (1 - far / small) * (0.7 + 0.3 * front) };
}

/** What fits into a picture of a place: fine buildings, city gates, and the own home or else the nearest one. */
function sightsAround({ data }: CityContext, at: Vector3): Sight[] {
  const { officials, gates, plots } = data.city;
  const fine = [
    ...officials.map((one) => sightOf(one, at, lookup(FINE, one.kind, 0))),
    ...gates.map((gate) => sightOf(gate, at, 1)),
  ];
  const key = data.me?.pet?.key;
  const isOwn = ({ mine, owner }: Plot) =>
    mine === true || (key !== undefined && record<OwnerRecord>(owner).key === key);
  const homes = plots
    .map((plot) => ({ own: isOwn(plot), sight: sightOf(plot, at, HOME.worth, HOME.fits, HOME.small) }))
    .filter(({ sight }) => sight !== null)
    .sort((a, b) => Number(b.own) - Number(a.own) || a.sight!.far - b.sight!.far);
  return [...fine, homes[0]?.sight].filter((one) => one != null);
}

/** The middle of what stands in a town: it need not lie in the middle of its map. */
export function middleOf({ officials, plots, width, height }: CityModel): Spot {
  const all = [...officials, ...plots];
  if (all.length === 0) return { x: width / 2, z: height / 2 };
  const mean = (of: (one: TileRect) => number) => all.reduce((sum, one) => sum + of(one), 0) / all.length;
  return { x: mean(({ x, w }) => x + w / 2), z: mean(({ y, h }) => y + h / 2) };
}

/** Does nothing hide a pet from a camera there, no lamp post either? */
function isClear(ctx: CityContext, at: Vector3, yaw: number, pitch: number, dist: number): boolean {
  const streets = streetsOf(ctx);
  for (let away = 0.5; away <= FACE.reach; away += 0.5)
    if (standingAt(streets, at.x + away * Math.sin(yaw), at.z + away * Math.cos(yaw), FACE.wide).length > 0)
      return false;
  return clearView(ctx, at, yaw, pitch, dist);
}

/** Whether somebody stands right before the own pet, as seen from there; who works there has a bench as well. */
function isCovered({ data }: CityContext, at: Vector3, yaw: number): boolean {
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return data.others.some(({ pos, task }) => {
    if (task?.kind === 'move') return false;
    const [dx, dz] = [finite(pos.x, 0) + 0.5 - at.x, finite(pos.y, 0) + 0.5 - at.z];
    const [ahead, aside] = [dx * sin + dz * cos, Math.abs(dx * cos - dz * sin)];
    const bench = task && isCrafting(task) ? CROWD.bench : 0;
    return ahead > 0.5 - bench && ahead < CROWD.reach && aside < CROWD.wide + bench;
  });
}

/** Whether a yard begins right before the own pet: its fence and its trees hide the feet. */
const isFenced = (ctx: CityContext, at: Vector3, yaw: number): boolean =>
  footingAt(streetsOf(ctx), Math.floor(at.x + 2 * Math.sin(yaw)), Math.floor(at.z + 2 * Math.cos(yaw))) === 'closed';

/**
 * The direction that shows the own pet before a fine building, or before the town when it is outside. A pet that has
 * nothing to do turns its face there; of one at work the face or a side is seen.
 */
export function finestYaw(ctx: CityContext, at: Vector3, before: number): number {
  const { city, me } = ctx.data;
  const middle = middleOf(city);
  const pet = ctx.pets.get('__me');
  const busy = pet?.entry.moving || me?.pet?.task;
  const [dx, dz] = [middle.x - at.x, middle.z - at.z];
  const away = Math.hypot(dx, dz);
  const inwards = 2 * clamp((away - INSIDE) / (OUTSIDE - INSIDE), 0, 1);
  const sights = sightsAround(ctx, at);
  const worthOf = (yaw: number): number => {
    const inward = (-Math.sin(yaw) * dx - Math.cos(yaw) * dz) / Math.max(1, away);
    const face = pet && busy && !pet.entry.moving ? Math.min(0.5, Math.cos(yaw - pet.group.rotation.y)) : 0;
    const behind = sights.map((one) => one.worth * clamp(1 - Math.abs(shortAngle(one.yaw - yaw)) / 0.4, 0, 1));
    const shown = inwards * inward + 0.8 * face + 1.5 * Math.max(0, ...behind) + 0.1 * Math.cos(yaw - before);
    return shown - (isCovered(ctx, at, yaw) ? 0.5 : 0) - (isFenced(ctx, at, yaw) ? 0.1 : 0);
  };
  const { pitch, dist } = ctx.cam.goal ?? ctx.cam;
  const around = Array.from({ length: DIRECTIONS }, (_, k) => shortAngle(before + (2 * Math.PI * k) / DIRECTIONS));
  const tries = [...sights.map(({ yaw }) => yaw), ...around]
    .map((yaw) => ({ yaw, worth: worthOf(yaw) }))
    .sort((a, b) => b.worth - a.worth);
  const { yaw } = tries.find((one) => isClear(ctx, at, one.yaw, pitch, dist)) ?? tries[0]!;
  if (pet && !busy) pet.yaw = yaw + ASLANT;
  return yaw;
}

/**
 * The first picture is one to remember, unless somebody has chosen another. It is chosen anew when the land around has
 * arrived, and once its houses stand if nobody has seen the town until then. Call it in every frame; `isBare` says whether
 * something there has yet to be built.
 */
export function createFirstView(ctx: CityContext, isBare: () => boolean): (at: Vector3) => void {
  const { cam } = ctx;
  /** What there was to go by: nothing, the land, its houses. */
  let known: -1 | 0 | 1 | 2 = -1;

  function look(at: Vector3): 0 | 1 | 2 {
    if (!hasLand(ctx.data.city, at)) return 0;
    return isBare() ? 1 : 2;
  }

  return (at) => {
    if (known === 2) return;
    const now = look(at);
    if (now <= known) return;
    const hasLooked = known >= 0 && isSeen(ctx);
    known = now;
    if (hasLooked || cam.aimed) return;
    cam.autoYawUntil = performance.now() + AUTO_YAW_MS;
    if (!ctx.pets.has('__me') || !cam.follow || cam.touched || page.__quilNoEntryYaw) return;
    setView(cam, { yaw: finestYaw(ctx, at, cam.yaw) });
  };
}

/** Turns the default view away from a house that stands in it. */
export function turnToFreeView(ctx: CityContext, handsOn: boolean): void {
  const { cam, target } = ctx;
  if (ctx.tick % 6 !== 0 || performance.now() >= cam.autoYawUntil || cam.touched || handsOn || ctx.overview) return;
  const { yaw, pitch, dist } = cam.goal ?? cam;
  if (isClear(ctx, target, yaw, pitch, dist)) return;
  for (let k = 1; k <= 10; k++)
    for (const side of [yaw + 0.314 * k, yaw - 0.314 * k])
      if (isClear(ctx, target, side, pitch, dist)) {
        cam.goal = { yaw: side, pitch, dist };
        return;
      }
}
