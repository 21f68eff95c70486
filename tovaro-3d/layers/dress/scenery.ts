/**
 * What stands around the camera and comes from no chunk: yards, places on the streets, hills. Each kind lists its
 * places; those in reach are built one after the other, a little in each frame. They are kept until they are far behind
 * or the land around them changes. The city draws them together with what its chunks have built.
 */

import type { Mesh } from 'three';
import { townJoins } from '../../art/kit/night-glow.ts';
import type { Grid } from '../../core/cells.ts';
import { JobQueue } from '../../core/frame.ts';
import { clamp, type Spot } from '../../core/motion.ts';
import type { Unread } from '../../core/outside.ts';
import { Pieces } from '../../core/pieces.ts';
import type { Quality } from '../../core/quality.ts';
import { set } from '../../core/set.ts';
import { stampOf } from '../../model/chunks.ts';
import type { CityModel, TileRect } from '../../model/types.ts';
import type { DressFrame } from './api.ts';
import { Props } from './props.ts';
import { type Worker, workOf } from './workers.ts';

/**
 * "never" is remembered until the land changes; "not yet" waits for land that has not arrived, and is asked again.
 */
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
  /** What has stood here until now, before the land around it changed. */
  before: DressPlace | undefined;
}

export interface DressPlace extends Spot {
  /** Which place it is: one with another key is another place. */
  key: string;
  /** What decides how it looks besides the land around it: when that changes, it is built anew. */
  look?: string;
  /** How far it reaches from its middle to each side. */
  reach?: number;
  /** Yields between portions of work well below a millisecond. Tests of the land come first. */
  build(ground: Ground): Generator<void, Answer>;
}

/** A place that stands. */
interface Standing {
  place: DressPlace;
  workers: readonly Worker[];
  beasts: readonly Beast[];
  meshes: readonly Mesh[];
  /** Six numbers each: the boxes that hide a pet from the camera. */
  occluders: readonly number[];
  /** Whether it has been drawn, or what stood here before it. */
  shown: boolean;
}

/** Lists the places up to `reach` tiles around the view, or more, now and then: what stands there may go on standing. */
type List = (frame: DressFrame, reach: number) => Iterable<DressPlace>;

/** The places of one kind. */
interface Kind {
  /** Those in reach that stand, in the order of their list. */
  readonly near: readonly Standing[];
}

export interface Scenery {
  /** Somebody waits for a place: they are looked for in the next frame. */
  hurry(): void;
  /**
   * A further kind of places, up to `range` tiles around the view. Those that belong together show together, once all
   * in reach stand whose land has arrived.
   */
  add(range: number, list: List, together?: boolean): Kind;
  update(frame: DressFrame): void;
  /** What the city draws. */
  meshes(): readonly Mesh[];
  /** What the camera keeps out of. */
  obstacles(): readonly number[];
  dispose(): void;
}

/** What has been built meanwhile shows together: each time the city lists anew what it draws. */
const SCAN_EVERY = 0.5;
/** … and this often while the view rests and nothing new has come. */
const REST_EVERY = 2;
/** Places go a little farther out than they come. */
const BEYOND = 12;
/** Milliseconds a frame for what is new … */
const BUDGET = 2;
/** … or for hills that have never stood: land that rises before one's eyes is worse than a slower frame … */
const HURRY = 6;
/** … which nobody sees before the first picture. */
const UNSEEN = 16;
/** How far around a place the land matters to it. */
const AROUND = 12;

/** The new ones, but for those whom `keyOf` cannot tell from an old one: they go on with what they are doing. */
export function carryOn<T>(next: readonly T[], before: readonly T[], keyOf: (one: T) => string): T[] {
  const old = new Map(before.map((one) => [keyOf(one), one]));
  return next.map((one) => {
    const key = keyOf(one);
    const same = old.get(key);
    old.delete(key);
    return same ?? one;
  });
}

