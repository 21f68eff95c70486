/** Where the legion builds its siege engines. */

import { coil, logs } from '../../../../art/furniture/goods.ts';
import { panel, sawhorse, table } from '../../../../art/furniture/joinery.ts';
import { chisel, hammer, IRON, plane, STEEL, saw } from '../../../../art/furniture/tools.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { HALL, type Place, U } from '../../../../art/kit/place.ts';
import type { Vec3 } from '../../../../core/pieces.ts';
import { ring } from '../../../../core/shapes.ts';
import { T, writeLine } from '../../../../services/text/text.ts';
import { hold, swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { banner, teamOf } from './legion.ts';

/**
 * Width, depth and height, with the room's middle at x = z = 0, so the back wall is at z = −4.5.
 * Wall pieces derive their places from it; the free-standing furniture has fixed coordinates and
 * does not follow a change here.
 */
const SIZE = { W: 13, D: 9, H: 5.5 };
const FRESH = 0xc89a62;
const SHAVING = 0xe8d0a0;
const ACROSS = [0, 0, Math.PI / 2] as const;

/** A wheel that rolls along z. */
function wheel(place: Place, p: Vec3, w: number, r: Vec3 = [0, Math.PI / 2, 0]): void {
  // Built in its own xy plane with the axle along z; the default quarter turn about y brings the
  // axle to x. A standing wheel needs its centre at w / 2, as 0.42 for 0.84.
  const own = place.at(p, r);
  own.add(ring(0.07, 20, 6), [0, 0, 0], [0.9 * w, 0.9 * w, 0.9 * w], HALL.teakDark);
  // Each bar crosses the whole wheel, so four of them 45° apart give eight spokes.
  for (let i = 0; i < 4; i++) own.box([0, 0, 0], [0.07, 0.86 * w, 0.06], FRESH, [0, 0, (i * Math.PI) / 4]);
  own.cyl([0, 0, 0], [0.26 * w, 0.18, 0.26 * w], HALL.teak, [Math.PI / 2, 0, 0]);
  own.cyl([0, 0, 0], [0.12 * w, 0.2, 0.12 * w], IRON, [Math.PI / 2, 0, 0]);
}

/** Pegs where beams meet. */
function joint(place: Place, p: Vec3): void {
  place.box(p, [0.2, 0.06, 0.2], IRON);
}

/**
 * The base beams lie between y = 0.4 and 0.6. Stones 0.4 high reach their underside at three
 * corners; the condition skips the corner at +x, +z, where the one mounted wheel goes.
 */
function catapult(place: Place): void {
  for (const side of [-1, 1]) {
    place.box([0.6 * side, 0.5, 0], [0.2, 0.2, 2.8], HALL.teak);
    for (const z of [-1.1, 1.1]) joint(place, [0.6 * side, 0.61, z]);
    // Stones hold the frame where wheels are still missing.
    for (const z of [-1, 1])
      if (side < 0 || z < 0) place.box([0.6 * side, 0.2, 1.05 * z], [0.34, 0.4, 0.34], HALL.stone, [0, side, 0]);
    // The lean of 0.2 brings the upright to z ≈ 0.1 at y = 1.86, where the axle lies, so moving
    // the axle means changing this turn too.
    place.box([0.6 * side, 1.25, -0.02], [0.16, 1.5, 0.18], HALL.teak, [0.2, 0, 0]);
    place.box([0.6 * side, 1.1, -0.55], [0.11, 1.5, 0.12], FRESH, [0.72, 0, 0]);
  }
  for (const z of [-1.2, 0, 1.2]) place.box([0, 0.5, z], [1.4, 0.18, 0.18], HALL.teak);
  wheel(place, [0.8, 0.42, 1.05], 0.84);
  place.cyl([0, 1.86, 0.12], [0.17, 1.5, 0.17], HALL.teakDark, ACROSS);
  for (const x of [-0.2, 0.2]) place.cyl([x, 1.86, 0.12], [0.24, 0.16, 0.24], 0xc8a868, ACROSS);
  // The origin is on the axle, so the arm pivots there. The turn of −0.5 lifts its +z end: the
  // bowl comes to y ≈ 2.8, while the stone at the other end sinks to about 1.4.
  const arm = place.at([0, 1.86, 0.12], [-0.5, 0, 0]);
  arm.box([0, 0, 0.5], [0.15, 0.15, 2.6], HALL.teakLight);
  arm.sph([0, 0.07, 1.85], [0.5, 0.2, 0.5], HALL.teakDark);
  arm.box([0, -0.02, -0.85], [0.4, 0.4, 0.3], HALL.stone);
}

/**
 * Ties across x are at the back alone, which keeps the front open for the arm with its bowl at z ≈
 * 1.7.
 */
function scaffold(place: Place): void {
  for (const x of [-1.3, 1.3]) {
    for (const z of [-1.4, 1.4]) {
      place.cyl([x, 1.4, z], [0.09, 2.8, 0.09], HALL.teakDark);
      for (const y of [1, 2]) place.cyl([x, y, z], [0.14, 0.09, 0.14], 0xc8a868);
    }
    for (const y of [1, 2]) place.cyl([x, y, 0], [0.07, 3, 0.07], HALL.teakDark, [Math.PI / 2, 0, 0]);
  }
  for (const y of [1, 2]) place.cyl([0, y, -1.4], [0.07, 2.8, 0.07], HALL.teakDark, ACROSS);
  // The deck leaves the engine free.
  for (let i = 0; i < 3; i++)
    place.box([0.03 * i, 2.06, -1.5 + 0.24 * i], [2.9, 0.05, 0.22], i % 2 ? HALL.teakLight : FRESH);
  for (const side of [-1, 1]) place.box([0.7 + 0.2 * side, 1.03, -1.62], [0.05, 2.1, 0.06], FRESH, [-0.12, 0, 0]);
  for (let i = 0; i < 6; i++) place.box([0.7, 0.25 + 0.32 * i, -1.74 + 0.038 * i], [0.4, 0.04, 0.05], FRESH);
  hammer(place.at([-0.6, 2.13, -1.3], [Math.PI / 2, 0, 0.7]));
}

function ram(place: Place): void {
  for (const side of [-1, 1]) {
    place.box([0.55 * side, 0.5, 0], [0.17, 0.18, 2.3], HALL.teak);
    for (const z of [-0.75, 0.75]) if (side < 0 || z < 0) wheel(place, [0.74 * side, 0.4, z], 0.8);
    for (const z of [-0.9, 0, 0.9]) {
      place.box([0.55 * side, 1.05, z], [0.11, 1, 0.11], FRESH);
      // Leaning inwards by 0.72, the rafters of both sides meet near x = 0 at y ≈ 2.15, where the
      // ridge beam runs.
      place.box([0.29 * side, 1.83, z], [0.1, 0.86, 0.1], HALL.teakLight, [0, 0, 0.72 * side]);
    }
    place.box([0.55 * side, 1.54, 0], [0.12, 0.1, 2.1], FRESH);
  }
  for (const z of [-0.9, 0, 0.9]) place.box([0, 0.5, z], [1.1, 0.15, 0.16], HALL.teak);
  place.box([0, 2.14, 0], [0.12, 0.14, 2.3], HALL.teak);
  place.box([0.55, 0.2, 0.75], [0.3, 0.4, 0.3], HALL.stone);
  // Still to be mounted: a wheel, and the ram itself.
  wheel(place, [1.15, 0.08, 1.2], 0.8, [Math.PI / 2, 0, 0]);
  // Bands and head share the log's frame and its slight turn. The head points to +z and starts
  // 0.03 inside the log's end, so no gap shows.
  const log = place.at([-1.25, 0.2, 0.1], [0, 0.12, 0]);
  log.cyl([0, 0, 0], [0.36, 2.6, 0.36], HALL.teak, [Math.PI / 2, 0, 0]);
  for (const z of [-0.8, 0, 0.8]) log.cyl([0, 0, z], [0.385, 0.1, 0.385], IRON, [Math.PI / 2, 0, 0]);
  log.cone([0, 0, 1.5], [0.42, 0.46, 0.42], STEEL, [Math.PI / 2, 0, 0]);
}

const LINES = [
  ['器械图纸', 44, '#e8f0ff', 40],
  ['投石车 · 攻城车 · 云梯 · 箭塔车', 30, '#c8d8f0', 100],
  ['进度  ▓▓▓▓▓░░░  62%', 34, '#ffe8a0', 170],
] as const;

const blueprint: BoardPainter = (g, w, h) => {
  // From here on the sheet measures 560 × 240 units whatever the canvas has, and the grid and the
  // y values in LINES count in these.
  g.scale(w / 560, h / 240);
  g.fillStyle = '#2a5a9a';
  g.fillRect(0, 0, 1120, 480);
  g.fillStyle = 'rgba(200, 220, 250, 0.16)';
  for (let x = 20; x < 560; x += 28) g.fillRect(x, 0, 1.5, 240);
  for (let y = 8; y < 240; y += 28) g.fillRect(0, y, 560, 1.5);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  for (const [text, size, color, y] of LINES) {
    g.fillStyle = color;
    writeLine(g, T(text), [280, y], size, 520);
  }
};

/**
 * Three places lead to the same `legion_siege`. Each is drawn around its own position, so an
 * engine and the workers beside it move together when that position changes.
 */
function engines(kit: RoomKit): void {
  kit.interactive(
    'siege_wip',
    kit.fns(['legion_siege']),
    [0, 0, -1.2],
    (place) => {
      catapult(place);
      scaffold(place);
      const left = kit.npc(place.at([-1.75, 0, 0.4], [0, Math.PI / 2, 0]), [0, -0.25, 0], 0xc9a07a, '工匠');
      hold(left, [0.3, 0.3, 0.3], (hand) => hammer(hand, 0.34), [0.6, 0, 0]);
      work(kit, left.body, 5, 0.15);
      const right = kit.npc(place.at([1.7, 0, 1.5], [0, -0.6 - Math.PI / 2, 0]), [0, -0.25, 0], 0xb89070);
      work(kit, right.body, 4, 0.2, 1);
    },
    { text: '造到一半的投石车（造器械）', plate: 3.6 },
  );
  kit.interactive(
    'blueprints',
    kit.fns(['legion_siege']),
    [-3.9, 2.7, -SIZE.D / 2 + 0.14],
    (place) => {
      panel(place, [3.4, 1.6, 0.05], HALL.teakDark, HALL.teak);
      // Being 0.1 smaller on each side, the board leaves the panel as a border. Its name contains
      // the title as T gives it, so another wording gives another name.
      kit.board(place, [0, 0, 0.06], [3.2, 1.4], `blueprint ${T('器械图纸')}`, blueprint);
    },
    { text: '器械图纸（造器械）', plate: 1 },
  );
  kit.interactive(
    'ram_wip',
    kit.fns(['legion_siege']),
    [3.9, 0, -1.6],
    (place) => {
      ram(place);
      const smith = kit.npc(place.at([0.1, 0, 1.85], [0, Math.PI, 0]), [0, -0.25, 0], 0xd9b38c, '工匠');
      hold(smith, [0.3, 0.3, 0.3], (hand) => hammer(hand, 0.34), [0.6, 0, 0]);
      work(kit, smith.body, 6, 0.2, 2);
    },
    { r: [0, -0.35, 0], text: '造到一半的攻城车（造器械）', plate: 2.6 },
  );
}

function joinersCorner(kit: RoomKit): void {
  const { room } = kit;
  const bench = room.at([-4.6, 0, 1.4]);
  table(bench, [1.8, 0.82, 0.8], HALL.teakLight, HALL.teak);
  bench.box([-0.35, 0.84, 0.1], [0.6, 0.03, 0.09], STEEL, [0, 0.25, 0]);
  plane(bench.at([0.4, 0.82, 0.12], [0, 0.4, 0]));
  coil(bench.at([0.55, 0.82, -0.2]), 0.36);
  // Sawhorses, plank and sawyer share this frame, so the one turn of 0.3 keeps them aligned.
  const horses = room.at([-2.5, 0, 2.7], [0, 0.3, 0]);
  for (const x of [-0.55, 0.55]) sawhorse(horses.at([x, 0, 0]));
  horses.box([-0.15, 0.74, 0], [1.9, 0.06, 0.34], FRESH);
  const sawyer = kit.npc(horses.at([1.45, 0, 0.05], [0, -Math.PI / 2, 0]), [0, -0.25, 0], 0xc9a07a, '工匠');
  hold(sawyer, [0.1, 0.44, 0.58], (hand) => saw(hand, 0.6), [0, 0, 0.9]);
  work(kit, sawyer.body, 5, 0.18, 1);
  for (let i = 0; i < 6; i++)
    room.add(U.torus, [-3.1 + 0.26 * i, 0.05, 3.3 + 0.12 * (i % 3)], [0.13, 0.13, 0.9], SHAVING, [0.4 * i, 1.1 * i, 0]);
  const timber = room.at([5.4, 0, 1.6]);
  logs(timber.at([-0.2, 0, 0]), 2, 2.2, 0.34, [0x8a5a32, 0x7a4e2a]);
  logs(timber.at([0.5, 0, 0.1]), 1, 2.2, 0.34, [0x7a4e2a]);
  logs(timber.at([-0.9, 0, -0.1]), 1, 2.2, 0.34, [0x8a5a32]);

  // The quarter turn points this frame's +z into the room and its +x towards the back wall: the
  // saw at x = −0.9 hangs at room z = 2.4.
  const wall = room.at([-SIZE.W / 2 + 0.1, 2, 1.5], [0, Math.PI / 2, 0]);
  panel(wall, [2.3, 1.3, 0.05], HALL.teakDark, HALL.teak);
  saw(wall.at([-0.9, 0, 0.1]), 0.9);
  for (let i = 0; i < 3; i++) hammer(wall.at([-0.42 + 0.34 * i, -0.08, 0.1]), 0.5);
  for (let i = 0; i < 4; i++) chisel(wall.at([0.55 + 0.14 * i, 0.16, 0.1]), 0.46);
  plane(wall.at([0.75, -0.4, 0.1]));
}

export const legionWorkshop: RoomBuilder = (kit) => {
  const { room } = kit;
  const { D, H } = SIZE;
  // A spec without a legion still gives a look, green with the elephant emblem.
  const look = teamOf(kit.spec);
  kit.shell({
    ...SIZE,
    floor: 0x8a7a5a,
    wall: 0xd0bc98,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  engines(kit);
  for (const x of [3.2, 4.8]) banner(room.at([x, 3.3, -D / 2 + 0.2]), [0.8, 2], look);
  joinersCorner(kit);
  for (const x of [-3, 3]) swingLantern(kit, [x, H - 0.1, 0.8], { cord: 0.7, phase: x });
  // The caller needs the size to finish the room.
  return SIZE;
};
