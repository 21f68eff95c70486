/** Armies that stand in the field, and pets in battle, as the host tells of them. */

import type { Point } from '../../../core/motion.ts';
import { type Also, isRecord, list, text, type Unread } from '../../../core/outside.ts';
import type { FieldArmyRecord, FighterRecord } from '../../../records.ts';
import { localName } from '../../../services/text/text.ts';
import { type ArmyLook, readArmy } from './columns.ts';
import { readPath } from './track.ts';

export interface FieldArmy extends ArmyLook, Point {}

/** A pet whose armies have reached the battle. */
export interface Fighter extends Point {
  name: string;
}

const placed = <R, T>(entries: unknown, read: (raw: Unread<R>, at: Point) => T): T[] =>
  list(entries)
    .filter(isRecord<R>)
    .flatMap((raw) => readPath([raw]).map((at) => read(raw, at)));

/** Whoever has several armies in the field stays with the first. */
export function readField(entries: unknown): FieldArmy[] {
  const there = new Set(['']);
  return placed<FieldArmyRecord & Also<'id'>, FieldArmy>(entries, (raw, at) => {
    const army = readArmy(raw);
    const led = !there.has(army.leader);
    there.add(army.leader);
    return { ...army, ...at, led, id: text(raw.armyId) || text(raw.id) };
  });
}

export const readFighters = (entries: unknown): Fighter[] =>
  placed<FighterRecord, Fighter>(entries, (raw, at) => ({ ...at, name: localName(raw.petName) }));
