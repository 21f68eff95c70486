/** Small pets at work: they hammer, saw, stir, drill, bow, dance, sit, look around or walk, and make way for pets. */

import { approach, clamp, type Spot, smooth01, turnTowards } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import { probe } from '../../services/probe.ts';
import type { Crowd, Figure } from './figures/crowd.ts';
import type { Outfit } from './figures/outfits.ts';

export type Act = 'hammer' | 'saw' | 'stir' | 'thrust' | 'bow' | 'dance' | 'sit' | 'idle' | 'walk' | 'circle';

/** A way to and fro, and how far along it one is: 0 at `from`, 1 at `to`. */
interface Way {
  from: Spot;
  to: Spot;
  along: number;
}

/** A way around a middle. */
interface Round {
  middle: Spot;
  r: number;
  angle: number;
}

/** One who walks up and down a way, from frame to frame. */
export interface Walker {
  /** 1 from its start on, clockwise on a round; -1 back. */
  heading: 1 | -1;
  /** Tiles per second. */
  speed: number;
  walked: number;
  /** The seconds that somebody has stood in its way, and those it still rests. */
  blocked: number;
  rest: number;
}

/** One at work. */
export interface Worker extends Spot, Walker {
  outfit: Outfit;
  act: Act;
  y: number;
  yaw: number;
  size: number;
  fur: number;
  /** Seconds by which it is ahead of the others, so that not all strike at once. */
  phase: number;
  way?: Way;
  round?: Round;
  /**
   * How much of somebody who stands still is there, 0 to 1: the rest has made way for a pet. Below 0 out of the picture,
   * where nobody sees it.
   */
  here: number;
  /** The yaw shown of one who walks. */
  turned?: number;
  /** For the motion probe. */
  id?: string;
}

type Told = Pick<Worker, 'outfit' | 'act' | 'x' | 'z'> & Partial<Worker>;

/** A worker who stands still yet, with what is not told filled in. */
export const worker = (told: Told): Worker => ({
  y: 0,
  yaw: 0,
  size: 1.45,
  fur: 0xffffff,
  phase: 0,
  heading: 1,
  speed: 0,
  walked: 0,
  blocked: 0,
  rest: 0,
  here: 1,
  ...told,
});

export const wayBetween = (from: Spot, to: Spot): Way => ({ from, to, along: 0 });

/** A round of `r` tiles; those with another phase begin elsewhere. */
export const wayAround = (middle: Spot, r: number, phase = 0): Round => ({
  middle,
  r,
  angle: (CIRCLE.speed * phase) / r,
});

/** How far a figure of size 1 walks in one cycle of its legs. */
export const STRIDE = 0.42;

/** Whoever stands still makes way for a pet that comes this near, in so many seconds: before it is there. */
const ROOM = 1.2;
const LEAVING = 0.3;

// Everybody asks about every pet in every frame: plain loops leave nothing to clear away.
function isNear({ x, z }: Spot, pets: readonly Spot[]): boolean {
  for (let i = 0; i < pets.length; i++) {
    const dx = pets[i]!.x - x;
    const dz = pets[i]!.z - z;
    if (dx * dx + dz * dz < ROOM * ROOM) return true;
  }
  return false;
}

/** The share of its size that somebody has who makes way for pets, and comes back when they have gone. */
export function makeWay(one: Spot & Pick<Worker, 'here'>, pets: readonly Spot[], dt: number): number {
  const meets = isNear(one, pets);
  if (one.here < 0) one.here = meets ? 0 : 1;
  else one.here = clamp(one.here + (meets ? -dt : dt) / LEAVING, 0, 1);
  return smooth01(one.here);
}

/** Names those who have the same work in the same place. */
export const workOf = ({ outfit, act, x, z, way, round }: Worker): string =>
  JSON.stringify([outfit, act, x, z, way?.from, way?.to, round?.middle, round?.r]);

export interface Gait {
  speed: number;
  /** By how much the speed grows and shrinks in a second. */
  faster: number;
  slower: number;
  /** Seconds of rest at the end of a way, and before one turns back on it. */
  rest: number;
  turn: number;
}

