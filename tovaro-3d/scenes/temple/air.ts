/** What floats in the hall: candle flames and their glow, sun on the floor, dust, and the smoke of the incense. */

import { PointLight, type Scene } from 'three';
import { createGlimmer } from '../../art/kit/glimmer.ts';
import type { Offerings } from './offerings.ts';

const SUN = [
  [-2.2, 0.2, 1.6],
  [2.4, -0.4, 1.4],
  [0, 1.8, 2.2],
  [-0.6, -2.6, 1.2],
] as const;

export interface Air {
  /** Thicker smoke for a while. */
  stir(): void;
  update(t: number, dt: number): void;
}

const between = (low: number, high: number) => low + Math.random() * (high - low);

export function createAir(scene: Scene, offerings: Offerings, low: boolean): Air {
  const [light, floor, smoke] = [createGlimmer(), createGlimmer({ flat: true }), createGlimmer({ smoke: true })];
  const candlelight = new PointLight(0xffb060, 1.6, 5, 2);
  candlelight.position.set(0, 1.4, -1.2);
  scene.add(light.mesh, floor.mesh, smoke.mesh, candlelight);
  const dust = Array.from({ length: low ? 72 : 160 }, () => ({
    x: between(-4.5, 4.5),
    y: between(0.2, 6.2),
    z: between(-4, 3),
    seed: between(0, 6),
  }));
  const puffs = Array.from({ length: low ? 15 : 34 }, () => ({ life: Math.random(), side: 0, opacity: 0 }));
  let boost = 0;

  /** Flames flicker each by itself; together they light the altar. */
  function burn(t: number): void {
    let sum = 0;
    const flames = offerings.flames();
    flames.forEach(({ p: [x, y, z], size }, i) => {
      const seed = 1.7 * i;
      const n = 0.5 * Math.sin(9 * t + seed) + 0.5 * Math.sin(13.7 * t + 2 * seed);
      sum += n;
      light.spot([x, y + 0.02, z], size * (0.16 + 0.012 * n), size * (0.3 + 0.04 * n), 0xff9a3a, 1);
      light.spot([x, y, z], size * 0.06, size * (0.13 + 0.02 * n), 0xfff0c0, 1);
    });
    candlelight.intensity = 1.2 + 0.15 * flames.length + 0.06 * sum;
    floor.spot([0, 0.015, -0.75], 3.4, 1.8, 0xffaa50, 0.3 + 0.01 * sum);
  }

  function rise(t: number, dt: number): void {
    const rate = offerings.sticks() > 0 ? 0.6 + 0.4 * boost : 0;
    boost = Math.max(0, boost - 0.12 * dt);
    for (const puff of puffs) {
      puff.life += (rate > 0 ? 0.09 : 0.27) * dt;
      if (puff.life > 1) {
        puff.life = Math.random() < rate ? 0 : 1.01;
        puff.side = between(-0.03, 0.03);
      }
      const { life: l, side: o } = puff;
      if (rate === 0 || l > 1) puff.opacity = Math.max(0, puff.opacity - 0.4 * dt);
      else puff.opacity = l < 0.72 ? 0.3 * Math.sin((Math.PI * l) / 0.72) : 0;
      if (puff.opacity <= 0) continue;
      // It leans aside and is gone below the height of the statue's face.
      const x = o + 1.15 * l + 0.12 * l * Math.sin(5 * l + 0.5 * t + 40 * o);
      const width = 0.06 + 0.45 * l;
      smoke.spot([x, 1.58 + 1.8 * l, -1.45 - 0.7 * l], width * 1.4, width * 2.1, 0xd8e0e4, puff.opacity);
    }
  }

  return {
    stir() {
      boost = 1;
    },
    update(t, dt) {
      for (const pool of [light, floor, smoke]) pool.begin();
      burn(t);
      rise(t, dt);
      SUN.forEach(([x, z, r], i) => {
        floor.spot([x, 0.01, z], 2 * r, 2 * r, 0xffdc96, 0.2 * (0.75 + 0.25 * Math.sin(0.25 * t + i)));
      });
      for (const mote of dust) {
        mote.y = mote.y > 6.2 ? 0.2 : mote.y + 0.06 * dt;
        mote.x += 0.03 * dt * Math.sin(0.3 * t + mote.seed);
        light.spot([mote.x, mote.y, mote.z], 0.035, 0.035, 0xffecbe, 0.4);
      }
      for (const pool of [light, floor, smoke]) pool.end();
    },
  };
}
