/** What stands on the islands: lighthouse, camp, jetties, resource points, and the two who live there. */

import type { Vector3 } from 'three';
import type { SeaContext } from '../context.ts';

/** Somebody on an island who can be tapped. */
export interface SeaFigure {
  kind: 'lighthouse_keeper' | 'pirate';
  /** The island's. */
  id: string;
  /** Where a tap finds them. */
  at: Vector3;
}

export interface Landmarks {
  /** Places everything on the ground as it is known now; called again when more of it has arrived. */
  build(): void;
  /** Lamp and beams, and what the fog hides; `dt` in seconds. */
  update(dt: number): void;
  figures: readonly SeaFigure[];
  /** How many islands have theirs. */
  count(): number;
}

export function createLandmarks(_ctx: SeaContext): Landmarks {
  return { build() {}, update() {}, figures: [], count: () => 0 };
}
