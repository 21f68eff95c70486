/** Inside the white pagoda: a stupa that visitors walk around, and a table for flowers and incense. */

import { cushion } from '../../../../art/furniture/joinery.ts';
import { lotusBloom } from '../../../../art/furniture/plants.ts';
import { seatedFigure } from '../../../../art/furniture/shrine.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { archTop } from '../../../../art/kit/shapes.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { cylinder, solid } from '../../../../core/shapes.ts';
import { hold, motes, smoke } from '../../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';

/**
 * The room is centred on its origin, so x runs from -5 to 5 and z from -4 to 4. The shell and the
 * returned size both come from here. Niches and murals follow W and D, but most other positions
 * are plain numbers and have to be moved by hand.
 */
const SIZE = { W: 10, D: 8, H: 5.5 };
const PLASTER = polish(0xf6f2ea);
const SAFFRON = 0xe8862a;
const MARIGOLD = [0xf2c040, 0xf08a3a] as const;
/** The middle of the walk around the stupa. */
const MIDDLE = -1.2;
const TURN = 2 * Math.PI;
/**
 * A quarter turn about x. It lays an upright torus down as a level ring, and in the mural it turns
 * a cylinder so that its round face looks into the room.
 */
const FLAT = [Math.PI / 2, 0, 0] as const;

/**
 * Points start on the +x axis and go towards +z. Point number count would fall on point 0 again,
 * so a loop has to stop one before it.
 */
const circle = (i: number, count: number, r: number, y = 0): [number, number, number] => [
  r * Math.cos((TURN * i) / count),
  y,
  r * Math.sin((TURN * i) / count),
];

function stupa(place: Place): void {
  // Each step is 0.3 high and starts where the last one ends, so the base is 0.9 high. The gold
  // rim is a little wider than its step and rises 0.005 above it, which keeps their surfaces
  // apart.
  for (const [y, w] of [
    [0.15, 2.4],
    [0.45, 2],
    [0.75, 1.6],
  ] as const) {
    place.cyl([0, y, 0], [w, 0.3, w], PLASTER);
    place.cyl([0, y + 0.13, 0], [w + 0.06, 0.05, w + 0.06], GOLD);
    place.cyl([0, y - 0.11, 0], [w + 0.05, 0.06, w + 0.05], 0xe4dccc);
  }
  for (let i = 0; i < 24; i++) {
    // The angle is negative because a positive turn about y would carry +x towards -z. This way
    // the petals go round in the same direction as circle does.
    const petal = place.at([0, 0.95, 0], [0, (-TURN * i) / 24, 0]);
    petal.add(U.sph, [0.73, 0.02, 0], [0.07, 0.22, 0.19], i % 2 ? 0xf0a0b8 : 0xf8c8d4, [0, 0, -0.45]);
  }
  // The bell swings out at its foot.
  for (const [y, h, w, top] of [
    [1.02, 0.16, 1.46, 0.93],
    [1.22, 0.24, 1.36, 0.93],
    [1.5, 0.32, 1.265, 0.96],
  ] as const)
    place.add(cylinder(28, top), [0, y, 0], [w, h, w], PLASTER);
  // The dome reaches from 0.93 to 2.39, so its lower part is sunk into the rings of the bell and
  // its top ends inside the white box above.
  place.sph([0, 1.66, 0], [1.22, 1.46, 1.22], PLASTER);
  for (const y of [1.1, 1.66])
    place.add(U.torus, [0, y, 0], [y > 1.2 ? 1.2 : 1.4, y > 1.2 ? 1.2 : 1.4, 0.5], GOLD, FLAT);
  // A garland around its shoulders.
  for (let i = 0; i < 36; i++) {
    // Only x and z are taken from the ring, as the height is worked out below. The sine is zero at
    // every sixth bead, so 36 beads hang in six equal swags: bead 0 is at 1.62 and bead 3 at 1.51.
    // The count has to stay a multiple of 12, or the swags or the two colours won't meet at the
    // seam.
    const [x, , z] = circle(i, 36, 0.645);
    place.add(
      solid(20),
      [x, 1.62 - 0.11 * Math.abs(Math.sin((Math.PI * i) / 6)), z],
      [0.12, 0.11, 0.12],
      MARIGOLD[i % 2]!,
    );
  }
  place.box([0, 2.45, 0], [0.62, 0.3, 0.62], PLASTER);
  for (const [y, w] of [
    [2.32, 0.7],
    [2.62, 0.76],
  ] as const)
    place.box([0, y, 0], [w, 0.06, w], GOLD);
  // Discs shrink from 0.46 to 0.19 as they rise. Each disc is 0.1 high and each neck 0.08, at
  // steps of 0.16, so neighbours overlap by 0.01 and the spire has no gaps. The cone above starts
  // at 3.79, just inside the last neck, so a change in the number of rings has to move it too.
  for (let i = 0; i < 7; i++) {
    const w = 0.46 - 0.045 * i;
    place.cyl([0, 2.72 + 0.16 * i, 0], [w, 0.1, w], GOLD);
    place.cyl([0, 2.8 + 0.16 * i, 0], [0.7 * w, 0.08, 0.7 * w], GOLD);
  }
  place.cone([0, 4.1, 0], [0.15, 0.62, 0.15], GOLD);
  place.sph([0, 4.45, 0], [0.12, 0.14, 0.12], glow(0xfff0c0, 0.5));
}

