/** The barracks and stables on a player's plot, as its record tells of them. */

import { clamp } from '../../../core/motion.ts';
import { finite, isRecord, list, lookup, text } from '../../../core/outside.ts';
import type { Plot } from '../../../model/types.ts';
import type { AnnexRecord } from '../../../records.ts';
import { facingYaw } from '../../kit/facing.ts';
import type { Ground } from '../houses/levels.ts';

/** For how many tiles each is made, and how much ground it covers at that size. */
const MODELS: Readonly<Record<string, Ground & { tiles: number }>> = {
  barracks: { tiles: 4, side: 2.1, back: 2.05, front: 2.25 },
  horse_stable: { tiles: 4, side: 2.2, back: 1.8, front: 2.2 },
  elephant_shed: { tiles: 5, side: 2.7, back: 2.2, front: 2.6 },
};

/** A plot has four corners. */
const MOST = 4;

export interface PlotAnnex {
  id: string;
  level: number;
  building: boolean;
  w: number;
  h: number;
  /** Its centre. */
  cx: number;
  cz: number;
  yaw: number;
  scale: number;
  ground: Ground;
}

/** Those that stand, or are being built; none is larger than its plot. */
export function annexesOf(plot: Plot): PlotAnnex[] {
  return list(plot.building?.annexes)
    .filter(isRecord<AnnexRecord>)
    .flatMap((entry) => {
      const id = text(entry.id);
      const model = lookup(MODELS, id, null);
      if (!model) return [];
      const building = entry.building === true;
      const level = finite(entry.level, 0);
      const [w, h] = [clamp(finite(entry.w, 1), 0.5, plot.w), clamp(finite(entry.h, 1), 0.5, plot.h)];
      const scale = (1.1 * Math.min(w, h)) / model.tiles;
      return {
        id,
        level: building ? finite(entry.toLevel, level + 1) : level,
        building,
        w,
        h,
        cx: finite(entry.x, Number.NaN) + w / 2,
        cz: finite(entry.y, Number.NaN) + h / 2,
        yaw: facingYaw(entry.facing),
        scale,
        ground: { side: scale * model.side, back: scale * model.back, front: scale * model.front },
      };
    })
    .filter(({ level, building, cx, cz }) => (building || level > 0) && Number.isFinite(cx + cz))
    .slice(0, MOST);
}
