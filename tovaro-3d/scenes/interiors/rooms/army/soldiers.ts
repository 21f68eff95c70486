/** Soldiers and mounts in rooms. */

import { Euler, type Mesh, Object3D, Quaternion, Vector3 } from 'three';
import type { Place } from '../../../../art/kit/place.ts';
import { engineModel } from '../../../../art/war/engines/engine.ts';
import type { EngineKind } from '../../../../art/war/engines/kinds.ts';
import { movedBy } from '../../../../art/war/skins/motion.ts';
import { atlasMaterial, ownTroopMaterial } from '../../../../art/war/skins/troop-material.ts';
import { constant } from '../../../../art/war/skins/troop-models.ts';
import type { SoldierKind } from '../../../../art/war/troops/kinds.ts';
import { mountShape } from '../../../../art/war/troops/mounts.ts';
import { troopShape } from '../../../../art/war/troops/troops.ts';
import { wrapSeconds } from '../../../../core/frame.ts';
import { InstancePool } from '../../../../core/instances.ts';
import type { Vec3 } from '../../../../core/pieces.ts';
import { many } from '../../kit/effects.ts';
import type { RoomKit } from '../../kit/kit.ts';

const ONE = [1, 1, 1] as const;

interface Soldier {
  kind: SoldierKind;
  level: number;
  team: number;
}

/** One who stands still on the origin and faces +z; near detail is for those who stand close to the visitor. */
export function soldier(kit: RoomKit, place: Place, { kind, level, team }: Soldier, near = false): void {
  const shape = troopShape(kind, near && !kit.low ? 0 : 1, level, team);
  place.add(shape, [0, 0, 0], ONE, { material: atlasMaterial(true), tint: 0xffffff });
}

type Animal = 'horse' | 'elephant';

/** `variant` is "war", "wild" or "foal". */
export function mount(kit: RoomKit, place: Place, animal: Animal, variant: string, level: number, team: number): void {
  const shape = mountShape(animal, variant, level, team, kit.low ? 1 : 0);
  place.add(shape, [0, 0, 0], ONE, { material: atlasMaterial(true), tint: 0xffffff });
}

/** Soldiers of one kind who thrust and step together, moved by the troops' own shader. */
export function drill(
  kit: RoomKit,
  place: Place,
  { kind, level, team }: Soldier,
  spots: readonly Vec3[],
  { turn = 0, scale = 1 }: { turn?: number; scale?: number } = {},
): void {
  const material = ownTroopMaterial(true);
  const { uTime, uAnim } = movedBy(material).uniforms!;
  uAnim.value = 1;
  const shape = constant(troopShape(kind, 1, level, team).clone(), 'aPhase', [0]);
  const pool = new InstancePool(shape, material, { capacity: spots.length });
  const one = new Object3D();
  one.rotation.y = turn;
  one.scale.setScalar(scale);
  pool.begin();
  for (const spot of spots) {
    one.position.set(...spot);
    one.updateMatrix();
    pool.push(one.matrix);
  }
  pool.end();
  place.pieces.attach(pool.mesh);
  kit.anim((t) => {
    uTime.value = wrapSeconds(t);
  });
}

/** Soldiers of one kind who wait: each shifts from foot to foot and looks around by itself. */
export function waiting(
  kit: RoomKit,
  place: Place,
  who: Soldier,
  spots: readonly Vec3[],
  { turn, scale }: { turn: number; scale: number },
): void {
  many(
    kit,
    place,
    spots.map(() => 0xffffff),
    (part) => soldier(kit, part, who),
    (one, i, t) => {
      const phase = 0.7 * i;
      const [x, y, z] = spots[i]!;
      one.position.set(x, y + 0.03 * Math.abs(Math.sin(1.6 * t + phase)), z);
      one.rotation.y = turn + 0.2 * Math.sin(0.45 * t + phase);
      one.scale.setScalar(scale);
    },
  );
}

/** A siege engine that stands ready. */
export function engine(place: Place, kind: EngineKind, level: number, team: number): void {
  const model = engineModel(kind, level, 'ok', { low: true, lod: 1, team });
  const paint = { material: atlasMaterial(true), tint: 0xffffff };
  const [at, size, turn] = [new Vector3(), new Vector3(), new Quaternion()];
  model.updateMatrixWorld(true);
  model.traverse((object) => {
    const { geometry, matrixWorld } = object as Mesh;
    if (!geometry) return;
    matrixWorld.decompose(at, turn, size);
    const { x, y, z } = new Euler().setFromQuaternion(turn);
    place.add(geometry, at.toArray(), size.toArray(), paint, [x, y, z]);
  });
}

/** Lies on the side under a blanket, the head at −x, and faces +z. Gives the frame of its body. */
export function asleep(kit: RoomKit, place: Place, fur: number, blanket: number): Place {
  const body = place.at([-0.08, 0.28, 0.02], [-0.25, 0, Math.PI / 2 - 0.1]);
  kit.petBlob(body, fur, [0, 0, 0], 0);
  place.sph([0.36, 0.04, 0], [1, 0.5, 0.72], blanket);
  return body;
}
