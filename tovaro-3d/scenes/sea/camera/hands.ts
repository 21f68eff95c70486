/** What fingers do to the chart's view. */

import { clamp } from '../../../core/motion.ts';
import type { GestureHandlers } from '../../../services/input/gestures.ts';
import type { SeaContext } from '../context.ts';
import { pick } from '../picking/pick.ts';
import { showsChart, zoomTo } from './view.ts';

export function createHands(ctx: SeaContext): GestureHandlers {
  const { view } = ctx;
  return {
    begin() {
      view.touched = true;
    },
    pan(dx, dy) {
      view.whole = false;
      view.yaw -= 0.0075 * dx;
      view.pitch = clamp(view.pitch + 0.0055 * dy, 0.3, 1.38);
    },
    rotate(angle) {
      view.whole = false;
      view.yaw -= angle;
    },
    zoom(factor) {
      zoomTo(view, view.dist / factor ** 1.45);
    },
    tap({ clientX, clientY }) {
      // The chart stays under the finger.
      if (!showsChart(view)) view.follow = true;
      const tap = pick(ctx, clientX, clientY);
      if (!tap) return;
      ctx.layers.marker.show(tap);
      ctx.opts.onPick?.(tap);
    },
  };
}
