/** The harbour office: a wide window on the bay, charts, and the harbourmaster with his telescope. */

import { barrel, coil, scroll } from '../../../../art/furniture/goods.ts';
import { platform, shelf, table } from '../../../../art/furniture/joinery.ts';
import { crate } from '../../../../art/furniture/ornaments.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { archTop } from '../../../../art/kit/shapes.ts';
import { ring } from '../../../../core/shapes.ts';
import { curLang, T, writeLine } from '../../../../services/text/text.ts';
import { hold, oilLamps, swingLantern, water } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { afterDark } from '../../kit/sky.ts';

/**
 * Builds the office around a shallow stage in the back wall. bay stacks thin glowing layers from
 * the sky forwards, sets real moving water and a boat before them, and closes the sides with a
 * window frame. The chart is painted on a canvas of its own and laid on a sloping desk, and the
 * other functions each draw one piece around a local origin that harbourOffice puts in place. The
 * time of day comes in through kit.night, which recolours and dims the view.
 */
const SIZE = { W: 11, D: 7.5, H: 4.4 };
/**
 * The depth of the sky, -3.75 + 0.08 = -3.67. Everything seen through the window is given as a
 * distance in front of it.
 */
const BACK = -SIZE.D / 2 + 0.08;
const IRON = polish(0x3a3a3a);
const BRASS = polish(HALL.brass);
const FLAGS = [0xc83a2a, 0xe8c040, 0x2f6f9a, 0xf2ece0, 0x4a8a4a] as const;

