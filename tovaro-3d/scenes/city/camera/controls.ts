/** How the host steers the camera, and what a city hands to the one that takes its place. */

import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { CityScene, KeptCamera } from '../api.ts';
import type { CityContext } from '../context.ts';
import { DEF_D, DEF_P } from '../settings.ts';
import { AUTO_YAW_MS, finestYaw } from './free-view.ts';
import { clampDist, DEFAULT_VIEW, focusOn, joinMarch, leaveMarch, setView, stayAt } from './state.ts';

type Controls = Pick<
  CityScene,
  | 'camera'
  | 'centerOn'
  | 'follow'
  | 'followMarch'
  | 'zoomBy'
  | 'setOverview'
  | 'resetCamera'
  | 'isCustom'
  | 'following'
  | 'followTarget'
  | 'overviewOn'
  | 'getCamera'
  | 'keepCamera'
  | 'resumeCamera'
>;

export function cameraControls(ctx: CityContext): Controls {
  const { cam, target } = ctx;

  return {
    camera({ yaw, pitch, dist }) {
      if (Number.isFinite(yaw)) {
        setView(cam, { yaw: yaw! });
        cam.aimed = true;
        cam.autoYawUntil = 0;
      }
      if (Number.isFinite(pitch)) setView(cam, { pitch: clamp(pitch!, 0.15, 1.35) });
      if (Number.isFinite(dist)) setView(cam, { dist: clampDist(ctx, dist!) });
    },
    centerOn(x, y) {
      if (!Number.isFinite(x) || !Number.isFinite(y)) return;
      stayAt(cam, { x: x + 0.5, z: y + 0.5 });
    },
    follow() {
      leaveMarch(cam);
      focusOn(ctx, '__me');
    },
    followMarch(id, close = false) {
      const { dist, pitch } = cam.goal ?? cam;
      cam.followView ??= { dist, pitch };
      joinMarch(cam, id || 'mine');
      cam.marchClose = close;
      if (close) cam.goal = { yaw: cam.yaw, pitch: 0.5, dist: DEF_D };
      else if (!cam.userZoomed) setView(cam, { dist: Math.max(30, dist), pitch: Math.max(0.85, pitch) });
    },
    zoomBy(factor) {
      const view = cam.goal ?? cam;
      if (factor > 0 && Number.isFinite(factor)) view.dist = clampDist(ctx, view.dist / factor);
    },
    setOverview(on) {
      cam.goal = null;
      setView(cam, on ? { dist: 0.85 * ctx.tier.overviewMax, pitch: 1.05 } : { dist: DEF_D, pitch: DEF_P });
    },
    resetCamera() {
      ctx.layers.gestures.stop();
      focusOn(ctx, '__me');
      const pet = ctx.pets.get('__me');
      cam.goal = { ...DEFAULT_VIEW };
      if (pet) cam.goal.yaw = finestYaw(ctx, pet.group.position, DEFAULT_VIEW.yaw);
      cam.autoYawUntil = performance.now() + AUTO_YAW_MS;
      cam.touched = false;
      cam.userZoomed = false;
    },

    isCustom: () => cam.touched || cam.focus !== null,
    following: () => cam.follow || cam.followMarch !== null,
    followTarget: () => cam.followMarch,
    overviewOn: () => ctx.overview,
    getCamera() {
      const { follow, yaw, pitch, dist } = cam;
      return { follow, x: target.x - 0.5, y: target.z - 0.5, yaw, pitch, dist };
    },

    keepCamera(): KeptCamera {
      const { follow, focus, followMarch, followView, marchClose, touched, userZoomed } = cam;
      const { yaw, pitch, dist } = cam.goal ?? cam;
      const whom = { follow, focus, followMarch, followView, marchClose };
      return { yaw, pitch, dist, ...whom, touched, userZoomed, x: target.x, z: target.z };
    },
    resumeCamera({ x, z, ...kept }) {
      set(cam, kept);
      cam.goal = null;
      cam.aimed = true;
      cam.free.set(x, 0, z);
      // Everybody who is followed has yet to be drawn by this scene.
      cam.followSince = performance.now();
      cam.followSeen = false;
    },
  };
}
