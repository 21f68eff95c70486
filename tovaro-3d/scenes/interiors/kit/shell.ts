/** The room itself: floor, walls, ceiling, and the frame of the open front that the camera looks through. */

import { PlaneGeometry } from 'three';
import { glow, type Paint } from '../../../art/kit/glow.ts';
import { GOLD, HALL, type Place, U } from '../../../art/kit/place.ts';
import { shaded } from '../../../art/kit/tones.ts';
import { tileHash } from '../../../core/random.ts';
import { plane, sharedShape } from '../../../core/shapes.ts';
import type { RoomKit, ShellSpec } from './kit.ts';
import { buildNeighbours } from './neighbours.ts';
import { buildEaves, buildStreet } from './street-front.ts';

/** Half a wall: its inner face lies this far before its middle. */
const FACE = 0.075;
const WAINSCOT = 1;
const PANEL = 0.66;
const BOARD = 0.3;
const FLAG = 0.72;
/** The floor goes on before the open front, where the visitor stands. */
export const PORCH = 1.2;

/** Timber is laid in boards, all else in flags and plaster. */
const TIMBER: ReadonlySet<number> = new Set([HALL.teak, HALL.teakDark, HALL.teakLight, HALL.bamboo]);

const LACQUER: ReadonlySet<number> = new Set([HALL.red, HALL.redDeep]);

interface WallStyle {
  wall: number;
  wainscot: number;
  /** Posts, beams and the cornice. */
  frame: number;
  trim: Paint;
}

export function styleOf({ wall, wainscot, ceiling, trim = HALL.gold }: ShellSpec): WallStyle {
  return { wall, wainscot, frame: ceiling, trim: trim === HALL.gold ? GOLD : trim };
}

/** A flat piece facing up, with corners along its length for the soft shade. */
function slab(place: Place, x: number, z: number, w: number, d: number, colour: number): void {
  const [nx, nz] = [Math.max(1, Math.round(w / 0.4)), Math.max(1, Math.round(d / 0.4))];
  const shape = sharedShape(`slab ${nx} ${nz}`, () => new PlaneGeometry(1, 1, nx, nz).rotateX(-Math.PI / 2));
  place.add(shape, [x, 0, z], [w, 1, d], colour);
}

/** Boards that run towards the visitor, or stone flags; the joints show the dark ground below. */
export function buildFloor(place: Place, W: number, D: number, colour: number): void {
  place.box([0, -0.056, 0], [W, 0.1, D], shaded(colour, 0.5));
  const joint = 0.012;
  if (!TIMBER.has(colour)) {
    const [columns, rows] = [Math.round(W / FLAG), Math.round(D / FLAG)];
    const [w, d] = [W / columns, D / rows];
    for (let i = 0; i < columns; i++)
      for (let j = 0; j < rows; j++) {
        const tone = 0.93 + 0.12 * tileHash(i, j, 3);
        slab(place, (i + 0.5) * w - W / 2, (j + 0.5) * d - D / 2, w - joint, d - joint, shaded(colour, tone));
      }
    return;
  }
  const count = Math.round(W / BOARD);
  const w = W / count;
  for (let i = 0; i < count; i++) {
    let from = -D / 2;
    for (let piece = 0; from < D / 2 - 0.01; piece++) {
      // No two neighbouring boards end at the same place.
      const length = piece === 0 ? 0.8 + 2 * tileHash(i, 1) : 2.2 + 1.4 * tileHash(i, piece, 2);
      const to = D / 2 - from - length < 0.7 ? D / 2 : from + length;
      const tone = 0.86 + 0.24 * tileHash(i, piece, 5);
      slab(place, (i + 0.5) * w - W / 2, (from + to) / 2, w - joint, to - from - joint, shaded(colour, tone));
      from = to;
    }
  }
}

