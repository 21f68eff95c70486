/** What happens at walls and gates: ladders, fires, breaches, each with its words and its look from near by. */

import { Vector2 } from 'three';
import { T } from '../../../services/text/text.ts';
import { fewer } from '../context.ts';
import { fwdYaw } from '../grid.ts';
import type { WarEvent } from '../records.ts';
import type { BuildingState, SquadState } from '../squad.ts';
import { closeUp } from './closeups.ts';
import { dust, smoke } from './clouds.ts';
import { middleOf } from './counters.ts';
import { ignite } from './fires.ts';
import { type GateRig, gateFall } from './gates.ts';
import { climbUp, drawBows, ladderAt, setLadder } from './guards.ts';
import { breach } from './masonry.ts';
import { first } from './siege.ts';
import type { LandState } from './state.ts';

const GOLD = '#ffe08a';

interface Told {
  l: LandState;
  event: WarEvent;
  t: number;
  d: number;
  u: SquadState | undefined;
  b: BuildingState | undefined;
  /** Does something at a share of the step. */
  at(share: number, act: () => void): void;
}

const cellOf = ({ l, event }: Told): Vector2 | null =>
  event.x === undefined ? null : new Vector2(event.x, event.y ?? l.ctx.wallRow());

/** The damage that a building takes, over its middle. */
function harm({ l, event, at }: Told, b: BuildingState | undefined, share: number, colour: string, pop: number): void {
  const dmg = Math.round(event.dmg);
  if (b && dmg) at(share, () => l.ctx.floatText({ cur: middleOf(b) }, `-${dmg}`, { colour, small: true, pop }));
}

const LEANT = { size: 0.35, size1: 1.1, life: 1.1, up: 0.3, speed: 1.5, alpha: 0.6 };

function burns(told: Told): void {
  const { l, event, t, d, u, b, at } = told;
  if (u) ignite(l, { u, p: l.ctx.unitWorld(u) }, t, 1.3 * d);
  if (!b) return;
  ignite(l, { b }, t, 1.3 * d, 1.8);
  const p = b.pos.clone().setY(1);
  at(0.45, () => {
    const vfx = l.ctx.vfx();
    const flame = {
      col: 0xff8a2a,
      speed: 1.2,
      up: 2.4,
      life: 0.7,
      size: 0.45,
      size1: 0.08,
      grav: -1,
      spread: 1.2,
      stretch: 0,
    };
    vfx.burst(p, fewer(l, 6, 12), flame);
    vfx.flash(p, 2.2, { col: 0xffa040, life: 0.3, alpha: 0.7 });
    smoke(l, p.clone().setY(1.6), 3, undefined, 1.2);
  });
  if (event.kind === 'burn') {
    harm(told, b, 0.5, '#ff8a3a', 1.2);
    return;
  }
  at(0.4, () => l.ctx.floatText({ cur: middleOf(b) }, T('着火了！'), { colour: '#ff9a4a', small: true, pop: 1.6 }));
  if (first(l, `fire ${b.id}`)) closeUp(l, b.pos, 4, { near: true, b, t: t + 0.2 * d });
}

function ladderUp(told: Told): void {
  const { l, u, t, at } = told;
  const { ctx } = l;
  const cell = cellOf(told);
  const text = T('云梯搭上城墙');
  if (cell) {
    at(0.4, () => {
      // An engine has raised its own.
      const spot = u?.kind === 'ladder' ? ladderAt : setLadder;
      dust(l, spot(l, cell.x, cell.y, u?.side ?? 'a').top, 6, LEANT);
      ctx.floatText({ cur: cell }, text, { colour: GOLD, small: true, pop: 1.4 });
    });
    closeUp(l, ctx.cellPos(cell.x, cell.y), 4, { near: true, aside: true, t });
  } else if (u)
    at(0.5, () => {
      const yaw = fwdYaw(u.side);
      const p = ctx.unitWorld(u).clone();
      p.set(p.x + Math.sin(yaw), 2.2, p.z + Math.cos(yaw));
      dust(l, p, 8, LEANT);
      ctx.vfx().burst(p, 6, { col: 0xd0a060, speed: 3, up: 1, life: 0.4, size: 0.05, grav: 9 });
      ctx.sfx('war_impact', p, 0.6);
      ctx.floatText(u, text, { colour: GOLD, small: true });
    });
}

