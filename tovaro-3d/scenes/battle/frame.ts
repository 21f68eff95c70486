/** The battle's frames: its clock, what is due, the passes in their order, then one picture. */

import { frameMeter } from '../../core/frame.ts';
import { revealScene, warmPending, warmStep } from '../../services/gl/renderer.ts';
import { guard } from './answers.ts';
import { goOn } from './open/building.ts';
import { PASSES } from './passes.ts';
import type { BattleState } from './state.ts';

export interface Frames {
  start(): void;
  stop(): void;
  /** Runs frames of the same length at once, whatever the time; gives the milliseconds that each took. */
  run(count: number, seconds: number): number[];
}

const FPS_EVERY_MS = 2000;
const LONGEST = 0.1;

export function createFrames(s: BattleState): Frames {
  const { clock, renderer } = s;
  const meter = frameMeter(FPS_EVERY_MS, (rate) => s.options.onFps?.(rate));
  let pending = 0;
  let last = clock.now;
  let shown = false;

  function work(dt?: number): void {
    const t = clock.now;
    const passed = dt ?? Math.min(LONGEST, Math.max(0, t - last));
    last = t;
    s.frameNo++;
    for (const [name, run] of PASSES) {
      // The host may answer a report at once, and close the battle.
      if (s.disposed) return;
      guard(s, name, () => run(s, t, passed));
    }
    if (s.disposed) return;
    guard(s, 'picture', () => renderer.render(s.scene, s.camera));
    if (!shown) revealScene(renderer, 0);
    shown = true;
  }

  function frame(): void {
    pending = 0;
    if (s.paused || s.disposed) return;
    pending = requestAnimationFrame(frame);
    meter(performance.now());
    if (s.disposed) return;
    // While battle and shaders are made ready, the last picture stays.
    if (s.building || (warmPending() && !warmStep(renderer))) return;
    clock.tick();
    work();
  }

  return {
    start() {
      if (pending || s.disposed) return;
      last = clock.now;
      pending = requestAnimationFrame(frame);
    },
    stop() {
      cancelAnimationFrame(pending);
      pending = 0;
    },
    run(count, seconds) {
      goOn(s, Number.POSITIVE_INFINITY);
      return clock.stepwise((step) =>
        Array.from({ length: count }, () => {
          const started = performance.now();
          step(seconds);
          work(seconds);
          return performance.now() - started;
        }),
      );
    },
  };
}
