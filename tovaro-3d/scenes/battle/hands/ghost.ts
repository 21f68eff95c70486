/** What is shown of a squad while it is dragged: one figure of its kind, made of light. */

import { Group, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import { type EngineKind, isEngine } from '../../../art/war/engines/kinds.ts';
import { siege } from '../../../art/war/engines/plain.ts';
import { createWarKit } from '../../../art/war/model-kit.ts';
import { SOLDIERS, soldierKind } from '../../../art/war/troops/kinds.ts';
import { troopShape } from '../../../art/war/troops/troops.ts';
import type { BattleState } from '../state.ts';

const LEVEL = 2;

function figure(kind: string, light: MeshBasicMaterial): Object3D {
  if (!isEngine(kind)) {
    const troop = soldierKind(kind);
    const soldier = new Mesh(troopShape(troop === 'recruit' ? 'infantry' : troop, 1, LEVEL, 0xffffff), light);
    soldier.scale.setScalar(SOLDIERS[troop].on === 'elephant' ? 0.7 : 1.4);
    return soldier;
  }
  const model: EngineKind = kind === 'cannon' ? 'ram' : kind;
  const engine = siege(createWarKit({ low: true }), model);
  engine.traverse((piece) => {
    if (piece instanceof Mesh) piece.material = light;
  });
  engine.scale.setScalar(0.85);
  return engine;
}

export function ghostFor({ ghosts }: BattleState, kind: string): Object3D {
  const known = ghosts.get(kind);
  if (known) return known;
  const light = new MeshBasicMaterial({ color: 0xfff0a0, transparent: true, opacity: 0.55, depthWrite: false });
  const ghost = new Group().add(figure(kind, light));
  ghosts.set(kind, ghost);
  return ghost;
}
