/**
 * Where model builders put their parts. A builder places shapes; whoever called it decides what becomes of
 * them: the buffers of a city chunk, or a model of its own on a turntable.
 */

import {
  Box3,
  type BufferGeometry,
  Euler,
  type EulerOrder,
  Group,
  type Material,
  Matrix4,
  Mesh,
  MeshLambertMaterial,
  type Object3D,
  Quaternion,
  Vector3,
} from 'three';
import type { Grid } from './cells.ts';
import { shared } from './dispose.ts';
import { finish } from './frame.ts';
import { linearRgb } from './outside.ts';
import { set } from './set.ts';
import { type Tint, Triangles, type TrianglesOptions } from './triangles.ts';

export type Vec3 = readonly [number, number, number];

/** What all pieces placed into one target have in common. */
interface Target {
  /** One writer per material. */
  writers: Map<Material, Triangles>;
  /** What moves, is picked by itself or changes its material, in the order it came. */
  objects: Object3D[];
  /** Six numbers for each piece large enough to hide a pet: its corners of least and greatest x, y, z. */
  occluders: number[];
  joins: Joins;
  grid: Grid | undefined;
  /** How many vertices of a material are likely. */
  expected: number | undefined;
}

/**
 * Materials whose pieces are written and drawn with those of another one. Its shader may tell them apart by the fourth
 * channel of their colours: `mark` stands in those that have none.
 */
export type Joins = ReadonlyMap<Material, { into: Material; mark?: number }>;

const NO_JOINS: Joins = new Map();

/** The materials of everything plain: the colours stand in the triangles. Round things are smooth, or faceted. */
export const plainMaterial = shared(new MeshLambertMaterial({ vertexColors: true }));
export const facetMaterial = shared(new MeshLambertMaterial({ vertexColors: true, flatShading: true }));

/** Which colour stands for another, if one does. */
type Exchange = Pick<ReadonlyMap<number, number>, 'get'>;

/** How far an occluder reaches beyond its piece, so that the camera does not scrape along walls. */
const MARGIN = 0.08;

const at = new Vector3();
const size = new Vector3();
const turn = new Euler();
const spin = new Quaternion();
const local = new Matrix4();
const world = new Matrix4();
const extent = new Box3();

function compose(out: Matrix4, where: Vec3, scale: Vec3 | number, angle: Vec3 | number, order: EulerOrder): Matrix4 {
  at.set(where[0], where[1], where[2]);
  if (typeof scale === 'number') size.setScalar(scale);
  else size.set(scale[0], scale[1], scale[2]);
  if (typeof angle === 'number') turn.set(0, angle, 0, order);
  else turn.set(angle[0], angle[1], angle[2], order);
  return out.compose(at, spin.setFromEuler(turn), size);
}

/** How what is placed next gets into its target. */
interface Placing {
  finish: Material;
  /** The order in which angles turn. */
  order: EulerOrder;
  /** Where this frame stands in the target's. */
  base: Matrix4;
  paint?: Exchange;
  /** Large enough pieces hide a pet from the camera. */
  solid: boolean;
  /** Small pieces show from as far away as large ones. */
  large: boolean;
}

const emptyTarget = (): Target => ({
  writers: new Map(),
  objects: [],
  occluders: [],
  joins: NO_JOINS,
  grid: undefined,
  expected: undefined,
});

const PLAIN: Placing = { finish: plainMaterial, order: 'XYZ', base: new Matrix4(), solid: true, large: false };

export class Pieces {
  constructor(
    private readonly placing: Placing = PLAIN,
    private readonly target: Target = emptyTarget(),
  ) {}

  private with(change: Partial<Placing>): Pieces {
    return new Pieces({ ...this.placing, ...change }, this.target);
  }

  /** An empty target in which some materials become one. In a large one, what is opaque is sorted into cells. */
  static joining(joins: Joins, grid?: Grid, order: EulerOrder = 'XYZ'): Pieces {
    const pieces = new Pieces({ ...PLAIN, order });
    set(pieces.target, { joins, grid });
    return pieces;
  }

  /** An empty target for a whole room or street. */
  static forPlace(): Pieces {
    const pieces = new Pieces();
    pieces.target.expected = 1 << 16;
    return pieces;
  }

  get objects(): readonly Object3D[] {
    return this.target.objects;
  }

  get occluders(): readonly number[] {
    return this.target.occluders;
  }

  /** How long the index of each material's mesh is by now: what is placed later can be left out of the picture. */
  lengths(): ReadonlyMap<Material, number> {
    return new Map([...this.target.writers].map(([material, { indices }]) => [material, indices]));
  }

  /** How large a thing of size 1 gets that is placed here. */
  get scale(): number {
    const { elements: m } = this.placing.base;
    return Math.hypot(m[0]!, m[1]!, m[2]!);
  }

  /** Places one shape. A single number as `scale` serves all sides, as `angle` it is the yaw. */
  place(shape: BufferGeometry, tint: Tint, where: Vec3, scale: Vec3 | number = 1, angle: Vec3 | number = 0): void {
    this.put(shape, tint, compose(local, where, scale, angle, this.placing.order));
  }

  /** Places one shape by a matrix in this frame. */
  put(shape: BufferGeometry, tint: Tint, matrix: Matrix4): void {
    world.multiplyMatrices(this.placing.base, matrix);
    this.writer().add(shape, world, this.own(tint));
    if (this.hides) this.occlude(shape, world);
  }

