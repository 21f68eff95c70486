/** The ships of the fleet, one at a time on quiet water: turned by two fingers, paged through by swipes. */

import { createPetKit } from '../../art/pets/pet-kit.ts';
import { T } from '../../services/text/text.ts';
import { createStage } from '../stage/stage.ts';
import type { Shipyard, ShipyardOptions } from './api.ts';
import { run } from './commands.ts';
import type { ShowcaseContext } from './context.ts';
import { grainedMaterial } from './grain.ts';
import { createFloating, page } from './paging.ts';
import { createScenery, SKY } from './scenery.ts';
import { wholeFleet } from './ships.ts';
import { createTurntable, onSwipe } from './turntable.ts';
import { createRings } from './water.ts';

function createContext(el: HTMLElement, opts: ShipyardOptions): ShowcaseContext | null {
  const stage = createStage(el, {
    ...opts,
    reduced: opts.reduced || opts.quality === 'low',
    label: T('造船厂'),
    notice: T('造船厂'),
    background: SKY,
    fade: 0.5,
    fpsEveryMs: 2000,
  });
  if (!stage) return null;
  stage.camera.far = 200;
  return {
    stage,
    opts,
    table: createTurntable(),
    timber: grainedMaterial(),
    kit: createPetKit(stage.low ? 'low' : 'high'),
    rings: createRings(),
    ships: wholeFleet(),
    index: 0,
    shown: undefined,
    leaving: undefined,
    slide: 1,
    from: 1,
    frozen: undefined,
  };
}

export function createShipyard(el: HTMLElement, options: ShipyardOptions): Shipyard | null {
  const ctx = createContext(el, options);
  if (!ctx) return null;
  const { stage, table, timber, kit, rings } = ctx;
  const { scene, camera, canvas, signal } = stage;
  const takeAlong = createScenery(stage);
  scene.add(rings.pool.mesh);
  stage.control(table);
  onSwipe(canvas, signal, (step) => page(ctx, step));
  stage.open([
    ['ships', createFloating(ctx)],
    [
      'camera',
      () => {
        table.apply(camera, ctx.shown);
        takeAlong(camera.position);
      },
    ],
  ]);

  return {
    cmd: (command) => run(ctx, command),
    resetView: stage.resetView,
    isCustom: stage.isCustom,
    isBuilding: stage.isBuilding,
    setPaused: stage.setPaused,
    dispose() {
      kit.dispose();
      stage.dispose();
      timber.dispose();
    },
  };
}
