/** The players' boats at the harbour piers. */

import { Euler, Matrix4, Quaternion, type Scene, Vector3 } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { CityModel } from '../../../model/types.ts';
import { type BoatKind, boatShape } from '../boats.ts';
import type { EnvFrame } from '../city-env.ts';
import { type Berths, harbourOf, type Mooring } from './piers.ts';

/** How large they are drawn. */
export const SIZE = 1.25;
/** How deep their keels lie. */
const KEEL = -0.3;
/** Farther away than this nobody sees them. */
const FAR = 60;
/** Berths change seldom, and comparing them takes a moment. */
const LOOK_EVERY = 60;

interface Moored {
  boats(): readonly Mooring[];
  update(frame: Pick<EnvFrame, 't' | 'city' | 'at' | 'show'>): void;
  dispose(): void;
}

export function createMoored(scene: Scene, still: boolean, berths: () => Berths): Moored {
  const pool = (kind: BoatKind) => {
    const made = new InstancePool(boatShape(kind, true), plainMaterial, { culled: true });
    made.mesh.name = 'moored boats';
    scene.add(tag(made.mesh, { noPick: true, dyn: true }));
    return made;
  };
  const pools = { boat: pool('boat'), big_ship: pool('big_ship') };
  const [matrix, place, spin, turn] = [new Matrix4(), new Vector3(), new Quaternion(), new Euler(0, 0, 0, 'YXZ')];
  const size = new Vector3(SIZE, SIZE, SIZE);
  let seen: CityModel | null = null;
  let ticks = 0;
  let boats: readonly Mooring[] = [];
  return {
    boats: () => boats,
    update({ t, city, at, show }) {
      if (city !== seen || ticks++ % LOOK_EVERY === 0) boats = harbourOf(city, berths()).boats;
      seen = city;
      for (const one of Object.values(pools)) one.begin();
      for (const { kind, x, z, yaw } of show ? boats : []) {
        if (Math.abs(x - at.x) > FAR || Math.abs(z - at.z) > FAR) continue;
        const phase = 0.37 * x + 0.21 * z;
        const rock = still ? 0 : 0.05;
        place.set(x, KEEL + rock * Math.sin(1.2 * t + phase), z);
        turn.set(0.5 * rock * Math.sin(0.9 * t + phase), yaw, rock * Math.cos(0.7 * t + phase));
        pools[kind].push(matrix.compose(place, spin.setFromEuler(turn), size));
      }
      for (const one of Object.values(pools)) one.end();
    },
    dispose() {
      for (const one of Object.values(pools)) one.dispose();
    },
  };
}
