/** The city's time of day and weather: sky, sun and moon, fog and rain. */

import {
  AmbientLight,
  CircleGeometry,
  Color,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshLambertMaterial,
  type PerspectiveCamera,
  type Scene,
  Vector2,
  type Vector3,
} from 'three';
import { hook, inject } from '../../core/material.ts';
import { approach, clamp, lerp } from '../../core/motion.ts';
import type { Quality } from '../../core/quality.ts';
import { DAY_KEYS, dayKey, dayShare, gameHour } from '../../services/clock.ts';
import { RoundFog } from '../../services/gl/round-fog.ts';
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
  update(ms: number, at: Vector3, camera: PerspectiveCamera, dt: number, land: Land): void;
  dispose(): void;
}

/** The ground under the sky, in tiles. */
interface Land {
  width: number;
  height: number;
  /** How far around the point looked at it is built. */
  built: number;
  /** Nothing of it has come yet: whoever is there stands on the open country. */
  bare?: boolean;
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
  key([0x86b0e4, 0xffd8ac], [0xffc880, 2.3], [0xffe6c8, 0xa88c66, 1.35]),
  key([0x58a0e4, 0xc6e2f2], [0xffe9c4, 3.2], [0xe8f0ff, 0xe4cfa4, 1.25]),
  key([0x58a0e4, 0xcfe6f2], [0xffe9c4, 3.2], [0xe8f0ff, 0xe4cfa4, 1.25]),
  key([0x6a7eae, 0xf2b07a], [0xffb468, 2.5], [0xffd8b0, 0x94725a, 1.45]),
  key([0x34357a, 0xf09a70], [0xe8987c, 1], [0xa894cc, 0x605470, 1.35]),
  midnight,
  midnight,
];

const LAND = new Color(0x7d8f5a);
const CLOUD_GREY = new Color(0x8a9098);
const DAY_AMBIENT = new Color(0xe6eeff);
const NIGHT_AMBIENT = new Color(0x8fa0e0);
/** Light that reaches the shade, too: by day it is soft, yet things stand on the ground. */
const DAY_SHADE = 0.34;
const NIGHT_SHADE = 0.75;
/** Clouds gather and part within seconds, a little sooner than the ground gets wet and dries. */
const GATHERING = 0.4;
const SOAKING = 0.25;
/** No drop falls from a sky with fewer clouds than half of this. */
const RAIN_CLOUD = WEATHER.rain.cloud;
/** A clear day is clear up to this share of the way to where fog closes the view. */
const CLEAR = 0.7;
/** Mist lies around the map, and is closed this many tiles beyond its edge. */
const RIM = 44;
/** The hills stand so far off that the fog closes before them. */
const HILLS = 76;
const STREAKS: Readonly<Record<Quality, number>> = { low: 0, medium: 700, high: 1500 };

