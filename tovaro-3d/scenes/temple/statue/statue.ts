/** The whole statue: the figure's surfaces with its robe, hands and crown, on a stepped pedestal. */

import {
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  CylinderGeometry,
  Group,
  LatheGeometry,
  type Material,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  Quaternion,
  SphereGeometry,
  TorusGeometry,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { Pieces } from '../../../core/pieces.ts';
import { box } from '../../../core/shapes.ts';
import type { BakedStatue } from './baked.ts';
import { CROWN, curls } from './curls.ts';
import { type Field, surfZ } from './fields.ts';
import { BOXES, body, CHIN, head, SEAT, torso } from './figure.ts';
import { polygonize, type SurfaceMesh } from './surface.ts';

/** The head is a little larger than life, about the point of the chin. */
const HEAD_SCALE = 1.08;

/**
 * Heights in this file are mostly told from the seat; this lifts them into the space of the
 * fields.
 */
const up = (x: number, y: number, z: number): Vector3 => new Vector3(x, SEAT + y, z);

/**
 * Without a baked mesh of that name the field is cut into cells here, 44 along the longest side
 * for `low` and 60 otherwise. A baked mesh is taken as it is, whatever `low` says.
 */
function surface(name: 'body' | 'head', baked: BakedStatue | null, low: boolean): BufferGeometry {
  const { min, max } = BOXES[name];
  const fields = { body, head };
  const mesh: SurfaceMesh = baked?.get(name) ?? polygonize(fields[name], min, max, low ? 44 : 60);
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(mesh.position, 3));
  shape.setIndex(new BufferAttribute(mesh.index, 1));
  shape.computeVertexNormals();
  if (name === 'body') soften(shape);
  return shape;
}

/** Evens the shading of calm skin, where faces of different sizes meet. */
function soften(shape: BufferGeometry): void {
  // This is the geometry's own array, so the normals change in place.
  const normal = shape.getAttribute('normal').array as Float32Array;
  const index = shape.index!.array;
  for (let pass = 0; pass < 3; pass++) {
    // A pass gathers into a copy, so that it reads the normals of the pass before throughout. A
    // corner counts twice, and each face around it adds the normal of the corner that follows it
    // there: with six faces the weights are 2 to 6.
    const sum = Float32Array.from(normal, (value) => value * 2);
    for (let i = 0; i < index.length; i += 3)
      for (let a = 0; a < 3; a++)
        for (let c = 0; c < 3; c++) sum[index[i + a]! * 3 + c]! += normal[index[i + ((a + 1) % 3)]! * 3 + c]!;
    for (let i = 0; i < sum.length; i += 3) {
      // Normals that cancel out give length 0; dividing by 1 then leaves zeros instead of NaN.
      const length = Math.hypot(sum[i]!, sum[i + 1]!, sum[i + 2]!) || 1;
      for (let c = 0; c < 3; c++) normal[i + c] = sum[i + c]! / length;
    }
  }
}

/** Points of a curve that lies on a field, moved out of it. */
function along(field: Field, points: readonly (readonly [x: number, y: number, out: number])[]): CatmullRomCurve3 {
  // `out` goes straight along z, not along the field's slope, so on a steep flank the curve lies
  // closer to the surface than `out` says.
  return new CatmullRomCurve3(points.map(([x, y, out]) => new Vector3(x, SEAT + y, surfZ(field, x, SEAT + y) + out)));
}

