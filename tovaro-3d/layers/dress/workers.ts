/** Small pets at work: they hammer, saw, stir, drill, bow, dance, sit, look around or walk, and make way for pets. */

import { approach, clamp, type Spot, smooth01, turnTowards } from '../../core/motion.ts';
import { set } from '../../core/set.ts';
import { probe } from '../../services/probe.ts';
import type { Crowd, Figure } from './figures/crowd.ts';
import type { Outfit } from './figures/outfits.ts';

export type Act = 'hammer' | 'saw' | 'stir' | 'thrust' | 'bow' | 'dance' | 'sit' | 'idle' | 'walk' | 'circle';

/** A way to and fro, and how far along it one is. */
export interface Way {
  from: Spot;
  to: Spot;
  /** 0 at `from`, 1 at `to`, and where one is heading: 1 or -1. */
  along: number;
  heading: number;
  rest: number;
}

/** A way around a middle; it heads on clockwise with 1, back with -1. */
export interface Round {
  middle: Spot;
  r: number;
  angle: number;
  heading: number;
}

/** One at work. Its walking state lasts from frame to frame. */
export interface Worker extends Spot {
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
  /** For those who walk: tiles per second, the way walked, the seconds somebody has stood in it, the yaw shown. */
  speed: number;
  walked: number;
  blocked: number;
  /** How much of somebody who stands still is there, 0 to 1: the rest has made way for a pet. */
  here: number;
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
  speed: 0,
  walked: 0,
  blocked: 0,
  here: 1,
  ...told,
});

export const wayBetween = (from: Spot, to: Spot): Way => ({ from, to, along: 0, heading: 1, rest: 0 });

/** A round of `r` tiles; those with another phase begin elsewhere. */
export const wayAround = (middle: Spot, r: number, phase = 0): Round => ({
  middle,
  r,
  heading: 1,
  angle: (CIRCLE * phase) / r,
});

/** How far a figure of size 1 walks in one cycle of its legs. */
export const STRIDE = 0.42;

/** Whoever stands still makes way for a pet that comes this near, in so many seconds: before it is there. */
const ROOM = 1.2;
const LEAVING = 0.3;

/** The share of its size that somebody has who makes way for pets, and comes back when they have gone. */
export function makeWay(one: Spot & Pick<Worker, 'here'>, pets: readonly Spot[], dt: number): number {
  const meets = pets.some(({ x, z }) => Math.hypot(x - one.x, z - one.z) < ROOM);
  one.here = clamp(one.here + (meets ? -dt : dt) / LEAVING, 0, 1);
  return smooth01(one.here);
}

/** Names those who have the same work in the same place. */
export const workOf = ({ outfit, act, x, z, way, round }: Worker): string =>
  JSON.stringify([outfit, act, x, z, way?.from, way?.to, round?.middle, round?.r]);

const WALK = 0.7;
const CIRCLE = 0.45;
/** Seconds of rest at the end of a way. */
const REST = 1.5;
/** Whoever is blocked for longer turns back. */
const PATIENCE = 3;

/** Whether a pet stands in the way of a figure that heads along (dx, dz). */
export function blockedBy(pets: readonly Spot[], { x, z }: Spot, dx: number, dz: number): boolean {
  const length = Math.hypot(dx, dz);
  if (length === 0) return false;
  const [ux, uz] = [dx / length, dz / length];
  return pets.some((pet) => {
    const ahead = (pet.x - x) * ux + (pet.z - z) * uz;
    return ahead > 0.05 && ahead <= 1.4 && Math.abs((pet.x - x) * uz - (pet.z - z) * ux) < 0.7;
  });
}

/** A speed on its way to another, in so many tiles per second and second. */
const towards = (speed: number, goal: number, faster: number, slower: number) =>
  goal > speed ? Math.min(goal, speed + faster) : Math.max(goal, speed - slower);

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

