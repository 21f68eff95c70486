/** Server time as the bridge reckons it, and intervals that survive a clock that is set back. */

import type { BridgeState } from './state.ts';

export function serverNow(s: BridgeState): number {
  return Date.now() + s.skew;
}

/** Whether more than `every` ms have passed since `last`; a time that lies ahead belongs to an old clock. */
export function due(last: number, now: number, every: number): boolean {
  return now < last || now - last > every;
}

/** Takes the server's clock from a date-time text. */
export function clock(s: BridgeState, time: unknown): void {
  const server = typeof time === 'string' ? Date.parse(time) : Number.NaN;
  if (!Number.isFinite(server)) return;
  s.skew = server - Date.now();
  s.live.world?.setSkew(s.skew);
  s.live.sea?.setSkew(s.skew);
}
