/**
 * What lives in the town from one record of the host to the next. Each row of the table is all that there is to say
 * of a record: how it is read, who is told of it, and whether it is gone with its city.
 */

import type { Point } from '../core/motion.ts';
import { type Also, isRecord, list, type Outside, parsePoint, record, text, type Unread } from '../core/outside.ts';
import { set } from '../core/set.ts';
import { atSea } from '../layers/live/marks/jobs.ts';
import { readReply } from '../layers/live/points/records.ts';
import { isAfloat } from '../model/pets.ts';
import type {
  CampRecord,
  CaravansRecord,
  CitySummary,
  HintRecord,
  JobRecord,
  JobsRecord,
  MarchesRecord,
  MinesRecord,
  NavyRecord,
  ShipyardRecord,
  TreasureRecord,
  WeatherRecord,
} from '../records.ts';
import type { CityScene } from '../scenes/city/api.ts';
import { later, need } from './report.ts';
import type { BridgeState } from './state.ts';
import { clock, type IsNews, orderOf } from './time.ts';

/** More than this of one kind would only keep the page from drawing. */
const MOST = 3000;

interface TownRecord<T> {
  /** Before any has come. A scene is not told of it. */
  empty: T;
  /**
   * The host's record, with what was known before; undefined leaves that. What throws its own name is answered with it.
   * `isNews` tells of each part of the record, or of the whole, whether no newer answer has told of it: only what may
   * overtake another asks.
   */
  read(data: unknown, before: T, isNews: (part?: string) => boolean): T | undefined;
  tell(world: CityScene, value: T): void;
  /** The next city is asked for its own. */
  ofOneCity?: true;
  /** What a city's summary brings along; undefined leaves what was known. */
  inSummary?(summary: Unread<CitySummary>, before: T): T | undefined;
}

const row = <T>(one: TownRecord<T>): TownRecord<T> => one;

/** A record counts when it is a list or holds one under this name; null stands for an empty one. */
function withList(data: unknown, name: string): unknown {
  if (data === null) return null;
  if (Array.isArray(data)) return list(data, MOST);
  const held = record<Outside>(data)[name];
  need(Array.isArray(held), name);
  return { ...record<Outside>(data), [name]: list(held, MOST) };
}

const section = <T>(value: unknown): Unread<T> | null => (isRecord<T>(value) ? value : null);

interface Caravans {
  routes: unknown[];
  caravans: unknown[];
}

/** Routes hardly ever change, and are not always sent along; a city's summary may bring them alone. */
function readCaravans(data: unknown, before: Caravans | null): Caravans | null {
  const { routes, caravans } = record<CaravansRecord>(data);
  if (!Array.isArray(routes) && !Array.isArray(caravans)) return null;
  return {
    routes: Array.isArray(routes) ? list(routes, MOST) : (before?.routes ?? []),
    caravans: Array.isArray(caravans) ? list(caravans, MOST) : (before?.caravans ?? []),
  };
}

const ARMIES = ['marches', 'field', 'battling'] as const;

/**
 * Each list of armies may come alone, and leaves the others as they were. Only a record of those on the road tells of
 * all, and so does nothing at all.
 */
function readMarches(data: unknown, before: unknown, isNews: (part: string) => boolean): unknown {
  if (data === null || (Array.isArray(data) && data.length === 0)) return data;
  const { marches, field, fields, battling } = record<MarchesRecord & Also<'fields'>>(data);
  const told = { marches: Array.isArray(data) ? data : marches, field: field ?? fields, battling };
  const lists = ARMIES.filter((name) => Array.isArray(told[name]));
  need(lists.length > 0, 'marches');
  const news = (Array.isArray(marches) ? ARMIES : lists).filter((name) => isNews(name));
  if (news.length === 0) return undefined;
  return {
    ...record<MarchesRecord>(before),
    ...Object.fromEntries(news.map((name) => [name, list(told[name], MOST)])),
  };
}

type Job = Unread<JobRecord>;

const OWN_JOBS = ['own ashore', 'own afloat'] as const;
const JOBS_AFLOAT = ['own afloat', 'others afloat'] as const;
const jobPart = ({ mine, scene }: Job) =>
  `${mine === true ? 'own' : 'others'} ${atSea(scene) ? 'afloat' : 'ashore'}` as const;
type JobPart = ReturnType<typeof jobPart>;

/**
 * A list of the own jobs alone says nothing about those of others, which came with the chunks; an empty one does.
 * `always` are the parts that it tells of even when it has none there.
 */