/** The sea rises and falls in the window, and a boat with it. */
function bay(kit: RoomKit): void {
  const { room, night } = kit;
  const SEA = 2.05;
  // Night takes away up to four fifths of the glow: the full power at 0, a fifth of it at 1. The
  // sun or moon does not go through here and keeps its strength.
  const light = (colour: number, power: number) => glow(afterDark(colour, night), (1 - 0.8 * night) * power);
  room.box([0, 2.5, BACK], [6.2, 2.3, 0.02], light(0x5aa8d8, 0.32));
  for (const [y, h, colour] of [
    [SEA + 0.45, 0.5, 0x8cc4de],
    [SEA + 0.12, 0.4, 0xbcdce0],
  ] as const)
    room.box([0, y, BACK + 0.012], [6.2, h, 0.02], light(colour, 0.3));
  // The sun, or the moon.
  room.sph([-2, 3.15, BACK + 0.02], [0.4, 0.4, 0.03], glow(0xfff2b0, 0.9));
  for (const [x, y, w] of [
    [0.5, 3.2, 0.9],
    [1, 3.12, 0.7],
    [0.1, 3.1, 0.6],
    [-1, 2.95, 0.6],
    [-0.7, 2.89, 0.5],
    [2.4, 3, 0.6],
  ] as const)
    room.sph([x, y, BACK + 0.03], [w, 0.26 * w, 0.04], light(0xffffff, 0.4));
  // The hills are set 0.05 below the sea line and 0.01 behind the sheet of sea that follows, which
  // covers their feet. The depths of these layers, from 0 to 0.07, decide what hides what.
  for (const [x, w, h, colour] of [
    [-1.9, 2.4, 0.8, 0x5f9488],
    [1.3, 2.8, 1.1, 0x4f8a72],
    [2.35, 1.45, 0.6, 0x3f7a5c],
  ] as const)
    room.add(archTop(), [x, SEA - 0.05, BACK + 0.04], [w, h, 0.03], light(colour, 0.12));
  room.box([0, (SEA + 1.1) / 2, BACK + 0.05], [6.2, SEA - 1.1, 0.02], light(0x2f86a8, 0.16));
  // The glints lie lower and grow longer with i, from 0.3 wide at y = 1.99 to 0.69 at 1.47, so the
  // lower ones seem nearer. The fraction of i * 0.618 spreads them between -2.9 and 2.9.
  for (let i = 0; i < 14; i++) {
    const x = 2.9 - ((i * 0.618) % 1) * 5.8;
    room.box([x, SEA - 0.06 - 0.04 * i, BACK + 0.062], [0.3 + 0.03 * i, 0.014, 0.005], light(0xa8dce6, 0.25));
  }
  // A white tower on the cape.
  room.cyl([2.4, SEA + 0.42, BACK + 0.07], [0.12, 0.44, 0.05], light(0xf6f0e4, 0.3));
  room.cone([2.4, SEA + 0.7, BACK + 0.07], [0.19, 0.14, 0.05], light(0xc84a3a, 0.3));

  const z = BACK + 0.3;
  // water hands back its own height function, which the boat asks below so that it rides the same
  // waves as the surface.
  const height = water(kit, [0, 1.35, z], [6.2, 0.5], {
    colour: afterDark(0x2f7f9a, night),
    segments: 24,
    amp: 0.035,
    opacity: 1,
  });
  const boat = room.moving(
    [0, 0, z],
    (part) => {
      const hull = part.at([0, 0, 0], undefined, 0.46);
      // The arch is turned upside down to make a hull, with its flat side up at 0.22, where the
      // gold rim covers the edge.
      hull.add(archTop(), [0, 0.22, 0], [1.5, 0.7, 0.4], 0x8a4a2a, [Math.PI, 0, 0]);
      hull.box([0, 0.22, 0], [1.56, 0.06, 0.44], HALL.gold);
      hull.box([-0.3, 0.36, 0], [0.5, 0.26, 0.3], 0xf2ece0);
      hull.box([-0.3, 0.51, 0], [0.6, 0.05, 0.36], HALL.red);
      hull.cyl([0.15, 0.95, 0], [0.05, 1.5, 0.05], HALL.teakDark);
      hull.add(U.cone4, [0.42, 1, 0], [0.9, 1.2, 0.03], 0xf2ece0, [0, 0, 0.12]);
      hull.add(U.cone4, [0.15, 1.74, 0], [0.1, 0.24, 0.02], HALL.red, [0, 0, Math.PI / 2]);
    },
    undefined,
    true,
  );
  kit.anim((t) => {
    // The boat drifts between x = -2.1 and 0.5, and there and back takes about 126 seconds.
    const x = -0.8 + 1.3 * Math.sin(0.05 * t);
    // The height is asked for at the boat's own x and z, or it would float above or sink below the
    // water there. The 0.04 lets the hull dip in a little.
    boat.position.set(x, height(x, z, t) - 0.04, z);
    boat.rotation.z = 0.08 * Math.sin(1.1 * t);
  });

  // The frame stands at z = -3.13, well before the sky at -3.67; water and boat move in the gap at
  // -3.37.
  const front = -SIZE.D / 2 + 0.62;
  for (const x of [-3.1, -1.03, 1.03, 3.1]) room.box([x, 2.4, front], [0.13, 2.5, 0.13], HALL.teakDark);
  for (const x of [-2.07, 0, 2.07]) room.box([x, 3.12, front], [2, 0.05, 0.05], HALL.teakDark);
  room.box([0, 3.65, front - 0.24], [6.46, 0.18, 0.66], HALL.teakDark);
  // The sill sits where the painted sea ends, at y = 1.1, and reaches back to hide that lower
  // edge.
  room.box([0, 1.1, front - 0.24], [6.6, 0.1, 0.78], HALL.teakDark);
  room.box([0, 0.53, front - 0.3], [6.4, 1.06, 0.5], 0x3a5a6a);
  for (let i = 0; i < 9; i++) room.box([(i - 4) * 0.7, 0.56, front - 0.045], [0.58, 0.74, 0.02], 0x47697a);
  // The painted layers are 6.2 wide and end at 3.1 on either side, so these cheeks close the gap
  // to the wall when one looks in aslant.
  for (const side of [-1, 1]) room.box([3.16 * side, 2.4, front - 0.3], [0.06, 2.5, 0.56], 0xd8ccb0);
}

