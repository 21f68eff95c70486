/** Places the camera: it follows the own boat, looks down on the whole sea from afar, and at the pet from close by. */

import { Vector3 } from 'three';
import { approach, clamp, lerp, type Point } from '../../../core/motion.ts';
import type { Gestures } from '../../../services/input/gestures.ts';
import { createGrip } from '../../../services/input/grip.ts';
import { freeArea } from '../../stage/fit.ts';
import { type Boat, OWN_BOAT, OWN_FLAGSHIP } from '../boats/boat.ts';
import type { SeaContext } from '../context.ts';
import { SHIPS } from '../kinds.ts';
import { createClearance } from './obstacles.ts';
import { closeness, pitchOf } from './view.ts';
import { createWholeView } from './whole.ts';

/** The eye stays above the waves. */
const LOWEST = 0.55;

/** The ship that the camera follows: the own boat while its pet is on board, else the own fleet's first. */
function followedShip({ boats, me }: SeaContext): Boat | undefined {
  const ship = boats.get(me ? OWN_BOAT : OWN_FLAGSHIP);
  return ship?.shown && !me?.ashore ? ship : undefined;
}

/** Level and in this direction from a point: the given way, or a longer one where it would end in a ship's hull. */
function outOfHull({ at, yaw, ship }: Boat, from: Point, direction: number, away: number): number {
  const { length, beam } = SHIPS[ship];
  const [a, b] = [length + 1, beam + 0.8];
  // Along the hull and across it, in units of the ellipse around it.
  const along = (x: number, z: number) => (x * Math.sin(yaw) + z * Math.cos(yaw)) / a;
  const across = (x: number, z: number) => (x * Math.cos(yaw) - z * Math.sin(yaw)) / b;
  const [x, z] = [from.x - at.x, from.y - at.z];
  const [p, q] = [along(x, z), across(x, z)];
  const [dx, dz] = [Math.sin(direction), Math.cos(direction)];
  const [u, v] = [along(dx, dz), across(dx, dz)];
  const [square, half] = [u * u + v * v, p * u + q * v];
  const root = half * half - square * (p * p + q * q - 1);
  if (root <= 0) return away;
  const [into, out] = [-half - Math.sqrt(root), -half + Math.sqrt(root)].map((way) => way / square) as [number, number];
  return into < away && away < out ? out : away;
}

export function createCamera(ctx: SeaContext, gestures: Gestures): (dt: number, passed?: number) => void {
  const { view, target, grid, uniforms } = ctx;
  const { camera } = ctx.stage;
  const clearance = createClearance(ctx);
  const showWhole = createWholeView(ctx);
  const grip = createGrip(ctx.stage.canvas, camera, gestures);
  const look = new Vector3();
  const way = new Vector3();
  let pitch = 0;
  let joined = false;

  /** The picture's centre moves into the part that host panels leave free; the whole chart finds its own place there. */
  function fit(): void {
    const { el, insets } = ctx.stage;
    const [w, h] = [Math.max(1, el.clientWidth), Math.max(1, el.clientHeight)];
    const { left, top, width, height } = freeArea(w, h, insets);
    const [x, y] = view.whole ? [0, 0] : [w / 2 - left - width / 2, h / 2 - top - height / 2];
    camera.setViewOffset(w, h, x, y, w, h);
  }

  function follow(ship: Boat | undefined, dt: number): void {
    const aim = ship ? { x: ship.at.x, y: ship.at.z } : ctx.me;
    if (!view.follow || !aim) return;
    const share = joined ? approach(4, dt) : 1;
    joined = true;
    target.set(lerp(target.x, aim.x, share), 0, lerp(target.z, aim.y, share));
  }

  /** Near enough to the chart that some of it is seen. */
  function stayNear(): void {
    target.set(clamp(target.x, -40, grid.width + 30), 0, clamp(target.z, -40, grid.height + 40));
  }

  /** Who follows nobody moves the chart under the fingers. */
  function goAlong(): void {
    const slip = grip.slip();
    if (!slip) return;
    camera.position.sub(target);
    target.add(slip);
    stayNear();
    camera.position.add(target);
  }

  return (dt, passed = dt) => {
    // A view that was centred elsewhere stays there, however near it goes.
    const ship = view.follow ? followedShip(ctx) : undefined;
    follow(ship, dt);
    if (!view.whole) stayNear();
    gestures.tick(passed);
    grip.take(!view.follow && !view.whole);
    showWhole();

    const { dist, yaw } = view;
    const near = closeness(dist);
    const wanted = pitchOf(view);
    pitch = pitch === 0 ? wanted : lerp(pitch, wanted, approach(5, dt));
    const height = lerp(0.5, ship ? SHIPS[ship.ship].deck + 0.55 : 1.25, near);
    // Close by it looks at the pet, wherever that stands on deck.
    const { x, z } = ship?.pet ?? target;
    look.set(lerp(target.x, x, near), height, lerp(target.z, z, near));
    way.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch));

    let away = clearance(look, way, dt);
    if (ship) {
      const level = Math.max(0.2, Math.cos(pitch));
      away = outOfHull(ship, { x: look.x, y: look.z }, yaw, away * level) / level;
    }
    camera.position.copy(look).addScaledVector(way, away);
    camera.position.y = Math.max(LOWEST, camera.position.y);
    camera.lookAt(look);
    goAlong();

    uniforms.uHaze.value.set(2.6 * dist + 30, 6 * dist + 90);
    uniforms.uCam.value.copy(camera.position);
    camera.near = dist < 12 ? 0.1 : 0.5;
    camera.far = uniforms.uHaze.value.y + 60;
    fit();
    camera.updateMatrixWorld();
  };
}
