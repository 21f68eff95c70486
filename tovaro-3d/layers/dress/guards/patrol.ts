/** Patrols on the wall: where one can walk up there, and how they march to and fro. */

import { type Axis, hasTower, type TileAt, tileKey, wallRun } from '../../../art/buildings/walls/layout.ts';
import { WALK } from '../../../art/buildings/walls/sizes.ts';
import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { hash1 } from '../../../core/random.ts';
import { probe } from '../../../services/probe.ts';
import type { DressFrame } from '../api.ts';
import type { Figure } from '../figures/crowd.ts';
import { type Gait, STRIDE, stroll, type Walker } from '../workers.ts';
import { yawAlong } from './posts.ts';

/** A stretch of the wall without towers, by its first and last tile. */
interface Walk {
  axis: Axis;
  /** The wall's row of tiles, or its column. */
  line: number;
  a: number;
  b: number;
  /** The side that looks outwards. */
  out: 1 | -1;
}

export interface Patrol extends Walker {
  walk: Walk;
  /** How many walk there, one behind the other, and where the middle of them is. */
  count: number;
  at: number;
  /** How far they have turned around, 0 to 1. */
  turned: number;
  furs: readonly [number, number];
  phase: number;
}

/** Shorter ones are not worth a patrol. */
export const SHORTEST = 5;
const SIZE = 1.5;
/** Half the way from one to the next, and from the first to the end of the walk. */
const APART = 0.55;
/** Seconds in which they turn around. */
const TURN = 0.9;
const MARCH: Gait = { speed: 0.75, faster: 1.2, slower: 1.6, rest: 2 * TURN, turn: TURN };

/** Reads the wall from the tiles; `piers` belong to gatehouses. */
export function wallReader(tileAt: TileAt, piers: ReadonlySet<number>) {
  const isPlain = (x: number, y: number) => tileAt(x, y) === 'W' && !piers.has(tileKey(x, y));
  const runAt = (x: number, y: number) => (isPlain(x, y) ? wallRun(tileAt, x, y) : 'none');
  const towerAt = (x: number, y: number, axis: Axis) => runAt(x, y) === axis && hasTower(tileAt, piers, x, y, axis);

  /** Towers and corners are kept free, and a step before them. */
  function walkable(x: number, y: number, axis: Axis): boolean {
    if (runAt(x, y) !== axis) return false;
    const [dx, dy] = axis === 'x' ? [1, 0] : [0, 1];
    return [-1, 0, 1].every((d) => {
      const run = runAt(x + d * dx, y + d * dy);
      return run !== 'corner' && run !== null && !towerAt(x + d * dx, y + d * dy, axis);
    });
  }

  /** The last tile of the walk that begins at (x, y), or null if none does. */
  function walkFrom(x: number, y: number, axis: Axis): number | null {
    const [dx, dy] = axis === 'x' ? [1, 0] : [0, 1];
    if (!walkable(x, y, axis) || walkable(x - dx, y - dy, axis)) return null;
    let length = 1;
    while (walkable(x + length * dx, y + length * dy, axis)) length++;
    return (axis === 'x' ? x : y) + length - 1;
  }

  return { runAt, towerAt, walkFrom };
}

export function patrolOn(walk: Walk, low: boolean): Patrol {
  const { axis, line, a, b } = walk;
  const [x, y] = axis === 'x' ? [a, line] : [line, a];
  const luck = hash1(x, y, 31);
  const fur = (share: number) => PET_FUR[Math.floor(PET_FUR.length * share)]!;
  return {
    walk,
    count: low ? 1 : 2,
    at: a + 1 + luck * (b - a - 1),
    heading: luck < 0.5 ? 1 : -1,
    speed: 0,
    rest: 0,
    turned: 1,
    walked: 0,
    blocked: 0,
    furs: [fur(luck), fur(hash1(x, y, 32))],
    phase: 30 * luck,
  };
}

const placeOn = ({ axis, line, out }: Walk, at: number) => {
  // The battlements take a little of the walk's outer side.
  const across = line + 0.5 - 0.05 * out;
  return axis === 'x' ? { x: at, z: across } : { x: across, z: at };
};

/** Nobody else walks up there. */
function march(one: Patrol, dt: number): void {
  const { walk, heading, count } = one;
  const room = APART * count;
  const end = heading > 0 ? walk.b + 1 - room : walk.a + room;
  one.at += stroll(one, Math.max(0, (end - one.at) * heading), false, dt, MARCH);
  one.turned = one.heading === heading ? Math.min(1, one.turned + dt / TURN) : 0;
}

const figure: Figure = {
  x: 0,
  y: WALK,
  z: 0,
  yaw: 0,
  pitch: 0,
  roll: 0,
  size: SIZE,
  fur: 0,
  step: 0,
  walking: 0,
  seed: 0,
};

/** `clock` adds up the frames' steps, in seconds, so that the probe does not take a late frame for a jump. */
export function patrol(one: Patrol, frame: DressFrame, clock: number): void {
  march(one, frame.dt);
  const { walk, at, heading, turned, speed, walked, furs, phase, count } = one;
  const eased = turned * turned * (3 - 2 * turned);
  figure.yaw = yawAlong(walk.axis, heading) + Math.PI * (1 - eased);
  figure.walking = Math.min(1, speed / 0.25);
  for (let i = 0; i < count; i++) {
    const { x, z } = placeOn(walk, at - 2 * APART * (i - (count - 1) / 2));
    const cycles = walked / (STRIDE * SIZE) + i / 2;
    const step = 2 * Math.PI * (cycles - Math.floor(cycles));
    figure.x = x;
    figure.z = z;
    figure.step = step;
    figure.fur = furs[i % 2]!;
    figure.seed = phase + i;
    if (!frame.crowd.push('spear', figure) || !probe.on) continue;
    const id = `${walk.axis}:${walk.line}:${walk.a}:${i}`;
    probe.track('dressPatrol', id, { x, z }, figure.walking > 0.5, 1000 * clock);
  }
}
