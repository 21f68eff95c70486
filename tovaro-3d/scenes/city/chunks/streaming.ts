/**
 * Keeps the chunks around the camera built, nearest first, within a few milliseconds per frame. It builds anew what has
 * changed since, and what waited for a neighbour's border; the old chunk stands until the new one takes its place. Where
 * a camp has gone, trees return while nobody is near who looks. It releases the chunks that the camera has left, and
 * builds ahead where a followed army goes. The bridge asks for their data.
 */

import { JobQueue } from '../../../core/frame.ts';
import { set } from '../../../core/set.ts';
import type { CityModel } from '../../../model/types.ts';
import { page } from '../../../services/page.ts';
import type { CityContext } from '../context.ts';
import { CH } from '../settings.ts';
import { buildChunk, openScratch } from './builder.ts';
import type { Chunk } from './chunk.ts';
import { settleDoors } from './doors.ts';
import { disposeChunk } from './release.ts';
import { chunkKey, hasArrived, isBuildable, missingNeighbours, onMap, versionOf } from './versions.ts';

/** Building takes this long per frame … */
const BUDGET_MS = 4;
/** … or half of it on devices whose frames take longer than this: there a whole town counts for more. */
const SLOW_MS = 50;
/** … and this long while the camera looks at bare ground: a town that grows before one's eyes is worse than a stutter. */
const HURRY_MS = 16;
/** … and this long until the first few stand, and until the first picture: nobody sees the town so long, and it goes on. */
const UNSEEN_MS = 48;
const FIRST_CHUNKS = 4;
/** A column's head farther away than this gets its surroundings built before the camera jumps there. */
const PREWARM_FROM = 1.5 * CH;
/** The land outside the map comes after the town, and after both what lacks only a neighbour's border or a few trees. */
const OUTSIDE_RANK = 1e3;
const LATE_RANK = 1e4;
const RELEASES_PER_FRAME = 2;
/** While all chunks stand, and the camera and the town are as they were, one looks for work in every n-th frame. */
const REST_EVERY = 8;

/** The chunks this page has measured, in whichever city. */
let measured = 0;

export interface Streaming {
  update(x: number, z: number): void;
  /** Whether every wanted chunk is built from the newest data. */
  settled(): boolean;
  /** Whether something that has arrived near the camera has never been shown. */
  bare(): boolean;
  dispose(): void;
}

