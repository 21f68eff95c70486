/** Smoke over the houses nearest to the camera where somebody is at home. */

import type { Scene } from 'three';
import type { Spot } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { tileHash } from '../../../core/random.ts';
import type { CityModel, Plot } from '../../../model/types.ts';
import { createPuffs } from '../../../services/gl/puffs.ts';
import { annexesOf } from '../../buildings/camps/annexes.ts';
import { placeHouse } from '../../buildings/houses/placement.ts';

const MOST = 4;
const NEAR = 16;
const CHOOSE_S = 3;
const PUFF_S = 0.4;

interface Chimney {
  x: number;
  y: number;
  z: number;
  since: number;
}

const HEIGHT: Record<number, number> = { 1: 2.6, 2: 2.5, 3: 3.6, 4: 2.9 };

type Mouth = Omit<Chimney, 'since'> | null;

/** They are asked for again and again, and a house beside barracks takes a moment to place. */
const mouths = new WeakMap<Plot, Mouth>();

function mouthOf(plot: Plot): Mouth {
  let mouth = mouths.get(plot);
  if (mouth === undefined) {
    mouth = chimneyOf(plot);
    mouths.set(plot, mouth);
  }
  return mouth;
}

/** The mouth of a plot's chimney, over the back of its roof; null where none smokes. */
function chimneyOf(plot: Plot): Mouth {
  const level = Math.min(4, Math.round(Number(plot.building?.level)) || 0);
  // Where a scaffold stands, nobody cooks.
  if (level < 1 || plot.building?.state === 'building' || tileHash(plot.x, plot.y, 77) >= 0.45) return null;
  const { x, z, yaw, scale } = placeHouse(plot, level, false, annexesOf(plot));
  const back = 0.7 * scale;
  return { x: x - back * Math.sin(yaw), y: scale * HEIGHT[level]!, z: z - back * Math.cos(yaw) };
}

interface Chimneys {
  show(on: boolean): void;
  update(t: number, dt: number, night: number, at: Spot, city: CityModel): void;
  dispose(): void;
}

export function createChimneys(scene: Scene, quality: Quality): Chimneys {
  const puffs = createPuffs(scene, quality);
  let smoking: Chimney[] = [];
  let chosenAt = Number.NEGATIVE_INFINITY;

  function choose(at: Spot, { plots }: CityModel): void {
    const near = plots
      .filter(({ x, y, w, h }) => Math.abs(x + w / 2 - at.x) <= NEAR && Math.abs(y + h / 2 - at.z) <= NEAR)
      .sort((a, b) => Math.hypot(a.x - at.x, a.y - at.z) - Math.hypot(b.x - at.x, b.y - at.z));
    const nearest = near.flatMap((plot) => mouthOf(plot) ?? []).slice(0, MOST);
    smoking = nearest.map(
      (mouth) =>
        smoking.find(({ x, z }) => x === mouth.x && z === mouth.z) ?? { ...mouth, since: Math.random() * PUFF_S },
    );
  }

  return {
    show(on) {
      if (!on) puffs.clear();
    },
    update(t, dt, night, at, city) {
      if (Math.abs(t - chosenAt) > CHOOSE_S) {
        chosenAt = t;
        choose(at, city);
      }
      for (const chimney of smoking) {
        chimney.since += dt;
        if (chimney.since < PUFF_S) continue;
        chimney.since %= PUFF_S;
        puffs.emit(chimney, 1, {
          spread: 0.06,
          speed: 0.12,
          up: 0.6,
          grav: -0.02,
          drag: 0.05,
          life: 4,
          size: 0.35,
          size1: 1.3,
          // Against a pale street it is hardly seen otherwise, from where the camera stands by itself.
          alpha: 0.75 - 0.5 * night,
          even: true,
          col: night > 0.5 ? 0x8a8c98 : 0xf6f4ee,
        });
      }
      puffs.update(t);
    },
    dispose: () => puffs.dispose(),
  };
}
