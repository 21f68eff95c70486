/** What flies off the work. */

import type { Vector3 } from 'three';
import type { PuffPool } from '../../../services/gl/puffs.ts';

/** Numbers of puffs come first: elsewhere, and on the low tier. */
type Burst = readonly [
  count: number,
  fewer: number,
  col: number,
  size: number,
  size1: number,
  life: number,
  up: number,
  speed: number,
  grav: number,
  alpha: number,
  drag?: number,
  spread?: number,
];

const BURSTS = {
  chopChips: [10, 10, 0xd8b47a, 0.07, 0.05, 0.8, 1.8, 2.2, 9, 1, 0.4, 0.1],
  chopGlints: [3, 3, 0xfff0c0, 0.12, 0.02, 0.18, 0, 0.4, 0, 0.9],
  chopLeaves: [4, 2, 0x5aa83e, 0.09, 0.07, 2.2, 0.2, 0.6, 0.8, 0.95, 2.5, 0.7],
  pickSparks: [6, 6, 0xffe070, 0.06, 0.02, 0.35, 1.6, 3.2, 8, 1, 0.2, 0.05],
  pickGrit: [6, 6, 0x8a8a92, 0.08, 0.07, 0.8, 1.4, 1.8, 10, 1, 0.3, 0.1],
  pickDust: [2, 2, 0xb8b0a0, 0.2, 0.6, 0.8, 0.3, 0.5, -0.2, 0.5],
  hoeClods: [7, 7, 0x6a4a2e, 0.07, 0.06, 0.7, 1.4, 1.4, 9, 1, 0.4, 0.3],
  hoeDust: [2, 2, 0xa88a62, 0.25, 0.6, 0.9, 0.2, 0.6, -0.2, 0.5],
  landingDust: [12, 6, 0xc8b088, 0.25, 0.9, 1.3, 0.4, 1.6, -0.2, 0.6, 1.6, 0.8],
  landingLeaves: [10, 4, 0x5aa83e, 0.09, 0.07, 1.6, 1.2, 1.4, 2, 1, 1.5, 0.6],
  rockDust: [10, 10, 0xa8a090, 0.2, 0.7, 1, 0.5, 1.2, -0.2, 0.6],
  rockGold: [8, 8, 0xffd24a, 0.05, 0.02, 0.6, 2, 2.5, 8, 1],
  castSplash: [6, 6, 0xdff4ff, 0.05, 0.04, 0.5, 1.2, 0.8, 8, 0.9],
  biteSplash: [12, 6, 0xe8f8ff, 0.06, 0.05, 0.6, 2.2, 1.2, 9, 1],
  catchDrops: [6, 6, 0xdff4ff, 0.05, 0.03, 0.5, 1, 1, 6, 1],
  seed: [2, 2, 0xe8d8a0, 0.04, 0.04, 0.5, 0, 0.2, 3, 1],
  watering: [6, 3, 0x9ad8ff, 0.05, 0.04, 0.45, -0.5, 0.4, 6, 0.9],
  harvestGlints: [2, 2, 0xfff0a0, 0.08, 0.02, 0.7, 1.2, 0.6, -0.5, 1],
  pickLeaves: [3, 3, 0x5aa83e, 0.06, 0.05, 1, 0.6, 0.6, 2, 1],
  gainSparkle: [6, 6, 0xfff0a0, 0.07, 0.02, 0.6, 1.2, 0.8, -0.5, 1],
  levelSparks: [24, 10, 0xffe27a, 0.09, 0.02, 1.4, 2.5, 1.6, 1.5, 1, 1.6, 0.4],
} satisfies Record<string, Burst>;

export type BurstName = keyof typeof BURSTS;

export function burst(puffs: PuffPool, name: BurstName, at: Vector3, low: boolean): void {
  const row: Burst = BURSTS[name];
  const [count, fewer, col, size, size1, life, up, speed, grav, alpha, drag = 1.6, spread = 0.3] = row;
  puffs.emit(at, low ? fewer : count, { col, size, size1, life, up, speed, grav, alpha, drag, spread });
}
