/**
 * Pets that stand on one tile make room for each other. Who stands there stays: whoever comes takes a free place and
 * walks to it, the own pet on the side of the camera, where nobody steps before it.
 */

import { footingAt, standingAt } from '../../../art/env/standing.ts';
import { type Point, type Spot, shortAngle } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import type { CityContext } from '../context.ts';
import { PET, streetsOf, walkableAt } from '../paths.ts';
import type { PetEntry } from './pet.ts';

/** A pet is about 1.2 tiles wide. */
const ROOM = 1.35;
/** Two that work need some for their benches. */
const BENCH_ROOM = 1.9;
/** How far before a pet the middle of its bench stands, and what others keep from there. */
const BENCH = { ahead: 1.5, room: 1.65 };
/** Farther from its tile nobody stands. */
const FARTHEST = 16;
/** How far a crowd reaches, by the root of its number. */
const WIDENS = 0.85;
/** The camera may turn this far before those who stand before the own pet now step aside. */
const PATIENCE = 1.2;
/** How far to each side nobody stands between the own pet and the camera. */
const VIEW = 1.6;
/** Tiles before the end of its way at which a pet looks for its place there. */
const ARRIVING = 4;
/** Tiles per second to a place, and back to the middle of the road. */
const PACE = { there: 1.5, back: 0.8 };
/** Records may move a pet by so many tiles at once: it walks there, too. Faster than this is no walk any more. */
const CORRECTED = 4;
const FAST = 5;
/** Places are looked over once in so many frames, and whenever somebody has come, gone or stopped. */
const EVERY = 12;

const MIDDLE: Spot = { x: 0, z: 0 };
const BESIDE = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
] as const;

/** The unit vector from a tile to the nearest one that can be walked on. */
function towardLand(ctx: CityContext, cx: number, cz: number): Spot {
  let best = Number.POSITIVE_INFINITY;
  let found: Spot = { x: 0, z: 1 };
  for (let dz = -12; dz <= 12; dz++)
    for (let dx = -12; dx <= 12; dx++) {
      const d = dx * dx + dz * dz;
      if (d === 0 || d >= best || !walkableAt(ctx, cx + dx, cz + dz)) continue;
      best = d;
      found = { x: dx / Math.sqrt(d), z: dz / Math.sqrt(d) };
    }
  return found;
}

/**
 * Tells which tiles one reaches from a tile without leaving its surroundings: not through water and walls, nor through
 * houses and yards, unless one stands in them already.
 */
function groundAround(ctx: CityContext, cx: number, cz: number): (spot: Spot) => boolean {
  const streets = streetsOf(ctx);
  const isBuilt = (x: number, z: number) => footingAt(streets, x, z) === 'closed';
  const keyOf = (x: number, z: number) => 100 * (z - cz) + x - cx;
  let known = -1;
  let reached = new Set<number>();

  function look(reach: number): void {
    known = reach;
    reached = new Set(walkableAt(ctx, cx, cz) ? [keyOf(cx, cz)] : []);
    const open: [x: number, z: number, built: boolean][] = [[cx, cz, isBuilt(cx, cz)]];
    for (const [x, z, built] of open)
      for (const [dx, dz] of BESIDE) {
        const [tx, tz] = [x + dx, z + dz];
        if (Math.max(Math.abs(tx - cx), Math.abs(tz - cz)) > reach || reached.has(keyOf(tx, tz))) continue;
        const next = isBuilt(tx, tz);
        if ((next && !built) || !walkableAt(ctx, tx, tz)) continue;
        reached.add(keyOf(tx, tz));
        open.push([tx, tz, next]);
      }
  }

  return (spot) => {
    const [x, z] = [Math.floor(cx + spot.x + 0.5), Math.floor(cz + spot.z + 0.5)];
    const far = Math.max(Math.abs(x - cx), Math.abs(z - cz));
    // Hardly anybody ever has to look for a place far away.
    if (far > known) look(Math.min(FARTHEST + 1, 2 * far + 1));
    return reached.has(keyOf(x, z));
  };
}

const RINGS = Math.floor(FARTHEST / (ROOM / 2)) + 1;

