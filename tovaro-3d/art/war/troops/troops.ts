/** The soldiers' shapes by kind, detail, look level and team colour. */

import type { BufferGeometry } from 'three';
import { Kept } from '../../../core/kept.ts';
import { lookup } from '../../../core/outside.ts';
import { elephantGeo } from './elephant.ts';
import { archerGeo, engineerGeo, infantryGeo } from './foot.ts';
import { horseGeo } from './horse.ts';
import { recruitGeo } from './recruit.ts';

type Make = (lod: number, lv: number, team: number) => BufferGeometry;

export const GEO: Readonly<Record<string, Make>> = {
  infantry: infantryGeo,
  archer: archerGeo,
  cavalry_horse: horseGeo,
  cavalry_elephant: elephantGeo,
  engineer: engineerGeo,
  recruit: (lod, _, team) => recruitGeo(lod, team),
};

/** Teams' colours come from the host, so their number has no end. */
const made = new Kept<BufferGeometry>(160);

/** Everybody gets the same object: whoever changes one copies it first. */
export function troop2Geo(kind: string, lod: number, lv: number, team: number): BufferGeometry {
  return made.get([kind, lod, lv, team].join(':'), () => {
    const make = lookup(GEO, kind, undefined);
    if (!make) throw new Error(`There is no troop "${kind}".`);
    return make(lod, lv, team);
  });
}
