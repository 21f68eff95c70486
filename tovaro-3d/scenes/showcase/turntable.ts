/** The camera that goes round the ship, and the swipes that call the next one. */

import { type PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '../../core/motion.ts';
import { finite, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { StageCamera } from '../stage/stage.ts';
import type { ShowcaseCommand } from './api.ts';

const HOME = { az: 0.75, el: 0.32, dist: 1 };
const PUSH = 0.004;

export interface Turntable extends StageCamera {
  /** A fixed view for pictures: none of the limits for fingers apply. */
  view(given: Unread<ShowcaseCommand>): void;
  /** The size of what is shown; nothing before the first ship. */
  apply(camera: PerspectiveCamera, ship?: { length: number; height: number }): void;
}

export function createTurntable(): Turntable {
  const at = { ...HOME };
  let custom = false;
  const target = new Vector3();

  const lift = (dy: number) => {
    at.el = clamp(at.el + PUSH * dy, 0.02, 1.35);
    custom = true;
  };
  return {
    // Sideways is for the next ship.
    orbit(dx, dy) {
      if (Math.abs(dy) > Math.abs(dx)) lift(dy);
    },
    tilt: lift,
    twist(da) {
      at.az -= da;
      custom = true;
    },
    zoom(f) {
      at.dist = clamp(at.dist / f, 0.35, 2.2);
      custom = true;
    },
    view({ az, el, dist }) {
      set(at, { az: finite(az, at.az), el: finite(el, at.el), dist: finite(dist, at.dist) });
      custom = true;
    },
    reset() {
      set(at, HOME);
      custom = false;
    },
    isCustom: () => custom,
    apply(camera, ship) {
      const full = ship ? Math.max(4, 0.95 * ship.length + 0.35 * ship.height) : 8;
      const away = full * at.dist * (camera.aspect < 1 ? Math.max(1.5, 1 / camera.aspect) : 1);
      target.set(0, ship ? 0.32 * ship.height : 1, 0);
      camera.position
        .set(Math.sin(at.az) * Math.cos(at.el), Math.sin(at.el), Math.cos(at.az) * Math.cos(at.el))
        .multiplyScalar(away)
        .add(target);
      camera.position.y = Math.max(0.4, camera.position.y);
      camera.lookAt(target);
      camera.updateProjectionMatrix();
    },
  };
}

const SWIPE_PX = 60;
const SWIPE_MS = 800;

/** Tells +1 for a swipe to the left and −1 for one to the right. */
export function onSwipe(canvas: HTMLElement, signal: AbortSignal, turn: (step: 1 | -1) => void): void {
  const down = new Set<number>();
  let start: PointerEvent | null = null;
  canvas.addEventListener(
    'pointerdown',
    (event) => {
      down.add(event.pointerId);
      start = down.size === 1 ? event : null;
    },
    { signal },
  );
  canvas.addEventListener(
    'pointerup',
    (event) => {
      down.delete(event.pointerId);
      const from = start;
      start = null;
      if (!from || event.button > 0) return;
      const [dx, dy] = [event.clientX - from.clientX, event.clientY - from.clientY];
      const across = Math.abs(dx) > SWIPE_PX && Math.abs(dx) > 1.5 * Math.abs(dy);
      if (across && event.timeStamp - from.timeStamp < SWIPE_MS) turn(dx < 0 ? 1 : -1);
    },
    { signal },
  );
  canvas.addEventListener(
    'pointercancel',
    () => {
      down.clear();
      start = null;
    },
    { signal },
  );
}
