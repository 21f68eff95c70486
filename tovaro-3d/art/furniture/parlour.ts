/** The living room of a manor: what stands around its fire. */

import { GOLD, HALL, type Place, polish, U } from '../kit/place.ts';
import { books, jar } from './goods.ts';
import { lotus } from './plants.ts';
import { cup, teapot } from './tabletop.ts';

/** A carpet with a border and medallions, on the floor. */
export function carpet(place: Place, w: number, d: number, ground = 0x7a1e24, inner = 0x6a1a20): void {
  place.box([0, 0.006, 0], [w, 0.012, d], ground);
  place.box([0, 0.011, 0], [w - 0.3, 0.01, d - 0.3], HALL.gold);
  place.box([0, 0.014, 0], [w - 0.42, 0.01, d - 0.42], inner);
  const flower = (x: number, z: number, s: number) => {
    place.add(U.cyl6, [x, 0.019, z], [s, 0.006, 0.7 * s], 0x2a3a6a);
    place.add(U.cyl6, [x, 0.022, z], [0.66 * s, 0.006, 0.46 * s], HALL.gold);
    place.add(U.cyl6, [x, 0.025, z], [0.4 * s, 0.006, 0.28 * s], ground);
  };
  flower(0, 0, Math.min(w, d) * 0.5);
  for (const sx of [-1, 1]) for (const sz of [-1, 1]) flower(sx * (w / 2 - 0.52), sz * (d / 2 - 0.46), 0.34);
  for (const end of [-1, 1])
    for (let i = 0; i < Math.round(d / 0.14); i++)
      place.box([end * (w / 2 + 0.03), 0.006, (i + 0.5) * 0.14 - d / 2], [0.06, 0.008, 0.05], HALL.cream);
}

/** A low table, laid for tea. */
export function teaTable(place: Place): void {
  const wood = polish(0x4a1e10);
  place.box([0, 0.42, 0], [1.2, 0.05, 0.6], wood);
  place.box([0, 0.37, 0], [1.1, 0.06, 0.5], HALL.teakDark);
  for (const x of [-1, 1])
    for (const z of [-1, 1]) {
      place.cyl([0.52 * x, 0.19, 0.22 * z], [0.05, 0.38, 0.05], GOLD);
      place.sph([0.52 * x, 0.03, 0.22 * z], [0.08, 0.06, 0.08], GOLD);
    }
  place.box([0.2, 0.452, 0.02], [0.5, 0.014, 0.36], GOLD);
  teapot(place.at([0.12, 0.46, -0.02], [0, 0.6, 0]), 0x2f5a8a, 0.9);
  cup(place.at([0.34, 0.46, 0.09]));
  cup(place.at([0.35, 0.46, -0.08]));
  lotus(place.at([-0.34, 0.445, 0], undefined, 0.9));
}

const SPINES = [0x7a1e24, 0x2a4a6a, 0x3a5a3a, 0x8a6a2a, 0x4a2a4a, 0xc8b48a] as const;

/** A bookcase 2 m wide and 2.8 m high, its front +z. */
export function bookcase(place: Place): void {
  const [wood, dark] = [0x4a2a16, 0x3a2010];
  place.box([0, 1.4, -0.25], [1.98, 2.8, 0.05], dark);
  for (const x of [-0.97, 0, 0.97]) place.box([x, 1.4, 0], [0.06, 2.8, 0.55], wood);
  place.box([0, 0.05, 0.01], [2.06, 0.1, 0.57], dark);
  place.box([0, 2.83, 0.02], [2.12, 0.09, 0.6], wood);
  place.box([0, 2.77, 0.28], [2.02, 0.04, 0.03], GOLD);
  for (let row = 0; row < 4; row++) {
    const y = 0.13 + 0.65 * row;
    place.box([0, y - 0.03, 0], [1.96, 0.05, 0.53], wood);
    for (const [i, side] of [-1, 1].entries()) {
      const full = (row + i) % 3 !== 2;
      const spines = Array.from({ length: full ? 8 : 4 }, (_, k) => SPINES[(3 * row + 5 * i + k) % SPINES.length]!);
      const length = full ? 0.84 : 0.4;
      books(place.at([0.485 * side - (full ? 0 : 0.2), y, 0.03]), spines, length, 0.46);
      if (full) continue;
      if (row % 2) jar(place.at([0.485 * side + 0.22, y, 0.05]), 0.24, 0.36, row === 1 ? 0x2f5a8a : 0x8a3a22);
      else teapot(place.at([0.485 * side + 0.22, y, 0.08]), 0x3e6a4a, 1.1);
    }
  }
}

/** A gathered curtain, its rod at the top; `w` wide along x, hanging from the origin. */
export function curtain(place: Place, w: number, h: number, colour = 0x7a1e24): void {
  const folds = Math.max(3, Math.round(w / 0.1));
  for (let i = 0; i < folds; i++) {
    const x = ((i + 0.5) / folds - 0.5) * w;
    place.cyl([x, -h / 2, 0.02 * (i % 2)], [w / folds + 0.03, h, 0.09], colour);
  }
  place.cyl([0, 0.02, 0.01], [0.045, w + 0.14, 0.045], GOLD, [0, 0, Math.PI / 2]);
  for (const side of [-1, 1]) place.sph([side * (w / 2 + 0.08), 0.02, 0.01], [0.08, 0.08, 0.08], GOLD);
  place.box([0, -h + 0.1, 0.055], [w, 0.05, 0.02], HALL.gold);
}
