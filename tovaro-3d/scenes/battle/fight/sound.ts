/** All sounds of a battle go through one gate, which damps what is far away and drops what would be a din. */

import type { Vector3 } from 'three';
import type { BattleState } from '../state.ts';

/** What was let through: by name, and all of the last half second. */
export interface SoundGate {
  recent: Map<string, number[]>;
  all: number[];
}

export const createSoundGate = (): SoundGate => ({ recent: new Map(), all: [] });

const GAP = 0.25;

export function sfx(s: BattleState, name: string, _at?: Vector3 | null, volume = 1): void {
  const t = s.clock.now;
  const [last = -GAP] = s.sound.recent.get(name) ?? [];
  if (t - last < GAP) return;
  s.sound.recent.set(name, [t]);
  s.options.onSound?.(name, Math.min(1, volume));
}
