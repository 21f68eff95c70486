/** What fingers do in a room: they turn the view, tap, and drag the furniture of the own home. */

import type { Raycaster } from 'three';
import type { Point } from '../../core/motion.ts';
import { aim } from '../../services/input/aim.ts';
import { createDoubleTap } from '../../services/input/double-tap.ts';
import type { RoomContext } from './context.ts';
import { tap } from './tap.ts';

/** A finger that taps slips by less. */
const SLIP_PX = 8;

/** The prop or piece of furniture under a finger. */
function thingAt({ home, built }: RoomContext, ray: Raycaster): unknown {
  const prop = ray.intersectObjects([...built.hits], false)[0];
  const piece = home?.hands.meets(ray);
  return piece && !(prop && prop.distance < piece.distance) ? piece.id : prop?.object.userData.prop;
}

export function listen(ctx: RoomContext): void {
  const { stage, home, orbit } = ctx;
  const { canvas, camera, signal } = stage;
  /** Two taps at one place bring the home's default view back, unless they mean neighbours. */
  const doubled = createDoubleTap();
  let last: unknown;
  /** The finger that is on a piece of furniture, and where it came down until it drags the piece. */
  let finger: { id: number; press: Point | null } | null = null;

  stage.control(orbit, {
    tap(event) {
      const ray = aim(canvas, camera, event);
      const [before, now] = [last, thingAt(ctx, ray)];
      last = now;
      if (home && !home.hands.furnishing && doubled(event) && now === before) stage.resetView();
      else tap(ctx, ray);
    },
    claim(event) {
      const taken = home?.hands.down(aim(canvas, camera, event)) === true;
      finger = taken ? { id: event.pointerId, press: { x: event.clientX, y: event.clientY } } : null;
      return taken;
    },
    unclaim: putBack,
  });

  function putBack(): void {
    finger = null;
    home?.hands.putBack();
  }

  function move(event: PointerEvent): void {
    if (event.pointerId !== finger?.id) return;
    const { press } = finger;
    if (press && Math.hypot(event.clientX - press.x, event.clientY - press.y) < SLIP_PX) return;
    finger.press = null;
    home?.hands.move(aim(canvas, camera, event));
  }
  function letGo(event: PointerEvent): void {
    if (event.pointerId !== finger?.id) return;
    finger = null;
    home?.hands.up();
  }
  /** The phone has taken the finger away: whatever it dragged was not put there. */
  function cancel(event: PointerEvent): void {
    if (event.pointerId === finger?.id) putBack();
  }
  canvas.addEventListener('pointermove', move, { signal });
  canvas.addEventListener('pointerup', letGo, { signal });
  canvas.addEventListener('pointercancel', cancel, { signal });
}
