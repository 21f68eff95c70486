/** Where the legion sleeps, eats, and keeps its arms. */

import { armourStand, shield, spearRack, trophy } from '../../../../art/furniture/arms.ts';
import { barrel, bowls } from '../../../../art/furniture/goods.ts';
import { bench, table } from '../../../../art/furniture/joinery.ts';
import { HALL, type Place, polish } from '../../../../art/kit/place.ts';
import { hold, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder } from '../../kit/kit.ts';
import { banner, teamOf } from './legion.ts';
import { asleep, drill } from './soldiers.ts';

/**
 * Furnishes the barracks round the edges of a 12 by 9 floor and leaves the middle for a mess table
 * and a small drill. The shell goes up first, then bunks along both side walls, arms at the back
 * wall, and the men. The look from teamOf supplies the colour for blankets, shields, table runner
 * and drilling soldiers. One bunk and the weapon rack are interactive, and both ask kit.fns for
 * the same function name.
 */
const SIZE = { W: 12, D: 9, H: 5 };
/**
 * Posts, frames and bedding follow this length, but pillows and ladder use fixed x offsets, so a
 * new length means moving those by hand.
 */
const LENGTH = 1.9;

/** Two beds, one above the other, long along x; the front is +z. */
function bunk(place: Place, team: number): void {
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      place.box([(x * LENGTH) / 2, 1.1, 0.5 * z], [0.09, 2.2, 0.09], HALL.teakDark);
      place.sph([(x * LENGTH) / 2, 2.22, 0.5 * z], [0.12, 0.09, 0.12], HALL.gold);
    }
  // Bedding is stacked as offsets from the height of the frame, so both beds come out alike.
  for (const y of [0.45, 1.6]) {
    place.box([0, y, 0], [LENGTH, 0.12, 1.1], HALL.teak);
    place.box([0, y + 0.1, 0], [LENGTH - 0.1, 0.1, 0.98], HALL.cream);
    // The blanket covers x = -0.455 to 0.895 and leaves the head end free for the pillow. The
    // white strip at -0.42 hides its upper edge.
    place.box([0.22, y + 0.16, 0], [LENGTH - 0.55, 0.07, 1.02], team);
    for (const side of [-1, 1]) place.box([0.22, y + 0.08, 0.52 * side], [LENGTH - 0.55, 0.2, 0.02], team);
    place.box([-0.42, y + 0.19, 0], [0.12, 0.03, 1.03], HALL.white);
    place.box([-0.72, y + 0.2, 0], [0.3, 0.1, 0.66], HALL.white);
    place.sph([-0.72, y + 0.22, 0], [0.34, 0.13, 0.7], HALL.white);
  }
  place.box([0, 1.85, 0.52], [LENGTH, 0.05, 0.04], HALL.teakDark);
  // Four rungs from 0.7 to 1.54 fill the gap between the two ladder rails at x = 0.61 and 0.95.
  for (let i = 0; i < 4; i++) place.box([0.78, 0.7 + 0.28 * i, 0.55], [0.34, 0.04, 0.04], HALL.teakLight);
  place.box([0.95, 1.1, 0.55], [0.04, 1.2, 0.04], HALL.teakLight);
  place.box([0.61, 1.1, 0.55], [0.04, 1.2, 0.04], HALL.teakLight);
  // What its owners have, under the lower bed.
  place.box([-0.45, 0.16, 0.2], [0.6, 0.3, 0.5], 0x7a4a26);
  place.box([-0.45, 0.25, 0.2], [0.62, 0.03, 0.52], HALL.gold);
}