  /** Places a flat polygon by its corners, which run counter-clockwise as seen from outside. */
  polygon(corners: readonly Vec3[], tint: Tint): void {
    const placed: number[] = [];
    extent.makeEmpty();
    for (const corner of corners) {
      at.fromArray(corner).applyMatrix4(this.placing.base);
      extent.expandByPoint(at);
      placed.push(at.x, at.y, at.z);
    }
    this.writer().polygon(placed, this.own(tint));
    if (!this.hides) return;
    extent.getCenter(at);
    extent.getSize(size).divideScalar(2);
    this.occluder(at.x, at.y, at.z, size.x, size.y, size.z);
  }

  /** Adds an object that stays one: it moves, answers taps by itself or changes its material. */
  attach(object: Object3D): void {
    object.updateMatrix();
    object.matrix.premultiply(this.placing.base).decompose(object.position, object.quaternion, object.scale);
    this.target.objects.push(object);
  }

  /** This target seen from a frame of its own, for a part that is built around its own origin. */
  frame(where: Vec3, angle: Vec3 | number = 0, scale: Vec3 | number = 1): Pieces {
    const { base: own, order } = this.placing;
    const base = compose(new Matrix4(), where, scale, angle, order).premultiply(own);
    return this.with({ base });
  }

  /** This target and frame with another material, such as glass that lights up at night. */
  in(finish: Material): Pieces {
    return this.with({ finish });
  }

  /** This target and frame, with some colours exchanged for others. */
  painted(paint: Exchange): Pieces {
    return this.with({ paint });
  }

  /** This target and frame for what the camera may brush against, such as leaves. */
  soft(): Pieces {
    return this.with({ solid: false });
  }

  /**
   * This target and frame for small parts that one knows a tall thing by, such as the head of a lamp: they show from
   * as far away as its post.
   */
  telling(): Pieces {
    return this.with({ large: true });
  }

  /** A colour as it is written for this material. */
  private own(tint: Tint): Tint {
    const { finish, paint } = this.placing;
    const own = typeof tint === 'number' ? (paint?.get(tint) ?? tint) : tint;
    const mark = this.target.joins.get(finish)?.mark;
    return mark === undefined ? own : marked(own, mark);
  }

  private writer(): Triangles {
    const finish = this.target.joins.get(this.placing.finish)?.into ?? this.placing.finish;
    let writer = this.target.writers.get(finish);
    if (!writer) {
      const textured = (finish as Material & { map?: unknown }).map != null;
      const colored = (finish as Material & { vertexColors?: boolean }).vertexColors === true;
      const options: TrianglesOptions = { uv: textured || finish.userData.uv === true, plain: !colored };
      // The order of what shines through each other shows.
      if (this.target.grid && !finish.transparent) options.grid = this.target.grid;
      if (this.target.expected) options.expected = this.target.expected;
      writer = new Triangles(options);
      this.target.writers.set(finish, writer);
    }
    writer.large = this.placing.large;
    return writer;
  }

  private get hides(): boolean {
    return this.placing.solid && !this.placing.finish.transparent;
  }

  private occlude(shape: BufferGeometry, matrix: Matrix4): void {
    if (!shape.boundingBox) shape.computeBoundingBox();
    const { min, max } = shape.boundingBox!;
    const m = matrix.elements;
    const half = [(max.x - min.x) / 2, (max.y - min.y) / 2, (max.z - min.z) / 2] as const;
    const mid = [(max.x + min.x) / 2, (max.y + min.y) / 2, (max.z + min.z) / 2] as const;
    const centre = (r: number) => m[r]! * mid[0] + m[r + 4]! * mid[1] + m[r + 8]! * mid[2] + m[r + 12]!;
    const reach = (r: number) =>
      Math.abs(m[r]!) * half[0] + Math.abs(m[r + 4]!) * half[1] + Math.abs(m[r + 8]!) * half[2];
    this.occluder(centre(0), centre(1), centre(2), reach(0), reach(1), reach(2));
  }

  /** A piece by its middle and half its size. */
  private occluder(x: number, y: number, z: number, w: number, h: number, d: number): void {
    if (y + h < 1.2) return;
    if (2 * Math.max(w, d) > 30 || 2 * Math.min(w, d) < 0.9) return;
    this.target.occluders.push(x - w - MARGIN, y - h, z - d - MARGIN, x + w + MARGIN, y + h + MARGIN, z + d + MARGIN);
  }

  /**
   * Starts anew in the buffers at hand: growing them takes longer than filling them. Those of materials that the
   * last build had no use for are given up.
   */
  clear(): void {
    const { writers } = this.target;
    for (const [material, writer] of writers)
      if (writer.indices > 0) writer.clear();
      else writers.delete(material);
    this.target.objects = [];
    this.target.occluders = [];
  }

  /** One mesh per material, marked as merged, followed by the attached objects. */
  build(): Group {
    return finish(this.assemble());
  }

  /** Gives all that was placed, as a job in small portions; nothing may be placed until it is done. */
  *assemble(): Generator<void, Group> {
    const group = new Group();
    for (const [material, writer] of this.target.writers) {
      if (writer.indices === 0) continue;
      const mesh = new Mesh(yield* writer.assemble(), material);
      mesh.userData.merged = true;
      group.add(mesh);
      yield;
    }
    for (const object of this.target.objects) group.add(object);
    return group;
  }
}

function marked(tint: Tint, mark: number): Tint {
  if (typeof tint === 'number') return [...linearRgb(tint), mark];
  if ('isColor' in tint) return [tint.r, tint.g, tint.b, mark];
  return tint.length > 3 ? tint : [tint[0], tint[1], tint[2], mark];
}

/** All that a builder places with the plain material, as one shape for pools of instances. */
export function shapeOf(build: (pieces: Pieces) => void): BufferGeometry {
  const pieces = new Pieces();
  build(pieces);
  return (pieces.build().children[0] as Mesh).geometry;
}
