import { report } from '../answers.ts';
import { batchOfBuilding } from '../field/buildings.ts';
import { isMachine } from '../rules.ts';
import type { SquadState } from '../squad.ts';
import { PETS } from '../squads/detail.ts';
import { batchOf, ROOM } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';

const LOOKS = ['ok', 'damaged', 'broken'] as const;

/** Near and far, standing and fallen: whatever a squad's figures may look like later. */
function warmSquad(s: BattleState, { kind, lv, cmd, sols, crew, extras, gen }: SquadState, farPets: boolean): void {
  if (isMachine(kind)) for (const look of LOOKS) s.models.machineBatch(kind, look, ROOM.machines, lv);
  for (const [one] of [crew, extras]) if (one) batchOf(s, one, true);
  // All soldiers of a squad have the same model.
  const [soldier] = sols;
  if (soldier)
    for (const lod of s.quality === 'high' ? [0, 1, 2] : [1, 2])
      for (const fallen of [false, true]) batchOf(s, { ...soldier, lod }, fallen);
  if (!gen) return;
  if (farPets) batchOf(s, { ...gen, far: true });
  if (!cmd) batchOf(s, gen, true);
}

/**
 * Makes every model and shader that the fight can need, so that nothing is first built in the middle of it. The frames
 * wait until the shaders are ready.
 */
export function prewarm(s: BattleState): void {
  const { units, builds, quality } = s;
  const squads = [...units.values()];
  const farPets = quality !== 'low' && squads.filter(({ gen }) => gen).length > PETS[quality];
  try {
    for (const u of squads) warmSquad(s, u, farPets);
    for (const b of builds.values()) for (const look of LOOKS) batchOfBuilding(s, b, look);
  } catch (error) {
    report(s, 'WAR_PREWARM', error);
  }
  void s.renderer.compileAsync(s.scene, s.camera);
}
