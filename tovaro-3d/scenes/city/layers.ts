/**
 * Every layer of the city, made once with the scene and driven by its frame. The scene disposes each of them.
 */

import type { CampKit, HouseKit, OfficialKit, WallKit } from '../../art/buildings/api.ts';
import { createCampKit } from '../../art/buildings/camps/kit.ts';
import { createHouseKit } from '../../art/buildings/houses/kit.ts';
import { createOfficialKit } from '../../art/buildings/officials/kit.ts';
import { createCityWallKit } from '../../art/buildings/walls/kit.ts';
import { type CityEnv, createCityEnv } from '../../art/env/city-env.ts';
import { createSky, type Sky } from '../../art/env/sky.ts';
import { createVegetation, type Vegetation } from '../../art/env/vegetation.ts';
import { createPetKit } from '../../art/pets/pet-kit.ts';
import type { PetKit } from '../../art/pets/types.ts';
import { createDress, type Dress, quietDress } from '../../layers/dress/dress.ts';
import { createLabels, type Labels } from '../../layers/live/labels.ts';
import { createModels, type LiveModels } from '../../layers/live/models.ts';
import type {
  GatherLayer,
  GuardKit,
  RaidLayer,
  Reactor,
  SeaKit,
  TreasureKit,
  WaterFinder,
} from '../../layers/pets/api.ts';
import { createGatherFx } from '../../layers/pets/gather.ts';
import { createGuardKit } from '../../layers/pets/guard.ts';
import { createPvpLayer } from '../../layers/pets/raid.ts';
import { createReactor } from '../../layers/pets/reactor.ts';
import { createSeaKit } from '../../layers/pets/sea.ts';
import { createTreasureKit } from '../../layers/pets/treasure.ts';
import type { Gestures } from '../../services/input/gestures.ts';
import type { CityContext } from './context.ts';
import { guarded } from './guard.ts';
import { createLive, type LiveLayers } from './live.ts';
import { inFloodedField } from './lookups.ts';
import { groundHeight } from './settings.ts';

export interface CityLayers extends LiveLayers {
  sky: Sky;
  houses: HouseKit;
  officials: OfficialKit;
  camps: CampKit;
  petKit: PetKit;
  gather: GatherLayer;
  vegetation: Vegetation;
  env: CityEnv;
  walls: WallKit;
  /** The plates of all live layers. */
  labels: Labels;
  /** All who march, drive carts and stand guard. */
  models: LiveModels;
  /** The town's own folk and their things. */
  dress: Dress;
  reactor: Reactor;
  raid: RaidLayer;
  guard: GuardKit;
  treasure: TreasureKit;
  sea: SeaKit;
  gestures: Gestures;
}

/** Makes every layer but the gestures, which come with the input. */
export function createLayers(ctx: CityContext, beat: PetKit['hooks']['beat']): Omit<CityLayers, 'gestures'> {
  const { scene, quality } = ctx;
  const petKit = createPetKit(quality);
  const gather = createGatherFx(scene, quality, ctx.camera, ctx.opts.realGains);
  petKit.hooks.beat = beat;
  petKit.hooks.fx = gather.beat;
  const labels = createLabels(8);
  const models = createModels(quality);
  const live = { quality, labels, models };
  const layers = {
    labels,
    models,
    sky: createSky(scene, quality),
    houses: createHouseKit(),
    officials: createOfficialKit(quality),
    camps: createCampKit(quality),
    petKit,
    gather,
    vegetation: createVegetation(quality),
    env: createCityEnv({ quality, scene, berths: () => ctx.layers.harbour.clearings() }),
    walls: createCityWallKit(quality, ctx.palette),
    ...createLive(live, ctx),
    dress: createDress({ ...live, report: (error) => ctx.guard.report('dressing', error) }),
    reactor: createReactor({ onSound: ctx.opts.onSound, low: ctx.low }),
    raid: createPvpLayer(scene),
    guard: createGuardKit(),
    treasure: createTreasureKit(quality),
    sea: createSeaKit(quality),
  };
  scene.add(layers.dress.group, models.group, labels.mesh);
  gather.setWaterFinder((x, z) => nearestWater(ctx, x, z));
  gather.setFloodFinder((x, z) => inFloodedField(ctx.data.city.fields, x, z));
  return { ...layers, ...guardLayers(ctx, layers) };
}

/** What the town can do without: a layer of these that keeps failing is switched off. */
function guardLayers(ctx: CityContext, layers: Omit<CityLayers, 'gestures'>) {
  return {
    gather: guarded(ctx, 'gathering', layers.gather),
    reactor: guarded(ctx, 'reactions', layers.reactor),
    raid: guarded(ctx, 'raids', layers.raid),
    guard: guarded(ctx, 'field guard', layers.guard),
    treasure: guarded(ctx, 'treasure', layers.treasure),
    sea: guarded(ctx, 'sea trips', layers.sea),
    dress: guarded(ctx, 'dressing', layers.dress, quietDress()),
  };
}

/** The nearest water tile's centre within five tiles, for pets that fish. */
function nearestWater(ctx: CityContext, x: number, z: number): ReturnType<WaterFinder> {
  let best: ReturnType<WaterFinder> = null;
  for (let dy = -5; dy <= 5; dy++)
    for (let dx = -5; dx <= 5; dx++) {
      const [tx, ty] = [Math.floor(x) + dx, Math.floor(z) + dy];
      const tile = ctx.tileAt(tx, ty);
      const d = Math.hypot(tx + 0.5 - x, ty + 0.5 - z);
      if ((tile === 's' || tile === 'w') && (!best || d < best.d))
        best = { x: tx + 0.5, y: groundHeight(tile), z: ty + 0.5, d };
    }
  return best;
}
