/** The furniture that belongs to the house and grows with its level. */

import { chest } from '../../../art/furniture/chests.ts';
import { fireplace, kitchen, roundStove } from '../../../art/furniture/hearths.ts';
import { table } from '../../../art/furniture/joinery.ts';
import { chandelier } from '../../../art/furniture/lamps.ts';
import { bookcase, carpet, curtain, teaTable } from '../../../art/furniture/parlour.ts';
import { settee } from '../../../art/furniture/seats.ts';
import { stairDrawers, stairs } from '../../../art/furniture/stairs.ts';
import { hammer, knife, saw } from '../../../art/furniture/tools.ts';
import { HALL, type Place, polish } from '../../../art/kit/place.ts';
import type { Vec3 } from '../../../core/pieces.ts';
import { lantern } from '../kit/fire.ts';
import type { RoomKit, RoomSize } from '../kit/kit.ts';

export interface House extends RoomSize {
  /** 1 to 4. */
  level: number;
  /** Whether the home owns a piece with this word in its id. */
  has(word: string): boolean;
  /** What hangs here goes with the ceiling when one looks in from above. */
  ceiling: Place;
}

export function furnishHouse(kit: RoomKit, house: House): void {
  const { level, W, D } = house;
  const fine = level >= 3;

  cooking(kit, house);
  kit.interactive(
    'chest',
    ['storage'],
    [-W / 2 + 0.7, 0, D / 2 - 1.4],
    (place) => {
      // In the manor the bookcase stands beside them: there they are stacked.
      if (level === 4) {
        chest(place, HALL.red, fine);
        chest(place.at([0, 0.62, 0], undefined, 0.72), HALL.redDeep, fine);
      } else for (let k = 0; k < level; k++) chest(place.at([0, 0, -0.75 * k]), HALL.teak, fine);
    },
    { text: '箱子（仓库）', plate: 1 },
  );
  if (fine)
    kit.interactive('workbench', ['craft'], [W / 2 - 1.2, 0, D / 2 - 1.6], workbench, {
      text: '工作台',
      plate: 1.6,
    });
  if (level === 3) {
    const stair = kit.room.at([-W / 2 + 2.6, 0, -D / 2 + 0.6]);
    stairs(stair);
    stairDrawers(stair);
  }
  if (level === 4) livingRoom(kit, house);
  else for (const side of [-1, 1]) bracketLantern(kit, [side * (W / 2 - 0.25), 2.1, D / 2 - 0.25], -side);
}

/** A lantern on an arm of its column: one that hung from the ceiling would float wherever that is cut away. */
function bracketLantern(kit: RoomKit, [x, y, z]: Vec3, side: number): void {
  const iron = polish(HALL.ink);
  kit.room.box([x + 0.24 * side, y, z], [0.48, 0.035, 0.035], iron);
  kit.room.box([x + 0.2 * side, y - 0.1, z], [0.3, 0.025, 0.025], iron, [0, 0, 0.6 * side]);
  lantern(kit.room.at([x + 0.42 * side, y - 0.48, z], undefined, 0.6), [0, 0, 0]);
  kit.glow([x + 0.42 * side, y - 0.5, z], 0.5, 1.6);
}

function cooking(kit: RoomKit, { level, has, W, D }: House): void {
  const manor = level === 4;
  const at: Vec3 = manor ? [W / 2 - 0.6, 0, 0.45] : [W / 2 - 1, 0, -D / 2 + 0.8];
  let fire: Vec3 = [0, 0, 0];
  const build = (place: Place) => {
    if (level >= 3) fire = kitchen(place);
    else fire = level === 1 ? roundStove(place, 0xa8704c, 0x8a5638) : roundStove(place, HALL.stoneDark, 0x5e5a52);
    kit.flame(place, fire, 0.24, 3);
    if (has('copper_pot')) place.sph([0.4, level >= 3 ? 1.2 : 0.98, 0.2], [0.3, 0.2, 0.3], polish(0xb8703a));
  };
  kit.interactive('stove', ['craft'], at, build, {
    text: '灶台',
    plate: level >= 3 ? 2.3 : 1.4,
    ...(manor && { r: [0, -Math.PI / 2, 0] as Vec3 }),
  });
  const [x, z] = manor ? [at[0] - fire[2] - 0.3, at[2] + fire[0]] : [at[0] + fire[0], at[2] + fire[2] + 0.3];
  kit.fireLight([x, 0.45, z], level >= 3 ? 1.6 : 3);
}

function workbench(place: Place): void {
  table(place, [1.6, 0.86, 0.8], HALL.teakLight, HALL.teakDark);
  place.box([0, 0.3, 0], [1.4, 0.04, 0.6], HALL.teak);
  for (let i = 0; i < 3; i++) place.box([-0.35 + 0.05 * i, 0.36 + 0.06 * i, 0], [0.6, 0.05, 0.5], 0xb98a54);
  const flat = (x: number, z: number, turn: number) => place.at([x, 0.89, z], [-Math.PI / 2, 0, turn]);
  hammer(flat(-0.45, 0.05, 0.5));
  knife(flat(-0.1, 0.2, -1.2));
  saw(flat(0.1, -0.2, 1.5), 0.6);
  place.box([0.45, 0.9, 0.08], [0.5, 0.06, 0.3], 0xc89a62);
  place.box([0.72, 0.82, 0.42], [0.16, 0.14, 0.06], HALL.teak);
  for (let i = 0; i < 5; i++) place.sph([0.2 + 0.09 * i, 0.875, 0.28], [0.07, 0.03, 0.05], 0xe0c08a);
}

function livingRoom(kit: RoomKit, { W, D, H, ceiling }: House): void {
  const { room } = kit;
  carpet(room.at([0, 0, 0.55]), 4.2, 2.8);
  const hearth = room.at([0, 0, -D / 2 + 0.34]);
  kit.flame(hearth, fireplace(hearth), 0.55, 3);
  kit.fireLight([0, 0.6, -D / 2 + 1.2], 5);

  const crystal = ceiling.moving([0, H, 0.3], (part) => chandelier(part, 1.2, 10, kit.low));
  kit.anim((t) => {
    crystal.rotation.y = 0.05 * Math.sin(0.4 * t);
  });
  const aside = { r: [0, Math.PI / 2, 0] as Vec3 };
  kit.interactive('sofa', ['rest'], [-1.75, 0, 0.7], (place) => settee(place, 2.6, 3), {
    ...aside,
    text: '长沙发',
    plate: 1.3,
  });
  settee(room.at([1.75, 0, 0.7], [0, -Math.PI / 2, 0]), 0.82, 1);
  teaTable(room.at([0, 0, 0.7]));
  kit.interactive('bookshelf', ['rest'], [-W / 2 + 0.4, 0, 0.6], bookcase, {
    ...aside,
    text: '书柜',
    plate: 3.1,
  });
  for (const side of [-1, 1])
    curtain(room.at([side * (W / 2 - 0.16), 0.8 * H, -0.27 * D], [0, (-side * Math.PI) / 2, 0]), 0.3, 0.5 * H);
}
