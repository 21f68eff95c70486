/** The turn that brings a model's front from south to where its record faces. */

import { lookup } from '../../core/outside.ts';

const OFFICIAL = { north: Math.PI, east: Math.PI / 2, west: -Math.PI / 2 };
const PLOT = { ...OFFICIAL, south: 0, n: Math.PI, e: Math.PI / 2, s: 0, w: -Math.PI / 2 };

/** Official buildings and stalls are only turned by whole words. */
export function officialYaw(facing: unknown): number {
  return lookup(OFFICIAL, facing, 0);
}

/** Plots name their side by a word or its first letter. `otherwise` is the turn of those that name none. */
export function facingYaw(facing: unknown, otherwise = 0): number {
  return lookup(PLOT, facing, otherwise);
}
