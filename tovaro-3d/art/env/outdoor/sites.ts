/** What lies about where people gather: ore at the veins, logs at the trees, nets on the beach. */

import type { Pieces } from '../../../core/pieces.ts';
import { tileHash } from '../../../core/random.ts';
import { BOTH, range } from '../../../core/series.ts';
import { pyramid } from '../../../core/shapes.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { add, box, cyl, cyl12, sph } from '../../kit/prims.ts';
import { basket, logPile } from '../../props/goods.ts';
import { stonePile } from './gathering.ts';
import { landOf } from './land.ts';
import { stoneOf } from './quarries.ts';
import { largeQuarry, smallQuarry } from './quarry.ts';
import { ALONG_X, DARK, oreHeap, pick, ROPE, rock, sawhorse, shovel, stump, WOOD } from './tools.ts';
import { dressWorkplaces } from './workplaces.ts';

/** Around the middle of the node's tile. */
type Dress = (pieces: Pieces, x: number, y: number, low: boolean) => void;

const vein =
  (ore: number): Dress =>
  (pieces, x, y) => {
    const p = pieces.frame([0, 0, -0.9]);
    rock(p, [0, 0.4, -0.4], [1.6, 1, 1], 0x8a8070, 6 * tileHash(x, y, 1));
    rock(p, [0.6, 0.3, -0.1], [0.8, 0.6, 0.7], 0x7a7264, 1.2);
    for (const i of range(7)) {
      const a = 0.9 * i;
      // On the front of the first rock.
      const [x, y] = [0.55 * Math.cos(a), 0.2 + 0.2 * (i % 3)];
      const at = [x, y, 0.47 * Math.sqrt(Math.max(0.05, 1 - (x / 0.8) ** 2 - ((y - 0.4) / 0.5) ** 2)) - 0.4] as const;
      rock(p, at, [0.16, 0.14, 0.14], ore, a);
    }
    if (tileHash(x, y, 2) < 0.5) {
      // An adit into the node's own rock, which stands before these.
      const adit = pieces.frame([0, 0, 0.58]);
      for (const side of BOTH) cyl(adit, [0.38 * side, 0.45, 0.04], [0.09, 0.9, 0.09], WOOD);
      box(adit, [0, 0.92, 0.04], [0.95, 0.1, 0.12], WOOD);
      box(adit, [0, 0.45, 0], [0.7, 0.88, 0.05], 0x1a1612);
    }
    oreHeap(pieces, 0.9, 0.6, ore, 8);
    basket(p, [-0.9, 0, 0.9], ore);
    pick(p, -0.6, 1.1, 0.4);
  };

const dirtPit: Dress = (pieces, x, y) => {
  const p = pieces.frame([0, 0, 0], 6 * tileHash(x, y, 3));
  cyl12(p, [0, 0.012, 0], [1.3, 0.02, 1.1], 0x3e2e1e);
  for (const i of range(8)) {
    const a = 0.8 * i;
    rock(p, [0.85 * Math.cos(a), 0.06, 0.75 * Math.sin(a)], [0.42, 0.2, 0.32], i % 2 ? 0x7a5a3a : 0x6a4c30, a);
  }
  shovel(p, 0.75, 0.7, 0.6);
  basket(p, [-0.95, 0, 0.6], 0x6a4c30);
};

const felled: Dress = (pieces, x, y, low) => {
  if (low) return;
  const h = tileHash(x, y, 4);
  const p = pieces.frame([0, 0, 0], 6.28 * h);
  stump(p, 1, 0.3);
  logPile(p, [-0.9, 0, 0.7], 0.3, 4 + Math.floor(3 * h));
  if (h < 0.5) sawhorse(p, 0.4, 1.3, 1.2);
};

