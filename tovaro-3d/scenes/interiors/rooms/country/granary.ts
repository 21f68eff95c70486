/** The public granary: rice in sacks and jars, and a wall of lockers to rent. */

import { jar, sack, sacks } from '../../../../art/furniture/goods.ts';
import { RICE, sheaf, winnowingTray } from '../../../../art/furniture/harvest.ts';
import { counter } from '../../../../art/furniture/joinery.ts';
import { lockers } from '../../../../art/furniture/lockers.ts';
import { ink, openBook } from '../../../../art/furniture/tabletop.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { clamp } from '../../../../core/motion.ts';
import { motes, spin, sway, swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';

const SIZE = { W: 11, D: 8, H: 5 };
const SACKCLOTH = [0xc8b07a, 0xd8c890, 0xb89a62] as const;
const IRON = polish(0x5a564e);
/** Lockers that stand open, by column and row from below. */
const OPEN = ['1 0', '4 1', '2 2', '6 0', '5 3'];

function lockerWall(place: Place): void {
  lockers(place, {
    columns: 7,
    rows: 4,
    // Does two jobs for each locker: it puts a sack on the floor of an open one and reports
    // whether it is open. The column doubles as the angle of the sack, so no two of them lie
    // alike.
    open(floor, column, row) {
      const open = OPEN.includes(`${column} ${row}`);
      if (open) sack(floor.at([0, 0, 0], [0, column, 0]), 0.5, SACKCLOTH[row % 2]);
      return open;
    },
  });
  place.box([0, 3.8, 0.12], [2.4, 0.3, 0.08], GOLD);
  for (const side of [-1, 1]) place.cone([1.3 * side, 3.82, 0.12], [0.16, 0.36, 0.12], GOLD);
}

/** Weighs by how far out the weight hangs on the long arm. */
function steelyard(kit: RoomKit, place: Place): void {
  place.cyl([0, 0.015, 0], [0.2, 0.03, 0.2], HALL.teakDark);
  place.cyl([0, 0.31, 0], [0.04, 0.62, 0.04], HALL.teakDark);
  // The beam turns on the top of the post. The pan hangs 0.18 to one side and the weight 0.36 to
  // the other, so a weight half as heavy as the load would hold it level.
  const beam = place.moving(
    [0, 0.6, 0],
    (part) => {
      part.cyl([0.13, 0, 0], [0.025, 0.66, 0.025], GOLD, [0, 0, Math.PI / 2]);
      for (const side of [-1, 1])
        part.cyl([-0.18 + 0.05 * side, -0.14, 0], [0.008, 0.28, 0.008], HALL.ink, [0, 0, 0.28 * side]);
      // The cords, the pan and the rice are part of the beam and tilt with it.
      part.cyl([-0.18, -0.28, 0], [0.22, 0.025, 0.22], GOLD);
      part.cone([-0.18, -0.23, 0], [0.17, 0.08, 0.17], RICE);
      part.cyl([0.36, -0.09, 0], [0.08, 0.12, 0.08], IRON);
    },
    undefined,
    true,
  );
  sway(kit, beam, { speed: 1.4, axis: 'z' });
}

function winnower(kit: RoomKit, place: Place): void {
  place.box([0.08, 0.82, 0], [1.1, 0.66, 0.6], HALL.teakLight);
  for (const x of [-0.44, 0.08, 0.6]) place.box([x, 0.82, 0], [0.06, 0.7, 0.64], HALL.teak);
  for (const x of [-0.4, 0.56])
    for (const z of [-0.26, 0.26]) place.box([x, 0.26, z], [0.07, 0.52, 0.07], HALL.teakDark);
  // The hopper, open and full.
  for (const side of [-1, 1]) {
    // The boards lean outwards at the top, two in x and two in z, which gives the funnel its
    // shape.
    place.box([0.2 + 0.25 * side, 1.36, 0], [0.04, 0.46, 0.56], HALL.teak, [0, 0, -0.35 * side]);
    place.box([0.2, 1.36, 0.24 * side], [0.56, 0.46, 0.04], HALL.teak, [0.3 * side, 0, 0]);
  }
  place.sph([0.2, 1.5, 0], [0.62, 0.2, 0.5], RICE);
  // The grain runs into a basket, the chaff flies out behind.
  place.box([0.8, 0.56, 0], [0.46, 0.03, 0.34], HALL.teak, [0, 0, -0.5]);
  for (const [i, w] of [0.5, 0.54, 0.57].entries())
    place.cyl([1.14, 0.07 + 0.1 * i, 0], [w, 0.1, w], i % 2 ? 0xb08a4e : HALL.bamboo);
  place.cone([1.14, 0.37, 0], [0.5, 0.16, 0.5], RICE);
  // The rim has the centre of the wheel but is not part of it, so it stands still while the wheel
  // turns inside.
  place.add(U.torus, [-0.62, 0.85, 0], [0.98, 0.98, 1.2], HALL.teak);
  const wheel = place.moving(
    [-0.62, 0.85, 0],
    (part) => {
      part.cyl([0, 0, 0], [0.09, 0.7, 0.09], HALL.teakDark, [Math.PI / 2, 0, 0]);
      // Each board runs right through the axle, so four of them at steps of 45 degrees make eight
      // blades.
      for (let i = 0; i < 4; i++)
        part.box([0, 0, 0], [0.04, 0.9, 0.3], i % 2 ? HALL.teak : HALL.teakLight, [0, 0, (i * Math.PI) / 4]);
      // The crank sits in front of the rim and off the axle, and goes round with the wheel.
      part.box([0.1, 0, 0.36], [0.24, 0.03, 0.03], IRON);
      part.cyl([0.2, 0, 0.42], [0.04, 0.14, 0.04], HALL.teakLight, [Math.PI / 2, 0, 0]);
    },
    undefined,
    true,
  );
  spin(kit, wheel, 3);
}

/** Runs along the front, and rests at either end. */
function mouse(kit: RoomKit): void {
  const { W, D } = SIZE;
  const body = kit.room.moving(
    [0, 0, D / 2 - 1.6],
    (part) => {
      part.sph([0, 0.07, 0], [0.2, 0.13, 0.11], 0x8a8078);
      part.sph([0.1, 0.08, 0], [0.11, 0.09, 0.09], 0x948a82);
      part.sph([0.155, 0.075, 0], [0.025, 0.025, 0.025], 0xd8a0a0);
      for (const side of [-1, 1]) {
        part.sph([0.075, 0.135, 0.04 * side], [0.03, 0.06, 0.055], 0xd8a0a0);
        part.sph([0.135, 0.095, 0.032 * side], [0.016, 0.018, 0.016], HALL.ink);
      }
      part.cyl([-0.18, 0.04, 0], [0.014, 0.2, 0.014], 0xd8a0a0, [0, 0, 1.45]);
    },
    undefined,
    true,
  );
  kit.anim((t) => {
    // One round is 2 long: out while q is below 1, back after that. At this speed it takes 2 /
    // 0.12, or about 16.7 units of t.
    const q = (0.12 * t) % 2;
    // Folds the round into a way out and back, then cuts a tenth off either end. With q = 0.5 the
    // mouse is halfway; from q = 0.9 to 1.1 the clamp holds it at 1, which is its rest.
    const run = clamp(((q < 1 ? q : 2 - q) - 0.1) / 0.8, 0, 1);
    // The clamp gives exactly 0 or 1 at the ends, so the hopping stops there.
    const runs = run > 0 && run < 1;
    // Keeps 1 away from both side walls: from -4.5 to 4.5.
    body.position.x = -W / 2 + 1 + run * (W - 2);
    body.position.y = runs ? 0.02 * Math.abs(Math.sin(22 * t)) : 0;
    // The mouse is built looking towards +x. The turn falls at q = 1, and back again at q = 0,
    // both in the middle of a rest, so it never runs backwards.
    body.rotation.y = q < 1 ? 0 : Math.PI;
  });
}

export const granary: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teakLight,
    wall: HALL.teakLight,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });

  kit.interactive('lockers', kit.fns(['locker']), [0, 0, -D / 2 + 0.45], lockerWall, {
    text: '仓库格子（租）',
    plate: 4.18,
  });
  kit.interactive(
    'counter',
    kit.fns(['locker']),
    [2.8, 0, -0.6],
    (place) => {
      counter(place, [1.7, 0.9, 0.8], { top: HALL.teakDark });
      // Turned round to be read by the keeper, who stands behind the counter.
      openBook(place.at([-0.15, 0.95, 0.05], [0, Math.PI, 0]));
      ink(place.at([-0.58, 0.95, -0.1]));
      steelyard(kit, place.at([0.6, 0.95, 0.05]));
      const keeper = kit.npc(place, [-0.25, 0, -0.7], 0xc9a07a);
      work(kit, keeper.body, 1.2, 0.12);
    },
    { r: [0, -0.5, 0], text: '管仓（租格子）', plate: 2.6 },
  );

  const pile = room.at([-3.5, 0, -1.1]);
  sacks(pile.at([0, 0, -0.25]), 4, 0.68, SACKCLOTH);
  for (let i = -1; i <= 1; i++) sack(pile.at([0.64 * i, 0, 0.5], [0, i, 0]), 0.6, SACKCLOTH[1]);
  const heap = room.at([-0.6, 0, 0.1], [0, 0.3, 0]);
  heap.cyl([0, 0.015, 0], [2, 0.03, 1.7], 0xb0925a);
  heap.cone([0, 0.32, 0], [1.6, 0.64, 1.35], RICE);
  heap.cone([0.3, 0.18, 0.2], [1.1, 0.36, 1], 0xf0d27c);
  // Handle and blade of the shovel are two shapes with the same angles. Change these in both, or
  // the shovel breaks apart.
  heap.cyl([0.34, 0.62, 0.1], [0.05, 1, 0.05], HALL.teakLight, [0.2, 0, -0.5]);
  heap.box([0.12, 0.22, 0.02], [0.26, 0.32, 0.04], HALL.teak, [0.2, 0, -0.5]);
  winnower(kit, room.at([-3.5, 0, 1.5], [0, 0.3, 0]));

  // Position and height of each jar. The width is 0.82 of the height, so large and small ones keep
  // the same form.
  for (const [x, z, h] of [
    [4.85, -3.3, 1.05],
    [4.1, -3.5, 0.8],
    [5.05, -2.35, 0.8],
    [-4.75, -3.3, 1.05],
    [-4.1, -3.4, 0.75],
  ] as const)
    jar(room.at([x, 0, z]), 0.82 * h, h, 0x6a4028, { lid: HALL.teakDark });
  for (const side of [-1, 1]) {
    winnowingTray(room.at([4.35 * side, 2.75, -D / 2 + 0.1]), 0.95);
    winnowingTray(room.at([4.75 * side, 1.95, -D / 2 + 0.1]), 0.7);
  }
  // What is left of the harvest festival.
  kit.cover((room) => {
    // Seven sheaves from -3.6 to 3.6 along the front.
    for (let i = 0; i < 7; i++) sheaf(room.at([-3.6 + 1.2 * i, H - 0.4, D / 2 - 0.3]));
  });
  mouse(kit);
  motes(kit, [0, 2.2, -0.5], [W - 2, 3, D - 2], 30);
  swingLantern(kit, [-2.2, H - 0.1, 0.8], { cord: 0.8 });
  // Another phase than the first lantern, so the two do not swing in step.
  swingLantern(kit, [2.4, H - 0.1, 0.8], { cord: 0.8, phase: 1.7 });
  return SIZE;
};
