/** Hands and keys on the city's canvas: they only change the camera's state, the frame moves the camera. */

import { clamp } from '../../core/motion.ts';
import { createGestures, type Gestures } from '../../services/input/gestures.ts';
import { createNearing } from '../../services/input/grip.ts';
import { clampDist, followsNobody, stayAt } from './camera/state.ts';
import type { CityContext } from './context.ts';

const KEY_TURN = 0.15;
const KEY_ZOOM = 1.15;

export function listen(ctx: CityContext, tap: (event: PointerEvent) => void): Gestures {
  const { cam, camera, target } = ctx;
  const canvas = ctx.renderer.domElement;
  const { signal } = ctx.abort;
  const nearing = createNearing(canvas, camera, target);
  const tilt = (dy: number) => {
    cam.pitch = clamp(cam.pitch + dy * 0.0055, 0.08, 1.38);
    cam.turnAt = performance.now();
  };

  canvas.addEventListener(
    'keydown',
    (event) => {
      if (event.key === 'ArrowLeft') cam.yaw += KEY_TURN;
      else if (event.key === 'ArrowRight') cam.yaw -= KEY_TURN;
      else if (event.key === '+' || event.key === '=') cam.dist = clampDist(ctx, cam.dist / KEY_ZOOM);
      else if (event.key === '-') cam.dist = clampDist(ctx, cam.dist * KEY_ZOOM);
      else return;
      cam.touched = true;
      event.preventDefault();
    },
    { signal },
  );

  return createGestures(
    canvas,
    {
      begin(kind) {
        cam.goal = null;
        cam.touched = true;
        nearing.begin(kind);
        if (kind !== 'pan') cam.userZoomed = true;
      },
      pan(dx, dy) {
        cam.yaw -= dx * 0.0075;
        tilt(dy);
      },
      tilt(dy) {
        // Seen from above, a town in which nobody is followed goes along with two fingers.
        if (!ctx.overview || !followsNobody(ctx)) tilt(dy);
      },
      rotate(angle) {
        cam.yaw -= angle;
        cam.turnAt = performance.now();
      },
      zoom(factor, x, y) {
        if (ctx.overview && nearing.leaves(factor, x, y) && !followsNobody(ctx)) stayAt(cam, target);
        cam.dist = clampDist(ctx, cam.dist / factor ** 1.45);
        if (factor > 1) cam.zoomingIn = 0.6;
      },
      tap,
    },
    signal,
  );
}
