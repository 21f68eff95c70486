/** The two boats that pets own, with the bow towards +z and the keel at the ground. */

import { Shape, ShapeGeometry } from 'three';
import { type Pieces, shapeOf } from '../../core/pieces.ts';
import { box, cylinder, sharedShape } from '../../core/shapes.ts';

export type BoatKind = 'boat' | 'big_ship';

const OAK = 0x8a5a36;
const PLANK = 0xb88a5a;
const MAST = 0x6a4a30;

interface Hull {
  width: number;
  bottom: number;
  top: number;
  /** Up to where it narrows, and from there to its point. */
  length: number;
  bow: number;
}

function hull(pieces: Pieces, color: number, { width, bottom, top, length, bow }: Hull): void {
  const [height, middle] = [top - bottom, (top + bottom) / 2];
  pieces.place(box(), color, [0, middle, 0], [width, height, length]);
  // A three-sided column has a corner half a unit ahead and its flat side a quarter behind.
  const size = [width / 0.866, height, bow / 0.75] as const;
  pieces.place(cylinder(3), color, [0, middle, length / 2 + bow / 3], size);
}

/** In port its oars lie on the benches: there they would reach into whatever is beside it. */
function rowingBoat(pieces: Pieces, inPort: boolean): void {
  hull(pieces, 0x3a6a9a, { width: 0.86, bottom: 0, top: 0.14, length: 1.9, bow: 0.4 });
  hull(pieces, OAK, { width: 0.9, bottom: 0.13, top: 0.37, length: 2, bow: 0.5 });
  for (const side of [-1, 1]) {
    pieces.place(box(), 0x6a4024, [0.43 * side, 0.42, 0], [0.07, 0.1, 2]);
    pieces.place(box(), 0x6a4024, [0.215 * side, 0.42, 1.25], [0.07, 0.1, 0.68], -0.71 * side);
    const oar = inPort
      ? pieces.frame([0.2 * side, 0.45, 0.35], [Math.PI / 2, Math.PI / 2, 0])
      : pieces.frame([0.5 * side, 0.5, -0.25], [0.25, 0, 1.15 * side]);
    oar.place(cylinder(8), 0xc8a070, [0, -0.25, 0], [0.045, 1.3, 0.045]);
    oar.place(box(), 0xc8a070, [0, -0.95, 0], [0.03, 0.3, 0.16]);
  }
  pieces.place(box(), 0x6a4024, [0, 0.42, -0.97], [0.9, 0.1, 0.07]);
  for (const z of [0.62, -0.62]) pieces.place(box(), PLANK, [0, 0.4, z], [0.82, 0.05, 0.22]);
}

/** One unit high, and seen from one side only. */
const sail = () =>
  sharedShape('sail', () => new ShapeGeometry(new Shape().moveTo(0, 0).lineTo(0, 1).lineTo(0.9, 0.02)));

function fishingShip(pieces: Pieces): void {
  const [cream, roof] = [0xe8e0cc, 0x6a3a22];
  hull(pieces, 0x2f5a8a, { width: 1.56, bottom: 0, top: 0.3, length: 4.1, bow: 0.75 });
  hull(pieces, cream, { width: 1.6, bottom: 0.29, top: 0.72, length: 4.2, bow: 0.9 });
  hull(pieces, PLANK, { width: 1.5, bottom: 0.7, top: 0.76, length: 4.1, bow: 0.8 });
  for (const side of [-1, 1]) {
    pieces.place(box(), 0x7a4a2a, [0.79 * side, 0.78, 0], [0.08, 0.16, 4.24]);
    pieces.place(box(), 0x7a4a2a, [0.4 * side, 0.78, 2.55], [0.08, 0.16, 1.24], -0.725 * side);
    pieces.place(box(), 0x9fd0e8, [0.61 * side, 1.2, -1.25], [0.02, 0.28, 0.5]);
  }
  pieces.place(box(), 0x7a4a2a, [0, 0.78, -2.09], [1.62, 0.16, 0.08]);
  // Between cabin and mast there is room for a pet, and above its head for the second sail.
  pieces.place(box(), 0x9a6a3e, [0, 1.15, -1.25], [1.2, 0.8, 1.2]);
  pieces.place(box(), 0x9fd0e8, [0, 1.2, -0.64], [0.7, 0.28, 0.02]);
  pieces.place(box(), roof, [0, 1.6, -1.25], [1.4, 0.1, 1.4]);
  pieces.place(cylinder(8), MAST, [0, 2.2, 0.8], [0.09, 3, 0.09]);
  pieces.place(cylinder(8), MAST, [0, 1.3, 1.3], [0.05, 1, 0.05], [Math.PI / 2, 0, 0]);
  for (const face of [-1, 1]) {
    pieces.place(sail(), 0xf2ece0, [0, 1.34, 0.84], [1.1, 2.2, face], -Math.PI / 2);
    pieces.place(sail(), 0xf2ece0, [0, 2.2, 0.76], [1.2, 1.34, face], Math.PI / 2);
  }
  pieces.place(box(), 0xd84a2a, [0, 3.55, 1], [0.03, 0.22, 0.34]);
  pieces.place(box(), PLANK, [0.4, 0.95, 1.4], [0.5, 0.4, 0.5]);
  pieces.place(box(), PLANK, [-0.35, 0.92, 1.7], [0.45, 0.35, 0.45]);
}

const BUILDERS: Record<BoatKind, (pieces: Pieces, inPort: boolean) => void> = {
  boat: rowingBoat,
  big_ship: fishingShip,
};

/** The whole boat in vertex colours, shared by all who draw one. */
export const boatShape = (kind: BoatKind, inPort = false) =>
  sharedShape(`pet's ${kind}${inPort ? ' in port' : ''}`, () => shapeOf((pieces) => BUILDERS[kind](pieces, inPort)));
