/** The player's own homes, with what stands in them. */

import type { Stage } from './situations.ts';

export interface Piece {
  id: string;
  itemId: string;
  x: number;
  z: number;
  rot: number;
}

type Spot = readonly [itemId: string, x: number, z: number, rot?: number];

/** What stands in the sample homes, by house level. */
const ROOMS: readonly (readonly Spot[])[] = [
  [
    ['wood_table', 0.25, -0.25],
    ['wood_chair', 0.25, 0.5, 180],
    ['flower_pot', 2.25, 0.5],
    ['copper_lamp', -0.25, -1.75],
  ],
  [
    ['hardwood_table', 0, 0],
    ['hardwood_chair', -1, 0, 90],
    ['hardwood_chair', 1, 0, 270],
    ['wood_cabinet', 0.5, -2],
    ['glass_lamp', -0.75, -2],
    ['furniture_leather_cushion', 2.5, 0.5, 270],
    ['flower_pot', -3, -0.25],
  ],
  [
    ['wood_table', 0.5, -0.25],
    ['wood_chair', 0.5, 0.5, 180],
    ['wood_chair', 0.5, -1, 0],
    ['sofa', -2.25, 0.5, 90],
    ['glass_lamp', -2.5, -0.75],
    ['furniture_rosewood_cabinet', 1.5, -2.5],
    ['crystal_ornament', 3.75, -0.25],
    ['flower_pot', -1.75, 2.5],
    ['bouquet', 2.25, -2.5],
  ],
  [
    ['furniture_mithril_lamp', -2.5, -3],
    ['furniture_rosewood_cabinet', 2.25, -3],
    ['ancient_table', 2, -1.25],
    ['ancient_chair', 2, -2, 0],
    ['ancient_chair', 2, -0.5, 180],
    ['crystal_ornament', 4.5, -1.25],
    ['jewelry_stand', 1.25, -3],
    ['flower_pot', -2.25, 2.75],
    ['bouquet', -4.5, -1.25],
    ['glass_lamp', 1.75, 1.75],
    ['flower_pot', 2.25, 2.75],
  ],
];
const YARDS: readonly (readonly Spot[])[] = [
  [
    ['furniture_yard_bench', -1.75, -0.5],
    ['furniture_yard_flower_bed', 1.75, 0.25],
  ],
  [
    ['furniture_yard_swing', -2.25, -0.25],
    ['furniture_yard_lily_pond', 2, 0.25],
    ['furniture_yard_lamp', 1, -1],
  ],
  [
    ['furniture_yard_sala', -2.75, -0.25],
    ['furniture_yard_pet_bed', 1.5, -1],
    ['furniture_yard_fruit_tree', 3.25, -0.75],
    ['yard_field', 2.5, 0.75],
  ],
  [
    ['furniture_yard_sala', -3.5, -0.5],
    ['furniture_yard_lily_pond', 2.25, 0.25],
    ['furniture_yard_spirit_house', 4.25, 1.25, 315],
    ['furniture_yard_fruit_tree', 4, -1],
    ['furniture_yard_bench', -1.5, -1.25],
    ['furniture_yard_lamp', -1, 1.25],
    ['furniture_yard_lamp', 1, 1.25],
  ],
];

const placed = (spots: readonly Spot[], prefix: string): Piece[] =>
  spots.map(([itemId, x, z, rot = 0], i) => ({ id: `${prefix}-${i}`, itemId, x, z, rot }));

/** Goes into the own home of a level, with its sample furniture. */
export function openHome({ host }: Stage, level: number): { house: Piece[]; yard: Piece[] } {
  const house = placed(ROOMS[level - 1]!, 'house');
  const yard = placed(YARDS[level - 1]!, 'yard');
  host.call('room', { kind: 'house', id: 'own-home', level, furniture: house, yard: { items: yard } });
  return { house, yard };
}

const MANY = ['wood_chair', 'flower_pot', 'glass_lamp', 'bouquet', 'wood_table', 'jewelry_stand', 'copper_pot', 'sofa'];

/** A manor with forty pieces in house and yard: as much as anybody may own. */
export function openFullHome({ host }: Stage): void {
  const spots = Array.from({ length: 28 }, (_, i): Spot => {
    const [row, column] = [Math.floor(i / 7), i % 7];
    return [MANY[i % MANY.length]!, 1.25 * (column - 3), 1.4 * (row - 1.5), 45 * i];
  });
  const outside = [...YARDS[3]!, ...YARDS[2]!.slice(1), ...YARDS[1]!.slice(0, 2)];
  const yard = { items: placed(outside, 'yard') };
  host.call('room', { kind: 'house', id: 'own-home', level: 4, furniture: placed(spots, 'house'), yard });
}
