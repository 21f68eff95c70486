/** The fish market: two stalls of fish on ice, a tank with live ones, the prices of the day and the sea freight. */

import type { Object3D } from 'three';
import { barrel, coil } from '../../../../art/furniture/goods.ts';
import { panel } from '../../../../art/furniture/joinery.ts';
import { crate } from '../../../../art/furniture/ornaments.ts';
import { crab, fish, fishBasket, lyingFish } from '../../../../art/furniture/seafood.ts';
import { glass, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { T } from '../../../../services/text/text.ts';
import { many, swingLantern, water } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { FISH } from './fish.ts';

/**
 * Builds one room at fixed positions and returns its measures. The builder raises the shell first,
 * then makes each stall and the tank an interactive place, and lays the moving things over them
 * afterwards. Still goods are drawn in the stall's own coordinates, while the beating fish, crabs,
 * dried fish and tank fish are set in room coordinates from the time t. The two sides are tied
 * together by STALLS, STALL_Z, SLOPE, onIce and a few repeated numbers, so moving a piece often
 * means changing both.
 */
const SIZE = { W: 12, D: 8, H: 4.6 };
/**
 * Just in front of the back wall: -4 + 0.14 = -3.86. Both notice boards hang at this depth.
 */
const WALL = -SIZE.D / 2 + 0.14;
const BLUE = 0x2a6a8a;
/**
 * The phase does three jobs: it shifts the colours, so the first fish takes FISH[0] on one stall
 * and FISH[3] on the other; it puts their movements out of step; and, being zero or not, it picks
 * the colour of the small round things at the front of the ice. Changing it for one purpose
 * changes the others.
 */
const STALLS = [
  { x: -2.9, phase: 0, seller: 0xc89a70, text: '鱼摊（买卖鱼）' },
  { x: 2.9, phase: 3, seller: 0xd8b090, text: '海货摊（买卖）' },
] as const;
const STALL_Z = -1.2;
/** The ice slopes towards the visitor. */
const SLOPE = 0.25;
/**
 * The remainder keeps the index inside the six colours: fish 8 with phase 3 gives 11 % 6 = 5, the
 * last one. The non-null mark therefore holds as long as i is a whole number from zero up.
 */
const colourAt = (i: number) => FISH[i % FISH.length]!;

/** Where the i-th fish of a stall lies on its ice. */
const onIce = (i: number) => [-1.2 + 0.6 * (i % 5), i < 5 ? -0.25 : 0.2] as const;
/**
 * These two of the nine are left out of the still fish and drawn by liveliness, which names the
 * same 2 and 6 in its own list. Change both together, or one fish lies on top of another or a
 * place stays bare.
 */
const alive = (i: number) => i === 2 || i === 6;

/**
 * The origin is on the floor at the middle of the stall, with the visitor towards +z and the
 * seller behind at z = -1. Whatever lies on the ice is added to the tilted ice place, so its
 * height is measured from the slope and not from the floor.
 */
function stall(kit: RoomKit, place: Place, { phase, seller }: (typeof STALLS)[number]): void {
  place.box([0, 0.45, 0], [3.2, 0.9, 1.2], 0x4a6a7a);
  place.box([0, 0.06, 0.01], [3.26, 0.12, 1.24], 0x2a4250);
  for (let i = 0; i < 5; i++) place.box([(i - 2) * 0.63, 0.49, 0.605], [0.54, 0.56, 0.02], 0x5a8090);
  place.box([0, 0.85, 0.61], [3.24, 0.08, 0.05], HALL.teakDark);
  const ice = place.at([0, 0.97, 0], [SLOPE, 0, 0]);
  ice.box([0, -0.02, 0], [3.1, 0.12, 1.16], 0xcfe6ee);
  ice.box([0, 0.05, 0.58], [3.16, 0.1, 0.05], HALL.teakDark);
  for (let i = 0; i < 40; i++) {
    // Fractions of multiples of 0.618 and 0.381 scatter the lumps without a random source, so they
    // fall the same way each time. For i = 1, x = 0.618 * 3 - 1.5 = 0.354 and z = 0.381 * 1.06 -
    // 0.53 = -0.126. The centres stay within 1.5 and 0.53 of the middle, which is the size of the
    // bed.
    const [x, z] = [((i * 0.618) % 1) * 3 - 1.5, ((i * 0.381) % 1) * 1.06 - 0.53];
    ice.box([x, 0.045, z], [0.12, 0.05, 0.1], i % 3 ? 0xf2fafc : 0xdcf0f6, [0.3 * i, i, 0.2]);
  }
  for (let i = 0; i < 9; i++) {
    const [x, z] = onIce(i);
    if (!alive(i)) lyingFish(ice.at([x, 0.06, z]), colourAt(i + phase), i % 2 ? 0.3 : -0.3, 1.15);
  }
  // Shells and a few lemons between the fish.
  for (let i = 0; i < 6; i++) ice.sph([-0.95 + 0.42 * i, 0.075, 0.43], [0.1, 0.07, 0.1], phase ? 0xe8c8b0 : 0xf2d040);
  for (const side of [-1, 1]) place.cyl([1.5 * side, 1.4, -0.5], [0.07, 2.8, 0.07], HALL.bamboo);
  // The tilt lowers the front edge. The strips and their ends are added to this place, so they
  // share it.
  const cloth = place.at([0, 2.82, -0.25], [0.2, 0, 0]);
  for (let i = 0; i < 9; i++) {
    const colour = i % 2 ? 0xeae4d2 : BLUE;
    cloth.box([(i - 4) * 0.38, 0, 0], [0.38, 0.03, 1.4], colour);
    // A thin cylinder turned on edge hangs from each strip as a scallop: its 0.3 of depth becomes
    // height.
    cloth.add(U.cyl6, [(i - 4) * 0.38, -0.07, 0.7], [0.37, 0.02, 0.3], colour, [Math.PI / 2, 0, 0]);
  }
  // The dried fish hang from this pole, but liveliness places them by its own numbers, y 2.67 and
  // z STALL_Z + 0.26, so move both together.
  place.cyl([0, 2.68, 0.26], [0.035, 3, 0.035], HALL.bamboo, [0, 0, Math.PI / 2]);
  kit.npc(place, [0, 0.12, -1], seller, '鱼贩');
}

/** What moves on both stalls, each kind of thing drawn as one. */
function liveliness(kit: RoomKit): void {
  const { room } = kit;
  // Here x is already in room terms while z is still local to the stall, because the slope needs
  // the local value; STALL_Z is added when the position is set. The colours come from the same
  // array in the same order, so copy k belongs to spots[k].
  const spots = STALLS.flatMap(({ x, phase }) => [2, 6].map((i) => ({ x: x + onIce(i)[0], z: onIce(i)[1], i, phase })));
  many(
    kit,
    room,
    spots.map(({ i, phase }) => colourAt(i + phase)),
    (part) => lyingFish(part, 0xffffff, 0, 1.15),
    (one, k, t) => {
      const { x, z, i, phase } = spots[k]!;
      // It beats about every three seconds.
      const beat = Math.max(0, Math.sin(2.1 * t + i + phase));
      // 1.03 is the ice place at 0.97 plus the 0.06 at which the still fish lie. SLOPE * z follows
      // the fall of the bed: 1.0925 for the back row at z = -0.25, 0.98 for the front row at 0.2.
      // The absolute value makes the jump go upwards only, not into the ice.
      one.position.set(x, 1.03 - SLOPE * z + 0.07 * beat * Math.abs(Math.sin(14 * t)), STALL_Z + z);
      one.rotation.set(SLOPE + 0.25 * beat * Math.sin(14 * t), -0.3 + 0.3 * beat * Math.sin(9 * t), 0);
    },
  );
  const crabs = STALLS.flatMap(({ x }) => [-1.32, 1.3].map((side) => x + side));
  many(
    kit,
    room,
    crabs.map(() => 0xffffff),
    (part) => crab(part),
    (one, i, t) => {
      const x = crabs[i]!;
      // The height already allows for the slope at z = 0.38: 0.97 + 0.06 - 0.25 * 0.38 is about
      // 0.935.
      one.position.set(x, 0.93, STALL_Z + 0.38);
      one.rotation.set(SLOPE, 0.3 * Math.sin(0.8 * t + x), 0);
    },
  );
  const dried = STALLS.flatMap(({ x, phase }) =>
    Array.from({ length: 6 }, (_, i) => ({ x: x - 1.25 + 0.5 * i, i, phase })),
  );
  many(
    kit,
    room,
    dried.map(({ i }) => (i % 2 ? 0xb89a6a : 0xc8a878)),
    (part) => {
      // The origin is the top of the string, so a turn about z swings string and fish from the
      // pole and not about the fish's middle.
      part.cyl([0, -0.1, 0], [0.012, 0.2, 0.012], 0x6a5030);
      fish(part.at([0, -0.36, 0], [0, 0, Math.PI / 2], 0.85), 0xffffff);
    },
    (one, k, t) => {
      const { x, i, phase } = dried[k]!;
      one.position.set(x, 2.67, STALL_Z + 0.26);
      one.rotation.z = 0.08 * Math.sin(1.4 * t + i + phase);
    },
  );
}

/** A wooden tub with a glass front, open above. */
function tank(place: Place, low: boolean): void {
  place.box([0, 0.06, 0], [2.04, 0.12, 1.24], HALL.teakDark);
  place.box([0, 0.13, 0], [1.9, 0.04, 1.1], 0x2a5a68);
  place.box([0, 0.4, -0.57], [2, 0.6, 0.06], 0x5a4a3a);
  for (const side of [-1, 1]) place.box([0.97 * side, 0.4, 0], [0.06, 0.6, 1.2], 0x5a4a3a);
  for (const z of [-0.58, 0.58]) {
    place.box([0, 0.72, z], [2.08, 0.07, 0.1], HALL.teak);
    for (const side of [-1, 1]) place.box([0.98 * side, 0.4, z], [0.1, 0.64, 0.08], HALL.teak);
  }
  for (const side of [-1, 1]) place.box([0.99 * side, 0.72, 0], [0.1, 0.07, 1.1], HALL.teak);
  // With kit.low the pane is left out, and fishMarket drops the water on the same flag.
  if (!low) place.box([0, 0.42, 0.57], [1.86, 0.52, 0.02], glass(0x9fd8e0, 0.22));
  for (const [x, z, s] of [
    [-0.6, -0.2, 0.2],
    [-0.35, 0.25, 0.14],
    [0.5, 0.1, 0.18],
    [0.7, -0.3, 0.13],
  ] as const)
    place.sph([x, 0.17, z], [s, 0.6 * s, s], 0x8a8478);
  for (let i = 0; i < 5; i++)
    place.cone([-0.8 + 0.06 * i, 0.27, -0.35 + 0.04 * (i % 2)], [0.05, 0.28, 0.05], 0x4f8a4a, [0, 0, 0.2 - 0.1 * i]);
}

function swim(one: Object3D, i: number, t: number): void {
  // The index sets the fish 2 radians apart at the start and makes later ones faster, 0.5, 0.63
  // and 0.76 radians a second, so they don't circle as a group.
  const a = t * (0.5 + 0.13 * i) + 2 * i;
  one.position.set(0.62 * Math.cos(a), 0.42 - 0.07 * i, 1 + 0.3 * Math.sin(a));
  // The turn of -a - PI / 2 points the fish's own +x along its path: at a = 0 it faces +z, the way
  // it is then moving. The small sine wags it about that heading.
  one.rotation.set(0, -a - Math.PI / 2 + 0.12 * Math.sin(9 * t + i), 0);
  one.scale.setScalar(0.9);
}

/** Crosses the open front from time to time. */
function gull(kit: RoomKit): void {
  const { W, D, H } = SIZE;
  const white = 0xf2f2ee;
  many(
    kit,
    kit.room,
    [0xffffff, 0xffffff],
    (part) => {
      // One half of a gull: both are the same, one of them mirrored.
      part.sph([0, 0, 0], [0.5, 0.16, 0.16], white);
      part.sph([0.25, 0.06, 0], [0.15, 0.13, 0.13], white);
      part.cone([0.36, 0.05, 0], [0.05, 0.12, 0.05], 0xe8a030, [0, 0, -Math.PI / 2]);
      part.sph([0.29, 0.09, 0.05], [0.025, 0.025, 0.02], HALL.ink);
      part.box([-0.28, 0.02, 0], [0.16, 0.02, 0.12], 0xc8ccd0);
      part.box([0.02, 0.04, 0.28], [0.18, 0.02, 0.46], 0xdfe2e2);
      part.box([-0.04, 0.04, 0.58], [0.12, 0.02, 0.2], 0x6a7078, [0, -0.3, 0]);
    },
    (half, i, t) => {
      // q runs from 0 to 1 in 1 / 0.07, about 14 seconds, and carries x from -7 to 7, one unit
      // beyond the room on both sides.
      const q = (0.07 * t) % 1;
      half.position.set(-W / 2 - 1 + q * (W + 2), H - 1.35 + 0.15 * Math.sin(t), D / 2 - 0.2);
      half.rotation.x = (i ? Math.PI : 0) - 0.5 * Math.sin(8 * t);
      // Zero scale hides the jump back to the start. The cut-offs lie at x = -6.72 and 6.72,
      // already past the side walls at 6.
      half.scale.setScalar(q > 0.02 && q < 0.98 ? 0.75 : 0);
    },
  );
}

function notices(kit: RoomKit): void {
  const [price, freight] = [T('今日鱼价'), T('海运')];
  kit.interactive(
    'price_board',
    kit.fns(['market']),
    [-1.2, 3.62, WALL],
    (wall) => {
      const place = wall.at([0, 0, 0], undefined, 0.85);
      panel(place, [2.4, 1.6, 0.06], HALL.teakDark, HALL.teak);
      // The rows stand at y = 120, 178, 236 and 294 on a sheet 360 high; a fifth at 352 would run
      // into the edge. The numbers are only painted on the sign.
      const rows = [12, 8, 20, 15].map((coins, i) => ({
        text: `🐟 — — — — —  ${coins}`,
        size: 34,
        color: '#e8e0d0',
        y: 120 + 58 * i,
      }));
      const title = { text: price, size: 54, color: '#f3e3b0', y: 52 };
      // Sheet and sign share their proportions, 560 / 2.24 = 360 / 1.44 = 250 dots a unit, so the
      // letters are not stretched.
      kit.sign(place, [0, 0, 0.07], [2.24, 1.44], {
        sheet: [560, 360],
        background: '#24342c',
        lines: [title, ...rows],
      });
    },
    { text: '今日鱼价', plate: 1.2 },
  );
  kit.interactive(
    'shipping',
    kit.fns(['shipping']),
    [1.15, 3.62, WALL],
    (wall) => {
      const place = wall.at([0, 0, 0], undefined, 0.85);
      panel(place, [2, 1.4, 0.06], HALL.teak, HALL.teakDark);
      const lines = [
        { text: freight, size: 52, color: '#7a1e14', y: 50 },
        { text: '⛵  ～～～  ⚓', size: 64, color: '#2a4a6a', y: 150 },
        { text: T('到别的城'), size: 34, color: '#5a3a1e', y: 230 },
      ];
      kit.sign(place, [0, 0, 0.07], [1.84, 1.24], { sheet: [460, 300], background: '#efe2c0', lines });
    },
    { text: '海运', plate: 1.1 },
  );
}

export const fishMarket: RoomBuilder = (kit) => {
  const { room } = kit;
  const { H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0x7a8a8a,
    wall: 0xd8d4c4,
    wainscot: 0x5a7a8a,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: 0x3a5a6a,
  });
  // The floor is wet where the ice melts.
  for (const [x, z, w, d] of [
    [-2.6, -0.2, 1.7, 0.7],
    [3.1, -0.1, 1.3, 0.5],
    [0.3, 2.3, 1.6, 0.6],
    [-1.5, 2.9, 0.7, 0.3],
  ] as const)
    room.cyl([x, 0.004, z], [w, 0.006, d], polish(0x8ea4aa));

  for (const one of STALLS)
    kit.interactive('fish_stall', kit.fns(['fish_trade']), [one.x, 0, STALL_Z], (place) => stall(kit, place, one), {
      text: one.text,
      plate: 3.2,
    });
  liveliness(kit);
  kit.interactive('tank', kit.fns(['fish_trade']), [0, 0, 1], (place) => tank(place, kit.low), {
    text: '活鱼',
    plate: 1.3,
  });
  // The fish are drawn white so that the list gives each its colour. They belong to the room and
  // not to the tank's place, since swim works in room coordinates around z = 1.
  many(kit, room, [FISH[0], FISH[2], FISH[4]], (part) => fish(part, 0xffffff), swim);
  if (!kit.low) water(kit, [0, 0.6, 1], [1.86, 1.08], { colour: 0x6ab0b8, segments: 10, amp: 0.012, opacity: 0.35 });
  notices(kit);

  const catches = [FISH[0], FISH[1], FISH[2]];
  // x is used again as the angle of turn, which makes the baskets face different ways.
  for (const [x, z] of [
    [-4.9, 1.2],
    [-4.3, 1.8],
    [4.9, 2],
  ] as const)
    fishBasket(room.at([x, 0, z], [0, x, 0]), catches);
  // What the boats brought this morning.
  for (const [x, z, turn] of [
    [-0.75, -3.3, 0.1],
    [0.05, -3.35, -0.15],
  ] as const)
    crate(room.at([x, 0, z], [0, turn, 0], 1.15));
  // 0.69 is 0.6 times the scale of the crates beneath, 1.15. The crate stacked further down
  // follows the same rule: 0.6 * 1.1 = 0.66.
  fishBasket(room.at([-0.35, 0.69, -3.3]), [FISH[3], FISH[0], FISH[1]], 0.36);
  barrel(room.at([0.85, 0, -3.4]), 0.66, 0.95);
  coil(room.at([0.85, 0.95, -3.4]), 0.5, 2);
  crate(room.at([4.6, 0, 0.9], undefined, 1.1));
  crate(room.at([4.68, 0.66, 0.92], [0, 0.3, 0], 0.85));
  swingLantern(kit, [-2.9, H - 0.1, 1], { cord: 0.5 });
  swingLantern(kit, [2.9, H - 0.1, 1], { cord: 0.5, phase: 1.3 });
  gull(kit);
  return SIZE;
};
