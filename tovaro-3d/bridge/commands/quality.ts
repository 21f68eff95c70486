/** The quality tier: chosen at the start, by the host, or by the frame rate. */

import type { Unread } from '../../core/outside.ts';
import { type Quality, RANK } from '../../core/quality.ts';
import type { InitSettings } from '../../messages.ts';
import { setQualityHint, startQuality } from '../../services/quality.ts';
import { rebuild } from '../modes.ts';
import { restartCounters } from '../quality/auto.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';

function tierOf(value: unknown): Quality | undefined {
  return typeof value === 'string' && Object.hasOwn(RANK, value) ? (value as Quality) : undefined;
}

/** The tier of an `init`. It applies to the next scene; one that stands stays as it is. */
export function startTier(s: BridgeState, { quality, reduced }: Unread<InitSettings>): void {
  const { auto } = s;
  const fixed = tierOf(quality);
  const estimate = startQuality(auto.deviceScore);
  auto.on = !fixed && !reduced;
  const tier = fixed ?? (reduced ? 'low' : (auto.settled ?? estimate.q));
  setTier(s, tier);
  if (!auto.on) return;
  auto.settled = tier;
  auto.start ??= tier;
  send(s, { type: 'quality', value: tier, auto: true, reason: `start:${estimate.why}` });
}

function setTier(s: BridgeState, tier: Quality): void {
  s.settings.quality = tier;
  setQualityHint(tier);
  restartCounters(s);
}

export function changeTier(s: BridgeState, tier: Quality): void {
  setTier(s, tier);
  if (s.mode === 'war' || !looksAlike(s, tier, s.switching.tier)) rebuild(s);
}

/** Under a roof only the low tier is another picture. */
function looksAlike({ mode }: BridgeState, a: Quality, b: Quality | null): boolean {
  return a === b || ((mode === 'room' || mode === 'temple') && (a === 'low') === (b === 'low'));
}

export const qualityCommands = {
  quality(s: BridgeState, value: unknown): void {
    const tier = tierOf(value);
    s.auto.on = !tier;
    changeTier(s, tier ?? startQuality(s.auto.deviceScore).q);
  },

  autoQuality(s: BridgeState, on: boolean): void {
    s.auto.on = on;
    restartCounters(s);
    if (on) send(s, { type: 'quality', value: s.settings.quality, auto: true, reason: 'auto_on' });
  },
};
