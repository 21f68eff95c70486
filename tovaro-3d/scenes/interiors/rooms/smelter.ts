/** The smelter: a furnace that melts ore, and an anvil where tools are mended. */

import { ingot } from '../../../art/furniture/goods.ts';
import { masonry } from '../../../art/furniture/masonry.ts';
import { hammer, IRON, STEEL, tongs } from '../../../art/furniture/tools.ts';
import { glow } from '../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish } from '../../../art/kit/place.ts';
import { solid } from '../../../core/shapes.ts';
import { workshop } from './workshop.ts';

const BRICK = 0x8e5642;
const SOOT = 0x241a14;

function furnace(place: Place, H: number): void {
  masonry(place, [2.4, 1.9, 1.6], BRICK);
  place.box([0, 1.93, 0], [2.56, 0.1, 1.76], 0x4a3a30);
  place.at([0, 1.98, -0.3]).box([0, 0.1, 0], [1.3, 0.2, 1.1], 0x4a3a30);
  masonry(place.at([0, 2.08, -0.3]), [1, H - 2.08, 1], BRICK);
  // The mouth between its jambs, with an ember bed.
  place.box([0, 0.75, 0.8], [1.1, 0.8, 0.06], SOOT);
  for (const side of [-1, 1]) place.box([0.64 * side, 0.75, 0.86], [0.2, 0.86, 0.16], 0x6a4a3a);
  place.box([0, 1.26, 0.87], [1.6, 0.2, 0.2], 0x6a4a3a);
  place.box([0, 0.3, 0.92], [1.6, 0.12, 0.34], 0x6a4a3a);
  for (let i = 0; i < 7; i++)
    place.add(
      solid(),
      [-0.42 + 0.14 * i, 0.4, 0.88 + 0.04 * (i % 2)],
      [0.17, 0.13, 0.15],
      i % 3 ? SOOT : glow(0xff6a22, 1.2),
    );
}

/** Leather folds between two boards, the nozzle at −x. */
function bellows(place: Place): void {
  place.cone([-0.42, 0.62, 0], [0.16, 0.42, 0.16], IRON, [0, 0, Math.PI / 2]);
  for (let i = 0; i < 4; i++)
    place.box([0.08, 0.44 + 0.12 * i, 0], [0.6 - 0.03 * (i % 2), 0.1, 0.5 - 0.06 * (i % 2)], 0x7a4a2c);
  for (const y of [0.37, 0.88]) place.box([0.1, y, 0], [0.74, 0.05, 0.58], HALL.teakLight);
  place.cyl([0.5, 1, 0], [0.05, 0.3, 0.05], HALL.teakDark);
  for (const x of [-0.15, 0.35]) place.box([x, 0.17, 0], [0.09, 0.34, 0.5], HALL.teakDark);
}

function anvil(place: Place): void {
  place.cyl([0, 0.3, 0], [0.7, 0.6, 0.7], HALL.teakDark);
  for (const y of [0.12, 0.5]) place.cyl([0, y, 0], [0.73, 0.05, 0.73], IRON);
  place.cyl([0, 0.605, 0], [0.6, 0.01, 0.6], HALL.teakLight);
  place.box([0, 0.64, 0], [0.42, 0.08, 0.3], IRON);
  place.box([0, 0.73, 0], [0.26, 0.14, 0.2], IRON);
  place.box([0.02, 0.86, 0], [0.56, 0.14, 0.26], STEEL);
  place.cone([-0.4, 0.87, 0], [0.13, 0.34, 0.22], STEEL, [0, 0, Math.PI / 2]);
  place.box([0.08, 0.95, 0.02], [0.36, 0.035, 0.06], glow(0xff8a3a, 1.4), [0, 0.2, 0]);
  hammer(place.at([0.16, 0.97, -0.1], [Math.PI / 2, 0, 1.9]), 0.4);
}

export const smelter = workshop(
  4.6,
  { floor: HALL.stoneDark, wall: 0x7a6452, wainscot: 0x4e4034, ceiling: 0x3a2c22, trim: HALL.teakDark },
  (kit, { D, H }) => {
    const { room } = kit;
    kit.interactive(
      'furnace',
      kit.fns(['craft']),
      [-0.6, 0, -D / 2 + 1],
      (place) => {
        furnace(place, H);
        kit.flame(place, [0, 0.42, 0.9], 0.8, 4);
        bellows(place.at([1.75, 0, 0.1]));
      },
      { text: '熔炉（冶炼）', plate: 2.4 },
    );
    kit.fireLight([-0.6, 1, -D / 2 + 2.6], 6);
    kit.interactive(
      'anvil',
      kit.fns(['repair']),
      [2.4, 0, 0.3],
      (place) => {
        anvil(place);
        kit.npc(place, [0.95, -0.25, -0.35], 0xb08a6a, '铁匠');
      },
      { text: '铁砧（修工具）', plate: 2.1 },
    );

    for (let i = 0; i < 9; i++) {
      const layer = i < 5 ? 0 : i < 8 ? 1 : 2;
      const [x, z] = [
        [-3.4, 0.9],
        [-3, 1.3],
        [-2.5, 1],
        [-3.35, 1.3],
        [-2.9, 0.9],
        [-3.2, 1.1],
        [-2.75, 1.1],
        [-3, 0.98],
        [-3, 1.1],
      ][i]!;
      const ore = i % 3 === 1 ? polish(0x9a6a4a) : i % 2 ? 0x6e6258 : 0x847468;
      room.add(solid(), [x!, 0.18 + 0.26 * layer, z!], [0.44, 0.38, 0.42], ore, [i, 2 * i, 0]);
    }
    for (let i = 0; i < 6; i++) {
      const [column, layer] = [i < 4 ? i : i - 3.5, i < 4 ? 0 : 1];
      ingot(room.at([-2.1 + 0.3 * column, 0.2 * layer, 2]), i % 2 ? STEEL : polish(0x7c8288), 1.65);
    }
    const trough = room.at([3.6, 0, 2]);
    trough.box([0, 0.25, 0], [1.1, 0.5, 0.6], HALL.teakDark);
    trough.box([0, 0.47, 0], [1.16, 0.08, 0.66], HALL.teak);
    trough.box([0, 0.512, 0], [0.98, 0.01, 0.48], polish(0x3e6a7a));
    room.box([3.48, 2.52, -D / 2 + 0.12], [1.3, 0.1, 0.06], HALL.teakDark);
    for (let i = 0; i < 4; i++) {
      room.sph([3 + 0.32 * i, 2.52, -D / 2 + 0.18], [0.05, 0.05, 0.08], GOLD);
      tongs(room.at([3 + 0.32 * i, 2.2, -D / 2 + 0.19]));
    }
  },
);