const WALK: Gait = { speed: 0.7, faster: 1.2, slower: 1.6, rest: 1.5, turn: 0 };
const CIRCLE: Gait = { speed: 0.45, faster: 0.9, slower: 1.2, rest: 0, turn: 0 };
/** Whoever is blocked for longer turns back. */
const PATIENCE = 3;

/** Whether a pet stands in the way of a figure that heads along (dx, dz). */
export function blockedBy(pets: readonly Spot[], { x, z }: Spot, dx: number, dz: number): boolean {
  const length = Math.sqrt(dx * dx + dz * dz);
  if (length === 0) return false;
  const ux = dx / length;
  const uz = dz / length;
  for (let i = 0; i < pets.length; i++) {
    const px = pets[i]!.x - x;
    const pz = pets[i]!.z - z;
    const ahead = px * ux + pz * uz;
    if (ahead > 0.05 && ahead <= 1.4 && Math.abs(px * uz - pz * ux) < 0.7) return true;
  }
  return false;
}

const turnBack = (one: Walker, rest: number) =>
  set(one, { heading: one.heading > 0 ? -1 : 1, rest, speed: 0, blocked: 0 });

/**
 * Walks on a way that ends `left` tiles ahead: brakes into its end, rests there and turns; stops where it is blocked,
 * and turns back when that lasts. Gives how far it has come, less than 0 on the way back.
 */
export function stroll(one: Walker, left: number, blocked: boolean, dt: number, gait: Gait): number {
  const { heading, speed, rest } = one;
  if (rest > 0) {
    one.rest -= dt;
    return 0;
  }
  one.blocked = blocked ? one.blocked + dt : 0;
  if (one.blocked > PATIENCE && speed < 0.05) {
    turnBack(one, gait.turn);
    return 0;
  }
  const goal = blocked ? 0 : Math.min(gait.speed, Math.sqrt(1.8 * Math.max(0, left)));
  one.speed = clamp(goal, speed - gait.slower * dt, speed + gait.faster * dt);
  const step = Math.min(one.speed * dt, left);
  one.walked += step;
  if (left <= 0.01 && one.speed < 0.08) turnBack(one, gait.rest);
  return step * heading;
}

const part = (cycles: number) => cycles - Math.floor(cycles);
/** A bump from 0 over 1 to 0 while the share runs up to `end`; 0 afterwards. */
const bump = (share: number, end: number) => (share < end ? Math.sin((Math.PI * share) / end) : 0);

/** What each does where it stands; `t` runs in seconds. */
const ACTS: Readonly<Record<Exclude<Act, 'walk' | 'circle'>, (figure: Figure, t: number) => void>> = {
  hammer(figure, t) {
    const c = part(1.6 * t);
    figure.pitch =
      c < 0.6 ? -0.25 * Math.sin((Math.PI / 2) * (c / 0.6)) : -0.25 + 0.55 * Math.sin(Math.PI * ((c - 0.6) / 0.4));
  },
  saw(figure, t) {
    const pull = Math.sin(4 * t);
    figure.x += 0.08 * pull * Math.cos(figure.yaw);
    figure.z -= 0.08 * pull * Math.sin(figure.yaw);
    figure.roll = 0.06 * pull;
    figure.pitch = 0.15;
  },
  stir(figure, t) {
    figure.yaw += 0.35 * Math.sin(2.2 * t);
    figure.pitch = 0.18 + 0.05 * Math.sin(4.4 * t);
  },
  thrust(figure, t) {
    figure.pitch = 0.35 * bump(part(0.9 * t), 0.25);
  },
  bow(figure, t) {
    figure.pitch = 0.5 * bump(part(0.25 * t), 0.3);
  },
  dance(figure, t) {
    figure.yaw += 1.4 * t;
    figure.y += 0.15 * Math.abs(Math.sin(4 * t));
    figure.roll = 0.15 * Math.sin(4 * t);
  },
  sit(figure, t) {
    figure.pitch = 0.05 + 0.03 * Math.sin(0.7 * t);
    figure.roll = 0.04 * Math.sin(0.5 * t);
  },
  idle(figure, t) {
    figure.yaw += 0.5 * Math.sin(0.35 * t);
    figure.roll = 0.03 * Math.sin(0.8 * t);
  },
};

