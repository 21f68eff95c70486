/** Where a pet and its boat are by its record: on a course, at the nets, or ashore while the boat waits. */

import { clamp, type Point } from '../../../core/motion.ts';
import { isRecord, list, parsePoint, parseTime, record, text } from '../../../core/outside.ts';
import type { PetPlace, PetTask } from '../../../model/types.ts';
import type { SeaPosition, TaskDetail, TaskPhase } from '../../../records.ts';
import { alongPoly } from '../chart/course.ts';
import { type SeaShip, shipOf } from '../kinds.ts';

interface Voyage {
  ship: SeaShip;
  /** In tiles. */
  boat: Point;
  /** Absent while it lies still. */
  yaw?: number;
  moving: boolean;
  /** Where its course ends, and which way. */
  goal?: Point & { yaw: number };
  /** The pet's own place while it is ashore. */
  ashore: Point | null;
  net?: number;
}

const NET_MS = 14_000;

export const atSea = (pos: PetPlace | undefined): boolean => text(pos?.scene).endsWith('~sea');

/** The share of a task that is done. */
export function doneBy({ startedAt, endsAt }: PetTask, t: number): number {
  const [start, end] = [parseTime(startedAt), parseTime(endsAt)];
  const share = (t - start) / Math.max(1, end - start);
  return Number.isNaN(share) ? 1 : clamp(share, 0, 1);
}

function netOf(task: PetTask, t: number): number | undefined {
  const phase = list(task.phases).find((one) => isRecord<TaskPhase>(one) && one.name === 'net');
  const { startsAt, endsAt } = record<TaskPhase>(phase);
  const [start, end] = phase ? [startsAt, endsAt] : [task.startedAt, task.endsAt];
  const since = t - parseTime(start);
  return since >= 0 && t < parseTime(end) ? (since % NET_MS) / NET_MS : undefined;
}

export function voyageOf(pos: PetPlace, task: PetTask | null | undefined, t: number): Voyage {
  const sea = record<SeaPosition>(pos.sea);
  const at = parsePoint(pos) ?? { x: 0, y: 0 };
  const boat = parsePoint(sea.boat) ?? at;
  const { kind, activity, detail, path = [] } = task ?? {};
  const ship = shipOf(record<TaskDetail>(task?.result).ship || record<TaskDetail>(detail).ship || sea.ship);
  const doing = activity || kind;
  if (task && kind === 'move') {
    const course = path.length > 1 ? { ...alongPoly(path, doneBy(task, t)), moving: doneBy(task, t) < 1 } : null;
    if (doing === 'walk') return { ship, boat, moving: false, ashore: course ?? at };
    if (!course) return { ship, boat: at, moving: false, ashore: null };
    return { ship, boat: course, yaw: course.yaw, moving: course.moving, goal: alongPoly(path, 1), ashore: null };
  }
  // What a pet does ashore it does there, while its boat waits.
  if (sea.mode === 'land' || sea.mode === 'walking') return { ship, boat, moving: false, ashore: at };
  if (task && (doing === 'sea_fish' || doing === 'fish' || kind === 'gather')) {
    const net = netOf(task, t);
    return { ship, boat: at, moving: false, ashore: null, ...(net !== undefined && { net }) };
  }
  return { ship, boat, moving: false, ashore: null };
}
