/** One ship after the other: the next comes in from the side while the last one leaves. */

import { setClock } from '../../art/kit/moving.ts';
import { disposeTree } from '../../core/dispose.ts';
import { smooth01, wrap } from '../../core/motion.ts';
import { translate } from '../../services/text/text.ts';
import type { StageFrame } from '../stage/stage.ts';
import type { ShowcaseContext } from './context.ts';
import { createCrewedShip } from './crewed.ts';

const SLIDE_S = 0.6;
/** How far apart two ships are while one follows the other. */
const APART = 14;

function leave(ctx: ShowcaseContext): void {
  if (ctx.leaving) disposeTree(ctx.leaving.holder);
  ctx.leaving = undefined;
}

export function show(ctx: ShowcaseContext, index: number, from: 1 | -1): void {
  const { stage, opts, ships, timber, kit } = ctx;
  leave(ctx);
  ctx.leaving = ctx.shown;
  ctx.index = wrap(index, ships.length);
  const ship = ships[ctx.index]!;
  ctx.shown = createCrewedShip(ship, stage.low, timber.material, kit);
  stage.scene.add(ctx.shown.holder);
  ctx.slide = ctx.leaving ? 0 : 1;
  ctx.from = from;
  opts.onOut?.({
    type: 'shipyard',
    kind: ship.kind,
    index: ctx.index,
    count: ships.length,
    name: translate(ship.name),
  });
}

export const page = (ctx: ShowcaseContext, step: 1 | -1): void => show(ctx, ctx.index + step, step);

export function createFloating(ctx: ShowcaseContext): (frame: StageFrame) => void {
  const { rings } = ctx;
  const began = performance.now();
  return ({ dt }) => {
    const t = ctx.frozen ?? (performance.now() - began) / 1000;
    setClock(t);
    ctx.slide = Math.min(1, ctx.slide + dt / SLIDE_S);
    if (ctx.slide === 1) leave(ctx);
    const way = smooth01(ctx.slide);
    rings.pool.begin();
    ctx.shown?.float(APART * (1 - way) * ctx.from, t, dt, rings);
    ctx.leaving?.float(-APART * way * ctx.from, t, dt, rings);
    rings.pool.end();
  };
}
