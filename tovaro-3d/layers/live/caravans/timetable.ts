/** Where a caravan is by its timetable. */

import { clamp, type Polyline, wrap } from '../../../core/motion.ts';
import { type Pose, posOn, posSmooth } from '../marches/track.ts';
import type { Caravan } from './records.ts';

/** Tiles before the far end at which it slows down. */
const EASE = 1.5;

export interface Head {
  /** Tiles from the start of its route. */
  way: number;
  /** 1 on the road, towards 0 while it comes to a stand. */
  walking: number;
}

/** Null before its first departure. */
export function headAt({ departAt, period, speed, unload, track }: Caravan, now: number): Head | null {
  const since = (now - departAt) / 1000;
  const phase = period > 0 ? wrap(since, period) : since;
  if (phase < 0) return null;
  const way = phase * speed;
  const ease = Math.min(EASE, track.total);
  const past = way - (track.total - ease);
  if (past <= 0 || way >= track.total + unload * speed) return { way, walking: 1 };
  const walking = Math.exp(-past / ease);
  return { way: track.total - ease * walking, walking };
}

/** A cart that follows its ox out of the gate is not on the road yet: before and behind it, the way goes straight on. */
function posBeyond(track: Polyline, distance: number): Pose {
  const { x, z, yaw } = posOn(track, distance);
  const beyond = distance - clamp(distance, 0, track.total);
  return { x: x + beyond * Math.sin(yaw), z: z + beyond * Math.cos(yaw), yaw };
}

export const placeOn = (track: Polyline, distance: number): Pose => posSmooth(track, distance, 1, posBeyond);
