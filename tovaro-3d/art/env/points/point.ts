/** A place in the wild as one model: what is worked there, and how well it is defended. */

import { Box3, type Group } from 'three';
import { facetMaterial, Pieces } from '../../../core/pieces.ts';
import type { Quality } from '../../../core/quality.ts';
import { MinStd } from '../../../core/random.ts';
import { townJoins, townMaterial } from '../../kit/night-glow.ts';
import { crystalWorks, ironMine, quarry } from './diggings.ts';
import { fruitFarm, riceFarm } from './farms.ts';
import { fishingPost } from './fishing.ts';
import { lumberYard } from './lumber.ts';
import { defend } from './works.ts';
import { enclose, type FlagSpot, flagPole, ground, type PointKind, radiusOf, type Work, type Yard } from './yard.ts';

const WORKS: Readonly<Record<PointKind, (yard: Yard) => Work>> = {
  mine: quarry,
  cave: ironMine,
  crystal: crystalWorks,
  lumber: lumberYard,
  farm: riceFarm,
  orchard: fruitFarm,
  fishing: fishingPost,
};

/** Everything plain is drawn at once. */
const joins = new Map([...townJoins, [facetMaterial, { into: townMaterial }]]);

export interface PointModel {
  group: Group;
  flags: readonly FlagSpot[];
  /** From its middle to the edge of its ground. */
  reach: number;
  top: number;
}

/** `band` is 1 to 4, `step` 0 to 4. It stands around its origin, and one goes in from +z. */
export function* pointModel(
  kind: PointKind,
  band: number,
  step: number,
  quality: Quality,
): Generator<void, PointModel> {
  const pieces = Pieces.joining(joins);
  const yard: Yard = {
    pieces,
    anim: [],
    quality,
    low: quality === 'low',
    kind,
    band,
    step,
    radius: radiusOf(band, step),
    flags: [],
    dice: new MinStd(11 + 37 * band + 5 * step),
  };
  const { radius: r } = yard;
  ground(yard);
  yield;
  yield* enclose(yard);
  yield;
  yield* defend(yard);
  yield;
  yield* WORKS[kind](yard);
  // The strongest fly more of them, high over the roofs.
  if (band === 4 && step > 1) flagPole(yard, 0.05 * r, -0.86 * r, 6.6, 1.4);
  if (band === 4 && step > 3) flagPole(yard, -0.84 * r, 0.1 * r, 5.4, 1.26);
  yield;
  const group = yield* pieces.assemble();
  return { group, flags: yard.flags, reach: r + 0.8, top: new Box3().setFromObject(group).max.y };
}
