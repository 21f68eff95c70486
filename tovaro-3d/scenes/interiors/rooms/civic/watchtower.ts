/** The top of the watchtower: an open platform under a thatched roof, with the town at one's feet. */

import { barrel } from '../../../../art/furniture/goods.ts';
import { stool } from '../../../../art/furniture/joinery.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { hold, many, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { buildFloor, PORCH } from '../../kit/shell.ts';
import { drum } from './drum.ts';
import { vista } from './vista.ts';

const SIZE = { W: 7, D: 6, H: 3.6 };
const THATCH = 0xc8a860;
const BRASS = polish(HALL.brass);

/** A waist-high railing along x. */
function railing(place: Place, length: number): void {
  place.box([0, 1, 0], [length, 0.1, 0.12], HALL.teakLight);
  place.box([0, 0.55, 0], [length, 0.06, 0.08], HALL.teak);
  place.box([0, 0.08, 0], [length, 0.08, 0.1], HALL.teakDark);
  // Only whole steps of 0.6 get a post. A length of 5.6 gives 9 posts, from x -2.5 to 2.3, and
  // what is left over stays open at the far end.
  const count = Math.floor(length / 0.6);
  for (let i = 0; i < count; i++) {
    const x = 0.3 - length / 2 + 0.6 * i;
    place.cyl([x, 0.5, 0], [0.06, 1, 0.06], HALL.teak);
    place.sph([x, 0.77, 0], [0.11, 0.12, 0.11], HALL.teakLight);
  }
}

function roof(room: Place): void {
  const { W, D, H } = SIZE;
  room.box([0, H + 0.07, 0], [W, 0.14, D], HALL.teakDark);
  // Subtracting 6.5 centres the 14 rafters, which run from x -3.25 to 3.25.
  for (let i = 0; i < 14; i++) room.box([(i - 6.5) * 0.5, H - 0.03, 0], [0.08, 0.08, D], 0x8a6238);
  for (const z of [-D / 2 + 0.2, 0, D / 2 - 0.2]) room.box([0, H - 0.12, z], [W, 0.16, 0.16], HALL.teak);
  for (const side of [-1, 1]) room.box([(side * (W - 0.4)) / 2, H - 0.12, 0], [0.16, 0.16, D], HALL.teak);
  // The height and widths here are plain numbers, while the beams and straw follow SIZE. If SIZE
  // changes, the thatch has to be fitted again.
  room.add(U.cone4, [0, 4.4, 0], [8.75, 1.4, 7.5], THATCH);
  // Straw hangs over the eaves.
  const straw = (place: Place, length: number) => {
    // Tufts are 0.2 wide at steps of 0.14, so they overlap into a closed fringe. The half turn
    // about x points their tips down, and the hash of i varies length and shade without changing
    // between builds.
    for (let i = 0; i < Math.round(length / 0.14); i++)
      place.add(
        U.cone4,
        [(i + 0.5) * 0.14 - length / 2, -0.1 * tileHash(i, 2), 0],
        [0.2, 0.42 + 0.16 * tileHash(i, 3), 0.1],
        shaded(THATCH, 0.84 + 0.24 * tileHash(i, 4)),
        [Math.PI, 0, 0],
      );
  };
  for (const side of [-1, 1]) {
    straw(room.at([0, H + 0.05, side * (D / 2 + 0.1)]), W + 0.4);
    // The quarter turn makes this row run along z. It is only D long, since the front and back
    // rows already reach 0.2 past the corners.
    straw(room.at([side * (W / 2 + 0.1), H + 0.05, 0], [0, Math.PI / 2, 0]), D);
  }
}

