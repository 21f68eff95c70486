/** Builds what stands on the chart, chunk by chunk, as its tiles arrive. */

import { clamp } from '../../../core/motion.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { SeaContext } from '../context.ts';
import { type ChunkAt, chunkBounds, chunkKey } from './grid.ts';

/** Milliseconds a frame, and while nothing is shown yet. */
const BUDGET = 3;
const FIRST_BUDGET = 12;
/** So far shallows reach from the shore, and a tile changes what is around it. */
const BORDER = 8;

interface Building {
  /** Tiles are others now. */
  changed(area: TileBounds): void;
  update(): void;
  /** How many chunks are still to be built. */
  waiting(): number;
}

export function createBuilding(ctx: SeaContext): Building {
  const { grid, summary, target } = ctx;
  const stale = new Map<string, ChunkAt>();
  /** Landmarks stand on the ground as it was when they were placed. */
  let moved = true;
  let placed = false;
  /** They stand on the islands' real ground. */
  let grounded = false;

  // Those of the last visit: the browser would keep them all.
  performance.clearMeasures('chunk');

  /** What of an area and its border lies on the chart. */
  const onChart = ({ x0, y0, x1, y1 }: TileBounds, border = 0): TileBounds => ({
    x0: clamp(x0 - border, 0, grid.width - 1),
    y0: clamp(y0 - border, 0, grid.height - 1),
    x1: clamp(x1 + border, 0, grid.width - 1),
    y1: clamp(y1 + border, 0, grid.height - 1),
  });

  function nearest(): string {
    let best = '';
    let least = Number.POSITIVE_INFINITY;
    for (const [key, { cx, cy }] of stale) {
      const away = Math.hypot((cx + 0.5) * grid.chunkSize - target.x, (cy + 0.5) * grid.chunkSize - target.z);
      if (away < least) [best, least] = [key, away];
    }
    return best;
  }

  function build(key: string): void {
    const chunk = stale.get(key)!;
    stale.delete(key);
    if (!grid.have.has(key)) return;
    const { land, props, water } = ctx.layers;
    const start = performance.now();
    land.build(chunk);
    props.build(chunk);
    water.refresh(onChart(chunkBounds(grid, chunk)));
    // For the benchmark.
    performance.measure('chunk', { start, end: performance.now() });
  }

  /** Placing them anew takes longer than building a chunk. */
  const holdsLandmarks = ({ x0, y0, x1, y1 }: TileBounds) =>
    summary.islands.some(({ bounds: b }) => b.x0 <= x1 && b.x1 >= x0 && b.y0 <= y1 && b.y1 >= y0) ||
    summary.nodes.some(({ x, y }) => x >= x0 && x <= x1 && y >= y0 && y <= y1);

  /** All islands stand on ground that has arrived. */
  const islandsKnown = () =>
    summary.islands.every(({ cx, cy }) =>
      grid.have.has(chunkKey(Math.floor(cx / grid.chunkSize), Math.floor(cy / grid.chunkSize))),
    );

  return {
    changed(area) {
      moved ||= holdsLandmarks(area);
      const chunkOf = (tile: number) => Math.floor(tile / grid.chunkSize);
      const { x0, y0, x1, y1 } = onChart(area, BORDER);
      for (let cy = chunkOf(y0); cy <= chunkOf(y1); cy++)
        for (let cx = chunkOf(x0); cx <= chunkOf(x1); cx++) stale.set(chunkKey(cx, cy), { cx, cy });
    },
    update() {
      const until = performance.now() + (ctx.stage.entered() > 0 ? BUDGET : FIRST_BUDGET);
      while (stale.size > 0 && performance.now() < until) build(nearest());
      if (!moved || grid.have.size === 0) return;
      const known = islandsKnown();
      // As soon as all islands are known; for what changes later there is time.
      if (known ? grounded && stale.size > 0 : placed || stale.size > 0) return;
      moved = false;
      placed = true;
      grounded = known;
      ctx.layers.landmarks.build();
    },
    waiting: () => stale.size,
  };
}