function mergeJobs(
  found: unknown[],
  before: Job[] | null,
  isNews: (part: string) => boolean = () => true,
  always?: readonly JobPart[],
): Job[] | undefined {
  const jobs = list(found, MOST).filter(isRecord<JobRecord>);
  const parts = always ?? (jobs.length > 0 ? OWN_JOBS : [...OWN_JOBS, 'others ashore', 'others afloat']);
  const told = new Set([...parts, ...jobs.map(jobPart)]);
  const news = new Set([...told].filter((part) => isNews(part)));
  if (news.size === 0) return undefined;
  const known = (before ?? []).filter((job) => !news.has(jobPart(job)));
  return [...known, ...jobs.filter((job) => news.has(jobPart(job)))];
}

/** An answer for a part of the map leaves the rest as it was. */
function readMines(data: unknown, before: unknown): unknown {
  const { box, ...reply } = record<MinesRecord>(data);
  if (!box) return data ?? null;
  const { covers } = readReply(data);
  const known = Array.isArray(before) ? before : list(record<MinesRecord>(before).mines);
  const elsewhere = known.filter((point) => !covers(parsePoint(point) ?? { x: Number.NaN, y: Number.NaN }));
  return { ...reply, mines: [...elsewhere, ...list(reply.mines, MOST)] };
}

const RECORDS = {
  hints: row<{ id: string; icon: string }[]>({
    empty: [],
    read: (hints) =>
      list(hints).flatMap((hint) => {
        const { id, icon } = record<HintRecord>(hint);
        return id === undefined || id === null ? [] : [{ id: text(id), icon: text(icon, '!') }];
      }),
    tell: (world, hints) => world.setHints(hints),
  }),
  highlights: row<string[]>({
    empty: [],
    read: (ids) => list(ids).map((id) => text(id)),
    tell: (world, ids) => world.highlight(ids),
  }),
  /** Where the own pet walks to, on the map. */
  marker: row<Point | null>({
    empty: null,
    read: (at) => at as Point | null,
    tell: (world, at) => world.setMarker(at),
    ofOneCity: true,
  }),
  caravans: row<Caravans | null>({
    empty: null,
    read(data, before) {
      const read = readCaravans(Array.isArray(data) ? { caravans: data } : data, before);
      need(read || data === null, 'caravans');
      return read;
    },
    tell: (world, caravans) => world.setCaravans(caravans),
    ofOneCity: true,
    inSummary: (summary, before) => readCaravans(summary, before) ?? undefined,
  }),
  marches: row<unknown>({
    empty: null,
    read: readMarches,
    tell: (world, marches) => world.setMarches(marches),
    ofOneCity: true,
  }),
  wild: row<unknown>({
    empty: null,
    read(data, _, isNews) {
      const camps = withList(data, 'camps');
      return isNews() ? camps : undefined;
    },
    tell: (world, wild) => world.setWild(wild ?? []),
    ofOneCity: true,
  }),
  /** The ground of the legions' camp, which holds the slots. */
  camp: row<Unread<CampRecord> | null>({
    empty: null,
    read: section<CampRecord>,
    tell: (world, camp) => world.setCamp(camp),
    ofOneCity: true,
    inSummary: ({ camp }) => section<CampRecord>(camp) ?? undefined,
  }),
  campSlots: row<unknown>({
    empty: null,
    read: (data) => withList(data, 'slots'),
    tell: (world, slots) => world.setCampSlots(slots),
    ofOneCity: true,
  }),
  /** The city's shipyard. */
  yard: row<Unread<ShipyardRecord> | null>({
    empty: null,
    read: section<ShipyardRecord>,
    tell: (world, yard) => world.setYard(yard),
    ofOneCity: true,
    inSummary: ({ shipyard }) => section<ShipyardRecord>(shipyard) ?? undefined,
  }),
  navy: row<unknown>({
    empty: null,
    read(data, before) {
      const { fleet, ships } = record<NavyRecord>(data);
      need(data === null || fleet === null || isRecord(fleet) || (!fleet && Array.isArray(ships)), 'navy.fleet');
      // A fleet that leaves port does so with the ships that it had.
      return isRecord<NavyRecord>(data) ? { ...record<NavyRecord>(before), ...data } : data;
    },
    tell: (world, navy) => world.setNavy(navy),
  }),
  jobs: row<Job[] | null>({
    empty: null,
    read(data, before, isNews) {
      const jobs = Array.isArray(data) ? data : record<JobsRecord>(data).jobs;
      need(Array.isArray(jobs), 'jobs');
      return mergeJobs(jobs, before, isNews);
    },
    tell: (world, jobs) => world.setJobs(jobs ?? []),
    ofOneCity: true,
    inSummary: ({ jobs }, before) => (Array.isArray(jobs) ? mergeJobs(jobs, before) : undefined),
  }),
  mines: row<unknown>({
    empty: null,
    read: (data, before) => readMines(withList(data, 'mines'), before),
    tell: (world, mines) => world.setMines(mines),
    ofOneCity: true,
  }),
  weather: row<unknown>({
    empty: null,
    read(data) {
      const { kind, type, weather } = record<WeatherRecord & Also<'type' | 'weather'>>(data);
      need(data === null || typeof data === 'string' || kind || type || weather, 'weather.kind');
      return data;
    },
    tell: (world, weather) => world.setWeather(weather),
  }),
  /** Whether the own pet is near one. */
  treasure: row<boolean>({
    empty: false,
    read(data) {
      const { near, maps } = record<TreasureRecord & Also<'maps'>>(data);
      need(data === null || typeof near === 'boolean' || Array.isArray(maps), 'treasure.near');
      return typeof near === 'boolean' ? near : list(maps).some((map) => record<TreasureRecord>(map).near === true);
    },
    tell: (world, near) => world.setTreasureNear(near),
  }),
};

