/** The battle's frames: its clock, what is due, the passes in their order, then one picture. */

import { createLoop, type Loop } from '../../services/gl/loop.ts';
import { revealScene, warmPending, warmStep } from '../../services/gl/renderer.ts';
import { PASSES } from './passes.ts';
import type { WarOpen } from './records.ts';
import type { BattleState } from './state.ts';

interface Frames extends Loop {
  /** Whether a battle is on its way and nothing of it has been drawn. */
  isBuilding(): boolean;
  /** Runs frames of the same length at once, whatever the time; gives the milliseconds that each took. */
  run(count: number, seconds: number): number[];
}

const FPS_EVERY_MS = 2000;
const LONGEST = 0.1;

export function createFrames(s: BattleState): Frames {
  const { clock, guard, renderer } = s;
  let last = clock.now;
  let shown = false;
  /** The battle whose frames have begun. */
  let begun: WarOpen | null = null;

  function work(dt?: number): void {
    const t = clock.now;
    const passed = dt ?? Math.min(LONGEST, Math.max(0, t - last));
    last = t;
    s.frameNo++;
    if (!guard.all(PASSES, s, t, passed)) return;
    // Its first picture has much to hand to the GPU, and would hold the page together with the first passes.
    const isFirst = s.battle !== begun;
    begun = s.battle;
    if (isFirst && dt === undefined) return;
    guard.run('picture', () => renderer.render(s.scene, s.camera));
    if (!shown) revealScene(renderer, 0);
    shown = true;
  }

  const loop = createLoop({ signal: s.abort.signal, reports: s.options, fpsEveryMs: FPS_EVERY_MS }, () => {
    // While battle and shaders are made ready, the last picture stays.
    if (s.building.pending || (warmPending() && !warmStep(renderer))) return;
    clock.tick();
    work();
  });

  return {
    isBuilding: () => !shown && (s.building.pending || s.battle !== null),
    setPaused(paused) {
      // The clock has gone on meanwhile.
      if (s.paused) last = clock.now;
      s.paused = paused;
      loop.setPaused(paused);
    },
    run(count, seconds) {
      s.building.goOn(Number.POSITIVE_INFINITY);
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
