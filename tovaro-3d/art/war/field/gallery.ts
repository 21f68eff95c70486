/**
 * Battlefields: `?model=field&terrain=field,siege,city,pass,sea,island`. `x`, `z`, `dist`, `pitch` and `yaw`
 * (degrees) place the camera.
 */

import { Color, DirectionalLight, Fog, Group, HemisphereLight, PerspectiveCamera, Scene, Vector3 } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { buildField } from './land.ts';

function field({ quality, night, num, word }: ExhibitParams): Exhibit {
  const scene = new Scene();
  const horizon = new Color(0x9ac4e0).lerp(new Color(0x0c1430), night);
  scene.background = horizon;
  scene.fog = new Fog(horizon, 60, 130);
  const sun = new DirectionalLight(0xfff0d8, 2.6 - 2 * night);
  sun.position.set(-20, 40, 30);
  const object = new Group();
  scene.add(new HemisphereLight(0xe8f2ff, 0x8a7a5a, 1.6 - 1.2 * night), sun, object);
  const terrain = word('terrain', 'field');
  const ground = buildField(object, {
    cols: num('cols', 8),
    rows: num('rows', 14),
    siege: !['field', 'sea', 'island'].includes(terrain),
    low: quality === 'low',
    wallX: 10.8,
    terrain,
    capture: { x: 14, z: 0, r: 3 },
    seaBg: word('isles', '')
      .split(' ')
      .filter(Boolean)
      .map((kind, i) => ({ kind, dir: 60 * i, dist: 30, size: 30 })),
  });
  const camera = new PerspectiveCamera(36, 1, 0.5, 300);
  const target = new Vector3(num('x', 0), 0, num('z', 0));
  const [pitch, yaw] = [num('pitch', 28), num('yaw', -60)].map((angle) => (angle * Math.PI) / 180) as [number, number];
  camera.position.setFromSphericalCoords(num('dist', 48), Math.PI / 2 - pitch, yaw).add(target);
  camera.lookAt(target);
  return {
    object,
    stage: { scene, camera },
    update(t) {
      const { waterT } = ground.userData;
      if (waterT) waterT.value = t;
    },
  };
}

export const models: GalleryModels = { field };
