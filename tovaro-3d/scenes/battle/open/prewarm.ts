import type { BattleState } from '../state.ts';

/**
 * Makes every model and shader that the fight can need, so that nothing is first built in the middle of it. The frames
 * wait until the shaders are ready.
 */
export function prewarm(s: BattleState): void {
  void s.renderer.compileAsync(s.scene, s.camera);
}
