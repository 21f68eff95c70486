/** Near soldiers get fine models, far ones pictures, within what the tier can draw. */

import { Vector3 } from 'three';
import { DETAIL_CAP } from '../../../art/war/batches/squads.ts';
import { set } from '../../../core/set.ts';
import { viewOf } from '../camera/view.ts';
import { unitWorld } from '../places.ts';
import { redraw, type SoldierSlot, type SquadState } from '../squad.ts';
import type { BattleState } from '../state.ts';
import { enrol } from './squads.ts';

export interface Detail {
  /** When squads are ranked again. */
  next: number;
}

export const createDetail = (): Detail => ({ next: 0 });

const EVERY = 0.5;
/** Within this way of what the camera looks at, the high tier shows the finest models; further while it is close. */
const FINE = { far: 22, close: 30 };
/** Pets with full models. On the low tier all are simple. */
export const PETS = { low: 0, medium: 8, high: 16 };

const [middle, there] = [new Vector3(), new Vector3()];

/** Twice a second: gives each squad the detail it deserves. */
export function assignLods(s: BattleState, t: number): void {
  if (t < s.detail.next) return;
  s.detail.next = t + EVERY;
  const { cam, quality } = s;
  // Where a shot leads, they are fine before it arrives. Else the picture counts, which may still be on its way.
  const { x, z, distance } = (!cam.shot && cam.past?.view) || viewOf(s, 1);
  s.root.worldToLocal(middle.set(x, 0, z));
  const ranked = [...s.units.values()]
    .filter((u) => !u.machine && u.placed && !u.gone)
    .map((u) => ({ u, away: unitWorld(s, u, there).distanceTo(middle) }))
    .sort((one, other) => one.away - other.away);
  const fine = quality !== 'high' ? 0 : distance < 0.5 * cam.base ? FINE.close : FINE.far;
  let used = 0;
  for (const { u, away } of ranked) {
    const drawn = u.soldiers.filter(({ slot }) => slot >= 0).length;
    const fits = used + drawn <= DETAIL_CAP[quality];
    if (fits) used += drawn;
    setLod(s, u, !fits ? 2 : away < fine ? 0 : 1);
  }
  if (quality === 'low') return;
  const pets = ranked.filter(({ u: { general } }) => general && general.slot >= 0 && general.dieAt === null);
  for (const [i, { u }] of pets.entries()) {
    const far = i >= PETS[quality];
    if (u.general!.far !== far) change(s, u, u.general!, { far });
  }
}

function change(s: BattleState, u: SquadState, soldier: SoldierSlot, to: Partial<SoldierSlot>): void {
  soldier.batch.release(soldier.slot);
  enrol(s, set(soldier, to));
  redraw(u);
}

/** Moves a squad's soldiers to the batches of another detail: 0 near, 1 simpler, 2 a picture. */
function setLod(s: BattleState, u: SquadState, lod: number): void {
  if (u.lod === lod) return;
  u.lod = lod;
  for (const soldier of u.soldiers)
    if (soldier.slot >= 0) change(s, u, soldier, { lod });
    else soldier.lod = lod;
}
