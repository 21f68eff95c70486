/** Where men fell and flags went down, for the look around after the battle. */

import type { Vector3 } from 'three';
import { fewer } from '../context.ts';
import { type LandState, scatter } from './state.ts';

export interface Wreck {
  at: Vector3;
  /** 0 spear, 1 shield, 2 blade, 3 helmet. */
  kind: number;
  yaw: number;
}

export interface FallenFlag {
  at: Vector3;
  colour: number;
  yaw: number;
}

/**
 * `men` holds each squad's strength at the last count, and `fallen` the squads whose flag already
 * lies, so that none drops a second one.
 */
export interface Losses {
  readonly men: Map<string, number>;
  wrecks: Wreck[];
  flags: FallenFlag[];
  readonly fallen: Set<string>;
}

export const createLosses = (): Losses => ({ men: new Map(), wrecks: [], flags: [], fallen: new Set() });

export function clearLosses({ losses }: LandState): void {
  losses.men.clear();
  losses.fallen.clear();
  losses.wrecks = [];
  losses.flags = [];
}

const MOST = 160;

/**
 * Works on a clone, so the given point stays as it is, and puts the result on the ground at height
 * 0.
 */
const near = (l: LandState, p: Vector3, by: number): Vector3 => {
  const at = p.clone();
  return at.set(at.x + scatter(l, by), 0, at.z + scatter(l, by));
};

/** A thing that somebody dropped around a place. */
export const dropped = (l: LandState, p: Vector3, by: number): Wreck => ({
  at: near(l, p, by),
  kind: Math.floor(4 * l.ctx.rnd()),
  yaw: 6.28 * l.ctx.rnd(),
});

export const flagDown = (l: LandState, p: Vector3, colour: number): FallenFlag => ({
  at: near(l, p, 1),
  colour: colour || 0xd8382a,
  yaw: 6.28 * l.ctx.rnd(),
});

export function rememberMen({ ctx, losses }: LandState): void {
  for (const u of ctx.units.values()) losses.men.set(u.id, u.men);
}

/** Once a step. */
export function countLosses(l: LandState): void {
  const { ctx, losses } = l;
  for (const u of ctx.units.values()) {
    // A squad that is not yet known has lost nothing. A loss of 9 men leaves ceil(9 / 4) = 3
    // pieces, a loss of 30 only the 4 that one step allows, and a gain leaves none.
    const lost = (losses.men.get(u.id) ?? u.men) - u.men;
    const at = ctx.cellPos(u.to.x, u.to.y);
    if (lost > 0 && !u.machine)
      for (let i = Math.min(4, Math.ceil(lost / 4)); i > 0 && losses.wrecks.length < MOST; i--)
        losses.wrecks.push(dropped(l, at, 2));
    const beaten = u.dead || u.state === 'dead' || u.state === 'rout';
    // Machines and commanders drop no flag, nor do squads that are leaving.
    if (!beaten || u.leaving || u.machine || u.kind === 'commander' || losses.fallen.has(u.id)) continue;
    losses.fallen.add(u.id);
    losses.flags.push(flagDown(l, at, u.teamColor));
  }
  // Comes last, because the loop above still needs the old numbers.
  rememberMen(l);
}

/** So many pieces and flags lie on the field in the end. */
export const roomFor = (l: LandState) => ({ pieces: fewer(l, 15, 35), flags: fewer(l, 12, 28) });
