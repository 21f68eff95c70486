/** The hut at the mine: the tunnel with its cart, lamps to take along, and a table where ore is sold. */

import { barrel } from '../../../../art/furniture/goods.ts';
import { counter, shelf } from '../../../../art/furniture/joinery.ts';
import { balance } from '../../../../art/furniture/tabletop.ts';
import { IRON, STEEL } from '../../../../art/furniture/tools.ts';
import { glow } from '../../../../art/kit/glow.ts';
import { HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { tileHash } from '../../../../core/random.ts';
import { solid } from '../../../../core/shapes.ts';
import { hold, motes, oilLamps, smoke, sway, swingLantern } from '../../kit/effects.ts';
import { grindstone } from '../../kit/grindstone.ts';
import type { RoomBuilder, RoomKit } from '../../kit/kit.ts';

const SIZE = { W: 11, D: 8, H: 4.4 };
const TIMBER = 0x5a3a1e;
const ROCK = [0x7a746a, 0x6a645a, 0x88827a] as const;
/**
 * The counter shows all of these. The load of the cart picks with i % 3 and so takes just the
 * first three.
 */
const ORES = [0x8a6a5a, 0xb08a5a, 0xd8b040, 0x9aa0a8] as const;
/**
 * Size of the way in. The stones keep clear of it and the tunnel is drawn to it, so both follow a
 * change.
 */
const MOUTH = { w: 2.4, h: 2.6 };

/** Rough stone on three walls; the way into the tunnel stays free. */
function rocks(room: Place): void {
  const { W, D, H } = SIZE;
  // Covers one wall with a loose grid of stones. x runs along the wall from its middle and y up
  // from the floor; free tells whether the middle of a stone may lie there. The seed gives each
  // wall its own pattern. A stone uses seed to seed + 5, so the walls need seeds at least 6 apart.
  const block = (wall: Place, length: number, seed: number, free: (x: number, y: number) => boolean) => {
    // Columns follow the length: 11 / 0.85 gives 13 for the back wall and 8 / 0.85 gives 9 for a
    // side wall. The rows are fixed and stretch with H.
    const [columns, rows] = [Math.round(length / 0.85), 6];
    for (let i = 0; i < columns; i++)
      for (let j = 0; j < rows; j++) {
        // Odd rows are shifted by half a stone, as in masonry, and the hash then moves each stone
        // a little more.
        const x = (i + 0.5 * (j % 2) + 0.2 + 0.3 * tileHash(i, j, seed)) * (length / columns) - length / 2;
        const y = (j + 0.5 + 0.3 * (tileHash(i, j, seed + 1) - 0.5)) * (H / rows);
        if (!free(x, y)) continue;
        const [w, h] = [1 + 0.35 * tileHash(i, j, seed + 2), 0.75 + 0.3 * tileHash(i, j, seed + 3)];
        // A step along the row adds 1 and a step up adds 2, so direct neighbours never get the
        // same tone of rock.
        const tone = shaded(ROCK[(i + 2 * j) % 3]!, 0.9 + 0.2 * tileHash(i, j, seed + 4));
        wall.add(solid(), [x, y, 0.02], [w, h, 0.34], tone, [0, 0, 2 * tileHash(i, j, seed + 5)]);
      }
  };
  const { w, h } = MOUTH;
  // The test looks at the middle of a stone, so the gap is wider than the mouth: 1.7 to either
  // side and 3.2 high. The margin makes room for the half of a stone that sticks out, and for the
  // timber frame.
  block(room.at([0, 0, -D / 2 + 0.08]), W, 11, (x, y) => Math.abs(x) > w / 2 + 0.5 || y > h + 0.6);
  for (const side of [-1, 1]) {
    // Both walls are turned to face inwards, so their x axes run in opposite directions. That is
    // why the test for the window takes the side into account: the gap, 3 wide and 2.4 high, lies
    // at the same z of 0.96 on both.
    const wall = room.at([side * (W / 2 - 0.08), 0, 0], [0, (-side * Math.PI) / 2, 0]);
    // Clear of the window.
    block(wall, D, side > 0 ? 21 : 31, (x, y) => Math.abs(x + 0.12 * D * -side) > 1.5 || Math.abs(y - 0.55 * H) > 1.2);
  }
}

function supports({ room, cover }: RoomKit): void {
  const { H } = SIZE;
  for (const side of [-1, 1]) {
    const post = room.at([4.85 * side, 0, -0.6]);
    post.box([0, H / 2, 0], [0.3, H, 0.3], TIMBER);
    for (const y of [0.5, H - 1.2]) post.box([0, y, 0], [0.33, 0.06, 0.33], IRON);
  }
  // The posts go straight into the room, while the beam and its braces are handed to cover. The
  // braces lean inwards at the top, from the posts up to the beam.
  cover((roof) => {
    roof.box([0, H - 0.2, -0.6], [10.4, 0.32, 0.32], TIMBER);
    for (const side of [-1, 1]) roof.box([4.43 * side, H - 0.72, -0.6], [0.18, 1.1, 0.2], TIMBER, [0, 0, 0.78 * side]);
  });
}

/** The prop's origin lies in the mouth, on the floor. */
function tunnel(kit: RoomKit, place: Place): void {
  const { w, h } = MOUTH;
  place.box([0, h / 2, 0.02], [w, h, 0.02], 0x0a0806);
  // Frames that get smaller and darker lead the eye into the mountain, to a lamp far away.
  for (let i = 1; i < 5; i++) {
    const far = 1 - 0.2 * i;
    // The frame's foot rises as it shrinks, so the floor of the tunnel seems to climb towards a
    // point 0.62 up. For i = 1 the frame is 1.92 wide, 2.08 high and starts at 0.124.
    const [ww, hh, y, colour] = [w * far, h * far, 0.62 * (1 - far), shaded(0x6a4428, 0.62 - 0.12 * i)];
    const z = 0.035 - 0.002 * i;
    for (const side of [-1, 1]) place.box([(side * ww) / 2, y + hh / 2, z], [0.16 * far, hh, 0.004], colour);
    place.box([0, y + hh, z], [ww + 0.2 * far, 0.16 * far, 0.005], colour);
    place.sph([0.36 * ww, y + 0.86 * hh, z + 0.004], [0.09 * far, 0.11 * far, 0.01], glow(0xffb050, 1.2 - 0.15 * i));
  }
  place.sph([0, 1, 0.036], [0.09, 0.11, 0.006], glow(0xffb050, 0.5));
  for (const side of [-1, 1]) {
    place.box([1.34 * side, 1.35, 0.14], [0.3, 2.7, 0.3], 0x6a4428);
    place.box([1.34 * side, 0.3, 0.14], [0.33, 0.08, 0.33], IRON);
  }
  place.box([0, 2.78, 0.16], [3.3, 0.32, 0.34], 0x6a4428);
  for (const side of [-1, 1]) place.sph([1.2 * side, 2.78, 0.34], [0.09, 0.09, 0.05], IRON);
  // Seven sleepers from 0.4 to 4, under rails that run from the wall out to 4.2.
  for (let i = 0; i < 7; i++) place.box([0, 0.03, 0.4 + 0.6 * i], [1.3, 0.06, 0.2], shaded(TIMBER, i % 2 ? 1.1 : 0.9));
  for (const side of [-1, 1]) {
    place.box([0.45 * side, 0.1, 2.1], [0.07, 0.09, 4.2], STEEL);
    place.box([0.45 * side, 0.07, 2.1], [0.13, 0.03, 4.2], IRON);
  }
  // Where the rails end.
  place.box([0, 0.22, 4.25], [1.2, 0.16, 0.16], TIMBER);
  const cart = place.moving(
    [0, 0, 0],
    (part) => {
      const iron = polish(0x5a4a3a);
      part.box([0, 0.5, 0], [0.82, 0.46, 1], iron);
      for (const y of [0.3, 0.72]) part.box([0, y, 0], [0.88, 0.06, 1.06], IRON);
      for (const x of [-1, 1])
        for (const z of [-0.3, 0.3]) {
          part.cyl([0.43 * x, 0.25, z], [0.28, 0.07, 0.28], 0x2a2622, [0, 0, Math.PI / 2]);
          part.cyl([0.47 * x, 0.25, z], [0.1, 0.03, 0.1], HALL.brass, [0, 0, Math.PI / 2]);
        }
      for (let i = 0; i < 11; i++) {
        // The ore is heaped in a spiral: the first lump lies in the middle on top, and later ones
        // lie further out and 0.02 lower each. The factors 0.9 and 1.15 stretch the round to the
        // longer shape of the cart.
        const a = 2.4 * i;
        const r = 0.1 * Math.sqrt(i);
        part.add(
          solid(),
          [0.9 * r * Math.cos(a), 0.84 - 0.02 * i, 1.15 * r * Math.sin(a)],
          [0.26, 0.24, 0.26],
          ORES[i % 3]!,
          [i, a, 0],
        );
      }
    },
    undefined,
    true,
  );
  kit.anim((t) => {
    // Runs from 0.55 to 3.55. The cart reaches 0.53 to front and back, so it turns at 4.08, just
    // before the beam at the end of the rails. Lengthen the run and the rails together.
    cart.position.z = 0.55 + 1.5 * (Math.sin(0.25 * t) + 1);
  });
}

function lampRack(kit: RoomKit, place: Place): void {
  shelf(place, [2.2, 1.95, 0.5], [0.9, 1.55], { wood: TIMBER, boards: 0x7a5028, back: false });
  for (const [i, x] of [-0.6, 0.05, 0.65].entries()) {
    const helmet = place.at([x, 0.2, 0.02]);
    helmet.sph([0, 0.02, 0], [0.36, 0.34, 0.4], [0xe8b030, 0xc86a2a, 0xe8b030][i]!);
    helmet.cyl([0, 0.02, 0], [0.46, 0.03, 0.5], 0xc89020);
    helmet.cyl([0, 0.1, 0.19], [0.1, 0.05, 0.1], HALL.white, [Math.PI / 2, 0, 0]);
  }
  place.box([0, 0.12, 0], [2.05, 0.05, 0.46], 0x7a5028);
  // Eight places in two rows of four. The heights 0.93 and 1.58 are 0.03 above the two boards of
  // the shelf, so they have to change with those.
  const spots = [0, 1].flatMap((row) => [0, 1, 2, 3].map((i) => [-0.72 + 0.48 * i, 0.93 + 0.65 * row, 0.02] as const));
  oilLamps(kit, place, spots);
}

function pick(place: Place): void {
  place.cyl([0, -0.1, 0], [0.05, 0.9, 0.05], HALL.teakLight);
  // The points are turned a little past the level, so both tips drop slightly as on a curved head.
  for (const side of [-1, 1]) place.add(U.cone4, [0.2 * side, 0.33, 0], [0.1, 0.42, 0.09], STEEL, [0, 0, -side * 1.75]);
  place.box([0, 0.35, 0], [0.14, 0.11, 0.1], IRON);
}

export const mineHut: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: 0x5a524a,
    wall: 0x6a645a,
    wainscot: 0x4a453e,
    ceiling: 0x3a3530,
    trim: 0x3a2a1a,
    col: TIMBER,
  });
  rocks(room);
  supports(kit);
  kit.interactive('tunnel', kit.fns(['cave']), [0, 0, -D / 2 + 0.16], (place) => tunnel(kit, place), {
    text: '进洞挖矿（分层）',
    plate: 3.1,
  });
  // Mist in front of the mouth, given in the room's measures; it does not move along with the
  // tunnel.
  smoke(kit, [0, 0.3, -3.3], { count: 6, spread: 0.6, rise: 0.8, colour: 0x9a9a9a, size: 0.7 });
  kit.interactive(
    'lamps',
    kit.fns(['lamp']),
    [-3.25, 0, -2],
    (place) => lampRack(kit, place.at([0, 0, 0], [0, 0.75, 0])),
    { text: '矿灯', plate: 2.2 },
  );
  // Shines from where the lamp rack stands, but is not tied to it.
  kit.fireLight([-2.8, 1.5, -1.2], 4);
  kit.interactive(
    'grindstone',
    kit.fns(['repair']),
    [2.6, 0, 0.5],
    (place) => {
      grindstone(kit, place, { w: 0.8, way: -1, wood: TIMBER });
      // The pick is held to the stone without a hand. Its small, fast sway is the trembling of the
      // grinding.
      const held = place.moving(
        [0.28, 1.2, 0.05],
        (part) => pick(part.at([0.2, 0.12, 0], [0, 0, -2.2])),
        undefined,
        true,
      );
      sway(kit, held, { amp: 0.03, speed: 9, axis: 'z' });
    },
    { text: '砂轮（修镐）', plate: 1.9 },
  );
  kit.interactive(
    'ore_buyer',
    kit.fns(['buy_local']),
    [2.85, 0, -2.3],
    (place) => {
      counter(place, [2, 0.9, 0.8], { top: HALL.teakDark });
      ORES.forEach((colour, i) => {
        // Four cloths, 0.3 apart and 0.26 wide, from -0.78 to 0.12. That leaves the right end of
        // the counter to the balance.
        const sample = place.at([-0.78 + 0.3 * i, 0.95, 0.14]);
        sample.box([0, 0.015, 0], [0.26, 0.03, 0.26], HALL.cloth);
        // Three lumps round the middle of the cloth, each 0.02 higher than the last and turned by
        // its own k and i, so the heaps differ.
        for (let k = 0; k < 3; k++)
          sample.add(
            solid(),
            [0.05 * Math.cos(2 * k), 0.08 + 0.02 * k, 0.05 * Math.sin(2 * k)],
            [0.15, 0.13, 0.14],
            polish(colour),
            [k, i, k],
          );
      });
      balance(place.at([0.66, 0.95, 0.05]), 0.9);
      const miner = kit.npc(place, [0.05, 0.05, -0.75], 0xb89070, '矿工');
      hold(miner, [0, 0.66, 0.19], (lamp) => {
        lamp.cyl([0, 0, 0], [0.11, 0.08, 0.11], HALL.brass, [Math.PI / 2, 0, 0]);
        lamp.cyl([0, 0, 0.045], [0.085, 0.02, 0.085], glow(0xfff0b0, 1.8), [Math.PI / 2, 0, 0]);
      });
    },
    { r: [0, -0.25, 0], text: '收矿', plate: 2.6 },
  );

  for (const [i, z] of [-0.2, 0.15, 0.5].entries()) {
    // The first place faces away from the side wall, the second leans the tool back against it. In
    // one order the lean is towards the wall whatever the tool's place along it.
    const tool = room.at([W / 2 - 0.5, 0.85, z - 1], [0, -Math.PI / 2, 0]).at([0, 0, 0], [-0.22, 0, 0.06 * (i - 1)]);
    pick(tool.at([0, 0.2, 0], undefined, 1.3));
  }
  barrel(room.at([-1.95, 0, -3.4]), 0.66, 0.95, 0x7a5430);
  // The third number sets all sizes of a boulder. Its middle lies at 0.3 of s and its half height
  // is 0.375, so it is sunk into the floor a little. The same number, times ten and rounded to a
  // whole index, picks the tone.
  for (const [x, z, s] of [
    [-4.6, 0.9, 0.9],
    [-4.1, 1.4, 0.6],
    [-4.7, 1.7, 0.7],
    [-4.35, 1.15, 0.5],
  ] as const)
    room.add(solid(), [x, 0.3 * s, z], [s, 0.75 * s, 0.9 * s], ROCK[Math.round(10 * s) % 3]!, [x, z, 0]);
  // Crystals that fan out from the boulders: the first leans to one side, the third stands upright
  // in both angles and the last leans to the other, each shorter than the one before.
  for (let i = 0; i < 5; i++)
    room.add(
      U.cone4,
      [-4.4 + 0.13 * i, 0.72 - 0.05 * (i % 2), 1.1 + 0.1 * (i % 3)],
      [0.12, 0.42 - 0.05 * i, 0.12],
      glow(0x6ac8e0, 0.5),
      [0.2 * (i - 2), i, 0.3 * (2 - i)],
    );
  motes(kit, [0, 1.5, -0.5], [W - 2, 2.5, D - 2], 18, 0xc8c0b0);
  swingLantern(kit, [0, H - 0.1, 1], { cord: 0.3, colour: 0xd8902a });
  return SIZE;
};