function telescope(place: Place): void {
  for (let i = 0; i < 3; i++) {
    // Two nested places keep the turns apart: the first chooses the direction around the stand,
    // the second leans the leg outwards in that direction. All three hang from the same point at
    // 1.16.
    const leg = place.at([0, 1.16, 0], [0, (i * 2 * Math.PI) / 3 + 0.5, 0]).at([0, 0, 0], [0.24, 0, 0]);
    leg.cyl([0, -0.59, 0], [0.05, 1.18, 0.05], HALL.teakDark);
    leg.cyl([0, -1.14, 0], [0.06, 0.08, 0.06], HALL.gold);
    leg.box([0, -0.5, -0.06], [0.03, 0.03, 0.14], HALL.gold);
  }
  place.cyl([0, 1.17, 0], [0.15, 0.08, 0.15], GOLD);
  // It looks out aslant, so that one sees its length.
  const tube = place.at([0, 1.3, 0], [0, 0.75, 0]).at([0, 0, 0], [Math.PI / 2 + 0.25, 0, 0]);
  // The tube is built along y and then tipped over. Its wide end, at negative y, points out over
  // the railing and slightly up, and the dark narrow end comes down on the side of the platform.
  tube.cyl([0, -0.22, 0], [0.17, 0.62, 0.17], BRASS);
  tube.cyl([0, 0.22, 0], [0.13, 0.34, 0.13], BRASS);
  tube.cyl([0, 0.44, 0], [0.09, 0.16, 0.09], HALL.ink);
  for (const [y, w] of [
    [-0.53, 0.23],
    [-0.12, 0.19],
    [0.07, 0.19],
    [0.38, 0.15],
  ] as const)
    tube.cyl([0, y, 0], [w, 0.05, w], GOLD);
  // The glass lies just in front of the last gold ring, which ends at -0.555; any further in, it
  // would be covered.
  tube.cyl([0, -0.56, 0], [0.17, 0.01, 0.17], polish(0x9ad0e8));
}

function lookout(kit: RoomKit, place: Place): void {
  const man = kit.npc(place.at([0, 0, 0], [0, 0.9 * Math.PI, 0]), [0, -0.25, 0], 0xb89070);
  // The horn that he blows when somebody comes.
  hold(man, [-0.29, 0.12, -0.06], (part) => {
    // The horn is five overlapping beads. The height grows with the square of i, from -0.06 to
    // 0.18, which bends it upwards, while the width grows from 0.05 to 0.122.
    for (let i = 0; i < 5; i++)
      part.add(
        U.sph,
        [0, 0.03 * i * i * 0.5 - 0.06, 0.07 * i - 0.12],
        [0.05 + 0.018 * i, 0.05 + 0.018 * i, 0.1],
        i % 2 ? HALL.gold : HALL.cream,
        [-0.2 * i, 0, 0],
      );
  });
}

/** It flies outside the railing, where the roof doesn't hide it. */
function townFlag(kit: RoomKit): void {
  const pole = kit.room.at([2.5, 0.6, -SIZE.D / 2 + 0.06]);
  pole.cyl([0, 1.2, 0], [0.06, 2.4, 0.06], HALL.teakDark);
  pole.sph([0, 2.44, 0], [0.11, 0.11, 0.11], GOLD);
  const strips = 6;
  many(
    kit,
    pole,
    Array.from({ length: strips }, () => 0xffffff),
    (part) => {
      part.box([-0.5, 0, 0], [1.04, 0.5, 0.16], HALL.red);
      part.box([-0.5, 0, 0], [1.04, 0.14, 0.2], HALL.gold);
    },
    (strip, i, t) => {
      // The swing is multiplied by x, so it is zero at the pole and largest at the loose end. The
      // cloth therefore stays attached.
      const wave = (x: number) => 0.09 * x * Math.sin(6 * x - 3.4 * t);
      const [from, to] = [i / strips, (i + 1) / strips];
      strip.position.set(-0.03 - 0.85 * from, 2.06 - 0.05 * from, wave(from));
      // Each strip is turned from its own start towards the start of the next, so that the
      // separate pieces read as one bent cloth. The length of 0.87 against steps of 0.85 hides the
      // joints.
      strip.rotation.y = Math.atan2(wave(to) - wave(from), 0.85 / strips);
      strip.scale.set(0.87 / strips, 1, 0.1);
    },
  );
}