function stoneLamp(place: Place): void {
  place.cyl([0, 0.04, 0], [0.34, 0.08, 0.34], HALL.stone);
  place.cyl([0, 0.32, 0], [0.14, 0.5, 0.14], HALL.stone);
  place.box([0, 0.57, 0], [0.34, 0.05, 0.34], HALL.stone);
  // The glowing block spans 0.6 to 0.78. The corner posts are 0.01 taller, so they meet the slab
  // below and the roof above.
  place.box([0, 0.69, 0], [0.22, 0.18, 0.22], glow(0xffe0a0, 0.6));
  for (const x of [-0.11, 0.11])
    for (const z of [-0.11, 0.11]) place.box([x, 0.69, z], [0.035, 0.19, 0.035], HALL.stone);
  place.add(U.cone4, [0, 0.87, 0], [0.46, 0.18, 0.46], shaded(HALL.stone, 0.9));
  place.sph([0, 0.98, 0], [0.08, 0.08, 0.08], HALL.stone);
}

function offerings(place: Place): void {
  place.box([0, 0.4, 0], [1.8, 0.72, 0.6], HALL.red);
  place.box([0, 0.05, 0], [1.9, 0.1, 0.68], HALL.redDeep);
  place.box([0, 0.8, 0], [1.96, 0.06, 0.72], GOLD);
  // The front of the table is at z 0.3. The panels stand out to 0.311 and the gold squares to
  // 0.322, so that no two faces share a depth and flicker.
  for (let i = -1; i <= 1; i++) {
    place.box([0.58 * i, 0.42, 0.305], [0.5, 0.5, 0.012], HALL.redDeep);
    place.add(U.box, [0.58 * i, 0.42, 0.312], [0.16, 0.16, 0.02], GOLD, [0, 0, Math.PI / 4]);
  }
  const brass = polish(HALL.brass);
  place.cyl([0, 0.85, 0.02], [0.2, 0.05, 0.2], brass);
  place.sph([0, 0.96, 0.02], [0.34, 0.2, 0.34], brass);
  place.cyl([0, 1.05, 0.02], [0.3, 0.05, 0.3], GOLD);
  for (const side of [-1, 1]) place.add(U.torus, [0.18 * side, 1.02, 0.02], [0.12, 0.14, 0.6], GOLD);
  for (let i = -1; i <= 1; i++) {
    // The origin is at the rim of the burner, so the lean fans the sticks out from there, and each
    // ember stays on the tip of its stick.
    const stick = place.at([0.06 * i, 1.05, 0.02], [0, 0, -0.1 * i]);
    stick.cyl([0, 0.2, 0], [0.014, 0.44, 0.014], 0xc0502a);
    stick.sph([0, 0.43, 0], [0.03, 0.04, 0.03], glow(0xffa040, 1));
  }
  for (const side of [-1, 1]) {
    place.cyl([0.78 * side, 0.86, 0], [0.2, 0.05, 0.2], GOLD);
    place.cyl([0.78 * side, 1, 0], [0.11, 0.26, 0.11], HALL.white);
    place.sph([0.78 * side, 1.19, 0], [0.055, 0.13, 0.055], glow(0xffc060, 1.2));
    const vase = place.at([0.46 * side, 0.83, -0.06]);
    vase.cyl([0, 0.02, 0], [0.13, 0.04, 0.13], GOLD);
    vase.sph([0, 0.12, 0], [0.19, 0.2, 0.19], GOLD);
    vase.cyl([0, 0.24, 0], [0.11, 0.08, 0.11], GOLD);
    for (let i = 0; i < 5; i++) {
      const a = 1.26 * i;
      // Flower 0 stands in the middle and higher than the rest. The others are about a fifth of a
      // turn apart, starting at 1.26, and their stems stand at half the distance of the blooms, so
      // the bunch widens upwards.
      const [x, z] = i ? [0.11 * Math.cos(a), 0.11 * Math.sin(a)] : [0, 0];
      vase.cyl([0.5 * x, 0.33, 0.5 * z], [0.014, 0.16, 0.014], 0x4f7d3a);
      vase.sph([x, i ? 0.4 : 0.46, z], [0.13, 0.11, 0.13], [0xf0a030, 0xf6f4ee, 0xd84a6a][i % 3]!);
    }
  }
  // Wreaths that visitors have laid down.
  for (const [x, colour] of [
    [-0.22, 0xf6f4ee],
    [0.24, MARIGOLD[0]],
  ] as const)
    place.add(U.torus, [x, 0.85, 0.22], [0.17, 0.17, 1.4], colour, FLAT);
}

