/** How a thing gets its place in a town: its ground is painted and its record kept in one step. */

import { PLACE_NAMES } from './names.ts';
import type { Facing, Field, Node, Official, Plot, Spot, Town } from './records.ts';
import { SERVICES } from './services.ts';
import { type Bounds, bounds, grown, type Rect } from './tiles.ts';

export const AHEAD: Record<Facing, Spot> = {
  north: { x: 0, y: -1 },
  east: { x: 1, y: 0 },
  south: { x: 0, y: 1 },
  west: { x: -1, y: 0 },
};

/** The tile just outside the middle of a building's front. */
export function doorOf({ x, y, w, h }: Rect, facing: Facing): Spot {
  if (facing === 'north') return { x: x + (w >> 1), y: y - 1 };
  if (facing === 'south') return { x: x + (w >> 1), y: y + h };
  return { x: facing === 'east' ? x + w : x - 1, y: y + (h >> 1) };
}

/** Open country: nothing was put here yet. */
export const OPEN = '.F';

export function isOpen(town: Town, b: Bounds): boolean {
  return town.map.only(b, OPEN);
}

/** Whether a rectangle is open and keeps its distance from other buildings (roads may touch it). */
export function isFree(town: Town, b: Bounds, apart = 1): boolean {
  if (!isOpen(town, b)) return false;
  const near = grown(b, apart);
  for (let y = near.y0; y <= near.y1; y++)
    for (let x = near.x0; x <= near.x1; x++) if ('OPf'.includes(town.map.at(x, y) ?? ' ')) return false;
  return true;
}

export function addOfficial(
  town: Town,
  kind: string,
  place: Rect,
  facing: Facing,
  more: Partial<Official> = {},
): Official {
  const title = more.workshop ?? kind;
  const n = town.officials.filter((other) => (other.workshop ?? other.kind) === title).length;
  const official: Official = {
    id: n ? `${title}-${n + 1}` : title,
    kind,
    name: PLACE_NAMES[title]!,
    ...place,
    facing,
    enterable: true,
    door: doorOf(place, facing),
    functions: [...(SERVICES[title] ?? [])],
    ...more,
  };
  town.map.fill(bounds(place), 'O');
  town.officials.push(official);
  return official;
}

export function addPlot(town: Town, place: Rect, facing: Facing, zone: Plot['zone'] = 'residential'): Plot {
  const plot: Plot = {
    id: `plot-${town.plots.length + 1}`,
    ...place,
    zone,
    facing,
    mine: false,
    owner: null,
    building: null,
  };
  town.map.fill(bounds(place), 'P');
  town.plots.push(plot);
  return plot;
}

export function addField(town: Town, place: Rect, ground: string, lease: Field['lease'] = null): Field {
  const field: Field = { id: `field-${town.fields.length + 1}`, ...place, ground, lease };
  town.map.fill(bounds(place), 'f');
  town.fields.push(field);
  return field;
}

export function addNode(town: Town, kind: string, { x, y }: Spot, more: Partial<Node> = {}): Node {
  const node: Node = { id: `node-${town.nodes.length + 1}`, kind, x, y, ...more };
  town.nodes.push(node);
  return node;
}

/** The first place in a rectangle where a thing of this size fits, looked for from a given corner. */
export function findRoom(town: Town, within: Bounds, w: number, h: number, apart = 1): Rect | undefined {
  for (let y = within.y0; y + h - 1 <= within.y1; y++)
    for (let x = within.x0; x + w - 1 <= within.x1; x++)
      if (isFree(town, { x0: x, y0: y, x1: x + w - 1, y1: y + h - 1 }, apart)) return { x, y, w, h };
  return undefined;
}
