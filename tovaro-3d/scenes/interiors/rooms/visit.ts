/** Another player's home, as a guest sees it: with its owner's furniture, guestbook and shop, and its pet at the door. */

import { chandelier } from '../../../art/furniture/lamps.ts';
import { carpet } from '../../../art/furniture/parlour.ts';
import { hangPictures } from '../../../art/furniture/wall-art.ts';
import { GOLD, HALL, type Place, polish } from '../../../art/kit/place.ts';
import { clamp } from '../../../core/motion.ts';
import { list, record } from '../../../core/outside.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { petColor } from '../../../model/pets.ts';
import type { OwnerRecord, ShopRecord } from '../../../records.ts';
import { localName, T, Tf, type Word } from '../../../services/text/text.ts';
import type { Footprint } from '../furnish/context.ts';
import { shellOf } from '../home/level.ts';
import { swingLantern } from '../kit/effects.ts';
import type { Prop, RoomBuilder, RoomKit } from '../kit/kit.ts';
import { furnish } from './visit-furniture.ts';

const UNKNOWN_PET = 0xf2c8a8;
/** How far one stands before a thing. */
const BEFORE = 0.3;
/** Beside the visitor, which would hide it. */
const HOST: Vec3 = [0.95, 0, -0.2];

/** Wider than at home: the owner's things make room for the visitor's. */
const SIZES = [
  [6.4, 4.6, 3],
  [7.6, 5.2, 3.3],
  [9, 6, 3.6],
  [10, 7, 4],
] as const;

function guestbook(kit: RoomKit, place: Place): void {
  for (const x of [-0.55, 0.55]) {
    place.cyl([x, 0.85, -0.04], [0.09, 1.7, 0.09], HALL.teakDark);
    place.sph([x, 1.73, -0.04], [0.12, 0.12, 0.12], GOLD);
    place.box([x, 0.04, 0], [0.14, 0.08, 0.44], HALL.teakDark);
  }
  place.box([0, 1.25, 0], [1.3, 0.9, 0.06], HALL.teak);
  place.box([0, 1.25, 0.035], [1.18, 0.78, 0.012], 0xefe2c0);
  place.box([0, 1.78, 0.02], [1.5, 0.06, 0.3], HALL.redDeep);
  for (const [i, colour] of [0xf2d870, 0xa8d8f0, 0xf2b0c0, 0xc8e8a0].entries()) {
    const note = place.at([i % 2 ? 0.2 : -0.35, i < 2 ? 1.42 : 1.08, 0.05], [0, 0, i % 2 ? -0.05 : 0.04]);
    note.box([0, 0, 0], [0.42, 0.24, 0.01], colour);
    note.sph([0, 0.09, 0.01], [0.04, 0.04, 0.03], HALL.red);
    for (let line = 0; line < 3; line++) note.box([-0.02, 0.03 - 0.05 * line, 0.007], [0.3, 0.012, 0.002], 0x7a6a54);
  }
  const paw = place.moving([0.47, 0.98, 0.055], (part) => {
    part.sph([0, -0.02, 0], [0.13, 0.1, 0.02], 0x7a3a2a);
    for (let toe = 0; toe < 4; toe++)
      part.sph([0.05 * (toe - 1.5), toe % 3 ? 0.075 : 0.05, 0], [0.045, 0.055, 0.02], 0x7a3a2a);
  });
  kit.anim((t) => void paw.scale.setScalar(1 + 0.12 * Math.max(0, Math.sin(2 * t))));
}

function shopShelf(kit: RoomKit, place: Place, name: string): void {
  for (const x of [-0.7, 0.7]) place.box([x, 0.95, 0], [0.08, 1.9, 0.5], HALL.teakDark);
  place.box([0, 0.95, -0.23], [1.4, 1.8, 0.04], 0x5a3a24);
  for (let row = 0; row < 3; row++) {
    const y = 0.3 + 0.6 * row;
    place.box([0, y, 0], [1.5, 0.06, 0.5], HALL.teak);
    for (let i = 0; i < 3; i++) {
      const colour = [0xe8c040, HALL.stone, 0xb07a4a, 0x7aa040, HALL.brass][(3 * row + i) % 5]!;
      const at: Vec3 = [-0.45 + 0.45 * i, y + 0.15, 0.02];
      if ((row + i) % 2) {
        place.box(at, [0.26, 0.24, 0.26], colour, [0, 0.2, 0]);
        place.box(at, [0.27, 0.05, 0.27], HALL.cream, [0, 0.2, 0]);
      } else {
        place.sph(at, [0.26, 0.24, 0.26], colour);
        place.cyl([at[0], y + 0.28, at[2]], [0.1, 0.04, 0.1], HALL.teakDark);
      }
    }
  }
  place.box([0, 2.02, 0.01], [1.54, 0.4, 0.06], HALL.redDeep);
  for (const y of [1.84, 2.2]) place.box([0, y, 0.02], [1.6, 0.04, 0.09], GOLD);
  kit.sign(place, [0, 2.02, 0.05], [1.4, 0.32], {
    sheet: [448, 102],
    background: '#5a1610',
    lines: [{ text: name || T('小店'), size: 52, color: '#f3d98a', y: 51 }],
  });
}

