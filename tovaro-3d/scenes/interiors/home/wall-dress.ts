/** What hangs on the walls of a home. It fades with them. */

import { bundle, jar } from '../../../art/furniture/goods.ts';
import { hangPictures, sideWallArt } from '../../../art/furniture/wall-art.ts';
import { painting, type WindowOptions, windowView } from '../../../art/furniture/windows.ts';
import { HALL, type Place, U } from '../../../art/kit/place.ts';
import { windowSky } from '../kit/sky.ts';
import type { House } from './built-in.ts';
import type { Side } from './walls.ts';

/** Before the wainscot's field, where the wall's face is. */
const FACE = 0.09;

type Hang = (wall: Place, light: Pick<WindowOptions, 'sky' | 'night'>) => void;

/** A straw hat on a nail. */
function hat(place: Place, w: number): void {
  place.cone([0, 0, 0.06], [w, 0.16, w], 0xd8bc7c, [Math.PI / 2, 0, 0]);
  place.add(U.torus, [0, 0, 0.012], [0.98 * w, 0.98 * w, 0.4], 0xa88850);
  place.add(U.torus, [0, 0, 0.07], [0.4 * w, 0.4 * w, 0.4], HALL.red);
}

function shelf(place: Place, w: number, colours: readonly number[]): void {
  place.box([0, 0, 0.12], [w, 0.04, 0.22], HALL.teakDark);
  for (const side of [-1, 1]) place.box([side * 0.4 * w, -0.07, 0.09], [0.04, 0.05, 0.2], HALL.teak, [0.7, 0, 0]);
  colours.forEach((colour, i) => {
    const x = ((i + 0.5) / colours.length - 0.5) * (w - 0.06);
    jar(
      place.at([x, 0.02, 0.12]),
      0.15 + 0.03 * (i % 2),
      0.18 + 0.05 * ((i + 1) % 3),
      colour,
      i % 2 ? { lid: HALL.teakDark } : {},
    );
  });
}

/** Where the posts of this wall stand, by house level. */
export const POSTS: readonly (readonly number[])[] = [
  [-0.35, 1.22],
  [-1.12, 0.72, 1.95],
  [-1.95, 0.6, 2.75],
  [-2.85, -1.05, 1.05, 2.85],
];

/** How windows are made, by house level. */
const FRAMES: readonly Partial<WindowOptions>[] = [
  { shutters: true },
  { arched: true },
  { wood: HALL.teak, shutters: true },
  { wood: 0xe0d4b8, arched: true },
];

const BACK: readonly Hang[] = [
  (wall, light) => {
    windowView(wall.at([-1.45, 1.3, 0]), 0.9, 0.85, { ...light, ...FRAMES[0], flowers: true });
    shelf(wall.at([0.45, 1.45, 0]), 0.9, [0x8a4a2a, 0x2f5a6a, 0xe8dcc0, 0x8a4a2a]);
    hat(wall.at([0.2, 2.15, 0]), 0.5);
    hat(wall.at([0.72, 2.08, 0]), 0.4);
    wall.cyl([1.95, 2.32, 0.1], [0.035, 1.2, 0.035], HALL.bamboo, [0, 0, Math.PI / 2]);
    for (let i = 0; i < 4; i++)
      bundle(wall.at([1.5 + 0.3 * i, 2.32, 0.12], undefined, 0.7), [0xa83a22, 0x5f7d3a, 0xe0d8b8, 0xa83a22][i]!, 0.4);
  },
  (wall, light) => {
    for (const x of [-2.2, -0.2]) windowView(wall.at([x, 1.3, 0]), 0.9, 0.8, { ...light, ...FRAMES[1], flowers: true });
    shelf(wall.at([1.33, 1.5, 0]), 0.9, [0x2f5a8a, 0xe8dcc0, 0x8a4a2a, 0x3e6a4a]);
    painting(wall.at([1.33, 2.25, 0]), 0.7, 0.46);
    hat(wall.at([2.6, 2.3, 0]), 0.5);
  },
  (wall, light) => {
    windowView(wall.at([1.75, 1.25, 0]), 1.1, 1.25, { ...light, ...FRAMES[2], flowers: true });
    painting(wall.at([-3.0, 2.65, 0]), 0.95, 0.55);
  },
  (wall, light) => {
    for (const x of [-1.95, 1.95]) windowView(wall.at([x, 1.25, 0]), 0.95, 1.5, { ...light, ...FRAMES[3] });
    painting(wall.at([0, 2.35, 0]), 1.4, 0.85);
  },
];

/** Windows and pictures; on the side walls they hang where they do in all rooms. */
export function dressWalls(sides: Readonly<Record<Side, Place>>, { level, W, D, H }: House, night: number): void {
  const light = { sky: windowSky(night), night };
  BACK[level - 1]!(sides.back.at([0, 0, -D / 2 + FACE]), light);
  for (const picture of sideWallArt('house', level, W, D, H)) {
    const { art, x, y, z, ry, w, h } = picture;
    // The manor's bookcase stands there.
    if (level === 4 && x < 0 && z > 0) continue;
    const side = x < 0 ? sides.left : sides.right;
    if (art === 'window') windowView(side.at([x, y - h / 2, z], [0, ry, 0]), w, h, { ...light, ...FRAMES[level - 1] });
    else hangPictures(side, [picture]);
  }
}
