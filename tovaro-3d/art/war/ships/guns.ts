/** Naval guns: on carriages, on turntables and behind their ports. Their muzzles are noted where shots start. */

import type { Vec3 } from '../../../core/pieces.ts';
import { cylinder, solid } from '../../../core/shapes.ts';
import { add, box, cyl, cyl12, sph } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { part, type Ship } from './ship.ts';

const DARK = 0x16110c;
const SHOT = 0x2a2a2e;
/**
 * Lays a cylinder's upright axis along z, so that its top end points to the bow; `ACROSS` lays it
 * along x.
 */
const ALONG = [Math.PI / 2, 0, 0] as const;
const ACROSS = [0, 0, Math.PI / 2] as const;

/** A gun on its carriage, turned by `angle` from the bow. */
export function gun(ship: Ship, at: Vec3, angle: number, scale = 1, heavy = false): void {
  // The pieces below are in the gun's own frame, unturned and unscaled. The muzzle is noted in the
  // ship's coordinates, so position, angle and scale have to be worked in again by hand at the
  // end.
  const p = part(ship, 'gun', at, [0, angle, 0], scale);
  const [long, thick] = heavy ? [0.95, 0.2] : [0.7, 0.14];
  // The barrel is centred at z 0.12, so its front end lies at 0.47 for a light gun and 0.595 for a
  // heavy one.
  const mouth = 0.12 + long / 2;
  box(p, [0, 0.08, -0.05], [0.3, 0.14, 0.46], WAR.teakDark);
  for (const side of [-1, 1]) {
    box(p, [0.13 * side, 0.18, -0.05], [0.04, 0.14, 0.4], WAR.teak);
    cyl(p, [0.17 * side, 0.07, 0.1], [0.14, 0.05, 0.14], WAR.teakDark, ACROSS);
  }
  cyl(p, [0, 0.24, 0.12], [thick, long, thick], WAR.bronze, ALONG);
  sph(p, [0, 0.24, 0.12 - long / 2], [1.2 * thick, 1.2 * thick, 1.2 * thick], WAR.bronze);
  cyl(p, [0, 0.24, mouth - 0.03], [1.35 * thick, 0.07, 1.35 * thick], WAR.bronze, ALONG);
  // No hole is cut: a dark disc reaches about 0.035 beyond the bronze ring and reads as the bore.
  cyl(p, [0, 0.24, mouth + 0.002], [0.7 * thick, 0.075, 0.7 * thick], DARK, ALONG);
  if (heavy)
    for (const z of [-0.15, 0.1, 0.32]) cyl(p, [0, 0.24, z], [1.18 * thick, 0.05, 1.18 * thick], WAR.gold, ALONG);
  const [x, y, z] = at;
  // A light gun of scale 0.95 turned to starboard or port reaches 0.47 * 0.95, about 0.45,
  // sideways from `at`. The direction has length 1 whatever the scale.
  const reach = mouth * scale;
  ship.guns.push({
    p: [x + Math.sin(angle) * reach, y + 0.24 * scale, z + Math.cos(angle) * reach],
    dir: [Math.sin(angle), 0, Math.cos(angle)],
    heavy,
  });
}

/** A gun below deck that looks out of its port, under the open lid. */
export function port(ship: Ship, side: number, z: number, y: number, scale = 1): void {
  const { p, hull, low } = ship;
  const x = hull.side(z, y);
  box(p, [side * (x - 0.01), y, z], [0.07, 0.24 * scale, 0.27 * scale], WAR.red);
  box(p, [side * x, y, z], [0.07, 0.17 * scale, 0.2 * scale], DARK);
  // The sign of `side` lifts the lid's outer edge on both sides of the ship.
  box(p, [side * (x + 0.1), y + 0.17 * scale, z], [0.16 * scale, 0.025, 0.26 * scale], WAR.red, [0, 0, side * 0.5]);
  add(p, cylinder(6), [side * (x + 0.12 * scale), y, z], [0.1 * scale, 0.34 * scale, 0.1 * scale], WAR.bronze, ACROSS);
  if (!low)
    add(p, cylinder(6), [side * (x + 0.27 * scale), y, z], [0.13 * scale, 0.05, 0.13 * scale], WAR.gold, ACROSS);
  // The barrel ends at x + 0.29 * scale, so the shot starts just in front of it.
  ship.guns.push({ p: [side * (x + 0.3 * scale), y, z], dir: [side, 0, 0], heavy: false });
}

/** What a heavy gun turns on. */
export function turntable({ p }: Ship, [x, y, z]: Vec3, wide: number): void {
  // The two discs together are 0.08 high, which is what callers add to the height of a gun on top.
  cyl12(p, [x, y + 0.03, z], [wide, 0.06, wide], WAR.teakDark);
  cyl12(p, [x, y + 0.07, z], [0.94 * wide, 0.02, 0.94 * wide], WAR.gold);
}

/** Cannon balls, piled up. */
export function shot({ p }: Ship, [x, y, z]: Vec3): void {
  for (const i of [-1, 0, 1])
    for (const j of [-0.5, 0.5]) add(p, solid(20), [x + 0.11 * i, y + 0.05, z + 0.11 * j], [0.1, 0.1, 0.1], SHOT);
  // The upper two balls lie over the hollows between four of the six below, at x -0.055 and 0.055.
  for (const i of [-0.5, 0.5]) add(p, solid(20), [x + 0.11 * i, y + 0.13, z], [0.1, 0.1, 0.1], SHOT);
}
