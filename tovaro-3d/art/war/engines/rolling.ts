/** Engines for batches: their wheels turn in the shader, by the way the engine has come. */

import type { Group, Material, Mesh } from 'three';
import { gaitMaterial, PART } from '../../pets/gait.ts';
import { variants } from '../skins/looks.ts';
import { constant } from '../skins/troop-models.ts';

/** Of all wheels, nearly. */
const WHEEL_R = 0.4;

const rollingMaterial = variants((base: Material) =>
  gaitMaterial(base, { low: true, time: { value: 0 }, wheelR: WHEEL_R }),
);

/** Takes an engine whose wheels are parts. */
export function rolling(engine: Group): Group {
  for (const piece of engine.children) {
    const { part, fx } = piece.userData;
    const { x, y, z } = piece.position;
    const rig = /^w\d$/.test(part) ? [PART.wheel, y, z, x] : [PART.body, 0, 0, 0];
    piece.traverse((object) => {
      const mesh = object as Mesh;
      if (!mesh.isMesh || fx !== undefined) return;
      constant(mesh.geometry, 'aRig', rig);
      mesh.material = rollingMaterial(mesh.material as Material);
    });
  }
  return engine;
}
