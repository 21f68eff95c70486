/** Flags and flames, in world coordinates. Each corner says how far the wind or the heat may move it. */

import type { Triangles } from '../../../core/triangles.ts';

const FLAME_TOP = 0xffb43a;
const FLAME_FOOT = 0xff7a1a;

interface Flag {
  /** The upper end at the pole. */
  at: readonly [x: number, y: number, z: number];
  /** Where the cloth flies, a direction on the ground of length 1. */
  towards: readonly [x: number, z: number];
  length: number;
  height: number;
  /** The colours of the upper and the lower half. */
  bands: readonly [number, number];
  segments: number;
}

export function flag(out: Triangles, { at, towards, length, height, bands, segments }: Flag): void {
  const [x, top, z] = at;
  const [dx, dz] = towards;
  // Across the cloth, and the more the farther from the pole.
  const wave = (to: Float32Array, o: number, px: number, _: number, pz: number) => {
    const far = ((px - x) * dx + (pz - z) * dz) / length;
    to[o] = -dz * far;
    to[o + 1] = 0;
    to[o + 2] = dx * far;
    to[o + 3] = 0;
  };
  for (let i = 0; i < segments; i++) {
    const [a, b] = [(i / segments) * length, ((i + 1) / segments) * length];
    for (const [band, colour] of bands.entries()) {
      const high = top - (band * height) / 2;
      const low = high - height / 2;
      // The tail is cut at a slant.
      const tail = band === 1 && i === segments - 1 ? low + height / 8 : low;
      const near = [x + dx * a, z + dz * a] as const;
      const far = [x + dx * b, z + dz * b] as const;
      const cloth = [near[0], low, near[1], far[0], tail, far[1], far[0], high, far[1], near[0], high, near[1]];
      out.polygon(cloth, colour, undefined, wave);
    }
  }
}

/** Two pyramids of four sides, foot to foot, standing on a point. */
export function flame(out: Triangles, x: number, y: number, z: number, size: number): void {
  const r = 0.085 * size;
  const belly = y + 0.09 * size;
  const tip = y + 0.34 * size;
  const heat = (to: Float32Array, o: number, _x: number, py: number) => {
    to[o] = 0;
    to[o + 1] = py === tip ? 1 : py === belly ? 0.35 : 0;
    to[o + 2] = 0;
    to[o + 3] = 1;
  };
  const ring = [
    [x + r, z],
    [x, z - r],
    [x - r, z],
    [x, z + r],
  ] as const;
  for (const [i, [ax, az]] of ring.entries()) {
    const [bx, bz] = ring[(i + 1) % 4]!;
    out.polygon([ax, belly, az, bx, belly, bz, x, tip, z], FLAME_TOP, undefined, heat);
    out.polygon([bx, belly, bz, ax, belly, az, x, y, z], FLAME_FOOT, undefined, heat);
  }
}
