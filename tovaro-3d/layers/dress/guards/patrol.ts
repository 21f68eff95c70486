/** Patrols on the wall: where one can walk up there, and how they march to and fro. */

import { type Axis, hasTower, type TileAt, tileKey, wallRun } from '../../../art/buildings/walls/layout.ts';
import { WALK } from '../../../art/buildings/walls/sizes.ts';
import { PET_FUR } from '../../../art/env/life/blob-pet.ts';
import { smooth01 } from '../../../core/motion.ts';
import { hash1 } from '../../../core/random.ts';
import { probe } from '../../../services/probe.ts';
import type { DressFrame } from '../api.ts';
import type { Figure } from '../figures/crowd.ts';
import { newStroll, type Stroll, strollOn } from '../pace.ts';
import { STRIDE } from '../workers.ts';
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

export interface Patrol extends Stroll {
  walk: Walk;
  /** How many walk there, one behind the other. */
  count: number;
  walked: number;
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
const SPEED = 0.75;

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
  const { axis, line, a } = walk;
  const [x, y] = axis === 'x' ? [a, line] : [line, a];
  const luck = hash1(x, y, 31);
  const fur = (share: number) => PET_FUR[Math.floor(PET_FUR.length * share)]!;
  return {
    ...newStroll(),
    walk,
    count: low ? 1 : 2,
    walked: 0,
    furs: [fur(luck), fur(hash1(x, y, 32))],
    phase: 30 * luck,
  };
}

const placeOn = ({ axis, line, out }: Walk, at: number) => {
  // The battlements take a little of the walk's outer side.
  const across = line + 0.5 - 0.05 * out;
  return axis === 'x' ? { x: at, z: across } : { x: across, z: at };
};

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
  const { walk, furs, phase, count } = one;
  // There is room for two on all phones, also where one walks alone.
  const room = 2 * APART;
  strollOn(one, walk.b + 1 - walk.a - 2 * room, SPEED, 2 * TURN, frame.now / 1000 + phase);
  one.walked += one.speed * frame.dt;
  const eased = smooth01(one.rested / TURN);
  figure.yaw = yawAlong(walk.axis, one.way) + Math.PI * (1 - eased);
  figure.walking = Math.min(1, one.speed / 0.25);
  for (let i = 0; i < count; i++) {
    const { x, z } = placeOn(walk, walk.a + room + one.at - 2 * APART * (i - 0.5));
    const cycles = one.walked / (STRIDE * SIZE) + i / 2;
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
