/** The legion's headquarters: the leader's seat, its boards of honour, and a table on which wars are planned. */

import { panel } from '../../../../art/furniture/joinery.ts';
import { ink, openBook } from '../../../../art/furniture/tabletop.ts';
import type { BoardPainter } from '../../../../art/kit/boards.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import type { TeamLook } from '../../../../art/war/flags/team-flag.ts';
import { flagPaint } from '../../../../art/war/flags/team-flag.ts';
import { plane } from '../../../../core/shapes.ts';
import { T, writeLine } from '../../../../services/text/text.ts';
import { LEGION_ROSTER } from '../../../../services/text/words.ts';
import { swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { armsDisplay, pillar } from './hall-dress.ts';
import { banner, plate, teamOf } from './legion.ts';
import { hill, pin, river, sandTable } from './sand-table.ts';

/**
 * Furnishes the headquarters along its middle axis: a carpet, the leader's seat on steps at the
 * back, and a war table further forward. The shell goes up first, and the look read once from
 * teamOf is passed to the helpers that show the team's colour or flag. Seat, boards and table are
 * built in callbacks of kit.interactive, so coordinates there count from the object and not from
 * the room. The two wall boards share a frame but get their text in different ways: one is painted
 * by a function, the other is a list of lines.
 */
const SIZE = { W: 12, D: 9, H: 6 };
const CARPET = 0x9a1e1e;

function carpet(room: Place): void {
  // The carpet is layered by tiny steps in height. Its top is at 0.016, the gold at 0.021 and the
  // red centres of the diamonds at 0.023; equal heights would make the surfaces flicker through
  // one another.
  room.box([0, 0.008, 1.1], [2, 0.016, 6.2], CARPET);
  for (const side of [-1, 1]) room.box([0.92 * side, 0.012, 1.1], [0.1, 0.018, 6.2], HALL.gold);
  for (let i = 0; i < 5; i++) {
    const z = -1.3 + 1.15 * i;
    room.box([0, 0.012, z], [0.34, 0.018, 0.34], HALL.gold, [0, Math.PI / 4, 0]);
    room.box([0, 0.014, z], [0.2, 0.018, 0.2], CARPET, [0, Math.PI / 4, 0]);
  }
  // The tassels are 0.05 wide at a step of 0.1, so gaps stay between them. They begin at z = 4.18,
  // slightly under the carpet's end at 4.2.
  for (let i = 0; i < 20; i++) room.box([-0.95 + 0.1 * i, 0.01, 4.26], [0.05, 0.012, 0.16], HALL.gold);
}

function seat(place: Place, look: TeamLook): void {
  place.box([0, 0.24, 0], [1.34, 0.44, 0.9], GOLD);
  place.box([0, 0.24, 0.455], [1.1, 0.28, 0.02], HALL.redDeep);
  place.box([0, 0.5, 0.02], [1.14, 0.12, 0.8], look.color);
  place.sph([0, 0.55, 0.02], [1.08, 0.14, 0.76], look.color);
  place.box([0, 1.36, -0.4], [1.3, 1.8, 0.12], GOLD);
  // The cushion of the back stands 0.02 proud of the gold behind it, and the plate is set further
  // forward again.
  place.box([0, 1.38, -0.335], [1.06, 1.5, 0.03], look.color);
  plate(place.at([0, 1.62, -0.3]), 0.6, look);
  for (const side of [-1, 1]) {
    place.box([0.62 * side, 0.84, 0.03], [0.13, 0.1, 0.86], GOLD);
    place.cyl([0.62 * side, 0.62, 0.38], [0.08, 0.4, 0.08], GOLD);
    place.sph([0.62 * side, 0.9, 0.46], [0.19, 0.19, 0.19], GOLD);
    place.cone([0.58 * side, 2.42, -0.4], [0.16, 0.34, 0.16], GOLD);
    // Flames of gilded wood beside the back.
    for (const [y, h] of [
      [1.0, 0.34],
      [1.4, 0.42],
      [1.85, 0.5],
    ] as const)
      place.add(U.cone4, [0.72 * side, y, -0.4], [0.2, h, 0.06], GOLD, [0, 0, -0.45 * side]);
  }
  place.add(U.cone4, [0, 2.4, -0.4], [1, 0.34, 0.1], GOLD);
  place.cone([0, 2.72, -0.4], [0.17, 0.6, 0.17], GOLD);
}

function leader(kit: RoomKit, look: TeamLook): void {
  kit.interactive(
    'leader_seat',
    kit.fns(['legion_manage']),
    [0, 0, -2.9],
    (place) => {
      // The steps share this rear edge. Because each is centred at back + d / 2, the shallower
      // ones recede only in front, to z = 0.98, 0.63 and 0.28.
      const back = -1.42;
      for (const [i, [w, d]] of (
        [
          [4.6, 2.4],
          [4, 2.05],
          [3.4, 1.7],
        ] as const
      ).entries()) {
        place.box([0, 0.12 + 0.24 * i, back + d / 2], [w, 0.24, d], i % 2 ? 0x7c2a1c : HALL.red);
        // The trim is 0.03 deeper and moved forward by half of that, so it juts out in front and
        // stays flush at the rear. Its top is 0.0025 above the step.
        place.box([0, 0.225 + 0.24 * i, back + d / 2 + 0.015], [w + 0.03, 0.035, d + 0.03], GOLD);
      }
      // The top step ends at 0.72 and its trim at 0.7225; the rug starts at 0.724 to clear both.
      place.box([0, 0.731, -0.55], [1.9, 0.014, 1.6], CARPET);
      seat(place.at([0, 0.73, -0.62]), look);
      for (const side of [-1, 1]) {
        const stand = place.at([1.42 * side, 0.73, -0.3]);
        stand.cyl([0, 0.03, 0], [0.32, 0.06, 0.32], GOLD);
        stand.cyl([0, 0.5, 0], [0.07, 0.94, 0.07], GOLD);
        for (const y of [0.3, 0.62]) stand.sph([0, y, 0], [0.14, 0.11, 0.14], GOLD);
        stand.cyl([0, 0.98, 0], [0.28, 0.04, 0.28], GOLD);
        stand.cyl([0, 1.1, 0], [0.1, 0.22, 0.1], HALL.white);
        stand.sph([0, 1.25, 0], [0.07, 0.13, 0.07], glow(0xffd070, 1.6));
        // Unlike the candle, this light is given in room coordinates: the candle's z of -0.3 from
        // the seat's origin at -2.9 comes to -3.2, close to the -3.1 here. Moving the seat means
        // changing this line too.
        kit.glow([1.42 * side, 2, -3.1], 0.6, 1.4);
      }
    },
    { text: '团长座椅（军团管理）', plate: 3.6 },
  );
}

/** Each line's words in columns: its rank, name and level. */
const roster: BoardPainter = (g, w, h) => {
  // Everything below is laid out on a sheet of 480 by 360, whatever the real canvas size. A canvas
  // 960 wide gives a factor of 2.
  g.scale(w / 480, h / 360);
  g.fillStyle = '#24342c';
  g.fillRect(0, 0, 960, 720);
  g.textBaseline = 'middle';
  g.textAlign = 'center';
  g.fillStyle = '#f2d27a';
  writeLine(g, T('成员榜'), [240, 44], 50, 440);
  for (const [i, line] of LEGION_ROSTER.entries()) {
    g.fillStyle = i < 2 ? '#ffe8a0' : '#e8e0d0';
    // Lines are 42 apart from 104 on. A sixth is centred at 314; a seventh would be at 356,
    // against the sheet's edge at 360.
    const y = 104 + 42 * i;
    // Two or more spaces part the columns, so a name may hold single spaces, but the text from T
    // must keep the wide gaps. Split gives at least one piece, which is why only name and level
    // need a fallback.
    const [rank, name, level] = T(line).split(/\s{2,}/);
    g.textAlign = 'left';
    writeLine(g, rank!, [40, y], 30, 130);
    // Without a level the name may use that column's room as well. With one, it stops at 338,
    // short of the level's column, which reaches back from 442 to 342.
    writeLine(g, name ?? '', [178, y], 30, level ? 160 : 270);
    g.textAlign = 'right';
    writeLine(g, level ?? '', [442, y], 30, 100);
  }
};

const MERITS = ['⚔ 占领 金矿深山 5 级', '🏯 攻下 西关隘', '🛡 守住 东渡口 ×3'] as const;

function boards(kit: RoomKit): void {
  const framed = (wall: Place) => {
    panel(wall, [2.6, 2, 0.06], HALL.teakDark, HALL.teak);
    // Here side is a height: the bars lie on the upper and lower edge of a panel 2 high.
    for (const side of [-1, 1]) {
      wall.box([0, side, 0.05], [2.8, 0.09, 0.12], GOLD);
      for (const end of [-1, 1]) wall.sph([1.42 * end, side, 0.05], [0.14, 0.14, 0.14], GOLD);
    }
    wall.add(U.cone4, [0, 1.16, 0.05], [0.9, 0.24, 0.08], GOLD);
  };
  const [left, right] = [Math.PI / 2, -Math.PI / 2];
  kit.interactive(
    'roster',
    kit.fns(['legion_members']),
    [-5.9, 2.4, -0.8],
    (wall) => {
      framed(wall);
      // The title from T is part of the board's name, so the name changes along with that text.
      kit.board(wall, [0, 0, 0.085], [2.4, 1.8], `roster ${T('成员榜')}`, roster);
    },
    { r: [0, left, 0], text: '成员榜', plate: 1.5 },
  );
  kit.interactive(
    'merits',
    kit.fns(['legion_log']),
    [5.9, 2.4, -0.8],
    (wall) => {
      framed(wall);
      // Three merits fall at y = 110, 160 and 210. A fourth at 260 would come close to the closing
      // line at 290, and a fifth at 310 would run into it.
      const lines = [
        { text: T('战功榜'), size: 50, color: '#7a1e14', y: 44 },
        ...MERITS.map((line, i) => ({ text: T(line), size: 30, color: '#3a2a1a', y: 110 + 50 * i })),
        { text: T('军团等级  Lv. 4'), size: 34, color: '#7a1e14', y: 290 },
      ];
      kit.sign(wall, [0, 0, 0.085], [2.4, 1.8], { sheet: [480, 360], background: '#f2e2b8', lines });
    },
    { r: [0, right, 0], text: '战功榜', plate: 1.5 },
  );
}

function warTable(kit: RoomKit, look: TeamLook): void {
  kit.interactive(
    'war_table',
    kit.fns(['legion_log']),
    [0, 0, 1],
    (place) => {
      const sand = sandTable(place, [3.4, 0.9, 1.9], { rim: GOLD });
      for (const [x, z, w] of [
        [-1.25, -0.6, 0.5],
        [-0.75, -0.55, 0.4],
        [1.3, 0.45, 0.45],
      ] as const)
        hill(sand, x, z, w);
      // These two flank the gate below, which stands at 0.86, near their midpoint of 0.85. Moving
      // them means moving the gate.
      for (const x of [0.45, 1.25]) hill(sand, x, -0.55, 0.5, true);
      river(sand, [
        [-1.5, 0.3],
        [-1, 0.45],
        [-0.5, 0.3],
        [-0.05, 0.42],
        [0.1, 0.1],
        [-0.05, -0.3],
        [0.05, -0.8],
      ]);
      // The pass between the rocks, with its gate.
      sand.box([0.86, 0.09, -0.5], [0.6, 0.18, 0.09], HALL.stone);
      sand.box([0.86, 0.11, -0.5], [0.2, 0.26, 0.13], HALL.red);
      sand.add(U.cone4, [0.86, 0.29, -0.5], [0.34, 0.12, 0.24], GOLD);
      // Pin accepts a function in place of a colour; this one puts the team's flag on the pin.
      const own = (top: Place) => void top.add(plane(), [0, 0, 0], [0.2, 0.14, 1], flagPaint(look));
      for (const [x, z] of [
        [-1.35, 0.62],
        [-0.95, -0.1],
        [-0.55, 0.62],
        [0.3, 0.55],
      ] as const)
        pin(sand, x, z, own);
      for (const [x, z, colour] of [
        [0.55, -0.1, 0xc0302a],
        [0.95, 0.15, 0xc0302a],
        [1.4, -0.15, 0x2a5ab0],
      ] as const)
        pin(sand, x, z, colour);
      for (let i = 0; i < 4; i++)
        sand.add(U.cyl6, [-0.75 + 0.2 * i, 0.04, 0.05 + 0.12 * (i % 2)], [0.1, 0.08, 0.1], look.color);
      const lectern = place.at([2.5, 0, 0.3], [0, -0.5, 0]);
      lectern.cyl([0, 0.04, 0], [0.5, 0.08, 0.5], HALL.teakDark);
      lectern.cyl([0, 0.5, 0], [0.11, 0.9, 0.11], HALL.teak);
      lectern.sph([0, 0.5, 0], [0.19, 0.14, 0.19], GOLD);
      // The board is tilted with its front edge down, and the lip there is placed in the same
      // tilted frame, as is the book. The ink uses the lectern's own frame and so stays upright.
      const top = lectern.at([0, 1.02, 0], [0.45, 0, 0]);
      top.box([0, 0, 0], [0.72, 0.05, 0.5], HALL.teakDark);
      top.box([0, 0.04, 0.24], [0.72, 0.05, 0.03], GOLD);
      openBook(top.at([0, 0.03, -0.01], undefined, 1.25));
      ink(lectern.at([0.3, 1.18, -0.2]));
    },
    { text: '议事沙盘（团日记）', plate: 1.6 },
  );
}

export const legionHall: RoomBuilder = (kit) => {
  const { room } = kit;
  const { D, H } = SIZE;
  const look = teamOf(kit.spec);
  kit.shell({ ...SIZE, floor: HALL.teak, wall: 0xe8d8b8, wainscot: HALL.red, ceiling: HALL.red, col: HALL.red }, true);
  carpet(room);
  leader(kit, look);
  const wall = -D / 2 + 0.2;
  banner(room.at([0, 3.85, wall]), [2, 2.6], look);
  for (const side of [-1, 1]) {
    banner(room.at([3 * side, 3.2, wall]), [0.8, 2.6], look);
    armsDisplay(room.at([4.85 * side, 0, -D / 2 + 0.12]), look);
    for (const z of [-2.6, 1.9]) pillar(kit, 3.4 * side, z, H);
  }
  boards(kit);
  warTable(kit, look);
  for (const [i, [z, colour]] of (
    [
      [-1, 0xb02a1a],
      [3, 0xc8902a],
    ] as const
  ).entries())
    for (const side of [-1, 1])
      swingLantern(kit, [2.2 * side, H - 0.1, z], { colour, cord: 0.8, phase: 1.7 * i + (side > 0 ? 0.8 : 0) });
  return SIZE;
};
