import {
  InstancedMesh,
  Mesh,
  OrthographicCamera,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { afterAll, expect, test } from 'vitest';
import { disposeTree } from '../../core/dispose.ts';
import { missingAnchors } from '../../core/material.ts';
import type { Quality } from '../../core/quality.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import { type CityEnv, createCityEnv } from './city-env.ts';
import { LIGHT_TILES } from './light-map.ts';
import { sampleCity, sampleGround, sampleSite } from './sample-site.ts';
import { createSky } from './sky.ts';
import { terrainMaterial } from './terrain-material.ts';
import { createVegetation, plantTint } from './vegetation.ts';

const renderer = new WebGLRenderer({ preserveDrawingBuffer: true });
renderer.setSize(64, 64, false);
const failures: string[] = [];
renderer.debug.onShaderError = (gl, _program, vertex, fragment) => {
  failures.push(`${gl.getShaderInfoLog(vertex)}${gl.getShaderInfoLog(fragment)}`);
};
afterAll(() => renderer.dispose());

const look = () => ({ height: 0, colour: 0x8a9a5b });

/** A frame of the given darkness, seen from above `x`. */
function frame(env: CityEnv, { city, tileAt }: ChunkSite, night: number, x = 16): void {
  env.update(0, night, 0);
  const at = new Vector3(x, 0, 16);
  env.tick({ t: 0, dt: 0, night, city, tileAt, at, viewH: 64, fov: 55, show: true, me: null, pets: [] });
}

/** A chunk of grass with one teleport on it, whose light is the only one. */
function meadow(quality: Quality, scene: Scene) {
  const env = createCityEnv({ quality, scene });
  const site = sampleSite(sampleCity(32, [], { teleports: [{ id: 't', x: 24, y: 4 }] }), 0, 0, quality);
  site.group.add(sampleGround(site, env.tiles(site), env.ground.material, look));
  Array.from(env.decorate(site));
  scene.add(site.group);
  return { env, site };
}

test.each(['low', 'medium', 'high'] as const)('%s: a lamp shines on the ground under it', (quality) => {
  const scene = new Scene();
  const { env, site } = meadow(quality, scene);
  // From above, north at the top, one pixel for half a tile.
  const camera = new OrthographicCamera(0, 32, 0, -32, 0, 20);
  camera.position.y = 10;
  camera.rotation.x = -Math.PI / 2;
  const gl = renderer.getContext();
  const pixel = new Uint8Array(4);
  const blueAt = (x: number, z: number) => {
    gl.readPixels(x * 2, 63 - z * 2, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return pixel[2]!;
  };
  frame(env, site, 1);
  renderer.render(scene, camera);
  expect(blueAt(24.5, 4.5)).toBeGreaterThan(40);
  expect([blueAt(24.5, 27.5), blueAt(7.5, 4.5), blueAt(4.5, 24.5)]).toEqual([0, 0, 0]);
  // Land far outside the town has none of its lamps.
  const outside = sampleGround(site, env.tiles(site), env.ground.material, look);
  outside.position.x -= LIGHT_TILES;
  scene.add(outside);
  camera.position.x = -LIGHT_TILES;
  // Nor has it while one looks from half way.
  for (const x of [16, -110]) {
    frame(env, site, 1, x);
    renderer.render(scene, camera);
    expect(blueAt(24.5, 4.5)).toBe(0);
  }
  camera.position.x = 0;
  frame(env, site, 0);
  renderer.render(scene, camera);
  expect(blueAt(24.5, 4.5)).toBe(0);
  env.dispose();
});

test('every shader compiles, with all that was to be put into it', () => {
  const camera = new PerspectiveCamera(55, 1, 0.1, 300);
  camera.position.set(16, 10, 40);
  camera.lookAt(16, 0, 16);
  const at = new Vector3(16, 0, 16);
  for (const quality of ['low', 'medium', 'high'] as const) {
    const scene = new Scene();
    const { env, site } = meadow(quality, scene);
    const sky = createSky(scene, quality);
    const vegetation = createVegetation(quality);
    for (const kind of ['palm', 'broad'] as const) vegetation.plant(site, kind, [{ x: 16, z: 16, s: 1, r: 0 }]);
    site.group.add(site.pieces.build(), vegetation.dapples([{ x: 12, z: 16, s: 1, r: 0 }])!);
    for (const base of ['mixed', 'sand']) {
      const material = terrainMaterial({ base });
      scene.add(new Mesh(new PlaneGeometry(), material), new InstancedMesh(new PlaneGeometry(), material, 1));
    }
    sky.setWeather('storm');
    sky.update(0, at, camera, 1, { width: 32, height: 32, built: 64 });
    env.update(0, 1, sky.wet);
    scene.traverse((object) => {
      object.frustumCulled = false;
    });
    renderer.render(scene, camera);
  }
  expect(missingAnchors).toEqual([]);
  expect(failures).toEqual([]);
});

test('a released chunk gives back all it took', () => {
  const scene = new Scene();
  const camera = new PerspectiveCamera(90, 1, 0.1, 300);
  camera.position.set(16, 30, 16.1);
  camera.lookAt(16, 0, 16);
  const env = createCityEnv({ quality: 'high', scene });
  const city = sampleCity(
    32,
    Array.from({ length: 32 }, () => 'R'.repeat(32)),
  );
  const round = () => {
    const site = sampleSite(city);
    site.group.add(sampleGround(site, env.tiles(site), env.ground.material, look));
    Array.from(env.decorate(site));
    site.group.add(site.pieces.build());
    scene.add(site.group);
    frame(env, site, 1);
    renderer.render(scene, camera);
    const during = { ...renderer.info.memory };
    env.release(site.group);
    disposeTree(site.group);
    renderer.render(scene, camera);
    return [during, { ...renderer.info.memory }];
  };
  const [, first] = round();
  const [during, second] = round();
  expect(second).toEqual(first);
  expect(during!.geometries).toBeGreaterThan(second!.geometries);
  env.dispose();
});

test('plants differ a little, each by its place', () => {
  const tint = plantTint(0, 0);
  expect(tint.map((c) => Number(c.toFixed(4)))).toEqual([0.7104, 0.74, 0.6956]);
  const site = sampleSite(sampleCity(32, []));
  const vegetation = createVegetation('medium');
  vegetation.plant(site, 'bush', []);
  vegetation.plant(site, 'palm', [{ x: 0, z: 0, s: 1, r: 0 }]);
  const [palm, ...more] = site.group.children as InstancedMesh[];
  expect(palm!.instanceColor!.getX(0)).toBeCloseTo(tint[0]);
  expect(more).toEqual([]);
});
