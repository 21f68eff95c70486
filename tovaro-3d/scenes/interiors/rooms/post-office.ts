/** The post office: letters in their pigeonholes, a counter, parcels, and lockers to rent. */

import { parcel } from '../../../art/furniture/goods.ts';
import { counter } from '../../../art/furniture/joinery.ts';
import { palm } from '../../../art/furniture/plants.ts';
import { balance, sheet, stamp } from '../../../art/furniture/tabletop.ts';
import { GOLD, HALL, type Place, polish } from '../../../art/kit/place.ts';
import type { RoomBuilder } from '../kit/kit.ts';

const SIZE = { W: 11, D: 8, H: 4.4 };
const POST_RED = 0xb0261a;

function pigeonholes(place: Place): void {
  place.box([0, 1.6, -0.02], [4.4, 2.6, 0.44], HALL.teakDark);
  for (const side of [-1, 1]) place.box([2.1 * side, 0.15, 0], [0.12, 0.3, 0.44], HALL.teakDark);
  for (let i = 0; i <= 8; i++) place.box([(i - 4) * 0.53, 1.6, 0.23], [0.05, 2.6, 0.1], HALL.teak);
  for (let row = 0; row <= 5; row++) place.box([0, 0.36 + 0.5 * row, 0.23], [4.3, 0.05, 0.1], HALL.teak);
  for (let row = 0; row < 5; row++)
    for (let i = 0; i < 8; i++) {
      const hole = place.at([(i - 3.5) * 0.53, 0.61 + 0.5 * row, 0.205]);
      hole.box([0, 0, 0], [0.47, 0.44, 0.01], 0x241610);
      if ((3 * row + i) % 4 === 0) continue;
      const letter = hole.at([0, -0.05, 0.02], [-0.12, 0, (((row + i) % 3) - 1) * 0.08]);
      letter.box([0, 0, 0], [0.36, 0.26, 0.015], i % 3 === 2 ? HALL.cream : HALL.white);
      letter.box([0.12, 0.07, 0.009], [0.07, 0.07, 0.004], [HALL.red, 0x3f7080, HALL.gold][(row + i) % 3]!);
      for (const y of [0, -0.05]) letter.box([-0.05, y, 0.009], [0.16, 0.014, 0.002], 0x8a8070);
    }
  place.box([0, 2.94, 0.03], [4.5, 0.1, 0.56], HALL.teakDark);
  place.box([0, 3.02, 0.05], [4.6, 0.08, 0.62], GOLD);
}

function postbox(place: Place): void {
  const red = polish(POST_RED);
  place.cyl([0, 0.07, 0], [0.72, 0.14, 0.72], 0x3a2418);
  place.cyl([0, 0.68, 0], [0.6, 1.1, 0.6], red);
  place.cyl([0, 1.22, 0], [0.7, 0.08, 0.7], red);
  place.sph([0, 1.24, 0], [0.64, 0.34, 0.64], red);
  place.sph([0, 1.43, 0], [0.09, 0.09, 0.09], GOLD);
  for (const y of [0.2, 1.16]) place.cyl([0, y, 0], [0.62, 0.03, 0.62], GOLD);
  place.box([0, 1, 0.285], [0.34, 0.12, 0.06], HALL.redDeep);
  place.box([0, 0.99, 0.31], [0.28, 0.04, 0.03], HALL.ink);
  place.box([0, 0.66, 0.292], [0.26, 0.32, 0.03], HALL.cream);
  place.box([0, 0.7, 0.31], [0.16, 0.1, 0.006], POST_RED);
}

function lockers(place: Place): void {
  place.box([0, 1.08, -0.05], [2.3, 2.16, 0.5], 0x55554a);
  place.box([0, 2.2, -0.03], [2.4, 0.08, 0.58], HALL.teakDark);
  for (let row = 0; row < 3; row++)
    for (let i = 0; i < 3; i++) {
      const door = place.at([(i - 1) * 0.75, 0.38 + 0.71 * row, 0.21]);
      door.box([0, 0, 0], [0.7, 0.68, 0.04], 0x74766a);
      door.box([0, 0, 0.022], [0.56, 0.54, 0.01], 0x7e8074);
      for (let slit = 0; slit < 3; slit++) door.box([0, 0.2 - 0.05 * slit, 0.029], [0.26, 0.018, 0.004], 0x3a3a34);
      door.sph([0.24, -0.04, 0.04], [0.07, 0.07, 0.05], GOLD);
    }
}

export const postOffice: RoomBuilder = (kit) => {
  const { room, spec } = kit;
  const { W, D, H } = SIZE;
  kit.shell({ ...SIZE, floor: HALL.stone, wall: HALL.cream, wainscot: HALL.red, ceiling: HALL.teakDark });

  kit.interactive('mail_slots', kit.fns(['inbox']), [0, 0, -D / 2 + 0.35], pigeonholes, {
    text: '信格（收件）',
    plate: 3.3,
  });
  kit.interactive(
    'counter',
    kit.fns(['mail']),
    [0, 0, -D / 2 + 1.9],
    (place) => {
      counter(place, [4, 1.04, 0.8], { front: HALL.red });
      balance(place.at([-1.4, 1.09, 0]));
      sheet(place.at([0.25, 1.09, 0.05], [0, -0.1, 0]));
      stamp(place.at([0.75, 1.09, 0.1]));
      parcel(place.at([1.5, 1.09, 0], [0, 0.3, 0]), 0.28);
      kit.npc(place, [-0.6, 0.4, -0.75], 0xc9a07a, '邮差');
      kit.npc(place, [0.9, 0.4, -0.75], 0xd9b38c, '邮差');
    },
    { text: '柜台（寄信寄东西）', plate: 0.6 },
  );
  kit.interactive(
    'parcels',
    kit.fns(['mail']),
    [-3.4, 0, 1],
    (place) => {
      const pile = [
        [0, 0, 0, 0.6, 0.1],
        [0.85, 0, 0.1, 0.5, -0.2],
        [0.05, 0.6, 0, 0.42, 0.5],
        [0.2, 0, 0.75, 0.4, 0.3],
        [0.85, 0, 0.8, 0.36, -0.4],
      ] as const;
      for (const [i, [x, y, z, s, turn]] of pile.entries())
        parcel(place.at([x, y, z], [0, turn, 0]), s, [0xb88a54, 0xc89a64, 0xa87a48][i % 3]);
    },
    { text: '包裹', plate: 1.6 },
  );
  kit.interactive('postbox', kit.fns(['mail']), [2.9, 0, 1.9], postbox, { text: '邮筒', plate: 1.8 });
  // Not every post office rents lockers.
  if (!spec.functions || spec.functions.includes('locker'))
    kit.interactive(
      'locker',
      kit.fns(['locker']),
      [W / 2 - 0.45, 0, -0.6],
      (place) => lockers(place.at([0, 0, 0], [0, -Math.PI / 2, 0])),
      { text: '寄存柜', plate: 2.6 },
    );
  palm(room.at([-W / 2 + 0.6, 0, -D / 2 + 0.6]), 1.7);
  for (const x of [-2.6, 2.6]) kit.lantern([x, H - 0.85, 0.8]);
  return SIZE;
};
