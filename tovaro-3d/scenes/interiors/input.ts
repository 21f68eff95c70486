/** What fingers do in a room: they turn the view, tap, and drag the furniture of the own home. */

import type { Raycaster } from 'three';
import { aim } from '../../services/input/aim.ts';
import type { RoomContext } from './context.ts';
import { tap } from './tap.ts';

/** The prop or piece of furniture under a finger. */
function thingAt({ home, built }: RoomContext, ray: Raycaster): unknown {
  const prop = ray.intersectObjects([...built.hits], false)[0];
  const piece = home?.hands.meets(ray);
  return piece && !(prop && prop.distance < piece.distance) ? piece.id : prop?.object.userData.prop;
}

export function listen(ctx: RoomContext): void {
  const { stage, home, orbit } = ctx;
  const under = (event: PointerEvent) => aim(stage.canvas, stage.camera, event);
  /** What the last tap met. */
  let last: unknown;

  stage.control(orbit, {
    tap(event) {
      const ray = under(event);
      last = thingAt(ctx, ray);
      tap(ctx, ray);
    },
    /** Two taps at one place bring the home's default view back, unless they mean neighbours. */
    doubleTap(event) {
      if (!home || home.hands.furnishing || thingAt(ctx, under(event)) !== last) return false;
      stage.resetView();
      return true;
    },
    claim: (event) => home?.hands.down(under(event)),
    drag: (event) => home?.hands.move(under(event)),
    drop: () => home?.hands.up(),
    unclaim: () => home?.hands.putBack(),
  });
}
