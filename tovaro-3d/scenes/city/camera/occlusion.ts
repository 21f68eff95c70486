/** What stands between the camera and its pet: boxes of tall things, and the wall's tiles. */

import type { Vector3 } from 'three';
import { castBoxes } from '../../../core/boxes.ts';
import { finite } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { CityModel } from '../../../model/types.ts';
import type { CityContext } from '../context.ts';
import { CH, OPEN_KINDS } from '../settings.ts';

/** The lower storeys of official buildings. What rises above them are the pieces of their chunk. */
const STOREYS = 5.5;
/** How far a building may reach beyond the chunk that builds it. */
const BEYOND = 14;
/** The camera keeps this far away from what it must not enter. */
const MARGIN = 0.6;

interface Known {
  officials: readonly number[];
  gatehouses: readonly number[];
}

const boxes = new WeakMap<CityModel, Known>();

/**
 * Boxes known from the data alone. Pavilions with thin pillars and high roofs would let the camera in, so
 * officials count with their whole footprint; gatehouses only above the passage.
 */
function dataOccluders(city: CityModel): Known {
  const known = boxes.get(city);
  if (known) return known;
  const officials: number[] = [];
  for (const { kind, x, y, w, h } of city.officials)
    if (!OPEN_KINDS.has(kind) && w > 0 && h > 0 && w * h <= 600)
      officials.push(x + 0.15, 0, y + 0.15, x + w - 0.15, STOREYS, y + h - 0.15);
  const gatehouses: number[] = [];
  for (const { x, y, w, h } of city.gates) {
    if (typeof x !== 'number' || typeof y !== 'number') continue;
    const [gw, gh] = [Math.max(1, finite(w, 1)), Math.max(1, finite(h, 1))];
    const [cx, cz] = [x + gw / 2, y + gh / 2];
    const [rx, rz] = gw >= gh ? [gw / 2 + 2.2, 1.3] : [1.3, gh / 2 + 2.2];
    gatehouses.push(cx - rx, 2.5, cz - rz, cx + rx, 8.6, cz + rz);
  }
  const found = { officials, gatehouses };
  boxes.set(city, found);
  return found;
}

/** The boxes of everything that stands near a stretch of ground, but for the city's wall. */
function solidsNear(ctx: CityContext, x0: number, z0: number, x1: number, z1: number): (readonly number[])[] {
  const { camp, dress } = ctx.layers;
  const near = [dataOccluders(ctx.data.city).officials, camp.obstacles(), dress.obstacles()];
  const left = Math.min(x0, x1) - BEYOND;
  const right = Math.max(x0, x1) + 1;
  const top = Math.min(z0, z1) - BEYOND;
  const bottom = Math.max(z0, z1) + 1;
  for (const { cx, cy, occluders } of ctx.chunks.values())
    if ((cx + 1) * CH >= left && cx * CH <= right && (cy + 1) * CH >= top && cy * CH <= bottom) near.push(occluders);
  return near;
}

/** How far a ray gets from an origin along a unit direction before a tall thing stops it, at most `reach`. */
export function castOcc(ctx: CityContext, from: Vec3, way: Vec3, reach: number): number {
  const [ox, oy, oz] = from;
  const [dx, dy, dz] = way;
  let best = castBoxes(dataOccluders(ctx.data.city).gatehouses, from, way, reach);
  for (const list of solidsNear(ctx, ox, oz, ox + dx * reach, oz + dz * reach)) best = castBoxes(list, from, way, best);

  // A ray that starts in a gate's passage or against the wall first has to leave it.
  let out = false;
  for (let t = 0.1; t < best; t += 0.3) {
    const tile = ctx.tileAt(Math.floor(ox + dx * t), Math.floor(oz + dz * t));
    const height = oy + dy * t;
    const hit = (tile === 'W' && height < 3.4) || (tile === 'G' && height < 8.5);
    if (!hit) out = true;
    else if (out) return t;
  }
  return best;
}

/** Something that stands on ground of its own, and opens as a whole; without a key it is a gap in something larger. */
export interface Ground {
  key: string | null;
  x0: number;
  z0: number;
  x1: number;
  z1: number;
  /** One walks through it. */
  passage: boolean;
}

const groundOf = (x0: number, z0: number, x1: number, z1: number, passage: boolean): Ground => ({
  key: `${x0} ${z0}`,
  x0,
  z0,
  x1,
  z1,
  passage,
});

/** The building, gatehouse or barracks on whose ground a point lies. */
export function groundAt(ctx: CityContext, px: number, pz: number): Ground | null {
  const { city } = ctx.data;
  const { gatehouses } = dataOccluders(city);
  for (const solids of [gatehouses, ctx.layers.camp.obstacles()])
    for (let i = 0; i < solids.length; i += 6) {
      const [x0, z0, x1, z1] = [solids[i]!, solids[i + 2]!, solids[i + 3]!, solids[i + 5]!];
      if (px >= x0 && px <= x1 && pz >= z0 && pz <= z1) return groundOf(x0, z0, x1, z1, solids === gatehouses);
    }
  for (const list of [city.officials, city.plots])
    for (const { x, y, w, h } of list)
      if (px >= x && px <= x + w && pz >= y && pz <= y + h) return groundOf(x, y, x + w, y + h, false);
  return null;
}

/** Whether a camera there would sit in a building or scrape along it. */
export function insideBuilding(ctx: CityContext, { x, y, z }: Vector3): boolean {
  for (const list of solidsNear(ctx, x, z, x, z))
    for (let i = 0; i < list.length; i += 6)
      if (
        x > list[i]! - MARGIN &&
        x < list[i + 3]! + MARGIN &&
        z > list[i + 2]! - MARGIN &&
        z < list[i + 5]! + MARGIN &&
        y > list[i + 1]! &&
        y < list[i + 4]! + MARGIN
      )
        return true;
  return false;
}
