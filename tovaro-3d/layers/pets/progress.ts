/** How far something that the server has timed has come. */

import { clamp } from '../../core/motion.ts';
import { parseTime } from '../../core/outside.ts';

export interface Span {
  start: number;
  /** At least 1 ms. */
  length: number;
}

/** What has no readable start begins now, and what has no readable end is about to end. */
export function spanOf(from: unknown, to: unknown, now: number): Span {
  const [start, end] = [parseTime(from), parseTime(to)];
  const begun = Number.isNaN(start) ? now : start;
  return { start: begun, length: Math.max(1, (Number.isNaN(end) ? now + 1 : end) - begun) };
}

/** 0 to 1. */
export const shareOf = ({ start, length }: Span, now: number) => clamp((now - start) / length, 0, 1);
