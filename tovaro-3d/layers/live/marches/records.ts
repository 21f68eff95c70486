/** Armies that stand in the field, and pets in battle, as the host tells of them. */

import type { Point } from '../../../core/motion.ts';
import { isRecord, list, type Outside, text } from '../../../core/outside.ts';
import { localName } from '../../../services/text/text.ts';
import { type ArmyLook, readArmy } from './columns.ts';
import { readPath } from './track.ts';

export interface FieldArmy extends ArmyLook, Point {}

/** A pet whose armies have reached the battle. */
export interface Fighter extends Point {
  name: string;
}

const placed = <T>(entries: unknown, read: (raw: Outside, at: Point) => T): T[] =>
  list(entries)
    .filter(isRecord)
    .flatMap((raw) => readPath([raw]).map((at) => read(raw, at)));

/** Whoever has several armies in the field stays with the first. */
export function readField(entries: unknown): FieldArmy[] {
  const there = new Set(['']);
  return placed(entries, (raw, at) => {
    const army = readArmy(raw);
    const led = !there.has(army.leader);
    there.add(army.leader);
    return { ...army, ...at, led, id: text(raw.armyId) || text(raw.id) };
  });
}

export const readFighters = (entries: unknown): Fighter[] =>
  placed(entries, (raw, at) => ({ ...at, name: localName(raw.petName) }));
