/** What the camera looks at: the own pet, another one, the head of a march, or a place. */

import type { Vector3 } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { CityContext } from '../context.ts';
import type { CityPet } from '../pets/pet.ts';
import { type CameraState, leaveMarch } from './state.ts';

export interface Subject {
  /** On the ground, and on the map. */
  at: Vector3;
  /** Whose face a close view shows. */
  hero: CityPet | undefined;
  /** It leads a march that the camera was told to follow. */
  marching: boolean;
  /** Somebody who is to be seen, not a place. */
  followed: boolean;
}

/** How long the camera waits for whom it was told to follow. */
const PET_PATIENCE_MS = 5000;
const MARCH_PATIENCE_MS = 15_000;

/** Whoever is not drawn yet may still come; who has gone does not. */
function expected(cam: CameraState, there: boolean, patience: number): boolean {
  cam.followSeen ||= there;
  return there || (!cam.followSeen && performance.now() - cam.followSince <= patience);
}

/** Finds this frame's subject; false while only the own pet is meant and has not shown. */
export function findSubject(ctx: CityContext, subject: Subject): boolean {
  const { cam, pets } = ctx;
  const { marches } = ctx.layers;
  const march = cam.followMarch;
  const leader = march && (cam.followSeen || marches.shows(march)) ? marches.leaderPos(march) : null;
  if (cam.followMarch && !expected(cam, leader !== null, MARCH_PATIENCE_MS)) leaveMarch(cam);
  const own = pets.get('__me');
  const focused = cam.focus ? pets.get(cam.focus) : undefined;
  if (cam.focus && !expected(cam, focused !== undefined, PET_PATIENCE_MS)) {
    cam.focus = null;
    cam.follow = true;
  }

  subject.marching = leader !== null;
  subject.hero = leader ? undefined : (focused ?? (cam.follow ? own : undefined));
  const { at, hero } = subject;
  let known = true;
  subject.followed = leader !== null || hero !== undefined;
  if (leader) at.set(leader.x, 0, leader.z);
  else if (hero) at.copy(hero.group.position).setY(0);
  else {
    // At the head of its army.
    const general = cam.follow ? ctx.own.place : null;
    at.copy(general?.position ?? cam.free).setY(0);
    subject.followed = general !== null;
    known = general !== null || !cam.follow || ctx.own.away;
  }
  // Records and hosts may name places that are none: whatever surrounds the camera is looked up tile by tile.
  const { width, height } = ctx.data.city;
  at.set(clamp(at.x, 0, width), 0, clamp(at.z, 0, height));
  // Should the own pet vanish, the camera stays where it was.
  if (subject.followed && !leader && cam.follow) cam.free.copy(at);
  return known;
}
