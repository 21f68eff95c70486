import { Vector3 } from 'three';
import { expect, it } from 'vitest';
import { Place } from '../kit/place.ts';
import { drawFurniture } from './placed.ts';
import { drawYardItem } from './yard-items.ts';

/** Servers that name no size reckon with these footprints. */
it.each([
  ['wood_table', 1.1, 0.8],
  ['ancient_chair', 0.5, 0.505],
  ['wood_cabinet', 1, 0.58],
  ['sofa', 1.74, 0.725],
  ['glass_lamp', 0.4, 0.4],
  ['chandelier', 0.896, 0.896],
  ['shell_chime', 0.64, 0.04],
  ['flower_pot', 0.5, 0.5],
  ['bouquet', 0.3, 0.29],
  ['gold_necklace', 0.38, 0.08],
  ['crystal_ornament', 0.5, 0.5],
  ['copper_pot', 0.6, 0.5],
  ['hardwood_bed', 2.08, 1.3],
  ['thai_shrine', 1.7, 0.72],
  ['never heard of', 0.6, 0.6],
])('draws %s on a footprint of %f by %f m', (itemId, w, d) => {
  const place = new Place();
  drawFurniture(place, itemId, 3);
  const size = place.bounds.getSize(new Vector3());
  expect(
    [size.x - w, size.z - d].map(Math.abs).every((off) => off < 0.06),
    `${size.x} x ${size.z}`,
  ).toBe(true);
});

it('knows outdoor pieces with and without their prefixes, and no others', () => {
  const draws = (itemId: string) => {
    const place = new Place();
    return drawYardItem(place, itemId, true) && !place.bounds.isEmpty();
  };
  const places = ['sala', 'spirit_house', 'clothesline', 'garden', 'field', 'orchard', 'lily_pond', 'stone_path'];
  const things = ['swing', 'bench', 'pet_bed', 'lamp', 'flower_stand', 'flower_bed', 'fruit_tree'];
  for (const name of [...places, ...things])
    for (const itemId of [name, `yard_${name}`, `furniture_yard_${name}`]) expect(draws(itemId), itemId).toBe(true);
  for (const itemId of ['furniture_yard_', 'constructor', 'wood_table']) expect(draws(itemId), itemId).toBe(false);
});
