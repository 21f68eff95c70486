/** What stands on a tile of the wall: a plain stretch, a tower in it or a tower at a corner. */

import { BOTTOM, ENDS, LIDS, U0, U1, V1 } from './masonry.ts';
import { flagPole, merlon, merlonRing, pavilion, torch } from './ornaments.ts';
import { BODY_TOP, CORNER_TOP, HALF_THICK, PLINTH_TOP, TOWER_EVERY, TOWER_TOP, WALK } from './sizes.ts';
import { COPING, FLAG_GOLD, FLAG_RED, PLINTH, STONE, WINDOW, type Works } from './works.ts';

const FLAG = [FLAG_RED, FLAG_GOLD] as const;

/** Towers overlap the stretches beside them: their inner faces stand back a little, or the two would flicker. */
const BACK = HALF_THICK + 0.005;

/** The low wall on the inner side of the walk. */
const PARAPET = 0.26;

/** A wall that goes on ends with its tile; a loose end reaches a little farther. */
const reach = (goesOn: boolean) => (goesOn ? 0.5 : HALF_THICK);

export function stretch(works: Works, tint: number, before: boolean, after: boolean): void {
  const { walls, brick, low } = works;
  const from = -reach(before);
  const to = reach(after);
  const hidden = (before ? U0 : 0) | (after ? U1 : 0);
  walls.tint = tint;
  walls.box([from, to], [0, PLINTH_TOP], [-0.73, 0.73], PLINTH, BOTTOM | hidden);
  walls.box([from, to], [PLINTH_TOP, BODY_TOP], [-HALF_THICK, HALF_THICK], brick, LIDS | hidden);
  walls.box([from, to], [BODY_TOP, WALK], [-0.71, 0.71], COPING, hidden);
  walls.tint = 1;
  const n = low ? 1 : 2;
  const half = low ? 0.2 : 0.15;
  for (let i = 0; i < n; i++) {
    const u = from + ((to - from) * (i + 0.5)) / n;
    merlon(works, [u - half, u + half, 0.49, 0.71], WALK, brick);
  }
  walls.box([from, to], [WALK, WALK + PARAPET], [-0.71, -0.57], STONE, BOTTOM | hidden);
}

/** `at` is the tile's place along the wall: it decides which towers carry a torch and a flag. */
export function wallTower(works: Works, tint: number, at: number): void {
  const { walls, brick, low } = works;
  walls.box([-1.06, 1.06], [0, PLINTH_TOP], [-0.735, 1.58], PLINTH);
  walls.tint = tint;
  walls.box([-0.98, 0.98], [PLINTH_TOP, TOWER_TOP - 0.18], [-BACK, 1.5], brick, LIDS);
  walls.tint = 1;
  walls.box([-1.05, 1.05], [TOWER_TOP - 0.18, TOWER_TOP], [-0.72, 1.57], COPING, 0);
  // The coping and the parapet of the wall run on across the tower's inner face.
  walls.box([-0.5, 0.5], [BODY_TOP, WALK + PARAPET], [-0.71, -BACK], STONE, ENDS | V1);
  merlonRing(works, [-1.05, 1.05, -0.72, 1.57], TOWER_TOP, { edges: V1 | ENDS });
  pavilion(works, 0, 0.425, TOWER_TOP, 1.35, low ? 1 : 2);
  if (low) return;
  walls.box([-0.08, 0.08], [1.5, 1.95], [1.5, 1.52], WINDOW, 0);
  const nth = Math.floor(at / TOWER_EVERY);
  if (nth % 2 === 0) torch(works, 0, 1.75, -HALF_THICK, -1);
  if (nth % 3 === 0) flagPole(works, [0.76, TOWER_TOP, 1.28], 1.5, 1, FLAG, 0.7);
}

export function cornerTower(works: Works, tint: number): void {
  const { walls, brick, low } = works;
  walls.box([-0.75, 1.85], [0, 0.55], [-0.75, 1.85], PLINTH);
  walls.tint = tint;
  walls.box([-BACK, 1.75], [0.55, CORNER_TOP - 0.2], [-BACK, 1.75], brick, LIDS);
  walls.tint = 1;
  walls.box([-0.73, 1.83], [CORNER_TOP - 0.2, CORNER_TOP], [-0.73, 1.83], COPING, 0);
  walls.box([-0.66, 1.76], [2.2, 2.32], [-0.66, 1.76], STONE, LIDS);
  merlonRing(works, [-0.73, 1.83, -0.73, 1.83], CORNER_TOP);
  pavilion(works, 0.55, 0.55, CORNER_TOP, 1.7, 2);
  flagPole(works, [1.5, CORNER_TOP, 1.5], 1.9, 1, FLAG, 0.9);
  if (low) return;
  walls.box([1.75, 1.77], [1.4, 1.85], [0.47, 0.63], WINDOW, 0);
  walls.box([0.47, 0.63], [1.4, 1.85], [1.75, 1.77], WINDOW, 0);
  torch(works, 0.55, 1.8, -HALF_THICK, -1);
}
