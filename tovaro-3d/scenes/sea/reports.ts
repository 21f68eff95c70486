/** Tells the host where the camera looks. */

import type { SeaContext } from './context.ts';

const VIEW_MS = 250;
const CAMERA_MS = 120;

export function createReports({ opts, target, view }: SeaContext): () => void {
  let viewAt = Number.NEGATIVE_INFINITY;
  let cameraAt = viewAt;
  let tile = '';
  return () => {
    const now = performance.now();
    const [x, y] = [Math.floor(target.x), Math.floor(target.z)];
    if (now - viewAt > VIEW_MS) {
      viewAt = now;
      if (tile !== `${x},${y}`) opts.onView?.(x, y);
      tile = `${x},${y}`;
    }
    if (now - cameraAt <= CAMERA_MS) return;
    cameraAt = now;
    const round = (value: number, steps: number) => Math.round(value * steps) / steps;
    opts.onCamera?.(round(target.x, 10), round(target.z, 10), round(view.yaw, 1000));
  };
}
