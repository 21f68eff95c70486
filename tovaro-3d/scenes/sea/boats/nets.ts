/** Casting nets: thrown out, left to soak, and hauled in with what swims there. */

import { Object3D } from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { copyMaterial } from '../../../core/material.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { haulShape, netShape } from '../../../layers/pets/sea/catch.ts';
import type { SeaContext } from '../context.ts';
import { onSwell } from '../water/swell.ts';
import type { Afloat } from './afloat.ts';

const THROWN = 0.2;
const HAULED = 0.65;
/** Nets are drawn larger than they are, or nobody would see them. */
const LARGER = 1.5;

interface Nets {
  begin(): void;
  cast(boat: Afloat): void;
  end(): void;
}

export function createNets(ctx: SeaContext): Nets {
  const { stage, opts } = ctx;
  const material = onSwell(ctx, copyMaterial(plainMaterial));
  const pools = [netShape(), haulShape()].map((shape) => new InstancePool(shape, material));
  const [nets, hauls] = pools as [InstancePool, InstancePool];
  stage.scene.add(nets.mesh, hauls.mesh);
  const spot = new Object3D();
  spot.rotation.order = 'ZYX';

  /** At this distance on the boat's side. */
  function put(pool: InstancePool, { at, yaw }: Afloat, away: number, y: number): void {
    spot.position.set(at.x + away * Math.cos(yaw), y, at.z - away * Math.sin(yaw));
    spot.updateMatrix();
    pool.push(spot.matrix);
  }

  function pose(boat: Afloat, k: number): void {
    const near = boat.ship === 'boat' || boat.ship === 'npc_boat' ? 0.6 : 1;
    spot.rotation.set(0, 0, 0);
    if (k < THROWN) {
      const f = k / THROWN;
      spot.rotation.set(0, 3 * f, 1.2 * (1 - f));
      spot.scale.setScalar(LARGER * (0.25 + 0.75 * f));
      put(nets, boat, 1.25 * (near + 1.8 * f), 1.2 * (1 + Math.sin(Math.PI * f) - f));
    } else if (k < HAULED) {
      spot.rotation.y = 0.3;
      spot.scale.setScalar(LARGER);
      put(nets, boat, 1.25 * (near + 1.8), 0.08 + 0.03 * Math.sin(40 * k));
    } else {
      const f = (k - HAULED) / (1 - HAULED);
      const [away, y] = [1.25 * (near + 1.8 - 1.6 * f), 0.05 + 1.4 * f];
      spot.scale.set(LARGER * (1 - 0.6 * f), LARGER, LARGER * (1 - 0.6 * f));
      put(nets, boat, away, y);
      if (f <= 0.15) return;
      spot.scale.setScalar(1.4);
      put(hauls, boat, away, y - 0.1);
    }
  }

  return {
    begin() {
      for (const pool of pools) pool.begin();
    },
    cast(boat) {
      const { net } = boat.wish;
      if (net === undefined) return;
      if (boat.owner === 'me') {
        if (boat.lastNet < 0.12 && net >= 0.12) opts.onSound?.('net', 0.8);
        if (boat.lastNet < THROWN && net >= THROWN) opts.onSound?.('splash', 0.7);
      }
      boat.lastNet = net;
      if (boat.shown) pose(boat, net);
    },
    end() {
      for (const pool of pools) pool.end();
    },
  };
}
