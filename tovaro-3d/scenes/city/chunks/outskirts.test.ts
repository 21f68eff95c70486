import { AmbientLight, Color, type Mesh, PerspectiveCamera, Raycaster, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { meadow, testContext } from '../test-context.ts';
import { createOutskirts, sheetsAround } from './outskirts.ts';

test('outside the map goes on what lies at its edge', () => {
  // Land in the north, sea in the south, a river to the west, a street to the north, and a corner that has not arrived.
  const tile = (x: number, y: number) => {
    if (x > 50 && y < 8) return ' ';
    return y > 40 ? 's' : x < 20 && y === 20 ? 'w' : x === 30 ? 'R' : x === 40 ? 'W' : 'g';
  };
  const sheets = sheetsAround(meadow(64, 64, {}, tile), 40);
  const at = (x: number, z: number) =>
    sheets
      .filter(({ x0, z0, x1, z1 }) => x > x0 && x < x1 && z > z0 && z < z1)
      .map(({ ground }) => ground)
      .join('');
  expect([at(30.5, 80), at(-9, 60.5), at(80, 60.5), at(-9, 80), at(80, 80)]).toEqual(['s', 's', 's', 's', 's']);
  expect([at(40.5, -9), at(-9, 25.5), at(80, 20.5), at(-9, -9)]).toEqual(['g', 'g', 'g', 'g']);
  expect([at(-9, 20.5), at(30.5, -9), at(60.5, -9), at(80, -9), at(30.5, 50.5)]).toEqual(['w', 'R', ' ', ' ', '']);
});

test('no bands run to the horizon: each side goes on as wood or as meadow, whichever it has more of', () => {
  const west = (share: number) => {
    const sheets = sheetsAround(
      meadow(64, 64, {}, (_, y) => (y % 8 < share ? 'F' : 'g')),
      40,
    );
    return [...new Set(sheets.filter(({ x1 }) => x1 === 0).map(({ ground }) => ground))];
  };
  expect([3, 5, 8].map(west)).toEqual([['g'], ['F'], ['F']]);
});

test('the land outside is made anew only when the edge has changed; from above a meadow lies under what has not arrived', () => {
  const town = (tile: (x: number, y: number) => string) => meadow(64, 64, {}, tile);
  const ctx = testContext(town(() => ' '));
  const outskirts = createOutskirts(ctx);
  const seen = () => {
    outskirts.update();
    const shown = ctx.scene.children.filter(({ name, visible }) => name === 'outskirts' && visible) as Mesh[];
    return shown.map(({ geometry }) => geometry);
  };
  ctx.data.city = town((x, y) => (x % 63 && y % 63 ? ' ' : 'g'));
  const [before] = seen();
  ctx.data.city = town(() => 'g');
  expect(seen()).toEqual([before]);
  ctx.data.city = town((x) => (x < 3 ? 's' : 'g'));
  expect(seen()[0]).not.toBe(before);

  Object.assign(ctx, { overview: true });
  const middle = new Raycaster(new Vector3(30, 9, 30), new Vector3(0, -1, 0));
  seen();
  ctx.scene.updateMatrixWorld();
  expect(middle.intersectObjects(ctx.scene.children.filter(({ name }) => name === 'outskirts'))).toHaveLength(1);
  outskirts.dispose();
});

test('nothing that lies below shows through the far sea', () => {
  const ctx = testContext(meadow(256, 256, {}, (x, y) => (x + 0.37 * y < 150 ? 's' : 'w')));
  Object.assign(ctx, { overview: true });
  ctx.cam.dist = 150;
  const outskirts = createOutskirts(ctx);
  outskirts.update();
  const water = ctx.scene.children.filter(({ name }) => name === 'outskirts').at(-1)!;
  const scene = new Scene().add(water, new AmbientLight());
  scene.background = new Color(0xff0000);
  const camera = new PerspectiveCamera(40, 1, 1, 400);
  camera.position.set(100, 70, 160);
  camera.lookAt(128, 0, 128);
  const side = 512;
  ctx.renderer.setPixelRatio(1);
  ctx.renderer.setSize(side, side, false);
  ctx.renderer.render(scene, camera);
  const gl = ctx.renderer.getContext();
  const pixels = new Uint8Array(4 * side * side);
  gl.readPixels(0, 0, side, side, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  expect(pixels.filter((value, i) => i % 4 === 0 && value > 200)).toHaveLength(0);
  outskirts.dispose();
});

test('the far sea of a large city takes few triangles, however slanted its shore is', () => {
  const ctx = testContext(meadow(512, 512, {}, (x, y) => (2 * x < y ? 'g' : 's')));
  Object.assign(ctx, { overview: true });
  ctx.cam.dist = 150;
  const outskirts = createOutskirts(ctx);
  outskirts.update();
  const water = ctx.scene.children.filter(({ name }) => name === 'outskirts').at(-1) as Mesh;
  expect(water.geometry.index!.count / 3).toBeLessThan(2000);
  outskirts.dispose();
});
