/**
 * The records that travel through the view. What the host sends is normalised once, at the door; the fields
 * named here can be trusted behind it, and all others pass through to the layer that knows them.
 *
 * Tiles: x to the east, y to the south. Tile (x, y) covers x … x + 1 and y … y + 1; its centre stands at
 * world (x + 0.5, 0, y + 0.5). Headings of the server are degrees, 0 = +x, 90 = +y.
 */

import type { Point } from '../core/motion.ts';
import type { Also, Unread } from '../core/outside.ts';
import type {
  BoatRecord,
  BuildingRecord,
  DistrictRecord,
  FieldRecord,
  GateRecord,
  LegionRecord,
  LookRecord,
  NodeRecord,
  OfficialRecord,
  OwnerRecord,
  PetPosition,
  PetState,
  PlotRecord,
  RegionRecord,
  SeaRecord,
  StallRecord,
  TaskDetail,
  TaskPhase,
  TaskRecord,
  TeleportRecord,
  TileBounds,
} from '../records.ts';

export type { Lang, TileBounds } from '../records.ts';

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

export type OfficialBuilding = Unread<OfficialRecord> & Named & TileRect & { kind: string };

export type PlotBuilding = Unread<BuildingRecord & Also<'nextLevel' | 'readyAt' | 'extras'>>;

export type Plot = Unread<PlotRecord & Also<'shop' | 'style' | 'teleport' | 'yardFields'>> &
  Named &
  TileRect & {
    building: PlotBuilding | null;
  };

/** What grows on a field. */
export interface FieldCrop {
  seedId: unknown;
  readyAt?: unknown;
  watered?: boolean;
  stage?: unknown;
  /** The share of the whole, from 0 to 1. */
  growth?: unknown;
}

export type Field = Unread<FieldRecord> &
  Named &
  TileRect & {
    lessee?: { key: unknown; mine: unknown } | null;
    crop?: FieldCrop | null;
  };

export type Stall = Unread<StallRecord & Also<'street'>> &
  Named & {
    x: number;
    y: number;
    owner: Unread<OwnerRecord> | null;
  };

export type ResourceNode = Unread<NodeRecord> &
  Named & {
    x: number;
    y: number;
    kind: string;
  };

export type Teleport = Unread<TeleportRecord> &
  Named & {
    x: number;
    y: number;
  };

/** A city as every layer reads it. A value: a merge of chunks yields a new one and leaves the old intact. */
export interface CityModel {
  iso3: string;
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
  regions: Unread<RegionRecord>[];
  boats: Unread<BoatRecord & Also<'kind' | 'out'>>[];
  teleports: Teleport[];
  gates: Unread<GateRecord>[];
  districts: Unread<DistrictRecord>[];
  officials: OfficialBuilding[];
  plots: Plot[];
  stalls: Stall[];
  nodes: ResourceNode[];
  fields: Field[];
  /** Nodes that a prepared model carries apart from its chunks; merges keep them in front. */
  baseNodes?: ResourceNode[];
  /** Harbour data of a prepared sea chart. */
  sea?: Unread<SeaRecord>;
  legionBases?: unknown;
}

/** A tile rectangle to ask the host for; `tiles` false refreshes only what changes on it. */
export interface ChunkRequest extends TileBounds {
  tiles: boolean;
}

export type PetTask = Unread<TaskRecord & Also<'id' | 'recipeId' | 'nodeId' | 'ship' | 'result'>> & {
  kind?: string;
  activity?: string;
  startedAt?: string;
  endsAt?: string;
  path?: Point[];
  from?: Point;
  to?: Point;
  phases?: Unread<TaskPhase>[];
  detail?: Unread<TaskDetail>;
};

export type PetPlace = Unread<PetPosition> & {
  x?: number;
  y?: number;
  scene?: string;
  inside?: string | null;
};

export type PetRecord = Unread<PetState> & {
  key: string;
  mine?: boolean;
  petName?: string;
  color?: string;
  look?: Unread<LookRecord>;
  pos: PetPlace;
  task: PetTask | null;
};

export type MePet = Unread<PetState> & {
  key?: string;
  level?: number;
  color?: string;
  name?: string;
  look?: Unread<LookRecord>;
  pos?: PetPlace;
  task?: PetTask | null;
};

export interface MeRecord {
  serverNow?: string | number;
  legion?: Unread<LegionRecord> | null;
  pet?: MePet;
}

/** How much of the picture host panels cover, in device-independent pixels. */
export interface ViewInsets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}
