/** Places that the host names: brought onto the map before any scene hears of them. */

import { clamp, type Point } from '../../core/motion.ts';
import { parsePoint } from '../../core/outside.ts';
import type { BridgeState } from '../state.ts';

/** The place on the map on screen that comes closest; null for one that is none. */
export function onMap(s: BridgeState, place: unknown): Point | null {
  const at = parsePoint(place);
  const map = s.mode === 'sea' ? s.sea.summary : s.town.city;
  if (!at || !map) return null;
  return { x: clamp(at.x, 0, Math.max(0, map.width - 1)), y: clamp(at.y, 0, Math.max(0, map.height - 1)) };
}

/** Turns the camera to a place, if it is one. */
export function centre(s: BridgeState, place: unknown): void {
  const at = onMap(s, place);
  if (at) (s.live.world ?? s.live.sea)?.centerOn(at.x, at.y);
}