/** A place whose answer is known, and the land for which it was given. */
interface Known {
  /** Null where nothing stands. */
  standing: Standing | null;
  /** In this city the land has its stamp. */
  city: CityModel;
  stamp: string;
  land: string;
  look: string | undefined;
}

/** Another one tells that something may have changed around a place. */
function landStamp(city: CityModel, { x, z, reach = 0, look = '' }: DressPlace): string {
  const r = reach + AROUND;
  return `${stampOf(city, { x0: x - r, y0: z - r, x1: x + r, y1: z + r })} ${look}`;
}

/** All that a place has to make way for: the ground, what stands near, and the town's gates, whose streets run far. */
function landAround(city: CityModel, { x, z, reach = 0 }: DressPlace): string {
  const { grid, width, height, officials, gates, nodes, stalls } = city;
  const r = Math.ceil(reach + AROUND);
  // A place outside the map goes by the nearest edge.
  const span = (at: number, side: number) => [clamp(at - r, 0, side - 1), clamp(at + r, 1, side)] as const;
  const [x0, x1] = span(Math.floor(x), width);
  const rows = grid.slice(...span(Math.floor(z), height)).map((row) => row.slice(x0, x1));
  const isNear = (one: Unread<TileRect>) =>
    Math.abs(Number(one.x) - x) < r + Number(one.w ?? 1) && Math.abs(Number(one.y) - z) < r + Number(one.h ?? 1);
  const things: Unread<TileRect & { facing: unknown }>[] = [
    ...gates,
    ...officials.filter((one) => one.kind === 'gate' || isNear(one)),
    ...[...nodes, ...stalls].filter(isNear),
  ];
  return [...rows, ...things.map(({ x, y, w, h, facing }) => [x, y, w, h, facing].join())].join(' ');
}

