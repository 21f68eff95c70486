import { PerspectiveCamera, Scene, Vector3 } from 'three';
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

test('the sky follows the clock, and the fog the camera and the weather', () => {
  const scene = new Scene();
  const sky = createSky(scene, 'high');
  const camera = new PerspectiveCamera();
  camera.position.set(0, 20, 0);
  const at = new Vector3();
  const fog = () =>
    [scene.fog].map((one) => one as unknown as { near: number; far: number }).map((f) => [f.near, f.far])[0];
  page.__quilHour = 19.5;
  sky.update(0, at, camera, 1 / 60);
  expect(sky.night).toBeCloseTo(0.8);
  expect(sky.night).toBe(nightAt(123));
  expect(sky.sun.position.toArray()).toEqual([18, 44, 14]);
  expect(fog()).toEqual([30, 72]);
  sky.setWeather('rain');
  for (let i = 0; i < 240; i++) sky.update(0, at, camera, 1 / 60);
  expect(sky.wet).toBeCloseTo(0.63, 2);
  expect(fog()).toEqual([expect.closeTo(24.4), expect.closeTo(59.4)]);
  sky.dispose();
  expect(scene.children).toEqual([]);
});
