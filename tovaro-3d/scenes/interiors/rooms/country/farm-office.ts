/** The farm office: the map of the rice fields, the weather, and seeds by the sack. */

import { basket, sack, sacks } from '../../../../art/furniture/goods.ts';
import { sheaf, winnowingTray } from '../../../../art/furniture/harvest.ts';
import { counter, panel, table } from '../../../../art/furniture/joinery.ts';
import { ink, sheet } from '../../../../art/furniture/tabletop.ts';
import { STEEL } from '../../../../art/furniture/tools.ts';
import { windowView } from '../../../../art/furniture/windows.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { curLang, T, writeLine } from '../../../../services/text/text.ts';
import { fan, hold, many, spin, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { windowSky } from '../../kit/sky.ts';

const SIZE = { W: 11, D: 7.5, H: 4.2 };
/**
 * Just in front of the back wall: -3.75 + 0.14 = -3.61. Props that hang there take their z from
 * it, so they follow a change of D.
 */
const WALL = -SIZE.D / 2 + 0.14;
const FIELDS = ['#c8b04a', '#7aa040', '#9ac060'] as const;
const NEW_RICE = 0xf4efe4;

/** 24 fields by the river, numbered row by row. */
const fieldMap: BoardPainter = (g, w, h) => {
  // From here on the picture is drawn in units of 640 by 400, whatever size the canvas has. The
  // board below is 3.2 by 2, the same proportion, so the lettering is not stretched.
  g.scale(w / 640, h / 400);
  g.fillStyle = '#efe2c0';
  // Far larger than the picture on purpose: the paper reaches the edge even if rounding leaves the
  // scale a little short.
  g.fillRect(0, 0, 4000, 4000);
  g.textAlign = 'center';
  g.textBaseline = 'alphabetic';
  g.fillStyle = '#7a1e14';
  writeLine(g, T('稻田地块图'), [320, 46], 40, 600);
  for (let j = 0; j < 4; j++)
    for (let i = 0; i < 6; i++) {
      const [x, y] = [40 + 92 * i, 74 + 76 * j];
      // Neighbours in a row or a column differ by one in i + j, so two fields of the same colour
      // never share a side.
      g.fillStyle = FIELDS[(i + j) % 3]!;
      g.fillRect(x, y, 84, 68);
      g.strokeStyle = 'rgba(60,70,20,0.28)';
      g.lineWidth = 2;
      // A rectangle without height strokes as a plain line: five furrows, from y + 12 to y + 56.
      for (let row = 1; row < 6; row++) g.strokeRect(x + 5, y + 11 * row + 1, 74, 0);
      g.fillStyle = 'rgba(246,238,214,0.75)';
      g.beginPath();
      // An angle of 7 is more than a full turn, so the circle closes.
      g.arc(x + 42, y + 32, 17, 0, 7);
      g.fill();
      g.fillStyle = '#3a2a1a';
      // Counts from 1 along each row: the first field of the second row is 6 * 1 + 0 + 1 = 7, and
      // the last of all is 24.
      writeLine(g, String(6 * j + i + 1), [x + 42, y + 40], 22, 60);
    }
  // Drawn last, because the river runs over the lower edge of the bottom row in places.
  g.strokeStyle = '#3a7aa0';
  g.lineWidth = 10;
  g.beginPath();
  g.moveTo(20, 380);
  g.bezierCurveTo(200, 330, 400, 395, 630, 350);
  g.stroke();
};

/** Sun, cloud and rain on a board; all three move. */
function weather(kit: RoomKit, place: Place): void {
  panel(place, [2, 1.6, 0.06], HALL.teakDark, HALL.teak);
  // The layers are kept apart in z: the sky ends at 0.075, the hills at 0.084, the sun and the
  // drops lie at 0.1 and the cloud at 0.13. Bringing two of them to the same depth would make them
  // flicker or hide the wrong one.
  place.box([0, 0, 0.065], [1.84, 1.44, 0.02], glow(0x7ac0e4, 0.25));
  for (const [x, w, h, colour] of [
    [-0.5, 0.86, 0.24, 0x6f9f4a],
    [0.42, 1, 0.32, 0x5a8a3a],
  ] as const)
    place.box([x, -0.72 + h / 2, 0.078], [w, h, 0.012], colour);
  const sun = place.moving(
    [-0.45, 0.28, 0.1],
    (part) => {
      part.cyl([0, 0, 0], [0.42, 0.03, 0.42], glow(0xf2c040, 0.7), [Math.PI / 2, 0, 0]);
      for (let i = 0; i < 8; i++) {
        // The place is turned first and the ray then set 0.32 up its own y axis, so the eight rays
        // stand round the disc at steps of 45 degrees and point outwards.
        const ray = part.at([0, 0, 0], [0, 0, (i * Math.PI) / 4]);
        ray.add(U.cone4, [0, 0.32, 0], [0.11, 0.16, 0.03], glow(0xf2b030, 0.7));
      }
    },
    undefined,
    true,
  );
  spin(kit, sun, 0.4);
  // Shared by the cloud and the drops, so that the rain stays below the cloud. It moves between
  // 0.1 and 0.5.
  const drift = (t: number) => 0.3 + 0.2 * Math.sin(0.3 * t);
  const cloud = place.moving([0, 0.1, 0.13], (part) => {
    for (const [x, y, w] of [
      [-0.22, -0.02, 0.3],
      [-0.05, 0.07, 0.38],
      [0.15, 0.05, 0.32],
      [0.28, -0.03, 0.24],
    ] as const)
      part.sph([x, y, 0], [w, 0.76 * w, 0.05], 0xfafcfc);
  });
  kit.anim((t) => {
    cloud.position.x = drift(t);
  });
  many(
    kit,
    place,
    Array.from({ length: 6 }, () => 0xffffff),
    (part) => part.sph([0, 0, 0], [0.026, 0.1, 0.02], 0x2f6ac0),
    (drop, i, t) => {
      // How far a drop has fallen, from 0 to 1. The share of i / 6 spreads the drops over the
      // fall: at t = 0, drop 3 is already halfway down.
      const q = (0.9 * t + i / 6) % 1;
      drop.position.set(drift(t) - 0.2 + 0.08 * i, -0.05 - 0.55 * q, 0.1);
      // Grows from nothing in the first sixth of the fall and shrinks away in the last, which
      // hides the jump back to the top.
      drop.scale.setScalar(Math.min(1, 6 * q, 6 * (1 - q)));
    },
  );
}

function seeds(place: Place): void {
  sacks(place.at([0.35, 0, -0.7]), 3, 0.62, [0xd8c890, 0x9aa85a, 0xc8b07a]);
  // Two radians more for each sack, so that three equal ones do not look alike.
  for (let i = 0; i < 3; i++) sack(place.at([-0.15 + 0.56 * i, 0, -0.02], [0, 2 * i, 0]), 0.52, 0x6a7a44);
  const tray = place.at([0.4, 0, 0.75]);
  table(tray, [1.3, 0.5, 0.6], HALL.teakLight, HALL.teak);
  for (const [i, colour] of [0xe8d890, 0x8a5a2a, 0xf2f0e0, 0x6a8a3a].entries()) {
    // The dishes stand at 0.5, the height given to the table; change both together.
    const dish = tray.at([-0.45 + 0.3 * i, 0.5, 0]);
    dish.cyl([0, 0.025, 0], [0.25, 0.05, 0.25], HALL.bamboo);
    dish.sph([0, 0.05, 0], [0.22, 0.08, 0.22], colour);
    dish.box([0, 0.08, 0.2], [0.12, 0.09, 0.01], HALL.white, [-0.4, 0, 0]);
  }
}

/** Rice in a long box on the sill; it bows in the wind. */
function seedlings(kit: RoomKit, sill: Place): void {
  sill.box([0, 0.1, 0], [2.1, 0.2, 0.42], 0x9a5230);
  sill.box([0, 0.19, 0], [2.02, 0.04, 0.34], 0x4a3220);
  many(
    kit,
    sill,
    Array.from({ length: 40 }, (_, i) => (i % 3 ? 0x7ab040 : 0x94c454)),
    (part) => {
      // The blade starts at y = 0, since 0.21 is half of 0.42. Bowing and scaling then work from
      // the root and do not lift it out of the soil.
      part.cone([0, 0.21, 0], [0.05, 0.42, 0.03], 0xffffff);
      for (const side of [-1, 1]) part.cone([0.05 * side, 0.15, 0], [0.04, 0.32, 0.025], 0xe0e8d0, [0, 0, -0.4 * side]);
    },
    (blade, i, t) => {
      // Two rows of twenty: x runs from -0.95 to 0.95, and the second row starts at i = 20.
      const [x, z] = [(i % 20) * 0.1 - 0.95, i < 20 ? -0.08 : 0.08];
      blade.position.set(x, 0.2, z);
      // The phase depends on where a blade stands, so the bow passes along the box as a wave
      // instead of moving all blades at once.
      blade.rotation.set(0.15 * Math.sin(1.2 * t + 2 * z), i, 0.18 * Math.sin(1.5 * t + 3 * x));
      // Scatters the sizes between 0.85 and 1.15 without chance: blade 2 gets 0.85 + 0.3 * 0.236 =
      // 0.92, and the same again in every frame.
      blade.scale.setScalar(0.85 + 0.3 * ((0.618 * i) % 1));
    },
  );
}

function fieldTools(place: Place): void {
  for (const x of [-0.85, 0.85]) place.box([x, 0.75, 0], [0.08, 1.5, 0.08], HALL.teakDark);
  for (const y of [0.3, 1.4]) place.box([0, y, 0], [1.8, 0.07, 0.07], HALL.teak);
  for (const [i, x] of [-0.5, 0, 0.5].entries()) {
    // The shafts stand in front of the rack and lean back against it. The last angle fans them
    // out, with the middle one upright.
    const tool = place.at([x, 0.92, 0.1], [-0.08, 0, 0.04 * (i - 1)]);
    tool.cyl([0, 0, 0], [0.045, 1.7, 0.045], HALL.teakLight);
    // The first tool has its blade at the foot of the shaft, the other two carry their heads at
    // the top.
    if (i === 0) tool.box([0, -0.78, 0.02], [0.2, 0.3, 0.02], STEEL);
    else if (i === 1) {
      tool.box([0, 0.84, 0.02], [0.4, 0.05, 0.04], STEEL);
      for (let k = -2; k <= 2; k++) tool.box([0.09 * k, 0.84, 0.1], [0.02, 0.02, 0.14], STEEL);
    } else tool.box([0, 0.82, 0.1], [0.2, 0.03, 0.2], STEEL, [0.3, 0, 0]);
  }
}

function counterWithClerk(kit: RoomKit, place: Place): void {
  counter(place, [3, 1.06, 0.8], { top: HALL.teakDark });
  // Things on the counter stand at 1.11, which is 0.05 above the height handed to it.
  sheet(place.at([0.72, 1.11, 0.05], [0, 0.1, 0]), [0.44, 0.34]);
  ink(place.at([1.2, 1.11, -0.05]));
  const jar = place.at([-1.1, 1.11, 0]);
  jar.cyl([0, 0.1, 0], [0.16, 0.2, 0.16], 0x2f5a6a);
  for (let i = 0; i < 7; i++) {
    // First the turn round the jar, then the lean, so that each ear leans out in its own
    // direction. Seven steps of 0.9 make about a full circle.
    const ear = jar.at([0, 0.18, 0], [0, 0.9 * i, 0]).at([0, 0, 0], [0, 0, -0.12 - 0.05 * (i % 3)]);
    ear.cyl([0, 0.16, 0], [0.01, 0.34, 0.01], 0xb89a4a);
    ear.sph([0.02, 0.36, 0], [0.05, 0.16, 0.05], 0xe0b848);
  }
  const clerk = kit.npc(place, [0.4, 0.15, -0.75], 0xd8b090, '办事员');
  const stamp = hold(clerk, [0.27, 0.26, 0.34], (part) => {
    part.cyl([0, -0.06, 0], [0.11, 0.06, 0.11], HALL.red);
    part.cyl([0, 0, 0], [0.05, 0.09, 0.05], HALL.teakDark);
    part.sph([0, 0.06, 0], [0.08, 0.08, 0.08], HALL.teakDark);
  });
  kit.anim((t) => {
    // For half of the beat the sine is negative and the stamp waits at 0.36, then it dips to 0.24
    // and rises again. This replaces the height given to hold; x and z stay as they were set
    // there.
    stamp.position.y = 0.36 - 0.12 * Math.max(0, Math.sin(2.4 * t));
  });
}

export const farmOffice: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.teak,
    wall: 0xe8dcc0,
    wainscot: HALL.teak,
    ceiling: HALL.white,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  kit.interactive(
    'field_map',
    kit.fns(['farm']),
    [-1.85, 2.5, WALL],
    (place) => {
      panel(place, [3.4, 2.2, 0.05], HALL.teakDark, GOLD);
      // The title is drawn in the current language, so the language is part of the name and each
      // one gets a picture of its own.
      kit.board(place, [0, 0, 0.06], [3.2, 2], `fields ${curLang()}`, fieldMap);
    },
    // Beside the counter, which would hide who stands right before it.
    { text: '稻田地块图（租田）', plate: 1.3, worker: { p: [-2.1, 0, -2.4], turn: Math.PI } },
  );
  // The builder is handed just a place. The weather also needs the kit for its motion, hence the
  // wrapper; seeds stands still and can be passed as it is.
  kit.interactive('weather', kit.fns(['weather']), [2.2, 2.5, WALL], (place) => weather(kit, place), {
    text: '看天气',
    plate: 1.05,
  });
  kit.interactive('counter', kit.fns(['farm', 'buy_local']), [0, 0, -1.3], (place) => counterWithClerk(kit, place), {
    text: '办事柜台（租田）',
    plate: 1.2,
  });
  kit.interactive('seeds', kit.fns(['buy_local']), [-3.3, 0, 0.2], seeds, { text: '种子和肥料', plate: 1.6 });

  const farmer = kit.npc(room.at([1.5, 0, 0.5], [0, Math.PI + 0.75, 0]), [0, -0.25, 0], 0xd8a868, '农夫');
  hold(farmer, [0, 0.66, 0], (hat) => {
    hat.cone([0, 0.06, 0], [0.82, 0.3, 0.82], HALL.bamboo);
    for (const [y, w] of [
      [-0.06, 0.8],
      [0.02, 0.54],
      [0.1, 0.3],
    ] as const)
      hat.cyl([0, y, 0], [w, 0.02, w], 0xa8824a);
  });

  // Turned so that its z points into the room. The sill and the seedlings are placed from it and
  // move along with the window.
  const light = room.at([W / 2 - 0.09, 1.4, 0.1], [0, -Math.PI / 2, 0]);
  windowView(light, 2, 1.3, { sky: windowSky(kit.night), night: kit.night });
  light.box([0, -0.05, 0.24], [2.4, 0.07, 0.5], HALL.teakDark);
  seedlings(kit, light.at([0, -0.01, 0.26]));

  // This year's first rice, on a mat.
  const mat = room.at([3.4, 0, 0.4], [0, -0.1, 0]);
  mat.box([0, 0.012, 0], [2.2, 0.024, 1.5], 0xd8c08a);
  // Thirteen stripes from edge to edge. Those with i = 0, 4, 8 and 12 are red, so both ends of the
  // mat have a red border.
  for (let i = 0; i < 13; i++) mat.box([(i - 6) * 0.165, 0.026, 0], [0.07, 0.004, 1.44], i % 4 ? 0xc8ac74 : HALL.red);
  for (const [x, z] of [
    [-0.5, 0.1],
    [0.45, -0.2],
  ] as const) {
    // The basket is given nothing to hold; the rice is a heap of its own, set at the same x and z
    // on the mat.
    basket(mat.at([x, 0.02, z]), []);
    mat.sph([x, 0.38, z], [0.62, 0.3, 0.62], NEW_RICE);
  }
  winnowingTray(room.at([4.6, 2.75, WALL - 0.04]), 0.9);
  winnowingTray(room.at([4.75, 1.95, WALL - 0.04]), 0.6);
  fieldTools(room.at([-W / 2 + 0.3, 0, 2], [0, Math.PI / 2, 0]));

  kit.cover((room) => {
    // The pole, its two cords and the sheaves hang from H, so they follow the ceiling. The inner
    // room hides the outer one: what is built here must go to the place that cover hands in.
    room.cyl([2.4, H - 0.42, 0.2], [0.05, 3.6, 0.05], HALL.bamboo, [0, 0, Math.PI / 2]);
    for (const side of [-1, 1]) room.cyl([2.4 + 1.5 * side, H - 0.24, 0.2], [0.014, 0.36, 0.014], HALL.ink);
    for (let i = 0; i < 7; i++) sheaf(room.at([1.05 + 0.45 * i, H - 0.42, 0.2], [0, i, 0]));
  });
  fan(kit, [-0.6, H, 0.6], 0.9);
  swingLantern(kit, [-3.6, H - 0.1, 0.6], { cord: 0.4 });
  return SIZE;
};
