/** The official shop: three shelves of goods, and a counter where things are bought and sold. */

import { bananas, basket, coconuts, ingots, logs, sack } from '../../../art/furniture/goods.ts';
import { counter, shelf } from '../../../art/furniture/joinery.ts';
import { palm } from '../../../art/furniture/plants.ts';
import { balance } from '../../../art/furniture/tabletop.ts';
import { axe, hammer, mallet, rope } from '../../../art/furniture/tools.ts';
import { HALL, type Place } from '../../../art/kit/place.ts';
import type { Word } from '../../../services/text/text.ts';
import type { RoomBuilder } from '../kit/kit.ts';

const SIZE = { W: 10, D: 7.5, H: 4.4 };
const BOARDS = [0.15, 0.85, 1.55, 2.25] as const;

type Good = (place: Place) => void;

const stones: Good = (place) => {
  place.box([0, 0.13, 0], [0.4, 0.26, 0.32], HALL.stone);
  place.box([0.03, 0.33, -0.01], [0.28, 0.15, 0.24], HALL.stoneDark, [0, 0.3, 0]);
};

/** A tool that stands on its head, its handle leaning on the back of the shelf. */
const upright =
  (tool: Good): Good =>
  (place) =>
    tool(place.at([0, 0.26, 0], [Math.PI - 0.12, 0.5, 0]));

const CATEGORIES: readonly (readonly [category: string, plate: Word, x: number, goods: readonly Good[]])[] = [
  ['materials', '材料', -3.1, [(place) => logs(place, 2, 0.44, 0.17, [HALL.teak, HALL.teakLight]), stones, ingots]],
  ['tools', '工具', 0, [upright(hammer), upright(axe), (place) => rope(place.at([0, 0.27, 0])), upright(mallet)]],
  ['food', '食物', 3.1, [bananas, sack, coconuts]],
];

export const shop: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teakLight,
    wall: HALL.cream,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
  });

  for (let column = 0; column < 10; column++)
    for (let row = 0; row < 7; row++)
      if ((column + row) % 2 === 0)
        room.box(
          [((column + 0.5) / 10 - 0.5) * W, 0.005, ((row + 0.5) / 7 - 0.5) * D],
          [W / 10 - 0.02, 0.01, D / 7 - 0.02],
          0xc8a878,
        );

  for (const [category, text, x, goods] of CATEGORIES)
    kit.interactive(
      `shelf_${category}`,
      kit.fns(['shop_buy']),
      [x, 0, -D / 2 + 0.5],
      (place) => {
        shelf(place, [2.6, 2.85, 0.6], BOARDS);
        for (const [r, y] of BOARDS.entries())
          for (let i = 0; i < 4; i++)
            goods[(r + i) % goods.length]!(place.at([-0.85 + 0.57 * i, y + 0.025, 0.02], undefined, 1.2));
      },
      { text, plate: 3.2 },
    );
  kit.interactive(
    'counter',
    kit.fns(['shop_buy', 'shop_sell']),
    [2.9, 0, 1.9],
    (place) => {
      counter(place, [2.4, 1, 0.8], { front: HALL.red });
      balance(place.at([-0.65, 1.05, 0]));
      place.box([0.7, 1.07, 0], [0.5, 0.05, 0.36], HALL.teakLight);
      for (let i = 0; i < 5; i++) place.cyl([0.56 + 0.07 * i, 1.1, 0.06 * (i % 2)], [0.08, 0.02, 0.08], HALL.gold);
      kit.npc(place, [0.2, 0.4, -0.7], 0xd9b38c, '掌柜');
    },
    { text: '柜台（买卖）', plate: 0.6 },
  );

  const fruit = [0x9a2a1e, 0xe07a2a, 0x9a2a1e, 0xe07a2a];
  for (const [x, z] of [
    [-3.6, 1.6],
    [-2.8, 2.2],
  ] as const)
    basket(room.at([x, 0, z]), fruit);
  palm(room.at([-4.5, 0, -0.2]), 1.5);
  for (const x of [-2, 2]) kit.lantern([x, H - 0.9, 0.2]);
  return SIZE;
};
