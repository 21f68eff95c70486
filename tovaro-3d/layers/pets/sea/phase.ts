/** The parts of a trip to sea: boarding, sailing out, the net, sailing back. */

import { list, parseTime, record, text } from '../../../core/outside.ts';
import type { PetTask } from '../../../model/types.ts';
import type { TaskPhase } from '../../../records.ts';
import { shareOf, spanOf } from '../progress.ts';

export interface Phase {
  /** "board", "sail_out", "net", "sail_back", or a word of the host's own. */
  name: string;
  /** 0 to 1. */
  share: number;
}

/** For trips without phases of their own: where each part of the task ends. */
const PARTS = [
  ['board', 0.1],
  ['sail_out', 0.4],
  ['net', 0.8],
  ['sail_back', 1],
] as const;

export function phaseOf(task: PetTask, now: number): Phase {
  const phases = list(task.phases).map(record<TaskPhase>);
  if (phases.length > 0) {
    const current = phases.find((phase) => parseTime(phase.endsAt) > now);
    if (!current) return { name: 'sail_back', share: 1 };
    return { name: text(current.name), share: shareOf(spanOf(current.startsAt, current.endsAt, now), now) };
  }
  const done = shareOf(spanOf(task.startedAt, task.endsAt, now), now);
  let from = 0;
  for (const [name, to] of PARTS) {
    if (done <= to) return { name, share: (done - from) / (to - from) };
    from = to;
  }
  return { name: 'sail_back', share: 1 };
}
