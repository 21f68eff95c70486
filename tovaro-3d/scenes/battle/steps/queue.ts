/**
 * The server's steps, from their arrival to their end.
 *
 * Whose is a step? Hosts should name its battle. Where they do not, a battle's pace tells: servers make a step in each
 * `stepMs`, so the newest one known and the time since then say where a battle can be, and where the one before it is.
 *
 * | it names       | its number                               | its fate                                |
 * |----------------|------------------------------------------|-----------------------------------------|
 * | another battle | any                                      | it changes nothing                      |
 * | this, or none  | its turn has passed                      | it changes nothing                      |
 * | this battle    | any other                                | it waits for its turn                   |
 * | none           | too far ahead, but where the last one is | it lies aside: it may be left from that |
 * | none           | any other                                | it waits for its turn                   |
 *
 * Those aside wait for their turn, too, once the steps before them have come. And when nothing else comes, but they go
 * on at the server's pace, then the battle is where they are: soon where it has not told yet how far it is, else only
 * after steps enough for the last one to be over.
 *
 * When is its turn? At once if nothing is missing before it, else after one and a half steps; while nobody knows the
 * first number, after a moment. Only time with frames counts: hosts bring what was missed when the player comes back.
 */

import { clamp } from '../../../core/motion.ts';
import { set } from '../../../core/set.ts';
import type { WarEnd, WarOpen, WarStep } from '../records.ts';

interface WaitingStep {
  n: number;
  /** When it came, on the battle's clock, which goes on while nobody looks. */
  at: number;
  step: WarStep;
}

type Place = Omit<WaitingStep, 'step'>;

/** How far a battle has come. */
interface Progress {
  /** Seconds of a step. */
  seconds: number;
  /** The newest step known; `at` is NaN while lines are drawn up, and the fight stands still. */
  newest: Place;
}

export interface StepQueue extends Progress {
  /** The battle's own; empty when the host does not tell. */
  id: string;
  /** The battle before it, whose steps may still be on their way; none where this one opens anew. */
  last?: Progress;
  waiting: Map<number, WaitingStep>;
  aside: Map<number, WaitingStep>;
  /** The number that comes next; null until the opening or the first step has told. */
  next: number | null;
  playing: { n: number; t0: number; dur: number } | null;
  /** Seconds of frames in which the first that waits could not play. */
  missing: number;
  /** How the battle ended; its last steps may still have to play. */
  end: WarEnd | null;
  /** The result has been shown: nothing plays any more. */
  over: boolean;
  /** Sides whose rout was announced, and when each side's last wave was. */
  routed: Set<string>;
  waves: Map<string, number>;
}

/** For a battle that opens `at` this time of its clock, after another one or anew. */
export const createQueue = (
  { id = '', n, phase, stepMs = 2000 }: Partial<WarOpen> = {},
  at = 0,
  before?: StepQueue,
): StepQueue => ({
  id,
  last: before && (!id || id !== before.id) ? { seconds: before.seconds, newest: before.newest } : undefined,
  seconds: stepMs / 1000,
  waiting: new Map(),
  aside: new Map(),
  // Who joins a fight does not know its first step, but those who line up do: servers count from 0 or 1.
  next: n !== undefined ? n + 1 : phase === 'deploy' ? 0 : null,
  newest: { n: n ?? 0, at: phase === 'deploy' ? Number.NaN : at },
  playing: null,
  missing: 0,
  end: null,
  over: false,
  routed: new Set(),
  waves: new Map(),
});

/** Whether something that names its battle means another one. */
export const isForeign = ({ id }: StepQueue, other: string): boolean => id !== '' && other !== '' && other !== id;

/** Steps for which a missing one is waited for. */
const PATIENCE = 1.5;
/** Seconds in which an earlier one may overtake the first, when nobody knows which that is. */
const FIRST = 0.3;
/** So many steps a battle may be further than it seems: some were lost, or the opening was long on its way. */
const AHEAD = 10;
/** So many steps late one of the last battle may come. */
const LATE = 30;
/** For so many steps a line has to go on that fits the last battle better than this one. */
const PROOF = 10;

/** By how many steps a later one came later than the server's pace lets expect; below 0 it came sooner. */
const lag = ({ seconds }: Progress, earlier: Place, later: Place): number =>
  ((later.at - earlier.at) / seconds || 0) - (later.n - earlier.n);

