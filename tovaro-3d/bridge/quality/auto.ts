/** Automatic quality: a tier down when the picture stays slow, and up again, never above the first tier. */

import type { Quality } from '../../core/quality.ts';
import { RANK, stepDown, stepUp } from '../../core/quality.ts';
import { posAt } from '../../model/pets.ts';
import { lastRenderGapAt } from '../../services/gl/render-fixes.ts';
import { isBlurred } from '../../services/gl/renderer.ts';
import { send } from '../report.ts';
import type { BridgeState } from '../state.ts';
import { due, serverNow } from '../time.ts';

const SLOW_FPS = 28;
const GOOD_FPS = 50;
const REPORTS = 2;
/** So many more while the pet walks: it would come out from behind the change some way on. */
const PATIENCE = 3;
/** After a pause or a change of scene, a scene's count of frames says nothing for the length of its window. */
const NOISY_MS = 11_000;
const BETWEEN_STEPS_MS = 60_000;
const UP_AFTER_DOWN_MS = 20_000;
/** A tier that was too much shows it by then; the resolution has done what it can. */
const TRIAL_MS = 300_000;

/** A scene's frame rate: told to the host and weighed, unless something else than drawing slowed it. */
export function frameRate(s: BridgeState, value: number): void {
  if (performance.now() - Math.max(lastRenderGapAt, s.auto.interruptedAt) < NOISY_MS) return;
  send(s, { type: 'fps', value });
  aqTick(s, value);
}

export function restartCounters({ auto }: BridgeState): void {
  auto.low = 0;
  auto.good = 0;
  auto.skip = 1;
}

function aqTick(s: BridgeState, value: number): void {
  const { auto } = s;
  if (!auto.on || s.settings.paused || document.hidden || !(value > 0)) return;
  if (auto.skip > 0) {
    auto.skip--;
    return;
  }
  auto.low = value < (isSpent(s, value) ? GOOD_FPS : SLOW_FPS) ? auto.low + 1 : 0;
  auto.good = value >= GOOD_FPS ? auto.good + 1 : 0;
  if (auto.good > 0) auto.downFps = 0;
  if (auto.low < REPORTS + PATIENCE && isWalking(s)) return;

  const now = Date.now();
  const justUp = !due(auto.upAt, now, BETWEEN_STEPS_MS);
  if (auto.low >= REPORTS && s.settings.quality !== 'low' && due(auto.downAt, now, BETWEEN_STEPS_MS)) {
    // The tier above was too much: trying it again and again would rebuild the town every other minute.
    if (auto.upFrom && !due(auto.upAt, now, TRIAL_MS)) auto.upBanned = true;
    auto.upFrom = undefined;
    auto.downAt = now;
    auto.downFps = value;
    aqChange(s, stepDown(s.settings.quality), 'fps_low', value);
  } else if (
    auto.good >= REPORTS &&
    // Pictures drawn more coarsely say nothing about the tier above.
    !isBlurred(s.root, 0.99) &&
    !auto.upBanned &&
    auto.start &&
    RANK[s.settings.quality] < RANK[auto.start] &&
    !justUp &&
    due(auto.downAt, now, UP_AFTER_DOWN_MS)
  ) {
    auto.upFrom = s.settings.quality;
    auto.upAt = now;
    aqChange(s, stepUp(s.settings.quality), 'fps_ok', value);
  }
}

/**
 * Whether the town's resolution has nothing left to give: whatever is not good is slow then. Where the last step down
 * brought nothing, another would not either: such a phone saves power, and shows 30 pictures whatever they cost.
 */
function isSpent({ mode, root, auto }: BridgeState, fps: number): boolean {
  return mode === 'world' && isBlurred(root) && fps > 1.1 * auto.downFps;
}

function isWalking(s: BridgeState): boolean {
  const { task, pos } = s.pets.me?.pet ?? {};
  return s.mode === 'world' && posAt(task, pos, serverNow(s))?.moving === true;
}

function aqChange(s: BridgeState, tier: Quality, reason: string, fps: number): void {
  s.auto.settled = tier;
  s.changeTier(tier);
  send(s, { type: 'quality', value: tier, auto: true, reason, fps });
}
