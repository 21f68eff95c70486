/** What stands around the ships: water and quay, the hills behind them, sky and light. */

import { DirectionalLight, Fog, HemisphereLight, type Vector3 } from 'three';
import { createHorizon } from '../../art/env/horizon.ts';
import { createSkyDome } from '../../art/env/sky-dome.ts';
import { setNightGlow } from '../../art/kit/night-glow.ts';
import { matte } from '../../art/kit/place.ts';
import type { Stage } from '../stage/stage.ts';
import { buildQuay } from './quay.ts';
import { createWater } from './water.ts';

export const SKY = 0xa8cfe0;

/** Sky and hills keep their distance: the result takes them along with the camera. */
export function createScenery({ scene, low }: Stage): (camera: Vector3) => void {
  scene.fog = new Fog(SKY, 30, 90);
  setNightGlow(0.35);
  const sun = new DirectionalLight(0xfff0d8, 2.2);
  sun.position.set(8, 12, 6);
  const rim = new DirectionalLight(0xffd8a0, 0.7);
  rim.position.set(-8, 4, -10);
  const dome = createSkyDome();
  dome.top.set(0x5a9fd0);
  dome.horizon.set(SKY);
  const hills = createHorizon();
  hills.far.set(0x8fb4c4);
  hills.near.set(0x7ea796);
  hills.mist.set(SKY);
  const quay = buildQuay();
  if (low) matte(quay);
  scene.add(new HemisphereLight(0xdcefff, 0x6a5a40, 1.1), sun, rim, dome.mesh, hills.mesh, createWater(low), quay);
  return (camera) => {
    dome.mesh.position.copy(camera);
    hills.follow(camera.x, camera.y, camera.z);
  };
}
