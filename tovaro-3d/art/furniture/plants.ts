/** Green things and flowers in pots. Each stands on its origin. */

import { sphere } from '../../core/shapes.ts';
import { HALL, type Place, polish, U } from '../kit/place.ts';

const LEAVES = [0x4f7d3a, 0x3e6a30, 0x5f8f45] as const;

/** A palm in a glazed pot, about `h` high. */
export function palm(place: Place, h = 1.4, pot = 0x2a5a5a): void {
  const glaze = polish(pot);
  place.cyl([0, 0.04, 0], [0.34, 0.08, 0.34], glaze);
  place.sph([0, 0.22, 0], [0.52, 0.42, 0.52], glaze);
  place.cyl([0, 0.4, 0], [0.46, 0.06, 0.46], glaze);
  place.cyl([0, 0.425, 0], [0.38, 0.02, 0.38], 0x4a3220);
  for (let i = 0; i < 9; i++) {
    const angle = 2.4 * i;
    const lean = 0.25 + 0.09 * i;
    const length = (h - 0.42) * (1.05 - 0.04 * i);
    const leaf = place.at([0, 0.42, 0], [0, angle, 0]).at([0, 0, 0], [0, 0, -lean]);
    leaf.cyl([0, length / 3, 0], [0.02, (2 * length) / 3, 0.02], LEAVES[1]);
    leaf.add(U.sph, [0.03, 0.66 * length, 0], [0.035, 0.72 * length, 0.17], LEAVES[i % 3]!, [0, 0, -0.12]);
  }
}

/** Lotus flowers in a vase. */
export function lotus(place: Place, vase = 0xe8dcc0, petals = 0xf0a0b8): void {
  const china = polish(vase);
  place.cyl([0, 0.02, 0], [0.12, 0.04, 0.12], china);
  place.sph([0, 0.13, 0], [0.2, 0.22, 0.2], china);
  place.cyl([0, 0.26, 0], [0.09, 0.1, 0.09], china);
  for (let i = 0; i < 5; i++) {
    const stem = place.at([0, 0.28, 0], [0, 1.3 * i, 0]).at([0, 0, 0], [0, 0, -0.2 - 0.06 * i]);
    const length = 0.3 - 0.025 * i;
    stem.cyl([0, length / 2, 0], [0.012, length, 0.012], LEAVES[1]);
    if (i === 4) {
      stem.cyl([0, length, 0], [0.2, 0.012, 0.2], LEAVES[0]);
      continue;
    }
    stem.sph([0, length + 0.03, 0], [0.075, 0.12, 0.075], petals);
    stem.cone([0, length + 0.09, 0], [0.05, 0.07, 0.05], HALL.white);
  }
}

/** One open lotus, one across, that floats on water or lies on a dish. */
export function lotusBloom(place: Place, petals = 0xf0a0b8): void {
  for (const [count, out, lean, h] of [
    [8, 0.28, 0.95, 0.46],
    [6, 0.15, 0.4, 0.5],
  ] as const)
    for (let i = 0; i < count; i++) {
      const turn = place.at([0, 0.02, 0], [0, (2 * Math.PI * (i + 0.5 * (count % 4))) / count, 0]);
      turn.add(sphere(6, 5), [out, 0.2, 0], [0.11, h, 0.26], petals, [0, 0, -lean]);
    }
  place.cyl([0, 0.2, 0], [0.18, 0.14, 0.18], 0xf2c84a);
}
