/** What grows on a field, and how far it is. */

import { clamp } from '../../../core/motion.ts';
import { finite, text } from '../../../core/outside.ts';
import type { FieldCrop } from '../../../model/types.ts';

export type Stage = 'sprout' | 'growing' | 'ripe';

interface Crop {
  /** In the id of its seed; what no word fits grows as vegetables. */
  word: string | null;
  /** A ground on which nothing else grows. */
  ground?: string;
}

/** The first that fits decides. */
export const CROPS = {
  lotus: { word: 'lotus', ground: 'pond' },
  rice: { word: 'rice' },
  wheat: { word: 'wheat' },
  chili: { word: 'chili' },
  corn: { word: 'corn' },
  cane: { word: 'cane' },
  cassava: { word: 'cassava' },
  cotton: { word: 'cotton' },
  jasmine: { word: 'jasmine' },
  flower: { word: 'flower', ground: 'flowerbed' },
  pine: { word: 'pineapple' },
  grass: { word: 'lemongrass' },
  veg: { word: null },
} satisfies Record<string, Crop>;

export type CropKind = keyof typeof CROPS;

export function cropKind(seedId: unknown, ground: unknown): CropKind {
  const seed = text(seedId).toLowerCase();
  const fits = ([, { word, ground: own }]: [string, Crop]) =>
    (word !== null && seed.includes(word)) || (own !== undefined && ground === own);
  const found = Object.entries<Crop>(CROPS).find(fits);
  return (found?.[0] as CropKind | undefined) ?? (ground === 'paddy' ? 'rice' : 'veg');
}

/** The stage, and the share of its whole growth. */
export function cropStage({ stage, growth }: Partial<FieldCrop>): [Stage, number] {
  const p = clamp(finite(growth, 0.5), 0, 1);
  if (stage === 'ripe' || stage === 'fruiting' || p === 1) return ['ripe', 1];
  return [stage === 'sprout' || (!stage && p < 0.15) ? 'sprout' : 'growing', p];
}
