/** Builds what stands on the chart, chunk by chunk, as its tiles arrive. */

import { clamp } from '../../../core/motion.ts';
import type { TileBounds } from '../../../model/types.ts';
import type { SeaContext } from '../context.ts';
import { type ChunkAt, chunkBounds, chunkKey } from './grid.ts';

/** Milliseconds a frame, and while nothing is shown yet. */
const BUDGET = 3;
const FIRST_BUDGET = 12;

export interface Building {
  /** A chunk has other tiles now. */
  changed(chunk: ChunkAt): void;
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

  // Those of the last visit: the browser would keep them all.
  performance.clearMeasures('chunk');

  const inside = ({ cx, cy }: ChunkAt) => cx >= 0 && cy >= 0 && cx < grid.columns && cy < grid.rows;
  const onChart = ({ x0, y0, x1, y1 }: TileBounds): TileBounds => ({
    x0: clamp(x0, 0, grid.width - 1),
    y0: clamp(y0, 0, grid.height - 1),
    x1: clamp(x1, 0, grid.width - 1),
    y1: clamp(y1, 0, grid.height - 1),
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

  /** All islands stand on ground that has arrived. */
  const islandsKnown = () =>
    summary.islands.every(({ cx, cy }) =>
      grid.have.has(chunkKey(Math.floor(cx / grid.chunkSize), Math.floor(cy / grid.chunkSize))),
    );

  return {
    changed({ cx, cy }) {
      moved = true;
      // Shores and shallows depend on the tiles next door.
      for (let y = cy - 1; y <= cy + 1; y++)
        for (let x = cx - 1; x <= cx + 1; x++)
          if (inside({ cx: x, cy: y })) stale.set(chunkKey(x, y), { cx: x, cy: y });
    },
    update() {
      const until = performance.now() + (ctx.stage.entered() > 0 ? BUDGET : FIRST_BUDGET);
      while (stale.size > 0 && performance.now() < until) build(nearest());
      if (stale.size > 0 || !moved || (placed && !islandsKnown())) return;
      moved = false;
      placed = true;
      ctx.layers.landmarks.build();
    },
    waiting: () => stale.size,
  };
}
