/** The town's apartment house: a reception with its keys, and a room to look at behind the screen. */

import { bed } from '../../../art/furniture/beds.ts';
import { cabinet } from '../../../art/furniture/chests.ts';
import { bench, counter, panel, shelf, table } from '../../../art/furniture/joinery.ts';
import { pottedPlant } from '../../../art/furniture/ornaments.ts';
import { carpet, curtain } from '../../../art/furniture/parlour.ts';
import { lotus } from '../../../art/furniture/plants.ts';
import { cup, ink, sheet, teapot } from '../../../art/furniture/tabletop.ts';
import { painting, windowView } from '../../../art/furniture/windows.ts';
import { GOLD, HALL, type Place, U } from '../../../art/kit/place.ts';
import { fan, many, smoke, sway } from '../kit/effects.ts';
import type { RoomBuilder, RoomKit } from '../kit/kit.ts';
import { windowSky } from '../kit/sky.ts';

/**
 * Builds the apartment house as a fixed set of furniture around one shell. Lengths are measured
 * from the middle of the floor, so the side walls stand at x ±5.5 and the back wall at z -3.75.
 * The builder at the end raises the shell first, puts the reception with its desk and key board on
 * the left, and lets sampleRoom fill the right with the bed, cabinet and tea table. Helpers draw
 * into a place with its own origin and turn, while effects such as smoke and fans take room
 * coordinates. The builder hands back the same SIZE that the shell was made from.
 */
const SIZE = { W: 11, D: 7.5, H: 4.2 };
/**
 * One pair for each colour. The rack has four spots, so a fifth colour would land on the spot of
 * the third.
 */
const SLIPPERS = [0xd84a3a, 0x3a7ab0, 0xe8c040, 0x6aa04a] as const;

/** Three leaves of paper, each with a flower. */
function screen(place: Place): void {
  for (let i = 0; i < 3; i++) {
    // The middle leaf stands 0.18 further forward and turns the other way, which gives the zigzag
    // of a folding screen.
    const leaf = place.at([0.55 * (i - 1), 0, i === 1 ? 0.18 : 0], [0, i === 1 ? -0.35 : 0.35, 0]);
    leaf.box([0, 1, 0], [0.46, 1.66, 0.02], 0xefe2c0);
    // One loop makes both posts and both rails: side -1 is the left post and the rail at 0.14,
    // side 1 the right post and the rail at 1.86.
    for (const side of [-1, 1]) {
      leaf.box([0.26 * side, 0.98, 0], [0.05, 1.96, 0.05], HALL.teakDark);
      leaf.box([0, 1 + 0.86 * side, 0], [0.5, 0.07, 0.05], HALL.teakDark);
      leaf.sph([0.26 * side, 1.99, 0], [0.07, 0.07, 0.07], GOLD);
    }
    leaf.box([0, 0.6, 0.012], [0.46, 0.03, 0.01], HALL.teakDark);
    const colour = i === 1 ? 0xc84a3a : 0x7aa04a;
    // A quarter turn about x lays the disc flat against the paper. The leaf's front is at z 0.01,
    // so the flower must sit slightly before it to be seen.
    leaf.cyl([0, 1.2, 0.014], [0.22, 0.012, 0.22], colour, [Math.PI / 2, 0, 0]);
    // Six petals, 60 degrees apart: k = 1 lies 0.06 to the side and 0.104 above the centre.
    for (let k = 0; k < 6; k++) {
      const a = (Math.PI * k) / 3;
      leaf.sph([0.12 * Math.cos(a), 1.2 + 0.12 * Math.sin(a), 0.014], [0.11, 0.11, 0.014], colour);
    }
    leaf.sph([0, 1.2, 0.022], [0.07, 0.07, 0.016], 0xf2d27a);
    leaf.cyl([0.02, 0.92, 0.014], [0.016, 0.4, 0.01], 0x5a7a3a, [0, 0, 0.08]);
    for (const side of [-1, 1])
      leaf.add(U.sph, [0.09 * side, 0.86 + 0.05 * side, 0.014], [0.16, 0.05, 0.012], 0x5a7a3a, [0, 0, 0.5 * side]);
  }
}