/** All over the crown of the bush that stands there. */
const berries: Dress = (p) => {
  for (const i of range(14)) {
    const a = 2.4 * i;
    const up = 0.1 * i - 0.6;
    const r = 0.86 * Math.sqrt(1 - up * up);
    const at = [r * Math.cos(a), 1.4 + 0.7 * up, r * Math.sin(a)] as const;
    sph(p, at, [0.13, 0.13, 0.13], i % 3 ? 0xd0283e : 0x7a3a9a);
  }
  basket(p, [1, 0, 0.6], 0xb02a3a);
};

const well: Dress = (p) => {
  for (const i of range(10)) {
    const a = (2 * Math.PI * i) / 10;
    const at = [0.48 * Math.cos(a), 0.25, 0.48 * Math.sin(a)] as const;
    box(p, at, [0.34, 0.5, 0.16], i % 2 ? 0xb8ae98 : 0xa89e88, -a - Math.PI / 2);
  }
  cyl12(p, [0, 0.4, 0], [0.8, 0.02, 0.8], 0x2a4a5a);
  for (const side of BOTH) cyl(p, [0.55 * side, 0.85, 0], [0.07, 1.7, 0.07], WOOD);
  cyl(p, [0, 1.25, 0], [0.08, 1.2, 0.08], DARK, ALONG_X);
  add(p, pyramid(), [0, 1.85, 0], [1.6, 0.45, 1.1], 0x8a4a2a);
  cyl(p, [0.1, 0.9, 0], [0.01, 0.7, 0.01], ROPE);
  cyl(p, [0.1, 0.55, 0], [0.16, 0.18, 0.16], WOOD);
};

const beach: Dress = (pieces, x, y, low) => {
  if (low) return;
  const p = pieces.frame([0, 0, 0], 6 * tileHash(x, y, 5));
  // Upturned, its keel in the air.
  const boat = p.frame([0.6, 0.2, 0], [0, 0, Math.PI]);
  box(boat, [0, 0, 0], [0.7, 0.2, 1.6], 0x7a5a3a);
  box(boat, [0, -0.12, 0], [0.5, 0.1, 1.3], 0x5a4028);
  for (const i of range(4)) {
    const at = [0.2 * (i % 2) - 0.6, 0.02, 0.25 * i - 0.4] as const;
    box(p, at, [0.6, 0.03, 0.05], 0x5a5a4a, 0.3 * i);
  }
};

const NODES: ReadonlyMap<string, Dress> = new Map([
  ['iron_vein', vein(0x7e4630)],
  ['coal_seam', vein(0x1e1c1c)],
  ['gold_vein', vein(0xe8c040)],
  ['dirt_pit', dirtPit],
  ['tree', felled],
  ['hardwood_tree', felled],
  ['berry_bush', berries],
  ['well', well],
  ['beach', beach],
]);

function* dressNodes(site: ChunkSite): Generator<void, void> {
  const { city, pieces, x0, y0, x1, y1 } = site;
  const low = site.quality === 'low';
  const inside = (x: number, y: number) => x >= x0 && x < x1 && y >= y0 && y < y1;
  for (const { kind, x, y } of city.nodes) {
    if (!inside(x, y)) continue;
    NODES.get(kind)?.(pieces.frame([x + 0.5, 0, y + 0.5]), x, y, low);
    yield;
  }
  const { quarries, faces } = stoneOf(city);
  for (const { x, y } of faces) if (inside(x, y)) smallQuarry(pieces, x, y, low);
  for (const quarry of quarries) {
    // Built whole by one chunk: the one that holds the middle of its first row.
    if (!inside((quarry.x0 + quarry.x1) / 2, quarry.y0)) continue;
    yield* largeQuarry(pieces, quarry, low);
    const [x, z] = quarry.free(quarry.x1 - 1.6, quarry.y1 - 1.6);
    stonePile(site, quarry, x - 1.32, z);
  }
}

/** All that lies around the places of a chunk where people gather and work. */
export function* dressSites(site: ChunkSite): Generator<void, void> {
  yield* dressNodes(site);
  yield* dressWorkplaces(site, landOf(site));
}
