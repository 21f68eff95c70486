/**
 * How the town's small folk get about. Where each is follows from server time, so that everybody sees the same; only
 * what it has waited for pets is the page's own.
 */

import { clamp, wrap } from '../../core/motion.ts';

/** One who walks for ever on the same way. */
export interface Walker {
  /** Seconds by which it is behind its time, since it has waited. */
  late: number;
  /** How fast its time runs: 1 as everybody's, 0 while it waits, below 0 on its way back. */
  pace: number;
  /** 1 as it would go by itself; -1 back where it came from. */
  heading: 1 | -1;
  /** The seconds that somebody has stood in its way. */
  blocked: number;
  /** Tiles per second. */
  speed: number;
  walked: number;
}

export const standing = (): Walker => ({ late: 0, pace: 1, heading: 1, blocked: 0, speed: 0, walked: 0 });

/** Seconds from a stand to full speed, and back. */
const RAMP = 0.5;
/** Whoever is blocked for longer turns back. */
const PATIENCE = 3;
/** By how much whoever is late goes faster, at most. */
const HURRY = 0.5;

/**
 * Lets its time go on. It stops where it is blocked and then hurries; when that lasts it goes back, until it is where it
 * would be by itself: after `period` seconds everybody is at the same place again.
 */
export function keepTime(one: Walker, isBlocked: boolean, dt: number, period: number, patience = PATIENCE): void {
  one.blocked = isBlocked ? one.blocked + dt : 0;
  if (one.blocked > patience) {
    one.heading = one.heading > 0 ? -1 : 1;
    one.blocked = 0;
  }
  const goal = isBlocked ? 0 : one.heading < 0 ? -1 : 1 + Math.min(HURRY, one.late);
  one.pace = clamp(goal, one.pace - dt / RAMP, one.pace + dt / RAMP);
  one.late = Math.max(0, one.late + (1 - one.pace) * dt);
  if (one.late < period) return;
  one.late = wrap(one.late, period);
  one.heading = 1;
}

/** How far somebody has come who walks `length` tiles from a stand to a stand, and how fast it goes. */
interface Step {
  at: number;
  speed: number;
}

/** The seconds that this takes. */
export const secondsFor = (length: number, speed: number): number => length / speed + Math.min(RAMP, length / speed);

/** Sets `step` to where it is after so many seconds. */
export function stepOn(step: Step, length: number, speed: number, seconds: number): void {
  const ramp = Math.min(RAMP, length / speed);
  const left = length / speed + ramp - seconds;
  const share = clamp(Math.min(seconds, left) / ramp, 0, 1);
  step.speed = speed * share;
  if (seconds < ramp) step.at = (speed * ramp * share * share) / 2;
  else if (left < ramp) step.at = length - (speed * ramp * share * share) / 2;
  else step.at = speed * (seconds - ramp / 2);
}

/** Somebody who goes to and fro on a way of `length` tiles, and rests before it turns. */
export interface Stroll extends Step {
  /** Where it looks: 1 to the end of the way, -1 to its start. */
  way: 1 | -1;
  /** The seconds since it has turned around; at most its rest. */
  rested: number;
}

export const newStroll = (): Stroll => ({ at: 0, speed: 0, way: 1, rested: 0 });

/** The seconds until it is back. */
export const roundOf = (length: number, speed: number, rest: number): number => 2 * (rest + secondsFor(length, speed));

export function strollOn(stroll: Stroll, length: number, speed: number, rest: number, seconds: number): void {
  const half = roundOf(length, speed, rest) / 2;
  const now = wrap(seconds, 2 * half);
  const isBack = now >= half;
  const since = isBack ? now - half : now;
  stroll.way = isBack ? -1 : 1;
  stroll.rested = Math.min(since, rest);
  stepOn(stroll, length, speed, Math.max(0, since - rest));
  if (isBack) stroll.at = length - stroll.at;
}
