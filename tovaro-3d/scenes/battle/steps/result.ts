/** The last step has played: the result. */

import { T, Tf } from '../../../services/text/text.ts';
import { out } from '../answers.ts';
import { camEnd } from '../camera/openings.ts';
import { sfx } from '../fight/sound.ts';
import { select, selectShip } from '../hands/selection.ts';
import { skipIntro } from '../open/intro.ts';
import type { WarEnd } from '../records.ts';
import { endBanner } from '../screen/banners.ts';
import { sideName } from '../screen/names.ts';
import { endFight } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';

/** Seconds that the result has for itself before the host goes on. */
const SHOWN = 2.6;

const COLOURS = {
  won: ['#ffe08a', '#e8b840'],
  draw: ['#e8e0d0', '#a09888'],
  lost: ['#ff9a8a', '#c05040'],
} as const;
const WORDS = { won: '胜利！', draw: '平局', lost: '战败' } as const;

export function showResult(s: BattleState, { winner, reason }: WarEnd, t: number): void {
  // Who only watches has lost nothing.
  const outcome = winner === null ? 'draw' : winner === s.mySide || s.spectator ? 'won' : 'lost';
  const result = winner && s.spectator ? Tf('{side}胜利！', { side: sideName(s, winner) }) : T(WORDS[outcome]);
  s.clock.later(t + SHOWN, () => out(s, { type: 'warDone', winner }));
  // Whoever comes late to an island sees who has won, not boats that bring them.
  skipIntro(s);
  if (s.hands.selected) select(s, null);
  selectShip(s, null);
  s.hands.mark = null;
  const [colour, frame] = COLOURS[outcome];
  endBanner(s, reason === 'disbanded' ? T('进攻的军团解散了') : result, colour, frame);
  const won = outcome === 'won';
  if (won || !s.spectator) sfx(s, won ? 'war_victory' : 'war_defeat');
  if (won && reason === 'capture') s.clock.later(t + 1.2, () => sfx(s, 'celebrate'));
  if (!won && reason === 'retreat') sfx(s, 'horn_retreat', null, 0.8);
  endFight(s, winner);
  camEnd(s, won);
}
