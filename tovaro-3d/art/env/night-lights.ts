/** Where light shines after dark, read from the city itself: lit houses, doors, stalls, fires and lamps. */

import { finite } from '../../core/outside.ts';
import { tileHash } from '../../core/random.ts';
import { isLit } from '../buildings/houses/house.ts';
import { houseLevel } from '../buildings/houses/levels.ts';
import { facingYaw } from '../kit/facing.ts';
import type { TileSource } from './ground-tiles.ts';
import { fillerLanterns, tileLamps } from './lamp-places.ts';
import { BLUE, type ChunkLights, FIRE, LANTERN, LightList, WARM, WINDOW } from './light-list.ts';

/** Does a household of the plot with this corner still have its lamps on at night? */
export function houseLit(x: number, y: number): boolean {
  return isLit(tileHash(x, y, 61));
}

export function chunkLights(site: TileSource): ChunkLights {
  const list = new LightList(site);
  tileLamps(list);
  fillerLanterns(list);
  const { plots, officials, stalls, gates, teleports } = site.city;
  for (const plot of plots) {
    const level = Number(plot.building?.level ?? 0);
    if (!(level > 0) || !list.near(plot) || !houseLit(plot.x, plot.y)) continue;
    const yaw = facingYaw(plot.facing);
    const [fx, fz] = [Math.sin(yaw), Math.cos(yaw)];
    const [cx, cz, k] = [plot.x + plot.w / 2, plot.y + plot.h / 2, Math.min(plot.w, plot.h) / 4];
    list.light(cx + 1.1 * k * fx, cz + 1.1 * k * fz, 1.6 + 0.35 * level, WINDOW, 0.55 + 0.08 * level);
    if (!houseLevel(level).estate) continue;
    for (const side of [-0.62, 0.62])
      list.light(cx + k * (1.95 * fx + side * fz), cz + k * (1.95 * fz - side * fx), 1.6, WARM, 0.7);
  }
  for (const official of officials) {
    if (official.kind === 'gate' || !list.near(official)) continue;
    const { x, y, w, h } = official;
    const big = w * h > 60;
    const door = official.door as { x?: unknown; y?: unknown } | undefined;
    const [dx, dz] = [finite(door?.x), finite(door?.y)];
    if (dx !== undefined && dz !== undefined) list.light(dx + 0.5, dz + 0.5, big ? 3.4 : 2.6, WARM, 0.85);
    if (!big) continue;
    for (const cz of [y - 0.3, y + h + 0.3])
      for (const cx of [x - 0.3, x + w + 0.3]) list.light(cx, cz, 2.4, LANTERN, 0.5);
  }
  for (const stall of stalls) {
    if (!list.near({ x: stall.x, y: stall.y, w: 1, h: 1 })) continue;
    const [x, z] = [stall.x + 0.5, stall.y + 0.5];
    if (stall.owner || stall.npc) {
      list.light(x, z, 1.7, LANTERN, 0.7);
      // Over the counter: from above the awning hides it.
      list.halo(x, 0.95, z, 0.7, 0xff8a50);
    } else list.light(x, z, 1.1, WARM, 0.3);
  }
  for (const gate of gates) {
    const [x, y] = [finite(gate.x), finite(gate.y)];
    if (x === undefined || y === undefined) continue;
    const [w, h] = [finite(gate.w, 1), finite(gate.h, 1)];
    if (!list.near({ x, y, w, h })) continue;
    const [ox, oz] = w >= h ? [w / 2 + 1.2, 0] : [0, h / 2 + 1.2];
    for (const side of [-1, 1]) list.light(x + w / 2 + side * ox, y + h / 2 + side * oz, 4.2, FIRE, 1);
  }
  for (const { x, y } of teleports) if (list.near({ x, y, w: 1, h: 1 })) list.light(x + 0.5, y + 0.5, 2.2, BLUE, 0.6);
  const { lights, posts, halos } = list;
  return { lights, posts, halos };
}
