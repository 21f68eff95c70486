/** Where the town's folk gather on wide pavements: small scenes stand there, and lanterns beside them. */

import type { Spot } from '../../core/motion.ts';
import { type Also, finite, type Unread } from '../../core/outside.ts';
import { hash1 } from '../../core/random.ts';
import type { CityModel } from '../../model/types.ts';
import type { GateRecord } from '../../records.ts';
import type { TileAt } from '../buildings/walls/layout.ts';
import { facingYaw } from '../kit/facing.ts';

/** Tiles between the middles of such places. */
export const GATHERING = 10;
/** The straight streets behind the gates are kept free this far to each side. */
const AVENUE = 6;

/** The circle on the ground that something fills. */
export interface Standing extends Spot {
  r: number;
}

/**
 * What stands there, each with the share of places up to which it is chosen, and the circle that it fills: its middle,
 * seen from the place's own, and its radius.
 */
const SCENES = {
  tree: [0.24, 0, 0, 2.45],
  sala: [0.44, 0, 0, 2.4],
  well: [0.6, 0, 0, 2.75],
  shrine: [0.76, 0, 0.3, 2.2],
  cart: [0.9, 0.85, -0.35, 2.7],
  statue: [1, 0, 0, 2.85],
} as const;

export type GatheringScene = keyof typeof SCENES;
export const SCENE_NAMES = Object.keys(SCENES) as GatheringScene[];

/** The scene that belongs to a place. */
export const sceneAt = (gx: number, gz: number): GatheringScene =>
  SCENE_NAMES.find((name) => hash1(gx, gz, 11) < SCENES[name][0])!;

/** It stands in one of four turns. */
export const sceneYaw = (gx: number, gz: number): number => (Math.floor(4 * hash1(gx, gz, 12)) * Math.PI) / 2;

/** The circle in the world that a place's scene fills. */
export function sceneRoom(gx: number, gz: number): Standing {
  const [, x, z, r] = SCENES[sceneAt(gx, gz)];
  const yaw = sceneYaw(gx, gz);
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  return { x: gx + 0.5 + x * cos + z * sin, z: gz + 0.5 - x * sin + z * cos, r };
}

/** Road on all sides, no lamp of the plaza in the middle, and no official building or avenue near. */
export function gathersAt(city: CityModel, tileAt: TileAt, gx: number, gz: number): boolean {
  for (let y = gz - 3; y <= gz + 3; y++)
    for (let x = gx - 3; x <= gx + 3; x++) if (tileAt(x, y) !== 'R' || (x % 16 === 4 && y % 16 === 4)) return false;
  if (city.officials.some((o) => gx + 12 > o.x && gx - 12 < o.x + o.w && gz + 12 > o.y && gz - 12 < o.y + o.h))
    return false;
  const { x, z } = avenuesOf(city);
  return x.every((at) => Math.abs(gx - at) >= AVENUE) && z.every((at) => Math.abs(gz - at) >= AVENUE);
}

/** Where the straight streets behind the gates run: north to south at these x, west to east at these z. */
interface Avenues {
  x: number[];
  z: number[];
}

function avenuesOf(city: CityModel): Avenues {
  const avenues: Avenues = { x: [], z: [] };
  const gates: readonly Unread<GateRecord & Also<'facing'>>[] = [
    ...city.gates,
    ...city.officials.filter((official) => official.kind === 'gate'),
  ];
  for (const gate of gates) {
    const [x, y, w, h] = [finite(gate.x, 0), finite(gate.y, 0), finite(gate.w, 1), finite(gate.h, 1)];
    const side = gate.side ?? gate.facing;
    if ((side && Math.abs(Math.cos(facingYaw(side))) > 0.5) || w > h) avenues.x.push(x + w / 2);
    else avenues.z.push(y + h / 2);
  }
  return avenues;
}
