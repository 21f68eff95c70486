/** Gives back what a chunk holds. */

import { disposeTree } from '../../../core/dispose.ts';
import type { CityContext } from '../context.ts';
import type { Chunk } from './chunk.ts';
import { removeDoors } from './doors.ts';

/** Frees a chunk that is no longer, or never was, in the table, and what the layers keep for it alone. */
export function disposeChunk(ctx: CityContext, chunk: Chunk): void {
  const { env, raid } = ctx.layers;
  env.release(chunk.group);
  removeDoors(ctx, chunk);
  // A granary stays through a rebuild of its chunk, with its door as far open as it is.
  const heir = ctx.chunks.get(chunk.key);
  for (const id of chunk.pvpPlots) if (!heir?.pvpPlots.includes(id)) raid.dropPlot(id);
  for (const id of chunk.pvpFields) if (!heir?.pvpFields.includes(id)) raid.dropField(id);
  for (const id of chunk.spots) if (!heir?.spots.includes(id)) ctx.spots.delete(id);
  disposeTree(chunk.group);
}
