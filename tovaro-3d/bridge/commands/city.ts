/** The city: its summary, and the chunks that fill it. */

import {
  type Also,
  finite,
  isRecord,
  list,
  numeric,
  parsePoint,
  record,
  text,
  type Unread,
} from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { atSea } from '../../layers/live/marks/jobs.ts';
import { mergeChunks, renewCity } from '../../model/chunks.ts';
import { adoptCity, parseCity } from '../../model/city.ts';
import { isAfloat } from '../../model/pets.ts';
import { holds } from '../../model/tiles.ts';
import type { CityModel, TileBounds } from '../../model/types.ts';
import type { ChunkRecord, ChunksRecord, CityRecord, CitySummary, JobRecord, SeaRecord } from '../../records.ts';
import { ensureScene } from '../builders/scene.ts';
import { forgetChunks } from '../flow/chunks.ts';
import { refreshCity, withBases } from '../flow/city-model.ts';
import { mapSend } from '../flow/map.ts';
import { clear } from '../modes.ts';
import { newIndoors, newPets } from '../records.ts';
import { err, need } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { clock, forgetPlaces, type IsNews, orderOf } from '../time.ts';
import { forgetTown, noTownRecords, takeFromSummary } from '../town-records.ts';
import { forgetSea, takeSeaChunks, takeSeaSummary } from './sea.ts';

const CHUNK = 32;

type InitGiven = (CitySummary | SeaRecord) & Also<'parsed'>;

export const cityCommands = {
  /** A summary of a city or of a sea, or a city that the host has prepared itself. */
  city(s: BridgeState, data: unknown): void {
    const summary = record<InitGiven>(data);
    const { parsed } = summary;
    if (parsed) takePreparedCity(s, parsed);
    else if (summary.sea && !summary.city) takeSeaSummary(s, summary);
    else takeCitySummary(s, summary);
  },

  chunks(s: BridgeState, data: unknown): void {
    const source = record<ChunksRecord>(data);
    const chunks = Array.isArray(data) ? data : (source.chunks ?? (Array.isArray(source.jobs) ? [] : null));
    need(Array.isArray(chunks), 'chunks');
    const toSea = areSeaChunks(s, source, chunks);
    if (areOfAnother(s, source, toSea)) return;
    const isNews = orderOf(s, source.serverNow);
    if (toSea) {
      clock(s, source.serverNow);
      takeSeaChunks(s, chunks, isNews);
      return;
    }
    if (!s.town.city) {
      err(s, 'NO_CITY');
      return;
    }
    clock(s, source.serverNow);
    const news = chunks.filter((chunk) => !isRecord<ChunkRecord>(chunk) || tellsMore(s, chunk, isNews));
    takeJobs(s, source, news.filter(isRecord<ChunkRecord>));
    if (news.length > 0) refreshCity(s, mergeChunks(s.town.city, news, s.town.store));
    mapSend(s);
  },
};

function takePreparedCity(s: BridgeState, parsed: unknown): void {
  s.town.external = true;
  const city = adoptCity(parsed);
  if (city.iso3 !== s.town.city?.iso3) enterCity(s, city, {});
  else {
    refreshCity(s, city);
    if (!s.live.world) ensureScene(s);
  }
}

function takeCitySummary(s: BridgeState, summary: Unread<CitySummary>): void {
  const old = s.town.city;
  const city = withBases(s, parseCity(completed(summary, old)));
  const { iso3, width, height } = city;
  const missing = Object.entries({ iso3, width, height }).find(([, value]) => !value);
  if (missing) {
    err(s, 'BAD_MESSAGE', `city.data.city.${missing[0]}`);
    return;
  }
  clock(s, summary.serverNow);
  takeFromSummary(s, summary);
  // What `boats` has told before is older.
  if (summary.boats && (s.sea.summary?.iso3 ?? iso3) === iso3) s.sea.docked = null;
  if (old?.iso3 === iso3 && old.width === width && old.height === height) {
    refreshCity(s, renewCity(old, { ...city, ...leftOut(summary, old) }, s.town.store));
    if (!s.live.world) ensureScene(s);
  } else enterCity(s, city, summary);
}

const LISTS = [
  'regions',
  'boats',
  'teleports',
  'gates',
  'districts',
  'officials',
  'plots',
  'fields',
  'stalls',
] as const;

/** What a repeated summary does not tell of: that is as it was. */
function leftOut(summary: Unread<CitySummary>, old: CityModel): Partial<CityModel> {
  const { nodes, tiles } = record<CityRecord & Also<'nodes'>>(summary.city);
  const lists = LISTS.filter((name) => !summary[name]);
  return {
    ...Object.fromEntries(lists.map((name) => [name, old[name]])),
    ...(!summary.nodes && !nodes && { nodes: old.nodes }),
    ...(!tiles && { chunked: old.chunked, grid: old.grid }),
  };
}

/**
 * The summary with what its tiles are read by. A city whose tiles have not come whole comes in chunks, whether their
 * size is told or not, and a repeated summary may leave out all of it.
 */
