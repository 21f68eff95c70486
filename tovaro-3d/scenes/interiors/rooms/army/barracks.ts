/** The barracks on a player's own plot: troops are hired, armed, formed, healed, and paid. */

import { armourStand, cuirass, helmet, sabre, shield, spearRack, trophy } from '../../../../art/furniture/arms.ts';
import { barrel, coil, jar, logs, sack, sacks } from '../../../../art/furniture/goods.ts';
import { platform, table } from '../../../../art/furniture/joinery.ts';
import { abacus, ink, openBook, purse } from '../../../../art/furniture/tabletop.ts';
import type { Paint } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { work } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { hanging, teamOf } from './legion.ts';
import { hill, pin, river, sandTable, town } from './sand-table.ts';
import { militaryHall, type Tier, tierOf } from './shell.ts';
import { asleep, engine, soldier, waiting } from './soldiers.ts';

/**
 * Furnishes the barracks as six stations in one military hall. The builder reads tier and team
 * from the spec, raises the hall, and packs what the stations share into a Look. Each station then
 * places one thing to click with its function, and some add figures or goods around it. Those
 * extras are set in a frame made again from the station's position, so position and turn have to
 * stay equal in both. Tier changes materials, team changes colours.
 */
const SIZE = { W: 12, D: 9, H: 4.8 };
/**
 * Armour at tier 1; the higher tiers get bronze.
 */
const IRON = polish(0x8a8a90);
const BRONZE = polish(0xb87a3a);
/**
 * Marks the other side on the sand table, whatever colour the player's team has.
 */
const ENEMY = 0xc8302a;
/**
 * Takes the place of teak on the bench and the sand table at tier 3.
 */
const LACQUER = 0x7a3a1a;

/**
 * Worked out once in the builder, so that the stations cannot disagree on tier or colours.
 */
interface Look {
  kit: RoomKit;
  tier: Tier;
  team: number;
  /** What armour and poles are made of. */
  armour: Paint;
  /**
   * Gold at tier 3, dark teak below it.
   */
  poles: Paint;
}

function recruiting({ kit, team }: Look): void {
  // Used for the table and again for the queue, so that the recruits stay in line with the table
  // when it is moved. The turn points the front of the table into the room.
  const [x, z, turn] = [-3.9, 0.4, Math.PI / 2 - 0.25];
  kit.interactive(
    'recruit_table',
    kit.fns(['troops_hire']),
    [x, 0, z],
    (place) => {
      table(place, [2, 0.72, 0.9]);
      place.box([0, 0.6, 0.455], [1.7, 0.3, 0.02], team);
      place.box([0, 0.47, 0.458], [1.7, 0.04, 0.02], HALL.gold);
      openBook(place.at([-0.1, 0.72, -0.05], [0, Math.PI, 0], 1.2));
      ink(place.at([-0.55, 0.72, -0.12]));
      for (const [px, pz] of [
        [0.5, -0.1],
        [0.74, 0.12],
        [0.76, -0.18],
      ] as const)
        purse(place.at([px, 0.72, pz], [0, 5 * px, 0]));
      // The step is 0.24 high, and the officer is lifted by the same 0.24 to stand on it.
      platform(place.at([0, 0, -0.8]), [1.5, 0.24, 0.8]);
      const officer = kit.npc(place.at([0, 0.24, 0]), [0, -0.1, -0.8], 0xc9a07a, '募兵官');
      work(kit, officer.body, 1.4, 0.1);
    },
    { r: [0, turn, 0], text: '招募桌（雇兵）', plate: 2.2 },
  );
  // In the table's own frame: the line leads away from its front, with a small stagger. The fourth
  // recruit, i = 3, is at x 0.22, z 3.16.
  const queue = [0, 1, 2, 3].map((i) => [0.1 + 0.12 * (i % 2), 0, 1 + 0.72 * i] as const);
  // Half a turn makes the recruits look back at the table.
  waiting(kit, kit.room.at([x, 0, z], [0, turn, 0]), { kind: 'infantry', level: 1, team }, queue, {
    turn: Math.PI,
    scale: 0.85,
  });
}

