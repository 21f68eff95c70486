/** What happened in a step beside moves and shots: blows of luck, withdrawals, repairs, and what banners tell. */

import type { Vector3 } from 'three';
import { FR } from '../../../art/war/effects/glow-particles.ts';
import { lookup } from '../../../core/outside.ts';
import { T, Tf } from '../../../services/text/text.ts';
import { setCapture } from '../field/capture.ts';
import { hitUnit } from '../fight/hits.ts';
import { sfx } from '../fight/sound.ts';
import { other } from '../grid.ts';
import { isOurs, liftU, unitWorld } from '../places.ts';
import type { Side, WarEvent, WarStep } from '../records.ts';
import { banner } from '../screen/banners.ts';
import { floatText } from '../screen/floats.ts';
import { sideName, teamName } from '../screen/names.ts';
import type { SquadState } from '../squad.ts';
import { cmdDown } from '../squads/commander.ts';
import type { BattleState } from '../state.ts';

interface Happening {
  /** The share of the step after which it happens. */
  at: number;
  play(s: BattleState, event: WarEvent, t: number): void;
}

/** Over a squad's feet, or over its pet's when that one stands for it. */
function over(s: BattleState, u: SquadState, high: number, petHigh = high): Vector3 {
  const pet = u.general && u.general.slot >= 0 && u.petAt;
  if (pet) return pet.clone().setY(pet.y + petHigh);
  return unitWorld(s, u)
    .clone()
    .setY(liftU(s, u) + high);
}

const GOOD = '#ffe08a';
const BAD = '#ff9a8a';

const HAPPENINGS: Readonly<Record<string, Happening>> = {
  crit: {
    at: 0.45,
    play(s, { target, id }, t) {
      const u = s.units.get(target ?? id ?? '');
      if (!u) return;
      floatText(s, u, T('暴击!'), { colour: '#ff6a3a', small: true, pop: 2.1 });
      const at = over(s, u, 1.2, 1);
      s.vfx.flash(at, 2.2, { col: 0xffd0a0, life: 0.18 });
      s.vfx.twinkle(at, 2.6, 0xffb060, 0.35);
      s.vfx.burst(at, 16, { col: 0xff9a40, speed: 6, size: 0.08, life: 0.4 });
      s.vfx.ring(over(s, u, 0.08), 1.6, { col: 0xff8a3a, life: 0.35 });
      hitUnit(s, u, t, 0.9);
    },
  },
  dodge: {
    at: 0.45,
    play(s, { id }) {
      const u = s.units.get(id ?? '');
      if (!u) return;
      floatText(s, u, T('闪避'), { colour: '#bfe8ff', small: true });
      s.vfx.flash(over(s, u, 0.7), 1.2, { col: 0xbfe8ff, life: 0.2, alpha: 0.5 });
    },
  },
  block: {
    at: 0.45,
    play(s, { id }, t) {
      const u = s.units.get(id ?? '');
      if (!u) return;
      u.blockAt = t;
      floatText(s, u, T('格挡'), { colour: '#d8e0ea', small: true });
      const at = over(s, u, 1, 0.9);
      s.vfx.flash(at, 1.4, { col: 0xe8f0ff, life: 0.14 });
      s.vfx.burst(at, 8, { col: 0xffffff, speed: 4, size: 0.06, life: 0.25 });
      s.vfx.disc(over(s, u, 0.08), 0.9, { col: 0xc8d8ff, life: 0.35, alpha: 0.7, frame: FR.ring });
      sfx(s, 'war_block', at, 0.7);
    },
  },
  chase: { at: 0.6, play: chase },
  commanderDown: {
    at: 0.45,
    play(s, { id }, t) {
      const u = s.units.get(id ?? '');
      if (u) cmdDown(s, u, t);
    },
  },
  repair: {
    at: 0.45,
    play(s, { target, hp }, t) {
      const u = s.units.get(target ?? '');
      if (!u) return;
      const at = over(s, u, 1);
      s.fx.sparks(at, 6, t, 0xffd060);
      if (hp !== undefined) floatText(s, u, `+${Math.round(hp)}`, { colour: '#7af08a', small: true });
      sfx(s, 'war_hammer', at, 0.5);
    },
  },
  gateBroken: { at: 0.5, play: (s) => banner(s, T('城门已破！'), 1.8) },
  wallBreach: { at: 0.5, play: (s) => banner(s, T('城墙破口！'), 1.6) },
  rout: { at: 0.3, play: rout },
  wave: { at: 0.1, play: wave },
};

