/** The three quality tiers and their order. */

export type Quality = 'low' | 'medium' | 'high';

export const RANK: Readonly<Record<Quality, number>> = { low: 0, medium: 1, high: 2 };

export function stepDown(tier: Quality): Quality {
  return tier === 'high' ? 'medium' : 'low';
}

export function stepUp(tier: Quality): Quality {
  return tier === 'low' ? 'medium' : 'high';
}
