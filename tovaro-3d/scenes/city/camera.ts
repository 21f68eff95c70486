/**
 * The camera orbits a hero, from its face up to the whole city: the nearer, the flatter and the higher the
 * look point; the farther, the steeper. Buildings in between pull it in or lift it over them.
 */

import { Fog, Vector3 } from 'three';
import { clamp, damp, lerp, shortAngle, smooth01, turnTowards } from '../../core/motion.ts';
import type { CameraState, CityContext } from './context.ts';
import { castOcc, insideBuilding } from './occlusion.ts';
import type { CityPet } from './pets/pet.ts';
import { DEF_D, DEF_P, FOV, NEAR_D } from './settings.ts';
import { updateVegCut } from './veg-cut.ts';

/** How long the scene waits for its own pet before it shows the free point. */
const PATIENCE_MS = 5000;
const MARCH_PATIENCE_MS = 15_000;
const AUTO_YAW_MS = 3000;
const EYE_HEIGHT = 0.95;
/** The frames that find out what is in the way before the first picture is drawn. */
const CUT_FRAMES = 2;
const TAN = Math.tan((FOV * Math.PI) / 360);

export function newCameraState(): CameraState {
  return {
    yaw: 0.75 * Math.PI,
    pitch: DEF_P,
    dist: DEF_D,
    follow: true,
    free: new Vector3(96, 0, 96),
    followMarch: null,
    followSince: 0,
    followSeen: false,
    marchClose: false,
    followView: null,
    focus: null,
    touched: false,
    userZoomed: false,
    turnAt: 0,
    autoYawUntil: 0,
    aimed: false,
    zoomingIn: 0,
    goal: null,
    col: Number.POSITIVE_INFINITY,
  };
}

/** The nearest distance: the face must fit in portrait, too. */
export function minDist(aspect: number): number {
  return Math.max(1.55, 0.66 / (TAN * Math.min(1, aspect)));
}

/** The farthest distance: the whole city fits. */
export function maxDist(ctx: CityContext): number {
  const { width, height } = ctx.data.city;
  const t = 2 * TAN;
  const fit = 1.08 * Math.max(height / t, width / (t * Math.max(0.3, ctx.camera.aspect)));
  return Math.max(ctx.tier.overviewMax, Math.min(1800, fit));
}

export function clampDist(ctx: CityContext, dist: number): number {
  return clamp(dist, minDist(ctx.camera.aspect), maxDist(ctx));
}

export interface CityCamera {
  /** Whether the scene may draw: the camera knows what it looks at. */
  ready(): boolean;
  /** Chooses what to look at and glides there; after the pets have been placed. False while not ready. */
  aim(): boolean;
  /** Places the camera; after the layers have moved. */
  compose(): void;
}

