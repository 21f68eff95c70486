/** The page's way to the speaker: one context for its life, which the platform may hold back until somebody touches it. */

import { set } from '../../core/set.ts';
import type { SoundContext, SoundState } from './context.ts';
import { applyVolumes, createMixer } from './mixer.ts';

/** A context needs a moment to start; only what is still silent after it is blocked. */
const BLOCKED_MS = 1500;

function openContext(): AudioContext | null {
  try {
    return new AudioContext({ latencyHint: 'playback' });
  } catch {
    try {
      return new AudioContext();
    } catch {
      return null;
    }
  }
}

/** The mixing desk, made at the first call; null where there is no sound. */
export function openDesk(s: SoundContext): SoundContext['desk'] {
  if (s.desk || s.dead || s.listeners.signal.aborted) return s.desk;
  const context = openContext();
  if (!context) {
    s.dead = true;
    return null;
  }
  const mixer = createMixer(context);
  s.desk = { context, mixer };
  applyVolumes(mixer, s.volumes, 0.01);
  if (s.paused || document.hidden) sleep(s);
  context.addEventListener('statechange', () => report(s), { signal: s.listeners.signal });
  report(s);
  s.onOpen();
  return s.desk;
}

export function sleep({ desk }: SoundContext): void {
  desk?.context.suspend().catch(() => {});
}

/** Not only when suspended: a suspension asked for a moment ago may not show yet. */
export function wake(s: SoundContext): void {
  if (!s.desk || s.paused || document.hidden) return;
  s.desk.context.resume().catch(() => {});
  report(s);
}

function tell(s: SoundContext, state: SoundState): void {
  s.told = state;
  s.onState?.(state);
}

/** The host hears of silence that the platform imposes, never of its own mute or pause. */
function report(s: SoundContext): void {
  // Beside "suspended" iPhones know "interrupted", as by a call.
  const silent = () => s.desk?.context.state !== 'running';
  if (!silent() && s.told === 'suspended') tell(s, 'running');
  if (!silent() || s.told === 'suspended' || s.doubt) return;
  s.doubt = window.setTimeout(() => {
    s.doubt = 0;
    const blocked = silent() && !s.paused && !s.volumes.mute && !document.hidden;
    if (blocked && s.told !== 'suspended') tell(s, 'suspended');
  }, BLOCKED_MS);
}

/** Lets the player's hands and the app's return free the sound, until `close`. */
export function listen(s: SoundContext): void {
  s.listeners = new AbortController();
  const { signal } = s.listeners;
  // A mouse frees sound as it goes down, a finger only as it lifts.
  for (const type of ['pointerdown', 'pointerup', 'touchend', 'click', 'keydown'])
    window.addEventListener(type, () => wake(s), { passive: true, signal });
  document.addEventListener('visibilitychange', () => (document.hidden ? sleep(s) : wake(s)), { signal });
}

/** Nothing is heard from now on, until `listen`. What played belongs to the context that goes. */
export function close(s: SoundContext): void {
  s.listeners.abort();
  clearTimeout(s.doubt);
  s.desk?.context.close().catch(() => {});
  s.ambience.clear();
  // What is still being read for this context may never come.
  s.files.clear();
  set(s, { desk: null, doubt: 0, told: null, place: '', zone: null, music: null, result: null });
}
