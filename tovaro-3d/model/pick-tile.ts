/** What lies at a point of the map. */

import type { Point, Spot } from '../core/motion.ts';
import type { CityModel, Named, TileRect } from './types.ts';

type TilePick =
  | { kind: 'teleport' | 'node' | 'stall' | 'official' | 'plot' | 'field'; id: string | number }
  | { kind: 'tile'; x: number; y: number; tile: string };

/** What a plate or a hint in the town stands for, and its tile; without a kind, whatever lies there. */
export interface Signed extends Point {
  kind?: string;
  id?: string | number;
}

export const signed = (kind: string | undefined, id: string | number, { x, z }: Spot): Signed => ({
  kind,
  id,
  x: Math.floor(x),
  y: Math.floor(z),
});

/** The id by which the host knows a thing. */
export const idOf = ({ id, sentId }: Named): string | number => sentId ?? id;

/** What a tap at a point (in tiles) means; null off the map. Small things win over the ground they stand on. */
export function pickTile(city: CityModel, wx: number, wy: number): TilePick | null {
  const x = Math.floor(wx);
  const y = Math.floor(wy);
  const near = (at: { x: number; y: number }) => Math.abs(at.x + 0.5 - wx) <= 0.9 && Math.abs(at.y + 0.5 - wy) <= 0.9;
  const covers = (at: TileRect) => x >= at.x && x < at.x + at.w && y >= at.y && y < at.y + at.h;

  const teleport = city.teleports.find(near);
  if (teleport) return { kind: 'teleport', id: idOf(teleport) };
  const node = city.nodes.find(near);
  if (node) return { kind: 'node', id: idOf(node) };
  const stall = city.stalls.find((at) => at.x === x && at.y === y);
  if (stall) return { kind: 'stall', id: idOf(stall) };
  const official = city.officials.find((at) => at.kind !== 'gate' && at.kind !== 'market' && covers(at));
  if (official) return { kind: 'official', id: idOf(official) };
  const plot = city.plots.find(covers);
  if (plot) return { kind: 'plot', id: idOf(plot) };
  const field = city.fields.find(covers);
  if (field) return { kind: 'field', id: idOf(field) };
  const market = city.officials.find((at) => at.kind === 'market' && covers(at));
  if (market) return { kind: 'official', id: idOf(market) };
  if (!(x >= 0 && x < city.width && y >= 0 && y < city.height)) return null;
  return { kind: 'tile', x, y, tile: city.grid[y]?.[x] ?? 'g' };
}
