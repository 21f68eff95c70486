/** A city's sea chart as the server summarises it; the tiles come in chunks. */

import { clamp, type Point } from '../../core/motion.ts';
import { finite, isRecord, list, numeric, parsePoint, record, text, type Unread } from '../../core/outside.ts';
import type { TileBounds, TileRect } from '../../model/types.ts';
import type {
  ChartRecord,
  IslandBuilding,
  IslandRecord,
  LandingRecord,
  PortBerth,
  PortRecord,
  SeaNodeRecord,
  SeaPlaceRecord,
  SeaRecord,
  SeaZoneRecord,
} from '../../records.ts';

/** Ids that go back to the host as they came. */
export type SentId = string | number;

/** A ring around the chart's centre. */
export interface SeaZone {
  id: SentId;
  /** For `localName`: the chart is built anew when the language changes. */
  name: unknown;
  center: Point | null;
  ring: readonly [inner: number, outer: number];
  /** Not open yet. */
  locked: boolean;
}

export interface SeaIsland {
  id: SentId;
  name: unknown;
  /** "rainforest", "lighthouse" or "pirate_cove". */
  kind: string;
  /** Its middle tile. */
  cx: number;
  cy: number;
  bounds: TileBounds;
  zone: SentId;
  /** The tile on shore, and the one beside it where a boat stops. */
  landing: (Point & { boatX: number; boatY: number }) | null;
  building: (TileRect & { door: Point }) | null;
  /** Its name shows under the fog, too. */
  discovered: boolean;
}

/** A fishing ground or a wreck. */
export interface SeaSpot extends Point {
  id: SentId;
  zone: SentId;
}

/** A resource point on an island. */
export interface SeaNode extends Point {
  id: SentId;
  kind: string;
  region: string;
}

export interface SeaBerth extends TileRect {
  id: string;
  /** "player" or "cargo". */
  kind: string;
}

export interface SeaPort extends Point {
  /** Without a pier there is no port to see, only its place. */
  built: boolean;
  pier: TileBounds;
  berths: SeaBerth[];
}

export interface SeaSummary {
  /** The city's code. */
  iso3: string;
  /** The chart's own name: the city's code followed by "~sea". */
  scene: string;
  width: number;
  height: number;
  chunkSize: number;
  /** Another text means other tiles. */
  tilesHash: string;
  zones: SeaZone[];
  islands: SeaIsland[];
  /** Fishing grounds. */
  spots: SeaSpot[];
  wrecks: SeaSpot[];
  nodes: SeaNode[];
  port: SeaPort;
  /** A pirate stands at the cove, a keeper at the lighthouse. */
  pirate: boolean;
  keeper: boolean;
}

/** No phone holds a larger chart. */
const MOST_TILES = 2048;

/** The longest jetty, from the shore to where a boat stops. */
const JETTY = 8;

type Size = Pick<SeaSummary, 'width' | 'height'>;

/** Servers write a place that they do not know as one far beyond the chart: whatever is built up to there never ends. */
const onChart = ({ x, y }: Point, { width, height }: Size): Point => ({
  x: clamp(x, 0, width - 1),
  y: clamp(y, 0, height - 1),
});

function readPlace(value: unknown, size: Size): Point | null {
  const at = parsePoint(value);
  return at && onChart(at, size);
}

/** An id as the host sent it; empty for what is none. */
export const idOf = (value: unknown): SentId => (typeof value === 'number' ? value : text(value));

/** No sea has more islands, or fishing grounds, or anything else that is built one by one. */
const MOST = 1000;

/** The entries of a list that can be read. */
function each<R, T>(value: unknown, read: (entry: Unread<R>) => T | null): T[] {
  return list(value, MOST)
    .filter(isRecord<R>)
    .map(read)
    .filter((entry) => entry !== null);
}

function readBounds(value: unknown, size: Size): TileBounds | null {
  const { x0, y0, x1, y1 } = record<TileBounds>(value);
  const [a, b, c, d] = [x0, y0, x1, y1].map((edge) => numeric(edge));
  if (a === undefined || b === undefined || c === undefined || d === undefined) return null;
  const [from, to] = [onChart({ x: a, y: b }, size), onChart({ x: c, y: d }, size)];
  return {
    x0: Math.min(from.x, to.x),
    y0: Math.min(from.y, to.y),
    x1: Math.max(from.x, to.x),
    y1: Math.max(from.y, to.y),
  };
}

