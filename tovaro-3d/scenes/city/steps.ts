/** Steps of the frame that ask more of a layer than one call. */

import { wrapSeconds } from '../../core/frame.ts';
import { record } from '../../core/outside.ts';
import { showBoatTags } from '../../layers/live/harbour/boat-tags.ts';
import type { LeaseRecord, OwnerRecord } from '../../records.ts';
import type { CityContext } from './context.ts';
import { updateDress } from './dressing.ts';
import { updateLayers } from './live.ts';
import { pvpOfOwner } from './lookups.ts';
import { dimPaddies } from './materials.ts';
import { tagRects } from './pets/tags.ts';
import { CH, FOV } from './settings.ts';

const RAID_MS = 1000;

/** Whatever turns, waves or walks in a chunk by itself; what keeps failing there stands still. */
export function moveChunks({ chunks, guard, now, overview }: CityContext): void {
  if (overview) return;
  for (const { group, anim } of chunks.values())
    if (group.visible) for (const move of anim) guard.run('chunk motion', move, move, now / 1000);
}

/** Short effects, until they say that they are over. They keep their order: of two things that a pet says, the second stays. */
export function playEffects(ctx: CityContext, dt: number): void {
  for (let i = 0; i < ctx.effects.length; ) {
    let stays = false;
    try {
      stays = ctx.effects[i]!(dt);
    } catch (error) {
      ctx.guard.report('effects', error);
    }
    if (stays) i++;
    else ctx.effects.splice(i, 1);
  }
}

export function updateSky(ctx: CityContext, dt: number): void {
  const { layers, hidden, now, target, camera, data, tier, overview } = ctx;
  const { width, height } = data.city;
  layers.sky.hideSky(hidden.has('sky'));
  const built = CH * (overview ? tier.overviewRadius : tier.radius);
  const bare = !overview && ctx.chunks.size + ctx.lite.size === 0;
  layers.sky.update(now, target, camera, dt, { width, height, built, bare });
}

/** Everything that follows the hour and the weather, and the town's own small life. */
export function updateEnvironment(ctx: CityContext, dt: number): void {
  const { sky, houses, vegetation, env } = ctx.layers;
  const { night, lamps, wet } = sky;
  const t = ctx.now / 1000;
  houses.setNight(lamps);
  dimPaddies(night);
  vegetation.update(t, night);
  env.update(t, night, wet, lamps);
  env.tick({
    t,
    dt,
    night,
    city: ctx.data.city,
    tileAt: ctx.tileAt,
    at: ctx.target,
    viewH: ctx.renderer.domElement.height,
    fov: FOV,
    show: !ctx.overview && !ctx.hidden.has('ambient'),
    me: ctx.data.me,
    pets: ctx.petPlaces,
  });
}

export function updateWalls(ctx: CityContext): void {
  const { walls, sky } = ctx.layers;
  walls.update(ctx.now / 1000, sky.lamps);
}

/** Granary doors follow their owners' raid state within a second. */
export function createRaidSync(ctx: CityContext): () => void {
  let syncedAt = Number.NEGATIVE_INFINITY;
  return () => {
    const { raid } = ctx.layers;
    if (Math.abs(ctx.now - syncedAt) > RAID_MS) {
      syncedAt = ctx.now;
      const chunks = [...ctx.chunks.values()];
      const plots = new Set(chunks.flatMap((chunk) => chunk.pvpPlots));
      const fields = new Set(chunks.flatMap((chunk) => chunk.pvpFields));
      for (const plot of ctx.data.city.plots)
        if (plots.has(plot.id)) raid.setPlot(plot, pvpOfOwner(ctx, record<OwnerRecord>(plot.owner).key, plot.pvp));
      for (const field of ctx.data.city.fields)
        if (fields.has(field.id))
          raid.setField(field, pvpOfOwner(ctx, field.lessee?.key, record<LeaseRecord>(field.lease).pvp));
    }
    raid.tick(performance.now(), ctx.camera, ctx.now, ctx.size.height);
  };
}

/**
 * Models of people and of places take turns. Little is done at a time, so that nobody has to wait until all pets are
 * dressed.
 */
function makeModels({ layers: { models, mines }, heavy, tick }: CityContext): void {
  if (!heavy.free && tick % 3 > 0) return;
  const turns = tick % 2 ? [models, mines] : [mines, models];
  if (turns.some((layer) => layer.work())) heavy.claim();
}

/** Everybody who is on the way or at work around the target, with their plates. */
export function updateLive(ctx: CityContext, dt: number): void {
  const { caravans, marches, labels, models, env } = ctx.layers;
  const { hidden, now, overview, target } = ctx;
  labels.begin();
  models.begin(now / 1000);
  marches.group.visible = !hidden.has('marches');
  caravans.entries.visible = !hidden.has('entries');
  caravans.group.visible = !hidden.has('caravans') && (caravans.count() > 0 || caravans.entries.children.length > 0);
  updateLayers(ctx);
  updateDress(ctx, dt);
  models.commit();
  makeModels(ctx);
  if (!overview && !hidden.has('ambient')) showBoatTags(labels, env.boats(), target.x, target.z);
  labels.end(ctx.camera, ctx.size.height, tagRects(ctx));
  ctx.rideTime.value = wrapSeconds(now / 1000, 10_000);
}
