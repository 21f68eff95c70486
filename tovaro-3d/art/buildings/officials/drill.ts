/** Soldiers who drill in step: one mesh, moved by the troops' own shader. */

import { BufferGeometry, Group, Matrix4, Mesh, Sphere, Vector3 } from 'three';
import { wrapSeconds } from '../../../core/frame.ts';
import { plainMaterial } from '../../../core/pieces.ts';
import { Triangles } from '../../../core/triangles.ts';
import { tag } from '../../../model/chunk-site.ts';
import type { ModelSite } from '../../kit/site.ts';
import { paintAtlas } from '../../war/atlas.ts';
import { pour } from '../../war/model-kit.ts';
import { movedBy } from '../../war/skins/motion.ts';
import { troopMaterial } from '../../war/skins/troop-material.ts';
import type { SoldierKind } from '../../war/troops/kinds.ts';
import { miniTroop } from '../../war/troops/mini-troops.ts';
import { prepareTroop, troopShape } from '../../war/troops/troops.ts';

const TEAM = 0xc0302a;
const LEVEL = 2;
const SIZE = 1.15;
/** From where soldiers are more than dots. */
const NEAR = 45;

/** Who stands where: a kind for each rank, the first one in front, facing +z. */
interface Square {
  ranks: readonly SoldierKind[];
  files: number;
}

function* places({ ranks, files }: Square): Generator<readonly [kind: SoldierKind, x: number, z: number]> {
  for (const [rank, kind] of ranks.entries())
    for (let file = 0; file < files; file++)
      yield [kind, 1.1 * (file - (files - 1) / 2), 1.2 * ((ranks.length - 1) / 2 - rank)];
}

/** The low tier's soldiers, who stand at attention. */
export function attention({ pieces }: ModelSite, square: Square): void {
  for (const [kind, x, z] of places(square)) pour(miniTroop(kind, LEVEL, TEAM), pieces.frame([x, 0, z], 0, SIZE));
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

/** Paints and shapes the soldiers step by step: together, the first ones of a page take longer than a frame. */
function* muster(mesh: Mesh, square: Square): Generator<void, void> {
  yield* paintAtlas(false);
  const material = troopMaterial();
  yield;
  for (const kind of new Set(square.ranks)) {
    yield* prepareTroop(kind, 1, LEVEL, TEAM);
    yield;
  }
  const triangles = new Triangles({ uv: true, extra: { aPart: 1, aPhase: 1 } });
  const place = new Matrix4().makeScale(SIZE, SIZE, SIZE);
  for (const [kind, x, z] of places(square))
    add(triangles, troopShape(kind, 1, LEVEL, TEAM), place.setPosition(x, 0, z));
  mesh.geometry = triangles.geometry();
  mesh.material = material;
}

/** The soldiers come when somebody first looks that way. */
export function drill({ pieces, anim }: ModelSite, square: Square): void {
  const mesh = new Mesh(new BufferGeometry(), plainMaterial);
  mesh.geometry.boundingSphere = new Sphere(new Vector3(), 4);
  const steps = muster(mesh, square);
  const at = new Vector3();
  let seconds = 0;
  let ready = false;
  mesh.onBeforeRender = (_, __, camera) => {
    if (ready) movedBy(troopMaterial()).uniforms!.uTime.value = wrapSeconds(seconds);
    else if (at.setFromMatrixPosition(mesh.matrixWorld).distanceTo(camera.position) < NEAR)
      ready = steps.next().done === true;
  };
  anim.push((t) => {
    seconds = t;
  });
  pieces.attach(tag(new Group().add(mesh), { dyn: true, noPick: true }));
}
