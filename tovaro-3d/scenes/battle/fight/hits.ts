/** The marks of a blow: flashes, knock-backs, blasts, the light around a pet that gathers its strength, stars. */

import type { Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { redraw, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import type { SkillStyle } from './skill-kinds.ts';

/** Marks a squad as struck; from 0.6 on it is a heavy blow. */
export function hitUnit(s: BattleState, u: SquadState, t: number, amount = 0.5): void {
  if (u.dead) return;
  u.hitAt = amount < 0.6 ? t - 0.08 : t;
  u.knockedAt = t;
  u.knockForce = amount;
  redraw(u);
  // A pet's own colours do not flash.
  if (u.led && u.petAt && u.general && u.general.slot >= 0)
    s.vfx.flash(up(u.petAt, 0.7), 1.5 * Math.max(0.6, amount), { life: 0.14, alpha: 0.9 });
}

const up = ({ x, y, z }: Vector3, by: number) => ({ x, y: y + by, z });
const onGround = ({ x, z }: Vector3, y: number) => ({ x, y, z });

/** The blast where a skill lands. */
export function impact(s: BattleState, at: Vector3, { c1, c2, c3 }: SkillStyle, t: number, scale = 1): void {
  const { vfx, fx } = s;
  vfx.flash(at, 1.6 * scale, { col: c2, life: 0.16 });
  vfx.flash(at, 3 * scale, { col: c1, life: 0.32, alpha: 0.55 });
  vfx.twinkle(up(at, 0.1), 2.4 * scale, c2, 0.3);
  vfx.ring(onGround(at, 0.08), 2.6 * scale, { col: c1, life: 0.45 });
  vfx.ring(onGround(at, 0.1), 1.6 * scale, { col: c2, life: 0.32, delay: 0.05 });
  vfx.burst(at, 26 * scale, { col: c1, speed: 7 * scale, up: 1.5, life: 0.45, size: 0.09, stretch: 0.07, grav: 9 });
  vfx.burst(at, 10 * scale, { col: c2, speed: 2.4, up: 1.2, life: 0.6, size: 0.2, stretch: 0, grav: 1.5 });
  // What it leaves on the ground.
  vfx.disc(onGround(at, 0.07), 1.1 * scale, { r1: 1.5 * scale, col: c3, life: 0.7, alpha: 0.5 });
  fx.debris(onGround(at, 0.3), 6, t, 0.8, 0x8a7a60);
}

/** The light that a pet gathers for some seconds before a big skill. */
export function charge({ vfx }: BattleState, u: SquadState, { c1, c2, c3 }: SkillStyle, seconds: number): void {
  const feet = u.petAt?.clone();
  if (!feet) return;
  const follow = () => u.petAt;
  // The pet jumps out of its charm.
  const below = () => u.petAt && onGround(u.petAt, feet.y);
  const chest = feet.clone().setY(0.8 + feet.y);
  const rune = { r1: 1.4, life: seconds + 0.55, frame: FR.rune, spin: 2.4, alpha: 0.95 };
  vfx.disc(feet, 1, { ...rune, col: c1, follow: below });
  vfx.disc(feet, 1.4, { col: c3, life: seconds + 0.45, alpha: 0.45, follow: below });
  vfx.converge(chest, 26, 1.9, { col: c1, life: seconds, follow });
  vfx.flash(chest, 1.9, { col: c1, life: seconds + 0.1, alpha: 0.5, follow });
  vfx.rise(feet, 10, { r: 0.9, up: 2.2, size: 0.1, col: c2, life: seconds + 0.25, follow });
}

/** Stars around a stunned head. */
export function stunStars({ vfx }: BattleState, { x, y, z }: Vector3, colour = 0xffe060): void {
  for (let k = 0; k < 5; k++) {
    const angle = (2 * Math.PI * k) / 5;
    const at = { x: x + 0.55 * Math.cos(angle), y: y + 0.15 * Math.sin(2 * angle), z: z + 0.55 * Math.sin(angle) };
    vfx.twinkle(at, 0.7, colour, 1, 0.08 * k);
  }
}