function readZone({ id, name, center, ring, locked }: Unread<SeaZoneRecord>, size: Size): SeaZone | null {
  const [inner, outer] = list(ring).map((edge) => numeric(edge));
  if (inner === undefined || outer === undefined) return null;
  return { id: idOf(id), name, center: readPlace(center, size), ring: [inner, outer], locked: Boolean(locked) };
}

function readIsland(island: Unread<IslandRecord>, size: Size): SeaIsland | null {
  const bounds = readBounds(island.bounds, size);
  const cx = numeric(island.cx) ?? (bounds && Math.floor((bounds.x0 + bounds.x1) / 2));
  const cy = numeric(island.cy) ?? (bounds && Math.floor((bounds.y0 + bounds.y1) / 2));
  if (cx === null || cy === null) return null;
  const middle = onChart({ x: cx, y: cy }, size);
  const shore = readPlace(island.landing, size);
  const { boatX, boatY } = record<LandingRecord>(island.landing);
  const beside = (boat: unknown, at: number) => clamp(numeric(boat) ?? at, at - JETTY, at + JETTY);
  return {
    id: idOf(island.id),
    name: island.name,
    kind: text(island.kind),
    cx: middle.x,
    cy: middle.y,
    bounds: bounds ?? { x0: middle.x, y0: middle.y, x1: middle.x, y1: middle.y },
    zone: idOf(island.zone),
    landing: shore && { ...shore, boatX: beside(boatX, shore.x), boatY: beside(boatY, shore.y) },
    building: readBuilding(island.building),
    discovered: Boolean(island.discovered),
  };
}

function readBuilding(value: unknown): SeaIsland['building'] {
  const at = parsePoint(value);
  if (!at) return null;
  const { w, h, door } = record<IslandBuilding>(value);
  const size = { w: numeric(w) ?? 1, h: numeric(h) ?? 1 };
  return { ...at, ...size, door: parsePoint(door) ?? { x: at.x + 1, y: at.y + size.h } };
}

function readSpot(spot: Unread<SeaPlaceRecord>, size: Size): SeaSpot | null {
  const at = readPlace(spot, size);
  return at && { ...at, id: idOf(spot.id), zone: idOf(spot.zone) };
}

function readNode(node: Unread<SeaNodeRecord>): SeaNode | null {
  const at = parsePoint(node);
  return at && { ...at, id: idOf(node.id), kind: text(node.kind), region: text(node.region) };
}

function readBerth(berth: Unread<PortBerth>): SeaBerth | null {
  const at = parsePoint(berth);
  const { id, kind, w, h } = berth;
  return at && { ...at, id: text(id), kind: text(kind), w: numeric(w) ?? 3, h: numeric(h) ?? 2 };
}

function readPort(value: unknown, size: Size): SeaPort {
  const port = record<PortRecord>(value);
  const at = readPlace(port, size) ?? { x: size.width - 40, y: size.height / 2 };
  const pier = readBounds(port.pier, size);
  return {
    ...at,
    built: pier !== null,
    pier: pier ?? { x0: at.x, y0: at.y, x1: at.x, y1: at.y },
    berths: each(port.berths, readBerth),
  };
}

/** Null for a record without a readable sea. */
export function parseSummary(message: unknown): SeaSummary | null {
  const source = record<SeaRecord>(message);
  const sea = record<ChartRecord>(source.sea);
  const width = Math.floor(numeric(sea.width) ?? 0);
  // A chart that does not tell its height is square.
  const height = Math.floor(numeric(sea.height) || width);
  if (Math.min(width, height) <= 0 || Math.max(width, height) > MOST_TILES) return null;
  const size = { width, height };
  const scene = text(sea.scene);
  return {
    iso3: text(sea.city) || scene.split('~')[0]!,
    scene,
    ...size,
    chunkSize: clamp(Math.floor(finite(sea.chunkSize, 0)) || 32, 8, MOST_TILES),
    tilesHash: text(sea.tilesHash),
    zones: each(source.zones, (zone: Unread<SeaZoneRecord>) => readZone(zone, size)),
    islands: each(source.islands, (island: Unread<IslandRecord>) => readIsland(island, size)),
    spots: each(source.fishingSpots, (spot: Unread<SeaPlaceRecord>) => readSpot(spot, size)),
    wrecks: each(source.wrecks, (wreck: Unread<SeaPlaceRecord>) => readSpot(wreck, size)),
    nodes: each(source.nodes, readNode),
    port: readPort(source.port, size),
    pirate: Boolean(source.pirate),
    keeper: Boolean(source.lighthouse),
  };
}
