/** What barracks and stables on players' plots have in common: five levels in three looks, and a building site. */

import { clamp } from '../../../core/motion.ts';
import type { Pieces } from '../../../core/pieces.ts';
import { range } from '../../../core/series.ts';
import { type FlagSite, flag } from '../../kit/flag.ts';
import { box, cone, cyl, HOUSE, sph } from '../../kit/prims.ts';
import { GOLD } from '../officials/official.ts';

export interface Annex extends FlagSite {
  /** 1 to 5. */
  level: number;
  /** Half built: no roof, no door, no ornaments. */
  building: boolean;
  /** The colour of its flags; none for who hangs flags of their own. */
  team: number | null;
}

export const LOG = 0x9a6a3a;
export const PLANK = 0x8a5a32;
export const THATCH = 0xc8a860;
export const STONE = 0xb8b0a0;
export const SEAM = 0xa8a090;
export const BLOCK = 0xc8c0b0;
export const DARK = 0x4a2e1a;

export const LYING = [Math.PI / 2, 0, 0] as const;

export const clampLevel = (level: number): number => clamp(Math.round(level), 1, 5);

/** Wood at levels 1 and 2, stone at 3 and 4, a small hall at 5. */
export const lookOf = (level: number): 1 | 2 | 3 => (level < 3 ? 1 : level < 5 ? 2 : 3);

/** A flag in the owner's colours, `s` times as large as usual. */
export function colours(annex: Annex, x: number, z: number, h: number, s = 1): void {
  if (annex.team === null) return;
  const golden = annex.level === 5;
  flag(annex, x, z, h, annex.team, { length: 0.56 * s, pole: golden ? GOLD : DARK });
}

/** The floor between walls that are still low: a solid block with a dark top. */
export const hollow = (p: Pieces, y: number, z: number, w: number, d: number): void =>
  box(p, [0, y, z], [w - 0.3, 0.03, d - 0.3], DARK);

/** A round stone turret under a tiled hat, with a golden ball. */
export function turret(pieces: Pieces, x: number, z: number, d: number, h: number): void {
  const p = pieces.frame([x, 0, z]);
  cyl(p, [0, h / 2, 0], [d, h, d], STONE);
  cyl(p, [0, h - 0.04, 0], [1.14 * d, 0.12, 1.14 * d], SEAM);
  for (const k of range(8)) {
    const a = (k * Math.PI) / 4;
    box(p, [0.47 * d * Math.cos(a), h + 0.12, 0.47 * d * Math.sin(a)], [0.2, 0.22, 0.2], SEAM, -a);
  }
  for (const y of [0.4, 0.72]) box(p, [0, y * h, d / 2 - 0.01], [0.14, 0.32, 0.06], DARK);
  cone(p, [0, h + 0.62, 0], [1.2 * d, 0.8, 1.2 * d], HOUSE.tile);
  sph(p, [0, h + 1.04, 0], [0.16, 0.16, 0.16], GOLD);
}