/** A place that fails is told to `report`, and left out. */
export function createScenery(quality: Quality, report: (error: unknown) => void): Scenery {
  const kinds: { near: Standing[]; range: number; list: List; together: boolean }[] = [];
  const known = new Map<string, Known>();
  /** Places that were tried in vain, with the land that had arrived by then. */
  const waiting = new Map<string, string>();
  const queue = new JobQueue();
  // One place is built at a time, so all share the buffers that they are written into.
  const grid: Grid = { x: 0, z: 0, side: 1, across: 1 };
  const pieces = Pieces.joining(townJoins, grid, 'YXZ');
  let [scannedAt, frames] = [Number.NEGATIVE_INFINITY, 0];
  /** What the last scan went by, and whether some place has been answered since. */
  const seen = { city: null as CityModel | null, x: 0, z: 0 };
  let answered = false;
  /** The view has opened or jumped: of what shows together, so many places have still to be looked at. */
  let missing = 0;
  let all: Standing[] = [];
  /** The city draws them until it has taken in what came instead: in the next frame. */
  let gone: Standing[] = [];
  let meshes: Mesh[] = [];
  let obstacles: number[] = [];

  function* build(key: string, place: DressPlace, { city, tileAt }: DressFrame): Generator<void, void> {
    const [before, stamp, land] = [known.get(key), landStamp(city, place), landAround(city, place)];
    // Hosts repeat their records, and most changes leave a place as it is.
    if (before?.land === land && before.look === place.look) {
      set(before, { city, stamp });
      return;
    }
    yield;
    pieces.clear();
    const ground: Ground = {
      props: new Props(pieces, quality === 'low'),
      workers: [],
      beasts: [],
      city,
      tileAt,
      quality,
      before: before?.standing?.place,
    };
    let standing: Standing | null = null;
    try {
      const answer = yield* place.build(ground);
      if (answer === 'not yet') {
        answered ||= waiting.get(key) !== stamp;
        waiting.set(key, stamp);
        return;
      }
      if (answer === 'built') {
        const { beasts } = ground;
        const workers = carryOn(ground.workers, before?.standing?.workers ?? [], workOf);
        const group = yield* pieces.assemble();
        const meshes = [...group.children] as Mesh[];
        group.clear();
        const shown = before?.standing?.shown === true;
        standing = { place, workers, beasts, meshes, occluders: pieces.occluders, shown };
      }
    } catch (error) {
      report(error);
    }
    known.set(key, { standing, city, stamp, land, look: place.look });
    answered = true;
  }

  function free(some: readonly Standing[]): void {
    for (const { meshes } of some) for (const { geometry } of meshes) geometry.dispose();
  }

  function isDue({ t, at: { x, z }, city }: DressFrame): boolean {
    const rests = !answered && city === seen.city && Math.hypot(x - seen.x, z - seen.z) < 1;
    return t - scannedAt >= (rests ? REST_EVERY : SCAN_EVERY);
  }

  function scan(frame: DressFrame): void {
    const { at, city } = frame;
    set(seen, { city, x: at.x, z: at.z });
    answered = false;
    let [fresh, old] = [0, 0];
    const kept = new Set<string>();
    const before = new Set(all);
    const early = new Set<Standing>();
    queue.keepRunning();
    for (const [i, kind] of kinds.entries()) {
      kind.near = [];
      let whole = true;
      for (const place of kind.list(frame, kind.range + BEYOND)) {
        const away = Math.max(Math.abs(place.x - at.x), Math.abs(place.z - at.z)) - (place.reach ?? 0);
        if (away > kind.range + BEYOND) continue;
        const key = `${city.iso3} ${i} ${place.key}`;
        kept.add(key);
        if (away > kind.range) continue;
        const one = known.get(key);
        // What no longer fits goes on standing until its successor is there.
        if (one?.standing) kind.near.push(one.standing);
        const stamp = one?.city === city && one.look === place.look ? one.stamp : landStamp(city, place);
        if (one?.stamp === stamp) one.city = city;
        const isKnown = one !== undefined || waiting.get(key) === stamp;
        whole &&= isKnown;
        const isNew = kind.together && !isKnown;
        if (isNew) fresh++;
        else if (kind.together && one) old++;
        if (one?.stamp === stamp) continue;
        // What shows together is the land itself: it comes first, unless it still waits for more of it.
        const isFirst = kind.together && (one !== undefined || isNew);
        queue.add(key, isFirst ? away - kind.range : away, function* () {
          yield* build(key, place, frame);
          if (isNew && missing > 0 && --missing === 0) hurry();
        });
      }
      if (kind.together && !whole) for (const one of kind.near) if (!one.shown) early.add(one);
    }
    missing = fresh > (missing > 0 ? 0 : old) ? fresh : 0;
    for (const keys of [known, waiting]) for (const key of keys.keys()) if (!kept.has(key)) keys.delete(key);
    all = [...known.values()].flatMap(({ standing }) => (standing && !early.has(standing) ? standing : []));
    for (const one of all) one.shown = true;
    const added = all.filter((one) => !before.delete(one));
    if (added.length + before.size === 0) return;
    gone = [...before];
    meshes = all.flatMap((standing) => standing.meshes);
    obstacles = all.flatMap((standing) => standing.occluders);
  }

  function hurry(): void {
    scannedAt = Number.NEGATIVE_INFINITY;
  }

  return {
    add(range, list, together = false) {
      const kind = { near: [], range, list, together };
      kinds.push(kind);
      return kind;
    },
    hurry,
    update(frame) {
      frames++;
      free(gone);
      gone = [];
      if (isDue(frame)) {
        scannedAt = frame.t;
        scan(frame);
      }
      // Little is done at a time, so that nobody has to wait until all pets are dressed.
      if (queue.size > 0 && (missing > 0 || frame.heavy.claim() || frames % 2 === 0))
        queue.run(missing === 0 ? BUDGET : frame.seen ? HURRY : UNSEEN);
    },
    meshes: () => meshes,
    obstacles: () => obstacles,
    dispose() {
      queue.clear();
      free([...all, ...gone]);
      known.clear();
    },
  };
}
