/** The stage of the festival hall: two dancers before a red curtain. */

import { panel } from '../../../../art/furniture/joinery.ts';
import { GOLD, HALL, type Place, polish, U } from '../../../../art/kit/place.ts';
import { shaded } from '../../../../art/kit/tones.ts';
import { solid } from '../../../../core/shapes.ts';
import { T } from '../../../../services/text/text.ts';
import type { RoomKit } from '../../kit/kit.ts';
import { drum } from './drum.ts';

const FLAT = [Math.PI / 2, 0, 0] as const;

/** Turns and bows to the drum, a tall golden hat on its head. */
function dancer(kit: RoomKit, place: Place, p: readonly [number, number, number], colour: number, phase: number): void {
  const pet = place.moving(
    p,
    (part) => {
      kit.petBlob(part, colour, [0, 0, 0], 0);
      part.cyl([0, 0.62, 0], [0.3, 0.06, 0.3], HALL.gold);
      part.cone([0, 0.78, 0], [0.22, 0.28, 0.22], HALL.gold);
      part.cone([0, 0.98, 0], [0.09, 0.26, 0.09], HALL.gold);
      part.add(U.torus, [0, 0.1, 0], [0.6, 0.6, 1.6], HALL.red, FLAT);
      // Long golden fingernails, as dancers wear them.
      for (const side of [-1, 1])
        part.cone([0.4 * side, 0.3, 0.12], [0.045, 0.2, 0.045], HALL.gold, [0.3, 0, -0.9 * side]);
    },
    undefined,
    true,
  );
  kit.anim((t) => {
    pet.rotation.set(0.15 * Math.sin(3 * t + phase), -0.25 * Math.sign(p[0]) + 0.35 * Math.sin(1.5 * t + phase), 0);
    pet.position.y = p[1] + 0.06 * Math.abs(Math.sin(3 * t + phase));
  });
}

export function stage(kit: RoomKit, place: Place): void {
  place.box([0, 0.34, 0], [5.4, 0.68, 2.6], HALL.teak);
  place.box([0, 0.7, 0], [5.5, 0.05, 2.7], GOLD);
  for (let i = 0; i < 18; i++)
    place.box([(i - 8.5) * 0.3, 0.732, 0], [0.285, 0.02, 2.56], shaded(HALL.teakLight, 0.94 + 0.1 * (i % 3)));
  for (let i = 0; i < 8; i++) {
    const x = (i - 3.5) * 0.66;
    if (Math.abs(x) < 0.9) continue;
    place.box([x, 0.36, 1.31], [0.54, 0.46, 0.02], HALL.redDeep);
    place.add(U.box, [x, 0.36, 1.325], [0.17, 0.17, 0.02], GOLD, [0, 0, Math.PI / 4]);
  }
  for (let i = 0; i < 3; i++)
    place.box(
      [0, 0.115 + 0.23 * i * 0.5, 1.9 - 0.22 * i],
      [1.6, 0.23 * (i + 1), 0.24],
      i % 2 ? HALL.teak : HALL.teakLight,
    );

  // The curtain hangs in folds below a gilded crest.
  place.box([0, 2.35, -1.24], [5.4, 3.3, 0.05], 0x7a1414);
  for (let i = 0; i < 27; i++) place.cyl([(i - 13) * 0.2, 2.3, -1.2], [0.2, 3.2, 0.13], i % 2 ? 0x9a1a1a : 0xa82420);
  place.box([0, 3.95, -1.12], [5.6, 0.14, 0.2], GOLD);
  for (let i = 0; i < 7; i++) {
    const x = 0.8 * (i - 3);
    place.add(U.cone4, [x, 4.16, -1.12], [0.72, 0.4 + 0.06 * (3 - Math.abs(i - 3)), 0.12], GOLD);
    place.add(U.cone4, [x, 4.1, -1.06], [0.4, 0.22, 0.08], HALL.red);
  }
  for (let i = 0; i < 9; i++) {
    const x = 0.62 * (i - 4);
    place.cyl([x, 3.8, -1.06], [0.62, 0.05, 0.5], i % 2 ? HALL.gold : 0xc02a22, FLAT);
  }
  for (const side of [-1, 1]) {
    const post = place.at([2.6 * side, 0, 1.1]);
    post.cyl([0, 1.95, 0], [0.22, 2.5, 0.22], HALL.red);
    for (const [y, w] of [
      [0.78, 0.34],
      [0.88, 0.28],
      [3.1, 0.28],
      [3.2, 0.36],
    ] as const)
      post.cyl([0, y, 0], [w, 0.08, w], GOLD);
    post.cone([0, 3.45, 0], [0.26, 0.44, 0.26], GOLD);
    // Flowers in vases at the feet.
    const vase = place.at([2.2 * side, 0.74, 1]);
    vase.sph([0, 0.12, 0], [0.24, 0.24, 0.24], polish(0x2f5a8a));
    for (let i = 0; i < 9; i++)
      vase.add(
        solid(20),
        [0.13 * Math.cos(2.4 * i) * (i ? 1 : 0), 0.34 - 0.02 * (i % 4), 0.13 * Math.sin(2.4 * i) * (i ? 1 : 0)],
        [0.14, 0.12, 0.14],
        [0xf2c040, 0xe84a6a, 0xffffff][i % 3]!,
      );
  }
  dancer(kit, place, [-0.85, 0.745, 0.35], 0xf2a3b8, 0);
  dancer(kit, place, [0.85, 0.745, 0.35], 0xe8c25a, 1.5);
  drum(place.at([1.95, 0.74, -0.4]));
  panel(place.at([0, 3.2, -1.14]), [3.3, 0.72, 0.05], HALL.teakDark, GOLD);
  kit.sign(place, [0, 3.2, -1.07], [3.16, 0.58], {
    sheet: [420, 77],
    background: '#7a1e14',
    lines: [{ text: T('节日活动'), size: 58, color: '#f2d27a', y: 41 }],
  });
  kit.glow([0, 2.2, -2], 0.5, 2.4);
}