/** The end of the robe: a flat band with a swallow's tail. */
function ribbon(curve: CatmullRomCurve3, width: number, thickness: number): BufferGeometry {
  // Each of the 49 rows has 7 columns with two corners apiece, the lower at height 0 and the upper
  // at `thick`. The corner at row i and column j therefore has the number (i * 7 + j) * 2, plus 1
  // for the upper. The index arithmetic below relies on this order.
  const [rows, columns] = [48, 7];
  const position: number[] = [];
  const index: number[] = [];
  const [n, s] = [new Vector3(), new Vector3()];
  for (let i = 0; i <= rows; i++) {
    const u = i / rows;
    const p = curve.getPointAt(u);
    const t = curve.getTangentAt(u);
    n.set(0, 0.15, 1).addScaledVector(t, -t.z).normalize();
    s.crossVectors(t, n).normalize();
    // Keeps the side vector pointing to +x in all rows. If it turned over between two rows, the
    // band would cross itself there.
    if (s.x < 0) s.negate();
    // Stays 0 up to u = 0.93 and reaches 1 at the end. There the middle of the band is drawn back
    // by 0.08 and the edges not at all, which cuts the tail.
    const notch = Math.max(0, (u - 0.93) / 0.07);
    for (let j = 0; j < columns; j++) {
      const v = (j / (columns - 1)) * 2 - 1;
      // Nearly full height across the middle, falling to 0 at the edges: at v = 2/3 it is still
      // about 0.9 of `thickness`. `Math.max` keeps rounding from giving a root of a negative
      // number.
      const thick = thickness * Math.sqrt(Math.max(0, 1 - v ** 4));
      for (const height of [0, thick]) {
        const at = p.clone().addScaledVector(s, (v * width) / 2);
        at.addScaledVector(n, height).addScaledVector(t, -notch * 0.08 * (1 - Math.abs(v)));
        position.push(at.x, at.y, at.z);
      }
      if (i === rows || j === columns - 1) continue;
      // The faces join upper corners, which are the odd numbers. The first cell has a = 1, b = 3,
      // c = 15 and d = 17.
      const a = (i * columns + j) * 2 + 1;
      const [b, c, d] = [a + 2, a + columns * 2, a + columns * 2 + 2];
      index.push(a, c, b, b, c, d);
    }
  }
  const shape = new BufferGeometry();
  shape.setAttribute('position', new BufferAttribute(Float32Array.from(position), 3));
  shape.setIndex(index);
  shape.computeVertexNormals();
  // The band must look at the viewer, whichever way its curve runs.
  const normal = shape.getAttribute('normal');
  let ahead = 0;
  // Starts at 1 and steps by 2 to ask just the corners that the faces use.
  for (let i = 1; i < normal.count; i += 2) ahead += normal.getZ(i);
  if (ahead < 0) {
    // Swaps the second and third corner of each face, so places 0, 1, 2 read from 0, 2, 1. That
    // turns the faces round, and the normals have to be computed anew.
    shape.setIndex(index.map((_, i) => index[i - (i % 3) + [0, 2, 1][i % 3]!]!));
    shape.computeVertexNormals();
  }
  return shape;
}

type Shape = readonly [shape: BufferGeometry, matrix: Matrix4];

const UP = new Vector3(0, 1, 0);

/**
 * A chain of tapering cylinders with a ball at each joint to close the gap where the direction
 * changes. Each point takes 0.12 of the first radius away: 0.024 becomes 0.0211 and then 0.0182.
 * Neighbouring points must differ, or there is no direction to turn to.
 */
function* finger(points: readonly Vector3[], radius: number): Generator<Shape> {
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!];
    const [ra, rb] = [radius * (1 - 0.12 * (i - 1)), radius * (1 - 0.12 * i)];
    const way = new Vector3().subVectors(b, a);
    const turn = new Quaternion().setFromUnitVectors(UP, way.clone().normalize());
    const middle = a.clone().addScaledVector(way, 0.5);
    // A cylinder stands along y about its own centre, so it is turned from `UP` and set at the
    // middle. Its top comes to lie at `b`, which is why `rb` is given first.
    yield [new CylinderGeometry(rb, ra, way.length(), 14), new Matrix4().compose(middle, turn, new Vector3(1, 1, 1))];
    yield [new SphereGeometry(rb, 14, 10), new Matrix4().setPosition(b)];
  }
  // The root is round, too, where it comes out of the palm.
  yield [new SphereGeometry(radius, 14, 10), new Matrix4().setPosition(points[0]!)];
}

