/** A player's barracks, stable and elephant shed on the corners of the plot. */

import { Mesh } from 'three';
import { annexesOf, type PlotAnnex } from '../../../art/buildings/camps/annexes.ts';
import { lookup, parseColor, record } from '../../../core/outside.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { Plot } from '../../../model/types.ts';
import type { LegionRecord, PlotOwner } from '../../../records.ts';
import { pickMaterial } from '../materials.ts';
import { type ChunkBuild, soundAt } from './chunk.ts';

/** Of a building site with hardly a post. */
const LOWEST = 1;
const SOUNDS = { barracks: 'parade', horse_stable: 'stables', elephant_shed: 'elephants' };

/** Builds a plot's annexes and gives those that stand: what nobody can see takes no room and answers no taps. */
export function buildAnnexes(build: ChunkBuild, plot: Plot): PlotAnnex[] {
  const { ctx, group, anim } = build;
  const color = parseColor(record<LegionRecord>(record<PlotOwner>(plot.owner).legion).color, -1);
  return annexesOf(plot).filter(({ id, cx, cz, w, h, yaw, scale, building, level }) => {
    const pieces = build.pieces.frame([cx, 0, cz], yaw, scale);
    const annex = { id, level: Math.max(1, level), team: color < 0 ? null : color, building };
    const before = pieces.occluders.length;
    if (!ctx.layers.camps.annex({ pieces, anim }, annex)) return false;
    const kind = lookup(SOUNDS, id, null);
    if (kind) soundAt(build, `annex:${plot.id}:${id}`, { x: cx, y: cz, kind });
    const target = tag(new Mesh(box(), pickMaterial), { annex: { id, plotId: plot.id } });
    // As high as its roof: above that one sees and means what lies behind.
    let top = LOWEST;
    for (let i = before + 4; i < pieces.occluders.length; i += 6) top = Math.max(top, pieces.occluders[i]!);
    target.position.set(cx, top / 2, cz);
    target.scale.set(1.05 * w, top, 1.05 * h);
    group.add(target);
    build.chunk.occluders.push(cx - 0.525 * w, 0, cz - 0.525 * h, cx + 0.525 * w, top, cz + 0.525 * h);
    return true;
  });
}
