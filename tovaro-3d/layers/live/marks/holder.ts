/** Who holds a place, as the host tells of it and as flags and plates show it. */

import { emblemOf } from '../../../art/war/flags/emblems.ts';
import type { TeamLook } from '../../../art/war/flags/team-flag.ts';
import { type Also, isRecord, parseColor } from '../../../core/outside.ts';
import type { MineOwnerRecord } from '../../../records.ts';
import { localName, T } from '../../../services/text/text.ts';

/** Its look is that of its flag. */
export interface Holder extends TeamLook {
  kind: 'rebel' | 'pirate' | 'legion' | 'player';
  name: string;
}

/** Null where nobody holds it. */
export function readHolder(owner: unknown): Holder | null {
  if (!isRecord<MineOwnerRecord & Also<'petName'>>(owner)) return null;
  const { kind } = owner;
  if (kind === 'rebel') return { kind, name: T('叛军'), color: 0xb0201a, emblem: kind };
  if (kind === 'pirate') return { kind, name: T('海盗'), color: 0x141010, emblem: kind };
  const name = localName(owner.name) || localName(owner.petName);
  if (kind === 'legion')
    return { kind, name, color: parseColor(owner.color, 0x2a6a9a), emblem: emblemOf(owner.emblem ?? 'elephant') };
  return { kind: 'player', name, color: parseColor(owner.color, 0xd8a83a), emblem: 'plain' };
}
