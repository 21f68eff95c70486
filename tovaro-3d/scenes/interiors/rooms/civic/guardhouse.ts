/** The guardhouse in the city gate: the way out, and the stone that takes travellers far away. */

import { shield, spear, spearRack, trophy } from '../../../../art/furniture/arms.ts';
import { barrel, parcel } from '../../../../art/furniture/goods.ts';
import { panel, stool, table } from '../../../../art/furniture/joinery.ts';
import { cup, ink, openBook, teapot } from '../../../../art/furniture/tabletop.ts';
import { IRON } from '../../../../art/furniture/tools.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { archTop } from '../../../../art/kit/shapes.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { curLang, T, writeLine } from '../../../../services/text/text.ts';
import { hold, many, motes, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { hanging } from '../army/legion.ts';
import { stoneWall } from '../army/shell.ts';

const SIZE = { W: 10, D: 7, H: 5 };
const WALL = -SIZE.D / 2 + 0.2;
const ARCH = 2.6;
const MAGIC = 0x8fd0e8;

/** Two leaves under a round arch, studded and barred. */
function cityGate(place: Place): void {
  place.box([0, ARCH / 2, 0], [3.4, ARCH, 0.04], 0x3a2a1e);
  place.add(archTop(), [0, ARCH, 0], [3.4, 3.4, 0.04], 0x3a2a1e);
  const stones = 15;
  for (let i = 0; i < stones; i++) {
    const a = (Math.PI * (i + 0.5)) / stones;
    const key = i === (stones - 1) / 2;
    const stone = place.at([1.88 * Math.cos(a), ARCH + 1.88 * Math.sin(a), 0.08], [0, 0, a - Math.PI / 2]);
    const tone = shaded(0xc8beaa, 0.92 + 0.12 * tileHash(i, 2));
    stone.box([0, key ? 0.03 : 0, 0], [0.385, key ? 0.5 : 0.4, key ? 0.26 : 0.2], tone);
    if (key) stone.add(U.box, [0, 0.03, 0.14], [0.16, 0.16, 0.03], GOLD, [0, 0, Math.PI / 4]);
  }
  place.add(archTop(), [0, ARCH, 0.08], [3.36, 3.36, 0.1], shaded(HALL.teak, 0.8));
  for (const side of [-1, 1]) {
    for (let i = 0; i < 5; i++)
      place.box(
        [1.9 * side, 0.26 + 0.52 * i, 0.08],
        [i % 2 ? 0.4 : 0.5, 0.5, 0.2],
        shaded(0xc8beaa, 0.92 + 0.12 * tileHash(i, side, 4)),
      );
    const leaf = place.at([0.82 * side, 0, 0.09]);
    for (let i = 0; i < 5; i++) {
      // Boards, each as high as the arch lets it be.
      const x = (i - 2) * 0.32;
      const out = Math.abs(0.82 * side + x) + 0.16;
      const top = ARCH + Math.sqrt(Math.max(0, 1.66 ** 2 - out ** 2));
      leaf.box([x, top / 2, 0], [0.31, top, 0.12], shaded(HALL.teak, 0.84 + 0.2 * tileHash(i, side, 1)));
    }
    for (const y of [0.6, 1.6, 2.6]) {
      leaf.box([0, y, 0.075], [1.6, 0.12, 0.03], IRON);
      leaf.sph([-0.74 * side, y, 0.09], [0.1, 0.16, 0.06], IRON);
    }
    for (let row = 0; row < 4; row++)
      for (let column = 0; column < 3; column++)
        leaf.sph([side * (0.45 * column - 0.47), 0.4 + 0.8 * row, 0.075], [0.1, 0.1, 0.07], GOLD);
    // A lion's ring to pull it open.
    leaf.cyl([-0.5 * side, 1.2, 0.08], [0.2, 0.04, 0.2], GOLD, [Math.PI / 2, 0, 0]);
    leaf.add(U.torus, [-0.5 * side, 1.08, 0.12], [0.22, 0.22, 0.5], IRON);
  }
  place.box([0, 1.5, 0.18], [0.14, 0.6, 0.05], IRON);
  for (const x of [-0.8, 0.8]) place.box([x, 1.84, 0.22], [0.1, 0.26, 0.14], IRON);
  place.box([0, 1.86, 0.26], [2.2, 0.15, 0.12], HALL.teakLight);
}

const PLACES = [
  ['⛰️', 84, 104],
  ['🌲', 382, 96],
  ['⚓', 66, 222],
  ['🌾', 236, 254],
  ['💎', 398, 218],
] as const;

/** The roads that leave the city, with what lies at their ends. */
const routes: BoardPainter = (g, w, h) => {
  g.scale(w / 460, h / 299);
  g.fillStyle = '#e8d8b0';
  g.fillRect(0, 0, 4000, 4000);
  g.fillStyle = '#d2cf9a';
  for (const [x, y, r] of [
    [100, 130, 74],
    [360, 120, 84],
    [230, 260, 78],
  ] as const) {
    g.beginPath();
    g.arc(x, y, r, 0, 7);
    g.fill();
  }
  g.strokeStyle = '#7fb0bc';
  g.lineWidth = 13;
  g.beginPath();
  g.moveTo(-10, 250);
  g.bezierCurveTo(90, 290, 60, 170, 160, 196);
  g.bezierCurveTo(300, 230, 300, 150, 470, 168);
  g.stroke();
  g.strokeStyle = '#8a2414';
  g.lineWidth = 4;
  g.setLineDash([9, 7]);
  g.textAlign = 'center';
  g.textBaseline = 'middle';
  for (const [, x, y] of PLACES) {
    g.beginPath();
    g.moveTo(230, 152);
    g.quadraticCurveTo((x + 230) / 2 + 14, (y + 152) / 2 - 16, x, y);
    g.stroke();
  }
  g.setLineDash([]);
  g.fillStyle = '#3a2a1a';
  for (const [icon, x, y] of PLACES) writeLine(g, icon, [x, y], 46, 90);
  writeLine(g, '🏯', [230, 150], 66, 120);
  g.fillStyle = '#7a1e14';
  writeLine(g, T('出城路线'), [230, 38], 42, 430);
};

function captain(kit: RoomKit, place: Place): void {
  const guard = kit.npc(place.at([0, 0, 0], [0, -0.4, 0]), [0, -0.25, 0], 0xb89070);
  spear(place.at([0.47, 1.25, 0.12]), 2.5, HALL.teakDark);
  hold(guard, [-0.4, 0.14, 0.2], (part) => shield(part.at([0, 0, 0], [0, -0.35, 0]), 0.42, HALL.red, HALL.gold));
}

function teleportStone(kit: RoomKit, place: Place): void {
  place.cyl([0, 0.02, 0], [1.5, 0.04, 1.5], HALL.stoneDark);
  place.cyl([0, 0.045, 0], [1.34, 0.02, 1.34], 0x5a7a8a);
  place.add(U.torus, [0, 0.06, 0], [1.2, 1.2, 0.5], glow(MAGIC, 0.9), [Math.PI / 2, 0, 0]);
  for (let i = 0; i < 8; i++) {
    const rune = place.at([0, 0.06, 0], [0, (i * Math.PI) / 4, 0]);
    rune.box([0.42, 0, 0], [0.09, 0.008, 0.025], glow(MAGIC, 0.9));
    if (i % 2) rune.box([0.42, 0, 0.03], [0.025, 0.008, 0.08], glow(MAGIC, 0.9));
  }
  place.box([0, 0.1, 0], [0.66, 0.14, 0.44], 0x586878);
  place.box([0, 0.8, 0], [0.5, 1.3, 0.3], 0x6a7a8a);
  place.add(U.cone4, [0, 1.53, 0], [0.5, 0.18, 0.3], 0x7a8a9a);
  for (const side of [-1, 1]) place.box([0.22 * side, 0.8, 0.155], [0.04, 1.24, 0.02], 0x8a9aa8);
  place.box([0, 1, 0.155], [0.06, 0.5, 0.02], glow(0x5ae8f0, 1));
  place.box([0, 0.8, 0.155], [0.28, 0.06, 0.02], glow(0x5ae8f0, 1));
  place.add(U.torus, [0, 1, 0.155], [0.24, 0.24, 0.4], glow(0x5ae8f0, 1));
  const crystal = place.moving(
    [0, 1.83, 0],
    (part) => {
      part.add(U.cone4, [0, 0.08, 0], [0.2, 0.2, 0.2], glow(0x8af0ff, 0.8));
      part.add(U.cone4, [0, -0.07, 0], [0.2, 0.12, 0.2], glow(0x6ad8f0, 0.8), [Math.PI, 0, 0]);
    },
    undefined,
    true,
  );
  kit.anim((t) => {
    crystal.position.y = 1.83 + 0.04 * Math.sin(1.4 * t);
    crystal.rotation.y = (0.6 * t) % (2 * Math.PI);
  });
}

/** Two torches; their flames are drawn together. */
function torches(kit: RoomKit, spots: readonly number[]): void {
  const y = 2.75;
  const z = -SIZE.D / 2 + 0.42;
  for (const x of spots) {
    const torch = kit.room.at([x, y, z]);
    torch.box([0, -0.24, -0.2], [0.14, 0.3, 0.06], IRON);
    torch.box([0, -0.24, -0.1], [0.05, 0.05, 0.24], IRON);
    torch.cyl([0, -0.2, 0], [0.07, 0.5, 0.07], HALL.teakDark);
    torch.cyl([0, -0.02, 0], [0.16, 0.1, 0.16], IRON);
    kit.glow([x, y + 0.2, z + 0.1], 0.9, 1.8);
  }
  many(
    kit,
    kit.room,
    spots.flatMap(() => [0xffffff, 0xffffff, 0xffffff]),
    (part) => {
      part.sph([0, 0.22, 0], [0.5, 0.5, 0.5], glow(0xff8a20, 0.75));
      part.cone([0, 0.62, 0], [0.46, 0.76, 0.46], glow(0xffa030, 0.85));
      part.cone([0, 0.42, 0.1], [0.3, 0.6, 0.34], glow(0xffd070, 0.95));
    },
    (tongue, i, t) => {
      const k = i % 3;
      tongue.position.set(spots[Math.floor(i / 3)]! + 0.08 * (k - 1), y + 0.02, z + (k === 1 ? 0.03 : 0));
      const tall = (k === 1 ? 0.62 : 0.42) * (1 + 0.16 * Math.sin(9 * t + 2 * i) + 0.08 * Math.sin(23 * t + i));
      tongue.scale.set(0.28, tall, 0.28);
      tongue.rotation.z = 0.12 * (1 - k) + 0.08 * Math.sin(5 * t + i);
    },
  );
  kit.fireLight([0, 2.8, -2.7], 3);
}

/** Where the watch writes down who comes and goes. */
function watchTable(place: Place): void {
  table(place, [1.1, 0.72, 0.7]);
  openBook(place.at([-0.15, 0.72, 0.05], [0, -0.1, 0], 0.9));
  ink(place.at([0.2, 0.72, -0.15]));
  teapot(place.at([0.36, 0.72, 0.12], [0, 2, 0], 0.8));
  cup(place.at([0.12, 0.72, 0.26]));
  stool(place.at([-0.1, 0, 0.72]), 0.44, 0.36);
}

export const guardhouse: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0x8a847a,
    wall: HALL.stone,
    wainscot: HALL.stoneDark,
    ceiling: HALL.teakDark,
    trim: HALL.stoneDark,
    col: HALL.stoneDark,
  });
  stoneWall(room.at([0, 0, -D / 2 + 0.1]), W, H);
  kit.cover((room) => {
    for (const x of [-3.4, -1.15, 1.1, 3.35]) room.box([x, H - 0.3, 0], [0.24, 0.3, D], HALL.teakDark);
  });
  kit.interactive('city_gate', kit.fns(['exit']), [0, 0, WALL], cityGate, { text: '城门（出城）', plate: 3.8 });
  kit.interactive('gate_captain', kit.fns(['exit', 'teleport']), [2.3, 0, -1.8], (place) => captain(kit, place), {
    text: '守门官',
    plate: 2.3,
  });
  kit.interactive(
    'route_map',
    kit.fns(['exit']),
    [-W / 2 + 0.1, 2, -0.8],
    (place) => {
      panel(place, [2.2, 1.5, 0.06], HALL.teakDark, HALL.teak);
      kit.board(place, [0, 0, 0.07], [2, 1.3], `routes ${curLang()}`, routes);
    },
    { r: [0, Math.PI / 2, 0], text: '出城路线图', plate: 1 },
  );
  kit.interactive('teleport', kit.fns(['teleport']), [-2.6, 0, 1.2], (place) => teleportStone(kit, place), {
    text: '传送石',
    plate: 2.2,
  });
  motes(kit, [-2.6, 1, 1.2], [1.1, 1.9, 1.1], 16, 0x9af0ff);
  spearRack(room.at([W / 2 - 0.3, 0, 1], [0, -Math.PI / 2, 0]), { gap: 0.3, length: 2, bar: 1.3 });
  torches(kit, [-2.5, 2.5]);

  // One who waits for the gate to open, with all he needs on the way.
  const traveller = kit.npc(room.at([-1.4, 0, -1.7], [0, 0.3, 0]), [0, -0.25, 0], 0xc9a07a, '居民');
  hold(traveller, [0, 0.12, 0.36], (part) => {
    part.sph([0, 0, 0], [0.34, 0.28, 0.26], 0x4a7a9a);
    part.cone([0, 0.17, 0], [0.16, 0.12, 0.14], 0x5a8aaa, [Math.PI, 0, 0]);
    for (const side of [-1, 1]) part.sph([0.07 * side, 0.19, 0], [0.12, 0.06, 0.07], 0x5a8aaa);
  });
  watchTable(room.at([4, 0, -1.2], [0, -0.5, 0]));
  for (const side of [-1, 1]) hanging(room.at([3.75 * side, 3, -D / 2 + 0.24]), [0.8, 1.9], HALL.red);
  barrel(room.at([-4.4, 0, -2.9]), 0.62, 0.85);
  parcel(room.at([-3.6, 0, -2.95], [0, 0.3, 0]), 0.42);
  parcel(room.at([-3.55, 0.42, -2.95], [0, -0.2, 0]), 0.28, 0xc8a070);
  trophy(room.at([W / 2 - 0.1, 2.9, -1.2], [0, -Math.PI / 2, 0]), HALL.red, 1.7);
  swingLantern(kit, [-1.15, H - 0.44, 0.9], { cord: 0.35 });
  swingLantern(kit, [1.1, H - 0.44, 0.9], { cord: 0.35, phase: 1.6 });
  return SIZE;
};
