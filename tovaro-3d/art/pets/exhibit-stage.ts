/** For pictures of pets that need a world around them: ground, sky, sun, and a camera that layers can look through. */

import {
  CircleGeometry,
  Color,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
} from 'three';
import type { ExhibitParams } from '../../core/gallery.ts';

export const disc = (radius: number, color: number) =>
  new Mesh(new CircleGeometry(radius, 32).rotateX(-Math.PI / 2), new MeshLambertMaterial({ color }));

/** The camera looks at a place this high over the middle, from this far away. */
export function stageOf({ num, night }: ExhibitParams, height: number, distance: number) {
  const scene = new Scene();
  scene.background = new Color(0xcfe3ea).lerp(new Color(0x0c1430), night);
  const ground = disc(40, 0x9aa86a);
  ground.position.y = -0.01;
  const sun = new DirectionalLight(0xfff0d8, 2.4 - 1.9 * night);
  sun.position.set(2, 4, 3);
  scene.add(ground, sun, new HemisphereLight(0xe8f2ff, 0x8a7a5a, 1.6 - 1.2 * night));
  const camera = new PerspectiveCamera(30, 1, 0.1, 100);
  const [az, el, far] = [(num('az', 30) * Math.PI) / 180, (num('el', 22) * Math.PI) / 180, distance / num('zoom', 1)];
  camera.position.set(Math.sin(az) * Math.cos(el), Math.sin(el), Math.cos(az) * Math.cos(el)).multiplyScalar(far);
  camera.position.y += height;
  camera.lookAt(0, height, 0);
  camera.updateMatrixWorld();
  return { scene, camera };
}
