/** Which guns shoot, where their balls come down, and what that looks like. */

import type { Vector3 } from 'three';
import type { Muzzle } from './api.ts';
import type { NavalState } from './state.ts';

/** The gun ports that bear on a target, at most `count`; with 0 the ship only turns its side. */
export function guns(_n: NavalState, _id: string, _target: Vector3, _count: number, _t: number): Muzzle[] {
  return [];
}

export function aimPoint(_n: NavalState, _id: string, _hit: boolean, _part?: string): Vector3 | null {
  return null;
}

export function impact(_n: NavalState, _id: string, _at: Vector3, _hit: boolean, _t: number): void {}
