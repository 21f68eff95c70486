/** Trees, houses and rocks around a battle. Nobody comes near them: a few faces each must do. */

import type { Pieces, Vec3 } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { box, cylinder } from '../../../core/shapes.ts';
import { clump } from '../../env/leaves.ts';
import { type PlantKind, type PlantShapes, plantShapes } from '../../env/plants.ts';
import { plantTint } from '../../env/vegetation.ts';
import { gable } from '../../kit/shapes.ts';

export type Draw = () => number;

export type Planter = (kind: PlantKind, [x, y, z]: Vec3, size: number, turn?: number) => void;

let shapes: PlantShapes | undefined;

/** Plants of the town, each in a green of its own. */
export function planter(p: Pieces): Planter {
  const known = (shapes ??= plantShapes(false));
  return (kind, at, size, turn = 0) => p.place(known[kind], plantTint(at[0], at[2]), at, size, turn);
}

/** What grows at a place. */
export function treeAt(x: number, z: number): PlantKind {
  const kind = tileHash(Math.round(x), Math.round(z));
  if (kind < 0.68) return 'broad';
  return kind < 0.86 ? 'palm' : 'bamboo';
}

const WALL = 0xe8d8b8;
/** Burnt clay, and the glazed tiles of those who can pay for them. */
const TILES = [0xac442c, 0x963826, 0xb47a3a, 0x56784a, 0x4a6678] as const;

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
  roof.place(gable(), TILES[Math.floor(TILES.length * pick)]!, [0, -0.1, 0], [across, 1.15, along]);
  roof.place(box(), 0xd8a83a, [0, 1.05, 0], [0.1, 0.08, along + 0.1]);
}

const LIMESTONE = 0x9a9888;
const JUNGLE = 0x64a044;

/** A hill as they rise from these plains: a steep rock that the jungle climbs. */
export function karst(p: Pieces, [x, y, z]: Vec3, [w, h, d]: Vec3, turn = 0): void {
  const own = p.frame([x, y, z], turn);
  const bush = clump(true);
  own.place(cylinder(7, 0.62), LIMESTONE, [0, 0.42 * h, 0], [w, 0.84 * h, d]);
  own.place(cylinder(6, 0.6), 0xaaa694, [0.3 * w, 0.27 * h, 0.12 * d], [0.6 * w, 0.54 * h, 0.6 * d], 0.5);
  const jungle = (colour: number, at: Vec3, size: Vec3) =>
    own.place(bush, colour, [at[0] * w, at[1] * h, at[2] * d], [size[0] * w, size[1] * h, size[2] * d], 9 * at[1]);
  jungle(JUNGLE, [-0.06, 0.84, 0], [0.62, 0.3, 0.66]);
  jungle(0x78ac4c, [0.14, 0.76, 0.14], [0.5, 0.26, 0.5]);
  jungle(0x5a9440, [-0.2, 0.7, 0.16], [0.42, 0.24, 0.4]);
  jungle(0x78ac4c, [0.34, 0.53, 0.14], [0.5, 0.24, 0.52]);
  jungle(0x5a9440, [-0.32, 0.08, 0.27], [0.7, 0.34, 0.64]);
  jungle(JUNGLE, [0.28, 0.03, 0.34], [0.8, 0.28, 0.6]);
}

interface Stage {
  sides: number;
  /** Its radius there. */
  top: number;
  foot: number;
  h: number;
}

/** A round stage of stone, a little wider at its foot. */
export function stage(p: Pieces, [x, y, z]: Vec3, colour: number, { sides, top, foot, h }: Stage): void {
  p.place(cylinder(sides, Math.round((100 * top) / foot) / 100), colour, [x, y + h / 2, z], [2 * foot, h, 2 * foot]);
}
