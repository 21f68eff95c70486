/** Battle and ship showcase: both are driven through a channel of their own. */

import type { SceneMessage } from '../../model/scene-api.ts';
import { frameRate } from '../quality/auto.ts';
import { err, pass } from '../report.ts';
import type { BridgeState } from '../state.ts';

/** Nothing is told to a new battle: it is fed by the commands that follow. */
export function buildWar(s: BridgeState): void {
  const war = s.scenes.createWarScene(s.root, {
    quality: s.settings.quality,
    skew: () => s.time.skew.get(),
    onOut: (message) => pass(s, message),
    onFps: (value) => frameRate(s, value),
    onError: (code, message) => err(s, code, message),
    onSound: (name, volume) => s.sound.play(name, volume),
    onZone: (zone) => {
      s.battle.zone = zone;
      if (s.mode !== 'war') return;
      if (zone) s.sound.setZone(zone, false, false);
      else s.sound.endZone();
    },
  });
  if (!war) return;
  s.live = { war };
  war.setViewport(s.settings.insets);
  if (s.settings.paused) war.setPaused(true);
}

export function buildShipyard(s: BridgeState): void {
  const shown = (message: SceneMessage) => {
    if (message.type === 'shipyard') s.showcase.shown = { ...s.showcase.shown, kind: message.kind };
    pass(s, message);
  };
  const shipyard = s.scenes.createShipyard(s.root, {
    quality: s.settings.quality,
    onOut: shown,
    onFps: (value) => frameRate(s, value),
  });
  if (!shipyard) return;
  s.live = { shipyard };
  if (s.settings.paused) shipyard.setPaused(true);
  if (s.showcase.shown) shipyard.cmd({ op: 'show', ...s.showcase.shown });
}
