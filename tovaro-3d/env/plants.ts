/** The town's plants and the lantern that stands among them, as small flat-shaded models on their own roots. */

import { type BufferGeometry, IcosahedronGeometry, type Mesh } from 'three';
import { Pieces } from '../core/pieces.ts';
import { box, cylinder, sharedShape, solid, sphere } from '../core/shapes.ts';

/**
 * `post` and `lamp` are two halves of one lantern, built in the same coordinates: placed with the
 * same matrix they meet, the lamp under the end of the arm.
 */
export type PlantKind = 'palm' | 'broad' | 'banana' | 'bush' | 'flowers' | 'bamboo' | 'post' | 'lamp';

/** Shapes by kind, free to be used with any vertex-coloured material. */
export type PlantShapes = Readonly<Record<PlantKind, BufferGeometry>>;

/**
 * Builds new geometries at each call. Only `palm` and `broad` heed `detailed`; the other kinds
 * come out the same either way.
 */
export function plantShapes(detailed: boolean): PlantShapes {
  return {
    palm: facets((pieces) => palm(pieces, detailed)),
    broad: facets((pieces) => broadleaf(pieces, detailed)),
    banana: facets(banana),
    bush: facets(bush),
    flowers: facets(flowers),
    bamboo: facets(bamboo),
    post: facets(lanternPost),
    lamp: lanternLamp(),
  };
}

/**
 * Takes the geometry of the first mesh that `Pieces` builds and drops the rest, so all that one
 * `build` places has to end up in a single mesh.
 */
function merged(build: (pieces: Pieces) => void): BufferGeometry {
  const pieces = new Pieces();
  build(pieces);
  return (pieces.build().children[0] as Mesh).geometry;
}

/** One geometry whose faces are flat whatever material draws them. */
function facets(build: (pieces: Pieces) => void): BufferGeometry {
  const smooth = merged(build);
  // Each triangle gets three vertices of its own. With shared ones `computeVertexNormals` would
  // average over the neighbouring faces and round the edges off.
  const flat = smooth.toNonIndexed().deleteAttribute('normal');
  flat.computeVertexNormals();
  flat.computeBoundingSphere();
  return flat;
}

/**
 * Half a unit in radius, so that a scale is the same as a diameter: 2 * 0.75 gives a crown 1.5
 * across.
 */
const roundBlob = () => sharedShape('plant blob', () => new IcosahedronGeometry(0.5, 1));

/** A tapering stem around `at`, its middle. */
function stem(
  pieces: Pieces,
  colour: number,
  at: readonly [number, number, number],
  foot: number,
  top: number,
  height: number,
  lean: readonly [number, number, number] = [0, 0, 0],
  sides = 6,
): void {
  // Only the ratio of the radii goes into the shape, the real width comes from the scale. A foot
  // of 0.15 with a top of 0.1 asks for a ratio of 0.67 and a scale of 0.3. `foot` must not be 0.
  pieces.place(cylinder(sides, top / foot), colour, at, [2 * foot, height, 2 * foot], lean);
}

/** A leaf that reaches out from a point, turned by `yaw` and falling by `droop`. */
function leaf(
  pieces: Pieces,
  colour: number,
  from: readonly [number, number, number],
  size: readonly [number, number, number],
  yaw: number,
  droop: number,
  behind: number,
): void {
  // The box is placed by its middle, so the middle moves out by half the length, less the bit that
  // stays `behind` the point and hides the joint. A palm frond of 1.15 with 0.025 behind has its
  // middle at 0.5625 - 0.0125 or so: exactly 0.55. Cosine and sine of `droop` keep the inner end
  // at the point when the leaf tilts; a negative `droop` lifts it.
  const reach = size[0] / 2 - behind;
  pieces
    .frame(from, yaw)
    .place(box(), colour, [reach * Math.cos(droop), -reach * Math.sin(droop), 0], size, [0, 0, -droop]);
}

function palm(pieces: Pieces, detailed: boolean): void {
  // The plain palm has half the segments, twice as tall, so that it keeps its size.
  const joined = detailed ? 1 : 2;
  // How far the trunk has bent towards +x so far. It ends at 0.45 in both versions, which is where
  // the crown sits.
  let x = 0;
  for (let i = 0; i < 6; i += joined) {
    const r = 0.085 - 0.008 * i;
    const bend = 0.045 + 0.012 * i;
    // A joined segment stands in the middle of the two it replaces. For i = 0 the detailed ones
    // are centred at 0.23 and 0.67 and reach from 0 to 0.9; the plain one is centred at 0.45 and
    // is 0.9 high.
    const at = [x + (joined - 1) * 0.5 * bend, 0.23 + 0.44 * i + (joined - 1) * 0.22, 0] as const;
    // Counts the segments drawn, not `i`: in the plain palm `i` is even throughout, and the trunk
    // would have one colour.
    const colour = (i / joined) % 2 === 0 ? 0x7a5c3c : 0x8a6a48;
    stem(pieces, colour, at, r, 0.92 * r, 0.46 + (joined - 1) * 0.44, [0, 0, -0.08]);
    // Adds the bend of the skipped segment too, else the plain crown would hang beside its trunk.
    for (let j = i; j < i + joined; j++) x += 0.045 + 0.012 * j;
  }
  const fronds = detailed ? 8 : 5;
  for (let k = 0; k < fronds; k++) {
    const even = k % 2 === 0;
    const yaw = (2 * Math.PI * k) / fronds;
    leaf(pieces, even ? 0x3f7a30 : 0x4f8a3a, [x, 2.7, 0], [1.15, 0.02, 0.26], yaw, even ? 0.42 : 0.6, 0.025);
  }
  // Steps of 2.1 radians are close to a third of a turn, which spreads the three around the trunk
  // just below the fronds.
  for (let k = 0; k < 3; k++)
    pieces.place(sphere(6, 5), 0x6a4a22, [x + 0.1 * Math.cos(2.1 * k), 2.58, 0.1 * Math.sin(2.1 * k)], 0.16);
}

