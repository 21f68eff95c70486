/*
 * Builds small walls from rows of letters and checks them in two ways: by the bounds and normals
 * of their geometry, and by the pixels a real WebGL renderer draws. The renderer and one kit are
 * shared by the tests, as are the openings, which are global. Each test that draws therefore
 * disposes of its scene, and the one that sets openings clears them again. The last test depends
 * on this, because it counts what is left in the renderer.
 */
import { type Mesh, OrthographicCamera, PerspectiveCamera, Scene, Vector3, WebGLRenderer } from 'three';
import { afterAll, expect, test } from 'vitest';
import { disposeTree } from '../../../core/dispose.ts';
import { missingAnchors } from '../../../core/material.ts';
import { isOpenAt, openAt, setOpenings } from '../../kit/opening.ts';
import { createCityWallKit } from './kit.ts';
import { Masonry } from './masonry.ts';
import { buildWalls, sampleWalls } from './sample.ts';

const SIDE = 64;
/**
 * Alpha keeps empty pixels apart from black ones, and without antialiasing the share of covered
 * pixels comes out exact.
 */
const renderer = new WebGLRenderer({ alpha: true, preserveDrawingBuffer: true, antialias: false });
renderer.setSize(SIDE, SIDE, false);
afterAll(() => renderer.dispose());

const kit = createCityWallKit('high', { tile: {}, roof: 0xa8432f });

/**
 * The extent along x, rounded to hundredths so that it can be compared with plain numbers. The
 * geometry must already have its bounding box.
 */
const extent = (mesh: Mesh) => {
  const { min, max } = mesh.geometry.boundingBox!;
  return [min.x, max.x].map((v) => Math.round(v * 100) / 100);
};

test('every face looks outwards, however the frame is turned and the bounds are given', () => {
  // A point inside all three shapes, so a normal that points away from it looks outwards.
  const at = new Vector3(5, 0.5, 7);
  const [a, b, c, normal] = [0, 0, 0, 0].map(() => new Vector3()) as [Vector3, Vector3, Vector3, Vector3];
  for (const axis of ['x', 'z'] as const)
    for (const outside of [1, -1] as const)
      for (const side of [1, -1]) {
        const walls = new Masonry(false).frame(at.x, at.z, axis, outside);
        // With side -1 the bounds are given the wrong way round, from 1 to -1.
        walls.box([-side, side], [0, 1], [-1, 1], 0xffffff, 0);
        walls.spike([0, 0], 1, [0, 2], 0xffffff);
        walls.gable([1, 1], [0, 2], 0xffffff, 0xffffff, 0xffffff);
        const { position, normal: normals } = walls.triangles.geometry().attributes;
        const index = walls.triangles.geometry().index!;
        for (let i = 0; i < index.count; i += 3) {
          for (const [k, corner] of [a, b, c].entries()) corner.fromBufferAttribute(position!, index.getX(i + k));
          normal.fromBufferAttribute(normals!, index.getX(i));
          expect(normal.dot(a.clone().sub(at))).toBeGreaterThan(0);
          // The corners must also run counter-clockwise as seen from outside, or the face would be
          // culled although its normal is right.
          expect(b.clone().sub(a).cross(c.clone().sub(a)).dot(normal)).toBeGreaterThan(0);
        }
      }
});

test('a gatehouse over a chunk border is built once, and the neighbour leaves room for its piers', () => {
  const rows = ['g'.repeat(64), `${'W'.repeat(30)}GGG${'W'.repeat(31)}`, 'g'.repeat(64)];
  // The opening covers tiles 31 to 33 and the border lies at 32, so both chunks contain a part of
  // it.
  const sample = sampleWalls(rows, [{ id: 'gate', x: 31, y: 1 }]);
  const west = buildWalls(kit, sample, 0, 0, 32, 3) as Mesh[];
  const east = buildWalls(kit, sample, 32, 0, 64, 3) as Mesh[];
  // The horns of the roof reach a little beyond the piers.
  expect(extent(west[0]!)).toEqual([-0.15, 35.11]);
  expect(extent(east[0]!)).toEqual([35, 64.15]);
  // The eastern chunk has arrived late: the opening looks as wide as its half, until the chunk is built again.
  const early = sampleWalls(
    [...rows].map((row) => row.slice(0, 32) + ' '.repeat(32)),
    [{ id: 'gate', x: 31, y: 1 }],
  );
  expect(extent(buildWalls(kit, early, 0, 0, 32, 3)[0] as Mesh)[1]).toBeLessThan(35);
  // This strip holds only grass: no meshes, and null for the low version.
  expect(buildWalls(kit, sample, 0, 2, 32, 3)).toEqual([]);
  expect(kit.buildLite(sample.city, sample.tileAt, 0, 2, 32, 3)).toBeNull();
});

