/** The quality tier: chosen at the start, by the host, or by the frame rate. */

import type { Quality } from '../../core/quality.ts';
import { RANK } from '../../core/quality.ts';
import { setQualityHint, startQuality } from '../../services/quality.ts';
import { rebuild } from '../modes.ts';
import { restartCounters } from '../quality/auto.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import type { BridgeMessage } from '../wire.ts';

function tierOf(value: unknown): Quality | undefined {
  return typeof value === 'string' && Object.hasOwn(RANK, value) ? (value as Quality) : undefined;
}

/** The tier of an `init`. It applies to the next scene; one that stands stays as it is. */
export function startTier(s: BridgeState, { quality, reduced }: BridgeMessage): void {
  const { auto } = s;
  const fixed = tierOf(quality);
  const estimate = startQuality(auto.deviceScore);
  auto.on = !fixed && !reduced;
  setTier(s, fixed ?? (reduced ? 'low' : (auto.settled ?? estimate.q)));
  if (!auto.on) return;
  auto.settled = s.quality;
  auto.start ??= s.quality;
  send(s, { type: 'quality', value: s.quality, auto: true, reason: `start:${estimate.why}` });
}

function setTier(s: BridgeState, tier: Quality): void {
  s.quality = tier;
  s.reduced = tier === 'low';
  setQualityHint(tier);
  restartCounters(s);
}

export const qualityCommands = {
  quality(s: BridgeState, { value, fromAuto }: BridgeMessage): void {
    const tier = tierOf(value);
    if (!fromAuto) s.auto.on = !tier;
    const before = s.quality;
    setTier(s, tier ?? startQuality(s.auto.deviceScore).q);
    if (s.mode === 'war' || s.quality !== before) rebuild(s);
  },

  autoQuality(s: BridgeState, { value }: BridgeMessage): void {
    s.auto.on = value !== false;
    restartCounters(s);
    if (s.auto.on) send(s, { type: 'quality', value: s.quality, auto: true, reason: 'auto_on' });
  },
};
