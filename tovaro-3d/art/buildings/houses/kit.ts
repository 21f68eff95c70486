/** Players' houses, from the teak house on stilts to the manor. */

import { setNightGlow } from '../../kit/night-glow.ts';
import type { HouseKit } from '../api.ts';
import { celebrate } from './celebrate.ts';
import { houseExtras } from './extras.ts';
import { isLit } from './house.ts';
import { houseLevel } from './levels.ts';
import { scaffold } from './scaffold.ts';

export function createHouseKit(): HouseKit {
  return {
    house(site, level, extras = {}, label, seed = 0.5) {
      if (!(Math.round(level) > 0)) return;
      const house = { ...site, extras, lit: isLit(seed) };
      const row = houseLevel(level);
      row.build(house);
      houseExtras(house, row, label);
    },
    construction: (site, level) => scaffold(site, houseLevel(level).site),
    celebrate,
    setNight: setNightGlow,
    // Every material is the page's, like those of the next town that opens.
    dispose() {},
  };
}
