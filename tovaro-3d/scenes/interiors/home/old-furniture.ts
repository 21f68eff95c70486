/** The furniture of homes whose list names things but no places: they stand where there is room. */

import { cabinet } from '../../../art/furniture/chests.ts';
import { drawFurniture } from '../../../art/furniture/placed.ts';
import { chair } from '../../../art/furniture/seats.ts';
import { C, type Place } from '../../../art/kit/place.ts';
import type { House } from './built-in.ts';

export function oldFurniture(place: Place, { level, has, W, D, H }: House): void {
  const spots = [
    [0.2, 0.6],
    [1.4, 0.4],
    [-0.9, 0.9],
    [W / 2 - 0.8, 0.3],
    [-W / 2 + 2.2, -D / 2 + 0.5],
  ] as const;
  let used = 0;
  const next = (): Place => {
    const [x, z] = spots[used++ % spots.length]!;
    return place.at([x, 0, z]);
  };
  const always = level === 2 || level === 3;
  if (always || has('table')) drawFurniture(next(), has('ancient_table') ? 'ancient_table' : 'table', H);
  if (always || has('chair')) chair(next(), C.teak, C.teakDark);
  if (level < 4 && has('cabinet')) cabinet(place.at([W / 2 - 0.45, 0, -0.3], [0, -Math.PI / 2, 0]), C.teakDark, C.teak);
  for (const id of ['sofa', 'copper_lamp', 'glass_lamp', 'flower_pot']) if (has(id)) drawFurniture(next(), id, H);
  if (has('shell_chime')) drawFurniture(place.at([0, 0, D / 2 - 0.6]), 'shell_chime', H);
  if (has('jewelry_stand')) drawFurniture(next(), 'jewelry', H);
}
