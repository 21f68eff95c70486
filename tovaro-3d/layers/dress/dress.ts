/** The town's own folk and their things around the camera: one crowd, one scenery, and the parts that fill them. */

import { Group, type Mesh } from 'three';
import type { Standing } from '../../art/env/gatherings.ts';
import { setClock } from '../../art/kit/moving.ts';
import { shadePool } from '../../services/gl/shade.ts';
import { page } from '../../services/page.ts';
import type { LiveKit } from '../live/api.ts';
import type { DressFrame, DressKit } from './api.ts';
import { createCrafting } from './crafts/crafting.ts';
import { createCrews } from './crews/crews.ts';
import { createCrowd } from './figures/crowd.ts';
import { createGuards } from './guards/guards.ts';
import { createRidges } from './roads/ridges.ts';
import { createRoadScenes } from './roads/road-scenes.ts';
import { createScenery } from './scenery.ts';
import { createYards } from './yards/yards.ts';

/** What is shown now: the crews at work out in the country can be switched off by themselves. */
interface Shown {
  dress: boolean;
  crews: boolean;
}

export interface Dress {
  group: Group;
  /** In every frame, while labels and models are filled. Hidden time does not count. */
  update(frame: Omit<DressFrame, 't' | 'crowd' | 'shade'>, shown: Shown): void;
  /** What stands still, for the city to draw; nothing while it is hidden. */
  meshes(): readonly Mesh[];
  /** Six numbers each: the boxes that hide a pet from the camera. */
  obstacles(): readonly number[];
  /** What pets go round in the yards. */
  standing(): readonly Standing[];
  dispose(): void;
}

const nothing: readonly Standing[] = [];

export const quietDress = (): Dress => ({
  group: new Group(),
  update() {},
  meshes: () => [],
  obstacles: () => [],
  standing: () => nothing,
  dispose() {},
});

interface DressOptions extends LiveKit {
  report(error: unknown): void;
}

/** No frame takes so many seconds: after more, the page had rested. */
const REST = 1;

export function createDress({ quality, labels, models, report }: DressOptions): Dress {
  const group = new Group();
  group.name = 'dressing';
  const town = new Group();
  const country = new Group();
  const shade = shadePool();
  const crowd = createCrowd(quality, shade);
  group.add(crowd.group, shade.mesh, town, country);
  const scenery = createScenery(quality, report);
  const kit: DressKit = { quality, group: town, scenery, labels, models };
  const guards = createGuards(kit);
  const yards = createYards(kit);
  const roads = createRoadScenes(kit);
  const ridges = createRidges(kit);
  const crafting = createCrafting(kit);
  const crews = createCrews({ ...kit, group: country });
  // In a full crowd the first ones are seen.
  const parts = [guards, crafting, yards, roads, ridges];
  let [t, last] = [0, performance.now()];
  let visible = false;
  const none: readonly Mesh[] = [];

  const stats = { craft: crafting.stats, guards: guards.stats, yards: yards.stats, fill: roads.stats };
  page.__quilDress = stats;

  return {
    group,
    update(view, shown) {
      visible = shown.dress;
      const now = performance.now();
      const passed = Math.min(REST, (now - last) / 1000);
      last = now;
      group.visible = shown.dress || shown.crews;
      town.visible = shown.dress;
      country.visible = shown.crews;
      if (!group.visible) return;
      t += passed;
      // For flames and flags in the scenery.
      setClock(view.now / 1000);
      const frame: DressFrame = { ...view, t, crowd, shade };
      shade.begin();
      crowd.begin(view.at, view.camera, t);
      if (shown.dress) {
        scenery.update(frame);
        for (const part of parts) part.update(frame);
      }
      if (shown.crews) crews.update(frame);
      crowd.end();
      shade.end();
    },
    meshes: () => (visible ? scenery.meshes() : none),
    standing: () => (visible ? yards.standing() : nothing),
    obstacles: () => (visible ? scenery.obstacles() : []),
    dispose() {
      if (page.__quilDress === stats) delete page.__quilDress;
      for (const part of [...parts, crews, crowd, shade, scenery]) part.dispose();
      group.removeFromParent();
    },
  };
}
