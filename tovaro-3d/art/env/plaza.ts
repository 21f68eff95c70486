/** What stands about on squares: flags along their edges, flower beds with benches, snack carts with their keepers. */

import type { Pose, Spot } from '../../core/motion.ts';
import type { Pieces, Vec3 } from '../../core/pieces.ts';
import { tileHash } from '../../core/random.ts';
import { box, cone, cylinder, sphere } from '../../core/shapes.ts';
import type { ChunkSite } from '../../model/chunk-site.ts';
import { districtKindAt } from '../../model/tiles.ts';
import { flag } from '../kit/flag.ts';
import type { Standing } from './gatherings.ts';
import { hasStreetLamp } from './lamp-places.ts';
import { blobPet, PET_FUR } from './life/blob-pet.ts';

const FLOWERS = [0xe8506a, 0xf2c040, 0xf4f4f4, 0xb06ad0, 0xf08a3a] as const;
const EDGES = [
  [0, -1],
  [0, 1],
  [-1, 0],
  [1, 0],
] as const;
type Edge = (typeof EDGES)[number];

const parasol = () => cone(4, true);
const isPaved = (tile: string) => tile === 'R' || tile === 'O';
const mod = (value: number, by: number) => ((value % by) + by) % by;

/** What a tile of a square has room for, and the side on which the pavement ends there. */
interface Decor {
  thing: 'flag' | 'bed' | 'cart';
  edge: Edge | undefined;
  kind: string;
}

function spotAt({ city, tileAt }: Pick<ChunkSite, 'city' | 'tileAt'>, x: number, y: number): Decor | null {
  const pole = mod(2 * x + 3 * y, 10) === 0;
  const bed = mod(x, 12) === 2 && mod(y, 12) === 8;
  const middle = mod(x, 12) === 8 && mod(y, 12) === 2;
  const side = mod(7 * x + 3 * y, 23) === 0 && tileHash(x, y, 83) < 0.7;
  if (!(pole || bed || middle || side) || !isPaved(tileAt(x, y))) return null;
  const kind = districtKindAt(city, x, y);
  if (kind !== 'square' && kind !== 'temple' && kind !== 'market') return null;
  if (city.officials.some((o) => x >= o.x - 2 && x < o.x + o.w + 2 && y >= o.y - 2 && y < o.y + o.h + 2)) return null;
  const edge = EDGES.find(([dx, dy]) => {
    const next = tileAt(x + dx, y + dy);
    return next !== ' ' && next !== '' && !isPaved(next);
  });
  if (edge) {
    // Its lamp would come out of the parasol.
    if (tileAt(x, y) === 'R' && hasStreetLamp(x, y)) return null;
    if (pole && kind !== 'market') return { thing: 'flag', edge, kind };
    return side ? { thing: 'cart', edge, kind } : null;
  }
  if (kind !== 'square' || !(bed || middle)) return null;
  for (let v = y - 2; v <= y + 2; v++) for (let u = x - 2; u <= x + 2; u++) if (!isPaved(tileAt(u, v))) return null;
  return { thing: bed ? 'bed' : 'cart', edge, kind };
}

/** The spots of a chunk with something on them. Not every edge gets its cart. */
function* spotsIn(site: Pick<ChunkSite, 'city' | 'tileAt' | 'quality' | 'x0' | 'y0' | 'x1' | 'y1'>) {
  const { x0, y0, x1, y1 } = site;
  const most = site.quality === 'low' ? 1 : 3;
  let carts = 0;
  for (let y = y0; y < y1; y++)
    for (let x = x0; x < x1; x++) {
      const spot = spotAt(site, x, y);
      if (!spot || (spot.thing === 'cart' && spot.edge && carts >= most)) continue;
      if (spot.thing === 'cart') carts++;
      yield { x, y, ...spot };
    }
}

/** Decorates the squares, temple grounds and markets of a chunk. */
export function plazaDecor(site: ChunkSite): void {
  for (const { thing, x, y, edge, kind } of spotsIn(site)) {
    if (thing === 'bed') flowerBed(site.pieces.frame([x + 0.5, 0, y + 0.5]), site.quality === 'low');
    else if (thing === 'flag') flagPole(site, x, y, edge!, kind);
    else snackCart(site.pieces, x, y, edge);
  }
}

/** The circles that all of it fills. */
export function* plazaThings(site: Parameters<typeof spotsIn>[0]): Generator<Standing> {
  for (const { thing, x, y, edge } of spotsIn(site)) {
    if (thing === 'bed') yield { x: x + 0.5, z: y + 0.5, r: 1.55 };
    else if (thing === 'flag') yield { ...flagPlace(x, y, edge!), r: 0.2 };
    else {
      const { x: px, z, yaw } = cartPlace(x, y, edge);
      // Its flower pot and its keeper stand beside it.
      const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
      yield { x: px - 0.2 * cos - 0.15 * sin, z: z + 0.2 * sin - 0.15 * cos, r: 0.8 };
    }
  }
}

const flagPlace = (x: number, y: number, [dx, dy]: Edge): Spot => ({ x: x + 0.5 + 0.3 * dx, z: y + 0.5 + 0.3 * dy });

/** With its back to the edge of the pavement. */
function cartPlace(x: number, y: number, [dx, dy]: Edge = EDGES[1]): Pose {
  return { x: x + 0.5 + 0.1 * dx, z: y + 0.5 + 0.1 * dy, yaw: Math.atan2(-dx, -dy) };
}

