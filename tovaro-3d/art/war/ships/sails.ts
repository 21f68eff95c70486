/** Masts and what hangs from them. */

import type { BufferGeometry } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { solid } from '../../../core/shapes.ts';
import { add, cyl } from '../../kit/prims.ts';
import { WAR } from '../model-kit.ts';
import { facets } from './hull.ts';
import { hang, type Ship, tagged, type Wind } from './ship.ts';

/** Cloth as a surface: `u` runs from −1 to 1 across it, `v` from 0 at its foot to 1 at its head. */
type Cloth = (u: number, v: number) => Vec3;

const ACROSS = [0, 0, Math.PI / 2] as const;

/** A strip of cloth between two heights, with both its faces. */
function strip(cloth: Cloth, from: number, to: number, across = 6, up = 1): BufferGeometry {
  const corners: number[] = [];
  for (let i = 0; i < across; i++)
    for (let j = 0; j < up; j++) {
      const [u0, u1] = [(2 * i) / across - 1, (2 * (i + 1)) / across - 1];
      const [v0, v1] = [from + ((to - from) * j) / up, from + ((to - from) * (j + 1)) / up];
      const [a, b, c, d] = [cloth(u0, v0), cloth(u1, v0), cloth(u1, v1), cloth(u0, v1)];
      corners.push(...[a, b, c, a, c, d, a, c, b, a, d, c].flat());
    }
  return facets(corners);
}

/**
 * A star or flower painted on both sides of a square sail, which is `shape` times as high as wide: `reach` tells its
 * rim at each of `points` corners. The belly bends it less than the cloth, so that each of several lies higher.
 */
function painted(
  cloth: Cloth,
  shape: number,
  points: number,
  reach: (i: number) => number,
  lift: number,
): BufferGeometry {
  const corners: number[] = [];
  const rim = (i: number, face: number): Vec3 => {
    const [a, r] = [(2 * Math.PI * i) / points, reach(i % points)];
    const [x, y, z] = cloth(r * Math.sin(a), 0.52 + (0.47 * r * Math.cos(a)) / shape);
    return [x, y, z + face * lift];
  };
  const [x, y, z] = cloth(0, 0.52);
  for (let i = 0; i < points; i++) {
    corners.push(...[[x, y, z + lift] as const, rim(i + 1, 1), rim(i, 1)].flat());
    corners.push(...[[x, y, z - lift] as const, rim(i, -1), rim(i + 1, -1)].flat());
  }
  return facets(corners);
}

/** A triangular flag on a pole, streaming ahead with the wind that fills the sails. */
export function pennant(ship: Ship, [x, y, z]: Vec3, height: number, colour: number, size = 0.42): void {
  cyl(ship.p, [x, y + height / 2, z], [0.035, height, 0.035], WAR.teakDark);
  const cloth: Cloth = (u, v) => {
    const far = (u + 1) / 2;
    return [
      x + 0.05 * size * Math.sin(4 * far),
      y + height - 0.6 * size * (1 - v) * (1 - far) - 0.3 * size * far,
      z + size * far,
    ];
  };
  hang(ship, strip(cloth, 0, 1, 3), colour, (_, __, at) => [0.16 * Math.max(0, at - z), 0]);
  add(ship.p, solid(8), [x, y + height + 0.02, z], [0.09, 0.09, 0.09], WAR.gold);
}

interface MastOptions {
  /** Height of its foot. */
  y0: number;
  /** The cloth's colour, and that of its hems. */
  cloth: number;
  hem: number;
  emblem?: boolean;
  /** Height of the flag on its top. */
  top?: number;
}

/** What carries sails stands as long as they hang. */
function pole(ship: Ship, z: number, y0: number, h: number, thick: number): void {
  tagged(ship, { bears: true }, () => cyl(ship.p, [0, y0 + h / 2, z], [thick, h, thick], WAR.teakDark));
}

function mast(ship: Ship, z: number, h: number, { y0, top }: MastOptions, rig: () => void): void {
  const { p } = ship;
  const idx = ship.masts.push({ z, y0, h }) - 1;
  tagged(ship, { mastPart: { idx, kind: 'pole' } }, () => {
    pole(ship, z, y0, h, 0.1);
    if (!ship.low) for (const y of [0.12, 0.5]) cyl(p, [0, y0 + y * h, z], [0.12, 0.05, 0.12], WAR.gold);
    cyl(p, [0, y0 + 0.98 * h, z], [0.24, 0.1, 0.24], WAR.teak);
    if (top) pennant(ship, [0, y0 + h, z], top, WAR.red);
  });
  tagged(ship, { mastPart: { idx, kind: 'rig' } }, rig);
}

