/** The fisherman's hut: rods to mend, bait, a counter where the catch is sold, and a hammock. */

import { CatmullRomCurve3, PlaneGeometry, TubeGeometry, Vector3 } from 'three';
import { barrel, coil, jar } from '../../../../art/furniture/goods.ts';
import { counter } from '../../../../art/furniture/joinery.ts';
import { fishBasket, lyingFish } from '../../../../art/furniture/seafood.ts';
import { windowView } from '../../../../art/furniture/windows.ts';
import { HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { sharedShape } from '../../../../core/shapes.ts';
import { hold, many, oilLamps, smoke, sway, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { windowSky } from '../../kit/sky.ts';
import { FISH } from './fish.ts';

/**
 * Builds a room in which the standing pieces are drawn once, while the net, hammock, worms,
 * lanterns and smoke are handed to the shared effects. Net and hammock follow one pattern: their
 * shape is drawn into a moving part, and that part is then given to sway. The curve of the hammock
 * lives in HANG and sag, which both its cloth and its ropes read. Repeated pieces are varied by
 * their index and not by chance, so their layout is the same each time.
 */
const SIZE = { W: 10, D: 7, H: 3.8 };
const TIN = polish(0x6a7a8a);
const CORD = 0x5a4630;
const colourAt = (i: number) => FISH[i % FISH.length]!;

/** Its knots draw together where it hangs on pegs. */
function net(place: Place): void {
  // The net hangs at full height where the sine is zero, at x = 0 and about 1.21 to either side,
  // and drops by up to 0.12 in between, near 0.6. Strands, cross cords, floats and weights all
  // subtract this same value, which keeps them joined.
  const drop = (x: number) => 0.12 * Math.abs(Math.sin(2.6 * x));
  for (let i = 0; i <= 12; i++) {
    const x = -1.3 + 0.216 * i;
    place.cyl([x, -0.9 - drop(x), 0], [0.014, 1.8, 0.014], CORD, [0, 0, 0.02 * ((i % 3) - 1)]);
  }
  for (let j = 0; j < 9; j++)
    for (let i = 0; i < 12; i++) {
      const [from, to] = [-1.3 + 0.216 * i, -1.3 + 0.216 * (i + 1)];
      const y = -0.05 - 0.22 * j;
      // The angle of the cord between two neighbouring strands. For i = 6 the drops are about
      // 0.001 and 0.063 over a width of 0.216, so the lean is about -0.28. The quarter turn added
      // below is needed because a cylinder stands upright until it is turned.
      const lean = Math.atan2(drop(from) - drop(to), to - from);
      place.cyl([(from + to) / 2, y - (drop(from) + drop(to)) / 2, 0], [0.014, 0.225, 0.014], CORD, [
        0,
        0,
        lean + Math.PI / 2,
      ]);
    }
  // A step of 0.432 is two strand widths, so a float and a weight sit on every second strand.
  for (let i = 0; i <= 6; i++) {
    const x = -1.3 + 0.432 * i;
    place.sph([x, -0.02 - drop(x), 0.02], [0.13, 0.1, 0.1], i % 2 ? 0xd8603a : 0xd8b040);
    place.sph([x, -1.82 - drop(x), 0], [0.06, 0.05, 0.05], 0x5a5a60);
  }
}

function rods(place: Place): void {
  for (const z of [-1, 1]) {
    place.box([0, 0.85, 0.95 * z], [0.1, 1.7, 0.1], HALL.teakDark);
    place.box([0, 0.05, 0.95 * z], [0.7, 0.1, 0.12], HALL.teakDark);
  }
  for (const y of [0.6, 1.6]) place.box([0, y, 0], [0.1, 0.08, 2], HALL.teak);
  for (let i = 0; i < 5; i++) {
    const rod = place.at([0.09, 0.06, -0.7 + 0.35 * i], [0, 0, -0.12 + 0.02 * (i % 2)]);
    // The three lengths get thinner upwards and overlap, so no gap shows at the joints: 0 to 1,
    // then 0.85 to 1.75, then 1.7 to 2.8.
    rod.cyl([0, 0.5, 0], [0.045, 1, 0.045], 0xa8783c);
    rod.cyl([0, 1.3, 0], [0.034, 0.9, 0.034], HALL.bamboo);
    rod.cyl([0, 2.25, 0], [0.02, 1.1, 0.02], HALL.bamboo);
    for (const y of [0.98, 1.4, 1.75, 2.2, 2.6]) rod.cyl([0, y, 0], [0.05, 0.025, 0.05], HALL.red);
    rod.cyl([0.07, 0.9, 0], [0.13, 0.06, 0.13], polish(0x3a3a40), [Math.PI / 2, 0, 0]);
    rod.cyl([0.07, 0.9, 0.05], [0.03, 0.06, 0.03], HALL.brass, [Math.PI / 2, 0, 0]);
    rod.cyl([0.1, 1.9, 0], [0.005, 1.6, 0.005], HALL.white, [0, 0, -0.03]);
    rod.sph([0.125, 1.12, 0], [0.05, 0.07, 0.05], i % 2 ? HALL.white : 0xd83a2a);
  }
}

function bait(kit: RoomKit, place: Place): void {
  // The second bucket stands at x = 0.6 and z = 0.08. The worms below repeat these offsets,
  // because they are placed from the stand's origin and not from a bucket.
  for (const [i, x] of [0, 0.6].entries()) {
    const bucket = place.at([x, 0, 0.08 * i]);
    for (const [y, w] of [
      [0.08, 0.36],
      [0.2, 0.4],
      [0.32, 0.44],
    ] as const)
      bucket.cyl([0, y, 0], [w, 0.14, w], TIN);
    bucket.add(U.torus, [0, 0.39, 0], [0.45, 0.45, 0.4], TIN, [Math.PI / 2, 0, 0]);
    bucket.cyl([0, 0.385, 0], [0.4, 0.02, 0.4], 0x4a3020);
    for (let k = 0; k < 4; k++)
      bucket.sph([0.1 * Math.cos(2 * k), 0.4, 0.1 * Math.sin(2 * k)], [0.13, 0.04, 0.1], 0x5a3c28);
    bucket.add(U.torus, [0, 0.37, 0.02], [0.47, 0.5, 0.2], 0x4a4a50, [0.9, 0, 0]);
  }
  many(
    kit,
    place,
    Array.from({ length: 6 }, (_, i) => (i % 2 ? 0xd87a7a : 0xe89a8a)),
    (part) => {
      // The lowest bead is at the origin, so the worm writhes from its foot, which stays in the
      // bait at y = 0.4.
      for (let k = 0; k < 4; k++) part.sph([0.014 * Math.sin(1.7 * k), 0.035 * k, 0], [0.05, 0.055, 0.05], 0xffffff);
    },
    (worm, i, t) => {
      // 2.1 is close to a third of a circle, so the three worms in each bucket stand evenly round
      // it. Worms 0 to 2 go to the first bucket, 3 to 5 to the second.
      const a = 2.1 * i;
      worm.position.set((i < 3 ? 0 : 0.6) + 0.1 * Math.cos(a), 0.4, (i < 3 ? 0 : 0.08) + 0.1 * Math.sin(a));
      worm.rotation.set(0.4 * Math.cos(5 * t + 2 * i), 0, 0.6 * Math.sin(6 * t + i));
    },
  );
}

/**
 * Half the length of the cloth: the ropes take over at this distance from the middle.
 */
const HANG = 1.15;
/**
 * The cube keeps the middle nearly flat and bends the ends up: -0.55 at x = 0, about -0.49 at 0.6
 * and -0.1 at HANG.
 */
const sag = (x: number) => -0.55 + 0.45 * Math.abs(x / HANG) ** 3;

/** A run of cloth along the sag, drawn from above and below. */
function cloth(place: Place, from: number, to: number, wide: number, colour: number, lift = 0.008): void {
  // The key must name everything that changes the points, here the two ends and the signed lift.
  // Width and colour are left out because they are applied when the shape is placed, so runs that
  // differ only in those can share it.
  const shape = (up: number) =>
    sharedShape(`hammock ${from} ${to} ${lift * up}`, () => {
      // A plane starts out facing +z. This turn lays it flat, facing up for 1 and down for -1, so
      // the cloth shows from both sides.
      const sheet = new PlaneGeometry(1, 1, 6, 4).rotateX((-up * Math.PI) / 2);
      const places = sheet.getAttribute('position');
      for (let i = 0; i < places.count; i++) {
        const x = from + (to - from) * (places.getX(i) + 0.5);
        // The edges stand up a little around whoever lies in it.
        places.setXYZ(i, x, sag(x) + 0.2 * places.getZ(i) ** 2 + lift * up, places.getZ(i));
      }
      // The points were moved after the plane was made, so its old flat normals would light the
      // bend wrongly.
      sheet.computeVertexNormals();
      return sheet;
    });
  for (const up of [-1, 1]) place.add(shape(up), [0, 0, 0], [1, 1, wide], colour);
}

function hammock(kit: RoomKit): void {
  const { room } = kit;
  const [x, y, z] = [3.2, 1.05, -0.7];
  // The posts go into the room and not into the sling, so they stand still while the cloth sways.
  for (const side of [-1, 1]) {
    const post = room.at([x + 1.48 * side, 0, z]);
    post.cyl([0, 0.7, 0], [0.13, 1.4, 0.13], HALL.teakDark);
    post.sph([0, 1.42, 0], [0.17, 0.12, 0.17], HALL.teak);
    post.cyl([0, 0.04, 0], [0.4, 0.08, 0.4], HALL.teakDark);
    for (const tip of [-1, 1]) post.cyl([0, 0.25, 0.17 * tip], [0.07, 0.55, 0.07], HALL.teakDark, [-0.7 * tip, 0, 0]);
  }
  kit.interactive(
    'hammock',
    kit.fns(['rest']),
    [x, y, z],
    (place) => {
      const sling = place.moving(
        [0, 0, 0],
        (part) => {
          // Broad only where one lies.
          cloth(part, -0.6, 0.6, 0.72, 0xb84a32);
          // The stripes lie on the same curve as the cloth, so their lift of 0.014 must stay above
          // its 0.008, or the two would flicker through each other.
          for (const x of [-0.45, -0.15, 0.15, 0.45]) cloth(part, x - 0.05, x + 0.05, 0.72, 0xd8b050, 0.014);
          for (const side of [-1, 1]) {
            // Sorting keeps from below to on both sides: the left run goes from -1.15 to -0.6. In
            // reverse order the sheet would be mirrored and its faces would point the wrong way.
            const [from, to] = [Math.min(0.6 * side, HANG * side), Math.max(0.6 * side, HANG * side)];
            cloth(part, from, to, 0.52, 0x3a6a90);
            cloth(part, 0.85 * side - 0.05, 0.85 * side + 0.05, 0.52, 0xd8b050, 0.014);
          }
          // The ropes at either end gather in a ring.
          for (const side of [-1, 1])
            for (let k = -2; k <= 2; k++) {
              // Five ropes start across the end of the cloth, from z = -0.22 to 0.22, and meet in
              // one point just short of the post, which stands at 1.48.
              const ends = [
                new Vector3(side * HANG, sag(HANG) + 0.2 * (k / 8) ** 2, 0.11 * k),
                new Vector3(1.42 * side, 0.22, 0),
              ];
              part.add(
                sharedShape(
                  `hammock rope ${side} ${k}`,
                  () => new TubeGeometry(new CatmullRomCurve3(ends), 1, 0.011, 4),
                ),
                [0, 0, 0],
                [1, 1, 1],
                0xc8a870,
              );
            }
        },
        undefined,
        true,
      );
      sway(kit, sling, { amp: 0.07, speed: 0.9 });
    },
    { text: '吊床（休息）', plate: 0.2 },
  );
}

export const fisherHut: RoomBuilder = (kit) => {
  const { room } = kit;
  const { D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.bamboo,
    wall: 0xb89a6a,
    wainscot: HALL.teak,
    ceiling: 0x8a6a3a,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  const back = room.at([0, 0, -D / 2 + 0.09]);
  windowView(back.at([0.7, 1.6, 0]), 2, 1.1, { sky: windowSky(kit.night), night: kit.night, shutters: true });
  // The part's origin is the net's top edge, and the cords hang below it, so it sways from the
  // pegs.
  const hung = room.moving([-2.5, 3.2, -D / 2 + 0.24], net, undefined, true);
  sway(kit, hung, { amp: 0.03, speed: 0.8 });

  kit.interactive('rods', kit.fns(['repair']), [-3.3, 0, -0.3], rods, {
    r: [0, -0.9, 0],
    text: '鱼竿架（修鱼竿）',
    plate: 3,
  });
  kit.interactive('bait', kit.fns(['bait']), [-1.7, 0, 0.8], (place) => bait(kit, place), { text: '鱼饵', plate: 1.2 });
  kit.interactive(
    'buyer',
    kit.fns(['buy_local']),
    [0.5, 0, -1.6],
    (place) => {
      counter(place, [2, 0.9, 0.8], { top: HALL.teakDark });
      for (const [i, x] of [-0.5, 0.1].entries()) {
        const basket = place.at([x, 0.95, 0.02]);
        basket.cyl([0, 0.05, 0], [0.5, 0.1, 0.5], HALL.bamboo);
        basket.add(U.torus, [0, 0.1, 0], [0.52, 0.52, 0.5], 0x9a7440, [Math.PI / 2, 0, 0]);
        // Each fish lies 0.03 higher than the last and is shifted and turned a little, so the
        // three form a heap and don't run into one another.
        for (let j = 0; j < 3; j++)
          lyingFish(
            basket.at([0.05 * (j - 1), 0.1 + 0.03 * j, 0.1 * (j - 1)]),
            colourAt(i + j),
            0.3 * (j - 1) + i,
            0.85,
          );
      }
      oilLamps(kit, place, [[-0.88, 0.95, -0.2]]);
      const old = kit.npc(place, [0.45, 0.05, -0.75], 0xb89070, '老渔夫');
      hold(old, [0.07, 0.38, 0.3], (pipe) => {
        pipe.cyl([0, 0, 0.07], [0.022, 0.18, 0.022], 0x3a2010, [Math.PI / 2 + 0.2, 0, 0]);
        pipe.cyl([0, 0.015, 0.17], [0.07, 0.08, 0.07], 0x3a2010);
      });
    },
    { text: '收鱼', plate: 2.6 },
  );
  // Placed in room coordinates near the bowl of the old man's pipe: the counter's 0.5, his 0.45
  // and the hand's 0.07 add up to x = 1.02. The smoke does not follow by itself if the counter or
  // the man is moved.
  smoke(kit, [1.05, 1.42, -1.7], { count: 5, spread: 0.05, rise: 0.9, colour: 0xe8e4dc, size: 0.22 });
  hammock(kit);

  barrel(room.at([4.4, 0, -2.9]), 0.7, 1);
  // The height is that of the barrel beneath it, so the rope lies on the lid.
  coil(room.at([4.4, 1, -2.9]), 0.5, 3);
  fishBasket(room.at([1.9, 0, -2.9]), [FISH[3], FISH[0], FISH[2]]);
  for (const [x, h] of [
    [-3.9, 0.95],
    [-3.2, 0.75],
  ] as const)
    jar(room.at([x, 0, -3]), 0.8 * h, h, 0x5e3c2a, { lid: HALL.teakDark });
  swingLantern(kit, [-0.4, H - 0.1, 0.6], { cord: 0.4, colour: 0xd88a2a });
  return SIZE;
};
