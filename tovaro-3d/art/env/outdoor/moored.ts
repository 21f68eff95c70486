/** The players' boats at the harbour piers. */

import { Matrix4, Quaternion, type Scene, Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { CityModel } from '../../../model/types.ts';
import { moving } from '../../kit/moving.ts';
import { type BoatKind, boatShape } from '../boats.ts';
import { type Berths, harbourOf, type Mooring } from './piers.ts';

const SIZE = 1.25;
/** Farther away than this nobody sees them. */
const FAR = 60;

export interface Moored {
  boats(): readonly Mooring[];
  /** `at` is the point that the camera looks at. */
  update(city: CityModel, berths: Berths, at: { x: number; z: number }): void;
  dispose(): void;
}

const rocking = () =>
  moving(
    copyMaterial(plainMaterial),
    'moored boats',
    `
    float phase = 0.37 * instanceMatrix[3].x + 0.21 * instanceMatrix[3].z;
    transformed.y += 0.05 * sin(1.2 * uTime + phase) + 0.04 * position.z * sin(0.9 * uTime + phase)
      + 0.05 * position.x * cos(0.7 * uTime + phase);
  `,
  );

export function createMoored(scene: Scene, still: boolean): Moored {
  const material = still ? plainMaterial : rocking();
  const pool = (kind: BoatKind) => {
    const made = new InstancePool(boatShape(kind), material);
    made.mesh.name = 'moored boats';
    scene.add(tag(made.mesh, { noPick: true, dyn: true }));
    return made;
  };
  const pools = { boat: pool('boat'), big_ship: pool('big_ship') };
  const size = new Vector3(SIZE, SIZE, SIZE);
  const up = new Vector3(0, 1, 0);
  const [matrix, place, spin] = [new Matrix4(), new Vector3(), new Quaternion()];
  let shown: readonly Mooring[] = [];
  return {
    boats: () => shown,
    update(city, berths, { x, z }) {
      const { boats } = harbourOf(city, berths);
      if (boats !== shown) {
        shown = boats;
        for (const one of Object.values(pools)) one.begin();
        for (const { kind, x, z, yaw } of boats)
          pools[kind].push(matrix.compose(place.set(x, -0.3, z), spin.setFromAxisAngle(up, yaw), size));
        for (const one of Object.values(pools)) one.end();
      }
      const near = boats.some((boat) => Math.abs(boat.x - x) < FAR && Math.abs(boat.z - z) < FAR);
      for (const one of Object.values(pools)) one.mesh.visible = near && one.count > 0;
    },
    dispose() {
      for (const one of Object.values(pools)) one.dispose();
      if (!still) material.dispose();
    },
  };
}
