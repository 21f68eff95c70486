/** Automatic quality: a tier down when the picture stays slow, and up again, never above the first tier. */

import type { Quality } from '../../core/quality.ts';
import { RANK, stepDown, stepUp } from '../../core/quality.ts';
import { set } from '../../core/set.ts';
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
/** Each change builds the town anew before the player's eyes. */
const BETWEEN_CHANGES_MS = 300_000;
/** A phone that was fast in its tier, and is no longer, heats up: it is relieved sooner. */
const HOT_MS = 60_000;
/** Too slow for the next tier down as well: one change has to do for both. */
const HOPELESS_FPS = 17;
/** A tier that was too much shows it by then, also when its first chance to go has to wait. */
const TRIAL_MS = 900_000;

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
  // Pictures drawn more coarsely say nothing about what the phone can do.
  const isFast = auto.good >= REPORTS && !isBlurred(s.root, 0.99);
  auto.wasFast ||= isFast;
  if (auto.low < REPORTS + PATIENCE && isWalking(s)) return;

  const { quality } = s.settings;
  const hasRested = (ms: number) => due(auto.changedAt, Date.now(), ms);
  if (auto.low >= REPORTS && quality !== 'low' && hasRested(auto.wasFast ? HOT_MS : BETWEEN_CHANGES_MS)) {
    // The tier above was too much: trying it again and again would rebuild the town every few minutes.
    if (auto.isTrial && !hasRested(TRIAL_MS)) auto.upBanned = true;
    auto.isTrial = false;
    auto.downFps = value;
    aqChange(s, value < HOPELESS_FPS ? 'low' : stepDown(quality), 'fps_low', value);
  } else if (
    isFast &&
    !auto.upBanned &&
    auto.start &&
    RANK[quality] < RANK[auto.start] &&
    hasRested(BETWEEN_CHANGES_MS)
  ) {
    auto.isTrial = true;
    aqChange(s, stepUp(quality), 'fps_ok', value);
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
  set(s.auto, { settled: tier, changedAt: Date.now(), wasFast: false });
  s.changeTier(tier);
  send(s, { type: 'quality', value: tier, auto: true, reason, fps });
}
