import { expect, test } from 'vitest';
import { arrange } from './visit-furniture.ts';

const size = { W: 10, D: 7, H: 4 };
const places = (furniture: unknown[], level = 1) =>
  arrange(furniture, level, size).map(({ itemId, spot: [x, z] }) => `${itemId} ${x} ${z}`);

test('every piece of a home gets a place of its own', () => {
  expect(places([], 4)).toEqual([
    'wood_bed -3.7 -2.4',
    'wood_table 3.5 -2.6',
    'wood_chair -1.6 0.3',
    'cabinet 4.55 -2.85',
    'flower_pot 1.9 0.5',
    'sofa -0.9 -2.7',
    'glass_lamp -2.5 -3.05',
    'thai_shrine 4.55 -0.6',
  ]);
  const mixed = [
    { itemId: 'bed_with_lamp', roomSlot: 2, rotation: 90 },
    'furniture_mithril_lamp',
    'furniture_leather_cushion',
    'constructor',
    'copper_pot',
  ];
  expect(places(mixed)).toEqual([
    'bed_with_lamp -3.7 -2.4',
    'furniture_mithril_lamp 4.55 -2.85',
    'furniture_leather_cushion 3.5 -2.6',
    'copper_pot -1.6 0.3',
  ]);
  expect(places(Array(60).fill('wood_bed'))).toHaveLength(5);
  // What belongs into the yard, and what only its owner sees.
  expect(places(['furniture_yard_lamp', 'bouquet'])).toEqual([]);
});

test('what stands keeps its place when the owner changes something', () => {
  const before = arrange(['wood_bed', 'wood_chair', 'sofa'], 1, size);
  const after = arrange(['wood_table', 'sofa', 'wood_chair', 'wood_chair'], 1, size, before);
  expect(after.map(({ itemId, slot }) => `${itemId} ${slot}`)).toEqual([
    'wood_table floor 0',
    'sofa floor 2',
    'wood_chair floor 1',
    'wood_chair floor 3',
  ]);
});
