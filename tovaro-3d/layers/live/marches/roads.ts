/**
 * Moves the server's paths onto the middle of the roads they follow: they often run along a kerb or the side of a
 * gate.
 */

export type Pair = readonly [x: number, y: number];
type TileAt = (x: number, y: number) => string;

/** The server and the city's map write some tiles in letters of their own. */
const ROAD = '=RG';
const BLOCKED = '#W~sw^m';
const BUILDING = 'OP';

const REACH = 13;
/** What a path keeps from the edge of a square. */
const ASIDE = 1.5;

/** A tile that has not come yet: the whole question waits for it. */
class Unknown extends Error {}

interface Run {
  level: boolean;
  /** The line it lies on, and the one it is moved to. */
  line: number;
  centre: number;
  from: number;
  to: number;
}

/** Straight pieces of a path; null when it steps diagonally. */
function runsOf(path: readonly Pair[]): Run[] | null {
  const runs: Run[] = [];
  for (let i = 1; i < path.length; i++) {
    const [[ax, ay], [bx, by]] = [path[i - 1]!, path[i]!];
    if (ax === bx && ay === by) continue;
    if (ax !== bx && ay !== by) return null;
    const level = ay === by;
    const [line, from, to] = level ? [ay, ax, bx] : [ax, ay, by];
    const last = runs.at(-1);
    const goesOn =
      last?.level === level && last.line === line && Math.sign(last.to - last.from) === Math.sign(to - from);
    if (last && goesOn) last.to = to;
    else runs.push({ level, line, centre: line, from, to });
  }
  return runs;
}

/** The bounds that the tiles beside a run put on its middle. */
class Bounds {
  low = Number.NEGATIVE_INFINITY;
  high = Number.POSITIVE_INFINITY;
  least = Number.NEGATIVE_INFINITY;
  most = Number.POSITIVE_INFINITY;
  tiles = 0;
  closed = 0;
  unknown = 0;

  /** One tile of the run, with the free way to both sides and whether something ends it there. */
  add(low: number, lowEnds: boolean, high: number, highEnds: boolean): void {
    if (lowEnds && highEnds) {
      this.closed++;
      this.low = Math.max(this.low, low);
      this.high = Math.min(this.high, high);
    } else if (lowEnds) this.least = Math.max(this.least, low + ASIDE);
    else if (highEnds) this.most = Math.min(this.most, high - ASIDE);
  }
}

/** The tile of a place: pets set out from wherever they stand. */
const nearest = (at: number) => Math.floor(at + 0.5);

const within = (value: number, low: number, high: number) => Math.max(low, Math.min(high, value));

/** Where the middle of the way lies beside a run. */
function middleOf(run: Run, tile: TileAt, patient: boolean): number {
  const length = Math.abs(run.to - run.from);
  if (length < 3) return run.line;
  const ends = length > 6 ? 3 : 1;
  const step = Math.sign(run.to - run.from);
  const at = (along: number, across: number) => {
    const [x, y] = run.level ? [along, across] : [across, along];
    const found = tile(nearest(x), nearest(y));
    if (found !== ' ' && found !== '') return found;
    if (patient) throw new Unknown();
    return '';
  };
  /** How far `free` tiles reach from the line to a side. */
  const reach = (along: number, side: number, most: number, free: (tile: string) => boolean) => {
    let edge = run.line;
    for (let k = 1; k <= most; k++) {
      const next = at(along, run.line + side * k);
      if (next === '') break;
      if (!free(next)) return [edge, true] as const;
      edge = run.line + side * k;
    }
    return [edge, false] as const;
  };
  const measure = (most: number, counts: (tile: string) => boolean) => {
    const bounds = new Bounds();
    for (let k = ends; k <= length - ends; k++) {
      const along = run.from + step * k;
      const here = at(along, run.line);
      if (here === '') bounds.unknown++;
      if (here === '' || !counts(here)) continue;
      bounds.tiles++;
      const [low, lowEnds] = reach(along, -1, most, counts);
      const [high, highEnds] = reach(along, 1, most, counts);
      bounds.add(low, lowEnds, high, highEnds);
    }
    return bounds;
  };

  const isRoad = (found: string) => ROAD.includes(found);
  const road = measure(REACH, isRoad);
  if (road.tiles > 0 && road.tiles >= 0.6 * (length - 2 * ends + 1 - road.unknown)) {
    if (road.closed >= Math.max(1, 0.3 * road.tiles) && road.low <= road.high) {
      const middle = (road.low + road.high) / 2;
      const [low, high] = [Math.max(road.low, road.least), Math.min(road.high, road.most)];
      return low <= high ? within(middle, low, high) : middle;
    }
    return road.least <= road.most ? within(run.line, road.least, road.most) : run.line;
  }
  const open = measure(4, (found) => !BLOCKED.includes(found) && !BUILDING.includes(found));
  if (open.closed > 0 && open.low <= open.high) return (open.low + open.high) / 2;
  const bounded = Number.isFinite(open.least) || Number.isFinite(open.most);
  return bounded && open.least <= open.most ? within(run.line, open.least, open.most) : run.line;
}

