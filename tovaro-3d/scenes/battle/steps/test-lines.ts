/** For tests: what becomes of a battle's steps between a server and the view. */

import { MinStd } from '../../../core/random.ts';
import type { WarStep } from '../records.ts';

/** Steps that reach the view at once, after so many seconds. */
interface Delivery {
  at: number;
  steps: WarStep[];
}

/** What a server, a network and a host make of a battle. A step lasts a second. */
export function makeLine(seed: number) {
  const dice = new MinStd(seed);
  const unit = () => dice.unit();
  const int = (n: number) => Math.floor(n * unit());
  const is = (chance: number) => unit() < chance;
  dice.unit();

  const [named, told, deploys, goesOn] = [is(0.3), is(0.5), is(0.5), is(0.3)];
  // Numbers begin anew with each battle, or go on from the last one.
  const first = goesOn ? 43 + int(99) : deploys ? 1 : 1 + int(60);
  const begins = deploys ? 1 + int(30) : unit();
  const count = 20 + int(30);
  const made = Array.from({ length: count }, (_, i) => begins + i * (1 + 0.02 * unit()));
  const record = (n: number, battleId: string) => ({ n, battleId: named ? battleId : '' }) as WarStep;
  const own = made.map((_, i) => record(first + i, 'this'));

  const deliveries: Delivery[] = [];
  const away: [from: number, to: number][] = [];
  const bring = (at: number, ...steps: WarStep[]) => void deliveries.push({ at, steps });
  for (let i = 0; i < count; i++) {
    const [step, at] = [own[i]!, made[i]! + 0.25 * unit()];
    if (is(0.05) && i < count - 20) {
      // The line is silent. Later it brings what was missed before, after or together with the newest.
      const missed = own.slice(i, i + 2 + int(16));
      i += missed.length;
      const back = made[i]! + 0.25 * unit();
      const [newest, looks] = [own[i]!, back + (is(0.5) ? 5 * unit() : 0)];
      if (looks > back) away.push([at, looks]);
      if (is(0.3)) bring(back, newest, ...missed);
      else {
        const then = is(0.3) ? back - 0.1 : looks + unit();
        bring(back, newest);
        if (is(0.5)) bring(then, ...missed);
        else for (const [k, one] of missed.entries()) bring(then + 0.02 * k, one);
      }
      continue;
    }
    if (is(0.03) && i > 0 && i < count - 5) continue;
    bring(at + (is(0.1) ? 1.1 * unit() : 0), step);
    if (is(0.1)) bring(at + 15 * unit(), step);
  }
  if (is(0.3)) away.push([begins + 20 * unit(), begins + 25 + 10 * unit()]);

  // What is left of the last battle comes at once, or now and then. Some of it nobody could tell from this battle's own.
  const last = goesOn ? first - 1 : 12 + int(150);
  const strange = new Set<WarStep>();
  const from = 40 * unit();
  const apart = is(0.5) ? 0 : 4 + 4 * unit();
  // It is over, and they are late; or it goes on somewhere else.
  const left = { n: last - (from > 10 || is(0.5) ? Math.floor(from) : 0), at: -unit() };
  for (let k = 0; k < int(4); k++) {
    const [n, at] = [last - 3 + k, from + k * apart];
    const reached = at < begins ? (deploys ? 0 : first) : first + at - begins;
    const isFar = n > reached + 11 || (!deploys && at < 2 && n > 12 && n < first - 12);
    if (!named && (goesOn ? !told : !isFar)) continue;
    const step = record(n, 'last');
    strange.add(step);
    bring(at, step);
  }
  deliveries.sort((one, other) => one.at - other.at);
  return {
    id: named ? 'this' : '',
    n: told ? first - 1 : undefined,
    deploys,
    begins,
    starts: is(0.5),
    own,
    last: left,
    strange,
    deliveries,
    away,
  };
}

export type Line = ReturnType<typeof makeLine>;
