/** Where a commander's skill will land, and the charms of second skills that go along with their squads. */

import type { Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { T, Tf } from '../../../services/text/text.ts';
import { fewer } from '../context.ts';
import { SKILLS, type SkillStyle } from '../fight/skill-kinds.ts';
import { CELL } from '../grid.ts';
import type { WarSkillCast } from '../records.ts';
import { element } from '../screen/element.ts';
import type { SquadState } from '../squad.ts';
import type { PlayedSkill } from './api.ts';
import type { LandState } from './state.ts';

/**
 * The pet's own place where it has one, otherwise the squad's. Cloned, since callers change its
 * height.
 */
const footOf = ({ ctx }: LandState, u: SquadState): Vector3 => (u.petAt ?? ctx.unitWorld(u)).clone();

interface Mark {
  at: Vector3;
  targets: readonly Vector3[];
  centre: Vector3;
  range: number;
  style: SkillStyle;
  /** Seconds until the skill lands. */
  wait: number;
}

function circle(l: LandState, { centre, range, style, wait }: Mark): void {
  const vfx = l.ctx.vfx();
  // A range of 2 gives a radius of 1.5 cells, and a range of 0 counts as 1. The radius never falls
  // below 1.2.
  const r = Math.max(1.2, (range || 1) * 0.75 * CELL);
  // `setY` changes the centre itself, so the ring and the rune below lie at this height too. The
  // lives run past `wait`, so the circle is still there when the skill lands.
  vfx.disc(centre.setY(0.09), r, { col: style.c1, life: wait + 0.35, alpha: 0.32, fadeIn: 0.1 });
  vfx.ring(centre, r, { r0: 0.98 * r, col: style.c2, life: wait + 0.3, alpha: 0.9 });
  vfx.disc(centre, 0.9 * r, { col: style.c1, life: wait + 0.35, alpha: 0.6, frame: FR.rune, spin: 2.2 });
}

function line(l: LandState, { at, centre, range, style, wait }: Mark): void {
  const vfx = l.ctx.vfx();
  const way = centre.clone().sub(at).setY(0);
  // Measured on the ground. A skill with a range reaches one cell past its centre, and even the
  // shortest line is one and a half cells long.
  const length = Math.max(1.5 * CELL, way.length() + (range ? CELL : 0));
  way.normalize();
  const count = fewer(l, 4, 7);
  const on = (share: number) =>
    at
      .clone()
      .addScaledVector(way, length * share)
      .setY(0.1);
  for (let i = 1; i <= count; i++)
    vfx.disc(on(i / count), 0.55, { col: style.c1, life: wait + 0.25, alpha: 0.55, delay: 0.025 * i });
  vfx.ring(on(1), 1.3, { r0: 1.2, col: style.c2, life: wait + 0.25 });
}

function single(l: LandState, { targets, centre, style, wait }: Mark): void {
  // Without targets the centre gets the one ring.
  for (const p of targets.length > 0 ? targets : [centre])
    l.ctx.vfx().ring(p.clone().setY(0.1), 1.6, { r0: 0.9, col: style.c2, life: wait + 0.15, alpha: 0.95 });
}

export function markSkill(l: LandState, u: SquadState, { skill, cast, targets, t, own }: PlayedSkill): void {
  const { ctx } = l;
  const { style, casting } = SKILLS[skill];
  const wait = casting.release;
  const at = footOf(l, u);
  // The cast's own centre comes first, then the first target, then the caster's feet. Cloned,
  // because `circle` moves it.
  const centre = (cast.center ? ctx.cellPos(...cast.center) : (targets[0] ?? at)).clone();
  // The cast may override the area from the table; whatever is neither a circle nor a line is
  // marked target by target.
  const area = cast.area || SKILLS[skill].area;
  const mark = { at, targets, centre, range: cast.range, style, wait };
  (area === 'circle' ? circle : area === 'line' ? line : single)(l, mark);
  // With a start at 10 and a release of 1, the flash comes at 10.95 and the landing at 11.2. Only
  // our own big skills flash, but every skill stops the picture for a moment.
  if (casting.big && own) ctx.later(t + wait - 0.05, () => flash(ctx.overlay, style.css), 0.5);
  const lands = () => {
    ctx.hitStop(casting.big ? 0.1 : 0.05);
    if (!casting.big) return;
    for (const p of targets)
      ctx.vfx().disc(p.clone().setY(0.07), 1.6, { r1: 2, col: 0x2a1a10, life: 2.5, alpha: 0.45 });
  };
  ctx.later(t + wait + 0.2, lands, 0.5);
}

const RUSH = [
  { opacity: 0, transform: 'scale(1.25)' },
  { opacity: 1, transform: 'scale(1.05) rotate(2deg)', offset: 0.18 },
  { opacity: 0.85, transform: 'rotate(3deg)', offset: 0.55 },
  { opacity: 0, transform: 'scale(0.98) rotate(4deg)' },
];

/** Lines of speed rush in from the screen's edges; the middle stays clear. */
function flash(overlay: HTMLElement, [light, deep]: readonly [string, string]): void {
  // Two hex digits of opacity are appended to the colours, so these must be written as a hash sign
  // with six digits.
  const rays =
    `repeating-conic-gradient(#0000 0deg 3.2deg,${light}80 3.2deg 3.9deg,#0000 3.9deg 7.5deg,#ffffff66 7.5deg 7.9deg),` +
    `radial-gradient(ellipse,#0000 55%,${deep}66)`;
  const mask = 'radial-gradient(ellipse,#0000 48%,#000 90%)';
  // Larger than the overlay by a tenth on each side, so that its edges stay out of sight while it
  // turns and shrinks. It lets clicks through.
  const el = element(
    overlay,
    `position:absolute;left:-10%;top:-10%;width:120%;height:120%;pointer-events:none;background:${rays};mask-image:${mask};-webkit-mask-image:${mask}`,
  );
  el.animate(RUSH, { duration: 720, easing: 'ease-out' }).onfinish = () => el.remove();
}

const SHIELD = /shield|盾/i;

function callOut({ ctx }: LandState, u: SquadState, { name, buff }: WarSkillCast, shield: boolean): void {
  const own = ctx.nameOf(name) || T(shield ? '护盾' : '号令');
  // Without a percentage, or with 0, only the name is shown.
  const gain = buff?.pct ? Tf(shield ? ' 减伤 {p}%' : ' 攻 +{p}%', { p: buff.pct }) : '';
  ctx.floatText(u, own + gain, { colour: shield ? '#a8e0ff' : '#ffc070', small: true, pop: 1.6 });
  ctx.sfx(shield ? 'war_block' : 'war_charge', ctx.unitWorld(u), 0.7);
}

/** A shield or a rally for some squads. */
export function markSecond(l: LandState, cast: WarSkillCast): void {
  const { ctx } = l;
  const { buff, skillId, skill, name, targets, commander } = cast;
  // The kind of the buff is enough. Otherwise the first of id, skill and name that is there is
  // searched for a word that means shield.
  const shield = buff?.kind === 'shield' || SHIELD.test(skillId || skill || String(name));
  const col = shield ? 0x7ac8ff : 0xffa040;
  // Three steps, also assumed when none are given, last 5.4 seconds. One step is raised from 1.8
  // to 2.5, and six are cut from 10.8 to 9.
  const life = Math.min(9, Math.max(2.5, 1.8 * (buff?.steps ?? 3)));
  const caster = ctx.units.get(commander);
  if (caster) callOut(l, caster, cast, shield);
  // The set keeps a caster who is also among the targets from getting two charms.
  for (const id of new Set(caster ? [caster.id, ...targets] : targets)) {
    const u = ctx.units.get(id);
    if (!u || u.dead) continue;
    // Handed to the disc, which gets the squad's current place from it, or null once the squad is
    // dead or gone. The ring and the rising sparks are given only the starting point.
    const follow = () => (u.dead || u.gone ? null : footOf(l, u).setY(0.09));
    const at = follow() ?? footOf(l, u);
    const vfx = ctx.vfx();
    vfx.disc(at, 1.5, { col, life, alpha: 0.55, fadeIn: 0.25, frame: FR.rune, spin: 1.2, follow });
    vfx.ring(at, 2.2, { r0: 0.4, col, life: 0.6 });
    vfx.rise(at, fewer(l, 6, 12), { col, up: 1.8, life: 1.2, r: 0.9 });
    if (shield) vfx.flash(at.clone().setY(1), 2.4, { col: 0xc8ecff, life: 0.35, alpha: 0.6 });
  }
}
