/** The furniture that has no places: what a list only names, and the first of a home. It stands where there is room. */

import type { Footprint } from '../furnish/context.ts';
import type { Stand } from '../furnish/models/models.ts';
import type { House } from './built-in.ts';

/** From the middle of one piece to that of the next, in metres. */
const ROOM = 0.8;

/** What a home without any list is given has no `names`. What the player has `placed` keeps its place. */
export function oldFurniture(
  { level, W, D }: House,
  names: readonly string[] | null,
  placed: readonly Footprint[],
): Stand[] {
  const has = (word: string) => names?.some((name) => name.includes(word)) ?? false;
  const clear = (x: number, z: number) => placed.every((piece) => Math.hypot(piece.x - x, piece.z - z) > ROOM);
  const all: [x: number, z: number][] = [
    [0.2, 0.6],
    [1.4, 0.4],
    [-0.9, 0.9],
    [W / 2 - 0.8, 0.3],
    [-W / 2 + 2.2, -D / 2 + 0.5],
  ];
  const spots = all.filter(([x, z]) => clear(x, z));
  const stands: Stand[] = [];
  const put = (itemId: string, x: number, z: number, rot = 0) => void stands.push({ id: itemId, itemId, x, z, rot });
  let used = 0;
  const next = (itemId: string) => {
    const spot = spots[used++ % spots.length];
    if (spot) put(itemId, ...spot);
  };

  const always = names === null && (level === 2 || level === 3);
  if (always || has('table')) next(has('ancient_table') ? 'ancient_table' : 'table');
  if (always || has('chair')) next('chair');
  if (level < 4 && has('cabinet') && clear(W / 2 - 0.45, -0.3)) put('cabinet', W / 2 - 0.45, -0.3, 270);
  for (const id of ['sofa', 'copper_lamp', 'glass_lamp', 'flower_pot', 'jewelry_stand']) if (has(id)) next(id);
  if (has('shell_chime')) put('shell_chime', 0, D / 2 - 0.6);
  return stands;
}
