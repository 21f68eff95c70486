/** What lives in the city from one record to the next. */

import { finite, isRecord, list, record, text } from '../../core/outside.ts';
import { refreshCity, restamped, withBases } from '../flow/city-model.ts';
import { err } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock } from '../time.ts';
import type { BridgeMessage } from '../wire.ts';

/** A record counts when it is a list or holds one under this name. */
function withList(data: unknown, name: string): unknown {
  return Array.isArray(data) || Array.isArray(record(data)[name]) ? data : null;
}

export const layerCommands = {
  marches(s: BridgeState, { data }: BridgeMessage): void {
    s.lastMarches = withList(data, 'marches');
    clock(s, record(data).serverNow);
    s.live.world?.setMarches(s.lastMarches);
  },

  wild(s: BridgeState, { data }: BridgeMessage): void {
    s.lastWild = data ?? null;
    clock(s, record(data).serverNow);
    s.live.world?.setWild(s.lastWild);
  },

  caravans(s: BridgeState, { data }: BridgeMessage): void {
    const { routes, caravans, serverNow } = record(data);
    const known = Array.isArray(routes) || Array.isArray(caravans);
    // Routes hardly ever change, and are not always sent along.
    s.lastCaravans = known
      ? { routes: Array.isArray(routes) ? routes : (s.lastCaravans?.routes ?? []), caravans: list(caravans) }
      : null;
    clock(s, serverNow);
    s.live.world?.setCaravans(s.lastCaravans);
  },

  campSlots(s: BridgeState, { data }: BridgeMessage): void {
    s.lastCampSlots = withList(data, 'slots');
    const { camp, serverNow } = record(data);
    clock(s, serverNow);
    if (isRecord(camp) && !s.lastCamp) {
      s.lastCamp = camp;
      s.live.world?.setCamp(camp);
    }
    s.live.world?.setCampSlots(s.lastCampSlots);
  },

  jobs(s: BridgeState, { data }: BridgeMessage): void {
    const jobs = Array.isArray(data) ? data : record(data).jobs;
    if (!Array.isArray(jobs)) {
      err(s, 'BAD_MESSAGE', 'jobs');
      return;
    }
    clock(s, record(data).serverNow);
    s.lastJobs = jobs.filter(isRecord);
    s.live.world?.setJobs(s.lastJobs);
    s.live.sea?.setJobs(s.lastJobs);
  },

  mines(s: BridgeState, { data }: BridgeMessage): void {
    clock(s, record(data).serverNow);
    s.lastMines = data ?? null;
    s.live.world?.setMines(s.lastMines);
  },

  legionBases(s: BridgeState, { data }: BridgeMessage): void {
    const { bases: held, city, iso3, serverNow } = record(data);
    const bases = Array.isArray(data) ? data : held;
    if (!Array.isArray(bases)) {
      err(s, 'BAD_MESSAGE', 'legionBases.bases');
      return;
    }
    clock(s, serverNow);
    s.lastBases = { iso: text(city) || text(iso3) || (s.city?.iso3 ?? ''), bases };
    if (s.city) refreshCity(s, restamped(withBases(s, s.city)));
  },

  weather(s: BridgeState, { value }: BridgeMessage): void {
    s.lastWeather = value ?? null;
    s.live.world?.setWeather(s.lastWeather);
  },

  treasure(s: BridgeState, { value }: BridgeMessage): void {
    const { near, maps } = record(value);
    s.treasureNear = typeof near === 'boolean' ? near : list(maps).some((map) => record(map).near === true);
    s.live.world?.setTreasureNear(s.treasureNear);
  },

  hint(s: BridgeState, message: BridgeMessage): void {
    s.lastHints = list(message.list).flatMap((hint) => {
      const { id, icon } = record(hint);
      return id === undefined || id === null ? [] : [{ id: text(id), icon: text(icon, '!') }];
    });
    s.live.world?.setHints(s.lastHints);
  },

  highlight(s: BridgeState, { ids }: BridgeMessage): void {
    s.live.world?.highlight(list(ids).map((id) => text(id)));
  },

  marker(s: BridgeState, message: BridgeMessage): void {
    const x = finite(message.x);
    const y = finite(message.y);
    s.live.world?.setMarker(x === undefined || y === undefined ? null : { x, y });
  },

  gain(s: BridgeState, { value }: BridgeMessage): void {
    s.live.world?.gain(value);
  },

  /** Hides classes of things, to find out what they cost. */
  perf(s: BridgeState, { hide }: BridgeMessage): void {
    s.perfHideList = list(hide).map((name) => text(name));
    s.live.world?.setPerf(s.perfHideList);
    s.live.room?.setPerf?.(s.perfHideList);
  },
};