test('taps find the tile: the blocks to pick stay on it', () => {
  const sample = sampleWalls(['ggg', 'gWg', 'ggg']);
  const [visible, blocks] = buildWalls(kit, sample) as Mesh[];
  // The wall that is seen overhangs its tile by 0.15 on both sides. The blocks do not, or a tap
  // near the edge would find the wrong tile.
  expect(extent(visible!)).toEqual([0.85, 2.15]);
  expect(extent(blocks!)).toEqual([1, 2]);
  expect([visible!.userData.citywall, blocks!.userData.noPick]).toEqual([true, undefined]);
});

function drawn(camera: PerspectiveCamera | OrthographicCamera, scene: Scene): Uint8Array {
  renderer.render(scene, camera);
  const pixels = new Uint8Array(SIDE * SIDE * 4);
  const gl = renderer.getContext();
  gl.readPixels(0, 0, SIDE, SIDE, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return pixels;
}

test('a wall that hides a pet turns into a veil', () => {
  const scene = new Scene();
  const sample = sampleWalls(['g'.repeat(9), 'W'.repeat(9)]);
  scene.add(...buildWalls(kit, sample));
  const camera = new OrthographicCamera(-1, 1, 1, -1, 0.1, 20);
  // The view is 2 by 2 around this point, from x 3.5 to 5.5 and from y 0.4 to 2.4, so an opaque
  // wall fills it completely.
  camera.position.set(4.5, 1.4, 10);
  /** How much of the wall shows: it is black without light, and there is nothing behind it. */
  const shown = () => drawn(camera, scene).filter((value, i) => i % 4 === 3 && value > 0).length / SIDE ** 2;
  const ground = { x0: 2, z0: 1, x1: 7, z1: 2 };
  expect(shown()).toBe(1);
  const seen = new Vector3(30, 1, 0);
  setOpenings([{ ...ground, open: 1 }], seen);
  // Of every 16 pixels 3 stay, 768 of the 4096.
  expect(shown()).toBe(3 / 16);
  // The foot of the wall stays solid even where the opening is full.
  expect([1.4, 0.05].map((y) => isOpenAt(new Vector3(4.5, y, 1)))).toEqual([true, false]);
  // Nor do torches and flags hang in the air, or archers stand there.
  expect([openAt(4.5, 2, 1.5), openAt(20, 2, 1.5)]).toEqual([1, 0]);
  // The same opening moved out of view: the wall must close again.
  setOpenings([{ ...ground, x0: 20, x1: 25, open: 1 }], seen);
  expect(shown()).toBe(1);
  // Openings outlive the scene, so they are cleared for the tests that follow.
  setOpenings([], seen);
  disposeTree(scene);
  expect(missingAnchors).toEqual([]);
});

test('torches burn brighter at night, but never white, and move', () => {
  const scene = new Scene();
  scene.add(...buildWalls(kit, sampleWalls(['g'.repeat(11), 'WWWWWGWWWWW'], [{ id: 'gate', x: 5, y: 1 }])));
  const camera = new PerspectiveCamera(10, 1, 0.1, 30);
  camera.position.set(6.5, 2, 6);
  // Aims at the torch to the right of the gate: the middle of the way is 5.5, and the torch hangs
  // 1 beside it.
  camera.lookAt(6.5, 2, 2.5);
  const light = (seconds: number, night: number) => {
    kit.update(seconds, night);
    const pixels = drawn(camera, scene);
    // Adds up one colour over the whole picture. The scene has no lamps, so what shines is the
    // flames.
    const sum = (channel: number) => pixels.reduce((all, value, i) => all + (i % 4 === channel ? value : 0), 0);
    return { red: sum(0), green: sum(1), blue: sum(2) };
  };
  const day = light(1, 0);
  // The same second as by day, so that only the darkness can make the difference.
  const night = light(1, 1);
  expect(day.red).toBeGreaterThan(0);
  expect(night.green).toBeGreaterThan(1.05 * day.green);
  expect(night.blue).toBeLessThan(0.5 * night.red);
  // By day again but a tenth of a second later: now only movement can change the picture.
  expect(light(1.1, 0)).not.toEqual(day);
  disposeTree(scene);
});

test('building a chunk again and again leaves nothing on the GPU', () => {
  const sample = sampleWalls(['g'.repeat(11), 'WWWWWGWWWWW'], [{ id: 'gate', x: 5, y: 1 }]);
  const camera = new PerspectiveCamera(60, 1, 0.1, 60);
  camera.position.set(5, 3, 15);
  const counts = [0, 1, 2].map(() => {
    const scene = new Scene();
    // Each round has its own kit, so that disposing of the kit is tested as well.
    const next = createCityWallKit('high', { tile: {}, roof: 0xa8432f });
    scene.add(...buildWalls(next, sample));
    renderer.render(scene, camera);
    disposeTree(scene);
    next.dispose();
    // The renderer keeps changing its one memory object, so the numbers are copied; otherwise all
    // three rounds would show the last state.
    return { ...renderer.info.memory, programs: renderer.info.programs!.length };
  });
  // The third round must leave no more than the first, which catches anything that grows with each
  // build.
  expect(counts[2]).toEqual(counts[0]);
  expect(counts[0]!.geometries).toBe(0);
});