function broadleaf(pieces: Pieces, detailed: boolean): void {
  stem(pieces, 0x6a4a30, [0, 0.6, 0], 0.15, 0.1, 1.2);
  const crowns = [
    [0, 1.55, 0, 0.75, 0x3f7a34],
    [0.35, 1.35, 0.15, 0.5, 0x4a8a3a],
    [-0.3, 1.4, -0.2, 0.55, 0x356a2c],
    [0.05, 1.95, -0.05, 0.45, 0x4f9440],
  ] as const;
  // The order of the list matters: the plain tree keeps the first two crowns. They are 1.2 times
  // as large, 1.8 instead of 1.5 for the first, to fill some of the room of those left out.
  for (const [x, y, z, r, colour] of crowns.slice(0, detailed ? 4 : 2))
    pieces.place(detailed ? roundBlob() : solid(20), colour, [x, y, z], 2 * r * (detailed ? 1 : 1.2));
}

function banana(pieces: Pieces): void {
  stem(pieces, 0x7a8a4a, [0, 0.45, 0], 0.1, 0.07, 0.9);
  for (let k = 0; k < 6; k++) {
    const colour = k % 2 === 0 ? 0x4a8a34 : 0x5a9a40;
    // The negative droop makes these leaves rise from the top of the stem.
    leaf(pieces, colour, [0, 0.9, 0], [0.75, 0.02, 0.3], (2 * Math.PI * k) / 6, -0.45, 0.015);
  }
}

function bush(pieces: Pieces): void {
  pieces.place(solid(20), 0x3a6a30, [0, 0.22, 0], 0.72);
  pieces.place(solid(20), 0x4a7a38, [0.25, 0.18, 0.1], 0.52);
  pieces.place(solid(20), 0x33602a, [-0.22, 0.17, -0.08], 0.5);
}

const BLOSSOMS = [0xe84a6a, 0xf2c040, 0xffffff, 0xd8507a, 0xf08a3a] as const;

function flowers(pieces: Pieces): void {
  pieces.place(solid(20), 0x4a7a38, [0, 0.1, 0], [0.616, 0.22, 0.616]);
  // The distance from the middle runs through 0.09, 0.18 and 0.27 while the angle goes on, so the
  // blossoms don't form a ring. With seven blossoms and five colours the first two colours come
  // twice.
  for (let k = 0; k < 7; k++) {
    const reach = 0.09 * ((k % 3) + 1);
    const at = [reach * Math.cos(2.4 * k), 0.2, reach * Math.sin(2.4 * k)] as const;
    pieces.place(sphere(5, 4), BLOSSOMS[k % 5]!, at, 0.12);
  }
}

function bamboo(pieces: Pieces): void {
  for (let k = 0; k < 5; k++) {
    const a = 1.3 * k;
    const reach = 0.12 + 0.1 * (k % 2);
    const [x, z] = [reach * Math.cos(a), reach * Math.sin(a)];
    // Heights run 2.2, 2.7, 3.2, 2.2, 2.7. The stem is placed by its middle, hence half the height
    // below; the leaves sit at 0.6, 0.75 and 0.9 of it.
    const height = 2.2 + 0.5 * (k % 3);
    const lean = [0.05 * Math.cos(a), 0, 0.05 * Math.sin(a)] as const;
    stem(pieces, 0x8aa04a, [x, height / 2, z], 0.04, 0.035, height, lean, 5);
    for (let j = 0; j < 3; j++)
      leaf(pieces, 0x5a8a34, [x, height * (0.6 + 0.15 * j), z], [0.4, 0.01, 0.08], a + 2 * j, 0.3, 0);
  }
}

/** A post on its foot, with an arm towards +x for the lamp. */
function lanternPost(pieces: Pieces): void {
  pieces.place(box(), 0x4a2f1c, [0, 0.75, 0], [0.08, 1.5, 0.08]);
  pieces.place(box(), 0x4a2f1c, [0.16, 1.48, 0], [0.4, 0.05, 0.05]);
  pieces.place(box(), 0x8a8478, [0, 0.03, 0], [0.22, 0.06, 0.22]);
}

/**
 * Goes past `facets` and so keeps the normals it was merged with. The middle at x = 0.3 lies under
 * the arm, which ends at 0.36.
 */
function lanternLamp(): BufferGeometry {
  return merged((pieces) => pieces.place(sphere(8, 6), 0xd8402a, [0.3, 1.3, 0], [0.26, 0.325, 0.26]));
}
