import {
  BoxGeometry,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  type Object3D,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { expect, test } from 'vitest';
import { buildLookRig } from '../../../art/pets/rig.ts';
import { disposeTree } from '../../../core/dispose.ts';
import { PETS } from '../../../layers/pets/attach.ts';
import { addSilhouette } from './silhouette.ts';

test('the own pet shines through a house, and not through its neighbours', () => {
  const renderer = new WebGLRenderer();
  renderer.setSize(64, 64, false);
  const camera = new PerspectiveCamera(20, 1, 0.1, 50);
  camera.position.set(0, 0.6, 8);
  const scene = new Scene().add(new HemisphereLight(0xffffff, 0xffffff, 2));
  const [own, neighbour] = [0, 1].map(() => buildLookRig({ form: 'sprite' }, undefined, 'low'));
  for (const { root } of [own!, neighbour!]) root.traverse((part) => void (part.renderOrder = PETS));
  const house = new Mesh(new BoxGeometry(4, 4, 0.1), new MeshLambertMaterial({ color: 0x884422 }));
  scene.add(own!.root, neighbour!.root, house);

  /** The colour in the middle of the picture, with this one standing before the own pet. */
  const before = (cover: Object3D) => {
    for (const one of [house, neighbour!.root]) one.position.z = one === cover ? 3 : -9;
    renderer.render(scene, camera);
    const pixel = new Uint8Array(4);
    const gl = renderer.getContext();
    gl.readPixels(32, 32, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel.join();
  };
  const [wall, fur] = [before(house), before(neighbour!.root)];
  addSilhouette(own!);
  expect(before(house)).not.toBe(wall);
  expect(before(neighbour!.root)).toBe(fur);
  disposeTree(scene);
  renderer.dispose();
});