function* hands(): Generator<Shape> {
  for (let i = 0; i < 4; i++) {
    // 1.5 for the outer two and 0.5 for the inner two, which makes the inner ones longer and a
    // little thicker.
    const off = Math.abs(i - 1.5);
    const x = -1.155 + 0.044 * i;
    const z = 0.712 - 0.004 * off;
    const spread = 0.008 * (i - 1.5);
    const long = 1 - 0.05 * off;
    const points = [up(x, 0.25, z), up(x + spread, 0.25 - 0.115 * long, z + 0.04)];
    yield* finger([...points, up(x + 1.4 * spread, 0.25 - 0.225 * long, z + 0.048)], 0.024 - 0.002 * off);
  }
  yield* finger([up(-0.99, 0.36, 0.69), up(-0.965, 0.27, 0.73), up(-0.96, 0.2, 0.74)], 0.025);
  for (let i = 0; i < 4; i++) {
    const z = 0.41 + 0.05 * i;
    yield* finger([up(0.02, 0.512, z), up(-0.09, 0.52, z + 0.008), up(-0.19, 0.512, z + 0.014)], 0.023);
  }
  yield* finger([up(0.15, 0.52, 0.595), up(0.07, 0.54, 0.625), up(0, 0.545, 0.625)], 0.024);
  for (let i = 0; i < 5; i++) {
    const r = 0.028 - 0.0025 * i;
    const size = new Vector3(1.2 * r, 0.85 * r, r);
    // A sphere of radius 1 takes its half-axes from the scale; the first gets 0.0336, 0.0238 and
    // 0.028.
    yield [
      new SphereGeometry(1, 12, 9),
      new Matrix4().compose(up(1.1 - 0.008 * i, 0.41, 0.43 + 0.036 * i), new Quaternion(), size),
    ];
  }
}

/**
 * These shapes are built where they belong, so they come without a matrix, unlike those of `hands`
 * and `flame`.
 */
function* robe(): Generator<BufferGeometry> {
  const lower = [-0.34, -0.17, 0, 0.17, 0.34].map((x) => [x, 0.36, 0.004] as const);
  yield new TubeGeometry(along(torso, lower), 60, 0.011, 8);
  const upper = [
    [-0.46, 0.98, 0.004],
    [-0.24, 1.11, 0.004],
    [0, 1.25, 0.004],
    [0.2, 1.36, 0.004],
    [0.36, 1.44, 0.004],
  ] as const;
  yield new TubeGeometry(along(body, upper), 60, 0.012, 8);
  const end = [
    [0.37, 1.41, 0.004],
    [0.35, 1.22, 0.005],
    [0.32, 1.02, 0.006],
    [0.29, 0.82, 0.006],
    [0.26, 0.62, 0.006],
  ] as const;
  // Just the points are taken from this curve. Joined with those behind the shoulder they make one
  // new curve, so the band has no kink where the two meet. It runs from back to front, which puts
  // the tail at the lower end.
  const front = along(body, end).points;
  // It comes over the shoulder from behind.
  const over = [new Vector3(0.4, SEAT + 1.33, -0.2), new Vector3(0.39, SEAT + 1.475, -0.03)];
  yield ribbon(new CatmullRomCurve3([...over, ...front]), 0.17, 0.022);
}

/** The flame on the crown, with a ring of petals at its foot. */
function* flame(): Generator<Shape> {
  const foot = CROWN.y + 0.125;
  for (let i = 0; i < 10; i++) {
    const a = (i / 10) * 2 * Math.PI;
    const turn = new Quaternion().setFromAxisAngle(UP, a);
    // The tilt is multiplied on the right, so it happens first, in the petal's own frame, and the
    // turn about `UP` follows. The tops thus lean inwards all round.
    turn.multiply(new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), -0.5));
    const at = new Vector3(Math.sin(a) * 0.08, foot + 0.03, Math.cos(a) * 0.08);
    yield [new SphereGeometry(1, 10, 8), new Matrix4().compose(at, turn, new Vector3(0.032, 0.062, 0.015))];
  }
  yield [new CylinderGeometry(0.07, 0.085, 0.04, 28), new Matrix4().setPosition(0, foot - 0.005, 0)];
  const profile = [
    [0, 0],
    [0.058, 0],
    [0.068, 0.04],
    [0.064, 0.1],
    [0.052, 0.18],
    [0.04, 0.26],
    [0.028, 0.34],
    [0.016, 0.42],
    [0.007, 0.48],
    [0, 0.53],
  ] as const;
  const shape = new LatheGeometry(
    profile.map(([x, y]) => new Vector2(x, y)),
    40,
  );
  const position = shape.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Five ridges that wind as they rise and swell the radius by up to 0.26 either way. They fade
    // in over the first 0.06, so the foot stays round. Five must remain a whole number, or the
    // first and last columns of the lathe would no longer meet.
    const tongue = 1 + 0.26 * Math.sin(5 * Math.atan2(x, z) + 13 * y) * Math.min(1, y / 0.06);
    position.setXYZ(i, x * tongue + (Math.sin(9 * y) * 0.008 * y) / 0.53, y, z * tongue);
  }
  // The lathe's own normals belong to the smooth profile, before its points were moved.
  shape.computeVertexNormals();
  yield [shape, new Matrix4().setPosition(0, foot + 0.045, 0)];
}

