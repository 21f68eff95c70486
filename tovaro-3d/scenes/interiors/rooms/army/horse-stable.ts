/** The horse stable on a player's own plot. */

import { basket } from '../../../../art/furniture/goods.ts';
import { bale, HAY, hayLoft } from '../../../../art/furniture/hay.ts';
import { HALL, type Place, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { motes, work } from '../../kit/effects.ts';
import type { RoomBuilder } from '../../kit/kit.ts';
import type { Tier } from './shell.ts';
import { mount } from './soldiers.ts';
import { countSign, IRON, inStalls, keeper, pens, stableHall, youngPen } from './stable.ts';

/**
 * Furnishes the stable inside a 12 by 9 floor and hands that size back to the caller. The hall is
 * built first, because stableHall returns the tier, team and herd that steer the later steps:
 * timber colours, stalls, foals and count signs. When there is no herd, the code falls back on
 * fixed choices such as two foals and one led horse. Pens, trough, groom and foal pen are built in
 * callbacks given to kit.interactive, while the animals are mounted straight into the room at the
 * same base points.
 */
const SIZE = { W: 12, D: 9, H: 4.8 };
/** Where foals stand in their pen, and how they are turned. */
const FOALS = [
  [-0.45, -0.3, 0.6],
  [0.45, 0.25, -0.8],
  [-0.45, 0.4, 2.2],
  [0.5, -0.4, -2.4],
] as const;

function feed(place: Place, tier: Tier): void {
  const wood = tier === 3 ? 0x7a3a1a : HALL.teak;
  place.box([0, 0.3, 0], [2, 0.36, 0.6], wood);
  for (const side of [-1, 1]) {
    place.box([0, 0.48, 0.29 * side], [2.08, 0.08, 0.07], HALL.teakDark);
    place.box([1.01 * side, 0.3, 0], [0.07, 0.44, 0.66], HALL.teakDark);
    place.box([0.7 * side, 0.07, 0], [0.1, 0.14, 0.7], HALL.teakDark);
  }
  place.box([0, 0.48, 0], [1.9, 0.04, 0.5], HAY);
  // The heaps are 0.42 wide but only 0.31 apart, so they overlap into one bed of hay from x =
  // -0.78 to 0.77.
  for (let i = 0; i < 6; i++)
    place.sph([-0.78 + 0.31 * i, 0.5, 0.06 * (i % 2 ? 1 : -1)], [0.42, 0.2, 0.4], i % 2 ? HAY : 0xc8b060);
  const bales = place.at([1.75, 0, -0.1]);
  bale(bales.at([0, 0, -0.32], [0, 0.1, 0]));
  bale(bales.at([0.05, 0, 0.32], [0, -0.06, 0]), 0xc8b060);
  bale(bales.at([0, 0.46, 0], [0, 0.35, 0]));
  const carrots = place.at([-1.45, 0, 0.2]);
  basket(carrots, [], 0.22, 0.6);
  // A step of 2.4 radians is close to the golden angle, so the seven carrots spread round the
  // basket without lining up.
  for (let i = 0; i < 7; i++) {
    const carrot = carrots.at([0.1 * Math.cos(2.4 * i), 0.42, 0.1 * Math.sin(2.4 * i)], [0.5 * Math.sin(i), i, 0.9]);
    // The half turn points the root downwards; the green cone above stays upright and overlaps it
    // by 0.02.
    carrot.cone([0, -0.06, 0], [0.1, 0.36, 0.1], 0xe8782a, [Math.PI, 0, 0]);
    carrot.cone([0, 0.17, 0], [0.08, 0.14, 0.08], 0x5f8f45);
  }
}

/** Saddles on a bar, their back to the wall at −z. */
function tack(place: Place, tier: Tier, team: number): void {
  const leather = tier === 3 ? 0x8a2a1a : 0x7a4a2a;
  place.box([0, 1, 0], [2, 0.08, 0.1], HALL.teakDark);
  for (const x of [-0.95, 0.95]) place.box([x, 0.5, 0], [0.08, 1, 0.12], HALL.teakDark);
  for (const x of [-0.65, 0, 0.65]) {
    const saddle = place.at([x, 1.04, 0.06]);
    saddle.sph([0, -0.04, 0.02], [0.5, 0.22, 0.46], team);
    saddle.sph([0, 0.05, 0.02], [0.42, 0.2, 0.4], leather);
    saddle.sph([0, 0.13, -0.1], [0.3, 0.2, 0.1], shaded(leather, 0.8));
    saddle.sph([0, 0.13, 0.18], [0.14, 0.14, 0.08], shaded(leather, 0.8));
    for (const side of [-1, 1]) {
      saddle.box([0.19 * side, -0.26, 0.1], [0.035, 0.42, 0.015], 0x3a2214);
      saddle.add(U.torus, [0.19 * side, -0.5, 0.1], [0.13, 0.13, 0.6], IRON);
    }
  }
}

export const horseStable: RoomBuilder = (kit) => {
  const { room, low } = kit;
  const { W, D } = SIZE;
  const { tier, team, herd } = stableHall(kit, SIZE, {
    wallLamps: [
      [-1.5, 2.1],
      [2.5, 2.1],
    ],
    lanterns: [-3, 0, 3],
  });
  if (tier < 3) hayLoft(room.at([0, 3.1, -D / 2 + 0.1]), W - 0.1);

  const horses = inStalls(herd, low ? 4 : 6, 3);
  // At least three stalls are drawn, so a small herd leaves empty ones. Three stalls of 2 span 6;
  // from four on they narrow to 1.6, and six would span 9.6, from x = -4.2 to 5.4.
  const stalls = Math.max(3, horses);
  const w = stalls === 3 ? 2 : 1.6;
  // Pens, log wall, horses and count sign are all placed from this point, so they move together.
  const row = [0.6, 0, -2.9] as const;
  kit.interactive('horse_pens', kit.fns(['mounts']), row, (place) => pens(place, stalls, [w, 1.5, 1.6], tier), {
    text: '马栏（坐骑）',
    plate: 2.5,
  });
  // Brown horses would be lost before brown logs.
  if (tier === 1)
    for (let i = 0; i < 8 * stalls; i++) {
      // Eight logs go to a stall, centred on the row. With three stalls of 2 they run from x =
      // -2.275 to 3.475, with gaps of 0.012.
      const x = row[0] + ((i + 0.5) / 8 - stalls / 2) * w;
      room.box([x, 0.85, -D / 2 + 0.3], [w / 8 - 0.012, 1.6, 0.05], shaded(HALL.bamboo, 1.05 + 0.08 * (i % 3)));
    }
  for (let i = 0; i < horses; i++) {
    // The heads look out over the rails.
    const spot = room.at(row).at([(i + 0.5 - stalls / 2) * w, 0, -0.72], [0, ((i % 3) - 1) * 0.18, 0], 0.8);
    mount(kit, spot, 'horse', !herd && tier === 1 && i === 2 ? 'wild' : 'war', tier, team);
  }
  // The sign belongs on a boundary between stalls, not before a horse. An odd row has a stall at
  // its centre, hence the shift by half a stall: three stalls of 2 give x = -0.4.
  if (herd) countSign(kit, [row[0] + (stalls % 2 ? -w / 2 : 0), 1.8, row[2] + 0.09], herd.adults);

  kit.interactive('horse_feed', kit.fns(['mount_feed']), [-4.2, 0, -0.6], (place) => feed(place, tier), {
    r: [0, Math.PI / 2, 0] as const,
    text: '食槽（喂马）',
    plate: 1.8,
  });
  // The quarter turn brings the back of the rack to the side wall at x = 6.
  tack(room.at([5.72, 0, -0.4], [0, -Math.PI / 2, 0]), tier, team);

  const led = [2.6, 0, 1.4] as const;
  kit.interactive(
    'horse_trainer',
    kit.fns(['mount_train']),
    led,
    (place) => {
      place.cyl([0.85, 0.7, 0.35], [0.12, 1.4, 0.12], HALL.teakDark);
      place.cyl([0.85, 1.2, 0.35], [0.07, 0.7, 0.07], HALL.teak, [Math.PI / 2, 0, 0]);
      const groom = keeper(kit, place, [1, 0, -0.95], -0.9, 0xe8c25a, 'brush');
      work(kit, groom.body, 2.2, 0.08);
    },
    { text: '驯养员（驯马）', plate: 2 },
  );
  // A known herd without adults gets no led horse, though the groom still stands there.
  if (!herd || herd.adults > 0)
    mount(kit, room.at(led).at([-0.4, 0, 0], [0, Math.PI / 2 + 0.3, 0], 0.8), 'horse', 'war', tier, team);

  const young = [-2.4, 0, 1.4] as const;
  kit.interactive('foal_pen', kit.fns(['mount_breed']), young, (place) => youngPen(place, 2.2, 1.6, [0.25, 0.5], 0.7), {
    text: '小马栏（繁殖）',
    plate: 1.4,
  });
  // The cap of four matches the length of FOALS. With seven foals on a low setting two are drawn,
  // while the sign below is still given seven.
  for (const [x, z, turn] of FOALS.slice(0, Math.min(herd ? herd.foals : 2, low ? 2 : 4)))
    mount(kit, room.at(young).at([x, 0, z], [0, turn, 0]), 'horse', 'foal', 1, team);
  if (herd) countSign(kit, [-2.9, 0.38, 2.26], herd.foals);
  motes(kit, [0, 2, 0], [W - 2, 3, D - 2], 24);
  return SIZE;
};