function rentRoom(kit: RoomKit, place: Place): void {
  place.box([0, 1.05, 0.01], [1.04, 2.1, 0.08], HALL.teakDark);
  place.box([0, 0.98, 0.04], [0.86, 1.95, 0.06], HALL.teak);
  for (const [y, h] of [
    [0.5, 0.7],
    [1.24, 0.34],
  ] as const)
    place.box([0, y, 0.075], [0.62, h, 0.015], HALL.teakLight);
  place.sph([0.33, 0.95, 0.1], [0.08, 0.08, 0.08], polish(HALL.brass));
  place.box([0, 2.14, 0.04], [1.16, 0.1, 0.14], GOLD);
  const lines = [{ text: T('出租'), size: 40, color: '#7a1e14', y: 35 }];
  kit.sign(place, [0, 1.6, 0.09], [0.6, 0.22], { sheet: [192, 70], background: '#efe2c0', lines });
}

function hostPet(kit: RoomKit, place: Place, colour: number): void {
  const pet = place.moving([0, 0, 0], (part) => kit.petBlob(part, colour, [0, 0, 0], 0));
  kit.anim((t) => {
    const q = t % 3.2;
    pet.position.y = q < 0.6 ? 0.18 * Math.abs(Math.sin((2 * Math.PI * q) / 0.6)) : 0;
    pet.rotation.y = 0.4 * Math.sin(0.7 * t);
  });
}

/** What a thing covers of the floor, with the room that one needs before it. */
function groundOf({ id, place: { bounds }, object: { position, rotation } }: Prop): Footprint {
  const { min, max } = bounds;
  const [x, z] = [(min.x + max.x) / 2, (min.z + max.z + BEFORE) / 2];
  const [cos, sin] = [Math.cos(rotation.y), Math.sin(rotation.y)];
  return {
    id,
    x: position.x + x * cos + z * sin,
    z: position.z - x * sin + z * cos,
    w: max.x - min.x,
    d: max.z - min.z + BEFORE,
    rot: (rotation.y * 180) / Math.PI,
  };
}

export const visitHouse: RoomBuilder = (kit) => {
  const { room, spec } = kit;
  const level = clamp(Math.round(spec.level ?? 1), 1, 4);
  const [W, D, H] = SIZES[level - 1]!;
  const shell = { ...shellOf(level), W, D, H };
  const owner = record<OwnerRecord>(spec.owner);
  const petName = localName(owner.petName);
  kit.shell(shell);

  hangPictures(
    room,
    (['landscape', level > 2 ? 'elephant' : 'lotus'] as const).map((art, i) => ({
      art,
      x: (i ? 0.33 : level > 1 ? -0.2 : -0.33) * W,
      y: 0.5 * H + 0.05,
      z: -D / 2 + 0.1,
      ry: 0,
      w: 0.9,
      h: 0.72,
      frame: level > 3 ? 0xc99a2e : 0x5a3a22,
    })),
  );
  room.box([0, H - 0.75, -D / 2 + 0.17], [2.44, 0.52, 0.06], level >= 3 ? GOLD : HALL.teakDark);
  // By a function: a name may hold "$&".
  const title = petName ? Tf('{name} 的家', { name: petName }) : T('别人家');
  kit.sign(room, [0, H - 0.75, -D / 2 + 0.21], [2.28, 0.4], {
    sheet: [512, 90],
    background: '#efe2c0',
    lines: [{ text: title, size: 52, color: '#5a2a10', y: 45 }],
  });
  // With the name it is nobody's row: it stays as it is.
  const trade = petName ? (Tf('{name}（面对面交易）', { name: petName }) as Word) : '面对面交易';
  kit.interactive(
    'host_pet',
    kit.fns(['trade', 'visit']),
    HOST,
    (place) => hostPet(kit, place, petColor(owner, UNKNOWN_PET)),
    { text: trade, plate: 1.5, title: true },
  );
  const things = [
    kit.interactive(
      'guestbook',
      kit.fns(['visit']),
      // At the wall: what the owner has stands behind it.
      [W / 2 - 0.75, 0, D / 2 - 1.25],
      (place) => guestbook(kit, place),
      { r: [0, -0.95, 0], text: '留言板 · 爪印', plate: 2 },
    ),
  ];
  if (spec.shop)
    things.push(
      kit.interactive(
        'shop_shelf',
        kit.fns(['shop']),
        [-W / 2 + 0.7, 0, D / 2 - 1.2],
        (place) => shopShelf(kit, place, localName(record<ShopRecord>(spec.shop).name)),
        { r: [0, 1.05, 0], text: '店铺货架（买东西）', plate: 2.4 },
      ),
    );
  if (level >= 2)
    things.push(
      kit.interactive('rent_room', kit.fns(['visit']), [0.8, 0, -D / 2 + 0.1], (place) => rentRoom(kit, place), {
        text: '出租房间',
        plate: 2.4,
      }),
    );

  // The visitor at the door, its host, and the columns beside them.
  const people = [
    { id: 'visitor', x: 0, z: D / 2 - 0.75, w: 1.1, d: 1.5, rot: 0 },
    { id: 'host', x: HOST[0], z: HOST[2], w: 0.8, d: 0.8, rot: 0 },
    ...[-1, 1].map((side) => ({ id: 'column', x: side * (W / 2 - 0.25), z: D / 2 - 0.25, w: 0.44, d: 0.44, rot: 0 })),
  ];
  furnish(kit, list(spec.furniture), level, shell, [...people, ...things.map(groundOf)]);

  carpet(room.at([0.3, 0, 0.2]), 2.2, 1.6);
  if (level < 4) swingLantern(kit, [-1.2, H - 0.05, 0.6], { cord: 0.55 });
  else {
    kit.cover((room) => {
      const crystal = room.moving([0, H, 0.3], (part) => chandelier(part, 1, 8, kit.low));
      kit.anim((t) => {
        crystal.rotation.y = 0.06 * Math.sin(0.4 * t);
      });
    });
  }
  return { W, D, H };
};
