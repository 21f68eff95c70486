/** The server's steps play one after another in the order of their numbers, each for about as long as it took. */

import { clamp } from '../../../core/motion.ts';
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
import type { StepQueue, WaitingStep } from './queue.ts';
import { showResult } from './result.ts';

/** Whether something that names its battle means another one. */
export const isForeign = ({ battle }: BattleState, battleId: string): boolean =>
  battleId !== '' && battle !== null && battle.id !== '' && battle.id !== battleId;

/**
 * Takes steps, in their order. One that plays or was passed over never plays again; one that waits gives way to a newer
 * record of it.
 */
export function pushSteps(s: BattleState, given: readonly WarStep[]): void {
  const { steps, phase, clock } = s;
  const { waiting, next, over } = steps;
  const fresh = over ? [] : given.filter(({ n, battleId }) => n >= (next ?? n) && !isForeign(s, battleId));
  for (const step of fresh) {
    const ahead = step.n > (next ?? 1) + STRAY;
    const { came } = waiting.get(step.n) ?? { came: clock.now };
    waiting.set(step.n, { step, came, ahead });
  }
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
/** Seconds in which an earlier one may overtake the first, when the opening has not told which that is. */
const FIRST = 0.3;
/** Steps behind the server at which the picture hurries, as after minutes in the background. */
const FAR_BEHIND = 10;
/** Nobody notices that a step plays a little shorter. */
const SHORTER = 0.8;
/** The picture stays this much of a step behind: squads would stop before each one that comes a little later. */
const SPARE = 0.1;

/** How much of a step's time it plays: less when it has `waited` long, and much less with others behind it. */
function pace(waited: number, behind: number, ended: boolean): number {
  if (behind > FAR_BEHIND) return ((ended ? 0.3 : 0.45) * FAR_BEHIND) / behind;
  if (ended) return 0.3;
  return behind > 1 ? 0.45 : clamp(1 + SPARE - waited, SHORTER, 1);
}

/** So far ahead of their turn, steps that came before anything had played may be left from another battle. */
const STRAY = 10;
/** Those that an answer brought at once; the server's own come one after the other. */
const AT_ONCE = 0.3;

function isStray({ waiting, began, end }: StepQueue, { step, came, ahead }: WaitingStep): boolean {
  // It is all that there is of a battle that has ended.
  if (end && began === Number.POSITIVE_INFINITY) return false;
  if (step.battleId || !ahead || came > began) return false;
  return [...waiting.values()].every((one) => Math.abs(one.came - came) < AT_ONCE);
}

/** The step whose turn it is; none while an earlier one may still come. */
function due({ steps, stepMs }: BattleState, t: number): WaitingStep | undefined {
  const { waiting, next, idleSince } = steps;
  if (waiting.size === 0) return undefined;
  const first = waiting.get(Math.min(...waiting.keys()))!;
  if (first.step.n <= Math.max(1, next ?? 1)) return first;
  if (isStray(steps, first)) return undefined;
  const patience = next === null ? FIRST : (PATIENCE * stepMs) / 1000;
  return t - Math.max(idleSince, first.came) > patience ? first : undefined;
}

/** Seconds without a frame. */
const REST = 1;

/** In every frame: ends the step that plays and starts the next. The host may answer each report with another battle. */
export function runSteps(s: BattleState, t: number): void {
  // Nobody waited for a missing one while the view rested.
  if (t - s.steps.lookedAt > REST) s.steps.idleSince = t;
  s.steps.lookedAt = t;
  if (s.phase !== 'battle') {
    if (due(s, t)) startBattle(s);
    return;
  }
  const { playing } = s.steps;
  if (playing && t >= playing.t0 + playing.dur) {
    set(s.steps, { playing: null, idleSince: t });
    out(s, { type: 'warStepDone', n: playing.n });
  }
  const next = s.steps.playing ? undefined : due(s, t);
  if (next) play(s, next, t);
  const { steps } = s;
  const played = !steps.playing && [...steps.waiting.values()].every((one) => isStray(steps, one));
  if (steps.end && !steps.over && played) {
    steps.over = true;
    showResult(s, steps.end, t);
  }
  if (steps.doneAt === null || t < steps.doneAt) return;
  steps.doneAt = null;
  out(s, { type: 'warDone', winner: steps.end!.winner });
}

function play(s: BattleState, { step, came }: WaitingStep, t: number): void {
  const { steps, clock } = s;
  const seconds = s.stepMs / 1000;
  steps.waiting.delete(step.n);
  const following = steps.waiting.get(Math.min(...steps.waiting.keys()));
  const apart = following && following.step.n > step.n + 1 && isStray(steps, following);
  const behind = apart ? 0 : steps.waiting.size;
  clock.hurries = behind > FAR_BEHIND;
  const dur = seconds * pace((t - came) / seconds, behind, steps.end !== null);
  set(steps, { next: step.n + 1, began: Math.min(t, steps.began), playing: { n: step.n, t0: t, dur } });
  applyStep(s, step, t, dur);
}
