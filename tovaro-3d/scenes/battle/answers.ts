/** What the battle tells its host. */

import type { WarMessage } from '../../messages.ts';
import { rounded } from './grid.ts';
import type { BattleState } from './state.ts';

/** A host that fails to take an answer must not stop the battle. */
export function out(s: BattleState, message: WarMessage): void {
  try {
    s.options.onOut?.(message);
  } catch (error) {
    console.error('The host did not take', message.type, error);
  }
}

export const said = (error: unknown) => (error instanceof Error ? error.message : String(error));

export function report(s: BattleState, code: string, error: unknown): void {
  console.error(code, error);
  s.options.onError?.(code, said(error));
}

/** Everybody on the field and those who wait for their place; the host draws its squad cards from it. */
export function postUnits(s: BattleState): void {
  const units = [...s.units.values()].filter(({ leaving }) => !leaving);
  out(s, {
    type: 'warUnits',
    units: units.map((u) => ({
      id: u.id,
      side: u.side,
      mine: u.mine,
      kind: u.kind,
      level: u.lv,
      general: u.record.general?.raw ?? null,
      hp: u.hp,
      hpMax: u.hpMax,
      men: u.men,
      menMax: u.menMax,
      state: u.state,
      manual: u.manual,
      stance: u.stance ?? (u.manual ? 'manual' : 'auto'),
      goal: u.goal,
      dead: u.dead,
      cell: u.placed ? rounded(u.to) : null,
      selected: u.id === s.hands.selected,
      team: u.record.team ?? null,
    })),
  });
}
