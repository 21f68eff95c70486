/** How ships end: swept posts, a carved naga, and eyes that find the way. */

import { type BufferGeometry, Vector3 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { disc, solid } from '../../../core/shapes.ts';
import { add, cone, cyl } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { facets } from './hull.ts';
import { hang, type Ship } from './ship.ts';

/** A bar along a curve in the plane of the keel, as thick at each point as `radius` says. */
export function sweep(
  points: readonly (readonly [z: number, y: number])[],
  radius: (t: number) => number,
  sides = 6,
): BufferGeometry {
  const rings = points.map(([z, y], i) => {
    const [before, after] = [points[Math.max(0, i - 1)]!, points[Math.min(points.length - 1, i + 1)]!];
    const along = new Vector3(0, after[1] - before[1], after[0] - before[0]).normalize();
    const r = radius(i / (points.length - 1));
    return Array.from({ length: sides }, (_, k): Vec3 => {
      const a = (2 * Math.PI * (k + 0.5)) / sides;
      const out = r * Math.sin(a);
      return [r * Math.cos(a), y + out * along.z, z - out * along.y];
    });
  });
  const corners: number[] = [];
  for (let i = 1; i < rings.length; i++)
    for (let k = 0; k < sides; k++) {
      const [a, b, c, d] = [
        rings[i - 1]![k]!,
        rings[i - 1]![(k + 1) % sides]!,
        rings[i]![(k + 1) % sides]!,
        rings[i]![k]!,
      ];
      corners.push(...a, ...b, ...c, ...a, ...c, ...d);
    }
  return facets(corners);
}

/** The keel's line at an end: it climbs along the stem and curls on upwards by `rise`. */
export function stem({ hull }: Ship, end: number, rise: number, steps = 6): [number, number][] {
  const points = [0, 0.35, 0.7, 1].map((share): [number, number] => hull.stem(end, share));
  let [z, y] = points.at(-1)!;
  const step = (1.3 * rise) / steps;
  for (let i = 1; i <= steps; i++) {
    const a = 0.75 + (0.85 * i) / steps;
    z += end * step * Math.cos(a);
    y += step * Math.sin(a);
    points.push([z, y]);
  }
  return points;
}

/** How thick a post is along its way: thin at the keel and at the tip. */
export const taper = (t: number) => (t < 0.3 ? 0.6 + 1.3 * t : 1.15 - 0.55 * t);

/** A post at an end, from the keel up to a golden tip. */
export function post(ship: Ship, end: number, rise: number, radius: number, colour: number): void {
  const points = stem(ship, end, rise);
  hang(
    ship,
    sweep(points, (t) => radius * taper(t)),
    colour,
  ).userData.bears = true;
  const [z, y] = points.at(-1)!;
  cone(ship.p, [0, y + 0.8 * radius, z], [1.7 * radius, 2.6 * radius, 1.7 * radius], WAR.gold, [0.1 * end, 0, 0]);
}

const BEADS = [0xf0a030, 0xd84a6a, 0xf6f4ee] as const;
const RIBBONS = [0xd8402a, 0xf2c230, 0x3a9a5a] as const;

/** Ribbons around the stem and a chain of flowers, for the lady who lives in it. */
export function garland(ship: Ship, rise: number, radius: number): void {
  const { p, low } = ship;
  const points = stem(ship, 1, rise);
  for (const [i, colour] of RIBBONS.entries()) {
    const [[z0, y0], [z1, y1]] = [points[3 + i]!, points[4 + i]!];
    const band = p.frame([0, (y0 + y1) / 2, (z0 + z1) / 2], [Math.atan2(z1 - z0, y1 - y0), 0, 0]);
    cyl(band, [0, 0, 0], [2.5 * radius, 0.055, 2.5 * radius], colour);
  }
  if (low) return;
  const [z, y] = points[4]!;
  for (let i = 0; i < 10; i++) {
    const a = (2 * Math.PI * i) / 10;
    const [out, drop] = [1.5 * radius, 0.1 * (1 + Math.cos(a))];
    add(
      p,
      solid(8),
      [out * Math.sin(a), y - drop, z + out * Math.cos(a) - 0.3 * drop],
      [0.065, 0.065, 0.065],
      BEADS[i % 3]!,
    );
  }
}

/** An eye on both bows, so that the ship sees where it goes. */
export function eyes({ p, hull }: Ship, z: number, y: number, size: number): void {
  const step = 0.05;
  for (const side of [-1, 1]) {
    const x = hull.side(z, y);
    const turn = Math.atan2(x - hull.side(z + step, y), step);
    const lean = Math.atan2(hull.side(z, y + step) - x, step);
    const face = p.frame([side * (x + 0.01), y, z], side * (Math.PI / 2 - turn)).frame([0, 0, 0], [lean, 0, 0]);
    for (const [wide, colour, out] of [
      [1.3, WAR.red, 0.01],
      [1, 0xf6f0e0, 0.02],
      [0.5, 0x14100c, 0.03],
    ] as const)
      add(face, disc(12), [0, 0, out], [wide * size, 0.86 * wide * size, 1], colour);
  }
}
