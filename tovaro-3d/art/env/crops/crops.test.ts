import type { Mesh } from 'three';
import { expect, test } from 'vitest';
import type { Field } from '../../../model/types.ts';
import { sampleCity, sampleSite } from '../sample-site.ts';
import { cropKind, cropStage } from './crop.ts';
import { plantField } from './field.ts';

test('the seed tells the crop, or else the ground', () => {
  const kinds = [
    ['rice_flower_seed', 'garden'],
    ['Sugarcane_Seed', 'field'],
    ['rice_seed', 'pond'],
    ['pineapple_seed', 'field'],
    ['lemongrass_seed', 'garden'],
    ['marigold', 'flowerbed'],
    ['cabbage_seed', 'paddy'],
    [undefined, 'constructor'],
  ].map(([seed, ground]) => cropKind(seed, ground));
  expect(kinds).toEqual(['rice', 'cane', 'lotus', 'pine', 'grass', 'flower', 'rice', 'veg']);
});

test('a crop is as far as its stage says, or else its growth', () => {
  const crops = [
    { growth: 0.1 },
    { growth: 0.1, stage: 'growing' },
    { growth: 1.5, stage: 'sprout' },
    { growth: 0.2, stage: 'fruiting' },
    { growth: 'much' },
    { growth: 0.9, stage: 'sprout' },
  ];
  expect(crops.map(cropStage)).toEqual([
    ['sprout', 0.1],
    ['growing', 0.1],
    ['ripe', 1],
    ['ripe', 1],
    ['growing', 0.5],
    ['sprout', 0.9],
  ]);
});

/** Triangles of a field, and how far its plants reach. */
function planted(more: Partial<Field>, quality: 'low' | 'high' = 'high') {
  const site = sampleSite(sampleCity(32, []), 0, 0, quality);
  const crop = { seedId: 'rice', stage: 'ripe' };
  plantField(site, { id: '', x: 4, y: 4, w: 3, h: 3, ground: 'paddy', crop, ...more });
  const [mesh] = site.pieces.build().children as Mesh[];
  mesh?.geometry.computeBoundingBox();
  return { triangles: (mesh?.geometry.index?.count ?? 0) / 3, box: mesh?.geometry.boundingBox };
}

test('a field is planted from edge to edge, thinner on weak devices, and never without end', () => {
  expect(planted({ crop: null }).triangles).toBe(0);
  const plant = planted({ w: 1, h: 0.1 }).triangles;
  const field = planted({});
  expect([field.triangles, planted({}, 'low').triangles]).toEqual([25 * plant, 9 * plant]);
  expect(field.box!.min.x).toBeGreaterThan(3.9);
  expect(field.box!.max.z).toBeLessThan(7.1);
  expect(planted({ w: 64, h: 64 }).triangles).toBeLessThan(1000 * plant);
});
