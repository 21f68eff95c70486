/**
 * The flags of many legions, drawn with one call: one picture holds all emblems, and each flag dyes its own cloth.
 */

import { Color, DoubleSide, LinearMipmapLinearFilter, type Matrix4, MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { canvasTexture } from '../../../core/label.ts';
import { hook, inject } from '../../../core/material.ts';
import { set } from '../../../core/set.ts';
import { moving } from '../../kit/moving.ts';
import { emblemOf, SIGNS } from './emblems.ts';
import { cloth, paintOn } from './team-flag.ts';

/** The picture's cells, in pixels and in texture coordinates. */
const [WIDTH, HEIGHT, ACROSS] = [128, 96, 4];
const DOWN = Math.ceil(SIGNS.length / ACROSS);

/** The free end waves most, in tiles of the world. */
const wave = `
  float phase = 0.7 * instanceMatrix[3].x + 0.3 * instanceMatrix[3].z;
  float ripple = sin(3.6 * uTime + phase - 6.0 * uv.x) + 0.4 * sin(5.9 * uTime + phase);
  transformed.z += 0.07 * uv.x * ripple;
`;

function make(): MeshLambertMaterial {
  const texture = canvasTexture(WIDTH * ACROSS, HEIGHT * DOWN, (g) => {
    for (const [i, emblem] of SIGNS.entries())
      paintOn(g, 'transparent', emblem, WIDTH * (i % ACROSS), HEIGHT * Math.floor(i / ACROSS), WIDTH);
  });
  set(shared(texture), {
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
    anisotropy: 4,
    // Or emblems would have dark edges where the cloth begins.
    premultiplyAlpha: true,
  });
  const material = new MeshLambertMaterial({ map: texture, side: DoubleSide, flatShading: true, name: 'flying flags' });
  hook(shared(material), 'dyed flags', (shader) => {
    const head = 'attribute vec2 aCell;\nattribute vec3 aDye;\nvarying vec3 vDye;';
    const vertex = inject(shader.vertexShader, '#include <common>', head);
    const place = `vMapUv = (aCell + uv) * vec2(${(1 / ACROSS).toFixed(6)}, ${(1 / DOWN).toFixed(6)});\nvDye = aDye;`;
    shader.vertexShader = inject(vertex, '#include <uv_vertex>', place);
    const fragment = inject(shader.fragmentShader, '#include <common>', 'varying vec3 vDye;');
    const dye = `vec4 sign = texture2D(map, vMapUv);
      diffuseColor = vec4(sign.rgb + (1.0 - sign.a) * vDye, 1.0);`;
    shader.fragmentShader = inject(fragment, '#include <map_fragment>', dye);
  });
  return moving(material, 'flying flags', wave);
}

let flags: MeshLambertMaterial | undefined;

const dye = new Color();

/** Filled anew in each frame. A flag of size 1 is 1 wide, hangs from x = 0 and flies towards +x. */
export class FlyingFlags {
  private readonly pool: InstancePool;
  private readonly geometry = cloth().clone();

  constructor() {
    flags ??= make();
    this.pool = new InstancePool(this.geometry.scale(1, 0.75, 1), flags, {
      culled: true,
      extra: { aCell: 2, aDye: 3 },
    });
  }

  get mesh(): InstancePool['mesh'] {
    return this.pool.mesh;
  }

  begin(): void {
    this.pool.begin();
  }

  push(place: Matrix4, color: number, emblem: unknown): void {
    const cell = SIGNS.indexOf(emblemOf(emblem));
    dye.setHex(color);
    const row = DOWN - 1 - Math.floor(cell / ACROSS);
    this.pool.push(place, undefined, [cell % ACROSS, row, dye.r, dye.g, dye.b]);
  }

  end(): void {
    this.pool.end();
  }

  dispose(): void {
    this.pool.dispose();
    this.geometry.dispose();
  }
}
