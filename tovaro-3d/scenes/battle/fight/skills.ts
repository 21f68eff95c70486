/** Commanders' skills. The server casts them; here they are played. */

import { translate } from '../../../services/text/text.ts';
import { camTo, type ShotOptions, shakeCam, widthOfBoth } from '../camera/camera.ts';
import { isOurs } from '../places.ts';
import type { WarSkillCast } from '../records.ts';
import { skillCaption } from '../screen/captions.ts';
import { floatText } from '../screen/floats.ts';
import { warText } from '../screen/names.ts';
import { redraw, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { type Cast, castOf } from './casts.ts';
import { CLASS_SKILLS } from './class-skills.ts';
import { CROWN_SKILLS, otherSkill, rune } from './crown-skills.ts';
import { charge } from './hits.ts';
import { SKILLS, type Skill, skillOf } from './skill-kinds.ts';

const LIGHTS: Readonly<Record<Skill, (cast: Cast) => void>> = { ...CLASS_SKILLS, ...CROWN_SKILLS, other: otherSkill };

export interface Skills {
  /** When the camera last came close for one, in real seconds. */
  closeAt: number;
}

export const createSkills = (): Skills => ({ closeAt: Number.NEGATIVE_INFINITY });

/** Seconds from one close-up to the next. */
const REST = 3.2;

/** Plays a skill now: its name, its light, the close-up, and what it does to whom. */
export function skillFx(s: BattleState, cast: WarSkillCast, t: number): void {
  const u = s.units.get(cast.commander);
  if (!u || u.dead) return;
  const told = cast.skill || cast.skillId;
  const skill = skillOf(told);
  const { style, casting } = SKILLS[skill];
  const name = warText(s, cast.name) || SKILLS[skill].name;
  announce(s, u, name ? translate(name) : told, style.css, casting.big);
  redraw(u, { swingNo: null, castAt: t, castSkill: skill });

  const played = castOf(s, u, skill, cast, t);
  const points = played.targets.map(({ at }) => at.clone());
  s.land.skill(u, { skill, cast, targets: points, t, own: u.mine });
  const close = s.clock.real - s.skills.closeAt > REST;
  if (close) s.skills.closeAt = s.clock.real;
  if (casting.big) gather(played, close);
  else shine(played, close);
  LIGHTS[skill](played);
}

function announce(s: BattleState, u: SquadState, label: string, css: readonly [string, string], big: boolean): void {
  if (isOurs(s, u)) skillCaption(s, warText(s, u.record.general?.name), label, css, big);
  else floatText(s, u, label, { colour: '#ffe08a' });
}

/** Room around the pet and its aim, and what a picture of the pet alone shows. */
const [ROOM, ALONE] = [5.5, 7];

/** From farther away it is no close-up. */
const FARTHEST = 0.7;

/** Brings the camera to a part of the way from the pet to its aim; to the pet alone if both do not fit. */
function closeUp({ s, feet, targets }: Cast, share: number, way: Omit<ShotOptions, 'kind' | 'zoom'>): void {
  const [from, { at }] = [feet(), targets[0]!];
  const shot = { ...way, zoom: FARTHEST, kind: 'ult' } as const;
  const width = widthOfBoth(s, from, at, share, ROOM, shot);
  if (Number.isFinite(width)) camTo(s, from.lerp(at, share).setY(0), { ...shot, width });
  else camTo(s, from.setY(0), { ...shot, width: ALONE });
}

/** The big ones: the pet gathers its strength, and time nearly stands still when it lets go. */
function gather(cast: Cast, close: boolean): void {
  const { s, u, style, release } = cast;
  charge(s, u, style, release);
  if (close) closeUp(cast, 0.42, { pitch: 0.66, az: -0.32, inT: 0.32, hold: 2.1, outT: 0.8 });
  cast.at(release, () => {
    if (close) s.clock.slowMo(0.3, 0.5);
    shakeCam(s, close ? 0.14 : 0.1, close);
  });
}

/** The smaller ones begin with a rune under the pet. */
function shine(cast: Cast, close: boolean): void {
  const { s, style, body } = cast;
  rune(cast, 1.5, { life: 1.1, spin: 1.6, alpha: 0.9 });
  s.vfx.flash(body(0.9), 2.6, { col: style.c1, life: 0.35, alpha: 0.6 });
  if (close) closeUp(cast, 0.25, { pitch: 0.7, az: -0.2, inT: 0.3, hold: 1.4, outT: 0.6 });
}

/** What a step adds to a commander's rage, at least. */
const RAGE_PER_STEP = 25;

/** A commander's rage, and the milliseconds until it is full again; nothing for other squads. */
export function rageInfo(
  s: BattleState,
  u: SquadState | undefined,
  justCast = false,
): { rage?: number; rageMax?: number; cooldownMs?: number } {
  if (!u?.led) return {};
  if (u.rage === undefined && !justCast) return { cooldownMs: 0 };
  const { rageMax } = u;
  const rage = justCast ? 0 : u.rage!;
  return { rage, rageMax, cooldownMs: Math.max(0, Math.ceil((rageMax - rage) / RAGE_PER_STEP)) * s.stepMs };
}