/** A wall along x that faces +z, its middle on the origin; `posts` stand at these x. */
export function buildWall(
  place: Place,
  length: number,
  H: number,
  { wall, wainscot, frame, trim }: WallStyle,
  posts: readonly number[],
): void {
  place.box([0, H / 2, 0], [length, H, 2 * FACE], wall);
  if (TIMBER.has(wall)) {
    const count = Math.round(length / BOARD);
    for (let i = 0; i < count; i++) {
      const [x, w] = [((i + 0.5) / count - 0.5) * length, length / count - 0.014];
      const tone = 0.9 + 0.16 * tileHash(i, Math.round(length), 7);
      place.box([x, (H + WAINSCOT) / 2, FACE], [w, H - WAINSCOT, 0.016], shaded(wall, tone));
    }
  }
  // Framed panels: the field lies behind its rails.
  const field = shaded(wainscot, 0.8);
  place.box([0, WAINSCOT / 2, FACE + 0.01], [length, WAINSCOT, 0.02], field);
  for (const [y, h] of [
    [0.2, 0.1],
    [WAINSCOT - 0.05, 0.1],
  ] as const)
    place.box([0, y, FACE + 0.03], [length, h, 0.03], wainscot);
  const panels = Math.round(length / PANEL);
  for (let i = 0; i <= panels; i++) {
    const x = (i / panels - 0.5) * length;
    place.box([x, 0.55, FACE + 0.03], [0.09, 0.72, 0.028], wainscot);
    if (i < panels)
      place.box([x + length / panels / 2, 0.575, FACE + 0.022], [length / panels - 0.24, 0.5, 0.014], wainscot);
  }
  place.box([0, 0.075, FACE + 0.035], [length, 0.15, 0.05], shaded(wainscot, 0.7));
  place.box([0, WAINSCOT + 0.02, FACE + 0.04], [length, 0.05, 0.06], trim);

  // Flat: the edge of a thicker post, seen from the front, is so thin that it flickers through what hangs before it.
  const rows = Math.round((H - WAINSCOT) / 0.6);
  const post = sharedShape(`post ${rows}`, () => new PlaneGeometry(1, 1, 1, rows));
  for (const x of posts) place.add(post, [x, (H + WAINSCOT) / 2, FACE + 0.014], [0.13, H - WAINSCOT, 1], frame);
  const top = H - 0.1;
  // A little lower than the wall: from above one sees both.
  place.box([0, top - 0.012, FACE + 0.05], [length, 0.2, 0.12], frame);
  place.box([0, top - 0.13, FACE + 0.03], [length - 0.01, 0.05, 0.08], trim);
  if (trim !== GOLD) return;
  // Fine rooms have gilded lozenges on lacquer, and a hem of leaves below the cornice.
  if (LACQUER.has(wall)) lozenges(place, length, H);
  const leaves = Math.round(length / 0.26);
  for (let i = 0; i < leaves; i++)
    place.add(U.cone4, [((i + 0.5) / leaves - 0.5) * length, top - 0.25, FACE + 0.012], [0.36, 0.2, 0.04], GOLD, [
      Math.PI,
      0,
      0,
    ]);
}

function lozenges(place: Place, length: number, H: number): void {
  const columns = Math.round(length / 0.62);
  const rows = Math.floor((H - WAINSCOT - 0.7) / 0.55);
  for (let row = 0; row < rows; row++)
    for (let i = row % 2; i < columns; i += 2) {
      const [x, y] = [((i + 0.5) / columns - 0.5) * length, WAINSCOT + 0.4 + 0.55 * row];
      const stud = place.at([x, y, FACE + 0.008], [0, 0, Math.PI / 4]);
      stud.add(U.cone4, [0, 0, 0], [0.13, 0.016, 0.13], GOLD, [Math.PI / 2, 0, 0]);
    }
}

/** Boards on beams, or gilded coffers. */
export function buildCeiling(place: Place, W: number, D: number, H: number, colour: number, coffered: boolean): void {
  place.box([0, H + 0.05, 0], [W, 0.1, D], colour);
  if (coffered) {
    coffers(place, W, D, H);
    return;
  }
  const boards = Math.round(D / BOARD);
  for (let i = 0; i < boards; i++) {
    const [z, d] = [((i + 0.5) / boards - 0.5) * D, D / boards - 0.02];
    place.box([0, H - 0.004, z], [W - 0.02, 0.02, d], shaded(colour, 1.4 + 0.2 * tileHash(i, 4)));
  }
  const beams = Math.round(D / 1.5);
  for (let i = 0; i < beams; i++)
    place.box([0, H - 0.09, ((i + 0.5) / beams - 0.5) * D + 0.004], [W, 0.16, 0.18], shaded(colour, 1.15));
}

function coffers(place: Place, W: number, D: number, H: number): void {
  const [w, d] = [W / 4 - 0.35, D / 3 - 0.35];
  for (let i = 0; i < 4; i++)
    for (let j = 0; j < 3; j++) {
      const cell = place.at([((i - 1.5) * W) / 4, H, ((j - 1) * D) / 3 - 0.2]);
      for (const side of [-1, 1]) {
        cell.box([0, -0.02, (side * d) / 2], [w, 0.06, 0.08], GOLD);
        cell.box([(side * w) / 2, -0.02, 0], [0.08, 0.06, d], GOLD);
      }
      cell.cyl([0, -0.03, 0], [0.5, 0.05, 0.5], GOLD);
      cell.cone([0, -0.12, 0], [0.18, 0.14, 0.18], GOLD, [Math.PI, 0, 0]);
    }
}

