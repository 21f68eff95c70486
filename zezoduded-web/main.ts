/*
 * Gives the host its global `SPBake`, which reads `SPB` anew at each call.
 */
import '../tovaro-3d/older-views.ts';
import { bakeFrames } from './frames.ts';
import type { BakePet, FrameReceiver } from './messages.ts';

declare global {
  var SPB: FrameReceiver;
  var SPBake: BakePet;
}

globalThis.SPBake = (sheet, frames, scale) => bakeFrames(globalThis.SPB, sheet, frames, scale);
