/** The town as one sees it from its highest platform: roofs in a green valley, and hills all around. */

import { BufferAttribute, BufferGeometry, SphereGeometry } from 'three';
import { glow } from '../../../../art/kit/glow.ts';
import { GOLD, Place, U } from '../../../../art/kit/place.ts';
import { gable } from '../../../../art/kit/shapes.ts';
import { lerp } from '../../../../core/motion.ts';
import { linearRgb } from '../../../../core/outside.ts';
import { tileHash } from '../../../../core/random.ts';
import { sharedShape, solid, sphere } from '../../../../core/shapes.ts';
import { afterDark } from '../../kit/sky.ts';

const TURN = 2 * Math.PI;
/** Distances from the tower, with the height of the ground there: the town climbs the slopes of its valley. */
const SLOPE = [
  [0, -7],
  [7, -6.4],
  [13, -3.6],
  [20, -1.2],
  [28, 0.6],
  [37, 1.8],
  [48, 2.6],
  [60, 3],
] as const;
/**
 * The lookup in ground multiplies by 5, the length of this list, so a colour added here needs a
 * new factor there. Roofs and walls use the length of their own lists.
 */
const FIELDS = [0x7fae4e, 0x8fb855, 0xa9bf58, 0x6f9f4a, 0xc8c060] as const;
const RIVER = 0x5fa8bc;
const ROOFS = [0xb8462e, 0xc8583a, 0xa83a2a, 0xd88a3a, 0x3f7a6a] as const;
const WALLS = [0xf0e4c8, 0xe4cfa4, 0xc89a68, 0xf4ece0] as const;
const HAZE = 0xb4d0d8;

/**
 * Finds the first distance in SLOPE that is not below r and blends from the entry before it. For r
 * = 10 that is halfway from -6.4 to -3.6, so -5. The lower limit of 1 gives r = 0 a previous
 * entry. Callers must keep r within 0 to 60, as findIndex has no match beyond the last distance.
 */
function groundAt(r: number): number {
  const i = Math.max(
    1,
    SLOPE.findIndex(([far]) => far >= r),
  );
  const [[r0, y0], [r1, y1]] = [SLOPE[i - 1]!, SLOPE[i]!];
  return lerp(y0, y1, (r - r0) / (r1 - r0));
}

/** What is far away takes on the colour of the air. */
function hazy(colour: number, r: number): number {
  // Up to 18 from the tower colours stay pure. The share then grows with distance, 0.4 at 48, and
  // stops at 0.55 so that far things keep some colour of their own.
  const share = Math.min(0.55, Math.max(0, (r - 18) / 75));
  // Red, green and blue are blended one at a time, because blending the packed number would spill
  // one channel into the next.
  const channel = (shift: number) => Math.round(lerp((colour >> shift) & 255, (HAZE >> shift) & 255, share)) << shift;
  return channel(16) | channel(8) | channel(0);
}

/** Where the river runs, by the angle around the tower. */
const riverAt = (a: number) => 16.5 + 5 * Math.sin(a + 0.6) + 2 * Math.sin(3 * a);
/**
 * The width is measured along the radius, 1.6 to either side of the middle line.
 */
const inRiver = (r: number, a: number) => Math.abs(r - riverAt(a)) < 1.6;

/**
 * Fields are three steps wide, so this has to stay a multiple of 3 for the last field to be as
 * wide as the others.
 */
const STEPS = 72;

