import {
  Bone,
  BoxGeometry,
  BufferAttribute,
  CanvasTexture,
  Color,
  DirectionalLight,
  DoubleSide,
  Fog,
  HemisphereLight,
  InstancedMesh,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
  ShaderMaterial,
  Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { shared } from '../../core/dispose.ts';
import { page } from '../page.ts';
import { createPuffs } from './puffs.ts';
import { lastRenderGapAt } from './render-fixes.ts';
import {
  clearExceptCanvas,
  disposeScene,
  enterScene,
  onRestored,
  peekRenderer,
  revealScene,
  sharedRenderer,
  warmPending,
  warmStep,
} from './renderer.ts';

const containers: HTMLElement[] = [];

/** Contexts are few in a browser, so every test's own is given back. */
afterEach(() => {
  for (const container of containers.splice(0)) {
    peekRenderer(container)?.forceContextLoss();
    container.remove();
  }
});

function stage(): { container: HTMLElement; renderer: WebGLRenderer } {
  const container = document.createElement('div');
  document.body.append(container);
  containers.push(container);
  const renderer = enterScene(container, { label: 'test' })!;
  renderer.setSize(32, 32);
  return { container, renderer };
}

const camera = new PerspectiveCamera(50, 1, 0.1, 100);
camera.position.z = 5;

function pixel(renderer: WebGLRenderer): number[] {
  const gl = renderer.getContext();
  const out = new Uint8Array(4);
  gl.readPixels(16, 16, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, out);
  return [...out];
}

/** A scene with something of everything that holds memory of the GPU. */
function town(): Scene {
  const scene = new Scene();
  scene.background = new CanvasTexture(new OffscreenCanvas(4, 4));
  scene.fog = new Fog(0xffffff, 1, 100);
  const sun = new DirectionalLight();
  sun.castShadow = true;
  scene.add(sun, new HemisphereLight());
  const sign = new MeshLambertMaterial({ map: new CanvasTexture(new OffscreenCanvas(4, 4)), alphaTest: 0.5 });
  const trees = new InstancedMesh(new BoxGeometry(), sign, 3);
  trees.setColorAt(0, new Color());
  const water = new ShaderMaterial({
    vertexShader: 'void main() { gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0); }',
    fragmentShader: 'void main() { gl_FragColor = vec4(0.0, 0.3, 1.0, 1.0); }',
  });
  const feathers = new MeshLambertMaterial({ transparent: true, side: DoubleSide });
  const wings = new BoxGeometry();
  wings.setAttribute('skinIndex', new BufferAttribute(new Uint8Array(4 * 24), 4));
  wings.setAttribute('skinWeight', new BufferAttribute(new Float32Array(4 * 24), 4));
  const bird = new SkinnedMesh(wings, feathers).add(new Bone());
  bird.bind(new Skeleton(bird.children as Bone[]));
  scene.add(trees, bird, new Mesh(new BoxGeometry(), water));
  const puffs = createPuffs(scene, 'low');
  puffs.emit({ x: 0, y: 1, z: 0 }, 4);
  puffs.update(1);
  puffs.update(1.1);
  scene.traverse((object) => {
    if ((object as Mesh).isMesh) object.castShadow = true;
  });
  return scene;
}

test('fifty scenes leave the GPU as the first one did', () => {
  const { container, renderer } = stage();
  const gl = renderer.getContext();
  let buffers = 0;
  const { createBuffer, deleteBuffer } = gl;
  gl.createBuffer = function () {
    buffers++;
    return createBuffer.call(this);
  };
  gl.deleteBuffer = function (buffer) {
    if (buffer) buffers--;
    deleteBuffer.call(this, buffer);
  };
  const counts = () => {
    enterScene(container, { label: 'city' });
    renderer.shadowMap.enabled = true;
    const scene = town();
    for (let frame = 0; frame < 2; frame++) renderer.render(scene, camera);
    disposeScene(scene);
    return { ...renderer.info.memory, programs: renderer.info.programs!.length, buffers };
  };
  counts();
  const first = counts();
  for (let i = 0; i < 50; i++) counts();
  expect(counts()).toEqual(first);
  expect(gl.getError()).toBe(0);
});

test('a warmed scene compiles nothing in its first frame', async () => {
  const { renderer } = stage();
  const scene = town();
  const late = new Mesh(new BoxGeometry(), new MeshLambertMaterial({ transparent: true, side: DoubleSide }));
  await renderer.compileAsync(scene, camera);
  await renderer.compileAsync(late, camera, scene);
  while (!warmStep(renderer, 1)) await new Promise((next) => setTimeout(next, 1));
  expect(warmPending()).toBe(false);
  scene.add(late);
  scene.background = null;
  const before = renderer.info.programs!.length;
  expect(before).toBeGreaterThan(3);
  renderer.render(scene, camera);
  expect(renderer.info.programs!.length).toBe(before);
  disposeScene(scene);
});

test('a compile that throws completes all the same', async () => {
  const { renderer } = stage();
  const broken = new Mesh(new BoxGeometry(), new MeshBasicMaterial());
  broken.material.onBeforeCompile = () => {
    throw new Error('no such shader');
  };
  expect(await renderer.compileAsync(broken, camera)).toBe(broken);
});

test('a lost context comes back with its picture, and tells', async () => {
  const { renderer } = stage();
  const scene = new Scene();
  scene.add(new Mesh(new BoxGeometry(), new MeshBasicMaterial({ color: 0xff0000, toneMapped: false })));
  renderer.render(scene, camera);
  expect(pixel(renderer)).toEqual([255, 0, 0, 255]);
  const told = new Promise((resolve) => onRestored(resolve));
  const lost = new Promise((resolve) => renderer.domElement.addEventListener('webglcontextlost', resolve));
  renderer.forceContextLoss();
  await lost;
  const [before, { visibility }] = [performance.now(), renderer.domElement.style];
  renderer.render(scene, camera);
  expect([lastRenderGapAt >= before, visibility]).toEqual([true, 'hidden']);
  // The browser gives nothing back while the event is still being handled.
  setTimeout(() => renderer.forceContextRestore());
  expect(await told).toBe(renderer);
  expect(renderer.domElement.style.visibility).toBe('');
  renderer.render(scene, camera);
  expect(pixel(renderer)).toEqual([255, 0, 0, 255]);
  expect(renderer.info.programs![0]!.usedTimes).toBe(2);
  disposeScene(scene);
  expect(renderer.info.programs).toHaveLength(1);
  // Nothing of the lost context is deleted in this one.
  expect(renderer.getContext().getError()).toBe(0);
});

test('a view whose references hold their objects lets go of what is disposed', async () => {
  const asked: object[] = [];
  class HeldRef {
    constructor(private readonly object: object) {}
    deref() {
      asked.push(this.object);
      return this.object;
    }
  }
  vi.stubGlobal('WeakRef', HeldRef);
  const { renderer } = stage();
  const scene = new Scene();
  const [gone, kept] = [new BoxGeometry(), new BoxGeometry()];
  for (const geometry of [gone, kept]) scene.add(new Mesh(geometry, new MeshBasicMaterial()));
  renderer.render(scene, camera);
  gone.dispose();
  const back = new Promise((resolve) => onRestored(resolve));
  const lost = new Promise((resolve) => renderer.domElement.addEventListener('webglcontextlost', resolve));
  renderer.forceContextLoss();
  await lost;
  setTimeout(() => renderer.forceContextRestore());
  await back;
  vi.unstubAllGlobals();
  expect([asked.includes(kept), asked.includes(gone)]).toEqual([true, false]);
  disposeScene(scene);
});

test('nobody waits for the programs of a lost context', async () => {
  const { renderer } = stage();
  const { domElement } = renderer;
  const scene = town();
  renderer.forceContextLoss();
  await new Promise((resolve) => domElement.addEventListener('webglcontextlost', resolve));
  setTimeout(() => renderer.forceContextRestore());
  const back = new Promise((resolve) => onRestored(resolve));
  void renderer.compileAsync(scene, camera);
  await back;
  expect(warmPending()).toBe(false);
  await renderer.compileAsync(scene, camera);
  await expect.poll(() => warmStep(renderer, 1)).toBe(true);
  expect(renderer.getContext().getError()).toBe(0);
  disposeScene(scene);
});

test('an element has one renderer, and every scene enters it afresh', () => {
  const { container, renderer } = stage();
  const canvas = renderer.domElement;
  canvas.remove();
  container.append('notice', document.createElement('p'), document.createElement('canvas'));
  expect(sharedRenderer(container)).toBe(renderer);
  clearExceptCanvas(container);
  expect([...container.childNodes].map((node) => node.nodeName)).toEqual(['CANVAS', 'CANVAS']);
  expect(peekRenderer(document.body)).toBeNull();

  enterScene(container, { label: 'temple', hidden: true });
  expect(canvas.style.opacity).toBe('0');
  revealScene(renderer);
  expect(canvas.style.transition).toContain('0.8s');
  enterScene(container, { label: 'temple', hidden: true });
  renderer.toneMappingExposure = 2;
  enterScene(container, { label: 'battle' });
  expect(canvas.style.opacity).toBe('1');
  expect(canvas.getAttribute('aria-label')).toBe('battle');
  expect(renderer.toneMappingExposure).toBe(0.92);
});

test('calls that change nothing keep the picture', () => {
  const { renderer } = stage();
  const scene = new Scene();
  scene.background = new Color(0x00ff00);
  page.__quilGrab = true;
  renderer.render(scene, camera);
  delete page.__quilGrab;
  expect(page.__quilScene).toBe(scene);
  const picture = pixel(renderer);
  renderer.domElement.style.width = '1px';
  renderer.setSize(32, 32);
  renderer.setPixelRatio(renderer.getPixelRatio());
  expect(pixel(renderer)).toEqual(picture);
  expect(renderer.domElement.style.width).toBe('32px');
  renderer.setPixelRatio(2);
  expect(renderer.domElement.width).toBe(64);
  renderer.setPixelRatio(0.35);
  expect(renderer.getPixelRatio()).toBe(0.5);
});

test('the background is noted, a slow picture is not', () => {
  const { renderer } = stage();
  const { now } = performance;
  let away = 0;
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + away);
  const notedAfter = (ms: number) => {
    renderer.render(new Scene(), camera);
    away += ms;
    const before = performance.now();
    renderer.render(new Scene(), camera);
    return lastRenderGapAt >= before;
  };
  expect([notedAfter(900), notedAfter(5000)]).toEqual([false, true]);
  clock.mockRestore();
});

test('page-wide textures outlive their scenes', () => {
  const freed: string[] = [];
  const picture = (name: string) => {
    const texture = new CanvasTexture(new OffscreenCanvas(2, 2));
    texture.addEventListener('dispose', () => freed.push(name));
    return texture;
  };
  const kept = picture('kept');
  kept.userData.quilKeep = true;
  const scene = new Scene();
  scene.background = picture('sky');
  scene.environment = shared(picture('light'));
  scene.add(
    new Mesh(
      new BoxGeometry(),
      [kept, picture('own')].map((map) => new MeshBasicMaterial({ map })),
    ),
  );
  disposeScene(scene);
  expect(freed).toEqual(['own', 'sky']);
});
