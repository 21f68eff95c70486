import type { LandContext, LandLayer } from './api.ts';

/** Shows nothing yet. */
export function createLand(_context: LandContext): LandLayer {
  const nothing = () => {};
  return {
    open: nothing,
    step: nothing,
    skill: nothing,
    skill2: nothing,
    frame: nothing,
    aftermath: nothing,
    smoke: nothing,
    stoneHit: nothing,
    clear: nothing,
    dispose: nothing,
  };
}
