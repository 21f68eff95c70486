/** The floors of house and yard, with what belongs to them. */

import { clamp } from '../../../core/motion.ts';
import { type Also, isRecord, list, numeric, record, text, type Unread } from '../../../core/outside.ts';
import type { FloorArea, FloorPlan } from '../../../records.ts';
import type { Footprint, RoomLayout } from './context.ts';
import { houseLevel } from './slots/slots.ts';

/** Width, depth and height by house level. */
export const ROOM_DEF: readonly (readonly [number, number, number])[] = [
  [5.6, 4.2, 2.9],
  [7, 5, 3.2],
  [8.6, 6, 3.6],
  [10, 7, 4],
];

type Fixed = readonly [id: string, x: number, z: number, w: number, d: number];

/** The furniture that belongs to the house. */
const FIXED_DEF: readonly (readonly Fixed[])[] = [
  [
    ['bed', -1.5, -1, 1.9, 1.1],
    ['stove', 1.8, -1.29, 0.88, 0.92],
    ['chest', -2.1, 0.7, 0.84, 0.64],
  ],
  [
    ['bed', -2.23, -1.4, 2.06, 1.3],
    ['stove', 2.5, -1.69, 0.91, 0.92],
    ['chest', -2.8, 0.73, 0.84, 1.39],
  ],
  [
    ['bed', -3, -1.9, 2.11, 1.4],
    ['stove', 3.3, -2.2, 1.7, 0.8],
    ['chest', -3.6, 0.85, 0.92, 2.14],
    ['workbench', 3.1, 1.4, 1.6, 0.8],
    ['stairs', -0.72, -2.4, 2.26, 0.8],
  ],
  [
    ['bed', -3.71, -2.4, 2.11, 1.4],
    ['stove', 4.4, 0.45, 0.8, 1.7],
    ['chest', -4.3, 1.35, 1.05, 2.14],
    ['workbench', 3.8, 1.9, 1.6, 0.8],
    ['shrine', 4, -2.95, 1.45, 0.64],
    ['sofa', -1.75, 0.7, 0.8, 2.78],
    ['bookshelf', -4.65, 0.6, 1.19, 2.02],
    ['fireplace', 0, -3.2, 2.2, 0.6],
    ['armchair', 1.75, 0.7, 0.8, 0.9],
    ['tea_table', 0, 0.7, 1.2, 0.6],
    ['rug', 0, 0.55, 4.2, 2.8],
  ],
];

const MOST_METRES = 40;

type OutsidePlan = FloorPlan & Also<'H'>;
type OutsideArea = FloorArea & Also<'rug' | 'code'>;

/** Numbers of a server's layout over the defaults; nothing absurd gets through. */
function read(base: RoomLayout, layout: Unread<OutsidePlan>): RoomLayout {
  const size = (name: 'W' | 'D') => clamp(numeric(layout[name]) || base[name], 1, MOST_METRES);
  const step = (name: 'grid' | 'rotStep' | 'wallGap' | 'doorClear', most: number) =>
    clamp(numeric(layout[name]) ?? base[name], 0, most);
  const door = record<NonNullable<FloorPlan['door']>>(layout.door);
  return {
    ...base,
    W: size('W'),
    D: size('D'),
    H: clamp(numeric(layout.H) ?? base.H, 0, 10),
    grid: step('grid', 5),
    rotStep: step('rotStep', 180),
    wallGap: step('wallGap', 2),
    doorClear: step('doorClear', 5),
    door: { x: numeric(door.x) ?? base.door.x, width: numeric(door.width) ?? base.door.width },
    ...(Array.isArray(layout.keepout) && { keepout: rectangles(layout.keepout) }),
  };
}

function rectangles(value: unknown): (Footprint & { rug: boolean; code?: string })[] {
  return list(value)
    .filter(isRecord<OutsideArea>)
    .map((entry) => {
      const number = (name: 'x' | 'z' | 'w' | 'd' | 'rot') => numeric(entry[name]) ?? 0;
      const code = text(entry.code);
      return {
        id: text(entry.id),
        x: number('x'),
        z: number('z'),
        w: number('w'),
        d: number('d'),
        rot: number('rot'),
        rug: Boolean(entry.rug),
        ...(code && { code }),
      };
    });
}

export function layoutFor(level: unknown, layout?: unknown): RoomLayout {
  const own = houseLevel(level) - 1;
  const [W, D, H] = ROOM_DEF[own]!;
  const pillar = (id: string, side: number) => [id, side * (W / 2 - 0.25), D / 2 - 0.25, 0.44, 0.44] as const;
  const fixed = [...FIXED_DEF[own]!, pillar('pillar_left', -1), pillar('pillar_right', 1)];
  const base: RoomLayout = {
    W,
    D,
    H,
    grid: 0.25,
    rotStep: 15,
    wallGap: 0.05,
    doorClear: 1.2,
    door: { x: 0, width: 1.3 },
    fixed: fixed.map(([id, x, z, w, d]) => ({ id, x, z, w, d, rot: 0, rug: id === 'rug' })),
    keepout: [],
  };
  if (!isRecord<OutsidePlan>(layout)) return base;
  const given = rectangles(layout.fixed);
  return { ...read(base, layout), ...(given.length > 0 && { fixed: given }) };
}

export function yardLayoutFor(W: number, D: number, layout?: unknown): RoomLayout {
  const given = record<OutsidePlan>(layout);
  const base: RoomLayout = {
    W,
    D,
    H: 0,
    grid: 0.25,
    rotStep: 15,
    wallGap: 0.15,
    doorClear: 1,
    door: { x: 0, width: 1 },
    fixed: rectangles(given.fixed).filter(({ id }) => id !== 'house_door'),
    keepout: [],
  };
  const yard = read(base, given);
  if (yard.keepout.length === 0) {
    const zone = (id: string, z: number, w: number, d: number, code: string) => ({ id, x: 0, z, w, d, rot: 0, code });
    yard.keepout = [
      zone('path', 0, 0.8, yard.D, 'BLOCKS_PATH'),
      zone('gate', yard.D / 2 - 0.5, 1, 1, 'BLOCKS_DOOR'),
      zone('house_door', -yard.D / 2 + 0.5, 1, 1, 'BLOCKS_DOOR'),
    ];
  }
  return yard;
}
