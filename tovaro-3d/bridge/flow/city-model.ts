/** Changes to the city at hand that do not come from its summary or its chunks. */

import { restamped } from '../../model/chunks.ts';
import type { CityModel } from '../../model/types.ts';
import type { BridgeState } from '../state.ts';

export function refreshCity(s: BridgeState, city: CityModel): void {
  if (city === s.town.city) return;
  s.town.city = city;
  s.live.world?.setCity(city);
}

/** The city with the legion bases at hand, when they are its own. */
export function withBases(s: BridgeState, city: CityModel): CityModel {
  const held = s.town.bases;
  return held && (!held.iso || held.iso === city.iso3) ? { ...city, legionBases: held.bases } : city;
}

/** A change that every chunk may show: all are built again, if there is one. */
export function changeCity(s: BridgeState, changed: CityModel): void {
  const { city } = s.town;
  if (city) refreshCity(s, restamped(city, changed));
}
