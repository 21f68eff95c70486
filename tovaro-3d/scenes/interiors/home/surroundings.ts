/** Where the home stands: a lawn that loses itself in the mist, with bushes and trees around the house. */

import { BufferAttribute, BufferGeometry, Color } from 'three';
import { bush } from '../../../art/furniture/yard.ts';
import { tree, Y } from '../../../art/furniture/yard-items.ts';
import { glass, type Place } from '../../../art/kit/place.ts';
import { smooth01 } from '../../../core/motion.ts';
import { sharedShape } from '../../../core/shapes.ts';
import type { Side } from './walls.ts';

const DAY = new Color(0xc4dcc4);
const EVENING = new Color(0xc98f78);
const NIGHT = new Color(0x10162c);

/** The mist around the garden: green by day, warm in the evening, dark blue at night. */
export function skyColour(night: number): Color {
  return night < 0.5 ? DAY.clone().lerp(EVENING, 2 * night) : EVENING.clone().lerp(NIGHT, 2 * night - 1);
}

/** The same as windows show it, a little bluer. */
export const windowSky = (night: number): number =>
  skyColour(night)
    .lerp(new Color(0x9fd0f0), 0.6 * (1 - night))
    .getHex();

const RINGS = 6;
const SIDES = 36;

/** A round spot on the ground, 1 across, whose edge fades away. */
const spot = () =>
  sharedShape('fading spot', () => {
    const position: number[] = [];
    const colour: number[] = [];
    const index: number[] = [];
    for (let ring = 0; ring <= RINGS; ring++)
      for (let i = 0; i < SIDES; i++) {
        const r = (0.5 * ring) / RINGS;
        const a = (2 * Math.PI * i) / SIDES;
        position.push(r * Math.cos(a), 0, r * Math.sin(a));
        colour.push(1, 1, 1, smooth01((0.5 - r) / 0.3));
        if (ring === RINGS) continue;
        const [here, next] = [ring * SIDES + i, ring * SIDES + ((i + 1) % SIDES)];
        index.push(here, next, here + SIDES, next, next + SIDES, here + SIDES);
      }
    const shape = new BufferGeometry();
    shape.setAttribute('position', new BufferAttribute(new Float32Array(position), 3));
    shape.setAttribute('color', new BufferAttribute(new Float32Array(colour), 4));
    shape.setIndex(index);
    shape.computeVertexNormals();
    return shape;
  });

interface Ground {
  W: number;
  D: number;
  yard: number;
  low: boolean;
}

export function surroundings(room: Place, sides: Readonly<Record<Side, Place>>, { W, D, yard, low }: Ground): void {
  const gate = D / 2 + yard;
  const across = 3.4 * W;
  room.add(spot(), [0, -0.07, yard / 2], [across, 1, across], glass(0x86ad5a, 1));
  room.add(spot(), [0, -0.055, gate + 0.95], [2.6 * W, 1, 1.9], glass(0xd0b184, 1));
  room.add(spot(), [0, -0.05, gate + 0.3], [1.7, 1, 1.6], glass(0xd0b184, 1));

  // What stands beside a wall goes with it when one looks through.
  const blooms = [Y.pink, Y.white, Y.yellow, Y.pink] as const;
  for (const [i, x] of [-0.42, -0.2, 0.12, 0.38].entries()) {
    bush(sides.back, x * W, -D / 2 - 0.55 - 0.2 * (i % 2), 1.2 + 0.2 * (i % 2), blooms[i]!);
  }
  for (const [x, z, size] of [
    [-0.34, -1.7, 1.9],
    [0.3, -2.1, 2.2],
  ] as const)
    tree(sides.back.at([x * W, 0, -D / 2 + z], [0, 3 * x, 0], size), low);
  for (const side of [-1, 1]) {
    const place = side < 0 ? sides.left : sides.right;
    for (const [i, z] of [-0.3, 0.05, 0.4].entries())
      bush(place, side * (W / 2 + 0.5 + 0.15 * (i % 2)), z * D, 1.1 + 0.2 * ((i + side) & 1), blooms[(i + 1) % 4]!);
  }
}
