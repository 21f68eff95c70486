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
 * The order of answers, which may overtake each other on their way. What an answer does depends on three things:
 *
 * - what it tells of: each list and each place has an order of its own, and one answer may tell of several;
 * - its time: one that is older than the last to tell of the same changes nothing there;
 * - whether it was taken: one that was refused, or is of another city, has told nothing.
 *
 * So a command asks for each thing when it is about to change that, by the function that it gets here. Ask for it
 * before `clock` takes the answer's time. What comes from one server alone needs no `leeway`.
 */
export function orderOf(s: BridgeState, time: unknown, leeway = SAME_MOMENT_MS): IsNews {
  const { latest, skew } = s.time;
  const server = parseTime(time);
  if (Number.isNaN(server)) return () => true;
  // A slow start lets the server's time seem earlier than it is, but not by more. What lies farther ahead comes from a
  // wrong clock, and may not keep back those that follow.
  const reckoned = skew.isKnown() ? serverNow(s) : server;
  const told = server > reckoned + LONGEST_WAY_MS ? reckoned : server;
  return (thing) => {
    const now = performance.now();
    const last = latest.get(thing);
    const isOlder = last !== undefined && server < last.server - leeway && now - last.at < LONGEST_WAY_MS;
    // Once the clock has gone back with the server's, all count again.
    if (isOlder && (!skew.isKnown() || last.server < serverNow(s) + LAG_MS)) return false;
    latest.set(thing, { server: told, at: now });
    return true;
  };
}

/** Whether no newer answer has told of this. */
export type IsNews = (thing: string) => boolean;

/** What is told of another city for the first time is news, however old; the own pet is the same in all. */
export function forgetPlaces({ time: { latest } }: BridgeState): void {
  for (const thing of latest.keys()) if (!thing.startsWith('me')) latest.delete(thing);
}
