/** Where a wall, gate or tower has its face, which looks at the enemy. */

import { Vector3 } from 'three';
import { CELL, fwdYaw } from '../grid.ts';
import type { BuildingState } from '../squad.ts';
import { type LandState, scatter } from './state.ts';

/** How high guards stand on a wall. */
export const walkHeight = (level: number): number => (((1.6 + 0.3 * level) * CELL) / 3) * 1.05 - 0.12;

/** Gatehouses are as large as they are wide. */
export const gateScale = ({ w }: BuildingState): number => (w * CELL) / 4.6;

/** What happens to them is seen from before them only. */
export const hasFace = ({ kind }: BuildingState): boolean => kind === 'wall' || kind === 'gate';

export interface Face {
  yaw: number;
  /** Towards the enemy, and along the wall. */
  out: Vector3;
  along: Vector3;
  /** Half its width, and its height. */
  half: number;
  high: number;
  /** How far it stands before the building's middle. */
  depth: number;
}

export function faceOf(b: BuildingState): Face {
  const yaw = fwdYaw(b.side);
  const gate = b.kind === 'gate';
  const size = gateScale(b);
  return {
    yaw,
    out: new Vector3(Math.sin(yaw), 0, Math.cos(yaw)),
    along: new Vector3(Math.cos(yaw), 0, -Math.sin(yaw)),
    half: gate ? 1.75 * size : 0.45 * b.w * CELL,
    high: gate ? 3.2 * size : b.kind === 'arrow_tower' ? 2.8 : walkHeight(b.lv),
    depth: gate ? 0.82 * size : 0.52,
  };
}

/** A place on the face, this far along it, before it and up. */
export const onFace = (b: BuildingState, { along, out }: Face, side: number, ahead: number, high: number): Vector3 =>
  b.pos.clone().addScaledVector(along, side).addScaledVector(out, ahead).setY(high);

export const anywhereOn = (l: LandState, b: BuildingState, face: Face): Vector3 =>
  onFace(b, face, scatter(l, 2 * face.half), face.depth, 0.35 + l.ctx.rnd() * (face.high - 0.6));