const chart: BoardPainter = (g, w, h) => {
  // From here on everything is drawn on a sheet of 520 by 300, whatever the size of the canvas.
  g.scale(w / 520, h / 300);
  g.fillStyle = '#c9b98c';
  g.fillRect(0, 0, 4000, 4000);
  g.strokeStyle = 'rgba(30,54,84,0.3)';
  g.lineWidth = 1.5;
  // A rectangle with no width is stroked as a single line. The lines start before the edge and run
  // past it, so no end shows on the sheet.
  for (let i = 1; i < 9; i++) g.strokeRect(58 * i, -5, 0, 400);
  for (let i = 1; i < 5; i++) g.strokeRect(-5, 60 * i, 600, 0);
  // The coast, with a lighter hem along the water.
  for (const [colour, out] of [
    ['#a8965c', 8],
    ['#8f7c44', 0],
  ] as const) {
    // Both coasts are one path, and filling closes each along its edge of the sheet. The shift is
    // added on the left and taken away on the right, so the pale pass reaches 8 further into the
    // water on both sides. It must be painted first, or it would cover the dark land.
    g.fillStyle = colour;
    g.beginPath();
    g.moveTo(0, 0);
    g.bezierCurveTo(60 + out, 30, 30 + out, 90, 74 + out, 130);
    g.bezierCurveTo(110 + out, 190, 40 + out, 230, 66 + out, 300);
    g.lineTo(0, 300);
    g.moveTo(520, 0);
    g.bezierCurveTo(440 - out, 40, 490 - out, 110, 430 - out, 140);
    g.bezierCurveTo(420 - out, 200, 480 - out, 210, 470 - out, 300);
    g.lineTo(520, 300);
    g.fill();
  }
  g.setLineDash([10, 8]);
  g.strokeStyle = '#8a2414';
  g.lineWidth = 6;
  g.beginPath();
  // The route starts at x = 86, just clear of the pale hem, which reaches 82 at this height, and
  // ends at 424 near the opposite coast.
  g.moveTo(86, 130);
  g.bezierCurveTo(180, 30, 300, 170, 424, 96);
  g.stroke();
  // The dash pattern stays on the context until it is cleared, and would break up any later
  // stroke.
  g.setLineDash([]);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  g.fillStyle = '#14304e';
  writeLine(g, '～ ⚓ ～～ ⛵ ～～～ 🏯', [260, 84], 44, 420);
  g.fillStyle = '#5c0e06';
  writeLine(g, T('航线图'), [260, 206], 58, 330);
};

function chartTable(kit: RoomKit, place: Place): void {
  table(place, [2.4, 0.84, 1.4]);
  place.box([0, 0.3, 0], [2.1, 0.04, 1.1], HALL.teakDark);
  for (let i = 0; i < 5; i++) scroll(place.at([-0.7 + 0.32 * i, 0.32, 0.1], [0, Math.PI / 2 + 0.1 * i, 0]), 0.7);
  // On a desk that slopes towards the door.
  const sheet = place.at([0, 1.1, 0.02], [0.5, 0, 0]);
  // The key carries the language because the chart contains translated words, so each language has
  // a board of its own. The 0.024 lifts the sheet just clear of the wood, whose top is at 0.02.
  kit.board(sheet, [0, 0.024, 0], [1.62, 0.94], `chart ${curLang()}`, chart, [-Math.PI / 2, 0, 0]);
  sheet.box([0, 0, 0], [1.72, 0.04, 1.04], HALL.teak);
  sheet.box([0, 0.03, 0.5], [1.72, 0.05, 0.04], HALL.teakDark);
  for (const side of [-1, 1]) place.box([0.8 * side, 0.98, -0.24], [0.06, 0.3, 0.5], HALL.teakDark);
  const compass = place.at([1.02, 0.85, 0.3]);
  compass.cyl([0, 0.03, 0], [0.24, 0.06, 0.24], BRASS);
  compass.cyl([0, 0.063, 0], [0.19, 0.006, 0.19], HALL.white);
  compass.add(U.cone4, [0, 0.072, -0.035], [0.04, 0.09, 0.008], HALL.red, [-Math.PI / 2, 0, 0]);
  compass.add(U.cone4, [0, 0.072, 0.035], [0.04, 0.09, 0.008], HALL.ink, [Math.PI / 2, 0, 0]);
  const dividers = place.at([1.02, 0.85, -0.25], [0, 0.5, 0]);
  // Each leg is shifted and turned outwards by the same measure, so they meet at the back under
  // the gold knob: 0.05 - 0.15 * sin(0.36) is about 0 there, while the front tips stand about 0.2
  // apart.
  for (const side of [-1, 1]) dividers.box([0.05 * side, 0.01, 0], [0.02, 0.016, 0.3], BRASS, [0, 0.36 * side, 0]);
  dividers.sph([0, 0.015, -0.15], [0.05, 0.04, 0.05], GOLD);
  oilLamps(kit, place, [[-1.03, 0.85, 0.4]]);
}

