/** Keeps the chunks around the camera built, nearest first, within a few milliseconds per frame. */

import { disposeTree } from '../../core/dispose.ts';
import type { CityContext } from '../context.ts';
import { CH } from '../settings.ts';
import { buildChunk } from './builder.ts';
import type { Chunk } from './chunk.ts';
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

/** Frees a chunk and what the layers keep for it. */
export function disposeChunk(ctx: CityContext, chunk: Chunk): void {
  const { env, raid } = ctx.layers;
  env.release(chunk.group);
  for (const id of chunk.pvpPlots) raid.dropPlot(id);
  for (const id of chunk.pvpFields) raid.dropField(id);
  disposeTree(chunk.group);
}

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

  /** Steps the chunk in work; true when it is finished and drawn. */
  function step(task: Running): boolean {
    const result = task.job.next();
    if (!result.done) return false;
    const chunk = result.value;
    const old = chunks.get(task.key);
    // Setting an existing key keeps its place in the table, as a rebuilt chunk should.
    chunks.set(task.key, chunk);
    if (old) disposeChunk(ctx, old);
    ctx.scene.add(chunk.group);
    running = null;
    return true;
  }

  function start(task: Task): Running {
    const version = versionOf(ctx.data.city, task.key);
    return { ...task, version, job: buildChunk(ctx, task.cx, task.cy, version) };
  }

  function abandon(): void {
    // The builder's `finally` frees what it has made so far.
    running?.job.return(undefined as never);
    running = null;
  }

  function releaseAll(): void {
    abandon();
    for (const chunk of chunks.values()) disposeChunk(ctx, chunk);
    chunks.clear();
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
    if ((globalThis as { __quilNoChunkPrewarm?: unknown }).__quilNoChunkPrewarm) return null;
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
    const frame = Math.min(500, now - last);
    const until = now + (frame > SLOW_MS ? frame / 2 : BUDGET_MS);
    last = now;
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
    for (const [key, chunk] of chunks) {
      chunk.wanted = wanted.has(key);
      if (chunk.wanted) continue;
      chunk.group.visible = false;
      if (released++ >= RELEASES_PER_FRAME) continue;
      disposeChunk(ctx, chunk);
      chunks.delete(key);
    }
  }

  return { update, settled: () => waiting === 0 && running === null, dispose: releaseAll };
}
