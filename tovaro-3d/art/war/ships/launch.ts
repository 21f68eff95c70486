import type { Group } from 'three';
import { lookup } from '../../../core/outside.ts';
import { applyState } from '../damage.ts';
import { C, type LookState, type WarKit } from '../model-kit.ts';
import type { Ship } from './ship.ts';

export type Builders = Readonly<Record<string, (low: boolean) => Ship>>;

/**
 * A ship of single pieces, so that damage can reach each; `bakeShip` makes one shape of them. A broken one heels over
 * and sinks.
 */
export function launch(kit: WarKit, builders: Builders, kind: string, state: LookState, seed: number): [Group, Ship] {
  const build = lookup(builders, kind, undefined);
  if (!build) throw new Error(`No ship is called "${kind}".`);
  const ship = build(kit.low);
  const { model } = ship;
  Object.assign(model.userData, { kind, state });
  applyState(kit, model, state, seed + kind.length);
  if (state === 'broken') {
    // Stones do not float; crates do.
    for (const { userData } of model.children) if (userData.tint === C.stoneDark) userData.tint = C.teak;
    model.rotation.set(-0.12, 0, 0.3);
    model.position.y = -0.35;
  }
  return [model, ship];
}
