/** The coast east of the chart: fishing houses under palms, the city's wall, and roofs and a white stupa behind it. */

import type { Group } from 'three';
import { trees } from '../../../art/env/plants.ts';
import { glass, glow } from '../../../art/kit/glow.ts';
import { townJoins } from '../../../art/kit/night-glow.ts';
import { add } from '../../../art/kit/prims.ts';
import { gable } from '../../../art/kit/shapes.ts';
import { Pieces } from '../../../core/pieces.ts';
import { hash1 } from '../../../core/random.ts';
import { box, cone, cylinder, pyramid, sphere } from '../../../core/shapes.ts';
import { TILE } from '../chart/grid.ts';
import type { SeaSummary } from '../summary.ts';
import { LAND_C } from './ground.ts';

const WALL = 0xc07a5c;
const STONE = 0xd8bfa0;
const ROOF = 0xb8503a;
const ROOFS = [ROOF, 0xc8643c, 0xa8432f, 0x4f8a5e] as const;
const GOLD = 0xd8a83a;
const GROUND = 0.75;

const HOUSES = 18;
const TREES = 60;
/** Rows of houses behind the wall, two to a block, and the houses in each. */
const ROWS = 8;
const LONG = 39;

/** From the chart's eastern edge on, with the port in the middle. */
export function buildMainland({ width, height, port }: SeaSummary, low: boolean): Group {
  // With lamps and windows that shine after dark, and still one thing to draw.
  const pieces = Pieces.joining(townJoins);
  pieces.place(box(), LAND_C[TILE.mainland]!, [width + 200, 0.35, height / 2], [400, 0.8, height + 800]);
  const p = pieces.frame([width, 0, height / 2]);
  const road = port.y - height / 2;

  p.place(box(), WALL, [26, 2.2, 0], [2.2, 4.4, 300]);
  p.place(box(), STONE, [26, 4.5, 0], [2.6, 0.3, 300]);
  for (let z = -148; z <= 148; z += 4) p.place(box(), WALL, [25, 5, z], [0.5, 0.9, 2]);
  /** A tower with its roofs, as wide along the wall as `long`. */
  const tower = (z: number, long: number, high: number) => {
    p.place(box(), WALL, [26, high / 2, z], [3.4, high, long]);
    for (const [rise, share] of [
      [0.8, 1.5],
      [1.9, 0.95],
    ] as const)
      p.place(pyramid(), ROOF, [26, high + rise, z], [3.4 * share, 1.8, long * share]);
    p.place(cone(6), GOLD, [26, high + 3.2, z], [0.3, 1.4, 0.3]);
  };
  for (let i = -6; i <= 6; i++) if (Math.abs(24 * i - road) > 8) tower(24 * i, 3.4, 7.2);
  // The way from the pier leads through the gate.
  tower(road, 7, 8.4);
  p.place(box(), 0x4a2a20, [24.2, 2.2, road], [0.3, 3.6, 3]);
  p.place(box(), GOLD, [24.2, 4.1, road], [0.4, 0.3, 3.6]);
  for (const side of [-1, 1]) add(p, sphere(8), [23.9, 3, road + 2.3 * side], [0.5, 0.7, 0.5], glow(0xff9a40, 1.2));
  p.place(box(), 0xcdb27a, [12, GROUND, road], [24.4, 0.08, 2.6]);

  for (let i = 0; i < HOUSES; i++) {
    const z = -40 + 80 * hash1(i, 3);
    if (Math.abs(z - road) < 4) continue;
    const s = 1.6 + 1.4 * hash1(i, 5);
    const house = p.frame([4 + 18 * hash1(i, 4), GROUND, z], (Math.PI / 2) * (i % 2), s);
    house.place(box(), i % 3 ? 0xd8c8a4 : 0xa87a50, [0, 0.5, 0], [1.3, 1, 1.1]);
    for (const x of [-0.36, 0.36])
      for (const side of [-1, 1]) add(house, box(), [x, 0.55, 0.55 * side], [0.26, 0.3, 0.04], glass(i % 4 > 0));
    for (const side of [-1, 1]) add(house, box(), [0.65 * side, 0.55, 0], [0.04, 0.3, 0.3], glass(i % 4 > 0));
    house.place(gable(), ROOFS[i % 4]!, [0, 0.95, 0], [1.8, 0.75, 1.5]);
  }

  const shapes = trees(false);
  for (let i = 0; i < (low ? TREES / 2 : TREES); i++) {
    const [x, z] = [2 + 21 * hash1(i, 11), -150 + 300 * hash1(i, 12)];
    if (Math.abs(z - road) < 5) continue;
    const size = 1.3 + 0.8 * hash1(i, 13);
    p.place(i % 3 ? shapes.palm : shapes.broad, 0xffffff, [x, GROUND, z], size, 6.28 * hash1(i, 14));
  }

  // From the whole chart one looks down on the town: its streets make it one.
  const STREET = 0xcdb27a;
  const rows = low ? ROWS / 2 : ROWS;
  p.place(box(), STREET, [28 + 4.3 * rows, GROUND, road], [8.6 * rows + 4, 0.1, 4]);
  for (let row = 0; row < rows; row++) {
    const x = 33 + 8.5 * row + (row % 2 ? -1 : 1);
    if (row % 2 === 0) {
      p.place(box(), STREET, [x - 5, GROUND, 0], [2.6, 0.08, 296]);
      // By night they are seen by their lamps.
      for (let z = -144; z <= 144; z += 12) add(p, box(), [x - 5, 2.4, z], [1, 0.8, 1], glow(0xff9a40, 1.2));
    }
    for (let i = 0; i < LONG; i++) {
      const k = LONG * row + i;
      const at = [x + 1.2 * hash1(k, 21), 0, 7.6 * (i - LONG / 2) + 1.4 * hash1(k, 23)] as const;
      if (Math.abs(at[2] - road) < 6 || Math.hypot(at[0] - 40, at[2] + 12) < 10) continue;
      if (hash1(k, 24) < 0.2) {
        p.place(shapes.broad, 0xffffff, at, 2 + hash1(k, 25), 6.28 * hash1(k, 26));
        continue;
      }
      const house = p.frame(at, (Math.PI / 2) * (hash1(k, 27) < 0.3 ? 1 : 0), 0.8 + 0.3 * hash1(k, 25));
      house.place(box(), STONE, [0, 1.9, 0], [5, 3, 4.2]);
      house.place(gable(), ROOFS[Math.floor(4 * hash1(k, 22) ** 1.5)]!, [0, 3.3, 0], [6.4, 2.6, 5.4]);
    }
  }
  for (const shape of Object.values(shapes)) shape.dispose();

  const stupa = p.frame([40, 0, -12]);
  for (const [i, wide] of [8, 6.8, 5.6].entries())
    stupa.place(cylinder(16), 0xebe3d0, [0, 4.5 + i, 0], [wide, 1, wide]);
  stupa.place(cone(16), 0xf2ecdc, [0, 11.5, 0], [5, 10, 5]);
  stupa.place(cone(8), GOLD, [0, 16.5, 0], [1.1, 4, 1.1]);
  return pieces.build();
}
