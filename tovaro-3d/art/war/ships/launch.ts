import type { Group, Mesh } from 'three';
import { lookup } from '../../../core/outside.ts';
import { set } from '../../../core/set.ts';
import { cylinder, solid, sphere } from '../../../core/shapes.ts';
import { wire } from '../../kit/shapes.ts';
import { applyState } from '../damage.ts';
import { type LookState, WAR, type WarKit } from '../model-kit.ts';
import type { Ship } from './ship.ts';

export type Builders = Readonly<Record<string, (low: boolean) => Ship>>;

/** What the low tier draws in place of round shapes. */
const coarser = () =>
  new Map([
    [cylinder(12), cylinder(6)],
    [cylinder(8), cylinder(5)],
    [cylinder(5), wire()],
    [sphere(10, 8), sphere(6, 4)],
    [sphere(8, 6), solid(20)],
    [sphere(6, 4), solid(8)],
    [solid(20), solid(8)],
  ]);

/**
 * A ship of single pieces, so that damage can reach each; `bakeShip` makes one shape of them. A broken one heels over
 * and sinks.
 */
export function launch(kit: WarKit, builders: Builders, kind: string, state: LookState, seed: number): [Group, Ship] {
  const build = lookup(builders, kind, undefined);
  if (!build) throw new Error(`No ship is called "${kind}".`);
  const ship = build(kit.low);
  const { model } = ship;
  const shapes = kit.low ? coarser() : undefined;
  if (shapes)
    model.traverse((object) => {
      const piece = object as Mesh;
      piece.geometry = shapes.get(piece.geometry) ?? piece.geometry;
    });
  set(model.userData, { kind, state });
  const whole = model.children.length;
  applyState(kit, model, state, seed + kind.length);
  if (state === 'broken') {
    model.rotation.set(-0.12, 0, 0.3);
    model.position.y = -0.1;
    model.updateMatrixWorld();
    // What broke off drifts on the water: planks and crates, for stones do not float.
    for (const { position, userData } of model.children.slice(whole)) {
      position.y -= model.localToWorld(position.clone()).y;
      if (userData.tint === WAR.stoneDark) userData.tint = WAR.teak;
    }
  }
  return [model, ship];
}
