/**
 * The city wall on the turntable: `?model=wall&part=straight,single,corner,tower,junction`,
 * `?model=gatehouse&width=1,2,3` and `?model=wall-ring` for a small town's whole wall. `lite=1` shows them as
 * seen from afar, `theme=medieval` in grey, `open=1` as with a pet in the gate.
 */

import { Group } from 'three';
import type { Exhibit, ExhibitParams, GalleryModels } from '../../../core/gallery.ts';
import { lookup } from '../../../core/outside.ts';
import { setOpenings } from '../../kit/opening.ts';
import { createCityWallKit } from './kit.ts';
import { buildWalls, type Sample, sampleWalls } from './sample.ts';

/** The outside is in front: what lies below the middle of the map. */
const PARTS: Readonly<Record<string, readonly string[]>> = {
  straight: ['ggggg', 'WWWWW'],
  single: ['g', 'W'],
  corner: ['Wgggg', 'Wgggg', 'Wgggg', 'Wgggg', 'WWWWW'],
  tower: ['g'.repeat(14), `ggg${'W'.repeat(11)}`],
  junction: ['gggWggg', 'gggWggg', 'gggWggg', 'WWWWWWW'],
};

function exhibit(sample: Sample, { quality, num, word }: ExhibitParams): Exhibit {
  const grey = word('theme', 'thai') === 'medieval';
  const kit = createCityWallKit(quality, { tile: { W: grey ? 0x8c8a84 : 0x9b4a33 }, roof: grey ? 0x6b4a3a : 0xa8432f });
  const { city, tileAt } = sample;
  const object = new Group();
  if (num('lite', 0) > 0) object.add(kit.buildLite(city, tileAt, 0, 0, city.width, city.height)!);
  else object.add(...buildWalls(kit, sample));
  // The turntable moves its models, and what is open with them.
  const open = num('open', 0);
  return {
    object,
    update(t, night) {
      kit.update(t, night);
      const at = object.localToWorld(object.position.clone().set(city.width / 2, 1, city.height - 0.5));
      setOpenings([{ x0: at.x - 3, z0: at.z - 1, x1: at.x + 3, z1: at.z + 1, open }], at);
    },
  };
}

function gatehouse(params: ExhibitParams): Exhibit {
  const open = params.num('width', 1);
  const rows = ['g'.repeat(open + 10), `${'W'.repeat(5)}${'G'.repeat(open)}${'W'.repeat(5)}`];
  return exhibit(sampleWalls(rows, [{ id: 'gate', x: 5, y: 1, w: open }]), params);
}

function ring(params: ExhibitParams): Exhibit {
  const wall = `${'W'.repeat(17)}GGG${'W'.repeat(17)}`;
  const rows = [wall, ...Array.from({ length: 27 }, () => `W${'g'.repeat(35)}W`), wall];
  const gates = [0, 28].map((y) => ({ id: `gate ${y}`, x: 17, y, w: 3 }));
  return exhibit(sampleWalls(rows, gates), params);
}

export const models: GalleryModels = {
  wall: (params) => exhibit(sampleWalls(lookup(PARTS, params.word('part', ''), PARTS.straight!)), params),
  gatehouse,
  'wall-ring': ring,
};
