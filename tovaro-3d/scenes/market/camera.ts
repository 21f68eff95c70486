/** Places the camera: behind the pet in the lane, or before its stall. */

import { Vector3 } from 'three';
import { lerp } from '../../core/motion.ts';
import type { OrbitView } from '../../services/input/orbit.ts';
import { corners, setPicture } from '../stage/fit.ts';
import type { StageFrame } from '../stage/stage.ts';
import { type MarketContext, stallOf, uprightness } from './context.ts';
import { type Framing, frame } from './framing.ts';
import { ASIDE, outlineOf } from './layout.ts';

/** How far the player may turn the view of a stall: farther round stands the next one. */
export const BEFORE_STALL = 0.6;

/** A pet that stands there, with its wings. */
const around = ({ x, z }: Vector3) => corners(0.6, 0.8, -0.3, 0.3).map((p) => p.add(new Vector3(x, 0, z)));

/** Both rows ahead, the lanterns over them, and the lane's name at its end. */
const laneFrom = (z: number, zEnd: number) => [
  ...corners(2.6, 2.4, z - 3.8, z - 3.8),
  new Vector3(0, 3.7, z - 2),
  ...[-1.6, 1.6].map((x) => new Vector3(x, 3.2, zEnd - 0.4)),
];

export function createCamera(ctx: MarketContext, orbit: OrbitView): (frame: StageFrame) => void {
  const { stage, pet, target, eye } = ctx;
  const { el, camera, insets } = stage;
  const look = new Vector3(0, 0.9, -1);
  const [wantedEye, wantedLook] = [new Vector3(), new Vector3()];
  let picture: Framing | null = null;
  let visited: string | null = null;

  return ({ dt }) => {
    const [w, h] = [Math.max(1, el.clientWidth), Math.max(1, el.clientHeight)];
    const upright = uprightness(ctx);
    const stall = stallOf(ctx, ctx.focus);
    const { position } = pet.group;
    // Whoever has turned round to a stall wants to see its front.
    if (stall && ctx.focus !== visited && Math.abs(orbit.st.yaw) > BEFORE_STALL) stage.resetView();
    visited = ctx.focus;
    if (stall) {
      const { side, z } = stall;
      wantedLook.set(side * ASIDE * 0.92, 1.2, z);
      wantedEye.set(-side * (1.2 + 0.15 * upright), 2.05 + 0.2 * upright, z + 0.75 - 0.6 * upright);
    } else {
      wantedLook.set(0, 0.9, position.z - 2.2);
      // In the middle, where no sign comes between it and the pet.
      wantedEye.set(0.2 * position.x, 2.75, position.z + 4.6 + 1.4 * upright);
    }
    const seen = stall
      ? [...outlineOf(stall), ...around(target)]
      : [...laneFrom(position.z, ctx.layout.zEnd), ...around(position)];
    const wanted = frame(seen, wantedEye, wantedLook, [w, h], insets);
    const share = ctx.arrived ? 1 : 1 - 0.02 ** dt;
    ctx.arrived = false;
    eye.lerp(wantedEye, share);
    look.lerp(wantedLook, share);
    picture ??= wanted;
    for (const name of ['fov', 'dx', 'dy'] as const) picture[name] = lerp(picture[name], wanted[name], share);
    setPicture(camera, w, h, picture);
    orbit.apply(camera, eye, look, dt);
  };
}
