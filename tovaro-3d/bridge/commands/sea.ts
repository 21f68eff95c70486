/** The sea chart: its summary, its chunks, and the ships on it. */

import { finite, isRecord, list, type Outside, record, sameData, text } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { litPieces } from '../../scenes/sea/fog/pieces.ts';
import { parseSummary } from '../../scenes/sea/summary.ts';
import { changeCity } from '../flow/city-model.ts';
import { rebuild, switchMode } from '../modes.ts';
import { newSea, type Stamped } from '../records.ts';
import { err, need } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock, due } from '../time.ts';
import { takeRecord } from '../town-records.ts';

/** A chart that comes later than this after it was asked for is one that the host opens by itself. */
const LATE_MS = 30_000;

export function takeSeaSummary(s: BridgeState, summary: Outside): void {
  clock(s, summary.serverNow);
  const chart = parseSummary(summary);
  if (!chart) {
    err(s, 'BAD_MESSAGE', 'sea.sea');
    return;
  }
  const { summary: before, followed } = s.sea;
  const open = s.live.sea !== undefined;
  const withPet = s.pets.me?.pet?.pos?.scene === chart.scene;
  const asked = !due(s.sent.charts.get(chart.scene) ?? 0, Date.now(), LATE_MS);
  s.sent.charts.delete(chart.scene);
  // The own pet has come home before the answer did, or sails elsewhere.
  if (asked && !withPet && !open) return;
  s.sent.sea = '';
  if (before && before.scene !== chart.scene) forgetSea(s);
  if (Array.isArray(summary.boats)) {
    s.sea.docked = summary.boats.filter(isRecord);
    s.live.sea?.setDocked(s.sea.docked);
  }
  if (Array.isArray(summary.jobs)) takeRecord(s, 'jobs', summary.jobs);
  const changed = chart.scene !== before?.scene || chart.tilesHash !== before.tilesHash;
  s.sea.summary = chart;
  if (changed) s.sea.chunks.clear();
  if (changed || !open) switchMode(s, 'sea', undefined, true);
  // What grows on the islands is told with the whole chart, each time that something is felled.
  else if (sameData({ ...chart, nodes: [] }, { ...before, nodes: [] })) {
    if (!sameData(chart.nodes, before.nodes)) s.live.sea?.setNodes(chart.nodes);
  }
  // A zone that opens or an island that has been found changes what stands in many places.
  else rebuild(s);
  // A chart that comes for the own pet's voyage closes with it; one that the host opened on its own stays.
  s.sea.followed = open ? followed : s.settings.autoInterior && withPet;
  // A battle goes on until it is closed; only then the view goes to the pet.
  if (withPet && s.mode === 'sea') s.pets.followed = chart.scene;
}

/** Who and what sails on one sea is not on the next, and what was explored there is still unknown here. */
export function forgetSea(s: BridgeState): void {
  set(s.sea, newSea());
  s.pets.atSea = [];
  const { fleet } = record(s.town.navy);
  if (isRecord(fleet)) s.town.navy = { ...record(s.town.navy), fleet: { ...fleet, at: undefined, sail: undefined } };
}

export function takeSeaChunks(s: BridgeState, chunks: unknown[]): void {
  const size = s.sea.summary?.chunkSize ?? 32;
  const found = chunks.filter(isRecord);
  for (const chunk of found) {
    const key = `${finite(chunk.x0, finite(chunk.cx, 0) * size)},${finite(chunk.y0, finite(chunk.cy, 0) * size)}`;
    s.sea.chunks.set(key, { ...s.sea.chunks.get(key), ...chunk });
  }
  s.live.sea?.setChunks(found);
}

/** A record that is a list or holds one under this name, with the time it came; null says that there is none. */
function stamped(data: unknown, name: string): Stamped | null {
  need(data === null || Array.isArray(data) || Array.isArray(record(data)[name]), name);
  return data ? { data, at: Date.now() } : null;
}

export const seaCommands = {
  /** Back to land. A summary comes as a "city" instead. */
  sea(s: BridgeState): void {
    if (s.mode !== 'sea') return;
    s.sea.followed = false;
    s.indoors.followed = null;
    switchMode(s, 'world', undefined, true);
  },

  seaShips(s: BridgeState, data: unknown): void {
    s.sea.ships = stamped(data, 'ships');
    if (data) s.live.sea?.setShips(data);
  },

  seaPirates(s: BridgeState, data: unknown): void {
    s.sea.pirates = stamped(data, 'fleets');
    s.live.sea?.setPirates(data ?? null);
  },

  seaFog(s: BridgeState, data: unknown): void {
    need(isRecord(data) && ['lit', 'bits', 'islands', 'off'].some((field) => field in data), 'seaFog');
    const { lit = [], islands = [], off = false } = s.sea.fog ?? {};
    s.sea.fog = {
      lit: [...new Set([...lit, ...litPieces(data)])],
      islands: [...new Set([...islands, ...list(data.islands).map((id) => text(id))])],
      off: typeof data.off === 'boolean' ? data.off : off,
    };
    s.live.sea?.setFog(data);
  },

  /** The boats at their moorings, as city and sea show them. */
  boats(s: BridgeState, data: unknown): void {
    const found = Array.isArray(data) ? data : record(data).boats;
    const boats = Array.isArray(found) ? found.filter(isRecord) : null;
    if (boats) {
      s.sea.docked = boats;
      s.live.sea?.setDocked(boats);
    }
    if (!boats) err(s, 'BAD_MESSAGE', 'boats');
    else if (s.town.city) changeCity(s, { ...s.town.city, boats });
  },
};
