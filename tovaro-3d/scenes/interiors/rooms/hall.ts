/** The town hall: land, rankings and the way to other towns. */

import { counter, panel, platform } from '../../../art/furniture/joinery.ts';
import { lotus, palm } from '../../../art/furniture/plants.ts';
import { ink, sheet, stamp } from '../../../art/furniture/tabletop.ts';
import { wallClock } from '../../../art/furniture/wall-art.ts';
import { glow } from '../../../art/kit/glow.ts';
import { GOLD, glass, HALL, type Place, polish, U } from '../../../art/kit/place.ts';
import { T } from '../../../services/text/text.ts';
import type { RoomBuilder, RoomKit } from '../kit/kit.ts';
import { column } from '../kit/shell.ts';

const SIZE = { W: 12, D: 9, H: 5.2 };
const WALL = -SIZE.D / 2 + 0.14;

/** What is told about the land, by ring and district. */
const LAND = [
  ['内环', '★★★', '离大厅最近', '#c03a2a'],
  ['中环', '★★', '热闹方便', '#b8641a'],
  ['外环', '★', '便宜清静', '#3a7a3a'],
  ['商业区', '·', '可开店', '#2a5a8a'],
  ['庄园区', '·', '大块地', '#6a3a7a'],
] as const;

function seal(place: Place): void {
  place.cyl([0, 0, 0], [1.2, 0.06, 1.2], HALL.redDeep, [Math.PI / 2, 0, 0]);
  place.add(U.torus, [0, 0, 0.03], [1.28, 1.28, 1], GOLD);
  place.add(U.torus, [0, 0, 0.04], [0.86, 0.86, 0.5], GOLD);
  for (let i = 0; i < 8; i++) {
    const angle = (Math.PI * i) / 4;
    const ray = place.at([0, 0, 0.04], [0, 0, angle]);
    ray.add(U.cone4, [0, 0.31, 0], [0.16, 0.34, 0.05], GOLD);
  }
  place.sph([0, 0, 0.05], [0.2, 0.2, 0.12], GOLD);
}

function podium(place: Place): void {
  panel(place, [3, 2, 0.08], HALL.teakDark, GOLD);
  const steps = [
    [-0.8, 0.65, 0xb8b8b0],
    [0, 0.9, HALL.gold],
    [0.8, 0.45, 0xa8683a],
  ] as const;
  for (const [x, h, colour] of steps) {
    const metal = polish(colour);
    place.box([x, -0.86 + h / 2, 0.2], [0.74, h, 0.24], metal);
    place.box([x, -0.86 + h, 0.21], [0.8, 0.05, 0.3], metal);
    place.sph([x, -0.7 + h, 0.2], [0.24, 0.24, 0.24], metal);
  }
}

function service(kit: RoomKit): void {
  const functions = kit.fns(['claim_plot', 'buy_plot', 'rent_apartment', 'starter']);
  kit.interactive(
    'counter',
    functions,
    [0, 0, -2.3],
    (place) => {
      counter(place, [5, 1.04, 0.9], { front: HALL.red, lozenges: 5 });
      sheet(place.at([-0.3, 1.09, 0.05], [0, 0.1, 0]));
      stamp(place.at([0.25, 1.09, 0.1]));
      ink(place.at([-0.75, 1.09, -0.1]));
      lotus(place.at([2.1, 1.09, 0]));
      platform(place.at([0, 0, -0.9]), [4.6, 0.72, 0.8]);
      kit.npc(place, [-0.8, 0.4, -0.75], 0xd9b38c, '办事员');
      kit.npc(place, [1.2, 0.4, -0.75], 0xc9a07a, '办事员');
    },
    { text: '办事柜台', plate: 0.6 },
  );
}

export const hall: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({ ...SIZE, floor: HALL.teak, wall: HALL.red, wainscot: HALL.teakDark, ceiling: HALL.redDeep }, true);

  room.box([0, 0.006, 0.6], [2.5, 0.012, D - 1.5], GOLD);
  room.box([0, 0.012, 0.6], [2.4, 0.016, D - 1.6], HALL.red);
  for (const x of [-W / 2 + 1.3, W / 2 - 1.3]) for (const z of [-2.2, 1.4]) column(room, x, z, H, 0.4, HALL.red);
  seal(room.at([0, 0.7 * H, WALL]));
  const setClock = wallClock(room.at([2.05, 0.74 * H, WALL - 0.02]), 0.95);
  kit.anim(() => setClock(kit.hour()));
  for (const x of [-5.3, 5.3]) palm(room.at([x, 0, -3.7]), 1.7);

  service(kit);
  kit.interactive(
    'land_prices',
    kit.fns(['land_prices', 'buy_plot']),
    [-3.75, 2.55, WALL],
    (place) => {
      panel(place, [2.5, 1.7, 0.05], GOLD);
      const lines = LAND.map(([ring, stars, note, color], i) => ({
        text: `${T(ring)}  ${stars}  ${T(note)}`,
        size: 34,
        color,
        y: 140 + 66 * i,
      }));
      const title = { text: T('地价表'), size: 64, color: '#7a1e14', y: 60 };
      const text = { sheet: [640, 460], background: '#efe2c0', lines: [title, ...lines] } as const;
      kit.sign(place, [0, 0, 0.06], [2.34, 1.54], text);
    },
    { text: '地价表', plate: 1.35 },
  );
  kit.interactive(
    'leaderboard',
    kit.fns(['leaderboard']),
    [3.75, 2.55, WALL],
    (wall) => {
      const place = wall.at([0, 0, 0], undefined, 0.85);
      podium(place);
      const title = { text: T('排行榜'), size: 54, color: '#f3d98a', y: 40 };
      kit.sign(place, [0, 0.72, 0.1], [2.6, 0.4], { sheet: [520, 80], background: '#4a2614', lines: [title] });
    },
    { text: '排行榜', plate: 1.35 },
  );
  kit.interactive(
    'teleport',
    kit.fns(['teleport']),
    [-2.9, 0, 2.5],
    (place) => {
      const light = glow(0x8fd0e8, 1.2);
      place.cyl([0, 0.02, 0], [1.7, 0.04, 1.7], HALL.stoneDark);
      place.add(U.torus, [0, 0.05, 0], [1.6, 1.6, 0.6], light, [Math.PI / 2, 0, 0]);
      place.add(U.torus, [0, 0.05, 0], [1, 1, 0.4], light, [Math.PI / 2, 0, 0]);
      if (!kit.low) place.cyl([0, 0.94, 0], [1.3, 1.8, 1.3], glass(0x8fd0e8, 0.18));
    },
    { text: '传送', plate: 2.1 },
  );
  for (const x of [-3, 0, 3]) kit.lantern([x, H - 0.9, 0.4]);
  return SIZE;
};
