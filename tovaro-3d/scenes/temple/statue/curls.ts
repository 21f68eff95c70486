/** The small shell-shaped curls of the statue's hair, ring above ring. */

import {
  type BufferGeometry,
  type InstancedMesh,
  LatheGeometry,
  type Material,
  Matrix4,
  Quaternion,
  Vector2,
  Vector3,
} from 'three';
import { InstancePool } from '../../../core/instances.ts';
import { CHIN } from './figure.ts';

/**
 * Radius and height of the outline, from the base to the tip. It begins and ends on the axis,
 * which closes the shape.
 */
const PROFILE = [
  [0, 0],
  [0.019, 0],
  [0.02, 0.006],
  [0.017, 0.013],
  [0.011, 0.021],
  [0.005, 0.028],
  [0, 0.031],
] as const;
/**
 * Less than a curl's width of 0.04, so neighbours overlap and no bare skull shows between them.
 */
const SPACING = 0.034;
/**
 * Must equal the first ellipsoid of the skull in figure.ts, or the curls float or sink.
 */
const SKULL = { center: new Vector3(0, CHIN + 0.43, -0.01), radii: new Vector3(0.274, 0.33, 0.262) };

/** The crown of the head: where the flame stands. */
export const CROWN = { y: CHIN + 0.69, radius: 0.15 };

function curlShape(): BufferGeometry {
  const shape = new LatheGeometry(
    PROFILE.map(([x, y]) => new Vector2(x, y)),
    10,
  );
  const position = shape.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    // Two ridges wind up the curl, up to 16 percent in or out. They fade towards the base: at
    // height 0.006 only 60 percent of that is left.
    const out = 1 + 0.16 * Math.sin(2 * Math.atan2(x, z) + 260 * y) * Math.min(1, y / 0.01);
    position.setXYZ(i, x * out, y, z * out);
  }
  // The lathe turns about y; the curl has to point along +z, the direction that curls() starts
  // from.
  shape.rotateX(Math.PI / 2);
  shape.computeVertexNormals();
  return shape;
}

/** Where each curl stands, which way it points, and how far it is twisted. */
function* places(): Generator<readonly [at: Vector3, out: Vector3, twist: number]> {
  const { center, radii } = SKULL;
  for (let ring = 0; ring < 13; ring++) {
    const h = 0.38 + 0.03 * ring;
    const v = (h - 0.43) / radii.y;
    const wide = Math.sqrt(Math.max(0, 1 - v * v));
    const count = Math.max(6, Math.round((wide * 0.27 * 2 * Math.PI) / SPACING));
    // Every other ring is shifted by half a step, like bricks.
    const half = Math.round(h / 0.03) % 2 === 1 ? 0.5 : 0;
    for (let i = 0; i < count; i++) {
      const a = ((i + half) / count) * 2 * Math.PI - Math.PI;
      // A wide forehead, with a slight point in the middle of the hairline.
      const peak = 0.025 * Math.max(0, 1 - Math.abs(a) / 0.3);
      // In the middle of the front the limit is 0.395, at 0.3 radians beside it about 0.418, and
      // at the back 0.35. The ring at 0.41 therefore has a few curls in the middle, then a gap on
      // either side.
      if (h < 0.42 - (0.07 * (1 - Math.cos(a))) / 2 - peak) continue;
      const unit = new Vector3(Math.sin(a) * wide, v, Math.cos(a) * wide);
      // Dividing by the radii gives the ellipsoid's normal, which differs from the direction away
      // from its center.
      const out = unit.clone().divide(radii).normalize();
      yield [unit.multiply(radii).add(center).addScaledVector(out, 0.002), out, (1.7 * i) % 6.28];
    }
  }
  const { y, radius } = CROWN;
  for (let k = 0; k < 8; k++) {
    // Stops short of the top, where the rings would shrink to a point.
    const rise = (k / 8) * 0.45 * Math.PI;
    const around = radius * Math.cos(rise);
    const count = Math.max(5, Math.round((around * 2 * Math.PI) / SPACING));
    for (let i = 0; i < count; i++) {
      const a = (i / count) * 2 * Math.PI + 0.3 * k;
      const at = new Vector3(Math.sin(a) * around, y + 0.8 * radius * Math.sin(rise), Math.cos(a) * around);
      yield [
        at,
        at
          .clone()
          .sub(new Vector3(0, y, 0))
          .normalize(),
        (1.7 * i) % 6.28,
      ];
    }
  }
}

export function curls(material: Material): InstancedMesh {
  // places() yields about 670 curls; a smaller SPACING needs more room here.
  const pool = new InstancePool(curlShape(), material, { capacity: 700 });
  const ahead = new Vector3(0, 0, 1);
  const [turn, twist] = [new Quaternion(), new Quaternion()];
  const size = new Vector3(1, 1, 1);
  pool.begin();
  for (const [at, out, angle] of places()) {
    // The twist applies first, about the curl's own axis, and then the turn; swapped, the curls
    // would point the wrong way.
    turn.setFromUnitVectors(ahead, out).multiply(twist.setFromAxisAngle(ahead, angle));
    pool.push(new Matrix4().compose(at, turn, size));
  }
  pool.end();
  return pool.mesh;
}
