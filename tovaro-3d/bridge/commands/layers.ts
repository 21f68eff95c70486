/** What lives in the city from one record to the next. */

import { isRecord, list, record, text } from '../../core/outside.ts';
import { changeCity, withBases } from '../flow/city-model.ts';
import { onMap } from '../flow/places.ts';
import { err } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock } from '../time.ts';

/** More than this of one kind would only keep the page from drawing. */
const MOST = 3000;

/** A record counts when it is a list or holds one under this name. */
function withList(data: unknown, name: string): unknown {
  if (Array.isArray(data)) return list(data, MOST);
  const held = record(data)[name];
  return Array.isArray(held) ? { ...record(data), [name]: list(held, MOST) } : null;
}

export const layerCommands = {
  marches(s: BridgeState, data: unknown): void {
    s.town.marches = withList(data, 'marches');
    clock(s, record(data).serverNow);
    s.live.world?.setMarches(s.town.marches);
  },

  wild(s: BridgeState, data: unknown): void {
    s.town.wild = data ?? null;
    clock(s, record(data).serverNow);
    s.live.world?.setWild(s.town.wild);
  },

  caravans(s: BridgeState, data: unknown): void {
    const { routes, caravans, serverNow } = record(data);
    const known = Array.isArray(routes) || Array.isArray(caravans);
    // Routes hardly ever change, and are not always sent along.
    s.town.caravans = known
      ? {
          routes: Array.isArray(routes) ? list(routes, MOST) : (s.town.caravans?.routes ?? []),
          caravans: list(caravans, MOST),
        }
      : null;
    clock(s, serverNow);
    s.live.world?.setCaravans(s.town.caravans);
  },

  campSlots(s: BridgeState, data: unknown): void {
    s.town.campSlots = withList(data, 'slots');
    const { camp, serverNow } = record(data);
    clock(s, serverNow);
    if (isRecord(camp) && !s.town.camp) {
      s.town.camp = camp;
      s.live.world?.setCamp(camp);
    }
    s.live.world?.setCampSlots(s.town.campSlots);
  },

  jobs(s: BridgeState, data: unknown): void {
    const jobs = Array.isArray(data) ? data : record(data).jobs;
    if (!Array.isArray(jobs)) {
      err(s, 'BAD_MESSAGE', 'jobs');
      return;
    }
    clock(s, record(data).serverNow);
    s.town.jobs = list(jobs, MOST).filter(isRecord);
    s.live.world?.setJobs(s.town.jobs);
    s.live.sea?.setJobs(s.town.jobs);
  },

  mines(s: BridgeState, data: unknown): void {
    clock(s, record(data).serverNow);
    s.town.mines = data ?? null;
    s.live.world?.setMines(s.town.mines);
  },

  legionBases(s: BridgeState, data: unknown): void {
    const { bases: held, city, iso3, serverNow } = record(data);
    const bases = Array.isArray(data) ? data : held;
    if (!Array.isArray(bases)) {
      err(s, 'BAD_MESSAGE', 'legionBases.bases');
      return;
    }
    clock(s, serverNow);
    s.town.bases = { iso: text(city) || text(iso3) || (s.town.city?.iso3 ?? ''), bases };
    if (s.town.city) changeCity(s, withBases(s, s.town.city));
  },

  weather(s: BridgeState, data: unknown): void {
    s.town.weather = data ?? null;
    s.live.world?.setWeather(s.town.weather);
  },

  treasure(s: BridgeState, data: unknown): void {
    const { near, maps } = record(data);
    s.town.treasureNear = typeof near === 'boolean' ? near : list(maps).some((map) => record(map).near === true);
    s.live.world?.setTreasureNear(s.town.treasureNear);
  },

  hint(s: BridgeState, hints: unknown[]): void {
    s.town.hints = hints.flatMap((hint) => {
      const { id, icon } = record(hint);
      return id === undefined || id === null ? [] : [{ id: text(id), icon: text(icon, '!') }];
    });
    s.live.world?.setHints(s.town.hints);
  },

  highlight(s: BridgeState, ids: unknown[]): void {
    s.town.highlights = ids.map((id) => text(id));
    s.live.world?.highlight(s.town.highlights);
  },

  marker(s: BridgeState, tile: unknown): void {
    s.live.world?.setMarker(onMap(s, tile));
  },

  gain(s: BridgeState, items: unknown): void {
    s.live.world?.gain(items);
  },

  /** Hides classes of things, to find out what they cost. */
  perf(s: BridgeState, hide: unknown[]): void {
    s.settings.hidden = hide.map((name) => text(name));
    s.live.world?.setPerf(s.settings.hidden);
    s.live.room?.setPerf?.(s.settings.hidden);
  },
};
