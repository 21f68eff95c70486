/**
 * What soldiers carry, hung up or laid down. Weapons lie in the xy plane with their shaft along y and their middle on
 * the origin, as tools do; armour and racks stand on it.
 */

import { cylinder, ring } from '../../core/shapes.ts';
import type { Paint } from '../kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { IRON } from './tools.ts';

const BLADE = polish(0xc4ccd6);
const TOWARDS = [Math.PI / 2, 0, 0] as const;

export function spear(place: Place, length: number, shaft: number = HALL.teakLight): void {
  place.cyl([0, -0.05 * length, 0], [0.036, 0.9 * length, 0.036], shaft);
  place.cyl([0, -length / 2 + 0.06, 0], [0.046, 0.1, 0.046], IRON);
  place.cyl([0, 0.4 * length, 0], [0.05, 0.07, 0.05], HALL.red);
  place.add(U.cone4, [0, 0.4 * length + 0.15, 0], [0.12, 0.26, 0.04], BLADE);
}

/** A round shield that faces +z, with a boss and a rim. */
export function shield(place: Place, w: number, face: Paint, metal: Paint = IRON): void {
  place.cyl([0, 0, 0], [w, 0.05, w], face, TOWARDS);
  place.add(ring(0.06, 20, 5), [0, 0, 0.025], [0.96 * w, 0.96 * w, 0.7 * w], metal);
  place.sph([0, 0, 0.035], [0.26 * w, 0.26 * w, 0.14 * w], metal);
  for (let i = 0; i < 6; i++) {
    const a = (Math.PI * i) / 3 + 0.3;
    place.sph([0.33 * w * Math.cos(a), 0.33 * w * Math.sin(a), 0.03], [0.05, 0.05, 0.03], metal);
  }
}

/** Two crossed spears under a shield, as they hang on a wall. */
export function trophy(place: Place, face: Paint, length = 2, metal: Paint = GOLD): void {
  for (const side of [-1, 1]) spear(place.at([0, 0, 0.03 + 0.02 * side], [0, 0, 0.6 * side]), length);
  shield(place.at([0, 0, 0.1]), 0.4 * length, face, metal);
}

/** A Thai sabre, its point up. */
export function sabre(place: Place, length = 0.8): void {
  place.cyl([0, -0.36 * length, 0], [0.04, 0.28 * length, 0.04], 0x3a2410);
  place.sph([0, -0.5 * length, 0], [0.06, 0.06, 0.05], GOLD);
  place.box([0, -0.21 * length, 0], [0.15, 0.025, 0.05], GOLD);
  place.box([0, 0.03 * length, 0], [0.05, 0.46 * length, 0.012], BLADE);
  place.box([-0.012, 0.34 * length, 0], [0.055, 0.2 * length, 0.012], BLADE, [0, 0, 0.14]);
  place.add(U.cone4, [-0.03, 0.47 * length, 0], [0.075, 0.1 * length, 0.014], BLADE, [0, 0, 0.2]);
}

/** A domed helmet with a spike, 0.36 m across. */
export function helmet(place: Place, metal: Paint): void {
  place.cyl([0, 0.03, 0], [0.4, 0.05, 0.4], metal);
  place.sph([0, 0.06, 0], [0.35, 0.34, 0.35], metal);
  place.cyl([0, 0.235, 0], [0.11, 0.03, 0.11], GOLD);
  place.cone([0, 0.32, 0], [0.07, 0.17, 0.07], GOLD);
  place.box([0, 0.07, 0.185], [0.05, 0.14, 0.02], GOLD);
}

/** Breast and back plates that stand by themselves, 0.46 m high. */
export function cuirass(place: Place, metal: Paint, cloth: number = HALL.red): void {
  place.add(cylinder(12, 1.3), [0, 0.2, 0], [0.34, 0.34, 0.26], metal);
  place.cyl([0, 0.035, 0], [0.38, 0.07, 0.3], cloth);
  place.cyl([0, 0.075, 0], [0.37, 0.025, 0.28], GOLD);
  place.cyl([0, 0.385, 0], [0.4, 0.04, 0.3], GOLD);
  place.sph([0, 0.22, 0.15], [0.09, 0.09, 0.04], GOLD);
  for (const side of [-1, 1]) place.sph([0.21 * side, 0.37, 0], [0.17, 0.13, 0.24], metal);
}

/** A helmet and a cuirass on a wooden cross, 1.6 m high. */
export function armourStand(place: Place, metal: Paint, cloth: number = HALL.red): void {
  place.cyl([0, 0.03, 0], [0.5, 0.06, 0.5], HALL.teakDark);
  place.cyl([0, 0.7, 0], [0.06, 1.3, 0.06], HALL.teak);
  place.cyl([0, 1.16, 0], [0.04, 0.56, 0.04], HALL.teak, [0, 0, Math.PI / 2]);
  cuirass(place.at([0, 0.72, 0], undefined, 1.15), metal, cloth);
  place.cone([0, 0.6, 0], [0.52, 0.4, 0.4], cloth);
  helmet(place.at([0, 1.3, 0], undefined, 0.95), metal);
}

interface SpearRackOptions {
  count?: number;
  /** Between two spears, and how long they are. */
  gap?: number;
  length?: number;
  /** How high the upper of the two bars is. */
  bar?: number;
  wood?: number;
}

/** Spears that lean on a bar against a wall at −z. */
export function spearRack(place: Place, options: SpearRackOptions = {}): void {
  const { count = 5, gap = 0.4, length = 2.2, bar = 1.5, wood = HALL.teakDark } = options;
  const w = count * gap;
  for (const side of [-1, 1]) {
    place.box([(side * w) / 2, (bar + 0.12) / 2, 0], [0.09, bar + 0.12, 0.1], wood);
    place.box([(side * w) / 2, 0.04, 0.08], [0.13, 0.08, 0.42], wood);
    place.sph([(side * w) / 2, bar + 0.15, 0], [0.11, 0.09, 0.11], HALL.gold);
  }
  place.box([0, bar, 0], [w, 0.1, 0.07], wood);
  place.box([0, 0.14, 0.2], [w, 0.07, 0.16], wood);
  for (let i = 0; i < count; i++) {
    const x = (i - (count - 1) / 2) * gap;
    place.box([x, bar, 0.06], [0.1, 0.05, 0.08], HALL.teakLight);
    spear(place.at([x, 0.18 + length / 2, 0.14], [-0.07, 0, 0]), length);
  }
}
