/** One kind of painted ground, or grass in dirt, for large terrains. Battlefields wear it as a patch. */

import { Color, type IUniform, MeshLambertMaterial, Vector3 } from 'three';
import { hook, inject } from '../../core/material.ts';
import { lookup } from '../../core/outside.ts';
import { set } from '../../core/set.ts';
import { groundAtlas } from './ground-atlas.ts';
import { GK } from './ground-kinds.ts';
import { groundNoise } from './ground-noise.ts';
import { GROUND_GLSL, worldPlace } from './ground-shader.ts';

interface TerrainOptions {
  /** "grass", "sand", "rock", "mud", "flag", "cobble", "dirt" or "mixed". */
  base?: string;
  color?: number;
  /** Magnifies the pattern. */
  scale?: number;
  low?: boolean;
  /** Covers painted ground only this far from its middle along x and z, and only up to the x of `end`. */
  patch?: { x: number; z: number; end: number };
}

const { grass, sand, rock, mud, flag, cobble, dirt } = GK;
const BASES: Readonly<Record<string, number>> = { grass, sand, rock, mud, flag, cobble, dirt };

/** The pattern frays out at the patch's border. */
const COVER = `
  vec2 out2 = abs(vPatch) / uPatch.xy;
  float far = max(out2.x, out2.y) + 0.5 * (large.b - 0.5) + 0.2 * (texture(uN, w * 0.11).r - 0.5);
  float cover = (1.0 - smoothstep(0.8, 1.05, far)) * smoothstep(0.0, 0.6, uPatch.z - vPatch.x);
  diffuseColor.rgb = mix(diffuseColor.rgb, pattern, cover);`;

/** A material of the caller's own; the pictures behind it stay when it is freed. */
export function terrainMaterial(options: TerrainOptions = {}): MeshLambertMaterial {
  const { base = 'mixed', color = 0xffffff, scale = 1, low = false, patch } = options;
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
  if (patch) uniforms.uPatch = { value: new Vector3(patch.x, patch.z, patch.end) };
  const varyings = patch ? 'varying vec2 vGround;\nvarying vec2 vPatch;' : 'varying vec2 vGround;';
  const material = new MeshLambertMaterial({ color, vertexColors: !!patch, flatShading: !!patch });
  set(material.userData, { noBake: true, terrain: uniforms });
  return hook(material, `quilTerrain3|${base}|${!!patch}`, (shader) => {
    Object.assign(shader.uniforms, uniforms);
    shader.vertexShader = inject(shader.vertexShader, '#include <common>', varyings);
    shader.vertexShader = inject(
      shader.vertexShader,
      '#include <begin_vertex>',
      worldPlace('vGround') + (patch ? 'vPatch = position.xz;' : ''),
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <common>',
      `${varyings}${patch ? 'uniform vec3 uPatch;' : ''}\nuniform float uTS;\nuniform float uNightG;\nuniform vec3 uSkyC;\n${GROUND_GLSL}`,
    );
    shader.fragmentShader = inject(
      shader.fragmentShader,
      '#include <color_fragment>',
      `{
        vec2 w = vGround * uTS;
        vec4 large = texture(uN, w * 0.0156);
        vec3 pattern = ${base === 'mixed' ? mixed : single};
        ${patch ? COVER : 'diffuseColor.rgb *= pattern;'}
      }`,
    );
  });
}
