/** The furniture that has no places: what a list only names, and the first of a home. It stands where there is room. */

import type { Footprint } from '../furnish/context.ts';
import { check } from '../furnish/fit.ts';
import { layoutFor } from '../furnish/layout.ts';
import type { Stand } from '../furnish/models/models.ts';
import { type Slot, slotsFor } from '../furnish/slots/slots.ts';
import type { House } from './built-in.ts';

/**
 * What a home without any list is given has no `names`. What is `placed` already keeps its place, and `sizeOf` tells what a
 * piece covers.
 */
export function oldFurniture(
  house: House,
  names: readonly string[] | null,
  placed: readonly Footprint[],
  sizeOf: (itemId: string) => { w: number; d: number },
): Stand[] {
  const { level, W, D } = house;
  const has = (word: string) => names?.some((name) => name.includes(word)) ?? false;
  const layout = layoutFor(level);
  const best: readonly Slot[] = [
    [0.2, 0.6],
    [1.4, 0.4],
    [-0.9, 0.9],
    [W / 2 - 0.8, 0.3],
    [-W / 2 + 2.2, -D / 2 + 0.5],
  ];
  const anywhere: Slot[] = [];
  for (let z = 0.25 - D / 2; z < D / 2; z += 0.25)
    for (let x = 0.25 - W / 2; x < W / 2; x += 0.25) anywhere.push([x, z], [x, z, 90]);
  const spots: readonly Slot[] = [...best, ...slotsFor(level).map(([x, z]) => [x, z] as const), ...anywhere];
  const taken = [...placed];
  const stands: Stand[] = [];
  const put = (itemId: string, [x, z, rot = 0]: Slot, anyhow = false) => {
    const { w, d } = sizeOf(itemId);
    const piece = { id: itemId, x, z, rot, w, d };
    if (!anyhow && !check(layout, piece, 'floor', taken).ok) return false;
    taken.push(piece);
    stands.push({ id: itemId, itemId, x, z, rot });
    return true;
  };
  // What the player owns is there, even in a home without room for it.
  const next = (itemId: string) => void (spots.some((spot) => put(itemId, spot)) || put(itemId, best[0]!, true));

  const always = names === null && (level === 2 || level === 3);
  if (always || has('table')) next(has('ancient_table') ? 'ancient_table' : 'table');
  if (always || has('chair')) next('chair');
  if (level < 4 && has('cabinet') && !put('cabinet', [W / 2 - 0.45, -0.3, 270])) next('cabinet');
  for (const id of ['sofa', 'copper_lamp', 'glass_lamp', 'flower_pot', 'jewelry_stand']) if (has(id)) next(id);
  if (has('shell_chime')) stands.push({ id: 'shell_chime', itemId: 'shell_chime', x: 0, z: D / 2 - 0.6, rot: 0 });
  return stands;
}
