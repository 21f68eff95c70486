/** How a column is lined up: who walks in it, and how far behind its head. */

import { isEngine } from '../../../art/war/engines/kinds.ts';
import { isMounted, type Mount, SOLDIERS, type SoldierKind } from '../../../art/war/troops/kinds.ts';
import { clamp } from '../../../core/motion.ts';
import type { Quality } from '../../../core/quality.ts';
import { type ArmyLook, armyHash, type Column, type March } from './columns.ts';

type Role = 'general' | 'banner' | 'soldier' | 'engine' | 'stretcher' | 'wounded' | 'loot';

export interface Member {
  role: Role;
  army: March;
  /** Tiles along the path behind the head, and across it to the left. */
  behind: number;
  side: number;
  /** Beaten ranks are loose: their turn away from the way, in radians. */
  sway: number;
  /** 0 to 2π. */
  seed: number;
}

export interface Formation {
  members: readonly Member[];
  length: number;
  /** How far they reach to each side. */
  wide: number;
}

/** From one rank to the next. */
const GAPS: Readonly<Record<Mount, number>> = { foot: 1, horse: 1.5, elephant: 2.2 };
const gapOf = (troop: SoldierKind) => GAPS[SOLDIERS[troop].on];

export const isBeaten = ({ result }: March): boolean => result === 'lose' || result === 'retreat';

/** Half of what an engine, an elephant, and anybody else takes up across the road. */
const ENGINE = 0.8;
const ELEPHANT = 0.55;
const OTHERS = 0.4;

function halfOf({ role, army }: Member): number {
  if (role === 'engine') return ENGINE;
  return role === 'soldier' && SOLDIERS[army.troop].on === 'elephant' ? ELEPHANT : OTHERS;
}

/** How many soldiers stand for an army: `least` of one that is nearly gone, `most` of a full one. */
export function soldiersOf({ men, menMax }: ArmyLook, least: number, most: number, span: number): number {
  return men > 0 ? clamp(Math.round(least + (span * men) / menMax), least, most) : 0;
}

/** What a column carries home. */
function train({ home, parts }: Column, beaten: boolean): Role[] {
  const wounded = home ? parts.reduce((sum, army) => sum + army.wounded, 0) : 0;
  const carried = home ? Math.max(beaten ? 1 : 0, Math.ceil(wounded / 15)) : 0;
  const out = new Array<Role>(Math.min(3, carried)).fill('stretcher');
  if (wounded >= 40 || (beaten && wounded >= 20)) out.push('wounded');
  if (parts[0]!.result === 'win' && parts.some(({ loot }) => loot)) out.push('loot');
  return out;
}

export function lineUp(column: Column, quality: Quality): Formation {
  const { id, troop, parts } = column;
  const low = quality === 'low';
  const beaten = isBeaten(column);
  const members: Member[] = [];
  /** Those that weak phones leave out: the others walk where everybody sees them. */
  const spare = new Set<Member>();
  const add = (role: Role, behind: number, side = 0, army: March = column, isSpare = false) => {
    const draw = (steps: number) => armyHash(id, Math.round(behind * steps)) - 0.5;
    const member: Member = {
      role,
      army,
      behind,
      side: side + (beaten ? 0.35 * draw(10) : 0),
      sway: beaten ? 0.4 * draw(7) : 0,
      seed: 2 * Math.PI * (draw(13) + 0.5),
    };
    members.push(member);
    if (low && isSpare) spare.add(member);
  };

  add('general', 0);
  let at = gapOf(troop) + 0.4;
  const most = parts.length > 1 ? 4 : 6;
  for (const [i, army] of parts.entries()) {
    if (i > 0) at += 0.5;
    if (parts.length > 1) {
      add('banner', at + 0.2, 0, army);
      at += 0.9;
    }
    if (isEngine(army.kind)) {
      add('engine', at + 1.2, 0, army);
      at += 3.6;
      continue;
    }
    const gap = gapOf(army.troop);
    const count = soldiersOf(army, 2, most, 4);
    const abreast = count > 1 ? 0.45 * (isMounted(army.troop) ? 1.3 : 1) : 0;
    for (let k = 0; k < count; k++)
      add('soldier', at + Math.floor(k / 2) * gap, k % 2 ? abreast : -abreast, army, k >= most / 2);
    if (count > 0) at += Math.ceil(count / 2) * gap + 0.3;
  }
  for (const [i, role] of train(column, beaten).entries()) {
    // Or its horse would have its nose in the cart before it.
    if (role === 'loot' && members.at(-1)!.role === 'wounded') at += 0.4;
    add(role, at + (role === 'stretcher' ? 0.4 : 0.6), 0, column, role === 'stretcher' && i > 0);
    at += role === 'stretcher' ? 2 : 2.6;
  }
  const wide = Math.max(...members.map((member) => Math.abs(member.side) + halfOf(member)));
  return { members: members.filter((member) => !spare.has(member)), length: at, wide };
}
