/** The gear of plain troops. Each piece is built around its own origin, for a soldier twice as large. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH } from '../../../core/series.ts';
import { cone, ring } from '../../../core/shapes.ts';
import { WAR, type WarKit } from '../model-kit.ts';
import { METAL, ofLevel, RATTAN, STEEL } from './plain-parts.ts';
import { blade, dome } from './shapes.ts';

type Gear = (p: Pieces, kit: WarKit, level: number) => void;

export const sword: Gear = (p, { geo }, level) => {
  const metal = ofLevel(METAL, level);
  p.place(blade(), STEEL, [0, 0.18, 0], [1, 1, 1.33]);
  p.place(geo.box, metal, [0.02, 0.17, 0], [0.24, 0.04, 0.06]);
  p.place(geo.cyl, WAR.red, [0.02, 0.06, 0], [0.05, 0.2, 0.05]);
  p.place(geo.sph, metal, [0.02, -0.05, 0], 0.07);
};

export const spear: Gear = (p, { geo }, level) => {
  p.place(geo.cyl, WAR.teak, [0, 0, 0], [0.04, 1.8, 0.04]);
  p.place(cone(4), STEEL, [0, 1.02, 0], [0.12, 0.3, 0.04]);
  p.place(geo.sph, WAR.red, [0, 0.84, 0], 0.1);
  if (level > 1) p.place(geo.cyl, ofLevel(METAL, level), [0, 0.88, 0], [0.06, 0.05, 0.06]);
};

/** It bulges to −x. */
export const bow: Gear = (p, { geo }, level) => {
  const arc = ring(0.035 / 1.1, 16, 5, 0.9 * Math.PI);
  p.place(arc, level === 3 ? ofLevel(METAL, 3) : WAR.teakDark, [0, 0, 0], [1.1, 0.55, 1.1], [0, 0, 0.55 * Math.PI]);
  p.place(geo.cyl6, 0xe8e0d0, [-0.04, 0, 0], [0.008, 1.08, 0.008]);
  p.place(geo.cyl, WAR.red, [-0.27, 0, 0], [0.06, 0.18, 0.06]);
};

/** It faces +z. */
export const shield: Gear = (p, { geo }, level) => {
  const metal = ofLevel(METAL, level);
  const plain = level === 1;
  p.place(geo.wheel, plain ? RATTAN : metal, [0, 0, 0], [0.75, 0.06, 0.75], [Math.PI / 2, 0, 0]);
  for (const radius of plain ? [0.12, 0.22, 0.32] : [])
    p.place(ring(0.03, 16, 4), 0x8a6a3a, [0, 0, 0.03], [2 * radius, 2 * radius, 0.4]);
  p.place(ring(0.04, 16, 5), plain ? 0x8a6a3a : metal, [0, 0, 0.03], 0.74);
  p.place(geo.sph, level === 3 ? WAR.red : metal, [0, 0, 0.05], [0.18, 0.18, 0.1]);
};

/** It stands on its rim. */
export const helmet: Gear = (p, { geo }, level) => {
  const metal = ofLevel(METAL, level);
  const plain = level === 1;
  p.place(dome(10, 6), plain ? 0xb08a4a : metal, [0, 0, 0], [0.62, 0.5, 0.62]);
  p.place(ring(0.05, 14, 5), plain ? 0x6a4a2a : metal, [0, 0, 0], 0.62, [Math.PI / 2, 0, 0]);
  if (plain) p.place(geo.cone, 0xb08a4a, [0, 0.28, 0], [0.5, 0.25, 0.5]);
  for (let i = 0; i < (plain ? 0 : level); i++)
    p.place(geo.cone, metal, [0, 0.28 + 0.16 * i, 0], [0.26 - 0.06 * i, 0.3, 0.26 - 0.06 * i]);
  for (const side of level === 3 ? BOTH : [])
    p.place(geo.cone, metal, [0.3 * side, 0.12, 0], [0.06, 0.24, 0.06], [0, 0, -0.6 * side]);
};
