/** What belongs to a tier: the figures' models and the effects. */

import { Group, type WebGLRenderer } from 'three';
import { createModels } from '../../art/war/batches/models.ts';
import { createFx } from '../../art/war/effects/battle-fx.ts';
import { createVfx } from '../../art/war/effects/glow-particles.ts';
import { disposeTree } from '../../core/dispose.ts';
import type { Quality } from '../../core/quality.ts';
import type { BattleState } from './state.ts';

type Kit = Pick<BattleState, 'quality' | 'low' | 'models' | 'fx' | 'vfx'>;

export function createKit(root: Group, renderer: WebGLRenderer, quality: Quality, rnd: () => number): Kit {
  const models = createModels(quality, renderer);
  const effects = new Group();
  effects.name = 'effects';
  root.add(models.root, effects);
  const [fx, vfx] = [createFx(effects, quality, rnd), createVfx(effects, quality, rnd)];
  return { quality, low: quality === 'low', models, fx, vfx };
}

/** Nobody may hold a figure of it any more. */
export function disposeKit({ models, vfx }: Kit): void {
  const effects = vfx.mesh.parent;
  models.dispose();
  vfx.dispose();
  if (effects) disposeTree(effects);
}