/** A round column with a gilded foot and capital. */
export function column(place: Place, x: number, z: number, H: number, width: number, colour: number): void {
  const post = place.at([x, 0, z]);
  post.cyl([0, H / 2, 0], [width, H, width], colour);
  for (const [y, h, w] of [
    [0.05, 0.1, 1.5],
    [0.14, 0.08, 1.28],
    [H - 0.34, 0.05, 1.14],
    [H - 0.2, 0.12, 1.3],
    [H - 0.08, 0.12, 1.5],
  ] as const)
    post.cyl([0, y, 0], [w * width, h, w * width], GOLD);
}

/** Two columns and the beam between them. */
function buildFront(kit: RoomKit, { W, D, H, col = HALL.red }: ShellSpec): void {
  const z = D / 2 - 0.25;
  for (const side of [-1, 1]) column(kit.room, side * (W / 2 - 0.25), z, H, 0.32, col);
  kit.cover((place) => {
    place.box([0, H - 0.15, z], [W, 0.3, 0.3], col);
    place.box([0, H - 0.32, z], [W, 0.05, 0.32], GOLD);
  });
}

/**
 * The wall behind the visitor, with its folding doors of wood and paper. It is made of sheets that only show from
 * inside: the camera looks through it from the street, and sees it when it turns to the visitor's face.
 */
function buildEntrance(room: Place, W: number, z: number, H: number, { wall, wainscot, frame, trim }: WallStyle): void {
  const front = room.at([0, 0, z], [0, Math.PI, 0]);
  const sheet = (x: number, y: number, w: number, h: number, depth: number, paint: Paint) =>
    front.add(plane(), [x, y, 0.01 * depth], [w, h, 1], paint);
  const [wide, high, leaves] = [0.5 * W, 0.62 * H, 6];
  sheet(0, H / 2 + 0.5, W, H + 1, 0, wall);
  sheet(0, WAINSCOT / 2, W, WAINSCOT, 1, wainscot);
  sheet(0, WAINSCOT + 0.02, W, 0.05, 2, trim);
  sheet(0, high / 2, wide + 0.3, high + 0.15, 3, frame);
  const w = wide / leaves;
  for (let i = 0; i < leaves; i++) {
    const x = (i - (leaves - 1) / 2) * w;
    sheet(x, high / 2, w - 0.04, high - 0.04, 4, shaded(frame, 1.7));
    sheet(x, 0.62 * high, w - 0.16, 0.62 * high, 5, glow(0xffdca0, 0.3));
    sheet(x, 0.15 * high, w - 0.16, 0.2 * high, 5, shaded(frame, 1.3));
    for (const share of [0.42, 0.62, 0.82]) sheet(x, share * high, w - 0.16, 0.03, 6, frame);
    for (const side of [-1, 1]) sheet(x + (side * (w - 0.16)) / 6, 0.62 * high, 0.03, 0.62 * high, 6, frame);
  }
}

/** The walls beside the porch; from above it is open. */
function buildPorch(room: Place, { W, D, H, wall }: ShellSpec): void {
  for (const side of [-1, 1]) {
    const end = room.at([(side * W) / 2, 0, (D + PORCH) / 2], [0, (-side * Math.PI) / 2, 0]);
    end.add(plane(), [0, H / 2 + 0.5, 0], [PORCH, H + 1, 1], wall);
  }
}

export function buildShell(kit: RoomKit, spec: ShellSpec, coffered: boolean): void {
  const { room, low, night } = kit;
  const { W, D, H } = spec;
  const style = styleOf(spec);
  buildFloor(room.at([0, 0, PORCH / 2]), W, D + PORCH, spec.floor);
  const bays = 2 * Math.round(W / 5) + 1;
  const between = Array.from({ length: bays - 1 }, (_, i) => ((i + 1) / bays - 0.5) * W);
  buildWall(room.at([0, 0, -D / 2]), W, H, style, between);
  for (const side of [-1, 1]) {
    // Clear of the windows and pictures.
    const posts = [0.035 * D, -0.31 * D].map((z) => side * z);
    buildWall(room.at([(side * W) / 2, 0, 0], [0, (-side * Math.PI) / 2, 0]), D, H, style, posts);
  }
  kit.cover((room) => {
    buildCeiling(room, W, D, H, spec.ceiling, coffered);
    buildPorch(room, spec);
    buildEaves(room, spec, D / 2 + PORCH, night);
  });
  buildFront(kit, spec);
  buildEntrance(room, W, D / 2 + PORCH, H, style);
  buildStreet(room, spec, D / 2 + PORCH, night, low);
  buildNeighbours(kit, spec);
}
