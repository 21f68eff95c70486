/** A rock cracks under the pick, and after the sixth blow a lump of ore flies to the pet. */

import { Matrix4 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { at } from '../swarm.ts';
import { beyond, type GatherFx, Phase, type Prop, side, type Work } from './prop.ts';

const BLOWS = 6;
const SHAKE = 0.3;
const FLIGHT = 0.7;
const BREAK = 1.6;

const { sin, cos, min, PI } = Math;

const NUGGETS: readonly Vec3[] = Array.from({ length: 4 }, (_, i) => [
  0.33 * cos(1.7 * i),
  0.2 + 0.12 * (i % 2),
  0.28 * sin(1.7 * i) - 0.05,
]);

export function rockWork(prop: Prop, fx: GatherFx): Work {
  const phase = new Phase<'whole' | 'breaks'>(fx, 'whole');
  const frame = new Matrix4();
  const shift = new Matrix4();
  let blows = 0;
  let broken = 0;
  let struckAt = Number.NEGATIVE_INFINITY;
  let paid = false;

  function draw(): void {
    const s = fx.clock - struckAt;
    const x = s < SHAKE ? 0.02 * sin(60 * s) * (1 - s / SHAKE) : 0;
    frame.multiplyMatrices(prop.frame, shift.makeTranslation(x, 0, 0));
    fx.draw('rock', frame, at(0, 0.24, 0));
    // The gap moves on with each broken rock: 6 % 4 leaves out nugget 2 first, then 3, 0 and 1.
    // While the rock is whole, −1 matches none.
    const missing = phase.name === 'breaks' ? (BLOWS + broken) % NUGGETS.length : -1;
    NUGGETS.forEach(([nx, ny, nz], i) => {
      if (i !== missing) fx.draw('ore', frame, at(nx, ny, nz, 0.7));
    });
    for (let i = 0; i < blows; i++) {
      const crack = at((i - 2.5) * 0.06, 0.25 + 0.06 * sin(2 * i), -0.31);
      crack.rotation.z = (0.4 + 0.1 * i) * (i % 2 === 0 ? -1 : 1);
      fx.draw('crack', frame, crack);
    }
  }

  function fly(age: number): void {
    const k = min(1, age / FLIGHT);
    // The lump rises from 0.35 to 1.45 halfway and sinks back, while it moves from 0.35 to 0.85 in
    // front of the rock. `side` turns the path round when the pet has walked to the far side.
    const lump = at(0, 0.35 + 1.1 * sin(k * PI), (-0.35 - 0.5 * k) * side(prop));
    lump.rotation.set(9 * age, 6 * age, 0);
    fx.draw('ore', prop.frame, lump);
    // `paid` keeps the gain to one per rock, though this runs in each frame until the phase ends.
    if (!paid && age > 0.75) {
      paid = true;
      fx.gain(prop);
    }
    if (age <= BREAK) return;
    phase.to('whole');
    blows = 0;
    broken++;
  }

  return {
    beat(kind) {
      // Blows that fall while the rock breaks don't count, so `blows` stays at 6 and the cracks
      // stay until `fly` resets it.
      if (kind !== 'pick' || phase.name !== 'whole') return;
      struckAt = fx.clock;
      // Each burst asks for its point anew, since `beyond` hands out one shared vector; −0.3 puts
      // it on the pet's side.
      fx.burst('pickSparks', beyond(prop, -0.3, 0.3));
      fx.burst('pickGrit', beyond(prop, -0.3, 0.3));
      fx.burst('pickDust', beyond(prop, -0.3, 0.3));
      if (++blows < BLOWS) return;
      fx.burst('rockDust', beyond(prop, 0, 0.35));
      fx.burst('rockGold', beyond(prop, 0, 0.35));
      paid = false;
      phase.to('breaks');
    },

    step() {
      draw();
      if (phase.name === 'breaks') fly(phase.age);
    },
  };
}