function niche(place: Place): void {
  place.box([0, 0, 0.06], [1, 1.1, 0.12], HALL.red);
  place.add(archTop(), [0, 0.55, 0.06], [1, 0.9, 0.12], HALL.red);
  place.box([0, -0.02, 0.115], [0.8, 0.98, 0.03], 0x5a2a10);
  place.add(archTop(), [0, 0.47, 0.115], [0.8, 0.72, 0.03], 0x5a2a10);
  place.box([0, -0.56, 0.22], [1.1, 0.08, 0.42], GOLD);
  place.cone([0, 1.08, 0.06], [0.1, 0.2, 0.1], GOLD);
  // The gold shelf is 0.08 high and centred at -0.56, so its top is at -0.52. The figure's origin
  // is put exactly there.
  seatedFigure(place.at([0, -0.52, 0.24], undefined, 0.95));
}

function mural(place: Place, colour: number): void {
  place.box([0, 0, 0.03], [2.2, 1.5, 0.06], GOLD);
  place.box([0, 0, 0.065], [2, 1.3, 0.02], colour);
  // The picture is built in thin layers towards the viewer: frame to 0.06, panel to 0.075, this
  // disc to 0.084 and the rays to 0.085. A new layer needs a depth of its own, or it will be
  // hidden or flicker.
  place.cyl([0, 0.12, 0.078], [0.92, 0.012, 0.92], shaded(colour, 1.7), FLAT);
  for (let i = 0; i < 16; i++) {
    const a = (TURN * i) / 16;
    // Turning each bar by its own angle makes its long side point away from the centre of the
    // disc.
    place.box([0.56 * Math.cos(a), 0.12 + 0.56 * Math.sin(a), 0.08], [0.14, 0.024, 0.01], GOLD, [0, 0, a]);
  }
  const gold = place.at([0, -0.3, 0.085]);
  for (const [y, w, h] of [
    [0.07, 0.72, 0.17],
    [0.3, 0.38, 0.48],
    [0.64, 0.24, 0.28],
    [0.8, 0.12, 0.1],
  ] as const)
    gold.sph([0, y, 0], [w, h, 0.04], GOLD);
  gold.cone([0, 0.91, 0], [0.06, 0.16, 0.03], GOLD);
  // Seven flowers run from x -0.84 to 0.84. The outer petals are shifted to the side they lean to,
  // so that each group of three opens like a fan.
  for (let i = 0; i < 7; i++) {
    const x = 0.28 * (i - 3);
    for (const lean of [-0.6, 0, 0.6])
      place.add(U.sph, [x + 0.05 * Math.sin(lean), -0.5, 0.08], [0.06, 0.15, 0.02], 0xf0a0b8, [0, 0, -lean]);
  }
}

function lotusJar(place: Place): void {
  const glaze = polish(0x4a6a7a);
  place.cyl([0, 0.04, 0], [0.46, 0.08, 0.46], glaze);
  place.sph([0, 0.36, 0], [0.78, 0.66, 0.78], glaze);
  place.cyl([0, 0.64, 0], [0.72, 0.1, 0.72], glaze);
  // The jar is made of solid pieces, so the water is a thin disc that has to show above the top of
  // the rim at 0.69. It reaches 0.699, and the leaves lie higher still, at 0.707.
  place.cyl([0, 0.694, 0], [0.62, 0.01, 0.62], 0x3a6a5a);
  for (const [x, z, w] of [
    [-0.16, -0.12, 0.26],
    [0.18, 0.1, 0.24],
    [-0.12, 0.18, 0.2],
  ] as const)
    place.cyl([x, 0.702, z], [w, 0.01, w], 0x5f9a46);
  for (const [x, y, z, w, colour] of [
    [-0.14, 0.72, 0.02, 0.3, 0xf0a0b8],
    [0.14, 0.72, -0.1, 0.26, 0xf8f0f0],
    [0.08, 0.71, 0.17, 0.24, 0xf0a0b8],
  ] as const)
    lotusBloom(place.at([x, y, z], undefined, w), colour);
}

function monk(kit: RoomKit): void {
  // The colour 0xe0a070 is repeated on the small sphere in front of the robe, so change both
  // together.
  const man = kit.npc(kit.room.at([2, 0, 0.05], [0, -1.6, 0]), [0, -0.25, 0], 0xe0a070, '僧人');
  man.place.add(cylinder(14, 0.78), [0, 0.145, 0], [0.63, 0.25, 0.58], SAFFRON);
  hold(man, [0, 0, 0], (part) => {
    part.cyl([0, 0.19, 0], [0.56, 0.13, 0.52], SAFFRON);
    for (const side of [-1, 1]) part.sph([0.27 * side, 0.25, 0.06], [0.19, 0.2, 0.2], SAFFRON);
    part.sph([0, 0.17, 0.3], [0.2, 0.14, 0.14], 0xe0a070);
  });
}

