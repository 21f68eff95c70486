/** The numbered places for furniture in each level of a home. A number always means the same spot. */

import { clamp } from '../../../../core/motion.ts';

/** x, z, and the heading of furniture newly put there, in degrees. */
export type Slot = readonly [x: number, z: number, rotation?: number];

const HOME_SLOTS: readonly (readonly Slot[])[] = [
  [
    [2.18, 0.78, 270],
    [0.18, -0.42],
    [1.08, -0.12],
    [1.98, -0.12],
    [1.28, 0.78],
  ],
  [
    ...([
      [-0.47, -0.82],
      [0.48, -0.82],
      [1.43, -0.52],
      [2.38, -0.52],
      [-1.67, -0.02],
      [0.23, 0.08],
    ] as const),
    ...([
      [-0.72, 0.08],
      [1.28, 0.38],
      [2.23, 0.38],
      [-1.67, 0.88],
      [1.28, 1.28],
      [2.23, 1.28],
    ] as const),
  ],
  [
    ...([
      // Not at the back wall, where the altar stands beside the stairs.
      [-1.8, 1.75],
      [1.58, -1.52],
      [-0.27, -1.27],
      [0.68, -1.27],
      [-1.22, -1.27],
      [2.53, -1.07],
    ] as const),
    ...([
      [3.48, -1.07],
      [1.63, -0.57],
      [-2.47, -0.47],
      [0.38, -0.32],
      [-0.57, -0.32],
      [-1.52, -0.32],
    ] as const),
    ...([
      [2.58, -0.12],
      [3.53, -0.12],
      [1.33, 0.38],
      [-2.47, 0.48],
      [0.38, 0.63],
      [-0.57, 0.63],
    ] as const),
    ...([
      [-1.52, 0.63],
      [1.33, 1.28],
    ] as const),
  ],
  [
    ...([
      [1.8, -3],
      [-1.95, -3],
      [4.45, -1.1, 270],
      [1.8, -2.15],
      [-1.95, -2.15],
      [2.65, -1.95],
    ] as const),
    ...([
      [3.5, -1.95],
      [4.35, -1.95],
      [0.2, -1.3],
      [-0.65, -1.3],
      [1.05, -1.3],
      [1.9, -1.1],
      [2.75, -1.1],
    ] as const),
    ...([
      [3.6, -1.1],
      [-2.85, -1],
      [-3.7, -1],
      [0.2, -0.45],
      [-0.65, -0.45],
      [2.85, -0.25],
      [-3.2, -0.15],
    ] as const),
    ...([
      [2.85, 0.6],
      [-3.2, 0.7],
      [-3.2, 1.55],
      [1.25, 1.9],
      [2.1, 1.9],
      [-3.2, 2.4],
      [1.25, 2.75],
    ] as const),
    ...([[2.1, 2.75]] as const),
  ],
];

/** A house level as it is drawn: 1 to 4. */
export function houseLevel(level: unknown): number {
  const number = Math.round(Number(level));
  return Number.isFinite(number) ? clamp(number, 1, HOME_SLOTS.length) : 1;
}

export function slotsFor(level: unknown): readonly Slot[] {
  return HOME_SLOTS[houseLevel(level) - 1]!;
}
