import '../tovaro-3d/older-views.ts';
import { bakeFrames, type FramePose, type FrameReceiver, type PetSheet } from './frames.ts';

declare global {
  var SPB: FrameReceiver;
  var SPBake: (sheet: PetSheet, frames: FramePose[], scale: number) => Promise<void>;
}

globalThis.SPBake = (sheet, frames, scale) => bakeFrames(globalThis.SPB, sheet, frames, scale);
