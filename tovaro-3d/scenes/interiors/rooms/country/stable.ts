/** The town's stable: a young elephant, a carriage with its horse, and what one needs to ride. */

import { bananas, sacks } from '../../../../art/furniture/goods.ts';
import { hayLoft } from '../../../../art/furniture/hay.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { tileHash } from '../../../../core/random.ts';
import { hold, many, motes, swingLantern } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';
import { horse, youngElephant } from './animals.ts';

const SIZE = { W: 13, D: 9, H: 5.4 };
const STRAW = [0xd8b860, 0xc8a44e, 0xe6cc7c] as const;
const LEATHER = 0x6a3a1e;

function straw(room: Place): void {
  for (let i = 0; i < 190; i++) {
    const [x, z] = [12 * (tileHash(i, 1) - 0.5), 7.4 * tileHash(i, 2) - 4];
    room.box([x, 0.012, z], [0.4, 0.012, 0.028], STRAW[i % 3]!, [0, Math.PI * tileHash(i, 3), 0]);
  }
  const hay = room.at([-5, 0, -3.3]);
  hay.sph([0, 0.35, 0], [2.3, 1.5, 1.7], STRAW[0]);
  hay.sph([0.6, 0.2, 0.4], [1.5, 0.9, 1.2], STRAW[1]);
  for (let i = 0; i < 40; i++) {
    const a = 2.4 * i;
    const up = tileHash(i, 5);
    const out = Math.sqrt(1 - up * up);
    hay.box([1.1 * out * Math.cos(a), 0.35 + 0.74 * up, 0.82 * out * Math.sin(a)], [0.42, 0.02, 0.02], STRAW[i % 3]!, [
      a,
      2 * a,
      0.4,
    ]);
  }
}

function ladder(place: Place): void {
  for (const side of [-1, 1]) place.box([0.26 * side, 2, 0], [0.07, 4, 0.07], HALL.teakLight);
  for (let i = 0; i < 10; i++) place.box([0, 0.3 + 0.38 * i, 0], [0.5, 0.05, 0.06], HALL.teakLight);
}

function partition(place: Place): void {
  for (const y of [0.45, 0.85, 1.25]) place.box([0, y, 0], [0.08, 0.14, 5.2], HALL.teak);
  for (const z of [-2.6, 0, 2.6]) {
    place.box([0, 0.75, z], [0.18, 1.5, 0.18], HALL.teakDark);
    place.sph([0, 1.55, z], [0.2, 0.16, 0.2], GOLD);
  }
}

function trough(place: Place): void {
  place.box([0, 0.34, 0], [2, 0.44, 0.7], HALL.teak);
  for (const z of [-0.35, 0.35]) place.box([0, 0.56, z], [2.08, 0.08, 0.08], HALL.teakDark);
  for (const side of [-1, 1]) {
    place.box([side, 0.34, 0], [0.08, 0.5, 0.76], HALL.teakDark);
    place.box([0.75 * side, 0.06, 0], [0.14, 0.12, 0.8], HALL.teakDark);
  }
  place.box([0, 0.54, 0], [1.9, 0.06, 0.62], 0x6a8a3a);
  for (let i = 0; i < 26; i++)
    place.cone(
      [1.8 * tileHash(i, 2) - 0.9, 0.6, 0.5 * tileHash(i, 3) - 0.25],
      [0.07, 0.2, 0.05],
      i % 2 ? 0x7aa040 : 0x8fb858,
      [0.5 * Math.sin(i), 0, 0.6 * Math.cos(2 * i)],
    );
  for (const x of [-0.7, -0.34]) bananas(place.at([x, 0.57, 0.02], [0, x, 0], 1.15));
  for (let i = 0; i < 4; i++) {
    const cane = place.at([0.42, 0.62 + 0.03 * (i % 2), -0.18 + 0.12 * i], [0, 0.12 * i - 0.2, 0]);
    cane.cyl([0, 0, 0], [0.055, 0.95, 0.055], 0x9a8a3a, [0, 0, Math.PI / 2]);
    for (let k = -2; k <= 2; k++) cane.cyl([0.19 * k, 0, 0], [0.064, 0.02, 0.064], 0x6a6a2a, [0, 0, Math.PI / 2]);
  }
}

