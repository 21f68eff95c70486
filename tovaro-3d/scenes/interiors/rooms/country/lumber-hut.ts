/** The lumberjack's hut: a warm stove, axes to mend and grind, and a scale for those who bring timber. */

import { barrel, logs } from '../../../../art/furniture/goods.ts';
import { legs } from '../../../../art/furniture/joinery.ts';
import { axe, IRON, STEEL, saw } from '../../../../art/furniture/tools.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { hold, motes, smoke, swingLantern, work } from '../../kit/effects.ts';
import { grindstone } from '../../kit/grindstone.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';

const SIZE = { W: 10, D: 7, H: 3.8 };
/**
 * Lays a cylinder along x. The middle one of its three sizes is then its length, not its height.
 */
const LYING = [0, 0, Math.PI / 2] as const;
const CUT = 0xd8b070;
const HERBS = [0x5a8a3a, 0x7a9a4a, 0x8a6a3a] as const;

/** The back wall is of whole trunks. */
function trunks(place: Place): void {
  // The trunks are 0.46 thick but only 0.42 apart, so they overlap and leave no gap. The top one
  // ends at 3.57 + 0.23 = 3.8, the height of the room; a higher room needs more of them.
  for (let i = 0; i < 9; i++) {
    const colour = i % 2 ? 0x8a6038 : 0x7a5530;
    place.cyl([0, 0.21 + 0.42 * i, 0], [0.46, 9.8, 0.46], colour, LYING);
    // Fills the groove between this trunk and the next.
    place.cyl([0, 0.42 + 0.42 * i, 0.06], [0.1, 9.8, 0.1], 0xa89468, LYING);
    for (let k = 0; k < 4; k++) {
      // The remainder keeps the sum below 1, so the knots stay between -4.6 and 4.6, short of the
      // ends of the trunks. The hash comes from i and k alone, which gives the same wall each
      // time.
      const x = 9.2 * ((0.37 * i + 0.25 * k + 0.13 * tileHash(i, k)) % 1) - 4.6;
      place.sph([x, 0.21 + 0.42 * i, 0.222], [0.15, 0.08, 0.02], shaded(colour, 0.75));
    }
  }
}

function stove(kit: RoomKit, place: Place): void {
  place.box([0, 0.03, 0.1], [1.4, 0.06, 1.5], HALL.stoneDark);
  for (const [x, z] of [
    [-0.3, -0.25],
    [0.3, -0.25],
    [-0.3, 0.3],
    [0.3, 0.3],
  ] as const)
    place.cyl([x, 0.12, z], [0.09, 0.18, 0.09], IRON);
  place.cyl([0, 0.52, 0], [0.92, 0.66, 0.92], IRON);
  for (const y of [0.2, 0.86]) place.cyl([0, y, 0], [1, 0.06, 1], IRON);
  place.cyl([0, 2.3, -0.15], [0.22, 2.9, 0.22], IRON);
  for (const y of [1.3, 2.4, 3.3]) place.cyl([0, y, -0.15], [0.25, 0.05, 0.25], STEEL);
  // The dark opening reaches a little in front of the round body. The frame and the flame are set
  // round it at nearly the same depth.
  place.box([0, 0.45, 0.44], [0.5, 0.44, 0.08], 0x1a1410);
  for (const side of [-1, 1]) place.box([0.27 * side, 0.45, 0.46], [0.06, 0.5, 0.1], IRON);
  place.box([0, 0.71, 0.46], [0.6, 0.06, 0.1], IRON);
  // The place lies on the hinge and the door is shifted by half its width, so that it turns about
  // its edge. At 1.9 it stands wide open into the room.
  place.at([0.3, 0.45, 0.5], [0, 1.9, 0]).box([-0.24, 0, 0], [0.48, 0.44, 0.03], IRON);
  kit.flame(place, [0, 0.26, 0.47], 0.42, 3);
  // 0.89 is the upper edge of the top ring, 0.86 + 0.03, so the kettle stands on the stove.
  const kettle = place.at([0.16, 0.89, 0.08]);
  kettle.sph([0, 0.12, 0], [0.32, 0.26, 0.32], STEEL);
  kettle.cyl([0, 0.25, 0], [0.16, 0.04, 0.16], IRON);
  kettle.sph([0, 0.29, 0], [0.05, 0.05, 0.05], HALL.ink);
  kettle.cone([0.2, 0.17, 0], [0.07, 0.2, 0.07], STEEL, [0, 0, -0.9]);
  kettle.add(U.torus, [0, 0.24, 0], [0.3, 0.34, 0.3], IRON);
  // Wood that dries beside it.
  logs(place.at([1.05, 0, 0.05], [0, 0.1, 0]), 3, 0.6, 0.2, [0x8a5a30, 0x6e4526, 0x9a6a3a]);
}

