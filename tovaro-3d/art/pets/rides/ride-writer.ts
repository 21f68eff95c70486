/**
 * Where rides put their parts: one geometry, each corner of which knows the joint it turns about. The parts are
 * shaped and written when it is assembled, one at a time.
 */

import { type BufferGeometry, Euler, Matrix4, Quaternion, SphereGeometry, Vector3 } from 'three';
import type { Vec3 } from '../../../core/pieces.ts';
import { type Tint, Triangles } from '../../../core/triangles.ts';
import { type Joint, PART } from '../gait.ts';
import { ring, rod, softBox, spike } from '../sprite/forms.ts';
import type { BuilderKit } from '../types.ts';

const still: Joint = { part: PART.body, y: 0, z: 0 };
const at = new Vector3();
const scale = new Vector3();
const spin = new Quaternion();
const angle = new Euler();
const matrix = new Matrix4();

export class RideWriter {
  constructor(
    private readonly kit: BuilderKit,
    /** Where the rider sits becomes z = 0. */
    private readonly seatZ: number,
    private readonly scale = 1,
    private readonly triangles = new Triangles({ extra: { aRig: 4 } }),
    private readonly parts: (() => void)[] = [],
  ) {}

  /** A writer of this ride for parts that are built in another size. */
  sized(scale: number): RideWriter {
    return new RideWriter(this.kit, this.seatZ, scale, this.triangles, this.parts);
  }

  /** An ellipsoid by its three radii. */
  ball(tint: Tint, where: Vec3, radii: Vec3, turn?: Vec3, joint?: Joint): void {
    // A ride is looked at less closely than its rider.
    const size = 0.5 * Math.cbrt(radii[0] * radii[1] * radii[2]);
    this.part(() => this.kit.ball(size * this.scale), tint, where, radii, turn, joint);
  }

  /** An upright cylinder: radius, height, radius. */
  rod(tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    const edges = this.edges(Math.max(size[0], size[2]));
    this.part(() => rod(this.kit, 1, 1, 1, edges), tint, where, size, turn, joint);
  }

  /** An upright cone: radius, height, radius. */
  spike(tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    const edges = this.edges(Math.max(size[0], size[2]));
    this.part(() => spike(this.kit, 1, 1, edges), tint, where, size, turn, joint);
  }

  /** A box with soft edges. */
  block(tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    this.part(() => softBox(this.kit, 1, 1, 1, 0.12), tint, where, size, turn, joint);
  }

  /** A ring in the plane of x and y. */
  hoop(tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    this.part(() => ring(this.kit, 1, 0.14, 2 * Math.PI, size[0] * this.scale), tint, where, size, turn, joint);
  }

  /**
   * A cloth over the back of an ellipsoid. `length` is half its angle from head to tail, `drop` how far it comes
   * down on either side; its radii are those of the back and a little more.
   */
  drape(tint: Tint, where: Vec3, radii: Vec3, length: number, drop: number): void {
    const edges = this.edges(Math.max(...radii));
    const rows = Math.max(2, Math.round((edges * length) / Math.PI));
    const columns = Math.max(6, Math.round((edges * drop) / Math.PI));
    const shape = () =>
      this.kit.shape(`drape ${length} ${drop} ${edges}`, () =>
        new SphereGeometry(
          1,
          columns,
          rows,
          1.5 * Math.PI - drop,
          2 * drop,
          0.5 * Math.PI - length,
          2 * length,
        ).rotateX(Math.PI / 2),
      );
    this.part(shape, tint, where, radii);
  }

  put(shape: BufferGeometry, tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    this.part(() => shape, tint, where, size, turn, joint);
  }

  private part(shape: () => BufferGeometry, tint: Tint, where: Vec3, size: Vec3, turn?: Vec3, joint?: Joint): void {
    this.parts.push(() => this.write(shape(), tint, where, size, turn, joint));
  }

  private write(
    shape: BufferGeometry,
    tint: Tint,
    where: Vec3,
    size: Vec3,
    turn: Vec3 = [0, 0, 0],
    joint = still,
  ): void {
    const k = this.scale;
    at.set(where[0], where[1], where[2]).multiplyScalar(k);
    at.z -= this.seatZ;
    scale.set(size[0], size[1], size[2]).multiplyScalar(k);
    matrix.compose(at, spin.setFromEuler(angle.set(turn[0], turn[1], turn[2])), scale);
    const moves = joint !== still;
    this.triangles.add(shape, matrix, tint, [
      joint.part,
      moves ? joint.y * k : 0,
      moves ? joint.z * k - this.seatZ : 0,
      (joint.x ?? 0) * k,
    ]);
  }

  private edges(radius: number): number {
    return Math.max(6, this.kit.edges(radius * this.scale));
  }

  *assemble(): Generator<void, BufferGeometry> {
    for (const write of this.parts) {
      write();
      yield;
    }
    return yield* this.triangles.assemble();
  }
}
