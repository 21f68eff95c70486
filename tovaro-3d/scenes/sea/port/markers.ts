/** Buoys, fish and their splashes at the fishing grounds, and the wrecks. */

import type { SeaContext } from '../context.ts';

export interface Markers {
  update(dt: number): void;
}

export function createMarkers(_ctx: SeaContext): Markers {
  return { update() {} };
}