/** Lays a step's events out over its `dur` seconds from `t` on. */
export function playEvents(s: BattleState, step: WarStep, t: number, dur: number): void {
  for (const event of step.events) {
    const happening = lookup(HAPPENINGS, event.kind, undefined);
    // Whoever comes back to the picture late is not told of what has passed.
    if (happening) s.clock.later(t + happening.at * dur, () => happening.play(s, event, s.clock.now), LATE);
    if (event.kind === 'captured') seize(s, event, step, t + 0.6 * dur);
  }
}

const LATE = 1;

/** Lightning springs from a pet through its targets. */
function chase(s: BattleState, { id, commander, target, targets }: WarEvent, t: number): void {
  const caster = s.units.get(id ?? commander ?? '');
  if (!caster) return;
  const from = over(s, caster, 1.2);
  const struck = (targets.length > 0 ? targets : [target ?? '']).flatMap((one) => s.units.get(one) ?? []);
  if (struck.length === 0) {
    s.vfx.burst(from, 6, { col: 0xc080ff, speed: 3 });
    return;
  }
  const points = [from, ...struck.map((u) => over(s, u, 1))];
  s.vfx.bolt(points, { col: 0xb870ff, life: 0.35, w: 0.2, jit: 0.5 });
  s.vfx.bolt(points, { col: 0xf0e0ff, life: 0.25, w: 0.09, jit: 0.3, delay: 0.03 });
  for (const [i, u] of struck.entries()) {
    s.vfx.flash(points[i + 1]!, 1.6, { col: 0xd8b0ff, life: 0.18 });
    s.vfx.burst(points[i + 1]!, 8, { col: 0xb870ff, speed: 4, size: 0.07 });
    hitUnit(s, u, t, 0.5);
    floatText(s, u, T('紫电追击'), { colour: '#d0a0ff', small: true });
  }
}

/** The banner comes once a side, when all of it runs. */
function rout(s: BattleState, event: WarEvent): void {
  const u = s.units.get(event.id ?? '');
  if (u) floatText(s, u, T('溃退'), { colour: isOurs(s, u) ? BAD : GOOD });
  const side = event.side ?? u?.side;
  if (!side || s.steps.routed.has(side)) return;
  const all = [...s.units.values()].filter((one) => one.side === side && one.placed && !one.dead && !one.leaving);
  if (event.id && all.some(({ state }) => state !== 'rout')) return;
  s.steps.routed.add(side);
  const mine = side === s.mySide && !s.spectator;
  const words = s.spectator ? Tf('{side}溃退！', { side: sideName(s, side) }) : T(mine ? '我军溃退' : '敌军溃退！');
  banner(s, words, 1.8, mine ? BAD : GOOD);
  sfx(s, 'war_rout', null, 0.9);
}

const WAVE_GAP = 8;

function wave(s: BattleState, { side, units, team, wave: n }: WarEvent, t: number): void {
  const { waves } = s.steps;
  const of: Side | undefined = side ?? s.units.get(units[0] ?? '')?.side ?? s.teams.get(team ?? '')?.side;
  if (t - (waves.get(of ?? '') ?? Number.NEGATIVE_INFINITY) < WAVE_GAP) return;
  waves.set(of ?? '', t);
  const mine = of === s.mySide;
  const attack = Tf(n === undefined ? '{team} 攻城' : '第 {n} 波：{team} 攻城', { n, team: teamName(s, team) });
  const arrive = s.spectator
    ? Tf('{side}援军到达', { side: sideName(s, of ?? other(s.mySide)) })
    : T(mine ? '我方援军到达' : '敌方援军到达');
  banner(s, team && units.length === 0 ? attack : arrive, 1.8, mine && !s.spectator ? '#a8f0a0' : GOOD);
  sfx(s, 'war_horn', null, 0.8);
}

/** An army takes the capture point. */
function seize(s: BattleState, { team, by, side }: WarEvent, { capture }: WarStep, at: number): void {
  // Until then the step's own record may have ended the capture.
  const taker = team ?? by ?? s.capture.by;
  const holder = taker ?? side ?? capture?.holder ?? 'a';
  s.clock.later(at, () => setCapture(s, { holder, by: null, progress: 0 }));
  const cheer = () => {
    const name = teamName(s, holder);
    banner(s, Tf(s.grid.terrain === 'pass' ? '{team} 占领关隘！' : '{team} 占领城中心！', { team: name }), 2.2);
    sfx(s, 'war_horn');
    const mine = (s.teams.get(taker ?? '')?.side ?? side ?? 'a') === s.mySide;
    sfx(s, 'cheer', null, mine ? 1 : 0.5);
    const { point } = s.capture;
    if (!point) return;
    s.fx.shockwave(point.at, point.r, s.clock.now);
    s.fx.dust(point.at, 10, s.clock.now, 2);
  };
  s.clock.later(at, cheer, LATE);
}
