/** Places the camera: it comes in through the open front, and then belongs to the player's fingers. */

import { type Object3D, type PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '../../core/motion.ts';
import { focusOn } from '../stage/actor.ts';
import { createShotCamera } from '../stage/fit.ts';
import type { StageFrame } from '../stage/stage.ts';
import type { RoomContext } from './context.ts';
import type { Home } from './home/home.ts';
import { type Floor, isFree } from './life/floor.ts';
import { shownPet } from './life/life.ts';
import { homeShot, roomShot } from './shots.ts';

const ENTRY_MS = 2600;

/** Over the highest fence. */
const OVER_FENCE = 0.85;

/** A close camera that stands outside the yard looks over its fence, and not against it. */
export function lookOver(
  { W, D, yard }: Pick<Home, 'W' | 'D' | 'yard'>,
  pet: Vector3,
  camera: PerspectiveCamera,
  distance: number,
): void {
  if (pet.z < D / 2) return;
  const eye = camera.position;
  const rims = [
    [pet.x, eye.x, W / 2],
    [-pet.x, -eye.x, W / 2],
    [pet.z, eye.z, D / 2 + yard],
  ] as const;
  /** How much of the way from the pet lies inside the fence. */
  const inside = Math.min(...rims.map(([from, to, rim]) => (to > rim ? (rim - from) / (to - from) : 1)));
  const lift = OVER_FENCE / Math.max(0.3, inside) - eye.y;
  if (lift <= 0) return;
  const look = camera.getWorldDirection(new Vector3()).multiplyScalar(distance).add(eye);
  eye.y += lift * clamp(10 * (1 - inside), 0, 1);
  camera.lookAt(look);
}

/** Whether furniture stands right before a pet: a camera that sought its face would end up in there. */
const facesThings = (floor: Floor, { position: { x, z }, rotation: { y } }: Object3D) =>
  [0.6, 1].some((far) => !isFree(floor, { x: x + far * Math.sin(y), z: z + far * Math.cos(y) }));

export function createCamera(ctx: RoomContext): (frame: StageFrame) => void {
  const { stage, spec, built, size, home, orbit, walk } = ctx;
  const { el, camera, insets } = stage;
  const framing = home
    ? homeShot(home, home.yard, spec.kind === 'house')
    : roomShot(size, built.props, spec.kind === 'visit');
  const shot = createShotCamera(camera, framing);
  const { look } = framing;
  const standing = look.clone();
  orbit.setFocus(() => {
    const pet = shownPet(ctx);
    const focus = focusOn(pet);
    // Whoever comes nearer while furnishing wants to see a place, and not the pet's face.
    if (focus && walk && (home?.hands.furnishing || facesThings(walk.floor, pet))) delete focus.face;
    return focus;
  });
  orbit.setFree(home !== null);

  return ({ dt }) => {
    const fit = shot.update(el.clientWidth, el.clientHeight, insets, dt);
    const entry = 1 - (1 - Math.min(1, stage.entered() / ENTRY_MS)) ** 3;
    standing.set(look.x, fit.eye, look.z + fit.dist * (1 + 0.35 * (1 - entry)));
    const distance = orbit.apply(camera, standing, look, dt);
    if (home) lookOver(home, shownPet(ctx).position, camera, distance);
    built.uncover(camera.position.y > size.H);
  };
}
