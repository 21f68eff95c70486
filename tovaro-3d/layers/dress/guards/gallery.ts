/** A wall with its watch: `?model=guards`, `?model=guards&part=corner`, `part=tower`; `--night 1` lights the braziers. */

import { createCityWallKit } from '../../../art/buildings/walls/kit.ts';
import { buildWalls, sampleWalls } from '../../../art/buildings/walls/sample.ts';
import type { ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { lookup } from '../../../core/outside.ts';
import { showPart } from '../exhibit.ts';
import { createGuards } from './guards.ts';

/** Where one looks, in tiles. */
const PLACES = { gate: [24.5, 32], corner: [40, 31], tower: [8, 32] } as const;

function guards(params: ExhibitParams) {
  const { quality, night, word, num } = params;
  // A wall along row 31 with the gate at x 23 to 25 meets another that runs north at x 40. The
  // rows have to be equally wide: 23 + 3 + 15 + 3 = 44, and 40 + 1 + 3 = 44.
  const rows = Array.from({ length: 36 }, (_, y) =>
    y === 31 ? `${'W'.repeat(23)}GGG${'W'.repeat(15)}ggg` : `${'g'.repeat(40)}${y < 31 ? 'W' : 'g'}ggg`,
  );
  const gate = { id: 'gate', x: 23, y: 31, w: 3 };
  const { city, tileAt } = sampleWalls(rows, [gate, { id: 'other', x: 23, y: 1, w: 3 }]);
  const [x, z] = lookup(PLACES, word('part', 'gate'), PLACES.gate);
  const shown = showPart(params, createGuards, { far: num('far', 16), x, z, frame: { city, tileAt } });
  const kit = createCityWallKit(quality, { tile: { W: 0x9b4a33 }, roof: 0xa8432f });
  shown.object.add(...buildWalls(kit, { city, tileAt }));
  const { update } = shown;
  return {
    ...shown,
    // Walls and guards both need the time, so this takes the place of the part's own `update`,
    // which was kept aside before and is called from here.
    update(t: number) {
      kit.update(t, night);
      update?.(t, night);
    },
  };
}

export const models: GalleryModels = { guards };