/** The places on a ring around a tile, from a direction on alternately to either side. */
function ringOf(ring: number, base: number): Spot[] {
  const r = (ring * ROOM) / 2;
  const n = r === 0 ? 1 : Math.max(6, Math.round((2 * Math.PI * r) / 0.5));
  return Array.from({ length: n }, (_, q) => {
    const a = base + ((q % 2 ? 1 : -1) * Math.ceil(q / 2) * 2 * Math.PI) / n;
    return { x: r * Math.cos(a), z: r * Math.sin(a) };
  });
}

/** The first of those that lie nearest to a place. */
function nearest(spots: readonly Spot[], { x, z }: Spot): Spot | undefined {
  let best = Number.POSITIVE_INFINITY;
  let found: Spot | undefined;
  for (const spot of spots) {
    const far = Math.hypot(spot.x - x, spot.z - z);
    if (far > best - 0.01) continue;
    best = far;
    found = spot;
  }
  return found;
}

/** Where a pet stands on its tile, and how far it has come on its way there. */
interface Place {
  tile: string;
  spot: Spot;
  at: Spot;
  /** Its place, or the middle of the road once it has left. */
  goal: Spot;
  entry: PetEntry;
}

/** What an entry said in the last frame: it has changed since. */
type Look = Pick<PetEntry, 'x' | 'y' | 'moving' | 'record'>;

/** The pets of one tile, and what their places depend on. */
interface Crowd {
  keys: string;
  /** Those for whom there is no room. */
  left: ReadonlySet<string>;
  /** Whether the own pet is among them, and the direction that they stand in, seen from the camera. */
  own: boolean;
  base: number;
  city: CityContext['data']['city'];
  chunks: number;
}

const lookOf = ({ x, y, moving, record }: PetEntry): Look => ({ x, y, moving, record });

const worksAtBench = ({ record: { task } }: PetEntry) => Boolean(task && isCrafting(task));

/** The tile on which a pet stands, or will in a moment. */
function goalOf({ moving, record, x, y }: PetEntry): Point | null {
  if (!moving) return { x, y };
  const end = record.task?.path?.at(-1);
  return end && Math.hypot(end.x - x, end.y - y) < ARRIVING ? end : null;
}

interface Crowds {
  /** In every frame. Without `dt` everybody is there at once. */
  update(entries: readonly PetEntry[], dt?: number): void;
  /** How far beside its tile a pet stands. */
  spotOf(key: string): Spot;
  /** Whether so many stand around its tile that there is no room for it. */
  isLeftOut(entry: PetEntry): boolean;
}

/** Tells when somebody has come, gone or stopped. */
function standingOf(entries: readonly PetEntry[]): number {
  let sum = entries.length;
  for (const { x, y, moving } of entries) if (!moving) sum = (31 * sum + Math.round(16 * x + 50_000 * y)) | 0;
  return sum;
}

