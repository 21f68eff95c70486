/** Changes to the city at hand that do not come from its summary or its chunks. */

import type { CityModel } from '../../model/types.ts';
import type { BridgeState } from '../state.ts';

export function refreshCity(s: BridgeState, city: CityModel): void {
  s.city = city;
  s.live.world?.setCity(city);
}

/** The city with the legion bases at hand, when they are its own. */
export function withBases(s: BridgeState, city: CityModel): CityModel {
  const held = s.lastBases;
  return held && (!held.iso || held.iso === city.iso3) ? { ...city, legionBases: held.bases } : city;
}

/** The city with a new stamp, for a change that every chunk may show: all are built again. */
export function restamped(city: CityModel): CityModel {
  return { ...city, ver: { ...city.ver, '*': Date.now() } };
}
