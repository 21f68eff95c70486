/** The public kitchen: a big stove with two woks, a table to chop on, and knives on the wall. */

import { jar, sack } from '../../../art/furniture/goods.ts';
import { wok } from '../../../art/furniture/hearths.ts';
import { panel, table } from '../../../art/furniture/joinery.ts';
import { IRON, knife } from '../../../art/furniture/tools.ts';
import { HALL, type Place, polish, U } from '../../../art/kit/place.ts';
import { workshop } from './workshop.ts';

const PLASTER = 0xe8e0d0;
const BRASS = polish(HALL.brass);

function stove(place: Place, H: number): void {
  place.box([0, 0.5, 0], [3.6, 1, 1.2], PLASTER);
  place.box([0, 0.06, 0.01], [3.66, 0.12, 1.24], HALL.stoneDark);
  place.box([0, 0.84, 0.02], [3.62, 0.14, 1.2], HALL.red);
  place.box([0, 1.02, 0], [3.7, 0.07, 1.3], 0x7a4e34);
  for (let i = 0; i < 18; i++)
    place.add(U.box, [-1.7 + 0.2 * i, 0.84, 0.625], [0.07, 0.07, 0.012], HALL.gold, [0, 0, Math.PI / 4]);
  for (const x of [-0.9, 0.9]) {
    place.box([x, 0.42, 0.6], [0.78, 0.6, 0.04], 0x8a5a40);
    place.box([x, 0.42, 0.615], [0.6, 0.46, 0.03], 0x241a14);
    place.box([x, 0.17, 0.7], [0.86, 0.08, 0.24], 0x7a4e34);
    wok(place.at([x, 1.05, 0], [0, x, 0], 1.5));
  }
  place.box([1.35, (H + 1.05) / 2, -0.4], [0.6, H - 1.05, 0.3], PLASTER);
  for (const y of [1.9, 2.9]) place.box([1.35, y, -0.39], [0.66, 0.07, 0.34], 0x7a4e34);
  place.box([1.35, 1.1, -0.38], [0.72, 0.14, 0.4], 0x7a4e34);
  // Bowls wait between the woks.
  for (let i = 0; i < 3; i++)
    place.cyl([0, 1.08 + 0.05 * i, 0.25], [0.26, 0.045, 0.26], i % 2 ? HALL.cream : polish(0x3f7080));
}

function chopping(place: Place): void {
  table(place, [2.2, 0.8, 0.9], HALL.teakLight, HALL.teak);
  place.cyl([-0.55, 0.86, 0.05], [0.56, 0.12, 0.56], 0xb08050);
  place.cyl([-0.55, 0.922, 0.05], [0.48, 0.006, 0.48], 0xd0a878);
  knife(place.at([-0.5, 0.94, 0.1], [Math.PI / 2, 0, 0.7]), 0.44);
  const greens = [0x4f8a3a, 0xc8302a, 0xe8c040, 0x6a9a4a, 0xd8602a];
  for (const [i, colour] of greens.entries()) {
    const [x, z] = [0 + 0.2 * i, i % 2 ? -0.2 : 0.12];
    place.sph([x, 0.88, z], [0.2, 0.17, 0.18], colour);
    place.cone([x, 0.98, z], [0.06, 0.07, 0.06], 0x3e6a30);
  }
  for (let i = 0; i < 4; i++)
    place.cyl([0.2 + 0.05 * i, 0.83, 0.33], [0.035, 0.6, 0.035], i % 2 ? 0xa8c070 : 0xc8d890, [
      0,
      0.05 * i,
      Math.PI / 2,
    ]);
}

function potRail(place: Place): void {
  place.cyl([0, 2.6, 0.12], [0.05, 1.9, 0.05], BRASS, [0, 0, Math.PI / 2]);
  for (const x of [-0.85, 0.85]) place.box([x, 2.6, 0.06], [0.06, 0.1, 0.14], HALL.teakDark);
  for (let i = 0; i < 4; i++) {
    const [x, w, metal] = [-0.66 + 0.44 * i, 0.4 - 0.04 * i, i % 2 ? IRON : BRASS];
    place.cyl([x, 2.45, 0.13], [0.03, 0.3, 0.03], metal);
    place.cyl([x, 2.3 - w / 2, 0.13], [w, 0.09, w], metal, [Math.PI / 2, 0, 0]);
    place.cyl([x, 2.3 - w / 2, 0.18], [0.8 * w, 0.012, 0.8 * w], i % 2 ? 0x2a2a2e : 0xc89a4a, [Math.PI / 2, 0, 0]);
  }
}

export const kitchen = workshop(
  4.4,
  { floor: HALL.stone, wall: HALL.cream, wainscot: HALL.teak, ceiling: HALL.teakDark, trim: HALL.teakDark },
  (kit, { D, H }) => {
    const { room } = kit;
    kit.interactive(
      'stove',
      kit.fns(['craft']),
      [-0.4, 0, -D / 2 + 0.9],
      (place) => {
        stove(place, H);
        for (const x of [-0.9, 0.9]) kit.flame(place, [x, 0.2, 0.68], 0.4, 3);
        kit.npc(place, [2.4, -0.25, 0.5], 0xd9b38c, '厨子');
      },
      { text: '大灶（做饭）', plate: 2.3 },
    );
    kit.fireLight([-0.4, 0.6, -D / 2 + 2], 4);
    kit.interactive('prep_table', kit.fns(['craft']), [-2.3, 0, 0.7], chopping, {
      r: [0, 0.35, 0],
      text: '案板',
      plate: 1.5,
    });
    kit.interactive(
      'knife_rack',
      kit.fns(['repair']),
      [2.8, 0, -D / 2 + 0.15],
      (place) => {
        potRail(place);
        panel(place.at([0, 1.38, 0]), [1.4, 0.62, 0.05], HALL.teakDark, HALL.teak);
        for (let i = 0; i < 5; i++) knife(place.at([-0.48 + 0.24 * i, 1.38, 0.1]), 0.46 - 0.03 * (i % 3));
      },
      // Beside the cook, who stands right before it.
      { text: '刀架（修工具）', plate: 2.9, worker: { p: [3.2, 0, -2.2], turn: Math.PI } },
    );
    for (const z of [-1.2, -2.3]) jar(room.at([-3.65, 0, z]), 0.9, 1.1, 0x5e3c2a, { lid: HALL.teakDark });
    for (const [x, y] of [
      [3, 0],
      [3.65, 0],
      [3.3, 0.45],
    ] as const)
      sack(room.at([x, y, 1.6]), 0.66);
  },
);
