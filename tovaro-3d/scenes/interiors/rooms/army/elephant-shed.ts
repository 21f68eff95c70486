/** The elephant shed on a player's own plot. */

import { bananas } from '../../../../art/furniture/goods.ts';
import { hayLoft } from '../../../../art/furniture/hay.ts';
import { HALL, type Place, polish } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { motes } from '../../kit/effects.ts';
import type { RoomBuilder } from '../../kit/kit.ts';
import { mount } from './soldiers.ts';
import { countSign, IRON, inStalls, keeper, pens, stableHall, youngPen } from './stable.ts';

const SIZE = { W: 14, D: 10, H: 6.4 };
const STONE = 0x9a948a;

/** Sugar cane, bananas, and water. */
function feed(place: Place): void {
  for (let bundle = 0; bundle < 3; bundle++) {
    // Two bundles lie side by side, and the third rests on them, 0.3 higher and in the middle.
    const canes = place.at([-1.5, 0.04 + (bundle === 2 ? 0.3 : 0), [-0.24, 0.24, 0][bundle]!], [0, 0.06 * bundle, 0]);
    for (let i = 0; i < 7; i++) {
      // Stacks seven canes in rows of three, three and one. From the second row on they shift by
      // 0.05, about half a gap, to lie in the hollows: i = 4 gets y 0.135, z 0.05.
      const [y, z] = [0.05 + 0.085 * Math.floor(i / 3), (i % 3) * 0.11 - 0.11 + (i > 2 ? 0.05 : 0)];
      const green = i % 2 ? 0x6a9a30 : 0x8ab040;
      canes.cyl([0.03 * (i % 3), y, z], [0.09, 1.8, 0.09], green, [0, 0, Math.PI / 2]);
      for (const x of [-0.6, -0.2, 0.25, 0.65])
        canes.cyl([x + 0.03 * i, y, z], [0.1, 0.02, 0.1], shaded(green, 0.75), [0, 0, Math.PI / 2]);
      // The quarter turn about z points the leaf outwards at the end of the cane; the rest fans
      // the leaves out.
      canes.cone([-1, y, z], [0.08, 0.3, 0.05], 0x5a8a34, [0, 0, Math.PI / 2 + 0.3 * ((i % 3) - 1)]);
    }
    for (const x of [-0.4, 0.45]) canes.box([x, 0.14, 0], [0.05, 0.28, 0.38], 0xc8a868);
  }
  place.cyl([0.1, 0.03, 0.1], [1.2, 0.05, 0.9], HALL.bamboo);
  for (let i = 0; i < 3; i++) bananas(place.at([-0.2 + 0.3 * i, 0.05, 0.12 * (i % 2)], [0, 2 * i, 0], 1.25));
  const trough = place.at([1.9, 0, 0]);
  trough.box([0, 0.28, 0], [2.2, 0.56, 0.8], STONE);
  for (const side of [-1, 1]) {
    trough.box([0, 0.57, 0.35 * side], [2.24, 0.1, 0.14], shaded(STONE, 1.1));
    trough.box([1.05 * side, 0.57, 0], [0.14, 0.1, 0.8], shaded(STONE, 1.1));
  }
  // Water at 0.585 lies above the solid block at 0.56 and below the rim at 0.62, so the trough
  // looks hollow without being so.
  trough.box([0, 0.575, 0], [1.98, 0.02, 0.58], polish(0x6aa8c8));
}

