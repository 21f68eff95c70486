/** Where the builders of rooms and furniture put their parts. */

import {
  Box3,
  BoxGeometry,
  type BufferGeometry,
  Euler,
  Group,
  type Material,
  Matrix4,
  type Mesh,
  MeshLambertMaterial,
  MeshPhongMaterial,
  type Object3D,
  Quaternion,
  Vector3,
} from 'three';
import { shared } from '../../core/dispose.ts';
import { linearRgb } from '../../core/outside.ts';
import { type Joins, Pieces, plainMaterial, type Vec3 } from '../../core/pieces.ts';
import { box, cone, cylinder, ring, sharedShape, sphere } from '../../core/shapes.ts';
import type { Paint } from './glow.ts';
import { townJoins, townMaterial } from './night-glow.ts';

/** The colours of teak halls, as all rooms use them. */
export const HALL = {
  teak: 0x6e4529,
  teakDark: 0x4e3120,
  teakLight: 0x8f6540,
  red: 0x8c3020,
  redDeep: 0x622018,
  gold: 0xbf8a30,
  cream: 0xe8dcc0,
  white: 0xf2ece0,
  bamboo: 0xc9a46a,
  stone: 0x9a9488,
  stoneDark: 0x7a756b,
  green: 0x4f6b3a,
  brass: 0xb08a3a,
  cloth: 0xd9c8a0,
  ink: 0x2a2018,
} as const;

const polished = shared(
  new MeshPhongMaterial({ vertexColors: true, specular: 0xa88850, shininess: 40, name: 'polished' }),
);

/** What is plain, polished or glows, as one material. */
const WHOLE: Joins = new Map([...townJoins, [polished, { into: townMaterial }]]);

/** All glass, water and gauze: how much shows through stands in the colours. */
const clear = shared(
  new MeshLambertMaterial({ vertexColors: true, transparent: true, depthWrite: false, name: 'clear' }),
);

/** Gilded and polished things catch the light. */
export const polish = (colour: number): Paint => ({ material: polished, tint: linearRgb(colour) });
export const GOLD = polish(HALL.gold);

/** Takes the shine off what is polished, for devices that cannot afford it. */
export function matte(root: Object3D): void {
  root.traverse((object) => {
    const mesh = object as Mesh;
    if (mesh.material === polished) mesh.material = plainMaterial;
  });
}

export const glass = (colour: number, opacity = 0.3): Paint => {
  const [r, g, b] = linearRgb(colour);
  return { material: clear, tint: [r, g, b, opacity] };
};

/** The unit shapes, one across: the scale of a part is its size. */
export const U = {
  box: box(),
  cyl: cylinder(14),
  cyl6: cylinder(6),
  sph: sphere(16, 12),
  cone: cone(12),
  cone4: cone(4, true),
  torus: ring(0.06, 32, 8),
} as const;

/** Long boxes have corners along the way, so that soft shade can lie on their middle. */
const SPAN = 0.6;

function boxFor(s: Vec3): BufferGeometry {
  const [x, y, z] = s.map((length) => Math.min(20, Math.max(1, Math.round(length / SPAN)))) as [number, number, number];
  return x * y * z === 1 ? U.box : sharedShape(`box ${x} ${y} ${z}`, () => new BoxGeometry(1, 1, 1, x, y, z));
}

/** What is small gets by with fewer faces. */
function roundFor(s: Vec3, make: (sides: number) => BufferGeometry): BufferGeometry {
  const across = Math.max(s[0], s[2]);
  return make(across < 0.07 ? 6 : across < 0.24 ? 10 : across < 0.9 ? 14 : 22);
}

const cylFor = (sides: number) => cylinder(sides);
const coneFor = (sides: number) => cone(sides);

function ballFor(s: Vec3): BufferGeometry {
  const across = Math.max(...s);
  if (across < 0.1) return across < 0.05 ? sphere(6, 4) : sphere(7, 5);
  if (across < 0.3) return across < 0.2 ? sphere(9, 6) : sphere(10, 8);
  return across < 0.7 ? sphere(14, 9) : U.sph;
}