/** A key for each room that is free; two are let. */
function keyBoard(kit: RoomKit, place: Place): void {
  panel(place, [2, 1, 0.05], HALL.teakDark, HALL.teak);
  // Two rows of five, counted from the top left. Hook 7 has 7 % 5 = 2 and row 1, so it is at x 0,
  // y -0.19.
  const hooks = Array.from({ length: 10 }, (_, i) => [0.4 * ((i % 5) - 2), 0.26 - 0.45 * Math.floor(i / 5)] as const);
  for (const [x, y] of hooks) {
    place.box([x, y + 0.02, 0.052], [0.16, 0.1, 0.01], HALL.cream);
    place.sph([x, y - 0.05, 0.08], [0.035, 0.035, 0.07], GOLD);
  }
  // Holds hook numbers, not key numbers. With 3 and 7 taken out, eight are left and keys[3] is
  // hook 4.
  const keys = hooks.map((_, i) => i).filter((i) => i !== 3 && i !== 7);
  many(
    kit,
    place,
    keys.map(() => 0xffffff),
    (part) => {
      // The parts hang below the origin, so turning the key about z swings it from its hook and
      // not about its own middle.
      part.add(U.torus, [0, -0.03, 0], [0.07, 0.07, 0.3], HALL.gold);
      part.cyl([0, -0.13, 0], [0.018, 0.16, 0.018], HALL.gold);
      part.box([0.025, -0.19, 0], [0.05, 0.03, 0.014], HALL.gold);
      part.box([-0.035, -0.12, 0.012], [0.06, 0.12, 0.012], 0xb02a1a, [0, 0, -0.2]);
    },
    (key, i, t) => {
      // i counts keys and must go through `keys` to find its hook; used directly it would fill the
      // two empty hooks. The hook number also shifts the swing, so that neighbours do not move in
      // step.
      const hook = keys[i]!;
      key.position.set(hooks[hook]![0], hooks[hook]![1] - 0.05, 0.1);
      key.rotation.z = 0.12 * Math.sin(1.5 * t + hook);
    },
  );
}

function shoeRack(place: Place): void {
  shelf(place, [1.2, 0.66, 0.42], [0.12, 0.42], { back: false });
  // Odd ones go right, the first two on the lower board. The heights 0.15 and 0.45 are 0.03 above
  // the boards of the shelf, so the two sets of numbers must change together.
  SLIPPERS.forEach((colour, i) => {
    const pair = place.at([i % 2 ? 0.28 : -0.28, i < 2 ? 0.15 : 0.45, 0.02]);
    for (const side of [-1, 1]) {
      pair.box([0.07 * side, 0.012, 0], [0.1, 0.024, 0.26], HALL.cream);
      pair.sph([0.07 * side, 0.035, 0.05], [0.11, 0.07, 0.14], colour);
    }
  });
}

