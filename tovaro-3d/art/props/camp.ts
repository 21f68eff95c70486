/** Where people camp. */

import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { BOTH, range } from '../../core/series.ts';
import { disc, solid } from '../../core/shapes.ts';
import { fire } from '../kit/fire.ts';
import type { FlagSite } from '../kit/flag.ts';
import { add, box, cyl, HOUSE } from '../kit/prims.ts';
import { gable } from '../kit/shapes.ts';

/** The cloth hangs over a ridge between two poles, and the way in looks towards +z. */
export function tent(p: Pieces, [w, h, d]: Vec3, cloth = 0xe0d4b4): void {
  add(p, gable(), [0, 0, 0], [w, h, d], cloth);
  add(p, gable(), [0, 0, d / 2], [0.5 * w, 0.76 * h, 0.02], 0x3a2a1a);
  box(p, [0, h, 0], [0.06, 0.06, d + 0.2], HOUSE.teakDark);
  for (const side of BOTH) {
    cyl(p, [0, h / 2, (d / 2 + 0.04) * side], [0.06, h, 0.06], HOUSE.teakDark);
    // Folded back from the way in.
    box(p, [0.17 * w * side, 0.36 * h, d / 2 + 0.02], [0.1, 0.74 * h, 0.03], cloth, [0, 0, 0.32 * side]);
  }
}

/** Stones around ashes, `r` from the middle. */
export function hearth(p: Pieces, r = 0.45): void {
  add(p, disc(8, true), [0, 0.02, 0], [1.9 * r, 1, 1.9 * r], 0x3a3430);
  const n = Math.round(16 * r);
  for (const k of range(n)) {
    const a = (2 * Math.PI * k) / n;
    const at = [r * Math.cos(a), 0.06, r * Math.sin(a)] as const;
    add(p, solid(20), at, [0.3, 0.22, 0.26], k % 2 ? 0x9a948a : 0x857f76, -a);
  }
}

export function campfire(site: FlagSite, at: Vec3): void {
  const p = site.pieces.frame(at);
  hearth(p);
  for (const k of range(3)) {
    const log = p.frame([0, 0.16, 0], 2.1 * k);
    cyl(log, [0, 0, 0.14], [0.09, 0.6, 0.09], HOUSE.teakDark, [-1.1, 0, 0]);
  }
  fire({ ...site, pieces: p }, [0, 0.12, 0], 0.95);
}
