/** What the host can ask of the showcase. */

import { finite, type Unread } from '../../core/outside.ts';
import type { ShowcaseCommand } from './api.ts';
import type { ShowcaseContext } from './context.ts';
import { page, show } from './paging.ts';
import { placeOfKind, readShips } from './ships.ts';

export function run(ctx: ShowcaseContext, { op = 'show', ...given }: Unread<ShowcaseCommand>): void {
  if (op === 'next') page(ctx, 1);
  else if (op === 'prev') page(ctx, -1);
  else if (op === 'reset') ctx.stage.resetView();
  else if (op === 'view') {
    ctx.table.view(given);
    ctx.frozen = finite(given.t);
    // The newcomer is at once fully in place, so a picture does not catch two ships changing over.
    if (given.settle) ctx.slide = 1;
  } else if (op === 'show') {
    const wanted = readShips(given.ships);
    // An empty list keeps the ships already held.
    if (wanted.length > 0) ctx.ships = wanted;
    const known = ctx.ships.length;
    const next = given.kind ? placeOfKind(ctx.ships, given.kind) : 0;
    // Going back to an earlier place comes from the other side: from index 3 to 1 gives -1. The
    // first ship shown gets 1.
    show(ctx, next, ctx.shown && next < known && next < ctx.index ? -1 : 1);
  }
}
