/** The ground of the city: patterns by kind, rain that darkens them, and pools of lamplight after dark. */

import { Color, DoubleSide, type IUniform, type Material, MeshLambertMaterial, type Texture, Vector4 } from 'three';
import { shared } from '../../core/dispose.ts';
import { wrapSeconds } from '../../core/frame.ts';
import { hook, inject } from '../../core/material.ts';
import { groundAtlas } from './ground-atlas.ts';
import { groundNoise } from './ground-noise.ts';
import { GROUND_GLSL, worldPlace } from './ground-shader.ts';
import { CHUNK_TILES, type LightMap } from './light-map.ts';

export interface CityGround {
  /** For ground that no lamp reaches. */
  readonly material: Material;
  /** The ground's material with a chunk's lamplight on it; the plain one without a light map. */
  forChunk(lights: LightMap | null, x0: number, z0: number): Material;
  /** Frees a material that `forChunk` made; leaves any other alone. */
  release(material: Material): void;
  /** Server time in seconds; darkness and wetness, 0 to 1. */
  update(t: number, night: number, wet: number, lamps?: number): void;
  dispose(): void;
}

const VERTEX = /* glsl */ `
attribute float aKind;
flat varying int vKind;
varying vec2 vGround;
`;

const FRAGMENT = /* glsl */ `
flat varying int vKind;
varying vec2 vGround;
uniform float uNightG;
uniform float uLamps;
uniform float uWet;
uniform vec3 uSkyC;
uniform sampler2D uLM;
uniform vec4 uLMo;
uniform float uLMon;
`;

// Reddish light comes from fire and flickers; lamps and windows burn steadily.
const LAMPLIGHT = /* glsl */ `
if (uLMon > 0.5 && uLamps > 0.02) {
  vec3 lamp = texture(uLM, (vGround - uLMo.xy) * uLMo.z + uLMo.w).rgb;
  float fire = smoothstep(0.15, 0.3, (lamp.r - 2.6 * lamp.b) / max(lamp.r, 0.001));
  float flicker = 0.10 * sin(9.0 * uTime + 1.3 * vGround.x + 1.7 * vGround.y);
  flicker += 0.06 * sin(21.0 * uTime + 2.1 * vGround.x - vGround.y);
  lamp *= 1.0 + fire * flicker;
  // Water swallows most of it.
  if ((vKind & 15) == 4) lamp *= 0.3;
  totalEmissiveRadiance += (diffuseColor.rgb * vec3(2.9, 2.35, 1.6) + vec3(0.12, 0.06, 0.01)) * lamp * uLamps;
}
`;

export function createCityGround(low: boolean): CityGround {
  const uniforms: Record<string, IUniform> = {
    uN: { value: groundNoise() },
    // The low tier shows plain colours; painting the atlas for it would be wasted.
    uAtlas: { value: low ? groundNoise() : groundAtlas(false) },
    uTime: { value: 0 },
    uNightG: { value: 0 },
    uLamps: { value: 0 },
    uSkyC: { value: new Color(0x9cc4dc) },
    uWet: { value: 0 },
  };
  const made = new Set<Material>();

  function make(lights: LightMap | null, x0: number, z0: number): Material {
    const own: Record<string, IUniform> = {
      uLM: { value: lights },
      uLMo: { value: lights ? placeOf(lights, x0, z0) : new Vector4() },
      uLMon: { value: lights ? 1 : 0 },
    };
    const material = new MeshLambertMaterial({ vertexColors: true, side: DoubleSide });
    hook(material, `quilGround3${low ? 'L' : ''}`, (shader) => {
      Object.assign(shader.uniforms, uniforms, own);
      shader.vertexShader = inject(shader.vertexShader, '#include <common>', VERTEX);
      shader.vertexShader = inject(
        shader.vertexShader,
        '#include <begin_vertex>',
        `${worldPlace('vGround')} vKind = int(aKind + 0.5);`,
      );
      const pattern = low
        ? ''
        : 'diffuseColor.rgb = quilGround(quilSoft(vKind, vGround), vGround, diffuseColor.rgb);\n';
      const wet = 'diffuseColor.rgb *= 1.0 - 0.28 * uWet;';
      const head = FRAGMENT + (low ? 'uniform float uTime;' : GROUND_GLSL);
      shader.fragmentShader = inject(shader.fragmentShader, '#include <common>', head);
      shader.fragmentShader = inject(shader.fragmentShader, '#include <color_fragment>', pattern + wet);
      shader.fragmentShader = inject(shader.fragmentShader, '#include <emissivemap_fragment>', LAMPLIGHT);
    });
    made.add(material);
    return material;
  }

  const material = shared(make(null, 0, 0));
  return {
    material,
    forChunk: (lights, x0, z0) => (lights ? make(lights, x0, z0) : material),
    release(one) {
      if (one !== material && made.delete(one)) one.dispose();
    },
    update(t, night, wet, lamps = night) {
      uniforms.uTime!.value = wrapSeconds(t, 10_000);
      uniforms.uNightG!.value = night;
      uniforms.uLamps!.value = lamps;
      uniforms.uWet!.value = wet;
    },
    dispose() {
      for (const one of made) one.dispose();
      made.clear();
    },
  };
}

/**
 * The chunk's corner, and how its tiles become texture coordinates: the outermost pixels' centres lie on the
 * chunk's edges, where the neighbour's map holds the same light.
 */
function placeOf(lights: Texture, x0: number, z0: number): Vector4 {
  const { width } = lights.image as { width: number };
  return new Vector4(x0, z0, (width - 1) / width / CHUNK_TILES, 0.5 / width);
}
