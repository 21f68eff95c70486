/** What encloses the yards of each level towards the street: fences, walls and their gates. */

import type { Pieces } from '../../../core/pieces.ts';
import { pyramid } from '../../../core/shapes.ts';
import { box } from '../../kit/prims.ts';
import { wire } from '../../kit/shapes.ts';

interface Enclosure {
  /** The width of the gate's opening. */
  opening: number;
  /** One straight run along x around the origin; at its far end something else stands already. */
  run(p: Pieces, length: number): void;
  /** The gate around the origin, the street towards +z. */
  gate(p: Pieces): void;
}

/** Places from one end of a run towards the other, about `gap` apart and without the last. */
function posts(length: number, gap: number): number[] {
  const n = Math.max(1, Math.round(length / gap));
  return Array.from({ length: n }, (_, i) => (i / n - 0.5) * length);
}

const wooden: Enclosure = {
  opening: 0.75,
  run(p, length) {
    for (const x of posts(length, 0.32)) box(p, [x, 0.22, 0], [0.07, 0.44, 0.07], 0x7a5a36);
    for (const y of [0.16, 0.34]) box(p, [0, y, 0], [length, 0.04, 0.035], 0x8a6a42);
  },
  gate(p) {
    for (const x of [-0.375, 0.375]) box(p, [x, 0.3, 0], [0.1, 0.6, 0.1], 0x6a4a2a);
    // Half open, on the left post.
    box(p.frame([-0.355, 0.22, -0.02], 0.9), [0.16, 0, 0], [0.32, 0.3, 0.04], 0x8a6a42);
  },
};

const bamboo: Enclosure = {
  opening: 0.75,
  run(p, length) {
    for (const [i, x] of posts(length, 0.12).entries())
      p.place(wire(), i % 3 === 0 ? 0xa8a050 : 0xc8b860, [x, 0.28, 0], [0.055, 0.56, 0.055]);
    box(p, [0, 0.42, 0], [length, 0.035, 0.07], 0x8a7a3a);
  },
  gate(p) {
    for (const x of [-0.375, 0.375]) p.place(wire(), 0xa8a050, [x, 0.45, 0], [0.1, 0.9, 0.1]);
    box(p, [0, 0.92, 0], [0.87, 0.07, 0.09], 0xa8a050);
  },
};

const OPENING = 0.9;

interface Masonry {
  height: number;
  wall: number;
  coping: number;
  pillar: number;
  beam: number;
  roof: number;
}

const masonry = ({ height, wall, coping, pillar, beam, roof }: Masonry): Enclosure => ({
  opening: OPENING,
  run(p, length) {
    box(p, [0, height / 2, 0], [length, height, 0.16], wall);
    box(p, [0, height + 0.03, 0], [length + 0.04, 0.06, 0.2], coping);
  },
  gate(p) {
    for (const x of [-OPENING / 2, OPENING / 2]) box(p, [x, 0.42, 0], [0.18, 0.84, 0.18], pillar);
    box(p, [0, 0.88, 0], [OPENING + 0.4, 0.08, 0.32], beam);
    p.place(pyramid(), roof, [0, 1.08, 0], [OPENING + 0.5, 0.32, 0.4]);
  },
});

const stone = masonry({
  height: 0.42,
  wall: 0x9a948a,
  coping: 0x7a746a,
  pillar: 0x8a847a,
  beam: 0x6a4a2a,
  roof: 0x8a3a2a,
});
const white = masonry({
  height: 0.5,
  wall: 0xece4d0,
  coping: 0xbc9a50,
  pillar: 0xf2ead8,
  beam: 0xbc9a50,
  roof: 0xc49e4c,
});

/** From the first level to the fourth. */
export const ENCLOSURES: readonly Enclosure[] = [wooden, bamboo, stone, white];