type Rows = typeof RECORDS;
type TownRecordName = keyof Rows;
type TownRecords = { [N in TownRecordName]: Rows[N]['empty'] };

const NAMES = Object.keys(RECORDS) as TownRecordName[];
/** The compiler knows each row by its name, not that a row and its value belong together. */
const rowOf = (name: TownRecordName) => RECORDS[name] as TownRecord<unknown>;
const put = (s: BridgeState, name: TownRecordName, value: unknown) => set(s.town, { [name]: value });

export const noTownRecords = () =>
  Object.fromEntries(NAMES.map((name) => [name, rowOf(name).empty])) as unknown as TownRecords;

/** The jobs that the open chart is told of: those on another sea are at other places. */
export const jobsForChart = ({ town, sea }: BridgeState): Job[] =>
  (town.jobs ?? []).filter(({ scene }) => !isAfloat(scene) || scene === sea.summary?.scene);

function tell(s: BridgeState, name: TownRecordName): void {
  const { world, sea } = s.live;
  if (world) rowOf(name).tell(world, s.town[name]);
  // These two are shown at sea, too.
  if (name === 'navy') sea?.setNavy(s.town.navy);
  if (name === 'jobs') sea?.setJobs(jobsForChart(s));
}

/** What a record says, but for its time: hosts repeat their lists every few seconds. */
const wordsOf = (value: unknown) => JSON.stringify(isRecord(value) ? { ...value, serverNow: undefined } : value);

/**
 * Takes a record of the host. An answer that names the city that was left meanwhile says nothing of this one. Records
 * that came in one answer share its `order`.
 */
export function takeRecord(s: BridgeState, name: TownRecordName, data: unknown, order?: IsNews): void {
  const { ofOneCity, read } = rowOf(name);
  const { iso3, serverNow } = record<MarchesRecord>(data);
  const isAbroad = ofOneCity && text(iso3) && s.town.city && text(iso3) !== s.town.city.iso3;
  const isNews = order ?? orderOf(s, serverNow);
  clock(s, serverNow);
  const value = read(data, s.town[name], (part = '') => !isAbroad && isNews(`${name} ${part}`));
  if (isAbroad || value === undefined) return;
  // Not the records themselves are compared: a host may change the one that it has sent, and send it again.
  const words = wordsOf(value);
  const said = s.town.said.get(name);
  // Caravans go by the town's buildings, too, and their layer looks whether either has changed.
  if (name !== 'caravans' && said?.words === words && said.value === s.town[name]) return;
  put(s, name, value);
  tell(s, name);
  s.town.said.set(name, { value, words });
}

/** Takes the jobs that come with a chart: all that there are at sea, and none ashore. */
export function takeSeaJobs(s: BridgeState, found: unknown[], isNews: IsNews): void {
  const afloat = found.filter((job) => atSea(record<JobRecord>(job).scene));
  const jobs = mergeJobs(afloat, s.town.jobs, (part) => isNews(`jobs ${part}`), JOBS_AFLOAT);
  if (!jobs) return;
  put(s, 'jobs', jobs);
  tell(s, 'jobs');
}

/** Takes what a city's summary brings along. */
export function takeFromSummary(s: BridgeState, summary: Unread<CitySummary>): void {
  for (const name of NAMES) {
    const value = rowOf(name).inSummary?.(summary, s.town[name]);
    if (value === undefined) continue;
    put(s, name, value);
    later(s, () => tell(s, name));
  }
}

/** What belongs to one city must not turn up in the next, which has only what its summary brings. */
export function forgetTown(s: BridgeState, summary: Unread<CitySummary>): void {
  for (const name of NAMES) {
    const { ofOneCity, inSummary, empty } = rowOf(name);
    if (ofOneCity) put(s, name, inSummary?.(summary, empty) ?? empty);
  }
}

/** A scene that has just been built gets all that is known. */
export function tellAll(s: BridgeState, world: CityScene): void {
  for (const name of NAMES) {
    const { empty, tell } = rowOf(name);
    const value = s.town[name];
    if (value !== empty && !(Array.isArray(value) && value.length === 0)) tell(world, value);
  }
}
