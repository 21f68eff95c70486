/** A player's barracks: a log hut in a stockade, a house of stone, at last a hall under golden roofs. */

import type { Pieces } from '../../../core/pieces.ts';
import { BOTH, range } from '../../../core/series.ts';
import { add, box, cone, cyl, HOUSE, lantern, sph, steps, windowBox } from '../../kit/prims.ts';
import { roofTier } from '../../kit/roof.ts';
import { stake } from '../../kit/shapes.ts';
import { scaffold } from '../../props/scaffold.ts';
import { rack, target } from '../../war/camps/props.ts';
import { CREAM, GOLD, RED, TEAK } from '../officials/official.ts';
import {
  type Annex,
  BLOCK,
  clampLevel,
  colours,
  DARK,
  hollow,
  LOG,
  lookOf,
  PLANK,
  SEAM,
  STONE,
  THATCH,
  turret,
} from './annex.ts';

/**
 * Also sets the width of the way in: at 360° / 26 ≈ 13.8° a step, stakes 25, 0 and 1 fall within
 * the gap's limit of 0.25 (sin 13.8° ≈ 0.24), so 23 stand. Another count may leave out more or
 * fewer.
 */
const STAKES = 26;

function stockade(p: Pieces): void {
  for (const i of range(STAKES)) {
    const a = (2 * Math.PI * i) / STAKES;
    // The way in.
    if (Math.cos(a) > 0 && Math.abs(Math.sin(a)) < 0.25) continue;
    // Gives 0.98, 1.03 and 1.08 in turn; the shortest, at every third stake, is also the one in
    // PLANK.
    const h = 0.98 + 0.05 * ((7 * i) % 3);
    add(p, stake(), [1.95 * Math.sin(a), 0, 1.95 * Math.cos(a)], [0.19, h, 0.19], i % 3 ? LOG : PLANK, i);
  }
}

/**
 * Levels 1 and 2. A building site gets the stockade, low walls and a scaffold, then returns before
 * door, windows, roof and flags.
 */
function logHut(annex: Annex): void {
  const { pieces: p, building, level } = annex;
  const z = 0.1;
  const h = building ? 0.62 : 1.4;
  stockade(p);
  box(p, [0, h / 2, z], [2.5, h, 1.7], PLANK);
  // The number of seams follows the wall's height, so the low walls of a building site get fewer.
  // Each stands 0.015 out of the wall, as flush faces would flicker.
  for (const i of range(h / 0.23)) box(p, [0, 0.2 + 0.23 * i, z], [2.53, 0.03, 1.73], DARK);
  for (const x of BOTH) for (const end of BOTH) cyl(p, [1.25 * x, h / 2, z + 0.85 * end], [0.16, h + 0.1, 0.16], LOG);
  if (building) {
    hollow(p, h, z, 2.5, 1.7);
    scaffold(p, 2.9, z + 1.1, z - 1.1, 2);
    return;
  }
  box(p, [0, 0.52, z + 0.86], [0.7, 1.04, 0.06], DARK);
  box(p, [0, 1.08, z + 0.88], [0.86, 0.08, 0.08], LOG);
  for (const side of BOTH) windowBox(p, [0.85 * side, 0.85, z + 0.86], 0.3, 0.3, DARK);
  roofTier(p, [0, 1.32, z], [3.3, 1.05, 2.5], { colour: THATCH, trim: HOUSE.wood });
  colours(annex, -0.75, 1.62, 2.3);
  target(p.frame([1.15, 0, 1.35], 0.3, 0.72), [0, 0, 0]);
  // A pile of five logs: three below at z -0.5, -0.3 and -0.1, two above in the hollows at -0.4
  // and -0.2.
  for (const i of range(5))
    cyl(p, [-1.42, i < 3 ? 0.1 : 0.27, 0.2 * (i % 3) - 0.5 + (i < 3 ? 0 : 0.1)], [0.19, 0.6, 0.19], LOG, [
      0,
      0,
      Math.PI / 2,
    ]);
  // An exact comparison will do, since `barracks` hands over a rounded level.
  if (level === 2) {
    watchtower(p.frame([-1.3, 0, -1.3]));
    colours(annex, 0.75, 1.62, 2.3);
  }
}

