/**
 * The seated Buddha of the temple hall as distance fields: body and head in the manner of Sukhothai, the right hand
 * touching the earth. Metres above the floor; the figure faces +z, its right hand lies on −x.
 */

import { cone, ell, type Field, type Point3, smin, sphere, ssub, surfZ, tube } from './fields.ts';

/** The top of the pedestal, and the chin. */
export const SEAT = 1;
export const CHIN = SEAT + 1.6;

const seated = ([x, y, z]: Point3): Point3 => [x, SEAT + y, z];

function blend(parts: readonly (readonly [field: Field, k: number])[]): Field {
  return parts.slice(1).reduce((whole, [part, k]) => smin(whole, part, k), parts[0]![0]);
}

export const torso = blend([
  [ell(seated([0, 0.42, 0.02]), [0.4, 0.34, 0.27]), 0],
  [ell(seated([0, 0.62, 0.07]), [0.3, 0.2, 0.2]), 0.1],
  [ell(seated([0, 0.76, 0]), [0.31, 0.22, 0.22]), 0.14],
  [ell(seated([0, 1.1, 0.02]), [0.52, 0.34, 0.28]), 0.14],
  [ell(seated([-0.2, 1.13, 0.12]), [0.21, 0.16, 0.15]), 0.14],
  [ell(seated([0.2, 1.13, 0.12]), [0.21, 0.16, 0.15]), 0.14],
  [ell(seated([0, 1.37, -0.03]), [0.5, 0.11, 0.22]), 0.14],
  [cone(seated([0, 1.53, -0.02]), 0.12, seated([-0.56, 1.33, -0.02]), 0.125), 0.14],
  [cone(seated([0, 1.53, -0.02]), 0.12, seated([0.56, 1.33, -0.02]), 0.125), 0.14],
  [cone(seated([0, 1.36, -0.01]), 0.15, seated([0, 1.7, 0]), 0.125), 0.14],
]);

function arm(side: number, elbow: Point3, wrist: Point3, palm: Field): Field {
  return blend([
    [ell(seated([0.56 * side, 1.29, -0.01]), [0.145, 0.17, 0.14]), 0],
    [cone(seated([0.6 * side, 1.27, -0.01]), 0.148, seated(elbow), 0.112), 0.1],
    [cone(seated(elbow), 0.112, seated(wrist), 0.07), 0.12],
    [palm, 0.06],
  ]);
}

const rightArm = arm(
  -1,
  [-0.84, 0.66, 0.1],
  [-1.06, 0.47, 0.55],
  ell(seated([-1.08, 0.36, 0.665]), [0.115, 0.15, 0.048], 0.3),
);
const leftArm = arm(1, [0.86, 0.7, 0.06], [0.34, 0.53, 0.44], ell(seated([0.13, 0.505, 0.49]), [0.15, 0.04, 0.115]));

const legs = blend([
  [ell(seated([0, 0.14, 0.08]), [1.1, 0.15, 0.55]), 0],
  [cone(seated([1.14, 0.15, 0.36]), 0.2, seated([-0.4, 0.13, 0.24]), 0.15), 0.09],
  [cone(seated([-1.14, 0.2, 0.43]), 0.22, seated([0.45, 0.3, 0.55]), 0.165), 0.09],
  [sphere(seated([1.15, 0.16, 0.37]), 0.21), 0.09],
  [sphere(seated([-1.15, 0.19, 0.42]), 0.22), 0.09],
  [ell(seated([0.8, 0.39, 0.5]), [0.31, 0.065, 0.13], 0, 0.04), 0.09],
  [ell(seated([0.52, 0.37, 0.53]), [0.12, 0.09, 0.11]), 0.09],
]);

export const body = blend([
  [torso, 0],
  [rightArm, 0.05],
  [leftArm, 0.05],
  [legs, 0.12],
]);

const face = ([x, y, z]: Point3): Point3 => [x, CHIN + y, z];

const skull = blend([
  [ell(face([0, 0.43, -0.01]), [0.274, 0.33, 0.262]), 0],
  [ell(face([0, 0.19, 0.02]), [0.222, 0.255, 0.215]), 0.09],
  [ell(face([-0.125, 0.21, 0.1]), [0.105, 0.11, 0.11]), 0.05],
  [ell(face([0.125, 0.21, 0.1]), [0.105, 0.11, 0.11]), 0.05],
  [ell(face([0, 0.12, 0.02]), [0.178, 0.15, 0.185]), 0.06],
  [sphere(face([0, 0.037, 0.148]), 0.068), 0.05],
]);

