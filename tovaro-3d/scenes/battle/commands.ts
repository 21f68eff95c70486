/** Every command of the host, by its `op`. */

import { clamp } from '../../core/motion.ts';
import { finite, isRecord, numeric, parseTime, record, text, type Unread } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import type { SquadRecord, StepRecord } from '../../records.ts';
import { out, postUnits, report } from './answers.ts';
import type { WarGiven } from './api.ts';
import { camTo, resetView } from './camera/camera.ts';
import { eyesOf } from './camera/follow.ts';
import { runDemo } from './demo/script.ts';
import { readEnd, readOpen } from './door/open.ts';
import { readStep } from './door/step.ts';
import { oneOf } from './door/units.ts';
import { maybeSide, readCell, readSide, word } from './door/values.ts';
import { rageInfo } from './fight/skills.ts';
import { applyDeploy, dragEnd, dragTo, dropDrag, showDrag } from './hands/deploy.ts';
import { order } from './hands/orders.ts';
import { select, selectShip } from './hands/selection.ts';
import { runNavalDemo } from './naval/demo.ts';
import { build } from './open/building.ts';
import { skipIntro } from './open/intro.ts';
import { closeBattle } from './open/open.ts';
import { inCommand, onField, posOf } from './places.ts';
import { hideCaption } from './screen/captions.ts';
import { hear, type SquadState } from './squad.ts';
import type { BattleState } from './state.ts';
import { pushSteps, startBattle } from './steps/pump.ts';
import { isForeign } from './steps/queue.ts';
import { setQuality } from './tier.ts';

type Given = Unread<WarGiven>;
type Op = (s: BattleState, command: Given) => void;

function openBattle(s: BattleState, command: Given): void {
  const w = readOpen(command);
  if (s.hands.selected) out(s, { type: 'warSelect', unitId: null });
  // The same battle may only be opened anew, for instance after the host was away; any other has music of its own.
  if (s.battle && (s.battle.id !== w.id || s.steps.over)) s.options.onZone?.(null);
  closeBattle(s);
  if (w.quality) setQuality(s, w.quality);
  build(s, w);
}

/** Why a commander may not cast; the first reason that applies. */
const REFUSALS: readonly (readonly [string, (s: BattleState, u: SquadState) => boolean])[] = [
  ['NOT_MINE', (_, u) => !u.mine],
  ['NOT_COMMANDER', (_, u) => !u.led],
  ['HURT', (_, u) => u.hurtAt !== null || u.dead],
  ['BATTLE_PHASE', (s) => s.phase !== 'battle'],
  ['RAGE_NOT_FULL', (_, u) => u.rage !== undefined && u.rage < u.rageMax],
];

function askSkill(s: BattleState, { unitId }: Given): void {
  const id = text(unitId);
  const u = s.units.get(id);
  const reason = u ? REFUSALS.find(([, applies]) => applies(s, u))?.[0] : 'NO_UNIT';
  out(s, { type: 'warSkill', unitId: id, ok: !reason, ...(reason && { reason }), ...rageInfo(s, u, !reason) });
}

/** The squads that an order means: one by its id, or all own ones. */
function meant(s: BattleState, { unitId, all }: Given): SquadState[] {
  if (unitId !== 'all' && all !== true) return [s.units.get(text(unitId)) ?? []].flat();
  return [...s.units.values()].filter(({ mine }) => mine);
}

function moveCamera(s: BattleState, command: Given): void {
  const id = word(command.unitId);
  const { cam } = s;
  cam.shot = null;
  if (command.cmd === 'look') {
    const u = s.units.get(id ?? '');
    const at = u ? eyesOf(s, u) : posOf(s, id);
    if (at) {
      const [zoom, pitch, az] = [
        numeric(command.zoom) ?? 0.3,
        numeric(command.pitch) ?? 0.5,
        numeric(command.az) ?? -0.7,
      ];
      const view = { zoom: clamp(zoom, 0.01, 2), pitch: clamp(pitch, 0.05, 1.5), az };
      camTo(s, at, { ...view, inT: 0, hold: 1e9, outT: 0.5, kind: 'look' });
      return;
    }
  }
  if (command.cmd === 'follow' && id) {
    const u = s.units.get(id);
    cam.focus = null;
    if (u && onField(u)) set(cam, { pano: false, focus: id });
  } else resetView(s);
}

function drag(s: BattleState, { unitId, x, y, phase }: Given): void {
  const box = s.el.getBoundingClientRect();
  const [px, py] = [numeric(x), numeric(y)];
  if (phase !== 'cancel' && px !== undefined && py !== undefined)
    dragTo(s, text(unitId), px + box.left, py + box.top, true);
  if (phase === 'drop' || phase === 'cancel') dragEnd(s, phase === 'drop');
}

