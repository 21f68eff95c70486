/** What stands on a defended island. */

import type { Pieces } from '../../../core/pieces.ts';
import { box, cone, cylinder, pyramid, solid, sphere } from '../../../core/shapes.ts';
import { WAR } from '../model-kit.ts';
import type { Draw, Planter } from './scenery.ts';

const POSTS = 0x6a4a2a;
const BLACK = 0x1a1a1e;
const BONE = 0xf2f2ea;

/** A palisade across the island at `x0`, with a gate, and behind it the defenders' camp. */
export function camp(p: Pieces, draw: Draw, x0: number, fz: number): void {
  const zs = fz - 1;
  for (let z = -zs; z <= zs; z += 0.9) {
    if (Math.abs(z) < 2.2) continue;
    const h = 1.6 + 0.5 * draw();
    const at = x0 + (draw() - 0.5) * 0.2;
    const stake = p.frame([at, 0, z], [(draw() - 0.5) * 0.12, 0, (draw() - 0.5) * 0.12]);
    for (const [i, side] of [-0.3, 0, 0.3].entries()) {
      const own = h - 0.12 * i;
      stake.place(cylinder(6), POSTS, [0, own / 2, side], [0.3, own, 0.3]);
      stake.place(cone(6), 0x8a6a44, [0, own + 0.16, side], [0.3, 0.32, 0.3]);
    }
  }
  for (const side of [-1, 1]) {
    p.place(box(), 0x4a3018, [x0, 1.1, 1.9 * side], [0.5, 2.2, 0.5]);
    p.place(pyramid(), WAR.tile, [x0, 2.35, 1.9 * side], [0.8, 0.4, 0.8]);
  }
  p.place(box(), 0x4a3018, [x0, 2.05, 0], [0.3, 0.3, 3.6]);

  const tower = p.frame([x0 + 3, 0, -0.6 * zs]);
  for (const x of [-1, 1]) {
    for (const z of [-1, 1]) {
      tower.place(cylinder(6), 0x5a3a20, [0.7 * x, 2.2, 0.7 * z], [0.22, 4.4, 0.22]);
      tower.place(cylinder(6), 0x5a3a20, [0.8 * x, 5.1, 0.8 * z], [0.12, 1.3, 0.12]);
    }
    tower.place(box(), 0x7a5a30, [0.8 * x, 4.85, 0], [0.08, 0.1, 1.7]);
    tower.place(box(), 0x7a5a30, [0, 4.85, 0.8 * x], [1.7, 0.1, 0.08]);
    tower.place(box(), 0x5a3a20, [0, 2.4, 0.7 * x], [0.1, 3.2, 0.1], [0, 0, 0.42 * x]);
  }
  tower.place(box(), 0x7a5a30, [0, 4.4, 0], [1.8, 0.16, 1.8]);
  tower.place(pyramid(), WAR.thatch, [0, 6.15, 0], [2.3, 1, 2.3]);

  for (const [x, z, k] of [
    [4.5, 2.5, 1.6],
    [5.5, -1.5, 1.3],
    [3.5, 6, 1.4],
  ] as const) {
    const turn = 3 * draw();
    const tent = p.frame([x0 + x, 0, z], turn);
    tent.place(cone(8), draw() < 0.5 ? 0x9a8a64 : 0x7a6a48, [0, 0.65 * k, 0], [2 * k, 1.3 * k, 2 * k]);
    tent.place(cone(3), BLACK, [0, 0.3 * k, 0.62 * k], [0.6 * k, 0.7 * k, 0.5 * k], [-0.6, 0, 0]);
  }

  const flag = p.frame([x0 + 2, 0, 0.55 * zs]);
  flag.place(cylinder(6), 0x3a2a1a, [0, 2.6, 0], [0.12, 5.2, 0.12]);
  flag.place(box(), BLACK, [0, 4.7, 0.75], [0.05, 0.9, 1.4]);
  // The skull looks both ways.
  for (const side of [-1, 1]) {
    flag.place(sphere(8, 6), BONE, [0.03 * side, 4.78, 0.75], [0.05, 0.36, 0.34]);
    flag.place(box(), BONE, [0.03 * side, 4.58, 0.75], [0.04, 0.12, 0.2]);
    for (const eye of [-1, 1]) flag.place(solid(8), BLACK, [0.055 * side, 4.78, 0.75 + 0.08 * eye], [0.03, 0.1, 0.1]);
  }

  const fire = p.frame([x0 + 2.5, 0, 0.5]);
  for (let i = 0; i < 5; i++)
    fire.place(cylinder(6), 0x4a2a14, [0, 0.34, 0], [0.14, 1, 0.14], [0, 1.26 * i, Math.PI / 2]);
  fire.place(cone(6), 0xff8a2a, [0, 0.7, 0], [0.55, 0.8, 0.55]);
  fire.place(cone(5), 0xffe070, [0, 0.78, 0.08], [0.34, 0.7, 0.34]);
  for (let i = 0; i < 6; i++)
    fire.place(solid(12), 0x6a645a, [0.75 * Math.cos(1.05 * i), 0.3, 0.75 * Math.sin(1.05 * i)], [0.3, 0.22, 0.3], i);
}

/** What is left of a pier. */
export function wreck(p: Pieces, draw: Draw, x0: number, z: number): void {
  for (let i = 0; i < 6; i++) {
    const x = x0 - 0.9 * i;
    const at = [x, 0.1 + 0.1 * (i % 2), z + (draw() - 0.5) * 0.4] as const;
    p.place(box(), 0x8a6a4a, at, [0.8, 0.08, 1.4], [(draw() - 0.5) * 0.3, 0.4 * draw(), (draw() - 0.5) * 0.4]);
    if (i % 2 === 0) p.place(cylinder(6), 0x4a3a28, [x, 0.1, z - 0.7], [0.18, 1.2, 0.18], [0, 0, (draw() - 0.5) * 0.6]);
  }
}

/** Palms along the back of the island, and the rocks that keep ships away from it. */
export function reef(
  p: Pieces,
  plant: Planter,
  draw: Draw,
  { middle, half, fz, low }: { middle: number; half: number; fz: number; low: boolean },
): void {
  for (let i = 0; i < (low ? 14 : 30); i++) {
    const a = 2 * Math.PI * draw();
    const x = middle + (half + 1.5 + 2 * draw()) * Math.cos(a);
    const z = (fz + 1 + 1.5 * draw()) * Math.sin(a);
    const fighting = Math.abs(x - middle) < half - 1 && Math.abs(z) < fz - 1;
    if (x >= middle - 0.6 * half && !fighting) plant('palm', [x, 0, z], 1.1 * (0.8 + 0.5 * draw()), 6 * a);
  }
  for (let i = 0; i < (low ? 8 : 16); i++) {
    const a = 2 * Math.PI * draw();
    const at = [middle + Math.cos(a) * (half + 5 + 3 * draw()), -0.2, Math.sin(a) * (fz + 4 + 3 * draw())] as const;
    const turn = [draw(), draw(), draw()] as const;
    p.place(solid(12), 0x7a7468, at, [1.2 * (1 + draw()), 1.2 * (0.8 + 0.6 * draw()), 1.2 * (1 + draw())], turn);
  }
}
