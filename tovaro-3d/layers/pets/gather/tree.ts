/** A tree shakes at every blow, falls after the eighth, leaves a stump and grows back. */

import { smooth01 } from '../../../core/motion.ts';
import { at } from '../swarm.ts';
import { beyond, type GatherFx, Phase, type Prop, side, type Work } from './prop.ts';

const BLOWS = 8;
const FALL = 1.1;
/**
 * Counted from the start of the fall, as is the fade after it: the tree keeps its size until 2 s,
 * has half of it at 2.3 s and is gone at 2.6 s.
 */
const LIES_UNTIL = 2;
const FADE = 0.6;
const BARE = 1.2;
const GROW = 2.5;

const { sin, exp, min, max } = Math;

export function treeWork(prop: Prop, fx: GatherFx): Work {
  const phase = new Phase<'stands' | 'falls' | 'stump' | 'grows'>(fx, 'stands');
  let blows = 0;
  let struckAt = Number.NEGATIVE_INFINITY;
  let landed = false;

  function draw(size: number, tiltX = 0, tiltZ = 0): void {
    // A scale of 0, as when regrowth begins, would leave a matrix without an inverse.
    const place = at(0, 0, 0, max(0.001, size));
    place.rotation.set(tiltX, 0, tiltZ);
    fx.draw('tree', prop.frame, place);
  }

  const drawStump = () => fx.draw('stump', prop.frame, at(0, 0, 0));

  function land(): void {
    landed = true;
    const { at: foot, turn } = prop;
    // A copy, since `setY` below would otherwise lift the prop's own place. The dust rises 1 unit
    // from the foot, on the side where the crown comes down.
    const where = foot.clone();
    where.x += sin(turn) * side(prop);
    where.z += Math.cos(turn) * side(prop);
    fx.burst('landingDust', where.setY(0.15));
    fx.burst('landingLeaves', where.setY(0.6));
    fx.gain(prop);
  }

  function fall(age: number): void {
    const k = min(1, age / FALL);
    if (k === 1 && !landed) land();
    const gone = (age - LIES_UNTIL) / FADE;
    drawStump();
    // The square lets the fall gather speed; `min` stops it at 1.5, a little short of flat, and
    // `side` sends it away from the pet.
    if (gone < 1) draw(1 - max(0, gone), min(1.5, 1.55 * k * k) * side(prop));
    else phase.to('stump');
  }

  return {
    beat(kind) {
      if (kind !== 'chop' || phase.name !== 'stands') return;
      struckAt = fx.clock;
      fx.burst('chopChips', beyond(prop, -0.12, 0.35));
      fx.burst('chopGlints', beyond(prop, -0.12, 0.35));
      fx.burst('chopLeaves', beyond(prop, 0, 1.3));
      if (++blows < BLOWS) return;
      blows = 0;
      landed = false;
      phase.to('falls');
    },

    step() {
      const { name, age } = phase;
      if (name === 'stands') {
        const s = fx.clock - struckAt;
        // By 0.8 s the swing has shrunk to about 4 %, as exp(−3.2) ≈ 0.04, so the change to a
        // still tree hardly shows.
        if (s < 0.8) draw(1, 0.07 * sin(22 * s) * exp(-4 * s), 0.05 * sin(17 * s) * exp(-4 * s));
        else draw(1);
      } else if (name === 'falls') fall(age);
      else if (name === 'stump') {
        drawStump();
        if (age > BARE) phase.to('grows');
      } else {
        const k = min(1, age / GROW);
        draw(smooth01(k));
        if (k < 0.6) drawStump();
        if (k === 1) phase.to('stands');
      }
    },
  };
}