function end(s: BattleState, command: Given): void {
  const { steps, cam } = s;
  if (!s.battle || isForeign(steps, text(command.battleId))) return;
  if (cam.shot?.kind === 'ult') cam.shot = null;
  s.clock.endSlowMo();
  hideCaption(s);
  dropDrag(s);
  steps.end = readEnd(command);
  s.strength.end = steps.end.forces;
  s.phase = 'battle';
}

function startDemo(s: BattleState, command: Given): void {
  stopDemo(s);
  const cmd = (one: Given) => run(s, one);
  const { terrain, legion, fast, big, auto } = command;
  const side = readSide(command.side);
  const stepMs = numeric(command.stepMs);
  const length = stepMs === undefined ? undefined : clamp(stepMs, 100, 60_000);
  const sea = oneOf(['sea', 'island'], terrain);
  s.stopDemo = sea
    ? runNavalDemo(cmd, { terrain: sea, side, stepMs: length })
    : runDemo(cmd, {
        terrain: oneOf(['siege', 'city', 'pass'], terrain) ?? 'field',
        side,
        legion: text(legion),
        fast: Boolean(fast),
        big: Boolean(big),
        auto: auto !== false,
        stepMs: length,
      });
}

function stopDemo(s: BattleState): void {
  s.stopDemo?.();
  s.stopDemo = null;
}

const OPS: Readonly<Record<string, Op>> = {
  open(s, command) {
    stopDemo(s);
    openBattle(s, command);
  },
  deploy(s, { units, endsAt }) {
    // A layout that was late would take an army out of its fight.
    if (s.phase !== 'deploy') return;
    if (Array.isArray(units))
      applyDeploy(
        s,
        units.filter(isRecord<SquadRecord>).map(({ id, pos }) => ({ id: text(id), pos: readCell(pos) ?? null })),
      );
    if (endsAt !== undefined) s.endsAt = parseTime(endsAt);
  },
  drag,
  dragCell(s, { unitId, cell, phase }) {
    const at = readCell(cell);
    if (phase === 'cancel') dragEnd(s, false);
    else if (at) showDrag(s, text(unitId), at);
  },
  start: (s, { endsAt }) => startBattle(s, parseTime(endsAt)),
  step(s, command) {
    const given = Array.isArray(command.steps) ? command.steps : [command];
    pushSteps(
      s,
      given.flatMap((one) => readStep(record<StepRecord>(one)) ?? []),
    );
  },
  select: (s, { unitId }) => select(s, word(unitId) ?? null, true),
  skipIntro: (s) => skipIntro(s),
  selectShip(s, { ship }) {
    const id = s.steps.over ? null : (word(ship) ?? null);
    // Said again, it does not take the camera back from the player.
    if (id !== s.hands.ship) selectShip(s, id);
  },
  skill: askSkill,
  order(s, command) {
    const kind = text(command.order) || text(command.kind);
    const [cell, target] = [readCell(command.cell) ?? null, word(command.targetId) ?? null];
    order(s, meant(s, command), kind, cell, target);
  },
  manual(s, command) {
    if (!inCommand(s)) return;
    for (const u of meant(s, command)) if (u.mine) hear(u, { manual: command.manual === true });
    if (s.hands.selected) select(s, s.hands.selected, true);
    else postUnits(s);
  },
  end,
  camera: moveCamera,
  aftermath(s, command) {
    const winner = maybeSide(command.winner) ?? s.steps.end?.winner ?? null;
    s.land.aftermath(winner);
    s.naval?.aftermath(winner);
  },
  close(s) {
    stopDemo(s);
    s.building.drop();
    closeBattle(s);
    s.options.onZone?.(null);
  },
  demo: startDemo,
};

function opOf({ op, units, mySide, n }: Given): string {
  if (text(op)) return text(op);
  if (units && mySide) return 'open';
  return finite(n) === undefined ? '' : 'step';
}

/** What cannot be read is an empty record. */
function parsed(text: string): Given {
  try {
    return record<WarGiven>(JSON.parse(text));
  } catch {
    return {};
  }
}

/** What the host and the demo call. */
export function run(s: BattleState, given: Given | string): void {
  const command = typeof given === 'string' ? parsed(given) : record<WarGiven>(given);
  const op = opOf(command);
  if (!Object.hasOwn(OPS, op)) {
    s.options.onError?.('WAR_BAD_OP', op);
    return;
  }
  const act = () => {
    try {
      OPS[op]!(s, command);
    } catch (error) {
      report(s, 'WAR_ERROR', error);
    }
  };
  if (op === 'close') act();
  else s.building.whenBuilt(act);
}