/**
 * Drawn around its own origin; the caller's frame puts it at the hut's back corner. Rails run
 * round all four sides, slanting braces only at front and back.
 */
function watchtower(p: Pieces): void {
  for (const x of BOTH) for (const z of BOTH) cyl(p, [0.34 * x, 1.4, 0.34 * z], [0.1, 2.8, 0.1], LOG);
  box(p, [0, 2.1, 0], [0.95, 0.1, 0.95], PLANK);
  for (const side of BOTH) {
    box(p, [0, 2.42, 0.44 * side], [0.95, 0.06, 0.06], LOG);
    box(p, [0.44 * side, 2.42, 0], [0.06, 0.06, 0.95], LOG);
    box(p, [0, 1.2, 0.36 * side], [0.06, 1.3, 0.05], LOG, [0, 0, 0.55]);
  }
  roofTier(p, [0, 2.8, 0], [1.3, 0.6, 1.3], { colour: THATCH, trim: HOUSE.wood });
}

/** A row of merlons before the house, with the way to the door between them. */
function parapet(p: Pieces): void {
  // Each half reaches from 0.7 to 2.0, which leaves a way of 1.4 for steps 1.3 wide. Whoever
  // widens the steps must move these too.
  for (const side of BOTH) {
    box(p, [1.35 * side, 0.38, 1.9], [1.3, 0.36, 0.2], STONE);
    for (const i of range(3)) box(p, [side * (0.85 + 0.5 * i), 0.66, 1.9], [0.28, 0.22, 0.22], SEAM);
  }
}

/**
 * Levels 3 and 4. All heights start from the plinth's top at 0.3, so finished walls end at 2.0 and
 * the roof, set at 1.95, leaves no slit.
 */
function stoneHouse(annex: Annex): void {
  const { pieces: p, building, level } = annex;
  const h = building ? 0.8 : 1.7;
  box(p, [0, 0.15, 0], [4, 0.3, 3.7], STONE);
  steps(p, [0, 1.95], { top: 0.3, n: 2, w: 1.3, colour: SEAM });
  box(p, [0, 0.3 + h / 2, -0.3], [3.3, h, 2.5], BLOCK);
  for (const i of range(h / 0.34)) box(p, [0, 0.5 + 0.34 * i, -0.3], [3.32, 0.03, 2.52], SEAM);
  for (const x of BOTH) for (const z of BOTH) box(p, [1.62 * x, 0.3 + h / 2, 1.22 * z - 0.3], [0.22, h, 0.22], STONE);
  if (building) {
    hollow(p, 0.3 + h, -0.3, 3.3, 2.5);
    scaffold(p, 3.8, 1.25, -1.75, 2.4);
    return;
  }
  box(p, [0, 0.95, 0.96], [0.86, 1.32, 0.06], DARK);
  for (const y of [0.6, 1.3]) box(p, [0, y, 1], [0.84, 0.06, 0.03], 0x6a6e76);
  for (const side of BOTH) {
    windowBox(p, [1.02 * side, 1.25, 0.96], 0.4, 0.46, DARK);
    // Turned a quarter to the left or right, so that the window faces out of the side wall.
    windowBox(p.frame([1.66 * side, 1.25, -0.3], (side * Math.PI) / 2), [0, 0, 0], 0.44, 0.46, DARK);
    rack(p.frame([1.1 * side, 0.3, 1.35], 0, 0.75), [0, 0, 0], true);
    colours(annex, 1.85 * side, 1.68, 2.6);
  }
  roofTier(p, [0, 1.95, -0.3], [4.2, 1.3, 3.4], { colour: HOUSE.tile, trim: HOUSE.tileDark, hang: true });
  parapet(p);
  colours(annex, -1.85, -1.65, 4, 1.7);
  // Level 3 ends here; level 4 adds the turret, at the back corner opposite the large flag, and a
  // golden ridge.
  if (level < 4) return;
  turret(p, 1.5, -1.35, 1, 3.3);
  box(p, [0, 3.3, -0.3], [0.14, 0.07, 3.46], GOLD);
}