function hungTools(place: Place): void {
  place.box([0.5, 0.34, 0.02], [3.1, 0.12, 0.08], HALL.teakDark);
  for (const [i, x] of [-0.8, -0.1, 0.6].entries()) {
    place.cyl([x, 0.34, 0.09], [0.04, 0.14, 0.04], HALL.teakLight, [Math.PI / 2, 0, 0]);
    // The tilt falls from 0.14 to 0.04 along the row, which keeps the axes from hanging all alike.
    axe(place.at([x, -0.02, 0.12], [0, 0, 0.14 - 0.05 * i], 1.15), 0.82);
  }
  saw(place.at([1.45, 0.02, 0.12], [0, 0, Math.PI / 2 - 0.1]), 1.15);
}

function buyer(place: Place): void {
  logs(place.at([0, 0, -0.35], [0, Math.PI / 2, 0]), 4, 1.9, 0.42, [0x8a5a30, 0x9a6a3a, 0x7a4e2a]);
  // The stakes stand at equal distances before and behind -0.35, the middle of the pile. Move them
  // with it.
  for (const z of [-1.26, 0.56]) for (const x of [-0.7, 0.7]) place.box([x, 0.3, z], [0.09, 0.6, 0.09], HALL.teakDark);
  const scale = place.at([-1.5, 0, 0.6]);
  scale.box([0, 0.09, 0], [0.9, 0.18, 0.7], 0x5a5a58);
  scale.box([0, 0.2, 0], [0.8, 0.04, 0.6], STEEL);
  scale.cyl([0, 0.7, -0.28], [0.08, 1, 0.08], IRON);
  // Case, dial, marks and needle each come out slightly further than the last, down to a few
  // thousandths. The order in z is what keeps them visible.
  scale.cyl([0, 1.2, -0.26], [0.42, 0.1, 0.42], GOLD, [Math.PI / 2, 0, 0]);
  scale.cyl([0, 1.2, -0.2], [0.35, 0.02, 0.35], HALL.white, [Math.PI / 2, 0, 0]);
  // Ten marks at steps of 0.63, a tenth of a full turn. Each is turned by its own angle, so its
  // long side points away from the centre.
  for (let i = 0; i < 10; i++) {
    const a = 0.63 * i;
    scale.box([0.14 * Math.cos(a), 1.2 + 0.14 * Math.sin(a), -0.188], [0.03, 0.01, 0.004], HALL.ink, [0, 0, a]);
  }
  // The needle is placed by its middle: half its length back along the angle of 0.8 lies roughly
  // the centre of the dial.
  scale.box([0.04, 1.24, -0.186], [0.13, 0.016, 0.006], HALL.red, [0, 0, 0.8]);
  // The log is 0.2 thick and rests on the plate, whose top is at 0.22.
  scale.cyl([0, 0.32, 0.05], [0.2, 0.7, 0.2], 0x9a6a3a, LYING);
}

function plankBed(place: Place): void {
  place.box([0, 0.3, 0], [2, 0.09, 1], HALL.teak);
  legs(place, [1.96, 0.28, 0.96], 0.09, HALL.teakDark);
  // The higher board is at the head, where the pillow lies. Both begin 0.04 above the floor.
  for (const [x, h] of [
    [-1, 0.78],
    [1, 0.5],
  ] as const)
    place.box([x, h / 2 + 0.04, 0], [0.08, h, 1.04], HALL.teakDark);
  place.box([0, 0.39, 0], [1.9, 0.1, 0.94], HALL.cloth);
  // Blanket, stripes and fold are each a trace wider than the layer before, from 0.98 to 0.99, so
  // that they also show at the sides of the bed.
  place.box([0.26, 0.46, 0], [1.36, 0.06, 0.98], 0x8a3a2a);
  for (const x of [-0.2, 0.2, 0.6]) place.box([x, 0.492, 0], [0.08, 0.006, 0.985], 0xd8a860);
  place.box([-0.36, 0.475, 0], [0.14, 0.05, 0.99], 0xe8d8b8);
  place.sph([-0.7, 0.53, 0], [0.42, 0.2, 0.72], HALL.cloth);
}

