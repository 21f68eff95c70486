/** The flags of many legions, drawn with one call: one picture holds all their emblems. */

import { DoubleSide, LinearMipmapLinearFilter, type Matrix4, MeshLambertMaterial } from 'three';
import { shared } from '../../../core/dispose.ts';
import { InstancePool } from '../../../core/instances.ts';
import { CanvasAtlas } from '../../../core/label.ts';
import { hook, inject } from '../../../core/material.ts';
import { moving } from '../../kit/moving.ts';
import { emblemOf } from './emblems.ts';
import { cloth, paintFlag, type TeamLook } from './team-flag.ts';

/** Room for 35 flags: more than a picture ever shows. */
const SIZE = 512;
const CELL = [96, 72] as const;

/** The free end waves most, in tiles of the world. */
const wave = `
  float phase = 0.7 * instanceMatrix[3].x + 0.3 * instanceMatrix[3].z;
  float ripple = sin(3.6 * uTime + phase - 6.0 * uv.x) + 0.4 * sin(5.9 * uTime + phase);
  transformed.z += 0.07 * uv.x * ripple;
`;

function make() {
  const atlas = new CanvasAtlas(SIZE, ...CELL);
  const { texture } = atlas;
  Object.assign(shared(texture), { generateMipmaps: true, minFilter: LinearMipmapLinearFilter, anisotropy: 4 });
  const material = new MeshLambertMaterial({ map: texture, side: DoubleSide, flatShading: true, name: 'flying flags' });
  hook(shared(material), 'flag cells', (shader) => {
    const head = inject(shader.vertexShader, '#include <common>', 'attribute vec4 aCell;');
    shader.vertexShader = inject(head, '#include <uv_vertex>', 'vMapUv = aCell.xy + aCell.zw * uv;');
  });
  return { atlas, material: moving(material, 'flying flags', wave) };
}

let flags: ReturnType<typeof make> | undefined;

/** Filled anew in each frame. A flag of size 1 is 1 wide, hangs from x = 0 and flies towards +x. */
export class FlyingFlags {
  private readonly pool: InstancePool;
  private readonly geometry = cloth().clone();
  private readonly known = new Set<string>();
  private painted = false;

  constructor() {
    flags ??= make();
    this.pool = new InstancePool(this.geometry.scale(1, 0.75, 1), flags.material, { extra: { aCell: 4 } });
  }

  get mesh(): InstancePool['mesh'] {
    return this.pool.mesh;
  }

  begin(): void {
    this.pool.begin();
    this.painted = false;
  }

  /** New flags are painted one a frame: the others fly a moment later. */
  push(place: Matrix4, color: number, emblem: unknown): void {
    const look: TeamLook = { color, emblem: emblemOf(emblem) };
    const key = `${color} ${look.emblem}`;
    if (!this.known.has(key)) {
      if (this.painted) return;
      this.painted = true;
      this.known.add(key);
    }
    const { u, v, w, h } = flags!.atlas.cell(key, (g, _, width) => paintFlag(g, look, 0, 0, width));
    this.pool.push(place, undefined, [u, v, w, h]);
  }

  end(): void {
    this.pool.end();
  }

  dispose(): void {
    this.pool.dispose();
    this.geometry.dispose();
  }
}
