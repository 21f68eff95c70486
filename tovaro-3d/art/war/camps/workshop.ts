/*
 * Writes an open shed into the pieces of a camp site, then fills it: a bench with tools, a
 * half-built engine on a frame of its own, a pile of logs and a coil of rope. What stands inside
 * counts from the floor's top at 0.1, so a thicker floor would swallow its feet.
 */
import { BOTH, range } from '../../../core/series.ts';
import { ring } from '../../../core/shapes.ts';
import { add, box, cyl, cyl12, HOUSE, lantern } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import type { CampSite } from './camp.ts';
import { plaque, teamFlag } from './props.ts';

/**
 * Turns a cylinder, which stands along y, to lie along x.
 */
const LYING = [0, 0, Math.PI / 2] as const;

/** An open shed where engines are built. */
export function workshop({ p, look }: CampSite): void {
  box(p, [0, 0.05, 0], [4.3, 0.1, 3.1], HOUSE.stoneDark);
  // Five posts: the middle one in front is left out to keep the way in open, and the beam below
  // spans the gap.
  for (const x of [-1.9, 0, 1.9])
    for (const z of BOTH) if (x !== 0 || z < 0) cyl(p, [x, 1.25, 1.3 * z], [0.18, 2.4, 0.18], HOUSE.teak);
  box(p, [0, 2.4, 1.3], [4.1, 0.14, 0.16], HOUSE.teak);
  roofTier(p, [0, 2.42, 0], [4.9, 1.35, 3.6], { colour: HOUSE.tile, trim: HOUSE.gold, hang: true, chofa: true });

  for (const x of BOTH)
    for (const z of BOTH) box(p, [0.7 * x - 1, 0.35, 0.32 * z - 0.6], [0.08, 0.5, 0.08], HOUSE.teakDark);
  box(p, [-1, 0.64, -0.6], [1.6, 0.1, 0.8], HOUSE.teakLight);
  box(p, [-1.3, 0.73, -0.6], [0.5, 0.08, 0.08], HOUSE.iron, [0, 0.4, 0]);
  cyl(p, [-0.7, 0.73, -0.5], [0.05, 0.5, 0.05], HOUSE.teak, [Math.PI / 2, 0, 0.8]);

  const cart = p.frame([1, 0.1, 0.1]);
  for (const s of BOTH) box(cart, [0.4 * s, 0.35, 0], [0.12, 0.12, 1.8], HOUSE.teakLight);
  for (const s of BOTH) box(cart, [0, 0.35, 0.7 * s], [0.9, 0.1, 0.12], HOUSE.teakLight);
  for (const s of BOTH) box(cart, [0.4 * s, 0.9, 0.1], [0.1, 1.1, 0.1], HOUSE.teakLight, [0.25 * s, 0, 0]);
  // Only this side has its wheels yet. They touch the floor, as their centre is as high as their
  // radius of 0.31.
  for (const z of BOTH) wheel(cart, [-0.53, 0.31, 0.6 * z]);
  // Stones carry the side without wheels: they end at 0.285, just under the frame's beam at 0.29.
  for (const z of BOTH) box(cart, [0.4, 0.14, 0.6 * z], [0.16, 0.29, 0.16], HOUSE.stone);

  for (const i of range(5)) {
    const above = i > 2;
    // Three logs lie below, at 0.54, 0.87 and 1.2. The two above, at 0.7 and 1.03, rest in the
    // hollows between them.
    const z = above ? 0.7 + 0.33 * (i - 3) : 0.54 + 0.33 * i;
    cyl(p, [-1.25, above ? 0.54 : 0.26, z], [0.32, 1.4, 0.32], HOUSE.wood, LYING);
  }
  for (const i of range(3))
    add(p, ring(0.14, 12, 5), [1.85, 0.15 + 0.06 * i, 1], [0.44, 0.44, 0.44], 0xc8a868, [Math.PI / 2, 0, 0]);
  lantern(p.frame([0, 2.05, 1.3], 0, 1.5), [0, 0, 0]);
  plaque(p, [0, 2.85, 1.86], look, 0.6);
  teamFlag(p, [2.75, 0, 1.9], 3.2, look);
}

/**
 * Three discs on one axle. The smaller a disc, the thicker it is, so that rim, face and hub show
 * from both sides.
 */
function wheel(p: CampSite['p'], [x, y, z]: readonly [number, number, number]): void {
  cyl12(p, [x, y, z], [0.62, 0.08, 0.62], HOUSE.teakDark, LYING);
  cyl12(p, [x, y, z], [0.5, 0.1, 0.5], HOUSE.wood, LYING);
  cyl(p, [x, y, z], [0.14, 0.16, 0.14], HOUSE.iron, LYING);
}
