/** Each player's pet leads one squad: the one furthest ahead. */

import { isPet, petWeapon } from '../../../art/pets/templates.ts';
import { isEngine } from '../../../art/war/engines/kinds.ts';
import { shoots } from '../../../art/war/troops/kinds.ts';
import { known, text } from '../../../core/outside.ts';
import { SKILLS, type Skill } from '../fight/skill-kinds.ts';
import { withdraws } from '../places.ts';
import type { WarUnit } from '../records.ts';
import type { PetWeapon } from '../squad.ts';
import type { BattleState } from '../state.ts';

export interface Leaders {
  /** The squad that each owner's pet leads. */
  byOwner: Map<string, string>;
  /** Pets fight for themselves in this battle, and lead nobody. */
  alone: boolean;
}

export const createLeaders = (): Leaders => ({ byOwner: new Map(), alone: false });

/** Whose pet it would be; null without one. */
const ownerKey = ({ owner, general }: WarUnit): string | null =>
  general && (owner ?? `${text(general.name) || JSON.stringify(general.name)}|${general.color ?? ''}`);

const front = ({ side, pos }: WarUnit) => (pos ? (side === 'a' ? pos[1] : -pos[1]) : -999);

/** Chooses them for a whole battle, before its squads are built. */
export function pickCommanders(s: BattleState, units: readonly WarUnit[]): void {
  s.leaders = createLeaders();
  s.leaders.alone = units.some(({ kind }) => kind === 'commander');
  const foremost = new Map<string, number>();
  for (const unit of units) {
    const owner = ownerKey(unit);
    if (owner === null || isEngine(unit.kind) || front(unit) <= (foremost.get(owner) ?? Number.NEGATIVE_INFINITY))
      continue;
    foremost.set(owner, front(unit));
    s.leaders.byOwner.set(owner, unit.id);
  }
}

/** Whether a squad is the one that its owner's pet was chosen to lead. */
export function leads({ leaders: { byOwner, alone } }: BattleState, unit: WarUnit): boolean {
  if (alone || unit.kind === 'commander') return false;
  const owner = ownerKey(unit);
  return owner === null || byOwner.get(owner) === unit.id;
}

/** Whether a squad is led by its owner's pet; one that joins may take over from one that is dead or leaves. */
export function isCommander(s: BattleState, unit: WarUnit): boolean {
  if (leads(s, unit)) return true;
  const { byOwner, alone } = s.leaders;
  const owner = ownerKey(unit);
  if (alone || unit.kind === 'commander' || owner === null) return false;
  const leader = byOwner.get(owner);
  const squad = s.units.get(leader ?? '');
  if (squad ? !squad.dead && !withdraws(squad) : s.battle!.units.some(({ id }) => id === leader)) return false;
  byOwner.set(owner, unit.id);
  return true;
}

/** The class of a squad's pet, whose big skill and colours it has. */
export function designOf({ troop, commander }: WarUnit): Skill {
  const design = known(SKILLS, commander?.design, 'other');
  if (SKILLS[design].casting.big) return design;
  return shoots(troop) ? 'bow' : 'puff';
}

/** Generals in gold, of whose pet nothing is known, carry a sword. */
export function weaponOf(unit: WarUnit): PetWeapon {
  const { look, color } = unit.general ?? {};
  if (designOf(unit) === 'bow') return 'bow';
  return isPet(look, color) ? petWeapon(look, color).weapon : 'sword';
}
