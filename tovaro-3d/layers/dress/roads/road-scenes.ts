/** Small scenes on wide pavements: trees with benches, pavilions, wells, shrines. */

import { GATHERING, gathersAt, sceneAt } from '../../../art/env/gatherings.ts';
import type { DressFrame, DressKit, DressPart } from '../api.ts';
import type { Answer, DressPlace, Ground } from '../scenery.ts';
import { driveWorkers } from '../workers.ts';
import { openStage, SCENES } from './scenes.ts';

interface RoadSceneStats {
  /** How many have been built so far, and how many are in reach. */
  spots: number;
  near: number;
}

const RANGE = 50;

/** Whether the land around a place has arrived, as far as its neighbours matter. */
function landIsKnown({ city, tileAt }: Ground, gx: number, gz: number): boolean {
  for (let y = gz - 4; y <= Math.min(gz + 4, city.height - 1); y++)
    for (let x = gx - 4; x <= Math.min(gx + 4, city.width - 1); x++) if (tileAt(x, y) === ' ') return false;
  return true;
}

export function createRoadScenes({ scenery }: DressKit): DressPart<RoadSceneStats> {
  let spots = 0;

  function* build(ground: Ground, gx: number, gz: number): Generator<void, Answer> {
    const { city, tileAt, props, workers } = ground;
    if (!landIsKnown(ground, gx, gz)) return 'not yet';
    if (!gathersAt(city, tileAt, gx, gz)) return 'never';
    yield;
    SCENES[sceneAt(gx, gz)](openStage(props, workers, gx, gz));
    spots++;
    return 'built';
  }

  function* places({ city, at }: DressFrame, reach: number): Generator<DressPlace> {
    const first = (middle: number) => Math.max(GATHERING, Math.ceil((middle - reach) / GATHERING) * GATHERING);
    for (let gz = first(at.z); gz <= Math.min(at.z + reach, city.height); gz += GATHERING)
      for (let gx = first(at.x); gx <= Math.min(at.x + reach, city.width); gx += GATHERING)
        yield { key: `${gx} ${gz}`, x: gx + 0.5, z: gz + 0.5, build: (ground) => build(ground, gx, gz) };
  }

  const kind = scenery.add(RANGE, places);

  return {
    update({ dt, now, crowd, pets }) {
      for (const { workers } of kind.near) driveWorkers(workers, dt, now / 1000, crowd, pets);
    },
    stats: () => ({ spots, near: kind.near.length }),
    dispose() {},
  };
}
