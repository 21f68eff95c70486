/** How a commander's pet casts its skills: it gathers itself, and lets go when the skill does. */

import { clamp, smooth01 } from '../../../core/motion.ts';
import { SKILLS, type Skill } from '../fight/skill-kinds.ts';
import { type Act, type Actor, bend, holds, raise, stretch } from './commander-acts.ts';

const { sin, max, min, PI } = Math;

/** The way up and down again within some seconds. */
const leap = (since: number, seconds: number) => sin(PI * clamp(since / seconds, 0, 1));

/** From the moment a skill is let go; `k` is how much the pet still casts. */
type Release = (act: Act, u: Actor, since: number, k: number) => void;

/** It stands behind its arms like a wall. */
const guard: Release = (act, u, _since, k) => {
  stretch(act, -0.12 * k);
  bend(act.weapon, k, holds(u) ? 0.4 : -1.6, 0, 0.7);
  bend(act.shield, k, -1.6, 0.7, 0);
};

/** Light rises with both arms, and lifts the pet. */
const rise: Release = (act, u, since, k) => {
  act.y += 0.35 * k * smooth01(since / 0.25);
  stretch(act, 0.1 * k);
  raise(act, u, k, 0.7);
};

const RELEASES: Readonly<Record<Skill, Release>> = {
  /** A whirl that throws the blade's light. */
  puff(act, u, since, k) {
    act.yaw += 2 * PI * smooth01(since / 0.34);
    act.y += 0.35 * leap(since, 0.36);
    act.z += 0.45 * k * smooth01(since / 0.15);
    bend(act.weapon, k, 0.2, 0, holds(u) ? -1.4 : 1.4);
    bend(act.shield, k, -0.8, 0, 1.2);
    act.armSwing = since < 0.4;
  },
  /** It calls the thunder down. */
  star(act, u, since, k) {
    const down = smooth01((since - 0.08) / 0.12);
    act.y += 0.5 * leap(since, 0.5);
    bend(act.weapon, k, holds(u) ? 1.4 * down : -3 + 1.9 * down, 0, 0);
    bend(act.shield, k, -1, 0, 1.3);
    act.armSwing = since < 0.25;
  },
  /** It comes down on the ground with all it has. */
  bun(act, u, since, k) {
    act.y += 1.5 * leap(since, 0.3);
    stretch(act, since < 0.3 ? 0.2 * leap(since, 0.3) : -0.38 * k * max(0, 1 - (since - 0.3) / 0.35));
    if (since < 0.3) raise(act, u, k);
    else {
      bend(act.weapon, k, holds(u) ? 1.6 : -0.6, 0, holds(u) ? 0 : 1.2);
      bend(act.shield, k, -0.6, 0, 1.2);
    }
  },
  /** Three arrows. */
  bow(act, _u, since, k) {
    const shot = since < 0.42 ? (since % 0.14) / 0.14 : 1;
    act.yaw += 0.6 * k;
    act.z -= 0.2 * (1 - shot);
    act.pitch -= 0.18 * (1 - shot);
    bend(act.shield, k, -1.6, -0.5, 0);
    bend(act.weapon, k, -1.5, 1.3 - 1.4 * (1 - shot), 0.4);
  },
  shield: guard,
  guard,
  /** It grows before everybody's eyes. */
  awe(act, u, since, k) {
    const big = 1 + 0.4 * k * smooth01(since / 0.2);
    act.width *= big;
    act.height *= big;
    if (!holds(u)) bend(act.weapon, k, 0.2, 0, 1.3);
    bend(act.shield, k, 0.2, 0, 1.3);
  },
  regen: rise,
  chain: rise,
  other: rise,
};

export function cast(act: Act, u: Actor, t: number): void {
  const { castAt, castSkill } = u;
  const since = t - castAt;
  const { release, end } = SKILLS[castSkill].casting;
  if (since < 0 || since > end) return;
  const k = smooth01(min(since / 0.1, (end - since) / 0.3));
  if (since < release) {
    // Crouched, trembling, with its arms high.
    const gathered = smooth01(since / release);
    stretch(act, -0.24 * gathered);
    act.x += 0.03 * gathered * sin(70 * t);
    raise(act, u, k, 0.8 - 0.5 * gathered);
    return;
  }
  RELEASES[castSkill](act, u, since - release, k);
}
