/** An effect as it leaves the speaker, computed at once instead of played: to be looked at and measured. */

import type { SoundEffect } from '../../model/sounds.ts';
import { SFX, SFX_GAIN } from './effects.ts';
import { applyVolumes, createMixer } from './mixer.ts';

export const RENDER_RATE = 48_000;
/** A compressor needs a moment of silence before it weighs sounds rightly. */
const SETTLE = 0.5;

export async function renderEffect(name: SoundEffect, seconds = 4.5): Promise<Float32Array> {
  const context = new OfflineAudioContext(1, (SETTLE + seconds) * RENDER_RATE, RENDER_RATE);
  const mixer = createMixer(context);
  applyVolumes(mixer, { music: 0, sfx: 0.7, mute: false }, 0.01);
  SFX[name](mixer.effects, SETTLE, SFX_GAIN[name] ?? 1);
  const sound = await context.startRendering();
  return sound.getChannelData(0).subarray(SETTLE * RENDER_RATE);
}
