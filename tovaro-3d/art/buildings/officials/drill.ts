/** Soldiers who drill in step: one mesh, moved by the troops' own shader. */

import { type BufferGeometry, Matrix4, Mesh } from 'three';
import { wrapSeconds } from '../../../core/frame.ts';
import { Triangles } from '../../../core/triangles.ts';
import { movedBy } from '../../war/skins/motion.ts';
import { troop2Material } from '../../war/skins/troop-material.ts';
import { troop2Geo } from '../../war/troops/troops.ts';

const TEAM = 0xc0302a;
const GAP = 1.1;
const SIZE = 1.15;

/** The clock that all troops of the page share. */
const { uniforms } = movedBy(troop2Material());
export function keepDrilling(seconds: number): void {
  uniforms!.uTime.value = wrapSeconds(seconds);
}

function add(triangles: Triangles, shape: BufferGeometry, place: Matrix4): void {
  const part = shape.getAttribute('aPart');
  let corner = 0;
  // The corners come in their own order; all are in the same phase.
  triangles.add(shape, place, 0xffffff, (out, at) => {
    out[at] = part.getX(corner++);
    out[at + 1] = 0;
  });
}

/** A square of soldiers around the origin who look towards +z, a kind for each rank from the front. */
export function drill(ranks: readonly string[], files: number, low: boolean): Mesh {
  const triangles = new Triangles({ uv: true, extra: { aPart: 1, aPhase: 1 } });
  const place = new Matrix4().makeScale(SIZE, SIZE, SIZE);
  for (const [rank, kind] of ranks.entries())
    for (let file = 0; file < files; file++) {
      place.setPosition((file - (files - 1) / 2) * GAP, 0, ((ranks.length - 1) / 2 - rank) * 1.2);
      add(triangles, troop2Geo(kind, 1, 2, TEAM), place);
    }
  return new Mesh(triangles.geometry(), troop2Material(low));
}
