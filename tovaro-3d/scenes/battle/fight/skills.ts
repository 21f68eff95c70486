/** Commanders' skills. The server casts them; here they are played. */

import type { WarSkillCast } from '../records.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';

export interface Skills {
  /** When the camera last came close for one, in real seconds. */
  closeAt: number;
}

export const createSkills = (): Skills => ({ closeAt: Number.NEGATIVE_INFINITY });

/** Plays a skill now: its name, its light, the close-up, and what it does to whom. */
export function skillFx(_s: BattleState, _cast: WarSkillCast, _t: number): void {}

/** What a step adds to a commander's rage, at least. */
const RAGE_PER_STEP = 25;

/** A commander's rage, and the milliseconds until it is full again; nothing for other squads. */
export function rageInfo(
  s: BattleState,
  u: SquadState | undefined,
  justCast = false,
): { rage?: number; rageMax?: number; cooldownMs?: number } {
  if (!u?.cmd) return {};
  if (u.rage === undefined && !justCast) return { cooldownMs: 0 };
  const { rageMax } = u;
  const rage = justCast ? 0 : u.rage!;
  return { rage, rageMax, cooldownMs: Math.max(0, Math.ceil((rageMax - rage) / RAGE_PER_STEP)) * s.stepMs };
}
