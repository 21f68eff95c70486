/** The weaving room: two looms, a rack of silk, and a bench for tools. */

import { basket, bolt } from '../../../art/furniture/goods.ts';
import { bench, shelf, table } from '../../../art/furniture/joinery.ts';
import type { Paint } from '../../../art/kit/glow.ts';
import { glass, HALL, type Place, polish, U } from '../../../art/kit/place.ts';
import type { RoomKit } from '../kit/kit.ts';
import { toolBench, workshop } from './workshop.ts';

/**
 * Bolts and yarn pick by remainder, so colours may be added freely, but the looms and the spindle
 * take fixed places in the list.
 */
const SILK = [0x8a3a7a, HALL.gold, 0xb8342a, 0x2f7a6a, 0x345a9a] as const;

/**
 * The weaver's side is +z: threads come from the roller at z = -0.68, pass the heddles around z =
 * 0 and end as cloth on the roller at 0.68. With `low` the threads and heddles get plain colours
 * instead of glass.
 */
function loomFrame(place: Place, cloth: number, low: boolean): void {
  for (const x of [-0.9, 0.9]) {
    for (const z of [-0.7, 0.7]) {
      place.box([x, 0.85, z], [0.1, 1.7, 0.1], HALL.teakDark);
      place.add(U.cone4, [x, 1.76, z], [0.13, 0.12, 0.13], HALL.gold);
    }
    place.box([x, 1.64, 0], [0.09, 0.1, 1.5], HALL.teakDark);
    place.box([x, 0.3, 0], [0.08, 0.08, 1.4], HALL.teakDark);
  }
  for (const z of [-0.7, 0.7]) place.box([0, 1.64, z], [1.8, 0.09, 0.09], HALL.teak);
  place.box([0, 1.25, 0], [1.8, 0.08, 0.08], HALL.teak);
  const silk = polish(cloth);
  // Cylinders stand upright, so this quarter turn lays them across the loom.
  const sideways = [0, 0, Math.PI / 2] as const;
  place.cyl([0, 0.96, -0.68], [0.24, 1.62, 0.24], silk, sideways);
  place.cyl([0, 0.92, 0.68], [0.13, 1.86, 0.13], HALL.teakLight, sideways);
  place.cyl([0, 0.92, 0.68], [0.18, 1.5, 0.18], silk, sideways);
  // Woven cloth in front of the heddles, threads behind them.
  place.box([0, 0.985, 0.42], [1.5, 0.012, 0.5], silk);
  const threads: Paint = low ? cloth : glass(cloth, 0.85);
  // 31 threads at 0.05 span 1.5, just the width of the cloth. They reach to z = 0.19 and the cloth
  // begins at 0.17, so no gap shows between them.
  for (let i = 0; i < 31; i++) place.box([-0.75 + 0.05 * i, 0.985, -0.24], [0.022, 0.012, 0.86], threads);
  const heddle: Paint = low ? 0xf2e6c8 : glass(0xf2e6c8, 0.5);
  // One heddle frame is raised by 0.05 and the other lowered by as much, as if a shed were open
  // for the shuttle.
  for (const [z, lift] of [
    [-0.06, 0.05],
    [0.06, -0.05],
  ] as const) {
    // The wires are 0.36 long around 1.08, which is the distance between the rails at 0.9 and
    // 1.26. Change one and the other must follow.
    for (let i = 0; i < 24; i++) place.box([-0.75 + 0.065 * i, 1.08 + lift, z], [0.014, 0.36, 0.01], heddle);
    for (const y of [0.9, 1.26]) place.box([0, y + lift, z], [1.66, 0.04, 0.04], HALL.teakLight);
  }
  place.box([0, 1.04, 0.2], [1.6, 0.16, 0.04], HALL.teakLight);
  // The shuttle's underside is at 0.99, so it rests on the cloth.
  place.sph([0.5, 1.02, 0.36], [0.34, 0.06, 0.09], HALL.teakDark);
  place.box([0.5, 1.05, 0.36], [0.16, 0.02, 0.04], HALL.cream);
}

