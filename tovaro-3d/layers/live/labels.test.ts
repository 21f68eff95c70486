import { Color, Matrix4, OrthographicCamera, PerspectiveCamera, Scene, Sprite, WebGLRenderer } from 'three';
import { afterAll, expect, test } from 'vitest';
import { createLabels, type LabelKind, sizeSign } from './labels.ts';

const renderer = new WebGLRenderer();
renderer.setSize(64, 64);
afterAll(() => renderer.forceContextLoss());

/** One unit of the world is eight pixels. */
const camera = new OrthographicCamera(-4, 4, 4, -4, 0.1, 100);
camera.position.z = 10;
camera.updateMatrixWorld();

let painted = 0;
const kind = (name: string, more = {}): LabelKind<{ ink: string }> => ({
  name,
  width: 128,
  height: 64,
  size: 1,
  order: 1,
  near: 0,
  ...more,
  paint(g, { ink }, width, height) {
    painted++;
    g.fillStyle = ink;
    g.fillRect(0, 0, width, height);
  },
});
const plain = kind('plain');

test('labels are painted when their words change, and drawn with one call', () => {
  const labels = createLabels();
  const scene = new Scene().add(labels.mesh);
  scene.background = new Color(0);
  const draw = (show: () => void) => {
    labels.begin();
    show();
    labels.end(camera);
    renderer.render(scene, camera);
    const pixels = new Uint8Array(64 * 64 * 4);
    const gl = renderer.getContext();
    gl.readPixels(0, 0, 64, 64, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return (x: number, y: number) => {
      const at = 4 * (Math.round(8 * (y + 4)) * 64 + Math.round(8 * (x + 4)));
      return [...pixels.subarray(at, at + 3)].map((value) => Math.round(value / 51)).join('');
    };
  };

  // A label stands on its place, or has it in its middle; later ones and those of a higher order lie on top.
  const above = kind('above', { order: 2, centred: true });
  const two = draw(() => {
    labels.show(above, { ink: '#0f0' }, 1, 1, 0);
    labels.show(plain, { ink: '#f00' }, 0, 0, 0);
  });
  expect([two(-0.5, 0.2), two(-0.5, -0.2), two(0.5, 0.8), two(1.5, 1.3)]).toEqual(['500', '000', '050', '050']);
  expect([painted, renderer.info.render.calls]).toEqual([2, 1]);

  const again = draw(() => labels.show(plain, { ink: '#f00' }, 0, 0, 0, { scale: 2, opacity: 0.5 }));
  expect([again(0, 1.5), again(1.5, 0.5), painted]).toEqual(['200', '200', 2]);

  // Far more of them than the texture had room for at first; none loses its picture to another.
  const inks = Array.from({ length: 70 }, (_, i) => `rgb(${i},${i},255)`);
  const show = (list: readonly string[]) => () => {
    for (const [i, ink] of list.entries()) labels.show(plain, { ink }, i === 0 ? 0 : 99, 0, 0);
  };
  expect(draw(show(inks))(0, 0.5)).toBe('005');
  expect(painted).toBe(72);
  draw(show(inks));
  expect(painted).toBe(72);
  expect(draw(show(['#ff0', ...inks]))(0, 0.5)).toBe('550');

  expect(draw(() => {})(0, 0.5)).toBe('000');
  labels.dispose();
  expect(renderer.info.memory).toMatchObject({ geometries: 0, textures: 0 });
});

test('a countdown that has to wait for its picture shows the last one', () => {
  const labels = createLabels(1);
  const clock = kind('clock', { ticking: ['ink'] });
  const shown = (...inks: string[]) => {
    labels.begin();
    for (const [i, ink] of inks.entries()) labels.show({ ...clock, name: `clock ${i}` }, { ink }, 0, 0, 0);
    labels.end(camera);
    return labels.mesh.count;
  };
  expect([shown('red', 'red'), shown('red', 'red'), shown('blue', 'blue')]).toEqual([1, 2, 2]);
  labels.dispose();
});

test('whoever joins a full picture takes nobody else out of it', () => {
  const labels = createLabels(1);
  const shown = (count: number) => {
    labels.begin();
    // The last to come is the first to ask.
    for (let i = count; i > 0; i--) labels.show(plain, { ink: `rgb(0,0,${i})` }, 0, 0, 0);
    labels.end(camera);
    return labels.mesh.count;
  };
  const counts = Array.from({ length: 100 }, (_, i) => shown(i + 1));
  expect(counts).toEqual(counts.map((_, i) => i + 1));
  labels.dispose();
});

test('the edge of the picture cuts no label: each stays whole, and goes with its place', () => {
  const labels = createLabels();
  const matrix = new Matrix4();
  const seen = (label: LabelKind<{ ink: string }>, x: number, y: number) => {
    labels.begin();
    labels.show(label, { ink: '#fff' }, x, y, 0);
    labels.end(camera);
    if (labels.mesh.count === 0) return null;
    labels.mesh.getMatrixAt(0, matrix);
    const { elements: e } = matrix;
    // The share of its height that hangs below its place lies in the third column.
    return [e[12]!, e[13]! - e[10]! * e[5]!].map((one) => Math.round(10 * one) / 10);
  };
  // It is two wide and one high, and the picture ends at four.
  const name = kind('name', { stacks: true });
  expect([1, 3.5, -3.9, 5].map((x) => seen(name, x, 0))).toEqual([[1, 0], [2.9, 0], [-2.9, 0], null]);
  expect([1, 3.5, -3.95, 5].map((y) => seen(name, 0, y))).toEqual([[0, 1], [0, 2.9], [0, -3.9], null]);
  const port = kind('port', { stacks: true, stays: 0.3 });
  expect([5, 6].map((x) => seen(port, x, 0))).toEqual([[2.9, 0], null]);
  labels.dispose();
});

test('a label is found wherever it shows', () => {
  const labels = createLabels();
  labels.begin();
  const words = { ink: '#fff' };
  const [here, lifted] = [{ here: true }, { lifted: true }];
  const first = kind('name', { stacks: true, first: true, centred: true, depthTest: true });
  labels.show(first, words, 0, 0, 0, { of: here });
  // It has made room, and hangs over its place.
  labels.show(kind('other', { stacks: true, centred: true }), words, 0, 0.2, 0, { of: lifted });
  // What stands for nothing is not in the way.
  labels.show(kind('board', { centred: true, order: 9 }), words, 0, 0, 0);
  labels.end(camera);
  const at = (x: number, y: number) => labels.at(camera, x / 4, y / 4);
  expect([at(0.9, 0.4), at(-0.9, -0.4), at(0, 1)]).toEqual([here, here, lifted]);
  // Something stands in front of the one that can be hidden.
  expect([labels.at(camera, 0, 0, 1), labels.at(camera, 0, 0.25, 1)]).toEqual([undefined, lifted]);
  expect([at(1.1, 0), at(0, -0.6), at(0, 2)]).toEqual([undefined, undefined, undefined]);
  // One that strayed and went is not there for a tap either.
  labels.begin();
  const strays = kind('first', { stacks: true, first: true, yields: true, centred: true });
  for (let i = 0; i < 5; i++) labels.show(strays, words, 0, 0.01 * i, 0, { of: { i } });
  labels.end(camera);
  expect(labels.mesh.count).toBeLessThan(4);
  expect([at(0, 1), at(0, 3.5)]).toEqual([{ i: 1 }, undefined]);
  labels.dispose();
});

test('where many stand, the first has its place and those that would stray far are left out', () => {
  const labels = createLabels();
  const matrix = new Matrix4();
  const other = kind('other', { stacks: true, yields: true });
  const own = kind('own', { stacks: true, first: true, order: 1 });
  labels.begin();
  for (let i = 0; i < 5; i++) labels.show(other, { ink: '#fff' }, 0, -0.1 * i, 0);
  labels.show(own, { ink: '#000' }, 0, 0, 0);
  labels.end(camera);
  const lifts = Array.from({ length: labels.mesh.count }, (_, i) => {
    labels.mesh.getMatrixAt(i, matrix);
    return -matrix.elements[10]!;
  });
  expect(lifts.at(-1)).toBeCloseTo(0);
  expect(lifts.length).toBeGreaterThan(1);
  expect(lifts.length).toBeLessThan(5);
  expect(Math.max(...lifts)).toBeLessThan(2.6);
  labels.dispose();
});

test('letters are read from afar on a phone that lies, and no label fills the picture', () => {
  const high = 390;
  const eye = new PerspectiveCamera(45, 844 / high);
  const labels = createLabels();
  const written = kind('written', { letters: 26, near: 12, size: 0.5 });
  const sign = new Sprite();
  const matrix = new Matrix4();
  /** How many pixels high a label and a sprite are. */
  const seen = (distance: number) => {
    sign.position.z = -distance;
    sizeSign(sign, [2, 0.5], 26 / 64, eye, high);
    labels.begin();
    labels.show(written, { ink: '#fff' }, 0, 0, -distance);
    labels.end(eye, high);
    labels.mesh.getMatrixAt(0, matrix);
    const pixels = (high * eye.projectionMatrix.elements[5]!) / 2 / distance;
    return [matrix.elements[5]! * pixels, sign.scale.y * pixels];
  };
  for (const distance of [12, 25, 50]) for (const size of seen(distance)) expect((size * 26) / 64).toBeGreaterThan(9.9);
  for (const size of seen(0.5)) expect(size).toBeLessThan(30);
  labels.dispose();
});
