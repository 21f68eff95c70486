/** A bush gives up its flowers, or a little tree its fruits, one by one into the basket on the pet's back. */

import { Matrix4, Vector3 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { at } from '../swarm.ts';
import { beyond, type GatherFx, type Prop, type Work } from './prop.ts';

const BERRIES = 7;
const EVERY = 2.4;
const FLIGHT = 0.55;
/** Fruits hang where the pet reaches up to them. */
const TRUNK = 0.75;

const WORLD = new Matrix4();

const { sin, cos, floor, PI } = Math;

/** Where they hang: around the upper side, so that some of them show from everywhere. */
const BUNCH = Array.from({ length: BERRIES }, (_, i): Vec3 => {
  const [angle, tilt] = [2.4 * i, 0.35 + 0.17 * i];
  return [0.33 * sin(tilt) * cos(angle), 0.22 + 0.27 * cos(tilt), 0.27 * sin(tilt) * sin(angle)];
});

export function bushWork(prop: Prop, fx: GatherFx): Work {
  const [berry, height] = prop.kind === 'fruit' ? (['fruit', TRUNK] as const) : (['herb', 0] as const);
  const born = fx.clock;
  const frame = new Matrix4();
  const basket = new Vector3();
  let picks = 0;
  let pickedAt = Number.NEGATIVE_INFINITY;

  function pick(): void {
    const taken = picks++ % BERRIES;
    pickedAt = fx.clock;
    fx.burst('pickLeaves', beyond(prop, 0, height + 0.3));
    if (taken === 2 || taken === 5) fx.gain(prop);
  }

  function fly(): void {
    const k = (fx.clock - pickedAt) / FLIGHT;
    if (k >= 1) return;
    const { x, z } = prop.pet.position;
    basket.set(x - 0.25 * sin(prop.yaw), 0.9, z - 0.25 * cos(prop.yaw));
    const where = beyond(prop, 0, height + 0.35).lerp(basket, k);
    fx.draw(berry, WORLD, at(where.x, where.y + 0.7 * sin(PI * k), where.z));
  }

  return {
    step() {
      const age = fx.clock - born;
      if (floor(age / EVERY) >= picks) pick();
      if (height) {
        const trunk = at(0, 0, 0);
        trunk.scale.set(0.5, 6, 0.5);
        fx.draw('stump', prop.frame, trunk);
      }
      const bush = at(0, height, 0, height ? 1.3 : 1.1);
      bush.rotation.z = 0.05 * sin(7 * age) * (age % EVERY < 1 ? 1 : 0.2);
      bush.scale.x += 0.03 * sin(9 * age);
      fx.draw('bush', prop.frame, bush);
      frame.multiplyMatrices(prop.frame, bush.matrix);
      // The bush bears again once it is bare.
      for (let i = picks % BERRIES; i < BERRIES; i++) {
        const [x, y, z] = BUNCH[i]!;
        fx.draw(berry, frame, at(x, y, z));
      }
      fly();
    },
  };
}