export const legionBarracks: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  const look = teamOf(kit.spec);
  kit.shell({
    ...SIZE,
    floor: HALL.bamboo,
    wall: 0xd8c4a0,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });

  for (const side of [-1, 1])
    for (let i = 0; i < 4; i++) {
      // The bunks stand at z = -3.4, -1.44, 0.52 and 2.48. The step of 1.96 is just above the bed
      // length of 1.9, so a longer bed needs a longer step.
      const p = [side * (W / 2 - 0.75), 0, -3.4 + 1.96 * i] as const;
      // The sign of the turn depends on the side, so that both rows face the middle of the room.
      const r = [0, (-side * Math.PI) / 2, 0] as const;
      // The last bunk on the right is built by the interactive callback, which receives its own
      // place; p and r therefore go to the kit. Without the continue a second bunk would stand in
      // the same spot.
      if (side > 0 && i === 3) {
        const build = (place: Place) => bunk(place, look.color);
        kit.interactive('bunks', kit.fns(['legion_troops']), p, build, { r, text: '床铺（休息）', plate: 2.6 });
        continue;
      }
      bunk(room.at(p, r), look.color);
      // The height of 0.56 lies within the lower mattress, which fills 0.5 to 0.6. It must follow
      // if the lower bed in bunk is raised.
      if (side < 0 && i === 1) asleep(kit, room.at([p[0], 0.56, p[2]], r), 0xd9b38c, look.color);
    }

  kit.interactive(
    'weapon_rack',
    kit.fns(['legion_troops']),
    [0, 0, -D / 2 + 0.3],
    (place) => {
      spearRack(place.at([-0.9, 0, 0]), { count: 6, gap: 0.38, length: 2.4, bar: 1.4 });
      // The shield bars run from x = 0.24 to 2 and end in the post there, to the right of the
      // spears.
      for (const y of [0.6, 1.4]) place.box([1.12, y, 0], [1.76, 0.1, 0.07], HALL.teakDark);
      place.box([2, 0.76, 0], [0.09, 1.52, 0.1], HALL.teakDark);
      for (const [i, x] of [0.55, 1.1, 1.65].entries())
        shield(place.at([x, 1, 0.1]), 0.5, i === 1 ? look.color : 0xc8a060);
    },
    { text: '兵器架（整编部队）', plate: 2.9 },
  );
  banner(room.at([1.1, 2.75, -D / 2 + 0.2]), [0.7, 1.4], look);
  for (const side of [-1, 1]) {
    armourStand(room.at([3.2 * side, 0, -D / 2 + 0.5], [0, -0.2 * side, 0]), polish(0xb87a3a), look.color);
    trophy(room.at([3.3 * side, 3, -D / 2 + 0.16]), look.color, 1.8);
  }

  const mess = room.at([0.5, 0, 1]);
  table(mess, [3, 0.7, 1]);
  // The runner fills 0.70 to 0.71, just above the table top, and the bowls and barrel start at
  // 0.71 to stand on it.
  mess.box([0, 0.705, 0], [2.8, 0.01, 0.3], look.color);
  for (const side of [-1, 1]) bench(mess.at([0, 0, 0.78 * side]), [2.8, 0.44, 0.34]);
  for (let i = 0; i < 4; i++) {
    // Bowls alternate between the two long sides, one step of 0.6 apart.
    const bowl = mess.at([-0.9 + 0.6 * i, 0.71, i % 2 ? 0.3 : -0.3]);
    bowls(bowl, 0xf2ece0, 1, 0.26);
    bowl.sph([0, 0.14, 0], [0.2, 0.09, 0.2], HALL.white);
  }
  barrel(mess.at([1.1, 0.71, 0]), 0.34, 0.4, HALL.teak);
  mess.sph([1.1, 1.1, 0], [0.28, 0.12, 0.28], HALL.white);
  kit.npc(room, [0.6, -0.25, -0.35], 0xb89070, '士兵');

  const file = room.at([-2.7, 0, -0.4]);
  // These spots are relative to the file, so moving the file moves the whole drill.
  const spots = [-1.2, 0, 1.2].map((z) => [0, 0, z] as const);
  drill(kit, file, { kind: 'infantry', level: 2, team: look.color }, spots, { turn: 0.7 });
  const master = kit.npc(room.at([-1.7, 0, -2.6], [0, -0.6, 0]), [0, -0.25, 0], 0xb89070, '教头');
  hold(master, [0.3, 0.35, 0.24], (stick) => void stick.cyl([0, 0, 0], [0.03, 0.9, 0.03], HALL.bamboo, [0.3, 0, -0.3]));
  swingLantern(kit, [0, H - 0.1, 0], { cord: 0.6 });
  return SIZE;
};
