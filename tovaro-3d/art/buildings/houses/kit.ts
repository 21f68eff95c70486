/** Players' houses, from the teak house on stilts to the manor. */

import { clamp } from '../../../core/motion.ts';
import { setNightGlow } from '../../kit/night-glow.ts';
import type { HouseKit } from '../api.ts';
import { celebrate } from './celebrate.ts';
import { houseExtras } from './extras.ts';
import type { House } from './house.ts';
import { manor } from './manor.ts';
import { scaffold } from './scaffold.ts';
import { stoneHouse } from './stone-house.ts';
import { teakHouse } from './teak-house.ts';
import { whiteHouse } from './white-house.ts';

const LEVELS: readonly ((house: House) => void)[] = [() => {}, teakHouse, stoneHouse, whiteHouse, manor];

/** From this seed on somebody is at home after dark. */
const LIT_FROM = 0.28;

export function createHouseKit(): HouseKit {
  return {
    house(site, level, extras = {}, label, seed = 0.5) {
      const grown = clamp(Math.round(level), 0, LEVELS.length - 1);
      if (!(grown > 0)) return;
      const house = { ...site, extras, lit: seed >= LIT_FROM };
      LEVELS[grown]!(house);
      houseExtras(house, grown, label);
    },
    construction: scaffold,
    celebrate,
    setNight: setNightGlow,
    // Every material is the page's, like those of the next town that opens.
    dispose() {},
  };
}
