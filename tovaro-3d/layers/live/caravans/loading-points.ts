/** Where routes begin: a signboard with a flag, and goods that wait for a cart. */

import { Group, Mesh, MeshBasicMaterial } from 'three';
import { flag } from '../../../art/kit/flag.ts';
import { box, cyl, sph } from '../../../art/kit/prims.ts';
import type { ModelSite } from '../../../art/kit/site.ts';
import { disposeTree, shared } from '../../../core/dispose.ts';
import { Pieces } from '../../../core/pieces.ts';
import { box as cube } from '../../../core/shapes.ts';
import type { Route } from './records.ts';

/** Carts that come home pass on this side. */
const ASIDE = 2.5;
const SACK = 0xd8c08a;

const hitMaterial = shared(new MeshBasicMaterial({ visible: false }));

/** The way along the route is +z, and the route itself on +x. */
function loadingPoint({ pieces: p, anim }: ModelSite, kind: string, low: boolean): void {
  cyl(p, [0, 0.8, 0], [0.12, 1.6, 0.12], 0x5a3a22);
  box(p, [0, 1.35, 0], [1.1, 0.5, 0.08], 0xc89a5a);
  box(p, [0, 1.35, -0.05], [1.2, 0.58, 0.04], 0x6a4424);
  flag({ pieces: p.frame([0.45, 1.5, -0.05]), anim, low }, 0, 0, 0.8, 0xd84a2a, { length: 0.42, pole: 0x3a2a1a });
  const crate = kind === 'elephant' ? 0x9a7a52 : 0x8a6a3a;
  box(p, [-0.9, 0.3, 0.4], [0.6, 0.6, 0.6], crate, [0, 0.2, 0]);
  box(p, [-0.3, 0.25, 0.75], [0.5, 0.5, 0.5], crate, [0, -0.3, 0]);
  if (!low) box(p, [-0.8, 0.82, 0.45], [0.45, 0.45, 0.45], 0x7a5a32, [0, 0.6, 0]);
  for (let k = 0; k < (low ? 2 : 4); k++) {
    const row = k >> 1;
    sph(p, [0.6 + 0.45 * (k % 2), 0.2 + 0.3 * row, 0.7 - 0.1 * row], [0.5, 0.42, 0.42], SACK);
  }
}

/** Draws all of them at once. Whoever is tapped tells its route in `userData.route`. */
export function createLoadingPoints(low: boolean) {
  const group = new Group();
  group.name = 'loading points';
  const anim: ModelSite['anim'] = [];
  let drawn = new Group();

  function clear(): void {
    disposeTree(drawn);
    group.clear();
  }

  return {
    group,
    show(routes: readonly Route[]): void {
      clear();
      if (routes.length === 0) return;
      const pieces = new Pieces();
      for (const { id, kind, points } of routes) {
        const [from, to] = [points[0]!, points[1] ?? { x: points[0]!.x, y: points[0]!.y + 1 }];
        const yaw = Math.atan2(to.x - from.x, to.y - from.y);
        const [x, z] = [from.x + 0.5 - ASIDE * Math.cos(yaw), from.y + 0.5 + ASIDE * Math.sin(yaw)];
        const place = pieces.frame([x, 0, z], yaw);
        loadingPoint({ pieces: place, anim }, kind, low);
        const hit = new Mesh(cube(), hitMaterial);
        hit.userData.route = id;
        hit.position.set(-0.1, 1.3, 0.3);
        hit.scale.set(4, 2.8, 3.6);
        place.attach(hit);
      }
      drawn = pieces.build();
      for (const mesh of drawn.children) mesh.castShadow = !low && !mesh.userData.route;
      group.add(drawn);
    },
    /** Flags wave by the server's time in seconds. */
    update(seconds: number): void {
      for (const move of anim) move(seconds);
    },
    dispose: clear,
  };
}
