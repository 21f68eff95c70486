/** Pieces that stay single objects in a group, so that damage reaches what the town's own parts build. */

import { type BufferGeometry, type Material, Matrix4, Mesh, Object3D } from 'three';
import { Pieces, plainMaterial, type Vec3 } from '../../core/pieces.ts';
import type { Tint } from '../../core/triangles.ts';

export class LoosePieces extends Pieces {
  /** What is `terrain` never burns. */
  constructor(
    private readonly group: Object3D,
    private readonly terrain = false,
    private readonly stuff: Material = plainMaterial,
    private readonly home = new Matrix4(),
  ) {
    super();
  }

  override put(shape: BufferGeometry, tint: Tint, matrix: Matrix4): void {
    const mesh = new Mesh(shape, this.stuff);
    mesh.userData = { tint, ...(this.terrain && { terrain: true }) };
    this.settle(mesh, matrix);
  }

  override attach(object: Object3D): void {
    object.updateMatrix();
    this.settle(object, object.matrix);
  }

  /** All stand in the group itself: what sinks in a ruin sinks towards the ground, whatever frame it was built in. */
  private settle(object: Object3D, matrix: Matrix4): void {
    const { position, quaternion, scale } = object;
    new Matrix4().multiplyMatrices(this.home, matrix).decompose(position, quaternion, scale);
    this.group.add(object);
  }

  override frame(where: Vec3, angle: Vec3 | number = 0, scale: Vec3 | number = 1): LoosePieces {
    const frame = new Object3D();
    frame.position.set(...where);
    frame.rotation.set(...(typeof angle === 'number' ? ([0, angle, 0] as const) : angle));
    frame.scale.set(...(typeof scale === 'number' ? ([scale, scale, scale] as const) : scale));
    frame.updateMatrix();
    return new LoosePieces(this.group, this.terrain, this.stuff, frame.matrix.premultiply(this.home));
  }

  override in(finish: Material): LoosePieces {
    return new LoosePieces(this.group, this.terrain, finish, this.home);
  }

  override soft(): LoosePieces {
    return this;
  }
}
