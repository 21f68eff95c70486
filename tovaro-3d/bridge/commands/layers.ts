/** What lives in the city from one record to the next. */

import { type Also, isRecord, record, text } from '../../core/outside.ts';
import type { CampSlotsRecord, LegionBasesRecord, MarchesRecord, WildRecord } from '../../records.ts';
import { changeCity, withBases } from '../flow/city-model.ts';
import { onMap } from '../flow/places.ts';
import { err } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock, orderOf } from '../time.ts';
import { takeRecord } from '../town-records.ts';

export const layerCommands = {
  /** Camps of rebels that come along are kept as if they had come in `wild`: only the last ones count. */
  marches(s: BridgeState, data: unknown): void {
    const { wild, iso3, serverNow } = record<MarchesRecord>(data);
    const camps = isRecord<WildRecord>(wild) ? wild.camps : wild;
    const order = orderOf(s, serverNow);
    takeRecord(s, 'marches', data, order);
    if (Array.isArray(camps)) takeRecord(s, 'wild', { camps, iso3, serverNow }, order);
  },
  wild: (s: BridgeState, data: unknown) => takeRecord(s, 'wild', data),
  caravans: (s: BridgeState, data: unknown) => takeRecord(s, 'caravans', data),
  jobs: (s: BridgeState, data: unknown) => takeRecord(s, 'jobs', data),
  mines: (s: BridgeState, data: unknown) => takeRecord(s, 'mines', data),
  navy: (s: BridgeState, data: unknown) => takeRecord(s, 'navy', data),
  weather: (s: BridgeState, data: unknown) => takeRecord(s, 'weather', data),
  treasure: (s: BridgeState, data: unknown) => takeRecord(s, 'treasure', data),
  hint: (s: BridgeState, hints: unknown[]) => takeRecord(s, 'hints', hints),
  highlight: (s: BridgeState, ids: unknown[]) => takeRecord(s, 'highlights', ids),

  campSlots(s: BridgeState, data: unknown): void {
    const { camp, iso3 } = record<CampSlotsRecord>(data);
    if (isRecord(camp) && !s.town.camp) takeRecord(s, 'camp', { iso3, ...camp });
    takeRecord(s, 'campSlots', data);
  },

  legionBases(s: BridgeState, data: unknown): void {
    const { bases: held, city, iso3, serverNow } = record<LegionBasesRecord & Also<'iso3'>>(data);
    const bases = Array.isArray(data) ? data : held;
    if (!Array.isArray(bases)) {
      err(s, 'BAD_MESSAGE', 'legionBases.bases');
      return;
    }
    clock(s, serverNow);
    s.town.bases = { iso: text(city) || text(iso3) || (s.town.city?.iso3 ?? ''), bases };
    if (s.town.city) changeCity(s, withBases(s, s.town.city));
  },

  marker(s: BridgeState, tile: unknown): void {
    if (s.live.world) takeRecord(s, 'marker', onMap(s, tile));
  },

  gain(s: BridgeState, items: unknown): void {
    s.pets.gains = true;
    s.live.world?.gain(items);
  },

  /** Hides classes of things, to find out what they cost. */
  perf(s: BridgeState, hide: unknown[]): void {
    s.settings.hidden = hide.map((name) => text(name));
    s.live.world?.setPerf(s.settings.hidden);
    s.live.room?.setPerf?.(s.settings.hidden);
  },
};
