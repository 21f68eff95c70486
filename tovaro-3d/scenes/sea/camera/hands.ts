/** What fingers do to the chart's view. */

import { clamp } from '../../../core/motion.ts';
import type { GestureHandlers } from '../../../services/input/gestures.ts';
import { createNearing } from '../../../services/input/grip.ts';
import type { SeaContext } from '../context.ts';
import { pick } from '../picking/pick.ts';
import type { SeaTap } from '../picking/tap.ts';
import { showsChart, zoomTo } from './view.ts';

/** Whether a tap sends the own pet on its way, or is on its boat. Islands, fleets and fishing grounds open panels. */
const followsTap = ({ me }: SeaContext, { kind }: SeaTap): boolean =>
  kind === 'sea' || kind === 'me' || (kind === 'land' && me?.ashore === true);

export function createHands(ctx: SeaContext): GestureHandlers {
  const { view, target, stage } = ctx;
  const nearing = createNearing(stage.canvas, stage.camera, target);
  const tilt = (dy: number) => {
    view.pitch = clamp(view.pitch + 0.0055 * dy, 0.3, 1.38);
  };
  return {
    begin(kind) {
      view.touched = true;
      nearing.begin(kind);
    },
    pan(dx, dy) {
      view.whole = false;
      view.yaw -= 0.0075 * dx;
      tilt(dy);
    },
    rotate(angle) {
      view.whole = false;
      view.yaw -= angle;
    },
    tilt(dy) {
      // A chart that follows nobody goes along with two fingers.
      if (view.follow || !showsChart(view)) tilt(dy);
      view.whole = false;
    },
    zoom(factor, x, y) {
      if (showsChart(view) && nearing.leaves(factor, x, y)) view.follow = false;
      zoomTo(view, view.dist / factor ** 1.45);
    },
    tap({ clientX, clientY }) {
      const tap = pick(ctx, clientX, clientY);
      if (!tap) return;
      // The chart stays under the finger.
      if (followsTap(ctx, tap) && !showsChart(view)) view.follow = true;
      ctx.layers.marker.show(tap);
      ctx.opts.onPick?.(tap);
    },
  };
}