/** Egrets on their way over the valley. */
function birds(kit: RoomKit): void {
  many(
    kit,
    kit.room,
    Array.from({ length: 14 }, () => 0xffffff),
    (part) => {
      part.sph([0, 0, 0], [0.16, 0.14, 0.6], HALL.white);
      part.add(U.cone4, [0.4, 0, 0], [0.3, 0.8, 0.05], HALL.white, [Math.PI / 2, 0, -Math.PI / 2]);
      part.add(U.cone4, [-0.4, 0, 0], [0.3, 0.8, 0.05], HALL.white, [Math.PI / 2, 0, Math.PI / 2]);
    },
    (bird, i, t) => {
      // The 14 birds form two groups of seven, with ranks from -3 to 3. Rank 0 leads and the
      // others trail by 0.045 for each rank on either side, which makes a V. Bird 8 is in group 1
      // with rank -2, so it flies at 26 + 5 - 1.8 = 29.2 from the tower.
      const group = Math.floor(i / 7);
      const rank = (i % 7) - 3;
      const a = 0.05 * t + 2.6 * group - 0.045 * Math.abs(rank) - 1.9;
      const r = 26 + 5 * group + 0.9 * rank;
      bird.position.set(r * Math.cos(a), 5 + group + 0.3 * Math.sin(t + i), r * Math.sin(a));
      // Turning by -a points the long side of the body along the circle, in the direction of
      // flight.
      bird.rotation.set(0, -a, 0.25 * Math.sin(5 * t + i));
      bird.scale.set(0.9, 0.9, 0.9);
    },
  );
}

export const watchtower: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  vista(room, kit.low, kit.night);
  // Moving the floor by half of PORCH keeps its back edge at -D / 2, and all of the extra depth
  // lies in front.
  buildFloor(room.at([0, 0, PORCH / 2]), W, D + PORCH, HALL.teakLight);
  room.box([0, -0.2, PORCH / 2], [W + 0.1, 0.2, D + PORCH], HALL.teakDark);
  for (const x of [-3.3, 3.3])
    for (const z of [-2.8, 2.8]) {
      const post = room.at([x, 0, z]);
      post.cyl([0, H / 2, 0], [0.22, H, 0.22], HALL.teak);
      post.cyl([0, 0.1, 0], [0.34, 0.2, 0.34], HALL.teakDark);
      for (const y of [0.24, H - 0.4]) post.cyl([0, y, 0], [0.28, 0.06, 0.28], GOLD);
      // The brace starts at the post and rises along the local +x direction. The turns below point
      // that direction inwards, along x and then along z, whichever corner the post is in.
      const brace = (turn: number) =>
        post.at([0, H - 0.5, 0], [0, turn, 0]).box([0.3, 0, 0], [0.09, 0.8, 0.09], HALL.teakDark, [0, 0, -0.8]);
      brace(x > 0 ? Math.PI : 0);
      brace(z > 0 ? Math.PI / 2 : -Math.PI / 2);
    }
  railing(room.at([0, 0, -2.8]), W - 0.4);
  // Together with the one at the back this closes three sides. The side towards +z has no railing,
  // as the floor goes on there.
  for (const side of [-1, 1]) railing(room.at([3.3 * side, 0, 0], [0, Math.PI / 2, 0]), D - 0.4);
  kit.cover(roof);
  kit.interactive('telescope', kit.fns(['overview']), [-1.2, 0, -1.6], telescope, {
    text: '望远镜（俯瞰全城）',
    plate: 1.9,
  });
  kit.interactive('lookout', kit.fns(['overview']), [1.5, 0, -1.5], (place) => lookout(kit, place), {
    text: '瞭望兵',
    plate: 2.3,
  });
  townFlag(kit);
  drum(room.at([2.4, 0, 1.4]));
  birds(kit);
  barrel(room.at([-2.8, 0, 0.9]), 0.5, 0.7);
  stool(room.at([-2.3, 0, 1.6]), 0.42, 0.36);
  // The side also serves as the phase, so the two lanterns get different values.
  for (const side of [-1, 1])
    swingLantern(kit, [2.2 * side, H - 0.14, 1.6], { cord: 0.25, phase: side, colour: 0xd88a2a });
  return SIZE;
};