/**
 * The parts overlap a little, so that no gaps show: the pedestal starts at 0.29, just under the
 * plinth's top.
 */
function lion(p: Pieces, x: number, z: number): void {
  box(p, [x, 0.42, z], [0.3, 0.26, 0.34], STONE);
  sph(p, [x, 0.66, z - 0.03], [0.22, 0.26, 0.28], CREAM);
  sph(p, [x, 0.82, z + 0.07], [0.22, 0.22, 0.2], CREAM);
}

/**
 * Level 5, on the same plinth and steps as the stone house. `colours` gives its flags golden poles
 * because the level is 5.
 */
function goldenHall(annex: Annex): void {
  const { pieces: p, building } = annex;
  const h = building ? 0.8 : 1.8;
  box(p, [0, 0.15, 0], [4, 0.3, 3.7], STONE);
  steps(p, [0, 1.95], { top: 0.3, n: 2, w: 1.3, colour: SEAM });
  box(p, [0, 0.3 + h / 2, -0.35], [3.2, h, 2.3], CREAM);
  box(p, [0, 0.42, -0.35], [3.24, 0.24, 2.34], TEAK);
  if (building) {
    hollow(p, 0.3 + h, -0.35, 3.2, 2.3);
    scaffold(p, 3.8, 1.25, -1.75, 2.4);
    return;
  }
  // Three plates, each a little further out than the last: the gold one shows as a frame about
  // 0.08 wide, and the narrow strip parts the door's two leaves.
  box(p, [0, 1, 0.81], [0.96, 1.42, 0.05], GOLD);
  box(p, [0, 0.97, 0.83], [0.8, 1.34, 0.05], 0x8a2a1a);
  box(p, [0, 0.97, 0.86], [0.04, 1.34, 0.02], GOLD);
  for (const side of BOTH) {
    windowBox(p, [0.98 * side, 1.25, 0.81], 0.4, 0.6, GOLD);
    windowBox(p.frame([1.61 * side, 1.25, -0.35], (side * Math.PI) / 2), [0, 0, 0], 0.46, 0.6, GOLD);
    lantern(p.frame([0.62 * side, 1.72, 1.42], 0, 1.3), [0, 0, 0]);
    lion(p, 0.9 * side, 1.65);
    colours(annex, 1.8 * side, 1.68, 3.1, 1.2);
  }
  // Uneven spacing keeps the middle open for door and steps. The pillars reach from 0.3 to 2.1,
  // into the beam above.
  for (const x of [-1.6, -0.95, 0.95, 1.6]) {
    cyl(p, [x, 1.2, 1.3], [0.16, 1.8, 0.16], RED);
    box(p, [x, 0.36, 1.3], [0.24, 0.12, 0.24], GOLD);
  }
  box(p, [0, 2.06, 1.3], [3.5, 0.1, 0.18], GOLD);
  // Each tier is narrower, higher and further back than the one below; the lowest reaches out over
  // the pillars.
  roofTier(p, [0, 2.08, -0.1], [4.2, 0.65, 3.7], { colour: HOUSE.tileDark, trim: GOLD, hang: true });
  roofTier(p, [0, 2.4, -0.2], [3.4, 1.2, 3.1], { colour: HOUSE.tile, trim: GOLD, hang: true });
  roofTier(p, [0, 2.95, -0.3], [2.3, 1.1, 2.3], { colour: HOUSE.tileDark, trim: GOLD, hang: true, chofa: true });
  cone(p, [0, 4.3, -0.3], [0.16, 0.7, 0.16], GOLD);
}

/**
 * Keyed by what `lookOf` returns: a new look needs an entry in both.
 */
const LOOKS = { 1: logHut, 2: stoneHouse, 3: goldenHall };

/** On 4 × 4 tiles, its front towards +z. */
export function barracks(annex: Annex): void {
  // Rounded and clamped before the look is chosen: 3.4 gives the stone house, 7 the golden hall.
  // The copy carries this level on, since the builders and `colours` compare it exactly.
  const level = clampLevel(annex.level);
  LOOKS[lookOf(level)]({ ...annex, level });
}
