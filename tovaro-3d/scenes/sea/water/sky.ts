/** Light, haze and the sky's colours by the hour. */

import { Color, DirectionalLight, Fog, HemisphereLight } from 'three';
import { createSkyDome } from '../../../art/env/sky-dome.ts';
import { set } from '../../../core/set.ts';
import type { SeaContext } from '../context.ts';

interface Sky {
  /** After the camera has been placed. */
  update(): void;
}

const DAY = new Color(0xbfe0ee);
const DUSK = new Color(0xe8b58a);
const NIGHT = new Color(0x0d1828);
const ZENITH = new Color(0x6fb0d8);
const DAYLIGHT = new Color(0xfff4e0);
/** As blue as over the town: a night that is only dark turns grass brown and wood black. */
const MOONLIGHT = new Color(0x84a0d0);

export function createSky(ctx: SeaContext): Sky {
  const { stage, uniforms } = ctx;
  const { scene, camera } = stage;
  const sun = new DirectionalLight(0xffffff, 1.3);
  sun.position.set(-40, 80, 30);
  const hemi = new HemisphereLight(DAYLIGHT, 0x3a5a6a, 1.2);
  const dome = createSkyDome();
  scene.add(hemi, sun, dome.mesh);
  // Far water, the haze over everything and the horizon are one colour, or a seam would show.
  const sky = dome.horizon.copy(DAY);
  scene.background = sky;
  scene.fog = new Fog(sky, 80, 260);
  uniforms.uSky.value = sky;
  return {
    update() {
      const { night } = ctx;
      // Strongest half-way between day and night. The other way round the darkness would turn it grey.
      const dusk = 1.3 * Math.max(0, 0.5 - Math.abs(night - 0.5));
      sky.copy(DAY).lerp(NIGHT, night).lerp(DUSK, dusk);
      dome.top
        .copy(ZENITH)
        .lerp(NIGHT, night)
        .multiplyScalar(1 - 0.35 * night);
      dome.setStars(Math.max(0, 2 * night - 1));
      dome.mesh.position.copy(camera.position);
      hemi.intensity = 1.2 + 0.5 * night;
      hemi.color.lerpColors(DAYLIGHT, MOONLIGHT, night);
      sun.intensity = 1.3 - 0.6 * night;
      sun.color.set(0xffffff).lerp(MOONLIGHT, night).lerp(DUSK, dusk);
      const { x, y } = uniforms.uHaze.value;
      const fog = scene.fog as Fog;
      fog.color.copy(sky);
      set(fog, { near: x, far: y });
    },
  };
}
