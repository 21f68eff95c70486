/** The hall of those who keep soldiers and mounts, in three looks: of logs, of stone, and of red lacquer and gold. */

import { clampLevel, lookOf } from '../../../../art/buildings/camps/annex.ts';
import { GOLD, HALL, type Place } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { oilLamps, swingLantern } from '../../kit/effects.ts';
import type { RoomKit, RoomSize, ShellSpec } from '../../kit/kit.ts';
import { hanging } from './legion.ts';

export type Tier = 1 | 2 | 3;

/** The look of a level, which the building shows outside, too. */
export const tierOf = (level: number | undefined): Tier => lookOf(clampLevel(level ?? 1));

const COLOURS: Readonly<Record<Tier, Omit<ShellSpec, keyof RoomSize>>> = {
  1: {
    floor: HALL.teakLight,
    wall: 0x9a7048,
    wainscot: HALL.teakDark,
    ceiling: 0x6a4a2a,
    trim: HALL.teakDark,
    col: HALL.teak,
  },
  2: {
    floor: 0x9a948a,
    wall: 0xb8b0a0,
    wainscot: 0x8a8478,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  },
  3: {
    floor: HALL.teak,
    wall: HALL.red,
    wainscot: HALL.teakDark,
    ceiling: HALL.redDeep,
    trim: HALL.gold,
    col: HALL.red,
  },
};

/** Covers the panels of the wall; it shows in the joints. */
const backing = (wall: Place, W: number, H: number, colour: number) =>
  wall.box([0, H / 2 - 0.1, 0.03], [W, H - 0.2, 0.06], colour);

const LOG = 0.3;

function logWall(wall: Place, W: number, H: number): void {
  backing(wall, W, H, 0x4a2e18);
  const courses = Math.floor((H - 0.25) / LOG);
  for (let row = 0; row < courses; row++)
    for (let from = -W / 2, piece = 0; from < W / 2 - 0.01; piece++) {
      const length = Math.min(W / 2 - from, piece === 0 ? 0.9 + 1.3 * tileHash(row, 1) : 1.9);
      const colour = shaded(0x8f6238, 0.86 + 0.26 * tileHash(row, piece, 3));
      const y = (row + 0.5) * LOG;
      wall.cyl([from + length / 2, y, 0.06], [0.94 * LOG, length - 0.012, 0.2], colour, [0, 0, Math.PI / 2]);
      from += length;
    }
}

const BLOCK = 1.2;
const COURSE = 0.55;

export function stoneWall(wall: Place, W: number, H: number): void {
  backing(wall, W, H, 0x8a8270);
  for (let row = 0; (row + 0.5) * COURSE < H - 0.3; row++)
    for (let i = 0; i <= Math.round(W / BLOCK); i++) {
      const from = Math.max(-W / 2, -W / 2 + (i - (row % 2) / 2) * BLOCK);
      const to = Math.min(W / 2, -W / 2 + (i + 1 - (row % 2) / 2) * BLOCK);
      if (to - from < 0.1) continue;
      const colour = shaded(row % 3 ? 0xc0b8a8 : 0xaaa294, 0.94 + 0.1 * tileHash(i, row, 4));
      wall.box([(from + to) / 2, (row + 0.5) * COURSE, 0.06], [to - from - 0.04, COURSE - 0.04, 0.08], colour);
    }
}

export interface HallOptions extends RoomSize {
  tier: Tier;
  team: number;
  /** How far to the sides of the middle the finest hall's banners hang. */
  banners: number;
  /** Where the lamps are: on the back wall, or under the ceiling. */
  wallLamps: readonly (readonly [x: number, y: number])[];
  lanterns: readonly number[];
}

export function militaryHall(kit: RoomKit, options: HallOptions): void {
  const { W, D, H, tier, team, banners, wallLamps, lanterns } = options;
  kit.shell({ W, D, H, ...COLOURS[tier] }, tier === 3);
  const wall = kit.room.at([0, 0, -D / 2 + 0.1]);
  if (tier === 1) logWall(wall, W, H);
  else if (tier === 2) stoneWall(wall, W, H);
  else {
    wall.box([0, H - 0.5, 0.03], [W, 0.3, 0.06], GOLD);
    for (const side of [-1, 1]) hanging(wall.at([side * banners, 2.8, 0.08]), [0.9, 1.8], team);
  }
  if (tier > 1) {
    const [colour, cord] = [tier === 3 ? 0xd8a020 : 0xb02a1a, 0.6];
    for (const x of lanterns) swingLantern(kit, [x, H - 0.1, 0.2], { colour, cord, phase: x });
    return;
  }
  // Each on a bracket of its own.
  for (const [x, y] of wallLamps) {
    wall.box([x, y - 0.03, 0.24], [0.3, 0.05, 0.3], HALL.teakDark);
    wall.box([x, y - 0.14, 0.16], [0.06, 0.2, 0.12], HALL.teakDark);
    kit.glow([x, y + 0.2, -D / 2 + 0.4], 0.7, 1.7);
  }
  oilLamps(
    kit,
    kit.room,
    wallLamps.map(([x, y]) => [x, y, -D / 2 + 0.34]),
  );
}