function anchor(place: Place): void {
  place.cyl([0, 1, 0], [0.13, 1.6, 0.13], IRON);
  place.box([0, 1.6, 0], [0.9, 0.12, 0.1], HALL.teakDark);
  place.add(U.torus, [0, 1.88, 0], [0.26, 0.26, 0.7], IRON);
  // Half a ring, turned over so that it opens upwards. The flukes sit at 0.64 to either side,
  // close to its ends at 0.65.
  place.add(ring(0.06, 20, 7, Math.PI), [0, 0.82, 0], [1.3, 1.3, 1.1], IRON, [0, 0, Math.PI]);
  for (const side of [-1, 1]) place.add(U.cone4, [0.64 * side, 0.86, 0], [0.28, 0.34, 0.14], IRON, [0, 0, 0.25 * side]);
}

function shipsWheel(place: Place): void {
  place.add(U.torus, [0, 0, 0.05], [0.9, 0.9, 1], HALL.teak);
  place.add(U.torus, [0, 0, 0.07], [0.9, 0.9, 0.3], GOLD);
  // Each spoke runs right through the hub, so four of them at steps of 45 degrees give eight
  // handles.
  for (let i = 0; i < 4; i++) {
    const spoke = place.at([0, 0, 0.05], [0, 0, (i * Math.PI) / 4]);
    spoke.cyl([0, 0, 0], [0.045, 1.3, 0.045], HALL.teakLight);
    for (const end of [-1, 1]) spoke.sph([0, 0.6 * end, 0], [0.075, 0.17, 0.075], HALL.teak);
  }
  place.cyl([0, 0, 0.07], [0.22, 0.08, 0.22], GOLD, [Math.PI / 2, 0, 0]);
}

function lifeRing(place: Place): void {
  place.add(ring(0.13, 24, 8), [0, 0, 0.09], [0.66, 0.66, 0.66], 0xe8502a);
  for (let i = 0; i < 4; i++) {
    // Quarter turns from about 45 degrees put the bands between top, bottom and sides. Turning
    // each box by the same angle lays its longer side across the ring.
    const a = (i * Math.PI) / 2 + 0.78;
    place.box([0.33 * Math.cos(a), 0.33 * Math.sin(a), 0.09], [0.2, 0.13, 0.19], HALL.white, [0, 0, a]);
  }
}