/** The new path, corner by corner. */
function joined(path: readonly Pair[], runs: readonly Run[]): Pair[] {
  const point = ({ level, centre }: Run, along: number): Pair => (level ? [along, centre] : [centre, along]);
  const out: Pair[] = [path[0]!, point(runs[0]!, runs[0]!.from)];
  for (let i = 1; i < runs.length; i++) {
    const [a, b] = [runs[i - 1]!, runs[i]!];
    if (a.level !== b.level) out.push(a.level ? [b.centre, a.centre] : [a.centre, b.centre]);
    else out.push(point(a, a.to), point(b, b.from));
  }
  const last = runs.at(-1)!;
  out.push(point(last, last.to), path.at(-1)!);
  const kept: Pair[] = [];
  for (const next of out) {
    const before = kept.at(-1);
    if (!before || Math.abs(next[0] - before[0]) + Math.abs(next[1] - before[1]) > 1e-6) kept.push(next);
  }
  return kept;
}

/** How much a path runs through walls, water and houses, apart from those at its ends. */
function badness(path: readonly Pair[], tile: TileAt): number {
  const [first, last] = [path[0]!, path.at(-1)!];
  const far = ([ax, ay]: Pair, x: number, y: number) => Math.hypot(x - ax, y - ay) > 4;
  let sum = 0;
  for (let i = 1; i < path.length; i++) {
    const [[ax, ay], [bx, by]] = [path[i - 1]!, path[i]!];
    const count = Math.ceil(2 * Math.max(Math.abs(bx - ax), Math.abs(by - ay)));
    for (let j = 0; j <= count; j++) {
      const share = j / Math.max(1, count);
      const [x, y] = [ax + (bx - ax) * share, ay + (by - ay) * share];
      const found = tile(nearest(x), nearest(y));
      if (found === '' || found === ' ') continue;
      if (BLOCKED.includes(found)) sum += 10;
      else if (BUILDING.includes(found) && far(first, x, y) && far(last, x, y)) sum++;
    }
  }
  return sum;
}

/**
 * A new path, the very same one where it is best left alone, or null while ground is missing that decides. Who is not
 * `patient` gets what follows from the ground that is there.
 */
export function centerOnRoads(path: readonly Pair[], tile: TileAt, patient?: true): readonly Pair[] | null;
export function centerOnRoads(path: readonly Pair[], tile: TileAt, patient: false): readonly Pair[];
export function centerOnRoads(path: readonly Pair[], tile: TileAt, patient = true): readonly Pair[] | null {
  if (path.length < 2) return path;
  const runs = runsOf(path);
  if (!runs || runs.length === 0) return path;
  try {
    for (const run of runs) run.centre = middleOf(run, tile, patient);
  } catch (error) {
    if (error instanceof Unknown) return null;
    throw error;
  }
  const moved = joined(path, runs);
  return badness(moved, tile) <= badness(path, tile) ? moved : path;
}