export function createSky(scene: Scene, quality: Quality): Sky {
  const low = quality === 'low';
  const dome = createSkyDome();
  const hills = createHorizon();
  const skyline = [dome.mesh, hills.mesh];
  const rain = low ? undefined : createRain(STREAKS[quality]);
  const map = { value: new Vector2() };
  const land = new Mesh(new CircleGeometry(140, 32), rimmed(new MeshLambertMaterial({ color: LAND }), map));
  land.rotation.x = -Math.PI / 2;
  // First of all, so that the picture of the whole city can lie on it.
  land.renderOrder = -2;
  const hemi = new HemisphereLight(0xfff4e0, 0x6a7250, 1.1);
  const ambient = new AmbientLight(0xfff0dc, 0.22);
  const sun = new DirectionalLight(0xffffff, 1.2);
  const fog = new RoundFog(0xcfe2ea, 28, 66);
  const background = new Color(0xcfe2ea);
  scene.fog = fog;
  if (low) scene.background = background;
  else scene.add(...skyline, rain!.lines);
  scene.add(land, hemi, ambient, sun, sun.target);

  let weather: Weather = 'clear';
  let night = 0;
  let lamps = 0;
  let wet = 0;
  let cloud = Number.NaN;
  let fall = 0;
  let built = 0;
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
    update(ms, at, camera, dt, { width, height, built: wanted, bare }) {
      const hour = gameHour(ms);
      const row = dayKey(hour);
      const t = dayShare(hour, row);
      const [a, b] = [SKY_KEYS[row]!, SKY_KEYS[row + 1]!];
      const [from, to] = [DAY_KEYS[row]!, DAY_KEYS[row + 1]!];
      night = lerp(from.night, to.night, t);
      lamps = lerp(from.lamps, to.lamps, t);
      const air = WEATHER[weather];
      if (Number.isNaN(cloud)) {
        // The first picture shows the weather as it is; later it changes before one's eyes.
        wet = air.rainy;
        cloud = air.cloud;
        built = wanted;
      }
      cloud += (air.cloud - cloud) * approach(GATHERING, dt);
      wet += (air.rainy - wet) * approach(SOAKING, dt);
      // The last drops fall as those before them.
      fall = air.fall || fall;
      built += (wanted - built) * approach(2, dt);
      // Clouds dim the day, not the night.
      const dim = 1 - cloud * (1 - night) * 0.6;

      grey.copy(CLOUD_GREY).multiplyScalar(1 - 0.8 * night);
      dome.top.lerpColors(a.top, b.top, t).lerp(grey, cloud);
      grey.copy(CLOUD_GREY).multiplyScalar(1.1 - 0.85 * night);
      dome.horizon.lerpColors(a.hor, b.hor, t).lerp(grey, cloud);
      // The first stars wait for the sun to be gone.
      dome.setStars(night * night * (1 - cloud));

      const distance = camera.position.distanceTo(at);
      // While the horizon glows, what is far away lies in the colours above it; on the low tier it is the glow itself.
      const dusk = low ? 0 : 3.2 * night * night * (1 - night);
      fog.color.lerpColors(dome.horizon, dome.top, lerp(0.16, 0.3, night) + dusk);
      const clear = edgeOf(built, camera, at);
      fog.far = clear * (1 - 0.3 * cloud);
      fog.near = fog.far * CLEAR * (1 - 0.4 * cloud);
      // Who looks down from high above sees no edge, and wants to see the town.
      const above = clamp((distance - 30) / 30, 0, 1);
      fog.far = lerp(fog.far, 3 * distance, above);
      fog.near = lerp(fog.near, 1.3 * distance, above);
      // Without hills whatever is far away has to vanish in the plain sky.
      if (low || !hills.mesh.visible) fog.near *= -1;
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
      hills.mesh.scale.setScalar(Math.max(1, clear / HILLS));
      hills.mist.copy(fog.color);
      hills.far.lerpColors(fog.color, dome.top, 0.4).multiplyScalar(0.9);
      hills.near.copy(fog.color).multiplyScalar(0.86 - 0.2 * night);
      // Below the deepest quarry; wider when the whole city is in view, so that its rim stays in the fog.
      land.position.set(at.x, bare ? 0 : -2.6, at.z);
      map.value.set(width, height);
      // From high above, where no fog lies between, the country around the map fades into mist.
      land.material.color.copy(LAND).lerp(fog.color, clamp((distance - 50) / 120, 0, 0.5));
      land.scale.setScalar(Math.max(1, distance / 30));
      // From high above one would see where the field of rain ends.
      rain?.update(at, (1 - above) * wet * clamp((2 * cloud) / RAIN_CLOUD, 0, 1), fall, dt);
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

/** How far from the camera the first ground may be seen that is not built: fog has to hide how it comes and goes. */
function edgeOf(built: number, { position, aspect, fov }: PerspectiveCamera, at: Vector3): number {
  const back = Math.hypot(position.x - at.x, position.z - at.z);
  // At the side of the picture one looks past the middle of what is built.
  const side = Math.atan(aspect * Math.tan((fov * Math.PI) / 360));
  const past = back * Math.sin(side);
  return back * Math.cos(side) + Math.sqrt(Math.max(0, built * built - past * past));
}

/** The land sinks into mist where the map ends: nothing stands on it there. */
function rimmed(material: MeshLambertMaterial, map: { value: Vector2 }): MeshLambertMaterial {
  return hook(material, 'rim of the map', (shader) => {
    shader.uniforms.uMap = map;
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'varying vec2 vLand;');
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      'vLand = (modelMatrix * vec4(position, 1.0)).xz;',
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <common>',
      'uniform vec2 uMap;\nvarying vec2 vLand;',
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <fog_fragment>',
      `float beyond = length(max(max(-vLand, vLand - uMap), 0.0));
gl_FragColor.rgb = mix(gl_FragColor.rgb, fogColor, smoothstep(0.0, ${RIM.toFixed(1)}, beyond));`,
    );
  });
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