/** Marigolds on two lines across the room. */
function garlands(room: Place): void {
  // The 45 beads include both ends, from x -4.6 to 4.6. The sine is zero at every eleventh step,
  // which gives four swags between 5.1 and about 4.88 high.
  for (const z of [1, -2.2])
    for (let i = 0; i < 45; i++)
      room.add(
        solid(20),
        [-4.6 + (9.2 * i) / 44, SIZE.H - 0.4 - 0.22 * Math.abs(Math.sin((Math.PI * i) / 11)), z],
        [0.16, 0.15, 0.16],
        MARIGOLD[i % 2]!,
      );
}

export const pagoda: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D } = SIZE;
  kit.shell(
    {
      ...SIZE,
      floor: 0xd8d0c0,
      wall: 0xf2ece0,
      wainscot: 0xe0d8c8,
      ceiling: 0xe8e0d0,
      trim: HALL.gold,
      col: 0xf2ece0,
    },
    true,
  );
  kit.interactive('stupa', kit.fns(['worship']), [0, 0, MIDDLE], stupa, { text: '白塔（绕塔礼佛）', plate: 4.7 });
  // Sharing MIDDLE with the stupa keeps the ring of tiles centred on it if the stupa is moved. The
  // lamps below use it as well.
  const walk = room.at([0, 0, MIDDLE]);
  // Tiles reach from 1.84 to 2.36 from the centre, clear of the base with its radius of about 1.2.
  // An even number lets the two colours alternate all the way round.
  for (let i = 0; i < 24; i++) {
    const tile = walk.at([0, 0, 0], [0, (-TURN * i) / 24, 0]);
    tile.box([2.1, 0.012, 0], [0.52, 0.02, 0.5], i % 2 ? 0xc89a58 : 0xb8823e);
    tile.add(U.box, [2.1, 0.024, 0], [0.16, 0.008, 0.16], HALL.cream, [0, Math.PI / 4, 0]);
  }
  // The offset of 0.26 sets one lamp in front of the table: for i = 1 the point is about x 0.67, z
  // 1.29, and it is skipped. The other five stay below z 1 and are built.
  for (let i = 0; i < 6; i++) {
    const a = (TURN * i) / 6 + 0.26;
    const [x, z] = [2.58 * Math.cos(a), MIDDLE + 2.58 * Math.sin(a)];
    // The way to the table stays free.
    if (z > 1) continue;
    stoneLamp(room.at([x, 0, z]));
    kit.glow([x, 0.7, z], 0.5, 1);
  }
  kit.interactive('offering', kit.fns(['worship']), [0, 0, 1.7], offerings, { text: '供桌（上香献花）', plate: 1.9 });
  // This position is in room coordinates and doesn't follow the table. It is just above the
  // incense tips, at 1.05 + 0.43 = 1.48, with z 1.7 + 0.02. The two glows below match the candle
  // flames in the same way.
  smoke(kit, [0, 1.5, 1.72], { count: 7, spread: 0.08, rise: 1.3, colour: 0xe8e4dc, size: 0.3 });
  for (const side of [-1, 1]) {
    kit.glow([0.78 * side, 1.2, 1.7], 0.4, 0.9);
    cushion(room.at([1.6 * side, 0, 2.5]), [0.72, 0.15, 0.54], 0xc0402a);
    // The turn depends on the side, so that the front of each niche, its local +z, points into the
    // room from either wall.
    niche(room.at([side * (W / 2 - 0.11), 1.62, -2.42], [0, (-side * Math.PI) / 2, 0]));
    for (const z of [-3.45, 2.5]) lotusJar(room.at([4.2 * side, 0, z]));
  }
  room.box([0, 0.01, 3.2], [1.3, 0.02, 3.2], 0xa82a22);
  // The stripes reach 0.026 and the carpet 0.02, so the gold stays visible on top.
  for (const side of [-1, 1]) room.box([0.56 * side, 0.016, 3.2], [0.06, 0.02, 3.2], HALL.gold);
  for (const [x, colour] of [
    [-3.1, 0x2a4a6a],
    [0, 0x6a2a2a],
    [3.1, 0x2a5a3a],
  ] as const)
    mural(room.at([x, 2.7, -D / 2 + 0.09]), colour);
  kit.cover(garlands);
  monk(kit);
  motes(kit, [0, 2.6, -0.5], [7, 3, 5], 18, 0xfff0c0);
  return SIZE;
};
