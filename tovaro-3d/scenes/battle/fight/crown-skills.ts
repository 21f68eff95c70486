/** The skills that belong to a pet's crown: they protect, heal, frighten, or strike many at once. */

import { FR, MODE } from '../../../art/war/effects/glow-particles.ts';
import { type Cast, over } from './casts.ts';
import { hitUnit } from './hits.ts';
import type { Skill } from './skill-kinds.ts';

/** A charm on the ground that goes with the pet. */
export function rune(
  { s, style, feet }: Cast,
  r: number,
  options: { life: number; alpha: number; spin?: number; frame?: number },
): void {
  // The spread comes after `frame` and `col`, so a caller's own frame replaces `FR.rune`; `follow`
  // stands last and always gets the `feet` function itself, not a fixed point.
  s.vfx.disc(feet(), r, { frame: FR.rune, col: style.c1, ...options, follow: feet });
}

/**
 * Shield and guard share this whole show: only the frame of the charm differs here, and the
 * colours come from the style of the cast.
 */
function ward(cast: Cast, frame: number): void {
  const { s, style, feet, body } = cast;
  const { c1, c2 } = style;
  const { vfx } = s;
  const ground = feet();
  vfx.ring(ground, 2.4, { col: c1, life: 0.5 });
  rune(cast, 1.25, { frame, life: 1.7, spin: 0.8, alpha: 0.85 });
  vfx.rise(ground, 26, { col: c1, r: 1.15, up: 1.5, life: 1, size: 0.13 });
  vfx.flash(body(0.9), 2.4, { col: c2, life: 0.3, alpha: 0.6 });
  for (let k = 0; k < 6; k++) {
    // The six stars stand 60 degrees apart, low and high in turn: for k = 1, x is 0.575, z about
    // 1, y 1.2, and the last argument of `twinkle` 0.15.
    const angle = (k * Math.PI) / 3;
    const star = { x: Math.cos(angle) * 1.15, y: k % 2 === 0 ? 0.6 : 1.2, z: Math.sin(angle) * 1.15 };
    // `add` changes its vector in place, so without the clone each star would drift on from the
    // one before.
    vfx.twinkle(ground.clone().add(star), 0.9, c2, 0.5, 0.1 + 0.05 * k);
  }
  cast.sound('war_block', 0.9);
}

export const CROWN_SKILLS = {
  shield: (cast) => ward(cast, FR.ring),
  guard: (cast) => ward(cast, FR.rune),

  /** Golden light heals the pet and its friends. */
  regen(cast) {
    const { s, u, style, targets, feet } = cast;
    const { c1, c2, c3 } = style;
    const { vfx } = s;
    const ground = feet();
    rune(cast, 1.3, { frame: FR.glow, life: 1.2, alpha: 0.6 });
    vfx.rise(ground, 18, { col: c1, up: 1.7, life: 1.1, r: 0.9 });
    vfx.rise(ground, 12, { col: c3, up: 1.4, life: 1, r: 0.8, delay: 0.15 });
    const off = () => 1.2 * (s.rnd() - 0.5);
    for (let k = 0; k < 4; k++)
      vfx.twinkle(ground.clone().add({ x: off(), y: 0.8 + 1.2 * s.rnd(), z: off() }), 1.1, c2, 0.45, 0.1 + 0.12 * k);
    // A target without a squad yields undefined here and is passed over, as are squads of the
    // other side.
    for (const { squad, at } of targets)
      if (squad?.side === u.side) vfx.rise(at, 10, { col: c3, up: 1.4, life: 0.9, delay: 0.2 });
    cast.sound('war_place', 0.6);
  },

  /** Lightning that jumps from one to the next. */
  chain(cast) {
    const { s, style, targets, body } = cast;
    // Both bolts run through the same points, from the pet through the targets in their order; the
    // narrow c2 bolt starts slightly after the wide c1 one.
    const way = [body(1.2), ...targets.map((target) => over(target, 1.1))];
    s.vfx.bolt(way, { col: style.c1, life: 0.42, w: 1.3, jit: 0.5, delay: 0.05 });
    s.vfx.bolt(way, { col: style.c2, life: 0.3, w: 0.6, jit: 0.35, delay: 0.08 });
    // The strikes follow that order 0.08 apart, so the third target (k = 2) is struck at 0.31.
    for (const [k, target] of targets.entries()) cast.at(0.15 + 0.08 * k, () => cast.strike(target, 1, 0.7, 0.6));
    cast.at(0.15, () => cast.sound('war_explode', 0.5, targets[0]!.at));
  },

  /** Its presence alone weighs on them. */
  awe(cast) {
    const { s, style, targets, feet } = cast;
    const { c1, c3 } = style;
    const ground = feet();
    s.vfx.ring(ground, 4.2, { col: c1, life: 0.65 });
    s.vfx.ring(ground, 3, { col: c3, life: 0.55, delay: 0.12 });
    s.vfx.disc(ground, 2, { col: c1, life: 0.8, alpha: 0.45 });
    cast.sound('war_horn', 0.6, null);
    cast.at(0.25, () => {
      const { vfx, rnd } = s;
      const off = () => 1.4 * (rnd() - 0.5);
      const rain = { life: 0.6, size: 0.14, col: c1, mode: MODE.stretch, stretch: 0.12, frame: FR.streak };
      for (const target of targets) {
        // `vfx.K` scales the streaks for each target: 1 gives 10, 0.5 gives 6, and the added 2
        // keeps a few even at 0.
        for (let i = Math.round(8 * vfx.K) + 2; i > 0; i--)
          vfx.spawn(over(target, 2.6 + rnd(), off(), off()), { ...rain, vel: { x: 0, y: -3.2, z: 0 } });
        vfx.twinkle(over(target, 2.1), 1.2, c1, 0.4, 0.2);
        // The clock is read inside the callback, so the mark bears the moment of the hit, not of
        // the cast. As 0.45 is below 0.6, `hitUnit` sets `hitAt` back by 0.08, as for a light
        // blow.
        if (target.squad) hitUnit(s, target.squad, s.clock.now, 0.45);
      }
    });
  },
} satisfies Partial<Record<Skill, (cast: Cast) => void>>;

const GOLD = 0xffe060;

/** Skills that nobody here knows. */
export function otherSkill({ s, body }: Cast): void {
  // The style of the cast is not used, so the cyan that `SKILLS` gives to "other" does not show
  // here.
  s.vfx.flash(body(1.2), 1.8, { col: GOLD, life: 0.3 });
  s.vfx.burst(body(1.5), 12, { col: GOLD, speed: 3 });
}