/** A square sail across the ship, full of wind from behind. */
export function squareMast(ship: Ship, z: number, h: number, w: number, options: MastOptions): void {
  const { p, low } = ship;
  const { y0, cloth: colour, hem, emblem } = options;
  const [foot, tall] = [y0 + 0.3 * h, 0.6 * h];
  const cloth: Cloth = (u, v) => [
    (u * w * (1 - 0.14 * v)) / 2,
    foot + tall * v + 0.12 * tall * (1 - u * u) * (1 - v) ** 2,
    z + 0.08 + 0.2 * w * Math.sin(Math.PI * (0.12 + 0.84 * v)) * (1 - 0.55 * u * u),
  ];
  const wind: Wind = (_, y) => {
    const v = (y - foot) / tall;
    return [0, 0.1 * w * Math.max(0, v * (1 - v))];
  };
  mast(ship, z, h, options, () => {
    const across = low ? 4 : 6;
    hang(ship, strip(cloth, 0, 0.09, across), hem, wind);
    hang(ship, strip(cloth, 0.09, 0.91, across, low ? 2 : 4), colour, wind);
    hang(ship, strip(cloth, 0.91, 1, across), hem, wind);
    if (emblem) {
      const paint = (colour: number, points: number, inner: number, outer: number, lift: number) =>
        hang(
          ship,
          painted(cloth, tall / w, points, (i) => (i % 2 ? inner : outer), lift),
          colour,
          wind,
        );
      paint(WAR.gold, 16, 0.46, 0.64, 0.035);
      paint(WAR.red, 10, 0.32, 0.32, 0.055);
      if (!low) paint(WAR.gold, 8, 0.1, 0.27, 0.075);
    }
    for (const [y, wide] of [
      [0.9, 1],
      [0.3, 1.14],
    ] as const)
      cyl(p, [0, y0 + y * h, z + 0.04], [0.06, wide * w, 0.06], WAR.teakDark, ACROSS);
  });
}

/** A three-cornered sail on a long slanting yard. */
export function lateenMast(ship: Ship, z: number, h: number, w: number, options: MastOptions): void {
  const { p } = ship;
  const { y0, cloth: colour, hem } = options;
  // The yard from low at the bow to high at the stern, and the corner where the sheet pulls.
  const [fore, peak, sheet] = [
    [y0 + 0.22 * h, z + 0.72 * w],
    [y0 + 1.04 * h, z - 0.42 * w],
    [y0 + 0.14 * h, z - 0.62 * w],
  ] as const;
  const cloth: Cloth = (u, v) => {
    const t = (u + 1) / 2;
    const [y1, z1] = [fore[0] + (peak[0] - fore[0]) * t, fore[1] + (peak[1] - fore[1]) * t];
    const [y2, z2] = [fore[0] + (sheet[0] - fore[0]) * t, fore[1] + (sheet[1] - fore[1]) * t];
    const belly = 0.34 * w * t * Math.sin(Math.PI * (0.1 + 0.9 * (1 - v)) * 0.8) * (1 - 0.3 * t);
    return [0.06 + belly, y2 + (y1 - y2) * v, z2 + (z1 - z2) * v];
  };
  const wind: Wind = (x) => [0.12 * Math.max(0, x - 0.06), 0];
  mast(ship, z, h, options, () => {
    hang(ship, strip(cloth, 0, 0.12, 5), hem, wind);
    hang(ship, strip(cloth, 0.12, 1, 5, 3), colour, wind);
    const [dy, dz] = [peak[0] - fore[0], peak[1] - fore[1]];
    const length = 1.12 * Math.hypot(dy, dz);
    cyl(p, [0.05, (fore[0] + peak[0]) / 2, (fore[1] + peak[1]) / 2], [0.05, length, 0.05], WAR.teakDark, [
      Math.atan2(dz, dy),
      0,
      0,
    ]);
  });
}

interface LugOptions {
  cloth: number;
  /** Every other panel. */
  other: number;
  battens?: number;
  top?: number;
}

/** A sail along the ship, stiffened by battens like a fan. The mast's top is at height `h`. */
export function lugMast(ship: Ship, z: number, h: number, w: number, options: LugOptions): void {
  const { p } = ship;
  const { cloth: colour, other, battens = 4, top } = options;
  const { deck } = ship.hull;
  pole(ship, z, deck, h - deck, 0.09);
  if (top) pennant(ship, [0, h, z], top, WAR.red);
  const [foot, tall] = [0.3 * h, 0.6 * h];
  const cloth: Cloth = (u, v) => {
    // Its leech swings out, and its head slants up towards the stern.
    const aft = (1 - u) / 2;
    const wide = w * (1 - 0.1 * v + 0.22 * aft * Math.sin(Math.PI * v));
    return [
      0.07 + 0.16 * w * (1 - u * u) * Math.sin(Math.PI * (0.15 + 0.75 * v)),
      foot + tall * v + 0.16 * tall * aft * v,
      z + 0.28 * w - wide * aft,
    ];
  };
  const wind: Wind = (x) => [0.1 * Math.max(0, x - 0.07), 0];
  for (let i = 0; i <= battens; i++)
    hang(ship, strip(cloth, i / (battens + 1), (i + 1) / (battens + 1), 5), i % 2 ? other : colour, wind);
  for (let i = 0; i <= battens + 1; i++) {
    const [a, b] = [cloth(-1, i / (battens + 1)), cloth(1, i / (battens + 1))];
    const [dy, dz] = [b[1] - a[1], b[2] - a[2]];
    const thick = i % (battens + 1) ? 0.03 : 0.055;
    cyl(p, [0.045, (a[1] + b[1]) / 2, (a[2] + b[2]) / 2], [thick, 1.06 * Math.hypot(dy, dz), thick], WAR.teakDark, [
      Math.atan2(dz, dy),
      0,
      0,
    ]);
  }
}