/**
 * Both looms offer the same work under different names. The main one alone carries a label, which
 * keeps the text from appearing twice.
 */
function loom(kit: RoomKit, x: number, z: number, cloth: number, main: boolean): void {
  kit.interactive(
    main ? 'loom' : 'loom_2',
    kit.fns(['craft']),
    [x, 0, z],
    (place) => {
      loomFrame(place, cloth, kit.low);
      bench(place.at([0, 0, 1.25]), [1.4, 0.45, 0.4]);
    },
    main ? { text: '织布机', plate: 2.1 } : {},
  );
}

function spinningWheel(place: Place): void {
  place.box([0, 0.3, 0], [1.3, 0.08, 0.3], HALL.teak);
  for (const x of [-0.5, 0.5]) place.box([x, 0.13, 0], [0.08, 0.26, 0.4], HALL.teakDark);
  for (const z of [-0.1, 0.1]) place.box([-0.15, 0.62, z], [0.08, 0.62, 0.05], HALL.teakDark);
  const wheel = place.at([-0.15, 0.92, 0]);
  wheel.add(U.torus, [0, 0, 0], [1.1, 1.1, 0.9], HALL.teakLight);
  // Each bar runs through the hub, so four of them over half a turn make eight spokes.
  for (let i = 0; i < 4; i++) wheel.box([0, 0, 0], [1.06, 0.035, 0.03], HALL.teakLight, [0, 0, (i * Math.PI) / 4]);
  // Turned along z, the axle reaches 0.13 to either side and so passes through both posts, whose
  // outer faces are at 0.125.
  wheel.cyl([0, 0, 0], [0.13, 0.26, 0.13], HALL.teakDark, [Math.PI / 2, 0, 0]);
  place.cyl([0.52, 0.52, 0], [0.05, 0.36, 0.05], HALL.teakDark);
  place.cyl([0.52, 0.68, 0], [0.14, 0.16, 0.14], SILK[2]);
}

export const weaving = workshop(
  4.4,
  { floor: HALL.teak, wall: HALL.cream, wainscot: HALL.red, ceiling: HALL.teakDark },
  (kit, { D }) => {
    const { room } = kit;
    loom(kit, -1.4, -0.9, SILK[0], true);
    loom(kit, 1.6, -0.9, SILK[1], false);
    kit.interactive(
      'silk_rack',
      kit.fns(['craft']),
      [0, 0, -D / 2 + 0.4],
      (place) => {
        shelf(place, [3.6, 2.5, 0.5], [0.3, 1.1, 2], { back: false });
        for (let r = 0; r < 2; r++)
          for (let k = 0; k < 6; k++)
            for (let j = 0; j < 2; j++) {
              // The colour moves on by one along the row and up the pile, and by two on the next
              // board, so neighbours differ. The remainder keeps the index within SILK.
              const colour = SILK[(k + 2 * r + j) % SILK.length]!;
              // The piles start 0.025 above the boards at 1.1 and 2, hence the step of 0.9; the
              // lowest board at 0.3 stays empty.
              bolt(place.at([-1.4 + 0.56 * k, 1.125 + 0.9 * r + 0.25 * j, 0]), colour, 0.46, 0.26);
            }
      },
      { text: '泰丝', plate: 2.6 },
    );
    toolBench(kit, [3, 0, 1.4]);
    kit.npc(room, [-2.75, -0.25, -0.7], 0xd9b38c, '织工');

    spinningWheel(room.at([-3.2, 0, 1.4]));
    table(room.at([-4.2, 0, 1.3]), [0.5, 0.6, 0.5]);
    for (const [k, x] of [-2, -1.3].entries()) {
      // The first basket gets colours 0, 1 and 2, the second 3, 4 and again 0.
      const yarn = [0, 1, 2].map((j) => SILK[(3 * k + j) % SILK.length]!);
      basket(room.at([x, 0, 2.2]), yarn, 0.24, 0.6);
    }
  },
);
