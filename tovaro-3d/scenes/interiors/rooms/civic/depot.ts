/** The central depot: goods on tall shelves, a scale for what comes in, and a cart for what goes out. */

import { barrel, books, jar, sack, sacks } from '../../../../art/furniture/goods.ts';
import { counter, panel } from '../../../../art/furniture/joinery.ts';
import { crate } from '../../../../art/furniture/ornaments.ts';
import { abacus, ink, openBook } from '../../../../art/furniture/tabletop.ts';
import { IRON } from '../../../../art/furniture/tools.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { archTop } from '../../../../art/kit/shapes.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { T } from '../../../../services/text/text.ts';
import { hold, motes, sway, swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { afterDark } from '../../kit/sky.ts';
import { ox } from './ox.ts';

/**
 * The shell, the back door and the hoist all measure from this, and the builder returns it as the
 * size of the room.
 */
const SIZE = { W: 14, D: 10, H: 6.5 };
const SACKCLOTH = [0xc8b07a, 0xd8c890] as const;
/**
 * Heights of the shelf boards, 1.05 apart. The lower three take mixed goods and the fourth only
 * sacks, so a change in their number also touches the loops in shelfUnit.
 */
const BOARDS = [0.3, 1.35, 2.4, 3.45] as const;
const MARKS = [0xb8402a, 0x2f6a8a, 0x4a7a3a, 0xd8a030] as const;

/** One of very many: a lid, two slats, and the mark of its owner. */
function shelfCrate(place: Place, i: number): void {
  // Hashed from the index and not drawn at random, so a crate keeps its shade whenever the room is
  // built.
  const wood = shaded(HALL.teakLight, 0.96 + 0.24 * tileHash(i, 3));
  place.add(U.box, [0, 0.275, 0], [0.55, 0.55, 0.7], wood);
  // The slats are 0.03 larger than the body both ways, so they stand out by 0.015 and share no
  // face with it. The mark sits between them, with its front just clear of the wood.
  for (const y of [0.07, 0.49]) place.add(U.box, [0, y, 0], [0.58, 0.08, 0.73], shaded(wood, 0.72));
  place.add(U.box, [0, 0.28, 0.353], [0.2, 0.16, 0.012], MARKS[i % 4]!);
}

/**
 * The seed decides what lies on the shelves: the same one gives the same goods, so units that
 * stand near each other need different seeds.
 */
function shelfUnit(place: Place, seed: number): void {
  for (const x of [-2.2, -0.75, 0.75, 2.2])
    for (const z of [-0.44, 0.44]) place.cyl([x, 2, z], [0.12, 4, 0.12], HALL.teakDark);
  for (const y of BOARDS) {
    place.box([0, y, 0], [4.6, 0.08, 1], HALL.teak);
    place.box([0, y - 0.02, 0.5], [4.6, 0.12, 0.04], HALL.teakDark);
  }
  for (let board = 0; board < 3; board++)
    for (let i = 0; i < 6; i++) {
      // One draw settles the whole place: below 0.1 it stays empty, below 0.2 it holds a jar,
      // below 0.3 a sack, and otherwise a crate. Above 0.88 a small box goes on top as well. That
      // can only be a crate's place, and the box is set for it: centred at 0.62 and 0.14 high, its
      // underside meets the lid at 0.55.
      const lot = tileHash(i, board, seed);
      const spot = place.at([-1.85 + 0.74 * i, BOARDS[board]! + 0.04, 0], [0, i % 2 ? 0.1 : 0, 0]);
      // Must come before the goods, or the empty places would be filled by the branch for jars.
      if (lot < 0.1) continue;
      if (lot < 0.2) jar(spot, 0.46, 0.6, [0x6a4028, 0x3a5a6a][i % 2]!, { lid: HALL.teakDark });
      else if (lot < 0.3) sack(spot, 0.56, SACKCLOTH[i % 2]);
      else shelfCrate(spot, i + 7 * board + seed);
      if (lot > 0.88) spot.add(U.box, [0, 0.62, 0], [0.4, 0.14, 0.5], MARKS[(i + board) % 4]!, [0, 0.2, 0]);
    }
  for (let i = 0; i < 5; i++) sack(place.at([-1.8 + 0.9 * i, BOARDS[3] + 0.04, 0], [0, i, 0]), 0.68, SACKCLOTH[i % 2]);
}

/** Beyond it the road leads out to the fields. */
function backDoor(kit: RoomKit): void {
  // The view is a stack of thin layers on the wall, each centred a little further forward: sky at
  // 0.03, hills at 0.065, fields at 0.07 and road at 0.078. That order decides what covers what,
  // and equal depths would flicker.
  const wall = kit.room.at([0, 0, -SIZE.D / 2 + 0.1]);
  // The colour passes through afterDark, so the view outside follows the night like the glow
  // further down, which fades to nothing as kit.night reaches 1.
  const light = (colour: number, power: number) => glow(afterDark(colour, kit.night), power);
  wall.box([0, 1.8, 0.03], [3, 3.6, 0.06], light(0xffe8b8, 0.5));
  for (const [x, w, h, colour] of [
    [-0.8, 1.4, 1, 0xd8c890],
    [0.75, 1.5, 1.3, 0xc8c488],
  ] as const)
    wall.add(archTop(), [x, 1.5, 0.065], [w, h, 0.01], light(colour, 0.4));
  wall.box([0, 0.77, 0.07], [3, 1.54, 0.01], light(0xb8c070, 0.35));
  // Eight strips make a road running into the distance: the width falls from 1.5 to 0.24 while
  // each strip moves 0.05 to the right. They are 0.2 high but only 0.19 apart, so no gap shows
  // between them.
  for (let i = 0; i < 8; i++)
    wall.box([0.05 * i, 0.1 + 0.19 * i, 0.078], [1.5 - 0.18 * i, 0.2, 0.01], light(0xf0dcae, 0.4));
  for (const side of [-1, 1]) {
    wall.box([1.58 * side, 1.8, 0.12], [0.2, 3.6, 0.24], HALL.teakDark);
    // The first step places and turns the hinge, the second moves out by about half the leaf's
    // width. In this order the leaf turns about its edge; with a single step it would turn about
    // its middle.
    const leaf = wall.at([1.66 * side, 0, 0.2], [0, 0.5 * side, 0]).at([0.34 * side, 0, 0]);
    leaf.box([0, 1.75, 0], [0.7, 3.4, 0.07], HALL.teak);
    for (const y of [0.5, 1.75, 3]) leaf.box([0, y, 0.04], [0.7, 0.12, 0.03], IRON);
  }
  wall.box([0, 3.7, 0.14], [3.6, 0.24, 0.3], HALL.teakDark);
  kit.glow([0, 1.6, -SIZE.D / 2 + 0.7], 0.9 * (1 - kit.night), 2.2);
  // The town's wheel of trade over the door.
  const wheel = wall.at([0, 4.85, 0.08]);
  wheel.add(U.torus, [0, 0, 0], [1.5, 1.5, 1], GOLD);
  wheel.add(U.torus, [0, 0, 0], [0.6, 0.6, 1], GOLD);
  // Each bar runs through the hub from rim to rim, so four of them at 45 degrees make eight
  // spokes.
  for (let i = 0; i < 4; i++) wheel.box([0, 0, 0], [0.07, 1.46, 0.05], HALL.gold, [0, 0, (i * Math.PI) / 4]);
  wheel.cyl([0, 0, 0.03], [0.26, 0.1, 0.26], GOLD, [Math.PI / 2, 0, 0]);
}

function ledger(kit: RoomKit, place: Place): void {
  counter(place, [2.6, 1, 0.8], { body: HALL.red, front: HALL.redDeep, lozenges: 4 });
  // Each book is 0.05 narrower than the one below and turned 0.15 further. The cream block is
  // lower than the cover but reaches 0.015 further forward, so the pages show at the front.
  for (const [i, colour] of [0x8a2a1a, 0x2a4a7a, 0x4a6a2a].entries()) {
    place.box([-0.85, 1.09 + 0.08 * i, 0], [0.42 - 0.05 * i, 0.075, 0.32], colour, [0, 0.15 * i, 0]);
    place.box([-0.85, 1.09 + 0.08 * i, 0.01], [0.4 - 0.05 * i, 0.05, 0.33], HALL.cream, [0, 0.15 * i, 0]);
  }
  openBook(place.at([0, 1.05, 0.06], [0, Math.PI, 0]));
  ink(place.at([0.38, 1.05, -0.14]));
  abacus(place.at([0.78, 1.05, 0.04]), 0.5);
  // Behind them stand the books of other years, under the sign.
  for (const side of [-1, 1]) place.cyl([1.15 * side, 1.24, -1.15], [0.1, 2.48, 0.1], HALL.teakDark);
  for (const y of [0.5, 1.15]) place.box([0, y, -1.15], [2.3, 0.05, 0.36], HALL.teak);
  for (const [i, x] of [-0.72, 0.72].entries())
    books(
      place.at([x, 1.175, -1.15]),
      [0x8a2a1a, 0x2a4a7a, 0x4a6a2a, 0x8a5a2a, 0x5a2a4a, 0x2a4a7a],
      0.68,
      0.34 + 0.03 * i,
    );
  panel(place.at([0, 2.3, -1.15]), [1.7, 0.54, 0.06], HALL.teakDark, GOLD);
  place.box([0, 2.3, -1.15], [2.4, 0.08, 0.06], HALL.teakDark);
  // The sheet has nearly the same proportions as the sign, 300 to 81 against 1.56 to 0.42, which
  // keeps the letters from being stretched. Change both together.
  kit.sign(place, [0, 2.3, -1.075], [1.56, 0.42], {
    sheet: [300, 81],
    background: '#5a1a10',
    lines: [{ text: T('账房'), size: 52, color: '#f2d27a', y: 43 }],
  });
  // Stands in the gap between the back of the counter at -0.4 and the front of the bookshelf at
  // -0.97.
  const keeper = kit.npc(place, [0, 0, -0.68], 0xc9a07a, '仓管');
  work(kit, keeper.body, 1.4, 0.1);
}

function intakeScale(kit: RoomKit, place: Place): void {
  const brass = polish(HALL.brass);
  place.cyl([0, 0.04, 0], [0.6, 0.08, 0.6], HALL.teakDark);
  place.cyl([0, 1.05, 0], [0.1, 2.1, 0.1], HALL.teakDark);
  place.sph([0, 2.14, 0], [0.16, 0.16, 0.16], GOLD);
  // Pans, cords, sack and weights are all built inside the moving part, so they tilt with the beam
  // about its pivot at 1.95. Anything added to the load outside it would stay still while the beam
  // sways.
  const beam = place.moving(
    [0, 1.95, 0.08],
    (part) => {
      part.box([0, 0, 0], [1.6, 0.06, 0.05], brass);
      part.cyl([0, 0, 0], [0.16, 0.1, 0.16], GOLD, [Math.PI / 2, 0, 0]);
      for (const side of [-1, 1]) {
        const pan = part.at([0.72 * side, 0, 0]);
        // Three cords, a third of a turn apart. Each is centred 0.13 from the middle and tilted by
        // 0.32, so that its top meets the beam at the centre and its foot lands about 0.26 out,
        // inside the pan's radius of 0.28.
        for (let i = 0; i < 3; i++) {
          const a = 2.094 * i;
          pan.cyl([0.13 * Math.cos(a), -0.39, 0.13 * Math.sin(a)], [0.012, 0.82, 0.012], brass, [
            -0.32 * Math.sin(a),
            0,
            0.32 * Math.cos(a),
          ]);
        }
        pan.cyl([0, -0.79, 0], [0.56, 0.04, 0.56], brass);
      }
      sack(part.at([-0.72, -0.77, 0]), 0.44, SACKCLOTH[1]);
      for (const [x, h] of [
        [-0.1, 0.22],
        [0.1, 0.16],
      ] as const) {
        // The pan's upper face is at -0.77. Adding half the height stands both weights on it,
        // whatever their size.
        part.cyl([0.72 + x, -0.77 + h / 2, 0], [0.17, h, 0.17], IRON);
        part.sph([0.72 + x, -0.75 + h, 0], [0.08, 0.07, 0.08], IRON);
      }
    },
    undefined,
    true,
  );
  sway(kit, beam, { amp: 0.035, speed: 0.9, axis: 'z' });
  sacks(place.at([-0.4, 0, 0.7]), 2, 0.58, SACKCLOTH);
  sack(place.at([-0.2, 0, 1.2], [0, 2, 0]), 0.52, SACKCLOTH[1]);
  crate(place.at([0.75, 0, 0.75], [0, 0.3, 0], 0.92));
  const receiver = kit.npc(place.at([1.25, 0, -0.35], [0, -0.5, 0]), [0, -0.25, 0], 0xd9b38c, '收货员');
  hold(receiver, [0, 0.2, 0.36], (part) => {
    const list = part.at([0, 0, 0], [-0.5, 0, 0]);
    list.box([0, 0, 0], [0.3, 0.36, 0.02], HALL.teak);
    list.box([0, 0, -0.014], [0.26, 0.3, 0.01], HALL.white);
  });
}

function cart(place: Place): void {
  // Planks 0.25 wide at steps of 0.262 leave a narrow gap between them, and the two shades
  // alternate so that each can be told apart.
  for (let i = 0; i < 5; i++)
    place.box([(i - 2) * 0.262, 0.6, 0], [0.25, 0.09, 2], shaded(HALL.teakLight, 0.94 + 0.1 * (i % 2)));
  for (const side of [-1, 1]) {
    for (const y of [0.74, 0.92]) place.box([0.66 * side, y, 0], [0.05, 0.12, 2], HALL.teak);
    for (const z of [-0.9, 0, 0.9]) place.box([0.66 * side, 0.82, z], [0.08, 0.44, 0.08], HALL.teakDark);
    // Turned a quarter about the vertical, so the wheel can be built flat in its own x and y and
    // still face sideways.
    const wheel = place.at([0.8 * side, 0.46, 0.1], [0, Math.PI / 2, 0]);
    wheel.add(U.torus, [0, 0, 0], [0.9, 0.9, 1], HALL.teakDark);
    for (let i = 0; i < 4; i++) wheel.box([0, 0, 0], [0.05, 0.86, 0.05], HALL.teak, [0, 0, (i * Math.PI) / 4]);
    wheel.cyl([0, 0, 0], [0.2, 0.16, 0.2], GOLD, [Math.PI / 2, 0, 0]);
    // The shafts run from about 0.93, just inside the front of the cart, to about 2.97. The ox is
    // set at 2.5 in caravanDock and so stands between them.
    place.cyl([0.44 * side, 0.82, 1.95], [0.07, 2.1, 0.07], HALL.teak, [Math.PI / 2 - 0.24, 0, 0]);
  }
  place.cyl([0, 0.46, 0.1], [0.08, 1.6, 0.08], HALL.teakDark, [0, 0, Math.PI / 2]);
  place.box([0, 0.82, -0.98], [1.3, 0.34, 0.06], HALL.teak);
  // Two layers of two: i = 0 and 1 rest on the bed at 0.65, and i = 2 and 3 stand 0.5 higher.
  for (let i = 0; i < 4; i++)
    crate(place.at([(i % 2 ? 1 : -1) * 0.3, 0.65 + 0.5 * Math.floor(i / 2), -0.55], [0, 0.06 * (i - 1), 0], 0.84));
  sack(place.at([0.24, 0.65, 0.3], [0, 1, 0]), 0.56, SACKCLOTH[1]);
  sack(place.at([-0.3, 0.65, 0.4], [0, 2, 0]), 0.5, SACKCLOTH[0]);
}

function departures(kit: RoomKit, place: Place): void {
  place.cyl([0, 1.1, -0.05], [0.09, 2.2, 0.09], HALL.teakDark);
  place.cyl([0, 0.04, -0.05], [0.4, 0.08, 0.4], HALL.teakDark);
  panel(place.at([0, 1.95, 0]), [1.24, 0.9, 0.06], HALL.teakDark, HALL.teak);
  kit.sign(place, [0, 1.95, 0.07], [1.1, 0.76], {
    sheet: [280, 193],
    background: '#2a3a2e',
    lines: [
      { text: T('今日发车'), size: 42, color: '#f2d27a', y: 42 },
      { text: T('→ 北关 · 牛车 ×2'), size: 28, color: '#e8e0d0', y: 102 },
      { text: T('→ 港口 · 象队 ×1'), size: 28, color: '#e8e0d0', y: 150 },
    ],
  });
}

function caravanDock(kit: RoomKit, place: Place): void {
  cart(place);
  ox(kit, place.at([0, 0, 2.5]));
  const carter = kit.npc(place.at([1.15, 0, 1.3], [0, -0.5, 0]), [0, -0.25, 0], 0xc9a07a, '车夫');
  hold(carter, [0, 0.2, 0.36], (part) => void part.box([0, 0, 0], [0.26, 0.34, 0.012], HALL.white, [-0.6, 0, 0]));
  departures(kit, place.at([-1.3, 0, 0.75], [0, 0.35, 0]));
}

function porter(kit: RoomKit, x: number, z: number, turn: number, colour: number): void {
  const man = kit.npc(kit.room.at([x, 0, z], [0, turn, 0]), [0, -0.25, 0], colour);
  hold(man, [0, 0.02, 0.4], (part) => sack(part, 0.4, SACKCLOTH[1]));
}

/** What is too heavy to carry comes down from above. */
function hoist(kit: RoomKit, room: Place): void {
  // The origin is the beam at the top and the load hangs below it at negative heights, so the sway
  // swings it from there like a pendulum. The crate's underside is 3.57 below the origin, or 2.43
  // above the floor; a longer rope would bring it down onto the cart.
  const load = room.moving(
    [0, SIZE.H - 0.5, -3.5],
    (part) => {
      part.cyl([0, 0, 0], [0.3, 0.14, 0.3], HALL.gold, [0, 0, Math.PI / 2]);
      part.cyl([0, -1.35, 0], [0.03, 2.6, 0.03], HALL.cloth);
      part.add(U.torus, [0, -2.68, 0], [0.12, 0.16, 1.6], 0x4a4a4e);
      for (const side of [-1, 1]) part.cyl([0.14 * side, -2.9, 0], [0.02, 0.5, 0.02], HALL.cloth, [0, 0, 0.6 * side]);
      part.box([0, -3.32, 0], [0.6, 0.5, 0.56], HALL.teakLight);
      for (const y of [-3.52, -3.12]) part.box([0, y, 0], [0.64, 0.07, 0.6], HALL.teakDark);
    },
    undefined,
    true,
  );
  sway(kit, load, { amp: 0.025, speed: 1.1, axis: 'z' });
}

export const depot: RoomBuilder = (kit) => {
  const { room } = kit;
  const { H, D } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0x9a8a6a,
    wall: 0xe0d0b0,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.red,
  });
  kit.cover((room) => {
    for (let i = 0; i < 6; i++) room.box([-5.8 + 2.32 * i, H - 0.34, 0], [0.28, 0.34, D], shaded(HALL.teakDark, 1.2));
  });
  // The calls to interactive fix the order of the props, which the catalogue test checks: both
  // shelves, then ledger, scale and caravan dock. Scenery may go anywhere between them.
  for (const [id, x] of [
    ['shelves_l', -4],
    ['shelves_r', 4],
  ] as const)
    kit.interactive(
      id,
      kit.fns(['depot_take']),
      [x, 0, -2.6],
      (place) => {
        // Two rows with an aisle of 1 between them. The sum gives the four units the seeds 0, 2, 8
        // and 10, so no two share one.
        for (const z of [-1, 1]) shelfUnit(place.at([0, 0, z]), x + z + 5);
      },
      { text: '货架（取货）', plate: 4.3 },
    );
  for (let i = 0; i < 4; i++) barrel(room.at([-6 + 0.7 * i, 0, -0.35]), 0.55, 0.8);
  kit.interactive('ledger', kit.fns(['depot_store', 'depot_take']), [3.9, 0, 1.7], (place) => ledger(kit, place), {
    r: [0, -0.35, 0],
    text: '账房（存取货）',
    plate: 2.9,
  });
  const porters = [
    [-1.25, -0.5, 0.3, 0xf2a3b8],
    [-5.5, 1.2, 1, 0xe8c25a],
    [5.9, -0.2, -0.8, 0x7fb2e5],
  ] as const;
  // The low tier keeps only the first porter, so the one that matters most to the room belongs at
  // the head of the list.
  for (const [x, z, turn, colour] of kit.low ? porters.slice(0, 1) : porters) porter(kit, x, z, turn, colour);
  backDoor(kit);
  kit.interactive('intake_scale', kit.fns(['depot_store']), [-3.4, 0, 1.6], (place) => intakeScale(kit, place), {
    r: [0, 0.35, 0],
    text: '收货秤（存货）',
    plate: 2.4,
  });
  kit.interactive('caravan_dock', kit.fns(['caravan_send']), [0, 0, -3.3], (place) => caravanDock(kit, place), {
    text: '运输队装车（发运输队）',
    plate: 2.4,
  });
  kit.cover((room) => hoist(kit, room));
  sacks(room.at([6.2, 0, 3.3], [0, -0.5, 0]), 2, 0.6, SACKCLOTH);
  // Different phases keep the two lanterns from swinging in step.
  for (const side of [-1, 1]) swingLantern(kit, [3 * side, H - 0.5, 1.2], { cord: 0.7, phase: side > 0 ? 1.2 : 0 });
  motes(kit, [0, 2.5, -2], [11, 3, 4], 18);
  return SIZE;
};
