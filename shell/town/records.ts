/** The records of a town as the server sends them. */

import type { Plan } from './plan.ts';
import type { Sea } from './sea.ts';
import type { Bounds, Rect, TileMap } from './tiles.ts';

export type Facing = 'north' | 'east' | 'south' | 'west';
export interface Spot {
  x: number;
  y: number;
}

/** A name per language, as the server keeps the names of places. */
export interface Name {
  zh: string;
  en: string;
  th: string;
}

/**
 * An official of kind 'workshop' names its craft in workshop, and layout holds the gate, square
 * and lanes of the market. The door is kept as its own spot because layMarket moves it, after the
 * building is added, to the tile just outside the gate.
 */
export interface Official extends Rect {
  id: string;
  kind: string;
  name: Name;
  facing: Facing;
  enterable: boolean;
  door: Spot;
  functions: string[];
  workshop?: string;
  layout?: { gate: Bounds; square: Bounds; streets: { lane: string; rect: Bounds }[] };
}

export interface Owner {
  key: string;
  petName: string;
  legion?: Legion;
}

export interface Legion {
  id: string;
  name: Name;
  color: string;
  emblem: string;
}

export interface Building {
  level: number;
  state: 'ready' | 'building';
  name?: string;
  style?: string;
  toLevel?: number;
  startedAt?: string;
  endsAt?: string;
  shop?: { name: string; open: boolean };
  portal?: number;
  yardFields?: string[];
  annexes?: (Rect & { id: string; level: number; facing: Facing; building: boolean })[];
}

export interface Plot extends Rect {
  id: string;
  zone: 'residential' | 'commercial';
  facing: Facing;
  mine: boolean;
  owner: Owner | null;
  building: Building | null;
  pvp?: { on: boolean };
}

export interface Field extends Rect {
  id: string;
  ground: string;
  yardKind?: string;
  crop?: object;
  /**
   * Null stands for a field without a tenant. The times are ISO strings, while growth counts up to
   * growMinutes: the temple's lotus has 240 of 240 and a ripeAt one hour before born, so it is
   * ripe from the start.
   */
  lease: null | {
    owner: Owner & { mine: boolean };
    until: string;
    seedId?: string;
    stage?: string;
    growth?: number;
    growMinutes?: number;
    ripeAt?: string;
    thirsty?: boolean;
  };
}

/**
 * The status decides the other fields: addStall sets npc just for 'npc', and gives an owner and
 * until just for 'rented'. Change them together, or a stall contradicts itself.
 */
export interface Stall extends Spot {
  id: string;
  facing: Facing;
  lane: string;
  status: 'free' | 'rented' | 'npc';
  owner: Owner | null;
  npc: boolean;
  until?: string;
}

export interface Node extends Spot {
  id: string;
  kind: string;
  tier?: number;
  owner?: { key: string; petName: string; color: string };
  legion?: Legion;
  stashFull?: boolean;
}

/**
 * addDistrict finds a district by its kind and uses the kind as id, so a further area of a known
 * kind is pushed onto bounds and makes no second record.
 */
export interface District {
  id: string;
  kind: string;
  name: Name;
  bounds: Bounds[];
  slots?: (Rect & { id: string; legion: Legion | null; size?: number })[];
}

export interface Region extends Bounds {
  id: string;
  kind: string;
}

/**
 * x and y are the corner, not the middle: a north gate opened at 50 has x 49, w 3 and h 1.
 */
export interface Gate extends Rect {
  id: string;
  side: Facing;
  name: Name;
}

export interface Camp {
  id: string;
  name: Name;
  bounds: Bounds;
  office: Rect & { id: string; kind: 'camp_office'; door: Spot };
}

/** Everything that stands in one town. */
export interface Town {
  iso3: string;
  name: string;
  seed: number;
  /** When the town was made: the times in its records count from here. */
  born: number;
  plan: Plan;
  map: TileMap;
  officials: Official[];
  plots: Plot[];
  fields: Field[];
  stalls: Stall[];
  nodes: Node[];
  districts: District[];
  regions: Region[];
  gates: Gate[];
  teleports: (Spot & { id: string; kind: string; name: Name })[];
  boats: { key: string; petName: string; ship: string; atSea: boolean }[];
  shipyard: object | null;
  /** The own fleet. */
  navy: object | null;
  camp: Camp | null;
  campSlots: object[];
  jobs: object[];
  /** The chart beyond the harbour, drawn when somebody sails out. */
  readonly sea: Sea;
  mines: (Spot & {
    id: string;
    kind: string;
    level: number;
    name: string;
    state: string;
    owner?: object;
    garrison?: object;
  })[];
}

/**
 * Takes milliseconds since the epoch, so callers add plain offsets to born. NaN or a time beyond
 * the range of Date throws a RangeError.
 */
export const iso = (ms: number): string => new Date(ms).toISOString();
