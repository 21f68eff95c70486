/**
 * The kinds of ground. The number is the pattern's cell in the painted atlas, and what the ground's vertices
 * carry in `aKind`.
 */
export const GK = {
  none: 0,
  brick: 1,
  grass: 2,
  farm: 3,
  water: 4,
  forest: 5,
  rock: 6,
  sand: 7,
  flag: 8,
  dirt: 9,
  mud: 10,
  market: 11,
  pier: 12,
  cobble: 13,
  yard: 14,
  lawn: 15,
} as const;
