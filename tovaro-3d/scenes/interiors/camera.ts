/** Places the camera: it comes in through the open front, and then belongs to the player's fingers. */

import { focusOn } from '../stage/actor.ts';
import { createShotCamera } from '../stage/fit.ts';
import type { StageFrame } from '../stage/stage.ts';
import type { RoomContext } from './context.ts';
import { shownPet } from './life/life.ts';
import { homeShot, roomShot } from './shots.ts';

const ENTRY_MS = 2600;

export function createCamera(ctx: RoomContext): (frame: StageFrame) => void {
  const { stage, spec, built, size, home, orbit } = ctx;
  const { el, camera, insets } = stage;
  const framing = home ? homeShot(home, home.yard, spec.kind === 'house') : roomShot(size, built.props);
  const shot = createShotCamera(camera, framing);
  const { look } = framing;
  const standing = look.clone();
  orbit.setFocus(() => focusOn(shownPet(ctx)));
  orbit.setFree(home !== null);

  return ({ dt }) => {
    const fit = shot.update(el.clientWidth, el.clientHeight, insets, dt);
    const entry = 1 - (1 - Math.min(1, stage.entered() / ENTRY_MS)) ** 3;
    standing.set(look.x, fit.eye, look.z + fit.dist * (1 + 0.35 * (1 - entry)));
    orbit.apply(camera, standing, look, dt);
  };
}
