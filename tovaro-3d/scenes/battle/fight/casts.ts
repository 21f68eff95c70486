/** What the effects of a skill have to work with: who casts it, on whom, and when. */

import { Vector3 } from 'three';
import type { Sound } from '../../../model/sounds.ts';
import { liftU, petWorld, posOf } from '../places.ts';
import type { WarSkillCast } from '../records.ts';
import { floatText } from '../screen/floats.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { hitUnit, impact } from './hits.ts';
import { SKILLS, type Skill, type SkillStyle } from './skill-kinds.ts';
import { sfx } from './sound.ts';

export interface Target {
  /** Where its feet are. */
  at: Vector3;
  /** Null for buildings, ships and empty ground. */
  squad: SquadState | null;
}

export interface Cast {
  readonly s: BattleState;
  readonly u: SquadState;
  readonly style: SkillStyle;
  /** Never empty: who aims at nothing aims ahead. */
  readonly targets: readonly Target[];
  /** Seconds from its start until it is let go. */
  readonly release: number;
  /** The ground under the pet, now. */
  feet(): Vector3;
  /** A point over the pet's feet, also when it jumps, and towards its aim. */
  body(up: number, forth?: number): Vector3;
  /** Does something so many seconds after the start, or not at all when the battle has stood still meanwhile. */
  at(seconds: number, act: () => void): void;
  /** A target is struck at a height. */
  strike(target: Target, up: number, scale: number, amount: number): void;
  sound(name: Sound, volume: number, at?: Vector3 | null): void;
  /** The damage, over the first target. */
  number(): void;
}

export const over = ({ at }: Target, up: number, x = 0, z = 0): Vector3 => new Vector3(at.x + x, at.y + up, at.z + z);

/** Seconds that a blow may be late. */
const LATE = 1;
/** Without a target it aims at this distance. */
const AHEAD = 4.8;

function targetsOf(s: BattleState, u: SquadState, ids: readonly string[]): Target[] {
  const found = ids.flatMap((id) => {
    const squad = s.units.get(id) ?? null;
    const at = posOf(s, id);
    if (at && squad) at.y += liftU(s, squad);
    return at ? [{ at, squad }] : [];
  });
  if (found.length > 0) return found;
  const ahead = new Vector3(Math.sin(u.yaw), 0, Math.cos(u.yaw));
  return [{ at: petWorld(s, u).setY(liftU(s, u)).addScaledVector(ahead, AHEAD), squad: null }];
}

export function castOf(
  s: BattleState,
  u: SquadState,
  skill: Skill,
  { targets: ids, damage }: WarSkillCast,
  t: number,
): Cast {
  const { style, casting } = SKILLS[skill];
  const targets = targetsOf(s, u, ids);
  const [{ at: aim, squad: first }] = targets as [Target];
  const way = aim.clone().sub(petWorld(s, u)).setY(0);
  if (way.lengthSq() < 0.01) way.set(Math.sin(u.yaw), 0, Math.cos(u.yaw));
  way.normalize();
  return {
    s,
    u,
    style,
    targets,
    release: casting.release,
    feet: () => petWorld(s, u).setY(liftU(s, u)),
    body: (up, forth = 0) => petWorld(s, u).addScaledVector(way, forth).add({ x: 0, y: up, z: 0 }),
    at: (seconds, act) => s.clock.later(t + seconds, act, LATE),
    strike(target, up, scale, amount) {
      const now = s.clock.now;
      impact(s, over(target, up), style, now, scale);
      if (target.squad) hitUnit(s, target.squad, now, amount);
    },
    sound: (name, volume, at = petWorld(s, u)) => sfx(s, name, at, volume),
    number() {
      const shown = Math.round(damage);
      if (shown !== 0 && first) floatText(s, first, `-${shown}`, { colour: style.css[0], small: true, pop: 1.9 });
    },
  };
}
