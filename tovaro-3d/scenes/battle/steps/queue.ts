/** The server's steps that wait for their turn, and the one that plays. */

import type { WarEnd, WarStep } from '../records.ts';

export interface WaitingStep {
  step: WarStep;
  /** When it came, on the battle's clock. */
  came: number;
  /** It came far ahead of its turn. */
  ahead: boolean;
}

export interface StepQueue {
  waiting: Map<number, WaitingStep>;
  /** The number that comes next; null until the opening or the first step has told. */
  next: number | null;
  /** When the first one played, on the battle's clock. */
  began: number;
  playing: { n: number; t0: number; dur: number } | null;
  /** When the last one ended, or the view went on after a rest. */
  idleSince: number;
  /** The last frame. */
  lookedAt: number;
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
  began: Number.POSITIVE_INFINITY,
  playing: null,
  idleSince: Number.NEGATIVE_INFINITY,
  lookedAt: Number.NEGATIVE_INFINITY,
  end: null,
  doneAt: null,
  over: false,
  routed: new Set(),
  waves: new Map(),
});