function carriage(kit: RoomKit, place: Place): void {
  place.box([0, 0.98, 0], [1.9, 0.56, 1.2], HALL.red);
  place.box([0, 0.7, 0], [2, 0.08, 1.28], HALL.teakDark);
  for (const z of [-1, 1]) {
    place.box([0, 1.28, 0.6 * z], [1.98, 0.07, 0.08], GOLD);
    for (const x of [-0.6, 0, 0.6]) {
      place.box([x, 0.98, 0.605 * z], [0.5, 0.4, 0.02], HALL.redDeep);
      place.add(U.box, [x, 0.98, 0.62 * z], [0.17, 0.17, 0.02], GOLD, [0, 0, Math.PI / 4]);
    }
  }
  for (const x of [-1, 1]) place.box([0.97 * x, 1.28, 0], [0.08, 0.07, 1.24], GOLD);
  place.box([-0.45, 1.32, 0], [0.7, 0.14, 1], 0xd8b060);
  place.box([-0.82, 1.6, 0], [0.12, 0.56, 1], 0xd8b060);
  for (const x of [-0.86, 0.86]) for (const z of [-0.54, 0.54]) place.cyl([x, 1.75, z], [0.06, 1, 0.06], GOLD);
  place.box([0, 2.26, 0], [2.1, 0.07, 1.4], HALL.teakDark);
  place.add(U.cone4, [0, 2.48, 0], [2.8, 0.4, 1.8], HALL.red);
  place.sph([0, 2.72, 0], [0.14, 0.16, 0.14], GOLD);
  for (let i = 0; i < 9; i++)
    for (const z of [-1, 1])
      place.cone([(i - 4) * 0.24, 2.15, 0.7 * z], [0.16, 0.18, 0.03], HALL.gold, [Math.PI, 0, 0]);
  for (const z of [-0.42, 0.42]) place.cyl([1.85, 0.92, z], [0.06, 2, 0.06], HALL.teak, [0, 0, Math.PI / 2 - 0.06]);
  place.cyl([-0.2, 0.65, 0], [0.08, 1.6, 0.08], HALL.teakDark, [Math.PI / 2, 0, 0]);
  many(
    kit,
    place,
    [0xffffff, 0xffffff],
    (wheel) => {
      wheel.add(U.torus, [0, 0, 0], [1.16, 1.16, 0.9], HALL.teakDark);
      wheel.add(U.torus, [0, 0, 0], [1.2, 1.2, 0.4], HALL.gold);
      for (let i = 0; i < 4; i++) wheel.box([0, 0, 0], [0.05, 1.14, 0.05], HALL.teak, [0, 0, (i * Math.PI) / 4]);
      wheel.cyl([0, 0, 0], [0.2, 0.18, 0.2], HALL.gold, [Math.PI / 2, 0, 0]);
    },
    (wheel, i, t) => {
      wheel.position.set(-0.2, 0.65, i ? 0.75 : -0.75);
      wheel.rotation.z = 0.04 * Math.sin(0.5 * t);
    },
  );
}

