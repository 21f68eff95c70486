/** Life that belongs to no record: small pets on the roads, birds above, smoke over the roofs. */

import type { Scene } from 'three';
import { clamp } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import type { EnvFrame } from '../city-env.ts';
import { type Streets, standingAt } from '../standing.ts';
import { createBirds } from './birds.ts';
import { createChimneys } from './chimneys.ts';
import { createWalkers } from './walkers.ts';

interface AmbientLife {
  update(frame: EnvFrame): void;
  dispose(): void;
}

/** What the small folk need on either side of the middle of a tile. */
const SHOULDER = 0.3;

/** Roads, open squares and markets, but nobody strolls through what stands there. */
export function isStreet(streets: Streets, x: number, y: number): boolean {
  const { city, tileAt } = streets;
  const tile = tileAt(x, y);
  if (tile !== 'R' && tile !== 'O' && tile !== 'k') return false;
  // The ground of a building is official, too.
  if (tile === 'O' && city.officials.some((o) => x >= o.x && x < o.x + o.w && y >= o.y && y < o.y + o.h)) return false;
  if (city.stalls.some((stall) => stall.x === x && stall.y === y)) return false;
  return standingAt(streets, x + 0.5, y + 0.5, SHOULDER).length === 0;
}

export function createAmbient(scene: Scene, quality: Quality): AmbientLife {
  const walkers = createWalkers(scene, quality);
  const birds = createBirds(scene, quality === 'low' ? 5 : 9);
  const chimneys = quality === 'low' ? null : createChimneys(scene, quality);
  let last: number | null = null;
  return {
    update(frame) {
      const { t, dt, night, city, at, show, pets } = frame;
      walkers.show(show);
      birds.show(show && night < 0.6);
      chimneys?.show(show);
      if (!show) return;
      // Steps of the server's clock: frames come unevenly, and feet must not.
      const step = clamp(last === null ? dt : t - last, 0, 0.1);
      last = t;
      const streets = { city, tileAt: frame.tileAt, quality };
      walkers.update(t, step, night, at, (x, z) => isStreet(streets, x, z), pets);
      if (night < 0.6) birds.update(t, step, at);
      chimneys?.update(t, step, night, at, city);
    },
    dispose() {
      for (const part of [walkers, birds, chimneys]) part?.dispose();
    },
  };
}
