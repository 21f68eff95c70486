/** Where furniture may stand: the floors of house and yard, and the test of a place. The server has the last word. */

import { clamp } from '../../../core/motion.ts';
import { isRecord, list, numeric, type Outside, record, text } from '../../../core/outside.ts';
import type { Footprint, PlacedItem, RoomLayout } from './context.ts';
import { houseLevel, slotsFor } from './slots.ts';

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

/** Numbers of a server's layout over the defaults; nothing absurd gets through. */
function read(base: RoomLayout, layout: Outside): RoomLayout {
  const size = (name: 'W' | 'D') => clamp(numeric(layout[name]) || base[name], 1, MOST_METRES);
  const step = (name: 'grid' | 'rotStep' | 'wallGap' | 'doorClear', most: number) =>
    clamp(numeric(layout[name]) ?? base[name], 0, most);
  const door = record(layout.door);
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
    .filter(isRecord)
    .map((entry) => {
      const number = (name: string) => numeric(entry[name]) ?? 0;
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
  if (!isRecord(layout)) return base;
  const given = rectangles(layout.fixed);
  return { ...read(base, layout), ...(given.length > 0 && { fixed: given }) };
}

export function yardLayoutFor(W: number, D: number, layout?: unknown): RoomLayout {
  const given = record(layout);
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

/** The placed pieces of a list, in free form or on numbered slots; what cannot stand on a floor is left out. */
export function normItems(items: readonly unknown[], level: unknown, prefix = 'f_'): PlacedItem[] {
  const out: PlacedItem[] = [];
  const slots = slotsFor(level);
  for (const item of items) {
    if (!isRecord(item) || typeof item.itemId !== 'string') continue;
    const place = isRecord(item.place) ? item.place : null;
    const mount = text(item.mount) || text(place?.mount) || 'floor';
    if (mount === 'wall') continue;
    const [x, z, slot] = [numeric(item.x), numeric(item.z), numeric(item.roomSlot)];
    const id = text(item.id);
    const common = {
      itemId: item.itemId,
      mount,
      place: place && { mount, w: numeric(place.w) ?? 0, d: numeric(place.d) ?? 0 },
      ...(item.special === true && { special: true }),
    };
    if (x !== undefined && z !== undefined) {
      const rot = numeric(item.rot ?? item.rotation) ?? 0;
      out.push({ ...common, id: id || `${prefix}${out.length}`, x, z, rot, roomSlot: slot ?? null });
      continue;
    }
    const spot = slot !== undefined && item.roomSlot !== null ? slots[slot] : undefined;
    if (!spot) continue;
    const rot = numeric(item.rotation ?? item.rot) ?? spot[2] ?? 0;
    out.push({ ...common, id: id || `${prefix}s${slot}`, x: spot[0], z: spot[1], rot, roomSlot: slot! });
  }
  return out;
}

/** Whether a home's furniture stands freely, and not on numbered slots. */
export function isFreeData(items: unknown, room: unknown): boolean {
  if (room) return true;
  return list(items).some((item) => {
    const { x, z } = record(item);
    return numeric(x) !== undefined && numeric(z) !== undefined;
  });
}

type Corner = readonly [x: number, z: number];

export function cornersOf({ x, z, w, d, rot }: Footprint): Corner[] {
  const [cos, sin] = [Math.cos((rot * Math.PI) / 180), Math.sin((rot * Math.PI) / 180)];
  const local = [
    [-w / 2, -d / 2],
    [w / 2, -d / 2],
    [w / 2, d / 2],
    [-w / 2, d / 2],
  ] as const;
  return local.map(([u, v]) => [x + u * cos + v * sin, z - u * sin + v * cos]);
}

/** Whether two turned rectangles overlap by more than the tolerance. */
export function overlap(a: Footprint, b: Footprint, tolerance = 0.01): boolean {
  const [first, second] = [cornersOf(a), cornersOf(b)];
  for (const corners of [first, second])
    for (let i = 0; i < 4; i++) {
      const [p, q] = [corners[i]!, corners[(i + 1) % 4]!];
      const [nx, nz] = [p[1] - q[1], q[0] - p[0]];
      const along = (all: Corner[]) => all.map(([x, z]) => x * nx + z * nz);
      const [one, two] = [along(first), along(second)];
      const depth = Math.min(Math.max(...one) - Math.min(...two), Math.max(...two) - Math.min(...one));
      if (depth < tolerance * Math.hypot(nx, nz)) return false;
    }
  return true;
}

export interface Verdict {
  ok: boolean;
  code?: string;
  with?: string[];
}

/** Tests a place against walls, free ways, the house's own furniture and the other pieces. */
export function check(layout: RoomLayout, piece: Footprint, mount: string, others: readonly Footprint[]): Verdict {
  const { W, D, wallGap, door, doorClear, fixed, keepout } = layout;
  const [x, z] = [W / 2 - wallGap + 1e-6, D / 2 - wallGap + 1e-6];
  if (cornersOf(piece).some(([cx, cz]) => Math.abs(cx) > x || Math.abs(cz) > z))
    return { ok: false, code: 'OUT_OF_ROOM' };
  if (mount !== 'floor') return { ok: true };
  const blocked = keepout.find((zone) => overlap(piece, zone));
  if (blocked) return { ok: false, code: blocked.code ?? 'BLOCKS_DOOR', with: [blocked.id] };
  if (keepout.length === 0 && overlap(piece, doorZone(door, doorClear, D))) return { ok: false, code: 'BLOCKS_DOOR' };
  const met = [...fixed.filter(({ rug }) => !rug), ...others].filter((other) => overlap(piece, other));
  return met.length > 0 ? { ok: false, code: 'OVERLAP', with: met.map(({ id }) => id) } : { ok: true };
}

export function doorZone(door: RoomLayout['door'], clear: number, D: number): Footprint {
  return { id: 'door', x: door.x, z: D / 2 - clear / 2, w: door.width, d: clear, rot: 0 };
}

/** The nearest step, halves upwards. */
export const snap = (value: number, step: number): number => (step > 0 ? Math.floor(value / step + 0.5) * step : value);

export function snapAngle(degrees: number, step: number): number {
  const turn = (value: number) => ((value % 360) + 360) % 360;
  return turn(snap(turn(degrees), step));
}