function herbs(place: Place): void {
  // Three legs about a third of a turn apart. The two angles lean each one inwards at the top, so
  // the feet stand wider than the tray is held.
  for (let i = 0; i < 3; i++) {
    const a = 2.1 * i + 0.5;
    place.cyl([0.3 * Math.cos(a), 0.4, 0.3 * Math.sin(a)], [0.06, 0.84, 0.06], HALL.teak, [
      -0.25 * Math.sin(a),
      0,
      0.25 * Math.cos(a),
    ]);
  }
  place.cyl([0, 0.8, 0], [1.2, 0.04, 1.2], HALL.bamboo);
  place.add(U.torus, [0, 0.83, 0], [1.2, 1.2, 0.8], 0x8a6434, [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 16; i++) {
    // Steps of 2.4 radians with a radius that grows by the root spread the bunches evenly, without
    // rows. The last lies at 0.13 * √15.5 = 0.51, inside the tray's radius of 0.6.
    const [a, r] = [2.4 * i, 0.13 * Math.sqrt(i + 0.5)];
    const bunch = place.at([r * Math.cos(a), 0.84, r * Math.sin(a)], [0, i, 0]);
    for (const side of [-1, 0, 1])
      bunch.add(U.sph, [0.06, 0.02, 0.035 * side], [0.2, 0.045, 0.07], HERBS[i % 3]!, [0, 0.4 * side, 0.15]);
    bunch.cyl([-0.04, 0.025, 0], [0.03, 0.06, 0.03], 0xb02a1a, LYING);
  }
}

export const lumberHut: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teak,
    wall: 0x8a6038,
    wainscot: 0x6a4428,
    ceiling: 0x5a3a20,
    trim: 0x4a2a14,
    col: 0x6a4428,
  });
  trunks(room.at([0, 0, -D / 2 + 0.16]));

  kit.interactive('stove', kit.fns(['rest']), [-3, 0, -2.4], (place) => stove(kit, place), {
    text: '炉子边（歇脚）',
    plate: 1.7,
  });
  // This light and the steam below are given in the room's own measures, not the stove's. Whoever
  // moves the stove has to move them as well; the steam starts at the spout of the kettle.
  kit.fireLight([-2.9, 0.6, -1.6], 4.5);
  smoke(kit, [-2.6, 1.15, -2.3], { count: 5, spread: 0.05, rise: 0.8, colour: 0xffffff, size: 0.26 });
  kit.interactive('axes', kit.fns(['repair']), [0.2, 2.2, -3.1], hungTools, {
    text: '斧头（修工具）',
    plate: 0.9,
    // At the chopping block: the grindstone would hide who stands below them.
    worker: { p: [-1.1, 0, -0.1], turn: 2.9 },
  });
  kit.interactive(
    'grindstone',
    kit.fns(['repair']),
    [0.5, 0, -0.7],
    (place) => {
      // The condition holds for a little more than half of each swing of the sine, so there is
      // more grinding than pause.
      grindstone(kit, place, { grinds: (t) => Math.sin(2 * t) > -0.2 });
      const man = kit.npc(place.at([-0.72, 0, -0.1], [0, 1.15, 0]), [0, -0.25, 0], 0xb88a60, '伐木工');
      work(kit, man.body, 2.4, 0.12);
      // The axe is held by the man, not by the grindstone.
      hold(man, [0, 0.36, 0.3], (part) => axe(part.at([0, 0.06, 0.06], [0.95, 0, 0]), 0.46));
    },
    { text: '磨斧头', plate: 1.6 },
  );
  kit.interactive('log_buyer', kit.fns(['buy_local']), [3.2, 0, -1.5], buyer, { text: '收木头', plate: 2.1 });
  kit.interactive('bed', kit.fns(['rest']), [-2.7, 0, 1], plankBed, { text: '木板床（休息）', plate: 1.2 });
  kit.interactive('herbs', kit.fns(['buy_local']), [1.9, 0, 1.1], herbs, { text: '草药（采草药的地方）', plate: 1.5 });

  barrel(room.at([-1.1, 0, -2.85]), 0.6, 0.85);
  const block = room.at([-1.15, 0, -0.9]);
  block.cyl([0, 0.22, 0], [0.62, 0.44, 0.62], 0x7a4e2a);
  // Year rings: each disc is smaller and lies 0.003 higher than the last, so the wider ones are
  // not covered and do not flicker.
  for (const [i, w] of [0.56, 0.4, 0.24].entries())
    block.cyl([0, 0.443 + 0.003 * i, 0], [w, 0.006, w], i % 2 ? 0xb88a54 : CUT);
  axe(block.at([0.1, 0.72, 0], [0, 0, 2.75]), 0.7);
  // The chips lie in a ring of 0.55 by 0.5 round the block, outside its radius of 0.31. The centre
  // is written out here again, so it must change along with the block.
  for (let i = 0; i < 9; i++)
    room.box(
      [-1.15 + 0.55 * Math.cos(2.4 * i), 0.02, -0.9 + 0.5 * Math.sin(2.4 * i)],
      [0.14, 0.03, 0.06],
      i % 2 ? CUT : 0xc89a5a,
      [0, i, 0.2],
    );
  motes(kit, [0, 1.6, 0], [W - 2, 2.4, D - 2], 16, 0xffd8a0);
  swingLantern(kit, [0.2, H - 0.1, 0.8], { cord: 0.4, colour: 0xd88a2a });
  return SIZE;
};
