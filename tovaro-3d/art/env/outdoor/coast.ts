/** The coasts: piers with boats and gulls, nets that dry, baskets. */

import type { Pieces } from '../../../core/pieces.ts';
import { cellHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { box, cyl } from '../../kit/prims.ts';
import { fishBasket } from '../../props/goods.ts';
import { boatShape } from '../boats.ts';
import { stirred, stirrer } from '../stirring.ts';
import type { Land } from './land.ts';
import type { Movers } from './movers.ts';
import { type Berths, coastPier, harbourOf, type Pier } from './piers.ts';
import { ALONG_X, DARK } from './tools.ts';

/**
 * Builds the harbour's piers that start in the chunk, then goes over its free coast tiles row by
 * row for further piers, nets and baskets. Both kinds of pier gather in one list, harbour first,
 * and the gulls circle the end of its first entry. The work yields between rows, while the gulls
 * move later through a callback in the site's anim list. A chunk without a pier, or one of low
 * quality, gets no gulls.
 */
const GULLS = { low: 0, medium: 1, high: 3 } as const;
const ROPE = 0x6a4a30;
const NET = 0x6a5a44;
const PLANKS = [0x9a7650, 0x8f6c48, 0xa47f58] as const;

export function* dressCoast(site: ChunkSite, land: Land, movers: Movers, berths: Berths): Generator<void, void> {
  const { city, x0, y0, x1, y1, pieces, quality } = site;
  const { piers } = harbourOf(city, berths);
  // The upper bounds are left out, so a pier on the seam of two chunks is built by one of them.
  const inside = (pier: Pier) => pier.x >= x0 && pier.x < x1 && pier.y >= y0 && pier.y < y1;
  const own = piers.filter(inside);
  // Ships, and those that are still being built, reach a little beyond their berths.
  const hasShip = (x: number, y: number) =>
    berths.some((berth) => Math.max(Math.abs(berth.x - x), Math.abs(berth.y - y)) <= berth.r + 1);
  // Where the players' boats lie, nobody else's do.
  for (const pier of own) buildPier(site, pier, city.boats.length === 0);
  for (let y = y0; y < y1; y++) {
    for (let x = x0; x < x1; x++) {
      if (site.tileAt(x, y) !== 'c' || !land.free(x, y) || land.regionAt(x, y)?.kind !== 'coast') continue;
      const pier = coastPier(city, piers, berths, x, y);
      if (pier) {
        own.push(pier);
        buildPier(site, pier, true);
      }
      if (hasShip(x, y)) continue;
      // A value of 0.97 gives a net and 0.95 a basket; up to 0.93 the tile stays bare.
      const h = cellHash(x, y);
      if (h > 0.96)
        netRack(pieces.frame([x + 0.5, 0, y + 0.5], cellHash(y, x) < 0.5 ? 0 : Math.PI / 2), quality === 'low');
      else if (h > 0.93)
        fishBasket(pieces, [x + 0.5 + 0.5 * (cellHash(x, y, 2) - 0.5), 0, y + 0.5], 1 + 0.5 * cellHash(y, x, 1));
    }
    if (y % 8 === 7) yield;
  }
  const [first] = own;
  if (!first || quality === 'low') return;
  const [ex, ez] = [first.x + 0.5 + first.dx * first.length, first.y + 0.5 + first.dy * first.length];
  site.anim.push((t) => {
    for (const i of range(GULLS[quality])) {
      // Further gulls fly wider and faster: number 2 circles at radius 5 and 0.49 radians per unit
      // of t, and starts 4.2 radians ahead.
      const a = t * (0.35 + 0.07 * i) + 2.1 * i;
      const at = [ex + (3 + i) * Math.cos(a), 2.6 + 0.4 * Math.sin(0.8 * t + i), ez + (3 + i) * Math.sin(a)] as const;
      movers.show('gull', at, [0, -a, 0.25 * Math.sin(6 * t + i)]);
    }
  });
}

/** Swims, with its waterline at height 0 and the bow towards +z. */
const fishingBoat = () =>
  stirred(
    'fishing boat',
    (p) => p.place(boatShape('big_ship'), 0xffffff, [0, -0.1, 0], 0.6),
    () => [0, 0.05],
  );

function buildPier(site: ChunkSite, { x, y, dx, dy, length }: Pier, withBoat: boolean): void {
  const p = site.pieces.frame([x + 0.5, 0, y + 0.5], Math.atan2(dx, dy));
  for (const k of range(length + 1)) {
    for (const part of range(3)) box(p, [0, 0.32, k + part / 3 - 0.33], [1.2, 0.08, 0.31], PLANKS[(k + 2 * part) % 3]!);
    // The step at k = 0 lies on the shore tile and gets no posts.
    if (k > 0) for (const side of BOTH) cyl(p, [0.55 * side, -0.2, k], [0.16, 1.3, 0.16], DARK);
  }
  fishBasket(p, [-0.3, 0.36, length]);
  if (!withBoat) return;
  const along = length - 1.5;
  // Swapping dx and dy moves the boat sideways only while one of them is 0. A pier at 10, 20 with
  // dx 1, dy 0 and length 4 has its boat at x 13, z 22.1.
  const at = [x + 0.5 + dx * along + 1.6 * dy, -0.2, y + 0.5 + dy * along + 1.6 * dx] as const;
  stirrer(site)(fishingBoat(), at, 1, Math.atan2(dx, dy));
}

/** A net hung up to dry: knots in rows, so that one looks through it. */
function netRack(p: Pieces, low: boolean): void {
  for (const side of BOTH) cyl(p, [0.8 * side, 0.8, 0], [0.07, 1.6, 0.07], ROPE);
  // Without it, its posts would stand alone from afar.
  cyl(p.telling(), [0, 1.55, 0], [0.06, 1.7, 0.06], ROPE, ALONG_X);
  if (low) return;
  for (const i of range(9))
    cyl(p, [0.18 * i - 0.72, 0.98, 0.02 * (i % 3)], [0.014, 1.1, 0.014], NET, [0, 0, 0.12 * BOTH[i % 2]!]);
  // Neighbouring strands tilt opposite ways, so that the net looks knotted and not like a grid.
  for (const i of range(6))
    cyl(p, [0, 0.5 + 0.19 * i, 0.02], [0.014, 1.5, 0.014], NET, [0, 0, Math.PI / 2 + 0.03 * BOTH[i % 2]!]);
}
