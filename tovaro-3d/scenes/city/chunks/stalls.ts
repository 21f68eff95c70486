/** Market stalls and teleport circles. */

import { shimmer, tube } from '../../../art/buildings/houses/shimmer.ts';
import { isKept } from '../../../art/env/outdoor-stalls.ts';
import { officialYaw } from '../../../art/kit/facing.ts';
import { box, ring } from '../../../core/shapes.ts';
import type { Stall, Teleport } from '../../../model/types.ts';
import { owns } from './buildings.ts';
import type { ChunkBuild } from './chunk.ts';

/** Awnings of stalls in use. */
const COLORS = [0xc4573e, 0x2a6a9a, 0x3a8a5a, 0xd88a2a];
const VACANT = 0xb49a6a;
const CREAM = 0xf2ece0;

export function stallColor(stall: Stall, vacant: number): number {
  return isKept(stall) ? COLORS[(((7 * stall.x + 3 * stall.y) % 4) + 4) % 4]! : vacant;
}

/** How steeply awnings fall towards the front. */
const FALL = 0.22;

/** The counter looks south, its goods come with its keeper; the awning shows its colour and cream in turn. */
function stall({ pieces }: ChunkBuild, record: Stall): void {
  const at = pieces.frame([record.x + 0.5, 0, record.y + 0.5], officialYaw(record.facing));
  const hue = stallColor(record, VACANT);
  at.place(box(), 0x8a5a36, [0, 0.35, 0.2], [0.9, 0.7, 0.36]);
  const awning = at.telling();
  for (let k = 0; k < 4; k++) {
    const z = k > 1 ? 0.4 : -0.4;
    const top = 1.5 - z * FALL;
    at.place(box(), 0x4a2f1c, [k % 2 ? 0.42 : -0.42, top / 2, z], [0.05, top, 0.05]);
    awning.place(box(), k % 2 ? CREAM : hue, [0.24 * (k - 1.5), 1.5, 0], [0.24, 0.04, 1.05], [FALL, 0, 0]);
  }
}

const MAIN = 0xe8c25a;
const MINOR = 0x8fd0e8;

function teleport(build: ChunkBuild, { x, y, kind }: Teleport): void {
  const light = kind === 'main' ? MAIN : MINOR;
  shimmer(build, 'ring', {
    shape: ring(0.05, 24, 6),
    colour: light,
    at: [x + 0.5, 0.06, y + 0.5],
    size: 1,
    turn: [Math.PI / 2, 0, 0],
  });
  shimmer(build, 'column', { shape: tube(), colour: light, at: [x + 0.5, 0.75, y + 0.5], size: [0.75, 1.5, 0.75] });
}

export function buildStalls(build: ChunkBuild): void {
  for (const record of build.city.teleports) if (owns(build, record)) teleport(build, record);
  for (const record of build.city.stalls) if (owns(build, record)) stall(build, record);
}
