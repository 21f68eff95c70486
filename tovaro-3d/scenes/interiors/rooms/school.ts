/** The school: a blackboard, a lectern, and low desks to kneel at. */

import { books } from '../../../art/furniture/goods.ts';
import { cushion, panel, shelf } from '../../../art/furniture/joinery.ts';
import { lotus, palm } from '../../../art/furniture/plants.ts';
import { ink, openBook, sheet } from '../../../art/furniture/tabletop.ts';
import { GOLD, HALL, type Place, U } from '../../../art/kit/place.ts';
import { T } from '../../../services/text/text.ts';
import type { RoomBuilder } from '../kit/kit.ts';

const SIZE = { W: 11, D: 8, H: 4.6 };
const COVERS = [0x8a3226, 0x345a80, 0x567a44, 0x9a7a34, 0x6a4468] as const;

function lectern(place: Place): void {
  place.box([0, 0.55, 0], [0.9, 1.1, 0.6], HALL.red);
  place.box([0, 0.06, 0], [1, 0.12, 0.7], HALL.teakDark);
  place.box([0, 1.12, 0], [1, 0.06, 0.7], GOLD);
  place.box([0, 0.6, 0.305], [0.66, 0.72, 0.02], HALL.redDeep);
  place.add(U.box, [0, 0.62, 0.32], [0.26, 0.26, 0.02], GOLD, [0, 0, Math.PI / 4]);
  openBook(place.at([0, 1.16, 0], [0.12, 0, 0]));
}

function desk(place: Place, first: boolean): void {
  place.box([0, 0.4, 0], [1.4, 0.05, 0.6], HALL.teakLight);
  for (const side of [-1, 1]) {
    place.box([0.62 * side, 0.19, 0], [0.06, 0.38, 0.5], HALL.teak);
    place.box([0.62 * side, 0.03, 0], [0.09, 0.06, 0.58], HALL.teak);
  }
  place.box([0, 0.33, 0], [1.2, 0.08, 0.04], HALL.teak);
  sheet(place.at([-0.12, 0.426, 0.02], [0, 0.08, 0]), [0.4, 0.3]);
  ink(place.at([0.4, 0.425, -0.1]));
  for (const side of [-1, 1]) cushion(place.at([0.36 * side, 0, 0.6]), [0.55, 0.12, 0.5], first ? 0xb04030 : 0x8a2a1e);
}

export const school: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teak,
    wall: HALL.white,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
  });

  kit.interactive(
    'blackboard',
    kit.fns(['learn']),
    [0, 2.4, -D / 2 + 0.14],
    (place) => {
      panel(place, [4.2, 1.8, 0.05], HALL.teakDark, HALL.teak);
      const lines = [
        { text: T('今天学：手艺'), size: 64, color: '#eef0e0', y: 110 },
        { text: 'ก  ข  ค   ·   一  二  三', size: 46, color: '#d8dcc8', y: 220 },
      ];
      kit.sign(place, [0, 0, 0.06], [3.9, 1.5], { sheet: [780, 300], background: '#2f4a3a', lines });
      place.box([0, -0.92, 0.12], [4, 0.05, 0.16], HALL.teak);
      for (const [i, x] of [-0.9, -0.6, 1.1].entries())
        place.cyl([x, -0.875, 0.13], [0.04, 0.16, 0.04], i === 1 ? 0xf0c0b0 : 0xf6f4ec, [0, 0, Math.PI / 2]);
      place.box([1.5, -0.86, 0.13], [0.24, 0.08, 0.1], HALL.teakLight);
    },
    { text: '黑板', plate: 1.25 },
  );
  kit.interactive(
    'teacher',
    kit.fns(['learn']),
    [1.6, 0, -D / 2 + 1.7],
    (place) => {
      lectern(place);
      kit.npc(place, [-0.85, -0.25, -0.2], 0xc9a07a);
    },
    { text: '先生（学手艺）', plate: 2.3 },
  );
  for (const z of [0.3, 1.9])
    for (const x of [-2.8, 0, 2.8]) {
      const first = z === 0.3 && x === -2.8;
      const plate = first ? ({ text: '书桌', plate: 1.2 } as const) : {};
      kit.interactive('desk', kit.fns(['learn']), [x, 0, z], (place) => desk(place, first), plate);
    }
  kit.interactive(
    'bookshelf',
    kit.fns(['learn']),
    [-W / 2 + 0.45, 0, -1.4],
    (wall) => {
      const place = wall.at([0, 0, 0], [0, Math.PI / 2, 0]);
      const boards = [0.1, 0.8, 1.5, 2.2];
      shelf(place, [2, 2.5, 0.5], boards);
      for (let row = 0; row < 3; row++) {
        const covers = Array.from({ length: 9 }, (_, i) => COVERS[(3 * row + i) % COVERS.length]!);
        books(place.at([0, boards[row]! + 0.025, 0.03]), covers, 1.7, 0.56);
      }
    },
    { text: '书架', plate: 2.8 },
  );
  palm(room.at([W / 2 - 0.6, 0, -D / 2 + 0.6]), 1.7);
  lotus(room.at([-W / 2 + 0.5, 2.56, -1.4]));
  // Clear of the blackboard and the shelf.
  for (const x of [-1.9, 1.9]) kit.lantern([x, H - 0.6, 0.8]);
  return SIZE;
};
