/**
 * Where the camera wants to stand: the nearer, the flatter and the higher it looks; the farther, the steeper, until
 * the whole city lies below it.
 */

import { Vector3 } from 'three';
import { clamp, lerp, smooth01 } from '../../../core/motion.ts';
import type { CityContext } from '../context.ts';
import type { CityPet } from '../pets/pet.ts';
import { NEAR_D } from '../settings.ts';
import { maxDist, minDist } from './state.ts';
import type { Subject } from './subject.ts';

/** The height of what is looked at from a usual distance, and in a close view without a pet. */
const WAIST = 1;
const KNEE = 0.6;
const EYE_HEIGHT = 0.95;
const eye = new Vector3();

function faceHeight(hero: CityPet | undefined): number {
  if (!hero) return KNEE;
  return hero.parts.eyes[0]?.getWorldPosition(eye).y ?? hero.group.position.y + EYE_HEIGHT;
}

export interface Stand {
  /** The point at the picture's centre. */
  look: Vector3;
  pitch: number;
  /** How much of it is a close-up, and how much the middle of the whole city, 0 to 1. */
  close: number;
  whole: number;
}

export function findStand(ctx: CityContext, { hero, marching }: Subject, stand: Stand): void {
  const { cam, target } = ctx;
  const { dist } = cam;
  const { width, height } = ctx.data.city;
  const { overviewMax } = ctx.tier;
  const nearest = minDist(ctx.camera.aspect);
  const close = smooth01((NEAR_D - dist) / (NEAR_D - nearest));
  const high = clamp((dist - 30) / 30, 0, 1);
  const whole = smooth01((dist - overviewMax) / Math.max(1, maxDist(ctx) - overviewMax));

  let pitch = Math.min(1.4, Math.max(cam.pitch, lerp(cam.pitch, 1.05, high)));
  pitch = lerp(pitch, 1.48, whole) * (1 - 0.78 * close);
  pitch = Math.min(1.42, pitch);
  // A march is seen over the city's walls, unless somebody wants it otherwise.
  if (marching && !cam.touched && !cam.marchClose) pitch = Math.max(0.95, pitch);

  const level = close > 0 ? lerp(WAIST, faceHeight(hero), close) : WAIST;
  stand.look.set(lerp(target.x, width / 2, whole), level, lerp(target.z, height / 2, whole));
  stand.pitch = pitch;
  stand.close = close;
  stand.whole = whole;
}
