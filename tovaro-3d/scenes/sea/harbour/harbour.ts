/** What the port does by the cargo ship's times: the dock work, the fish market's sign, horn and noise. */

import { Box3 } from 'three';
import { clockTime } from '../../../services/text/countdown.ts';
import type { Merchants } from '../boats/merchants.ts';
import { TILE } from '../chart/grid.ts';
import type { SeaContext } from '../context.ts';
import { LAND_H } from '../land/ground.ts';
import { createDockWork } from './dock-work.ts';
import { createFishMarket } from './fish-market.ts';

/**
 * Places the dock work and the market by the pier, then on every `update` turns ship and cargo
 * data into one answer, whether a ship is in port, which decides sound and sign. Without a built
 * port, nothing joins the scene and `update` does nothing.
 */
interface Harbour {
  update(): void;
  dispose(): void;
}

/** How far the porters are heard. */
const HEARD = 30;

export function createHarbour(ctx: SeaContext, merchants: Merchants): Harbour {
  const { low, stage, summary, data, target, opts } = ctx;
  const { built, pier, berths, y } = summary.port;
  const north = berths.some((berth) => berth.kind === 'cargo' && berth.y < y);
  const work = createDockWork({ low, gangwayRise: 0.65 });
  work.group.position.set(pier.x0 + 1.7, LAND_H[TILE.pier]!, north ? pier.y0 : pier.y1 + 1);
  work.group.rotation.y = north ? 0 : Math.PI;
  const market = createFishMarket({ low });
  market.group.position.set(pier.x1 + 4.5, LAND_H[TILE.mainland]!, (pier.y0 + pier.y1) / 2 + 10);
  market.group.rotation.y = -Math.PI / 2;
  if (built) {
    stage.scene.add(work.group, market.group);
    ctx.obstacles.add(new Box3().setFromObject(market.group));
  }

  // Undefined until the first update, so a ship already in port then sounds no horn; it takes a
  // change from false to true.
  let wasInPort: boolean | undefined;
  let told = '';
  let noiseAt = 0;

  function hear(inPort: boolean): void {
    if (inPort && wasInPort === false) opts.onSound?.('ship_horn', 1);
    wasInPort = inPort;
    const now = performance.now();
    if (!inPort || now < noiseAt) return;
    // The next noise is due in 6 to 10 seconds, even if this one is too far off to be heard.
    noiseAt = now + 6000 + 4000 * Math.random();
    const away = Math.hypot(target.x - pier.x0 - 1.7, target.z - pier.y0);
    if (away < HEARD) opts.onSound?.('dock_work', Math.max(0.2, 1 - away / HEARD));
  }

  return {
    update() {
      if (!built) return;
      const ship = merchants.cargo();
      // Null means no docked ship. One docked without known times gets a pair of NaN instead, so
      // it still counts as in port below.
      const stay = ship?.docked ? (ship.stay ?? ([Number.NaN, Number.NaN] as const)) : null;
      work.update(data.ships ? ctx.shipNow : ctx.now, stay);
      const inPort = stay !== null || data.cargo?.inPort === true;
      hear(inPort);
      const next = data.cargo?.nextArriveAt;
      const clock = inPort || !next ? '' : clockTime(next);
      // The sign is written anew only when its state or clock text differs.
      if (told === `${inPort} ${clock}`) return;
      told = `${inPort} ${clock}`;
      market.setCargo(inPort, clock);
    },
    dispose: market.dispose,
  };
}
