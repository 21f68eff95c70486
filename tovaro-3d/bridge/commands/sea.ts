/** The sea chart: its summary, its chunks, and the ships on it. */

import { finite, isRecord, type Outside, record } from '../../core/outside.ts';
import { parseSummary } from '../../scenes/sea/summary.ts';
import { refreshCity, restamped } from '../flow/city-model.ts';
import { switchMode } from '../modes.ts';
import { err } from '../report.ts';
import type { BridgeState, Stamped } from '../state.ts';
import { clock } from '../time.ts';
import type { BridgeMessage } from '../wire.ts';

/** Fog records add to each other; the host sends them all anew from time to time. */
const FOG_RECORDS = 20;

export function takeSeaSummary(s: BridgeState, summary: Outside): void {
  clock(s, summary.serverNow);
  if (Array.isArray(summary.boats)) s.seaDock = summary.boats.filter(isRecord);
  if (Array.isArray(summary.jobs)) s.lastJobs = summary.jobs.filter(isRecord);
  const chart = parseSummary(summary);
  if (!chart) {
    err(s, 'BAD_MESSAGE', 'sea.sea');
    return;
  }
  const changed = chart.scene !== s.seaSum?.scene || chart.tilesHash !== s.seaSum.tilesHash;
  s.seaSum = chart;
  if (changed) s.seaChunks.clear();
  s.seaAuto = false;
  if (changed || !s.live.sea) switchMode(s, 'sea', undefined, true);
}

export function takeSeaChunks(s: BridgeState, chunks: unknown[]): void {
  const size = s.seaSum?.chunkSize ?? 32;
  const found = chunks.filter(isRecord);
  for (const chunk of found) {
    const key = `${finite(chunk.x0, finite(chunk.cx, 0) * size)},${finite(chunk.y0, finite(chunk.cy, 0) * size)}`;
    s.seaChunks.set(key, { ...s.seaChunks.get(key), ...chunk });
  }
  s.live.sea?.setChunks(found);
}

function stamped(data: unknown): Stamped | null {
  return data ? { data, at: Date.now() } : null;
}

export const seaCommands = {
  /** Back to land. A summary comes as a "city" instead. */
  sea(s: BridgeState, { data }: BridgeMessage): void {
    if (data || s.mode !== 'sea') return;
    s.seaAuto = false;
    switchMode(s, 'world', undefined, true);
  },

  seaShips(s: BridgeState, { data }: BridgeMessage): void {
    s.seaShips = stamped(data);
    if (data) s.live.sea?.setShips(data);
  },

  seaPirates(s: BridgeState, { data }: BridgeMessage): void {
    s.seaPirates = stamped(data);
    s.live.sea?.setPirates(data ?? null);
  },

  navy(s: BridgeState, { data }: BridgeMessage): void {
    s.myNavy = data || null;
    s.live.sea?.setNavy(s.myNavy);
    s.live.world?.setNavy(s.myNavy);
  },

  seaFog(s: BridgeState, { data }: BridgeMessage): void {
    if (!isRecord(data)) return;
    s.seaFog = [...s.seaFog, data].slice(-FOG_RECORDS);
    s.live.sea?.setFog(data);
  },

  /** The boats at their moorings, as city and sea show them. */
  boats(s: BridgeState, { value }: BridgeMessage): void {
    const found = Array.isArray(value) ? value : record(value).boats;
    const boats = Array.isArray(found) ? found.filter(isRecord) : null;
    if (boats) {
      s.seaDock = boats;
      s.live.sea?.setDocked(boats);
    }
    if (!s.city) return;
    if (boats) refreshCity(s, restamped({ ...s.city, boats }));
    else err(s, 'BAD_MESSAGE', 'boats');
  },
};