function completed(summary: Unread<CitySummary>, old: CityModel | null): Unread<CitySummary> {
  const city = record<CityRecord>(summary.city);
  const before = old?.iso3 === city.iso3 ? old : null;
  const isWhole = city.tiles || before?.chunked === false;
  const chunkSize = numeric(city.chunkSize) || before?.chunkSize || (isWhole ? undefined : CHUNK);
  const [legend, theme] = [city.legend ?? before?.legend, city.theme ?? before?.theme];
  return { ...summary, city: { ...city, chunkSize, legend, theme } };
}

/** `brought` is what came with the new city and stays. */
function enterCity(s: BridgeState, city: CityModel, brought: Unread<CitySummary>): void {
  if (s.town.city && s.town.city.iso3 !== city.iso3) {
    forgetTown(s, brought);
    leaveCity(s, city.iso3);
  }
  forgetChunks(s);
  if (s.mode === 'world' && !s.switching.buildWaits) clear(s);
  s.town.city = city;
  ensureScene(s);
}

/** Its people, goods and offerings stay behind, and so does its sea, unless one looks at that. */
function leaveCity(s: BridgeState, next: string): void {
  set(s.pets, { others: [], ashore: null });
  s.town.houses.clear();
  set(s.indoors, { offerings: null, market: { stalls: [], iconBase: s.indoors.market.iconBase } });
  const unsaid = { district: undefined, tile: '', camera: '', marches: '', faults: new Set<string>() };
  set(s.sent, { ...unsaid, campAt: 0, minesAt: 0, jobsAt: 0 });
  forgetPlaces(s);
  if (s.mode !== 'sea' && s.sea.summary?.scene !== `${next}~sea`) forgetSea(s);
}

/** Somebody else plays on this phone now: what the last player owned, saw and explored is not his. */
export function forgetPlayer(s: BridgeState): void {
  const { city, store } = s.town;
  if (!s.live.war) clear(s);
  set(s.town, noTownRecords());
  leaveCity(s, city?.iso3 ?? '');
  s.time.latest.clear();
  forgetSea(s);
  set(s.pets, newPets());
  set(s.indoors, { ...newIndoors(), market: s.indoors.market });
  forgetChunks(s);
  if (city) s.town.city = mergeChunks({ ...city, boats: [] }, [], store);
}

/** The city or chart that chunks name, as `needChunks` did. */
const placeOf = ({ scene, iso3 }: Unread<ChunksRecord>): string => text(scene) || text(iso3);

/** An answer that comes after a journey tells of the place that was left. */
function areOfAnother({ sea, town }: BridgeState, source: Unread<ChunksRecord>, toSea: boolean): boolean {
  const named = placeOf(source);
  const here = toSea ? sea.summary?.scene : town.city?.iso3;
  return named !== '' && here !== undefined && named !== here;
}

function areSeaChunks(s: BridgeState, source: Unread<ChunksRecord>, chunks: unknown[]): boolean {
  const named = placeOf(source);
  if (named) return isAfloat(named);
  return (
    s.mode === 'sea' && !chunks.map(record<ChunkRecord & Also<'tiles'>>).some(({ plots, tiles }) => plots || tiles)
  );
}

/** Whether a chunk tells more than is known: a newer answer may have come before this one, yet without the tiles. */
function tellsMore(s: BridgeState, { cx, cy, rows }: Unread<ChunkRecord>, isNews: IsNews): boolean {
  const { missed } = s.sent;
  const key = `${cx},${cy}`;
  if (isNews(`chunk ${key}`)) {
    missed.delete(key);
    return true;
  }
  const hasNewTiles = Array.isArray(rows) && !s.town.store.get(key)?.hasTiles;
  if (hasNewTiles) missed.add(key);
  return hasNewTiles;
}

/** Chunks bring the jobs on their tiles, which replace the ones shown there. */
function takeJobs(s: BridgeState, source: Unread<ChunksRecord>, chunks: Unread<ChunkRecord>[]): void {
  const jobs = [...list(source.jobs), ...chunks.flatMap((chunk) => list(chunk.jobs))].filter(isRecord<JobRecord>);
  const size = s.town.city?.chunkSize ?? CHUNK;
  const boxes = chunks.map(({ cx, cy, x0, y0, w, h }): TileBounds => {
    const left = finite(x0, finite(cx, 0) * size);
    const top = finite(y0, finite(cy, 0) * size);
    return { x0: left, y0: top, x1: left + finite(w, size) - 1, y1: top + finite(h, size) - 1 };
  });
  const told = [source, ...chunks].some((one) => Array.isArray(one.jobs));
  if (jobs.length === 0 && !(told && boxes.length > 0)) return;
  // A job beside the chunks replaces what its own tile shows; it would be added again with each refresh otherwise.
  const strays = jobs.flatMap(({ x, y }): TileBounds[] =>
    typeof x !== 'number' || typeof y !== 'number' || boxes.some((box) => holds(box, x, y))
      ? []
      : [{ x0: x, y0: y, x1: x, y1: y }],
  );
  const places = [...boxes, ...strays];
  const elsewhere = (job: Unread<JobRecord>) => {
    const at = parsePoint(job);
    return atSea(job.scene) || !at || !places.some((box) => holds(box, at.x, at.y));
  };
  s.town.jobs = [...(s.town.jobs ?? []).filter(elsewhere), ...jobs];
  s.live.world?.mergeJobs(places, jobs);
}
