/** The temple hall. */

import { sndZone } from '../flow/zone.ts';
import { frameRate } from '../quality/auto.ts';
import { done, err } from '../report.ts';
import { type BridgeState, reduced } from '../state.ts';
import { petOptions } from './pet.ts';

export function buildTemple(s: BridgeState): void {
  const temple = s.scenes.createTempleScene(s.root, {
    ...petOptions(s),
    ...(s.indoors.offerings && { state: s.indoors.offerings }),
    reduced: reduced(s),
    onFps: (value) => frameRate(s, value),
    onAnimDone: (target, action, id) => done(s, target, action, id),
    onError: (code) => err(s, code),
  });
  if (temple) {
    s.live = { temple };
    temple.setViewport(s.settings.insets);
    if (s.settings.paused) temple.setPaused(true);
  }
  // The hall opens with music, also as the first scene of all; this wakes it where the platform held it back.
  sndZone(s);
  s.sound.set({ mute: s.settings.muted });
}
