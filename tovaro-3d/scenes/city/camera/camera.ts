/** Moves the camera, frame by frame: what to look at, where to stand, what stands in the way. */

import { Vector3 } from 'three';
import { clamp, damp, lerp, shortAngle, turnTowards } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { Gestures } from '../../../services/input/gestures.ts';
import { createGrip } from '../../../services/input/grip.ts';
import type { CityContext } from '../context.ts';
import { updateVegCut } from '../veg-cut.ts';
import { AUTO_YAW_MS, createFirstView, turnToFreeView } from './free-view.ts';
import { isHidden, newObstacles, openSight, place } from './obstacles.ts';
import { findStand, type Stand } from './stand.ts';
import { clampDist, followsNobody } from './state.ts';
import { findSubject, type Subject } from './subject.ts';

/** How long the scene waits for its own pet before it shows the free point. */
const PATIENCE_MS = 5000;
/** The frames that find out what is in the way before the first picture is drawn. */
const CUT_FRAMES = 2;
/** The fastest that a view turns by itself, in radians a second. */
const TURN = 2;
/** Farther than this the camera jumps. */
const GLIDE = 20;

interface CityCamera {
  /** Chooses what to look at and glides there; after the pets have been placed. False while there is nothing yet. */
  aim(): boolean;
  /** Places the camera; after the layers have moved. */
  compose(): void;
}

/** `isBare` says whether something around has yet to be built. */
export function createCamera(
  ctx: CityContext,
  hands: Pick<Gestures, 'busy' | 'tick' | 'held'>,
  isBare: () => boolean,
): CityCamera {
  const { cam, camera, target } = ctx;
  const bornAt = performance.now();
  const subject: Subject = { at: new Vector3(), hero: undefined, marching: false, followed: false };
  const stand: Stand = { look: new Vector3(), pitch: 0, close: 0, whole: 0 };
  const obstacles = newObstacles(ctx);
  const chooseFirstView = createFirstView(ctx, isBare);
  const grip = createGrip(ctx.renderer.domElement, camera, hands);
  let ready = false;
  let last = bornAt;
  let walkedAt = Number.NEGATIVE_INFINITY;
  let dt = 0;

  function cutTo(at: Vector3): void {
    target.copy(at);
    obstacles.cutUntil = ctx.tick + CUT_FRAMES;
  }

  function aim(): boolean {
    const now = performance.now();
    const known = findSubject(ctx, subject);
    if (!ready) {
      if (!known && now - bornAt < PATIENCE_MS) return false;
      ready = true;
      last = now;
      cutTo(subject.at);
    }
    const elapsed = Math.max(0, (now - last) / 1000);
    last = now;
    if (target.distanceTo(subject.at) > GLIDE) cutTo(subject.at);
    else target.lerp(subject.at, damp(7.7, Math.min(0.1, elapsed)));
    dt = Math.min(0.05, elapsed);
    hands.tick(elapsed);
    grip.take(followsNobody(ctx));
    // An army that does not show yet has no view to glide to.
    if (!cam.followMarch || cam.followSeen) glide(ctx, dt);
    cam.dist = clampDist(ctx, cam.dist);
    return true;
  }

  /** Who zooms in on a pet gets to see its face. */
  function turnToFace(): void {
    const { hero } = subject;
    if (hero && cam.zoomingIn > 0 && stand.close > 0.35 && performance.now() - cam.turnAt > 1500)
      cam.yaw = turnTowards(cam.yaw, hero.group.rotation.y, damp(2.2 * stand.close, dt));
    cam.zoomingIn = Math.max(0, cam.zoomingIn - dt);
  }

  /** Where a walk of the own pet ends behind a roof, the view may turn as on entry, unless the host has chosen it. */
  function findAfterWalk(): void {
    const { hero } = subject;
    if (!hero?.mine || cam.aimed) return;
    if (hero.entry.moving) walkedAt = last;
    else if (last - walkedAt < AUTO_YAW_MS && isHidden(ctx, stand)) cam.autoYawUntil = walkedAt + AUTO_YAW_MS;
  }

  /** From far away, near and far planes have to give way. */
  function fitDepth(): void {
    const { dist } = cam;
    const near = dist > 150 ? Math.min(2, 0.004 * dist) : 0.1;
    const far = Math.max(200, 2.6 * dist);
    if (camera.near !== near || camera.far !== far) {
      camera.near = near;
      camera.far = far;
      camera.updateProjectionMatrix();
    }
  }

  /** Who follows nobody moves the town under the fingers; the less, the more of it there is to see. */
  function goAlong(): void {
    const slip = grip.slip();
    if (!slip) return;
    const { width, height } = ctx.data.city;
    const share = Math.max(1e-3, 1 - stand.whole);
    const { x, z } = target;
    target.set(clamp(x + slip.x / share, 0, width), 0, clamp(z + slip.z / share, 0, height));
    cam.free.copy(target);
    const way = slip.set(target.x - x, 0, target.z - z).multiplyScalar(share);
    stand.look.add(way);
    camera.position.add(way);
  }

  function compose(): void {
    chooseFirstView(subject.at);
    findStand(ctx, subject, stand);
    turnToFace();
    fitDepth();
    place(ctx, obstacles, subject, stand, dt);
    goAlong();
    updateVegCut(ctx, stand.look.y);
    findAfterWalk();
    turnToFreeView(ctx, hands.busy());
    openSight(ctx, obstacles, subject, stand, dt);
  }

  return { aim, compose };
}

/** Eases towards the goal, and takes it over once it is near. */
function glide({ cam }: CityContext, dt: number): void {
  const { goal } = cam;
  if (!goal) return;
  const k = damp(5.5, dt);
  const turn = shortAngle(goal.yaw - cam.yaw);
  cam.yaw += clamp(k * turn, -TURN * dt, TURN * dt);
  cam.pitch = lerp(cam.pitch, goal.pitch, k);
  cam.dist = Math.exp(lerp(Math.log(cam.dist), Math.log(goal.dist), k));
  const near = Math.abs(shortAngle(goal.yaw - cam.yaw)) < 0.003 && Math.abs(goal.pitch - cam.pitch) < 0.003;
  if (!near || Math.abs(goal.dist - cam.dist) >= 0.02) return;
  set(cam, goal);
  cam.goal = null;
}
