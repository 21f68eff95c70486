/** Where a pet can walk, and its way from one tile to another: along the roads where there are any. */

import type { Spot, Town } from './records.ts';
import { type Bounds, bounds, type Tile } from './tiles.ts';

/**
 * Keep open ground at 1 or more: `find` estimates the rest of a way at 1 per tile, and a cheaper
 * tile would make that estimate too high. Values must be whole, as they are stored in bytes.
 */
const EFFORT: Record<Tile, number> = {
  '=': 1,
  G: 1,
  b: 1,
  O: 1,
  c: 2,
  p: 1,
  M: 2,
  '.': 3,
  f: 5,
  F: 4,
  P: 0,
  '#': 0,
  w: 0,
  '~': 0,
  '^': 0,
};
/**
 * `find` stores the index into this list as the direction of arrival and subtracts the same entry
 * to walk back.
 */
const STEPS = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
] as const;
/** A turn costs a little, so that ways run straight. */
const TURN = 0.4;

/**
 * A snapshot of the town taken on construction: what is built or removed later does not change it.
 * Searches keep their state to themselves, so one instance can serve many.
 */
export class Ways {
  /** What a step onto a tile costs; 0 is closed. */
  private readonly effort: Uint8Array;
  private readonly width: number;
  private readonly height: number;

  constructor({ map, officials, plots, stalls, nodes }: Town) {
    this.width = map.width;
    this.height = map.height;
    this.effort = new Uint8Array(map.width * map.height);
    for (let y = 0; y < map.height; y++)
      for (let x = 0; x < map.width; x++) this.effort[y * map.width + x] = EFFORT[map.at(x, y)!];
    // Closing comes after the ground has been filled in, or the letters would open these tiles
    // again. The market stays walkable, apart from the stalls and nodes on it.
    for (const official of officials) if (official.kind !== 'market') this.close(bounds(official));
    for (const plot of plots) this.close(bounds(plot));
    for (const { x, y } of [...stalls, ...nodes]) this.close({ x0: x, x1: x, y0: y, y1: y });
  }

  /**
   * The rectangle must lie on the map. Rows follow each other in one array, so a column past the
   * right edge would close tiles of the next row.
   */
  private close(b: Bounds): void {
    for (let y = b.y0; y <= b.y1; y++) this.effort.fill(0, y * this.width + b.x0, y * this.width + b.x1 + 1);
  }

  isOpen(x: number, y: number): boolean {
    // The edges are tested first, since x = -1 would otherwise read the last tile of the row
    // above.
    return x >= 0 && y >= 0 && x < this.width && y < this.height && this.effort[y * this.width + x]! > 0;
  }

  /** The open tile nearest to a spot, within a few steps. */
  near({ x, y }: Spot, reach = 6): Spot | undefined {
    let best: Spot | undefined;
    let least = Number.POSITIVE_INFINITY;
    for (let dy = -reach; dy <= reach; dy++)
      for (let dx = -reach; dx <= reach; dx++) {
        const away = dx * dx + dy * dy;
        // With equal distances the first tile found stays, which is the one with the smaller y,
        // then the smaller x. An open spot is its own nearest tile.
        if (away < least && this.isOpen(x + dx, y + dy)) {
          least = away;
          best = { x: x + dx, y: y + dy };
        }
      }
    return best;
  }

  /** The corner points of the best way, first and last tile included; nothing when there is none. */
  find(from: Spot, to: Spot): Spot[] | undefined {
    const { width, effort } = this;
    if (!this.isOpen(from.x, from.y) || !this.isOpen(to.x, to.y)) return undefined;
    const goal = to.y * width + to.x;
    const start = from.y * width + from.x;
    const cost = new Float32Array(effort.length).fill(Number.POSITIVE_INFINITY);
    const came = new Int8Array(effort.length).fill(-1);
    // Open tiles wait in buckets by their whole estimated cost.
    const buckets: number[][] = [];
    // Tiles to go if nothing were in the way; no real way can cost less.
    const left = (x: number, y: number) => Math.abs(x - to.x) + Math.abs(y - to.y);
    const push = (tile: number, estimate: number) => {
      const at = Math.floor(estimate);
      let bucket = buckets[at];
      if (!bucket) bucket = buckets[at] = [];
      bucket.push(tile);
    };
    cost[start] = 0;
    push(start, left(from.x, from.y));
    // The goal is looked at between buckets, so the bucket that reaches it is still emptied and
    // may yet find a cheaper way.
    for (let at = 0; at < buckets.length && cost[goal] === Number.POSITIVE_INFINITY; at++) {
      const bucket = buckets[at];
      if (!bucket) continue;
      for (let tile = bucket.pop(); tile !== undefined; tile = bucket.pop()) {
        const x = tile % width;
        const y = (tile - x) / width;
        const paid = cost[tile]!;
        // The tile was reached more cheaply after this entry was made and belongs to an earlier
        // bucket.
        if (Math.floor(paid + left(x, y)) < at) continue;
        for (let step = 0; step < 4; step++) {
          const nx = x + STEPS[step]![0];
          const ny = y + STEPS[step]![1];
          if (!this.isOpen(nx, ny)) continue;
          const next = ny * width + nx;
          // Going straight on along a road costs 1, round a corner 1.4. The first step from the
          // start has no direction before it and is free of the extra.
          const sum = paid + effort[next]! + (came[tile] === step || came[tile] === -1 ? 0 : TURN);
          // Costs are stored in single precision, so an equal sum may look slightly smaller; the
          // margin keeps such tiles from being queued again.
          if (sum >= cost[next]! - 1e-3) continue;
          cost[next] = sum;
          came[next] = step;
          // Never files a tile in a bucket that the loop has already passed, where it would be
          // lost.
          push(next, Math.max(sum + left(nx, ny), at));
        }
      }
    }
    if (cost[goal] === Number.POSITIVE_INFINITY) return undefined;
    const way: Spot[] = [{ ...to }];
    let { x, y } = to;
    // Walks back from the goal and keeps a tile where the direction changes, and the start. Three
    // tiles right and two down from (2,5) give (2,5), (5,5), (5,7).
    while (x !== from.x || y !== from.y) {
      const step = came[y * width + x]!;
      x -= STEPS[step]![0];
      y -= STEPS[step]![1];
      const turns = (x === from.x && y === from.y) || came[y * width + x] !== step;
      if (turns) way.unshift({ x, y });
    }
    return way;
  }
}

/**
 * `slice(1)` shifts the index, so `way[i]` is the point before `p`. The way (2,5), (5,5), (5,7) is
 * 3 + 2 = 5 long; a single point gives 0.
 */
export function lengthOf(way: Spot[]): number {
  return way.slice(1).reduce((sum, p, i) => sum + Math.abs(p.x - way[i]!.x) + Math.abs(p.y - way[i]!.y), 0);
}
