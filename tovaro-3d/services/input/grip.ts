/**
 * Keeps the ground under the hands, as maps do: what lies between two fingers stays there while the view comes nearer,
 * turns and goes along with them.
 */

import { type Camera, Plane, Raycaster, Vector3 } from 'three';
import type { Point } from '../../core/motion.ts';
import { aim } from './aim.ts';
import type { GestureHandlers, Gestures, Hold } from './gestures.ts';

const GROUND = new Plane(new Vector3(0, 1, 0), 0);
/** Where one looks flatter over the ground, a pixel is a long way. */
const FLATTEST = -0.2;

/** Fingers within so many pixels of somebody hold them, not the ground. */
const AROUND = 48;
/** Fingers that go apart tremble, and yield as they lift: so much nearer, as a logarithm, is not meant yet. */
const TREMBLE = 0.1;

interface Nearing {
  begin: NonNullable<GestureHandlers['begin']>;
  /** For each zoom from high above: tells once in a gesture that the hands come nearer to something else. */
  leaves: (...zoom: Parameters<NonNullable<GestureHandlers['zoom']>>) => boolean;
}

/** Whoever points at a place from high above wants to see that, not whom the view has followed. */
export function createNearing(canvas: HTMLElement, camera: Camera, followed: Vector3): Nearing {
  /** How much nearer the hands have yet to come until they mean it; below 0 they do. */
  let left = 0;

  function isUnder(x: number, y: number): boolean {
    const at = followed.clone().project(camera);
    return Math.hypot(((at.x + 1) / 2) * canvas.clientWidth - x, ((1 - at.y) / 2) * canvas.clientHeight - y) < AROUND;
  }

  return {
    begin(kind) {
      left = kind === 'pinch' ? TREMBLE : 0;
    },
    leaves(factor, x, y) {
      if (left < 0) return false;
      left = Math.min(TREMBLE, left - Math.log(factor));
      return left < 0 && !isUnder(x, y);
    },
  };
}

interface Grip {
  /** Between the hands' own part of a frame and the camera's: finds what they hold, if the view may go along. */
  take(free: boolean): void;
  /** Once the camera stands: the way it has to go for the ground to be under the hands again. */
  slip(): Vector3 | null;
}

export function createGrip(canvas: HTMLElement, camera: Camera, hands: Pick<Gestures, 'held'>): Grip {
  const ray = new Raycaster();
  let hold: Hold | null = null;
  let wasFree = false;
  let place: Vector3 | null = null;

  function groundAt({ x, y }: Point): Vector3 | null {
    const { direction } = aim(canvas, camera, { clientX: x, clientY: y }, ray).ray;
    return direction.y < FLATTEST ? ray.ray.intersectPlane(GROUND, new Vector3()) : null;
  }

  return {
    take(free) {
      const held = hands.held();
      // A view that comes free under the hands goes on from where they are by then.
      if (held !== hold || free !== wasFree)
        place = free && held ? groundAt(held === hold ? held.at : held.from) : null;
      hold = held;
      wasFree = free;
    },
    slip() {
      const under = hold && place && groundAt(hold.at);
      if (!under) place = null;
      return under?.subVectors(place!, under) ?? null;
    },
  };
}