/** Puts a figure on its way: it turns to where it goes, and its legs follow the way walked. */
function stride(figure: Figure, worker: Worker, x: number, z: number, dx: number, dz: number, dt: number): void {
  const yaw = Math.atan2(dx, dz);
  worker.turned = turnTowards(worker.turned ?? yaw, yaw, approach(4, dt));
  figure.x = x;
  figure.z = z;
  figure.yaw = worker.turned;
  figure.step = 2 * Math.PI * part(worker.walked / (STRIDE * worker.size));
  figure.walking = Math.min(1, worker.speed / 0.25);
}

/** Counts how long somebody has been in the way; true when it is time to turn back. */
function givesUp(worker: Worker, blocked: boolean, dt: number): boolean {
  worker.blocked = blocked ? worker.blocked + dt : 0;
  if (worker.blocked <= PATIENCE || worker.speed >= 0.05) return false;
  worker.blocked = 0;
  return true;
}

function walk(figure: Figure, worker: Worker, way: Way, dt: number, pets: readonly Spot[]): void {
  const [wx, wz] = [way.to.x - way.from.x, way.to.z - way.from.z];
  const length = Math.hypot(wx, wz);
  if (length < 0.01) {
    figure.x = way.from.x;
    figure.z = way.from.z;
    return;
  }
  if (way.rest > 0) {
    way.rest -= dt;
    worker.speed = 0;
  } else {
    const left = length * (way.heading > 0 ? 1 - way.along : way.along);
    const here = { x: way.from.x + way.along * wx, z: way.from.z + way.along * wz };
    const blocked = blockedBy(pets, here, wx * way.heading, wz * way.heading);
    if (givesUp(worker, blocked, dt)) way.heading = -way.heading;
    // Brakes into the end.
    const goal = blocked ? 0 : Math.min(WALK, Math.sqrt(1.8 * Math.max(0, left)));
    worker.speed = towards(worker.speed, goal, 1.2 * dt, 1.6 * dt);
    const step = Math.min(worker.speed * dt, left);
    way.along += (way.heading * step) / length;
    worker.walked += step;
    if (left <= 0.01 && worker.speed < 0.08) {
      way.heading = -way.heading;
      way.rest = REST;
    }
  }
  const [x, z] = [way.from.x + way.along * wx, way.from.z + way.along * wz];
  stride(figure, worker, x, z, wx * way.heading, wz * way.heading, dt);
}

function circle(figure: Figure, worker: Worker, round: Round, dt: number, pets: readonly Spot[]): void {
  const { middle, r } = round;
  const point = () => ({ x: middle.x + r * Math.cos(round.angle), z: middle.z + r * Math.sin(round.angle) });
  const ahead = (): [number, number] => [-Math.sin(round.angle) * round.heading, Math.cos(round.angle) * round.heading];
  const blocked = blockedBy(pets, point(), ...ahead());
  if (givesUp(worker, blocked, dt)) round.heading = -round.heading;
  worker.speed = towards(worker.speed, blocked ? 0 : CIRCLE, 0.9 * dt, 1.2 * dt);
  round.angle += (round.heading * worker.speed * dt) / r;
  worker.walked += worker.speed * dt;
  const { x, z } = point();
  stride(figure, worker, x, z, ...ahead(), dt);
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
    const { x, y, z, yaw, size, fur, phase, act, way, round, outfit } = worker;
    set(figure, { x, y, z, yaw, size, fur, pitch: 0, roll: 0, step: 0, walking: 0, seed: phase });
    if (act === 'walk') {
      if (way) walk(figure, worker, way, dt, pets);
    } else if (act === 'circle') {
      if (round && round.r > 0) circle(figure, worker, round, dt, pets);
    } else {
      figure.size *= makeWay(worker, pets, dt);
      if (figure.size === 0) continue;
      ACTS[act](figure, t + phase);
    }
    const shown = crowd.push(outfit, figure);
    if (!shown || !probe.on || (act !== 'walk' && act !== 'circle')) continue;
    worker.id ??= `${outfit}:${++known}`;
    probe.track('dressWorker', worker.id, figure.x, figure.z, null, figure.walking > 0.5, performance.now());
  }
}