/**
 * `y` is the middle of a step, so a new height needs a new `y`: 0.36 about 0.24 reaches from 0.06
 * to 0.42, starting where the step below ends. The topmost ends at 1.
 */
const STEPS: readonly (readonly [size: Vec3, y: number, red?: boolean])[] = [
  [[3.9, 0.06, 2.9], 0.03],
  [[3.78, 0.36, 2.78], 0.24, true],
  [[3.86, 0.05, 2.86], 0.44],
  [[3.4, 0.14, 2.42], 0.53],
  [[3.56, 0.05, 2.58], 0.625],
  [[3.48, 0.3, 2.5], 0.8, true],
  [[3.58, 0.05, 2.6], 0.975],
];

function pedestal(pieces: Pieces, red: Material, gold: Material): void {
  const middle = -0.4;
  for (const [size, y, isRed] of STEPS) {
    // The diamonds below are 0.02 deep with their middle 0.005 before the front, so their backs
    // sink into the step and leave no gap.
    pieces.in(isRed ? red : gold).place(box(), 0xffffff, [0, y, middle], size);
    if (!isRed) continue;
    for (let x = -size[0] / 2 + 0.3; x <= size[0] / 2 - 0.29; x += 0.4)
      pieces
        .in(gold)
        .place(box(), 0xffffff, [x, y, middle + size[2] / 2 + 0.005], [0.13, 0.13, 0.02], [0, 0, Math.PI / 4]);
  }
}

/** The statue on the floor of its hall. `gold` belongs to the caller, who lets it breathe. */
export function buildBuddha(gold: Material, baked: BakedStatue | null, low = false): Group {
  const metal = (color: number, metalness: number, roughness: number) =>
    new MeshStandardMaterial({ color, metalness, roughness });
  const hair = metal(0xc9a14a, 0.8, 0.38);
  const still = new Pieces().in(gold);
  // The pedestal gets a gold of its own, so changes the caller makes to `gold` don't reach it.
  pedestal(still, metal(0x7e1a12, 0.15, 0.5), metal(0xd8b058, 0.8, 0.35));
  for (const [shape, matrix] of hands()) still.put(shape, 0xffffff, matrix);
  for (const shape of robe()) still.put(shape, 0xffffff, new Matrix4());
  for (let i = 0; i < 3; i++) {
    // A torus stands upright in the xy plane; the quarter turn lays it flat, less 0.08 for a
    // slight tilt. The rings narrow from 0.146 to 0.134 as they rise.
    const fold = new TorusGeometry(0.146 - 0.006 * i, 0.0065, 8, 56);
    still.place(fold, 0xffffff, [0, CHIN - 0.13 + 0.045 * i, 0.005], 1, [Math.PI / 2 - 0.08, 0, 0]);
  }

  const crown = new Pieces().in(gold);
  for (const [shape, matrix] of flame()) crown.put(shape, 0xffffff, matrix);
  const { y, radius } = CROWN;
  crown
    .in(hair)
    .place(new SphereGeometry(1, 24, 16), 0xffffff, [0, y, 0], [0.96 * radius, 0.78 * radius, 0.96 * radius]);
  const inner = new Group().add(new Mesh(surface('head', baked, low), gold), crown.build(), curls(hair));
  // Moving the chin to the origin, scaling, and moving it back keeps the chin in place: a point
  // 0.5 above it ends 0.54 above. The crown and curls are in the same group and grow with the
  // head, while the neck's folds belong to `still` and don't.
  inner.position.y = -CHIN;
  const whole = new Group().add(inner);
  whole.position.y = CHIN;
  whole.scale.setScalar(HEAD_SCALE);
  return new Group().add(new Mesh(surface('body', baked, low), gold), still.build(), whole);
}