function ringFor(s: Vec3): BufferGeometry {
  const across = Math.max(s[0], s[1]);
  if (across < 0.35) return across < 0.14 ? ring(0.06, 10, 4) : ring(0.06, 16, 5);
  return across < 0.8 ? ring(0.06, 24, 6) : U.torus;
}

const at = new Vector3();
const size = new Vector3();
const spin = new Quaternion();
const turn = new Euler();

function matrixOf(p: Vec3, s: Vec3, r: Vec3 | undefined): Matrix4 {
  spin.setFromEuler(turn.set(...(r ?? [0, 0, 0])));
  return new Matrix4().compose(at.set(...p), spin, size.set(...s));
}

const ONE: Vec3 = [1, 1, 1];

export class Place {
  constructor(
    readonly pieces: Pieces = new Pieces(),
    /** What has been placed here and in the frames below, in the space of the first of them. */
    readonly bounds = new Box3(),
    private readonly frame = new Matrix4(),
    /** The box of each shape, where somebody needs to tell a mattress from a post. */
    readonly boxes?: Box3[],
  ) {}

  /** Places a shape: `s` scales it, `r` turns it about x, y and z. */
  add(shape: BufferGeometry, p: Vec3, s: Vec3, paint: Paint, r?: Vec3): this {
    const plain = typeof paint === 'number';
    const matrix = matrixOf(p, s, r);
    const fit = shape === U.sph ? ballFor(s) : shape === U.torus ? ringFor(s) : shape;
    this.pieces.in(plain ? plainMaterial : paint.material).put(fit, plain ? paint : paint.tint, matrix);
    if (!shape.boundingBox) shape.computeBoundingBox();
    const extent = new Box3().copy(shape.boundingBox!).applyMatrix4(matrix.premultiply(this.frame));
    this.bounds.union(extent);
    this.boxes?.push(extent);
    return this;
  }

  box(p: Vec3, s: Vec3, paint: Paint, r?: Vec3): this {
    return this.add(boxFor(s), p, s, paint, r);
  }

  cyl(p: Vec3, s: Vec3, paint: Paint, r?: Vec3): this {
    return this.add(roundFor(s, cylFor), p, s, paint, r);
  }

  sph(p: Vec3, s: Vec3, paint: Paint): this {
    return this.add(U.sph, p, s, paint);
  }

  cone(p: Vec3, s: Vec3, paint: Paint, r?: Vec3): this {
    return this.add(roundFor(s, coneFor), p, s, paint, r);
  }

  /** A frame of its own, for a part that is built around its own origin. */
  at(p: Vec3, r?: Vec3, scale = 1): Place {
    const matrix = matrixOf(p, [scale, scale, scale], r).premultiply(this.frame);
    return new Place(this.pieces.frame(p, r ?? 0, scale), this.bounds, matrix, this.boxes);
  }

  /** All that `build` places as one mesh, for pools of instances. */
  static shapeOf(build: (part: Place) => void): Mesh<BufferGeometry, Material> {
    const part = new Place(Pieces.joining(WHOLE));
    build(part);
    return part.pieces.build().children[0] as Mesh<BufferGeometry, Material>;
  }

  /**
   * A part that moves: an object of its own, built around its own origin. Its position and its angles are seen from
   * here. `whole` draws it with one call; what is polished then shines no more than the rest.
   */
  moving(p: Vec3, build: (part: Place) => void, r: Vec3 = [0, 0, 0], whole = false): Group {
    const matrix = matrixOf(p, ONE, r).premultiply(this.frame);
    const part = new Place(whole ? Pieces.joining(WHOLE) : new Pieces(), this.bounds, matrix, this.boxes);
    build(part);
    const group = part.pieces.build();
    group.position.set(...p);
    group.rotation.set(...r);
    this.pieces.attach(new Group().add(group));
    return group;
  }
}
