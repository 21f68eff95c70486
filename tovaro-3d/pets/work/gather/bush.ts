/** A bush gives up its berries one by one, into the basket on the pet's back. */

import { Matrix4, Vector3 } from 'three';
import { at } from './parts.ts';
import { beyond, type GatherFx, type Prop, type Work } from './prop.ts';

const BERRIES = 7;
const EVERY = 2.4;
const FLIGHT = 0.55;

/**
 * Has to stay the identity: a berry in flight is placed in world coordinates, not in the bush's
 * frame.
 */
const WORLD = new Matrix4();

const { sin, cos, floor, PI } = Math;

export function bushWork(prop: Prop, fx: GatherFx): Work {
  const berry = prop.kind === 'fruit' ? 'fruit' : 'herb';
  const born = fx.clock;
  const frame = new Matrix4();
  const basket = new Vector3();
  let picks = 0;
  let pickedAt = Number.NEGATIVE_INFINITY;

  // `taken` runs from 0 to 6, and 2 and 5 bring a gain: about 4.8 and 12 s after the start, then
  // again with each new crop.
  function pick(): void {
    const taken = picks++ % BERRIES;
    pickedAt = fx.clock;
    fx.burst('pickLeaves', beyond(prop, 0, 0.3));
    if (taken === 2 || taken === 5) fx.gain(prop);
  }

  function fly(): void {
    // One `pickedAt` is enough, as a flight of 0.55 s normally ends long before the next pick, 2.4
    // s after the last.
    const k = (fx.clock - pickedAt) / FLIGHT;
    if (k >= 1) return;
    const { x, z } = prop.pet.position;
    basket.set(x - 0.25 * sin(prop.yaw), 0.55, z - 0.25 * cos(prop.yaw));
    const where = beyond(prop, 0, 0.35).lerp(basket, k);
    fx.draw(berry, WORLD, at(where.x, where.y + 0.45 * sin(PI * k), where.z));
  }

  return {
    step() {
      const age = fx.clock - born;
      // The first berry goes at age 0. A step picks one at most, so after a long gap the count
      // catches up step by step.
      if (floor(age / EVERY) >= picks) pick();
      const bush = at(0, 0, 0);
      bush.rotation.z = 0.05 * sin(7 * age) * (age % EVERY < 1 ? 1 : 0.2);
      bush.scale.x = 1 + 0.03 * sin(9 * age);
      fx.draw('bush', prop.frame, bush);
      frame.multiplyMatrices(prop.frame, bush.matrix);
      // The bush bears fruit again once it is bare.
      for (let i = picks % BERRIES; i < BERRIES; i++)
        fx.draw(berry, frame, at(0.24 * cos(0.9 * i), 0.22 + 0.1 * sin(1.3 * i), 0.2 * sin(0.9 * i)));
      fly();
    },
  };
}
