/** Walls, gates and towers break in the course of a step. */

import type { Sound } from '../../../model/sounds.ts';
import { shakeCam } from '../camera/camera.ts';
import { placeBuilding, refreshWallTop, stateOf } from '../field/buildings.ts';
import { raiseFlags } from '../field/deco.ts';
import { sfx } from '../fight/sound.ts';
import type { BuildingUpdate } from '../records.ts';
import type { BattleState } from '../state.ts';

const FALLS: Readonly<Record<string, Sound>> = { gate: 'war_gate_break', palisade: 'war_palisade_fall' };

/** Takes what a step tells of a building; whatever changes its look is seen and heard. */
export function damage(s: BattleState, { id, hp, state }: BuildingUpdate): void {
  const b = s.builds.get(id);
  if (!b) return;
  b.hp = hp ?? b.hp;
  // A look that was told stays until the hit points change.
  const st = state ?? (hp === undefined ? b.look : stateOf(hp, b.hpMax));
  if (st === b.look) return;
  const falls = st === 'broken' || b.look === 'broken';
  b.look = st;
  placeBuilding(s, b);
  if (b.kind === 'wall') refreshWallTop(s);
  if (falls) raiseFlags(s);

  const t = s.clock.now;
  s.fx.hitFlash({ x: b.pos.x, y: 1.6, z: b.pos.z }, 1, t);
  s.land.damaged(b);
  if (st !== 'broken') return;
  s.fx.shockwave(b.pos, 2.4, t);
  shakeCam(s, 0.25);
  sfx(s, FALLS[b.kind] ?? 'war_collapse', b.pos);
}
