/** The last picture of the city stays on screen while the city is rebuilt behind it. */

import { fadeOut, overRoot, watchTime } from '../fade.ts';
import type { BridgeState } from '../state.ts';

const POLL_MS = 100;
const ENOUGH_CHUNKS = 4;
const LONGEST_MS = 5000;
/** The first chunks still get their shadows and plants. */
const SETTLE_MS = 450;

export function coverWith(s: BridgeState, picture: string): void {
  s.switching.cover?.remove();
  const cover = document.createElement('img');
  cover.src = picture;
  cover.alt = '';
  cover.setAttribute('aria-hidden', 'true');
  cover.style.objectFit = 'cover';
  overRoot(s.root, cover, 5);
  s.switching.cover = cover;
}

export function uncoverWhenReady(s: BridgeState): void {
  clearInterval(s.switching.coverTimer);
  const watched = watchTime(() => s.settings.paused);
  let readyAt = Number.POSITIVE_INFINITY;
  s.switching.coverTimer = window.setInterval(() => {
    const now = watched();
    const built = Number(s.live.world?.perfStats().chunks) >= ENOUGH_CHUNKS;
    if (built || now >= LONGEST_MS) readyAt = Math.min(readyAt, now);
    if (now - readyAt < SETTLE_MS) return;
    clearInterval(s.switching.coverTimer);
    if (s.switching.cover) fadeOut(s.switching.cover);
    s.switching.cover = null;
  }, POLL_MS);
}