export const elephantShed: RoomBuilder = (kit) => {
  const { room, low } = kit;
  const { W, D } = SIZE;
  const { tier, team, herd } = stableHall(kit, SIZE, {
    wallLamps: [
      [-2, 2.5],
      [3, 2.5],
    ],
    lanterns: [-4, 0, 4],
  });
  hayLoft(room.at([0, 4.4, -D / 2 + 0.1]), W - 0.1);

  const elephants = inStalls(herd, low ? 2 : 3, 2);
  // At least two stalls are built, even if an animal is lacking for one.
  const stalls = Math.max(2, elephants);
  const w = 3.4;
  // Three stalls take 10.2 and need the middle of the room; two take 6.8 and can move to the
  // right.
  const row = [stalls === 3 ? 0 : 1.2, 0, -3] as const;
  kit.interactive(
    'elephant_pens',
    kit.fns(['mounts']),
    row,
    (place) => {
      pens(place, stalls, [w, 2.4, 1.9], tier);
      // One more post than stalls, as both ends need one: two stalls put posts at x -3.4, 0 and
      // 3.4.
      for (let i = 0; i <= stalls; i++) {
        place.cyl([(i - stalls / 2) * w, 0.1, 0.3], [0.24, 0.2, 0.24], IRON);
        place.cyl([(i - stalls / 2) * w, 0.21, 0.3], [0.3, 0.04, 0.3], IRON);
      }
    },
    { text: '象栏（坐骑）', plate: 3.4 },
  );
  for (let i = 0; i < elephants; i++) {
    // The half puts the animal in the middle of its stall: with two stalls, i = 0 stands at x
    // -1.7. Neighbours turn opposite ways.
    const spot = room.at(row).at([(i + 0.5 - stalls / 2) * w, 0, -0.95], [0, i % 2 ? -1.15 : 1.15, 0], 0.8);
    mount(kit, spot, 'elephant', !herd && tier === 1 && i === 1 ? 'wild' : 'war', tier, team);
  }
  // The sign hangs at a post. With an even number the middle of the row is a post; with three it
  // is a stall, so the sign moves half a stall to the left.
  if (herd) countSign(kit, [row[0] + (stalls % 2 ? -w / 2 : 0), 2.7, row[2] + 0.09], herd.adults);

  kit.interactive('elephant_feed', kit.fns(['mount_feed']), [-5, 0, -0.4], feed, {
    r: [0, Math.PI / 2 - 0.2, 0] as const,
    text: '甘蔗香蕉（喂象）',
    plate: 1.8,
  });

  const led = [3.6, 0, 1.6] as const;
  kit.interactive(
    'elephant_trainer',
    kit.fns(['mount_train']),
    led,
    (place) => {
      place.box([0.4, 0.13, -0.2], [1.7, 0.26, 1.2], STONE);
      place.box([0.4, 0.28, -0.2], [1.6, 0.04, 1.1], shaded(STONE, 1.12));
      keeper(kit, place, [-0.9, 0, 1.3], -0.8, 0xc9a07a, 'hook');
    },
    { text: '象夫（驯象）', plate: 1.8 },
  );
  // The block's top is at 0.3, where the elephant stands. A herd without adults leaves it empty.
  if (!herd || herd.adults > 0)
    mount(kit, room.at(led).at([0.4, 0.3, -0.2], [0, -Math.PI / 2 + 0.2, 0], 0.7), 'elephant', 'war', tier, team);

  const young = [-2.4, 0, 2] as const;
  kit.interactive('calf_pen', kit.fns(['mount_breed']), young, (place) => youngPen(place, 2.6, 1.8, [0.3, 0.6], 0.8), {
    text: '小象栏（繁殖）',
    plate: 1.6,
  });
  // One calf without a herd, otherwise at most two: five foals draw two calves, while the sign
  // below still gets five.
  const calves = Math.min(herd ? herd.foals : 1, 2);
  const places = [[0, 0, 0.5]] as const;
  const pair = [
    [-0.6, -0.2, 0.4],
    [0.5, -0.15, -0.5],
  ] as const;
  // Two calves use the pair of places; one stands in the middle, and with none the slice is empty.
  for (const [x, z, turn] of calves === 2 ? pair : places.slice(0, calves))
    mount(kit, room.at(young).at([x, 0, z], [0, turn, 0]), 'elephant', 'foal', 1, team);
  if (herd) countSign(kit, [-3.1, 0.45, 2.96], herd.foals);
  motes(kit, [0, 2.5, 0], [W - 2, 4, D - 2], 24);
  return SIZE;
};
