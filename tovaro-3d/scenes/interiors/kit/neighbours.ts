/** The town behind a building, as one sees it over the walls when one looks in from above. */

import { BufferAttribute, BufferGeometry, Color } from 'three';
import { leaves, Y } from '../../../art/furniture/garden.ts';
import { glow } from '../../../art/kit/glow.ts';
import { HALL, Place, U } from '../../../art/kit/place.ts';
import { gable } from '../../../art/kit/shapes.ts';
import { shaded } from '../../../art/kit/tones.ts';
import { smooth01 } from '../../../core/motion.ts';
import { lookup } from '../../../core/outside.ts';
import { tileHash } from '../../../core/random.ts';
import type { RoomKit, RoomSize } from './kit.ts';
import { afterDark, skyColour } from './sky.ts';

const GRASS = 0x86ad5a;
const WATER = 0x5aa8c0;
const ROOFS = [0xb85a3c, 0xc87a48, 0x4a8078, 0xa84c38, 0xb86844, 0x587898, 0xc0704a] as const;
const WALLS = [0xf0e4c8, 0xe4cfa4, 0xf4ece0] as const;
/** Between the rows of houses, and between two houses of a row. */
const ROW = 6.8;
const PLOT = 6.2;
/**
 * With the first row 5.5 m behind the back wall, the sixth lies at 5.5 + 5 * 6.8 = 39.5 m, well
 * within the ground's edge.
 */
const ROWS = 6;
const FAR = 70;
const SIDES = 24;

/** How much of a colour is lost in the mist, so far behind the house. */
const mist = (far: number) => 0.05 + 0.78 * smooth01(far / 50);

/** A lawn around the house that loses itself in the mist. */
function lawn(colourAt: (far: number) => number): BufferGeometry {
  // The first ring has radius 0: all its points meet in the centre, but they carry a colour of
  // their own, which `buildNeighbours` uses for the shore.
  const rings = [0, 8, 16, 24, 32, 42, 54, FAR];
  const [places, colours, index]: [number[], number[], number[]] = [[], [], []];
  for (const [ring, r] of rings.entries()) {
    const colour = new Color(colourAt(r));
    for (let i = 0; i < SIDES; i++) {
      const a = (2 * Math.PI * i) / SIDES;
      places.push(r * Math.cos(a), 0, r * Math.sin(a));
      colours.push(colour.r, colour.g, colour.b);
      // The innermost ring has no ring inside it; its indices minus `SIDES` would be negative.
      if (ring === 0) continue;
      // The remainder closes the circle: after point 23 comes point 0 of the same ring.
      const [here, next] = [ring * SIDES + i, ring * SIDES + ((i + 1) % SIDES)];
      // Two triangles join this ring to the one inside it. Their order makes the front face up;
      // reversed, the lawn would be culled from above.
      index.push(here, here - SIDES, next, next, here - SIDES, next - SIDES);
    }
  }
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(Float32Array.from(places), 3));
  shape.setAttribute('color', new BufferAttribute(Float32Array.from(colours), 3));
  shape.setIndex(index);
  return shape;
}

function house(place: Place, i: number, lit: boolean): void {
  // Size and colours follow from `i` alone, so a plot gets the same house each time. `i` must not
  // be negative, or the remainders below would miss the lists.
  const [w, d, h] = [3.4 + tileHash(i, 1), 2.6 + 0.6 * tileHash(i, 2), 1.7 + 0.8 * tileHash(i, 3)];
  const roof = ROOFS[i % ROOFS.length]!;
  place.add(U.box, [0, h / 2, 0], [w, h, d], WALLS[i % WALLS.length]!);
  for (const x of [-0.28, 0.28])
    place.box([x * w, 0.55 * h, d / 2 + 0.01], [0.5, 0.6, 0.04], lit ? glow(0xffc870, 0.5) : HALL.teakDark);
  // The roof is turned a quarter, so its first measure spans the depth of the house and its third
  // runs along the width.
  place.add(gable(5), [0, h - 0.1, 0], [1.35 * d, 1.5, 1.2 * w], roof, [0, Math.PI / 2, 0]);
  place.add(U.box, [0, h + 1.38, 0], [1.22 * w, 0.12, 0.16], HALL.gold);
}

/** A tree as one sees it from above. */
export function tree(place: Place, s: number): void {
  place.add(U.cyl6, [0, 0.8 * s, 0], [0.24 * s, 1.6 * s, 0.24 * s], Y.woodD);
  leaves(place, [0, 2 * s, 0], [1.9 * s, 1.6 * s, 1.9 * s], Y.leafD);
  leaves(place, [0.3 * s, 2.4 * s, 0.3 * s], [1.3 * s, 1.1 * s, 1.3 * s], Y.leaf);
}

