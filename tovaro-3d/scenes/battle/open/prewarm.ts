/**
 * Every model and shader that the fight can need is made before it, so that nothing is first built in the middle of it.
 */

import type { Mesh, Object3D } from 'three';
import { paintAtlas } from '../../../art/war/atlas.ts';
import { isEngine } from '../../../art/war/engines/kinds.ts';
import { report } from '../answers.ts';
import { batchOfBuilding } from '../field/buildings.ts';
import { prepareLook } from '../naval/looks.ts';
import type { WarOpen, WarUnit } from '../records.ts';
import { PETS } from '../squads/detail.ts';
import { leads } from '../squads/leaders.ts';
import { batchOf, crewModels, petTroop, ROOM } from '../squads/squads.ts';
import type { BattleState } from '../state.ts';
import { shipsOf } from './intro.ts';

const LOOKS = ['ok', 'damaged', 'broken'] as const;
const FALLEN = [false, true];
/** The detail of soldiers far away. */
const PICTURE = 2;

/** Standing and fallen. */
function* soldierModels(s: BattleState, soldier: ReturnType<typeof crewModels>[number]): Generator<void> {
  yield* s.models.prepare(soldier.troop, soldier.lv, soldier.lod);
  for (const fallen of FALLEN) {
    batchOf(s, soldier, fallen);
    yield;
  }
}

function* engineModels(s: BattleState, d: WarUnit): Generator<void> {
  if (!isEngine(d.kind)) return;
  for (const look of LOOKS) {
    s.models.engineBatch(d.kind, look, ROOM.machines, d.level);
    yield;
  }
  for (const soldier of crewModels(s, d)) yield* soldierModels(s, soldier);
}

function* petModels(s: BattleState, units: readonly WarUnit[]): Generator<void> {
  const led = units.filter((d) => d.general && !isEngine(d.kind) && (d.kind === 'commander' || leads(s, d)));
  const far = s.quality !== 'low' && led.length > PETS[s.quality] ? [false, true] : [false];
  for (const d of led) {
    const { look, color: lookColor } = d.general!;
    for (const small of far) {
      batchOf(s, { troop: petTroop(d), lv: 3, lod: 1, isGeneral: true, look, lookColor, far: small });
      yield;
    }
  }
}

/** In portions. Leaders have to be chosen before. */
export function* makeModels(s: BattleState, w: WarOpen): Generator<void> {
  const { units, buildings } = w;
  try {
    yield* paintAtlas(s.low);
    s.models.beginPictures();
    // All soldiers of a squad have the same model.
    const squads = units.filter(({ kind }) => kind !== 'commander' && !isEngine(kind));
    for (const lod of s.quality === 'high' ? [0, 1] : [1])
      for (const { troop, level: lv } of squads) yield* soldierModels(s, { troop, lv, lod });
    for (const d of units) yield* engineModels(s, d);
    yield* petModels(s, units);
    for (const { kind = 'warship', pirate = false } of shipsOf(w)) yield* prepareLook(kind, pirate, s.low);
    for (const d of buildings)
      for (const look of LOOKS) {
        batchOfBuilding(s, d, look);
        yield;
      }
    for (const { troop, level: lv } of squads) yield* soldierModels(s, { troop, lv, lod: PICTURE });
  } catch (error) {
    report(s, 'WAR_PREWARM', error);
  }
}

/** In portions, for all that is there by now. */
export function* beginShaders({ renderer, scene, camera }: BattleState): Generator<void> {
  const worn = new Map<unknown, Object3D>();
  scene.traverse((object) => {
    const { material } = object as Mesh;
    if (material) worn.set(material, object);
  });
  for (const object of worn.values()) {
    renderer.compile(object, camera, scene);
    yield;
  }
}

/** The frames wait until the shaders are ready. */
export function makeShaders({ renderer, scene, camera }: BattleState): void {
  void renderer.compileAsync(scene, camera);
}
