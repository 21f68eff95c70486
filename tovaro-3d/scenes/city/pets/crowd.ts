/**
 * Pets that stand on one tile make room for each other. Who stands there stays: whoever comes takes a free place and
 * walks to it, the own pet on the side of the camera, where nobody steps before it.
 */

import { standingAt } from '../../../art/env/standing.ts';
import { type Point, type Spot, shortAngle } from '../../../core/motion.ts';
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
const FARTHEST = 6;
/** The camera may turn this far before those who stand before the own pet now step aside. */
const PATIENCE = 1.2;
/** How far to each side nobody stands between the own pet and the camera. */
const VIEW = 1.6;
/** Tiles before the end of its way at which a pet looks for its place there. */
const ARRIVING = 3;
/** Tiles per second to a place, and back to the middle of the road. */
const PACE = { there: 1.5, back: 0.8 };
/** Records may move a pet by so many tiles at once: it walks there, too. Faster than this is no walk any more. */
const CORRECTED = 2;
const FAST = 5;
/** Places are looked over once in so many frames, and whenever somebody has come, gone or stopped. */
const EVERY = 12;

const MIDDLE: Spot = { x: 0, z: 0 };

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

/** Ring by ring, each from a direction on alternately to either side. */
function* rings(base: number, from: number): Generator<Spot[]> {
  for (let r = from; r <= FARTHEST; r += ROOM / 2) {
    const n = r === 0 ? 1 : Math.max(6, Math.round((2 * Math.PI * r) / 0.5));
    yield Array.from({ length: n }, (_, q) => {
      const a = base + ((q % 2 ? 1 : -1) * Math.ceil(q / 2) * 2 * Math.PI) / n;
      return { x: r * Math.cos(a), z: r * Math.sin(a) };
    });
  }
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
  /** As it was when places were last looked over. */
  entry: PetEntry;
}

