/** A scene's loop over the frames of the page. A hidden page has none; what a frame does is the scene's own. */

import { frameMeter } from '../../core/frame.ts';
import type { SceneReports } from '../../model/scene-api.ts';

interface LoopOptions {
  /** Ends the loop with the scene. */
  signal: AbortSignal;
  reports: SceneReports;
  /** How often the frame rate is told. */
  fpsEveryMs: number;
}

export interface Loop {
  /** It stands still until it is told to go on. */
  setPaused(paused: boolean): void;
}

/** `frame` gets the page's time, and how much of it has passed since the last frame; a pause does not count. */
export function createLoop(
  { signal, reports, fpsEveryMs }: LoopOptions,
  frame: (now: number, passed: number) => void,
): Loop {
  const meter = frameMeter(fpsEveryMs, (rate) => reports.onFps?.(rate));
  let paused = true;
  let pending = 0;
  let last = 0;

  function next(): void {
    pending = 0;
    if (paused) return;
    pending = requestAnimationFrame(next);
    const now = performance.now();
    const passed = now - last;
    last = now;
    meter(now);
    // The frame rate may have changed the tier: another scene stands then.
    if (!signal.aborted) frame(now, passed);
  }

  signal.addEventListener('abort', () => cancelAnimationFrame(pending));
  return {
    setPaused(on) {
      paused = on;
      if (paused || pending || signal.aborted) return;
      last = performance.now();
      pending = requestAnimationFrame(next);
    },
  };
}
