/** The big skills, one for each class of pets. */

import { FR } from '../../../art/war/effects/glow-particles.ts';
import { type Cast, over, type Target } from './casts.ts';
import { stunStars } from './hits.ts';
import type { Skill } from './skill-kinds.ts';

/**
 * Each entry only schedules its effects through cast.at, in seconds from the start of the cast.
 * Points such as body() are taken inside the callbacks, because the pet may have moved by then. A
 * cast has at least one target, which is why targets[0]! holds.
 */
export const CLASS_SKILLS = {
  /** A blade of light that runs over the field. */
  puff(cast) {
    const { s, style, targets, release, body } = cast;
    const { c1, c2 } = style;
    cast.at(release, () => {
      const { vfx } = s;
      const from = body(0.95, 0.4);
      vfx.slash(body(0.95, 0.8), 3, { col: c1, rot: -0.5 });
      vfx.slash(body(0.95, 0.9), 2.3, { col: c2, rot: -0.35, delay: 0.03 });
      vfx.flash(from, 2, { col: c1, life: 0.2 });
      for (const target of targets) {
        const to = over(target, 1);
        // Damage waits for the comet to arrive, 0.2 seconds after it leaves.
        const onHit = () => cast.strike(target, 1, 1.2, 1);
        vfx.comet(from, to, { dur: 0.2, h: 0.12, col: c1, size: 1, frame: FR.slash, trail: 3, onHit });
        // Six bursts along the way, delayed by 0.03 to 0.18 seconds, keep pace with the comet.
        // Their height comes from the target's feet, not from the flight line.
        for (let i = 1; i <= 6; i++) {
          const spot = from.clone().lerp(to, i / 6);
          spot.y = target.at.y + 0.15;
          vfx.burst(spot, 2, { col: c1, speed: 1.4, up: 1, life: 0.4, size: 0.06, delay: 0.03 * i });
        }
      }
      cast.sound('war_clash', 1);
    });
    // Just after the comets' 0.2 seconds, and outside their onHit, so that sound and number come
    // once however many targets are struck.
    cast.at(release + 0.22, () => {
      cast.sound('war_impact', 1, targets[0]!.at);
      cast.number();
    });
  },

  /** Lightning out of a clear sky. */
  star(cast) {
    const { s, style, targets, release, body } = cast;
    const { c1, c2, c3 } = style;
    cast.at(release, () => {
      const { vfx } = s;
      vfx.flash(body(1.6), 2.2, { col: c2, life: 0.25 });
      for (const target of targets) {
        vfx.flash(over(target, 4.5), 4, { col: c3, life: 0.28, alpha: 0.35 });
        const foot = over(target, 0.3);
        // Both bolts start 9 above the target and end at the same foot, by different bends.
        const first = [over(target, 9, 0.4, 0.2), over(target, 3.2), foot];
        vfx.bolt(first, { col: c2, life: 0.3, w: 1.4, jit: 0.5 });
        const second = [over(target, 9, -0.2, 0.6), over(target, 1.5), foot];
        vfx.bolt(second, { col: c3, life: 0.24, w: 0.8, jit: 0.7, delay: 0.04 });
      }
    });
    cast.at(release + 0.08, () => {
      for (const target of targets) {
        cast.strike(target, 0.8, 1.3, 1);
        // Counted from the start of the cast, not from this callback: the stars appear 0.45
        // seconds after the strike.
        cast.at(release + 0.53, () => stunStars(s, over(target, 2.3), c1));
      }
      cast.sound('war_explode', 0.9, targets[0]!.at);
      cast.number();
    });
  },

  /** It comes down on the ground, and its hearts fly. */
  bun(cast) {
    const { s, style, targets, release, feet, body } = cast;
    const { c1, c3 } = style;
    // Runs once for each heart that arrives. The stars are timed from the clock's present, as the
    // arrival sets their start; the comparison with the first target keeps the damage number to
    // one.
    const landed = (target: Target) => {
      cast.strike(target, 1, 1, 0.9);
      const { now } = s.clock;
      s.clock.later(now + 0.4, () => stunStars(s, over(target, 2.3)), 1);
      if (target === targets[0]) cast.number();
    };
    cast.at(release + 0.3, () => {
      const { vfx, fx, clock } = s;
      const ground = feet();
      // The widest ring comes first, the narrower ones 0.08 and 0.16 seconds later.
      for (const [i, r] of [3.6, 2.7, 1.9].entries()) vfx.ring(ground, r, { col: c1, life: 0.5, delay: 0.08 * i });
      vfx.disc(ground, 1.6, { col: c1, life: 0.5, alpha: 0.6 });
      const chest = ground.clone().setY(ground.y + 0.5);
      const hearts = { speed: 3.2, up: 3, grav: 3.5, size: 0.32, stretch: 0, frame: FR.heart, life: 0.9, drag: 1 };
      vfx.burst(chest, 16, { ...hearts, col: c1 });
      fx.dust(ground, 8, clock.now, 2.2);
      cast.sound('war_stomp', 0.9);
      for (const target of targets) {
        const heart = { dur: 0.3, h: 0.9, col: c1, size: 0.75, frame: FR.heart, trail: 2, stretch: false };
        vfx.comet(body(1), over(target, 1), { ...heart, onHit: () => landed(target) });
      }
    });
    cast.at(release + 0.55, () => {
      s.vfx.rise(feet(), 20, { col: c3, up: 1.8, life: 1, r: 0.8, size: 0.14 });
      // `follow` gets the function itself, not a point, so the disc can ask anew where the pet
      // stands.
      s.vfx.disc(feet(), 1, { col: c3, life: 0.9, alpha: 0.5, follow: feet });
    });
  },

  /** Three arrows of light. */
  bow(cast) {
    const { s, style, targets, release, body } = cast;
    const { c1 } = style;
    // Shots leave at 0, 0.14 and 0.28 seconds after release.
    for (const shot of [0, 1, 2])
      cast.at(release + 0.14 * shot, () => {
        const { vfx } = s;
        // Shots go round the targets: with two, they hit the first, the second and the first
        // again; with one, all three hit it. Beyond three, the rest get none.
        const target = targets[shot % targets.length]!;
        const from = body(1.2, 0.4);
        vfx.flash(from, 1.3, { col: c1, life: 0.15 });
        const onHit = () => {
          cast.strike(target, 0.8, 0.8, 0.7);
          cast.sound('war_arrow_hit', 0.8, target.at);
          // The number waits for the last arrow, which lands 0.52 seconds after release.
          if (shot === 2) cast.number();
        };
        vfx.comet(from, over(target, 0.8), { dur: 0.24, h: 0.7, col: c1, size: 0.5, trail: 3, onHit });
        cast.sound('war_bow', 0.9);
      });
  },
} satisfies Partial<Record<Skill, (cast: Cast) => void>>;
