/** What lies in the open country: farms, mines, the valley of crystals, coasts. */

import { cellHash } from '../../../core/random.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { dressCoast } from './coast.ts';
import { crystalTile, dressCrystals, isCrystalValley, rubbleHeap } from './crystals.ts';
import { dressFarms } from './farms.ts';
import { type Land, landOf } from './land.ts';
import { dressMines } from './mines.ts';
import type { Movers } from './movers.ts';
import type { Berths } from './piers.ts';
import { quarryAt } from './quarries.ts';

export function* dressRegions(site: ChunkSite, movers: Movers, berths: Berths): Generator<void, void> {
  const land = landOf(site);
  const kinds = new Set(land.regions.map(({ kind }) => kind));
  yield;
  if (kinds.has('farm')) yield* dressFarms(site, land);
  yield* dressMines(site, land, movers);
  if (kinds.has('mine') || land.regions.some(isCrystalValley)) {
    yield* mineLand(site, land);
    yield* dressCrystals(site, land);
  }
  if (kinds.has('coast')) yield* dressCoast(site, land, movers, berths);
}

function* mineLand(site: ChunkSite, land: Land): Generator<void, void> {
  const { pieces, city, x0, y0, x1, y1, tileAt } = site;
  for (let y = y0; y < y1; y++) {
    for (let x = x0; x < x1; x++) {
      const region = land.regionAt(x, y);
      if (!region || !land.free(x, y)) continue;
      const h = cellHash(x, y);
      if (isCrystalValley(region)) crystalTile(site, region, x, y);
      else if (region.kind === 'mine' && h > 0.9 && tileAt(x, y) === 'M' && !quarryAt(city, x, y))
        rubbleHeap(pieces.frame([x + 0.5, 0, y + 0.5], 40 * h, 0.6 + 0.7 * cellHash(y, x)));
    }
    if (y % 4 === 3) yield;
  }
}
