/** Buildings in a frame: they shake under blows, smoke when damaged, and their guns jump back. */

import { Matrix4, Vector3 } from 'three';
import { approach } from '../../../core/motion.ts';
import type { BuildingState } from '../squad.ts';
import { recoil } from '../squads/engines.ts';
import type { BattleState } from '../state.ts';

/** Seconds for which a blow shakes them. */
const SHAKE = 0.35;
/** Puffs of smoke a second. */
const SMOKE = 1.2;

const place = new Matrix4();
const parts = { gun: new Matrix4() };

export function frameBuildings(s: BattleState, t: number, dt: number): void {
  for (const b of s.builds.values()) {
    b.hpShow += (b.hp / Math.max(1, b.hpMax) - b.hpShow) * approach(3, dt);
    // Those that stand still stay as they were placed.
    if (b.shake > 0 || b.kind === 'battery') pose(b, t, dt);
    if (b.look !== 'damaged' || s.low || s.rnd() >= SMOKE * dt) continue;
    s.land.smoke(new Vector3(b.pos.x, b.kind === 'arrow_tower' ? 4 : 2.2, b.pos.z), 1);
  }
}

function pose(b: BuildingState, t: number, dt: number): void {
  b.shake = Math.max(0, b.shake - dt);
  const off = (0.06 * Math.sin(60 * t) * b.shake) / SHAKE;
  parts.gun.makeTranslation(0, 0, b.kind === 'battery' ? recoil(t - b.fireAt) : 0);
  for (const seg of b.segments) {
    place.copy(seg.matrix);
    place.elements[12] += off;
    seg.batch.set(seg.slot, place, parts);
  }
}
