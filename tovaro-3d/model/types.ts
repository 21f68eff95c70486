/**
 * The records that travel through the view. What the host sends is normalised once, at the door; the fields
 * named here can be trusted behind it, and all others pass through to the layer that knows them.
 *
 * Tiles: x to the east, y to the south. Tile (x, y) covers x … x + 1 and y … y + 1; its centre stands at
 * world (x + 0.5, 0, y + 0.5). Headings of the server are degrees, 0 = +x, 90 = +y.
 */

import type { Point } from '../core/motion.ts';
import type { Outside } from '../core/outside.ts';

export type Lang = 'zh' | 'en' | 'th' | 'my';

/** A rectangle of tiles with its top-left tile. */
export interface TileRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** What the host can be told of by its id. */
export interface Named {
  id: string;
  /** The id as it was sent, where that was no text. */
  sentId?: string | number | null;
}

/** Inclusive corner tiles. */
export interface TileBounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

export interface OfficialBuilding extends Outside, Named, TileRect {
  kind: string;
  facing?: string;
}

export interface PlotBuilding extends Outside {
  level?: number;
  state?: string;
}

export interface Plot extends Outside, Named, TileRect {
  facing?: string;
  building: PlotBuilding | null;
}

export interface Field extends Outside, Named, TileRect {
  lessee?: { key: unknown; petName: unknown; mine: unknown; until: unknown } | null;
  crop?: Outside | null;
}

export interface Stall extends Outside, Named {
  x: number;
  y: number;
  facing?: string;
  owner: Outside | null;
}

export interface ResourceNode extends Outside, Named {
  x: number;
  y: number;
  kind: string;
}

export interface Teleport extends Outside, Named {
  x: number;
  y: number;
}

/** A city as every layer reads it. A value: a merge of chunks yields a new one and leaves the old intact. */
export interface CityModel {
  iso3: string;
  name: string;
  theme: string;
  width: number;
  height: number;
  /** One text per map row, one character per tile; a blank is a tile that has not arrived. */
  grid: string[];
  /** Absent for a city that came whole; readers take 32 then. */
  chunkSize?: number;
  chunked: boolean;
  /** Rebuild stamps: a counter per chunk key ("3,5"), and under "*" the time of the last change of the whole city. */
  ver: Record<string, number>;
  legend?: Record<string, string>;
  regions: Outside[];
  boats: Outside[];
  teleports: Teleport[];
  gates: Outside[];
  districts: Outside[];
  officials: OfficialBuilding[];
  plots: Plot[];
  stalls: Stall[];
  nodes: ResourceNode[];
  fields: Field[];
  /** Nodes that a prepared model carries apart from its chunks; merges keep them in front. */
  baseNodes?: ResourceNode[];
  /** Harbour data of a prepared sea chart. */
  sea?: Outside;
  legionBases?: unknown;
}

/** A tile rectangle to ask the host for; `tiles` false refreshes only what changes on it. */
export interface ChunkRequest extends TileBounds {
  tiles: boolean;
}

export interface PetTask extends Outside {
  kind?: string;
  activity?: string;
  startedAt?: string;
  endsAt?: string;
  path?: Point[];
  from?: Point;
  to?: Point;
  phases?: Outside[];
  detail?: Outside;
}

export interface PetPlace extends Outside {
  x?: number;
  y?: number;
  scene?: string;
  inside?: string | null;
}

export interface PetRecord extends Outside {
  key: string;
  mine?: boolean;
  petName?: string;
  color?: string;
  look?: Outside;
  pos: PetPlace;
  task: PetTask | null;
}

export interface MePet extends Outside {
  key?: string;
  level?: number;
  color?: string;
  name?: string;
  look?: Outside;
  pos?: PetPlace;
  task?: PetTask | null;
  queue?: PetTask[];
}

export interface MeRecord extends Outside {
  serverNow?: string | number;
  legion?: Outside | null;
  pet?: MePet;
}

/** How much of the picture host panels cover, in device-independent pixels. */
export interface ViewInsets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}
