/** Boards over the jobs that go on at places of the town, or at sea, while their pets are elsewhere. */

import { clamp } from '../../../core/motion.ts';
import { isRecord, list, numeric, parsePoint, parseTime, text, type Unread } from '../../../core/outside.ts';
import type { Quality } from '../../../core/quality.ts';
import type { JobRecord } from '../../../records.ts';
import type { JobLayer } from '../api.ts';
import type { Labels } from '../labels.ts';
import { JOB_BOARD, OWN_BOARD, STEPS } from './job-board.ts';

interface Job {
  x: number;
  y: number;
  icon: string;
  mine: boolean;
  /** Server time; NaN when the host tells none. */
  start: number;
  end: number;
  /** What the host said last, for jobs without times. */
  share: number;
}

const MOST = 40;
const RANGE = 40;
const PULSE_MS = 3000;

/** Jobs at sea belong to the sea chart, unless the layer is its own. */
export const atSea = (scene: unknown) => scene === 'sea' || (typeof scene === 'string' && scene.endsWith('~sea'));

function readJob(raw: Unread<JobRecord>): [key: string, job: Job] | null {
  const at = parsePoint(raw);
  if (!at) return null;
  const kind = text(raw.kind);
  const [start, end] = [parseTime(raw.startedAt), parseTime(raw.endsAt)];
  const id = text(raw.id);
  const job = { ...at, icon: text(raw.icon) || kind, mine: raw.mine === true, start, end };
  return [id ? `id:${id}` : `${kind}:${at.x},${at.y}:${start}`, { ...job, share: numeric(raw.progress) ?? 0 }];
}

function shareOf({ start, end, share }: Job, now: number): number {
  return clamp(end > start ? (now - start) / (end - start) : share, 0, 1);
}

interface JobOptions {
  quality: Quality;
  labels: Labels;
  /** Shows the jobs at sea, high enough for their boards to clear the masts. */
  sea?: boolean;
}

export function createJobs({ quality, labels, sea = false }: JobOptions): JobLayer {
  const jobs = new Map<string, Job>();
  const every = quality === 'low' ? 4 : 2;
  let near: Job[] = [];

  const read = (entries: unknown) =>
    list(entries)
      .filter(isRecord<JobRecord>)
      .flatMap((raw) => (atSea(raw.scene) === sea ? [readJob(raw)] : []))
      .filter((entry) => entry !== null);

  function add(entries: ReturnType<typeof read>): void {
    for (const [key, job] of entries) jobs.set(key, job);
  }

  function forget(gone: (job: Job) => boolean): void {
    for (const [key, job] of jobs) if (gone(job)) jobs.delete(key);
  }

  return {
    set(entries) {
      jobs.clear();
      add(read(entries));
    },
    mergeBoxes(boxes, entries) {
      forget(({ x, y }) => boxes.some(({ x0, y0, x1, y1 }) => x >= x0 && x <= x1 && y >= y0 && y <= y1));
      add(read(entries));
    },
    hasMineActive: (now) => [...jobs.values()].some(({ mine, end }) => mine && !(end <= now)),
    update({ now, tick, at: { x, z } }) {
      if (tick % every === 0)
        near = [...jobs.values()]
          .map((job) => ({ job, away: Math.hypot(job.x + 0.5 - x, job.y + 0.5 - z) }))
          .filter(({ away }) => away < RANGE)
          .sort((a, b) => Number(b.job.mine) - Number(a.job.mine) || a.away - b.away)
          .slice(0, MOST)
          .map(({ job }) => job);
      for (const job of near) {
        const { icon, mine, end } = job;
        const done = mine && now >= end;
        const words = { icon, step: done ? STEPS : Math.round(STEPS * shareOf(job, now)), done };
        const pulse = done && now - end < PULSE_MS ? 1 + 0.18 * Math.abs(Math.sin((now - end) / 130)) : 1;
        // At sea its boat lies under the board.
        const of = sea ? undefined : { x: job.x, y: job.y };
        const look = { of, ...(mine ? { scale: pulse } : { scale: 0.72, opacity: 0.6 }) };
        labels.show(
          mine ? OWN_BOARD : JOB_BOARD,
          words,
          job.x + 0.5,
          (mine ? 2.6 : 2.2) + (sea ? 1.8 : 0),
          job.y + 0.5,
          look,
        );
      }
    },
    dispose: () => jobs.clear(),
  };
}