/** A patchwork of fields, as rings of flat pieces in their own colours. */
const ground = () =>
  sharedShape('valley', () => {
    // The rings are narrower between 12 and 21, as each piece has one colour and its size sets how
    // finely the river banks are drawn. The last ring must not go beyond the end of SLOPE.
    const rings = [0, 3, 7, 10, 12, 13.5, 15, 16.5, 18, 19.5, 21, 23, 25.5, 28, 32, 37, 42, 48, 60];
    const [places, colours]: [number[], number[]] = [[], []];
    for (let j = 1; j < rings.length; j++)
      for (let i = 0; i < STEPS; i++) {
        const [near, far] = [rings[j - 1]!, rings[j]!];
        const [a, b] = [(TURN * i) / STEPS, (TURN * (i + 1)) / STEPS];
        const at = (r: number, angle: number) => [r * Math.cos(angle), groundAt(r), r * Math.sin(angle)];
        const [p, q, s, t] = [at(near, a), at(far, a), at(far, b), at(near, b)];
        // This order of corners makes both triangles face up; reversed, they would be seen only
        // from below. Corners are repeated and not shared, which gives each piece a flat colour of
        // its own and needs six colour entries below.
        places.push(...[p, t, s, p, s, q].flat());
        const middle = (near + far) / 2;
        const field = FIELDS[Math.floor(5 * tileHash(Math.floor(i / 3), j, 4))]!;
        const rgb = linearRgb(hazy(inRiver(middle, (a + b) / 2) ? RIVER : field, middle));
        for (let k = 0; k < 6; k++) colours.push(...rgb);
      }
    const shape = new BufferGeometry();
    shape.setAttribute('position', new BufferAttribute(Float32Array.from(places), 3));
    shape.setAttribute('color', new BufferAttribute(Float32Array.from(colours), 3));
    shape.computeVertexNormals();
    return shape;
  });

/** The sky from inside: deep above, pale where it meets the hills. */
const dome = () =>
  sharedShape('sky dome', () => {
    // Mirroring x reverses the triangles, so that the sphere is visible from inside.
    const shape = new SphereGeometry(1, 24, 12).scale(-1, 1, 1);
    const at = shape.getAttribute('position');
    const [high, low] = [linearRgb(0x6fb4ec), linearRgb(0xcfe8f4)];
    const colours = Float32Array.from({ length: 3 * at.count }, (_, i) => {
      // The array holds three numbers for each vertex, so i / 3 is the vertex and i % 3 the
      // channel. Below the horizon the sky stays pale, and it is at its deepest from a height of
      // about 0.29 upwards.
      const up = Math.min(1, Math.max(0, 3.4 * at.getY(Math.floor(i / 3))));
      return lerp(low[i % 3]!, high[i % 3]!, up ** 0.8);
    });
    return shape.setAttribute('color', new BufferAttribute(colours, 3));
  });

function house(place: Place, i: number, r: number): void {
  const [w, d, h] = [1.1 + 0.5 * tileHash(i, 5), 1.3 + 0.9 * tileHash(i, 6), 0.7 + 0.6 * tileHash(i, 7)];
  const roof = hazy(ROOFS[i % ROOFS.length]!, r);
  // The walls go 0.6 below the ground, so that no gap opens under a house on a slope.
  place.add(U.box, [0, h / 2 - 0.3, 0], [w, h + 0.6, d], hazy(WALLS[i % WALLS.length]!, r));
  place.add(U.box, [0, 0.42 * h, 0], [0.24, 0.4 * h, d + 0.03], hazy(0x6a4a38, r));
  place.add(gable(), [0, h - 0.06, 0], [1.45 * w, 0.85, 1.2 * d], roof);
}

/** A white bell with a golden spire. */
function chedi(place: Place, r: number, size: number): void {
  const white = hazy(0xfaf4e8, r);
  const spire = place.at([0, 0, 0], undefined, size);
  for (const [y, w] of [
    [0, 2.2],
    [0.3, 1.8],
  ] as const)
    spire.add(U.cyl, [0, y, 0], [w, 0.4, w], white);
  spire.add(sphere(12, 8), [0, 0.9, 0], [1.4, 1.8, 1.4], white);
  spire.add(U.cone, [0, 2.6, 0], [0.5, 2.4, 0.5], GOLD);
}

/** Three roofs, one above the other. */
function temple(place: Place, r: number): void {
  place.add(U.box, [0, 0.4, 0], [3, 1.6, 2.2], hazy(0xfaf4e8, r));
  for (const [y, w, h] of [
    [1.1, 4, 1.1],
    [1.6, 3, 1.1],
    [2.1, 2, 1],
  ] as const) {
    place.add(gable(), [0, y, 0], [0.85 * w, h, 2.8], hazy(0xc8502a, r));
    // The gold roof is narrower, but it is slightly higher and longer than the red one, so it
    // shows along the ridge and at both ends.
    place.add(gable(), [0, y + 0.06, 0], [0.7 * w, h, 2.9], hazy(0xe0a840, r));
  }
}

