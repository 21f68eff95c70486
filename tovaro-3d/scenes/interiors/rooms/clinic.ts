/** The clinic: a wall of drawers full of herbs, a doctor, and two beds. */

import { bundle, heap } from '../../../art/furniture/goods.ts';
import { counter } from '../../../art/furniture/joinery.ts';
import { palm } from '../../../art/furniture/plants.ts';
import { balance, mortar } from '../../../art/furniture/tabletop.ts';
import { GOLD, HALL, type Place } from '../../../art/kit/place.ts';
import type { RoomBuilder } from '../kit/kit.ts';

/**
 * Cabinet, beds and drying rack are placed from W and D and so keep their distance to the walls.
 * Most other positions are plain numbers.
 */
const SIZE = { W: 11, D: 8, H: 4.4 };
/**
 * The heaps on the trays wrap around with % 6 and the rack hangs six bundles, so both depend on
 * the length of this list.
 */
const HERBS = [0x5f8a3c, 0x8a9a4a, 0x4f6b3a, 0xb89a4a, 0x9a5a6a, 0x6a8a5a] as const;

function drawers(place: Place): void {
  place.box([0, 1.35, 0], [3.6, 2.7, 0.6], 0x5a3018);
  place.box([0, 0.08, 0.02], [3.7, 0.16, 0.66], HALL.teakDark);
  // Thirty drawers in steps of 0.58 and 0.48, which leaves gaps of 0.06 between them. The cabinet
  // ends at z 0.3, and front, panel and label reach 0.32, 0.329 and 0.336, so each shows in front
  // of the one before.
  for (let row = 0; row < 5; row++)
    for (let i = 0; i < 6; i++) {
      const [x, y] = [-1.45 + 0.58 * i, 0.42 + 0.48 * row];
      place.box([x, y, 0.305], [0.52, 0.42, 0.03], 0x7a4a28);
      place.box([x, y, 0.322], [0.42, 0.32, 0.014], 0x8a5834);
      place.box([x, y + 0.07, 0.332], [0.22, 0.09, 0.008], HALL.cream);
      place.sph([x, y - 0.08, 0.345], [0.06, 0.06, 0.06], GOLD);
    }
  place.box([0, 2.74, 0.02], [3.76, 0.08, 0.7], HALL.teakDark);
  place.box([0, 2.81, 0.02], [3.86, 0.07, 0.76], GOLD);
}

function sickbed(place: Place): void {
  place.box([0, 0.3, 0], [1.2, 0.16, 1.9], HALL.teakDark);
  for (const x of [-0.52, 0.52])
    for (const z of [-0.86, 0.86]) place.box([x, 0.16, z], [0.1, 0.32, 0.1], HALL.teakDark);
  place.box([0, 0.62, -0.93], [1.2, 0.56, 0.07], HALL.teak);
  place.box([0, 0.92, -0.93], [1.26, 0.06, 0.1], HALL.teakDark);
  place.box([0, 0.44, 0], [1.1, 0.16, 1.8], HALL.white);
  place.sph([0, 0.55, -0.66], [0.86, 0.2, 0.42], 0xfaf6ee);
  // The blanket is 0.06 wider than the mattress and hangs over by 0.03 on each side.
  place.box([0, 0.49, 0.3], [1.16, 0.16, 1.24], 0x8ab0a0);
  place.box([0, 0.575, -0.24], [1.17, 0.03, 0.2], HALL.white);
  // The top of the blanket is at 0.57. The stripes reach 0.58, enough to be seen without looking
  // like a layer of their own.
  for (const x of [-0.3, 0.3]) place.box([x, 0.574, 0.34], [0.06, 0.012, 1.16], 0xa8c8b8);
  // A bamboo screen along the left side.
  for (let i = 0; i < 6; i++) place.cyl([-0.72, 0.8, -0.75 + 0.3 * i], [0.05, 1.6, 0.05], HALL.bamboo);
  for (const y of [0.25, 0.85, 1.45]) place.box([-0.72, y, 0], [0.03, 0.05, 1.7], 0xa8834e);
  place.box([-0.72, 0.85, 0], [0.012, 1.1, 1.5], 0xe8e0c8);
}

