/** Server time as the bridge reckons it, and intervals that survive a clock that is set back. */

import { parseTime } from '../core/outside.ts';
import type { BridgeState } from './state.ts';

/** So many server times are remembered. */
const MOST_TOLD = 50;
/** The clocks of a host's servers may differ by this. More would let the older of two quick answers win for good. */
const SAME_MOMENT_MS = 100;
/** No answer is on its way for longer: what is older still comes from a server whose time was set back. */
const LONGEST_WAY_MS = 60_000;
/** The reckoned time may lag behind the server's by this before it jumps. */
const LAG_MS = 3000;

export function serverNow(s: BridgeState): number {
  return Date.now() + s.time.skew.get();
}

/** Tells a scene that has just been built what is known of the server's clock. */
export function tellClock({ time: { skew } }: BridgeState, scene: { setSkew(ms: number): void }): void {
  if (skew.isKnown()) scene.setSkew(skew.get());
}

/** Whether more than `every` ms have passed since `last`; a time that lies ahead belongs to an old clock. */
export function due(last: number, now: number, every: number): boolean {
  return now < last || now - last > every;
}

/**
 * Takes the server's time out of a record. Each counts once: several records of one answer, or those that a host
 * sends again, say nothing new about the clock.
 */
export function clock(s: BridgeState, time: unknown): void {
  const server = parseTime(time);
  const { told } = s.time;
  if (Number.isNaN(server) || told.includes(server)) return;
  s.time.told = [server, ...told].slice(0, MOST_TOLD);
  const skew = server - Date.now();
  s.time.skew.set(skew);
  s.live.world?.setSkew(skew);
  s.live.sea?.setSkew(skew);
}

/**
 * Whether a newer answer of the same kind has come before this one: it would lead the player back to where his pet was.
 * Such an answer still says something about the clock, and once that has gone back with the server's, all count again.
 * What comes from one server alone needs no `leeway`.
 */
export function isOvertaken(s: BridgeState, kind: string, time: unknown, leeway = SAME_MOMENT_MS): boolean {
  const server = parseTime(time);
  if (Number.isNaN(server)) return false;
  const now = performance.now();
  const last = s.time.latest.get(kind);
  if (last && server < last.server - leeway && now - last.at < LONGEST_WAY_MS) {
    if (!s.town.external) clock(s, time);
    if (last.server < serverNow(s) + LAG_MS) return true;
  }
  // One that lies ahead comes from a wrong clock, and may not keep back those that follow.
  const reckoned = serverNow(s);
  s.time.latest.set(kind, { server: server > reckoned + LAG_MS ? reckoned : server, at: now });
  return false;
}

/** What is told of another city for the first time is news, however old. A kind that has its place in it is of one city. */
export function forgetPlaces({ time: { latest } }: BridgeState): void {
  for (const kind of latest.keys()) if (kind.includes(' ')) latest.delete(kind);
}
