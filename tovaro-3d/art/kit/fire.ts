/** Open fires. All flames of a chunk are one mesh, and flicker in the shader. */

import { MeshBasicMaterial } from 'three';
import { shared } from '../../core/dispose.ts';
import type { Vec3 } from '../../core/pieces.ts';
import { cone } from '../../core/shapes.ts';
import type { FlagSite } from './flag.ts';
import { glow } from './glow.ts';
import { keepMoving, moving } from './moving.ts';
import { add } from './prims.ts';

const HOT = 0xffb030;
const EMBERS = 0xff6a1a;

/** The tips dance, the feet stay. */
const fireMaterial = moving(
  shared(new MeshBasicMaterial({ vertexColors: true, name: 'fire' })),
  'fire',
  `
    float phase = 5.0 * position.x + 3.0 * position.z;
    #ifdef USE_INSTANCING
      phase += 5.0 * instanceMatrix[3].x + 3.0 * instanceMatrix[3].z;
    #endif
    float lick = 0.6 * sin(13.0 * uTime + phase) + 0.4 * sin(21.0 * uTime + 2.0 * phase);
    transformed += uv.y * vec3(0.05 * sin(7.0 * uTime + phase), 0.11 * lick, 0.05 * cos(9.0 * uTime + phase));
  `,
);
fireMaterial.userData.uv = true;

/** Flames that stand on a point; the low tier's is one, and still. */
export function fire(site: FlagSite, [x, y, z]: Vec3, size: number): void {
  const { pieces, low } = site;
  if (low) {
    add(pieces, cone(5), [x, y + 0.3 * size, z], [0.36 * size, 0.6 * size, 0.36 * size], glow(EMBERS, 1.6));
    return;
  }
  const p = pieces.in(fireMaterial);
  for (let k = 0; k < 5; k++) {
    const [r, h] = k === 4 ? [0, 0.75 * size] : [0.1 * size, (0.58 - 0.07 * k) * size];
    const at: Vec3 = [x + r * Math.cos(1.6 * k), y + h / 2, z + r * Math.sin(1.6 * k)];
    p.place(cone(5), k % 2 ? HOT : EMBERS, at, [0.42 * h, h, 0.42 * h]);
  }
  keepMoving(site);
}