/** On a line across the room. */
function signalFlags(room: Place): void {
  for (let i = 0; i < 15; i++) {
    // A parabola: no sag at flags 0 and 14, and the full 0.16 at flag 7, which therefore hangs at
    // 4.4 - 0.36 - 0.16 = 3.88.
    const sag = 0.16 * (1 - ((i - 7) / 7) ** 2);
    const flag = room.at([(i - 7) * 0.7, SIZE.H - 0.36 - sag, 0.2]);
    flag.add(U.cone4, [0, -0.14, 0], [0.34, 0.28, 0.01], FLAGS[i % FLAGS.length]!, [Math.PI, 0, 0]);
    flag.box([0, 0.005, 0], [0.71, 0.012, 0.012], HALL.cloth, [0, 0, (-0.046 * (i - 7)) / 7]);
  }
}

export const harbourOffice: RoomBuilder = (kit) => {
  const { room } = kit;
  const { D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teakLight,
    wall: 0xd8ccb0,
    wainscot: 0x3a5a6a,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: 0x3a5a6a,
  });
  bay(kit);
  kit.interactive('chart_table', kit.fns(['shipping']), [0.3, 0, -0.4], (place) => chartTable(kit, place), {
    text: '航线图（海运）',
    plate: 1.6,
  });
  kit.interactive(
    'harbormaster',
    kit.fns(['shipping']),
    [2.5, 0, -2.35],
    (place) => {
      // He looks out aslant, so that one sees what he holds.
      platform(place, [1.1, 0.55, 0.9]);
      const master = kit.npc(place.at([0, 0.55, 0], [0, Math.PI + 0.95, 0]), [0, -0.25, 0], 0xc89a70);
      // The two tubes run along the hand's +z and overlap around 0.2, where the first ring covers
      // the step in width; the second ring closes the far end.
      hold(master, [0.1, 0.5, 0.28], (glass) => {
        glass.cyl([0, 0, 0.1], [0.07, 0.22, 0.07], HALL.brass, [Math.PI / 2, 0, 0]);
        glass.cyl([0, 0, 0.3], [0.1, 0.24, 0.1], HALL.brass, [Math.PI / 2, 0, 0]);
        for (const z of [0.2, 0.42]) glass.cyl([0, 0, z], [0.115, 0.03, 0.115], HALL.gold, [Math.PI / 2, 0, 0]);
      });
    },
    { text: '港务长', plate: 2.1 },
  );

  anchor(room.at([-4.3, 0, -2.5], [0, 0.4, 0]));
  const books = room.at([4.55, 0, -D / 2 + 0.4]);
  shelf(books, [1.5, 1.5, 0.5], [0.15, 0.65, 1.1]);
  // Four scrolls go on each of the three boards, and i % 3 breaks up the even spacing. Scroll 5 is
  // in column 1 of the second row, at x = -0.5 + 0.25 + 0.12 = -0.13 and y = 0.67.
  for (let i = 0; i < 12; i++)
    scroll(
      books.at([-0.5 + 0.25 * (i % 4) + 0.06 * (i % 3), 0.18 + 0.49 * Math.floor(i / 4), 0], [0, Math.PI / 2, 0]),
      0.4,
    );
  shipsWheel(room.at([4.5, 2.75, -D / 2 + 0.08]));
  lifeRing(room.at([-4.5, 2.9, -D / 2 + 0.08]));
  coil(room.at([-3.5, 0, 1.2]), 0.95, 4);
  barrel(room.at([-4.6, 0, 0.4]), 0.7, 1);
  barrel(room.at([-4.75, 0, 1.3]), 0.6, 0.85);
  // The third crate rests on the first two: its height of 0.72 is 0.6 times their size of 1.2, so
  // it changes with them.
  for (const [x, y, z, turn, size] of [
    [3.6, 0, 1, 0, 1.2],
    [4.4, 0, 1.2, 0.4, 1.2],
    [3.95, 0.72, 1.1, -0.2, 0.9],
  ] as const)
    crate(room.at([x, y, z], [0, turn, 0], size));
  kit.cover(signalFlags);
  swingLantern(kit, [-1.8, H - 0.1, 1.2], { cord: 0.5, colour: 0xd88a2a });
  return SIZE;
};
