/** The strip between a house and its street: lawn, fence, gate, a path to the door, and what grows there. */

import { Matrix4 } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { Pieces } from '../../../core/pieces.ts';
import { box as boxShape, cylinder, plane } from '../../../core/shapes.ts';
import { houseLevel } from '../../buildings/houses/levels.ts';
import type { YardLines } from '../../buildings/houses/placement.ts';
import { box, cyl } from '../../kit/prims.ts';
import { shaded } from '../../kit/tones.ts';
import { clump } from '../leaves.ts';
import { ENCLOSURES } from './enclosures.ts';
import { flowerBed, fruitTree, pathLantern } from './greenery.ts';

export interface FrontYard extends YardLines {
  level: number;
  /** 0 to 1, the plot's own. */
  seed: number;
  low: boolean;
  /** The owner's private teleport stands to the right of the house. */
  teleport?: boolean;
}

const LAWN = [0x7aa84a, 0x6fa046, 0x5f9a3e, 0x5f9a3e] as const;
const STRIPE = 0.3;

/** The yard's lines across, from the house (z0) to the street (z1), and half its width. */
interface Lines {
  z0: number;
  z1: number;
  half: number;
}

/** Built in a frame at the plot's centre, the street towards +z. */
export function frontYard(pieces: Pieces, yard: FrontYard): void {
  const { across, depth, deep, bare } = yard;
  const level = clamp(Math.round(yard.level) || 1, 1, 4);
  const wide = level === 1 ? Math.min(2.8, across - 0.3) : across - 0.3;
  const lines: Lines = { z0: depth / 2 - deep, z1: depth / 2 - 0.12, half: wide / 2 };
  // On a small plot the manor's own fence stands by the street.
  const { estate } = houseLevel(level);
  if (estate && depth < 4.8) return;
  // An estate's own gravel lies on the same lawn.
  mownLawn(pieces, LAWN[level - 1]!, estate ? 0.015 : 0.04, lines);
  path(pieces, level, lines, yard.door);
  enclose(pieces, level, lines);
  if (!bare) PLANTS[level - 1]?.(pieces, lines, yard);
}

/** Stripes that lean to and fro, as the scythe left them. */
function mownLawn(pieces: Pieces, colour: number, height: number, { z0, z1, half }: Lines): void {
  const n = 2 * Math.round(half / STRIPE) + 1;
  const wide = (2 * half) / n;
  for (let i = 0; i < n; i++)
    pieces.place(
      plane(true),
      shaded(colour, i % 2 ? 0.95 : 1.05),
      [(i + 0.5) * wide - half, height, (z0 + z1) / 2],
      [wide, 1, z1 - z0],
    );
}

function enclose(pieces: Pieces, level: number, { z0, z1, half }: Lines): void {
  const { opening, run, gate } = ENCLOSURES[level - 1]!;
  for (const side of [-1, 1]) {
    const front = half - opening / 2;
    // From the corner to the gate, and from the house to the corner.
    run(pieces.frame([side * (half - front / 2), 0, z1], side < 0 ? 0 : Math.PI), front);
    run(pieces.frame([side * half, 0, (z0 + z1) / 2], -Math.PI / 2), z1 - z0);
  }
  gate(pieces.frame([0, 0, z1]));
}

const SLABS = [0xb8b0a0, 0x9e968a, 0xd2c7ae] as const;
const leaning = new Matrix4();

/** From the gate to the house, whose door need not be opposite. */
function path(pieces: Pieces, level: number, { z1 }: Lines, [x, z]: FrontYard['door']): void {
  const length = z1 - z;
  if (level === 1) {
    leaning.set(0.55, 0, -x, x / 2, 0, 0.02, 0, 0.045, 0, 0, length, z1 - length / 2, 0, 0, 0, 1);
    pieces.put(boxShape(), 0xb89a6a, leaning);
    return;
  }
  const n = Math.ceil(length / 0.36);
  for (let i = 0; i < n; i++) {
    const aside = level === 3 ? (i % 2 === 0 ? -0.03 : 0.03) : 0;
    const at = [aside + x * ((i + 0.5) / n), 0.05, z1 - 0.18 - 0.36 * i] as const;
    box(pieces, at, [0.55, 0.03, 0.3], SLABS[level - 2]!);
  }
}

type Planting = (pieces: Pieces, lines: Lines, yard: FrontYard) => void;

/** The flower beds' column, and the one on the other side of the path, where less stands next to the house. */
function columns({ half }: Lines, { seed, teleport }: FrontYard): [number, number] {
  const side = seed < 0.5 && !teleport ? 1 : -1;
  return [side * (half - 0.55), -side * (half - 0.55)];
}

const WOOD = 0x7a5a36;
const STONE = 0x9a948a;

const simple: Planting = (p, lines, yard) => {
  const [a, b] = columns(lines, yard);
  const zc = (lines.z0 + lines.z1) / 2;
  flowerBed(p, a, zc + 0.15, 0.8, WOOD, yard.seed);
  p.place(clump(false), 0x5a9a40, [b, 0.2, zc], [0.56, 0.48, 0.56], 6 * yard.seed);
};

const fruitful: Planting = (p, lines, yard) => {
  const { low, seed } = yard;
  const [a, b] = columns(lines, yard);
  for (const z of [lines.z1 - 0.32, lines.z0 + 0.3]) flowerBed(p, a, z, 0.8, WOOD, seed);
  fruitTree(p, b, (lines.z0 + lines.z1) / 2, {
    size: 0.8,
    crown: 0x5a9a3e,
    fruit: low ? null : seed < 0.3 ? 0xf2c030 : 0xe8902a,
    hang: (i) => [1.6 * i + 6 * seed, 0.9 + 0.2 * (i % 2)],
  });
};

const rich: Planting = (p, lines, yard) => {
  const { z0, z1 } = lines;
  const [a, b] = columns(lines, yard);
  const zc = (z0 + z1) / 2;
  flowerBed(p, a, z1 - 0.3, 0.85, STONE, yard.seed);
  p.place(cylinder(12), 0x8a847a, [b, 0.05, zc], [0.95, 0.08, 0.7]);
  p.place(cylinder(12), 0x4a8ab0, [b, 0.09, zc], [0.82, 0.03, 0.58]);
  if (!yard.low)
    for (const i of [0, 1, 2]) cyl(p, [b + 0.22 * (i - 1), 0.11, zc + 0.12 * (i % 2)], [0.14, 0.01, 0.14], 0x5aa84a);
  fruitTree(p, a, z0 + 0.25, { size: 1, crown: 0x4f9038, fruit: null, hang: () => [0, 0] });
  for (const x of [-0.42, 0.42]) pathLantern(p, x, z1 - 0.4);
};

const PLANTS = [simple, fruitful, rich] as const;
