/** The soldiers' shapes by kind, detail, look level and team colour. */

import type { BufferGeometry } from 'three';
import { finish } from '../../../core/frame.ts';
import { Kept } from '../../../core/kept.ts';
import { shapeElephant } from './elephant.ts';
import { archerGeo, engineerGeo, infantryGeo } from './foot.ts';
import { horseGeo } from './horse.ts';
import type { SoldierKind } from './kinds.ts';
import type { Shaping } from './recipe.ts';
import { recruitGeo } from './recruit.ts';

type Make = (lod: number, lv: number, team: number) => Shaping;

const SHAPES: Readonly<Record<SoldierKind, Make>> = {
  infantry: infantryGeo,
  archer: archerGeo,
  cavalry_horse: horseGeo,
  cavalry_elephant: shapeElephant,
  engineer: engineerGeo,
  recruit: (lod, _, team) => recruitGeo(lod, team),
};

/** Teams' colours come from the host, so their number has no end. */
const made = new Kept<BufferGeometry>(160);

const keyOf = (...parts: readonly unknown[]) => parts.join(':');

/** Everybody gets the same object: whoever changes one copies it first. */
export function troopShape(kind: SoldierKind, lod: number, lv: number, team: number): BufferGeometry {
  return made.get(keyOf(kind, lod, lv, team), () => finish(SHAPES[kind](lod, lv, team)));
}

/** Makes one in small portions, so that `troopShape` has it at hand. */
export function* prepareTroop(kind: SoldierKind, lod: number, lv: number, team: number): Generator<void, void> {
  const key = keyOf(kind, lod, lv, team);
  if (made.has(key)) return;
  const geometry = yield* SHAPES[kind](lod, lv, team);
  made.get(key, () => geometry);
}
