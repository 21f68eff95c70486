/** The pottery: a kiln, a potter's wheel, and shelves of what came out of the fire. */

import { bowls, jar } from '../../../art/furniture/goods.ts';
import { shelf } from '../../../art/furniture/joinery.ts';
import { masonry } from '../../../art/furniture/masonry.ts';
import { HALL, type Place, U } from '../../../art/kit/place.ts';
import { archTop } from '../../../art/kit/shapes.ts';
import { shaded } from '../../../art/kit/tones.ts';
import { toolBench, workshop } from './workshop.ts';

const GLAZES = [0x2f6a56, 0x9a5430, 0xd8c8a0, 0x3f5480, 0x74402a] as const;
const BRICK = 0x9c6246;
const RAW = 0xa87248;

function kiln(place: Place, H: number): void {
  // Courses that draw in towards the top.
  for (let i = 0; i < 9; i++) {
    const [from, to] = [i / 9, (i + 1) / 9];
    const share = Math.sqrt(1 - ((from + to) / 2) ** 2);
    const tone = shaded(BRICK, i % 2 ? 0.92 : 1.06);
    place.cyl([0, 0.2 + 1.7 * ((from + to) / 2), 0], [3 * share, 1.7 / 9 - 0.015, 2.4 * share], tone);
    place.cyl([0, 0.2 + 1.7 * to, 0], [2.94 * share, 0.03, 2.34 * share], shaded(BRICK, 0.55));
  }
  place.cyl([0, 0.12, 0], [3.1, 0.24, 2.5], 0x6a4a36);
  place.cyl([0, 1.88, 0], [0.7, 0.12, 0.6], 0x6a4a36);
  masonry(place.at([0.9, 1, -0.7]), [0.6, H - 1, 0.6], BRICK);
  const door = place.at([0, 0, 1.08]);
  door.box([0, 0.45, 0.06], [1.2, 0.9, 0.3], shaded(BRICK, 0.75));
  door.add(archTop(), [0, 0.9, 0.06], [1.2, 1.2, 0.3], shaded(BRICK, 0.75));
  door.box([0, 0.45, 0.2], [0.86, 0.9, 0.04], 0x241a14);
  door.add(archTop(), [0, 0.9, 0.2], [0.86, 0.86, 0.04], 0x241a14);
  door.box([0, 0.06, 0.34], [1.3, 0.12, 0.3], 0x6a4a36);
}

function wheel(place: Place): void {
  place.cyl([0, 0.05, 0], [0.8, 0.1, 0.8], HALL.teakDark);
  place.cyl([0, 0.33, 0], [0.26, 0.56, 0.26], HALL.teakDark);
  place.cyl([0, 0.64, 0], [0.9, 0.07, 0.9], HALL.teak);
  place.cyl([0, 0.685, 0], [0.5, 0.02, 0.5], 0x9a7a5c);
  // A pot that grows out of its lump.
  place.cyl([0, 0.73, 0], [0.34, 0.08, 0.34], 0xb07a52);
  place.sph([0, 0.86, 0], [0.4, 0.3, 0.4], 0xb07a52);
  place.cyl([0, 1, 0], [0.22, 0.12, 0.22], 0xb07a52);
  place.add(U.torus, [0, 1.06, 0], [0.26, 0.26, 0.5], 0xb8845c, [Math.PI / 2, 0, 0]);
  place.cyl([0, 1.055, 0], [0.2, 0.01, 0.2], 0x6a4630);
}

export const pottery = workshop(
  4.6,
  { floor: 0x9a8a72, wall: 0xb8946c, wainscot: 0x7a5a3e, ceiling: HALL.teakDark, trim: HALL.teakDark },
  (kit, { W, D, H }) => {
    const { room } = kit;
    kit.interactive(
      'kiln',
      kit.fns(['craft']),
      [-0.8, 0, -D / 2 + 1.3],
      (place) => {
        kiln(place, H);
        kit.flame(place, [0, 0.14, 1.34], 0.7, 4);
      },
      { text: '陶窑（烧制）', plate: 2.5 },
    );
    kit.fireLight([-0.8, 0.9, -D / 2 + 3], 6);
    kit.interactive(
      'wheel',
      kit.fns(['craft']),
      [-2.8, 0, 1],
      (place) => {
        wheel(place);
        kit.npc(place, [0.85, -0.25, -0.3], 0xc9a07a, '陶工');
      },
      { text: '拉坯', plate: 2 },
    );
    kit.interactive(
      'pottery',
      kit.fns(['craft']),
      [W / 2 - 0.45, 0, -0.4],
      (wall) => {
        const place = wall.at([0, 0, 0], [0, -Math.PI / 2, 0]);
        const boards = [0.4, 1.2, 2];
        shelf(place, [2.7, 2.6, 0.55], boards);
        for (const [r, y] of boards.entries())
          for (let k = 0; k < 4; k++) {
            const spot = place.at([-0.95 + 0.63 * k, y + 0.025, 0]);
            const glaze = GLAZES[(r + k) % GLAZES.length]!;
            if ((r + k) % 2) jar(spot, 0.38, 0.5, glaze);
            else bowls(spot, glaze, 2, 0.4);
          }
      },
      { text: '陶器', plate: 2.6 },
    );
    toolBench(kit, [2, 0, 1.6]);

    for (let i = 0; i < 5; i++) {
      const [column, layer] = i < 3 ? [i, 0] : [i - 2.5, 1];
      const log = room.at([-3 + 0.24 * column, 0.11 + 0.19 * layer, -D / 2 + 1.6], [Math.PI / 2, 0.3 * i, 0]);
      log.cyl([0, 0, 0], [0.22, 0.8, 0.22], i % 2 ? 0x8a5a32 : 0x74482a);
      for (const end of [-1, 1]) log.cyl([0, 0.402 * end, 0], [0.17, 0.005, 0.17], 0xd9b07a);
    }
    for (const [x, z] of [
      [-3.9, -1.5],
      [-3.3, -1.9],
      [-3.9, -2.4],
    ] as const)
      jar(room.at([x, 0, z]), 0.72, 0.95, RAW, { raw: true });
  },
);
