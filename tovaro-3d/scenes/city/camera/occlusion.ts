/** What stands between the camera and its pet: boxes of tall things, and the wall's tiles. */

import { castBoxes } from '../../../core/boxes.ts';
import { finite, record } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import type { CityModel } from '../../../model/types.ts';
import type { CityContext } from '../context.ts';
import { CH, OPEN_KINDS } from '../settings.ts';

const boxes = new WeakMap<CityModel, number[]>();

/**
 * Boxes known from the data alone. Pavilions with thin pillars and high roofs would let the camera in, so
 * officials count with their whole footprint; gatehouses only above the passage.
 */
function dataOccluders(city: CityModel): readonly number[] {
  let out = boxes.get(city);
  if (out) return out;
  out = [];
  for (const { kind, x, y, w, h } of city.officials) {
    if (OPEN_KINDS.has(kind) || !(w > 0 && h > 0 && w * h <= 600)) continue;
    const top = kind === 'temple' || kind === 'pagoda' ? 9 : 5.5;
    out.push(x + 0.15, 0, y + 0.15, x + w - 0.15, top, y + h - 0.15);
  }
  for (const gate of city.gates) {
    const { x, y, w, h } = record(gate);
    if (typeof x !== 'number' || typeof y !== 'number') continue;
    const [gw, gh] = [Math.max(1, finite(w, 1)), Math.max(1, finite(h, 1))];
    const [cx, cz] = [x + gw / 2, y + gh / 2];
    const [rx, rz] = gw >= gh ? [gw / 2 + 2.2, 1.3] : [1.3, gh / 2 + 2.2];
    out.push(cx - rx, 2.5, cz - rz, cx + rx, 8.6, cz + rz);
  }
  boxes.set(city, out);
  return out;
}

/** How far a ray gets from an origin along a unit direction before a tall thing stops it, at most `reach`. */
export function castOcc(ctx: CityContext, from: Vec3, way: Vec3, reach: number): number {
  const [ox, oy, oz] = from;
  const [dx, dy, dz] = way;
  const [ex, ez] = [ox + dx * reach, oz + dz * reach];
  const [left, right] = [Math.min(ox, ex) - 1, Math.max(ox, ex) + 1];
  const [top, bottom] = [Math.min(oz, ez) - 1, Math.max(oz, ez) + 1];
  let best = reach;
  const cast = (list: readonly number[]): void => {
    best = castBoxes(list, from, way, best);
  };
  cast(dataOccluders(ctx.data.city));
  cast(ctx.layers.camp.obstacles());
  cast(ctx.layers.dress.obstacles());
  for (const { cx, cy, occluders } of ctx.chunks.values()) {
    if ((cx + 1) * CH < left || cx * CH > right || (cy + 1) * CH < top || cy * CH > bottom) continue;
    cast(occluders);
  }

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

/** Whether a camera there would sit in a building, a wall or a gatehouse. */
export function insideBuilding(ctx: CityContext, x: number, y: number, z: number): boolean {
  if (ctx.overview || ctx.cam.dist > 60) return false;
  const [tx, ty] = [Math.floor(x), Math.floor(z)];
  if (y < 4.2 && ctx.tileAt(tx, ty) === 'W') return true;
  if (y < 9.4)
    for (let dy = -3; dy <= 3; dy++)
      for (let dx = -3; dx <= 3; dx++) if (ctx.tileAt(tx + dx, ty + dy) === 'G') return true;
  const list = dataOccluders(ctx.data.city);
  for (let i = 0; i < list.length; i += 6)
    if (
      x > list[i]! - 0.4 &&
      x < list[i + 3]! + 0.4 &&
      z > list[i + 2]! - 0.4 &&
      z < list[i + 5]! + 0.4 &&
      y > list[i + 1]! &&
      y < list[i + 4]! + 0.6
    )
      return true;
  return false;
}
