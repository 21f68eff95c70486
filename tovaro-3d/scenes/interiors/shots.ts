/** How the camera frames a room, and a home with its yard. */

import { Vector3 } from 'three';
import type { RoomBox } from '../../services/input/orbit.ts';
import { corners, type Shot } from '../stage/fit.ts';
import type { Prop, RoomSize } from './kit/kit.ts';
import { PORCH } from './kit/shell.ts';

const BAND = { band: 42, near: 1, far: 80 };

/** How much of a thing's width must be seen, that one knows it is there. */
const KNOWN = 0.75;

/** How far to both sides a tall picture shows of a room at least, as a share of its width. */
const SHOWN = 0.34;
/** At a friend's, all that he has is worth a look: the first of it stands in the left corner. */
const SHOWN_AT_FRIENDS = 0.5;

/** The own pet, that looks in: its wings, and its tail on the floor behind it. */
const visitor = (D: number) => [
  ...[-0.4, 0.4].map((x) => new Vector3(x, 0, D / 2 - 0.9)),
  new Vector3(0, 0, D / 2 - 0.3),
];

/** `props` are what one comes for: a tall picture is taken from farther back, until it has all of them. */
export function roomShot({ W, D, H }: RoomSize, props: readonly Prop[], visit = false): Shot {
  const x = W / 2 - 0.3;
  const shown = visit ? SHOWN_AT_FRIENDS : SHOWN;
  const things = [
    ...visitor(D),
    ...props.flatMap(({ place, object }) => {
      object.updateWorldMatrix(true, false);
      const { min, max } = place.bounds.clone().applyMatrix4(object.matrixWorld);
      const aside = ((1 - KNOWN) / 2) * (max.x - min.x);
      return [min.x + aside, max.x - aside].map((x) => new Vector3(x, (min.y + max.y) / 2, max.z));
    }),
  ];
  return {
    ...BAND,
    box: corners(W / 2, H, -D / 2, D / 2),
    // A tall picture looks in over the front, as into a doll's house: the floor's depth fills its height.
    core: [
      ...things,
      ...[-shown, shown].map((x) => new Vector3(x * W, 0, 0)),
      new Vector3(0, H, -D / 2),
      new Vector3(0, 0, D / 2),
    ],
    portraitSlope: 0.9,
    portraitBand: 56,
    things,
    look: new Vector3(0, 0.28 * H, 0),
    far: 30,
    eye: 0.5 * H,
    opening: {
      corners: [-x, x].flatMap((cx) => [
        new Vector3(cx, 0.02, D / 2 + 0.7 * PORCH),
        new Vector3(cx, H - 0.42, D / 2 - 0.3),
      ]),
      least: D / 2 + PORCH,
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
    eye: 0.3 * H,
    // High enough to see over the fence; a tall picture has room for more of the floor.
    slope: 0.66,
    portraitSlope: 0.9,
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
