/** The barracks and stables on a player's plot, as its record tells of them. */

import { clamp } from '../../../core/motion.ts';
import { finite, isRecord, list, text } from '../../../core/outside.ts';
import type { Plot } from '../../../model/types.ts';
import type { AnnexRecord } from '../../../records.ts';

export interface PlotAnnex {
  id: string;
  level: number;
  building: boolean;
  facing: unknown;
  w: number;
  h: number;
  /** Its centre. */
  cx: number;
  cz: number;
}

/** Those that stand, or are being built; none is larger than its plot. */
export function annexesOf(plot: Plot): PlotAnnex[] {
  return list(plot.building?.annexes)
    .filter(isRecord<AnnexRecord>)
    .map((entry) => {
      const building = entry.building === true;
      const level = finite(entry.level, 0);
      const [w, h] = [clamp(finite(entry.w, 1), 0.5, plot.w), clamp(finite(entry.h, 1), 0.5, plot.h)];
      return {
        id: text(entry.id),
        level: building ? finite(entry.toLevel, level + 1) : level,
        building,
        facing: entry.facing ?? 'south',
        w,
        h,
        cx: finite(entry.x, Number.NaN) + w / 2,
        cz: finite(entry.y, Number.NaN) + h / 2,
      };
    })
    .filter(({ level, building, cx, cz }) => (building || level > 0) && Number.isFinite(cx + cz));
}
