/** Wall, moat, gates, the streets between the blocks and the roads that lead out of the gates. */

import { PLACE_NAMES } from './names.ts';
import { type Band, hasGate, middle } from './plan.ts';
import type { Facing, Spot, Town } from './records.ts';
import type { Bounds } from './tiles.ts';

/** Paves a rectangle; over water it becomes a bridge, the sea and the beach stay. */
export function pave(town: Town, b: Bounds): void {
  for (let y = b.y0; y <= b.y1; y++)
    for (let x = b.x0; x <= b.x1; x++) {
      const tile = town.map.at(x, y);
      if (tile === 'w' || tile === 'b') town.map.set(x, y, 'b');
      else if (tile && !'~cpG#'.includes(tile)) town.map.set(x, y, '=');
    }
}

/** Paves a way along points that are joined by straight runs, `width` tiles wide. */
export function paveWay(town: Town, points: Spot[], width: number): void {
  const before = (width - 1) >> 1;
  const after = width - 1 - before;
  for (let i = 1; i < points.length; i++) {
    const a = points[i - 1]!;
    const b = points[i]!;
    pave(town, {
      x0: Math.min(a.x, b.x) - before,
      x1: Math.max(a.x, b.x) + after,
      y0: Math.min(a.y, b.y) - before,
      y1: Math.max(a.y, b.y) + after,
    });
  }
}

function layWall(town: Town): void {
  const { map, plan } = town;
  const { x0, y0, x1, y1 } = plan.wall;
  for (const y of [y0, y1]) map.fill({ x0, x1, y0: y, y1: y }, '#');
  for (const x of [x0, x1]) map.fill({ x0: x, x1: x, y0, y1 }, '#');
  // The moat runs around three sides and ends in the river, which guards the fourth.
  for (const y of [y0 - 6, y1 + 4]) map.fill({ x0: x0 - 6, x1: plan.river(y).b, y0: y, y1: y + 2 }, 'w');
  map.fill({ x0: x0 - 6, x1: x0 - 4, y0: y0 - 6, y1: y1 + 6 }, 'w');
  // Trees line its outer bank.
  const bank = { x0: x0 - 9, x1: plan.river(y0).a - 3, y0: y0 - 9, y1: y1 + 9 };
  for (const side of [
    { ...bank, x1: bank.x0 + 1 },
    { ...bank, y1: bank.y0 + 1 },
    { ...bank, y0: bank.y1 - 1 },
  ])
    map.fill(side, 'F', '.');
}

function layStreets(town: Town): void {
  const { plan } = town;
  const { x0, y0, x1, y1 } = plan.wall;
  const inner = { x0: x0 + 2, y0: y0 + 2, x1: x1 - 2, y1: y1 - 2 };
  for (const run of plan.runs) pave(town, run);
  for (const { a, b } of plan.streets) pave(town, { ...inner, y0: a, y1: b });
  for (const y of [inner.y0, inner.y1 - 1]) pave(town, { ...inner, y0: y, y1: y + 1 });
  for (const x of [inner.x0, inner.x1 - 1]) pave(town, { ...inner, x0: x, x1: x + 1 });
}

function openGate(town: Town, side: Facing, at: number): void {
  const { map, plan } = town;
  const { wall } = plan;
  const across = side === 'north' || side === 'south';
  const line = { north: wall.y0, south: wall.y1, west: wall.x0, east: wall.x1 }[side];
  const place = across ? { x: at - 1, y: line, w: 3, h: 1 } : { x: line, y: at - 1, w: 1, h: 3 };
  const n = town.gates.filter((gate) => gate.side === side).length;
  town.gates.push({ id: `gate-${side}${n ? `-${n + 1}` : ''}`, side, name: PLACE_NAMES[side]!, ...place });
  map.fill({ x0: place.x, y0: place.y, x1: place.x + place.w - 1, y1: place.y + place.h - 1 }, 'G');
  const inwards = { north: 1, south: -1, west: 1, east: -1 }[side];
  const from = across ? { x: at, y: line + inwards } : { x: line + inwards, y: at };
  const to = across ? { x: at, y: line + 3 * inwards } : { x: line + 3 * inwards, y: at };
  paveWay(town, [from, to], 3);
}

/** The road from a gate to the edge of the map, or to the beach. It steps aside once, as old roads do. */
function leadOut(town: Town, side: Facing, at: number): void {
  const { wall, width, height } = town.plan;
  const bend = 6 + Math.round(4 * town.plan.noise(at, wall.x0, 3, 8));
  const ways: Record<Facing, Spot[]> = {
    north: [
      { x: at, y: wall.y0 - 1 },
      { x: at, y: Math.round(wall.y0 * 0.55) },
      { x: at - bend, y: Math.round(wall.y0 * 0.55) },
      { x: at - bend, y: 0 },
    ],
    south: [
      { x: at, y: wall.y1 + 1 },
      { x: at, y: height - 1 },
    ],
    west: [
      { x: wall.x0 - 1, y: at },
      { x: Math.round(wall.x0 * 0.5), y: at },
      { x: Math.round(wall.x0 * 0.5), y: at - bend },
      { x: 0, y: at - bend },
    ],
    east: [
      { x: wall.x1 + 1, y: at },
      { x: Math.round(wall.x1 + (width - wall.x1) * 0.6), y: at },
      { x: Math.round(wall.x1 + (width - wall.x1) * 0.6), y: at + bend },
      { x: width - 1, y: at + bend },
    ],
  };
  paveWay(town, ways[side], 3);
}

export function layStreetsAndWall(town: Town): void {
  const { plan } = town;
  layWall(town);
  layStreets(town);
  const { avenue, street } = plan.centre;
  const gated = (list: Band[], main: number) => list.filter((_, i) => hasGate(i, main)).map(middle);
  for (const at of gated(plan.avenues, avenue))
    for (const side of ['north', 'south'] as const) {
      openGate(town, side, at);
      leadOut(town, side, at);
    }
  for (const at of gated(plan.streets, street))
    for (const side of ['west', 'east'] as const) {
      openGate(town, side, at);
      leadOut(town, side, at);
    }
  // The river walk, from the east gate down to the harbour.
  const x = plan.wall.x1 + 5;
  const from = middle(plan.streets[street]!);
  const { sand } = plan.coast(x);
  paveWay(
    town,
    [
      { x, y: from },
      { x, y: sand - 6 },
    ],
    2,
  );
  // Along the wall it is wide enough to linger.
  const quay = { x0: x - 2, x1: x + 4, y0: from + 12, y1: plan.wall.y1 + 1 };
  if (quay.x1 < Math.min(plan.river(quay.y0).a, plan.river(quay.y1).a)) pave(town, quay);
}