/** Whether one that names no battle may be left from the last one. */
function isDoubtful(q: StepQueue, one: Place): boolean {
  if (!q.last || lag(q, q.newest, one) >= -AHEAD) return false;
  const late = lag(q.last, q.last.newest, one);
  return late >= -AHEAD && late <= LATE;
}

/**
 * Whether a line that goes on while this battle is silent rather belongs to the last one: it begins where that has been,
 * or is by now. Numbers that go on from battle to battle do so later, when the lines have been drawn up.
 */
const isOfLast = ({ last, next }: StepQueue, first: Place): boolean =>
  last !== undefined &&
  next !== null &&
  // Until this fight has begun, a pause tells that the last one is over.
  (next > 1 || first.at - last.newest.at <= PROOF * last.seconds) &&
  (first.n <= last.newest.n || lag(last, last.newest, first) <= PATIENCE);

/** Takes a step that came `at` this time of the battle's clock; a newer record of one counts instead of the older. */
export function takeStep(q: StepQueue, step: WarStep, at: number): void {
  if (q.over || isForeign(q, step.battleId)) return;
  const last = { n: step.n, at: q.waiting.get(step.n)?.at ?? at, step };
  q.aside.set(last.n, last);
  // It may be the end of a line whose beginning lies aside.
  let first = last;
  for (const one of [...q.aside.values()].sort((a, b) => b.n - a.n))
    if (one.n < first.n && lag(q, one, first) >= -AHEAD && lag(q, one, last) <= PATIENCE) first = one;
  const patience = isOfLast(q, first) ? PROOF : PATIENCE;
  const goesOn = at - Math.max(first.at, q.newest.at || 0) > patience * q.seconds;
  if ((q.id && step.battleId) || goesOn || !isDoubtful(q, last)) accept(q, first);
}

/** Lets it wait for its turn, unless that has passed. */
function accept(q: StepQueue, one: WaitingStep): void {
  q.aside.delete(one.n);
  if (one.n >= (q.next ?? one.n)) {
    if (one.n < Math.min(...q.waiting.keys())) q.missing = 0;
    q.waiting.set(one.n, one);
  }
  if (one.n > q.newest.n) q.newest = one;
  // It tells more of the battle, and so of those that came too early.
  for (const other of q.aside.values()) if (other.n > one.n && lag(q, one, other) >= -AHEAD) accept(q, other);
}

/** The step whose turn it is. */
export function dueStep({ waiting, next, missing, seconds }: StepQueue): WaitingStep | undefined {
  const first = waiting.get(Math.min(...waiting.keys()));
  const patience = next === null ? FIRST : PATIENCE * seconds;
  return first && (first.n <= Math.max(1, next ?? 1) || missing > patience) ? first : undefined;
}

/** Steps behind the server at which the picture hurries, as after minutes in the background. */
export const FAR_BEHIND = 10;
/** Nobody notices that a step plays a little shorter. */
const SHORTER = 0.8;
/** The picture stays this much of a step behind: squads would stop before each one that comes a little later. */
const SPARE = 0.1;

/** How much of a step's time it plays: less when it has `waited` long, and much less with others behind it. */
function pace(waited: number, behind: number, ended: boolean): number {
  if (behind > FAR_BEHIND) return ((ended ? 0.3 : 0.45) * FAR_BEHIND) / behind;
  if (ended) return 0.3;
  return behind > 1 ? 0.45 : clamp(1 + SPARE - waited, SHORTER, 1);
}

/** Begins the step whose turn it is, at `t` on the battle's clock. */
export function beginStep(q: StepQueue, t: number): WarStep | undefined {
  const one = q.playing ? undefined : dueStep(q);
  if (!one) return undefined;
  q.waiting.delete(one.n);
  const dur = q.seconds * pace((t - one.at) / q.seconds, q.waiting.size, q.end !== null);
  set(q, { next: one.n + 1, playing: { n: one.n, t0: t, dur } });
  return one.step;
}

/** Ends the one that plays when its time is over, and gives its number. */
export function endStep(q: StepQueue, t: number): number | null {
  const { playing } = q;
  if (!playing || t < playing.t0 + playing.dur) return null;
  set(q, { playing: null, missing: 0 });
  return playing.n;
}
