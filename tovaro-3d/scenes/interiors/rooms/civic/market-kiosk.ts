/** The market's kiosk: what things cost today. */

import { basket, logs, sack, sacks } from '../../../../art/furniture/goods.ts';
import { counter, panel } from '../../../../art/furniture/joinery.ts';
import { palm } from '../../../../art/furniture/plants.ts';
import { abacus, balance, purse } from '../../../../art/furniture/tabletop.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { GOLD, HALL, type Place } from '../../../../art/kit/place.ts';
import { solid } from '../../../../core/shapes.ts';
import { curLang, T, type Word, writeLine } from '../../../../services/text/text.ts';
import { swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { KIOSK, KIOSK_WALL, kiosk } from './kiosk.ts';

const PRICES = [
  ['木头', '▲ 12'],
  ['石头', '— 8'],
  ['大米', '▼ 15'],
  ['芒果', '▲ 22'],
  ['铁锭', '▲ 40'],
  ['布', '▼ 18'],
] as const;

const TREND: Readonly<Record<string, string>> = { '▲': '#f0a090', '▼': '#a0e0a0' };

/** Chalk on slate, in two columns. */
const prices: BoardPainter = (g, w, h) => {
  g.scale(w / 760, h / 364);
  g.fillStyle = '#24342c';
  g.fillRect(0, 0, 4000, 4000);
  g.textBaseline = 'middle';
  g.textAlign = 'center';
  g.fillStyle = '#f2d27a';
  writeLine(g, T('今日行情'), [380, 46], 54, 700);
  g.strokeStyle = 'rgba(242,210,122,0.5)';
  g.lineWidth = 3;
  g.strokeRect(60, 84, 640, 0);
  PRICES.forEach(([name, change], i) => {
    const y = 112 + 44 * i;
    g.fillStyle = TREND[change[0]!] ?? '#e8e0d0';
    g.textAlign = 'left';
    writeLine(g, T(name), [120, y], 38, 330);
    g.textAlign = 'right';
    writeLine(g, change, [640, y], 38, 200);
    g.strokeStyle = 'rgba(255,255,255,0.08)';
    g.strokeRect(100, y + 22, 560, 0);
  });
};

function priceBoard(kit: RoomKit, place: Place): void {
  panel(place.at([0, 1.85, 0]), [4.6, 2.3, 0.1], HALL.teakDark, HALL.teak);
  kit.board(place, [0, 1.85, 0.115], [4.4, 2.1], `prices ${curLang()}`, prices);
  place.box([0, 0.74, 0.2], [4.2, 0.05, 0.16], HALL.teak);
  for (const [i, colour] of [HALL.white, 0xf0a090, 0xa0e0a0, 0xf2d27a].entries())
    place.cyl([-0.3 + 0.16 * i, 0.785, 0.2], [0.035, 0.12, 0.035], colour, [0, 0.4 * i, Math.PI / 2]);
  place.box([0.6, 0.8, 0.2], [0.24, 0.08, 0.1], HALL.teakLight);
}

/** A striped awning over the prices; from above it would hide their title. */
function awning(place: Place): void {
  for (let i = 0; i < 15; i++) {
    const colour = i % 2 ? HALL.white : HALL.red;
    const strip = place.at([(i - 7) * 0.33, 3.14, 0.27]);
    strip.box([0, 0, 0], [0.33, 0.03, 0.6], colour, [0.32, 0, 0]);
    strip.cyl([0, -0.14, 0.28], [0.33, 0.02, 0.16], colour, [Math.PI / 2, 0, 0]);
  }
  for (const side of [-1, 1])
    place.cyl([2.42 * side, 3.08, 0.24], [0.035, 0.6, 0.035], GOLD, [Math.PI / 2 + 0.32, 0, 0]);
}

function priceSign(kit: RoomKit, place: Place, word: Word, goods: (place: Place) => void): void {
  place.box([0, 0.05, 0], [0.5, 0.1, 0.5], HALL.teakDark);
  place.cyl([0, 0.78, -0.08], [0.09, 1.56, 0.09], HALL.teakDark);
  panel(place.at([0, 1.55, -0.03]), [1.04, 0.8, 0.06], HALL.teak, HALL.teakDark);
  kit.sign(place, [0, 1.55, 0.045], [0.9, 0.66], {
    sheet: [240, 176],
    background: '#f2e2b8',
    lines: [
      { text: T(word), size: 50, color: '#5a2a10', y: 62 },
      { text: '¤ ¤ ¤', size: 38, color: '#a8741a', y: 122 },
    ],
  });
  place.cone([0, 2.04, 0], [0.1, 0.22, 0.1], GOLD);
  goods(place);
}

function materials(place: Place): void {
  logs(place.at([-0.1, 0, 0.55], [0, 1.45, 0]), 3, 0.8, 0.17, [0x8a5a34, 0x7a4e2c]);
  for (const [x, z, s] of [
    [0.62, 0.3, 0.3],
    [0.66, 0.62, 0.22],
    [0.52, 0.5, 0.18],
  ] as const)
    place.add(solid(12), [x, 0.4 * s, z], [s, 0.9 * s, s], HALL.stone, [x, z, 0]);
}

function food(place: Place): void {
  basket(place.at([0.1, 0, 0.6], undefined, 0.85), [0xf0b030, 0xe89a2a, 0xf2c040, 0xd8b030, 0xf0a020]);
  sack(place.at([-0.6, 0, 0.35]), 0.48, 0xe8dcc0);
}

function desk(kit: RoomKit, place: Place): void {
  counter(place, [1.2, 0.8, 0.58], { top: HALL.teakDark });
  for (let i = 0; i < 8; i++)
    place.box([0, 0.86 + 0.012 * i, 0.02], [0.32, 0.01, 0.26], i % 3 ? HALL.white : HALL.cream, [
      0,
      0.05 * ((i * 2) % 3),
      0,
    ]);
  abacus(place.at([0.38, 0.85, 0]), 0.34);
  purse(place.at([-0.42, 0.85, 0.08]));
  const clerk = kit.npc(place, [0, 0, -0.58], 0xc9a07a);
  work(kit, clerk.body, 1.2, 0.1);
}

export const marketKiosk: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = KIOSK;
  kiosk(kit);
  kit.interactive('price_board', kit.fns(['market']), [0, 0, KIOSK_WALL], (place) => priceBoard(kit, place), {
    text: '今日行情（看行情）',
    plate: 3.35,
  });
  kit.cover((room) => awning(room.at([0, 0, KIOSK_WALL])));
  for (const [x, word, goods] of [
    [-2.9, '材料', materials],
    [2.9, '食物', food],
  ] as const)
    kit.interactive('price_sign', kit.fns(['market']), [x, 0, -0.3], (place) => priceSign(kit, place, word, goods), {
      r: [0, -0.15 * x, 0],
    });
  kit.interactive('clerk', kit.fns(['market']), [-1.6, 0, 0.4], (place) => desk(kit, place), {
    text: '伙计（问行情）',
    plate: 2.4,
  });
  // Clear of the prices.
  const scales = room.at([2.6, 0, 1.35]);
  counter(scales, [0.9, 0.6, 0.5], { top: HALL.teakDark });
  balance(scales.at([0, 0.65, 0]), 1.2);
  sacks(room.at([W / 2 - 0.7, 0, -D / 2 + 0.6]), 2, 0.55, [0xc8b07a, 0xd8c890]);
  palm(room.at([-W / 2 + 0.5, 0, -D / 2 + 0.6]), 1.7, 0x9a5230);
  swingLantern(kit, [1.2, H - 0.1, 0.4], { cord: 0.45, phase: 1.2 });
  return KIOSK;
};
