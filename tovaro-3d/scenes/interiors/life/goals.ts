/** Where a pet goes next in its home: often to a piece of furniture, to look at it, else anywhere near. */

import type { Footprint } from '../furnish/context.ts';
import { type Floor, middleOf } from './floor.ts';
import type { PetWalk } from './walk.ts';

interface Goal {
  cell: number;
  /** Where the pet looks when it has come; null for no matter where. */
  face: number | null;
}

/** The cell right before a piece; none where the pet cannot get that close. */
function before(floor: Floor, cells: readonly number[], { x, z, w, d }: Footprint): Goal | undefined {
  let best: Goal | undefined;
  let least = 0.75;
  for (const cell of cells) {
    const at = middleOf(floor, cell);
    const gap = Math.hypot(at.x - x, at.z - z) - Math.max(w, d) / 2;
    if (gap > 0.15 && gap < least) [best, least] = [{ cell, face: Math.atan2(x - at.x, z - at.z) }, gap];
  }
  return best;
}

function anywhere({ floor, pet, random }: PetWalk, cells: readonly number[]): Goal | undefined {
  for (let i = 0; i < 12; i++) {
    const cell = cells[Math.floor(random() * cells.length)]!;
    const { x, z } = middleOf(floor, cell);
    const far = Math.hypot(x - pet.position.x, z - pet.position.z);
    if (far > 1 && far < 4.5) return { cell, face: null };
  }
  return undefined;
}

/** One of the cells that can be reached. */
export function nextGoal(walk: PetWalk, cells: readonly number[]): Goal | undefined {
  const { floor, moved, fixed, random } = walk;
  const furniture = [...moved, ...fixed()];
  const curious = furniture.length > 0 && random() < 0.35;
  const piece = curious ? furniture[Math.floor(random() * furniture.length)]! : undefined;
  return (piece && before(floor, cells, piece)) ?? anywhere(walk, cells);
}
