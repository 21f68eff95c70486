import {
  type BufferGeometry,
  type Fog,
  type LineSegments,
  type Material,
  PerspectiveCamera,
  Scene,
  Vector3,
} from 'three';
import { afterEach, expect, test } from 'vitest';
import { nightAt } from '../../services/clock.ts';
import { page } from '../../services/page.ts';
import { createSky } from './sky.ts';
import { weatherOf } from './weather.ts';

afterEach(() => delete page.__quilHour);

test.each([
  ['Thunderstorm', 'storm'],
  [{ kind: 'light rain' }, 'rain'],
  [{ kind: null, type: 'Overcast' }, 'cloudy'],
  [{ weather: '雷阵雨' }, 'storm'],
  ['sunny', 'clear'],
  [{ kind: {} }, 'clear'],
  [null, 'clear'],
])('%j is %s', (raw, weather) => expect(weatherOf(raw)).toBe(weather));

const land = { width: 256, height: 256, built: 64 };

function watch(quality: 'low' | 'high' = 'high') {
  const scene = new Scene();
  const sky = createSky(scene, quality);
  const camera = new PerspectiveCamera(55, 0.46);
  camera.position.set(0, 9, 12);
  const at = new Vector3();
  const drops = scene.children.find((child) => 'isLineSegments' in child) as LineSegments<BufferGeometry, Material>;
  return {
    scene,
    sky,
    camera,
    fog: scene.fog as Fog,
    falls: () => drops.visible && drops.material.opacity > 0.02,
    run(seconds: number, more: Partial<typeof land> = {}) {
      for (let i = 0; i < Math.max(1, 60 * seconds); i++) sky.update(0, at, camera, 1 / 60, { ...land, ...more });
    },
  };
}

test('the sky follows the clock', () => {
  const { scene, sky, run } = watch();
  page.__quilHour = 19.5;
  run(0);
  expect(sky.night).toBeCloseTo(0.8);
  expect(sky.night).toBe(nightAt(123));
  expect(sky.sun.position.toArray()).toEqual([18, 44, 14]);
  sky.dispose();
  expect(scene.children).toEqual([]);
});

test('fog closes before the ground that is not built, in upright pictures and in wide ones', () => {
  for (const aspect of [0.46, 2.1])
    for (const built of [32, 64]) {
      const { camera, fog, run } = watch();
      camera.aspect = aspect;
      run(0, { built });
      const half = Math.atan(aspect * Math.tan((camera.fov * Math.PI) / 360));
      for (const way of [0, half / 2, half]) {
        // Where one looks past the edge of what is built around the middle.
        const [sin, cos] = [Math.sin(way), Math.cos(way)];
        const edge = 12 * cos + Math.sqrt(built ** 2 - (12 * sin) ** 2);
        expect(fog.far).toBeLessThanOrEqual(edge + 1e-6);
      }
      expect(fog.far).toBeGreaterThan(built);
    }
});

test('the first picture shows the weather as it is; later it comes and goes without a jump', () => {
  page.__quilHour = 12;
  const town = watch();
  town.sky.setWeather('rain');
  town.run(0);
  expect([town.sky.wet, town.falls()]).toEqual([1, true]);

  const { sky, fog, falls, run } = watch();
  run(0);
  const [clear, bright] = [fog.far, sky.sun.intensity];
  let last = bright;
  const changes = (seconds: number) => {
    let most = 0;
    for (let i = 0; i < 60 * seconds; i++) {
      run(0);
      most = Math.max(most, Math.abs(sky.sun.intensity - last));
      last = sky.sun.intensity;
    }
    return most / bright;
  };
  sky.setWeather('storm');
  expect(changes(12)).toBeLessThan(0.01);
  expect([falls(), fog.far < 0.9 * clear]).toEqual([true, true]);
  sky.setWeather('clear');
  expect(changes(4)).toBeLessThan(0.01);
  run(2);
  // No drop from a blue sky, though the ground is still wet.
  expect([falls(), sky.wet > 0.1]).toEqual([false, true]);
});
