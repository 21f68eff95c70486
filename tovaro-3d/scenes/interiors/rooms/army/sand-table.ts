/** A land of sand on a table, on which wars are thought out. */

import type { Paint } from '../../../../art/kit/glow.ts';
import { HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { gable } from '../../../../art/kit/shapes.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import type { Vec3 } from '../../../../core/pieces.ts';
import { solid } from '../../../../core/shapes.ts';

const SAND = 0xd0b47c;

interface SandTableOptions {
  wood?: Paint;
  rim?: Paint;
}

/** The table of this size; what stands on its sand is placed in the frame that comes back. */
export function sandTable(
  place: Place,
  [w, h, d]: Vec3,
  { wood = HALL.teakDark, rim = HALL.teak }: SandTableOptions = {},
): Place {
  place.box([0, 0.07, 0], [w - 0.14, 0.14, d - 0.14], HALL.teakDark);
  place.box([0, h / 2, 0], [w - 0.2, h - 0.1, d - 0.2], wood);
  const panels = Math.round(w / 0.7);
  for (let i = 0; i < panels; i++) {
    const wide = (w - 0.3) / panels;
    const x = (i - (panels - 1) / 2) * wide;
    place.box([x, h / 2, d / 2 - 0.095], [wide - 0.1, h - 0.34, 0.02], HALL.teak);
    place.add(U.box, [x, h / 2, d / 2 - 0.085], [0.13, 0.13, 0.02], HALL.gold, [0, 0, Math.PI / 4]);
  }
  for (const side of [-1, 1]) {
    place.box([0, h - 0.02, side * (d / 2 - 0.05)], [w, 0.16, 0.1], rim);
    place.box([side * (w / 2 - 0.05), h - 0.02, 0], [0.1, 0.16, d], rim);
  }
  const sand = place.at([0, h + 0.005, 0]);
  sand.box([0, -0.03, 0], [w - 0.18, 0.06, d - 0.18], SAND);
  // Wind has drawn ripples.
  for (let i = 0; i < 9; i++)
    sand.box(
      [(((i * 37) % 80) / 80 - 0.5) * (w - 0.9), 0.002, (((i * 53) % 90) / 90 - 0.5) * (d - 0.4)],
      [0.5, 0.008, 0.03],
      shaded(SAND, i % 2 ? 1.08 : 0.9),
      [0, 0.2 * ((i % 3) - 1), 0],
    );
  return sand;
}

/** A wooded hill, or a rock. */
export function hill(sand: Place, x: number, z: number, w: number, rocky = false): void {
  const place = sand.at([x, 0, z], [0, 5 * x, 0]);
  if (rocky) {
    place.add(solid(), [0, 0.2 * w, 0], [0.8 * w, 0.8 * w, 0.7 * w], 0x9a8a72, [0.4, x, 0.3]);
    place.add(solid(), [0.32 * w, 0.08 * w, 0.1 * w], [0.5 * w, 0.42 * w, 0.5 * w], 0x84765f, [x, 1, 0]);
    return;
  }
  place.sph([0, 0, 0], [w, 0.5 * w, 0.8 * w], 0x9aa060);
  for (let i = 0; i < 5; i++) {
    const [a, r] = [2.4 * i, i ? 0.27 * w : 0];
    place.cone([r * Math.cos(a), 0.24 * w, 0.8 * r * Math.sin(a)], [0.13, 0.17, 0.13], i % 2 ? 0x5f8a45 : 0x4a7238);
  }
}

/** A river through these points. */
export function river(sand: Place, points: readonly (readonly [x: number, z: number])[]): void {
  const blue = polish(0x4a90c0);
  for (let i = 1; i < points.length; i++) {
    const [[ax, az], [bx, bz]] = [points[i - 1]!, points[i]!];
    const length = Math.hypot(bx - ax, bz - az);
    sand.box([(ax + bx) / 2, 0.004, (az + bz) / 2], [length, 0.014, 0.12], blue, [0, -Math.atan2(bz - az, bx - ax), 0]);
    sand.cyl([bx, 0.004, bz], [0.12, 0.014, 0.12], blue);
  }
}

/** Some houses around a tower with a red roof. */
export function town(sand: Place, x: number, z: number): void {
  const place = sand.at([x, 0, z]);
  for (const [dx, dz, w, h] of [
    [0, 0, 0.2, 0.22],
    [-0.2, 0.08, 0.15, 0.1],
    [0.19, 0.1, 0.15, 0.1],
    [0.02, 0.2, 0.15, 0.09],
  ] as const) {
    place.box([dx, h / 2, dz], [w, h, 0.8 * w], 0xd8c8a4);
    place.add(gable(), [dx, h, dz], [1.25 * w, 0.6 * w, w], HALL.red);
  }
}

/** A pin on which a flag of this paint flies; `cloth` draws another one at its top. */
export function pin(sand: Place, x: number, z: number, cloth: Paint | ((top: Place) => void)): void {
  const place = sand.at([x, 0, z]);
  place.cyl([0, 0.16, 0], [0.016, 0.32, 0.016], HALL.ink);
  place.cyl([0, 0.008, 0], [0.07, 0.016, 0.07], HALL.gold);
  place.sph([0, 0.33, 0], [0.03, 0.03, 0.03], HALL.gold);
  const top = place.at([0.085, 0.26, 0]);
  if (typeof cloth === 'function') cloth(top);
  else top.box([0, 0, 0], [0.16, 0.11, 0.008], cloth);
}
