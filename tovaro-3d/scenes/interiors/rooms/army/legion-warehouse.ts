/** The legion's warehouse: what its members put together, behind lockers and in open bins. */

import { barrel, bolt, logs, sacks } from '../../../../art/furniture/goods.ts';
import { counter } from '../../../../art/furniture/joinery.ts';
import { lockers } from '../../../../art/furniture/lockers.ts';
import { crate } from '../../../../art/furniture/ornaments.ts';
import { abacus, ink, openBook } from '../../../../art/furniture/tabletop.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import type { TeamLook } from '../../../../art/war/flags/team-flag.ts';
import { solid } from '../../../../core/shapes.ts';
import { motes, swingLantern, work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { banner, plate, teamOf } from './legion.ts';

/**
 * Fills a storehouse of 11 by 8 with lockers, open bins, a clerk's counter and loose stock. The
 * shell is built first; the look from teamOf then marks lockers, bins and the banner. The bins are
 * driven by two tables: BINS says which goods stand where, and GOODS holds the function that draws
 * each kind from an origin on the rim. Lockers and counter are interactive and ask for the same
 * function name, while the rest is plain furniture.
 */
const SIZE = { W: 11, D: 8, H: 5 };
const GRAIN = 0xe0c060;
const ORE_GOLD = polish(0xd8b048);

/**
 * Height of a bin's sides. The walls, the lids and the origin of the goods all follow it.
 */
const RIM = 0.6;

/** What lies in a bin; the origin is on its rim. */
const GOODS: Readonly<Record<string, (place: Place, low: boolean) => void>> = {
  ore(place, low) {
    for (let i = 0; i < (low ? 4 : 9); i++) {
      // The first lump is larger and sits raised in the middle. The others wind round it, from a
      // radius of 0.148 for the second to 0.274 for the ninth.
      const [a, r] = [2.4 * i, i ? 0.13 + 0.018 * i : 0];
      const s = i ? 0.24 : 0.3;
      const at = [r * Math.cos(a) * 1.1, i ? 0 : 0.1, r * Math.sin(a)] as const;
      // Lumps 0, 3 and 6 are gold, so even the short heap of four shows two.
      place.add(solid(), at, [s, s, s], i % 3 ? 0x7a766e : ORE_GOLD, [i, a, 0]);
    }
  },
  logs(place) {
    for (let i = 0; i < 5; i++) {
      // Three logs lie at x = -0.2, 0 and 0.2; the last two rest in the gaps above them, at -0.1
      // and 0.1.
      const [x, y] = i < 3 ? [0.2 * (i - 1), 0.02] : [0.2 * (i - 3.5), 0.19];
      place.cyl([x, y, 0.02], [0.19, 0.78, 0.19], i % 2 ? HALL.teakLight : 0xa07448, [Math.PI / 2, 0, 0]);
      // A log ends at z = 0.41, and this thin pale disc starts there to show the cut face.
      place.cyl([x, y, 0.415], [0.15, 0.01, 0.15], 0xd9b07a, [Math.PI / 2, 0, 0]);
    }
  },
  grain(place) {
    place.box([0, -0.04, 0], [0.7, 0.05, 0.6], GRAIN);
    for (const [x, z, w] of [
      [-0.14, 0.04, 0.46],
      [0.16, -0.08, 0.4],
      [0.1, 0.14, 0.32],
    ] as const)
      place.cone([x, 0.05, z], [w, 0.2, w], 0xe8c868);
  },
  crystals(place) {
    for (const [x, z, h, lean] of [
      [-0.18, 0, 0.42, 0.2],
      [0.02, 0.08, 0.56, 0],
      [0.2, -0.04, 0.4, -0.25],
      [0.04, -0.16, 0.34, 0.1],
    ] as const) {
      const point = place.at([x, -0.1, z], [0.1, x, lean]);
      // The shaft takes the lower two thirds and the tip the rest. With h = 0.42 the shaft ends at
      // 0.28 and the tip reaches about 0.42.
      point.add(U.cyl6, [0, h / 3, 0], [0.15, (2 * h) / 3, 0.15], glow(0x8ad0f0, 0.5));
      point.add(U.cone4, [0, 0.83 * h, 0], [0.14, h / 3, 0.14], glow(0xb8e4f8, 0.6));
    }
  },
  cloth(place) {
    for (const [i, colour] of [0xc0392b, 0x2e86c1, 0xe8dcc0].entries())
      bolt(place.at([0.22 * (i - 1), -0.06 + (i === 1 ? 0.12 : 0), 0], [0, 0.08 * (i - 1), 0]), colour, 0.62, 0.22);
  },
};

/** Goods of a bin and where it stands. */
const BINS = [
  ['ore', -3.3, -2.5],
  ['ore', 2.45, -2.5],
  ['logs', -2.45, -2.5],
  ['logs', 3.3, -2.5],
  ['grain', -3.3, -1.65],
  ['crystals', -1.6, -2.5],
  ['cloth', 1.6, -2.5],
] as const;

function bin(place: Place, look: TeamLook): void {
  // The core is solid up to 0.48, which is 0.12 below the rim. Goods therefore need no more than a
  // shallow heap to make the bin look filled.
  place.box([0, RIM / 2 - 0.06, 0], [0.78, RIM - 0.12, 0.68], HALL.teak);
  for (const side of [-1, 1]) {
    place.box([0, RIM / 2, 0.33 * side], [0.8, RIM, 0.05], HALL.teak);
    place.box([0.38 * side, RIM / 2, 0], [0.05, RIM, 0.7], HALL.teak);
    place.box([0, RIM, 0.33 * side], [0.84, 0.06, 0.08], HALL.teakDark);
    place.box([0.39 * side, RIM, 0], [0.08, 0.06, 0.7], HALL.teakDark);
  }
  place.box([0, 0.12, 0.345], [0.82, 0.08, 0.05], HALL.teakDark);
  plate(place.at([0, 0.36, 0.365]), 0.2, look);
}

function bins(kit: RoomKit, look: TeamLook): void {
  // Names in BINS must have an entry in GOODS. That table is keyed by plain string and the lookup
  // is asserted, so the compiler won't report a missing one.
  for (const [goods, x, z] of BINS) {
    const place = kit.room.at([x, 0, z]);
    bin(place, look);
    // Full ones are shut, with a sealed crate on top.
    if (!kit.low && Math.abs(x) === 3.3 && z === -2.5) {
      place.box([0, RIM + 0.02, 0], [0.8, 0.05, 0.7], HALL.teakLight);
      // The bin's x doubles as the turn in radians, so the two crates are skewed in opposite
      // directions.
      crate(place.at([0, RIM + 0.04, 0], [0, x, 0], 0.98));
      place.sph([0, RIM + 0.64, 0], [0.12, 0.04, 0.12], HALL.red);
    } else GOODS[goods]!(place.at([0, RIM, 0]), kit.low);
  }
  sacks(kit.room.at([0, 0, -2.55]), 3, 0.56, [0xc8b07a, 0xd8c890]);
}

/** For heavy goods; it runs under the roof. */
function crane(room: Place): void {
  const { W, H } = SIZE;
  // The beam is 0.4 shorter than the room and stops 0.2 from each side wall. The hoist hangs from
  // it, with its ring at a height of about 3.1.
  room.box([0, H - 0.34, -0.4], [W - 0.4, 0.14, 0.12], 0x4a4a4e);
  const hoist = room.at([-1.9, H - 0.4, -0.4]);
  hoist.box([0, -0.06, 0], [0.34, 0.2, 0.26], polish(0x6a6e76));
  hoist.cyl([0, -0.75, 0], [0.025, 1.3, 0.025], 0xc8a868);
  hoist.add(U.torus, [0, -1.47, 0], [0.16, 0.2, 0.8], GOLD);
}

export const legionWarehouse: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  const look = teamOf(kit.spec);
  const dark = HALL.stoneDark;
  kit.shell({
    ...SIZE,
    floor: 0x8a847a,
    wall: HALL.stone,
    wainscot: dark,
    ceiling: HALL.teakDark,
    trim: dark,
    col: dark,
  });
  kit.interactive(
    'legion_lockers',
    kit.fns(['legion_storage']),
    [0, 0, -D / 2 + 0.45],
    (place) => {
      lockers(place, {
        columns: 8,
        rows: 4,
        pitch: 0.9,
        badge: (door, column, row) => {
          // With columns and rows counted from zero, this puts a plate on six of the 32 doors,
          // scattered along diagonals.
          if ((column + row) % 5 === 0) plate(door.at([0, 0.1, 0.012]), 0.34, look);
        },
      });
    },
    { text: '团仓库（存取物资）', plate: 3.9 },
  );
  bins(kit, look);

  kit.interactive(
    'quartermaster',
    kit.fns(['legion_storage']),
    [2.8, 0, -0.6],
    (place) => {
      counter(place, [1.4, 0.9, 0.7], { top: HALL.teakDark });
      // The half turn makes the book face the clerk, who stands behind the counter at z = -0.65.
      openBook(place.at([0, 0.95, -0.05], [0, Math.PI, 0]));
      abacus(place.at([0.44, 0.95, 0.05], [0, -0.2, 0]), 0.36);
      ink(place.at([-0.45, 0.95, -0.08]));
      const clerk = kit.npc(place, [0, 0, -0.65], 0xc9a07a);
      work(kit, clerk.body, 1.2, 0.1);
    },
    { r: [0, -0.4, 0], text: '管库的', plate: 2.5 },
  );

  for (let i = 0; i < 6; i++)
    crate(room.at([-4.2 + 0.8 * (i % 3), 0.7 * Math.floor(i / 3), 1.4], [0, 0.2 * i, 0], 1.15));
  for (const [i, x] of [3.6, 4.3, 5].entries()) barrel(room.at([x, 0, 1.6 - 0.1 * (i % 2)]), 0.55, 0.8, HALL.teak);
  logs(room.at([4.85, 0, -1.6]), 2, 1.5, 0.26, [HALL.teakLight, 0x8a5a32]);
  banner(room.at([-W / 2 + 0.14, 2.6, 1], [0, Math.PI / 2, 0]), [0.7, 1.8], look);
  kit.cover(crane);
  motes(kit, [0, 2.4, 0], [W - 2, 3, D - 2], 20);
  // The position also serves as the phase, so the two lanterns get different ones.
  for (const x of [-3.2, 2.2]) swingLantern(kit, [x, H - 0.1, 1], { cord: 0.6, phase: x });
  return SIZE;
};
