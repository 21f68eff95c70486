/** Pets that stand on one tile make room for each other, the own one nearest to the camera. */

import { type Spot, shortAngle } from '../../../core/motion.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import type { CityContext } from '../context.ts';
import { walkableAt } from '../paths.ts';
import type { PetEntry } from './pet.ts';

/** A pet is about 1.2 tiles wide. */
const ROOM = 1.35;
/** Two that work need some for their benches. */
const BENCH_ROOM = 1.9;
const FARTHEST = 6;
/** The camera may turn this far before the crowd takes up new places. */
const PATIENCE = 1.2;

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

/** Directly away from the camera first, then alternately to either side, ring by ring. */
function* rings(base: number, from: number): Generator<Spot> {
  for (let r = from; r <= FARTHEST; r += ROOM / 2) {
    const n = r === 0 ? 1 : Math.max(6, Math.round((2 * Math.PI * r) / 0.5));
    for (let q = 0; q < n; q++) {
      const a = base + ((q % 2 ? 1 : -1) * Math.ceil(q / 2) * 2 * Math.PI) / n;
      yield { x: r * Math.cos(a), z: r * Math.sin(a) };
    }
  }
}

function first<T>(items: Iterable<T>, fits: (item: T) => boolean): T | undefined {
  for (const item of items) if (fits(item)) return item;
  return undefined;
}

/** Pets that stand on one tile, and where each of them makes room. */
interface Crowd {
  /** The direction that they stand in, seen from the camera. */
  base: number;
  /** What their places depend on beside that. */
  city: CityContext['data']['city'];
  chunks: number;
  x: number;
  z: number;
  spots: ReadonlyMap<string, Spot>;
}

const worksAtBench = ({ record: { task } }: PetEntry) => Boolean(task && isCrafting(task));

export function createCrowds(ctx: CityContext): (entries: readonly PetEntry[]) => Map<string, Spot> {
  let remembered = new Map<string, Crowd>();
  /** Where those stood last who work at a bench, by tile and key: they stay there as long as others can make room. */
  let benches = new Map<string, Spot>();

  function crowdOf(group: readonly PetEntry[], before: Crowd | undefined): Crowd {
    const [x, z] = [Math.round(group[0]!.x), Math.round(group[0]!.y)];
    const { position } = ctx.camera;
    let base = group[0]!.mine ? Math.atan2(z + 0.5 - position.z, x + 0.5 - position.x) : 0.6;
    if (before && Math.abs(shortAngle(base - before.base)) <= PATIENCE) base = before.base;
    const now = { base, city: ctx.data.city, chunks: ctx.chunks.size, x, z };
    const same = before && (Object.keys(now) as (keyof typeof now)[]).every((key) => now[key] === before[key]);
    return same ? before : { ...now, spots: spread(group, x, z, base) };
  }

  function spread(group: readonly PetEntry[], cx: number, cz: number, base: number): Map<string, Spot> {
    const out = new Map<string, Spot>();
    const own = group[0]!.mine;
    const taken: { spot: Spot; works: boolean }[] = [];
    const isFree = (entry: PetEntry) => (spot: Spot) =>
      walkableAt(ctx, Math.floor(cx + spot.x + 0.5), Math.floor(cz + spot.z + 0.5)) &&
      taken.every(({ spot: other, works }) => {
        const room = works && worksAtBench(entry) ? BENCH_ROOM : ROOM;
        return Math.hypot(other.x - spot.x, other.z - spot.z) > room - 1e-6;
      });
    const settle = (entry: PetEntry, spot: Spot): void => {
      taken.push({ spot, works: worksAtBench(entry) });
      out.set(entry.key, spot);
    };
    let rest = [...group];
    const stay = (entry: PetEntry): boolean => {
      const spot = benches.get(`${cx},${cz} ${entry.key}`);
      if (!spot || !isFree(entry)(spot)) return false;
      settle(entry, spot);
      return true;
    };
    if (own) {
      const entry = rest.shift()!;
      const near = { x: -0.35 * Math.cos(base), z: -0.35 * Math.sin(base) };
      if (!stay(entry)) settle(entry, isFree(entry)(near) ? near : { x: 0, z: 0 });
    }
    rest = rest.filter((entry) => !stay(entry));
    let land: Spot | null = null;
    let line = 0;
    for (const entry of rest) {
      const spot = land ? undefined : first(rings(base, own ? ROOM : 0), isFree(entry));
      if (spot) {
        settle(entry, spot);
        continue;
      }
      // On a pier one tile wide they line up towards the land.
      land ??= towardLand(ctx, cx, cz);
      line++;
      settle(entry, { x: land.x * ROOM * line, z: land.z * ROOM * line });
    }
    return out;
  }

  return (entries) => {
    const tiles = new Map<string, PetEntry[]>();
    for (const entry of entries) {
      if (entry.moving) continue;
      const key = `${Math.round(entry.x)},${Math.round(entry.y)}`;
      const known = tiles.get(key);
      if (known) known.push(entry);
      else tiles.set(key, [entry]);
    }
    const out = new Map<string, Spot>();
    const crowds = new Map<string, Crowd>();
    for (const group of tiles.values()) {
      if (group.length < 2) continue;
      group.sort((a, b) => Number(b.mine) - Number(a.mine) || (a.key < b.key ? -1 : 1));
      const signature = group.map((entry) => entry.key).join('|');
      const crowd = crowdOf(group, remembered.get(signature));
      crowds.set(signature, crowd);
      for (const [key, spot] of crowd.spots) out.set(key, spot);
    }
    remembered = crowds;
    benches = new Map();
    for (const [tile, group] of tiles)
      for (const entry of group)
        if (worksAtBench(entry)) benches.set(`${tile} ${entry.key}`, out.get(entry.key) ?? { x: 0, z: 0 });
    return out;
  };
}
