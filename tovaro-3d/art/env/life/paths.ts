/** How the town's own small pets find their way: along the left side of roads, round corners, back from dead ends. */

import type { Spot } from '../../../core/motion.ts';

interface Way {
  length: number;
  /** The middle of the tile it leads into, and the direction it enters that tile. */
  next?: { tile: Spot; way: Spot };
  /** The tile it lies in, and the direction it was entered. */
  tile: Spot;
  way: Spot;
}

interface Line extends Way {
  from: Spot;
  to: Spot;
}

/** At an angle it is at `centre + r (cos · u + sin · v)`. */
interface Arc extends Way {
  centre: Spot;
  r: number;
  u: Spot;
  v: Spot;
  sweep: number;
}

export type Segment = Line | Arc;

/** From the middle of a road to a lane. */
const LANE = 0.22;
const WAYS: readonly Spot[] = [
  { x: 0, z: -1 },
  { x: 0, z: 1 },
  { x: -1, z: 0 },
  { x: 1, z: 0 },
];

const add = (a: Spot, b: Spot, k = 1): Spot => ({ x: a.x + b.x * k, z: a.z + b.z * k });
const times = (a: Spot, k: number): Spot => ({ x: a.x * k, z: a.z * k });
/** To the lane's side of a direction. */
const aside = ({ x, z }: Spot): Spot => ({ x: z * LANE, z: -x * LANE });

export type Walkable = (x: number, z: number) => boolean;
const open = (walkable: Walkable, { x, z }: Spot) => walkable(Math.floor(x), Math.floor(z));

function line(from: Spot, to: Spot, tile: Spot, way: Spot, next?: Segment['next']): Segment {
  const length = Math.max(0.0001, Math.hypot(to.x - from.x, to.z - from.z));
  return { from, to, length, tile, way, ...(next && { next }) };
}

function arc(bend: Omit<Arc, 'length'>): Segment {
  return { ...bend, length: Math.max(0.0001, bend.r * bend.sweep) };
}

/** Where one is after a distance on a segment, and where one looks. */
export function pointOn(segment: Segment, distance: number): { at: Spot; heading: Spot } {
  const share = Math.min(1, distance / segment.length);
  if ('from' in segment) {
    const { from, to, length } = segment;
    const x = to.x - from.x;
    const z = to.z - from.z;
    return { at: { x: from.x + x * share, z: from.z + z * share }, heading: { x: x / length, z: z / length } };
  }
  const { centre, r, u, v, sweep } = segment;
  const cos = Math.cos(sweep * share);
  const sin = Math.sin(sweep * share);
  return {
    at: { x: centre.x + r * (cos * u.x + sin * v.x), z: centre.z + r * (cos * u.z + sin * v.z) },
    heading: { x: cos * v.x - sin * u.x, z: cos * v.z - sin * u.z },
  };
}

/** The first steps from the middle of a tile towards a neighbour. */
export function setOut(tile: Spot, way: Spot): Segment {
  const lane = aside(way);
  return line(add(tile, lane), add(add(tile, way, 0.5), lane), tile, way, { tile: add(tile, way), way });
}

/** The neighbours that one can walk to. */
export const waysFrom = (tile: Spot, walkable: Walkable): Spot[] =>
  WAYS.filter((way) => open(walkable, add(tile, way)));

/** Through a tile that was entered in a direction: mostly straight on, sometimes round a corner. */
export function through(tile: Spot, way: Spot, walkable: Walkable, random: () => number): Segment[] {
  const exits = waysFrom(tile, walkable).filter((exit) => exit.x !== -way.x || exit.z !== -way.z);
  const ahead = exits.find((exit) => exit.x === way.x && exit.z === way.z);
  const exit = ahead && random() < 0.8 ? ahead : exits[Math.floor(random() * exits.length)];
  const entry = add(tile, way, -0.5);
  const lane = aside(way);
  if (!exit) {
    // Round the far end of the lane, and back on the other side.
    const turn = add(tile, way, -LANE);
    const back = times(way, -1);
    return [
      line(add(entry, lane), add(turn, lane), tile, way),
      arc({ centre: turn, r: LANE, u: times(lane, 1 / LANE), v: way, sweep: Math.PI, tile, way }),
      line(add(turn, lane, -1), add(entry, lane, -1), tile, back, { tile: add(tile, back), way: back }),
    ];
  }
  const next = { tile: add(tile, exit), way: exit };
  if (exit === ahead) return [line(add(entry, lane), add(add(tile, way, 0.5), lane), tile, way, next)];
  const inner = lane.x * exit.x + lane.z * exit.z > 0;
  const corner = add(entry, exit, 0.5);
  return [
    arc({
      centre: corner,
      r: 0.5 + (inner ? -LANE : LANE),
      u: times(exit, -1),
      v: way,
      sweep: Math.PI / 2,
      tile,
      way,
      next,
    }),
  ];
}

/** Back from where somebody stands in the way: over into the other lane. */
export function turnedBack(at: Spot, heading: Spot, { tile, way }: Segment): Segment[] {
  const lane = aside(heading);
  const turn = add(at, lane, -1);
  const back = times(way, -1);
  const entry = add(add(tile, way, -0.5), aside(way), -1);
  return [
    arc({ centre: turn, r: LANE, u: times(lane, 1 / LANE), v: heading, sweep: Math.PI, tile, way }),
    line(add(turn, lane, -1), entry, tile, back, { tile: add(tile, back), way: back }),
  ];
}