/** Everything below the platform and around it. */
export function vista(room: Place, low: boolean, night: number): void {
  const dim = (colour: number) => afterDark(colour, night);
  // Plain colours added through this place pass through dim. The glowing sky and clouds call dim
  // on their colour themselves.
  const place = new Place(room.pieces.painted({ get: dim }));
  place.add(dome(), [0, -4, 0], [66, 66, 66], glow(dim(0xffffff), 0.3));
  place.add(ground(), [0, 0, 0], [1, 1, 1], 0xffffff);
  // The turn points local +z away from the tower and lets x run along the circle. The hills rely
  // on this: w is their breadth as seen from the platform.
  const around = (r: number, a: number) =>
    place.at([r * Math.cos(a), groundAt(r), r * Math.sin(a)], [0, Math.PI / 2 - a, 0]);

  const count = low ? 110 : 210;
  for (let i = 0; i < count; i++) {
    // Steps of the golden ratio spread the angles evenly for any count. The square root below
    // keeps the outer town from thinning out, with distances from about 10 to 34.
    const a = TURN * ((0.618034 * i) % 1);
    const r = 9 + 25 * Math.sqrt((i + 0.5) / count);
    // Testing 0.6 to either side keeps buildings and trees off the banks. A skipped place isn't
    // filled again, so fewer than count are built.
    if (inRiver(r - 0.6, a) || inRiver(r + 0.6, a)) continue;
    if (i % 3) house(around(r, a).at([0, 0, 0], [0, 1.6 * tileHash(i, 3) - 0.8, 0]), i, r);
    else {
      const s = 1.1 + 0.7 * tileHash(i, 2);
      const tree = around(r, a);
      tree.add(solid(20), [0, 0.55 * s, 0], [s, 1.2 * s, s], hazy(i % 2 ? 0x4f8a3a : 0x3f7a3c, r));
    }
  }
  for (const [a, r, size] of [
    [-1.86, 27, 1.5],
    [-1.2, 35, 1.3],
    [0.3, 30, 1.5],
    [2.2, 30, 1.6],
  ] as const)
    chedi(around(r, a), r, size);
  for (const [a, r] of [
    [-1.48, 26],
    [0.7, 26],
    [2.6, 28],
  ] as const)
    temple(around(r, a), r);

  // Steep limestone hills, the farther ones paler.
  for (let i = 0; i < 54; i++) {
    const far = i % 2;
    const a = (TURN * i) / 54 + 0.05 * Math.sin(5 * i);
    const r = far ? 54 : 45;
    const [w, h] = [7 + 4 * tileHash(i, 1), (far ? 6 : 3.5) + (far ? 6 : 5) * tileHash(i, 2)];
    const hill = around(r, a);
    // The centre is on the ground, so only the upper half shows. Near hills stand at 45 but are
    // tinted as if at 36, which keeps them greener against the far ones.
    hill.add(sphere(10, 7), [0, 0, 0], [w, 2 * h * 0.8, 4], hazy(far ? 0x6f9fae : 0x55945a, far ? 54 : 36));
  }
  for (let i = 0; i < 20; i++) {
    const a = (TURN * i) / 20 + 0.3 * tileHash(i, 8);
    // Clouds stay at 58, inside the sky dome with its radius of 66; beyond it they would be
    // hidden.
    const cloud = place.at([58 * Math.cos(a), 8 + 8 * tileHash(i, 9), 58 * Math.sin(a)], [0, Math.PI / 2 - a, 0]);
    for (const [x, w] of [
      [-3, 4],
      [0, 6],
      [3.2, 4.4],
    ] as const)
      cloud.add(sphere(10, 7), [x, 0.1 * w, 0], [w, 0.36 * w, 1], glow(dim(0xffffff), 0.3));
  }
}
