/** What stands on the slots of the camp district: from near as it is built, from afar as a few boxes. */

import { type BufferGeometry, Matrix4, type Mesh } from 'three';
import { type Annex, LOG, PLANK } from '../../../art/buildings/camps/annex.ts';
import { barracks } from '../../../art/buildings/camps/barracks.ts';
import { townJoins } from '../../../art/kit/night-glow.ts';
import { add, box } from '../../../art/kit/prims.ts';
import { stake } from '../../../art/kit/shapes.ts';
import { Pieces, type Vec3 } from '../../../core/pieces.ts';

/** What a slot looks like: 0 for an empty one, the level of its barracks, or `SITE`. */
export const SITE = 6;

const EARTH = 0xa08c64;

/** Trodden ground in a ring of stakes, with a board for whoever will come. */
function emptyPlot(p: Pieces): void {
  box(p, [0, 0.03, 0], [3.3, 0.06, 3.3], EARTH);
  for (let i = 0; i < 4; i++) {
    const side = p.frame([0, 0, 0], (i * Math.PI) / 2);
    for (let k = 0; k < 4; k++)
      if (i > 0 || k !== 2) add(side, stake(), [0.8 * k - 1.6, 0, 1.6], [0.13, 0.55, 0.13], PLANK, k);
  }
  box(p, [0.9, 0.3, 1.62], [0.07, 0.6, 0.07], PLANK);
  box(p, [0.9, 0.62, 1.66], [0.6, 0.36, 0.05], LOG);
}

/** One shape for the town's material. Flags are not in it: their colours are the owners'. */
export function nearShape(look: number, low: boolean): BufferGeometry {
  const pieces = Pieces.joining(townJoins);
  const annex: Annex = { pieces, anim: [], low, level: look === SITE ? 2 : look, building: look === SITE, team: null };
  if (look === 0) emptyPlot(pieces);
  else barracks(annex);
  return (pieces.build().children[0] as Mesh).geometry;
}

interface Block {
  place: Matrix4;
  tint: number;
}

function block(tint: number, [x, y, z]: Vec3, [w, h, d]: Vec3, turn = 0): Block {
  const place = new Matrix4().makeRotationZ(turn).setPosition(x, y, z);
  return { tint, place: place.multiply(new Matrix4().makeScale(w, h, d)) };
}

const hut = (wall: number, roof: number): readonly Block[] => [
  block(wall, [0, 0.85, -0.2], [3.1, 1.7, 2.5]),
  ...[-1, 1].map((side) => block(roof, [0.95 * side, 2.3, -0.1], [2.25, 0.12, 3.2], -0.6 * side)),
];

const WOOD = hut(0x8a5a32, 0xc8a860);
const STONE = hut(0xc0b8a8, 0xb0442c);
const LONGHOUSE = hut(0xe6dcc4, 0x8e3422);

/** Boxes of edge 1, in the frame of a slot. */
export const FAR: Readonly<Record<number, readonly Block[]>> = {
  0: [block(EARTH, [0, 0.04, 0], [3.3, 0.08, 3.3])],
  1: WOOD,
  2: WOOD,
  3: STONE,
  4: STONE,
  5: LONGHOUSE,
  [SITE]: [block(0x8a5a32, [0, 0.35, 0.1], [2.6, 0.7, 1.8])],
};
