/** The notice kiosk: what the town has to say, and what its people want to sell. */

import { bench, counter, panel } from '../../../../art/furniture/joinery.ts';
import { pottedPlant } from '../../../../art/furniture/ornaments.ts';
import { palm } from '../../../../art/furniture/plants.ts';
import { ink, sheet, stamp } from '../../../../art/furniture/tabletop.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { MinStd } from '../../../../core/random.ts';
import { cone } from '../../../../core/shapes.ts';
import { T } from '../../../../services/text/text.ts';
import { swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { KIOSK, KIOSK_WALL, kiosk } from './kiosk.ts';

const PAPERS = [0xf2ead8, 0xe8dcc0, 0xf6f0e0, 0xead8b8] as const;
const PINS = [0xc0301a, 0x2a5a9a, 0xd8a020] as const;
const WRITING = 0x6a5a4a;
const ADS = [0xf2ead8, 0xf0d070, 0xd8e8f0] as const;

/** Papers pinned up in rows, with gaps where one was taken down; the same ones at every visit. */
function notices(place: Place, [columns, rows]: readonly [number, number], [w, h]: readonly [number, number]): void {
  const random = new MinStd(7);
  const draw = () => random.unit();
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      if (draw() < 0.12) continue;
      const x = 1.15 * w * column + 0.08 * (draw() - 0.5);
      const y = 1.15 * h * row + 0.06 * (draw() - 0.5);
      const colour = PAPERS[Math.floor(4 * draw())]!;
      const paper = place.at([x, y, 0], [0, 0, 0.12 * (draw() - 0.5)]);
      const pin = PINS[Math.floor(3 * draw())]!;
      paper.box([0, 0, 0], [w, h, 0.01], colour);
      paper.box([0, 0.25 * h, 0.006], [0.5 * w, 0.036, 0.005], row % 2 ? 0x7a1e14 : HALL.ink);
      for (const line of [0.08, -0.06, -0.2]) paper.box([0, line * h, 0.006], [0.7 * w, 0.016, 0.005], WRITING);
      // Some bear the town's seal.
      if ((row + column) % 3 === 0) paper.box([0.28 * w, -0.33 * h, 0.006], [0.08, 0.08, 0.005], 0xc0301a);
      paper.sph([0, 0.42 * h, 0.01], [0.045, 0.045, 0.03], pin);
    }
}

/** A long scroll with the town's great seal, beside the small papers. */
function decree(place: Place): void {
  place.box([0, 0, 0], [0.5, 1.6, 0.012], 0xf0d8a0);
  for (const end of [-1, 1]) {
    place.cyl([0, 0.81 * end, 0.02], [0.07, 0.56, 0.07], HALL.red, [0, 0, Math.PI / 2]);
    for (const side of [-1, 1]) place.sph([0.3 * side, 0.81 * end, 0.02], [0.07, 0.08, 0.08], GOLD);
  }
  for (let i = 0; i < 4; i++)
    place.box([0.15 - 0.1 * i, 0.14, 0.008], [0.022, 0.9 - 0.16 * ((i * 2) % 3), 0.005], WRITING);
  place.cyl([0, -0.56, 0.01], [0.24, 0.012, 0.24], 0xc0301a, [Math.PI / 2, 0, 0]);
  place.add(U.torus, [0, -0.56, 0.016], [0.18, 0.18, 0.1], 0xf0d8a0);
  place.box([0, -0.56, 0.017], [0.07, 0.07, 0.006], 0xf0d8a0, [0, 0, Math.PI / 4]);
}

function noticeWall(kit: RoomKit, place: Place): void {
  panel(place.at([0, 1.75, 0]), [5.4, 2.3, 0.1], HALL.teakDark, HALL.teak);
  place.box([0, 1.75, 0.1], [5.12, 2.06, 0.02], 0x8a6a4a);
  notices(place.at([-2.26, 1.01, 0.118]), [8, 4], [0.48, 0.42]);
  decree(place.at([2.23, 1.75, 0.118]));
  // A small roof keeps the sun off.
  place.box([0, 2.96, 0.1], [5.7, 0.06, 0.3], HALL.teakDark);
  for (let i = 0; i < 22; i++)
    place.cyl([(i - 10.5) * 0.262, 3, 0.12], [0.2, 0.34, 0.07], HALL.red, [Math.PI / 2 + 0.2, 0, 0]);
  for (const side of [-1, 1]) place.cone([2.86 * side, 3.1, 0.16], [0.1, 0.3, 0.1], GOLD, [0, 0, -0.5 * side]);
  panel(place.at([0, 3.22, 0.12]), [1.76, 0.46, 0.06], HALL.teakDark, GOLD);
  kit.sign(place, [0, 3.22, 0.19], [1.62, 0.34], {
    sheet: [360, 76],
    background: '#5a2a10',
    lines: [{ text: T('城市告示'), size: 50, color: '#f2d27a', y: 40 }],
  });
}