/** Raises and carves the features on the face, each on what stands before it. */
function features(start: Field): Field {
  let out = start;
  const raise = (part: Field, k: number) => (out = smin(out, part, k));
  const carve = (part: Field, k: number) => (out = ssub(out, part, k));
  /** The point of the face at this place, moved out of it, or sunk in. */
  const on = (x: number, height: number, depth: number): Point3 => [
    x,
    CHIN + height,
    surfZ(out, x, CHIN + height, 0.5, 0) + depth,
  ];
  const line = (points: readonly Stroke[], depth: number, side = 1) =>
    tube(
      points.map(([x, y]) => on(x * side, y, depth)),
      points.map(([, , radius]) => radius),
    );
  const sides = [-1, 1] as const;

  for (const side of sides)
    raise(
      smin(
        ell(face([0.266 * side, 0.27, -0.03]), [0.026, 0.165, 0.066]),
        ell(face([0.277 * side, 0, -0.01]), [0.028, 0.105, 0.042]),
        0.05,
      ),
      0.035,
    );
  const sockets = sides.map((side) => ell(on(0.1 * side, 0.245, 0.016), [0.075, 0.034, 0.026]));
  for (const socket of sockets) carve(socket, 0.03);

  const nose = [on(0, 0.3, -0.012), on(0, 0.21, 0.012), on(0, 0.135, 0.03)] as const;
  const tip = nose[2];
  const wings = sides.map((side) => sphere([0.024 * side, CHIN + 0.127, tip[2] - 0.022], 0.0175));
  // The lids hang smooth and heavy over eyes that look down.
  const lids = sides.map((side) => ell(on(0.1 * side, 0.21, -0.019), [0.064, 0.037, 0.032], 0, -0.05 * side));
  for (const lid of lids) raise(lid, 0.016);
  raise(tube(nose, [0.013, 0.016, 0.021]), 0.026);
  raise(sphere([tip[0], tip[1] - 0.006, tip[2] - 0.003], 0.0215), 0.012);
  for (const wing of wings) raise(wing, 0.012);

  const brows = sides.map((side) => line(BROW, -0.004, side));
  for (const brow of brows) raise(brow, 0.012);
  const slits = sides.map((side) => line(SLIT, 0.001, side));
  for (const slit of slits) carve(slit, 0.004);

  const lips = [line(UPPER_LIP, -0.003), line(LOWER_LIP, -0.004)];
  for (const lip of lips) raise(lip, 0.008);
  return carve(line(MOUTH, 0.002), 0.004);
}

/** A point of a line on the face: across, above the chin, and the line's radius there. */
type Stroke = readonly [x: number, y: number, radius: number];

/** From the nose up in a wide arch and down beside the eye. */
const BROW: readonly Stroke[] = [
  [0.014, 0.272, 0.005],
  [0.026, 0.297, 0.008],
  [0.052, 0.319, 0.01],
  [0.09, 0.331, 0.011],
  [0.13, 0.328, 0.011],
  [0.168, 0.309, 0.009],
  [0.2, 0.277, 0.006],
];

/** A gentle wave, its outer end turned up. */
const SLIT: readonly Stroke[] = [
  [0.038, 0.199, 0.003],
  [0.06, 0.19, 0.0045],
  [0.09, 0.185, 0.005],
  [0.12, 0.187, 0.005],
  [0.148, 0.196, 0.004],
  [0.168, 0.208, 0.0025],
];

const mirrored = (half: readonly Stroke[]): Stroke[] => [
  ...half.map(([x, y, radius]) => [-x, y, radius] as const).reverse(),
  ...half.slice(half[0]![0] === 0 ? 1 : 0),
];

const UPPER_LIP = mirrored([
  [0, 0.087, 0.008],
  [0.014, 0.0905, 0.0095],
  [0.036, 0.09, 0.008],
  [0.062, 0.0945, 0.004],
]);
const LOWER_LIP = mirrored([
  [0, 0.067, 0.0125],
  [0.024, 0.0705, 0.011],
  [0.046, 0.081, 0.007],
]);
/** The corners smile, only just. */
const MOUTH = mirrored([
  [0, 0.0785, 0.0035],
  [0.018, 0.081, 0.0035],
  [0.04, 0.083, 0.0032],
  [0.066, 0.0955, 0.0028],
]);

const wholeHead = features(skull);
/** Cut flat where it sinks into the neck. */
export const head: Field = (x, y, z) => Math.max(wholeHead(x, y, z), CHIN - 0.11 - y);

/** The boxes in which the surfaces are meshed. */
export const BOXES = {
  body: { min: [-1.55, SEAT - 0.06, -0.62], max: [1.55, SEAT + 1.9, 0.95] },
  head: { min: [-0.34, CHIN - 0.16, -0.33], max: [0.34, CHIN + 0.78, 0.36] },
} as const satisfies Record<string, { min: Point3; max: Point3 }>;
