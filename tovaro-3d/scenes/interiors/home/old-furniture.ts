/** The furniture of homes whose list names things but no places: they stand where there is room. */

import type { Stand } from '../furnish/models/models.ts';
import type { House } from './built-in.ts';

export function oldFurniture({ level, has, W, D }: House): Stand[] {
  const spots = [
    [0.2, 0.6],
    [1.4, 0.4],
    [-0.9, 0.9],
    [W / 2 - 0.8, 0.3],
    [-W / 2 + 2.2, -D / 2 + 0.5],
  ] as const;
  const stands: Stand[] = [];
  const put = (itemId: string, x: number, z: number, rot = 0) => void stands.push({ id: itemId, itemId, x, z, rot });
  let used = 0;
  const next = (itemId: string) => {
    const [x, z] = spots[used++ % spots.length]!;
    put(itemId, x, z);
  };

  const always = level === 2 || level === 3;
  if (always || has('table')) next(has('ancient_table') ? 'ancient_table' : 'table');
  if (always || has('chair')) next('chair');
  if (level < 4 && has('cabinet')) put('cabinet', W / 2 - 0.45, -0.3, 270);
  for (const id of ['sofa', 'copper_lamp', 'glass_lamp', 'flower_pot', 'jewelry_stand']) if (has(id)) next(id);
  if (has('shell_chime')) put('shell_chime', 0, D / 2 - 0.6);
  return stands;
}