function arming({ kit, tier, team, armour }: Look): void {
  // The counterpart of the recruiting table: the opposite turn makes it face the room from the
  // right.
  const [x, z, turn] = [3.9, 0.6, -Math.PI / 2 + 0.25];
  kit.interactive(
    'gear_bench',
    kit.fns(['troops_gear']),
    [x, 0, z],
    (place) => {
      table(place, [2, 0.72, 0.9], tier === 3 ? LACQUER : HALL.teak);
      place.box([0, 0.725, 0], [1.84, 0.01, 0.74], 0x7a2a20);
      helmet(place.at([-0.62, 0.73, 0]), armour);
      cuirass(place.at([-0.08, 0.73, -0.04]), armour, team);
      shield(place.at([0.6, 0.93, -0.2], [-0.35, 0, 0]), 0.46, tier === 3 ? GOLD : 0x8a5a32);
      // Turned a quarter about x to lie flat on the table instead of standing upright.
      sabre(place.at([0.35, 0.75, 0.28], [-Math.PI / 2, 0, 1.45]), 0.75);
    },
    { r: [0, turn, 0], text: '装备台（配装备）', plate: 2.6 },
  );
  // The same frame as the bench, for two soldiers waiting before it.
  const ready = kit.room.at([x, 0, z], [0, turn, 0]);
  soldier(kit, ready.at([0.35, 0, 1.15], [0, 0.2, 0]), { kind: 'infantry', level: 2, team }, true);
  soldier(kit, ready.at([1.3, 0, 1.1], [0, -0.2, 0]), { kind: 'archer', level: 2, team }, true);
  const wall = kit.room.at([5.72, 0, 1.4], [0, -Math.PI / 2, 0]);
  spearRack(wall);
  armourStand(kit.room.at([5.3, 0, -0.6], [0, -1.2, 0]), armour, team);
}

function planning({ kit, tier, team, poles }: Look): void {
  kit.interactive(
    'sand_table',
    kit.fns(['troops_form']),
    [1.05, 0, -3.1],
    (place) => {
      const sand = sandTable(place, [2.6, 0.66, 1.6], { wood: tier === 3 ? LACQUER : HALL.teak });
      // Five hills from left to right, alternately at z -0.42 and -0.06, so they do not form a
      // straight row.
      for (let i = 0; i < 5; i++) hill(sand, -0.85 + 0.4 * i, -0.42 + 0.36 * (i % 2), 0.36, i === 3);
      river(sand, [
        [-1.15, 0.52],
        [-0.7, 0.42],
        [-0.2, 0.5],
        [0.25, 0.4],
        [0.7, 0.5],
        [1.15, 0.46],
      ]);
      town(sand, 0.85, -0.35);
      // The first three pins are the player's, the last three the enemy's. Even ones stand further
      // forward: i = 4 is an enemy at x 0.5, z -0.05. With z at most 0.25, they stay behind the
      // river, which begins at 0.4.
      for (const [i, x] of [-0.9, -0.6, -0.3, 0.2, 0.5, 0.8].entries())
        pin(sand, x, i % 2 ? -0.05 : 0.25, i < 3 ? team : ENEMY);
      for (const side of [-1, 1]) {
        // The middle is at half of the length of 3.1, which brings the foot to the floor. The
        // banner of 2.4 fits between the poles, 2.8 apart.
        place.cyl([1.4 * side, 1.55, -0.72], [0.07, 3.1, 0.07], poles);
        place.sph([1.4 * side, 3.14, -0.72], [0.13, 0.15, 0.13], GOLD);
        place.cyl([1.4 * side, 0.05, -0.72], [0.3, 0.1, 0.3], HALL.teakDark);
      }
      hanging(place.at([0, 2.4, -0.72]), [2.4, 1.3], team, poles);
      // At the corner where he hides nothing.
      kit.npc(place.at([1.68, 0, 0.5], [0, -0.6, 0]), [0, -0.15, 0], 0xe8c25a, '将军');
    },
    { text: '沙盘（建部队、编队）', plate: 2.2 },
  );
}

/** Lies on his side under a blanket and looks into the room. */
function wounded(kit: RoomKit, place: Place, team: number, fur: number): void {
  place.box([0, 0.04, 0], [1.8, 0.08, 0.75], 0xc8a868);
  // Nine strips centred on the mat, from x -0.76 to 0.76. Their undersides rest exactly on its top
  // at 0.08.
  for (let i = 0; i < 9; i++) place.box([(i - 4) * 0.19, 0.083, 0], [0.02, 0.006, 0.72], 0xa88848);
  place.box([-0.64, 0.13, 0], [0.34, 0.1, 0.6], HALL.cream);
  const body = asleep(kit, place.at([0, 0.08, 0]), fur, team);
  // The bandage is added to the body that `asleep` returns; the blanket below belongs to the mat.
  body.add(U.torus, [0, 0.46, 0], [0.53, 0.52, 1.1], HALL.white, [Math.PI / 2 + 0.12, 0.1, 0]);
  place.box([0.42, 0.1, 0], [0.9, 0.05, 0.74], team);
  place.cyl([0.8, 0.14, 0.3], [0.12, 0.14, 0.12], HALL.white, [Math.PI / 2, 0, 0]);
}

