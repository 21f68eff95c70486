/** Trees, houses and rocks around a battle. Nobody comes near them: a few faces each must do. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { box, cylinder, solid } from '../../../core/shapes.ts';
import { type PlantKind, plantShapes } from '../../env/plants.ts';
import { plantTint } from '../../env/vegetation.ts';
import { gable } from '../../kit/shapes.ts';

export type Draw = () => number;

export type Planter = (kind: PlantKind, [x, y, z]: Vec3, size: number, turn?: number) => void;

/** Plants of the town, each in a green of its own. */
export function planter(p: Pieces, low: boolean): Planter {
  const shapes = plantShapes(!low);
  return (kind, at, size, turn = 0) => p.place(shapes[kind], plantTint(at[0], at[2]), at, size, turn);
}

/** What grows at a place. */
export function treeAt(x: number, z: number): PlantKind {
  const kind = tileHash(Math.round(x), Math.round(z));
  if (kind < 0.68) return 'broad';
  return kind < 0.86 ? 'palm' : 'bamboo';
}

const WALL = 0xe8d8b8;
const TILES = [0x9a2a1a, 0xb0442c, 0x8e3422] as const;

export function house(p: Pieces, [x, y, z]: Vec3, [w, h, d]: Vec3): void {
  const own = p.frame([x, y, z]);
  const pick = tileHash(Math.round(10 * x), Math.round(10 * z));
  own.place(box(), 0x7a4e2c, [0, 0.15, 0], [w + 0.12, 0.3, d + 0.12]);
  own.place(box(), WALL, [0, h / 2, 0], [w, h, d]);
  own.place(box(), 0x4e2f18, [0, 0.55 * h, 0], [w + 0.03, 0.34, 0.45 * d]);
  own.place(box(), 0x4e2f18, [0, 0.55 * h, 0], [0.45 * w, 0.34, d + 0.03]);
  // Its ridge runs along the longer side.
  const roof = own.frame([0, h, 0], w > d ? Math.PI / 2 : 0);
  const [across, along] = [Math.min(w, d) + 0.5, Math.max(w, d) + 0.4];
  roof.place(gable(), TILES[Math.floor(3 * pick)]!, [0, -0.1, 0], [across, 1.15, along]);
  roof.place(box(), 0xd8a83a, [0, 1.05, 0], [0.1, 0.08, along + 0.1]);
}

const LIMESTONE = 0x9a9888;
const JUNGLE = 0x5c8a48;

/** A hill as they rise from these plains: a steep rock that the jungle climbs. */
export function karst(p: Pieces, [x, y, z]: Vec3, [w, h, d]: Vec3, turn = 0): void {
  const own = p.frame([x, y, z], turn);
  own.place(cylinder(7, 0.7), LIMESTONE, [0, 0.4 * h, 0], [0.9 * w, 0.8 * h, 0.9 * d]);
  own.place(cylinder(6, 0.6), 0xaaa694, [0.3 * w, 0.27 * h, 0.12 * d], [0.55 * w, 0.54 * h, 0.6 * d], 0.5);
  own.place(solid(20), JUNGLE, [-0.03 * w, 0.78 * h, 0], [0.8 * w, 0.46 * h, 0.8 * d], 0.4);
  own.place(solid(20), 0x6c9a50, [0.34 * w, 0.54 * h, 0.14 * d], [0.5 * w, 0.28 * h, 0.56 * d], 1);
  own.place(solid(20), 0x4e7c40, [-0.3 * w, 0.1 * h, 0.25 * d], [0.7 * w, 0.4 * h, 0.7 * d], 2);
  own.place(solid(20), JUNGLE, [0.25 * w, 0.04 * h, 0.3 * d], [0.8 * w, 0.3 * h, 0.6 * d], 3);
}

/** A round stage of stone, a little wider at its foot. */
export function stage(p: Pieces, sides: number, top: number, foot: number, h: number, [x, y, z]: Vec3, colour: number): void {
  p.place(cylinder(sides, Math.round((100 * top) / foot) / 100), colour, [x, y + h / 2, z], [2 * foot, h, 2 * foot]);
}