function sampleRoom(kit: RoomKit): void {
  const { room } = kit;
  const { W, D } = SIZE;
  kit.interactive('bed', kit.fns(['rest']), [2.75, 0, -2.5], (place) => bed(place, HALL.teak), {
    text: '床（休息）',
    plate: 1.6,
  });
  // Turned inside its own place by a quarter, so that the doors look from the right wall into the
  // room.
  kit.interactive(
    'cabinet',
    kit.fns(['storage']),
    [W / 2 - 0.5, 0, 0.5],
    (place) => cabinet(place.at([0, 0, 0], [0, -Math.PI / 2, 0], 1.08), HALL.teakDark, HALL.teak),
    { text: '柜子（存东西）', plate: 2.3 },
  );
  const tea = room.at([1.75, 0, 0.1]);
  table(tea, [0.9, 0.7, 0.7]);
  tea.cyl([0, 0.706, 0], [0.6, 0.012, 0.6], HALL.cloth);
  teapot(tea.at([0.12, 0.71, -0.04], [0, 0.5, 0]), 0x8a8478, 1.2);
  cup(tea.at([-0.2, 0.71, 0.1]));
  // Given in room coordinates, close to the teapot that stands at about (1.87, 0.71, 0.06). It
  // does not follow the table: whoever moves `tea` has to move these numbers too.
  smoke(kit, [2.09, 0.98, -0.03], { count: 6, spread: 0.06, rise: 0.8, colour: 0xffffff, size: 0.26 });
  painting(room.at([2.9, 2.5, -D / 2 + 0.08]), 1.3, 0.8);

  // The quarter turn makes the window face the room; its own x then runs along the wall, which is
  // why the curtains are set apart by x.
  const light = room.at([W / 2 - 0.09, 1.4, -1], [0, -Math.PI / 2, 0]);
  windowView(light, 1.4, 1.2, { sky: windowSky(kit.night), night: kit.night, flowers: true });
  for (const side of [-1, 1]) {
    const hung = light.moving([0.86 * side, 1.36, 0.16], (part) => curtain(part, 0.42, 1.5, 0xe0b48a), undefined, true);
    // Opposite phases keep the two curtains from swaying as one.
    sway(kit, hung, { amp: 0.05, speed: 0.9, phase: 2.5 * side });
  }
  carpet(room.at([2.8, 0, -1.2]), 2, 0.9, 0x3a6a8a, 0x2f5a78);
}

export const apartment: RoomBuilder = (kit) => {
  const { room } = kit;
  const { W, D, H } = SIZE;
  kit.shell({
    ...SIZE,
    floor: HALL.bamboo,
    wall: 0xe8dcc0,
    wainscot: HALL.teak,
    ceiling: HALL.white,
    trim: HALL.teakDark,
    col: HALL.teak,
  });

  screen(room.at([0.5, 0, -1.9]));
  // The desk offers the three functions of this room together; the bed and the cabinet repeat one
  // each.
  kit.interactive(
    'front_desk',
    kit.fns(['rent_apartment', 'rest', 'storage']),
    [-2.3, 0, -1.4],
    (place) => {
      counter(place, [2.6, 1.06, 0.8], { top: HALL.teakDark, front: HALL.teakLight });
      sheet(place.at([0.35, 1.11, 0.05], [0, 0.15, 0]), [0.46, 0.34]);
      ink(place.at([0.72, 1.11, -0.1]));
      lotus(place.at([-1, 1.11, 0]));
      place.cyl([-0.6, 1.12, 0.15], [0.2, 0.02, 0.2], HALL.teakDark);
      place.sph([-0.6, 1.13, 0.15], [0.17, 0.15, 0.17], GOLD);
      place.sph([-0.6, 1.215, 0.15], [0.03, 0.04, 0.03], GOLD);
      kit.npc(place, [0, 0.15, -0.75], 0xe0b8a0, '房东');
    },
    { text: '前台（租房间）', plate: 0.6 },
  );
  // Shares its x with the desk, so the keys hang on the back wall behind the landlord.
  keyBoard(kit, room.at([-2.3, 2.75, -D / 2 + 0.09]));
  sampleRoom(kit);

  fan(kit, [-2.3, H, 0.4], 0.9);
  fan(kit, [2.5, H, -0.6], 0.8);
  pottedPlant(room.at([-0.55, 0, -1.5], undefined, 1.1));
  pottedPlant(room.at([-5, 0, -3.2], undefined, 1.3));
  carpet(room.at([-1.7, 0, 0.8]), 2.6, 1.5, 0xa8503a, 0x2a6a7a);
  shoeRack(room.at([-W / 2 + 0.35, 0, 1.5], [0, Math.PI / 2, 0]));
  // The guest is placed from the bench and not from the room, so he turns and moves with it.
  const seat = room.at([-3.45, 0, 0.6], [0, 0.95, 0]);
  bench(seat, [1.6, 0.45, 0.5]);
  kit.npc(seat.at([-0.2, 0.45, 0]), [0, -0.25, 0], 0xa8c8e8, '房客');
  for (const x of [-4.6, -1]) kit.lantern([x, H - 0.75, -D / 2 + 0.6]);
  return SIZE;
};
