/** Keeps every boat that somebody wants on the chart, and draws them all. */

import { probe } from '../../../services/probe.ts';
import type { SeaContext } from '../context.ts';
import { createHarbour } from '../harbour/harbour.ts';
import { type Afloat, launch, sail } from './afloat.ts';
import { boatKey } from './boat.ts';
import { createCourseLine } from './course-line.ts';
import { createCrew } from './crew.ts';
import { dockedBoats } from './docked.ts';
import { fleetBoats } from './fleets.ts';
import { createHulls } from './hulls.ts';
import { createMerchants } from './merchants.ts';
import { showNames } from './names.ts';
import { createNets } from './nets.ts';
import { petBoats } from './pets.ts';

interface Boats {
  update(dt: number): void;
  /** Names, and the own pet's course with its goal; after the camera has been placed, and before the labels end. */
  showSigns(): void;
  /** New times of the cargo ship. */
  setSchedule: ReturnType<typeof createMerchants>['setSchedule'];
  dispose(): void;
}

export function createBoats(ctx: SeaContext): Boats {
  const merchants = createMerchants(ctx);
  const harbour = createHarbour(ctx, merchants);
  const hulls = createHulls(ctx);
  const crew = createCrew(ctx);
  const nets = createNets(ctx);
  const drawCourse = createCourseLine(ctx);
  const afloat = new Map<string, Afloat>();

  return {
    update(dt) {
      const wishes = [...petBoats(ctx), ...dockedBoats(ctx), ...merchants.boats(), ...fleetBoats(ctx)];
      harbour.update();
      const wanted = new Set<string>();
      for (const wish of wishes) {
        const key = boatKey(wish.owner, wish.id, wish.index);
        wanted.add(key);
        const boat = afloat.get(key) ?? launch(wish);
        afloat.set(key, boat);
        ctx.boats.set(key, boat);
        sail(boat, wish, ctx.now, dt);
        if (probe.on) probe.track('seaboat', key, boat.at, true, ctx.now, ctx.stage.camera);
      }
      for (const key of afloat.keys()) {
        if (wanted.has(key)) continue;
        afloat.delete(key);
        ctx.boats.delete(key);
        ctx.moorings.delete(key);
      }
      for (const layer of [hulls, crew, nets]) layer.begin();
      for (const boat of afloat.values()) {
        hulls.draw(boat);
        crew.place(boat, dt);
        nets.cast(boat);
      }
      for (const layer of [hulls, crew, nets]) layer.end();
      drawCourse();
    },
    showSigns: () => showNames(ctx, afloat.values()),
    setSchedule: merchants.setSchedule,
    dispose: harbour.dispose,
  };
}
