/** Where lamps stand: their places follow from the tiles alone. */

import { tileHash } from '../../core/random.ts';
import { rawTile } from '../../model/tiles.ts';
import type { CityModel } from '../../model/types.ts';
import { GATHERING, gathersAt } from './gatherings.ts';
import { LANTERN, type LightList, REACH, WARM } from './light-list.ts';

type Step = readonly [x: number, z: number];

const AROUND: readonly Step[] = [
  [0, -1],
  [0, 1],
  [-1, 0],
  [1, 0],
];

/** From the middle of a lane to the lamps at its edge: one pet fits between two. */
const KERB = 0.46;

/** Those who look for posts alone need none whose light only reaches the chunk. */
export function tileLamps(list: LightList, reach = REACH): void {
  const { x0, y0, x1, y1, tileAt } = list.site;
  for (let y = y0 - reach; y < y1 + reach; y++)
    for (let x = x0 - reach; x < x1 + reach; x++) {
      const tile = tileAt(x, y);
      if (tile === 'R') roadLamp(list, x, y);
      else if (tile === 'O' && isAmidPavement(tileAt, x, y)) plazaLamp(list, x, y, 4.2);
    }
}

/** Whether a lamp may stand here with pavement all around it: on squares, but on wide streets, too. */
function isAmidPavement(tileAt: (x: number, y: number) => string, x: number, y: number): boolean {
  const every = tileAt(x, y) === 'O' ? 8 : 16;
  if (x % every !== 4 || y % every !== 4) return false;
  for (let v = y - 2; v <= y + 2; v++)
    for (let u = x - 2; u <= x + 2; u++) if (!'RO'.includes(tileAt(u, v))) return false;
  return true;
}

function roadLamp(list: LightList, x: number, y: number): void {
  if (lanternTile(x, y)) {
    const side = lanternSide(list.site.city, x, y);
    if (!side) return;
    const [px, pz] = [x + 0.5 + 0.72 * side[0], y + 0.5 + 0.72 * side[1]];
    const yaw = Math.atan2(-side[1], side[0]);
    list.post(x + 0.5 + KERB * side[0], y + 0.5 + KERB * side[1], 'roadside', yaw);
    list.light(px, pz, 2.6, LANTERN, 0.9);
    list.halo(px, 1.3, pz, 0.9, 0xff7a4a);
    return;
  }
  const edge = hasStreetLamp(x, y) && AROUND.find(([ox, oy]) => !' ROWGws'.includes(list.site.tileAt(x + ox, y + oy)));
  if (edge) {
    const [px, pz] = [x + 0.5 + KERB * edge[0], y + 0.5 + KERB * edge[1]];
    list.light(px, pz, 3.2, WARM, 0.85);
    list.post(px, pz, 'street');
    list.halo(px, 1.92, pz, 1.3, 0xffc070);
  } else if (isAmidPavement(list.site.tileAt, x, y)) plazaLamp(list, x, y, 5.6);
}

/** Whether a lamp or a lantern stands on this tile of a road, if its edge is there. */
export const hasStreetLamp = (x: number, y: number): boolean => (x + 2 * y) % 9 === 0 || lanternTile(x, y);

function lanternTile(x: number, y: number): boolean {
  return (3 * x + 5 * y) % 13 === 0 && tileHash(x, y, 6) < 0.45;
}

/** The side of the road on which a lantern leans over grass or a garden. */
function lanternSide(city: CityModel, x: number, y: number): Step | undefined {
  return AROUND.find(([ox, oy]) => {
    const tile = rawTile(city, x + ox, y + oy);
    return tile === 'g' || (tile === 'P' && tileHash(x, y, 7) < 0.35);
  });
}

function plazaLamp(list: LightList, x: number, y: number, r: number): void {
  const { officials } = list.site.city;
  if (officials.some((o) => x >= o.x - 1 && x < o.x + o.w + 1 && y >= o.y - 1 && y < o.y + o.h + 1)) return;
  list.light(x + 0.5, y + 0.5, r, WARM, 0.9);
  list.post(x + 0.5, y + 0.5, 'plaza');
  for (const side of [-0.42, 0.42]) list.halo(x + 0.5 + side, 2.55, y + 0.5, 1.4, 0xffc070);
}

/** Pairs of low lanterns beside the places where the town's folk gather. */
export function fillerLanterns(list: LightList): void {
  const { city, x0, y0, x1, y1, tileAt } = list.site;
  const first = (from: number) => Math.max(GATHERING, Math.ceil((from - REACH) / GATHERING) * GATHERING);
  for (let gz = first(y0); gz < y1 + REACH; gz += GATHERING)
    for (let gx = first(x0); gx < x1 + REACH; gx += GATHERING) {
      if (!gathersAt(city, tileAt, gx, gz)) continue;
      list.light(gx + 0.5, gz + 0.5, 4.4, WARM, 0.55);
      const slant = tileHash(gx, gz, 71) < 0.5 ? 1 : -1;
      for (const k of [-2.95, 2.95]) {
        const [x, z] = [gx + 0.5 + k, gz + 0.5 + k * slant];
        list.light(x, z, 3.3, LANTERN, 0.92);
        list.post(x, z, 'lantern');
        list.halo(x, 1.35, z, 0.9, 0xff8a50);
      }
    }
}
