/** The teahouse: four tables where pets meet, a tea bar, and a board of requests. */

import { counter, panel, stool, table } from '../../../art/furniture/joinery.ts';
import { lotus, palm } from '../../../art/furniture/plants.ts';
import { cup, teapot, urn } from '../../../art/furniture/tabletop.ts';
import { HALL } from '../../../art/kit/place.ts';
import { T, type Word } from '../../../services/text/text.ts';
import type { RoomBuilder, RoomKit } from '../kit/kit.ts';

const SIZE = { W: 10, D: 8, H: 4.2 };
const WALL = -SIZE.D / 2 + 0.14;
const STOOLS = [
  [0, 0.95],
  [0, -0.95],
  [0.95, 0],
  [-0.95, 0],
] as const;

function teaTable(kit: RoomKit, x: number, z: number, text?: Word): void {
  for (const [sx, sz] of STOOLS) kit.seat([x + sx, 0.5, z + sz], Math.atan2(-sx, -sz));
  kit.interactive(
    'table',
    kit.fns(['chat']),
    [x, 0, z],
    (place) => {
      table(place, [1.2, 0.74, 1.2], HALL.teakDark, HALL.teak);
      place.box([0, 0.745, 0], [0.62, 0.01, 0.62], HALL.cloth, [0, Math.PI / 4, 0]);
      teapot(place.at([0, 0.75, 0], [0, x, 0]));
      for (let i = 0; i < 3; i++) cup(place.at([0.32 * Math.cos(2.1 * i + x), 0.75, 0.32 * Math.sin(2.1 * i + x)]));
      for (const [sx, sz] of STOOLS) stool(place.at([sx, 0, sz]), 0.5, 0.42);
    },
    text ? { text, plate: 1.5 } : {},
  );
}

export const teahouse: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teak,
    wall: HALL.teakLight,
    wainscot: HALL.teakDark,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
  });

  for (const side of [-1, 1]) {
    const blind = room.at([side * (W / 2 - 0.2), 0.55 * H, -0.12 * D]);
    for (let i = 0; i < 9; i++) blind.cyl([0, 0, -0.8 + 0.2 * i], [0.05, 0.3 * H, 0.05], HALL.bamboo);
    for (const y of [-0.13, 0, 0.13]) blind.cyl([0, y * H, 0], [0.06, 1.75, 0.03], HALL.teakDark, [Math.PI / 2, 0, 0]);
  }
  // The back pair stands close together, so that the front pair does not hide it.
  teaTable(kit, -1.4, -1.2, '喝茶聊天');
  teaTable(kit, 1.4, -1.2);
  teaTable(kit, -2.7, 1.5);
  teaTable(kit, 2.7, 1.5);

  kit.interactive(
    'counter',
    kit.fns(['chat', 'rest']),
    [0, 0, -D / 2 + 0.9],
    (place) => {
      counter(place, [3, 1, 0.8]);
      for (const x of [-0.9, 0.9]) urn(place.at([x, 1.05, 0]));
      for (let i = 0; i < 4; i++) cup(place.at([0, 1.05 + 0.045 * i, 0.05]));
      lotus(place.at([0.42, 1.05, 0.1]), 0x2f5a5a, 0xf2d8a0);
      kit.npc(place, [0, 0.4, -0.7], 0xc9a07a, '茶博士');
    },
    { text: '茶台', plate: 1 },
  );
  kit.interactive('orders', kit.fns(['orders']), [-3.2, 2.2, WALL], (wall) => {
    const place = wall.at([0, 0, 0], undefined, 0.85);
    panel(place, [2.4, 1.6, 0.06], 0x8a6a3a, HALL.teakDark);
    const title = { text: T('委托单'), size: 48, color: '#f3d98a', y: 32 };
    place.box([0, 0.62, 0.06], [2.4, 0.36, 0.08], HALL.teakDark);
    kit.sign(place, [0, 0.62, 0.11], [1.6, 0.3], { sheet: [320, 64], background: '#4a2614', lines: [title] });
    for (let i = 0; i < 6; i++) {
      const note = place.at([-0.7 + 0.7 * (i % 3), i < 3 ? 0.16 : -0.42, 0.08], [0, 0, i % 2 ? 0.06 : -0.05]);
      note.box([0, 0, 0], [0.5, 0.46, 0.012], i % 3 === 1 ? 0xf6e6b8 : HALL.white);
      for (let line = 0; line < 3; line++) note.box([0, 0.07 - 0.1 * line, 0.008], [0.34, 0.02, 0.002], 0x8a7a64);
      note.sph([0, 0.19, 0.012], [0.05, 0.05, 0.04], HALL.red);
    }
  });
  for (const x of [-4.4, 4.4]) palm(room.at([x, 0, -3.4]), 1.6);
  // Clear of the boards.
  for (const x of [-1.2, 1.2]) kit.lantern([x, H - 0.6, 0]);
  return SIZE;
};