export function createStreaming(ctx: CityContext): Streaming {
  const { chunks } = ctx;
  const queue = new JobQueue();
  /** The chunk in work, and the data it is built from. */
  let building: { key: string; version: string } | null = null;
  let builtCity = ctx.data.city.iso3;
  let waiting = 1;
  /** Chunks that the camera had left in the last frame. */
  let leaving = 0;
  /** Something within a chunk's length of the camera has never been shown. */
  let bare = false;
  /** What the last look for work went by; nothing was left to do. */
  const seen = { city: null as CityModel | null, tx: 0, ty: 0 };
  let last = performance.now();
  /** The milliseconds of the last two frames. */
  let [frame, before] = [0, 0];
  // One chunk is built at a time, so all share the buffers that they are written into.
  const scratch = openScratch();

  function* build(cx: number, cy: number): Generator<void, void> {
    const key = chunkKey(cx, cy);
    const version = versionOf(ctx.data.city, key);
    building = { key, version };
    try {
      show(yield* timed(buildChunk(ctx, cx, cy, version, scratch)));
    } finally {
      building = null;
    }
  }

  /** Notes for the benchmark how long a chunk took, without the frames between its portions. */
  function* timed<R>(job: Generator<void, R>): Generator<void, R> {
    let spent = 0;
    try {
      for (;;) {
        const started = performance.now();
        const { done, value } = job.next();
        const now = performance.now();
        spent += now - started;
        if (done) {
          // The browser would keep every measure of a long evening.
          if (++measured % 200 === 0) performance.clearMeasures('chunk');
          performance.measure('chunk', { start: now - spent, end: now });
          return value;
        }
        yield;
      }
    } finally {
      // One that is given up frees what it has made so far.
      job.return(undefined as never);
    }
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

  function release(chunk: Chunk): void {
    chunks.delete(chunk.key);
    disposeChunk(ctx, chunk);
  }

  function releaseAll(): void {
    queue.clear();
    for (const chunk of chunks.values()) release(chunk);
  }

  function measure(now: number): void {
    before = frame;
    frame = now - last;
    last = now;
  }

  /** How long to build in this frame. */
  function budget(): number {
    // Two long frames in a row: one alone may be a pause.
    const steady = Math.min(frame, before, 500);
    const usual = !bare ? BUDGET_MS : !ctx.drawn || chunks.size < FIRST_CHUNKS ? UNSEEN_MS : HURRY_MS;
    return Math.max(usual, steady > SLOW_MS ? steady / 2 : 0);
  }

  /** Queues what has to be built around the camera, nearest first, and gives all that is to stand there. */
  function order(x: number, z: number): Set<string> {
    const { city } = ctx.data;
    const [tx, ty] = [Math.floor(x / CH), Math.floor(z / CH)];
    set(seen, { city, tx, ty });
    const wanted = new Set<string>();
    // What has changed while it was being built is begun anew.
    if (building && building.version !== versionOf(city, building.key)) queue.drop(building.key);
    queue.keepRunning();
    waiting = 0;
    bare = false;
    const r = ctx.tier.radius;
    for (let cy = ty - r; cy <= ty + r; cy++)
      for (let cx = tx - r; cx <= tx + r; cx++) {
        if (!isBuildable(city, cx, cy)) continue;
        const outside = !onMap(city, cx, cy);
        const key = chunkKey(cx, cy);
        wanted.add(key);
        const built = chunks.get(key);
        const stale = !built || built.version !== versionOf(city, key) || built.renewAt <= ctx.now;
        const edge = !stale && built.missing !== 0 && (built.missing & ~missingNeighbours(city, cx, cy)) !== 0;
        const near = Math.abs(cx - tx) <= 1 && Math.abs(cy - ty) <= 1;
        // No trees spring up before one's eyes.
        const isSeen = near && built?.group.visible;
        const late = edge || (!stale && !isSeen && built.fallow !== (ctx.fallow.get(key) ?? 0));
        if (!stale && !late) continue;
        waiting++;
        // The first picture waits for the town alone.
        if (outside && !ctx.drawn) continue;
        // Of that it waits for what is near, which therefore comes first.
        const later = late ? LATE_RANK : outside ? OUTSIDE_RANK : near || ctx.drawn ? 0 : CH;
        queue.add(key, Math.hypot((cx + 0.5) * CH - x, (cy + 0.5) * CH - z) + later, () => build(cx, cy));
        if (outside) continue;
        if (near && !built) bare = true;
      }
    return wanted;
  }

  /** Chunks around the heads of followed columns stay, and are built in quiet frames. */
  function prewarm(x: number, z: number, wanted: Set<string>): void {
    if (page.__quilNoChunkPrewarm) return;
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
          if (chunks.has(key) || !hasArrived(city, cx, cy)) continue;
          if (queue.size === 0 && ctx.heavy.claim()) queue.add(key, 0, () => build(cx, cy));
        }
    }
  }

  function rests(x: number, z: number): boolean {
    const same = seen.city === ctx.data.city && seen.tx === Math.floor(x / CH) && seen.ty === Math.floor(z / CH);
    return same && waiting + queue.size + leaving === 0 && ctx.tick % REST_EVERY > 0;
  }

  function update(x: number, z: number): void {
    measure(performance.now());
    if (rests(x, z)) return;
    const { city } = ctx.data;
    if (city.iso3 !== builtCity) {
      releaseAll();
      builtCity = city.iso3;
    }
    const wanted = order(x, z);
    prewarm(x, z, wanted);
    if (building && !wanted.has(building.key)) queue.drop(building.key);
    const under = chunkKey(Math.floor(x / CH), Math.floor(z / CH));
    if (wanted.has(under) && !chunks.has(under)) queue.hurry(under);
    queue.run(budget());

    leaving = 0;
    for (const chunk of chunks.values()) {
      chunk.wanted = wanted.has(chunk.key);
      if (chunk.wanted) continue;
      if (leaving++ < RELEASES_PER_FRAME) release(chunk);
    }
  }

  return {
    update,
    settled: () => waiting === 0 && queue.size === 0,
    bare: () => bare && !ctx.overview,
    dispose: releaseAll,
  };
}
