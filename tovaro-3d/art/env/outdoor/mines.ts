/** Beside every mine: an adit with its track, and below the crystals a furnace. */

import { facetMaterial, type Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { plane, sphere } from '../../../core/shapes.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { smoke } from '../../buildings/officials/smoke.ts';
import { fire } from '../../kit/fire.ts';
import { glow } from '../../kit/glow.ts';
import { add, box, cyl, cyl12 } from '../../kit/prims.ts';
import { stirred, stirrer } from '../stirring.ts';
import type { Land } from './land.ts';
import { cartWheel, type Movers, oreCart, WHEEL, WHEELS } from './movers.ts';
import { ALONG_X, DARK, IRON, rock } from './tools.ts';
import { aditPlace, isCrystalMine, TRACK } from './works.ts';

const STONES = { low: 0, medium: 2, high: 4 } as const;
/** A shorter one is not worth laying. */
const LEAST = 4;

export function* dressMines(site: ChunkSite, land: Land, movers: Movers): Generator<void, void> {
  const { city, x0, y0, x1, y1 } = site;
  const inside = (x: number, z: number) => x >= x0 && x < x1 && z >= y0 && z < y1;
  for (const mine of city.officials) {
    if (mine.kind !== 'mine_cave') continue;
    const [x, z] = aditPlace(mine);
    if (inside(x, z) && land.open(x, z + 0.8, 1, 1)) {
      adit(site.pieces.frame([x, 0, z], 0, 1.5));
      if (!isCrystalMine(mine)) railway(site, land, movers, x, z);
      yield;
    }
    const [fx, fz] = [mine.x - 7.5, mine.y + 6.5];
    if (isCrystalMine(mine) && inside(fx, fz) && land.open(fx, fz, 1, 1)) furnace(site, fx, fz);
  }
}

export function adit(pieces: Pieces): void {
  const p = pieces.in(facetMaterial);
  rock(p, [0, 1.1, -0.6], [3.6, 2.6, 2], 0x7a7266);
  rock(p, [-1.4, 0.7, -0.2], [1.6, 1.4, 1.4], 0x6a645a, 1);
  rock(p, [1.5, 0.8, -0.3], [1.5, 1.6, 1.3], 0x8a8276, 2);
  const timber = 0x5a3a22;
  for (const side of BOTH) box(pieces, [0.7 * side, 0.85, 0.42], [0.18, 1.7, 0.18], timber);
  box(pieces, [0, 1.75, 0.42], [1.7, 0.2, 0.22], timber);
  box(pieces, [0, 0.82, 0.23], [1.25, 1.65, 0.4], 0x120c08);
}

const hanging = () =>
  stirred(
    'lantern',
    (p) => {
      cyl(p, [0, -0.15, 0], [0.02, 0.3, 0.02], 0x2a2018);
      p.place(sphere(8, 6), glow(0xf06a2a, 1).tint, [0, -0.45, 0], [0.22, 0.28, 0.22]);
      for (const [y, w] of [
        [-0.3, 0.12],
        [-0.6, 0.1],
      ] as const)
        cyl(p, [0, y, 0], [w, 0.03, w], 0xc9a24a);
    },
    (_, y) => [0.14 * Math.max(0, -y), 0],
  );

/** A track out of the adit, as far as the land is free, with two carts that roll to and fro. */
function railway(site: ChunkSite, land: Land, movers: Movers, x: number, z: number): void {
  const { pieces, quality, anim } = site;
  const from = z + 0.9;
  let length = 0;
  while (length < TRACK && land.open(x, from + length + 0.5, 0.9, 1)) length++;
  if (length < LEAST) return;
  for (const i of range(2 * length)) box(pieces, [x, 0.03, from + 0.5 * i], [0.8, 0.06, 0.14], 0x5a3a22);
  for (const side of BOTH) box(pieces, [x + 0.3 * side, 0.08, from + length / 2], [0.06, 0.06, length], IRON);
  const stir = stirrer(site);
  for (let k = 1; k < length; k += 4) {
    cyl(pieces, [x + 0.9, 1.1, from + k], [0.08, 2.2, 0.08], DARK);
    cyl(pieces, [x + 1.15, 2.15, from + k], [0.05, 0.55, 0.05], DARK, ALONG_X);
    stir(hanging(), [x + 1.35, 2.15, from + k]);
  }
  const way = (i: number, f: number) => from + 1 + (length - 2) * (quality === 'low' ? 0.3 + 0.4 * i : f);
  if (quality === 'low') {
    for (const i of [0, 1]) {
      const cart = pieces.frame([x, 0.11, way(i, 0)]);
      oreCart(cart);
      for (const at of WHEELS) cartWheel(cart.frame(at));
    }
    return;
  }
  anim.push((t) => {
    for (const i of [0, 1]) {
      const at = way(i, (Math.sin(0.18 * t + Math.PI * i) + 1) / 2);
      movers.show('cart', [x, 0.11, at], [0, 0, 0]);
      for (const [wx, wy, wz] of WHEELS) movers.show('wheel', [x + wx, 0.11 + wy, at + wz], [at / WHEEL, 0, 0]);
    }
    for (const i of range(STONES[quality])) {
      const q = (0.22 * t + 1.7 * i) % 3;
      if (q >= 1) continue;
      movers.show('stone', [x - 1 + 0.6 * i, Math.max(0.07, 2.6 * (1 - q * q)), z + 0.3 + 0.8 * q], [8 * q, 0, 0]);
    }
  });
}

export function furnace(site: Pick<ChunkSite, 'pieces' | 'anim' | 'quality'>, x: number, z: number): void {
  const p = site.pieces.frame([x, 0, z]);
  cyl12(p, [0, 0.7, 0], [1.6, 1.4, 1.6], 0x8a7a6a);
  cyl12(p, [0, 1.5, 0], [1.2, 0.3, 1.2], 0x6a5a4a);
  cyl(p, [0, 2.4, 0], [0.45, 1.6, 0.45], 0x5a4a3a);
  box(p, [0, 0.4, 0.82], [0.7, 0.6, 0.1], 0x4a3a2e);
  add(p, plane(), [0, 0.42, 0.88], [0.55, 0.45, 1], glow(0xff8a20, 1.6));
  box(p, [1.4, 0.45, 0.2], [0.9, 0.9, 0.6], 0x7a5434);
  for (const i of range(3)) box(p, [1.2 + 0.2 * i, 0.95, 0.2], [0.16, 0.1, 0.4], 0xd8b040);
  const fires = { pieces: p, anim: site.anim, low: site.quality === 'low' };
  fire(fires, [0, 0.2, 0.9], 0.4);
  smoke(fires, [0, 3.2, 0]);
}
