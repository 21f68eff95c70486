/** The city's official buildings, the white pagoda, and a plain block for what no kit draws. */

import { officialYaw } from '../../../art/kit/facing.ts';
import { glow } from '../../../art/kit/glow.ts';
import { add } from '../../../art/kit/prims.ts';
import { box, cone, cylinder, pyramid, sphere } from '../../../core/shapes.ts';
import type { OfficialBuilding } from '../../../model/types.ts';
import type { ChunkBuild } from './chunk.ts';
import { lotusPond } from './lotus-pond.ts';

const NO_DOOR = new Set(['gate', 'market', 'board', 'market_board', 'pagoda']);

/** White and gold that never look grey in the shade. */
const WHITE = glow(0xf6f1e6, 0.1);
const GOLD = glow(0xe0b450, 0.2);

function pagoda(build: ChunkBuild, { x, y, w, h }: OfficialBuilding): void {
  const m = Math.min(w, h, 3.6);
  const frame = build.pieces.frame([x + w / 2, 0, y + h / 2]);
  let top = 0;
  for (const [share, height] of [
    [0.95, 0.5],
    [0.8, 0.45],
    [0.66, 0.4],
  ] as const) {
    add(frame, cylinder(8), [0, top + height / 2, 0], [share * m, height, share * m], WHITE);
    top += height;
  }
  add(frame, sphere(14, 10), [0, top + 1.1, 0], [0.42 * m, 3, 0.42 * m], WHITE);
  add(frame, box(), [0, top + 2.55, 0], [0.6, 0.35, 0.6], WHITE);
  for (let i = 0; i < 5; i++) {
    const d = 0.42 - 0.07 * i;
    add(frame, cylinder(8), [0, top + 2.85 + 0.32 * i, 0], [d, 0.16, d], GOLD);
  }
  // It carries the rings, which are too small to be drawn from afar.
  add(frame, cone(7), [0, top + 4.7, 0], [0.26, 4, 0.26], GOLD);
}

/** The longest side of a plain block: on larger grounds it stands in the middle of an open place. */
const LONGEST_BLOCK = 6.4;

function plainBlock({ pieces, ctx }: ChunkBuild, { x, y, w, h }: OfficialBuilding): void {
  const p = pieces.frame([x + w / 2, 0, y + h / 2]);
  const [wide, deep] = [Math.min(LONGEST_BLOCK, 0.8 * w), Math.min(LONGEST_BLOCK, 0.8 * h)];
  p.place(box(), ctx.palette.white, [0, 1, 0], [wide, 2, deep]);
  const roof = 0.3 * Math.min(wide, deep);
  p.place(pyramid(), ctx.palette.roof, [0, 2 + roof / 2, 0], [1.06 * wide, roof, 1.06 * deep]);
}

function official(build: ChunkBuild, record: OfficialBuilding): void {
  const { x, y, w, h, kind } = record;
  const sideways = record.facing === 'east' || record.facing === 'west';
  const yaw = officialYaw(record.facing);
  const [cx, cz] = [x + w / 2, y + h / 2];
  const site = { pieces: build.pieces.frame([cx, 0, cz], yaw), anim: build.anim };
  const made = build.ctx.layers.officials.build(site, sideways ? { ...record, w: h, h: w } : record);
  if (!made) {
    if (kind === 'pagoda') pagoda(build, record);
    else plainBlock(build, record);
    return;
  }
  const { door } = made;
  if (!door || record.enterable === false || NO_DOOR.has(kind)) return;
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  build.chunk.doors.push({
    x: cx + door.x * cos + door.z * sin,
    y: door.y,
    z: cz - door.x * sin + door.z * cos,
    w: door.w,
    h: door.h,
    yaw,
    open: 0,
    want: 0,
  });
}

/** A thing belongs to the chunk that holds its top-left tile, and is built whole there. */
export function owns({ x0, y0, x1, y1 }: ChunkBuild, { x, y }: { x: number; y: number }): boolean {
  return x >= x0 && x < x1 && y >= y0 && y < y1;
}

export function* buildBuildings(build: ChunkBuild): Generator<void, void> {
  for (const record of build.city.officials) {
    if (record.kind === 'gate' || !owns(build, record)) continue;
    official(build, record);
    if (record.kind === 'temple') lotusPond(build, record);
    yield;
  }
}
