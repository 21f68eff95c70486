/**
 * Smooth bodies as signed distances: a field gives how far a point lies from the surface, negative inside. Where two
 * bodies meet, they flow into each other over a blend radius.
 */

export type Field = (x: number, y: number, z: number) => number;
export type Point3 = readonly [x: number, y: number, z: number];

export function sphere([cx, cy, cz]: Point3, radius: number): Field {
  return (x, y, z) => Math.hypot(x - cx, y - cy, z - cz) - radius;
}

/** An ellipsoid, tilted about z and then about x. The distance is exact on the surface and good near it. */
export function ell([cx, cy, cz]: Point3, [rx, ry, rz]: Point3, rotX = 0, rotZ = 0): Field {
  const [cosX, sinX, cosZ, sinZ] = [Math.cos(rotX), Math.sin(rotX), Math.cos(rotZ), Math.sin(rotZ)];
  const least = -Math.min(rx, ry, rz);
  return (x, y, z) => {
    const [px, py, pz] = [x - cx, y - cy, z - cz];
    const ax = px * cosZ + py * sinZ;
    const ay = -px * sinZ + py * cosZ;
    const by = ay * cosX + pz * sinX;
    const bz = -ay * sinX + pz * cosX;
    const k0 = Math.hypot(ax / rx, by / ry, bz / rz);
    const k1 = Math.hypot(ax / (rx * rx), by / (ry * ry), bz / (rz * rz));
    return k1 === 0 ? least : (k0 * (k0 - 1)) / k1;
  };
}

/** A capsule whose radius goes from the first value at `a` to the second at `b`. */
export function cone([ax, ay, az]: Point3, ra: number, [bx, by, bz]: Point3, rb: number): Field {
  const [dx, dy, dz] = [bx - ax, by - ay, bz - az];
  const length = dx * dx + dy * dy + dz * dz;
  return (x, y, z) => {
    const [px, py, pz] = [x - ax, y - ay, z - az];
    const share = Math.max(0, Math.min(1, (px * dx + py * dy + pz * dz) / length));
    return Math.hypot(px - dx * share, py - dy * share, pz - dz * share) - (ra + (rb - ra) * share);
  };
}

/** A tube along a line of points, of one radius or one for each point. */
export function tube(points: readonly Point3[], radius: number | readonly number[]): Field {
  const at = (i: number) => (typeof radius === 'number' ? radius : radius[i]!);
  const parts = points.slice(1).map((point, i) => cone(points[i]!, at(i), point, at(i + 1)));
  return (x, y, z) => {
    let least = Number.POSITIVE_INFINITY;
    for (const part of parts) least = Math.min(least, part(x, y, z));
    return least;
  };
}

/** Both bodies as one, blended over `k`. */
export const smin =
  (a: Field, b: Field, k: number): Field =>
  (x, y, z) => {
    const [d1, d2] = [a(x, y, z), b(x, y, z)];
    const h = Math.max(0, k - Math.abs(d1 - d2)) / k;
    return Math.min(d1, d2) - (h * h * k) / 4;
  };

/** The first body with the second carved out of it. */
export const ssub =
  (a: Field, b: Field, k: number): Field =>
  (x, y, z) => {
    const [d1, d2] = [a(x, y, z), -b(x, y, z)];
    const h = Math.max(0, k - Math.abs(d1 - d2)) / k;
    return Math.max(d1, d2) + (h * h * k) / 4;
  };

/** Where a line along z meets the surface, coming from `far`. */
export function surfZ(field: Field, x: number, y: number, far = 1.2, near = -0.4): number {
  if (field(x, y, far) < 0) return far;
  let [a, b] = [far, near];
  for (let i = 0; i < 30; i++) {
    const middle = (a + b) / 2;
    if (field(x, y, middle) > 0) a = middle;
    else b = middle;
  }
  return (a + b) / 2;
}
