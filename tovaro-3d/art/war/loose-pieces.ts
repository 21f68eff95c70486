/** Pieces that stay single objects below a group, so that damage reaches what the town's own parts build. */

import { type BufferGeometry, Group, type Material, type Matrix4, Mesh, type Object3D } from 'three';
import { Pieces, plainMaterial, type Vec3 } from '../../core/pieces.ts';
import type { Tint } from '../../core/triangles.ts';

export class LoosePieces extends Pieces {
  /** What is `terrain` never burns. */
  constructor(
    private readonly group: Object3D,
    private readonly stuff: Material = plainMaterial,
    private readonly terrain = false,
  ) {
    super(stuff);
  }

  override put(shape: BufferGeometry, tint: Tint, matrix: Matrix4): void {
    const mesh = new Mesh(shape, this.stuff);
    mesh.userData = { tint, ...(this.terrain && { terrain: true }) };
    matrix.decompose(mesh.position, mesh.quaternion, mesh.scale);
    this.group.add(mesh);
  }

  override attach(object: Object3D): void {
    this.group.add(object);
  }

  override frame(where: Vec3, angle: Vec3 | number = 0, scale: Vec3 | number = 1): LoosePieces {
    const group = new Group();
    group.position.set(...where);
    if (typeof angle === 'number') group.rotation.y = angle;
    else group.rotation.set(...angle);
    if (typeof scale === 'number') group.scale.setScalar(scale);
    else group.scale.set(...scale);
    this.group.add(group);
    return new LoosePieces(group, this.stuff, this.terrain);
  }

  override in(finish: Material): LoosePieces {
    return new LoosePieces(this.group, finish, this.terrain);
  }

  override soft(): LoosePieces {
    return this;
  }
}
