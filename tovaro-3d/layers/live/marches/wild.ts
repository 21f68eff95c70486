/** Rebel camps as the server lists them, and which of them have just been routed. */

import { SOLDIERS, type SoldierKind, soldierKind } from '../../../art/war/troops/kinds.ts';
import { Kept } from '../../../core/kept.ts';
import { clamp, type Point } from '../../../core/motion.ts';
import { isRecord, list, numeric, record, text } from '../../../core/outside.ts';
import type { WildCampRecord, WildRecord, WildUnitRecord } from '../../../records.ts';
import { readPath } from './track.ts';

export interface Camp extends Point {
  id: string;
  /** 1 to 10. */
  level: number;
  fighting: boolean;
  mine: boolean;
  units: readonly { kind: SoldierKind; men: number }[];
}

interface Rout {
  camp: Camp;
  /** Server time of the first picture that shows it. */
  since: number | null;
}

export interface Wild {
  camps: readonly Camp[];
  /** Whether a list has come: what is new in the next one has returned, and may be routed again. */
  told?: boolean;
  routs: Rout[];
}

export const ROUT_MS = 1800;

/**
 * Each camp is routed once, however often the server repeats it, and whichever scene tells of it. The ones that no
 * list has named for longest are forgotten.
 */
const played = new Kept<{ done: boolean }>(1000);

function readCamp(raw: unknown): (Camp & { routed: boolean })[] {
  const { id, level, state, units, mine } = record<WildCampRecord>(raw);
  const [at] = readPath([raw]);
  if (!at || text(id) === '') return [];
  return [
    {
      ...at,
      id: text(id),
      level: clamp(Math.round(numeric(level) ?? 1), 1, 10),
      fighting: state === 'fighting',
      routed: state === 'routed',
      mine: mine === true,
      units: list(units)
        .map(record<WildUnitRecord>)
        .map(({ kind, men }) => ({ kind: SOLDIERS[soldierKind(kind)].arm, men: numeric(men) ?? 1 })),
    },
  ];
}

/** Takes a list of camps, or a record that holds one. A camp that was attacked, and is gone, has been routed, too. */
export function setCamps(wild: Wild, feed: unknown): void {
  const raw = isRecord<WildRecord>(feed) ? feed.camps : feed;
  if (!Array.isArray(raw)) return;
  const camps = new Map(raw.flatMap(readCamp).map((camp) => [camp.id, camp]));
  const lost = wild.camps.filter(({ id, fighting, mine }) => !camps.has(id) && (fighting || mine));
  for (const camp of [...lost, ...[...camps.values()].filter(({ routed }) => routed)]) {
    const mark = played.get(camp.id, () => ({ done: false }));
    if (!mark.done) wild.routs.push({ camp, since: null });
    mark.done = true;
  }
  const standing = [...camps.values()].filter(({ routed }) => !routed);
  if (wild.told)
    for (const { id } of standing)
      if (!wild.camps.some((camp) => camp.id === id)) played.get(id, () => ({ done: false })).done = false;
  wild.camps = standing;
  wild.told = true;
}

/** The kinds of the rebels that stand for a camp. */
export function rebelsOf({ level, units }: Camp, most: number): SoldierKind[] {
  const count = Math.min(most, 3 + level);
  if (units.length === 0) return new Array<SoldierKind>(count).fill('infantry');
  const armed = units.filter(({ men }) => men > 0);
  const total = armed.reduce((sum, { men }) => sum + men, 0);
  return armed.flatMap(({ kind, men }) =>
    new Array<SoldierKind>(Math.max(1, Math.round((count * men) / total))).fill(kind),
  );
}
