/** Which ships can be paged through, and what the host may say of them. */

import { NAVY_KINDS, NAVY_NAMES, type NavyKind } from '../../art/war/ships/navy.ts';
import { type Also, isRecord, list } from '../../core/outside.ts';
import type { NavyShipRecord } from '../../records.ts';
import { localName } from '../../services/text/text.ts';

export interface ShownShip {
  kind: NavyKind;
  name: string;
}

const navyKind = (value: unknown): NavyKind | undefined => NAVY_KINDS.find((kind) => kind === value);

const own = (kind: NavyKind): ShownShip => ({ kind, name: NAVY_NAMES[kind] });

export const wholeFleet = (): ShownShip[] => NAVY_KINDS.map(own);

/** Kinds, or records with a kind and perhaps a name; what is no navy ship is left out. */
export function readShips(value: unknown): ShownShip[] {
  return list(value).flatMap((entry) => {
    const given = isRecord<NavyShipRecord & Also<'name'>>(entry) ? entry : { kind: entry };
    const kind = navyKind(given.kind);
    return kind ? [{ kind, name: localName(given.name) || NAVY_NAMES[kind] }] : [];
  });
}

/** Where a kind stands in the list; a navy ship that is missing joins it. */
export function placeOfKind(ships: ShownShip[], wanted: unknown): number {
  const at = ships.findIndex(({ kind }) => kind === wanted);
  const kind = navyKind(wanted);
  if (at >= 0 || !kind) return Math.max(0, at);
  return ships.push(own(kind)) - 1;
}
