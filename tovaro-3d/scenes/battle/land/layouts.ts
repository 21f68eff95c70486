/** The shapes in which squads line up: places in a squad's own frame, x across and z ahead. */

import type { Spot } from '../../../core/motion.ts';

/** "wedge", "wide" or a square. `gx` and `gz` are the distances between soldiers, `front` is the first row. */
export function slots(n: number, layout: string, gx: number, gz: number, front: number): Spot[] {
  if (layout === 'wedge') return wedge(n, gx, gz, front);
  if (layout === 'wide') return wide(n, gx, gz, front);
  const per = Math.max(2, Math.ceil(Math.sqrt(n)));
  return Array.from({ length: n }, (_, i) => ({
    x: ((i % per) - (per - 1) / 2) * 0.82 * gx,
    z: front - 0.82 * Math.floor(i / per) * gz,
  }));
}

function wedge(n: number, gx: number, gz: number, front: number): Spot[] {
  const spots: Spot[] = [];
  for (let row = 0; spots.length < n; row++)
    for (let j = 0; j <= row && spots.length < n; j++)
      spots.push({ x: (j - row / 2) * 1.05 * gx, z: front - 0.95 * row * gz });
  return spots;
}

/** Two rows that bend back towards their ends. */
function wide(n: number, gx: number, gz: number, front: number): Spot[] {
  const per = Math.ceil(n / 2);
  return Array.from({ length: n }, (_, i) => {
    const row = Math.floor(i / per);
    const count = row === 0 ? per : n - per;
    const x = ((i % per) - (count - 1) / 2) * 1.35 * gx + 0.6 * row * gx;
    return { x, z: front - 0.9 * row * gz - (Math.abs(x) / (0.7 * per * gx)) ** 2 * 0.9 * gz };
  });
}