function dryingRack(place: Place): void {
  for (const z of [-0.9, 0.9]) {
    place.box([0, 1.1, z], [0.09, 2.2, 0.09], HALL.teak);
    place.box([0, 0.04, z], [0.5, 0.08, 0.12], HALL.teakDark);
  }
  // The quarter turn lays the pole along z. At 2.1 long it reaches 0.15 beyond the middle of each
  // post.
  place.cyl([0, 2.16, 0], [0.07, 2.1, 0.07], HALL.bamboo, [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 6; i++)
    bundle(place.at([0, 2.14, -0.7 + 0.28 * i], [0, Math.PI / 2, 0]), HERBS[i]!, 0.42 + 0.06 * (i % 2));
  // The legs have two lengths because the trays are stacked. Those of the lower tray go from the
  // floor to 0.3, and those of the upper one from 0.3 to 0.7, so they stand on the tray below.
  // Another tray height needs its own leg length.
  for (const y of [0.3, 0.7]) {
    const tray = place.at([0.62, y, 0]);
    for (const [x, z] of [
      [-0.32, -0.3],
      [-0.32, 0.3],
      [0.32, -0.3],
      [0.32, 0.3],
    ] as const)
      tray.cyl([x, y === 0.3 ? -0.15 : -0.2, z], [0.035, y === 0.3 ? 0.3 : 0.4, 0.035], HALL.bamboo);
    tray.cyl([0, 0, 0], [0.9, 0.05, 0.9], HALL.bamboo);
    tray.cyl([0, 0.03, 0], [0.8, 0.02, 0.8], 0xa8834e);
    // Five heaps lie a fifth of a turn apart. The upper tray starts two colours later, with herbs
    // 2, 3, 4, 5 and 0, so that the trays don't look alike.
    for (let i = 0; i < 5; i++) {
      const angle = (2 * Math.PI * i) / 5;
      heap(tray.at([0.24 * Math.cos(angle), 0.03, 0.24 * Math.sin(angle)]), 0.24, HERBS[(i + (y > 0.5 ? 2 : 0)) % 6]!);
    }
  }
}

export const clinic: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teak,
    wall: HALL.cream,
    wainscot: 0x4a6e62,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
  });

  kit.interactive('medicine_cabinet', kit.fns(['medicine']), [-0.8, 0, -D / 2 + 0.4], drawers, {
    text: '药柜（做药）',
    plate: 3.1,
  });
  kit.interactive('doctor', kit.fns(['heal', 'medicine']), [-0.8, 0, -D / 2 + 1.9], (place) => {
    // The counter is 1 high, and the things on it are placed at 1.05. They don't follow if its
    // height changes.
    counter(place, [2.8, 1, 0.7]);
    mortar(place.at([-0.9, 1.05, 0.05]));
    balance(place.at([0.75, 1.05, 0]), 0.9);
    for (let i = 0; i < 3; i++) {
      const packet = place.at([-0.28 + 0.2 * i, 1.05, 0.14], [0, 0.3 * i, 0]);
      packet.box([0, 0.04, 0], [0.15, 0.08, 0.15], HALL.cream);
      // The red band is slightly larger than the packet in width and height, so it shows all round
      // and isn't swallowed by the paper.
      packet.box([0, 0.042, 0], [0.156, 0.084, 0.02], HALL.red);
    }
    // The doctor's place is at z -2.8 in the room, between the cabinet front at -3.3 and the
    // counter at -2.1.
    kit.npc(place, [0, 0.4, -0.7], undefined, '郎中');
  });
  // Both beds offer the same action, but only the first carries the text, so the label appears
  // once for the pair.
  for (const [i, z] of [-0.6, 1.5].entries())
    kit.interactive(
      'sickbed',
      kit.fns(['heal']),
      [W / 2 - 1.3, 0, z],
      sickbed,
      i === 0 ? { text: '病床（休养）', plate: 1.5 } : {},
    );
  kit.interactive('herbs', kit.fns(['medicine']), [-W / 2 + 1.2, 0, 0.8], dryingRack, {
    text: '晒草药',
    plate: 2.5,
  });
  palm(room.at([2.2, 0, -D / 2 + 0.6]), 1.7, 0x8a9a7a);
  // The height is taken from H, so the lanterns stay 0.85 below the ceiling if the room gets
  // higher.
  for (const x of [-2.4, 2]) kit.lantern([x, H - 0.85, 0.6]);
  return SIZE;
};
