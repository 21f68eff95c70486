import { approach } from '../../../core/motion.ts';
import type { BattleState } from '../state.ts';

/** Buildings in a frame: they shake under blows, smoke when damaged, and their guns jump back. */
export function frameBuildings(s: BattleState, _t: number, dt: number): void {
  for (const b of s.builds.values()) b.hpShow += (b.hp / Math.max(1, b.hpMax) - b.hpShow) * approach(3, dt);
}
