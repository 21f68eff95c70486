/** The server's steps play one after another in the order of their numbers, each for about as long as it took. */

import { set } from '../../../core/set.ts';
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
import type { StepQueue } from './queue.ts';
import { showResult } from './result.ts';

/** One that waits so far ahead of those that come after it, and alone there, is left from another battle. */
const STRAY = 10;

const isStray = ({ waiting, next }: StepQueue, n: number): boolean => n > (next ?? 1) + STRAY && !waiting.has(n + 1);

/**
 * Takes steps, in their order. One that plays or was passed over never plays again; one that waits gives way to a newer
 * record of it.
 */
export function pushSteps(s: BattleState, given: readonly WarStep[]): void {
  const { steps, phase, clock } = s;
  const { waiting, guessed, over } = steps;
  if (guessed !== null && given.length > 0 && given.every(({ n }) => n < guessed - STRAY))
    set(steps, { next: null, guessed: null });
  const { next } = steps;
  const fresh = over ? [] : given.filter(({ n }) => n >= (next ?? n));
  for (const n of waiting.keys())
    if (fresh[0] && n > fresh[0].n + STRAY && !waiting.has(n - 1) && !waiting.has(n + 1)) {
      waiting.delete(n);
      steps.gapAt = null;
    }
  for (const step of fresh) waiting.set(step.n, step);
  if (phase === 'deploy' && due(s, clock.now)) startBattle(s);
}

/** Lines are drawn up: from here on steps play. */
export function startBattle(s: BattleState, endsAt = Number.NaN): void {
  if (s.phase !== 'deploy') return;
  s.phase = 'battle';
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

/** Behind a missing number the others wait for this many steps. */
const PATIENCE = 1.5;
/** And for this many when only one waits, so far ahead that it may be left from another battle. */
const DOUBT = 3;
/** Seconds in which an earlier one may overtake the first, when the opening has not told which that is. */
const FIRST = 0.3;
/** Steps behind the server at which the picture hurries, as after minutes in the background. */
const FAR_BEHIND = 10;

/** How much of a step's time it plays, with so many others behind it. */
function pace(behind: number, ended: boolean): number {
  if (behind > FAR_BEHIND) return ((ended ? 0.3 : 0.45) * FAR_BEHIND) / behind;
  if (ended) return 0.3;
  return [1, 0.8][behind] ?? 0.45;
}

/** The step whose turn it is; none while an earlier one may still come. */
function due({ steps, stepMs, battle, phase }: BattleState, t: number): WarStep | undefined {
  const { waiting, next, end } = steps;
  if (waiting.size === 0) return undefined;
  const n = Math.min(...waiting.keys());
  if (n > (next ?? 1)) {
    steps.gapAt ??= t;
    // Who joins a fight does not know its first step, but those who have lined up do.
    const known = next !== null || battle?.phase === 'deploy';
    const strange = known && isStray(steps, n) && end === null;
    if (strange && phase === 'deploy') return undefined;
    const patience = ((strange ? DOUBT : PATIENCE) * stepMs) / 1000;
    if (t - steps.gapAt <= (next === null && !strange ? FIRST : patience)) return undefined;
  }
  return waiting.get(n);
}

/** In every frame: ends the step that plays and starts the next. The host may answer each report with another battle. */
export function runSteps(s: BattleState, t: number): void {
  if (s.phase !== 'battle') {
    if (due(s, t)) startBattle(s);
    return;
  }
  const { playing } = s.steps;
  if (playing && t >= playing.t0 + playing.dur) {
    s.steps.playing = null;
    out(s, { type: 'warStepDone', n: playing.n });
  }
  const step = s.steps.playing ? undefined : due(s, t);
  if (step) play(s, step, t);
  const { steps } = s;
  if (steps.end && !steps.over && !steps.playing && steps.waiting.size === 0) {
    steps.over = true;
    showResult(s, steps.end, t);
  }
  if (steps.doneAt === null || t < steps.doneAt) return;
  steps.doneAt = null;
  out(s, { type: 'warDone', winner: steps.end!.winner });
}

function play(s: BattleState, step: WarStep, t: number): void {
  const { steps, clock } = s;
  const guessed = steps.next === null && isStray(steps, step.n) ? step.n : null;
  steps.waiting.delete(step.n);
  const behind = steps.waiting.size;
  clock.hurries = behind > FAR_BEHIND;
  const dur = (pace(behind, steps.end !== null) * s.stepMs) / 1000;
  set(steps, { next: step.n + 1, guessed, gapAt: null, playing: { n: step.n, t0: t, dur } });
  applyStep(s, step, t, dur);
}
