/** What a battle on land shows beside its squads. */

import { Group } from 'three';
import { disposeTree } from '../../../core/dispose.ts';
import type { BattleContext } from '../context.ts';
import type { WarOpen } from '../records.ts';
import { clearAfter, createAfter, lookAround } from './aftermath.ts';
import type { LandLayer } from './api.ts';
import { createCloseups } from './closeups.ts';
import { clearClouds, createClouds, frameClouds, renewClouds, smoke } from './clouds.ts';
import { decalMaterial } from './decals.ts';
import { buildDressing, clearDressing, createDressing, frameDressing, stoneLands } from './dressing.ts';
import { clearFires, createFires, frameFires } from './fires.ts';
import { clearFormations, createFormations, frameFormations, openFormations, renewFormations } from './formations.ts';
import { buildGates, clearGates, createGates, frameGates, frameRams, gateStands } from './gates.ts';
import { buildGuards, clearGuards, createGuards, frameGuards } from './guards.ts';
import { clearLosses, createLosses, rememberMen } from './losses.ts';
import { clearMasonry, createMasonry, crumble, frameBlocks } from './masonry.ts';
import { clearSiege, createSiege, framePouring } from './siege.ts';
import { markSecond, markSkill } from './skill-marks.ts';
import type { LandState } from './state.ts';
import { playStep } from './step.ts';
import { createToasts } from './toasts.ts';

/**
 * Whatever keeps state during a battle needs its clearer here. `open` relies on this list alone,
 * apart from the counters, so a forgotten one would carry its things into the next battle.
 */
const CLEARERS = [
  ...[clearClouds, clearFires, clearMasonry, clearGuards, clearGates, clearSiege, clearFormations],
  ...[clearLosses, clearAfter, clearDressing],
];

/**
 * All parts work on the one state `l`, and the returned methods mostly hand it on to them. The
 * layer draws nothing of a battle until `open` has built its gates, guards and dressing.
 */
export function createLand(ctx: BattleContext): LandLayer {
  const group = new Group();
  group.name = 'land';
  ctx.root.add(group);
  // One material, shared by the gates, the masonry and the dressing.
  const decals = decalMaterial();
  const l: LandState = {
    ctx,
    group,
    toasts: createToasts(ctx.overlay),
    clouds: createClouds(group, ctx),
    closeups: createCloseups(),
    formations: createFormations(),
    counters: new Map(),
    siege: createSiege(),
    gates: createGates(group, decals),
    guards: createGuards(group),
    masonry: createMasonry(group, decals),
    fires: createFires(group),
    losses: createLosses(),
    dressing: createDressing(group, decals),
    after: createAfter(group),
  };
  const clear = () => {
    for (const one of CLEARERS) one(l);
    l.counters.clear();
  };
  return {
    open(record: WarOpen) {
      clear();
      renewClouds(l);
      // Must come after `clear`, because `clearSiege` sets the table to null.
      l.siege.table = record.counters;
      buildGates(l);
      buildGuards(l);
      buildDressing(l, record);
      // These numbers are what the first step's losses are measured against. Without them
      // `countLosses` would take the current men as the start and find no loss.
      rememberMen(l);
      openFormations(l, record, ctx.now());
    },
    renew() {
      renewClouds(l);
      renewFormations(l);
    },
    step: (step, t, duration) => playStep(l, step, t, duration),
    skill: (squad, played) => markSkill(l, squad, played),
    skill2: (cast) => markSecond(l, cast),
    // `t` is the battle's time and `dt` the seconds since the last frame. Only the tumbling blocks
    // need `dt`, as they are moved on from where they were.
    frame(t, dt) {
      frameClouds(l, t);
      frameDressing(l, t);
      frameGates(l, t);
      frameFires(l, t);
      frameGuards(l, t);
      frameBlocks(l, dt);
      frameFormations(l, t);
      frameRams(l, t);
      framePouring(l, t);
    },
    aftermath: (winner) => lookAround(l, winner),
    smoke: (point, count, colour, size) => smoke(l, point, count, colour, size),
    // The caller sets the building's new look before this, since `crumble` reads it.
    damaged(building) {
      crumble(l, building);
      gateStands(l, building);
    },
    stoneHit: (point, building, hit) => stoneLands(l, point, building, hit),
    clear,
    dispose() {
      clear();
      // The toasts were created on the overlay, outside the group, so disposing of the group's
      // tree would not reach them.
      l.toasts.dispose();
      l.clouds.pool.dispose();
      disposeTree(group);
    },
  };
}
