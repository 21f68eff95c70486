/** What can be gathered on the islands. */

import type { Place } from '../../../art/kit/place.ts';
import { lookup } from '../../../core/outside.ts';
import { hash1 } from '../../../core/random.ts';
import type { SeaNode } from '../summary.ts';

type Build = (place: Place, node: SeaNode) => void;

const handle = 0x7a5a36;

const MODELS: Readonly<Record<string, Build>> = {
  hardwood_tree(place) {
    place.cyl([0, 1, 0], [0.36, 2, 0.36], 0x4a2e1a);
    for (const a of [0.4, 2.5, 4.6]) place.cone([0.2 * Math.cos(a), 0.2, 0.2 * Math.sin(a)], [0.3, 0.5, 0.3], 0x4a2e1a);
    place.sph([0, 2.6, 0], [2.3, 1.7, 2.3], 0x24502a);
    place.sph([0.4, 3.2, 0.1], [1.4, 1.2, 1.4], 0x2e6030);
    place.sph([-0.7, 2.9, 0.5], [1, 0.8, 1], 0x35703a);
  },
  tree(place) {
    place.cyl([0, 0.8, 0], [0.2, 1.6, 0.2], handle);
    place.cone([0, 1.9, 0], [1.5, 1.5, 1.5], 0x3f7d3a);
    place.cone([0, 2.5, 0], [1.05, 1.2, 1.05], 0x4c9046);
  },
  berry_bush(place, { x, y }) {
    place.sph([0, 0.42, 0], [1.3, 0.9, 1.3], 0x3c7a36);
    place.sph([0.3, 0.6, 0.2], [0.8, 0.6, 0.8], 0x4a8c42);
    const r = 6.28 * hash1(x, y);
    for (let i = 0; i < 7; i++) {
      const a = r + 1.3 * i;
      place.sph([0.58 * Math.cos(a), i % 2 ? 0.72 : 0.48, 0.58 * Math.sin(a)], [0.17, 0.17, 0.17], 0xd8303a);
    }
  },
  stone_quarry(place) {
    for (const [x, z, s, colour] of [
      [-0.25, 0, 1, 0x9a948a],
      [0.55, 0.3, 0.7, 0x8a847a],
      [0.2, -0.55, 0.6, 0xa8a298],
    ] as const)
      place.box([x, 0.3 * s, z], [0.9 * s, 0.7 * s, 0.8 * s], colour, [0.1, s, 0.12]);
    place.cyl([0.1, 0.55, 0.55], [0.06, 0.9, 0.06], handle, [-0.5, 0, 0]);
    place.box([0.1, 0.93, 0.34], [0.46, 0.09, 0.09], 0x5a6068, [-0.5, 0, 0]);
  },
  beach(place) {
    place.sph([-0.3, 0.08, 0.1], [0.32, 0.16, 0.26], 0xf6e6dc);
    place.sph([0.3, 0.08, 0.3], [0.3, 0.16, 0.24], 0xf2b8b0);
    for (let i = 0; i < 5; i++) {
      const a = 1.257 * i;
      place.cone([0.1 + 0.14 * Math.cos(a), 0.05, -0.35 - 0.14 * Math.sin(a)], [0.14, 0.3, 0.08], 0xf08a3a, [
        0,
        a,
        -Math.PI / 2,
      ]);
    }
  },
  fish_spot(place) {
    place.cyl([0, 0.5, 0], [0.1, 1, 0.1], handle);
    place.cyl([0.42, 1.15, 0], [0.035, 1.1, 0.035], 0x9a7a4a, [0, 0, -0.9]);
    place.cyl([0.9, 0.85, 0], [0.012, 1.2, 0.012], 0xe8e8e0);
    place.sph([0.9, 0.24, 0], [0.18, 0.18, 0.18], 0xe8402a);
    place.cyl([-0.35, 0.16, 0.2], [0.34, 0.32, 0.34], 0xb8945a);
  },
  pirate_cache(place) {
    for (const turn of [-0.78, 0.78]) place.box([0, 0.05, 0], [1.3, 0.05, 0.22], 0xc82a1a, [0, turn, 0]);
    place.sph([0.55, 0.08, -0.45], [0.7, 0.36, 0.6], 0x8a6a40);
    place.cyl([0.6, 0.6, -0.45], [0.05, 0.9, 0.05], handle, [0, 0, -0.2]);
    place.box([0.7, 1.06, -0.45], [0.24, 0.05, 0.05], handle, [0, 0, -0.2]);
  },
};

const other: Build = (place) => void place.sph([0, 0.4, 0], [0.4, 0.4, 0.4], 0xe8c040);

/** On the middle of its tile, on a pale ring that says: something is to be had here. */
export function islandNode(place: Place, node: SeaNode): void {
  place.cyl([0, 0.03, 0], [1.6, 0.04, 1.6], 0xf2e6b8);
  place.cyl([0, 0.04, 0], [1.36, 0.04, 1.36], 0xd8c890);
  lookup(MODELS, node.kind, other)(place, node);
}
