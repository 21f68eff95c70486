/** What flies when a commander's pet strikes, by its weapon: crescents, claws, arrows and light. */

import { Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { hitUnit } from '../fight/hits.ts';
import { SKILLS, type SkillStyle } from '../fight/skill-kinds.ts';
import { sfx } from '../fight/sound.ts';
import { CELL } from '../grid.ts';
import { posOf } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { blows, HIT, isBite, sideOf } from './commander-acts.ts';
import { designOf } from './leaders.ts';

/** The colours of a pet's class. */
export const petStyle = ({ record }: SquadState): SkillStyle => SKILLS[designOf(record)].style;

/** For so long after a cast it strikes nobody. */
const CASTING = 1.25;

/** Lands a strike when the pet's blow comes to its hit. */
export function cmdTick(s: BattleState, u: SquadState, t: number): void {
  if (u.hurtAt !== null || !u.petAt || !u.general || s.phase !== 'battle' || u.cheer) return;
  if (t - u.castAt < CASTING) {
    u.swingNo = null;
    return;
  }
  if (u.state !== 'fight' && u.state !== 'shoot') return;
  const strike = Math.floor(blows(u.general, t) + 1 - HIT);
  const first = u.swingNo === null;
  if (strike === u.swingNo) return;
  u.swingNo = strike;
  if (!first) land(s, u, strike);
}

/** From here on the target is out of a blade's reach. */
const NEAR = 1.6 * CELL;

function land(s: BattleState, u: SquadState, strike: number): void {
  const { vfx } = s;
  const { c1, c2 } = petStyle(u);
  const at = u.petAt!;
  const ahead = new Vector3(Math.sin(u.yaw), 0, Math.cos(u.yaw));
  const aside = new Vector3(ahead.z, 0, -ahead.x);
  const point = (up: number, forth: number, beside = 0) =>
    at
      .clone()
      .addScaledVector(ahead, forth)
      .addScaledVector(aside, beside)
      .setY(at.y + up);
  const hand = point(1, 0.45, 0.3);
  const target = posOf(s, u.target);
  const goal = (height: number) => target!.clone().setY(target!.y + height);
  const clash = (where: Vector3, volume: number) => {
    if (s.rnd() < 0.5) sfx(s, 'war_clash', where, volume);
  };
  const hit = (where: Vector3, amount: number, scale = 1) => {
    const ground = where.clone().setY(0.08);
    s.vfx.flash(where, 1.3 * scale, { col: c2, life: 0.14 });
    s.vfx.burst(where, 10 * scale, { col: c1, speed: 5, size: 0.07, life: 0.35 });
    s.vfx.ring(ground, scale, { col: c1, life: 0.3, alpha: 0.7 });
    const foe = s.units.get(u.target ?? '');
    if (foe) hitUnit(s, foe, s.clock.now, amount);
  };

  if (u.weapon === 'bow') {
    if (!target) return;
    const bow = point(1.1, 0.35);
    vfx.slash(bow.clone().addScaledVector(ahead, 0.15), 1, { col: c1, rot: Math.PI / 2, life: 0.18 });
    vfx.flash(bow, 0.9, { col: c1, life: 0.12 });
    const to = goal(0.8);
    vfx.comet(bow, to, { dur: 0.3, h: 0.5, col: c1, size: 0.32, trail: 1, onHit: () => hit(to, 0.35, 0.9) });
    return;
  }
  if (u.weapon === 'wand' || u.weapon === 'ball') {
    if (!target) return;
    vfx.flash(hand, 1.1, { col: c1, life: 0.16 });
    vfx.twinkle(hand, 1, c2, 0.25);
    const to = goal(0.9);
    const flight =
      u.weapon === 'wand'
        ? { dur: 0.3, h: 0.25, col: c1, size: 0.42, stretch: true }
        : { dur: 0.4, h: 0.9, col: 0xff9ad0, size: 0.5, stretch: false };
    vfx.comet(hand, to, { ...flight, trail: 2, onHit: () => hit(to, 0.4) });
    clash(hand, 0.5);
    return;
  }
  if (target && target.distanceTo(at.clone().setY(target.y)) > NEAR) {
    if (u.weapon === 'sword') {
      vfx.slash(hand, 1.5, { col: c1, rot: -0.6 });
      const to = goal(1);
      const blade = { dur: 0.25, h: 0.1, col: c1, size: 0.7, frame: FR.slash, trail: 2 };
      vfx.comet(hand, to, { ...blade, onHit: () => hit(to, 0.4) });
      clash(hand, 0.5);
    } else {
      const to = goal(0.9);
      vfx.comet(hand, to, { dur: 0.3, h: 0.3, col: c1, size: 0.4, trail: 2, onHit: () => hit(to, 0.35) });
    }
    return;
  }

  const front = point(0.85, 0.95);
  const side = sideOf(strike);
  if (u.weapon === 'sword') {
    for (let i = 0; i < 3; i++) {
      const from = front.clone().addScaledVector(aside, side * (0.25 - 0.25 * i));
      const rot = side * (0.9 - 0.45 * i) + (side < 0 ? 0.15 * Math.PI : 0);
      vfx.slash(from, 1.9 - 0.25 * i, { col: i === 0 ? c2 : c1, rot, life: 0.2, delay: 0.025 * i });
    }
  } else if (isBite(strike)) {
    for (const rot of [0, Math.PI]) vfx.slash(front, 1.3, { col: 0xffffff, rot, life: 0.16 });
  } else {
    const down = aside.clone().multiplyScalar(-side).setY(-1.1).normalize();
    for (const j of [-1, 0, 1]) {
      const from = front
        .clone()
        .addScaledVector(ahead, -0.05)
        .addScaledVector(aside, 0.1 * j);
      from.y += 0.18 * j;
      vfx.dirOf(vfx.spawn(from, { life: 0.22, size: 0.09, col: c2 }), down, 0.9);
    }
  }
  hit(front, 0.4);
  clash(front, 0.6);
}
