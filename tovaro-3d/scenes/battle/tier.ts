/** Another quality in the middle of a battle: everybody gets new figures, and the fight goes on. */

import { finish } from '../../core/frame.ts';
import type { Quality } from '../../core/quality.ts';
import { set } from '../../core/set.ts';
import { freeBuilding, placeBuilding } from './field/buildings.ts';
import { buildDeco, clearDeco } from './field/deco.ts';
import { disposeGhosts } from './hands/deploy.ts';
import { createKit, disposeKit } from './kit.ts';
import { clearGround, layGround } from './open/open.ts';
import { makeModels, makeShaders } from './open/prewarm.ts';
import { redraw } from './squad.ts';
import { clearCorpses } from './squads/fallen.ts';
import { dress, freeUnit } from './squads/squads.ts';
import type { BattleState } from './state.ts';

/**
 * Steps, timers, orders and results stay as they are: they belong to the battle, not to its picture. Figures hold places
 * in the models' batches, so they go first.
 */
export function setQuality(s: BattleState, quality: Quality): void {
  if (quality === s.quality) return;
  for (const u of s.units.values()) freeUnit(u);
  for (const b of s.builds.values()) freeBuilding(b);
  clearCorpses(s);
  disposeGhosts(s);
  disposeKit(s);
  set(s, createKit(s.root, s.renderer, quality, s.rnd));
  s.dirty = true;
  const { battle } = s;
  if (!battle) {
    s.building.again();
    return;
  }
  clearGround(s);
  clearDeco(s);
  finish(layGround(s, battle));
  for (const b of s.builds.values()) placeBuilding(s, b);
  buildDeco(s);
  for (const u of s.units.values()) {
    dress(s, u);
    redraw(u);
  }
  s.naval?.renew();
  s.land.renew();
  finish(makeModels(s, battle));
  makeShaders(s);
}
