/** Where the town's folk gather on wide pavements: small scenes stand there, and lanterns beside them. */

import { finite, type Outside } from '../../core/outside.ts';
import type { CityModel, TileRect } from '../../model/types.ts';
import type { TileAt } from '../buildings/walls/layout.ts';
import { facingYaw } from '../kit/facing.ts';

/** Tiles between the middles of such places. */
export const GATHERING = 10;
/** The straight streets behind the gates are kept free this far to each side. */
const AVENUE = 6;

/** Road on all sides, no lamp of the plaza in the middle, and no official building or avenue near. */
export function gathersAt(city: CityModel, tileAt: TileAt, gx: number, gz: number): boolean {
  for (let y = gz - 3; y <= gz + 3; y++)
    for (let x = gx - 3; x <= gx + 3; x++) if (tileAt(x, y) !== 'R' || (x % 16 === 4 && y % 16 === 4)) return false;
  if (city.officials.some((o) => gx + 12 > o.x && gx - 12 < o.x + o.w && gz + 12 > o.y && gz - 12 < o.y + o.h))
    return false;
  const { x, z } = avenuesOf(city);
  return x.every((at) => Math.abs(gx - at) >= AVENUE) && z.every((at) => Math.abs(gz - at) >= AVENUE);
}

/** Where the straight streets behind the gates run: north to south at these x, west to east at these z. */
interface Avenues {
  x: number[];
  z: number[];
}

function avenuesOf(city: CityModel): Avenues {
  const avenues: Avenues = { x: [], z: [] };
  const gates: readonly (Outside & Partial<TileRect>)[] = [
    ...city.gates,
    ...city.officials.filter((official) => official.kind === 'gate'),
  ];
  for (const gate of gates) {
    const [x, y, w, h] = [finite(gate.x, 0), finite(gate.y, 0), finite(gate.w, 1), finite(gate.h, 1)];
    const side = gate.side ?? gate.facing;
    if ((side && Math.abs(Math.cos(facingYaw(side))) > 0.5) || w > h) avenues.x.push(x + w / 2);
    else avenues.z.push(y + h / 2);
  }
  return avenues;
}
