/** The casting net and what comes up in it. */

import { type Pieces, shapeOf } from '../../../core/pieces.ts';
import { box, cone, ring, sharedShape, sphere } from '../../../core/shapes.ts';

const ROPE = 0x6a5a44;
const CRAB = 0xd8502a;

const { sin, cos, PI } = Math;

/** Lying flat. */
function net(pieces: Pieces): void {
  for (const radius of [1.4, 0.9, 0.45])
    pieces.place(ring(0.0125 / radius, 28, 4), ROPE, [0, 0, 0], 2 * radius, [PI / 2, 0, 0]);
  for (let i = 0; i < 8; i++) {
    const angle = (i * PI) / 4;
    // Each rope is 1.4 long and centred at 0.7, so it runs from the middle to the outer ring. The
    // angle is negative because a positive turn about y swings x towards minus z.
    pieces.place(box(), ROPE, [0.7 * cos(angle), 0, 0.7 * sin(angle)], [1.4, 0.02, 0.02], -angle);
  }
  for (let i = 0; i < 10; i++) {
    const angle = (i * PI) / 5;
    pieces.place(sphere(8, 6), 0xf28a2a, [1.4 * cos(angle), 0.03, 1.4 * sin(angle)], [0.12, 0.1, 0.12]);
  }
}

function fish(pieces: Pieces, color: number, x: number, y: number, z: number, turn: number): void {
  pieces.place(sphere(8, 6), color, [x, y, z], [0.42, 0.15, 0.17], turn);
  // Lies 0.27 behind the body, against the way it faces; z takes a plus for the same reason. With
  // `turn` 0 it is simply at x - 0.27.
  const tail = [x - 0.27 * cos(turn), y, z + 0.27 * sin(turn)] as const;
  pieces.place(cone(4), color, tail, [0.15, 0.14, 0.03], [0, turn, -PI / 2]);
}

function haul(pieces: Pieces): void {
  // Heights from 0.12 to 0.3 and different turns make a heap of the five.
  fish(pieces, 0x8aa0b0, 0, 0.12, 0, 0);
  fish(pieces, 0xc87a5a, 0.2, 0.2, 0.15, 1.2);
  fish(pieces, 0x6a8a9a, -0.2, 0.15, -0.1, 2.4);
  fish(pieces, 0xd8b060, 0.05, 0.28, -0.2, 0.7);
  fish(pieces, 0x9aa0b8, -0.15, 0.3, 0.2, 3.6);
  pieces.place(sphere(8, 6), CRAB, [0.3, 0.1, -0.2], [0.26, 0.1, 0.2]);
  // Two small balls, at x 0.16 and 0.44, on either side of the body.
  for (const side of [-1, 1]) pieces.place(sphere(8, 6), CRAB, [0.3 + 0.14 * side, 0.12, -0.1], [0.07, 0.05, 0.07]);
  pieces.place(sphere(8, 6), CRAB, [-0.3, 0.12, 0.25], [0.2, 0.09, 0.16]);
  for (let i = 0; i < 3; i++) {
    // The three strips lean by 0.4, 0.1 and -0.2, so they fan out.
    const turn = [0.4 - 0.3 * i, i, 0.5 - 0.4 * i] as const;
    pieces.place(box(), 0x3f8a4a, [0.2 * i - 0.25, 0.25, -0.3], [0.05, 0.4, 0.015], turn);
  }
}

export const netShape = () => sharedShape('casting net', () => shapeOf(net));
/** Fish, crabs and kelp in a heap. */
export const haulShape = () => sharedShape('haul of fish', () => shapeOf(haul));
export const fishShape = () =>
  sharedShape('caught fish', () => shapeOf((pieces) => fish(pieces, 0x9ab0c0, 0, 0, 0, 0)));