/** An island with a sandy shore. */
function island(place: Place, s: number): void {
  place.cyl([0, 0.1, 0], [2.6 * s, 0.24, 1.7 * s], 0xe0cc98);
  for (const [x, z, w] of [
    [-0.4, 0, 1.5],
    [0.5, 0.1, 1.1],
  ] as const)
    leaves(place, [x * s, 0.1, z * s], [w * s, 1.3 * w * s, w * s], w > 1.2 ? Y.leafD : Y.leaf);
}

function boat(place: Place, i: number): void {
  place.sph([0, 0.1, 0], [2.6, 0.7, 0.9], 0xb87a48);
  place.cyl([0, 1.2, 0], [0.08, 2.2, 0.08], HALL.teakDark);
  place.add(U.cone4, [0, 1.5, 0.06], [1.7, 1.9, 0.06], i % 2 ? 0xf8f0e0 : 0xe89a30);
}

/** What lies behind the rooms that are not in the middle of the town. */
const BEHIND: Readonly<Record<string, 'sea' | 'woods'>> = {
  dock: 'sea',
  fish_market: 'sea',
  fisher_hut: 'sea',
  lumber_hut: 'woods',
  mine_cave: 'woods',
  farm_office: 'woods',
};

export function buildNeighbours({ room, spec, low, night }: RoomKit, { D }: RoomSize): void {
  const air = skyColour(night);
  // Night comes before mist: the air already has its night colour, and darkening it again would
  // make far things too dark.
  const seen = (colour: number, far: number) =>
    new Color(afterDark(shaded(colour, 0.84), night)).lerp(air, mist(far)).getHex();
  const behind = lookup(BEHIND, spec.kind, 'town');
  // The bar that a plot's hash must stay under to get a house instead of a tree. It has no effect
  // by the sea, where the loop leaves earlier.
  const houses = behind === 'town' ? 0.62 : 0.12;
  // By the sea only the centre point is grass, and from 8 m outwards all is water, so the shore
  // blends in between.
  const ground = lawn((far) => seen(behind === 'sea' && far > 0 ? WATER : GRASS, far - 8));
  // It lies 0.02 below the plots, and the white tint leaves the colours of its points as they are.
  room.add(ground, [0, -0.22, 0], [1, 1, 1], 0xffffff);
  for (let row = 0; row < ROWS; row++) {
    const far = 5.5 + ROW * row;
    // Each row paints through its own distance, so `house`, `tree` and the others can name plain
    // colours and still fade. The frame remains the room's.
    const place = new Place(room.pieces.painted({ get: (colour) => seen(colour, far) }));
    const half = row < 2 ? 2 : 3;
    for (let i = -half; i <= half; i++) {
      // No two plots share a key: row 0 uses 1 to 5, row 2 uses 14 to 20. It is never negative, as
      // `house` needs.
      const key = 7 * row + i + 3;
      // Odd rows are shifted by half a plot, 3.1 m, so that their houses show through the gaps of
      // the row in front.
      const x = PLOT * (i + (row % 2) / 2 + 0.24 * tileHash(key, 4) - 0.12);
      const z = -D / 2 - far;
      // Some turn to the side.
      const turn = 0.3 * tileHash(key, 6) - 0.15 + (key % 3 ? 0 : Math.PI / 2);
      const plot = place.at([x, -0.2, z], [0, turn, 0]);
      // A key divisible by 3 gives an island, though not in the two nearest rows; remainder 1
      // gives a boat, and the rest stays open water.
      if (behind === 'sea') {
        if (key % 3 === 0 && row > 1) island(plot, 1 + tileHash(key, 5));
        else if (key % 3 === 1) boat(place.at([x, -0.2, z], [0, 1.2 * tileHash(key, 6) - 0.6, 0]), key);
        continue;
      }
      if (tileHash(key, 5) < houses) house(plot, key, night > 0.5);
      else tree(plot, 1.5);
      // The low tier drops the trees beside even plots, which leaves 2 of 5 in a near row and 4 of
      // 7 in a far one.
      if (low && i % 2 === 0) continue;
      tree(place.at([x + PLOT / 2, -0.2, z + 2.4 * tileHash(key, 7)]), 1 + 0.5 * tileHash(key, 8));
    }
  }
}
