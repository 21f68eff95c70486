/** For tests: real fingers on the screen, which the browser itself turns into pointer events. */

import { cdp } from 'vitest/browser';

type Spot = readonly [x: number, y: number];

/** The test page may stand in a scaled frame; touches are told in the window's own pixels. */
function inWindow([x, y]: Spot, id: number): { id: number; x: number; y: number } {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight);
  const scale = frame.width / innerWidth;
  return { id, x: frame.left + x * scale, y: frame.top + y * scale };
}

let clock = Date.now() / 1000;

/** Touches have their own time: a busy machine does not make a tap of them that takes too long. */
async function send(type: 'touchStart' | 'touchMove' | 'touchEnd', seconds: number, spots: readonly Spot[]) {
  clock = Math.max(clock + seconds, Date.now() / 1000);
  await cdp().send('Input.dispatchTouchEvent', { type, touchPoints: spots.map(inWindow), timestamp: clock });
  // Browsers hand moves out with the next frame.
  if (type === 'touchMove') await new Promise(requestAnimationFrame);
}

export async function touchTap(spot: Spot): Promise<void> {
  await send('touchStart', 1, [spot]);
  const down = clock;
  await cdp().send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp: down + 0.05 });
}

/** Two fingers go apart, or together. */
export async function touchPinch(from: readonly [Spot, Spot], to: readonly [Spot, Spot]): Promise<void> {
  await send('touchStart', 1, from);
  await send('touchMove', 0.05, to);
  await send('touchEnd', 0.05, []);
}
