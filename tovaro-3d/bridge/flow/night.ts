/** How dark it is, for the host's own map; it hears of it while the 3D view is paused, too. */

import { nightAt } from '../../services/clock.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { due, serverNow } from '../time.ts';

export function night(s: BridgeState): number {
  return Math.round(nightAt(serverNow(s)) * 100) / 100;
}

export function reportNight(s: BridgeState, force = false): void {
  if (!s.town.city) return;
  const value = night(s);
  const { sent } = s;
  const now = Date.now();
  // Hundredths differ by a little more than their difference.
  const jumped = Math.abs(value - sent.night) > 0.0501;
  if (!force && !jumped && (value === sent.night || !due(sent.nightAt, now, 60_000))) return;
  sent.night = value;
  sent.nightAt = now;
  send(s, { type: 'night', value });
}
