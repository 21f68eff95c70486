/** The city's time of day and weather: sky, sun and moon, fog and rain. */

import {
  AmbientLight,
  type Camera,
  CircleGeometry,
  Color,
  DirectionalLight,
  Fog,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  type Scene,
  type Vector3,
} from 'three';
import { approach, clamp, lerp } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import { DAY_KEYS, dayKey, dayShare, gameHour } from '../../services/clock.ts';
import { createHorizon } from './horizon.ts';
import { createRain } from './rain.ts';
import { createSkyDome } from './sky-dome.ts';
import { WEATHER, type Weather } from './weather.ts';

export interface Sky {
  /** The sun by day, the moon by night; whoever wants shadows switches them on here. */
  readonly sun: DirectionalLight;
  /** How dark it is, how bright the lamps are and how soaked the ground, each 0 to 1, since the last `update`. */
  readonly night: number;
  readonly lamps: number;
  readonly wet: number;
  setWeather(weather: Weather): void;
  /** Hides the sky and the hills behind one plain colour, to measure what they cost. */
  hideSky(hide: boolean): void;
  /** Server time in ms, the point the camera looks at, seconds since the last frame. */
  update(ms: number, at: Vector3, camera: Camera, dt: number): void;
  dispose(): void;
}

interface SkyKey {
  top: Color;
  hor: Color;
  sun: Color;
  sunI: number;
  hemiSky: Color;
  hemiGround: Color;
  hemiI: number;
}

/** The sky from its top to the horizon; the sun and how bright it is; the light from above, from below, how bright. */
const key = (
  [top, hor]: readonly [number, number],
  [sun, sunI]: readonly [number, number],
  [hemiSky, hemiGround, hemiI]: readonly [number, number, number],
): SkyKey => ({
  top: new Color(top),
  hor: new Color(hor),
  sun: new Color(sun),
  sunI,
  hemiSky: new Color(hemiSky),
  hemiGround: new Color(hemiGround),
  hemiI,
});

const midnight = key([0x060b20, 0x16203e], [0x9db4f0, 0.7], [0x6a7ec0, 0x3a3e66, 1.4]);

/**
 * The colours of the day, row by row at the hours of the clock's `DAY_KEYS`. The filmic tone mapping crushes what
 * is dark: much light comes from all around, so that walls in the shade and roofs at night keep their colours.
 */
const SKY_KEYS: readonly SkyKey[] = [
  midnight,
  key([0x0c1430, 0x46305e], [0x9db4f0, 0.7], [0x6a7ec0, 0x3a3e66, 1.4]),
  key([0x7a9cc8, 0xf2c890], [0xffc880, 2], [0xffe0b8, 0x8a7456, 1.35]),
  key([0x6aa6dc, 0xcfe2ea], [0xfff0d8, 2.5], [0xfff4e0, 0x9a8a6a, 1.1]),
  key([0x6aa6dc, 0xd8e6ea], [0xfff4e4, 2.5], [0xfff4e0, 0x9a8a6a, 1.1]),
  key([0x6a7eae, 0xf2b07a], [0xffb468, 2.5], [0xffd8b0, 0x94725a, 1.45]),
  key([0x1c2250, 0x8a5a70], [0xe0947c, 0.9], [0x9c8ec8, 0x585070, 1.3]),
  midnight,
  midnight,
];

const LAND = new Color(0x7d8f5a);
const CLOUD_GREY = new Color(0x8a9098);
const DAY_AMBIENT = new Color(0xfff0dc);
const NIGHT_AMBIENT = new Color(0x8fa0e0);
/** Light that reaches the shade, too: by day it is soft, yet things stand on the ground. */
const DAY_SHADE = 0.4;
const NIGHT_SHADE = 0.75;
const STREAKS: Readonly<Record<Quality, number>> = { low: 0, medium: 700, high: 1500 };

