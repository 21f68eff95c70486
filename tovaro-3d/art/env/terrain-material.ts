/** One kind of painted ground, or grass in dirt, for large terrains; waits for battlefields and country rooms. */

import { Color, type IUniform, MeshLambertMaterial } from 'three';
import { hook, inject } from '../../core/material.ts';
import { lookup } from '../../core/outside.ts';
import { groundAtlas } from './ground-atlas.ts';
import { GK } from './ground-kinds.ts';
import { groundNoise } from './ground-noise.ts';
import { GROUND_GLSL, worldPlace } from './ground-shader.ts';

export interface TerrainOptions {
  /** "grass", "sand", "rock", "mud", "flag", "cobble", "dirt" or "mixed". */
  base?: string;
  color?: number;
  /** Magnifies the pattern. */
  scale?: number;
  low?: boolean;
}

const { grass, sand, rock, mud, flag, cobble, dirt } = GK;
const BASES: Readonly<Record<string, number>> = { grass, sand, rock, mud, flag, cobble, dirt };

/** A material of the caller's own; the pictures behind it stay when it is freed. */
export function terrainMaterial(options: TerrainOptions = {}): MeshLambertMaterial {
  const { base = 'mixed', color = 0xffffff, scale = 1, low = false } = options;
  const uniforms: Record<string, IUniform> = {
    uN: { value: groundNoise() },
    uAtlas: { value: groundAtlas(low) },
    uTime: { value: 0 },
    uNightG: { value: 0 },
    uSkyC: { value: new Color(0x9cc4dc) },
    uTS: { value: 1 / scale },
  };
  const single = `quilAtlas(${lookup(BASES, base, dirt)}, w) * (0.88 + 0.24 * large.r)`;
  const mixed = `mix(quilAtlas(${dirt}, w), quilAtlas(${grass}, w),
    smoothstep(0.42, 0.6, 0.65 * large.r + 0.35 * texture(uN, w * 0.06).g)) * (0.9 + 0.2 * large.g)`;
  const material = new MeshLambertMaterial({ color });
  Object.assign(material.userData, { noBake: true, terrain: uniforms });
  return hook(material, `quilTerrain3|${base}`, (shader) => {
    Object.assign(shader.uniforms, uniforms);
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', 'varying vec2 vGround;');
    shader.vertexShader = inject(shader.vertexShader, '#include <begin_vertex>', worldPlace('vGround'));
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <common>',
      `varying vec2 vGround;\nuniform float uTS;\nuniform float uNightG;\nuniform vec3 uSkyC;\n${GROUND_GLSL}`,
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <color_fragment>',
      `{
        vec2 w = vGround * uTS;
        vec4 large = texture(uN, w * 0.0156);
        diffuseColor.rgb *= ${base === 'mixed' ? mixed : single};
      }`,
    );
  });
}
