/**
 * Hand tools. They hang or lean: each lies in the xy plane with its handle along y, its middle on the origin, so that
 * it fits on a wall as it is and on a table when turned.
 */

import type { Paint } from '../kit/glow.ts';
import { HALL, type Place, polish, U } from '../kit/place.ts';

export const STEEL = polish(0x80868c);
export const IRON = polish(0x4a4a4e);
const HANDLE = 0xb98a54;

function handle(place: Place, length: number, y = 0): void {
  place.cyl([0, y, 0], [0.05, length, 0.05], HANDLE);
}

export function hammer(place: Place, length = 0.42, head: Paint = IRON): void {
  handle(place, length);
  place.box([0.02, length / 2, 0], [0.22, 0.12, 0.11], head);
  place.add(U.cone4, [-0.14, length / 2, 0], [0.11, 0.12, 0.1], head, [0, 0, Math.PI / 2]);
}

export function mallet(place: Place, length = 0.42): void {
  handle(place, length);
  place.cyl([0, length / 2, 0], [0.18, 0.28, 0.18], HALL.teakLight, [0, 0, Math.PI / 2]);
}

export function axe(place: Place, length = 0.46): void {
  handle(place, length);
  place.box([0.03, 0.36 * length, 0], [0.12, 0.13, 0.07], IRON);
  place.add(U.cone4, [0.11, 0.36 * length, 0], [0.28, 0.16, 0.04], STEEL, [0, 0, Math.PI / 2]);
}

/** A frame saw. */
export function saw(place: Place, length = 0.7): void {
  place.box([0.06, 0, 0], [0.08, length, 0.012], STEEL);
  for (let i = 0; i < 8; i++)
    place.add(U.cone4, [0.11, (i / 7 - 0.5) * 0.9 * length, 0], [0.05, 0.03, 0.01], STEEL, [0, 0, -Math.PI / 2]);
  for (const end of [-1, 1]) place.cyl([0, (end * length) / 2, 0], [0.045, 0.3, 0.045], HANDLE, [0, 0, Math.PI / 2]);
  place.cyl([-0.12, 0, 0], [0.03, length, 0.03], HANDLE);
}

export function chisel(place: Place, length = 0.34): void {
  handle(place, length / 2, length / 4);
  place.box([0, -length / 5, 0], [0.045, length / 2, 0.014], STEEL);
}

export function tongs(place: Place, length = 0.7): void {
  for (const side of [-1, 1]) {
    place.cyl([0.035 * side, -0.1 * length, 0], [0.02, 0.8 * length, 0.02], IRON, [0, 0, 0.05 * side]);
    place.cyl([0.03 * side, 0.38 * length, 0], [0.024, 0.26 * length, 0.024], IRON, [0, 0, 0.2 * side]);
  }
  place.sph([0, 0.27 * length, 0], [0.05, 0.05, 0.04], STEEL);
}

export function knife(place: Place, length = 0.4): void {
  place.box([0, 0.3 * length, 0], [0.04, 0.36 * length, 0.03], HALL.ink);
  place.box([0.015, -0.16 * length, 0], [0.075, 0.6 * length, 0.01], STEEL);
}

/** A bamboo rod with a coil of rope. */
export function rope(place: Place, length = 0.5): void {
  place.cyl([0, 0, 0], [0.04, length, 0.04], HALL.bamboo);
  for (let i = 0; i < 3; i++)
    place.add(U.torus, [0, -0.08 + 0.05 * i, 0], [0.17, 0.17, 0.5], i % 2 ? 0x4a3622 : 0x5a442c, [Math.PI / 2, 0, 0]);
}

/** A carpenter's plane with its iron and handle; it stands on the origin, its sole along x. */
export function plane(place: Place): void {
  place.box([0, 0.05, 0], [0.42, 0.1, 0.14], HALL.teakDark);
  place.box([0.03, 0.13, 0], [0.03, 0.14, 0.09], STEEL, [0, 0, 0.5]);
  place.sph([-0.14, 0.13, 0], [0.07, 0.1, 0.07], HALL.teak);
  place.box([0.16, 0.13, 0], [0.05, 0.1, 0.04], HALL.teak, [0, 0, -0.3]);
}
