/** Level 1: a teak house on stilts under a shingle roof, with a porch and a few steps. */

import type { Pieces } from '../../../core/pieces.ts';
import { box, bush, cyl, HOUSE, railing, railingZ, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import type { House } from './house.ts';

function bananaPlant(p: Pieces, x: number, z: number): void {
  cyl(p, [x, 0.35, z], [0.08, 0.7, 0.08], 0x7a8a4a);
  // Five steps of 1.25 come to 6.25, nearly a full circle, so the leaves spread evenly. Turning by
  // -a points a leaf's long side away from the stem, since a turn about y runs from +x towards -z.
  for (let i = 0; i < 5; i++) {
    const a = 1.25 * i;
    box(p, [x + 0.22 * Math.cos(a), 0.72, z + 0.22 * Math.sin(a)], [0.42, 0.02, 0.16], HOUSE.leaf, [0, -a, 0.5]);
  }
}

export function teakHouse({ pieces: p, extras, lit }: House): void {
  for (const x of [-1.05, 0, 1.05])
    for (const z of [-1.1, 0.6, 1.2]) cyl(p, [x, 0.3, z], [0.12, 0.6, 0.12], HOUSE.teakDark);
  // Rests on the stilts' tops at 0.6 and ends at 0.68, the height on which the railings stand.
  box(p, [0, 0.64, 0.05], [2.3, 0.08, 2.4], HOUSE.teak);

  box(p, [0, 1.2, -0.5], [2.1, 1.1, 1.3], 0x8a6440);
  for (const y of [0.8, 1.07, 1.34, 1.61]) box(p, [0, y, 0.16], [2.1, 0.025, 0.02], 0x6a4a2c);
  box(p, [-0.45, 1.05, 0.16], [0.46, 0.8, 0.03], HOUSE.teakDark);
  windowBox(p, [0.55, 1.22, 0.16], 0.4, 0.34, HOUSE.teakDark, lit);

  // Starts at -0.05 to leave the left part of the porch open for the steps, which reach from
  // -0.875 to -0.325.
  railing(p, { x: [-0.05, 1.12], y: 0.68, z: 1.23, colour: HOUSE.teak });
  for (const x of [1.12, -1.12]) railingZ(p, { x, z: [0.2, 1.23], y: 0.68, colour: HOUSE.teak });
  steps(p, [-0.6, 1.37], { top: 0.6, n: 3, w: 0.55, colour: HOUSE.teak });
  for (const x of [-1.05, 1.05]) box(p, [x, 1.3, 1.2], [0.08, 1.2, 0.08], HOUSE.teak);
  roofTier(p, [0, 1.7, -0.1], [2.7, 1.05, 2.7], { colour: HOUSE.shingle, trim: HOUSE.teakDark, hang: true });

  // The plants in front give way to a teleport or a yard; the bush at the back stays.
  if (!extras.teleport) bananaPlant(p, 1.55, 1.2);
  if (!extras.yard) bush(p, -1.55, 1.3, 0.8);
  bush(p, 1.6, -1.4, 0.9);
}