/** Lets a figure go on: it turns to where it goes, and its legs follow the way walked. */
function stride(figure: Figure, worker: Worker, dx: number, dz: number, dt: number): void {
  const yaw = Math.atan2(dx, dz);
  worker.turned = turnTowards(worker.turned ?? yaw, yaw, approach(4, dt));
  figure.yaw = worker.turned;
  figure.step = 2 * Math.PI * part(worker.walked / (STRIDE * worker.size));
  figure.walking = Math.min(1, worker.speed / 0.25);
}

function putOn(figure: Figure, { from, to, along }: Way): void {
  figure.x = from.x + along * (to.x - from.x);
  figure.z = from.z + along * (to.z - from.z);
}

function walk(figure: Figure, worker: Worker, way: Way, dt: number, pets: readonly Spot[]): void {
  const { from, to } = way;
  const [wx, wz] = [to.x - from.x, to.z - from.z];
  const length = Math.hypot(wx, wz);
  putOn(figure, way);
  if (length < 0.01) return;
  const left = length * (worker.heading > 0 ? 1 - way.along : way.along);
  const blocked = blockedBy(pets, figure, wx * worker.heading, wz * worker.heading);
  way.along += stroll(worker, left, blocked, dt, WALK) / length;
  putOn(figure, way);
  stride(figure, worker, wx * worker.heading, wz * worker.heading, dt);
}

function putAround(figure: Figure, { middle, r, angle }: Round): void {
  figure.x = middle.x + r * Math.cos(angle);
  figure.z = middle.z + r * Math.sin(angle);
}

function circle(figure: Figure, worker: Worker, round: Round, dt: number, pets: readonly Spot[]): void {
  const { angle } = round;
  putAround(figure, round);
  const blocked = blockedBy(pets, figure, -Math.sin(angle) * worker.heading, Math.cos(angle) * worker.heading);
  round.angle += stroll(worker, Number.POSITIVE_INFINITY, blocked, dt, CIRCLE) / round.r;
  putAround(figure, round);
  stride(figure, worker, -Math.sin(round.angle) * worker.heading, Math.cos(round.angle) * worker.heading, dt);
}

const figure: Figure = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, size: 1, fur: 0, step: 0, walking: 0, seed: 0 };
let known = 0;

/** Poses all of them for this frame. `t` runs in seconds; walkers stop for `pets`, the others make way. */
export function driveWorkers(
  workers: readonly Worker[],
  dt: number,
  t: number,
  crowd: Crowd,
  pets: readonly Spot[] = [],
): void {
  for (const worker of workers) {
    const { phase, act, way, round, outfit } = worker;
    figure.x = worker.x;
    figure.y = worker.y;
    figure.z = worker.z;
    figure.yaw = worker.yaw;
    figure.size = worker.size;
    figure.fur = worker.fur;
    figure.pitch = figure.roll = figure.step = figure.walking = 0;
    figure.seed = phase;
    if (act === 'walk') {
      if (way) walk(figure, worker, way, dt, pets);
    } else if (act === 'circle') {
      if (round && round.r > 0) circle(figure, worker, round, dt, pets);
    } else if (!crowd.sees(worker)) {
      worker.here = -1;
      continue;
    } else {
      figure.size *= makeWay(worker, pets, dt);
      if (figure.size === 0) continue;
      ACTS[act](figure, t + phase);
    }
    const shown = crowd.push(outfit, figure);
    if (!shown || !probe.on || (act !== 'walk' && act !== 'circle')) continue;
    worker.id ??= `${outfit}:${++known}`;
    probe.track('dressWorker', worker.id, figure, figure.walking > 0.5, performance.now());
  }
}
