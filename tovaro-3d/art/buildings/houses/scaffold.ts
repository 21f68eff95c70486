/** The building site that stands on a plot while its house is built or raised. */

import { Group, InstancedMesh, Object3D } from 'three';
import { type Pieces, plainMaterial, shapeOf, type Vec3 } from '../../../core/pieces.ts';
import { sharedShape } from '../../../core/shapes.ts';
import { tag } from '../../../model/chunk-site.ts';
import { box, cone, cyl, HOUSE, sph } from '../../kit/prims.ts';
import type { ModelSite } from '../../kit/site.ts';
import { scaffold as bamboo } from '../../props/scaffold.ts';
import type { BuildingSite } from './levels.ts';

/** The depth of the site's middle. */
const MIDDLE = -0.35;
const LYING = Math.PI / 2;

/**
 * The handle's foot lies on the origin, so turning an instance about its place swings the head
 * through an arc.
 */
const hammer = () =>
  sharedShape('hammer', () =>
    shapeOf((p) => {
      cyl(p, [0, 0.18, 0], [0.04, 0.36, 0.04], HOUSE.teakLight);
      box(p, [0, 0.38, 0.06], [0.1, 0.1, 0.18], 0x4a4a4e);
    }),
  );

/** Pets with bamboo hats that hammer, each at a pace of its own: x, z and phase. */
function workers({ pieces, anim }: ModelSite, spots: readonly Vec3[]): void {
  // A spot is not a point in space: its second value is z and its third the phase.
  for (const [x, z] of spots) {
    const body = pieces.frame([x, 0, z], Math.PI);
    sph(body, [0, 0.28, 0], [0.48, 0.42, 0.45], 0xd9b38c);
    cone(body, [0, 0.58, 0], [0.5, 0.18, 0.5], HOUSE.bamboo);
    for (const side of [-0.08, 0.08]) sph(body, [side, 0.32, -0.21], [0.04, 0.04, 0.03], HOUSE.ink);
  }
  const hammers = new InstancedMesh(hammer(), plainMaterial, spots.length);
  const one = new Object3D();
  // The tilt about x must come before the half turn about y. In the default order the same angle
  // would tip the hammer the other way.
  one.rotation.order = 'YXZ';
  const strike = (t: number) => {
    for (const [i, [x, z, phase]] of spots.entries()) {
      // All strike at one rate; the phase just shifts the stroke. A phase of 1.7 starts at k =
      // 0.7, with the hammer fully drawn back.
      const k = (1.8 * t + phase) % 1;
      one.position.set(x - 0.22, 0.32, z);
      // Seven tenths of a stroke draw the hammer back from 0 to -1.2, the rest brings it down to
      // 0.12, faster.
      one.rotation.set(k < 0.7 ? (-1.2 * k) / 0.7 : -1.2 + (1.32 * (k - 0.7)) / 0.3, Math.PI, 0);
      // Setting place and turn leaves the matrix stale, and setMatrixAt copies the matrix.
      one.updateMatrix();
      hammers.setMatrixAt(i, one.matrix);
    }
    hammers.instanceMatrix.needsUpdate = true;
  };
  // Puts the hammers on their spots before the bounding sphere is measured; otherwise culling
  // would go by wrong places.
  strike(0);
  hammers.computeBoundingSphere();
  pieces.attach(tag(new Group().add(hammers), { dyn: true }));
  anim.push(strike);
}

function frame(p: Pieces, w: number, d: number, h: number, wall: number): void {
  box(p, [0, 0.06, MIDDLE], [w, 0.12, d], HOUSE.stoneDark);
  const lines = [MIDDLE - d / 2 + 0.15, MIDDLE + d / 2 - 0.15];
  for (const x of [-w / 2 + 0.15, w / 2 - 0.15])
    for (const z of lines) box(p, [x, 0.35 * h, z], [0.12, 0.7 * h, 0.12], HOUSE.teak);
  for (const z of lines) box(p, [0, 0.7 * h, z], [w - 0.2, 0.1, 0.1], HOUSE.teak);
  // The wall's first courses, at the back, in the colour of the house to come.
  box(p, [0, 0.45, MIDDLE - d / 2 + 0.12], [w - 0.3, 0.7, 0.08], wall);
}

function supplies(p: Pieces): void {
  for (let i = 0; i < 9; i++)
    box(p, [-1.3 + 0.2 * (i % 3), 0.06 + 0.1 * Math.floor(i / 3), 1.45], [0.18, 0.09, 0.36], HOUSE.brick);
  for (let i = 0; i < 4; i++)
    cyl(p, [1, i < 3 ? 0.08 : 0.22, 1.35 + 0.16 * (i % 3)], [0.14, 1.1, 0.14], 0x8a5a32, [0, 0, LYING]);
}

export function scaffold(site: ModelSite, { w, d, h, wall }: BuildingSite): void {
  frame(site.pieces, w, d, h, wall);
  // Wider than the house and 0.25 clear of it in front and behind; the workers stand further out
  // still.
  bamboo(site.pieces, w + 0.5, MIDDLE + d / 2 + 0.25, MIDDLE - d / 2 - 0.25, h + 0.4);
  supplies(site.pieces);
  workers(site, [
    [-0.5, MIDDLE + d / 2 + 0.55, 0],
    [0.9, MIDDLE + d / 2 + 0.5, 1.7],
  ]);
}
