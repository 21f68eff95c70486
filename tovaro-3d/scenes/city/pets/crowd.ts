/**
 * Pets that stand on one tile make room for each other. Who stands there stays: whoever comes takes a free place and
 * walks to it, the own pet on the side of the camera, where nobody steps before it.
 */

import { footingAt, type Streets, standingAt } from '../../../art/env/standing.ts';
import { lerp, type Point, type Spot, shortAngle } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import { isCrafting } from '../../../layers/dress/crafts/jobs.ts';
import { stampOf } from '../../../model/chunks.ts';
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
/** After a smaller turn nothing can have changed for them. */
const TURNED = 0.1;
/** How far to each side nobody stands between the own pet and the camera. */
const VIEW = 1.6;
/** Tiles before the end of its way at which a pet looks for its place there. */
const ARRIVING = 4;
/** So near it looks for one wherever it comes from. */
const CORNER = 1;
/** Tiles per second to a place, and back to the middle of the road. */
const PACE = { there: 1.5, back: 0.8 };
/** Records may move a pet by so many tiles at once: it walks there, too. Faster than this is no walk any more. */
const CORRECTED = 4;
const FAST = 5;
/** Places are looked over once in so many frames, and whenever somebody has come, gone or stopped. */
const EVERY = 12;

/** Ground is looked at in squares of so many tiles. */
const SQUARE = 16;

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
  /** So far one has looked, and which of the tiles up to there one reaches. */
  let reach = -1;
  let reached = new Uint8Array(0);
  const keyOf = (x: number, z: number) => (z - cz + reach) * (2 * reach + 1) + x - cx + reach;

  function look(far: number): void {
    reach = far;
    reached = new Uint8Array((2 * reach + 1) ** 2);
    reached[keyOf(cx, cz)] = Number(walkableAt(ctx, cx, cz));
    // Three numbers for each tile, the last of which tells whether it is built on.
    const open = [cx, cz, Number(isBuilt(cx, cz))];
    for (let i = 0; i < open.length; i += 3)
      for (const [dx, dz] of BESIDE) {
        const [x, z] = [open[i]! + dx, open[i + 1]! + dz];
        if (Math.max(Math.abs(x - cx), Math.abs(z - cz)) > reach || reached[keyOf(x, z)]) continue;
        const built = isBuilt(x, z);
        if ((built && !open[i + 2]) || !walkableAt(ctx, x, z)) continue;
        reached[keyOf(x, z)] = 1;
        open.push(x, z, Number(built));
      }
  }

  return (spot) => {
    const [x, z] = [Math.floor(cx + spot.x + 0.5), Math.floor(cz + spot.z + 0.5)];
    const far = Math.max(Math.abs(x - cx), Math.abs(z - cz));
    // Hardly anybody ever has to look for a place far away.
    if (far > reach) look(Math.min(FARTHEST + 1, 2 * far + 1));
    return far <= reach && reached[keyOf(x, z)] === 1;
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
interface Look extends Pick<PetEntry, 'x' | 'y' | 'moving' | 'record'> {
  /** The tile on which it stands or will in a moment, or none, and whether it works at a bench there. */
  tile: string;
  tx: number;
  tz: number;
  works: boolean;
  /** When it was looked over. */
  pass: number;
}

/** The pets of one tile, and what their places depend on. Hundreds are kept from one look to the next. */
interface Crowd {
  tile: string;
  x: number;
  z: number;
  group: PetEntry[];
  /** When somebody stood there last, and how many by then. */
  pass: number;
  count: number;
  /** Whether they have places; not once somebody has come. */
  settled: boolean;
  /** Those for whom there is no room. */
  left: ReadonlySet<string>;
  /** Whether the own pet is among them, where it stands as a guest, and the direction that they see the camera in. */
  own: boolean;
  guestX: number;
  guestZ: number;
  base: number;
  ground: string;
  /** The ground that one reaches from there, while somebody on his way asks for it again and again. */
  isGround: ((spot: Spot) => boolean) | null;
}

/** Tells of each tile when the ground around it has changed: others come and go all the time, anywhere in the town. */
function createGround({ city, camps = [] }: Streets): (x: number, z: number) => string {
  const stamps = new Map<number, string>();
  return (x, z) => {
    const [sx, sz] = [Math.floor(x / SQUARE), Math.floor(z / SQUARE)];
    const key = 10_000 * sz + sx;
    let stamp = stamps.get(key);
    if (stamp === undefined) {
      const [x0, y0] = [SQUARE * sx - FARTHEST, SQUARE * sz - FARTHEST];
      const [x1, y1] = [x0 + SQUARE + 2 * FARTHEST, y0 + SQUARE + 2 * FARTHEST];
      const near = camps.filter((one) => one.x > x0 && one.x < x1 && one.z > y0 && one.z < y1);
      stamp = [stampOf(city, { x0, y0, x1, y1 }), ...near.map((one) => `${one.x} ${one.z}`)].join();
      stamps.set(key, stamp);
    }
    return stamp;
  };
}

const lookOf = ({ x, y, moving, record }: PetEntry): Look => ({
  x,
  y,
  moving,
  record,
  tile: '',
  tx: 0,
  tz: 0,
  works: false,
  pass: 0,
});

const crowdOn = (tile: string, x: number, z: number): Crowd => ({
  tile,
  x,
  z,
  group: [],
  pass: 0,
  count: 0,
  settled: false,
  left: new Set(),
  own: false,
  guestX: 0,
  guestZ: 0,
  base: 0,
  ground: '',
  isGround: null,
});

const worksAtBench = ({ record: { task } }: PetEntry) => Boolean(task && isCrafting(task));

/** The tile on which a pet stands, or will in a moment. */
function goalOf(entry: PetEntry): Point | null {
  const { moving, record, x, y } = entry;
  if (!moving) return entry;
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
  const crowds = new Map<string, Crowd>();
  let pass = 0;
  let streets = streetsOf(ctx);
  let groundOf = createGround(streets);
  let standing = 0;
  const left = new Set<string>();

  /**
   * Gives everybody a place on a tile; those that are `left` find none, and somebody `waits` before the last corner.
   * `guest` is where the own pet stands among them, though its tile is another.
   */
  function settle(
    { tile, x: cx, z: cz, group }: Crowd,
    isGround: (spot: Spot) => boolean,
    base: number,
    guest: Spot | null,
  ) {
    const taken: { spot: Spot; mine: boolean; works: boolean; bench: Spot | null }[] = [];
    if (guest) taken.push({ spot: { x: guest.x - cx, z: guest.z - cz }, mine: true, works: false, bench: null });
    const streets = streetsOf(ctx);
    const [camX, camZ] = [-Math.cos(base), -Math.sin(base)];
    const isBefore = (spot: Spot, own: Spot) => {
      const [dx, dz] = [spot.x - own.x, spot.z - own.z];
      return dx * camX + dz * camZ > 0.3 && Math.abs(dx * camZ - dz * camX) < VIEW;
    };
    const isOpen = ({ x, z }: Spot) => standingAt(streets, cx + x + 0.5, cz + z + 0.5, PET).length === 0;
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
      /** Who walks there does not go through a house or over a fence. */
      const isStraight = (spot: Spot) => isWay(MIDDLE, spot) && isWay(from, spot);
      let around: Spot | undefined;
      for (let ring = entry.mine ? 0 : Math.max(free, own ? 2 : 0); ring < RINGS; ring++) {
        const spots = ringOf(ring, entry.mine ? base + Math.PI : base).filter(fits);
        // Whoever walks takes the nearest; the others have been there before one looked.
        const spot = entry.moving ? nearest(spots.filter(isStraight), from) : spots[0];
        if (spot) return spot;
        around ??= nearest(spots, from);
        if (!around && !entry.mine && !worksAtBench(entry)) free = ring + 1;
      }
      return around ?? lineUp();
    }

    function isWay(a: Spot, b: Spot): boolean {
      const steps = Math.ceil(3 * Math.hypot(b.x - a.x, b.z - a.z));
      for (let i = 1; i < steps; i++)
        if (!isGround({ x: lerp(a.x, b.x, i / steps), z: lerp(a.z, b.z, i / steps) })) return false;
      return true;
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
    let waits = false;
    for (const entry of [...leaving, ...first(rest)]) {
      const from = { x: entry.x - cx, z: entry.y - cz };
      // Whoever turned off before the last corner would cut it.
      if (entry.moving && Math.hypot(from.x, from.z) > CORNER && !isWay(from, MIDDLE)) {
        waits = true;
        continue;
      }
      const spot = find(entry) ?? (entry.mine ? MIDDLE : null);
      if (spot) take(entry, spot);
      else left.add(entry.key);
    }
    return { left, waits };
  }

  /** Whether somebody has come, gone, stopped or got a new record since the places were looked over. */
  let changed = true;
  /** The direction of the own pet from the camera then. */
  let lookedFrom = 0;

  /** A record that moves a pet a little, or a walk that ends beside its tile, leaves it where one sees it: it walks there. */
  function correct(entry: PetEntry, dt: number): void {
    const { key, x, y, moving, record } = entry;
    const place = places.get(key);
    if (place) place.entry = entry;
    const last = looks.get(key);
    if (!last) {
      changed = true;
      looks.set(key, lookOf(entry));
      return;
    }
    if (x === last.x && y === last.y && moving === last.moving && record === last.record) return;
    const goesOn = last.moving && moving && last.record === record;
    // Of those on their way only the ones who arrive need a place.
    changed ||= !goesOn || goalOf(entry) !== null;
    const jump = goesOn ? 0 : Math.hypot(last.x - x, last.y - y);
    if (jump > FAST * dt + 0.05 && jump <= CORRECTED) {
      const before = place?.at ?? MIDDLE;
      const at = { x: before.x + last.x - x, z: before.z + last.y - y };
      if (place) place.at = at;
      else places.set(key, { tile: '', spot: MIDDLE, at, goal: MIDDLE, entry });
    }
    last.x = x;
    last.y = y;
    last.moving = moving;
    last.record = record;
  }

  /** Whoever is on its way goes on; nobody is faster than a quick walk. */
  function walk(place: Place, dt: number): void {
    const { at, goal, entry } = place;
    const far = dt * (entry.moving ? PACE.back : PACE.there);
    const [dx, dz] = [goal.x - at.x, goal.z - at.z];
    const gap = Math.hypot(dx, dz);
    place.at = gap > far ? { x: at.x + (dx * far) / gap, z: at.z + (dz * far) / gap } : goal;
  }

  /** Most crowds only stand there. */
  function isStale(entries: readonly PetEntry[]): boolean {
    const now = streetsOf(ctx);
    const hasGround = now.city === streets.city && now.camps === streets.camps;
    if (!hasGround) {
      streets = now;
      groundOf = createGround(now);
    }
    const { position } = ctx.camera;
    const me = entries.at(-1);
    const from = me?.mine ? Math.atan2(me.y + 0.5 - position.z, me.x + 0.5 - position.x) : 0;
    if (!changed && hasGround && Math.abs(shortAngle(from - lookedFrom)) < TURNED) return false;
    changed = false;
    lookedFrom = from;
    return true;
  }

  /** Puts everybody into the crowd of a tile. */
  function gather(entries: readonly PetEntry[]): void {
    pass++;
    for (const entry of entries) {
      const look = looks.get(entry.key)!;
      look.pass = pass;
      const goal = goalOf(entry);
      if (!goal) {
        look.tile = '';
        continue;
      }
      const x = Math.round(goal.x);
      const z = Math.round(goal.y);
      const works = worksAtBench(entry);
      const isNew = look.tile === '' || look.tx !== x || look.tz !== z || look.works !== works;
      if (isNew) {
        look.tile = `${x},${z}`;
        look.tx = x;
        look.tz = z;
        look.works = works;
      }
      let crowd = crowds.get(look.tile);
      if (!crowd) {
        crowd = crowdOn(look.tile, x, z);
        crowds.set(look.tile, crowd);
      }
      if (crowd.pass !== pass) {
        crowd.pass = pass;
        crowd.count = 0;
      }
      crowd.group[crowd.count++] = entry;
      if (isNew) crowd.settled = false;
    }
    for (const crowd of crowds.values()) {
      if (crowd.pass !== pass) crowds.delete(crowd.tile);
      else if (crowd.group.length !== crowd.count) {
        crowd.group.length = crowd.count;
        crowd.settled = false;
      }
    }
  }

  function lookOver(entries: readonly PetEntry[]): void {
    gather(entries);
    const { position } = ctx.camera;
    const me = entries.find(({ mine, moving }) => mine && !moving);
    const mySpot = me && (places.get(me.key)?.spot ?? MIDDLE);
    left.clear();
    for (const crowd of crowds.values()) {
      const { x, z, group } = crowd;
      const ground = groundOf(x, z);
      const isAmong = me && Math.hypot(me.x - x, me.y - z) < WIDENS * Math.sqrt(group.length);
      // Most of a town's pets stand alone, as they did.
      if (crowd.settled && !isAmong && !crowd.own && crowd.ground === ground) {
        for (const key of crowd.left) left.add(key);
        continue;
      }
      const own = group.find(({ mine }) => mine) ?? (isAmong ? me : undefined);
      const guest = own && mySpot && !group.includes(own) ? { x: own.x + mySpot.x, z: own.y + mySpot.z } : null;
      let base = own ? Math.atan2(own.y + 0.5 - position.z, own.x + 0.5 - position.x) : 0.6;
      if (own && crowd.own && Math.abs(shortAngle(base - crowd.base)) <= PATIENCE) base = crowd.base;
      const [guestX, guestZ] = [guest?.x ?? Number.POSITIVE_INFINITY, guest?.z ?? Number.POSITIVE_INFINITY];
      const isSame = crowd.base === base && crowd.guestX === guestX && crowd.guestZ === guestZ;
      if (!crowd.settled || !isSame || crowd.ground !== ground) {
        const isGround = (crowd.ground === ground && crowd.isGround) || groundAround(ctx, x, z);
        const { left, waits } = settle(crowd, isGround, base, guest);
        set(crowd, { settled: !waits, left, own: own !== undefined, guestX, guestZ, base, ground });
        crowd.isGround = waits ? isGround : null;
      }
      for (const key of crowd.left) left.add(key);
    }
    for (const entry of entries) {
      const place = places.get(entry.key);
      if (!place) continue;
      const stays = place.tile !== '' && looks.get(entry.key)!.tile === place.tile;
      place.goal = stays ? place.spot : MIDDLE;
      if (!stays && place.at === MIDDLE) places.delete(entry.key);
    }
    if (looks.size === entries.length) return;
    for (const [key, look] of looks) {
      if (look.pass === pass) continue;
      looks.delete(key);
      places.delete(key);
    }
  }

  return {
    update(entries, dt = Number.POSITIVE_INFINITY) {
      for (const entry of entries) correct(entry, dt);
      const now = standingOf(entries);
      if (now !== standing || (ctx.tick % EVERY === 0 && isStale(entries))) lookOver(entries);
      standing = now;
      for (const place of places.values()) if (place.at !== place.goal) walk(place, dt);
    },
    spotOf: (key) => places.get(key)?.at ?? MIDDLE,
    isLeftOut: ({ key, moving }) => !moving && left.has(key),
  };
}
