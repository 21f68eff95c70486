/** Level 2: a stone house with a side wing, red tile roofs and an arched window. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { glass } from '../../kit/glow.ts';
import { arch, box, bush, HOUSE, pot, railing, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { DOOR, type House } from './house.ts';

/** The door's middle, where the steps are too. */
const DOOR_X = -0.1;

/**
 * Each arch springs from the top edge of its box: the frame's from 1 + 0.5 / 2 = 1.25, the pane's
 * from 1 + 0.44 / 2 = 1.22. The pane stands further forward than the frame, or the frame would
 * hide it.
 */
function archedWindow(p: Pieces, lit: boolean): void {
  const x = -1.05;
  box(p, [x, 1, 0.46], [0.46, 0.5, 0.03], HOUSE.teakDark);
  arch(p, [x, 1.25, 0.46], 0.46, 0.03, HOUSE.teakDark);
  box(p, [x, 1, 0.48], [0.38, 0.44, 0.02], glass(lit));
  arch(p, [x, 1.22, 0.48], 0.38, 0.02, glass(lit));
  // The shutters lie 0.33 to either side of x, written out as numbers, so they must move along
  // with it.
  for (const side of [-1.38, -0.72]) box(p, [side, 1, 0.49], [0.18, 0.56, 0.03], DOOR);
  box(p, [x, 0.7, 0.52], [0.6, 0.05, 0.1], HOUSE.stoneDark);
}

export function stoneHouse({ pieces: p, extras, lit }: House): void {
  box(p, [0, 0.07, -0.1], [3.5, 0.14, 2.6], HOUSE.stoneDark);
  box(p, [-0.45, 0.85, -0.45], [2.4, 1.45, 1.8], HOUSE.stone);
  for (const y of [0.35, 0.62, 0.89, 1.16, 1.43]) box(p, [-0.45, y, 0.455], [2.4, 0.02, 0.01], HOUSE.stoneDark);
  box(p, [1.3, 0.75, -0.5], [1.1, 1.25, 1.5], HOUSE.stone);
  archedWindow(p, lit);
  windowBox(p, [1.3, 0.95, 0.26], 0.36, 0.36, HOUSE.teakDark, lit);
  // Window boxes face +z. The half turn makes them look backwards, 0.01 outside the rear wall at
  // -0.45 - 0.9 = -1.35.
  const back = p.frame([-0.45, 0.95, -1.36], Math.PI);
  for (const x of BOTH) windowBox(back, [0.6 * x, 0, 0], 0.36, 0.42, HOUSE.teakDark, lit);
  box(p, [DOOR_X, 0.62, 0.46], [0.5, 0.95, 0.03], DOOR);
  steps(p, [DOOR_X, 0.57], { top: 0.14, n: 1, w: 0.7, colour: HOUSE.stoneDark });

  for (const x of [0.25, 0.85, 1.55]) box(p, [x, 0.68, 0.85], [0.09, 1.1, 0.09], HOUSE.teak);
  railing(p, { x: [0.25, 1.55], y: 0.14, z: 0.85, colour: HOUSE.teak, h: 0.3 });
  // Tipped about x, so that its front edge hangs lower. At the posts' z its underside is near
  // 1.22, and the posts end at 1.23, just inside it.
  box(p, [0.9, 1.3, 0.67], [1.6, 0.06, 0.8], HOUSE.tile, [0.28, 0, 0]);
  // The walls end at 1.575, a little above the roof's foot, which leaves no gap.
  roofTier(p, [-0.45, 1.55, -0.45], [2.8, 0.95, 2.3], { colour: HOUSE.tile, trim: HOUSE.cream });
  // The wing's boards end inside the main block's walls.
  roofTier(p, [1.3, 1.35, -0.45], [1.4, 0.7, 1.7], { colour: HOUSE.tile, trim: HOUSE.cream });

  if (!extras.yard) pot(p, -1.6, 0.9);
  pot(p, -0.15, 0.8);
  if (!extras.teleport) bush(p, 1.6, 1.3, 0.7);
}
