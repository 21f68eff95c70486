/** What an elephant carries on its back: a blanket, a frame with rails, and a basket on either side. */

import { box } from '../../../core/shapes.ts';
import { WHITE } from '../troops/recipe.ts';
import { patch, rod } from '../troops/shapes.ts';
import type { CartBuilder } from './kit.ts';

export function pack(b: CartBuilder): void {
  const blanket = b.hi ? patch(14, 2, 0, 0.32) : patch(6, 1, 0, 0.32);
  b.add(blanket, 'capar', WHITE, [0, 1.12, -0.05], [1.4, 1.3, 1.5]);
  b.add(box(), 'wood', WHITE, [0, 1.74, -0.05], [0.8, 0.08, 1], undefined, 0, 2);
  b.pair(box(), 'wood', WHITE, [0.42, 1.86, -0.05], [0.06, 0.2, 1]);
  if (!b.hi) return;
  b.pair(rod(8, 0.5, 0.44), 'rattan', WHITE, [0.72, 1.35, -0.05], [0.34, 0.5, 0.34], undefined, 2);
  b.add(rod(12, 0.5, 0.5, true), 'rope', WHITE, [0, 1.1, -0.05], [1.38, 0.08, 1.2], [Math.PI / 2, 0, 0]);
}
