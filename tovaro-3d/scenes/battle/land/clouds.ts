/** Dust, smoke and splinters: soft on every tier, so that nobody takes them for rocks. */

import type { Group, Vector3 } from 'three';
import type { Quality } from '../../../core/quality.ts';
import { set } from '../../../core/set.ts';
import { createPuffs, type PuffOptions, type PuffPool } from '../../../services/gl/puffs.ts';
import type { BattleContext } from '../context.ts';
import type { LandState } from './state.ts';

export interface Clouds {
  readonly group: Group;
  /** The pool belongs to this tier. */
  tier: Quality;
  pool: PuffPool;
}

export function createClouds(group: Group, ctx: BattleContext): Clouds {
  const tier = ctx.tier();
  return { group, tier, pool: createPuffs(group, tier, ctx.rnd) };
}

export function renewClouds({ clouds, ctx }: LandState): void {
  if (clouds.tier === ctx.tier()) return;
  clouds.pool.dispose();
  set(clouds, createClouds(clouds.group, ctx));
}

export const clearClouds = ({ clouds }: LandState): void => clouds.pool.clear();

export const frameClouds = ({ clouds }: LandState, t: number): void => clouds.pool.update(t);

type Point = Pick<Vector3, 'x' | 'y' | 'z'>;

/** Earthy, unless it has a colour of its own. */
export function dust({ clouds }: LandState, at: Point, count: number, look: PuffOptions = {}): void {
  clouds.pool.emit(at, count, look);
}

/** It rises for a while, and grows to some `big` times a man's height. */
export function smoke({ clouds }: LandState, at: Point, count: number, col = 0x3a3430, big = 1): void {
  clouds.pool.emit(at, 2 * count, {
    col,
    size: 0.35 * big,
    size1: 1.7 * big,
    life: 2.6,
    up: 1,
    speed: 0.35,
    grav: -0.25,
    drag: 0.6,
    alpha: 0.55,
  });
}

/** Splinters of wood and stone fly out and fall. */
export function chips({ clouds }: LandState, at: Point, count: number, col: number, speed: number, size = 0.1): void {
  clouds.pool.emit(at, count, {
    col,
    size,
    size1: 0.8 * size,
    life: 0.9,
    up: 0.55 * speed,
    speed,
    grav: 11,
    drag: 0.3,
    alpha: 1,
  });
}