function adColumn(place: Place): void {
  for (const [y, h, w] of [
    [0.06, 0.12, 0.96],
    [0.16, 0.1, 0.84],
  ] as const)
    place.cyl([0, y, 0], [w, h, w], HALL.teakDark);
  place.cyl([0, 1.25, 0], [0.7, 2.2, 0.7], 0xc84a2a);
  for (const y of [0.32, 2.35]) place.cyl([0, y, 0], [0.8, 0.1, 0.8], HALL.gold);
  place.cyl([0, 2.42, 0], [0.94, 0.05, 0.94], HALL.teakDark);
  place.add(cone(8), [0, 2.64, 0], [1.06, 0.4, 1.06], HALL.red);
  place.sph([0, 2.86, 0], [0.12, 0.12, 0.12], GOLD);
  place.cone([0, 2.97, 0], [0.06, 0.2, 0.06], GOLD);
  for (let i = 0; i < 5; i++) {
    const ad = place
      .at([0, 0.72 + 0.52 * (i % 3), 0], [0, 0.34 * i - 0.6, 0])
      .at([0, 0, 0.365], [0, 0, 0.05 * (i - 2)]);
    ad.box([0, 0, 0], [0.34, 0.42, 0.01], ADS[i % 3]!);
    ad.box([0, 0.14, 0.006], [0.24, 0.045, 0.005], i % 2 ? 0x2a5a9a : 0xc0301a);
    // What is for sale: a melon, a pot, a cloth.
    if (i % 3 === 0) ad.sph([0, 0.01, 0.006], [0.13, 0.12, 0.012], 0x6a9a48);
    else if (i % 3 === 1) ad.cone([0, 0.01, 0.006], [0.15, 0.12, 0.012], 0x9a5230, [Math.PI, 0, 0]);
    else ad.box([0, 0.01, 0.006], [0.14, 0.1, 0.006], 0xe8607a);
    for (const y of [-0.11, -0.16]) ad.box([0, y, 0.006], [0.22, 0.014, 0.005], WRITING);
    ad.sph([0, 0.185, 0.01], [0.035, 0.035, 0.025], PINS[i % 3]!);
  }
}

function desk(kit: RoomKit, place: Place): void {
  counter(place, [1.3, 0.8, 0.62], { top: HALL.teakDark });
  sheet(place.at([0.02, 0.85, 0.06], [0, 0.1, 0]), [0.36, 0.26]);
  for (let i = 0; i < 6; i++)
    place.box([-0.42, 0.86 + 0.012 * i, 0], [0.28, 0.01, 0.36], PAPERS[i % 4]!, [0, 0.08 * ((i * 2) % 3), 0]);
  ink(place.at([0.36, 0.85, -0.12]));
  stamp(place.at([0.48, 0.85, 0.12]));
  const keeper = kit.npc(place, [0, 0, -0.62], 0xd9b38c);
  work(kit, keeper.body, 1.3, 0.08, 0.5);
}

export const noticeKiosk: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = KIOSK;
  kiosk(kit);
  kit.interactive('notice_wall', kit.fns(['board']), [0, 0, KIOSK_WALL], (place) => noticeWall(kit, place), {
    text: '城市告示',
    plate: 3.45,
  });
  kit.interactive('ad_column', kit.fns(['ads']), [-3, 0, -0.4], adColumn, { text: '小广告栏（发小广告）', plate: 2.9 });
  kit.interactive('clerk', kit.fns(['ads', 'board']), [2.7, 0, -0.2], (place) => desk(kit, place), {
    r: [0, -0.5, 0],
    text: '看亭人（收小广告）',
    plate: 2.4,
  });
  bench(room.at([0, 0, 0.4]), [2, 0.42, 0.42], HALL.teak);
  // Somebody has left the paper.
  sheet(room.at([0.62, 0.42, 0.4], [0, 0.5, 0]), [0.3, 0.24]);
  pottedPlant(room.at([-W / 2 + 0.5, 0, -D / 2 + 0.6]));
  palm(room.at([W / 2 - 0.5, 0, -D / 2 + 0.6]), 1.7);
  pottedPlant(room.at([W / 2 - 0.6, 0, 1.5]));
  for (const side of [-1, 1]) swingLantern(kit, [1.6 * side, H - 0.1, 0.9], { cord: 0.4, phase: side > 0 ? 1.3 : 0 });
  return KIOSK;
};
