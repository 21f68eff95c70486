/** The server's steps play one after another in the order of their numbers, each for about as long as it took. */

import { T } from '../../../services/text/text.ts';
import { out } from '../answers.ts';
import { camOpen } from '../camera/openings.ts';
import { sfx } from '../fight/sound.ts';
import { dropDrag } from '../hands/deploy.ts';
import { select } from '../hands/selection.ts';
import type { WarStep } from '../records.ts';
import { banner } from '../screen/banners.ts';
import type { BattleState } from '../state.ts';
import { applyStep } from './playback.ts';
import { beginStep, dueStep, endStep, FAR_BEHIND, takeStep } from './queue.ts';
import { showResult } from './result.ts';

/** The first step whose turn has come ends the deployment. */
export function pushSteps(s: BattleState, given: readonly WarStep[]): void {
  for (const step of given) takeStep(s.steps, step, s.clock.now);
  if (dueStep(s.steps)) startBattle(s);
}

/** Lines are drawn up: from here on steps play. */
export function startBattle(s: BattleState, endsAt = Number.NaN): void {
  if (s.phase !== 'deploy') return;
  s.phase = 'battle';
  s.steps.newest.at = s.clock.now;
  s.options.onZone?.('war_battle');
  sfx(s, 'war_horn');
  sfx(s, 'march_drum', null, 0.9);
  dropDrag(s);
  s.endsAt = Number.isNaN(endsAt) ? s.battle!.battleEndsAt : endsAt;
  banner(s, T('开战！'), 1.4);
  for (const u of s.units.values()) u.gone ||= !u.placed;
  const selected = s.units.get(s.hands.selected ?? '');
  if (selected?.gone) select(s, null);
  else if (selected) select(s, selected.id, true);
  camOpen(s);
}

/** In every frame: ends the step that plays and starts the next. The host may answer each report with another battle. */
export function runSteps(s: BattleState, t: number, dt: number): void {
  s.steps.missing += dt;
  if (s.phase === 'deploy' && dueStep(s.steps)) startBattle(s);
  if (s.phase !== 'battle') return;
  const done = endStep(s.steps, t);
  if (done !== null) out(s, { type: 'warStepDone', n: done });
  const { steps } = s;
  const step = beginStep(steps, t);
  if (step) {
    s.clock.hurries = steps.waiting.size > FAR_BEHIND;
    applyStep(s, step, t, steps.playing!.dur);
  }
  if (!steps.end || steps.over || steps.playing || steps.waiting.size > 0) return;
  steps.over = true;
  showResult(s, steps.end, t);
}