export function createCamera(ctx: CityContext, busy: () => boolean, inertia: (dt: number) => void): CityCamera {
  const { cam, camera, target } = ctx;
  const bornAt = performance.now();
  let ready = false;
  let last = bornAt;
  let dt = 0;
  let lift = 0;
  let liftWant = 0;
  let reach = Number.POSITIVE_INFINITY;
  /** What keeps the camera out of buildings, and how much of it has been reached. */
  let outWant = 0;
  let outLift = 0;
  /** Until then the view is cut, not moved: nothing has been shown from where the camera stands now. */
  let cutUntil = 0;
  let onMarch = false;
  let hero: CityPet | undefined;
  const wanted = new Vector3();
  const eye = new Vector3();

  /** The direction from the look point to the camera. */
  const toward = (yaw: number, pitch: number) =>
    [Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch)] as const;

  function clearView(yaw: number, pitch: number, dist: number, at: Vector3): boolean {
    return castOcc(ctx, at.x, 1, at.z, ...toward(yaw, pitch), dist + 0.3) >= dist + 0.29;
  }

  function choose(): boolean {
    const { marches } = ctx.layers;
    onMarch = false;
    if (cam.followMarch) {
      const leader = marches.leaderPos(cam.followMarch);
      if (leader) {
        cam.followSeen = true;
        onMarch = true;
        wanted.set(leader.x, 0, leader.z);
      } else if (cam.followSeen || performance.now() - cam.followSince > MARCH_PATIENCE_MS) {
        cam.followMarch = null;
        if (cam.followView && !cam.userZoomed) Object.assign(cam, cam.followView);
        cam.followView = null;
      }
    }
    if (cam.focus && !ctx.pets.has(cam.focus)) {
      cam.focus = null;
      cam.follow = true;
    }
    const own = ctx.pets.get('__me');
    const focused = cam.focus ? ctx.pets.get(cam.focus) : undefined;
    hero = onMarch ? undefined : (focused ?? (cam.follow ? own : undefined));
    if (onMarch) return true;
    if (hero) {
      wanted.copy(hero.group.position).setY(0);
      // Should the own pet vanish for a moment, the camera stays where it was.
      if (cam.follow) cam.free.copy(wanted);
      return true;
    }
    const key = ctx.data.me?.pet?.key;
    const leads = cam.follow && !own && ((key !== undefined && marches.leads(key)) || marches.leadsMine());
    const column = leads ? marches.leaderPos('mine') : null;
    if (column) wanted.set(column.x, 0, column.z);
    else wanted.copy(cam.free);
    return column !== null || !cam.follow;
  }

  /** The first picture looks into the city along a free line of sight. */
  function enter(): void {
    target.copy(wanted);
    if (cam.aimed) return;
    cam.autoYawUntil = performance.now() + AUTO_YAW_MS;
    const pinned = (globalThis as { __quilNoEntryYaw?: unknown }).__quilNoEntryYaw;
    if (!ctx.pets.has('__me') || !cam.follow || cam.touched || pinned) return;
    const { width, height } = ctx.data.city;
    const [dx, dz] = [width / 2 - wanted.x, height / 2 - wanted.z];
    const length = Math.hypot(dx, dz);
    if (length <= 12) return;
    const inward = Math.atan2(-dx, -dz);
    const share = (yaw: number) => (-Math.sin(yaw) * dx - Math.cos(yaw) * dz) / length;
    if (share(cam.yaw) >= 0.35) return;
    const tries = Array.from({ length: 9 }, (_, k) => [inward + 0.3 * k, inward - 0.3 * k]).flat();
    const free = tries.find((yaw) => share(yaw) > 0.3 && clearView(yaw, cam.pitch, cam.dist, wanted));
    cam.yaw = free ?? inward;
    if (cam.goal) cam.goal.yaw = cam.yaw;
  }

  function glide(): void {
    const { goal } = cam;
    if (!goal) return;
    const k = damp(5.5, dt);
    cam.yaw = turnTowards(cam.yaw, goal.yaw, k);
    cam.pitch = lerp(cam.pitch, goal.pitch, k);
    cam.dist = Math.exp(lerp(Math.log(cam.dist), Math.log(goal.dist), k));
    const near = Math.abs(shortAngle(goal.yaw - cam.yaw)) < 0.003 && Math.abs(goal.pitch - cam.pitch) < 0.003;
    if (!near || Math.abs(goal.dist - cam.dist) >= 0.02) return;
    Object.assign(cam, goal);
    cam.goal = null;
  }

  function aim(): boolean {
    const now = performance.now();
    const known = choose();
    if (!ready) {
      if (!known && now - bornAt < PATIENCE_MS) return false;
      ready = true;
      last = now;
      cutUntil = ctx.tick + CUT_FRAMES;
      enter();
    }
    const elapsed = Math.max(0, (now - last) / 1000);
    last = now;
    if (target.distanceTo(wanted) > 20) {
      target.copy(wanted);
      cutUntil = ctx.tick + CUT_FRAMES;
    } else target.lerp(wanted, damp(7.7, Math.min(0.1, elapsed)));
    dt = Math.min(0.05, elapsed);
    inertia(dt);
    glide();
    cam.dist = clampDist(ctx, cam.dist);
    return true;
  }

  /** Places the camera at a pitch around a look point; never below the ground. */
  function put(look: Vector3, pitch: number, dist: number): void {
    const [x, y, z] = toward(cam.yaw, pitch);
    camera.position.set(look.x + x * dist, Math.max(0.16, y * dist + look.y), look.z + z * dist);
  }

  /** Eases what keeps obstacles away: at once after a cut, else fast enough that they hardly show. */
  const evade = (from: number, to: number) => (ctx.tick <= cutUntil ? to : lerp(from, to, damp(9, dt)));

  /** Rises until the camera stands outside, and sinks back slowly where there is room. */
  function stayOutside(look: Vector3, pitch: number, dist: number): void {
    const insideAt = (lift: number): boolean => {
      put(look, Math.min(1.45, pitch + lift), dist);
      return insideBuilding(ctx, camera.position.x, camera.position.y, camera.position.z);
    };
    if (insideAt(outWant)) {
      for (let i = 0; i < 16 && pitch + outWant < 1.45; i++) {
        outWant += 0.06;
        if (!insideAt(outWant)) break;
      }
    } else if (outWant > 0) {
      const lower = Math.max(0, outWant - 0.6 * dt);
      if (!insideAt(lower)) outWant = lower;
    }
    outLift = outLift < outWant ? evade(outLift, outWant) : outWant;
    put(look, Math.min(1.45, pitch + outLift), dist);
    camera.lookAt(look);
  }

  /** Turns the default view away from a house that stands in it. */
  function findFreeView(): void {
    if (ctx.tick % 6 !== 0 || performance.now() >= cam.autoYawUntil || cam.touched || busy() || ctx.overview) return;
    const { yaw, pitch, dist } = cam.goal ?? cam;
    if (clearView(yaw, pitch, dist, target)) return;
    for (let k = 1; k <= 10; k++)
      for (const side of [yaw + 0.314 * k, yaw - 0.314 * k])
        if (clearView(side, pitch, dist, target)) {
          cam.goal = { yaw: side, pitch, dist };
          return;
        }
  }

  /** Looks for obstacles behind the hero and decides how far to come in and how far to rise. */
  function feelBack(lookHeight: number, pitch: number): void {
    if (ctx.overview || cam.dist >= 70) {
      reach = Number.POSITIVE_INFINITY;
      liftWant = 0;
      return;
    }
    if (ctx.tick % 2 !== 0) return;
    const cast = (p: number) => castOcc(ctx, target.x, lookHeight, target.z, ...toward(cam.yaw, p), cam.dist + 0.3);
    const free = cam.dist + 0.29;
    const hit = cast(pitch);
    const base = pitch - lift;
    if (hit >= cam.dist + 0.3) {
      reach = Number.POSITIVE_INFINITY;
      if (liftWant <= 0) return;
      const lower = base + liftWant - 0.1;
      if (lower <= base || cast(lower) >= free) liftWant = Math.max(0, liftWant - 0.1);
      return;
    }
    const floor = Math.max(0.8 * minDist(camera.aspect), Math.min(cam.dist, cam.touched ? 4 : 0.6 * DEF_D));
    reach = Math.max(floor, hit - 0.35);
    if (hit - 0.35 >= floor) return;
    liftWant = Math.max(0, 1.05 - base);
    for (let p = pitch + 0.1; p <= 1.06; p += 0.1)
      if (cast(p) >= free) {
        liftWant = p - base;
        break;
      }
  }

  function compose(): void {
    const { dist } = cam;
    const { width, height } = ctx.data.city;
    const far = maxDist(ctx);
    const { overviewMax } = ctx.tier;
    const ovK = clamp((dist - 30) / 30, 0, 1);
    const farK = dist > overviewMax ? smooth01((dist - overviewMax) / Math.max(1, far - overviewMax)) : 0;
    const nearK = smooth01((NEAR_D - dist) / (NEAR_D - minDist(camera.aspect)));

    let lookHeight = 1;
    if (hero && nearK > 0) {
      const first = hero.parts.eyes[0];
      const y = first ? first.getWorldPosition(eye).y : hero.group.position.y + EYE_HEIGHT;
      lookHeight = lerp(1, y, nearK);
    } else if (nearK > 0) lookHeight = 1 - 0.4 * nearK;

    let pitch = Math.min(1.4, Math.max(cam.pitch, lerp(cam.pitch, 1.05, ovK)));
    pitch = lerp(pitch, 1.48, farK) * (1 - 0.78 * nearK);
    pitch = Math.min(1.42, pitch + lift);
    if (onMarch && !cam.touched && !cam.marchClose) pitch = Math.max(0.95, pitch);

    if (hero && cam.zoomingIn > 0 && nearK > 0.35 && performance.now() - cam.turnAt > 1500)
      cam.yaw = turnTowards(cam.yaw, hero.group.rotation.y, damp(2.2 * nearK, dt));
    cam.zoomingIn = Math.max(0, cam.zoomingIn - dt);

    const near = dist > 150 ? Math.min(2, 0.004 * dist) : 0.1;
    const horizon = Math.max(200, 2.6 * dist);
    if (camera.near !== near || camera.far !== horizon) {
      camera.near = near;
      camera.far = horizon;
      camera.updateProjectionMatrix();
    }
    const look = eye.set(lerp(target.x, width / 2, farK), lookHeight, lerp(target.z, height / 2, farK));
    stayOutside(look, pitch, Math.min(dist, cam.col || dist));
    updateVegCut(ctx, lookHeight);
    const { fog } = ctx.scene;
    if (ctx.overview && dist > 0.8 * overviewMax && fog instanceof Fog) {
      fog.near = Math.max(fog.near, 1.3 * dist);
      fog.far = Math.max(fog.far, 3 * dist);
    }

    findFreeView();
    feelBack(lookHeight, pitch);
    lift = lerp(lift, liftWant, damp(3, dt));
    if (reach < cam.col) cam.col = evade(Math.min(cam.col, dist), reach);
    else if (Number.isFinite(cam.col)) {
      cam.col = lerp(cam.col, Math.min(reach, dist + 0.5), damp(3, dt));
      if (cam.col >= dist) cam.col = Number.POSITIVE_INFINITY;
    }
  }

  return { ready: () => ready, aim, compose };
}
