/** The slots of the legion district: a legion's campsite, or the lines of an empty one. */

import { Mesh } from 'three';
import { type Also, finite, isRecord, list, parseColor, record, text, type Unread } from '../../../core/outside.ts';
import { box } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { CityModel, TileRect } from '../../../model/types.ts';
import type { LegionBaseRecord, LegionBasesRecord, LegionRecord, LegionSlotRecord } from '../../../records.ts';
import { pickMaterial } from '../materials.ts';
import { owns } from './buildings.ts';
import { type ChunkBuild, soundAt } from './chunk.ts';

type OutsideSlot = LegionSlotRecord & Also<'base'>;

/** Legion bases by slot id: slot 1 is "L01". */
function basesOf(value: unknown): Map<string, Unread<LegionBaseRecord>> {
  const bases = Array.isArray(value) ? value : list(record<LegionBasesRecord>(value).bases);
  return new Map(
    bases.filter(isRecord<LegionBaseRecord>).map((base) => [`L${text(base.slot).padStart(2, '0')}`, base]),
  );
}

/** The slots of the legion district, with the records that they come from. */
export function legionSlots({ districts }: CityModel): (TileRect & { slot: Unread<OutsideSlot> })[] {
  return districts
    .filter(({ id }) => id === 'legion')
    .flatMap((district) => list(district.slots).filter(isRecord<OutsideSlot>))
    .flatMap((slot) => {
      const { x, y } = slot;
      if (typeof x !== 'number' || typeof y !== 'number') return [];
      return { x, y, w: finite(slot.w, 20), h: finite(slot.h, 20), slot };
    });
}

export function* buildLegionSlots(build: ChunkBuild): Generator<void, void> {
  const { ctx, city, group } = build;
  const bases = basesOf(city.legionBases);
  for (const { x, y, w, h, slot } of legionSlots(city)) {
    if (!owns(build, { x, y })) continue;
    const id = text(slot.id);
    const base = bases.get(id);
    const tagged = base ? base.legion : (slot.legion ?? slot.base);
    const legion = isRecord<LegionRecord & Also<'size'>>(tagged) ? tagged : null;
    const size = Number(base?.size || legion?.size || slot.size) || 12;
    const [cx, cz] = [x + w / 2, y + h / 2];
    const team = legion && {
      color: parseColor(legion.color, 0x2a8a3a),
      emblem: text(legion.emblem, 'elephant'),
    };
    const site = { pieces: build.pieces.frame([cx, 0, cz]), anim: build.anim };
    yield* ctx.layers.camps.slot(site, { size, legion: team });
    if (legion) soundAt(build, `camp:${id}`, { x: cx, y: cz, kind: 'parade' });
    const target = tag(new Mesh(box(), pickMaterial), { slot: id });
    target.position.set(cx, 0.5, cz);
    target.scale.set(Math.min(w, 12), 1, Math.min(h, 12));
    group.add(target);
    yield;
  }
}
