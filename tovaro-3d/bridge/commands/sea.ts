/** The sea chart: its summary, its chunks, and the ships on it. */

import { finite, isRecord, list, type Outside, record, sameData, text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { isAfloat } from '../../model/pets.ts';
import type {
  BoatRecord,
  BoatsRecord,
  ChartRecord,
  ChunkRecord,
  FogRecord,
  NavyRecord,
  SeaRecord,
} from '../../records.ts';
import { litPieces } from '../../scenes/sea/fog/pieces.ts';
import { parseSummary, type SeaSummary } from '../../scenes/sea/summary.ts';
import { changeCity } from '../flow/city-model.ts';
import { isPetAfloat, rebuild, switchMode } from '../modes.ts';
import { newSea, type Stamped } from '../records.ts';
import { err, need } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock, due, type IsNews, orderOf } from '../time.ts';
import { takeSeaJobs } from '../town-records.ts';

/** A chart that comes later than this after it was asked for is one that the host opens by itself. Answers may come twice. */
const LATE_MS = 30_000;

/** The parts of a chart, each with the fields that tell of it: islands that come without a pirate have none. */
const PARTS = {
  zones: ['zones'],
  islands: ['islands'],
  pirate: ['islands', 'pirate'],
  keeper: ['islands', 'lighthouse'],
  spots: ['fishingSpots'],
  wrecks: ['wrecks'],
  nodes: ['nodes'],
  port: ['port'],
} as const satisfies Partial<Record<keyof SeaSummary, readonly (keyof SeaRecord)[]>>;

/** What a chart that is told again leaves out: that is as it was. */
function leftOut(summary: Unread<SeaRecord>, before: SeaSummary): Partial<SeaSummary> {
  const { tilesHash, chunkSize } = record<ChartRecord>(summary.sea);
  const parts = (Object.keys(PARTS) as (keyof typeof PARTS)[]).filter((part) =>
    PARTS[part].every((field) => summary[field] === undefined),
  );
  return {
    ...Object.fromEntries(parts.map((part) => [part, before[part]])),
    ...(tilesHash === undefined && { tilesHash: before.tilesHash }),
    ...(chunkSize === undefined && { chunkSize: before.chunkSize }),
  };
}

/**
 * A chart opens when the host wishes it, or the own pet sails there. The answer to `needSea` opens it for the pet alone:
 * once that is somewhere else, it only tells what the chart is like.
 */
export function takeSeaSummary(s: BridgeState, summary: Unread<SeaRecord>): void {
  const told = parseSummary(summary);
  if (!told) {
    clock(s, summary.serverNow);
    err(s, 'BAD_MESSAGE', 'sea.sea');
    return;
  }
  const { scene } = told;
  const { summary: before } = s.sea;
  const isNew = before?.scene !== scene;
  if (!isNew) set(told, leftOut(summary, before));
  const isWish = summary.open === true;
  const order = orderOf(s, summary.serverNow);
  clock(s, summary.serverNow);
  const isNews = order(`sea ${scene}`);
  if (!isNews && !isWish) return;
  const isAsked = !due(s.sent.charts.get(scene) ?? 0, Date.now(), LATE_MS);
  const place = s.pets.me?.pet?.pos;
  if (isNew && isAsked && !isWish && place?.scene !== scene) {
    // Not in place of one that is on screen, or on which the pet sails.
    if (!s.live.sea && !isPetAfloat(s)) keepChart(s, told, summary, order);
    return;
  }

  const { sailedWithPet } = s.sea;
  // An older record opens the chart as it is known by now.
  const chart = isNews || isNew ? told : before;
  if (chart === told) keepChart(s, told, summary, order);
  const hasOtherTiles = isNew || chart.tilesHash !== before.tilesHash;
  if (s.live.sea && !hasOtherTiles) {
    showChanges(s, chart, before);
    return;
  }
  // Hosts tell a chart again whenever something has changed there, also when the player is somewhere else by then.
  const inTown = place && !isAfloat(place.scene);
  if (!isNew && !isWish && s.mode !== 'sea' && (s.mode !== 'world' || inTown)) return;
  s.sent.sea = '';
  // A chart that comes for the own pet's voyage closes with it; one that the host opened on its own stays.
  s.sea.sailedWithPet = s.live.sea !== undefined && sailedWithPet;
  switchMode(s, 'sea', undefined, true);
}

