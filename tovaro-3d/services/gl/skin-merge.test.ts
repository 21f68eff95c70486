import {
  BoxGeometry,
  BufferAttribute,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  Raycaster,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { afterAll, expect, test } from 'vitest';
import { freeSkin, skinMerge, skinMergeByMaterial } from './skin-merge.ts';

const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
renderer.setSize(30, 10, false);
const camera = new OrthographicCamera(-1.5, 1.5, 0.5, -0.5, 0, 10);
camera.position.z = 5;
afterAll(() => renderer.dispose());

/** Which of the three places from left to right are painted. */
function painted(scene: Scene): string {
  renderer.render(scene, camera);
  const gl = renderer.getContext();
  const out = new Uint8Array(4);
  return [5, 15, 25]
    .map((x) => {
      gl.readPixels(x, 5, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, out);
      return out[0]! > 0 ? 'x' : '.';
    })
    .join('');
}

function model(material = new MeshBasicMaterial({ side: DoubleSide })) {
  const scene = new Scene();
  const root = new Group();
  const arm = new Group();
  const left = new Mesh(new BoxGeometry(0.8, 0.8, 0.8), material);
  const middle = new Mesh(new BoxGeometry(0.8, 0.8, 0.8), material);
  left.position.x = -1;
  arm.add(left);
  root.add(arm, middle);
  scene.add(root);
  return { scene, root, arm, left, middle, material };
}

test('merged parts are drawn at once and follow whoever moves or hides them', () => {
  const { scene, root, arm, left, middle } = model();
  middle.scale.setScalar(0);
  const [skin] = skinMergeByMaterial(root);
  expect(painted(scene)).toBe('x..');
  expect(renderer.info.render.calls).toBe(1);
  middle.scale.setScalar(1);
  left.position.x = 1;
  expect(painted(scene)).toBe('.xx');
  arm.visible = false;
  expect(painted(scene)).toBe('.x.');
  arm.visible = true;
  left.visible = false;
  expect(painted(scene)).toBe('.x.');
  left.visible = true;
  root.position.x = -1;
  expect(painted(scene)).toBe('xx.');
  expect(new Raycaster(new Vector3(0, 0, 5), new Vector3(0, 0, -1)).intersectObject(root)).toEqual([]);

  const { textures, geometries } = renderer.info.memory;
  freeSkin(skin!);
  expect(renderer.info.memory).toEqual({ textures: textures - 1, geometries: geometries - 1 });
});

test('parts hidden by `visible` can still be picked', () => {
  const { scene, root, arm, left, middle } = model();
  root.scale.setScalar(0);
  skinMerge(root, [left, middle], 'visible');
  root.scale.setScalar(1);
  expect(painted(scene)).toBe('xx.');
  const ray = new Raycaster(new Vector3(-1, 0, 5), new Vector3(0, 0, -1));
  expect(ray.intersectObject(root).map(({ object }) => object)).toContain(left);
  arm.visible = false;
  expect(painted(scene)).toBe('.x.');
});

test('only parts that look the same merged are merged', () => {
  const wings = model(new MeshBasicMaterial({ transparent: true, opacity: 0.5 }));
  expect(skinMergeByMaterial(wings.root)).toEqual([]);
  expect(skinMergeByMaterial(wings.root, (mesh) => mesh === wings.left, true)).toEqual([]);
  expect(wings.left.layers.mask).toBe(1);
  expect(skinMergeByMaterial(wings.root, null, true)).toHaveLength(1);

  const colored = model(new MeshBasicMaterial({ vertexColors: true }));
  const paint = (mesh: Mesh) =>
    mesh.geometry.setAttribute('color', new BufferAttribute(new Float32Array(24 * 4).fill(1), 4));
  paint(colored.left);
  expect(skinMergeByMaterial(colored.root)).toEqual([]);
  paint(colored.middle);
  expect(skinMergeByMaterial(colored.root)).toHaveLength(1);
  expect(painted(colored.scene)).toBe('xx.');
});