function healing({ kit, team }: Look): void {
  kit.interactive(
    'wounded_beds',
    kit.fns(['troops_heal']),
    [-2.8, 0, -3],
    (place) => {
      // Mats are 0.75 wide and 0.9 apart, which leaves a gap of 0.15. The list of furs needs one
      // colour for each bed.
      for (const [i, z] of [-0.6, 0.3, 1.2].entries())
        wounded(kit, place.at([0, 0, z]), team, [0xe8d0a8, 0xc9a07a, 0xf2e4d0][i]!);
      jar(place.at([1.15, 0, 0.5]), 0.34, 0.46, 0x6a4a2a, { lid: 0x3a2a1a });
      place.cyl([1.15, 0.1, -0.2], [0.44, 0.2, 0.44], 0x8a6a4a);
      // The water is a thin disc a hair above the tub's top at 0.2; level with it, the two faces
      // would flicker.
      place.cyl([1.15, 0.201, -0.2], [0.37, 0.01, 0.37], polish(0x6aa8c8));
    },
    { r: [0, 0.1, 0], text: '伤兵铺（治伤兵）', plate: 1.6 },
  );
}

function machines({ kit, tier, team }: Look): void {
  kit.interactive(
    'siege_corner',
    kit.fns(['troops_siege']),
    [-0.8, 0, -3.4],
    (place) => engine(place.at([0, 0, 0], [0, 0.5, 0], 0.5), 'catapult', tier, team),
    { text: '器械棚（器械）', plate: 2.4 },
  );
  // Repeats the position of the corner but not the half-size scale or the turn of the engine, so
  // the logs and rope have their full size.
  const beside = kit.room.at([-0.8, 0, -3.4]);
  logs(beside.at([0, 0, 1.12], [0, Math.PI / 2, 0]), 2, 1.1, 0.2, [HALL.teakLight, HALL.teak]);
  coil(beside.at([0.75, 0, 1.2]), 0.4);
}

function paying({ kit }: Look): void {
  kit.interactive(
    'upkeep_desk',
    kit.fns(['troops_upkeep']),
    [3.9, 0, -3.5],
    (place) => {
      table(place, [1.2, 0.62, 0.7]);
      abacus(place.at([-0.28, 0.62, 0.05]));
      // The middle purse stands back at z -0.16, the outer two forward at 0.12.
      for (let i = 0; i < 3; i++)
        purse(place.at([0.1 + 0.19 * i, 0.62, i % 2 ? -0.16 : 0.12], [0, 2 * i, 0]), 0xd8a840);
      sacks(place.at([-0.12, 0, -0.68]), 2, 0.56, [0xc8b07a, 0xd0ba86]);
      sack(place.at([-0.8, 0, -0.5], [0, 1, 0]), 0.54, 0xc8b07a);
      barrel(place.at([1.0, 0, -0.45]), 0.5, 0.7, HALL.teak);
      // A flattened ball centred just under the rim at 0.7: only its upper part shows, as a heap
      // that fills the barrel.
      place.sph([1.0, 0.69, -0.45], [0.4, 0.16, 0.4], 0xf4ece0);
    },
    { r: [0, -0.35, 0], text: '账桌（工钱粮食）', plate: 1.7 },
  );
}

export const barracks: RoomBuilder = (kit) => {
  // Tier and team must be known before the hall is raised, since the hall takes both.
  const tier = tierOf(kit.spec.level);
  const team = teamOf(kit.spec).color;
  militaryHall(kit, {
    ...SIZE,
    tier,
    team,
    banners: 3,
    wallLamps: [
      [-1.5, 1.9],
      [1.5, 1.9],
    ],
    lanterns: [-3, 0, 3],
  });
  for (const x of [-4.3, 4.4]) trophy(kit.room.at([x, 3.1, -SIZE.D / 2 + 0.24]), team);
  const look = { kit, tier, team, armour: tier === 1 ? IRON : BRONZE, poles: tier === 3 ? GOLD : HALL.teakDark };
  // Each station has one of the six functions that ROOM_FUNCTIONS lists for the barracks; a new
  // function needs a station of its own here.
  for (const station of [recruiting, arming, planning, healing, machines, paying]) station(look);
  return SIZE;
};
