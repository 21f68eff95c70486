/** A player's barracks, stable and elephant shed on the corners of the plot. */

import { Mesh } from 'three';
import { facingYaw } from '../../../art/kit/facing.ts';
import { finite, isRecord, list, lookup, parseColor, record, text } from '../../../core/outside.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { Plot } from '../../../model/types.ts';
import { pickMaterial } from '../materials.ts';
import type { ChunkBuild } from './chunk.ts';

const SOUNDS = { barracks: 'parade', horse_stable: 'stables', elephant_shed: 'elephants' };

export interface Annex {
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

function annexesOf(plot: Plot): Annex[] {
  return list(plot.building?.annexes)
    .filter(isRecord)
    .map((entry) => {
      const building = entry.building === true;
      const level = finite(entry.level, 0);
      const [w, h] = [finite(entry.w, 1), finite(entry.h, 1)];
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

/** Builds a plot's annexes and gives those that stand: what nobody can see takes no room and answers no taps. */
export function buildAnnexes(build: ChunkBuild, plot: Plot): Annex[] {
  const { ctx, group, anim } = build;
  const color = parseColor(record(record(plot.owner).legion).color, -1);
  return annexesOf(plot).filter(({ id, cx, cz, w, h, facing, building, level }) => {
    const size = Math.min(w, h);
    const scale = (size / (id === 'elephant_shed' ? 5 : 4)) * 1.1;
    const pieces = build.pieces.frame([cx, 0, cz], facingYaw(facing), scale);
    const annex = { id, level: Math.max(1, level), team: color < 0 ? null : color, building };
    if (!ctx.layers.camps.annex({ pieces, anim }, annex)) return false;
    const kind = lookup(SOUNDS, id, null);
    if (kind) ctx.spots.set(`annex:${plot.id}:${id}`, { x: cx, y: cz, kind });
    const target = tag(new Mesh(box(), pickMaterial), { annex: { id, plotId: plot.id } });
    target.position.set(cx, 0.9 * size, cz);
    target.scale.set(1.05 * w, 1.8 * size, 1.05 * h);
    group.add(target);
    build.chunk.occluders.push(cx - 0.525 * w, 0, cz - 0.525 * h, cx + 0.525 * w, 1.8 * size, cz + 0.525 * h);
    return true;
  });
}
