/** Where one looks in a town that the own pet has left: where it was last, at the port, at home, in the middle. */

import type { Spot } from '../../../core/motion.ts';
import { parsePoint, record } from '../../../core/outside.ts';
import type { OwnerRecord } from '../../../records.ts';
import type { CityContext } from '../context.ts';
import { middleOf } from './free-view.ts';

export function placeWithoutPet({ data, opts }: CityContext): Spot {
  const { city, me } = data;
  const key = me?.pet?.key;
  const port = city.officials.find(({ kind }) => kind === 'dock');
  const home = city.plots.find(
    ({ mine, owner }) => mine === true || (key !== undefined && record<OwnerRecord>(owner).key === key),
  );
  const place = port ?? home;
  const at = opts.ashore ?? parsePoint(place?.door);
  if (at) return { x: at.x + 0.5, z: at.y + 0.5 };
  return place ? { x: place.x + place.w / 2, z: place.y + place.h / 2 } : middleOf(city);
}