/** Stripes from the top. */
const THAI = [0xc8282e, 0xf4f4f4, 0x2a2c6a, 0x2a2c6a, 0xf4f4f4, 0xc8282e] as const;
const CITY = [0xc8282e, 0xe8c040, 0xc8282e] as const;
const BUDDHIST = [0xf2c040] as const;

function flagPole(site: ChunkSite, x: number, y: number, edge: Edge, kind: string): void {
  const [dx, dy] = edge;
  const turn = Math.atan2(dy, -dx) + Math.PI / 2 + (tileHash(x, y, 82) - 0.5) * 0.6;
  const at = flagPlace(x, y, edge);
  const pieces = site.pieces.frame([at.x, 0, at.z], turn);
  pieces.place(box(), 0x9a9284, [0, 0.08, 0], [0.3, 0.16, 0.3]);
  const luck = kind === 'temple' ? 0 : tileHash(x, y, 81);
  const cloth = luck < 0.3 ? BUDDHIST : luck < 0.75 ? THAI : CITY;
  flag({ pieces, anim: site.anim, low: false }, 0, 0, 3.5, cloth, { length: 1.1, pole: 0xd8d0c0, knob: 0xc99a2e });
}

function flowerBed(bed: Pieces, low: boolean): void {
  bed.place(cylinder(12), 0xb8ae98, [0, 0.18, 0], [1.5, 0.36, 1.5]);
  bed.place(cylinder(12), 0xcac0aa, [0, 0.35, 0], [1.58, 0.05, 1.58]);
  bed.place(cylinder(12), 0x5e4630, [0, 0.38, 0], [1.3, 0.02, 1.3]);
  for (let i = 0; i < (low ? 5 : 9); i++) {
    const [a, r] = [0.7 * i, i < 4 ? 0.3 : 0.5];
    const p: Vec3 = [r * Math.cos(a), 0.47, r * Math.sin(a)];
    bed.soft().place(sphere(6, 4), FLOWERS[i % 5]!, p, [0.18, 0.14, 0.18]);
  }
  bed.soft().place(sphere(8, 6), 0x4f7d3a, [0, 0.62, 0], 0.5);
  for (const side of [-1, 1]) {
    bed.place(box(), 0x8a5a32, [1.4 * side, 0.24, 0], [0.24, 0.05, 0.9]);
    for (const z of [-0.32, 0.32]) bed.place(box(), 0x5a3a22, [1.4 * side, 0.11, z], [0.18, 0.22, 0.08]);
  }
}

function snackCart(pieces: Pieces, x: number, y: number, edge: Edge | undefined): void {
  const place = cartPlace(x, y, edge);
  const cart = pieces.frame([place.x, 0, place.z], place.yaw);
  cart.place(box(), 0x9a6a3a, [0, 0.42, 0.05], [0.75, 0.32, 0.45]);
  cart.place(box(), 0xe8dcc0, [0, 0.6, 0.05], [0.8, 0.04, 0.5]);
  for (const side of [-1, 1])
    cart.place(cylinder(10), 0x3a3a3a, [0.4 * side, 0.15, 0.05], [0.3, 0.05, 0.3], [0, 0, Math.PI / 2]);
  cart.place(cylinder(6), 0x6a4a2c, [0.3, 0.9, -0.1], [0.04, 1.4, 0.04]);
  const canopy = [0xd83a2a, 0x2a7ac8, 0x3a9a5a, 0xe8a83a][Math.floor(tileHash(x, y, 84) * 4)]!;
  cart.place(parasol(), canopy, [0.3, 1.62, -0.1], [1.7, 0.32, 1.7]);
  cart.place(sphere(6, 4), 0xf4f4f4, [0.3, 1.8, -0.1], 0.06);
  for (const [i, colour] of [0xf2c040, 0xe8742a, 0x8ac04a, 0xd83a3a, 0xf4e8c8].entries())
    cart.place(sphere(6, 4), colour, [-0.28 + 0.14 * i, 0.67, 0.08 + 0.1 * (i % 2)], [0.11, 0.09, 0.11]);
  keeper(cart.frame([-0.05, 0, -0.5]), 1.35, PET_FUR[Math.floor(tileHash(x, y, 85) * PET_FUR.length)]!, 0xc9a46a);
  const pot = cart.frame([-0.75, 0, 0.1]);
  pot.place(box(), 0x8a5a32, [0, 0.15, 0], [0.36, 0.3, 0.36]);
  for (let i = 0; i < 4; i++) {
    const [u, v] = [i % 2 ? 0.08 : -0.08, i > 1 ? 0.08 : -0.08];
    pot.soft().place(sphere(6, 4), 0x4f7d3a, [u, 0.31, v], [0.16, 0.1, 0.16]);
    pot.soft().place(sphere(6, 4), FLOWERS[i]!, [u, 0.37, v], [0.1, 0.08, 0.1]);
  }
}

/** A small pet in a pointed straw hat, or a red one. */
export function keeper(place: Pieces, size: number, fur: number, hat: number): void {
  const pet = place.frame([0, 0, 0], 0, size);
  blobPet(pet, fur);
  pet.place(cone(8), hat, [0, 0.62, 0], [0.56, 0.17, 0.56]);
}
