/** A city's sea chart as the server summarises it; the tiles come in chunks. */

import { finite, isRecord, list, type Outside, record, text } from '../../core/outside.ts';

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
  zones: Outside[];
  islands: Outside[];
  /** Fishing spots. */
  spots: Outside[];
  wrecks: Outside[];
  /** Resource points on the islands. */
  nodes: Outside[];
  port: Outside;
  /** A pirate stands at the cove, a keeper at the lighthouse. */
  pirate: boolean;
  keeper: boolean;
}

/** Null for a record without a readable sea. */
export function parseSummary(message: unknown): SeaSummary | null {
  const source = record(message);
  const sea = record(source.sea);
  const width = finite(sea.width, 0);
  if (width <= 0) return null;
  const height = Math.max(0, finite(sea.height, 0));
  const scene = text(sea.scene);
  const records = (name: string) => list(source[name]).filter(isRecord);
  return {
    iso3: text(sea.city) || scene.split('~')[0]!,
    scene,
    width,
    height,
    chunkSize: finite(sea.chunkSize, 0) || 32,
    tilesHash: text(sea.tilesHash),
    zones: records('zones'),
    islands: records('islands'),
    spots: records('fishingSpots'),
    wrecks: records('wrecks'),
    nodes: records('nodes'),
    port: isRecord(source.port)
      ? source.port
      : { x: width - 40, y: height / 2, pier: { x0: 0, y0: 0, x1: 0, y1: 0 }, berths: [] },
    pirate: Boolean(source.pirate),
    keeper: Boolean(source.lighthouse),
  };
}
