/** The training ground: sand, straw men and targets, and a legion that drills in step. */

import { spearRack } from '../../../../art/furniture/arms.ts';
import { jar } from '../../../../art/furniture/goods.ts';
import { setClock } from '../../../../art/kit/moving.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { gable } from '../../../../art/kit/shapes.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { cloth, flagPaint, type TeamLook } from '../../../../art/war/flags/team-flag.ts';
import { tileHash } from '../../../../core/random.ts';
import { hold, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { banner, teamOf } from './legion.ts';
import { drill, soldier } from './soldiers.ts';

/**
 * Lays out a sanded training ground of 14 by 10 and peoples it. After the shell come the sand, the
 * interactive places (dummies, targets and a reviewing stand), then the drilling square, two men
 * with sticks and the fences. The look from teamOf colours dummies, pennants, soldiers and flags.
 * Small builders such as dummy and target work from a place at their own foot, so the room
 * function decides where they stand and how they are turned. On a low setting the square has half
 * as many files.
 */
const SIZE = { W: 14, D: 10, H: 5.5 };
const SAND = 0xd8c090;
const STRAW = 0xd0b470;
/**
 * Lays a cylinder, which stands along y, down along z. Target discs, arrow shafts and the fence
 * rails rely on it.
 */
const TOWARDS = [Math.PI / 2, 0, 0] as const;

/** Sand over the floor, with the marks of rakes and feet. */
function ground(room: Place): void {
  const { W, D } = SIZE;
  // The extra depth and the shift of 0.6 make the sand start at the back wall, z = -5, and run 1.2
  // past the front edge, to 6.2.
  room.box([0, 0.012, 0.6], [W - 0.2, 0.024, D + 1.2], SAND);
  for (let i = 0; i < 70; i++) {
    // The second argument of tileHash keeps the numbers for x, z, turn and length apart; with the
    // same one the marks would fall into a pattern.
    const [x, z] = [(W - 2) * (tileHash(i, 1) - 0.5), (D - 1.5) * (tileHash(i, 2) - 0.5)];
    const tone = shaded(SAND, i % 2 ? 0.9 : 1.08);
    const turn = 0.5 * (tileHash(i, 3) - 0.5);
    // Every fifth mark is a pair of footprints, 14 of the 70, and the rest are rake lines. They
    // are centred on the top of the sand at 0.024, so half their thickness shows.
    if (i % 5) room.box([x, 0.024, z], [0.5 + 0.8 * tileHash(i, 4), 0.008, 0.03], tone, [0, turn, 0]);
    else for (const k of [0, 1]) room.cyl([x + 0.12 * k, 0.024, z + 0.14 * k], [0.09, 0.006, 0.13], shaded(SAND, 0.84));
  }
}

function dummy(place: Place, team: number): void {
  place.cyl([0, 0.7, 0], [0.1, 1.4, 0.1], HALL.teakDark);
  place.cyl([0, 1.05, 0], [0.08, 0.9, 0.08], HALL.teakDark, [0, 0, Math.PI / 2]);
  for (const side of [-1, 1]) place.sph([0.42 * side, 1.05, 0], [0.16, 0.15, 0.15], STRAW);
  place.sph([0, 0.95, 0], [0.44, 0.62, 0.38], STRAW);
  place.cone([0, 0.62, 0], [0.46, 0.3, 0.4], shaded(STRAW, 0.9));
  for (const y of [0.78, 1.08]) place.cyl([0, y, 0], [0.42, 0.045, 0.36], y > 1 ? team : 0x8a5a32);
  place.sph([0, 1.45, 0], [0.3, 0.3, 0.28], STRAW);
  for (const side of [-1, 1]) place.box([0.06 * side, 1.48, 0.135], [0.05, 0.02, 0.02], HALL.ink, [0, 0, 0.78]);
  place.cone([0, 1.62, 0], [0.46, 0.16, 0.46], 0xb8924e);
}

const RINGS = [
  [0.5, 0xf2ece0],
  [0.36, 0xc0301a],
  [0.2, 0xf2ece0],
  [0.09, 0xc0301a],
] as const;

function target(place: Place, arrows: number): void {
  // Straw, rings and arrows are placed in this tilted frame and lean back together. The legs are
  // set in the upright frame and need their own tilt.
  const face = place.at([0, 1, 0], [-0.12, 0, 0]);
  face.cyl([0, 0, -0.07], [1.12, 0.12, 1.12], STRAW, TOWARDS);
  // RINGS holds radii, hence the doubling. Each smaller disc sits 0.006 further forward, or the
  // larger one would cover it.
  for (const [i, [r, colour]] of RINGS.entries()) face.cyl([0, 0, 0.006 * i], [2 * r, 0.03, 2 * r], colour, TOWARDS);
  for (const side of [-1, 1]) place.box([0.36 * side, 0.72, -0.16], [0.08, 1.46, 0.08], HALL.teakDark, [-0.12, 0, 0]);
  place.box([0, 0.66, -0.5], [0.08, 1.4, 0.08], HALL.teakDark, [0.42, 0, 0]);
  for (let i = 0; i < arrows; i++) {
    const arrow = face.at([0.2 * Math.cos(2.4 * i), 0.2 * Math.sin(2.4 * i + 1), 0.02], [0.1 * i, 0.14 * (i - 1), 0]);
    arrow.cyl([0, 0, 0.2], [0.02, 0.42, 0.02], HALL.bamboo, TOWARDS);
    arrow.add(gable(), [0, -0.03, 0.38], [0.08, 0.08, 0.03], HALL.red);
  }
}

function stand(kit: RoomKit, place: Place): void {
  place.box([0, 0.48, 0], [1.8, 0.96, 1.4], HALL.teakLight);
  for (const x of [-0.6, 0, 0.6]) place.box([x, 0.48, 0.705], [0.07, 0.9, 0.02], HALL.teak);
  place.box([0, 0.98, 0], [1.92, 0.06, 1.52], HALL.teakDark);
  for (const x of [-0.85, 0.85]) for (const z of [-0.65, 0.65]) place.cyl([x, 1.72, z], [0.08, 1.46, 0.08], HALL.red);
  for (const x of [-0.85, 0.85]) place.box([x, 1.35, 0], [0.05, 0.06, 1.3], HALL.gold);
  place.box([0, 2.45, 0], [2, 0.08, 1.6], HALL.red);
  place.box([0, 2.39, 0], [2.06, 0.06, 1.66], GOLD);
  place.add(U.cone4, [0, 2.72, 0], [2, 0.46, 1.6], HALL.red);
  place.cone([0, 3.06, 0], [0.1, 0.36, 0.1], GOLD);
  // Height and centre shrink together, so the three steps all rest on the ground, with tops at
  // 0.72, 0.46 and 0.2.
  for (let i = 0; i < 3; i++) place.box([1.05 + 0.22 * i, 0.36 - 0.13 * i, 0], [0.24, 0.72 - 0.26 * i, 0.8], HALL.teak);
  // The deck's upper face is at 1.01, so that is where the captain's place begins.
  const captain = kit.npc(place.at([0, 1.01, 0], [0, 0.3, 0]), [0, -0.25, 0], 0xb89070, '队长');
  hold(captain, [0.3, 0.3, 0.24], (flag) => {
    flag.cyl([0, 0.1, 0], [0.03, 0.6, 0.03], HALL.teakLight);
    flag.box([0.14, 0.3, 0], [0.26, 0.18, 0.012], HALL.red);
  });
}

/** Small flags on a cord that sags between its ends, `w` apart. */
function pennants(place: Place, w: number, team: number): void {
  // For the cord of 9.6 this gives 23 flags; the spacing is then stretched or shrunk to fill the
  // width exactly.
  const count = Math.round(w / 0.42);
  // A parabola that is 0 at both ends and -0.5 in the middle.
  const sag = (x: number) => 0.5 * ((2 * x) / w) ** 2 - 0.5;
  for (let i = 0; i < count; i++) {
    const x = ((i + 0.5) / count - 0.5) * w;
    // The slope of sag at x is 4x / w², so its arctangent turns each piece of cord along the
    // curve. The extra 0.02 of length closes the joints.
    const lean = Math.atan((4 * x) / w ** 2);
    place.cyl([x, sag(x), 0], [0.02, w / count + 0.02, 0.02], HALL.cloth, [0, 0, Math.PI / 2 + lean]);
    place.add(U.cone4, [x, sag(x) - 0.17, 0], [0.3, 0.34, 0.015], [team, HALL.cream, HALL.red][i % 3]!, [
      Math.PI,
      0,
      0,
    ]);
  }
}

/** Two ranks who drill, and the bearer of their flag. */
function square(kit: RoomKit, look: TeamLook): void {
  const place = kit.room.at([2.6, 0, 1.4], [0, -2.3, 0]);
  const files = kit.low ? 2 : 4;
  for (const [rank, kind] of (['infantry', 'archer'] as const).entries()) {
    // The files are centred on 0: four stand at x = -1.425, -0.475, 0.475 and 1.425. The archers
    // are 1.05 behind the infantry.
    const spots = Array.from({ length: files }, (_, i) => [0.95 * (i - (files - 1) / 2), 0, -1.05 * rank] as const);
    drill(kit, place, { kind, level: 2, team: look.color }, spots, { scale: 0.8 });
  }
  // Tied to the number of files, this keeps the bearer 0.975 beyond the last man: x = -2.4 with
  // four files, -1.45 with two.
  const bearer = place.at([-0.475 * files - 0.5, 0, 0.5]);
  soldier(kit, bearer, { kind: 'infantry', level: 3, team: look.color });
  bearer.cyl([-0.5, 1.3, 0.1], [0.05, 2.6, 0.05], HALL.teakDark);
  bearer.sph([-0.5, 2.64, 0.1], [0.1, 0.12, 0.1], GOLD);
  bearer.add(cloth(), [-0.48, 2.28, 0.1], [0.7, 0.525, 1], flagPaint(look, kit.low ? 0 : 0.07));
  kit.anim(setClock);
}

export const legionTraining: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D } = SIZE;
  const look = teamOf(kit.spec);
  kit.shell({
    ...SIZE,
    floor: SAND,
    wall: 0xc8b088,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  ground(room);
  kit.interactive(
    'dummies',
    kit.fns(['legion_train', 'legion_camp']),
    [-2.5, 0, -1.2],
    (place) => {
      // Two rows of two, 1.6 apart, turned by -0.2, 0, 0.2 and 0.4 so that they don't look
      // stamped.
      for (let i = 0; i < 4; i++)
        dummy(place.at([1.6 * (i % 2), 0, 1.6 * Math.floor(i / 2)], [0, 0.2 * (i - 1), 0]), look.color);
    },
    { text: '木桩草人（练近战）', plate: 2 },
  );
  kit.interactive(
    'targets',
    kit.fns(['legion_train', 'legion_camp']),
    [3, 0, -4],
    (place) => {
      // From left to right the targets get three, two and one arrows.
      for (const i of [-1, 0, 1]) target(place.at([1.3 * i, 0, 0]), 2 - i);
    },
    { text: '箭靶（练射箭）', plate: 1.9 },
  );
  kit.interactive(
    'review_stand',
    kit.fns(['legion_camp', 'legion_train']),
    [-4.9, 0, -2.9],
    (place) => stand(kit, place),
    { r: [0, 0.5, 0], text: '检阅台（军团营地）', plate: 3.3 },
  );
  banner(room.at([-4.4, 4.15, -D / 2 + 0.2]), [1, 1.6], look);
  // The cord spans x = -3.2 to 6.4, which keeps it clear of the banner at -4.4.
  pennants(room.at([1.6, 4.5, -D / 2 + 0.25]), 9.6, look.color);
  square(kit, look);
  // The two men stand in front of the nearer pair of dummies, at z = 0.4, and are turned towards
  // them. If the dummies move, these numbers must follow.
  for (const [i, [x, z, turn, fur]] of (
    [
      [-0.35, 1.15, -2.5, 0xc9a07a],
      [-2.3, 1.35, 2.9, 0xb89070],
    ] as const
  ).entries()) {
    const fighter = kit.npc(room.at([x, 0, z], [0, turn, 0]), [0, -0.25, 0], fur, '士兵');
    hold(
      fighter,
      [0.28, 0.3, 0.3],
      (stick) => void stick.cyl([0, 0.15, 0], [0.04, 0.8, 0.04], HALL.bamboo, [0.7, 0, 0]),
    );
    work(kit, fighter.body, 4, 0.2, -0.6 - 1.4 * i);
  }
  for (const side of [-1, 1]) {
    const x = side * (W / 2 - 0.6);
    for (let i = 0; i < 6; i++) {
      room.cyl([x, 0.4, -4 + 1.4 * i], [0.1, 0.8, 0.1], HALL.teak);
      room.sph([x, 0.81, -4 + 1.4 * i], [0.12, 0.08, 0.12], HALL.teakDark);
    }
    // The posts run from z = -4 to 3, so the rail is centred at -0.5 and its 7.2 overhangs them by
    // 0.1 at each end.
    room.cyl([x, 0.6, -0.5], [0.07, 7.2, 0.07], HALL.teak, TOWARDS);
  }
  spearRack(room.at([0.1, 0, -D / 2 + 0.3]), { count: 5, gap: 0.3, length: 2, bar: 1.1 });
  jar(room.at([5.6, 0, -3.9]), 0.6, 0.8, 0x7a4a30);
  return SIZE;
};
