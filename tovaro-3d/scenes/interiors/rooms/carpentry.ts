/** The carpentry: a planing bench, timber, and the wall where the tools hang. */

import { logs, planks } from '../../../art/furniture/goods.ts';
import { panel, sawhorse, table } from '../../../art/furniture/joinery.ts';
import { chisel, plane, saw } from '../../../art/furniture/tools.ts';
import { HALL, type Place, U } from '../../../art/kit/place.ts';
import { workshop } from './workshop.ts';

/**
 * Shared by the planks, the workpiece and the unfinished cabinet, so that they all read as the
 * same newly cut wood.
 */
const FRESH = 0xd9b07a;
const SHAVING = 0xe8cfa0;

/**
 * Heights build on one another: the workpiece is centred at 0.86 and 0.07 thick, so its top lies
 * at 0.895, exactly where the plane is set down. Change one and the other has to follow.
 */
function planingBench(place: Place): void {
  table(place, [3, 0.82, 0.8], HALL.teakLight, HALL.teak);
  place.box([0, 0.22, 0], [2.7, 0.05, 0.6], HALL.teak);
  planks(place.at([0.6, 0.25, 0]), [1.1, 0.4], 2, FRESH);
  place.box([0.1, 0.86, 0], [1.6, 0.07, 0.3], FRESH);
  place.box([-0.78, 0.88, 0], [0.08, 0.12, 0.4], HALL.teakDark);
  plane(place.at([0.3, 0.895, 0]));
  // The first four curls lie along the bench and the last three on the floor before it. For i = 4
  // the floor formula gives x = -0.78 and z = 0.7; the turn grows with i, so no two curls lie
  // alike.
  for (let i = 0; i < 7; i++) {
    const onFloor = i > 3;
    const p = onFloor
      ? ([0.9 - 0.42 * i, 0.05, 0.6 + 0.1 * (i % 3)] as const)
      : ([-0.5 + 0.16 * i, 0.94, 0.1 - 0.07 * i] as const);
    place.add(U.torus, p, [0.13, 0.13, 0.9], SHAVING, [0.4 * i, 1.1 * i, 0]);
  }
}

/** Its doors are still to come. */
function cabinet(place: Place): void {
  for (const side of [-1, 1]) place.box([0.47 * side, 0.7, 0], [0.06, 1.4, 0.6], FRESH);
  for (const y of [0.08, 0.52, 0.96, 1.37]) place.box([0, y, 0], [0.94, 0.05, 0.58], FRESH);
  place.box([0, 0.7, -0.28], [0.9, 1.3, 0.03], 0xc09860);
  place.box([0.2, 0.6, 0.46], [0.44, 0.86, 0.04], 0xe0ba84, [-0.16, 0, 0.02]);
}

export const carpentry = workshop(
  4.4,
  { floor: HALL.bamboo, wall: HALL.teakLight, wainscot: HALL.teak, ceiling: HALL.teakDark, trim: HALL.teakDark },
  (kit, { D }) => {
    const { room } = kit;
    kit.interactive(
      'plane_bench',
      kit.fns(['craft']),
      [-0.2, 0, -0.5],
      (place) => {
        planingBench(place);
        // At the end of the bench, turned towards it.
        kit.npc(place.at([1.95, 0, 0.05], [0, -Math.PI / 2 + 0.35, 0]), [0, -0.25, 0], 0xc9a07a, '木匠');
      },
      { text: '刨台（木工）', plate: 2.1 },
    );
    kit.interactive(
      'timber',
      kit.fns(['craft']),
      [-3.3, 0, 0.6],
      (place) => {
        logs(place, 3, 2, 0.36, [0x8a5a32, 0x6e4526]);
        planks(place.at([0, 0, 1.6]), [1.2, 0.9], 5, FRESH);
      },
      { text: '木料', plate: 1.5 },
    );
    // The origin hangs at 2.1 on the back wall, so the tools are placed from the middle of the
    // panel and not from the floor. Their z of about 0.1 keeps them in front of it.
    kit.interactive(
      'tool_wall',
      kit.fns(['repair']),
      [2.6, 2.1, -D / 2 + 0.14],
      (place) => {
        panel(place, [2.6, 1.4, 0.05], HALL.teakDark, HALL.teak);
        // Each saw is 0.1 smaller than the one before: 0.95, 0.85 and 0.75, at x = -0.95, -0.53
        // and -0.11.
        for (let i = 0; i < 3; i++) saw(place.at([-0.95 + 0.42 * i, 0.04, 0.1]), 0.95 - 0.1 * i);
        for (let i = 0; i < 4; i++) chisel(place.at([0.34 + 0.16 * i, 0.22, 0.1]), 0.5);
        place.box([0.32, -0.35, 0.1], [0.05, 0.5, 0.03], HALL.teakLight);
        place.box([0.56, -0.57, 0.1], [0.5, 0.06, 0.03], HALL.teakLight);
        place.box([0.6, -0.15, 0.09], [0.8, 0.05, 0.05], HALL.teak);
      },
      { text: '工具墙（修工具）', plate: 1.05 },
    );
    // The trestles and the board across them share this origin, so they move together; they are
    // scenery and take no function.
    const horses = room.at([2.8, 0, 1.6]);
    for (const x of [-0.6, 0.6]) sawhorse(horses.at([x, 0, 0]));
    horses.box([0, 0.74, 0.05], [1.9, 0.06, 0.34], FRESH, [0, 0.06, 0]);
    cabinet(room.at([-1.6, 0, -D / 2 + 0.6]));
  },
);
