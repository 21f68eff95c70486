/** Whose room it is: a legion's colour and its emblem, on banners and plates. */

import { PlaneGeometry } from 'three';
import type { Paint } from '../../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../../art/kit/place.ts';
import { flagPaint, type TeamLook } from '../../../../art/war/flags/team-flag.ts';
import { plane, sharedShape } from '../../../../core/shapes.ts';
import type { RoomSpec } from '../../api.ts';

const NO_LEGION = 0x2a8a3a;

export function teamOf({ legion }: RoomSpec): TeamLook {
  const color = typeof legion?.color === 'number' ? legion.color : NO_LEGION;
  return { color, emblem: String(legion?.emblem ?? 'elephant') };
}

/** The middle of the flag without its golden border: on cloth of the same colour only the emblem shows. */
const emblem = () =>
  sharedShape('emblem', () => {
    const shape = new PlaneGeometry(1, 1);
    const uv = shape.getAttribute('uv');
    for (let i = 0; i < uv.count; i++) uv.setXY(i, 0.1 + 0.8 * uv.getX(i), 0.1 + 0.8 * uv.getY(i));
    return shape;
  });

/** A long cloth with golden hems on a bar; its middle is the origin, the wall at −z. */
export function hanging(place: Place, [w, h]: readonly [number, number], colour: number, bar: Paint = GOLD): void {
  place.box([0, 0, 0], [w, h, 0.02], colour);
  for (const side of [-1, 1]) place.box([side * (w / 2 - 0.05), 0, 0.004], [0.04, h, 0.022], HALL.gold);
  place.box([0, -h / 2 + 0.07, 0.004], [w, 0.05, 0.022], HALL.gold);
  // Points along the lower end, each with a tassel.
  const points = Math.max(1, Math.round(w / 0.75));
  for (let i = 0; i < points; i++) {
    const x = ((i + 0.5) / points - 0.5) * w;
    place.add(U.cone4, [x, -h / 2 - 0.07, 0], [w / points, 0.14, 0.018], HALL.gold, [Math.PI, 0, 0]);
    place.sph([x, -h / 2 - 0.16, 0], [0.05, 0.07, 0.04], HALL.red);
  }
  place.cyl([0, h / 2 + 0.03, 0.01], [0.05, w + 0.16, 0.05], bar, [0, 0, Math.PI / 2]);
  for (const side of [-1, 1]) place.sph([side * (w / 2 + 0.1), h / 2 + 0.03, 0.01], [0.1, 0.1, 0.1], bar);
}

/** A hanging with the legion's emblem on it. */
export function banner(place: Place, size: readonly [number, number], look: TeamLook, bar: Paint = GOLD): void {
  const [w, h] = size;
  hanging(place, size, look.color, bar);
  const across = Math.min(w - 0.12, 0.9 * h);
  place.add(emblem(), [0, 0.08 * h, 0.016], [across, 0.75 * across, 1], flagPaint(look));
}

/** The legion's flag on a small golden board; `w` is its width. */
export function plate(place: Place, w: number, look: TeamLook): void {
  place.box([0, 0, 0], [w + 0.03, 0.75 * w + 0.03, 0.02], GOLD);
  place.add(plane(), [0, 0, 0.013], [w, 0.75 * w, 1], flagPaint(look));
}
