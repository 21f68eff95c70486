/** The wall from afar: plain blocks where the towers, stretches and gatehouses stand. */

import { gateSpan } from './gatehouse.ts';
import { type GateOpening, isWall, type TileAt } from './layout.ts';
import { BOTTOM, ENDS, type Masonry, U0, U1, V0, V1 } from './masonry.ts';
import { CORNER_TOP, HALF_THICK, PIER_TOP } from './sizes.ts';
import { GOLD, UPPER_ROOF, WALK_STONE, WHITE, WOOD } from './works.ts';

const block = (colour: number) => ({ colour, top: WALK_STONE });

export function liteCorner(walls: Masonry, brick: number, roof: number): void {
  walls.box([-HALF_THICK, 1.75], [0, CORNER_TOP], [-HALF_THICK, 1.75], block(brick));
  walls.pyramid([-0.3, 1.4], [CORNER_TOP, 5.6], [-0.3, 1.4], roof);
}

/**
 * Needs a frame with u along x and v along z, since the neighbours are looked up by their place on
 * the map.
 */
export function liteStretch(walls: Masonry, brick: number, tileAt: TileAt, x: number, y: number): void {
  // Faces between two tiles would glitter through the seam.
  let hidden = BOTTOM;
  // Tells how far the block reaches to one side and, where the wall goes on, marks that face as
  // hidden. All four calls must come before the box is built, which leaves out the faces gathered
  // by then.
  const reach = (dx: number, dy: number, face: number) => {
    if (!isWall(tileAt(x + dx, y + dy))) return HALF_THICK;
    hidden |= face;
    return 0.5;
  };
  const [west, east, north, south] = [reach(-1, 0, U0), reach(1, 0, U1), reach(0, -1, V0), reach(0, 1, V1)];
  walls.box([-west, east], [0, 2.9], [-north, south], block(brick), hidden);
}

export function liteGate(walls: Masonry, roof: number, opening: GateOpening): void {
  const { half, top } = gateSpan(opening);
  const depth = 0.98;
  // On side -1 the bounds run downwards; the box reverses its corners to keep the faces outward.
  for (const side of [-1, 1]) walls.box([side * half, side * top], [0, PIER_TOP], [-depth, depth], WHITE);
  // ENDS replaces the default, so the underside above the passage is drawn, while the ends against
  // the piers are not.
  walls.box([-half, half], [2.5, PIER_TOP], [-depth, depth], WHITE, ENDS);
  walls.box([0.55 - top, top - 0.55], [PIER_TOP, 4.8], [-0.68, 0.68], WOOD, BOTTOM);
  walls.gable([top, 1.48], [4.75, 5.7], roof, GOLD, WOOD);
  walls.gable([top / 2, depth], [5.4, 6.6], UPPER_ROOF, GOLD, WOOD);
  walls.spike([0, 0], 0.12, [6.4, 7.8], GOLD);
}
