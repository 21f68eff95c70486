/** Where the home stands: a lawn that loses itself in the mist, with bushes and trees around the house. */

import { BufferAttribute, BufferGeometry, Color } from 'three';
import { bush, tree, Y } from '../../../art/furniture/garden.ts';
import type { Paint } from '../../../art/kit/glow.ts';
import { glass, Place } from '../../../art/kit/place.ts';
import { smooth01 } from '../../../core/motion.ts';
import { tileHash } from '../../../core/random.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { NIGHT, skyColour } from '../kit/sky.ts';
import type { Side } from './walls.ts';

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
  night: number;
}

const BLOOMS = [Y.pink, Y.white, Y.yellow, 0xb070e0] as const;

/** The trees behind the house: where, how large, and how much they are lost in the mist. */
const GROVE = [
  [-0.34, -1.7, 1.9, 0],
  [0.3, -2.1, 2.2, 0],
  [-0.72, -3.6, 2.1, 0.14],
  [0.02, -4.2, 1.9, 0.18],
  [0.7, -3.9, 2.2, 0.16],
  [-0.36, -6.2, 2.2, 0.3],
  [0.38, -6.8, 2.4, 0.34],
  [-0.95, -7.2, 2.3, 0.38],
  [0.98, -6.6, 2.1, 0.34],
  [0.05, -9, 2.5, 0.48],
] as const;

/** What colours become far away. */
function misty(share: number, night: number): Map<number, number> {
  const sky = skyColour(night).lerp(new Color(0x93cf78), 0.55 * (1 - night));
  const leaves = [Y.leaf, Y.leafD, 0x5f9a46, Y.woodD, Y.yellow, 0xe8862a];
  return new Map(leaves.map((colour) => [colour, new Color(colour).lerp(sky, share).getHex()]));
}

/** The canal beyond the street, with lotus and reeds. */
function canal(place: Place, w: number, ground: (day: number) => Paint): void {
  place.add(spot(), [0, -0.05, 0], [3 * w, 1, 2.9], ground(0xb9c07a));
  place.add(spot(), [0, -0.045, 0], [2.9 * w, 1, 2.3], ground(0x5aa2b0));
  for (let i = 0; i < 16; i++) {
    const [x, z] = [(tileHash(i, 1) - 0.5) * 1.5 * w, (tileHash(i, 2) - 0.5) * 0.9];
    const s = 0.22 + 0.2 * tileHash(i, 3);
    place.cyl([x, -0.037 + 0.002 * (i % 7), z], [s, 0.012, 0.86 * s], i % 3 ? Y.leaf : 0x6aa04e);
    if (i % 4 === 0) {
      place.sph([x, 0.03, z], [0.15, 0.13, 0.15], Y.pink);
      place.sph([x, 0.08, z], [0.06, 0.06, 0.06], Y.white);
    }
  }
  for (let i = 0; i < 22; i++) {
    const [x, side] = [(tileHash(i, 4) - 0.5) * 1.7 * w, i % 2 ? 1 : -1];
    const lean = 0.3 * (tileHash(i, 5) - 0.5);
    const h = 0.4 + 0.4 * tileHash(i, 6);
    place.cone([x, h / 2 - 0.05, side * (0.8 + 0.15 * tileHash(i, 7))], [0.05, h, 0.05], i % 3 ? Y.leafD : Y.leaf, [
      0,
      0,
      lean,
    ]);
  }
}

export function surroundings(
  room: Place,
  sides: Readonly<Record<Side, Place>>,
  { W, D, yard, low, night }: Ground,
): void {
  const gate = D / 2 + yard;
  // The lamps of the house don't reach far.
  const ground = (day: number) => glass(new Color(day).lerp(NIGHT, 0.6 * night).getHex(), 1);
  room.add(spot(), [0, -0.07, yard / 2], [4 * W, 1, 4 * W], ground(0x86ad5a));
  room.add(spot(), [0, -0.055, gate + 0.95], [3 * W, 1, 1.9], ground(0xd0b184));
  room.add(spot(), [0, -0.05, gate + 0.3], [1.7, 1, 1.6], ground(0xd0b184));
  canal(room.at([0, 0, gate + 3.4]), W, ground);
  for (let i = 0; i < (low ? 4 : 10); i++) {
    const x = (i % 2 ? 1 : -1) * (0.8 + 0.13 * W * (i >> 1) + 0.5 * tileHash(i, 8));
    bush(room, x, gate + 1.95 + 0.2 * tileHash(i, 9), 0.6 + 0.5 * tileHash(i, 10), BLOOMS[i % 4]!);
  }

  // What stands beside a wall goes with it when one looks through.
  for (const [i, x] of [-0.42, -0.2, 0.12, 0.38].entries())
    bush(sides.back, x * W, -D / 2 - 0.55 - 0.2 * (i % 2), 1.2 + 0.2 * (i % 2), BLOOMS[i]!);
  for (const [x, z, size, mist] of GROVE) {
    const place = mist > 0 ? new Place(sides.back.pieces.painted(misty(mist, night))) : sides.back;
    tree(place.at([x * W, 0, -D / 2 + z], [0, 3 * x, 0], size), low || mist > 0.25);
  }
  for (const side of [-1, 1]) {
    const place = side < 0 ? sides.left : sides.right;
    for (const [i, z] of [-0.3, 0.05, 0.4].entries())
      bush(place, side * (W / 2 + 0.5 + 0.15 * (i % 2)), z * D, 1.1 + 0.2 * ((i + side) & 1), BLOOMS[(i + 1) % 4]!);
    tree(place.at([side * (W / 2 + 2.6), 0, -0.2 * D + 0.5 * side], [0, side, 0], 1.7 + 0.2 * side), low);
    tree(place.at([side * (W / 2 + 4.4), 0, 0.35 * D + 0.6 * side], [0, 2 * side, 0], 1.5), low);
  }
}
