/** The server's steps that wait for their turn, and the one that plays. */

import type { WarEnd, WarStep } from '../records.ts';

export interface StepQueue {
  waiting: Map<number, WarStep>;
  /** The number that comes next; null until the opening or the first step has told. */
  next: number | null;
  /** The first that played, when nothing had told its number and no other came with it: another battle's, perhaps. */
  guessed: number | null;
  playing: { n: number; t0: number; dur: number } | null;
  /** Since when steps wait for one that is missing. */
  gapAt: number | null;
  /** How the battle ended; its last steps may still have to play. */
  end: WarEnd | null;
  /** When the host is told that the result was shown; null before the result and once it knows. */
  doneAt: number | null;
  /** The result has been shown: nothing plays any more. */
  over: boolean;
  /** Sides whose rout was announced, and when each side's last wave was. */
  routed: Set<string>;
  waves: Map<string, number>;
}

export const createQueue = (): StepQueue => ({
  waiting: new Map(),
  next: null,
  guessed: null,
  playing: null,
  gapAt: null,
  end: null,
  doneAt: null,
  over: false,
  routed: new Set(),
  waves: new Map(),
});
