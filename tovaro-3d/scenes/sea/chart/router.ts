/** Plans courses around land, on cells of a few tiles. */

import { Kept } from '../../../core/kept.ts';
import { clamp, type Point } from '../../../core/motion.ts';
import { isOpen, type SeaGrid } from './grid.ts';

export interface SeaRouter {
  /**
   * A course from a place to another; the straight line where there is no other way. Those who ask again get the same
   * one, as long as no new tiles came: it must not be changed.
   */
  route(from: Point, to: Point): readonly Point[];
}

/** How far around a place on land water is looked for, in cells. */
const REACH = 11;
const KEPT_COURSES = 200;
/** What a step across a corner costs: a little less than its length, so that the search runs straight ahead. */
// biome-ignore lint/suspicious/noApproximativeNumericConstant: it must fall short of the root of 2
const SLANTED = 1.414;

/** Numbers by their cost, the least first. */
class Heap {
  private readonly costs: number[] = [];
  private readonly cells: number[] = [];

  get size(): number {
    return this.cells.length;
  }

  push(cost: number, cell: number): void {
    const { costs, cells } = this;
    let at = cells.length;
    while (at > 0) {
      const parent = (at - 1) >> 1;
      if (costs[parent]! <= cost) break;
      costs[at] = costs[parent]!;
      cells[at] = cells[parent]!;
      at = parent;
    }
    costs[at] = cost;
    cells[at] = cell;
  }

  pop(): number {
    const { costs, cells } = this;
    const top = cells[0]!;
    const cost = costs.pop()!;
    const cell = cells.pop()!;
    const count = cells.length;
    if (count === 0) return top;
    let at = 0;
    for (let child = 1; child < count; child = 2 * at + 1) {
      if (child + 1 < count && costs[child + 1]! < costs[child]!) child++;
      if (costs[child]! >= cost) break;
      costs[at] = costs[child]!;
      cells[at] = cells[child]!;
      at = child;
    }
    costs[at] = cost;
    cells[at] = cell;
    return top;
  }
}

export function createRouter(grid: SeaGrid, cell = 4): SeaRouter {
  const columns = Math.ceil(grid.width / cell);
  const rows = Math.ceil(grid.height / cell);
  let open = new Uint8Array(0);
  let courses = new Kept<readonly Point[]>(KEPT_COURSES);
  let version = -1;

  /** Islands that have arrived since stand in the way from now on. */
  function lookAgain(): void {
    if (version === grid.version) return;
    version = grid.version;
    const before = open;
    open = new Uint8Array(columns * rows).fill(1);
    for (let y = 0; y < grid.height; y++) {
      const row = Math.floor(y / cell) * columns;
      for (let x = 0; x < grid.width; x++)
        if (!isOpen(grid.tiles[y * grid.width + x]!)) open[row + Math.floor(x / cell)] = 0;
    }
    // Most of what arrives is open water, and leaves all courses as they are.
    if (open.some((free, at) => free !== before[at])) courses = new Kept(KEPT_COURSES);
  }

  const isFree = (x: number, y: number) => x >= 0 && y >= 0 && x < columns && y < rows && open[y * columns + x] === 1;

  /** The open cell next to a place. */
  function cellNear({ x, y }: Point): number {
    const cx = clamp(Math.floor(x / cell), 0, columns - 1);
    const cy = clamp(Math.floor(y / cell), 0, rows - 1);
    for (let r = 0; r <= REACH; r++)
      for (let dy = -r; dy <= r; dy++)
        for (let dx = -r; dx <= r; dx += Math.abs(dy) === r ? 1 : 2 * r)
          if (isFree(cx + dx, cy + dy)) return (cy + dy) * columns + cx + dx;
    return cy * columns + cx;
  }

  const middle = (at: number): Point => ({
    x: (at % columns) * cell + cell / 2,
    y: Math.floor(at / columns) * cell + cell / 2,
  });

  /** The middles of the cells from one to the other; null when there is no way. */
  function search(start: number, goal: number): Point[] | null {
    const cost = new Float64Array(open.length).fill(1e9);
    const before = new Int32Array(open.length).fill(-1);
    const closed = new Uint8Array(open.length);
    const [gx, gy] = [goal % columns, Math.floor(goal / columns)];
    const heap = new Heap();
    cost[start] = 0;
    heap.push(0, start);
    while (heap.size > 0) {
      const at = heap.pop();
      if (closed[at]) continue;
      closed[at] = 1;
      if (at === goal) {
        const path: Point[] = [];
        for (let step = goal; step >= 0; step = before[step]!) path.push(middle(step));
        return path.reverse();
      }
      const [x, y] = [at % columns, Math.floor(at / columns)];
      for (let dy = -1; dy <= 1; dy++)
        for (let dx = -1; dx <= 1; dx++) {
          const next = at + dy * columns + dx;
          if (!isFree(x + dx, y + dy) || closed[next]) continue;
          const slanted = dx !== 0 && dy !== 0;
          // Corners are never cut.
          if (slanted && !(isFree(x + dx, y) && isFree(x, y + dy))) continue;
          const sum = cost[at]! + (slanted ? SLANTED : 1);
          if (sum >= cost[next]!) continue;
          cost[next] = sum;
          before[next] = at;
          heap.push(sum + Math.hypot(x + dx - gx, y + dy - gy), next);
        }
    }
    return null;
  }

  function inSight(a: Point, b: Point): boolean {
    const steps = Math.ceil(Math.hypot(b.x - a.x, b.y - a.y) / (cell * 0.5));
    for (let i = 0; i <= steps; i++) {
      const share = steps ? i / steps : 0;
      const [x, y] = [a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share];
      if (!isFree(Math.floor(x / cell), Math.floor(y / cell))) return false;
    }
    return true;
  }

  /** Leaves out every point that need not be passed. */
  function pulled(path: readonly Point[]): Point[] {
    const out: Point[] = [];
    for (let k = 0; k < path.length - 1; ) {
      let next = path.length - 1;
      while (next > k + 1 && !inSight(path[k]!, path[next]!)) next--;
      out.push(path[next]!);
      k = next;
    }
    return out;
  }

  return {
    route(from, to) {
      lookAgain();
      const key = [from.x, from.y, to.x, to.y].map(Math.trunc).join();
      return courses.get(key, () => {
        const path = search(cellNear(from), cellNear(to));
        return [{ x: from.x, y: from.y }, ...(path ? pulled(path) : []), { x: to.x, y: to.y }];
      });
    },
  };
}
