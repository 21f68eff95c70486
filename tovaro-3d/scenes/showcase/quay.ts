/** Where the ships are shown: a teak pier with a pavilion and lanterns, and the city wall across the water. */

import type { Group } from 'three';
import { glow } from '../../art/kit/glow.ts';
import { GOLD, HALL, Place } from '../../art/kit/place.ts';
import { roofTier } from '../../art/kit/roof.ts';

const TILES = 0xa8452c;

function thaiRoof(place: Place, y: number, w: number, tiers: number): void {
  for (let i = 0; i < tiers; i++) {
    const share = 1 - 0.27 * i;
    roofTier(place.pieces, [0, y + 0.3 * w * i, 0], [w * share, 0.42 * w * share, w * share], {
      colour: TILES,
      trim: HALL.gold,
      hang: true,
      chofa: true,
    });
  }
}

function pier(pier: Place): void {
  pier.box([-7.4, 0.55, 0], [2.4, 0.16, 16], HALL.teak);
  for (let i = 0; i < 32; i++)
    pier.box([-7.4, 0.635, -7.75 + 0.5 * i], [2.4, 0.02, 0.46], i % 3 ? HALL.teakLight : 0x84593a);
  for (const x of [-8.5, -6.3])
    for (let i = 0; i < 9; i++) {
      pier.cyl([x, 0.05, -8 + 2 * i], [0.22, 1.6, 0.22], HALL.teakDark);
      pier.cyl([x, 0.87, -8 + 2 * i], [0.26, 0.06, 0.26], HALL.teakDark);
    }
  for (const x of [-8.56, -6.24]) pier.box([x, 0.5, 0], [0.1, 0.22, 16.1], HALL.teakDark);
  for (let i = 0; i < 4; i++) {
    pier.cyl([-6.5, 0.84, -6 + 4 * i], [0.14, 0.42, 0.14], HALL.teak);
    pier.cyl([-6.5, 0.98, -6 + 4 * i], [0.2, 0.07, 0.2], GOLD);
  }
  for (const z of [-2, 1.5, 5]) {
    const post = pier.at([-6.4, 0.63, z]);
    post.cyl([0, 0.85, 0], [0.07, 1.7, 0.07], HALL.teakDark);
    post.box([0.12, 1.66, 0], [0.3, 0.045, 0.045], HALL.teakDark);
    post.sph([0.24, 1.42, 0], [0.24, 0.32, 0.24], glow(0xff9a40, 0.8));
    for (const y of [1.58, 1.26]) post.cyl([0.24, y, 0], [0.13, 0.04, 0.13], HALL.gold);
  }
}

function pavilion(place: Place): void {
  place.box([0, 0.06, 0], [2, 0.12, 2], HALL.stone);
  for (const x of [-0.8, 0.8])
    for (const z of [-0.8, 0.8]) {
      place.cyl([x, 0.95, z], [0.14, 1.9, 0.14], HALL.red);
      for (const y of [0.18, 1.8]) place.cyl([x, y, z], [0.19, 0.08, 0.19], GOLD);
    }
  place.box([0, 1.94, 0], [1.9, 0.12, 1.9], HALL.red);
  place.box([-0.8, 0.5, 0], [0.06, 0.06, 1.5], HALL.teakDark);
  place.box([-0.55, 0.4, 0], [0.4, 0.06, 1.4], HALL.teakLight);
  thaiRoof(place, 2, 2.5, 2);
}

function cityWall(wall: Place): void {
  wall.box([0, 1.5, 0], [60, 5, 2], HALL.stone);
  wall.box([0, 0.2, 0.2], [60, 0.7, 2.2], HALL.stoneDark);
  wall.box([0, 3.8, 0.05], [60, 0.16, 2.1], HALL.stoneDark);
  for (let i = 0; i < 30; i++) wall.box([-29 + 2 * i, 4.3, 0], [1, 0.7, 2], HALL.stoneDark);
  const gate = wall.at([4, 4, 0]);
  gate.box([0, 1, 0], [4, 2, 2.4], HALL.cream);
  gate.box([0, 2.02, 0], [4.3, 0.14, 2.7], HALL.red);
  for (const x of [-1.2, 0, 1.2]) {
    gate.box([x, 1, 1.21], [0.7, 1.1, 0.04], HALL.red);
    gate.box([x, 1, 1.23], [0.5, 0.9, 0.04], glow(0xffc070, 0.5));
  }
  gate.box([0, -2.2, 1.05], [2, 3.4, 0.1], HALL.teakDark);
  thaiRoof(gate, 2.1, 4.6, 3);
}

export function buildQuay(): Group {
  const quay = new Place();
  pier(quay);
  pavilion(quay.at([-7.6, 0.63, -5.5]));
  cityWall(quay.at([-16, 0, -20], [0, 0.5, 0]));
  return quay.pieces.build();
}
