/** Small pets at work: they hammer, saw, stir, drill, bow, dance, sit, look around or walk, and make way for pets. */

import { approach, clamp, type Spot, smooth01, turnTowards } from '../../core/motion.ts';
import { probe } from '../../services/probe.ts';
import type { Crowd, Figure } from './figures/crowd.ts';
import type { Outfit } from './figures/outfits.ts';
import { keepTime, newStroll, roundOf, standing, strollOn, type Walker } from './pace.ts';

export type Act = 'hammer' | 'saw' | 'stir' | 'thrust' | 'bow' | 'dance' | 'sit' | 'idle' | 'walk' | 'circle';

/** A way to and fro, and where on it one is. */
interface Way {
  from: Spot;
  to: Spot;
  at: Spot;
}

/** A way around a middle; whoever begins elsewhere has another angle. */
interface Round {
  middle: Spot;
  r: number;
  angle: number;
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
  ...standing(),
  here: 1,
  ...told,
});

export const wayBetween = (from: Spot, to: Spot): Way => ({ from, to, at: { ...from } });

export const wayAround = (middle: Spot, r: number, angle = 0): Round => ({ middle, r, angle });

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

/** Tiles per second, on a way and around a middle, and the seconds of rest at the ends of a way. */
const WALK = 0.7;
const CIRCLE = 0.45;
const REST = 1.5;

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
function stride(figure: Figure, worker: Worker, dx: number, dz: number, speed: number, dt: number): void {
  const yaw = Math.atan2(dx, dz);
  worker.speed = speed * Math.abs(worker.pace);
  worker.walked += worker.speed * dt;
  worker.turned = turnTowards(worker.turned ?? yaw, yaw, approach(4, dt));
  figure.yaw = worker.turned;
  figure.step = 2 * Math.PI * part(worker.walked / (STRIDE * worker.size));
  figure.walking = Math.min(1, worker.speed / 0.25);
}

const stroll = newStroll();

function walk(figure: Figure, worker: Worker, way: Way, t: number, dt: number, pets: readonly Spot[]): void {
  const { from, to, at } = way;
  const length = Math.hypot(to.x - from.x, to.z - from.z);
  figure.x = from.x;
  figure.z = from.z;
  if (length < 0.01) return;
  strollOn(stroll, length, WALK, REST, t + worker.phase - worker.late);
  figure.x = at.x = from.x + (stroll.at / length) * (to.x - from.x);
  figure.z = at.z = from.z + (stroll.at / length) * (to.z - from.z);
  const sense = stroll.way * worker.heading;
  const dx = sense * (to.x - from.x);
  const dz = sense * (to.z - from.z);
  keepTime(worker, blockedBy(pets, figure, dx, dz), dt, roundOf(length, WALK, REST));
  stride(figure, worker, dx, dz, stroll.speed, dt);
}

function circle(figure: Figure, worker: Worker, round: Round, t: number, dt: number, pets: readonly Spot[]): void {
  const { middle, r } = round;
  const angle = round.angle + (CIRCLE * (t - worker.late)) / r;
  figure.x = middle.x + r * Math.cos(angle);
  figure.z = middle.z + r * Math.sin(angle);
  const dx = -Math.sin(angle) * worker.heading;
  const dz = Math.cos(angle) * worker.heading;
  keepTime(worker, blockedBy(pets, figure, dx, dz), dt, (2 * Math.PI * r) / CIRCLE);
  stride(figure, worker, dx, dz, CIRCLE, dt);
}

const figure: Figure = { x: 0, y: 0, z: 0, yaw: 0, pitch: 0, roll: 0, size: 1, fur: 0, step: 0, walking: 0, seed: 0 };
let known = 0;

/** Poses all of them for this frame. `t` is the server's time in seconds; walkers stop for `pets`, the others make way. */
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
      if (way) walk(figure, worker, way, t, dt, pets);
    } else if (act === 'circle') {
      if (round && round.r > 0) circle(figure, worker, round, t, dt, pets);
    } else if (!crowd.sees(figure)) {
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