function tack(place: Place): void {
  for (const side of [-1, 1]) place.box([1.32 * side, 0.85, 0], [0.08, 1.7, 0.5], HALL.teakDark);
  for (const y of [0.6, 1.2]) place.box([0, y, 0], [2.6, 0.06, 0.5], HALL.teak);
  place.box([0, 1.7, -0.2], [2.8, 0.1, 0.08], HALL.teakDark);
  const howdah = place.at([-0.7, 1.23, 0]);
  howdah.box([0, 0.2, 0], [0.72, 0.34, 0.42], HALL.red);
  for (const y of [0.05, 0.38]) howdah.box([0, y, 0], [0.78, 0.05, 0.46], GOLD);
  howdah.add(U.cone4, [0, 0.52, 0], [0.5, 0.2, 0.36], GOLD);
  for (const [x, colour] of [
    [0.25, LEATHER],
    [0.9, 0x8a5028],
  ] as const) {
    const saddle = place.at([x, 1.23, 0]);
    saddle.sph([0, 0.12, 0], [0.5, 0.24, 0.42], colour);
    saddle.sph([-0.2, 0.22, 0], [0.12, 0.18, 0.32], colour);
    saddle.sph([0.2, 0.24, 0], [0.09, 0.2, 0.14], colour);
    saddle.add(U.torus, [0.05, -0.1, 0.26], [0.13, 0.16, 0.4], GOLD);
  }
  for (const [i, colour] of [HALL.red, 0x2a6a7a, 0xd8b050, HALL.red].entries())
    place.box([-0.85 + 0.56 * i, 0.72, 0], [0.46, 0.18, 0.4], colour);
  for (let i = 0; i < 4; i++) {
    const bridle = place.at([-0.9 + 0.6 * i, 0.98, 0.28]);
    bridle.sph([0, 0.2, 0], [0.05, 0.05, 0.08], GOLD);
    bridle.add(U.torus, [0, 0, 0], [0.22, 0.4, 0.4], 0x3a2010);
  }
}

function keeper(kit: RoomKit): void {
  const man = kit.npc(kit.room.at([0.6, 0, 0.9], [0, -0.5, 0]), [0, -0.25, 0], 0xc89a70, '看守');
  const broom = hold(man, [0.28, 0.5, 0.2], (part) => {
    part.cyl([0, -0.08, 0], [0.035, 0.72, 0.035], HALL.bamboo);
    part.cyl([0, -0.36, 0], [0.07, 0.05, 0.07], HALL.red);
    part.cone([0, -0.44, 0], [0.24, 0.22, 0.12], STRAW[1]);
  });
  kit.anim((t) => {
    broom.rotation.set(-0.15, 0, 0.3 * Math.sin(3 * t));
  });
}

export const stable: RoomBuilder = (kit) => {
  const { room } = kit;
  const { H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0x9a8058,
    wall: HALL.teakLight,
    wainscot: HALL.teak,
    ceiling: HALL.teakDark,
    trim: HALL.teakDark,
    col: HALL.teak,
  });
  straw(room);
  hayLoft(room.at([0, 3.45, -SIZE.D / 2 + 0.1]), SIZE.W - 0.2);
  ladder(room.at([5.95, 0, -2.5], [-0.18, 0, 0]));
  partition(room.at([-0.85, 0, -1.6]));
  kit.interactive(
    'elephant',
    kit.fns(['stable', 'mount']),
    [-2.95, 0, -1.3],
    (place) => youngElephant(kit, place.at([0, 0, 0], [0, -0.75, 0], 0.95)),
    { text: '小象（买 · 寄养 · 骑）', plate: 2.6 },
  );
  kit.interactive('trough', kit.fns(['feed']), [-2.6, 0, 1.4], trough, { text: '喂小象', plate: 1.4 });
  const way = -2.25;
  const cart: readonly [number, number] = [4.3, -2.7];
  kit.interactive('cart', kit.fns(['stable', 'mount']), [cart[0], 0, cart[1]], (place) => carriage(kit, place), {
    r: [0, way, 0],
    text: '马车（买 · 寄养）',
    plate: 2.9,
  });
  horse(kit, room.at([cart[0] + 2.35 * Math.cos(way), 0, cart[1] - 2.35 * Math.sin(way)], [0, way, 0]));
  kit.interactive('tack', kit.fns(['mount', 'stable']), [0.75, 0, -4.05], tack, { text: '鞍具（骑坐骑）', plate: 2.3 });
  keeper(kit);
  sacks(room.at([2.5, 0, -3.95]), 1, 0.7, [0xc8b07a, 0xd8c890]);
  motes(kit, [-2, 1.5, 0], [6, 2.5, 4], 20, 0xe8d090);
  swingLantern(kit, [-3.6, H - 0.1, 1], { cord: 0.8 });
  swingLantern(kit, [3.2, H - 0.1, 1], { cord: 0.8, phase: 1.9 });
  return SIZE;
};
