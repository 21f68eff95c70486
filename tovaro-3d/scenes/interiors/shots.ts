/** How the camera frames a room, and a home with its yard. */

import { Vector3 } from 'three';
import type { RoomBox } from '../../services/input/orbit.ts';
import type { RoomSize } from './kit/kit.ts';
import { corners, type Shot } from './stage/fit.ts';

const BAND = { band: 42, near: 1, far: 80 };

export function roomShot({ W, D, H }: RoomSize): Shot {
  const [x, z] = [W / 2 - 0.3, D / 2 - 0.3];
  return {
    ...BAND,
    box: corners(W / 2, H, -D / 2, D / 2),
    look: new Vector3(0, 0.4 * H, 0),
    eye: 0.5 * H,
    portraitEye: 0.66 * H,
    opening: {
      corners: [-x, x].flatMap((cx) => [0.02, H - 0.35].map((y) => new Vector3(cx, y, z))),
      least: D / 2 + 0.2,
    },
  };
}

/** The whole house and its yard from outside and above, as one looks at a doll's house. */
export function homeShot({ W, D, H }: RoomSize, yard: number, own: boolean): Shot {
  const [full, core] = [0.5, own ? 0.49 : 0.36].map((share) => {
    const gate = [-1, 1].map((side) => new Vector3(side * share * W, 0, D / 2 + yard));
    return [...corners(share * W, H, -D / 2, D / 2), ...gate];
  });
  return {
    ...BAND,
    box: full!,
    core: core!,
    look: new Vector3(0, 0.3 * H, 0.3 * yard),
    eye: 1.35 * H,
    portraitEye: 1.6 * H,
  };
}

export const boxOf = ({ W, D, H }: RoomSize, yard = 0): RoomBox => ({
  x0: -W / 2,
  x1: W / 2,
  y0: 0,
  y1: H,
  z0: -D / 2,
  z1: D / 2 + yard,
});
