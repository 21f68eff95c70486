/** Fingers for tests of scenes. */

import { type Camera, Plane, Vector3 } from 'three';
import type { Point } from '../../core/motion.ts';
import { aim } from './aim.ts';

let now = 0;

/** The tap of somebody who takes his time, however fast the test runs: it is never the second of two. */
export function tapAt(canvas: HTMLElement, { x, y }: Point): void {
  for (const type of ['pointerdown', 'pointerup']) {
    const event = new PointerEvent(type, { pointerId: 1, clientX: x, clientY: y, bubbles: true });
    now = Math.max(now, event.timeStamp) + 400;
    canvas.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: now }));
  }
}

interface Pose extends Point {
  /** How far each finger is from the point between them, and in which direction the first one lies. */
  away: number;
  angle: number;
}

/** Moves two fingers over a canvas, with a frame after each step, and lifts them. */
export function twoFingers(canvas: HTMLElement, from: Pose, to: Pose, frame: () => void): void {
  const STEPS = 12;
  const tell = (type: string, share: number) => {
    const part = (name: keyof Pose) => from[name] + share * (to[name] - from[name]);
    for (const [pointerId, side] of [1, -1].entries()) {
      const [x, y] = [Math.cos(part('angle')), Math.sin(part('angle'))].map((way) => side * way * part('away'));
      const at = { clientX: part('x') + x!, clientY: part('y') + y! };
      canvas.dispatchEvent(new PointerEvent(type, { pointerId, pointerType: 'touch', bubbles: true, ...at }));
    }
  };
  tell('pointerdown', 0);
  frame();
  for (let i = 1; i <= STEPS; i++) {
    tell('pointermove', i / STEPS);
    frame();
  }
  tell('pointercancel', 1);
  frame();
}

/** The ground that a camera shows under a point of the page. */
export function groundUnder(canvas: HTMLElement, camera: Camera, { x, y }: Point): Vector3 {
  const ground = new Plane(new Vector3(0, 1, 0), 0);
  return aim(canvas, camera, { clientX: x, clientY: y }).ray.intersectPlane(ground, new Vector3())!;
}
