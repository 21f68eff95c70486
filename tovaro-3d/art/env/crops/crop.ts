/** What grows on a field, and how far it is. */

import { clamp } from '../../../core/motion.ts';
import { finite, type Outside, text } from '../../../core/outside.ts';

export type CropKind =
  | 'lotus'
  | 'rice'
  | 'wheat'
  | 'chili'
  | 'corn'
  | 'cane'
  | 'cassava'
  | 'cotton'
  | 'jasmine'
  | 'flower'
  | 'pine'
  | 'grass'
  | 'veg';

export type Stage = 'sprout' | 'growing' | 'ripe';

/** The first that holds decides: a word in the seed's id, or the ground. */
const RULES: readonly (readonly [kind: CropKind, word: string, ground?: string])[] = [
  ['lotus', 'lotus', 'pond'],
  ['rice', 'rice'],
  ['wheat', 'wheat'],
  ['chili', 'chili'],
  ['corn', 'corn'],
  ['cane', 'cane'],
  ['cassava', 'cassava'],
  ['cotton', 'cotton'],
  ['jasmine', 'jasmine'],
  ['flower', 'flower', 'flowerbed'],
  ['pine', 'pineapple'],
  ['grass', 'lemongrass'],
];

export function cropKind(seedId: unknown, ground: unknown): CropKind {
  const seed = text(seedId).toLowerCase();
  const rule = RULES.find(([, word, own]) => seed.includes(word) || (own !== undefined && ground === own));
  return rule?.[0] ?? (ground === 'paddy' ? 'rice' : 'veg');
}

/** The stage, and the share of its whole growth. */
export function cropStage({ stage, growth }: Outside): [Stage, number] {
  const p = clamp(finite(growth, 0.5), 0, 1);
  if (stage === 'ripe' || stage === 'fruiting' || p === 1) return ['ripe', 1];
  return [stage === 'sprout' || (!stage && p < 0.15) ? 'sprout' : 'growing', p];
}
