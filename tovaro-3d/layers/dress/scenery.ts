/**
 * What stands around the camera and comes from no chunk: yards, places on the streets, hills. Each kind lists its
 * places; those in reach are built one after the other, a little in each frame, and kept until they are far behind.
 * The city draws them together with what its chunks have built.
 */

import type { Mesh } from 'three';
import { townJoins } from '../../art/kit/night-glow.ts';
import type { Grid } from '../../core/cells.ts';
import { JobQueue } from '../../core/frame.ts';
import { Pieces } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import type { CityModel } from '../../model/types.ts';
import type { Spot } from '../live/api.ts';
import type { DressFrame } from './api.ts';
import { Props } from './props.ts';
import type { Worker } from './workers.ts';

/** "never" is remembered; "not yet" waits for land that has not arrived, and is asked again. */
export type Answer = 'built' | 'never' | 'not yet';

export interface Beast extends Spot {
  kind: 'horse' | 'elephant';
  yaw: number;
}

/** Where a place is built, in tiles of the world. */
export interface Ground {
  props: Props;
  workers: Worker[];
  beasts: Beast[];
  city: CityModel;
  tileAt(x: number, y: number): string;
  quality: Quality;
}

export interface Place extends Spot {
  /** All that decides how it looks: with another key it is built anew. */
  key: string;
  /** How far it reaches from its middle to each side. */
  reach?: number;
  /** Yields between portions of work well below a millisecond. Tests of the land come first. */
  build(ground: Ground): Generator<void, Answer>;
}

/** A place that stands. */
export interface Standing {
  place: Place;
  workers: readonly Worker[];
  beasts: readonly Beast[];
  meshes: readonly Mesh[];
  /** Six numbers each: the boxes that hide a pet from the camera. */
  occluders: readonly number[];
}

/** Lists the places up to `reach` tiles around the view, or more, twice a second: what stands there may go on standing. */
export type List = (frame: DressFrame, reach: number) => Iterable<Place>;

/** The places of one kind. */
export interface Kind {
  /** Those in reach that stand, in the order of their list. */
  readonly near: readonly Standing[];
}

export interface Scenery {
  /** A further kind of places, up to `range` tiles around the view. */
  add(range: number, list: List): Kind;
  update(frame: DressFrame): void;
  /** What the city draws. */
  meshes(): readonly Mesh[];
  /** What the camera keeps out of. */
  obstacles(): readonly number[];
  dispose(): void;
}

/** What has been built meanwhile shows together: each time the city lists anew what it draws. */
const SCAN_EVERY = 0.5;
/** Places go a little farther out than they come. */
const BEYOND = 12;
/** Milliseconds a frame for what is new. */
const BUDGET = 2;

/** A place that fails is told to `report`, and left out. */
export function createScenery(quality: Quality, report: (error: unknown) => void): Scenery {
  const kinds: { near: Standing[]; range: number; list: List }[] = [];
  /** Null where nothing ever stands. */
  const known = new Map<string, Standing | null>();
  const queue = new JobQueue();
  // One place is built at a time, so all share the buffers that they are written into.
  const grid: Grid = { x: 0, z: 0, side: 1, across: 1 };
  const pieces = Pieces.joining(townJoins, grid, 'YXZ');
  let [scannedAt, frames] = [Number.NEGATIVE_INFINITY, 0];
  let all: Standing[] = [];
  let meshes: Mesh[] = [];
  let obstacles: number[] = [];

  function* build(key: string, place: Place, { city, tileAt }: DressFrame): Generator<void, void> {
    pieces.clear();
    const ground = { props: new Props(pieces, quality === 'low'), workers: [], beasts: [], city, tileAt, quality };
    try {
      const answer = yield* place.build(ground);
      if (answer === 'not yet') return;
      const { workers, beasts } = ground;
      if (answer === 'never') known.set(key, null);
      else {
        const group = yield* pieces.assemble();
        const meshes = [...group.children] as Mesh[];
        group.clear();
        known.set(key, { place, workers, beasts, meshes, occluders: pieces.occluders });
      }
    } catch (error) {
      known.set(key, null);
      report(error);
    }
  }

  function free({ meshes }: Standing): void {
    for (const { geometry } of meshes) geometry.dispose();
  }

  function scan(frame: DressFrame): void {
    const { at, city } = frame;
    const kept = new Set<string>();
    queue.keepRunning();
    for (const [i, kind] of kinds.entries()) {
      kind.near = [];
      for (const place of kind.list(frame, kind.range + BEYOND)) {
        const away = Math.max(Math.abs(place.x - at.x), Math.abs(place.z - at.z)) - (place.reach ?? 0);
        if (away > kind.range + BEYOND) continue;
        const key = `${city.iso3} ${i} ${place.key}`;
        kept.add(key);
        const standing = known.get(key);
        if (away > kind.range) continue;
        if (standing) kind.near.push(standing);
        else if (standing === undefined) queue.add(key, away, () => build(key, place, frame));
      }
    }
    for (const [key, standing] of known) {
      if (kept.has(key)) continue;
      if (standing) free(standing);
      known.delete(key);
    }
    const before = all;
    all = [...known.values()].filter((standing) => standing !== null);
    if (all.length === before.length && all.every((one, i) => one === before[i])) return;
    meshes = all.flatMap((standing) => standing.meshes);
    obstacles = all.flatMap((standing) => standing.occluders);
  }

  return {
    add(range, list) {
      const kind = { near: [], range, list };
      kinds.push(kind);
      return kind;
    },
    update(frame) {
      frames++;
      if (frame.t - scannedAt >= SCAN_EVERY) {
        scannedAt = frame.t;
        scan(frame);
      }
      // Little is done at a time, so that nobody has to wait until all pets are dressed.
      if (queue.size > 0 && (frame.heavy.claim() || frames % 2 === 0)) queue.run(BUDGET);
    },
    meshes: () => meshes,
    obstacles: () => obstacles,
    dispose() {
      queue.clear();
      for (const standing of known.values()) if (standing) free(standing);
      known.clear();
    },
  };
}