export function createSky(scene: Scene, quality: Quality): Sky {
  const low = quality === 'low';
  const dome = createSkyDome();
  const hills = createHorizon();
  const skyline = [dome.mesh, hills.mesh];
  const rain = low ? undefined : createRain(STREAKS[quality]);
  const land = new Mesh(new CircleGeometry(140, 32), new MeshLambertMaterial({ color: LAND }));
  land.rotation.x = -Math.PI / 2;
  // First of all, so that the picture of the whole city can lie on it.
  land.renderOrder = -2;
  const hemi = new HemisphereLight(0xfff4e0, 0x6a7250, 1.1);
  const ambient = new AmbientLight(0xfff0dc, 0.22);
  const sun = new DirectionalLight(0xffffff, 1.2);
  const fog = new Fog(0xcfe2ea, 28, 66);
  const background = new Color(0xcfe2ea);
  scene.fog = fog;
  if (low) scene.background = background;
  else scene.add(...skyline, rain!.lines);
  scene.add(land, hemi, ambient, sun, sun.target);

  let weather: Weather = 'clear';
  let night = 0;
  let lamps = 0;
  let wet = 0;
  const grey = new Color();

  return {
    sun,
    get night() {
      return night;
    },
    get lamps() {
      return lamps;
    },
    get wet() {
      return wet;
    },
    setWeather(next) {
      weather = next;
    },
    hideSky(hide) {
      if (low) return;
      for (const part of skyline) part.visible = !hide;
      scene.background = hide ? background : null;
    },
    update(ms, at, camera, dt) {
      const hour = gameHour(ms);
      const row = dayKey(hour);
      const t = dayShare(hour, row);
      const [a, b] = [SKY_KEYS[row]!, SKY_KEYS[row + 1]!];
      const [from, to] = [DAY_KEYS[row]!, DAY_KEYS[row + 1]!];
      night = lerp(from.night, to.night, t);
      lamps = lerp(from.lamps, to.lamps, t);
      const { cloud, rainy, fall } = WEATHER[weather];
      wet += (rainy - wet) * approach(0.25, dt);
      // Clouds dim the day, not the night.
      const dim = 1 - cloud * (1 - night) * 0.6;

      grey.copy(CLOUD_GREY).multiplyScalar(1 - 0.8 * night);
      dome.top.lerpColors(a.top, b.top, t).lerp(grey, cloud);
      grey.copy(CLOUD_GREY).multiplyScalar(1.1 - 0.85 * night);
      dome.horizon.lerpColors(a.hor, b.hor, t).lerp(grey, cloud);
      // The first stars wait for the sun to be gone.
      dome.setStars(night * night * (1 - cloud));

      const distance = camera.position.distanceTo(at);
      fog.color.lerpColors(dome.horizon, dome.top, 0.3);
      fog.near = distance + (low ? 4 : 10) - (low ? 4 : 8) * cloud;
      fog.far = distance + (low ? 22 - 6 * cloud : 52 - 18 * cloud);
      background.copy(fog.color);

      sun.color.lerpColors(a.sun, b.sun, t);
      sun.intensity = lerp(a.sunI, b.sunI, t) * dim;
      ambient.color.lerpColors(DAY_AMBIENT, NIGHT_AMBIENT, night);
      ambient.intensity = lerp(DAY_SHADE, NIGHT_SHADE, clamp(2 * night, 0, 1)) * (0.9 + 0.1 * dim);
      hemi.color.lerpColors(a.hemiSky, b.hemiSky, t);
      hemi.groundColor.lerpColors(a.hemiGround, b.hemiGround, t);
      hemi.intensity = lerp(a.hemiI, b.hemiI, t) * (0.85 + 0.15 * dim);
      placeSun(sun, at, hour, night);

      const { x, y, z } = camera.position;
      dome.mesh.position.copy(camera.position);
      hills.follow(x, y, z);
      hills.mist.copy(fog.color);
      hills.far.lerpColors(fog.color, dome.top, 0.25).multiplyScalar(0.92);
      hills.near.copy(fog.color).multiplyScalar(0.86 - 0.2 * night);
      // Below the deepest quarry; wider when the whole city is in view, so that its rim stays in the fog.
      land.position.set(at.x, -2.6, at.z);
      // From high above, where no fog lies between, the country around the map fades into mist.
      land.material.color.copy(LAND).lerp(fog.color, clamp((distance - 50) / 120, 0, 0.5));
      land.scale.setScalar(Math.max(1, distance / 30));
      rain?.update(at, wet, fall, dt);
    },
    dispose() {
      for (const part of [dome, hills]) part.dispose();
      rain?.dispose();
      land.removeFromParent();
      land.geometry.dispose();
      land.material.dispose();
      for (const light of [hemi, ambient, sun]) {
        light.removeFromParent();
        light.dispose();
      }
      sun.target.removeFromParent();
    },
  };
}

/**
 * The sun goes over from east to west between 6 and 18, in the south, where most fronts and most faces look; in the dark
 * the moon stands where it always stands.
 */
function placeSun(sun: DirectionalLight, at: Vector3, hour: number, night: number): void {
  const angle = clamp((hour - 6) / 12, 0, 1) * Math.PI;
  if (night > 0.6) sun.position.set(at.x + 18, 44, at.z + 14);
  else sun.position.set(at.x + 40 * Math.cos(angle), 36 * Math.max(0.32, Math.sin(angle)) + 6, at.z + 26);
  sun.target.position.copy(at);
  sun.target.updateMatrixWorld();
}
