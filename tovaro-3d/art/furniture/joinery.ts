/** What a joiner makes for any room: counters, tables, seats and shelves. The origin is on the floor, the front +z. */

import type { Vec3 } from '../../core/pieces.ts';
import type { Paint } from '../kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../kit/place.ts';

/** Four legs below a top of this size. */
export function legs(place: Place, [w, h, d]: Vec3, thick: number, colour: number): void {
  for (const x of [-1, 1])
    for (const z of [-1, 1]) place.box([x * (w / 2 - thick), h / 2, z * (d / 2 - thick)], [thick, h, thick], colour);
}

/** A table with an apron below its top. */
export function table(place: Place, [w, h, d]: Vec3, top: number = HALL.teak, leg: number = HALL.teakDark): void {
  const thick = Math.min(0.09, 0.08 * Math.min(w, d) + 0.02);
  place.box([0, h - 0.03, 0], [w, 0.06, d], top);
  place.box([0, h - 0.1, 0], [w - 0.12, 0.08, d - 0.12], leg);
  legs(place, [w - 0.06, h - 0.06, d - 0.06], thick, leg);
}

export function bench(place: Place, [w, h, d]: Vec3, colour: number = HALL.teak): void {
  place.box([0, h - 0.03, 0], [w, 0.06, d], colour);
  for (const side of [-1, 1]) {
    place.box([side * (w / 2 - 0.12), (h - 0.06) / 2, 0], [0.07, h - 0.06, 0.8 * d], HALL.teakDark);
    place.box([side * (w / 2 - 0.12), 0.04, 0], [0.09, 0.06, d], HALL.teakDark);
  }
  place.box([0, 0.45 * h, 0], [w - 0.24, 0.06, 0.05], HALL.teakDark);
}

/** A round stool, slightly waisted, with a soft cushion. */
export function stool(place: Place, h: number, w: number, cushion: number = HALL.red): void {
  place.cyl([0, 0.03, 0], [w, 0.06, w], HALL.teakDark);
  place.cyl([0, h / 2, 0], [0.72 * w, h - 0.06, 0.72 * w], HALL.teak);
  place.cyl([0, h - 0.08, 0], [w, 0.06, w], HALL.teakDark);
  place.sph([0, h - 0.045, 0], [0.94 * w, 0.1, 0.94 * w], cushion);
}

export function cushion(place: Place, [w, h, d]: Vec3, colour: number): void {
  place.box([0, 0.45 * h, 0], [w, 0.7 * h, d], colour);
  place.sph([0, 0.7 * h, 0], [0.92 * w, 0.8 * h, 0.92 * d], colour);
}

interface CounterOptions {
  body?: number;
  top?: Paint;
  /** The colour of the panels that face the visitors. */
  front?: number;
  /** Gilded lozenges on the front, this many. */
  lozenges?: number;
}

/** A panelled counter; people stand behind it, at −z. */
export function counter(
  place: Place,
  [w, h, d]: Vec3,
  { body = HALL.teak, top = GOLD, front, lozenges = 0 }: CounterOptions = {},
): void {
  place.box([0, h / 2, 0], [w, h, d], body);
  place.box([0, 0.07, 0], [w + 0.06, 0.14, d + 0.06], HALL.teakDark);
  place.box([0, h + 0.015, 0], [w + 0.1, 0.05, d + 0.1], top);
  // A dark writing board lies in the gilded rim.
  place.box([0, h + 0.044, 0], [w - 0.04, 0.012, d - 0.04], HALL.teakDark);
  const panels = lozenges || Math.max(2, Math.round(w / 0.75));
  const wide = (w - 0.1) / panels;
  for (let i = 0; i < panels; i++) {
    const x = (i - (panels - 1) / 2) * wide;
    place.box([x, h / 2 + 0.04, d / 2 + 0.008], [wide - 0.1, h - 0.34, 0.02], front ?? body);
    if (lozenges > 0) place.add(U.box, [x, h / 2 + 0.04, d / 2 + 0.02], [0.2, 0.2, 0.03], GOLD, [0, 0, Math.PI / 4]);
  }
  for (let i = 0; i <= panels; i++)
    place.box([(i - panels / 2) * wide, h / 2 + 0.04, d / 2 + 0.014], [0.07, h - 0.2, 0.03], HALL.teakDark);
  place.box([0, h - 0.08, d / 2 + 0.014], [w, 0.06, 0.03], HALL.teakDark);
}

/** What raises those behind a counter. */
export function platform(place: Place, [w, h, d]: Vec3): void {
  place.box([0, h / 2, 0], [w, h, d], HALL.teakDark);
  place.box([0, h - 0.02, 0], [w + 0.04, 0.04, d + 0.04], HALL.teak);
}

interface ShelfOptions {
  wood?: number;
  boards?: number;
  /** Closed at the back. */
  back?: boolean;
  /** A moulding on top. */
  crown?: Paint;
}

/** Boards at these heights between two sides. */
export function shelf(
  place: Place,
  [w, h, d]: Vec3,
  heights: readonly number[],
  { wood = HALL.teakDark, boards = HALL.teak, back = true, crown = wood }: ShelfOptions = {},
): void {
  for (const side of [-1, 1]) {
    place.box([side * (w / 2 - 0.04), h / 2, 0], [0.08, h, d], wood);
    place.box([side * (w / 2 - 0.04), 0.05, 0], [0.12, 0.1, d + 0.04], wood);
  }
  if (back) place.box([0, h / 2, -d / 2 + 0.02], [w - 0.1, h, 0.03], wood);
  for (const y of heights) {
    place.box([0, y, 0], [w - 0.12, 0.05, d - 0.04], boards);
    place.box([0, y - 0.01, d / 2 - 0.02], [w - 0.12, 0.07, 0.03], wood);
  }
  place.box([0, h, 0], [w + 0.04, 0.07, d + 0.04], wood);
  place.box([0, h + 0.055, 0], [w + 0.12, 0.05, d + 0.1], crown);
}

/** A board on the wall with a raised rim, its back on the origin. */
export function panel(place: Place, [w, h, d]: Vec3, paint: Paint = HALL.teakDark, rim: Paint = paint): void {
  place.box([0, 0, d / 2], [w, h, d], paint);
  for (const side of [-1, 1]) {
    place.box([0, (side * (h - 0.07)) / 2, d / 2 + 0.02], [w + 0.02, 0.07, d + 0.02], rim);
    place.box([(side * (w - 0.07)) / 2, 0, d / 2 + 0.02], [0.07, h, d + 0.02], rim);
  }
}

export function sawhorse(place: Place): void {
  place.box([0, 0.66, 0], [0.12, 0.1, 0.8], HALL.teakLight);
  for (const x of [-1, 1])
    for (const z of [-1, 1]) place.box([0.13 * x, 0.31, 0.3 * z], [0.07, 0.66, 0.07], HALL.teak, [0, 0, 0.36 * x]);
}