/** The pets of one tile, and what their places depend on. */
interface Crowd {
  keys: string;
  /** Whether the own pet is among them, and the direction that they stand in, seen from the camera. */
  own: boolean;
  base: number;
  city: CityContext['data']['city'];
  chunks: number;
}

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
  let crowds = new Map<string, Crowd>();
  let standing = 0;
  /** Seconds since places were looked over. */
  let waited = 0;

  function settle(tile: string, group: readonly PetEntry[], base: number): void {
    const [cx, cz] = tile.split(',').map(Number) as [number, number];
    const taken: { spot: Spot; entry: PetEntry; bench: Spot | null }[] = [];
    const streets = streetsOf(ctx);
    const [camX, camZ] = [-Math.cos(base), -Math.sin(base)];
    const isBefore = (spot: Spot, own: Spot) => {
      const [dx, dz] = [spot.x - own.x, spot.z - own.z];
      return dx * camX + dz * camZ > 0.3 && Math.abs(dx * camZ - dz * camX) < VIEW;
    };
    const isOpen = ({ x, z }: Spot) => standingAt(streets, cx + x + 0.5, cz + z + 0.5, PET).length === 0;
    const isFree = (entry: PetEntry, stands: boolean) => (spot: Spot) =>
      walkableAt(ctx, Math.floor(cx + spot.x + 0.5), Math.floor(cz + spot.z + 0.5)) &&
      taken.every(({ spot: other, entry: { mine }, entry: one, bench }) => {
        const room = worksAtBench(one) && worksAtBench(entry) ? BENCH_ROOM : ROOM;
        return (
          Math.hypot(other.x - spot.x, other.z - spot.z) > room - 1e-6 &&
          // A bench finds its own room between those who are there.
          !(bench && !stands && Math.hypot(bench.x - spot.x, bench.z - spot.z) < BENCH.room) &&
          !(mine && isBefore(spot, other)) &&
          !(entry.mine && isBefore(other, spot))
        );
      }) &&
      isOpen(spot);

    function take(entry: PetEntry, spot: Spot): void {
      const pet = worksAtBench(entry) && !entry.moving && ctx.pets.get(entry.key);
      const [sin, cos] = pet ? [Math.sin(pet.yaw), Math.cos(pet.yaw)] : [0, 0];
      const bench = pet ? { x: spot.x + BENCH.ahead * sin, z: spot.z + BENCH.ahead * cos } : null;
      taken.push({ spot, entry, bench });
      const known = places.get(entry.key);
      if (known?.tile === tile) {
        known.spot = spot;
        return;
      }
      places.delete(entry.key);
      places.set(entry.key, { tile, spot, at: known?.at ?? (entry.moving ? MIDDLE : spot), goal: spot, entry });
    }

    function find(entry: PetEntry): Spot {
      if (group.length === 1 && isOpen(MIDDLE)) return MIDDLE;
      const own = group.some(({ mine }) => mine);
      const at = places.get(entry.key)?.at ?? MIDDLE;
      const from = { x: entry.x + at.x - cx, z: entry.y + at.z - cz };
      const fits = isFree(entry, false);
      if (entry.mine) {
        const near = { x: 0.35 * camX, z: 0.35 * camZ };
        if (fits(near)) return near;
      }
      for (const ring of rings(entry.mine ? base + Math.PI : base, own && !entry.mine ? ROOM : 0)) {
        const free = ring.filter(fits);
        // Whoever walks takes the nearest; the others have been there before one looked.
        const spot = entry.moving ? nearest(free, from) : free[0];
        if (spot) return spot;
      }
      // On a pier one tile wide they line up towards the land.
      const land = towardLand(ctx, cx, cz);
      for (let line = 0; ; line++) {
        const spot = { x: land.x * ROOM * line, z: land.z * ROOM * line };
        if (taken.every(({ spot: other }) => Math.hypot(other.x - spot.x, other.z - spot.z) > ROOM - 1e-6)) return spot;
      }
    }

    const stands = (entry: PetEntry) => places.get(entry.key)?.tile === tile;
    const order = [...places.keys()];
    const before = group.filter(stands).sort((a, b) => order.indexOf(a.key) - order.indexOf(b.key));
    const rest = group.filter((entry) => !stands(entry)).sort((a, b) => (a.key < b.key ? -1 : 1));
    const first = (some: readonly PetEntry[]) => [...some].sort((a, b) => Number(b.mine) - Number(a.mine));
    const leaving: PetEntry[] = [];
    for (const entry of first(before)) {
      const { spot } = places.get(entry.key)!;
      if (isFree(entry, true)(spot)) take(entry, spot);
      else leaving.push(entry);
    }
    for (const entry of [...leaving, ...first(rest)]) take(entry, find(entry));
  }

  /** A record that moves a pet a little leaves it where one sees it: it walks there. */
  function correct(place: Place, entry: PetEntry, seconds: number): void {
    const { entry: last, at } = place;
    place.entry = entry;
    const [jumpX, jumpZ] = [last.x - entry.x, last.y - entry.y];
    const jump = Math.hypot(jumpX, jumpZ);
    if (jump > FAST * seconds + 0.05 && jump < CORRECTED && !(last.moving && entry.moving))
      place.at = { x: at.x + jumpX, z: at.z + jumpZ };
  }

  /** Whoever is on its way goes on; nobody is faster than a quick walk. */
  function walk(place: Place, dt: number): void {
    const { at, goal, entry } = place;
    const far = dt * (goal === MIDDLE || entry.moving ? PACE.back : PACE.there);
    const [dx, dz] = [goal.x - at.x, goal.z - at.z];
    const gap = Math.hypot(dx, dz);
    place.at = gap > far ? { x: at.x + (dx * far) / gap, z: at.z + (dz * far) / gap } : goal;
  }

  function lookOver(entries: readonly PetEntry[], seconds: number): void {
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
    for (const [tile, group] of tiles) {
      const last = crowds.get(tile);
      const own = group.find(({ mine }) => mine);
      let base = own ? Math.atan2(own.y + 0.5 - position.z, own.x + 0.5 - position.x) : 0.6;
      if (own && last?.own && Math.abs(shortAngle(base - last.base)) <= PATIENCE) base = last.base;
      const keys = group.map((entry) => entry.key + (worksAtBench(entry) ? '*' : '')).join('|');
      const { city } = ctx.data;
      const chunks = ctx.chunks.size;
      if (last?.keys === keys && last.base === base && last.city === city && last.chunks === chunks) {
        next.set(tile, last);
        continue;
      }
      settle(tile, group, base);
      next.set(tile, { keys, own: own !== undefined, base, city, chunks });
    }
    crowds = next;
    const seen = new Set<string>();
    for (const entry of entries) {
      seen.add(entry.key);
      const place = places.get(entry.key);
      if (!place) continue;
      correct(place, entry, seconds);
      const stays = goals.get(entry.key) === place.tile;
      place.goal = stays ? place.spot : MIDDLE;
      if (!stays && place.at === MIDDLE) places.delete(entry.key);
    }
    for (const key of places.keys()) if (!seen.has(key)) places.delete(key);
  }

  return {
    update(entries, dt = Number.POSITIVE_INFINITY) {
      const now = standingOf(entries);
      waited += dt;
      if (now !== standing || ctx.tick % EVERY === 0) {
        lookOver(entries, waited);
        standing = now;
        waited = 0;
      }
      for (const place of places.values()) if (place.at !== place.goal) walk(place, dt);
    },
    spotOf: (key) => places.get(key)?.at ?? MIDDLE,
  };
}
