/** Engines for batches: wheels belong to the body, and turn in the shader by the way the engine has come. */

import { type Group, type Material, Matrix4, Mesh } from 'three';
import { Triangles } from '../../../core/triangles.ts';
import { gaitMaterial, PART } from '../../pets/gait.ts';
import { variants } from '../skins/looks.ts';

/** Of all wheels, nearly. */
const WHEEL_R = 0.4;

const rollingMaterial = variants((base: Material) =>
  gaitMaterial(base, { low: true, time: { value: 0 }, wheelR: WHEEL_R }),
);

/** Takes an engine whose wheels are parts. */
export function rolling(engine: Group): Group {
  const triangles = new Triangles({ uv: true, extra: { aRig: 4 } });
  const [body] = engine.children.filter(({ name }) => name === 'body') as [Mesh];
  for (const piece of [...engine.children]) {
    const { x, y, z } = piece.position;
    const wheel = /^w\d$/.test(piece.userData.part);
    if (!wheel && piece !== body) continue;
    const { geometry } = (wheel ? piece.children[0] : piece) as Mesh;
    triangles.add(geometry, new Matrix4().setPosition(x, y, z), 0xffffff, wheel ? [PART.wheel, y, z, x] : [0, 0, 0, 0]);
    engine.remove(piece);
  }
  return engine.add(new Mesh(triangles.geometry(), rollingMaterial(body.material as Material)));
}
