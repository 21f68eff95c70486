/** How sides, legions and pets are called on the screen, and which colours they have. */

import { type Also, isRecord } from '../../../core/outside.ts';
import type { Name, Sides } from '../../../records.ts';
import { localName, T } from '../../../services/text/text.ts';
import { SIDES } from '../door/values.ts';
import type { Side, Words } from '../records.ts';
import type { BattleState, Team } from '../state.ts';

/** A name from the server, which may come in several languages. */
export function warText(s: BattleState, value: Words, fallback = ''): string {
  return localName(value, fallback, s.lang);
}

const SYSTEM = ['garrison', 'volunteers'];

/** The legion that leads a side, else whoever stands for it. */
function mainTeam(s: BattleState, side: Side): string | null {
  const ids = [...s.teams].filter(([, team]) => team.side === side).map(([id]) => id);
  return ids.find((id) => !SYSTEM.includes(id)) ?? ids[0] ?? null;
}

const isSide = (id: string | null | undefined): id is Side => SIDES.some((side) => side === id);

/** The team of whoever holds the capture point. */
export const teamOfHolder = (s: BattleState, holder: string | null): string | null =>
  isSide(holder) ? mainTeam(s, holder) : holder;

export const TEAM = { me: 0x3ab04a, foe: 0xd8382a };

/** A squad's colour: its team's, else its side's. */
export const teamOf = (s: BattleState, side: Side, team?: string | null): number =>
  s.teams.get(team ?? '')?.color ?? (side === s.mySide ? TEAM.me : TEAM.foe);

/** Splits a text such as "Red / Blue". */
function pair(value: string): string[] {
  return value.split(/\s*[/／|｜]\s*/);
}

/** The two sides' names, from the host's wishes or from the terrain. */
function sideLabelsOf(s: BattleState, value: unknown, terrain: string): Record<Side, string> {
  const [a, b] = terrain === 'field' || terrain === 'sea' ? [T('甲方'), T('乙方')] : [T('攻方'), T('守方')];
  const of = (first: unknown, second: unknown) => ({ a: warText(s, first) || a!, b: warText(s, second) || b! });
  if (Array.isArray(value)) return of(value[0], value[1]);
  if (typeof value === 'string') return of(...(pair(value) as [string, string]));
  if (!isRecord<Sides<Name> & Also<'attacker' | 'defender'>>(value)) return of('', '');
  if (['a', 'b', 'attacker', 'defender'].some((field) => Object.hasOwn(value, field)))
    return of(value.a ?? value.attacker, value.b ?? value.defender);
  return of(...(pair(warText(s, value)) as [string, string]));
}

/** A side as this viewer calls it: players say "ours" and "enemy". */
export function sideName(s: BattleState, side: Side): string {
  if (s.spectator) return sideLabelsOf(s, s.battle?.sideLabels, s.grid.terrain)[side];
  return side === s.mySide ? T('我方') : T('敌方');
}

/** A side's or a team's name. */
export function teamName(s: BattleState, id: string | null | undefined): string {
  if (!id) return '';
  const listed = isSide(id) ? mainTeam(s, id) : id;
  const team: Team | undefined = s.teams.get(listed ?? '');
  const fallback = listed === 'garrison' ? T('守军') : listed === 'volunteers' ? T('义军') : (listed ?? '');
  if (team) return warText(s, team.name, fallback);
  return isSide(id) ? sideName(s, id) : fallback;
}
