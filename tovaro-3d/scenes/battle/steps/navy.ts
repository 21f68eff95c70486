/** Ships in a step: their records, their events, and what those ask of the battle. */

import { shoots } from '../../../art/war/troops/kinds.ts';
import { T, Tf } from '../../../services/text/text.ts';
import { shakeCam } from '../camera/camera.ts';
import { fire, missileOf, shipGun } from '../fight/missiles.ts';
import type { NavalAction } from '../naval/api.ts';
import type { SquadUpdate, WarStep } from '../records.ts';
import { floatText } from '../screen/floats.ts';
import type { BattleState } from '../state.ts';

/** The share of the step after which each kind happens. */
const AT: Readonly<Record<string, number>> = {
  volley: 0.1,
  broadside: 0.1,
  board: 0.3,
  shipSunk: 0.6,
  shipHit: 0.45,
  overboard: 0.45,
  fire: 0.45,
  mastDown: 0.45,
  sailTorn: 0.45,
  leak: 0.45,
  rudderBroken: 0.45,
};

/** The squads whose places a step tells itself. */
const placedBy = ({ units }: WarStep) => new Set(units.flatMap(({ id, told }) => (told.pos ? id : [])));

/** Where a step's ships take the squads aboard: it may tell of the ships alone. Off an island nobody is taken along. */
export function crewsOf({ grid, naval, units }: BattleState, step: WarStep): SquadUpdate[] {
  if (!naval || grid.terrain === 'island') return [];
  const moved = new Set(step.ships.flatMap(({ id, pos }) => (pos ? id : [])));
  const told = placedBy(step);
  return [...units.values()].flatMap(({ id, placed, gone }) => {
    const { id: ship = '', pos } = naval.shipOf(id)?.d ?? {};
    // Who was left out of the line-up goes on waiting.
    return pos && !told.has(id) && (placed ? moved.has(ship) : !gone) ? { id, told: { pos }, burning: false } : [];
  });
}

/** Hands a step's ships over, and then lets its events at sea happen over its `dur` seconds from `t` on. */
export function playNavy(s: BattleState, step: WarStep, t: number, dur: number): void {
  const { naval } = s;
  if (!naval) return;
  // Their last shots are still to come.
  const doomed = step.events.filter(({ kind }) => kind === 'shipSunk').map(({ ship = '' }) => ship);
  naval.set(step.ships, new Set(doomed));
  naval.setWind(step.wind);
  naval.bindUnits(step.join);
  const gunners = new Set(step.shots.filter((shot) => missileOf(s, shot) === 'cannon').map(({ from }) => from));
  for (const event of step.events) {
    if (!Object.hasOwn(AT, event.kind)) continue;
    // The step's own shots play the guns: the ship only turns its side.
    if (event.kind === 'broadside' && gunners.has(event.ship ?? '')) naval.event({ ...event, kind: 'broadsideAim' }, t);
    else s.clock.later(t + AT[event.kind]! * dur, () => carryOut(s, step, s.naval?.event(event, s.clock.now)));
  }
}

/** Seconds between two guns of a broadside, and between the arrows of a volley. */
const [GUN_GAP, ARROW_GAP] = [0.22, 0.12];

function carryOut(s: BattleState, step: WarStep, action: NavalAction | null | undefined): void {
  if (!action) return;
  const { broadside, shake, overboard, board, volley } = action;
  if (broadside) salvo(s, broadside);
  if (shake) shakeCam(s, shake, true);
  const swimmer = s.units.get(overboard?.unit ?? '');
  if (swimmer) {
    const n = overboard!.lost;
    floatText(s, swimmer, n > 0 ? Tf('落水 -{n}', { n }) : T('落水'), { colour: '#bfe8ff', small: true });
  }
  for (const id of board?.units ?? []) {
    const u = s.units.get(id);
    if (!u) continue;
    u.jumpAt = s.clock.now + 0.25 * s.rnd();
    const pos = s.naval?.shipOf(id)?.d.pos;
    if (!pos || s.grid.terrain === 'island' || placedBy(step).has(id)) continue;
    u.told.pos = pos;
    // The jump takes it there, no walk.
    for (const end of [u.from, u.to, u.cur]) end.set(...pos);
  }
  if (volley) shoot(s, volley);
}

function salvo(s: BattleState, { ship, target, guns, hits }: NonNullable<NavalAction['broadside']>): void {
  const { naval, clock, stepMs } = s;
  const at = naval?.shipLocal(target);
  if (!naval || !at) return;
  const t = clock.now;
  const ports = naval.guns(ship, at, guns, t);
  const gap = Math.min(GUN_GAP, (0.8 * stepMs) / 1000 / Math.max(1, ports.length));
  for (const [i, port] of ports.entries())
    clock.later(t + i * gap + 0.03 * s.rnd(), () => shipGun(s, ship, target, i < hits, port), 0.5);
}

/** The archers among a crew shoot at the other one. */
function shoot(s: BattleState, { from, to }: NonNullable<NavalAction['volley']>): void {
  const able = from.flatMap((id) => s.units.get(id) ?? []).filter(({ dead }) => !dead);
  const crew = able.find(({ troop }) => shoots(troop)) ?? able[0];
  if (!crew || to.length === 0) return;
  for (let i = 0; i < (s.low ? 2 : 4); i++) {
    const shot = { from: crew.id, to: to[i % to.length]!, hit: true, kind: 'arrow', fire: false, fromWall: false };
    s.clock.later(s.clock.now + ARROW_GAP * i, () => fire(s, shot), 0.5);
  }
}
