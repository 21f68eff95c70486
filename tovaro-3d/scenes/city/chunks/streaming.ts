/** Keeps the chunks around the camera built, nearest first, within a few milliseconds per frame. */

import { Pieces } from '../../../core/pieces.ts';
import { page } from '../../../services/page.ts';
import type { CityContext } from '../context.ts';
import { CH } from '../settings.ts';
import { buildChunk } from './builder.ts';
import type { Chunk } from './chunk.ts';
import { settleDoors } from './doors.ts';
import { disposeChunk } from './release.ts';
import { chunkKey, hasArrived, missingNeighbours, onMap, versionOf } from './versions.ts';

/** Building takes this long per frame … */
const BUDGET_MS = 4;
/** … or half of it on devices whose frames take longer than this: there a whole town counts for more. */
const SLOW_MS = 50;
/** A column's head farther away than this gets its surroundings built before the camera jumps there. */
const PREWARM_FROM = 1.5 * CH;
/** Chunks that only wait for a neighbour's border come after those that show nothing yet. */
const EDGE_RANK = 1e4;
const RELEASES_PER_FRAME = 2;

interface Task {
  cx: number;
  cy: number;
  key: string;
  rank: number;
  must: boolean;
}

interface Running extends Task {
  version: string;
  job: Generator<void, Chunk>;
  /** Milliseconds of work so far. */
  spent: number;
}

export interface Streaming {
  update(x: number, z: number): void;
  /** Whether every wanted chunk is built from the newest data. */
  settled(): boolean;
  dispose(): void;
}

export function createStreaming(ctx: CityContext): Streaming {
  const { chunks } = ctx;
  let running: Running | null = null;
  let builtCity = ctx.data.city.iso3;
  let waiting = 1;
  let last = performance.now();
  let frame = 0;
  let measured = 0;
  // One chunk is built at a time, so all share the buffers that they are written into.
  const scratch = new Pieces();

  /** Steps the chunk in work; true when it is finished and drawn. */
  function step(task: Running): boolean {
    const started = performance.now();
    const result = task.job.next();
    const now = performance.now();
    task.spent += now - started;
    if (!result.done) return false;
    running = null;
    // For the benchmark; the browser would keep every measure of a long evening.
    if (++measured % 200 === 0) performance.clearMeasures('chunk');
    performance.measure('chunk', { start: now - task.spent, end: now });
    show(result.value);
    return true;
  }

  function show(chunk: Chunk): void {
    const old = chunks.get(chunk.key);
    // Setting an existing key keeps its place in the table, as a rebuilt chunk should.
    chunks.set(chunk.key, chunk);
    settleDoors(ctx, chunk, old);
    if (old) disposeChunk(ctx, old);
    ctx.scene.add(chunk.group);
    for (const act of chunk.whenShown.splice(0)) act();
  }

  function start(task: Task): Running {
    const version = versionOf(ctx.data.city, task.key);
    return { ...task, version, job: buildChunk(ctx, task.cx, task.cy, version, scratch), spent: 0 };
  }

  function abandon(): void {
    // The builder's `finally` frees what it has made so far.
    running?.job.return(undefined as never);
    running = null;
  }

  function release(chunk: Chunk): void {
    chunks.delete(chunk.key);
    disposeChunk(ctx, chunk);
  }

  function releaseAll(): void {
    abandon();
    for (const chunk of chunks.values()) release(chunk);
  }

  /** How long to build in this frame. */
  function budget(now: number): number {
    const before = frame;
    frame = now - last;
    last = now;
    // Two long frames in a row: one alone may be a pause.
    const steady = Math.min(frame, before, 500);
    return steady > SLOW_MS ? steady / 2 : BUDGET_MS;
  }

  function wantedAround(x: number, z: number): { wanted: Set<string>; todo: Task[] } {
    const { city } = ctx.data;
    const [tx, ty] = [Math.floor(x / CH), Math.floor(z / CH)];
    const wanted = new Set<string>();
    const todo: Task[] = [];
    const r = ctx.tier.radius;
    for (let cy = ty - r; cy <= ty + r; cy++)
      for (let cx = tx - r; cx <= tx + r; cx++) {
        if (!onMap(city, cx, cy)) continue;
        const key = chunkKey(cx, cy);
        wanted.add(key);
        const built = chunks.get(key);
        const stale = !built || built.version !== versionOf(city, key);
        const edge = !stale && built.missing !== 0 && (built.missing & ~missingNeighbours(city, cx, cy)) !== 0;
        if (!stale && !edge) continue;
        const rank = Math.hypot((cx + 0.5) * CH - x, (cy + 0.5) * CH - z) + (edge ? EDGE_RANK : 0);
        todo.push({ cx, cy, key, rank, must: !built && cx === tx && cy === ty });
      }
    todo.sort((a, b) => a.rank - b.rank);
    return { wanted, todo };
  }

  /** Chunks around the heads of followed columns stay, and are built in quiet frames. */
  function prewarm(x: number, z: number, wanted: Set<string>): Task | null {
    if (page.__quilNoChunkPrewarm) return null;
    let first: Task | null = null;
    const { city } = ctx.data;
    const r = ctx.low ? 0 : 1;
    for (const who of new Set(['mine', ctx.cam.followMarch ?? 'mine'])) {
      const head = ctx.layers.marches.leaderPos(who);
      if (!head || Math.hypot(head.x - x, head.z - z) < PREWARM_FROM) continue;
      const [hx, hy] = [Math.floor(head.x / CH), Math.floor(head.z / CH)];
      for (let cy = hy - r; cy <= hy + r; cy++)
        for (let cx = hx - r; cx <= hx + r; cx++) {
          const key = chunkKey(cx, cy);
          if (!onMap(city, cx, cy) || wanted.has(key)) continue;
          wanted.add(key);
          if (!chunks.has(key) && hasArrived(city, cx, cy)) first ??= { cx, cy, key, rank: 0, must: false };
        }
    }
    return first;
  }

  function update(x: number, z: number): void {
    const { city } = ctx.data;
    if (city.iso3 !== builtCity) {
      releaseAll();
      builtCity = city.iso3;
    }
    const { wanted, todo } = wantedAround(x, z);
    const ahead = prewarm(x, z, wanted);
    waiting = todo.length;

    if (running && (!wanted.has(running.key) || running.version !== versionOf(city, running.key))) abandon();
    const must = todo.find((task) => task.must);
    if (must) {
      if (running?.key !== must.key) abandon();
      const task = running ?? start(must);
      running = task;
      while (!step(task));
    }
    const now = performance.now();
    const until = now + budget(now);
    const queue = todo.filter((task) => !task.must && task.key !== running?.key);
    if (!running && queue.length === 0 && ahead && ctx.heavy.claim()) queue.push(ahead);
    while (performance.now() < until) {
      if (!running) {
        const next = queue.shift();
        if (!next) break;
        running = start(next);
      }
      step(running);
    }

    let released = 0;
    for (const chunk of chunks.values()) {
      chunk.wanted = wanted.has(chunk.key);
      if (chunk.wanted) continue;
      chunk.group.visible = false;
      if (released++ < RELEASES_PER_FRAME) release(chunk);
    }
  }

  return { update, settled: () => waiting === 0 && running === null, dispose: releaseAll };
}