function overTheWall(told: Told): void {
  const { l, event, u, t, at } = told;
  const { ctx } = l;
  const wall = event.kind === 'climbWall';
  const text = T(wall ? '登上墙头！' : '登城！');
  const cell = cellOf(told);
  if (cell) {
    at(0.3, () => {
      // A pet needs no ladder.
      if (!(u?.led && u.kind === 'commander')) climbUp(l, cell.x, cell.y, u?.side ?? 'a', fewer(l, 2, 4), ctx.now());
      ctx.floatText({ cur: cell }, text, { colour: GOLD, pop: 1.4, life: 1.6 });
      if (u) ctx.sfx('war_charge', ctx.unitWorld(u), 0.8);
    });
    if (wall) closeUp(l, ctx.cellPos(cell.x, cell.y), 4, { near: true, aside: true, t });
  } else if (u)
    at(0.4, () => {
      ctx.floatText(u, text, { colour: GOLD });
      if (!wall) ctx.sfx('war_charge', ctx.unitWorld(u), 0.8);
    });
}

function gateBreaks({ l, event, t, at }: Told): void {
  const rigs = [...l.gates.rigs.values()];
  const rig: GateRig | undefined = event.id ? l.gates.rigs.get(event.id) : (rigs.find(({ fell }) => !fell) ?? rigs[0]);
  if (!rig) return;
  at(0.5, () => gateFall(l, rig, l.ctx.now()));
  closeUp(l, rig.front, 5, { near: true, aside: true, t });
}

const EVENTS: Readonly<Record<string, (told: Told) => void>> = {
  ram(told) {
    const { l, event, t } = told;
    const gate = event.gate ?? '';
    const rig = l.gates.rigs.get(gate);
    if (rig && first(l, `ram ${gate}`)) closeUp(l, rig.front, 4, { near: true, aside: true, t });
    harm(told, l.ctx.builds.get(gate), 0.5, '#ffb070', 1.5);
  },
  ladderSet: ladderUp,
  ignite: burns,
  burn: burns,
  buildingBroken({ l, event, b, t, at }) {
    if (!b || event.by !== 'fire') return;
    at(0.5, () => {
      l.ctx.floatText({ cur: middleOf(b) }, T('烧塌了！'), { colour: '#ff7a3a', small: true, pop: 1.7 });
      smoke(l, b.pos.clone().setY(0.8), 7, undefined, 1.4);
    });
    ignite(l, { b }, t, 9, 1.2);
  },
  climbWall: overTheWall,
  ladderUp: overTheWall,
  bombard(told) {
    const { l, event, t, d } = told;
    const b = l.ctx.builds.get(event.target ?? '');
    if (b && first(l, `stones ${b.id}`)) closeUp(l, b.pos, 4, { b, t: t + 0.2 * d });
    harm(told, b, 0.75, '#ffb070', 1.5);
  },
  gateBroken: gateBreaks,
  gateBreach: gateBreaks,
  wallBreach({ l, b, at }) {
    if (b) at(0.55, () => breach(l, b));
  },
  wallVolley({ l, event, t, d }) {
    const all = event.units.length === 0;
    drawBows(l, (wall) => (all || event.units.includes(wall) ? t + d * (0.05 + 0.15 * l.ctx.rnd()) : null));
  },
};

/** They bring a look of their own, whatever importance they name. */
const OWN_LOOK = ['skill', 'gateBroken', 'gateBreach'];

export function playEvent(l: LandState, event: WarEvent, t: number, d: number): void {
  const { ctx } = l;
  const id = event.unit ?? event.id ?? '';
  const told: Told = { l, event, t, d, u: ctx.units.get(id), b: ctx.builds.get(event.id ?? ''), at: () => {} };
  told.at = (share, act) => ctx.later(t + share * d, act, d);
  if (Object.hasOwn(EVENTS, event.kind)) EVENTS[event.kind]!(told);
  if (!OWN_LOOK.includes(event.kind)) closeUp(l, ctx.posOf(event.id), event.importance, { b: told.b, t });
}
