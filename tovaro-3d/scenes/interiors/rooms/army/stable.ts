/** What horse stables and elephant sheds have in common. */

import { HAY } from '../../../../art/furniture/hay.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { list, numeric } from '../../../../core/outside.ts';
import type { Vec3 } from '../../../../core/pieces.ts';
import { tileHash } from '../../../../core/random.ts';
import { ring } from '../../../../core/shapes.ts';
import type { RoomSpec } from '../../api.ts';
import { hold } from '../../kit/effects.ts';
import type { Clerk, RoomKit, RoomSize } from '../../kit/kit.ts';
import { teamOf } from './legion.ts';
import { type HallOptions, militaryHall, type Tier, tierOf } from './shell.ts';

export const IRON = polish(0x6a6e76);

interface Herd {
  adults: number;
  foals: number;
}

const count = (value: unknown): number => Math.max(0, Math.floor(numeric(value) ?? 0));

/** What the stable keeps; nothing where the host has not told. */
export function herdOf({ stable }: RoomSpec): Herd | null {
  if (!stable) return null;
  const { adults, foals } = stable;
  return { adults: count(adults), foals: Array.isArray(foals) ? list(foals).length : count(foals) };
}

/** The hall of either, with straw on its floor, and whose it is. */
export function stableHall(kit: RoomKit, size: RoomSize, lamps: Pick<HallOptions, 'wallLamps' | 'lanterns'>) {
  const tier = tierOf(kit.spec.level);
  const team = teamOf(kit.spec).color;
  militaryHall(kit, { ...size, ...lamps, tier, team, banners: 4.6 });
  straw(kit, size);
  return { tier, team, herd: herdOf(kit.spec) };
}

/** How many stand in the stalls: one is out with its keeper. Without a herd to show there are `some`. */
export const inStalls = (herd: Herd | null, most: number, some: number): number =>
  herd ? Math.min(Math.max(0, herd.adults - 1), most) : some;

/** Loose straw on the floor, the same at every visit. */
function straw(kit: RoomKit, { W, D }: RoomSize): void {
  for (let i = 0; i < (kit.low ? 16 : 48); i++) {
    const [x, z] = [(W - 1.5) * (((37 * i) % 100) / 100 - 0.5), (D - 2) * (((61 * i) % 100) / 100 - 0.5)];
    for (const k of kit.low ? [0] : [0, 1, 2])
      kit.room.box(
        [x + 0.05 * k, 0.008 + 0.004 * k, z + 0.04 * (k % 2)],
        [0.42 - 0.06 * k, 0.01, 0.022],
        shaded(i % 3 ? 0xc8a862 : 0xa88c50, 1 + 0.08 * k),
        [0, (i % 7) * 0.45 + 0.5 * k, 0],
      );
  }
}

/** Stalls side by side, their rails on the line z = 0 and their partitions behind it. */
export function pens(place: Place, n: number, [w, h, d]: Vec3, tier: Tier): void {
  for (let i = 0; i <= n; i++) {
    const post = place.at([(i - n / 2) * w, 0, 0]);
    post.cyl([0, h / 2, 0], [0.15, h, 0.15], tier === 3 ? 0x8a2a1a : HALL.teak);
    post.cyl([0, 0.05, 0], [0.22, 0.1, 0.22], HALL.teakDark);
    if (tier === 2) post.cyl([0, 0.8 * h, 0], [0.17, 0.07, 0.17], IRON);
    if (tier === 3) {
      post.cyl([0, h, 0], [0.2, 0.05, 0.2], GOLD);
      post.sph([0, h + 0.08, 0], [0.18, 0.16, 0.18], GOLD);
    }
    const boards = Math.round(h / 0.3);
    for (let k = 0; k < boards; k++)
      post.box(
        [0, ((k + 0.5) * 0.92 * h) / boards, -d / 2],
        [0.06, (0.92 * h) / boards - 0.012, d],
        shaded(HALL.teakDark, 1.05 + 0.14 * ((k * 2 + i) % 3)),
      );
    if (i === n) continue;
    for (const y of [0.35 * h, 0.7 * h]) {
      place.box([(i + 0.5 - n / 2) * w, y, 0], [w - 0.12, 0.09, 0.06], HALL.teakDark);
      place.box([(i + 0.5 - n / 2) * w, y + 0.03, 0.005], [w - 0.12, 0.02, 0.062], HALL.teak);
    }
  }
}

/** A low fence around young animals. */
export function youngPen(place: Place, w: number, d: number, rails: readonly number[], h: number): void {
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      place.cyl([(x * w) / 2, h / 2, (z * d) / 2], [0.1, h, 0.1], HALL.teakDark);
      place.sph([(x * w) / 2, h + 0.02, (z * d) / 2], [0.12, 0.09, 0.12], HALL.gold);
    }
  for (const y of rails)
    for (const side of [-1, 1]) {
      place.box([0, y, (side * d) / 2], [w, 0.07, 0.04], HALL.teak);
      place.box([(side * w) / 2, y, 0], [0.04, 0.07, d], HALL.teak);
    }
  // Soft straw to lie on.
  for (let i = 0; i < 60; i++) {
    const [x, z] = [0.86 * w * (tileHash(i, 1) - 0.5), 0.86 * d * (tileHash(i, 2) - 0.5)];
    place.box([x, 0.012 + 0.0006 * i, z], [0.4, 0.014, 0.05], shaded(HAY, 0.9 + 0.2 * tileHash(i, 3)), [0, i, 0]);
  }
}

/** How many there are, on a board against a fence or a post at −z. */
export function countSign(kit: RoomKit, p: Vec3, number: number): void {
  const board = kit.room.at(p);
  board.box([0, 0, -0.02], [0.9, 0.42, 0.04], HALL.teakDark);
  const line = { text: `×${number}`, size: 52, color: '#ffe8a0', y: 46 };
  kit.sign(board, [0, 0, 0.004], [0.82, 0.36], { sheet: [200, 88], background: '#3a2414', lines: [line] });
}

/** A keeper with a brush, or with the hook of an elephant driver. */
export function keeper(kit: RoomKit, place: Place, p: Vec3, turn: number, fur: number, tool: 'brush' | 'hook'): Clerk {
  const clerk = kit.npc(place.at(p, [0, turn, 0]), [0, -0.25, 0], fur);
  hold(clerk, [0.3, 0.22, 0.26], (hand) => {
    if (tool === 'brush') {
      hand.box([0, 0, 0], [0.17, 0.05, 0.09], HALL.teakLight);
      hand.box([0, -0.04, 0], [0.15, 0.04, 0.075], 0x3a2a1a);
      return;
    }
    const hook = hand.at([0, 0.12, 0], [0, 0, -0.3]);
    hook.cyl([0, 0, 0], [0.03, 0.5, 0.03], HALL.teakLight);
    hook.add(ring(0.12, 10, 5, 1.2 * Math.PI), [0.06, 0.25, 0], [0.12, 0.12, 0.12], HALL.gold);
    hook.add(U.cone4, [0, 0.32, 0], [0.05, 0.14, 0.05], HALL.gold);
  });
  return clerk;
}
