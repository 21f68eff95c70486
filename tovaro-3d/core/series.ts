/** For equal things side by side. */

/** The whole numbers below `n`. */
export const range = (n: number): number[] => Array.from({ length: Math.max(0, Math.floor(n)) }, (_, i) => i);

/** Left and right, or front and back. */
export const BOTH = [-1, 1] as const;
