/** The camera's first and last shot of a battle, on the player's own commander. */

import { Vector3 } from 'three';
import { set } from '../../../core/set.ts';
import { onField, petWorld } from '../places.ts';
import type { SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { beginView, camTo, edges, fitBase, halfView } from './camera.ts';

/** Those who run will soon be gone. */
const standing = (s: BattleState): SquadState[] =>
  [...s.units.values()].filter((u) => onField(u) && u.state !== 'rout');
const own = (s: BattleState): SquadState[] => standing(s).filter((u) => u.mine);

function middleOf(s: BattleState, squads: readonly SquadState[]): Vector3 {
  const middle = new Vector3();
  for (const u of squads) middle.add(petWorld(s, u));
  return middle.divideScalar(squads.length).setY(0);
}

/** What both shots look at: the own commander, else the middle of the own squads. */
function myAnchor(s: BattleState): Vector3 | null {
  const squads = own(s);
  const commanders = squads.filter(({ led, hurtAt }) => led && hurtAt === null);
  const first = commanders.find(({ kind }) => kind === 'commander') ?? commanders.at(-1);
  if (first) return petWorld(s, first).setY(0);
  const others = squads.filter(({ leaving }) => !leaving);
  return others.length > 0 ? middleOf(s, others) : null;
}

/** When the deployment turns into a battle: from the own commander back to the whole field. */
export function camOpen(s: BattleState): void {
  const { cam } = s;
  const { shot, front, base, yaw } = cam;
  cam.fights = true;
  fitBase(s);
  if (cam.front !== front) beginView(s);
  // That was for lining up.
  cam.whole = false;
  // Whom the host shows stays as they are, whatever the field does behind them.
  if (shot) set(shot, { zoom: (shot.zoom * base) / cam.base, az: shot.az + yaw - cam.yaw });
  cam.battle = s.battle?.id || null;
  showOwn(s);
}

function showOwn(s: BattleState): void {
  const at = s.spectator ? null : myAnchor(s);
  if (at) camTo(s, at, { zoom: 0.42, width: 7, pitch: 0.62, az: -0.62, inT: 0, hold: 0.55, outT: 2.3, kind: 'open' });
}

/** The last shot looks this far past the commander, to where its army is. */
const AROUND = 3;

function lastSight(s: BattleState): Vector3 {
  if (s.spectator) return new Vector3(0, 0, 1.2);
  const at = myAnchor(s);
  // A ship is an army by itself.
  if (at && s.grid.terrain === 'sea') return at;
  if (at) return at.add(middleOf(s, own(s)).sub(at).clampLength(0, AROUND));
  // Who has nobody left sees the others.
  const others = standing(s);
  return others.length > 0 ? middleOf(s, others) : new Vector3();
}

/** In pixels from the free part's top: where a pet stands whose head is just below the plate of the result. */
const BELOW_PLATE = 255;

/** Where the host's panels leave little room, the last shot looks past the pet, so that it stands below the plate. */
function clearPlate(s: BattleState): void {
  const { cam, camera, el, insets } = s;
  const { shot } = cam;
  const { top, bottom } = edges(s);
  const high = Math.max(1, el.clientHeight);
  const lower = Math.min(insets.top + BELOW_PLATE, high - bottom) - (top + high - bottom) / 2;
  if (shot?.kind !== 'end' || lower <= 0) return;
  const past = (lower * 2 * halfView(camera) * cam.base * shot.zoom) / (high * Math.sin(shot.pitch));
  const yaw = cam.yaw + shot.az;
  shot.tx -= past * Math.sin(yaw);
  shot.tz -= past * Math.cos(yaw);
}

/** So many squads shine after a victory. */
const SHINING = 8;
const GOLD = [0xffd54a, 0xfff0a0] as const;

/** With the result: slowly closer, and golden light over the winners. */
export function camEnd(s: BattleState, won: boolean): void {
  camTo(s, lastSight(s), { zoom: 0.6, width: 10, pitch: 0.8, az: 0.36, inT: 2.4, hold: 1e9, outT: 1, kind: 'end' });
  clearPlate(s);
  if (!won || s.spectator) return;
  for (const [i, u] of own(s).slice(0, SHINING).entries()) {
    const feet = petWorld(s, u);
    const light = { up: 2.2, life: 1.5, r: 1.1, size: 0.45, delay: 0.06 * (i + 1), spread: 0.8 };
    s.vfx.rise(feet, 14, { ...light, col: GOLD[i % 2]! });
    feet.y += 2.2;
    s.vfx.twinkle(feet, 1.6, 0xffe680, 0.6, 0.3 + 0.1 * (i + 1));
  }
}