function keepChart(s: BridgeState, chart: SeaSummary, { boats, jobs }: Unread<SeaRecord>, isNews: IsNews): void {
  const { summary: before } = s.sea;
  if (before && before.scene !== chart.scene) forgetSea(s);
  if (chart.tilesHash !== before?.tilesHash) s.sea.chunks.clear();
  s.sea.summary = chart;
  if (Array.isArray(boats)) moor(s, boats.filter(isRecord<BoatRecord>), s.town.city?.iso3 === chart.iso3);
  if (Array.isArray(jobs)) takeSeaJobs(s, jobs, isNews);
}

function showChanges(s: BridgeState, chart: SeaSummary, before: SeaSummary): void {
  // A zone that opens or an island that has been found changes what stands in many places.
  if (!sameData({ ...chart, nodes: [] }, { ...before, nodes: [] })) rebuild(s);
  // What grows on the islands is told with the whole chart, each time that something is felled.
  else if (!sameData(chart.nodes, before.nodes)) s.live.sea?.setNodes(chart.nodes);
}

/** The boats at their moorings, as the chart shows them, and the harbour of its city. */
function moor(s: BridgeState, boats: Unread<BoatRecord>[], inTown: boolean): void {
  s.sea.docked = boats;
  s.live.sea?.setDocked(boats);
  if (inTown && s.town.city) changeCity(s, { ...s.town.city, boats });
}

/** Who and what sails on one sea is not on the next, and what was explored there is still unknown here. */
export function forgetSea(s: BridgeState): void {
  set(s.sea, newSea());
  s.pets.atSea = [];
  const navy = record<NavyRecord>(s.town.navy);
  const { fleet } = navy;
  if (isRecord(fleet)) s.town.navy = { ...navy, fleet: { ...fleet, at: undefined, sail: undefined } };
}

export function takeSeaChunks(s: BridgeState, chunks: unknown[], isNews: IsNews): void {
  const { summary, chunks: known } = s.sea;
  const size = summary?.chunkSize ?? 32;
  const news = chunks.filter(isRecord<ChunkRecord>).filter((chunk) => {
    const key = `${finite(chunk.x0, finite(chunk.cx, 0) * size)},${finite(chunk.y0, finite(chunk.cy, 0) * size)}`;
    const before = known.get(key);
    // One without tiles may have overtaken them.
    if (!isNews(`${summary?.scene} ${key}`) && (before?.rows || !chunk.rows)) return false;
    known.set(key, { ...before, ...chunk });
    return true;
  });
  if (news.length > 0) s.live.sea?.setChunks(news);
}

/** A record that is a list or holds one under this name, with the time it came; null says that there is none. */
function stamped(data: unknown, name: string): Stamped | null {
  need(data === null || Array.isArray(data) || Array.isArray(record<Outside>(data)[name]), name);
  return data ? { data, at: Date.now() } : null;
}

export const seaCommands = {
  /** Back to land. A summary comes as a "city" instead. */
  sea(s: BridgeState): void {
    if (s.mode !== 'sea') return;
    s.sea.sailedWithPet = false;
    s.indoors.enteredWithPet = null;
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
    need(isRecord<FogRecord>(data) && ['lit', 'bits', 'islands', 'off'].some((field) => field in data), 'seaFog');
    const { lit = [], islands = [], off = false } = s.sea.fog ?? {};
    s.sea.fog = {
      lit: [...new Set([...lit, ...litPieces(data)])],
      islands: [...new Set([...islands, ...list(data.islands).map((id) => text(id))])],
      off: typeof data.off === 'boolean' ? data.off : off,
    };
    s.live.sea?.setFog(data);
  },

  boats(s: BridgeState, data: unknown): void {
    const boats = Array.isArray(data) ? data : record<BoatsRecord>(data).boats;
    if (Array.isArray(boats)) moor(s, boats.filter(isRecord<BoatRecord>), true);
    else err(s, 'BAD_MESSAGE', 'boats');
  },
};