export function createCrowds(ctx: CityContext): Crowds {
  /** In the order in which they came. */
  const places = new Map<string, Place>();
  const looks = new Map<string, Look>();
  let crowds = new Map<string, Crowd>();
  let standing = 0;
  const left = new Set<string>();

  /**
   * Gives everybody a place on a tile; those that are left find none. `guest` is where the own pet stands among them,
   * though its tile is another.
   */
  function settle(tile: string, group: readonly PetEntry[], base: number, guest: Spot | null): Set<string> {
    const [cx, cz] = tile.split(',').map(Number) as [number, number];
    const taken: { spot: Spot; mine: boolean; works: boolean; bench: Spot | null }[] = [];
    if (guest) taken.push({ spot: { x: guest.x - cx, z: guest.z - cz }, mine: true, works: false, bench: null });
    const streets = streetsOf(ctx);
    const [camX, camZ] = [-Math.cos(base), -Math.sin(base)];
    const isBefore = (spot: Spot, own: Spot) => {
      const [dx, dz] = [spot.x - own.x, spot.z - own.z];
      return dx * camX + dz * camZ > 0.3 && Math.abs(dx * camZ - dz * camX) < VIEW;
    };
    const isOpen = ({ x, z }: Spot) => standingAt(streets, cx + x + 0.5, cz + z + 0.5, PET).length === 0;
    const isGround = groundAround(ctx, cx, cz);
    /** All nearer rings are full. */
    let free = 0;
    const isFree = (entry: PetEntry, stands: boolean) => {
      const works = worksAtBench(entry);
      return (spot: Spot) =>
        taken.every(({ spot: other, mine, works: alike, bench }) => {
          const room = works && alike ? BENCH_ROOM : ROOM;
          return (
            (other.x - spot.x) ** 2 + (other.z - spot.z) ** 2 > room ** 2 - 1e-6 &&
            // A bench finds its own room between those who are there.
            !(bench && !stands && Math.hypot(bench.x - spot.x, bench.z - spot.z) < BENCH.room) &&
            !(mine && isBefore(spot, other)) &&
            !(entry.mine && isBefore(other, spot))
          );
        }) &&
        isGround(spot) &&
        isOpen(spot);
    };

    function take(entry: PetEntry, spot: Spot): void {
      const works = worksAtBench(entry);
      const pet = works && !entry.moving && ctx.pets.get(entry.key);
      const [sin, cos] = pet ? [Math.sin(pet.yaw), Math.cos(pet.yaw)] : [0, 0];
      const bench = pet ? { x: spot.x + BENCH.ahead * sin, z: spot.z + BENCH.ahead * cos } : null;
      taken.push({ spot, mine: entry.mine, works, bench });
      const known = places.get(entry.key);
      if (known?.tile === tile) {
        known.spot = spot;
        return;
      }
      places.delete(entry.key);
      places.set(entry.key, { tile, spot, at: known?.at ?? (entry.moving ? MIDDLE : spot), goal: spot, entry });
    }

    /** Null where there is no room any more. */
    function find(entry: PetEntry): Spot | null {
      if (group.length === 1 && isOpen(MIDDLE)) return MIDDLE;
      const at = places.get(entry.key)?.at ?? MIDDLE;
      const from = { x: entry.x + at.x - cx, z: entry.y + at.z - cz };
      const fits = isFree(entry, false);
      if (entry.mine) {
        const near = { x: 0.35 * camX, z: 0.35 * camZ };
        if (fits(near)) return near;
      }
      const own = group.some(({ mine }) => mine);
      for (let ring = entry.mine ? 0 : Math.max(free, own ? 2 : 0); ring < RINGS; ring++) {
        const spots = ringOf(ring, entry.mine ? base + Math.PI : base).filter(fits);
        // Whoever walks takes the nearest; the others have been there before one looked.
        const spot = entry.moving ? nearest(spots, from) : spots[0];
        if (spot) return spot;
        if (!entry.mine && !worksAtBench(entry)) free = ring + 1;
      }
      return lineUp();
    }

    let land: Spot | undefined;

    /** On a rock in the sea they stand in a line towards the land, but not through what is built there. */
    function lineUp(): Spot | null {
      land ??= towardLand(ctx, cx, cz);
      let isAshore = false;
      for (let far = 0; far < FARTHEST; far += ROOM) {
        const spot = { x: land.x * far, z: land.z * far };
        const [x, z] = [Math.floor(cx + spot.x + 0.5), Math.floor(cz + spot.z + 0.5)];
        const isClosed = footingAt(streets, x, z) === 'closed' && !'ws'.includes(ctx.tileAt(x, z));
        if (isAshore && isClosed) return null;
        isAshore ||= !isClosed;
        if (taken.every(({ spot: other }) => Math.hypot(other.x - spot.x, other.z - spot.z) > ROOM - 1e-6)) return spot;
      }
      return null;
    }

    const stands = (entry: PetEntry) => places.get(entry.key)?.tile === tile;
    const before = group.filter(stands);
    if (before.length > 1) {
      const order = new Map([...places.keys()].map((key, i) => [key, i]));
      before.sort((a, b) => order.get(a.key)! - order.get(b.key)!);
    }
    const rest = group.filter((entry) => !stands(entry)).sort((a, b) => (a.key < b.key ? -1 : 1));
    const first = (some: readonly PetEntry[]) => [...some].sort((a, b) => Number(b.mine) - Number(a.mine));
    const leaving: PetEntry[] = [];
    for (const entry of first(before)) {
      const { spot } = places.get(entry.key)!;
      if (isFree(entry, true)(spot)) take(entry, spot);
      else leaving.push(entry);
    }
    const left = new Set<string>();
    for (const entry of [...leaving, ...first(rest)]) {
      const spot = find(entry) ?? (entry.mine ? MIDDLE : null);
      if (spot) take(entry, spot);
      else left.add(entry.key);
    }
    return left;
  }

  /** A record that moves a pet a little, or a walk that ends beside its tile, leaves it where one sees it: it walks there. */
  function correct(entry: PetEntry, dt: number): void {
    const { key, x, y, moving, record } = entry;
    const place = places.get(key);
    if (place) place.entry = entry;
    const last = looks.get(key);
    if (!last) {
      looks.set(key, lookOf(entry));
      return;
    }
    if (x === last.x && y === last.y && moving === last.moving && record === last.record) return;
    const goesOn = last.moving && moving && last.record === record;
    const jump = goesOn ? 0 : Math.hypot(last.x - x, last.y - y);
    if (jump > FAST * dt + 0.05 && jump <= CORRECTED) {
      const before = place?.at ?? MIDDLE;
      const at = { x: before.x + last.x - x, z: before.z + last.y - y };
      if (place) place.at = at;
      else places.set(key, { tile: '', spot: MIDDLE, at, goal: MIDDLE, entry });
    }
    set(last, { x, y, moving, record });
  }

  /** Whoever is on its way goes on; nobody is faster than a quick walk. */
  function walk(place: Place, dt: number): void {
    const { at, goal, entry } = place;
    const far = dt * (entry.moving ? PACE.back : PACE.there);
    const [dx, dz] = [goal.x - at.x, goal.z - at.z];
    const gap = Math.hypot(dx, dz);
    place.at = gap > far ? { x: at.x + (dx * far) / gap, z: at.z + (dz * far) / gap } : goal;
  }

  function lookOver(entries: readonly PetEntry[]): void {
    const tiles = new Map<string, PetEntry[]>();
    const goals = new Map<string, string>();
    for (const entry of entries) {
      const goal = goalOf(entry);
      if (!goal) continue;
      const tile = `${Math.round(goal.x)},${Math.round(goal.y)}`;
      goals.set(entry.key, tile);
      const known = tiles.get(tile);
      if (known) known.push(entry);
      else tiles.set(tile, [entry]);
    }
    const next = new Map<string, Crowd>();
    const { position } = ctx.camera;
    const me = entries.find(({ mine, moving }) => mine && !moving);
    const mySpot = me && (places.get(me.key)?.spot ?? MIDDLE);
    for (const [tile, group] of tiles) {
      const last = crowds.get(tile);
      const isAmong = (entry: PetEntry) => {
        const [x, z] = tile.split(',').map(Number) as [number, number];
        return Math.hypot(entry.x - x, entry.y - z) < WIDENS * Math.sqrt(group.length);
      };
      const own = group.find(({ mine }) => mine) ?? (me && isAmong(me) ? me : undefined);
      const guest = own && mySpot && !group.includes(own) ? { x: own.x + mySpot.x, z: own.y + mySpot.z } : null;
      let base = own ? Math.atan2(own.y + 0.5 - position.z, own.x + 0.5 - position.x) : 0.6;
      if (own && last?.own && Math.abs(shortAngle(base - last.base)) <= PATIENCE) base = last.base;
      const keys = [...group.map((entry) => entry.key + (worksAtBench(entry) ? '*' : '')), guest?.x, guest?.z].join(
        '|',
      );
      const { city } = ctx.data;
      const chunks = ctx.chunks.size;
      if (last?.keys === keys && last.base === base && last.city === city && last.chunks === chunks) {
        next.set(tile, last);
        continue;
      }
      const left = settle(tile, group, base, guest);
      next.set(tile, { keys, left, own: own !== undefined, base, city, chunks });
    }
    crowds = next;
    left.clear();
    for (const crowd of crowds.values()) for (const key of crowd.left) left.add(key);
    const seen = new Set<string>();
    for (const entry of entries) {
      seen.add(entry.key);
      const place = places.get(entry.key);
      if (!place) continue;
      const stays = goals.get(entry.key) === place.tile;
      place.goal = stays ? place.spot : MIDDLE;
      if (!stays && place.at === MIDDLE) places.delete(entry.key);
    }
    for (const known of [places, looks]) for (const key of known.keys()) if (!seen.has(key)) known.delete(key);
  }

  return {
    update(entries, dt = Number.POSITIVE_INFINITY) {
      for (const entry of entries) correct(entry, dt);
      const now = standingOf(entries);
      if (now !== standing || ctx.tick % EVERY === 0) lookOver(entries);
      standing = now;
      for (const place of places.values()) if (place.at !== place.goal) walk(place, dt);
    },
    spotOf: (key) => places.get(key)?.at ?? MIDDLE,
    isLeftOut: ({ key, moving }) => !moving && left.has(key),
  };
}
