/** The ground of the city: patterns by kind, rain that darkens them, and pools of lamplight after dark. */

import { Color, DoubleSide, type IUniform, type Material, MeshLambertMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import { wrapSeconds } from '../../core/frame.ts';
import { hook, inject } from '../../core/material.ts';
import { groundAtlas } from './ground-atlas.ts';
import { groundNoise } from './ground-noise.ts';
import { GROUND_GLSL, worldPlace } from './ground-shader.ts';
import { CHUNK_TILES, LIGHT_TILES, type LightSheet } from './light-map.ts';

export interface CityGround {
  /** One for all ground, so that it can be drawn at once. */
  readonly material: Material;
  /** Server time in seconds; darkness, wetness and the brightness of lamps, 0 to 1. */
  update(t: number, night: number, wet: number, lamps: number): void;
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
uniform sampler2D uLights;
uniform vec2 uLit;
`;

// At night a river's plain pale blue would shine: it is no brighter than the sea.
const DARK_RIVERS = /* glsl */ `
if ((vKind & 15) == 4) diffuseColor.rgb = min(diffuseColor.rgb, mix(vec3(1.0), vec3(0.05, 0.15, 0.22), uNightG));
`;

// Reddish light comes from fire and flickers; lamps and windows burn steadily. Chunks are in the picture as a whole.
const LAMPLIGHT = /* glsl */ `
vec2 litChunk = (floor(vGround / ${CHUNK_TILES}.0) + 0.5) * ${CHUNK_TILES}.0;
if (uLamps > 0.02 && all(lessThan(abs(litChunk - uLit), vec2(${LIGHT_TILES / 2}.0)))) {
  vec3 lamp = texture(uLights, vGround / ${LIGHT_TILES}.0).rgb;
  float fire = smoothstep(0.15, 0.3, (lamp.r - 2.6 * lamp.b) / max(lamp.r, 0.001));
  float flicker = 0.10 * sin(9.0 * uTime + 1.3 * vGround.x + 1.7 * vGround.y);
  flicker += 0.06 * sin(21.0 * uTime + 2.1 * vGround.x - vGround.y);
  lamp *= (1.0 + fire * flicker) * (1.0 + 0.9 * uWet * puddle);
  // From afar one sees so many lamps that each only shines on what is next to it.
  lamp *= mix(vec3(1.0), lamp, smoothstep(30.0, 60.0, length(vViewPosition)));
  // Water swallows most of it.
  if ((vKind & 15) == 4) lamp *= 0.3;
  totalEmissiveRadiance += (diffuseColor.rgb * vec3(2.9, 2.35, 1.6) + vec3(0.12, 0.06, 0.01)) * lamp * uLamps;
}
`;

// Soaked ground mirrors the sky, the flatter one looks the more, and most of all where water stands.
const SHEEN = /* glsl */ `
if (uWet > 0.02 && (vKind & 15) != 4) {
  float flatness = pow(1.0 - saturate(dot(normal, normalize(vViewPosition))), 2.0);
  float mirror = uWet * mix(0.06, 0.3, puddle) * (0.5 + 2.0 * flatness);
  // Bricks, flags, planks and cobbles; all else drinks the water.
  int ground = vKind & 15;
  if (ground != 1 && ground != 8 && ground != 12 && ground != 13) mirror *= 0.25;
  vec3 sky = vec3(0.5, 0.57, 0.66) * (1.0 - 0.86 * uNightG);
  outgoingLight = mix(outgoingLight, sky, min(mirror, 0.8));
}
`;

/** `lights` is the lamplight on the ground. */
export function createCityGround(low: boolean, lights: LightSheet): CityGround {
  const uniforms: Record<string, IUniform> = {
    uN: { value: groundNoise() },
    // The low tier shows plain colours; painting the atlas for it would be wasted.
    uAtlas: { value: low ? groundNoise() : groundAtlas(false) },
    uLights: { value: lights.texture },
    uLit: { value: lights.centre },
    uTime: { value: 0 },
    uNightG: { value: 0 },
    uLamps: { value: 0 },
    uSkyC: { value: new Color(0x9cc4dc) },
    uWet: { value: 0 },
  };
  const material = shared(new MeshLambertMaterial({ vertexColors: true, side: DoubleSide }));
  hook(material, `quilGround5${low ? 'L' : ''}`, (shader) => {
    Object.assign(shader.uniforms, uniforms);
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', VERTEX);
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      `${worldPlace('vGround')} vKind = int(aKind + 0.5);`,
    );
    const pattern = low
      ? DARK_RIVERS
      : 'diffuseColor.rgb = quilGround(quilSoft(vKind, vGround), vGround, diffuseColor.rgb);\n';
    // Water only darkens: no puddles stand on it.
    const wet = `float puddle = ${low ? '0.3' : 'smoothstep(0.5, 0.62, texture(uN, vGround * 0.09).r)'};
if ((vKind & 15) == 4) puddle = 0.0;
diffuseColor.rgb *= 1.0 - (0.24 + 0.2 * puddle) * uWet;`;
    const head = FRAGMENT + (low ? 'uniform float uTime;' : GROUND_GLSL);
    shader.fragmentShader = inject(shader.fragmentShader, '#include <common>', head);
    shader.fragmentShader = inject(shader.fragmentShader, '#include <color_fragment>', pattern + wet);
    shader.fragmentShader = inject(shader.fragmentShader, '#include <emissivemap_fragment>', LAMPLIGHT);
    shader.fragmentShader = inject(shader.fragmentShader, '#include <opaque_fragment>', SHEEN, 'before');
  });

  return {
    material,
    update(t, night, wet, lamps) {
      uniforms.uTime!.value = wrapSeconds(t, 10_000);
      uniforms.uNightG!.value = night;
      uniforms.uLamps!.value = lamps;
      uniforms.uWet!.value = wet;
    },
    dispose: () => material.dispose(),
  };
}
