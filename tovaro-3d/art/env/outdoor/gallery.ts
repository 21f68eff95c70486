/**
 * Places of work in the open country: `?model=workplace&kind=farm_office`, `?model=site&kind=iron_vein`,
 * `?model=quarry`; and `?model=farmlife`, one of each kind in a row.
 */

import { finish } from '../../../core/frame.ts';
import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import type { Outside } from '../../../core/outside.ts';
import type { ChunkSite } from '../../../model/chunk-site.ts';
import { exhibit } from '../../kit/exhibit.ts';
import { sampleCity, sampleSite } from '../sample-site.ts';
import { stirrer } from '../stirring.ts';
import { buffalo, pineapple, rice, scarecrow } from './farm-shapes.ts';
import { cartWheel, gull, oreCart, WHEELS } from './movers.ts';
import { dressSites } from './sites.ts';

/**
 * Shows pieces of the open country alone, on a sample chunk of this many tiles a side. Each model
 * hands its records and a build function to one helper, which makes the site, moves its middle to
 * the origin and runs the building to its end. The records are made up here and hold only a few
 * fields.
 */
const SIDE = 32;

/** A chunk with these records, as far as `build` goes. */
const land = (
  { quality }: ExhibitParams,
  grid: Outside[],
  records: Outside,
  build: (site: ChunkSite) => Generator<void, void> | void,
) =>
  exhibit((model) => {
    // The exhibit's own members come last and replace the sample's, so that what is built lands in
    // the exhibit.
    const site = { ...sampleSite(sampleCity(SIDE, grid, records), 0, 0, quality), ...model };
    // Moves tile corner 16, 16 to the origin, which is why the models place their things around
    // it.
    const job = build({ ...site, pieces: model.pieces.frame([-SIDE / 2, 0, -SIDE / 2]) });
    // A generator does nothing until it is run; a plain function has already done its work.
    if (job) finish(job);
  });

export const models: GalleryModels = {
  workplace(params) {
    const kind = params.word('kind', 'farm_office');
    return land(
      params,
      [],
      { officials: [{ id: kind, kind, x: 14, y: 12, w: 4, h: 4, door: { x: 16, y: 16 } }] },
      dressSites,
    );
  },
  site(params) {
    return land(params, [], { nodes: [{ id: 'a', kind: params.word('kind', 'iron_vein'), x: 16, y: 16 }] }, dressSites);
  },
  quarry(params) {
    const grid = [{ type: 'mine', x: 10, y: 12, w: 12, h: 8 }];
    // The node lies within the mine's rectangle, which covers x 10 to 21 and y 12 to 19.
    return land(params, grid, { nodes: [{ id: 'starter_1', kind: 'stone_quarry', x: 15, y: 17 }] }, dressSites);
  },
  farmlife: (params) =>
    land(params, [], {}, (site) => {
      const stir = stirrer(site);
      for (const [i, shape] of [rice(), pineapple(), scarecrow(), buffalo()].entries())
        stir(shape, [13 + 1.5 * i, 0, 16]);
      const cart = site.pieces.frame([19.5, 0, 16]);
      oreCart(cart);
      for (const at of WHEELS) cartWheel(cart.frame(at));
      gull(site.pieces.frame([21, 0.6, 16]));
    }),
};
