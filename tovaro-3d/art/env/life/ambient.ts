/** Life that belongs to no record: small pets on the roads, birds above, smoke over the roofs. */

import type { Scene } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import type { EnvFrame } from '../city-env.ts';
import { createBirds } from './birds.ts';
import { createChimneys } from './chimneys.ts';
import { createWalkers } from './walkers.ts';

export interface AmbientLife {
  update(frame: EnvFrame): void;
  dispose(): void;
}

/** Roads, the ground of official buildings, and markets. */
const WALKABLE = 'ROk';

export function createAmbient(scene: Scene, quality: Quality): AmbientLife {
  const walkers = createWalkers(scene, quality);
  const birds = createBirds(scene, quality === 'low' ? 5 : 9);
  const chimneys = quality === 'low' ? null : createChimneys(scene, quality);
  let last: number | null = null;
  return {
    update({ t, dt, night, city, tileAt, at, show, pets }) {
      walkers.show(show);
      birds.show(show && night < 0.6);
      chimneys?.show(show);
      if (!show) return;
      // Steps of the server's clock: frames come unevenly, and feet must not.
      const step = clamp(last === null ? dt : t - last, 0, 0.1);
      last = t;
      const walkable = (x: number, z: number) => WALKABLE.includes(tileAt(x, z)) && tileAt(x, z) !== '';
      walkers.update(t, step, night, at, walkable, pets);
      if (night < 0.6) birds.update(t, step, at);
      chimneys?.update(t, step, night, at, city);
    },
    dispose() {
      for (const part of [walkers, birds, chimneys]) part?.dispose();
    },
  };
}
